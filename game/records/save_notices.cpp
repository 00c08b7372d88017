/*
 * Turns the state that Preferences reports about the save into dialogs, and leads the player from
 * one to the next. Declining to go on with a partly unreadable save opens the offer to begin anew;
 * accepting that sets the old save aside and then confirms it. The notice of a damaged family
 * keeps its state in one shared record, so that it is shown once and others can ask whether it is
 * still open.
 */
#include "game/records/save_notices.h"

#include "engine/base/date.h"
#include "engine/base/immortal.h"
#include "engine/store/preferences.h"
#include "game/core/channel_sdk.h"
#include "game/core/event_bodies.h"
#include "game/core/time_helper.h"
#include "game/data/tables/all_config_controller.h"
#include "game/records/service/refusal.h"

namespace ember {
namespace {

using State = FoundSave::State;

struct DamagedFamilyNotice {
  bool wasShown = false;
  std::weak_ptr<bool> isOpen;  // lives as long as the dialog holds this notice
};

// The open dialog closes after its button's action, so the next one comes a frame later.
void BeginAnew() {
  // The save is set aside right here, and only the message waits. The text is captured by value
  // because this function has returned by the time it is shown.
  const std::string text = fmt::format("原存档已另存为\n{}\n现在可以重新开始。", Preferences::BeginAnew().string());
  TimeHelper::Invoke([text] { ShowNotice({.centent = text}); }, 0);
}

}  // namespace

void TellOfFoundSave() {
  const FoundSave save = Preferences::Found();
  const std::string place = save.place.string();
  // Empty when there is no path to name, so the messages below simply end without this part.
  const std::string aside = place.empty() ? "" : "损坏的文件另存为\n" + place;
  if (save.state == State::Restored) {
    const std::string time = DateTimeText(LocalDate(save.time));
    ShowNotice({.centent = fmt::format("存档已损坏或丢失，已恢复到 {} 的进度。{}", time, aside)});
  } else if (save.state == State::Lost) {
    ShowNotice({.centent = "存档已损坏，也没有可用的备份，只能重新开始。" + aside});
  } else if (save.state == State::OutOfReach) {
    ShowNotice({.centent = fmt::format("无法读取存档：{}。请处理后重新启动游戏。\n{}", save.cause, place)});
  }
}

bool IsSaveOutOfReach() { return Preferences::Found().state == State::OutOfReach; }

void TellOfFailingSave() {
  // A save out of reach has its own notice in TellOfFoundSave, so a failing write is not reported
  // on top of it.
  if (!IsSaveOutOfReach()) ShowNotice({.centent = "存档无法写入：" + Preferences::WhyFailing()});
}

void TellOfDamagedFamily() {
  DamagedFamilyNotice& notice = Immortal<DamagedFamilyNotice>();
  if (std::exchange(notice.wasShown, true)) return;
  const auto isOpen = std::make_shared<bool>(true);
  const auto close = [isOpen] { *isOpen = false; };
  // Only the dialog's closures own the flag. If the dialog is dropped without calling one, the
  // weak pointer expires and the notice counts as closed.
  notice.isOpen = isOpen;
  ShowNotice({.centent = std::string(kUnreadableRecords.message), .yes = close, .no = close, .Close = close});
}

bool IsTellingOfDamagedFamily() {
  const auto isOpen = Immortal<DamagedFamilyNotice>().isOpen.lock();
  return isOpen && *isOpen;
}

// The save is touched only on yes; no action is attached to the other button.
void OfferToBeginAnew() {
  ShowNotice({.centent = "存档数据无法读取。是否把它另存一份，然后重新开始？", .yes = &BeginAnew});
}

// Going on is the button that a hasty hand presses.
void OfferToGoOnWithoutAFamily(std::function<void()> goOn) {
  ShowNotice({.centent = "存档中有一部分数据无法读取，\n用到它的功能将不可用。\n仍要继续游戏吗？",
              .quxiaotext = "重新开始",
              .yes = std::move(goOn),
              .no = [] { TimeHelper::Invoke(&OfferToBeginAnew, 0); }});
}

void AskWhetherToQuit() {
  std::string text = Tables().GetLanguageByKey("Exit_Game");
  if (Preferences::IsFailing())
    text += fmt::format("\n进度没有保存（{}），退出后将会丢失。", Preferences::WhyFailing());
  ShowNotice({.centent = text, .yes = &ChannelSdk::Exit});
}

}  // namespace ember
