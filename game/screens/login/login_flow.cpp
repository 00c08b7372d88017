/*
 * Brings the player into the hall, either by login or by creating a role. Both paths send a
 * request, sort out refusals, and then take the player's base and clock before anything that reads
 * them. After that they name the scene, switch the panels by events and ask for the remaining
 * lists. The handling of a reply runs inside Guarded, so that a failure there ends in a message to
 * the player.
 */
#include "game/screens/login/login_flow.h"

#include "engine/app/application.h"
#include "engine/base/log.h"
#include "engine/store/preferences.h"
#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/framework/scene_system.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/player/requests/asking.h"
#include "game/records/player_messages.h"
#include "game/records/player_registry.h"
#include "game/records/save_notices.h"
#include "game/records/service/record_store.h"
#include "game/records/service/refusal.h"
#include "game/screens/login/daily_poll.h"
#include "game/screens/login/save_copies.h"

namespace ember {
namespace {

constexpr const char* kHallScene = "GameHall";

void TellOfFailure(std::string_view message = {}) { ShowTips(message.empty() ? "服务器连接失败" : message); }

// Also lifts the wait mask, since a failure can come before AnswerLogin has done so.
void ReturnToLoginScreen(std::string_view message = {}) {
  SendEvent(UINotifEnum::OPEN_LOGIN_PANEL);
  ShowWaitMask(false);
  TellOfFailure(message);
}

// Every way of closing the notice quits, so nobody plays on without a connection.
void TellOfLoginElsewhere() {
  ShowNotice({.centent = "很抱歉，由于您的账号在别处登录，您和服务器的连接已断开",
              .yes = &Application::Quit,
              .no = &Application::Quit,
              .Close = &Application::Quit});
}

// The saved run belongs to whoever played last.
void NoteWhoPlays() {
  const std::string id = std::to_string(Player().PlayerBaseData->userid);
  // The same player keeps his saved run. Another id, or none stored yet, which reads as "-1", sets
  // the saved level to 0 before the new id is noted.
  if (Preferences::GetText(PreferenceKey::kPlayerId, "-1") == id) return;
  Preferences::SetInt(PreferenceKey::SavedLevel(1), 0);
  Preferences::SetText(PreferenceKey::kPlayerId, id);
}

// The base goes first: NoteWhoPlays reads the user id from it.
void TakePlayer(const PlayerBaseDataServer& base, int64_t serverTime) {
  TakeWholeBase(base);
  Player().StartClock(serverTime);
  // Starts with empty records, inner ones included, so that readers find no null there before any
  // PVP data arrives.
  Player()._PlayerPvpData = New(PlayerPVPData{.playerPVPInfo = New<PlayerPVPBaseData>(),
                                              .suzerain = New(CaptiveData{.playerPVPInfo = New<PlayerPVPBaseData>()})});
  NoteWhoPlays();
}

void TakeOneEvents(const Records<PlayerOneEventDataServer>& stored) {
  Records<PlayerOneEventData> records;
  for (const auto& record : stored)
    records.push_back(New(PlayerOneEventData{record->oneEventId, record->eventStr, record->extend}));
  Player().SetOneEventDataIoacl(records);
}

// The one-events must be in the model before the poll starts, because a new day is applied to
// them.
void EnterAfterLogin(const G2C_LoginGateGame& reply) {
  TakePlayer(*reply.playerBase, reply.serverTime);
  TakeOneEvents(reply.oneEventList);
  Player().SavePlayerFormationDict(reply.fromationList);

  Scenes().CurrentSceneName = kHallScene;
  SendEvent(UINotifEnum::CLOSE_LOGIN_PANEL);
  SendEvent(UINotifEnum::OPEN_LOADING_PANEL);
  SendEvent(UINotifEnum::OPEN_MAIN_PANEL);

  // None of these is awaited, so the panels may be open before the lists arrive.
  PlayerBuduiHelper::OnGetBuduiListAsync();
  PlayerHeroHelper::OnGetHeroListAsync();
  PlayerItemHelper::OnGetItemListAsync();
  PlayerSkillBookHelper::OnGetSkillListAsync();
  PlayerMailHelper::OnGetMailListAsync();
  PlayerFormationHelper::OnGetFormationAsync(false);
  LoginHelper::AddResPro();
  KeepCopiesOfSave();
  // The login's reply can itself announce the new day, so the local counter is reset here as the
  // poll would do.
  if (reply.isKuaTian) ResetVaultRefreshes();
}

// Unlike a login, this takes no one-events from the reply: the model must already hold both
// records below, as they are dereferenced unchecked.
void EnterAsNewRole(const G2C_CreateRole& reply) {
  TakePlayer(*reply.playerBase, reply.serverTime);
  // The service has stamped its own records with this moment.
  const int now = Player().NowServerTime();
  // The two records keep the moment in different places, one as its number and the other as its
  // text.
  Player().GetFindOneEventData(OneEventEnums::Xunlianchang)->Extend = now;
  Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum)->EventStr = std::to_string(now);
  RegisterHelper::AddResPro();
  KeepCopiesOfSave();

