/*
 * Leads a hero's advance from the preview to the new star. Open refuses or fills the two cards,
 * Ask checks the level and wants a confirmation, and Advance checks the gems, waits for the
 * request and only then changes the record.
 */
#include "game/screens/army/hero/advance_panel.h"

#include "engine/base/text.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/star_ceremony.h"
#include "game/player/heroes.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/screens/army/hero/hero_stage.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr float AdvanceCardHeroModelScaleBoost = 1.85f;

// 15 for a hero without stars, 45 for one with three.
int NeededLevel(const ShownHero& hero) { return hero.record->heroRank * 10 + 15; }
// The next star sets the surcharge: a Shop of 500 at rank 2 gives 500 + 3 * 1000 = 3500.
int Price(const ShownHero& hero) { return hero.row->Shop + (hero.record->heroRank + 1) * 1000; }
bool CanPay(const ShownHero& hero) { return Player().PlayerBaseData->crystal >= Price(hero); }

}  // namespace

void AdvancePanel::Card::Show(const Creature& hero, int rank, float stageHeight) const {
  Hero_name_Text->SetText(hero.Name);
  SetChildActiveByNum(herostraobjSet, hero.Quality);
  SetChildActiveByNum(herostraobj, rank);
  // The figure has to be in place before the loop below, which scales the children it finds.
  ShowHeroVisual(herogo->Owner(), hero);
  // A stage of 1000 over a card of 500 gives 2 * 1.85 = 3.7.
  const float factor = stageHeight / herogo->Height() * AdvanceCardHeroModelScaleBoost;
  for (const Ref<Object>& child : herogo->Owner().Children()) child->SetLocalScale(child->LocalScale() * factor);
}

void AdvancePanel::Open(const ShownHero& hero, float stageHeight) const {
  if (hero.record->heroRank >= kHighestRank) return Tell("HeroMax_Error");
  if (!hero.IsOwned()) return Tell("HeroNot_Error");
  AdvancedInterfacePanel->SetActive(true);
  needlevel_num_Text->SetText(std::to_string(NeededLevel(hero)));
  cailiao_num_Text->SetText(std::to_string(Price(hero)));
  CardHero.Show(*hero.row, hero.record->heroRank, stageHeight);
  // The rank test above keeps this one within the highest.
  CardHero1.Show(*hero.row, hero.record->heroRank + 1, stageHeight);
  ShowPromise(HeroUp_Btn, hero.record->heroLv >= NeededLevel(hero) && CanPay(hero));
  SetListener(HeroUp_Btn, [this, hero] { Ask(hero); });
}

void AdvancePanel::Ask(const ShownHero& hero) const {
  if (hero.record->heroLv < NeededLevel(hero))
    return ShowTips(fmt::format("英雄等级不满{}级，进阶失败", NeededLevel(hero)));
  ShowNotice({.centent = Format(Tables().GetLanguageByKey("buyJinjiecailiao"), Price(hero)),
              .yes = [this, hero] { Advance(*this, hero); }});
}

// Static, with both arguments by value: the coroutine holds its own copies, which last through the
// wait.
Task<> AdvancePanel::Advance(AdvancePanel panel, ShownHero hero) {
  if (!CanPay(hero)) co_return Tell("LackOfMoney_error");
  // Fixed before the wait, so the rank that is requested is also the one that is stored.
  const int rank = hero.record->heroRank + 1;
  // A failed request leaves the hero unchanged and the overlay open.
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::HeroUp, hero.row->ID, rank)) co_return;
  hero.record->heroRank = rank;
  hero.record->upNum += kPointsAStar;
  hero.Save();
  panel.AdvancedInterfacePanel->SetActive(false);
  ShowStarCeremony(*panel.HeroUpAnimator, hero.row, rank);
  Audio().Play("levelup", SoundLayer::UI);
}

}  // namespace ember
