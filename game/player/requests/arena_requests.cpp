// The client's side of the arena, the battle reports and the rankings.
#include "engine/base/log.h"
#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/player/requests/asking.h"
#include "game/records/arena_messages.h"

namespace ember {
namespace {

constexpr int kWon = 1;
constexpr int kThursday = 4;
constexpr int kTowerReopeningHour = 6;

constexpr const char* kJoinOffer =
    "加入竞技场后可以和其他玩家进行战斗，每周获得丰富的竞技场奖励。"
    "击败别的玩家可以让他成为你的城民，当然如果你被其他玩家击败也会成为他的城民，是否加入竞技场？";

// Refers into the model's own arena record, so that record and its card must exist before this is
// called. Writing through the reference changes the model.
PlayerPVPBaseData& OwnCard() { return *Player()._PlayerPvpData->playerPVPInfo; }

// Runs when the player accepts the offer. If the award request fails, nothing has been changed in
// the arena record and he has not joined.
Task<> JoinArena() {
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::BuyEnery, 0, 0)) co_return;
  // The record has to exist before the card is sent, because `OnSetPlayerPvpFormationAsync` copies
  // the card out of it.
  Player().CrateNewPlayerPvpData();
  Player().AddPlayerFormationDataServer({Player().GetFormationDatasDict().at(kArenaFormation)});
  PlayerPvpHelper::OnSetPlayerPvpFormationAsync(0);
}

void TakeOwnRecord(const G2C_GetSelfPvpInfo& reply) {
  // The card is overwritten in place, so whoever holds the model's card sees the new values. The
  // lord, two lines on, is replaced as a record instead.
  OwnCard() = *reply.playerPvpInfo->playerPVPInfo;
  Player()._PlayerPvpData->saveFormation = reply.playerPvpInfo->saveFormation;
  Player()._PlayerPvpData->suzerain = reply.playerPvpInfo->suzerain;
  Player().SetCaptiveList(reply.captiveList);
  Player().SetNeighborList(reply.neighborList);
  // Notes the server time of this load, as text, in the one-event record.
  Player().GetFindOneEventData(OneEventEnums::PlayerPVPData)->EventStr = std::to_string(Player().NowServerTime());
}

// Calls the session directly instead of through `Ask`, because the error for a missing arena
// record must lead to the offer to join. `Ask` would show its message as a refusal and return only
// null.
Task<bool> LoadOwnRecord(bool showUI) {
  ShowWaitMask(true);
  const auto reply = co_await Session().Call(New<C2G_GetSelfPvpInfo>());
  ShowWaitMask(false);
  LogMessage("OnGetSelfPvpInfoAsync");
  if (reply->error == ErrorCode::ERR_DBException) {
    ShowTips(reply->message);
    co_return false;
  }
  if (reply->error == ErrorCode::ERR_HaveNotPVPData) {
    ShowNotice({.centent = kJoinOffer, .yes = &JoinArena, .no = [] {}});
    // True here means only that the offer was shown, so a caller cannot conclude from it that a
    // record was loaded.
    co_return true;
  }
  // The model is filled before the event goes out, so the screen opens on the new values.
  TakeOwnRecord(*reply);
  if (showUI) SendEvent(UINotifEnum::OPEN_PVP_PANEL);
  co_return true;
}

// An army is stored under its user id; a later one of the same player replaces the earlier record
// as a whole.
void TakeOpponent(const PlayerFightData& army) {
  Player().GetLocalPlayerFightDataDict()[army.userId] = New(FightInfo{.heroList = army.heroList,
                                                                      .troopsList = army.buduiList,
                                                                      .NickName = army.nickName,
                                                                      .Power = army.power,
                                                                      .Rank = army.rank,
                                                                      .Formation3 = army.formation3});
}

Task<bool> LoadOpponent(C2G_GetPlayerFightInfo request) {
  const auto reply = co_await Ask(request, WaitMask::Around);
  if (!reply) co_return false;
  TakeOpponent(*reply->playerData);
  // A reply can carry a second army. It is stored only when it is present and has a user id other
  // than 0, so no entry arises under id 0.
  if (reply->zLZPlayerData && reply->zLZPlayerData->userId != 0) TakeOpponent(*reply->zLZPlayerData);
  co_return true;
}

// The ranking record is used with other meanings here: `levels` holds the arena rank and
// `playerformation` the power as text. A card with rank 12 and power 3400 gives 12 and "3400".
// `rankLv` is not set.
Rec<HighPlayerData> OwnRankingEntry() {
  const PlayerPVPBaseData& card = OwnCard();
  return New(HighPlayerData{.playerName = card.nickName,
                            .portraitId = card.portraitId,
                            .levels = card.rank,
                            .playerId = card.userId,
                            .playerformation = std::to_string(card.power)});
}

}  // namespace

Task<bool> PlayerPvpHelper::OnGetSelfPvpInfoAsync(bool showUI) { return FalseOnFailure(LoadOwnRecord(showUI)); }

Task<> PlayerPvpHelper::OnSetPlayerPvpFormationAsync(int saveFormation) {
  // A copy is sent, so that filling in the id, name and portrait leaves the model's card as it
  // was, and later changes to that card do not reach a request that still waits.
  const auto card = New(OwnCard());
  card->userId = Player().PlayerBaseData->userid;
  card->nickName = Player().PlayerBaseData->nickName;
  card->portraitId = Player().PlayerBaseData->portrait;
  co_await Ask(C2G_SetPlayerPvpFormation{.playerPvpInfo = card, .saveFormation = saveFormation});
}

