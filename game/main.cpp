/*
 * Starts the game from the command line. The options are read into RunOptions first, and a request
 * for help or an unknown option ends the program before anything is opened. Otherwise the
 * application runs and opens the first scene from its start callback; a second instance gets a
 * notice in place of the game.
 */
#include <fmt/core.h>

#include <span>
#include <string_view>

#include "engine/app/application.h"
#include "engine/store/scenes.h"
#include "engine/store/template.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"

namespace {

constexpr std::string_view kHelp = R"(余烬之幕
  --fullscreen  上次在窗口中退出时，也全屏启动（游戏中按 F11 或 Alt+Enter 切换）
  --software    不用显卡绘图（画面异常时可以试试）
  --mute        不播放声音
  --help        显示这段说明
)";

void TellThatItRunsAlready() {
  using namespace ember;
  fmt::print(stderr, "游戏已经在运行\n");
  const Ref<Object> box = Instantiate("AlreadyRunning", {MakeCanvas("Canvas", 0)});
  // Whichever button of the notice is pressed, the program quits.
  for (const Ref<Button>& button : box->GetAllBelow<Button>()) button->clicked.Add(&Application::Quit);
}

}  // namespace

int main(int count, char** arguments) {
  ember::RunOptions options{
      .title = "余烬之幕", .icon = "app_icon", .fullScreenAtFirst = true, .beginAsSecond = &TellThatItRunsAlready};
  // The first argument is the program's own name and is skipped.
  for (const std::string_view option : std::span(arguments, count).subspan(1)) {
    if (option == "--fullscreen") {
      options.fullScreen = true;
    } else if (option == "--software") {
      options.software = true;
    } else if (option == "--mute") {
      options.mute = true;
    } else if (option == "--help") {
      fmt::print("{}", kHelp);
      return 0;
    } else {
      fmt::print(stderr, "没有 {} 这个选项，可用的选项见 --help。\n", option);
      // A code other than 0 tells a calling script that the options were refused; help ends with
      // 0.
      return 2;
    }
  }
  return ember::Application::Run(options, [] {
    // The scene is opened inside the callback, once the application is running, and a failure
    // there ends with a message to the player.
    if (!ember::OpenScene("Start")) ember::Fail("游戏文件不完整，无法启动。请重新下载游戏。");
  });
}
