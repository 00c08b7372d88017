// The gift packs are displays: nothing here can be bought. Of the troop packs and of the equipment packs one is drawn
// for the day; the first pack is named by an event.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/data/game_day.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// Compared with CampaignLevel(): the troop and equipment packs need 52, the first pack only 14.
constexpr int kPackLevel = 52;
constexpr int kFirstPackLevel = 14;
constexpr int kStarsOfPiece = 5;

// What tells the two kinds of daily pack apart: their rows in the shop table, the first id that
// has a child in the template, and the preferences that remember the draw.
struct PackKind {
  int shopType;
  int firstId;  // the template has a child for each pack from this one on
  std::string_view timeKey, idKey;
};
constexpr PackKind kTroopPacks{8, 701, PreferenceKey::kTroopPackTime, PreferenceKey::kTroopPackId};
constexpr PackKind kEquipmentPacks{7, 607, PreferenceKey::kEquipmentPackTime, PreferenceKey::kEquipmentPackId};

struct PackContent {
  Ref<Object> rewardItem, awardList;

  void Show(const Shop& pack) const { ShowRewardList(awardList, rewardItem, pack.Give); }

  EMBER_FIELDS(rewardItem, awardList)
};

struct TroopPackWidgets {
  Ref<Object> libao;

  EMBER_FIELDS(libao)
};

struct EquipmentPackWidgets {
  Ref<Object> libao, lines;

  EMBER_FIELDS(libao, lines)
};

Rows<Shop> PacksOf(const PackKind& kind) {
  Rows<Shop> packs = Tables().GetShopDataByType(kind.shopType);
  // Ids below firstId have no child in the template; dropping them keeps ShopID - firstId from
  // going negative.
  std::erase_if(packs, [&](const Rec<Shop>& pack) { return pack->ShopID < kind.firstId; });
  return packs;
}

// None when the table has no such pack. Days differ by their number in the month.
Rec<Shop> PackOfTheDay(const PackKind& kind) {
  const Rows<Shop> packs = PacksOf(kind);
  if (packs.empty()) return nullptr;
  const int drawnAt = Preferences::GetInt(kind.timeKey), now = Player().NowServerTime();
  // The remembered id is looked up among today's rows, so a pack that has left the table leads to
  // a new draw.
  const auto drawn = std::ranges::find(packs, Preferences::GetInt(kind.idKey), &Shop::ShopID);
  // A stored time of 0 means that nothing has been drawn yet. The earlier draw stands only if it
  // is still listed and has the same day number as now.
  if (drawn != packs.end() && drawnAt != 0 && GameDate(drawnAt).day == GameDate(now).day) return *drawn;

  const Rec<Shop> pack = packs[RandomInt(0, static_cast<int>(packs.size()))];
  // Time and id are stored together, so that later calls on the same day find the same pack.
  Preferences::SetInt(kind.timeKey, now);
  Preferences::SetInt(kind.idKey, pack->ShopID);
  return pack;
}

// For an equipment pack, Give is read as the piece's level, not as a reward list as in
// PackContent::Show(). The first two groups of Addinfo become addInfo and skill.
PlayerItemData PieceOf(const Shop& pack) {
  PlayerItemData piece;
  piece.level = ParseInt(pack.Give);
  piece.startlevel = kStarsOfPiece;
  piece.addInfo = RewardGroup(pack.Addinfo, 0);
  piece.skill = RewardGroup(pack.Addinfo, 1);
  return piece;
}

}  // namespace

// A button needs both the level and at least one pack in the table, so that pressing it has
// something to show.
void MainView::ShowPackButtons() {
  SetGoActive(view.BuduiLibaoBtn, CampaignLevel() >= kPackLevel && !PacksOf(kTroopPacks).empty());
  SetGoActive(view.EquipLibaoBtn, CampaignLevel() >= kPackLevel && !PacksOf(kEquipmentPacks).empty());
}

void MainView::ShowBuduiLibao() {
  const Rec<Shop> pack = PackOfTheDay(kTroopPacks);
  // With no pack to show, the buttons are worked out again, which hides this one.
  if (!pack) return ShowPackButtons();
  const auto widgets = Panel(view.buduiLibaoPart).Open<TroopPackWidgets>();
  // Children follow the ids: pack 703 gives 703 - 701 = 2, the third child. Only that child is
  // shown and filled.
  const int index = pack->ShopID - kTroopPacks.firstId;
  SetChildActiveByIndex(widgets.libao, index);
  BindKeys<PackContent>(*widgets.libao->Child(index)).Show(*pack);
}

void MainView::ShowEquipLibao() {
  const Rec<Shop> pack = PackOfTheDay(kEquipmentPacks);
  if (!pack) return ShowPackButtons();
  const auto widgets = Panel(view.EquipLibaoPart).Open<EquipmentPackWidgets>();
  SetChildActiveByIndex(widgets.libao, pack->ShopID - kEquipmentPacks.firstId);
  ShowEquipLines(*widgets.lines, PieceOf(*pack));
}

void MainView::OpenShouchongBtn() {
  // An id of 0 means that no offer waits. The event's listener stores the id just before it calls
  // this.
  if (CampaignLevel() < kFirstPackLevel || nowShouchongid == 0) return;
  SetGoActive(view.shouchongBtn, false);
  if (Preferences::GetInt(PreferenceKey::kFirstPackShown) == 0) showShouchong();
}

void MainView::showShouchong() {
  const Rec<Shop> pack = Tables().GetShopDataById(nowShouchongid);
  // An unknown id returns before the mark is written, so it does not use up the one automatic
  // opening.
  if (!pack) return;
  Preferences::SetInt(PreferenceKey::kFirstPackShown, 1);
  Panel(view.shouchongPart).Open<PackContent>().Show(*pack);
}

void MainView::CloseChongzhiPart() {
  Panel(view.shouchongPart).Close();
  // Forgets the offer: OpenShouchongBtn() does nothing until an event names another id.
  nowShouchongid = 0;
  SetGoActive(view.shouchongBtn, false);
}

}  // namespace ember
