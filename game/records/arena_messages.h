// The requests that concern other players, each below its reply.
#pragma once

#include "engine/base/fields.h"
#include "game/data/player_records.h"
#include "game/records/message_base.h"

namespace ember {

// Rankings

struct G2C_GetHighPlayerList : Response {
  std::vector<Rec<HighPlayerData>> highPlayerList;
};
// A request takes two opcodes, its own and the next one for its reply: 197 here makes 198 the
// reply's, so the next request can start at 199. A doubled opcode fails when the host wakes.
struct C2G_GetHighPlayerList : RequestFor<G2C_GetHighPlayerList, 197> {};

// Adds nothing to Response, so the sender learns no more than the error and its message.
struct G2C_UpHighPlayerData : Response {};
struct C2G_UpHighPlayerData : RequestFor<G2C_UpHighPlayerData, 199> {
  Rec<HighPlayerData> playerHighData;
  // For printing alone: a field left out here still reaches the handler but is missing from the
  // printed request.
  EMBER_FIELDS(playerHighData)
};

struct G2C_GetWujinptaList : Response {
  std::vector<Rec<HighPlayerData>> highPlayerList;
};
struct C2G_GetWujinptaList : RequestFor<G2C_GetWujinptaList, 210> {};

struct G2C_UpWujinptaData : Response {};
struct C2G_UpWujinptaData : RequestFor<G2C_UpWujinptaData, 212> {
  Rec<HighPlayerData> playerHighData;
  EMBER_FIELDS(playerHighData)
};

struct G2C_GetPVPHighPlayerList : Response {
  std::vector<Rec<HighPlayerData>> highPlayerList;
  // Stays 0 unless a handler sets it.
  int selfPaiMing = 0;  // the player's own place
};
struct C2G_GetPVPHighPlayerList : RequestFor<G2C_GetPVPHighPlayerList, 232> {
  int rankLevel = 0;
  EMBER_FIELDS(rankLevel)
};

struct G2C_UpPVPHighPlayerData : Response {};
struct C2G_UpPVPHighPlayerData : RequestFor<G2C_UpPVPHighPlayerData, 234> {
  Rec<HighPlayerData> playerHighData;
  // Sent beside the record, which has a rankLv of its own; nothing here keeps the two equal.
  int rankLevel = 0;
  EMBER_FIELDS(playerHighData, rankLevel)
};

struct G2C_GetJiXieHighPlayerList : Response {
  std::vector<Rec<HighPlayerData>> highPlayerList;
};
struct C2G_GetJiXieHighPlayerList : RequestFor<G2C_GetJiXieHighPlayerList, 236> {};

struct G2C_UpJiXieHighPlayerData : Response {};
struct C2G_UpJiXieHighPlayerData : RequestFor<G2C_UpJiXieHighPlayerData, 238> {
  Rec<HighPlayerData> playerHighData;
  EMBER_FIELDS(playerHighData)
};

// The arena

struct G2C_GetPlayerFightInfo : Response {
  // Both records stay empty when the request is refused, as it is while the arena is closed, so
  // look at the error before reading them.
  Rec<PlayerFightData> playerData;
  Rec<PlayerFightData> zLZPlayerData;  // who occupies that player's city
};
struct C2G_GetPlayerFightInfo : RequestFor<G2C_GetPlayerFightInfo, 214> {
  int64_t userId = 0;
  int typefight = 0;
  EMBER_FIELDS(userId, typefight)
};

struct G2C_GetSelfPvpInfo : Response {
  Rec<PlayerPVPData> playerPvpInfo;
  std::vector<Rec<CaptiveData>> captiveList;
  std::vector<Rec<PlayerPVPData>> neighborList;
  int changed = 0;
};
// Refused while the arena is closed, whereas C2G_GetCaptiveInfo is accepted and gets an empty
// list.
struct C2G_GetSelfPvpInfo : RequestFor<G2C_GetSelfPvpInfo, 216> {};

struct G2C_GetCaptiveInfo : Response {
  std::vector<Rec<CaptiveData>> captiveList;
};
struct C2G_GetCaptiveInfo : RequestFor<G2C_GetCaptiveInfo, 218> {
  int64_t userId = 0;
  EMBER_FIELDS(userId)
};

struct G2C_SetPlayerPvpFormation : Response {};
struct C2G_SetPlayerPvpFormation : RequestFor<G2C_SetPlayerPvpFormation, 220> {
  // Just the flat part of a PlayerPVPData, without its suzerain.
  Rec<PlayerPVPBaseData> playerPvpInfo;
  int saveFormation = 0;
  EMBER_FIELDS(playerPvpInfo, saveFormation)
};

namespace ArenaFight {
// Unscoped within a namespace: the values need the prefix, yet turn into the int of fightType
// without a cast. Their order gives the numbers, 0 to 2.
enum Type { Attack, Revolt, AttackOnOccupier };
}
struct G2C_SetPvpFightReslut : Response {
  int winResult = 0;
};
struct C2G_SetPvpFightReslut : RequestFor<G2C_SetPvpFightReslut, 222> {
  int64_t fightUserId = 0;
  int fightType = ArenaFight::Attack;
  int64_t chengzhuId = 0;
  // What the sender reports; the reply has a separate winResult, which is 0 by default.
  int winResult = 0;
  int posId = 0;
  EMBER_FIELDS(fightUserId, fightType, chengzhuId, winResult, posId)
};

struct G2C_SheMianFulo : Response {};
// Refused while the arena is closed, unlike the result of a fight, which is accepted.
struct C2G_SheMianFulo : RequestFor<G2C_SheMianFulo, 224> {
  int64_t shemianUserId = 0;
  EMBER_FIELDS(shemianUserId)
};

// Battle reports

struct G2C_GetFightReportList : Response {
  std::vector<Rec<PlayerFightReportData>> fightReportList;
};
struct C2G_GetFightReportList : RequestFor<G2C_GetFightReportList, 226> {};

struct G2C_UpdateFightReport : Response {};
struct C2G_UpdateFightReport : RequestFor<G2C_UpdateFightReport, 228> {
  Rec<PlayerFightReportData> fightReport;
  EMBER_FIELDS(fightReport)
};

struct G2C_DelFightReport : Response {};
struct C2G_DelFightReport : RequestFor<G2C_DelFightReport, 230> {
  // The whole report goes along. The record has no id field, so a handler has to find the stored
  // one by its content, such as createtime.
  Rec<PlayerFightReportData> fightReport;
  EMBER_FIELDS(fightReport)
};

}  // namespace ember
