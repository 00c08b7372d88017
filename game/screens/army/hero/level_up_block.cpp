/*
 * Spends the shared pool of experience on one hero, or resets him for gems. OpenLevelUp fills the
 * block and ties its buttons to coroutines that take the hero by value, so they keep working on
 * the same one while a request is under way. Each checks its conditions, awaits the request and
 * then has the screen redrawn.
 */
#include "game/screens/army/hero/level_up_block.h"

#include "game/core/event_bodies.h"
#include "game/data/global_set_type_num.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

enum ExperienceUse { kGiveBack = -1, kAsFarAsPossible = 0, kOneLevel = 1 };
constexpr int kInGems = 2;
constexpr int kPointsAStarAfterReset = 10;

// The pool and the experience he already has count together: if his level asks for 500, a pool of
// 300 and 200 of his own are enough. At the top level the table is not consulted.
bool CanRise(const PlayerHeroData& hero) {
  const int64_t experience = int64_t{Player().PlayerBaseData->ExpGoin} + hero.heroExp;
  return hero.heroLv < Player().GetHeroMaxlevel() && experience >= Tables().GetExpLv(hero.heroLv)->Exp;
}

Task<> LevelUp(ShownHero hero, ExperienceUse use, std::function<void()> rose) {
  // Kept for the comparison after the request, which decides whether the effect is played.
  const int before = hero.record->heroLv;
  if (before >= Player().GetHeroMaxlevel()) co_return Tell("LevelUpMax");
  if (!CanRise(*hero.record)) co_return Tell("ExpNotEnough");
  if (!co_await PlayerBaseHelper::OnUpdateExpGoinAsync(use, hero.record)) co_return;
  hero.redraw();
  if (hero.record->heroLv > before) rose();
}

// The record is rewritten only after both requests have succeeded. The second still receives it
// with the old level and experience.
Task<> ResetLevel(ShownHero hero) {
  constexpr int price = globalSetTypeNum::HeroRefreshExpPrice;
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::GlobaSet, price, kInGems)) co_return;
  if (!co_await PlayerBaseHelper::OnUpdateExpGoinAsync(kGiveBack, hero.record)) co_return;
  PlayerHeroData& record = *hero.record;
  record.atkup = record.defup = record.apup = record.mpup = record.heroExp = 0;
  record.heroLv = 1;
  // A hero with 3 stars gets 3 * 10 = 30 points to spend, since the points he had spent are
  // cleared above.
  record.upNum = record.heroRank * kPointsAStarAfterReset;
  hero.Save();
}

void AskToReset(const ShownHero& hero) {
  if (hero.record->heroLv < 2) return Tell("HeroLvNot_Error");
  ShowNotice({.centent = Tables().GetLanguageByKey("HerorefreshExpGem"), .yes = [hero] { ResetLevel(hero); }});
}

}  // namespace

void LevelUpBlock::OpenLevelUp(const ShownHero& hero, std::function<void()> rose) const {
  const Rec<Item> experience = Tables().GetItemDataDictByID(kHeroExp);
  ExpcoinNum_Text->SetText(std::to_string(Player().PlayerBaseData->ExpGoin));
  expFrame->SetSprite(Atlases().GetItemRewardBgSprite(experience->Quality));
  iconimg->SetSprite(Atlases().GetSprite(AtlasType::Common, experience->Icon));
  // This sets just the look at the time of opening; LevelUp tests the same conditions again at the
  // press.
  for (const Ref<Button>& button : {upbtn, yijianshengji_btn}) ShowPromise(button, CanRise(*hero.record));
  SetListener(upbtn, [=] { LevelUp(hero, kOneLevel, rose); });
  SetListener(yijianshengji_btn, [=] { LevelUp(hero, kAsFarAsPossible, rose); });
  SetListener(gem_xilian_btn, [=] { AskToReset(hero); });
}

}  // namespace ember
