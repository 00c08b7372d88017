/*
 * Spends what the traveller has earned on a stronger army, screen by screen. Decisions come from
 * the player's model and the tables, while changes are made by pressing buttons, so purse,
 * formation and lists are read afresh after presses. Places found in the model's lists serve as
 * places in the lists on screen, which holds only while both have the same order. Buying and
 * drawing come before the visit that arranges the formation and raises its heroes, so new heroes,
 * cards and books can be used at once. The stratagem pool is chosen last, in a visit of its own.
 */
#include <ranges>

#include "engine/base/text.h"
#include "game/data/prices.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/star_goals.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/campaign_progress.h"
#include "game/player/followers.h"
#include "game/player/heroes.h"
#include "game/player/skill_slots.h"
#include "game/player/troops.h"
#include "game/screens/army/hero/wearing.h"
#include "game/screens/lobby/hub/main_view.h"
#include "tests/play/eyes.h"
#include "tests/play/traveller/errands.h"
#include "tests/play/traveller/ways.h"

namespace ember::traveller {
namespace {

constexpr int kFightsFromAfar = 1, kFightsFromNear = 2, kFightsAnyhow = 0;
constexpr size_t kHeroesWanted = 3;
constexpr int kSkillDrawPrice = 500;
constexpr int kGoldKept = 3000;  // for upgrades
constexpr int kGemsKept = 4000;  // for the next star
constexpr size_t kFullEnoughBag = 30;
constexpr float kRecruitsOfACell = 8;                                 // the people that farms bring it in a level
constexpr int kDrawsSkills = 4, kOwnsHeroes = 7, kRaisesATroop = 11;  // kinds of missions

const PlayerBaseData& Purse() { return *Player().PlayerBaseData; }
FormationSlots Formation() { return ParseFormation(Player().GetFormationDatasDict().at(kMainFormation)->formation); }

// Gives the list's size when nothing matches. WantedPool and WearBetterPieces test for that;
// BuyAHero and UpgradeTroops rely on a check made beforehand that there is a match.
template <class List>
size_t PlaceOf(const List& list, const auto& isWanted) {
  return std::ranges::find_if(list, isWanted) - std::begin(list);
}

// Of the chapter's missions, the one of this kind that is still to be done.
Rec<Mission> OpenMission(int kind) {
  // An entry is a row of numbers joined by '+': the first is the mission's id, the last its state.
  for (const std::string& entry : Player().MissionListStr(kChapterMissions, -1, 0, true)) {
    const std::vector<int> numbers = ParseInts(entry, '+');
    const Rec<Mission> mission = Tables().FindMissionData(numbers.front());
    if (mission->SubType == kind && numbers.back() == kMissionOpen) return mission;
  }
  return {};
}

// Recruiting

void Draw(std::string_view button) {
  Press(button);
  WaitFor("the drawn cards", [] { return CanSee("CloseTip"); });
  LookAround("a draw");
  Settle();
}

// The price must leave the reserve untouched: a draw for 1000 gold needs 4000 in the purse.
bool HasGoldToSpare(int tier) { return Purse().money >= TroopDrawPrice(tier).gold + kGoldKept; }

// In the best tier, unless a mission asks for a troop of a lower one.
void DrawTroops() {
  constexpr std::string_view kTiers[] = {"low_Toggle", "middle_Toggle", "high_Toggle"};
  const Rec<Mission> mission = OpenMission(kRaisesATroop);
  // Tiers count from 1 here, so kTiers is read at best - 1. A mission whose UseId is 3 gives tier
  // 2, the middle one; without a mission it is tier 3.
  int best = mission ? ParseInt(mission->UseId) - 1 : std::ssize(kTiers);
  // Steps down a tier as long as the chosen one shows as locked. The loops below then pay the
  // prices of the tier that is really open.
  for (Press(kTiers[best - 1]); CanSee("lockedTier");) Press(kTiers[--best - 1]);
  while (HasGoldToSpare(best)) Draw("putongchouBtn");
  while (Purse().crystal >= TroopDrawPrice(best).gems + kGemsKept) Draw("gaojichouBtn");
}

void DrawSkills() {
  while (Purse().skillPoint >= kSkillDrawPrice) Draw("OrdinaryRecruiting_Buttonw");
}

// A hero not yet owned, unlocked by the campaign and affordable now. LockLv must be below the
// current chapter: 2 needs chapter 3. A Shop of 0 means that he is not for sale.
bool IsWithinReach(const Rec<Creature>& hero) {
  return !Player().GetIPlayerHeroDict().contains(hero->ID) && hero->LockLv < ChapterOfLevel(CampaignLevel()) &&
         hero->Shop > 0 && hero->Shop <= Purse().crystal;
}

// More heroes are wanted up to three, and beyond that only while a mission asks for one. Either
// way one must be within reach, as BuyAHero looks up his card without asking again.
bool WantsAHero() {
  return (Player().GetIPlayerHeroDict().size() < kHeroesWanted || OpenMission(kOwnsHeroes)) &&
         std::ranges::any_of(HeroesOwnedFirst(), IsWithinReach);
}

void BuyAHero() {
  const Ref<Object> card = Listed("JiuGuan_Content", PlaceOf(HeroesOwnedFirst(), IsWithinReach));
  Press(*ObjectOfKey(*card, "buy_Button"));
  Press("QUEDINGBtn");
  WaitFor("the new hero", [] { return CanPress("JiuGuanPanel/Hero_Button"); });
}

// The formation

// Of the cell that one of its cards fills.
float WorthOf(const PlayerBuduiData& troop) {
  // Life and blow are taken at the troop's present level, so an upgrade can change which troop is
  // best.
  const Rec<Creature> tier = TierOf(troop.buduiId);
  const float life = TroopValue(tier->HP, tier->UpHP, troop.buduiLevel);
  const float blow = TroopValue(tier->Atk, tier->UpAtk, troop.buduiLevel);
  // The root balances life against blows per unit of time; the second factor counts the card's own
  // units and those that recruits add. With life 100, blow 8 and AtkCd 2 the root is 20; with
  // Leader 4 and UpLeader 2 the factor is 4 + 8 / 2 = 8, so the worth is 160.
  return std::sqrt(life * blow / tier->AtkCd) * (tier->Leader + kRecruitsOfACell / tier->UpLeader);
}

// Its place among those that the picker lists.
size_t BestTroopFor(int slot) {
  constexpr int kRoles[] = {kFightsFromNear, kFightsFromAfar, kFightsAnyhow};
  const Records<PlayerBuduiData> troops = Player().GetCanUpBuduiList(kMainFormation, slot);
  // Pairs compare their first part first: a troop of the slot's role beats any other, however
  // strong, and worth decides only among equals in role.
  const auto rank = [&](const Rec<PlayerBuduiData>& troop) {
    return std::pair(TierOf(troop->buduiId)->BaseType == kRoles[slot], WorthOf(*troop));
  };
  // Of several equally good troops the first is taken.
  return std::ranges::max_element(troops, {}, rank) - troops.begin();
}

bool CanUpgrade(int troopId) { return HasCardsToUpgrade(troopId) && UpgradeCostOf(troopId)->gold <= Purse().money; }

void OpenTroopPicker(int slot) {
  // The widgets count from 1, the slots from 0. A slot whose troop id is 0 shows the button for
  // adding instead.
  Press(fmt::format("fenBingList[{}]/{}Troops_Button", slot + 1, Formation().troops.at(slot) ? "" : "Add_"));
}

// All that this slot's picker lists: an upgrade costs little beside the draws that brought its cards.
void UpgradeTroops(int slot) {
  const auto isDue = [](const Rec<PlayerBuduiData>& troop) { return CanUpgrade(troop->buduiId); };
  const auto listed = [&] { return Player().GetCanUpBuduiList(kMainFormation, slot); };
  // One upgrade a round, with the picker opened and closed each time. The list is fetched again
  // because an upgrade changes levels, gold and cards, and with them which troops are due and
  // perhaps where they stand.
  for (auto troops = listed(); std::ranges::any_of(troops, isDue); troops = listed()) {
    OpenTroopPicker(slot);
    Press(*Listed("SelectTroopsTransForm", PlaceOf(troops, isDue)));
    Press("UpButtonBtn");
    PressAndSettle("Uptroops_Tuarms/upbtn");
    // Pressed only when this further panel has come up after the first button.
    if (CanSee("uppanel")) PressAndSettle("uppanel/upbtn");
    Press("Uptroops_Tuarms/CloseBtn");
    Press("SelectFrame_arms/CloseButton");
  }
}

void ArrangeTroop(int slot) {
  // Goes first, since WorthOf reckons with the levels that it raises.
  UpgradeTroops(slot);
  const size_t best = BestTroopFor(slot);
  const int troopId = Player().GetCanUpBuduiList(kMainFormation, slot).at(best)->buduiId;
  // The best troop stands there already, so the picker is left alone.
  if (Formation().troops.at(slot) == troopId) return;
  OpenTroopPicker(slot);
  Press(*Listed("SelectTroopsTransForm", best));
  LookAround("the troop picker");
  Press("SelectOkBtn");
}

// The one that earns a star in the next level, else the farms.
int WantedPool() {
  constexpr int kGoalOfPool[] = {kFarmingGoal, kMilitaryGoal, kTradeGoal, kDarkArtsGoal};
  const Rec<Migong> level = Tables().GetMigongDataById(CampaignLevel());
  for (const std::string& goal : level ? Split(level->ThreeStar, '#') : std::vector<std::string>()) {
    // The place in kGoalOfPool, counted from 1, is the pool's number: a level whose first matching
    // goal is kTradeGoal wants pool 3. No match, or no such level, gives pool 1.
    const size_t place = PlaceOf(kGoalOfPool, [&](int type) { return goal == std::to_string(type); });
    if (place < std::size(kGoalOfPool)) return place + 1;
  }
  return 1;
}

void ChoosePool() {
  Press("SwitchStratagem");
  Press("replaceButton");
  // Pools are numbered from 1, the entries of the list from 0.
  Press(*ObjectOfKey(*Listed("Pools", WantedPool() - 1), "Select_btn"));
  Press("Confirm_Btn");
}

void ArrangeFormation() {
  for (int slot = 0; slot < std::ssize(Formation().troops); ++slot) ArrangeTroop(slot);
  for (const std::string_view place : {"fuhero1/Add_Hero1_Button", "fuhero2/Add_Hero1_Button"}) {
    // Skipped when the place offers no button for adding, or when no hero is left outside the
    // formation to fill it.
    if (!CanPress(place) || Player().GetPlayerHeroWithoutFormationList(kMainFormation).empty()) continue;
    Press(place);
    Press("heroCardTranform[1]");
    Press("SelectFrame_heroOk_Button");
  }
}

// A hero, on his screen

void RaiseLevel(const PlayerHeroData& hero) {
  // At the highest level, or without ExpGoin, there is nothing to press. The steps that leave the
  // details tab return to it, so that the next one finds its buttons.
  if (hero.heroLv >= Player().GetHeroMaxlevel() || Purse().ExpGoin == 0) return;
  Press("shengji_Toggle");
  PressAndSettle("yijianshengji_btn");
  Press("Details_Toggle");
}

void Advance(const PlayerHeroData& hero) {
  // Each rank adds 1000 to the hero's own price: with a Shop of 500, rank 0 pays 1500 and rank 2
  // pays 3500.
  const int price = Tables().GetBaseCreatureDataByID(hero.heroId)->Shop + (hero.heroRank + 1) * 1000;
  // The level needed grows by ten with each rank: 15 at rank 0, 35 at rank 2.
  if (hero.heroRank == kHighestRank || hero.heroLv < hero.heroRank * 10 + 15 || Purse().crystal < price) return;
  for (const std::string_view button : {"HeroUp_Button", "HeroUp_Btn", "QUEDINGBtn"}) Press(button);
  WaitFor("his star", [] { return CanPress("HeroUpAnimator/Hero_Button"); });
  Settle();
}

void SpreadPoints(const PlayerHeroData& hero) {
  if (hero.upNum == 0) return;
  Press("Dotter_Toggle");
  Press("five_Toggle");
  // A press is counted as five points, and a remainder takes one more: 12 points need three
  // presses.
  for (int left = hero.upNum; left > 0; left -= 5) Press("skill_force/Button_inc");
  PressAndSettle("Refine_Btn");
  Press("Details_Toggle");
}

// Parsed anew at each call, by which the loop in RaiseInnateSkill notices the level it has just
// raised.
SkillEntry SlotOf(const PlayerHeroData& hero, int index) { return ParseSkillSlots(hero.skills).at(index); }

void RaiseInnateSkill(const PlayerHeroData& hero, int index) {
  if (OpenMission(kDrawsSkills)) return;  // he saves his points for that
  // The level must lie between 1 and one below the number of the skill's levels, and the cost
  // looked up is that of the present level.
  const auto canPay = [&](SkillEntry skill) {
    return skill.level > 0 && skill.level < std::ssize(Tables().GetSkillIDList(skill.id)) &&
           Tables().GetSkillsLvid(skill.id, skill.level)->LearnCost <= Purse().skillPoint;
  };
  while (SlotOf(hero, index).id > 0 && canPay(SlotOf(hero, index))) {
    Press(*Listed("hero_skilllist", index));
    PressAndSettle("SkillUpOk_Button");
  }
}

// The list shows the slot's own book first, then the best.
void LearnBetterBook(const PlayerHeroData& hero, int index) {
  const SkillEntry held = SlotOf(hero, index);
  const Records<PlayerSkillData> books = Player().GetPlayerSkillBookDataOutHave();
  // An empty slot counts as quality 0, so any book of a higher quality improves it.
  const auto quality = [](int id) { return id > 0 ? Tables().GetSkillsLvid(id, 1)->Quality : 0; };
  // Looking at the first book is enough because the best comes first. One of equal quality is not
  // worth a change.
  if (held.id == kLockedSlot || books.empty() || quality(books.front()->skillId) <= quality(held.id)) return;
  Press(*Listed("hero_skilllist", index));
  // In a filled slot the held book takes place 0, which moves the best of the others to place 1.
  Press(*Listed("NowAlllPlayerSKillVIew", held.id == kFreeSlot ? 0 : 1));
  LookAround("the books");
  PressAndSettle("SkillXueXiOkBtn");
}

void WearBetterPieces(const PlayerHeroData& hero) {
  const auto isBetter = [&](const Rec<PlayerItemData>& piece) { return IsBetterFor(hero, *piece); };
  // Asked before the tab is opened, to spare the presses when nothing in the bag is better.
  if (std::ranges::none_of(Player().ReturePlayerItemList(), isBetter)) return;
  Press("Equip_Toggle");
  WaitFor("the best pieces to be worn", [&] {
    const Records<PlayerItemData> bag = Player().ReturePlayerItemList();
    const size_t place = PlaceOf(bag, isBetter);
    // Ends both when no piece is better, where the place equals the bag's size, and when the first
    // better one lies at or past kBagLimit.
    if (place >= std::min(bag.size(), kBagLimit)) return true;
    Press(*Listed("beibaolist", place));
    PressAndSettle("use/zhuangbeiBtn");
    return false;
  });
  Press("Details_Toggle");
}

void RaiseHero(int heroId) {
  const std::string name = Tables().GetBaseCreatureDataByID(heroId)->Name;
  // Turns one hero further at each failed look until the name on the screen is the wanted one.
  WaitFor(name, [&] {
    if (ReadText("HeroPanel/Hero_Name_Text") == name) return true;
    Press("HeroPanel/Right_Button");
    return false;
  });
  // Looked up again for each step, so that none works on a record from before the last presses.
  const auto hero = [&]() -> const PlayerHeroData& { return *Player().GetPlayerHeroDataByID(heroId); };
  // Level goes before rank, because Advance asks for a level that RaiseLevel may just have
  // reached.
  for (const auto step : {RaiseLevel, Advance, SpreadPoints, WearBetterPieces}) step(hero());
  for (int index = 0; index < std::ssize(ParseSkillSlots(hero().skills)); ++index) {
    (IsInnateSlot(index) ? RaiseInnateSkill : LearnBetterBook)(hero(), index);
  }
}

void RaiseHeroes() {
  PressAndSettle("HaveClickHero_Btn");
  LookAround("the hero");
  for (const int heroId : Formation().heroes) {
    // An id of 0 is an empty place in the formation.
    if (heroId != 0) RaiseHero(heroId);
  }
  // The bag is cleared only after the heroes have put on what is better for them, and only from 30
  // pieces on.
  if (Player().ReturePlayerItemList().size() < kFullEnoughBag) return;
  for (const auto button : {"Equip_Toggle", "FenJie_Button", "AllChoose_Button", "SellChoose_Button"}) Press(button);
}

// The follower

int NewestFollower() {
  int newest = 0;
  // The last owned one in the table's order wins; 0 means that he owns none.
  for (const auto& [id, follower] : Tables().GetAllEntourageData()) newest = OwnsFollower(id) ? id : newest;
  return newest;
}

void TakeNewestFollower() {
  Press("suicong_qiehuan_Button");
  // The follower's id less 1 is used as his place in the list.
  Press(*ObjectOfKey(*Listed("suicongView_Content", NewestFollower() - 1), "heroClick_Button"));
  PressAndSettle("suicongList/queding_Button");
}

}  // namespace

void StrengthenTheArmy() {
  if (WantsAHero()) Visit("HeroBtn", BuyAHero);
  if (NewestFollower() > Purse().SuiChong) Visit("TroopsUniverBtn", TakeNewestFollower);
  if (Purse().skillPoint >= kSkillDrawPrice) Visit("skillBtn", DrawSkills);
  // Asks for the lowest tier's price only, as the tier is not settled before the screen is open;
  // DrawTroops checks again with the real one.
  if (HasGoldToSpare(1)) Visit("troopsBtn", DrawTroops);
  Visit("ArmsBtn", [] {
    ArrangeFormation();
    RaiseHeroes();
  });
  if (TempDataSave::LoadPlayerStratagemPoolId() != WantedPool()) Visit("ArmsBtn", ChoosePool);
}

}  // namespace ember::traveller
