#include "game/framework/widgets/sign_click_sound.h"

#include "engine/object/types.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/toggle.h"
#include "game/framework/sound_system.h"

namespace ember {
namespace {

const RegisterComponent<SignClickSound> kRegistered("SignClickSound");

bool IsPressed(const Object& widget) { return widget.Get<Button>() || widget.Get<Toggle>(); }

// A check box has its style on its box.
bool IsOfTheKit(const Object& widget) {
  const Ref<Object> box = widget.Child("Box");
  const Ref<Image> surface = (box ? *box : widget).Get<Image>();
  return surface && surface->Style();
}

}  // namespace

// Here too for a control with a clip of its own: once it has acted, its screen may be hidden and hear nothing more.
void SignClickSound::PlayFor(Control& control) {
  if (!IsPressed(control.Owner())) return;
  if (const Ref<SignClickSound> own = control.Owner().Get<SignClickSound>()) return own->OnClick();
  if (IsOfTheKit(control.Owner())) Audio().Play(kUsualClip, SoundLayer::Game);
}

void SignClickSound::OnClick() const {
  if (!soundName.empty()) Audio().Play(soundName, SoundLayer::Game);
}

void SignClickSound::OnGesture(const Gesture&) {
  if (!IsPressed(Owner())) OnClick();
}

}  // namespace ember
