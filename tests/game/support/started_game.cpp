/*
 * Starts the game and lets tests look at its screens and drive them directly. The window size is
 * set before the application begins, and the tutorial is turned off before the scene opens.
 * StartGame takes a visible EffectPanel as the sign that the first screens stand.
 */
#include "tests/game/support/started_game.h"

#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/store/scenes.h"
#include "engine/ui/button.h"
#include "game/core/build_settings.h"
#include "game/core/events.h"
#include "game/framework/screen_controller.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {

void OpenStartScene(glm::ivec2 window) {
  Application::SetWindowSize(window);
  Application::Begin();
  TheBuildSettings().isNewGuide = false;
  ASSERT_TRUE(OpenScene("Start"));
}

void StartGame(glm::ivec2 window) {
  OpenStartScene(window);
  ASSERT_TRUE(RunUntil([] { return IsScreenShown("EffectPanel"); }));
}

Ref<Object> ScreenNamed(std::string_view prefabName) { return Screens().RootOf(prefabName); }

bool IsScreenShown(std::string_view prefabName) {
  // A root alone is not enough, since a hidden screen can still have one.
  const Ref<Object> screen = ScreenNamed(prefabName);
  return screen && screen->IsActive();
}

void Send(Event<int> event, int number) {
  SendEvent(event, number);
  PlayFrames(3);
}

void ClickAtOnce(std::string_view name) { WidgetNamed(name)->Get<Button>()->Click(); }

}  // namespace ember
