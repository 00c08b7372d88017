// Rewards that the player claims. Only sign-ins, funds and the training ground are noted here; that a mission or a
// mail is claimed once is the screens' business.
#include <algorithm>

#include "engine/base/number.h"
#include "game/data/funds.h"
#include "game/data/game_day.h"
#include "game/data/global_set_type_num.h"
#include "game/data/model_records.h"
#include "game/data/rewards.h"
#include "game/records/service/award.h"
#include "game/records/service/service_tables.h"
#include "game/records/service/stored_lists.h"

namespace ember {
namespace {

constexpr int kFestivalRows = 1;
constexpr int kFundShopType = 3;

void ClaimMission(Award& award) {
  const auto mission = ServiceTables().FindMissionData(award.awardId);
  if (award.oherID == 1) award.Grant(mission->Reward);
  if (award.oherID == 2) award.Grant(mission->ChapterReward);
}

void ClaimGuidedMission(Award& award) {
  const auto mission = ServiceTables().GetMissionLeaderDataByID(award.awardId);
  if (!mission) Refuse(kNoSuchReward);
  award.Grant(mission->Reward);
}

void ClaimWelcomeStep(Award& award) {
  // Should several rows share the id, the last one counts.
  const auto step = LastWith(ServiceTables().GetRMBAwardDayList(), &RmbAward::Id, award.awardId);
  if (!step) Refuse(kNoSuchReward);
  award.Grant(step->Give);
}

void ClaimFirstWeekReward(Award& award) {
  // The two cases read different tables: with 1, awardId is the id of an activity row; otherwise
  // it picks a group out of the reward text in a global row.
  if (award.oherID == 1) return award.Grant(ServiceTables().GetActivityStartById(award.awardId)->Reward);
  award.Grant(RewardGroup(ServiceTables().GetGlobalByID(globalSetTypeNum::KaifuHuodongAward)->Value2, award.awardId));
}

void ClaimMail(Award& award) {
  const auto& mailList = award.draft.Change<PlayerMailInfo>().MailList;
  // Mails have no other key here than their time, so all that share it are paid and marked as read
  // together. When none matches, the request succeeds and grants nothing.
  for (const auto& mail : AllWith(mailList, &PlayerMailData::createtime, award.awardId)) {
    award.Grant(mail->award);
    mail->state = kMailRead;
  }
}

// The record's text counts the days that were claimed.
void CountSignIn(Award& award, int oneEventId) {
  const auto record = award.OneEventToChange(oneEventId);
  const int claimed = ParseInt(record->eventStr);
  // With "3" in the record, day 2 counts as claimed and is refused, while day 3 is accepted and
  // leaves "4". The days are therefore counted from 0.
  if (award.awardId < claimed) Refuse(kDataError);
  record->eventStr = std::to_string(ClampedSum(claimed, 1));
  record->extend = TimeStamp();
}

void SignIn(Award& award) {
  // Counting comes first so that a claimed day is refused before anything is granted. If the list
  // has no such day, at() fails and the raised count is never stored.
  CountSignIn(award, OneEventEnums::QianDaoTimes);
  award.Grant(ServiceTables().GetLoginAwardDayList().at(award.awardId)->Give);
}

// The festivals share the same rows of rewards, but each counts its days in the record given here.
template <int kOneEventId>
void SignInAtFestival(Award& award) {
  CountSignIn(award, kOneEventId);
  award.Grant(ServiceTables().ActivityList(kFestivalRows).at(award.awardId)->Give);
}

void CollectTrainingGround(Award& award) {
  auto record = award.OneEventToChange(OneEventEnums::Xunlianchang);
  if (!record) {
    // A new record begins at the present time, so the first collection finds hardly any time to
    // pay for.
    record = New(PlayerOneEventDataServer{"0", OneEventEnums::Xunlianchang, TimeStamp()});
    award.draft.Change<PlayerOneEventInfo>().OneList.push_back(record);
  }
  const auto rates = TrainingRates(ServiceTables(), award.Base().pveMaxLevel);
  // Such a refusal also discards the record that may just have been added, since it is only in the
  // draft.
  if (!rates) Refuse(kNoTrainingGround);
  // If the clock was set back, the stored time lies ahead: 50 seconds ahead would give -50, which
  // counts as 0 instead of yielding a negative reward.
  award.Grant(TrainingYield(*rates, std::max<int64_t>(ClientNowSeconds() - StoredTime(record->extend), 0)));
  // The wait starts over, so the same stretch of time is not paid twice.
  record->extend = TimeStamp();
}

Rec<PlayerOneEventDataServer> FundRecord(Award& award, int oneEventId) {
  auto records =
      AllWith(award.draft.Change<PlayerOneEventInfo>().OneList, &PlayerOneEventDataServer::oneEventId, oneEventId);
  // Records without text are passed over, and the last of the others is used. A fund that has only
  // empty ones is refused like one without a record.
  std::erase_if(records, [](const auto& record) { return record->eventStr.empty(); });
  if (records.empty()) Refuse(kDataError);
  return records.back();
}

void ClaimFundStep(Award& award) {
  // The awardId stands for a fund and a tier together; oherID is the step within it.
  const auto track = std::ranges::find(kFundTracks, award.awardId, &FundTrack::awardId);
  if (track == std::end(kFundTracks)) Refuse(kDataError);
  const auto record = FundRecord(award, OneEventOf(track->fund));
  const auto steps = ServiceTables().GetFundationDict(track->fund);
  // With 10 steps, 0 to 9 are accepted. This must precede Claim and the lookup below, which both
  // take the step as given.
  if (award.oherID < 0 || award.oherID >= std::ssize(steps)) Refuse(kDataError);
  // Tiers above the base also need a shop row of the fund type. Otherwise the request ends here as
  // a success that grants nothing.
  if (track->tier != kBaseTier && ServiceTables().GetShopDataById(award.awardId)->Type != kFundShopType) return;

  FundClaims claims(record->eventStr);
  // When the claim is not accepted, the record and the balances stay as they are, and the player
  // gets no error.
  if (!claims.Claim(track->tier, award.oherID, steps.size())) return;
  record->eventStr = claims.Text();
  award.Grant(FundReward(*steps.at(award.oherID), track->tier));
}

constexpr AwardRule kRules[] = {
    {ConfigGetAward::Renwu, &ClaimMission},
    {ConfigGetAward::Sign, &SignIn},
    {ConfigGetAward::Mail, &ClaimMail},
    {ConfigGetAward::XunlianchangAward, &CollectTrainingGround},
    {ConfigGetAward::ShopAward, &ClaimFundStep},
    {ConfigGetAward::MissionLeader, &ClaimGuidedMission},
    {ConfigGetAward::RMBAward, &ClaimWelcomeStep},
    {ConfigGetAward::GuoQingAward, &SignInAtFestival<OneEventEnums::GuoQingData>},
    {ConfigGetAward::ChunjieAward, &SignInAtFestival<OneEventEnums::ChunjieData>},
    {ConfigGetAward::HuodongRenwu, &ClaimFirstWeekReward},
};

}  // namespace

std::span<const AwardRule> ClaimRules() { return kRules; }

}  // namespace ember
