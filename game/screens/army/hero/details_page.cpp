/*
 * Writes a hero's level, experience and values to the page, from the table's row and the player's
 * record. It changes neither, so it must be shown again after each change. Owned and unowned
 * heroes share the page, but differ in their level limit and in the promise of the advance button.
 */
#include "game/screens/army/hero/details_page.h"

#include "engine/base/number.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/heroes.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

constexpr int kLevelLimitOfStrangers = 20;

// A value of 120 with two spaces and a growth of 3.5 reads 120, the spaces, and a coloured +3.5.
std::string WithGrowth(const std::string& value, std::string_view gap, float growth) {
  return fmt::format("{}{}<color=#25A5F8>+{}</color>", value, gap, PlainText(growth));
}

}  // namespace

void DetailsPage::Show(const ShownHero& hero) const {
  ShowLevel(hero);
  ShowValues(hero);
  const bool hasAllStars = hero.record->heroRank >= kHighestRank;
  Herobtn_HeroUp_Text->SetText(hasAllStars ? "MAX" : Tables().GetLanguageByKey("HeroToUp"));
  // Only the look is settled here; the advance panel tests both conditions again when it opens.
  UIToolsHelper::ShowPromise(HeroUp_Button, hero.IsOwned() && !hasAllStars);
}

void DetailsPage::ShowLevel(const ShownHero& hero) const {
  const int needed = Tables().GetExpLv(hero.record->heroLv)->Exp;
  HeroLv_Text->SetText(std::to_string(hero.record->heroLv));
  HeroLvMax_Text->SetText(fmt::format("/ {}", hero.IsOwned() ? Player().GetHeroMaxlevel() : kLevelLimitOfStrangers));
  HeroExpNum_Text->SetText(fmt::format("{}/{}", hero.record->heroExp, needed));
  // The cast keeps the fraction: 30 of 120 fills 0.25, where whole numbers would give 0.
  Exp_Bar->SetFill(static_cast<float>(hero.record->heroExp) / needed);
}

void DetailsPage::ShowValues(const ShownHero& hero) const {
  using enum EquipAddType;
  const Creature& row = *hero.row;
  const auto value = [&](EquipAddType stat) { return NumberText(HeroValue(row, *hero.record, stat), "0.#"); };
  const std::string_view gap = hero.IsOwned() ? "  " : " ";
  hp_Text->SetText(WithGrowth(value(HeroHp), "  ", row.UpHP));
  atk_Text->SetText(WithGrowth(value(HeroAtk), gap, row.UpAtk));
  def_Text->SetText(WithGrowth(value(HeroDef), gap, row.UpDef));
  ap_Text->SetText(WithGrowth(value(HeroAp), gap, row.UpAp));
  // Taken straight from the row and not through HeroValue, unlike the values above.
  Mp_Text->SetText(WithGrowth(std::to_string(row.Mp), " ", row.UpMp));
  // The label's parent is switched, so the whole entry disappears for a hero without Mp.
  Mp_Text->Owner().Parent()->SetActive(row.Mp != 0);
  move_Text->SetText(value(Move));
  gongsu_Text->SetText(value(AtkCd));
  shecheng_Text->SetText(value(AtkRange));
}

}  // namespace ember
