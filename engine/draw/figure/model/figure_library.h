// All rigs, parts, figure rows and triggers of one folder. A figure is put together when it is first asked for.
// What is broken is reported in one line and left out; everything else stays usable.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/figure/model/figure_data.h"
#include "engine/draw/figure/model/outfit.h"

namespace ember {

struct ClipTrigger {
  std::string clip;
  bool hold = false;               // its last pose stays
  std::vector<std::string> muted;  // events of the clip that this trigger does not raise
};

class FigureLibrary {
 public:
  using Reporter = std::function<void(const std::string& problem)>;
  FigureLibrary(const std::filesystem::path& folder, Reporter report);

  // None for a name that no figure bears. Figures live as long as the library.
  const FigureData* Find(std::string_view name);
  // Each figure with a page of its own, tiers apart, in the order of the texts.
  std::vector<std::string> Names() const;

  const Rig* FindRig(std::string_view name) const;
  // A trigger that the text does not list plays the clip of its own name.
  ClipTrigger Trigger(std::string_view name) const;
  const std::string& RestingClip() const { return restingClip_; }
  // The clip whose first event is the moment at which the attack point is taken.
  static constexpr std::string_view kAttackClip = "atk";

 private:
  struct Entry {
    FigureGroup group = FigureGroup::Plain;
    std::vector<WordRow> rows;  // the first begins with name and parent
  };

  void ReadRigRows(const std::vector<WordRow>& rows);
  void ReadParts(const std::string& text, const std::string& fileName);
  void ReadFigures(const std::vector<WordRow>& rows);
  void ReadTriggers(const std::vector<WordRow>& rows);
  FigureOutfit OutfitOf(const Entry& entry, int tier) const;
  std::unique_ptr<FigureData> Make(std::string_view name) const;

  Reporter report_;
  ByName<Rig> rigs_;
  PartList parts_;
  ByName<Entry> entries_;
  std::vector<std::string> entryOrder_;
  ByName<ClipTrigger> triggers_;
  std::string restingClip_;
  ByName<std::unique_ptr<FigureData>> made_;
};

}  // namespace ember
