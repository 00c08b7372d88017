// What academy, camp, tavern, smithy and shop cost, in the thread's own time. The budgets: a first opening 200 ms, a
// later one 50, a rebuilt list 20, a frame without drawing 1, a picture of a video 33, and 40 MB of pages.
#include <memory>
#include <set>

#include "engine/draw/renderer.h"
#include "engine/ui/button.h"
#include "game/core/events.h"
#include "tests/bench/bench.h"
#include "tests/bench/thread_time.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// `screen` is the middle of the names of the events that open and close it. A null button means
// that the screen is measured without that step.
struct Visit {
  const char *screen, *listButton, *drawButton;
};
constexpr Visit kVisits[] = {{"CHOUKA", "chakanBtn", "OrdinaryRecruiting_Buttonw"},
                             {"GUYONGBING", "BuduiBook_Button", "putongchouBtn"},
                             {"JIUGUAN", nullptr, nullptr},
                             {"BAOKU", "FenJie_Button", nullptr},
                             {"SHOP", nullptr, nullptr}};

// The verb is OPEN or CLOSE: with SHOP the event is OPEN_SHOP_PANEL. The two frames belong to the
// cost, since the panel arrives and is laid out in them.
void Tell(std::string_view verb, const Visit& visit) {
  Service<IUIModuleSystem>().DispatchEvent(fmt::format("{}_{}_PANEL", verb, visit.screen), {});
  RunFrames(2);
}

// The button is looked up before the clock starts, so its screen must be open by then. Some
// callers want only the press and drop the time.
double TimeOfPress(std::string_view key) {
  const Ref<Button> button = WidgetNamed(key)->Get<Button>();
  return MillisecondsOf([&] {
    button->Click();
    RunFrames();
  });
}

// All that the next four seconds paint from, in a window of 1080 pixels.
double MegabytesOfPages() {
  // A set, because the same page at the same level is painted from by many quads and in many looks
  // but takes its memory once.
  std::set<std::pair<const Page*, int>> levels;
  for (int look = 0; look < 40; ++look) {
    RunSeconds(0.1f);
    Paint paint;
    PaintFrame(paint);
    for (const Quad& quad : paint.Quads()) {
      if (quad.page) levels.emplace(quad.page, LevelOf(quad, 1));
    }
  }
  size_t bytes = 0;
  // Four bytes a pixel: a level of 1024 by 1024 adds about 4.2 MB.
  for (const auto& [page, level] : levels) bytes += page->LevelPixels(level).size() * sizeof(uint32_t);
  return static_cast<double>(bytes) / 1e6;
}

// In software, 30 pictures a second.
void MeasureVideo(const Visit& visit) {
  // Declared before the renderer that paints on it, so that it is freed after it.
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
      SDL_CreateRGBSurfaceWithFormat(0, 1920, 1080, 32, SDL_PIXELFORMAT_RGB888), &SDL_FreeSurface);
  SDL_Renderer* const software = SDL_CreateSoftwareRenderer(surface.get());
  Renderer renderer(software);
  const auto draw = [&] {
    renderer.DrawFrame();
    // SDL gathers its drawing calls; without the flush the painting could fall outside the
    // measured time.
    SDL_RenderFlush(software);
  };
  // The first picture has no earlier one to build on, so it is drawn before the measuring begins.
  draw();
  TimeOfPress(visit.drawButton);
  StepTimes pictures;
  // Each picture is noted under the next free step, so every one keeps its own time and none is
  // replaced by a lesser one. Ninety pictures of two frames each are 180 frames, three seconds of
  // play at 60 a second.
  while (pictures.Count() < 90) {
    RunFrames(2);
    pictures.Note(pictures.Count(), MillisecondsOf(draw));
  }
  RunSeconds(1);
  fmt::print("  a picture of the video {:.1f} ms, at worst {:.1f}\n", pictures.Mean(), pictures.Worst());
}

void Measure(const Visit& visit) {
  // Nothing may open the screen before this line, or the first figure would be that of a later
  // opening.
  const double first = MillisecondsOf([&] { Tell("OPEN", visit); });
  Tell("CLOSE", visit);
  const double later = MillisecondsOf([&] { Tell("OPEN", visit); });
  const double frame = MillisecondsOf([] { RunFrames(200); }) / 200;
  // Pressed before the pages are counted in the line printed below, so that the four seconds
  // looked at there include what the draw shows.
  if (visit.drawButton) TimeOfPress(visit.drawButton);
  fmt::print("{}: opens in {:.1f} ms, then {:.1f}; a frame {:.3f} ms; {:.1f} MB\n", visit.screen, first, later, frame,
             MegabytesOfPages());
  if (visit.drawButton) {
    // Clears away the draw begun above, as MeasureVideo presses the same button again and must see
    // the video from its start.
    TimeOfPress("RecruitingMask_Button");
    MeasureVideo(visit);
    TimeOfPress("RecruitingMask_Button");
  }
  if (visit.listButton) {
    const double built = TimeOfPress(visit.listButton);
    // The first press is timed in a statement of its own, because the screen has to be opened anew
    // before the second press, which is timed while the line is printed.
    Tell("OPEN", visit);
    fmt::print("  its list {:.1f} ms, then {:.1f}\n", built, TimeOfPress(visit.listButton));
  }
  // Closed before the next visit, so that no screen adds to the frames of another.
  Tell("CLOSE", visit);
}

}  // namespace

void RunBench(BenchArguments) {
  StartGame();
  LogInVeteran();
  for (const Visit& visit : kVisits) Measure(visit);
}

}  // namespace ember
