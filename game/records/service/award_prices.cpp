// What the player pays for. Most rules only take the price: the screen then stores what was bought, in a request of its
// own that reaches the disk together with this one. A draw reads the family of its gains first: if that is damaged,
// they could not be stored.
#include "engine/base/number.h"
#include "game/data/global_set_type_num.h"
#include "game/data/prices.h"
#include "game/records/service/award.h"
#include "game/records/service/service_tables.h"
#include "game/records/service/stored_lists.h"

namespace ember {
namespace {

constexpr Price kAttributeReset{.gems = 100};
constexpr Price kEnergyPrice{.gems = 100};
constexpr int kEnergyBought = 3;
// In 64 bits, so that the product with the requested rank cannot overflow an int: 3,000,000 times
// 1000 would already be too much for one.
constexpr int64_t kGemsPerHeroRank = 1000;

void Take(int& balance, int64_t price) {
  // A price of 0 passes even with a negative balance. Pay has already turned down negative prices,
  // so past this test a price is 0 or no larger than the balance, and the cast below loses
  // nothing.
  if (price > 0 && balance < price) Refuse(kTooLittleCurrency);
  balance -= static_cast<int>(price);
}

void Pay(Award& award, Price price) {
  // Subtracting a negative price would add money. A hero with a Shop price of 500 and an oherID of
  // -1 comes to 500 - 1000 = -500 and is refused here.
  if (price.gold < 0 || price.gems < 0) Refuse(kDataError);
  // If the gold then falls short, the gems are already gone from the draft, but the refusal keeps
  // it from being stored.
  Take(award.Base().Crystal, price.gems);
  Take(award.Base().Money, price.gold);
}

void PayAttributeReset(Award& award) { Pay(award, kAttributeReset); }

void PayTroopDraw(Award& award) {
  award.draft.Read<PlayerBuduiInfo>();
  const Price either = TroopDrawPrice(award.awardId);
  if (award.oherID == kInGold) Pay(award, {.gold = either.gold});
  if (award.oherID == kInGems) Pay(award, {.gems = either.gems});
}

void PayTablePrice(Award& award) {
  // Only this row leads to a gain in skills. For the other rows a damaged skill family does not
  // stand in the way of paying.
  if (award.awardId == globalSetTypeNum::ChouSkillPrice) award.draft.Read<PlayerSkillsInfo>();
  const auto row = ServiceTables().GetGlobalByID(award.awardId);
  // The row keeps its gold price as a number and its gem price as text, hence the parsing in the
  // next case.
  if (award.oherID == kInGold) Pay(award, {.gold = row->Value1});
  if (award.oherID == kInGems) Pay(award, {.gems = ParseInt(row->Value2)});
}

void PayForging(Award& award) { Pay(award, SmithingPrice(ServiceTables(), award.awardId, award.oherID)); }

void PayPortrait(Award& award) { Pay(award, {.gems = ServiceTables().GetPortrait(award.awardId)->Price}); }

void BuyEnergy(Award& award) {
  Pay(award, kEnergyPrice);
  GrantItem(award.Base(), kEnergy, kEnergyBought);
}

void BuyWare(Award& award) {
  const auto row = ServiceTables().GetShopDataById(award.awardId);
  Pay(award, {.gems = ParseInt(row->Price)});
  // What a row sells can depend on the campaign progress. When there is no ware to grant, the rule
  // only takes the price.
  const auto ware = WareOf(ServiceTables(), *row, award.Base().pveMaxLevel);
  if (ware) GrantItem(award.Base(), ware->id, ware->count);
}

void BuyHeroOrRank(Award& award) {
  auto& heroes = award.draft.Change<PlayerHeroInfo>().HeroList;
  // An empty list is treated as faulty data, not as a player buying a first hero.
  if (heroes.empty()) Refuse(kDataError);
  // An oherID of 0 costs just the Shop price, and 3 costs 3000 gems more.
  Pay(award, {.gems = ServiceTables().GetBaseCreatureDataByID(award.awardId)->Shop + kGemsPerHeroRank * award.oherID});
  // Looked up before anything is added, so a newly bought hero does not get the extra rank as
  // well.
  const auto owned = AllWith(heroes, &PlayerHeroData::heroId, award.awardId);
  for (const auto& hero : owned) hero->heroRank = ClampedSum(hero->heroRank, 1);
  if (owned.empty()) heroes.push_back(NewHero(award.awardId));
}

void UpgradeTroop(Award& award) {
  const auto& troops = award.draft.Change<PlayerBuduiInfo>().BuduiList;
  const auto troop = LastWith(troops, &PlayerBuduiData::buduiId, award.awardId);
  if (!troop) Refuse(kDataError);
  const auto row = ServiceTables().GetBaseCreatureDataByID(award.awardId);
  // Cards and gold both go by the level before the upgrade, so the level may rise only after both
  // were read.
  const int cards = ServiceTables().GetTroopsUpNum(row->Quality, troop->buduiLevel, row->GachaPool);
  if (troop->buduiNum < cards) Refuse(kTooFewCards);
  Pay(award, {.gold = ServiceTables().GetTroopsUpGold(row->Quality, troop->buduiLevel, row->GachaPool)});
  troop->buduiLevel = ClampedSum(troop->buduiLevel, 1);
  // With 10 cards and a need of 4, 6 remain. The check above keeps this from falling below 0.
  troop->buduiNum -= cards;
}

constexpr AwardRule kRules[] = {
    {ConfigGetAward::Gem100, &PayAttributeReset}, {ConfigGetAward::BuduiCost, &UpgradeTroop},
    {ConfigGetAward::ChouTroop, &PayTroopDraw},   {ConfigGetAward::EquipFix, &PayForging},
    {ConfigGetAward::GlobaSet, &PayTablePrice},   {ConfigGetAward::HeroUp, &BuyHeroOrRank},
    {ConfigGetAward::BuyKing, &PayPortrait},      {ConfigGetAward::BuyEnery, &BuyEnergy},
    {ConfigGetAward::ShopBuy, &BuyWare},
};

}  // namespace

std::span<const AwardRule> PriceRules() { return kRules; }

}  // namespace ember
