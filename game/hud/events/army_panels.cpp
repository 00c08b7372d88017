/*
 * Fills the panels for healing, duels, buying and reviving troops, and carries out what their
 * buttons promise. The list panels take their rows from the current event or from the run's
 * formation, let KeepRows fit the number of copies, and give each button a listener with that
 * row's own values. Accepted blessings, duels and purchases end the event through UseUpEvent.
 * Revivals are gathered in fuhuoTroop instead and take effect when the panel is closed by its
 * button.
 */
#include "game/hud/events/army_panels.h"

#include <algorithm>

#include "engine/base/log.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/unit/status.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/level/level_parts.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kMostTroops = 3;
constexpr int kPurchaseSurcharge = 30;
constexpr float kBoughtLeadership = 1.5f;
constexpr int kFewestBought = 2, kMostBought = 15;
constexpr int kRevivalPriceOfAQuality = 10;

struct OfferRow : TroopPortrait {
  // The portrait's fields are visited first, so one BindKeys call fills the inherited part and the
  // row's own.
  void Fields(auto& v) {
    TroopPortrait::Fields(v);
    EMBER_VISIT(v, num_Text, priceText, OkBtn);
  }

  Ref<Label> num_Text, priceText;
  Ref<Button> OkBtn;
};

struct RevivalRow : TroopPortrait {
  void Fields(auto& v) {
    TroopPortrait::Fields(v);
    EMBER_VISIT(v, num_Text, dantipriceText, quantipriceText, dantiBtn, quantiBtn, complete);
  }

  Ref<Label> num_Text, dantipriceText, quantipriceText;
  Ref<Button> dantiBtn, quantiBtn;  // one soldier, and all
  Ref<Object> complete;
};

// Serves purchase and duel alike: gold is the price in the one and the prize in the other, and the
// duel passes the troop's quality as the level.
void ShowOffer(Object& object, const Creature& troop, int level, int soldiers, int gold, bool isOpen,
               std::function<void()> take) {
  const auto row = BindKeys<OfferRow>(object);
  row.Show(troop, level);
  row.num_Text->SetText(std::to_string(soldiers));
  row.priceText->SetText(std::to_string(gold));
  ShowPromise(row.OkBtn, isOpen);
  SetListener(row.OkBtn, std::move(take));
}

void UseUpEvent() {
  Stage().Close();
  Master().DestroyTempEventObj();
}

int TroopsInArmy() {
  const auto isBought = [](const SpawnPlayerC::Squad& squad) {
    // A squad is judged by its first member. The order of the tests matters, since an empty squad
    // has no front and the front may be null.
    return !squad.empty() && squad.front() && squad.front()->MyStatusC()->summonType == SummonType::BuyTroops;
  };
  // Bought troops are counted among the friends on the field and added to the filled slots of the
  // formation; both share the limit of three.
  return static_cast<int>(TroopsInFormation().size() + std::ranges::count_if(Factory().troopAiFriendList, isBought));
}

void BuyTroop(int creatureId, int soldiers, int price) {
  // Tested again at the press, because the row shows the state of the army and the gold at the
  // time it was filled.
  if (TroopsInArmy() >= kMostTroops) return ShowTips("当前部队数量已满");
  if (!VisitPanel::IsAffordable(price)) return;
  Master().ChangeStone(-price);
  // Closes the panel whose listener held these numbers. They came by value, so the spawn below can
  // still use them.
  UseUpEvent();
  Master().SpawnBuyTroops(creatureId, soldiers);
}

}  // namespace

int BoughtSoldiers(int runLeadership, int leader) {
  const float soldiers = kBoughtLeadership * runLeadership / std::max(leader, 1);
  // A run of 40 and a leader of 12 give 1.5 * 40 / 12 = 5 soldiers. 100 and 7 give 21.4, held to
  // 15, and 10 and 20 give 0.75, raised to 2. Fractions are cut off, and a leader of 0 counts as
  // 1.
  return static_cast<int>(std::clamp<float>(soldiers, kFewestBought, kMostBought));
}

std::vector<RunTroop> TroopsInFormation() {
  const std::string& formation = ThisRun().heroCurFormations;
  // A run without a formation has no troops, and the empty text is not handed to the parser.
  if (formation.empty()) return {};
  std::vector<RunTroop> troops = ParseRunFormation(formation).troops;
  // An id of 0 marks a slot without a troop.
  std::erase_if(troops, [](const RunTroop& troop) { return troop.id == 0; });
  return troops;
}

void TroopPortrait::Show(const Creature& troop, int level) const {
  bg_allIcon->SetSprite(Atlases().GetSprite(AtlasType::Budui, troop.Icon));
  camp_Image->SetSprite(Atlases().GetCampIcon(troop.Camp));
  pinzhi_Image->SetSprite(Atlases().GetBuduiPinzhiBgSprite(troop.Quality));
  nametext->SetText(troop.Name);
  Hero_Lv_Text->SetText(std::to_string(level));
}

void BlessingPanel::Fill() {
  EventIcon->SetSprite(Atlases().GetSprite(AtlasType::Jianzhu, DisplayOf(kind)->EventIcon));
  SetListener(OkBtn, [this] { Accept(); });
}

void BlessingPanel::Accept() const {
  UseUpEvent();
  switch (kind) {
    case MiGongEventType::AllRecover: return Factory().RecoverTroops();
    case MiGongEventType::SingleRecover: return Factory().RecoverHero();
    case MiGongEventType::TimeBack: return Master().TimeBackGo(-1);
    // Other kinds use up the event as well, but just write a line to the log.
    default: return LogMessage("隐藏MpRecover");
  }
}

