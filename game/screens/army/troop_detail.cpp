/*
 * Shows one troop with its tiers, stats and cards, and buys its next level. troopsid is the base
 * id, and the level is read from the player's data at each use, so that showBuduiInfo can redraw
 * everything after a change. The main button buys directly, or opens the preview when the step
 * evolves the troop, and the preview's button then buys. Both end in Upgrade, which waits for
 * BuyNextLevel and redraws if the panel still shows that troop. Open needs a troop that the
 * player's data holds.
 */
#include "game/screens/army/troop_detail.h"

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/asset_systems.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/figure_room.h"
#include "game/framework/widgets/star_ceremony.h"
#include "game/framework/widgets/troop_figure_display.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/player/troops.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr float TroopInfoFigureScale = 0.4f;
constexpr int kIdsBetweenTiers = 100;
constexpr int kUpgradeATroop = 25;  // the sub-type of the daily mission

const RegisterComponent<TroopDetail> kRegistered("TroopDetail");

// Counts from 0: with a base id of 3000 and a true id of 3200 the index is 2. It picks a switch as
// well as a star icon.
int TierIndex(int troopId, int level) {
  return (Tables().GetTrueTroopidByBaseID(troopId, level) - troopId) / kIdsBetweenTiers;
}

bool CanUpgradeOrEvolve(const PlayerBuduiData& troop) {
  return troop.buduiId != 0 && troop.buduiLevel < kHighestTroopLevel && TierOf(troop.buduiId, troop.buduiLevel + 1);
}

Sprite IconOf(const Creature& troop) { return Atlases().GetSprite(AtlasType::Budui, troop.Icon); }

// value() throws when there is no next cost, so this may be asked only of a troop that can still
// rise.
bool HasGoldToUpgrade(int troopId) { return Player().PlayerBaseData->money >= UpgradeCostOf(troopId).value().gold; }
bool CanPayNextLevel(int troopId) { return HasGoldToUpgrade(troopId) && HasCardsToUpgrade(troopId); }

Task<bool> BuyNextLevel(int troopId) {
  // Read before the request: once the level has risen, the cost would be that of the following
  // step.
  const TroopCost cost = UpgradeCostOf(troopId).value();
  if (!CanPayNextLevel(troopId)) {
    // Gold is looked at first, so lacking both reads as a lack of money.
    Tell(HasGoldToUpgrade(troopId) ? "NotEnoughTroops" : "LackOfMoney_error");
    co_return false;
  }
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::BuduiCost, troopId, 0)) co_return false;
  // Looked up after the wait, as the player's data may have changed in the meantime. Level and
  // cards are changed here, the gold is not.
  const Rec<PlayerBuduiData> troop = Player().GeBuduiDataById(troopId);
  troop->buduiLevel += 1;
  troop->buduiNum -= cost.cards;
  Player().MissionListStr(kDailyMissions, kUpgradeATroop, 1, false);
  co_return true;
}

}  // namespace

void ShowTroopCards(Image& bar, Label& text, int troopId) {
  const int held = Player().GeBuduiDataById(troopId)->buduiNum;
  const auto cost = UpgradeCostOf(troopId);
  text.SetText(cost ? fmt::format("{}/{}", held, cost->cards) : "已满级");
  // The divisor is at least 1, for a step that takes no cards. Holding 5 of 20 gives 0.25; without
  // a further step the bar is full.
  bar.SetFill(cost ? static_cast<float>(held) / std::max(cost->cards, 1) : 1);
}

void TroopDetail::OnCreated() {
  // Bound first, as the preview, TierSwitches and the listeners below read these keys.
  keys_ = BindKeys<Keys>(Owner());
  preview_ = BindKeys<Preview>(*keys_.uppanel);
  for (int tier = 0; tier < kTiers; ++tier) {
    SetListener(TierSwitches()[tier], [this, tier](bool on) {
      // A switch also reports being turned off, which must not draw its tier.
      if (on) showinfo(troopsid + tier * kIdsBetweenTiers);
    });
  }
  SetListener(preview_.upbtn, [this] { Upgrade(this); });
  SetListener(keys_.upbtn, [this] {
    // Here the press just shows what the step brings; the purchase is left to the preview's
    // button.
    if (CanTroopJinhua(troopsid, Level())) return showUpPanel();
    Upgrade(this);
  });
}

void TroopDetail::Open(int troopId, std::function<void()> redrawAfterUpgrade) {
  troopsid = troopId;
  redrawAfterUpgrade_ = std::move(redrawAfterUpgrade);
  Owner().SetActive(true);
  showBuduiInfo();
}

std::array<Ref<Toggle>, TroopDetail::kTiers> TroopDetail::TierSwitches() const {
  // Must stay in the order of the tiers, because the index is used to compute a tier's id.
  return {keys_.one_Toggle, keys_.two_Toggle, keys_.three_Toggle};
}

int TroopDetail::Level() const { return Player().GeBuduiDataById(troopsid)->buduiLevel; }

void TroopDetail::showBuduiInfo() {
  const int current = TierIndex(troopsid, Level());
  const std::array names{keys_.Name1, keys_.Name2, keys_.Name3};
  for (int tier = 0; tier < kTiers; ++tier) {
    const Rec<Creature> row = Tables().GetBaseCreatureDataByID(troopsid + tier * kIdsBetweenTiers);
    // A troop may have fewer tiers than there are switches; those without a row are hidden.
    SetGoActive(TierSwitches()[tier], static_cast<bool>(row));
    if (row) names[tier]->SetText(row->Name);
  }
  // Set silently, so that the listener does not draw the tier as well. The next line does it, even
  // when the switch was on already.
  TierSwitches()[current]->SetSilently(true);
  showinfo(troopsid + current * kIdsBetweenTiers);
  ShowTroopCards(*keys_.exp_Image, *keys_.exp_num_Text, troopsid);
  ShowUpgradeButton();
  // Also closes the preview after a purchase made from it.
  keys_.uppanel->SetActive(false);
}

