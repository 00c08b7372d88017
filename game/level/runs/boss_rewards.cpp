/*
 * Draws one reward from a boss's text. A first draw by weight picks the entry, and its type
 * decides the rest: a resource is only rewritten, while other types draw a quality by weight from
 * the entry's value. Both draws use getProbability, so in both texts the weight must be the second
 * field.
 */
#include "game/level/runs/boss_rewards.h"

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"

namespace ember {
namespace {

using Fields = std::vector<std::string>;

constexpr int kResource = 1, kItem = 2;
constexpr int kFirstCreatureKind = 3, kCreatureKindsEnd = 7;

// The fields of one entry, whose second field is its weight. None when nothing has a weight.
Fields getProbability(std::string_view text, char betweenEntries, char betweenFields) {
  if (text.empty()) return {};
  std::vector<Fields> entries;
  int total = 0;
  for (const std::string& entry : Split(text, betweenEntries)) {
    total += ParseInt(entries.emplace_back(Split(entry, betweenFields)).at(1));
  }
  // The upper bound is left out. With weights 30 and 70 a roll of 45 falls to 15 at the first
  // entry and below 0 at the second, which is taken. An entry of weight 0 is never taken.
  int roll = RandomInt(0, total);
  for (const Fields& entry : entries) {
    if ((roll -= ParseInt(entry[1])) < 0) return entry;
  }
  return {};
}

// "5+20" becomes "1:5:20".
std::string getReward_RES(std::string_view value) { return fmt::format("{}:{}", kResource, Replace(value, "+", ":")); }

std::string getReward_NoRes(int type, std::string_view value) {
  // Any type but the item draws one of the kinds 3 to 6, each as likely.
  const int kind = type == kItem ? kItem : RandomInt(kFirstCreatureKind, kCreatureKindsEnd);
  // Throws when no quality has a weight, unlike the outer draw, which gives an empty reward.
  const std::string quality = getProbability(value, '%', '+').at(0);
  LogMessage("随机装备参数 quality{}, rwtype{}", quality, kind);
  return fmt::format("{}:{}:1", kind, quality);
}

}  // namespace

std::string getBossRewardLst(std::string_view szReward) {
  const Fields entry = getProbability(szReward, '|', ':');
  if (entry.empty()) return "";
  const int type = ParseInt(entry[0]);
  return type == kResource ? getReward_RES(entry.at(2)) : getReward_NoRes(type, entry.at(2));
}

}  // namespace ember
