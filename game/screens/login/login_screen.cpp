/*
 * Starts the login from one button and, when a name is needed, takes a new player's name through
 * to role creation. The name step opens on an event that the module passes to the view. A typed
 * name loses its blanks first, is then tested for faults, and only a name without a fault is
 * stored and used. Login and role creation share one task slot, so neither starts while the other
 * is running.
 */
#include "game/screens/login/login_screen.h"

#include "engine/base/text.h"
#include "engine/draw/typeface.h"
#include "engine/store/preferences.h"
#include "game/core/build_settings.h"
#include "game/core/channel_sdk.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/records/save_notices.h"
#include "game/screens/login/login_flow.h"

namespace ember {
namespace {

using UIToolsHelper::SetGoActive;
using UIToolsHelper::SetListener;

// Counted as LengthOfName does: four letters and one character beyond 16 bits make 6 and pass,
// four such characters make 8 and fail.
constexpr size_t kLongestName = 6;

constexpr std::u32string_view kWhiteSpace =
    U"\t\n\v\f\r \u0085\u00a0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200a\u2028\u2029"
    U"\u202f\u205f\u3000";
// From and to: controls, fillers, and marks of direction, joining and variation.
constexpr std::pair<char32_t, char32_t> kInvisible[] = {
    {0, 0x1f},        {0x7f, 0x9f},     {0xad, 0xad},     {0x34f, 0x34f},   {0x61c, 0x61c},    {0x115f, 0x1160},
    {0x17b4, 0x17b5}, {0x180b, 0x180f}, {0x200b, 0x200f}, {0x202a, 0x202e}, {0x2060, 0x206f},  {0x2800, 0x2800},
    {0x3164, 0x3164}, {0xfe00, 0xfe0f}, {0xfeff, 0xfeff}, {0xffa0, 0xffa0}, {0xe0000, 0xe0fff}};

// Both ends of a range belong to it.
bool IsVisible(char32_t character) {
  return std::ranges::none_of(kInvisible,
                              [&](auto range) { return character >= range.first && character <= range.second; });
}

// Blanks go from the middle as well as from the ends, so "A b" becomes "Ab".
std::string WithoutBlanks(std::string_view typed) {
  std::u32string name = Decode(typed);
  std::erase_if(name, [](char32_t character) { return kWhiteSpace.find(character) != kWhiteSpace.npos; });
  return Encode(name);
}

// A character beyond 16 bits counts twice.
size_t LengthOfName(std::string_view name) {
  size_t length = 0;
  for (const char32_t character : Decode(name)) length += character > 0xFFFF ? 2 : 1;
  return length;
}

// The key of the text that says what is wrong with it.
std::optional<std::string_view> FaultOfName(const std::string& name) {
  // An empty name ends here too, since none_of is true for no characters. One visible character is
  // enough to pass, even beside invisible ones.
  if (std::ranges::none_of(Decode(name), IsVisible)) return "Login_error2";
  if (LengthOfName(name) > kLongestName) return "Login_error5";
  // Without installed fonts this test is skipped, so no name is refused for its glyphs.
  if (AreFontsInstalled() && !std::ranges::all_of(Decode(name), CanShow)) return "Login_error6";
  // Here false is the answer that refuses the name.
  if (!Tables().IsPingbizi(name)) return "Login_error4";
  return {};
}

struct LoginViewModule : BaseUIModule<LoginView> {
  LoginViewModule() {
    WhileShown(UINotifEnum::OPEN_LOGIN_NAME, [this] { selfView.ShowNameStep(); });
  }
};

const RegisterScreen<LoginViewModule> kRegistered("LoginPanel");

}  // namespace

void LoginView::OnInit() {
  // Submitting the field clicks the button, so both ways run the same listener, which OnShow sets.
  view.InputUserName->submitted.Add([this] { view.NameOKBtn->Click(); });
  ToShow();
  // Before a new role is offered in place of the lost one.
  TellOfFoundSave();
}

void LoginView::OnShow() {
  Audio().Play("denglubeijing", SoundLayer::BG);
  if (TheBuildSettings().isChannelSdkLogin) ChannelSdk::Start();
  SetGoActive(view.serverPart, false);
  SetGoActive(view.EnterGame, true);
  SetListener(view.EnterGame, [this] { Enter(); });
  SetListener(view.Gonggao_Button, [] { SendEvent(UINotifEnum::OPEN_GONGGAO_PANEL); });
  SetListener(view.RandomNameBtn, [this] { ProposeName(); });
  SetListener(view.NameOKBtn, [this] { AcceptName(); });
}

void LoginView::Enter() {
  // While the save is out of reach the button only repeats the notice, and no login starts.
  if (IsSaveOutOfReach()) return TellOfFoundSave();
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
  // The name is read back from the field, so what is stored is what the player sees, less its
  // blanks. Its faults are looked for only in AcceptName.
  Preferences::SetText(PreferenceKey::kNickname, WithoutBlanks(view.InputUserName->Text()));
}

void LoginView::AcceptName() {
  // A second press during a login or creation is dropped; otherwise the new task would take the
  // place of the running one in underWay_.
  if (IsBusy()) return;
  const std::string name = WithoutBlanks(view.InputUserName->Text());
  if (const auto fault = FaultOfName(name)) {
    // The refused name stays in the field to be corrected, and the stored nickname is not touched.
    view.InputUserName->Focus();
    return UIToolsHelper::Tell(*fault);
  }
  Preferences::SetText(PreferenceKey::kNickname, name);
  underWay_ = CreateRole(name);
}

}  // namespace ember
