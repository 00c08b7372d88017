/*
 * Draws a reward from weighted text entries and puts it into the running game. The text is split
 * into entries, one is drawn, its type picks a grant function, and each of these hands back a
 * Grant: whether it worked, and the words for the player, which are shown in both cases. The draws
 * follow the caller's seed, so their number and order decide what a cell yields.
 */
#include "game/level/runs/floor/floor_rewards.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/combat/battle_scene.h"
#include "game/combat/pickups/add_item.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/sound_system.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/troop_rules.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr float kTipSeconds = 2;

struct Grant {
  bool succeeded;
  std::string tip;
};

std::optional<PickupEntry> ValidEntry(const std::string& text) {
  try {
    // The parser throws on malformed text; a weight of 0 or less ends in the same warning.
    if (PickupEntry entry = ParsePickupEntry(text); entry.weight > 0) return entry;
  } catch (const std::exception&) {
  }
  LogWarning("忽略无效的幻境奖励配置：{}", text);
  return {};
}

// One of the level's reward troops, else of the floor's kinds, in its first tier. 0 for none.
int GetHuanJinRewardTroopId() {
  if (const int troop = Battle().GetRewardMonId(); troop > 0) return troop;
  const auto enemy = Armies().TryCreateHuanJinEnemyTroopData(TowerMap().CurLevel());
  // The id stands before the first plus sign: "301+2.5" gives 301, from which the branch is then
  // taken off.
  return enemy ? TroopIdWithoutBranch(ParseInt(Split(enemy->troopData, '+').front())) : 0;
}

Grant GrantStones(int amount) {
  Master().AddStone(amount);
  return {true, fmt::format("获得战场金币{}", amount)};
}

Grant GrantEquipment() {
  // Asked before the draw, so a full bag fails with nothing drawn and the cell keeps its reward.
  if (!HasRoomForFoundPiece()) return {false, "装备已满"};
  const Rec<PlayerItemData> piece = DrawFoundPiece();
  if (!piece) return {false, "装备奖励生成失败"};
  ThisRun().outEquipDataList.push_back(piece);
  return {true, "获得" + Tables().GetItemDataDictByID(piece->itemid)->Name};
}

Grant GrantTroop(int troopId) {
  if (troopId <= 0) return {false, "部队奖励生成失败"};
  ThisRun().outTroopRewardList.push_back(troopId);
  const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(troopId);
  return {true, "获得" + (troop ? troop->Name : "部队")};
}

Grant GrantCurrency(int& purse, ItemId item, int amount) {
  const int gained = DrawFoundAmount(amount);
  // The purse is a field of the run. The tip names what was drawn, not the configured amount.
  purse = ClampedSum(purse, gained);
  return {true, fmt::format("获得{}{}", Tables().GetItemDataDictByID(item)->Name, gained)};
}

Grant TryGrantHuanJinReward(const PickupEntry& reward) {
  TempDataSave& run = ThisRun();
  const int amount = std::max(0, reward.amount);
  switch (reward.type) {
    case PickupType::Stones: return GrantStones(amount);
    case PickupType::Equipment: return GrantEquipment();
    case PickupType::Troop: return GrantTroop(GetHuanJinRewardTroopId());
    case PickupType::Crystals: return GrantCurrency(run.outCrystal, kGems, amount);
    case PickupType::Coins: return GrantCurrency(run.outCoin, kGold, amount);
  }
  LogWarning("幻境奖励格暂不支持奖励类型：{}", static_cast<int>(reward.type));
  return {false, "奖励配置错误"};
}

}  // namespace

std::optional<PickupEntry> TryRollHuanJinReward(std::string_view text) {
  if (IsEmptyList(Trim(text))) return {};
  std::vector<PickupEntry> entries;
  int total = 0;
  for (const std::string& piece : Split(text, '|')) {
    if (const std::optional<PickupEntry> entry = ValidEntry(piece)) {
      total = ClampedSum(total, entry->weight);
      entries.push_back(*entry);
    }
  }
  int draw = RandomInt(0, total);
  for (const PickupEntry& entry : entries) {
    // Weights 30, 50 and 20 split the draw into ranges: 45 less 30 is 15, less 50 is below 0, so
    // the second entry wins, as it does for draws from 30 to 79.
    if ((draw -= entry.weight) < 0) return entry;
  }
  return {};
}

bool TryCollectHuanJinReward() {
  const Rec<Migong> level = ThisLevel();
  const std::optional<PickupEntry> reward = TryRollHuanJinReward(level->BoxAndMonsterReward);
  if (!reward) {
    LogError("幻境奖励格配置无效：MigongId={}，BoxAndMonsterReward={}", level->MiGongID, level->BoxAndMonsterReward);
    // Nothing was granted, yet true: the caller then clears the cell, so a broken table does not
    // stop the token there again and again.
    return true;
  }
  const Grant grant = TryGrantHuanJinReward(*reward);
  if (grant.succeeded) Audio().Play("coins", SoundLayer::UI);
  View().ShowTipStr(grant.tip, kTipSeconds);
  return grant.succeeded;
}

}  // namespace ember