Task<> PlayerPvpHelper::OnGetCaptiveInfoAsync() {
  const auto reply = co_await Ask(C2G_GetCaptiveInfo{}, WaitMask::Around);
  if (!reply) co_return;
  // The list is stored before the event, since the event carries no captives itself.
  Player().SetCaptiveList(reply->captiveList);
  SendEvent(UINotifEnum::PVP_CAPLIST_SHOW);
}

Task<bool> PlayerPvpHelper::OnGetPlayerFightInfoAsync(int64_t userid, int Typefight) {
  return FalseOnFailure(LoadOpponent({.userId = userid, .typefight = Typefight}));
}

Task<> PlayerPvpHelper::OnSetPvpFightReslutAsync(int64_t defuserid, int fightType, int64_t chengzhuId, int win,
                                                 int posid) {
  // A won revolt frees the player in the model at once, before the service has answered: the
  // lord's card becomes an empty one. A refusal does not bring the old card back; the next load of
  // the own record does replace the lord.
  if (win == kWon && fightType == ArenaFight::Revolt) {
    Player()._PlayerPvpData->suzerain->playerPVPInfo = New<PlayerPVPBaseData>();
  }
  const auto reply = co_await Ask(C2G_SetPvpFightReslut{
      .fightUserId = defuserid, .fightType = fightType, .chengzhuId = chengzhuId, .winResult = win, .posId = posid});
  // From here on the result in the reply counts, not the `win` that was passed in. Unless it is 1,
  // neither the record nor the ranking is touched.
  if (!reply || reply->winResult != kWon) co_return;
  // The ranking entry and its `rankLevel` are read from the own card, so the record is loaded
  // again first; otherwise the rank from before the fight would be sent. No arena screen opens for
  // this.
  if (!co_await OnGetSelfPvpInfoAsync(false)) co_return;
  co_await Ask(C2G_UpPVPHighPlayerData{.playerHighData = OwnRankingEntry(), .rankLevel = OwnCard().rankLevel});
}

Task<> PlayerPvpHelper::OnSheMianFuloAsync(int64_t shemianid) {
  co_await Ask(C2G_SheMianFulo{.shemianUserId = shemianid}, WaitMask::Around);
}

Task<> PlayerPvpHelper::OnGetHighPlayerListAsync() {
  // The own card's `rankLevel` chooses which ranking is asked for, so the arena record must have
  // been loaded before.
  const auto reply = co_await Ask(C2G_GetPVPHighPlayerList{.rankLevel = OwnCard().rankLevel}, WaitMask::Around);
  if (!reply) co_return;
  Player().SetPvpHighPlayerDataListDict(reply->highPlayerList);
  // The player's own place travels with the event, as the model keeps no own entry for the arena
  // ranking.
  SendEvent(UINotifEnum::PVP_PAIHANGBANG_SHOW, reply->selfPaiMing);
}

Task<> PlayerFightReportHelper::OnGetFightReportListAsync() {
  const auto reply = co_await Ask(C2G_GetFightReportList{});
  if (!reply) co_return;
  Player().SavePlayerFightReportDict(reply->fightReportList);
  SendEvent(UINotifEnum::PVP_ZHAOBAO_SHOW);
}

Task<> PlayerFightReportHelper::OnUpdateFightReportAsync(Rec<PlayerFightReportData> frdata) {
  co_await Ask(C2G_UpdateFightReport{.fightReport = std::move(frdata)});
}

Task<> PlayerFightReportHelper::OnDeleteFightReportAsync(Rec<PlayerFightReportData> frdata) {
  co_await Ask(C2G_DelFightReport{.fightReport = std::move(frdata)});
}

Task<> HighPlayerHelper::OnGetHighPlayerListAsync() {
  const auto reply = co_await Ask(C2G_GetHighPlayerList{}, WaitMask::Around);
  // After a refusal the ranking held so far stays.
  if (reply) Player().SetHighPlayerDataListDict(reply->highPlayerList);
}

Task<> HighPlayerHelper::OnGetJiXieHighPlayerListAsync() {
  const auto reply = co_await Ask(C2G_GetJiXieHighPlayerList{}, WaitMask::Around);
  if (!reply) co_return;
  Player().SetJiXieHighPlayerDataListDict(reply->highPlayerList);
  SendEvent(UINotifEnum::HUODONG_PAIHANGBANG_SHOW);
}

Task<> HighPlayerHelper::OnUpdateHighPlayerAsync(Rec<HighPlayerData> pdata) {
  co_await Ask(C2G_UpHighPlayerData{.playerHighData = std::move(pdata)}, WaitMask::HideAfterReply);
}

Task<> HighPlayerHelper::OnUpdateJixieHighPlayerAsync(Rec<HighPlayerData> pdata) {
  co_await Ask(C2G_UpJiXieHighPlayerData{.playerHighData = std::move(pdata)}, WaitMask::HideAfterReply);
}

Task<> WujinpataHelper::OnGetHighPlayerListAsync() {
  const auto reply = co_await Ask(C2G_GetWujinptaList{}, WaitMask::Around);
  if (reply) Player().SetWujinpataHighPlayerDataListDict(reply->highPlayerList);
}

Task<> WujinpataHelper::OnUpdateHighPlayerAsync(Rec<HighPlayerData> pdata) {
  const Date now = Player().GetNowDateTime();
  // At 5:59 on a Thursday the score is dropped, at 6:00 it is sent. The caller's entry in the
  // model keeps the score either way, and nothing sends it later by itself.
  if (now.weekday == kThursday && now.hour < kTowerReopeningHour) co_return;
  co_await Ask(C2G_UpWujinptaData{.playerHighData = std::move(pdata)}, WaitMask::HideAfterRefusal);
}

}  // namespace ember
