// The notice board of the login screen. Each tab shows the text of a GlobalSet row.
#include <array>

#include "engine/base/text.h"
#include "engine/ui/scroll_view.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"

namespace ember {
namespace {

// The row of the first tab; the other two follow it, so the tabs read 1006, 1007 and 1008.
constexpr int kFirstRow = 1006;
// Stands for a line break in the table's text; ShowTab replaces it.
constexpr std::string_view kLineBreakMark = "hche";

struct GonggaoPanelView {
  Ref<Button> ClosePanel;
  std::array<Ref<Object>, 3> tabs;
  std::array<Ref<Button>, 3> tabButtons;
  Ref<Label> GongGao_Text;
  Ref<ScrollView> TextView;

  // The arrays are bound by hand because their widgets have unlike names. A tab and its button
  // must have the same index, which is also the offset of the row.
  void Fields(auto& v) {
    EMBER_VISIT(v, ClosePanel);
    v("GenXingGongGao", tabs[0]);
    v("FanChengMi", tabs[1]);
    v("QQAdd", tabs[2]);
    v("GenXingGongGaoBtn", tabButtons[0]);
    v("FanChengMiBtn", tabButtons[1]);
    v("QQAddBtn", tabButtons[2]);
    EMBER_VISIT(v, GongGao_Text, TextView);
  }
};

class GongGaoView : public BaseUIView<GonggaoPanelView> {
  void OnInit() override {
    UIToolsHelper::SetListener(view.ClosePanel, [this] { Hide(); });
    for (int tab = 0; tab < std::ssize(view.tabs); ++tab) {
      // The index is captured by value, since the loop is over when the button is pressed.
      UIToolsHelper::SetListener(view.tabButtons.at(tab), [this, tab] { ShowTab(tab); });
    }
    ToShow();
  }

  void OnShow() override {
    for (int tab = 0; tab < std::ssize(view.tabs); ++tab) {
      // The first tab is shown whatever its row says; the others need a Value1 other than 0.
      UIToolsHelper::SetGoActive(view.tabs.at(tab), tab == 0 || Tables().GetGlobalByID(kFirstRow + tab)->Value1 != 0);
    }
    // Starts again at the one tab that cannot be hidden.
    ShowTab(0);
  }

  void ShowTab(int shown) const {
    for (int tab = 0; tab < std::ssize(view.tabs); ++tab) {
      view.tabButtons.at(tab)->Owner().Get<Image>()->SetStyle(tab == shown ? "opentab" : "tab");
    }
    view.GongGao_Text->SetText(Replace(Tables().GetGlobalByID(kFirstRow + shown)->Detail, kLineBreakMark, "\n"));
    // Sets the scroll position anew, so that a text does not open where the last one was left.
    view.TextView->SetRelativeY(1);
  }
};

using GongGaoViewModule = BaseUIModule<GongGaoView>;
const RegisterScreen<GongGaoViewModule> kRegistered("GonggaoPanel");

}  // namespace
}  // namespace ember
