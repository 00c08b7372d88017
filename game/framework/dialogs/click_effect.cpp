// A small burst under every press, over all screens.
#include "engine/draw/particles/particles.h"
#include "game/framework/screen.h"

namespace ember {
namespace {

struct EffectPanelView {
  Ref<Object> MouseClick;

  EMBER_FIELDS(MouseClick)
};

struct EffectView : BaseUIView<EffectPanelView> {
  void OnShow() override {}

  void MoveClickEffect(Vec2 fromMiddle) const {
    // The object is activated and moved before its particles start, so the burst begins at the new
    // press and not at the last one.
    view.MouseClick->SetActive(true);
    view.MouseClick->SetLocalPosition(Vec3(fromMiddle, 0));
    PlayParticles(*view.MouseClick);
  }
};

struct EffectModule : BaseUIModule<EffectView> {
  EffectModule() {
    WhileShown(UINotifEnum::UPDATE_CLICK_EFFECT, [this](Vec2 place) { selfView.MoveClickEffect(place); });
  }
};

// Constructing this constant registers the module under its screen name; nothing else here refers
// to it.
const RegisterScreen<EffectModule> kRegistered("EffectPanel");

}  // namespace
}  // namespace ember
