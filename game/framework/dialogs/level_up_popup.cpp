// Tells the player of his new level.
#include "game/core/event_bodies.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// The row used when the player's own portrait is not in the table. ShowPlayer reads it without a
// further check, so the portrait table must keep a row 1.
constexpr int kFirstPortrait = 1;

struct LevelUpPanelView {
  Ref<Button> close_Button;
  Ref<Image> playerPortraitImg;
  Ref<Label> PlayerName_Text, oldlevel_level, newlevel_Text, addlevel_Text;

  EMBER_FIELDS(close_Button, playerPortraitImg, PlayerName_Text, oldlevel_level, newlevel_Text, addlevel_Text)
};

struct PlayerLevelUpView : BaseUIView<LevelUpPanelView> {
  void OnInit() override {
    UIToolsHelper::SetListener(view.close_Button, [this] { Hide(); });
    ToShow();
  }

  // The levels come from the event's body and not from the player's data, so the popup doesn't
  // depend on when that data is updated. Going from 9 to 11 shows "+2". The plus sign is fixed
  // text, so newlevel must not be below oldlevel.
  void OnShow() override {
    view.addlevel_Text->SetText(fmt::format("+{}", Upinfo.newlevel - Upinfo.oldlevel));
    view.newlevel_Text->SetText(std::to_string(Upinfo.newlevel));
    view.oldlevel_level->SetText(std::to_string(Upinfo.oldlevel));
    // Without player data the levels are still shown, and the name and portrait stay as they were.
    if (Player().PlayerBaseData) ShowPlayer(*Player().PlayerBaseData);
  }

  void ShowPlayer(const PlayerBaseData& player) const {
    view.PlayerName_Text->SetText(player.nickName);
    Rec<Portrait> portrait = Tables().GetPortrait(player.portrait);
    if (!portrait) portrait = Tables().GetPortrait(kFirstPortrait);
    // The atlas holds the head picture under the icon's name with a suffix: an Icon "knight" asks
    // for "knight_head".
    view.playerPortraitImg->SetSprite(Atlases().GetSprite(AtlasType::Hero, portrait->Icon + "_head"));
  }

  LevelUpInfo Upinfo;
};

struct PlayerLevelUpModule : BaseUIModule<PlayerLevelUpView> {
  // The event's body lands in Upinfo, which OnShow then reads.
  PlayerLevelUpModule() { OpenWith(UINotifEnum::OPEN_LEVELUP_PANEL, selfView.Upinfo); }
};

const RegisterScreen<PlayerLevelUpModule> kRegistered("LevelUpPanel");

}  // namespace
}  // namespace ember
