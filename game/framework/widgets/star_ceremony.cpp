/*
 * Shows the creature's figure, opens one of two sets of six stars and triggers the animation of
 * the star with the given number. Camps below 10 take the way for heroes, the others that for
 * troops; both then pass through ScaleWithinRoom.
 */
#include "game/framework/widgets/star_ceremony.h"

#include "engine/base/log.h"
#include "engine/draw/figure/animator.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/figure_room.h"
#include "game/framework/widgets/troop_figure_display.h"

namespace ember {
namespace {

constexpr float TroopUpAnimatorFigureScale = 0.62f;
constexpr int kStarsInASet = 6, kFirstTroopCamp = 10;

struct Ceremony {
  Ref<Object> herostraobjSet, herostraobjSet2;
  Ref<Figure> icon_FigureGraphic;

  EMBER_FIELDS(herostraobjSet, herostraobjSet2, icon_FigureGraphic)
};

void ShowSmallHero(Figure& figure, const Creature& hero) {
  // A hero appears here as the figure named after his icon with "_Q" added. Without one the
  // figure's object is hidden, and the stars are shown all the same.
  const FigureData* data = FindFigure(hero.Icon + "_Q");
  figure.Owner().SetActive(data != nullptr);
  if (!data) return LogWarning("there is no figure {}_Q", hero.Icon);
  TroopFigureDisplayHelper::ApplyTroopFigureGraphic(figure, data);
}

}  // namespace

void ShowStarCeremony(Object& object, const Rec<Creature>& creature, int number) {
  if (!creature) return;
  const auto ceremony = BindKeys<Ceremony>(object);
  object.SetActive(true);
  if (creature->Camp < kFirstTroopCamp) {
    ShowSmallHero(*ceremony.icon_FigureGraphic, *creature);
  } else {
    TroopFigureDisplayHelper::BindTroopFigureGraphic(ceremony.icon_FigureGraphic, creature, TroopUpAnimatorFigureScale);
  }
  // Must follow the choice of the figure, because the height is taken from its data. It also gives
  // the hero his scale, which ShowSmallHero does not set.
  ScaleWithinRoom(*ceremony.icon_FigureGraphic, TroopUpAnimatorFigureScale);

  UIToolsHelper::SetOpenOneAndCloseOneObj(ceremony.herostraobjSet, number <= kStarsInASet, {ceremony.herostraobjSet2});
  UIToolsHelper::SetChildActiveByIndex(ceremony.herostraobjSet, number - 1);
  // Number 8 opens the second set, where 8 - 1 - 6 = 1 picks the second star.
  UIToolsHelper::SetChildActiveByIndex(ceremony.herostraobjSet2, number - 1 - kStarsInASet);
  const Ref<KeyList> keys = object.Get<KeyList>();
  const Ref<Animator> star = keys->Find<Animator>(fmt::format("herostraobj{}_Animator", number));
  // A number without an animator of its own ends here, with the figure already shown.
  if (!star) return;
  keys->Find<Label>(fmt::format("HeroName{}_Text", number))->SetText(creature->Name);
  star->SetTrigger("XinJi");
}

}  // namespace ember
