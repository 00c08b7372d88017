// What the common dialogs are opened with.
#pragma once

#include <functional>
#include <string>

namespace ember {

// The confirm dialog's content. OPEN_COMMON_PANEL carries it as a Rec<NoticeAction>; actions that are not set only
// close the dialog.
struct NoticeAction {
  std::string title;  // empty: the usual one
  std::string centent;
  std::string quxiaotext = "取消";
  std::function<void()> yes;
  std::function<void()> no;
  std::function<void()> Close;
};

// Sends OPEN_COMMON_PANEL.
void ShowNotice(NoticeAction notice);

// Of OPEN_LEVELUP_PANEL.
struct LevelUpInfo {
  int oldlevel = 0;
  int newlevel = 0;
};

// Of OPEN_LOADING_PANEL.
enum class ChangeSenceType { None, MigongToMain };

}  // namespace ember
