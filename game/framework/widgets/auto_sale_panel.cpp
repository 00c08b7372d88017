// The part AutoSalePanel looks after itself: whoever places it only shows it. It then reads the player's choice, and
// its close button stores what he has ticked.
#include <algorithm>
#include <array>

#include "engine/object/types.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/player/auto_sale.h"

namespace ember {
namespace {

constexpr int kQualitiesOnOffer = 5;  // the best is never sold unseen

struct AutoSaleView {
  std::array<Ref<Button>, kQualitiesOnOffer> boxes;
  std::array<Ref<Object>, kQualitiesOnOffer> ticks;
  Ref<Button> CloseBtn;

  void Fields(auto& v) {
    for (int i = 0; i < kQualitiesOnOffer; ++i) {
      v(fmt::format("Image{}_Button", i + 1), boxes[i]);
      v(fmt::format("Image{}_gouxuan", i + 1), ticks[i]);
    }
    EMBER_VISIT(v, CloseBtn);
  }
};

class AutoSalePanel : public Component {
 public:
  void OnCreated() override {
    view_ = BindKeys<AutoSaleView>(Owner());
    for (int i = 0; i < kQualitiesOnOffer; ++i) UIToolsHelper::SetListener(view_.boxes[i], [this, i] { Flip(i + 1); });
    UIToolsHelper::SetListener(view_.CloseBtn, [this] {
      SetAutoSaleQualities(fenjiesetlist);
      Owner().SetActive(false);
    });
  }

  void OnEnabled() override {
    fenjiesetlist = AutoSaleQualities();
    ShowTicks();
  }

 private:
  void Flip(int quality) {
    if (std::erase(fenjiesetlist, quality) == 0) fenjiesetlist.push_back(quality);
    ShowTicks();
  }

  void ShowTicks() const {
    for (int i = 0; i < kQualitiesOnOffer; ++i) view_.ticks[i]->SetActive(std::ranges::count(fenjiesetlist, i + 1) > 0);
  }

  AutoSaleView view_;
  std::vector<int> fenjiesetlist;
};

const RegisterComponent<AutoSalePanel> kRegistered("AutoSalePanel");

}  // namespace
}  // namespace ember
