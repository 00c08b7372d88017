// The smithy has three pages: the bag with the trading area beside it, star-up and forge. The last two work on a piece
// that the player chooses in the bag. Every showing begins with the bag.
#include <optional>

#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"
#include "game/screens/vault/jiaoyi_part.h"
#include "game/screens/vault/smithing_page.h"
#include "game/screens/vault/vault_bag.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct BaokuPanelView {
  Ref<Button> CloseBtn;
  Ref<Toggle> equip_Tog, uplevel_Tog, dazao_Tog;
  BagWidgets beibaopart;
  JiaoyiWidgets jiaoyipart;
  SmithingWidgets startuppart, dazaopart;

  EMBER_FIELDS(CloseBtn, equip_Tog, uplevel_Tog, dazao_Tog, beibaopart, jiaoyipart, startuppart, dazaopart)
};

// The parts are optionals because they can be built only in OnInit, from the widgets of the view.
// Each page is shown by hiding all of them first and then turning on those that are wanted.
class BaoKuView : public BaseUIView<BaokuPanelView> {
 public:
  void OnInit() override {
    bag_.emplace(view.beibaopart);
    jiaoyiPart.emplace(view.jiaoyipart, TradingCallbacks());
    BindSmithing(starUp_.emplace(Smithing::StarUp, view.startuppart), view.uplevel_Tog, view.startuppart);
    BindSmithing(forge_.emplace(Smithing::Forge, view.dazaopart), view.dazao_Tog, view.dazaopart);
    SetListener(view.equip_Tog, [this](bool on) {
      if (on) ShowBagPage();
    });
    SetListener(view.CloseBtn, [this] { Hide(); });
    ToShow();
  }

  void OnShow() override {
    // The tab is set without its listener and the page shown directly, so the bag is drawn anew
    // even if its tab was still on.
    view.equip_Tog->SetSilently(true);
    ShowBagPage();
  }

 private:
  BaoKuJiaoyiPart::Callbacks TradingCallbacks() {
    return {.onBackpackNeedRefresh = [this] { bag_->openBeibao(); },
            .onShowEquipDetail = [this](Rec<PlayerItemData> piece, int index) { ShowOffer(*piece, index); },
            .onNewOffers = [this] { bag_->CloseOffer(); }};
  }

  void ShowOffer(const PlayerItemData& piece, int index) {
    bag_->ShowOffer(piece, jiaoyiPart->GetShopGoodsPrice(index),
                    [this, index] { return jiaoyiPart->TryBuyShopGoods(index); });
  }

  void BindSmithing(SmithingPage& page, Ref<Toggle> tab, const SmithingWidgets& widgets) {
    // Refers to the page inside its optional, so that optional must not be filled again while the
    // listeners are in use.
    const auto showWith = [this, &page](Rec<PlayerItemData> piece) {
      HidePages();
      page.Show(std::move(piece));
    };
    SetListener(tab, [showWith](bool on) {
      if (on) showWith(nullptr);
    });
    // Opens the bag without the trading area and passes showWith as the chooser. A press on a
    // piece then hides the bag and returns to this page with it, while the tab stays as it was.
    SetListener(widgets.selectbtn_Button, [this, showWith] {
      HidePages();
      bag_->openBeibao(showWith);
    });
  }

  void ShowBagPage() {
    HidePages();
    bag_->openBeibao();
    jiaoyiPart->Show();
  }

  void HidePages() const {
    for (const Ref<Object>& page :
         {view.beibaopart.self, view.jiaoyipart.self, view.startuppart.self, view.dazaopart.self}) {
      page->SetActive(false);
    }
  }

  // Declared ahead of the trading part, whose callbacks use it, and therefore destroyed after it.
  std::optional<VaultBag> bag_;
  std::optional<BaoKuJiaoyiPart> jiaoyiPart;
  std::optional<SmithingPage> starUp_, forge_;
};

const RegisterScreen<BaseUIModule<BaoKuView>> kRegistered("BaokuPanel");

}  // namespace
}  // namespace ember
