// Collects the sprites of all atlases, paints those that changed on all cores, and packs and writes the pages of the
// atlases that changed. Painted sprites are kept by key below the made folder, which is locked meanwhile.
#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/pages/drawing.h"

namespace ember {

struct SpriteOrder {
  std::string name;
  Drawing drawing;
  // Cuts clear margins off; the sprite's origin then says where in the drawing its upper left corner lies.
  // Such a sprite without any paint is left out.
  bool trim = false;
  std::array<float, 4> slice{};  // left, top, right, bottom: the edges that are not stretched, in units
  std::array<float, 4> out{};    // the same sides: what lies outside the layout box, such as a shadow
  std::string page;              // sprites that name the same page share textures with no others
  std::string where;             // "file:line", for errors
};

class Workshop {
 public:
  explicit Workshop(std::filesystem::path madeFolder);

  // The atlas name may hold one "/" ("Figure/h_spear"). A name that the atlas already has is reported.
  void Add(const std::string& atlas, SpriteOrder order);
  bool Has(const std::string& atlas, const std::string& name) const;
  // Prints one line, "file:line: reason"; the work goes on.
  void Report(const std::string& problem);
  // Does the work, and reports its DrawingError.
  template <class Work>
  void Reporting(Work work) {
    try {
      work();
    } catch (const DrawingError& error) {
      Report(error.what());
    }
  }
  const std::vector<std::string>& Problems() const { return problems_; }

  struct Result {
    int painted = 0;
    int atlasesWritten = 0;
  };
  // Throws std::runtime_error when the made folder cannot be written.
  Result Finish();

 private:
  std::filesystem::path madeFolder_;
  std::map<std::string, std::map<std::string, SpriteOrder>> atlases_;
  std::vector<std::string> problems_;
};

}  // namespace ember
