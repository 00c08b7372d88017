// The left side of the hero screen: the hero's figure, his small one on its pedestal, and above them his name, stars
// and leadership.
#pragma once

#include "game/screens/army/hero/shown_hero.h"

namespace ember {

// The hero's figure, standing on the middle of the root's lower edge. Without a figure, the root's first child shows a
// picture of him: a file of the player's own, or his portrait.
void ShowHeroVisual(Object& root, const Creature& hero);

struct HeroStage {
  void Show(const ShownHero& hero);
  // In the form that the line takes after a change of the player's resources.
  void ShowRes(const ShownHero& hero) const;
  void SetLittleHeroVisible(bool visible) const { Dizuo->SetActive(visible); }
  void ShowLevelUp() const;

  Ref<Label> Hero_Name_Text, Hero_LeaderNum_Text;
  Ref<Image> HeroInfo_camp;
  Ref<Object> feixing, notOwned, HeroInfo_jiixecamp, herostraobj, heroParent, Dizuo, QHeroParent, herolevleUp;

  EMBER_FIELDS(Hero_Name_Text, Hero_LeaderNum_Text, HeroInfo_camp, feixing, notOwned, HeroInfo_jiixecamp, herostraobj,
               heroParent, Dizuo, QHeroParent, herolevleUp)

 private:
  int figuresOf_ = 0;
};

}  // namespace ember
