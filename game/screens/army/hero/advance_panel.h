// The advance: for gems, a hero of a high enough level gains a star and attribute points. The overlay shows him as he
// is and as he will be.
#pragma once

#include "engine/time/task.h"
#include "game/screens/army/hero/shown_hero.h"

namespace ember {

inline constexpr int kPointsAStar = 20;

struct AdvancePanel {
  struct Card {
    // Its figure is fitted to the screen's own, whose root is so high.
    void Show(const Creature& hero, int rank, float stageHeight) const;

    Ref<Label> Hero_name_Text;
    Ref<Object> herostraobjSet, herostraobj;
    Ref<Rect> herogo;

    EMBER_FIELDS(Hero_name_Text, herostraobjSet, herostraobj, herogo)
  };

  // Refuses a hero who has all stars or is not owned.
  void Open(const ShownHero& hero, float stageHeight) const;

  Ref<Object> AdvancedInterfacePanel, HeroUpAnimator;
  Ref<Label> needlevel_num_Text, cailiao_num_Text;
  Ref<Button> HeroUp_Btn;
  Card CardHero, CardHero1;

  EMBER_FIELDS(AdvancedInterfacePanel, HeroUpAnimator, needlevel_num_Text, cailiao_num_Text, HeroUp_Btn, CardHero,
               CardHero1)

 private:
  void Ask(const ShownHero& hero) const;
  static Task<> Advance(AdvancePanel panel, ShownHero hero);
};

}  // namespace ember
