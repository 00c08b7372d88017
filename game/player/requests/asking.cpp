/*
 * Tells accepted replies from refusals for the request helpers and carries base records into the
 * player model. A single table pairs the carried fields with those of the model. Both ways of
 * copying run over it: one takes just the fields that a request names, the other builds a whole
 * new record.
 */
#include "game/player/requests/asking.h"

#include <algorithm>

#include "game/core/events.h"
#include "game/player/player_data_controller.h"
#include "game/records/save_notices.h"
#include "game/records/service/refusal.h"

namespace ember {
namespace {

using Carried = PlayerBaseDataServer;
// A field without a pair here is copied by neither function. The user id and name are left out on
// purpose of a partial copy: only `TakeWholeBase` sets them.
constexpr BaseTwin<PlayerBaseData> kTwins[] = {
    {&Carried::playerLevel, &PlayerBaseData::PlayerLevel},
    {&Carried::playerExp, &PlayerBaseData::PlayerExp},
    {&Carried::portrait, &PlayerBaseData::portrait},
    {&Carried::suiChong, &PlayerBaseData::SuiChong},
    {&Carried::money, &PlayerBaseData::money},
    {&Carried::crystal, &PlayerBaseData::crystal},
    {&Carried::energy, &PlayerBaseData::energy},
    {&Carried::equipGoin, &PlayerBaseData::EquipGoin},
    {&Carried::skillPoint, &PlayerBaseData::skillPoint},
    {&Carried::expGoin, &PlayerBaseData::ExpGoin},
    {&Carried::pveMaxLevel, &PlayerBaseData::pveMaxLevel},
    {&Carried::battleMoneyMaxLevel, &PlayerBaseData::BattleMoneyMaxLevel},
    {&Carried::battleSkillMaxLevel, &PlayerBaseData::BattleSkillMaxLevel},
    {&Carried::battleExpMaxLevel, &PlayerBaseData::BattleExpMaxLevel},
    {&Carried::battleEquipMaxLevel, &PlayerBaseData::BattleEquipMaxLevel},
    {&Carried::wujinShouhuMaxLevel, &PlayerBaseData::WujinShouhuMaxLevel},
    {&Carried::wujinPataMaxLevel, &PlayerBaseData::WujinPataMaxLevel},
};

}  // namespace

void ShowWaitMask(bool shown) { SendEvent(UINotifEnum::OPEN_WAIT_PANEL, shown); }

bool Accepts(const Response& reply, WaitMask mask) {
  if (mask == WaitMask::Around || mask == WaitMask::HideAfterReply) ShowWaitMask(false);
  if (reply.error == ErrorCode::ERR_Success || reply.message.empty()) return true;
  // The notice of unreadable records is held back while the player is already being told of them;
  // other messages are shown regardless.
  if (reply.message != kUnreadableRecords.message || !IsTellingOfDamagedFamily()) ShowTips(reply.message);
  if (mask == WaitMask::HideAfterRefusal) ShowWaitMask(false);
  return false;
}

Task<bool> FalseOnFailure(Task<bool> operation) {
  try {
    // Awaited inside the try, because what the operation throws comes out at this point.
    co_return co_await operation;
  } catch (...) {
    LogFailure("request", std::current_exception());
  }
  co_return false;
}

void TakePartOfBase(const PlayerBaseDataServer& sent, BaseFields fields) {
  PlayerBaseData& base = *Player().PlayerBaseData;
  for (const auto& [carried, own] : kTwins) {
    // Fields that were not named keep the model's value, whatever the sent record holds in them.
    if (std::ranges::count(fields, carried)) base.*own = sent.*carried;
  }
}

void TakeWholeBase(const PlayerBaseDataServer& sent) {
  PlayerBaseData base{.userid = sent.userid, .nickName = sent.nickName};
  for (const auto& [carried, own] : kTwins) base.*own = sent.*carried;
  // The finished record replaces the old one, so references taken to the old record do not follow.
  Player().PlayerBaseData = New(std::move(base));
}

}  // namespace ember
