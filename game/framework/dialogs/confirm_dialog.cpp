// The confirm dialog. It hides when a button's action has returned, and with it a question that the action has asked:
// open that one by TimeHelper::Invoke(..., 0).
#include "game/core/event_bodies.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"

namespace ember {
namespace {

struct CommonPanelView {
  Ref<Button> closeBtn, QUXIAOBtn, QUEDINGBtn;
  Ref<Label> TittleText, ContentText, QUXIAO_Text;

  EMBER_FIELDS(closeBtn, QUXIAOBtn, QUEDINGBtn, TittleText, ContentText, QUXIAO_Text)
};

struct CommonView : BaseUIView<CommonPanelView> {
  void OnShow() override {
    Bind(view.closeBtn, &NoticeAction::Close);
    Bind(view.QUXIAOBtn, &NoticeAction::no);
    Bind(view.QUEDINGBtn, &NoticeAction::yes);
    if (noticeAction->title.empty()) noticeAction->title = Tables().GetLanguageByKey("Tip");
    view.TittleText->SetText(noticeAction->title);
    view.ContentText->SetText(noticeAction->centent);
    view.QUXIAO_Text->SetText(noticeAction->quxiaotext);
  }

  void Bind(Ref<Button> button, std::function<void()> NoticeAction::* action) {
    UIToolsHelper::SetListener(button, [this, action] {
      if (const auto run = (*noticeAction).*action) run();  // a copy: it may replace the notice
      Hide();
    });
  }

  Rec<NoticeAction> noticeAction;
};

struct CommonViewModule : BaseUIModule<CommonView> {
  CommonViewModule() { OpenWith(UINotifEnum::OPEN_COMMON_PANEL, selfView.noticeAction); }
};

const RegisterScreen<CommonViewModule> kRegistered("CommonPanel");

}  // namespace
}  // namespace ember
