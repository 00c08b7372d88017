/*
 * Lists the troops of one pool and keeps the list in step with the detail panel. A tab or
 * showTuijian picks the pool, CompendiumTroops filters and sorts its rows, and showList makes a
 * copy of the item for each. A press on a copy opens the detail, which is given showList as a
 * callback so that the list can be filled again. The listeners hold the address of the Compendium,
 * so it must not move once it is made.
 */
#include "game/screens/recruit/compendium.h"

#include <array>
#include <tuple>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/list_tools.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/copies.h"
#include "game/player/player_data_controller.h"
#include "game/player/troops.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kAllPools = 0;
constexpr std::array kSummonedTroops = {6210, 8001};
constexpr int kBrightQuality = 4;
constexpr float kPaleFrame = 0.62f;
constexpr std::string_view kMagicGrowthColour = "3FCC60";

// An unowned troop is told by a buduiId of 0 in its record. Both heads get the sprite, and
// ownership decides which of them is seen, and whether the level row or the lock is.
void ShowItem(const CompendiumItem& item, int troopId) {
  const Rec<PlayerBuduiData> record = Player().GeBuduiDataById(troopId);
  const Rec<Creature> tier = TierOf(troopId);
  const bool owned = record->buduiId != 0;
  for (const Ref<Image>& head : {item.img_hero_Image, item.Gray_hero_Image}) {
    head->SetSprite(Atlases().GetSprite(AtlasType::Budui, tier->Icon));
  }
  SetOpenOneAndCloseOneObj(item.img_hero_Image, owned, {item.Gray_hero_Image});
  SetOpenOneAndCloseOneObj(item.levelRow, owned, {item.lock});
  item.pinzhi_Image->SetSprite(Atlases().GetBuduiPinzhiBgSprite(tier->Quality));
  item.pinzhi_Image->color.a = tier->Quality == kBrightQuality ? 1 : kPaleFrame;
  item.zhiyeImg->SetSprite(Atlases().GetCampIcon(tier->Camp));
  item.TroopsName_Text->SetText(tier->Name);
  item.TroopsLv_Text->SetText(Format("Lv.{0}", record->buduiLevel));
  item.LeaderNum_Text->SetText(std::to_string(tier->Leader));
  ShowTroopCards(*item.exp_Image, *item.exp_num_Text, troopId);
}

}  // namespace

Rows<Creature> CompendiumTroops(int pool) {
  const auto isListed = [](const Creature& row) {
    // Rows without a tier are left out here because ShowItem uses the result of TierOf unchecked.
    return std::ranges::count(kSummonedTroops, row.ID) == 0 && TierOf(row.ID);
  };
  return SortedBy(RecordsWhere(Tables().GetTroopsDataList(pool), isListed), [](const Creature& row) {
    const Rec<PlayerBuduiData> record = Player().GeBuduiDataById(row.ID);
    // Smaller tuples come first. False sorts before true, which puts owned troops on top, and the
    // negated level puts level 7 (-7) before level 3 (-3).
    return std::tuple(record->buduiId == 0, -record->buduiLevel, row.Leader, row.Quality);
  });
}

std::string GetTroopFarmRoleNumText(const Creature& tier) {
  // Drops the hundreds digit of the ID to reach the base row: 5213 gives 13 + 5000 = 5013. Without
  // such a row, the troop's own value is used.
  const Rec<Creature> base = Tables().GetBaseCreatureDataByID(tier.ID % 100 + tier.ID / 1000 * 1000);
  const int farms = Round(base ? base->UpLeader : tier.UpLeader);
  return farms <= 0 ? "0" : farms == 1 ? "+1" : Format("1/{0}", farms);
}

Compendium::Compendium(CompendiumWidgets widgets) : view_(std::move(widgets)) {
  // The index of a tab is its pool number, with all troops at 0.
  const std::array tabsByPool = {view_.all_Toggle, view_.low_Toggle, view_.middle_Toggle, view_.high_Toggle};
  for (int pool = 0; pool < std::ssize(tabsByPool); ++pool) {
    SetListener(tabsByPool[pool], [this, pool](bool on) {
      if (on) ShowPool(pool);
    });
  }
  view_.Infopart.panel->colours.magic = kMagicGrowthColour;
  // These two texts are not the panel's own, so they are filled through its callback, from the
  // tier it passes.
  view_.Infopart.panel->onTierShown = [this](const Creature& tier) {
    view_.Infopart.nongchangroleNum->SetText(GetTroopFarmRoleNumText(tier));
    view_.Infopart.roleNumText->SetText(Format("初始数量：{0}", tier.Leader));
  };
}

void Compendium::showTuijian() {
  view_.self->SetActive(true);
  SetGoActive(view_.Infopart.panel, false);
  // Set silently and then shown by a direct call. So the list is filled once, and also when this
  // tab was already on.
  view_.all_Toggle->SetSilently(true);
  ShowPool(kAllPools);
}

void Compendium::ShowPool(int pool) {
  selecttype = pool;
  showList();
  // The scroll is set here and not in showList, so a refresh from the detail does not ask for a
  // jump.
  view_.troopScroll->SetRelativeY(1);
}

void Compendium::showList() {
  ShowCopies(*view_.Troopsitem.self, view_.TroopsList, CompendiumTroops(selecttype),
             [this](Object& copy, const auto& row) {
               const auto item = BindKeys<CompendiumItem>(copy);
               ShowItem(item, row->ID);
               // The ID is copied into the listener, which runs long after the row of this loop is
               // gone.
               SetListener(item.ClickTroops_Button,
                           [this, id = row->ID] { view_.Infopart.panel->Open(id, [this] { showList(); }); });
             });
}

}  // namespace ember
