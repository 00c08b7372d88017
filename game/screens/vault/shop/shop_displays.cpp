// The three tabs that only show their goods: diamonds, month cards and gift packs.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/data/game_day.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/player/player_data_controller.h"
#include "game/screens/vault/shop/shop_tabs.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// The first child takes this row, and the following children take the following numbers.
constexpr int kFirstDiamondRow = 101;
constexpr int kMonthCardRow = 107, kLastingCardRow = 108;
constexpr int kEquipmentPackRows[] = {601, 604};
constexpr int kTroopPackType = 6;
constexpr size_t kTroopPacksADay = 6;

struct DiamondCard {
  Ref<Label> get_Text, get_Text2, price_Text;

  EMBER_FIELDS(get_Text, get_Text2, price_Text)
};

// Serves both kinds of pack, which fill it from the same Shop columns read in different ways.
struct PackCard {
  Ref<Label> lv_Text, name_Text, price_Text;
  Ref<Image> icon_Image;
  Ref<Object> contents;  // a piece's attributes, or the rewards that come with a troop

  EMBER_FIELDS(lv_Text, name_Text, price_Text, icon_Image, contents)
};

// Days are whole and rounded down. With no time left the parent of the count is hidden. If the row
// is missing, the card keeps what it showed before.
void ShowMonthCard(const MonthCard& card, int rowId, int64_t secondsLeft) {
  const Rec<Shop> row = Tables().GetShopDataById(rowId);
  if (!row) return;
  card.yuekagive_text->SetText(row->Give);
  card.yuekaday_text->SetText(std::to_string(row->DayGive));
  card.small_num_Text->SetText(Format("{0}天", secondsLeft / kSecondsADay));
  card.small_num_Text->Owner().Parent()->SetActive(secondsLeft > 0);
}

// The record is "0+end|0+0", with the month card's end on the game's clock.
int MonthCardEnd(std::string_view text) {
  // From "0+1700|0+0" the part before the bar is "0+1700", and its second number, 1700, is the
  // end. A missing or unreadable number counts as 0.
  const std::vector<std::string> numbers = Split(Split(text, '|').front(), '+');
  return numbers.size() > 1 ? TryParseInt(numbers[1]).value_or(0) : 0;
}

// Of each three packs of a troop, the first.
std::vector<int> ChooseTroopPacks() {
  std::vector<int> ids;
  for (const Rec<Shop>& row : Tables().GetShopDataByType(kTroopPackType)) {
    // The last two digits decide: an ID ending in 07 gives 7 % 3 = 1 and is kept, while 08 and 09
    // give 2 and 0 and are dropped.
    if (row->ShopID % 100 % 3 == 1) ids.push_back(row->ShopID);
  }
  // With six or fewer there is nothing to choose, and they stay in the table's order.
  if (ids.size() <= kTroopPacksADay) return ids;
  const int count = static_cast<int>(ids.size());
  // A shuffle: place i receives one of the entries from i to the end, so no pack is lost or
  // doubled. RandomInt must leave out its upper bound, or ids[count] would be read past the end.
  for (int i = 0; i < count; ++i) std::swap(ids[i], ids[RandomInt(i, count)]);
  ids.resize(kTroopPacksADay);
  return ids;
}

// The record holds the ids, and the moment of their choice.
std::vector<int> TodaysTroopPacks() {
  const Rec<PlayerOneEventData> record = Player().GetFindOneEventData(OneEventEnums::ShopBuduiData);
  const int now = Player().NowServerTime();
  // An Extend of 0 counts as no choice yet. On the day of the choice the stored ids are returned,
  // so reopening the tab does not roll new packs.
  if (record && record->Extend != 0 && GameDate(record->Extend).day == GameDate(now).day) {
    return ParseInts(record->EventStr, '|');
  }
  const std::vector<int> ids = ChooseTroopPacks();
  Player().CreateOneEvent(OneEventEnums::ShopBuduiData, now, JoinInts(ids, '|'));
  return ids;
}

