#include "game/records/login/login_screen.h"

#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/build_settings.h"
#include "game/framework/event_bodies.h"
#include "game/framework/preference_keys.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/records/login/login_flow.h"
#include "game/records/service/refusal.h"

namespace ember {
namespace {

using UIToolsHelper::SetGoActive;
using UIToolsHelper::SetListener;

constexpr size_t kLongestName = 6;

// Input methods also make the wide blank.
std::string WithoutBlanks(std::string_view typed) { return Replace(Trim(Replace(typed, "\u3000", " ")), " ", ""); }

// A character beyond 16 bits counts twice.
size_t LengthOfName(std::string_view name) {
  size_t length = 0;
  for (const char32_t character : Decode(name)) length += character > 0xFFFF ? 2 : 1;
  return length;
}

// The key of the text that says what is wrong with it.
std::optional<std::string_view> FaultOfName(const std::string& name) {
  if (name.empty()) return "Login_error2";
  if (LengthOfName(name) > kLongestName) return "Login_error5";
  if (!Tables().IsPingbizi(name)) return "Login_error4";
  return {};
}

// This build carries the kit of no mobile channel. One that does starts it here, or lets it ask for the player's
// consent.
void StartChannelSdk() {
  const bool hasConsent = Preferences::GetInt(PreferenceKey::kPrivacyConsent) == 1;
  LogWarning("there is no channel SDK {}", hasConsent ? "to start" : "to ask for consent");
}

struct LoginViewModule : BaseUIModule<LoginView> {
  LoginViewModule() {
    On(UINotifEnum::OPEN_LOGIN_NAME, [this] {
      if (IsActive()) selfView.ShowNameStep();
    });
  }
};

const RegisterScreen<LoginViewModule> kRegistered("LoginPanel");

}  // namespace

void LoginView::OnInit() {
  view.InputUserName->submitted.Add([this] { view.NameOKBtn->Click(); });
  ToShow();
  // Before a new role is offered in place of the lost one.
  if (Preferences::WasSetAside()) ShowNotice({.centent = std::string(kUnreadableRecords.message)});
}

void LoginView::OnShow() {
  Audio().Play("denglubeijing", SoundLayer::BG);
  if (TheBuildSettings().isChannelSdkLogin) StartChannelSdk();
  SetGoActive(view.serverPart, false);
  SetGoActive(view.EnterGame, true);
  SetListener(view.EnterGame, [this] { Enter(); });
  SetListener(view.Gonggao_Button, [] { SendEvent(UINotifEnum::OPEN_GONGGAO_PANEL); });
  SetListener(view.RandomNameBtn, [this] { ProposeName(); });
  SetListener(view.NameOKBtn, [this] { AcceptName(); });
}

void LoginView::Enter() {
  if (!IsBusy()) underWay_ = LoginHelper::OnLoginAsync();
}

void LoginView::ShowNameStep() {
  SetGoActive(view.RegisterPart, false);
  SetGoActive(view.LoginPart, false);
  SetGoActive(view.Namepart, true);
  view.InputUserName->Focus();
}

// The field keeps the focus, so that Enter takes the name.
void LoginView::ProposeName() {
  view.InputUserName->Set(Tables().GetRandomName());
  view.InputUserName->Focus();
  Preferences::SetText(PreferenceKey::kNickname, WithoutBlanks(view.InputUserName->Text()));
}

void LoginView::AcceptName() {
  if (IsBusy()) return;
  const std::string name = WithoutBlanks(view.InputUserName->Text());
  if (const auto fault = FaultOfName(name)) {
    view.InputUserName->Focus();
    return ShowTips(Tables().GetLanguageByKey(*fault));
  }
  Preferences::SetText(PreferenceKey::kNickname, name);
  underWay_ = CreateRole(name);
}

}  // namespace ember
