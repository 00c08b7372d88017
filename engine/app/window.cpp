#include "engine/app/window.h"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <utility>

#include "engine/base/failure.h"
#include "engine/base/text.h"
#include "engine/input/event.h"
#include "engine/input/text_input.h"
#include "engine/store/preferences.h"

namespace ember {
namespace {

// The real border is known only when the window stands, and then it is too late to choose its size.
constexpr glm::ivec2 kRoomForBorder{8, 48};
constexpr glm::ivec2 kShape{16, 9};
constexpr int kSmallestSteps = 40;  // 640 by 360
constexpr int kMostSteps = 1000;
constexpr int kMostStepsInSoftware = 120;  // 1920 by 1080
constexpr int kFramesToRest = 180;
constexpr int kPausedWaitMilliseconds = 200;

// How the player left the window. Its size is that outside of full screen.
constexpr std::string_view kFullScreenKey = "window.full", kWidthKey = "window.width", kHeightKey = "window.height";

bool IsDriver(std::string_view name) { return name == SDL_GetCurrentVideoDriver(); }

// Without a display SDL takes an unseen driver by itself, and reports no error.
bool OpenDisplay() {
  if (std::getenv("SDL_VIDEODRIVER")) return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
  return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && !IsDriver("offscreen") && !IsDriver("dummy");
}

// As large as it was left, or else as the desktop and the renderer allow.
SDL_Rect FirstPlace(int mostSteps = kMostSteps) {
  SDL_Rect usable{0, 0, 1280, 720};
  SDL_GetDisplayUsableBounds(0, &usable);
  const glm::ivec2 room = glm::ivec2(usable.w, usable.h) - kRoomForBorder;
  const glm::ivec2 largest =
      kShape * std::clamp(std::min(room.x / kShape.x, room.y / kShape.y), kSmallestSteps, mostSteps);
  const glm::ivec2 left{Preferences::GetInt(kWidthKey, largest.x), Preferences::GetInt(kHeightKey, largest.y)};
  const glm::ivec2 size = glm::min(left, glm::max(largest, glm::min(room, kShape * mostSteps)));
  return {usable.x + (usable.w - size.x) / 2, usable.y + (usable.h - size.y) / 2, size.x, size.y};
}

void Place(SDL_Window* window, const SDL_Rect& place) {
  SDL_SetWindowSize(window, place.w, place.h);
  SDL_SetWindowPosition(window, place.x, place.y);
}

bool IsFullScreen(SDL_Window* window) { return (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) != 0; }

// Hidden, since making the renderer may replace it. In full screen as large as the display: without a window manager
// nobody would enlarge it.
SDL_Window* MakeWindow(const RunOptions& options) {
  const bool full = options.fullScreen || Preferences::GetInt(kFullScreenKey, options.fullScreenAtFirst) != 0;
  SDL_Rect place = FirstPlace();
  if (full) SDL_GetDisplayBounds(0, &place);
  const Uint32 flags =
      SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  SDL_Window* window = SDL_CreateWindow(options.title.c_str(), place.x, place.y, place.w, place.h, flags);
  if (!window) Fail("无法打开游戏窗口（{}）。", SDL_GetError());
  SDL_SetWindowMinimumSize(window, kShape.x * kSmallestSteps, kShape.y * kSmallestSteps);
  return window;
}

// Asking OpenGL itself costs a tenth of a second and 60 MB.
bool HasGraphicsDevice() {
  return std::ranges::any_of(std::array{"/dev/dri", "/dev/nvidiactl", "/dev/dxg"}, [](const char* device) {
    std::error_code unreachable;
    return std::filesystem::exists(device, unreachable);
  });
}

// Without a graphics card OpenGL runs on the processor, where it takes several times as long as the software renderer.
bool IsEmulatedOpenGl() {
  constexpr unsigned kRendererName = 0x1F01;
  const auto ask = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  const char* name = ask && SDL_GL_GetCurrentContext() ? ask(kRendererName) : nullptr;
  return name && (Contains(name, "llvmpipe") || Contains(name, "softpipe"));
}

SDL_Renderer* MakeRenderer(SDL_Window* window, bool software) {
  const bool insisted = SDL_GetHint(SDL_HINT_RENDER_DRIVER) != nullptr;
  const bool tryCard = !software && (insisted || HasGraphicsDevice());
  if (SDL_Renderer* renderer = tryCard ? MakeCardRenderer(window, SDL_RENDERER_PRESENTVSYNC) : nullptr) {
    if (insisted || !IsEmulatedOpenGl()) return renderer;
    SDL_DestroyRenderer(renderer);
  }
  // Else the finished picture would go through OpenGL after all. Wayland has no other way.
  if (!IsDriver("wayland")) SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  if (!IsFullScreen(window)) Place(window, FirstPlace(kMostStepsInSoftware));
  SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
  if (!renderer) Fail("无法在窗口中绘图（{}）。", SDL_GetError());
  return renderer;
}

void SetIcon(SDL_Window* window, Sprite icon) {
  if (!icon) return;
  const int level = std::min(1, icon->page->Levels() - 1);
  std::vector<uint32_t> pixels = icon->page->LevelPixels(level);
  const int pageWidth = icon->page->Size().x >> level;
  const glm::ivec2 corner = glm::ivec2(icon->source.min) >> level, size = glm::ivec2(icon->source.Size()) >> level;
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(&pixels[corner.y * pageWidth + corner.x], size.x, size.y,
                                                            32, pageWidth * 4, SDL_PIXELFORMAT_ARGB8888);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

bool IsFullScreenKey(const SDL_Keysym& key) {
  return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && (key.mod & KMOD_ALT) != 0);
}

// A closed terminal. What runs under nohup ignores it.
void TreatHangUpAsTermination() {
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

}  // namespace

// From here on SIGINT, SIGTERM and SIGHUP arrive as the event that closes the window.
Window::Desktop::Desktop() {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
  if (!OpenDisplay()) {
    SDL_Quit();
    Fail("没有找到图形界面，请在桌面环境中启动游戏。");
  }
  TreatHangUpAsTermination();
  SDL_StopTextInput();
}

Window::Desktop::~Desktop() { SDL_Quit(); }

Window::Window(const RunOptions& options)
    : window_(MakeWindow(options), &SDL_DestroyWindow), renderer_(MakeRenderer(window_.get(), options.software)) {
  beganInFullScreen_ = IsFullScreen(window_.get());
  SetIcon(window_.get(), FindSprite(options.icon));
  SDL_ShowWindow(window_.get());
  TakeEvents();
}

void Window::Remember() const {
  const bool isFull = IsFullScreen(window_.get());
  Preferences::SetInt(kFullScreenKey, isFull);
  if (isFull) return;
  Preferences::SetInt(kWidthKey, Space().points.x);
  Preferences::SetInt(kHeightKey, Space().points.y);
}

WindowSpace Window::Space() const {
  glm::ivec2 points{1};
  SDL_GetWindowSize(window_.get(), &points.x, &points.y);
  return {points, renderer_.Pixels()};
}

void Window::TakeEvents() {
  if (Application::IsPaused()) SDL_WaitEventTimeout(nullptr, kPausedWaitMilliseconds);
  for (SDL_Event event; SDL_PollEvent(&event);) {
    Application::SetWindowSize(renderer_.Pixels());  // first: where the pointer is depends on it
    Take(event);
  }
}

void Window::Take(const SDL_Event& event) {
  quietFrames_ = 0;
  if (event.type == SDL_QUIT) return Application::RequestClose();
  if (event.type == SDL_WINDOWEVENT) return TakeWindowEvent(event.window);
  if (event.type == SDL_RENDER_DEVICE_RESET) return renderer_.ForgetTextures();
  if (event.type != SDL_KEYDOWN || !IsFullScreenKey(event.key.keysym)) return input_.Take(event, Space());
  if (!event.key.repeat) ToggleFullScreen();
}

void Window::ToggleFullScreen() {
  const bool leaves = IsFullScreen(window_.get());
  SDL_SetWindowFullscreen(window_.get(), leaves ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
  if (leaves && std::exchange(beganInFullScreen_, false))
    Place(window_.get(), FirstPlace(renderer_.IsSoftware() ? kMostStepsInSoftware : kMostSteps));
}

void Window::TakeWindowEvent(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED: return Application::SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: Application::SetPaused(false); return renderer_.ForgetPicture();
    case SDL_WINDOWEVENT_EXPOSED:
    case SDL_WINDOWEVENT_SIZE_CHANGED: return renderer_.ForgetPicture();
    case SDL_WINDOWEVENT_FOCUS_LOST: return ReleaseAllInput();
    case SDL_WINDOWEVENT_LEAVE: return input_.TakeMouseAway();
  }
}

void Window::Show() {
  FollowTextInput();
  const bool rests = Application::IsCalm() && renderer_.IsSoftware() && ++quietFrames_ > kFramesToRest;
  if (rests && quietFrames_ % 2 == 0) return;
  if (renderer_.DrawFrame()) renderer_.Present();
}

void Window::FollowTextInput() {
  std::optional<Box> cursor = TextInputCursor();
  if (cursor) cursor = Space().ToPoints(*cursor);
  if (cursor == textCursor_) return;
  if (!textCursor_) SDL_StartTextInput();
  textCursor_ = cursor;
  if (!cursor) return SDL_StopTextInput();
  const glm::ivec2 corner = cursor->min, size = cursor->Size();
  const SDL_Rect area{corner.x, corner.y, size.x, size.y};
  SDL_SetTextInputRect(&area);
}

}  // namespace ember
