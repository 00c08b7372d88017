// The points tab: unspent attribute points are spread over four attributes. They stay pending until they are saved, and
// every opening drops them. A wash gives all points back, for gems.
#pragma once

#include <array>

#include "game/screens/army/hero/shown_hero.h"

namespace ember {

struct PointsTab {
  struct Row {
    Ref<Button> Button_sub, Button_inc;
    Ref<Label> total, pending, added;

    EMBER_FIELDS(Button_sub, Button_inc, total, pending, added)
  };
  struct Attribute {
    const char* key;  // of its row
    int PlayerHeroData::* spent;
  };
  static constexpr Attribute kAttributes[] = {
      {"skill_force", &PlayerHeroData::atkup},
      {"skill_defent", &PlayerHeroData::defup},
      {"skill_knowAp", &PlayerHeroData::apup},
      {"skill_Mp", &PlayerHeroData::mpup},
  };
  static constexpr size_t kCount = std::size(kAttributes);

  void JiDianInterFacePanel(const ShownHero& hero);

  void Fields(auto& v) {
    EMBER_VISIT(v, TheRemainingPoints_Text, WashThePoint_Btn, Refine_Btn, one_Toggle, five_Toggle);
    for (size_t i = 0; i < kCount; ++i) v(kAttributes[i].key, rows[i]);
  }

  Ref<Label> TheRemainingPoints_Text;
  Ref<Button> WashThePoint_Btn, Refine_Btn;
  Ref<Toggle> one_Toggle, five_Toggle;
  std::array<Row, kCount> rows;

 private:
  int Remaining() const;
  void Spread(size_t attribute, int direction);
  void ShowPoints() const;
  void Save();

  ShownHero hero_;
  std::array<int, kCount> pending_{};
};

}  // namespace ember
