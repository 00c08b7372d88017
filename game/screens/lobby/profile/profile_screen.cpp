// The player's profile: his level, the figure that stands for him, and his follower.
#include "engine/draw/figure/figure.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"
#include "game/player/followers.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/profile/portraits.h"
#include "game/screens/lobby/profile/profile_pickers.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kFirstFollower = 1;

struct TroopsUniverPanelView {
  Ref<Button> CloseBtn, king_qiehuan_Button, suicong_qiehuan_Button;
  Ref<Image> playerexp_Image;
  Ref<Label> playerlv_Text, PlayerExpNum_Text, PlayerExpMaxNum_Text;
  Ref<Label> king_name_Text, suicong_name_Text, suicongstate_Text, qinmidu_num_Text;
  Ref<Figure> herogo, suiconggo;
  IntimacyWidgets intimacy;
  KingPicker kingList;
  FollowerPicker suicongList;

  EMBER_FIELDS(CloseBtn, king_qiehuan_Button, suicong_qiehuan_Button, playerexp_Image, playerlv_Text, PlayerExpNum_Text,
               PlayerExpMaxNum_Text, king_name_Text, suicong_name_Text, suicongstate_Text, qinmidu_num_Text, herogo,
               suiconggo, intimacy, kingList, suicongList)
};

// Paints the profile from the player model and never keeps a copy of it. The pickers hand their id
// to Choose, which writes the model first and then repaints from it.
class TroopsUniverView : public BaseUIView<TroopsUniverPanelView> {
 public:
  void OnInit() override {
    SetListener(view.CloseBtn, [this] { Hide(); });
    // The pointer to a member tells Choose which field to write, so both pickers share one path.
    SetListener(view.king_qiehuan_Button,
                [this] { view.kingList.Open([this](int id) { Choose(&PlayerBaseData::portrait, id); }); });
    SetListener(view.suicong_qiehuan_Button,
                [this] { view.suicongList.Open([this](int id) { Choose(&PlayerBaseData::SuiChong, id); }); });
    ToShow();
  }

  void OnShow() override {
    ShowLevel();
    showkinginfo();
  }

 private:
  void ShowLevel() const {
    const PlayerBaseData& player = *Player().PlayerBaseData;
    const Rec<PlayerEXP> level = Tables().GetPlayerExpByLv(player.PlayerLevel);
    // A level without a row in the table needs 0, which shows a full bar and "/0" and keeps the
    // division below from running.
    const int needed = level ? level->Exp : 0;
    view.playerlv_Text->SetText(std::to_string(player.PlayerLevel));
    // With 50 of 200 points the bar fills to 0.25; without the casts, whole numbers would give 0.
    view.playerexp_Image->SetFill(needed > 0 ? static_cast<float>(player.PlayerExp) / static_cast<float>(needed) : 1);
    view.PlayerExpNum_Text->SetText(std::to_string(player.PlayerExp));
    view.PlayerExpMaxNum_Text->SetText(fmt::format("/{}", needed));
  }

  void showkinginfo() const {
    const Rec<Portrait> king = PortraitInUse();
    view.herogo->SetData(FindFigure(king->Icon));
    view.king_name_Text->SetText(king->Name);

    // Without a follower in use the first one is shown, so the lines below always ask for a
    // definite id. This does not write him into the model.
    const Rec<Entourage> inUse = FollowerInUse(), follower = inUse ? inUse : Tables().GetEntourage(kFirstFollower);
    view.suiconggo->SetData(FindFigure(follower->Icon));
    view.suicong_name_Text->SetText(follower->Name);

    const Intimacy intimacy = IntimacyOf(follower->SuiChongId);
    view.intimacy.Show(follower->SuiChongId);
    view.suicongstate_Text->SetText(intimacy.stageName);
    // Tests whether a next threshold exists before reading it: 30 points towards 100 give
    // "30/100", and none gives "Max".
    view.qinmidu_num_Text->SetText(intimacy.needed ? fmt::format("{}/{}", intimacy.points, *intimacy.needed) : "Max");
  }

  // The choice counts at once: the request is not awaited, and its outcome is not looked at here.
  void Choose(int PlayerBaseData::* choice, int id) const {
    PlayerBaseData& player = *Player().PlayerBaseData;
    // Has to precede the request, which reads both fields from the model and so repeats the one
    // that was not changed.
    player.*choice = id;
    PlayerBaseHelper::OnC2G_ChangeIconAsync(player.portrait, player.SuiChong);
    showkinginfo();
    // Lets listeners outside this screen follow the change.
    SendEvent(UINotifEnum::UPDATE_MAIN_RES);
  }
};

struct TroopsUniverModule : BaseUIModule<TroopsUniverView> {};

// Constructing this constant does the registering; nothing else here refers to it.
const RegisterScreen<TroopsUniverModule> kRegistered("TroopsUniverPanel");

}  // namespace
}  // namespace ember