void TroopDetail::showinfo(int tierId) const {
  const Rec<Creature> tier = Tables().GetBaseCreatureDataByID(tierId);
  keys_.Hero_Name_Text->SetText(tier->Name);
  keys_.LV_Text->SetText(std::to_string(Level()));
  keys_.LeaderNum_Text->SetText(std::to_string(tier->Leader));
  keys_.HeroInfo_camp->SetSprite(Atlases().GetCampIcon(tier->Camp));
  // A tier is shown with the level that the troop has now, even one it has not reached yet.
  ShowTroopStats(*keys_.stats, *tier, Level(), colours);
  TroopFigureDisplayHelper::BindTroopInfoFigure(Owner().Get<KeyList>(), keys_.info_icongo, tier, TroopInfoFigureScale);
  ScaleWithinRoom(*keys_.info_icongo->GetBelow<Figure>(Hidden::Include), TroopInfoFigureScale);
  if (onTierShown) onTierShown(*tier);
}

void TroopDetail::ShowUpgradeButton() const {
  const bool possible = CanUpgradeOrEvolve(*Player().GeBuduiDataById(troopsid));
  SetGoActive(keys_.upbtn, possible);
  // The cost below is read without a check, so a troop without a next step has to leave here.
  if (!possible) return;
  ShowPromise(keys_.upbtn, CanPayNextLevel(troopsid));
  const int gold = UpgradeCostOf(troopsid)->gold;
  keys_.upLabel->SetText(CanTroopJinhua(troopsid, Level()) ? "进阶" : "升  级");
  keys_.upGoldCostText->SetText(std::to_string(gold));
  keys_.Gold->SetActive(gold > 0);
}

void TroopDetail::showUpPanel() const {
  const int nowlv = Level();
  const Rec<Creature> base = Tables().GetBaseCreatureDataByID(troopsid);
  const Rec<Creature> now = TierOf(troopsid, nowlv), next = TierOf(troopsid, nowlv + 1);
  const TroopCost cost = UpgradeCostOf(troopsid).value();
  keys_.uppanel->SetActive(true);
  ShowPromise(preview_.upbtn, CanPayNextLevel(troopsid));
  // Uses the level after the step, so the stars are those of the tier to come.
  SetChildActiveByIndex(preview_.icon_star, TierIndex(troopsid, nowlv + 1));
  preview_.nameText->SetText(base->Name);
  preview_.jinjie_budui_Image->SetSprite(IconOf(*base));
  preview_.cardFrame->SetSprite(Atlases().GetItemRewardBgSprite(base->Quality));
  preview_.jinjie_resnum_Text->SetText(std::to_string(cost.gold));
  preview_.jinjie_buduinum_Text->SetText(std::to_string(cost.cards));
  preview_.beforeIcon->SetSprite(IconOf(*now));
  preview_.troopicon->SetSprite(IconOf(*next));
  preview_.lv_before_Text->SetText(std::to_string(nowlv));
  preview_.lv_up_Text->SetText(std::to_string(nowlv + 1));

  // Tier and level change together: the left value takes the present tier at nowlv, the right one
  // the next tier at nowlv + 1, each with its own base value and growth.
  const auto compare = [&](Ref<Label> before, Ref<Label> after, int Creature::* value, float Creature::* growth) {
    before->SetText(PlainText(TroopValue(*now.*value, *now.*growth, nowlv)));
    after->SetText(PlainText(TroopValue(*next.*value, *next.*growth, nowlv + 1)));
  };
  compare(preview_.atk_Text, preview_.upatk_Text, &Creature::Atk, &Creature::UpAtk);
  compare(preview_.def_Text, preview_.updef_Text, &Creature::Def, &Creature::UpDef);
  compare(preview_.hp_Text, preview_.uphp_Text, &Creature::HP, &Creature::UpHP);
}

// Takes a reference to the panel, because it can be destroyed or opened for another troop during
// the wait.
Task<> TroopDetail::Upgrade(Ref<TroopDetail> panel) {
  const int troopId = panel->troopsid;
  // Asked before the purchase, which raises the level and with it the answer.
  const bool evolves = CanTroopJinhua(troopId, panel->Level());
  // The order matters: the panel must still exist before its troop is read. If it is gone or shows
  // another troop, the purchase stands and just the display is skipped.
  if (!co_await BuyNextLevel(troopId) || !panel || panel->troopsid != troopId) co_return;
  panel->ShowUpgrade();
  if (evolves) ShowStarCeremony(*panel->keys_.TroopUpAnimator, TierOf(troopId), panel->Level());
}

void TroopDetail::ShowUpgrade() {
  showBuduiInfo();
  // May be empty. It runs after the level has been stored, so the caller redraws with the new one.
  if (redrawAfterUpgrade_) redrawAfterUpgrade_();
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
  PlayTroopLevelUpVfx();
  Audio().Play("troopUpSfx", SoundLayer::UI);
}

void TroopDetail::PlayTroopLevelUpVfx() const {
  // The callback holds the place and not the panel, since the effect may arrive after the panel is
  // gone. Without an effect nothing is attached.
  Service<ILoadAsssetSystem>().InstantiateAsync("TroopLevelUpVfx", [place = keys_.info_icongo](Ref<Object> effect) {
    if (effect) effect->SetParent(place, Keep::LocalPlacement);
  });
}

}  // namespace ember
