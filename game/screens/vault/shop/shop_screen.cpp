// The shop's frame: five tabs under one resource bar. It always opens on the diamonds.
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"
#include "game/player/player_data_controller.h"
#include "game/screens/vault/shop/shop_tabs.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// The types of Shop rows that lead to a tab.
enum ShopType { kFundTiers = 3, kMonthCards = 4, kFirstPackType = 6, kLastPackType = 10 };

// Each toggle shows its tab's object by itself.
struct ShopPanelView {
  Ref<Toggle> zhuanshi_Tog, yueka_Tog, jijin_Tog, libao_Tog, ziyuan_Tog;
  Ref<Button> CloseBtn;
  Ref<Label> expText;
  GoodsTab zuanshipart, ziyuanpart;
  MonthCardTab yuekapart;
  GiftPackTab libaopart;
  FundTab jijinpart;

  EMBER_FIELDS(zhuanshi_Tog, yueka_Tog, jijin_Tog, libao_Tog, ziyuan_Tog, CloseBtn, expText, zuanshipart, ziyuanpart,
               yuekapart, libaopart, jijinpart)
};

// Clicks, opening and outside requests all go through Select, which fills a tab at the moment it
// is chosen. A tab therefore shows the player's state as of its last selection.
class ShopView : public BaseUIView<ShopPanelView> {
 public:
  void OnInit() override {
    SetListener(view.CloseBtn, [this] { Hide(); });
    for (const Ref<Toggle>& tab :
         {view.zhuanshi_Tog, view.yueka_Tog, view.jijin_Tog, view.libao_Tog, view.ziyuan_Tog}) {
      SetListener(tab, [this, tab](bool on) {
        // The toggle that goes off reports too; without this test it would select itself again.
        if (on) Select(tab);
      });
    }
    ToShow();
  }

  void OnShow() override {
    Select(view.zhuanshi_Tog);
    ShowRes();
  }

  // Type 3 leads to the funds, 4 to the month cards and 6 to 10 to the packs. Other types, such as
  // 5, leave the current tab in place.
  void SelectByType(int type) {
    if (type == kFundTiers) Select(view.jijin_Tog);
    if (type == kMonthCards) Select(view.yueka_Tog);
    if (type >= kFirstPackType && type <= kLastPackType) Select(view.libao_Tog);
  }

  void ShowRes() const {
    // The resource event is not bound to the screen being shown, so it can arrive when there is no
    // view to write to.
    if (!SelfUIView) return;
    view.expText->SetText(std::to_string(Player().PlayerBaseData->ExpGoin));
    // The buttons of this tab depend on the balance and the energy bought today, so a purchase has
    // to redraw them.
    if (view.ziyuan_Tog->IsOn()) showZiyuan(view.ziyuanpart);
  }

 private:
  void Select(Ref<Toggle> tab) {
    // Silent, because the listener calls Select itself and would otherwise run it a second time.
    tab->SetSilently(true);
    if (tab == view.zhuanshi_Tog) showZuanshi(view.zuanshipart);
    if (tab == view.yueka_Tog) showYueka(view.yuekapart);
    if (tab == view.jijin_Tog) view.jijinpart.showjijin();
    if (tab == view.libao_Tog) showLibao(view.libaopart);
    if (tab == view.ziyuan_Tog) showZiyuan(view.ziyuanpart);
  }
};

struct ShopViewModule : BaseUIModule<ShopView> {
  ShopViewModule() {
    WhileShown(UINotifEnum::UPDATE_SHOP_UI, [this](int type) { selfView.SelectByType(type); });
    On(UINotifEnum::UPDATE_MAIN_RES, [this] { selfView.ShowRes(); });
  }
};

const RegisterScreen<ShopViewModule> kRegistered("ShopPanel");

}  // namespace
}  // namespace ember
