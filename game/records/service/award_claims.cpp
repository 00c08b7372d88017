// Rewards that the player claims. Only sign-ins, funds and the training ground are noted here; that a mission or a
// mail is claimed once is the screens' business.
#include <algorithm>
#include <map>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/player/client_records.h"
#include "game/data/tables/table_set.h"
#include "game/framework/global_set_type_num.h"
#include "game/records/service/award.h"
#include "game/records/service/record_lists.h"
#include "game/records/service/service_tables.h"

namespace ember {
namespace {

constexpr int kFestivalRows = 1;
constexpr int kFirstTrainingRow = 11;
constexpr float kMostTrainingHours = 11;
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
  const auto step = LastWith(ServiceTables().GetRMBAwardDayList(), &RmbAward::Id, award.awardId);
  if (!step) Refuse(kNoSuchReward);
  award.Grant(step->Give);
}

void ClaimFirstWeekReward(Award& award) {
  if (award.oherID == 1) return award.Grant(ServiceTables().GetActivityStartById(award.awardId)->Reward);
  award.Grant(RewardGroup(ServiceTables().GetGlobalByID(globalSetTypeNum::KaifuHuodongAward)->Value2, award.awardId));
}

void ClaimMail(Award& award) {
  const auto& mailList = award.draft.Change<PlayerMailInfo>().MailList;
  for (const auto& mail : AllWith(mailList, &PlayerMailData::createtime, award.awardId)) {
    award.Grant(mail->award);
    mail->state = kMailRead;
  }
}

// The record's text counts the days that were claimed.
void CountSignIn(Award& award, int oneEventId) {
  const auto record = award.OneEventToChange(oneEventId);
  const int claimed = ParseInt(record->eventStr);
  if (award.awardId < claimed) Refuse(kDataError);
  record->eventStr = std::to_string(ClampedSum(claimed, 1));
  record->extend = TimeStamp();
}

void SignIn(Award& award) {
  CountSignIn(award, OneEventEnums::QianDaoTimes);
  award.Grant(ServiceTables().GetLoginAwardDayList().at(award.awardId)->Give);
}

template <int kOneEventId>
void SignInAtFestival(Award& award) {
  CountSignIn(award, kOneEventId);
  award.Grant(ServiceTables().ActivityList(kFestivalRows).at(award.awardId)->Give);
}

// The row of the player's level, or the nearest below it.
Rec<XunLianChang> TrainingRates(int pveMaxLevel) {
  Rec<XunLianChang> best;
  for (const auto& [id, row] : ServiceTables().All().XunLianChangDict) {
    const bool reached = id >= kFirstTrainingRow && id <= std::max(pveMaxLevel, kFirstTrainingRow);
    if (reached && (!best || id > best->PveId)) best = row;
  }
  if (!best) Refuse(kNoTrainingGround);
  return best;
}

void CollectTrainingGround(Award& award) {
  auto record = award.OneEventToChange(OneEventEnums::Xunlianchang);
  if (!record) {
    record = New(PlayerOneEventDataServer{"0", OneEventEnums::Xunlianchang, TimeStamp()});
    award.draft.Change<PlayerOneEventInfo>().OneList.push_back(record);
  }
  const auto seconds = static_cast<float>(std::max<int64_t>(ClientNowSeconds() - record->extend, 0));
  const float hours = std::min(seconds / 3600, kMostTrainingHours);
  const auto rates = TrainingRates(award.Base().pveMaxLevel);
  for (const auto& [item, perHour] :
       {std::pair(kGems, rates->Gem), {kGold, rates->Money}, {kHeroExp, rates->ExpReward}}) {
    GrantItem(award.Base(), item, Truncate(hours * static_cast<float>(perHour)));
  }
  record->extend = TimeStamp();
}

// A fund's record is "1&1+0+0|45&0+0+0|128&0+0+0": tracks by key, each with a mark for every step that was claimed.
enum Track { kBaseTrack = 1, kMiddleTrack = 45, kHighTrack = 128 };

struct FundTrack {
  int awardId;  // for a paid track also its Shop row
  int fundType;
  int oneEventId;
  Track track;
};
constexpr FundTrack kFundTracks[] = {
    {1, 1, OneEventEnums::JiJinData, kBaseTrack},       {2, 2, OneEventEnums::ZhuxianJJData, kBaseTrack},
    {3, 3, OneEventEnums::ZhaomuJJData, kBaseTrack},    {301, 1, OneEventEnums::JiJinData, kMiddleTrack},
    {302, 1, OneEventEnums::JiJinData, kHighTrack},     {303, 2, OneEventEnums::ZhuxianJJData, kMiddleTrack},
    {304, 2, OneEventEnums::ZhuxianJJData, kHighTrack}, {305, 3, OneEventEnums::ZhaomuJJData, kMiddleTrack},
    {306, 3, OneEventEnums::ZhaomuJJData, kHighTrack},
};

using Tracks = std::map<int, std::string>;

Tracks ParseTracks(std::string_view text) {
  Tracks tracks{{kBaseTrack, ""}, {kMiddleTrack, ""}, {kHighTrack, ""}};
  for (const std::string& part : Split(text, '|')) {
    const auto keyAndSteps = Split(part, '&');
    const auto track = tracks.find(TryParseInt(keyAndSteps.front()).value_or(0));
    if (track != tracks.end() && keyAndSteps.size() > 1) track->second = keyAndSteps.at(1);
  }
  return tracks;
}

// The base track always comes first.
std::string TracksText(const Tracks& tracks) {
  std::vector<std::string> parts;
  for (const auto& [key, steps] : tracks) {
    if (key == kBaseTrack || !steps.empty()) parts.push_back(fmt::format("{}&{}", key, steps));
  }
  return Join(parts, "|");
}

Rec<PlayerOneEventDataServer> FundRecord(Award& award, int oneEventId) {
  auto records =
      AllWith(award.draft.Change<PlayerOneEventInfo>().OneList, &PlayerOneEventDataServer::oneEventId, oneEventId);
  std::erase_if(records, [](const auto& record) { return record->eventStr.empty(); });
  if (records.empty()) Refuse(kDataError);
  return records.back();
}

// Answers whether the step was still open. Missing steps are.
bool MarkStep(std::string& track, size_t step, size_t stepCount) {
  auto marks = track.empty() ? std::vector<std::string>() : Split(track, '+');
  if (marks.size() < stepCount) marks.resize(stepCount, "0");
  if (std::exchange(marks.at(step), "1") == "1") return false;
  track = Join(marks, "+");
  return true;
}

void ClaimFundStep(Award& award) {
  const auto fund = std::ranges::find(kFundTracks, award.awardId, &FundTrack::awardId);
  if (fund == std::end(kFundTracks)) Refuse(kDataError);
  const auto record = FundRecord(award, fund->oneEventId);
  const auto steps = ServiceTables().GetFundationDict(fund->fundType);
  if (award.oherID < 0 || award.oherID >= std::ssize(steps)) Refuse(kDataError);
  if (fund->track != kBaseTrack && ServiceTables().GetShopDataById(award.awardId)->Type != kFundShopType) return;

  Tracks tracks = ParseTracks(record->eventStr);
  if (!MarkStep(tracks.at(fund->track), award.oherID, steps.size())) return;
  record->eventStr = TracksText(tracks);
  const Fundation& step = *steps.at(award.oherID);
  if (fund->track == kBaseTrack) return award.Grant(step.lv0);
  GrantItem(award.Base(), kGems, fund->track == kMiddleTrack ? step.lv45 : step.lv128);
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
