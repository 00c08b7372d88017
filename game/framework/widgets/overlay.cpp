/*
 * Makes each listed closer hide the window first and then raise `closed`, so that handlers find it
 * already hidden.
 */
#include "game/framework/widgets/overlay.h"

#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<Overlay> kRegistered("Overlay");

}  // namespace

void Overlay::OnCreated() {
  for (const Ref<Button>& closer : closers) {
    closer->clicked.Add([this] {
      Owner().SetActive(false);
      closed.Raise(PathOf(*this));
    });
  }
}

}  // namespace ember
