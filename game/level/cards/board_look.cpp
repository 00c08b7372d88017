/*
 * Shows short-lived signs on the board, none of which hands anything back to the caller. Texts go
 * to the main FloatingTexts and are dropped when that or the main camera is missing.
 */
#include "game/level/cards/board_look.h"

#include "engine/draw/camera.h"
#include "engine/draw/floating_texts.h"
#include "game/combat/look/floating_text.h"
#include "game/combat/look/vfx.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/units/vfx_creater.h"

namespace ember {
namespace {

constexpr float kLandingSeconds = 1;
constexpr float kTextRise = 0.35f;  // so little that it stays on its own cell

}  // namespace

void FloatText(std::string_view text, Vec3 place, Vec3 direction, bool isStacked) {
  const Ref<FloatingTexts> texts = FloatingTexts::Main();
  const Ref<Camera> camera = Camera::Main();
  if (!texts || !camera) return;
  // The drift is wanted on the screen, so the world direction is projected on the camera's right
  // and up axes. With a camera pitched down by 60 degrees, kUp gives (0, 0.5) and so a drift of
  // 0.175.
  const Vec2 onScreen(glm::dot(direction, camera->Right()), glm::dot(direction, camera->Up()));
  texts->Add({.text = std::string(text),
              .place = place,
              .drift = onScreen * kTextRise,
              .color = kFloatingYellow,
              .isStacked = isStacked});
}

void ShowBoardText(Object& object, float height, std::string_view text) {
  FloatText(text, object.Position() + kUp * height, kUp, false);
}

void ShowBoardEffect(const char* name, Object& object) { Game().vfxCreater->GetVfx(name, object); }

void ShowLanding(const Object& cell) {
  ShowEffect(FindTemplate("Prefabs/Board/Landing"), {.position = cell.Position()}, kLandingSeconds);
}

}  // namespace ember
