// What a new player starts with, as far as the client decides it. Heroes, troops and mail come from the service.
#include "game/data/funds.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"
#include "game/screens/login/login_flow.h"
#include "game/screens/login/login_screen.h"

namespace ember {
namespace {

// Fields that are not named here keep the defaults of the record.
PlayerBaseDataServer StartingBase(std::string name) {
  return {.nickName = std::move(name),
          .playerLevel = 5,
          .portrait = 1,
          .suiChong = 1,
          .money = 1000,
          .crystal = 200,
          .energy = 6,
          .equipGoin = 3000,
          .skillPoint = 300,
          .pveMaxLevel = kFirstCampaignLevel,
          .battleMoneyMaxLevel = 401,
          .battleSkillMaxLevel = 501,
          .battleExpMaxLevel = 601,
          .battleEquipMaxLevel = 701,
          .wujinShouhuMaxLevel = 301,
          .wujinPataMaxLevel = 201};
}

// A vector made from a count alone holds zeros, so a count of 3 with '|' gives "0|0|0".
std::string Zeros(size_t count, char separator) { return JoinInts(std::vector<int>(count), separator); }

std::vector<PlayerOneEventData> StartingOneEvents() {
  // Both lengths come from the tables, so the texts below grow with the chapters and the fund's
  // steps. The star text has one entry more than there are levels: 30 levels would give 31 zeros.
  const size_t levels = kLevelsPerChapter * Tables().GetMigongZhangjieCount();
  const size_t fundSteps = Tables().GetFundationDict(kGrowthFund).size();
  // Each row is an id, a text and a number. For PlayerPVPData the number is the stock of arena
  // tickets, so a new player can pay for ten fights.
  return {
      {OneEventEnums::newPlayerGuide, "1", 1},     {OneEventEnums::ThreeStarPass, Zeros(levels + 1, '|'), 0},
      {OneEventEnums::RuchangjuanNum, "0", 12},    {OneEventEnums::WujinPataDate, "0", 0},
      {OneEventEnums::ShouhuModelTongGuo, "0", 0}, {OneEventEnums::Xunlianchang, "0", 0},
      {OneEventEnums::DeliayTask, "0", 0},         {OneEventEnums::JiJinData, FundClaims::FreshText(fundSteps), 0},
      {OneEventEnums::YuekaData, "0+0|0+0", 0},    {OneEventEnums::PortraitList, "1|2|3", 0},
      {OneEventEnums::PlayerPVPData, "0", 10},     {OneEventEnums::SuiCongList, "1+0", 0},
  };
}

}  // namespace

// This is a plain function that hands on the task of the helper, so the player model already holds
// the records when the request is made. Each record is made twice, once for the model and once for
// the service, whose form puts the text before the id.
Task<> LoginView::CreateRole(std::string name) {
  Records<PlayerOneEventDataServer> oneEvents;
  for (const PlayerOneEventData& record : StartingOneEvents()) {
    Player().SetSingOneEventDataDict(New(record));
    oneEvents.push_back(New(PlayerOneEventDataServer{record.EventStr, record.OneEventId, record.Extend}));
  }
  return RegisterHelper::OnCreateRoleAsync(New(StartingBase(std::move(name))), std::move(oneEvents));
}

}  // namespace ember
