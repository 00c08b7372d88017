// Most players have a graphics card. Here OpenGL runs on the processor, and must show what the software renderer shows.
#include <SDL.h>
#include <gmock/gmock.h>

#include <numeric>

#include "engine/draw/letterbox.h"
#include "engine/draw/renderer.h"
#include "tests/game/combat/army.h"
#include "tests/game/combat/fight_view.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr glm::ivec2 kWindow{1280, 720};
constexpr int kNotable = 24;             // of 255, between two shades
// A picture of 1280 by 720 has 921,600 pixels, so 184 notable ones still pass and 185 do not.
constexpr double kMostNotable = 0.0002;  // of a picture

// Compares the three lower bytes one by one and leaves out the top one. A difference of 24 passes,
// 25 is notable. The casts matter: unsigned bytes would wrap round when the second is the greater.
bool IsNotable(uint32_t one, uint32_t other) {
  return std::ranges::any_of(std::array{0, 8, 16}, [=](int shift) {
    return std::abs(static_cast<int>(one >> shift & 255) - static_cast<int>(other >> shift & 255)) > kNotable;
  });
}

SDL_Window* NewWindow() { return SDL_CreateWindow("", 0, 0, kWindow.x, kWindow.y, 0); }

// Each test gets two renderers, on windows of equal size, that draw the same quads. Any problem
// logged meanwhile also fails the test, in TearDown.
class GraphicsCard : public testing::Test {
 protected:
  void SetUp() override {
    // SDL reads this when its video starts, so it has to be set before SDL_Init.
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0) << SDL_GetError();
    SDL_Renderer* const made = MakeCardRenderer(NewWindow());
    // TearDown runs after a skip too; both pointers are still null then, and resetting them does
    // nothing.
    if (!made) GTEST_SKIP() << "no OpenGL here";
    card_ = std::make_unique<Renderer>(made);
    software_ = std::make_unique<Renderer>(SDL_CreateRenderer(NewWindow(), -1, SDL_RENDERER_SOFTWARE));
  }

  void TearDown() override {
    EXPECT_THAT(log_.Problems(), testing::IsEmpty());
    // The renderers go before SDL_Quit, which takes down the video system they belong to.
    card_.reset();
    software_.reset();
    SDL_Quit();
  }

  // Both draw the card's list: that of the software renderer has fewer poses.
  void ExpectSamePicture(std::string_view shown) {
    Paint paint;
    paint.pixelsPerUnit = Letterbox(kWindow).PixelsPerUnit();
    paint.software = false;
    PaintFrame(paint);
    for (Renderer* const renderer : {card_.get(), software_.get()}) renderer->Draw(paint.Quads());
    const std::vector<uint32_t> drawn = card_->ReadPixels(), expected = software_->ReadPixels();
    const int notable =
        std::inner_product(drawn.begin(), drawn.end(), expected.begin(), 0, std::plus<int>(), &IsNotable);
    EXPECT_LT(notable, kMostNotable * std::ssize(drawn)) << shown;
  }

 private:
  LogCatcher log_;
  std::unique_ptr<Renderer> card_, software_;
};

// Each screen is opened from the hall and closed again before the next. The button's name goes
// into the message, so a failure tells which screen differs.
TEST_F(GraphicsCard, ShowsTheScreensOfTheHall) {
  OpenStartScene();
  LogInVeteran();
  ExpectSamePicture("the hall");
  for (const std::string_view button :
       {"migongBtn", "troopsBtn", "baokuBtn", "changeHead", "mailBtn", "TaskBtn", "wanfaBtn", "huodongBtn", "skillBtn",
        "HeroBtn", "TroopsUniverBtn", "ArmsBtn"}) {
    ClickAtOnce(fmt::format("MainPanel/{}", button));
    RunSeconds(0.4f);
    ExpectSamePicture(fmt::format("the screen of {}", button));
    ClickAtOnce("CloseBtn");
    RunFrames(3);
  }
}

TEST_F(GraphicsCard, ShowsAFight) {
  BeginFight("1001*12@3,2001*8,101*1@5", "5004*10@3,3001*6,6001*6", 1, true);
  DressField();
  // These are steps, not moments: the fight is compared after 1, 3 and 5 seconds.
  for (const float seconds : {1, 2, 2}) {
    RunSeconds(seconds);
    ExpectSamePicture("the fight");
  }
}

}  // namespace
}  // namespace ember
