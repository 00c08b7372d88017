// Shows a stored arena board on its meadow, tells what stands on a cell, and starts the drill in which the player
// builds his own. It changes no record.
#pragma once

#include <array>
#include <vector>

#include "game/screens/modes/arena/board_reading.h"
#include "game/screens/modes/army_cards.h"

namespace ember {

struct UnitStatus {
  Ref<Object> atts, isFly, chooseHint;
  Ref<Label> UnitName, Detail, hp, atk, def, ap, move, shecheng, gongsu;

  EMBER_FIELDS(atts, isFly, chooseHint, UnitName, Detail, hp, atk, def, ap, move, shecheng, gongsu)
};

class PvpChakan {
 public:
  void Init();
  void Open(const FightInfo& army);
  void Hide() const { self->SetActive(false); }

  void Fields(auto& v) {
    v(".", self);
    v(".", skills);
    EMBER_VISIT(v, GoPvpFormation_Button, GridSystem, emptyBoard, chosenMark, SkillDetail, SkillDetail_Text, Status,
                fuhero1, fuhero2);
  }

 private:
  void ShowGridUnits(const std::vector<FormationUnitInfo>& units);
  void ClearStatusAndSkills() const;
  void ShowUnitInfo(const FormationUnitInfo& unit) const;
  void GoToPvpFormation() const;

  Ref<Object> self, GridSystem, emptyBoard, chosenMark, SkillDetail;
  Ref<Button> GoPvpFormation_Button;
  Ref<Label> SkillDetail_Text;
  UnitStatus Status;
  SkillChips skills;
  HeroHead fuhero1, fuhero2;
  std::vector<Ref<Object>> gridIcons;  // all that it has put on the cells
  FightInfo currentFightInfo;
};

}  // namespace ember
