// Components for templates that show who plays, and which build this is.
#include "engine/base/build.h"
#include "engine/object/types.h"
#include "engine/store/preferences.h"
#include "engine/ui/label.h"
#include "game/core/build_settings.h"
#include "game/core/preference_keys.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// Shows `obj`, or else its own object, only in the desktop store's build, or only in the others.
template <bool inSteamBuild>
struct ShownByBuild : Component {
  void OnStart() override { (obj ? *obj : Owner()).SetActive(IsSteam() == inSteamBuild); }

  EMBER_FIELDS(obj)

  Ref<Object> obj;
};

struct GetPlayerName : Component {
  void OnStart() override {
    if (Player().PlayerBaseData) nametext->SetText(Player().PlayerBaseData->nickName);
  }

  EMBER_FIELDS(nametext)

  Ref<Label> nametext;
};

// On a label over all canvases, so that every picture of the game tells server, player and version. Blank before login.
struct VersionLine : Component {
  void Step() override {
    const Rec<PlayerBaseData> player = Player().PlayerBaseData;
    std::string line;
    if (player)
      line = fmt::format("{}|{}|{}", Preferences::GetText(PreferenceKey::kServerId), player->nickName, VersionText());
    Owner().Get<Label>()->SetText(std::move(line));
  }
};

const RegisterComponent<ShownByBuild<true>> kSteamOpen("SteamOpen");
const RegisterComponent<ShownByBuild<false>> kSteamClose("SteamClose");
const RegisterComponent<GetPlayerName> kPlayerName("GetPlayerName");
const RegisterComponent<VersionLine> kVersionLine("VersionLine");

}  // namespace
}  // namespace ember
