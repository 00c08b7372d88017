// The mailbox: letters in a recycling list, and the chosen one beside it. Reading, claiming and deleting change the
// player model at once and tell the record service afterwards. Rows keep no state: each shows its mail, and the marker
// when that is the chosen one.
#include <utility>

#include "engine/base/date.h"
#include "engine/ui/scroll_view.h"
#include "game/data/game_day.h"
#include "game/data/list_tools.h"
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/adaptive_reuse_grid.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct MailRow {
  Ref<Object> mail_weidu, mail_yidu, mail_Slect, awardgo;
  Ref<Label> TittleText, WeiTittleText, YiTittleText, TimeText, WeiTimeText, YiTimeText;
  Ref<Button> mailbtn;

  EMBER_FIELDS(mail_weidu, mail_yidu, mail_Slect, awardgo, TittleText, WeiTittleText, YiTittleText, TimeText,
               WeiTimeText, YiTimeText, mailbtn)
};

struct MailPanelView {
  Ref<Label> maiTittle, mail_time, mail_contentText;
  Ref<Button> CloseBtn, getBtn, delBtn;
  Ref<AdaptiveReuseGrid> MailList;
  Ref<ScrollView> listScroll, letterScroll;
  Ref<Object> mail_contentPart, attachment, rewardList, rewardPerfab, wumail, chooseHint;
  MailRow itemperfab;

  EMBER_FIELDS(maiTittle, mail_time, mail_contentText, CloseBtn, getBtn, delBtn, MailList, itemperfab, listScroll,
               letterScroll, mail_contentPart, attachment, rewardList, rewardPerfab, wumail, chooseHint)
};

bool HoldsGift(const PlayerMailData& mail) {
  return (mail.state == kMailUnreadWithGift || mail.state == kMailReadWithGift) && !mail.award.empty();
}

std::string TimeOf(const PlayerMailData& mail) { return DateTimeText(LocalDate(StoredTime(mail.createtime))); }

// By state, and within one the newest first.
Records<PlayerMailData> SortedMail() {
  return SortedBy(Player().GetPlayerMailList(),
                  [](const PlayerMailData& mail) { return std::pair(mail.state, -StoredTime(mail.createtime)); });
}

// The model's record of the same letter, or none.
Rec<PlayerMailData> FindAgain(const PlayerMailData& old) {
  for (const Rec<PlayerMailData>& mail : Player().GetPlayerMailList()) {
    if (mail->createtime == old.createtime && mail->tittle == old.tittle && mail->award == old.award) return mail;
  }
  return nullptr;
}

void MarkAsRead(const Rec<PlayerMailData>& mail) {
  if (!mail->IsUnread()) return;
  mail->state = mail->state == kMailUnread ? kMailRead : kMailReadWithGift;
  PlayerMailHelper::OnUpdateMailAsync(mail);
}

class MailView : public BaseUIView<MailPanelView> {
 public:
  void OnInit() override {
    view.MailList->Init();
    view.MailList->OnItemShow = [this](GridItem& item) { FillRow(item); };
    SetListener(view.getBtn, [this] { getAward(); });
    SetListener(view.delBtn, [this] { delMail(); });
    SetListener(view.CloseBtn, [this] {
      Hide();
      SendEvent(UINotifEnum::UPDATE_MAIN_TIPS);
    });
    ToShow();
  }

  void OnShow() override {
    selectMail = nullptr;
    showMailGrid();
    view.listScroll->SetRelativeY(1);
  }

  // The new list may have been read from the store before the open letter was marked or claimed.
  void FollowReplacedList() {
    if (const Rec<PlayerMailData> old = selectMail) {
      selectMail = FindAgain(*old);
      if (selectMail) selectMail->state = old->state;
    }
    showMailGrid();
  }

 private:
  void showMailGrid() {
    rows_ = SortedMail();
    view.MailList->SetItemCount(static_cast<int>(rows_.size()));
    view.wumail->SetActive(rows_.empty());
    showMailItem();
  }

  void FillRow(const GridItem& item) {
    const auto row = BindKeys<MailRow>(item.itemData->Owner());
    const Rec<PlayerMailData> mail = rows_.at(item.index);
    SetOpenOneAndCloseOneObj(row.mail_weidu, mail->IsUnread(), {row.mail_yidu});
    row.mail_Slect->SetActive(mail == selectMail);
    row.awardgo->SetActive(HoldsGift(*mail));
    for (const Ref<Label>& title : {row.TittleText, row.WeiTittleText, row.YiTittleText}) title->SetText(mail->tittle);
    for (const Ref<Label>& time : {row.TimeText, row.WeiTimeText, row.YiTimeText}) time->SetText(TimeOf(*mail));
    SetListener(row.mailbtn, [this, mail] { Select(mail); });
  }

  void Select(Rec<PlayerMailData> mail) {
    selectMail = mail;
    MarkAsRead(mail);
    view.MailList->RefrashItemGrid();
    showMailItem();
    view.letterScroll->SetRelativeY(1);
  }

  void showMailItem() const {
    view.mail_contentPart->SetActive(static_cast<bool>(selectMail));
    view.chooseHint->SetActive(!selectMail && !rows_.empty());
    if (!selectMail) return;
    view.maiTittle->SetText(selectMail->tittle);
    view.mail_time->SetText(TimeOf(*selectMail));
    view.mail_contentText->SetText(selectMail->content);
    const bool holdsGift = HoldsGift(*selectMail);
    view.attachment->SetActive(holdsGift);
    SetGoActive(view.getBtn, holdsGift);
    SetGoActive(view.delBtn, !holdsGift);
    ShowRewardList(view.rewardList, view.rewardPerfab, holdsGift ? selectMail->award : "");
  }

  void getAward() {
    selectMail->state = kMailRead;
    showMailGrid();
    Claim(selectMail->createtime, selectMail->award);
  }

  static Task<> Claim(int createtime, std::string award) {
    if (co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::Mail, createtime, 0)) {
      SendEvent(UINotifEnum::OPEN_AWARD_PANEL, award);
      PlayerBuduiHelper::OnGetBuduiListAsync();
    }
  }

  void delMail() {
    PlayerMailHelper::OnDeleteMailAsync(selectMail);
    std::erase(Player().GetPlayerMailList(), std::exchange(selectMail, nullptr));
    showMailGrid();
  }

  Rec<PlayerMailData> selectMail;  // none while no letter is open
  // The order in which the list was last built. Reading a letter changes its state but must not move it, or the rows
  // that scroll in would repeat one letter and skip another.
  Records<PlayerMailData> rows_;
};

struct MailViewModule : BaseUIModule<MailView> {
  MailViewModule() {
    WhileShown(UINotifEnum::UPDATE_MAIN_TIPS, [this] { selfView.FollowReplacedList(); });
  }
};

const RegisterScreen<MailViewModule> kRegistered("MailPanel");

}  // namespace
}  // namespace ember
