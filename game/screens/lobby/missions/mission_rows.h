// The list of missions that the missions screen and the first week share: the part MissionList of
// content/parts/lobby.xml.
#pragma once

#include <functional>
#include <string>

#include "engine/ui/scroll_view.h"
#include "game/screens/lobby/missions/mission_list.h"

namespace ember {

struct MissionRowContent {
  std::string name, rewards;
  MissionProgress progress;
  int liveness = 0;  // the points that it brings, if any
  std::function<void()> goTo, claim;
};

struct MissionRows {
  void Clear() const { DestroyChildren(*TaskBookListParent); }
  void Add(const MissionRowContent& content) const;
  void ScrollToTop() const { taskScroll->SetRelativeY(1); }

  Ref<Object> TaskItem, TaskBookListParent;
  Ref<ScrollView> taskScroll;

  EMBER_FIELDS(TaskItem, TaskBookListParent, taskScroll)
};

}  // namespace ember
