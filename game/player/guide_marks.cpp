/*
 * Looks up, appends and sends marks in the tutorial's event record, which every function fetches
 * afresh.
 */
#include "game/player/guide_marks.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/core/events.h"
#include "game/player/player_data_controller.h"

namespace ember {

bool HasGuideMark(int mark) {
  const auto guide = Player().GetFindOneEventData(OneEventEnums::newPlayerGuide);
  // Whole entries are compared, so mark 8 is not found in "81".
  return guide && std::ranges::count(Split(guide->EventStr, '|'), std::to_string(mark)) > 0;
}

void AddGuideMark(int mark) {
  const auto guide = Player().GetFindOneEventData(OneEventEnums::newPlayerGuide);
  guide->EventStr += "|" + std::to_string(mark);
  Player().SingerUpDatePlayerOneEventServerDict({guide});
}

void SetGuideMark(int mark) {
  const auto guide = Player().GetFindOneEventData(OneEventEnums::newPlayerGuide);
  // A mark that is already there still causes the record to be sent.
  if (guide) HasGuideMark(mark) ? Player().SingerUpDatePlayerOneEventServerDict({guide}) : AddGuideMark(mark);
}

void NoteFirstTime(GoalMark mark) {
  if (HasGuideMark(mark)) return;
  // Needs the record to exist, because AddGuideMark uses it unchecked.
  AddGuideMark(mark);
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
}

}  // namespace ember
