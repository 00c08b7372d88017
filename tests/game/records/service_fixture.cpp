/*
 * Listens to UI events for the tests and reaches past the service into the stored records. One
 * long-lived listener keeps a line for each event it is registered for, and Heard and LastNotice
 * both read from it, so a test calls Heard before the action it wants to follow. The other two
 * functions change or read the stored families directly, without a request.
 */
#include "tests/game/records/service_fixture.h"

#include "engine/base/immortal.h"

namespace ember {
namespace {

struct Ear : EventListener {
  Ear() {
    using namespace UINotifEnum;
    for (const auto name : std::initializer_list<EventName>{
             OPEN_TIPS_PANEL, OPEN_WAIT_PANEL, OPEN_COMMON_PANEL, OPEN_AWARD_PANEL, OPEN_LOGIN_PANEL, OPEN_LOGIN_NAME,
             CLOSE_LOGIN_PANEL, OPEN_LOADING_PANEL, OPEN_MAIN_PANEL, UPDATE_MAIN_RES, OPEN_PVP_PANEL}) {
      Service<IUIModuleSystem>().RegisterEvent(name, *this);
    }
  }

  void NotificationHandler(const UINotification& event) override {
    std::string& line = heard.emplace_back(event.Name);
    // any_cast on a pointer gives null for another type, so at most one of these lines adds
    // something and other bodies leave the bare name.
    if (const auto* text = std::any_cast<std::string>(&event.body)) line += " " + *text;
    if (const auto* flag = std::any_cast<bool>(&event.body)) line += *flag ? " on" : " off";
    if (const auto* body = std::any_cast<Rec<NoticeAction>>(&event.body)) line += " " + (notice = *body)->centent;
  }

  std::vector<std::string> heard;
  Rec<NoticeAction> notice;
};

}  // namespace

std::vector<std::string>& Heard() { return Immortal<Ear>().heard; }
Rec<NoticeAction> LastNotice() { return Immortal<Ear>().notice; }

void StoreEvent(int id, std::string text, int extend) {
  ChangeStored<PlayerOneEventInfo>([&](PlayerOneEventInfo& events) {
    // The old entry goes first, so storing an id twice replaces it.
    std::erase(events.OneList, OneEvent(events, id));
    events.OneList.push_back(New(PlayerOneEventDataServer{text, id, extend}));
  });
}

std::string AllStoredTexts() {
  return std::apply([](auto... family) { return ((Preferences::GetText(family.kName) + "\n") + ...); }, AllFamilies());
}

}  // namespace ember
