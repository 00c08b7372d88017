// The hub's own picker of portraits. Unlike the profile's it marks the portrait in use, says why one cannot be bought,
// and chooses what it has bought.
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/hub/main_view.h"
#include "game/screens/lobby/profile/bust_card.h"
#include "game/screens/lobby/profile/portraits.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct PortraitPicker {
  Ref<Object> headList, changeIconItem;
  Ref<Button> headOkBtn;
  // The choice lives behind a shared pointer, because each card's listener holds a copy of the
  // picker and headOkBtn's listener must see what any of them chose. It starts as the portrait in
  // use and is not a widget, so EMBER_FIELDS leaves it out.
  Rec<int> selectHeadIcon = New(Player().PlayerBaseData->portrait);

  void AddCard(Rec<Portrait> portrait) const {
    const auto card = BustCard::Add(headList, changeIconItem, portrait->Name, portrait->Icon);
    const bool isOwned = OwnsPortrait(portrait->TouXiangId);
    card.ShowLock(isOwned ? "" : HowToGet(*portrait, "排行奖励"));
    if (isOwned && portrait->TouXiangId == *selectHeadIcon) card.MarkAsChosen();
    // Copies the picker and the card, since both are locals that are gone by the time of the
    // press.
    SetListener(card.heroClick_Button, [*this, card, portrait] { Press(card, *portrait); });
  }

  void Press(const BustCard& card, const Portrait& portrait) const {
    // Captures by value because OfferPortrait() receives it as a callback. It only marks the
    // choice; nothing is worn until headOkBtn is pressed.
    const auto choose = [card, chosen = selectHeadIcon, id = portrait.TouXiangId] {
      card.ShowLock("");
      card.MarkAsChosen();
      *chosen = id;
    };
    if (OwnsPortrait(portrait.TouXiangId)) return choose();
    // A negative price means not for sale. This has to come before the crystal check, which such a
    // price would pass: 0 < -1 is false.
    if (portrait.Price < 0) return ShowTips("排行奖励的头像不能购买");
    if (Player().PlayerBaseData->crystal < portrait.Price) return Tell("CrystalInsufficient_error");
    OfferPortrait(portrait, choose);
  }

  EMBER_FIELDS(headList, changeIconItem, headOkBtn)
};

void Wear(int portrait) {
  Player().PlayerBaseData->portrait = portrait;
  const Rec<PlayerPVPData> arena = Player()._PlayerPvpData;
  // The arena record keeps its own copy of the portrait and may be missing, so it is updated only
  // where it exists.
  if (arena && arena->playerPVPInfo) arena->playerPVPInfo->portraitId = portrait;
  PlayerBaseHelper::OnC2G_ChangeIconAsync(portrait, Player().PlayerBaseData->SuiChong);
}

}  // namespace

void MainView::showPortrait() {
  const HubPanel panel = Panel(view.changeheadicon);
  const auto picker = panel.Open<PortraitPicker>();
  // Cards from an earlier opening are removed first, or the list would grow with each one.
  OnDestroyAllChild(picker.headList);
  for (const auto& [id, portrait] : Tables().GetAllPortraitData()) picker.AddCard(portrait);
  SetListener(picker.headOkBtn, [this, panel, chosen = picker.selectHeadIcon] {
    // An id without a table row changes nothing and leaves the panel open.
    if (!Tables().GetPortrait(*chosen)) return;
    Wear(*chosen);
    UpdateUIData();
    panel.Close();
  });
}

}  // namespace ember