// For equipment, Give is the level, DayGive the item's ID, and Addinfo the attributes and the
// skill with '#' between them.
void ShowEquipmentPack(const PackCard& card, const Shop& row) {
  card.lv_Text->SetText("Lv." + row.Give);
  // The added '#' makes sure that there is a second part: "a" becomes "a#" and splits into "a" and
  // an empty skill, so index 1 exists.
  const std::vector<std::string> attributesAndSkill = Split(row.Addinfo + "#", '#');
  ShowEquipLines(*card.contents, {.startlevel = kMostItemStars,
                                  .level = ParseInt(row.Give),
                                  .addInfo = attributesAndSkill[0],
                                  .skill = attributesAndSkill[1]});
  const Rec<Item> item = Tables().GetItemDataDictByID(row.DayGive);
  if (!item) return;
  card.name_Text->SetText(item->Name);
  card.icon_Image->SetSprite(Atlases().GetSprite(AtlasType::Equip, item->Icon));
}

// For troops the same columns differ: DayGive is the number of troops, Give the list of rewards,
// and Addinfo starts with the troop's ID.
void ShowTroopPack(const PackCard& card, const Shop& row, Ref<Object> rewardItem) {
  card.lv_Text->SetText(Format("×{0}", row.DayGive));
  ShowRewardList(card.contents, rewardItem, row.Give);
  const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(ParseInt(Split(row.Addinfo, '#').front()));
  // For an unknown troop the count and the rewards are already shown; name and picture stay
  // untouched.
  if (!troop) return;
  card.name_Text->SetText(troop->Name);
  card.icon_Image->SetSprite(Atlases().GetSprite(AtlasType::Budui, troop->Icon));
}

}  // namespace

void showZuanshi(const GoodsTab& tab) {
  int id = kFirstDiamondRow;
  for (const Ref<Object>& child : tab.ContentList->Children()) {
    // The number advances even if the row is missing, so a gap at 102 hides the second child and
    // the third still shows 103.
    const Rec<Shop> row = Tables().GetShopDataById(id++);
    child->SetActive(static_cast<bool>(row));
    if (!row) continue;
    const auto card = BindKeys<DiamondCard>(*child);
    card.get_Text->SetText(row->Name);
    card.get_Text2->SetText(row->Give);
    card.price_Text->SetText("￥" + row->Price);
  }
}

void showYueka(const MonthCardTab& tab) {
  const Rec<PlayerOneEventData> record = Player().GetFindOneEventData(OneEventEnums::YuekaData);
  // Without a record neither card is filled, and both keep what the panel holds.
  if (!record || record->EventStr.empty()) return;
  ShowMonthCard(tab.monthCard, kMonthCardRow,
                StoredTime(MonthCardEnd(record->EventStr)) - StoredTime(Player().NowServerTime()));
  // A remaining time of 0 keeps the count of days hidden on this card.
  ShowMonthCard(tab.tequanCard, kLastingCardRow, 0);
}

void showLibao(const GiftPackTab& tab) {
  tab.infotext->SetActive(false);
  tab.packScroll->SetRelativeX(0);
  SetListener(tab.help_Button, [help = tab.infotext] { help->SetActive(!help->IsActive()); });
  std::vector<int> ids = TodaysTroopPacks();
  // The equipment packs go in front, because the loop tells the two kinds apart by position: 0 and
  // 1 are equipment, the rest troops.
  ids.insert(ids.begin(), std::begin(kEquipmentPackRows), std::end(kEquipmentPackRows));
  for (int i = 0; i < tab.libaolist->ChildCount(); ++i) {
    // Children beyond the list of ids get no row and are hidden, so spare cards in the panel do no
    // harm.
    const Rec<Shop> row = i < std::ssize(ids) ? Tables().GetShopDataById(ids[i]) : nullptr;
    tab.libaolist->Child(i)->SetActive(static_cast<bool>(row));
    if (!row) continue;
    const auto card = BindKeys<PackCard>(*tab.libaolist->Child(i));
    card.price_Text->SetText(row->Price);
    i < std::ssize(kEquipmentPackRows) ? ShowEquipmentPack(card, *row) : ShowTroopPack(card, *row, tab.rewardItem);
  }
}

}  // namespace ember