  Scenes().CurrentSceneName = kHallScene;
  SendEvent(UINotifEnum::OPEN_LOADING_PANEL);
  SendEvent(UINotifEnum::CLOSE_LOGIN_PANEL);
  SendEvent(UINotifEnum::OPEN_MAIN_PANEL);

  PlayerBuduiHelper::OnGetBuduiListAsync();
  PlayerHeroHelper::OnGetHeroListAsync();
  PlayerItemHelper::OnGetItemListAsync();
  PlayerMailHelper::OnGetMailListAsync();
  PlayerSkillBookHelper::OnGetSkillListAsync();
  PlayerFormationHelper::OnGetFormationAsync(false);
}

// The tutorial's opening story covers the name entry until it ends.
void WelcomeNewPlayer() {
  SendEvent(UINotifEnum::OPEN_LOGIN_NAME);
  SendEvent(UINotifEnum::SHOW_PLAYERGUIDE_STEP, 1);
}

// The order matters: a player without a name and unreadable records have answers of their own, and
// the general error test would otherwise send both back to the login screen. Unreadable records
// are recognised by their message, not by a code.
void AnswerLogin(const G2C_LoginGateGame& reply) {
  LogMessage("登陆gate成功!");
  ShowWaitMask(false);
  if (reply.error == ErrorCode::ERR_NotNickUser) return WelcomeNewPlayer();
  if (reply.message == kUnreadableRecords.message) return OfferToBeginAnew();
  if (reply.error != ErrorCode::ERR_Success) return ReturnToLoginScreen(reply.message);
  if (DataCacheComponent::CanReadAll()) return EnterAfterLogin(reply);
  // The reply is copied into the callback, which may run after OnLoginAsync has finished and
  // released its own.
  OfferToGoOnWithoutAFamily([reply] { EnterAfterLogin(reply); });
}

}  // namespace

Task<> LoginHelper::OnLoginAsync() {
  // Set before the request, so it is in place from the first moment of the session.
  PlayerComponent::SetOFFLineCallBack(&TellOfLoginElsewhere);
  const auto reply = co_await Session().Call(New<C2G_LoginGateGame>());
  if (!Guarded("login", [&] { AnswerLogin(*reply); })) ReturnToLoginScreen();
}

Task<> RegisterHelper::OnCreateRoleAsync(Rec<PlayerBaseDataServer> basedata,
                                         Records<PlayerOneEventDataServer> newOneEventDataList) {
  ShowWaitMask(true);
  const auto reply = co_await Session().Call(
      New(C2G_CreateRole{.playerBase = basedata, .oneEventList = std::move(newOneEventDataList)}));
  // Lifted before the error is looked at, so that the player can try again after a refusal. The
  // login panel is not reopened in that case.
  ShowWaitMask(false);
  if (reply->error != ErrorCode::ERR_Success) co_return TellOfFailure(reply->message);
  if (!Guarded("role creation", [&] { EnterAsNewRole(*reply); })) TellOfFailure();
}

}  // namespace ember
