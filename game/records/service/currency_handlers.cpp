// Changes of the base record that are no awards: currencies, hero levels, the portrait and gift codes.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/model_records.h"
#include "game/records/player_messages.h"
#include "game/records/service/base_record.h"
#include "game/records/service/dispatcher.h"
#include "game/records/service/reward_grant.h"
#include "game/records/service/service_tables.h"
#include "game/records/service/stored_lists.h"

namespace ember {
namespace {

using Store = DataCacheComponent;

enum LevelUp { kAsFarAsPossible = 0, kOneLevel = 1 };

void AddGoldOrGem(const C2G_AddGoldOrGem& request, G2C_AddGoldOrGem& reply) {
  // Gold is taken for pieces only, which could not be stored in a damaged family.
  if (request.goldNum < 0) Store::Get<PlayerItemInfo>();
  auto base = Store::Get<PlayerBaseInfo>();
  GrantItem(base, kGold, std::min(request.goldNum, kMostGoldAtOnce));
  GrantItem(base, kGems, std::min(request.gemNum, kMostGemsAtOnce));
  Store::Set(base);
  reply.playerBase = PartOfBase(base, CarriedFields::kGoldAndGems);
}

int CostOfLeaving(const Rows<EXP>& levels, int level) {
  if (level < 1 || level > std::ssize(levels)) Refuse(kHighestLevel);
  return levels.at(level - 1)->Exp;
}

// Gives the currency that is left. A hero can reach the player's level, but not pass it. A level that costs too much is
// skipped, and a cheaper one after it still counts.
int64_t RaiseHero(const C2G_ChangeExpGoin& request, int64_t pool, int playerLevel, G2C_ChangeExpGoin& reply) {
  const auto levels = ServiceTables().GetEXPList();
  if (pool < CostOfLeaving(levels, request.nowHeroLv)) Refuse(kTooLittleCurrency);
  if (playerLevel <= request.nowHeroLv) Refuse(kHighestLevel);
  reply.upHeroLv = request.nowHeroLv;
  const int last = request.type == kOneLevel ? request.nowHeroLv : std::min<int>(playerLevel - 1, levels.size());
  for (int level = request.nowHeroLv; level <= last; ++level) {
    const int cost = CostOfLeaving(levels, level);
    if (pool < cost) continue;
    pool -= cost;
    ++reply.upHeroLv;
  }
  if (request.type == kOneLevel || reply.upHeroLv >= playerLevel) return pool;
  reply.upHeroExp = ClampToInt(pool);
  return 0;
}

int64_t CostOfReaching(int heroLevel) {
  const auto levels = ServiceTables().GetEXPList();
  int64_t cost = 0;
  for (int level = 1; level < heroLevel; ++level) cost += CostOfLeaving(levels, level);
  return cost;
}

void ChangeExpGoin(const C2G_ChangeExpGoin& request, G2C_ChangeExpGoin& reply) {
  auto base = Store::Get<PlayerBaseInfo>();
  const int64_t pool = int64_t{base.ExpGoin} + request.nowHeroExp;
  const bool isRefund = request.type != kAsFarAsPossible && request.type != kOneLevel;
  base.ExpGoin = ClampToInt(isRefund ? pool + CostOfReaching(request.nowHeroLv)
                                     : RaiseHero(request, pool, base.PlayerLevel, reply));
  Store::Set(base);
  reply.playerBase = PartOfBase(base, CarriedFields::kHeroExperience);
}

void ChangeIcon(const C2G_ChangeIcon& request, G2C_ChangeIcon& reply) {
  Draft draft;
  auto& base = draft.Change<PlayerBaseInfo>();
  base.Portrait = draft.Change<PlayerPVPInfo>().PortraitId = request.portrait;
  base.SuiChong = request.suiChong;
  draft.Store();
  reply.playerBase = PartOfBase(base, CarriedFields::kIcons);
}

void Spend(int& balance, int amount, Refusal shortage) {
  if (balance < amount) Refuse(shortage);
  balance = ClampToInt(int64_t{balance} - amount);
}

void ChangeOtherHuoBi(const C2G_ChangeOtherHuoBi& request, G2C_ChangeOtherHuoBi& reply) {
  // Skill points buy skills, which could not be stored in a damaged family.
  if (request.skillPoint > 0) Store::Get<PlayerSkillsInfo>();
  auto base = Store::Get<PlayerBaseInfo>();
  Spend(base.SkillPoint, request.skillPoint, kTooFewSkillPoints);
  Spend(base.Energy, request.energy, kTooLittleEnergy);
  Store::Set(base);
  reply.playerBase = PartOfBase(base, CarriedFields::kSkillPointsAndEnergy);
}

// The client, which refuses a code that is noted, writes the same text later; a crash before that must not free it.
void NoteRedeemed(PlayerOneEventInfo& events, const std::string& code) {
  const auto redeemed = OneEvent(events, OneEventEnums::ExchangeCode);
  if (!redeemed) return events.OneList.push_back(New(PlayerOneEventDataServer{code, OneEventEnums::ExchangeCode}));
  if (std::ranges::count(Split(redeemed->eventStr, '|'), code) == 0) redeemed->eventStr += "|" + code;
}

void GetExchange(const C2G_GetExchange& request, G2C_GetExchange& reply) {
  const auto award = GameCofigComponent::Inst().AwardOfGiftCode(request.exchangeCode);
  if (!award) Refuse(kNoSuchGiftCode);
  Draft draft;
  auto& base = draft.Change<PlayerBaseInfo>();
  for (const auto& [type, id, count] : ParseRewardList(*award)) {
    if (type == RewardType::Item && id != kHeroExp) GrantItem(base, id, count);
  }
  NoteRedeemed(draft.Change<PlayerOneEventInfo>(), request.exchangeCode);
  draft.Store();
  reply.award = *award;
  reply.exchangeCode = request.exchangeCode;
  reply.playerBase = PartOfBase(base, CarriedFields::kGiftCode);
}

const RegisterHandlers kHandlers(&AddGoldOrGem, &ChangeExpGoin, &ChangeIcon, &ChangeOtherHuoBi, &GetExchange);

}  // namespace
}  // namespace ember
