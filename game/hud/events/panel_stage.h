// All panels of the run event screen open and close in this one place. Opening stops the run, closing resumes it, and
// at most one is open. A panel adds what it shows and what a press on that does.
#pragma once

#include <set>

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/level/runs/migong_event_type.h"

namespace ember {

struct RunPanel {
  virtual ~RunPanel() = default;
  // At each opening, all that it shows: its widgets hold what an earlier run has left.
  virtual void Fill() {}
  virtual void OnCloseButton();

  void Fields(auto& v) {
    v(".", root);
    EMBER_VISIT(v, CloseBtn);
  }

  Ref<Object> root;
  Ref<Button> CloseBtn;
};

// An event's music plays at every opening, or once until a panel of that group is left by its close button.
enum class EventMusic { EveryTime, SkillShops, Upgrade, Purchase, Revival };

// The panel of a map event. Its template has a VisitHead.
struct VisitPanel : RunPanel {
  void OnCloseButton() override;
  void ShowGold() const;
  void PlayMusic() const;
  // Tells the player when it is not.
  static bool IsAffordable(int price);

  void Fields(auto& v) {
    RunPanel::Fields(v);
    EMBER_VISIT(v, Title_Text, Des_Text, fushinum_Text);
  }

  Ref<Label> Title_Text, Des_Text, fushinum_Text;
  MiGongEventType kind{};
  EventMusic music{};
};

inline constexpr char kNotEnoughGold[] = "金币不足！";

class PanelStage {
 public:
  // The run goes on: nothing here or in the HUD has stopped it, and it is not over.
  bool IsFree() const;
  bool IsOpen(const RunPanel& panel) const { return open_ == &panel; }
  bool IsVisiting() const { return dynamic_cast<const VisitPanel*>(open_) != nullptr; }

  // Opens the panel if the stage is free, and closes it if it is the open one.
  void Toggle(RunPanel& panel);
  // The same, with the title, the text and the music of the event's kind.
  void Toggle(VisitPanel& panel, MiGongEventType kind, EventMusic music);
  // Whatever else is going on.
  void Open(RunPanel& panel);
  void Close();
  // Hides the open panel and leaves the run as it is, for when the run ends or has ended.
  void Clear();

  void ForgetMusic(EventMusic music) { heard_.erase(music); }

 private:
  RunPanel* open_ = nullptr;  // the panels live as long as the process
  std::set<EventMusic> heard_;
};

PanelStage& Stage();

}  // namespace ember
