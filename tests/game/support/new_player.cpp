/*
 * Logs a player in through the login code without screens, and runs frames until the session has
 * no waiting request, so that results can be read.
 */
#include "tests/game/support/new_player.h"

#include "game/records/service/record_store.h"
#include "game/records/session.h"
#include "game/screens/login/login_flow.h"
#include "game/screens/login/login_screen.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {

void FinishRequests() {
  if (!RunUntil([] { return !Session().HasWaitingRequests(); })) Fail("the requests do not end");
}

PlayerBaseData& Base() { return *Player().PlayerBaseData; }
PlayerOneEventData& Record(int id) { return *Player().GetFindOneEventData(id); }

void LogInNewPlayer() {
  LoadTables();
  Finish(LoginView::CreateRole("阿烬"));
}

void LogInAgain() {
  LoadTables();
  Finish(LoginHelper::OnLoginAsync());
}

// The stored mail list is swapped for a single mail that carries the reward, which is then claimed
// by its time, 1. The old list comes back before a failed claim is reported, so the gift leaves no
// mail behind.
void GivePlayer(const std::string& rewardList) {
  constexpr int kTimeOfNoOtherMail = 1;
  const auto before = DataCacheComponent::Get<PlayerMailInfo>();
  DataCacheComponent::Set(
      PlayerMailInfo{.MailList = {New(PlayerMailData{.award = rewardList, .createtime = kTimeOfNoOtherMail})}});
  const bool given = Finish(PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::Mail, kTimeOfNoOtherMail, 0));
  DataCacheComponent::Set(before);
  if (!given) Fail("{} cannot be given", rewardList);
}

}  // namespace ember
