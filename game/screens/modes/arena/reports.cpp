// The battle reports, listed like mail. Reading and deleting act at once, and the other side is told afterwards.
#include "engine/base/log.h"
#include "game/data/game_day.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/widgets/copies.h"
#include "game/player/request_helpers.h"
#include "game/screens/modes/arena/arena_screen.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// The numbers matter for sorting: unread is the smaller, so it comes first in ListReports.
enum ReportState { kUnread = 1, kRead };

std::string TimeOf(const PlayerFightReportData& report) {
  const Date date = LocalDate(StoredTime(report.createtime));
  return fmt::format("{:04}/{:02}/{:02} {:02}:{:02}", date.year, date.month, date.day, date.hour, date.minute);
}

// None for a report without a player.
Rec<PlayerPVPBaseData> PlayerOf(const PlayerFightReportData& report) {
  const Rec<PlayerPVPBaseData> card = report.pvpInfo ? report.pvpInfo->playerPVPInfo : nullptr;
  // A card with user id 0 counts as no player.
  return card && card->userId != 0 ? card : nullptr;
}

void ShowDetail(const ReportsPanel& panel, const PlayerFightReportData& report) {
  const Rec<PlayerPVPBaseData> card = PlayerOf(report);
  panel.ZhanbaoGo_info->SetActive(static_cast<bool>(card));
  panel.maiTittle->SetText(card ? report.tittle : "");
  panel.mail_contentText->SetText(card ? report.content : "");
  if (!card) return;
  // A portrait that is not in the table is only logged; the card is shown all the same.
  if (!Tables().GetPortrait(card->portraitId)) {
    LogWarning("PVP 战报头像 ID 无效，玩家：{}，头像ID：{}", card->userId, card->portraitId);
  }
  panel.card.Show(*card);
}

}  // namespace

void PVPView::ShowZhaobao() {
  view.zhanbaopart.self->SetActive(true);
  // Both listeners look up selectedReport_ when pressed, so they follow the current choice without
  // being set again. They need a selected report.
  SetListener(view.zhanbaopart.delZhaobaoBtn, [this] { DeleteReport(); });
  SetListener(view.zhanbaopart.fangwenBtn, [this] {
    ShowPlayerInfoLocal(this, PlayerOf(*selectedReport_)->userId, OccupierOf(*selectedReport_->pvpInfo).userId, 0);
  });
  ListReports();
}

// The unread ones first, and among equals the newest. None is selected.
void PVPView::ListReports() {
  selectedReport_ = nullptr;
  listedReports_ = SortedBy(Player().GetPlayerFightReportList(), [](const PlayerFightReportData& report) {
    // Pairs compare by state first, then by negated time. Unread reports at times 100 and 200 and
    // a read one at 300 are listed as 200, 100, 300.
    return std::pair(report.state, -StoredTime(report.createtime));
  });
  ShowReportRows();
}

// Draws the rows in the order of listedReports_ without sorting again, so a report that has just
// been read keeps its place under the player's finger until ListReports runs.
void PVPView::ShowReportRows() {
  const ReportsPanel& panel = view.zhanbaopart;
  ShowCopies(*panel.itemperfab, panel.mail_list, listedReports_, [this](Object& copy, const auto& report) {
    const auto row = BindKeys<ReportRow>(copy);
    SetOpenOneAndCloseOneObj(row.mail_weidu, report->state == kUnread, {row.mail_yidu});
    row.mail_Slect->SetActive(report == selectedReport_);
    for (const Ref<Label>& title : {row.WeiTittleText, row.YiTittleText}) title->SetText(report->tittle);
    for (const Ref<Label>& time : {row.WeiTimeText, row.YiTimeText}) time->SetText(TimeOf(*report));
    SetListener(row.mailbtn, [this, report] { SelectReport(report); });
  });
  panel.mail_contentPart->SetActive(static_cast<bool>(selectedReport_));
  panel.chooseHint->SetActive(!selectedReport_ && !listedReports_.empty());
  panel.noReports->SetActive(listedReports_.empty());
}

void PVPView::SelectReport(Rec<PlayerFightReportData> report) {
  selectedReport_ = report;
  // The state changes at once, without waiting for the request, so choosing the same report again
  // sends nothing more. The rows are drawn afterwards and already show it as read.
  if (report->state == kUnread) {
    report->state = kRead;
    PlayerFightReportHelper::OnUpdateFightReportAsync(report);
  }
  ShowReportRows();
  ShowDetail(view.zhanbaopart, *report);
}

// Time and state are all that tells reports apart.
void PVPView::DeleteReport() {
  // The request and the erasing both need selectedReport_, so it may be cleared only afterwards,
  // which ListReports does.
  PlayerFightReportHelper::OnDeleteFightReportAsync(selectedReport_);
  std::erase_if(Player().GetPlayerFightReportList(), [&](const auto& report) {
    return report->createtime == selectedReport_->createtime && report->state == selectedReport_->state;
  });
  ListReports();
}

}  // namespace ember
