// A milestone that the player has reached pays once in each of its three tiers, all of them free.
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/screens/vault/shop/shop_tabs.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// The whole division drops the level within a chapter: pveMaxLevel 34 gives 34 / 10 - 1 = 2. Below
// 10 the result is -1. The hero fund counts the heroes owned.
int ProgressIn(FundType fund) {
  if (fund == kGrowthFund) return Player().PlayerBaseData->PlayerLevel;
  if (fund == kCampaignFund) return Player().PlayerBaseData->pveMaxLevel / 10 - 1;  // chapters won
  return static_cast<int>(Player().GetIPlayerHeroDict().size());
}

// Made and stored at the first look, since the service refuses a claim without it.
Rec<PlayerOneEventData> RecordOf(FundType fund) {
  if (!Player().GetFindOneEventData(OneEventOf(fund))) {
    // The fresh text is sized by the number of milestones, so the fund's table has to be loaded
    // before this.
    Player().CreateOneEvent(OneEventOf(fund), 0, FundClaims::FreshText(Tables().GetFundationDict(fund).size()));
  }
  return Player().GetFindOneEventData(OneEventOf(fund));
}

void ShowMilestone(const FundRow& row, const Fundation& milestone, bool reached) {
  // Both labels get the number, since which of them is seen depends on `reached`.
  for (const Ref<Label>& text : {row.jinde_Text, row.dadao_Text}) text->SetText(std::to_string(milestone.Level));
  SetOpenOneAndCloseOneObj(row.jinde_dadao, reached, {row.jinde_Text->Owner()});
}

// The button needs a milestone that is reached and not yet claimed; otherwise one of the two marks
// explains its absence.
void ShowCell(const FundCell& cell, const std::string& reward, bool reached, bool claimed) {
  ShowPrsRes(cell.reward, reward);
  cell.weidadao->SetActive(!reached);
  cell.yilingqu->SetActive(claimed);
  SetGoActive(cell.claim_Button, reached && !claimed);
}

}  // namespace

// The chosen fund outlives a change of tab, so its toggle is set to match. That is done silently,
// and Choose then draws the fund once at the end.
void FundTab::showjijin() {
  for (const auto& [toggle, fund] :
       {std::pair{chengchang_Toggle, kGrowthFund}, {zhuxian_Toggle, kCampaignFund}, {hero_Toggle, kHeroFund}}) {
    if (fund == nowselectjinji) toggle->SetSilently(true);
    SetListener(toggle, [this, fund](bool on) {
      if (on) Choose(fund);
    });
  }
  Choose(nowselectjinji);
}

void FundTab::Choose(FundType fund) {
  nowselectjinji = fund;
  // The children of both title objects must stand in the order of FundType, counted from the
  // growth fund as 0.
  for (const Ref<Object>& titles : {tittle, buy_tittle}) SetChildActiveByIndex(titles, fund - kGrowthFund);
  showData();
  fundScroll->SetRelativeY(1);
}

// Builds all rows again from the record and the progress of the moment. The scroll is left alone,
// so a claim does not move the list.
void FundTab::showData() {
  const FundClaims claims(RecordOf(nowselectjinji)->EventStr);
  const Rows<Fundation> milestones = Tables().GetFundationDict(nowselectjinji);
  KeepCopies(*award.self, gridcontent, milestones.size());
  for (int index = 0; index < std::ssize(milestones); ++index) {
    const Fundation& milestone = *milestones[index];
    const bool reached = ProgressIn(nowselectjinji) >= milestone.Level;
    const auto row = BindKeys<FundRow>(*gridcontent->Child(index));
    ShowMilestone(row, milestone, reached);
    for (const FundTrack& track : kFundTracks) {
      // kFundTracks holds the tracks of several funds; those of the others have no cell to fill
      // here.
      if (track.fund != nowselectjinji) continue;
      ShowCell(row.Cell(track.tier), FundReward(milestone, track.tier), reached, claims.IsClaimed(track.tier, index));
      SetListener(row.Cell(track.tier).claim_Button, [this, track, index] { Claim(track, index); });
    }
  }
}

// The service marks its own copy of the record.
Task<> FundTab::Claim(FundTrack track, int milestone) {
  // The fund may be switched while the service answers. What follows therefore goes by track.fund
  // and fetches the record again, and not by nowselectjinji.
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::ShopAward, track.awardId, milestone))
    co_return;
  const Rows<Fundation> milestones = Tables().GetFundationDict(track.fund);
  const Rec<PlayerOneEventData> record = RecordOf(track.fund);
  FundClaims claims(record->EventStr);
  // If the local record does not accept the claim, it stays as it is and no award is shown.
  if (!claims.Claim(track.tier, milestone, milestones.size())) co_return;
  // The claim was made on a parsed copy, so it must be written back before showData reads the
  // record again.
  record->EventStr = claims.Text();
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, FundReward(*milestones.at(milestone), track.tier));
  showData();
}

}  // namespace ember