void MirrorDuelPanel::Fill() {
  // Shows the first hero of the run. at() throws if the list is empty, and the lookup below has to
  // find the hero, as its result is dereferenced unchecked.
  const PlayerHeroData& record = *ThisRun().tempHeroDataList.at(0);
  const Creature& hero = *Tables().GetBaseCreatureDataByID(record.heroId);
  HeroIcon->SetSprite(Atlases().GetSprite(AtlasType::Hero, hero.Icon));
  camp_Image->SetSprite(Atlases().GetCampIcon(hero.Camp));
  nametext->SetText(hero.Name);
  Hero_Lv_Text->SetText(std::to_string(record.heroLv));
  SetListener(OkBtn, [] {
    Master().SpawnMirrorPk();
    UseUpEvent();
  });
}

void TroopListPanel::KeepRows(size_t count) const {
  // Has to run before the rows are filled, because the callers then fetch Grid->Child(i) for each
  // entry.
  KeepCopies(*ItemSK, Grid, count);
  noTroops->SetActive(count == 0);
}

void TroopPurchasePanel::Fill() {
  const std::vector<int>& offers = Master().tempCurEvent->tempDateList;
  KeepRows(offers.size());
  for (int i = 0; i < std::ssize(offers); ++i) {
    // The offer is first translated by TroopIdToTrue, and the resulting troop is the one shown,
    // priced and bought.
    const Creature& troop = *Tables().GetBaseCreatureDataByID(Factory().TroopIdToTrue(offers[i]));
    const int soldiers = BoughtSoldiers(ThisRun().zongLeader, troop.Leader);
    // A troop with a leader of 12 costs 42, however many soldiers come with it.
    const int price = troop.Leader + kPurchaseSurcharge;
    const bool isOpen = TroopsInArmy() < kMostTroops && ThisRun().CanPay(price);
    ShowOffer(*Grid->Child(i), troop, Factory().TroopLevelOf(troop.ID), soldiers, price, isOpen,
              std::bind_front(BuyTroop, troop.ID, soldiers, price));
  }
}

void TroopDuelPanel::Fill() {
  const MiGongEvent& event = *Master().tempCurEvent;
  KeepRows(event.tempDateList.size());
  for (int i = 0; i < std::ssize(event.tempDateList); ++i) {
    const Creature& troop = *Tables().GetBaseCreatureDataByID(event.tempDateList[i]);
    // The two lists run in parallel, troop and number of soldiers. at() throws if the second is
    // shorter.
    const int soldiers = event.tempDateList2.at(i);
    const int prize = SpawnPlayerC::SpRewardStone(troop.Quality);
    // The ids are used here as the event holds them, without the translation made for purchases.
    ShowOffer(*Grid->Child(i), troop, troop.Quality, soldiers, prize, true, [id = troop.ID, soldiers] {
      Master().SpawnSpecialPk(id, soldiers);
      UseUpEvent();
    });
  }
}

void RevivalPanel::Fill() {
  ShowGold();
  const std::vector<RunTroop> slots = TroopsInFormation();
  KeepRows(slots.size());
  for (int i = 0; i < std::ssize(slots); ++i) ShowRow(*Grid->Child(i), slots[i]);
}

void RevivalPanel::ShowRow(Object& object, const RunTroop& slot) {
  // The translated id serves the looks, level and price. The counts and fuhuoTroop stay keyed by
  // slot.id, so the two must not be mixed.
  const int id = Factory().TroopIdToTrue(slot.id);
  const Creature& troop = *Tables().GetBaseCreatureDataByID(id);
  const int pending = fuhuoTroop.contains(slot.id) ? fuhuoTroop.at(slot.id) : 0;
  // Soldiers already paid for no longer count as fallen: of 10 with 6 alive and 3 paid for, 1 is
  // left to buy. The result is held at 0 or above.
  const int fallen = std::max(0, slot.most - Master().GetHeroAllTroops()[slot.id] - pending);
  // Per soldier: quality 3 costs 30, so 4 fallen cost 120 together.
  const int price = troop.Quality * kRevivalPriceOfAQuality;

  const auto row = BindKeys<RevivalRow>(object);
  row.Show(troop, Factory().TroopLevelOf(id));
  row.num_Text->SetText(std::to_string(fallen));
  row.dantipriceText->SetText(std::to_string(price));
  row.quantipriceText->SetText(std::to_string(price * fallen));
  SetOpenOneAndCloseOneObj(row.complete, fallen == 0, {row.dantiBtn->Owner(), row.quantiBtn->Owner()});
  ShowPromise(row.quantiBtn, ThisRun().CanPay(price * fallen));
  // The listeners copy slot, because the vector it refers to ends with Fill.
  SetListener(row.dantiBtn, [=, this] { BuyBack(slot.id, 1, price); });
  SetListener(row.quantiBtn, [=, this] { BuyBack(slot.id, fallen, price * fallen); });
}

void RevivalPanel::BuyBack(int baseTroopId, int soldiers, int price) {
  if (!Master().CheckEnoughMoney(price, false)) return ShowTips(kNotEnoughGold);
  // Noted and not yet carried out. Fill then subtracts the number from the fallen and renews
  // prices and buttons, so the same soldier is not offered twice.
  fuhuoTroop[baseTroopId] += soldiers;
  Fill();
}

void RevivalPanel::OnCloseButton() {
  VisitPanel::OnCloseButton();
  // The map is emptied before the loop, so closing again does not revive the same soldiers a
  // second time.
  for (const auto& [troop, soldiers] : std::exchange(fuhuoTroop, {})) Factory().FuHuoTroops(troop, soldiers);
}

}  // namespace ember
