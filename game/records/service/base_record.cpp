/*
 * Converts the stored base record to the form that messages carry and back. One table pairs the
 * numeric members of both forms, and all three functions walk through it, so they agree on which
 * numbers exist. The id and the nickname stand outside the table and are copied by hand where a
 * function needs them.
 */
#include "game/records/service/base_record.h"

#include <algorithm>

namespace ember {
namespace {

using Carried = PlayerBaseDataServer;
// A number that is missing here is left at its default by all three conversions, without an error.
constexpr BaseTwin<PlayerBaseInfo> kTwins[] = {
    {&Carried::playerLevel, &PlayerBaseInfo::PlayerLevel},
    {&Carried::playerExp, &PlayerBaseInfo::PlayerExp},
    {&Carried::portrait, &PlayerBaseInfo::Portrait},
    {&Carried::suiChong, &PlayerBaseInfo::SuiChong},
    {&Carried::money, &PlayerBaseInfo::Money},
    {&Carried::crystal, &PlayerBaseInfo::Crystal},
    {&Carried::energy, &PlayerBaseInfo::Energy},
    {&Carried::equipGoin, &PlayerBaseInfo::EquipGoin},
    {&Carried::skillPoint, &PlayerBaseInfo::SkillPoint},
    {&Carried::expGoin, &PlayerBaseInfo::ExpGoin},
    {&Carried::pveMaxLevel, &PlayerBaseInfo::pveMaxLevel},
    {&Carried::battleMoneyMaxLevel, &PlayerBaseInfo::BattleMoneyMaxLevel},
    {&Carried::battleSkillMaxLevel, &PlayerBaseInfo::BattleSkillMaxLevel},
    {&Carried::battleExpMaxLevel, &PlayerBaseInfo::BattleExpMaxLevel},
    {&Carried::battleEquipMaxLevel, &PlayerBaseInfo::BattleEquipMaxLevel},
    {&Carried::wujinShouhuMaxLevel, &PlayerBaseInfo::WujinShouhuMaxLevel},
    {&Carried::wujinPataMaxLevel, &PlayerBaseInfo::WujinPataMaxLevel},
};

}  // namespace

Rec<PlayerBaseDataServer> PartOfBase(const PlayerBaseInfo& base, BaseFields fields) {
  const auto part = New<Carried>();
  for (const auto& [carried, own] : kTwins) {
    // The list names members by their pointers. An empty one, as GetResTime passes without a new
    // day, copies nothing.
    if (std::ranges::count(fields, carried)) (*part).*carried = base.*own;
  }
  return part;
}

Rec<PlayerBaseDataServer> WholeBase(const PlayerBaseInfo& base) {
  const auto whole = New(Carried{.userid = base.Userid, .nickName = base.NickName.value_or("")});
  for (const auto& [carried, own] : kTwins) (*whole).*carried = base.*own;
  return whole;
}

PlayerBaseInfo BaseOfNewRole(const PlayerBaseDataServer& sent) {
  PlayerBaseInfo base{.NickName = sent.nickName};
  for (const auto& [carried, own] : kTwins) base.*own = sent.*carried;
  return base;
}

}  // namespace ember
