/*
 * Shows the troops that can stand in one slot and the values of the highlighted one.
 * SelectFrameArms stores the formation, the slot and the troop, and Redraw builds the list from
 * them; a tap goes through Highlight, which also refreshes the values. The OK and upgrade buttons
 * are bound by the screen, which reads the slot and the highlighted troop from the public fields.
 */
#include "game/screens/army/formation/troop_picker.h"

#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/troop_stats.h"
#include "game/player/player_data_controller.h"
#include "game/player/troops.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr GrowthColours kColours{.usual = "5390d5", .magic = "3FCC60"};

struct ListItem {
  Ref<Button> ClickTroops_Button;
  Ref<Label> TroopsName_Text, LeaderNum_Text, TroopsLv_Text;
  Ref<Image> img_hero_Image, pinzhi_Image, camp_Image;
  Ref<Object> Head_SelectTroops, leveup_tips;

  EMBER_FIELDS(ClickTroops_Button, TroopsName_Text, LeaderNum_Text, TroopsLv_Text, img_hero_Image, pinzhi_Image,
               camp_Image, Head_SelectTroops, leveup_tips)
};

ListItem ShowItem(Object& object, const PlayerBuduiData& troop) {
  const auto item = BindKeys<ListItem>(object);
  const Rec<Creature> tier = TierOf(troop.buduiId);
  item.TroopsName_Text->SetText(tier->Name);
  item.LeaderNum_Text->SetText(std::to_string(tier->Leader));
  item.TroopsLv_Text->SetText(std::to_string(troop.buduiLevel));
  item.img_hero_Image->SetSprite(Atlases().GetSprite(AtlasType::Budui, tier->Icon));
  item.pinzhi_Image->SetSprite(Atlases().GetBuduiPinzhiBgSprite(tier->Quality));
  item.camp_Image->SetSprite(Atlases().GetCampIcon(tier->Camp));
  item.leveup_tips->SetActive(HasCardsToUpgrade(troop.buduiId));
  // Each item starts unmarked; Highlight turns on the one that counts.
  item.Head_SelectTroops->SetActive(false);
  return item;
}

}  // namespace

void TroopPicker::SelectFrameArms(int formationId, int formationIndex, int troopsID) {
  LogMessage("SelectFrameArms");
  formationId_ = formationId;
  // These are set before Redraw, which takes no arguments and reads them.
  slot = formationIndex;
  ShowBaesTroopid = troopsID;
  root->SetActive(true);
  Redraw();
}

void TroopPicker::Redraw() {
  // Forgotten first, because after the refill the old mark may belong to an item that shows
  // another troop.
  highlightedMark_ = nullptr;
  const Records<PlayerBuduiData> troops = Player().GetCanUpBuduiList(formationId_, slot);
  ShowCopies(*HeroNotToPlayObj, SelectTroopsTransForm, troops, [this](Object& copy, const Rec<PlayerBuduiData>& troop) {
    const ListItem item = ShowItem(copy, *troop);
    const int id = troop->buduiId;
    SetListener(item.ClickTroops_Button, [this, id, mark = item.Head_SelectTroops] { Highlight(id, mark); });
    // Only remembered here; the call below turns it on. If the troop is not in the list, the mark
    // stays null while its values are still shown.
    if (id == ShowBaesTroopid) highlightedMark_ = item.Head_SelectTroops;
  });
  Highlight(ShowBaesTroopid, highlightedMark_);
}

void TroopPicker::Highlight(int troopId, Ref<Object> mark) {
  ShowBaesTroopid = troopId;
  // Off before on, so that a tap on the highlighted troop, where both marks are the same, leaves
  // it lit.
  SetGoActive(std::exchange(highlightedMark_, mark), false);
  SetGoActive(mark, true);
  showBuduiinfo();
}

void TroopPicker::showBuduiinfo() const {
  const Rec<Creature> tier = TierOf(ShowBaesTroopid);
  // Without a troop the hint takes the place of the values.
  SetOpenOneAndCloseOneObj(TroopsInfo, static_cast<bool>(tier), {chooseHint});
  if (!tier) return;
  Hero_name_Text->SetText(tier->Name);
  ShowTroopStats(*stats, *tier, Player().GeBuduiDataById(ShowBaesTroopid)->buduiLevel, kColours);
}

}  // namespace ember
