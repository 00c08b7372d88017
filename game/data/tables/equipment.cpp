// A box rolls a piece's quality and stars; the quality picks the item and says how many attributes it rolls. What an
// attribute gives follows from the piece's level and stars, so a piece stores only the attributes' ids and its score.
// Stored scores were computed in single precision and in this order.
#include <numeric>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "game/data/list_tools.h"
#include "game/data/tables/table_set.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// The RandId that a piece gets when the kind it rolled has no row. EquipRand must hold this id,
// because scoring the piece looks it up with a call that throws.
constexpr int kFallbackAttribute = 1;
constexpr int kLastCampaignId = 200;

// The place, from 0, of a weight in a list such as "40|35|20|5". The full sum is never rolled, which costs the last
// weight one chance.
int RollPlace(std::string_view list) {
  const std::vector<int> weights = ParseInts(list, '|');
  // With "40|35|20|5" the roll runs from 1 to 99: 1 to 40 gives place 0, 41 to 75 place 1, 76 to
  // 95 place 2 and 96 to 99 place 3.
  int roll = RandomInt(1, std::accumulate(weights.begin(), weights.end(), 0));
  for (int place = 0; place < std::ssize(weights); ++place) {
    roll -= weights[place];
    if (roll <= 0) return place;
  }
  return 0;
}

// Takes the value of the level's band, divides it by XiShu, which must not be 0, and raises it by
// the place in the band and by the stars. Level 23 with 2 stars, Lv30 of 500 and XiShu of 10 gives
// 50 * 1.2 * 1.2 = 72. A level outside 1 to 50 gives 0 and never reaches the array.
float CalEquipData(const EquipRand& attribute, int level, int stars) {
  if (level < 1 || level > kHighestItemLevel) return 0;
  const int bands[] = {attribute.Lv10, attribute.Lv20, attribute.Lv30, attribute.Lv40, attribute.Lv50};
  const float base = static_cast<float>(bands[(level - 1) / 10]) / static_cast<float>(attribute.XiShu);
  const float step = static_cast<float>((level - 1) % 10) / 10 + 1;
  return (static_cast<float>(stars) * 0.1f + 1) * (step * base);
}

Rows<EquipRand> AttributesOfType(const TableSet& tables, EquipAddType type) {
  return RecordsWhere(tables.EquipRandDict, [&](const EquipRand& row) { return row.Type == type; });
}

// "id+level", or empty. Only the two best qualities can have one, and its level grows with the campaign.
std::string RollSkill(const AllConfigController& tables, const Item& item, int itemLevel) {
  if (item.Quality != 5 && item.Quality != 6) return "";
  // In percent, against a roll from 0 to 99: quality 5 at level 30 has 55, quality 6 at level 50
  // has 100 and always passes.
  const int chance = itemLevel + (item.Quality == 5 ? 25 : 50);
  if (RandomInt(0, 100) >= chance) return "";
  const int id = RandomOf(ParseInts(item.EquipSkill, '|'));
  const int levels = static_cast<int>(tables.GetSkillIDList(id).size());
  // Also keeps the clamp below valid, since its upper bound would otherwise be -1.
  if (levels == 0) return "";
  // A level's id is chapter * 10 + place, so 45 means that three chapters are done. With 10
  // chapters and 5 skill levels that is 0.3 * 5 = 1.5, cut to 1, hence skill level 2.
  const int chaptersDone = Player().PlayerBaseData->pveMaxLevel / 10 - 1;
  const float progress = static_cast<float>(chaptersDone) / static_cast<float>(tables.GetMigongZhangjieCount());
  return SkillListText({{id, std::clamp(Truncate(progress * static_cast<float>(levels)), 0, levels - 1) + 1}});
}

}  // namespace

Rec<Item> AllConfigController::GetItemDataDictByID(int id) const { return ValueOrEmpty(tables_->ItemDict, id); }

const RowsById<Item>& AllConfigController::GetItemDataDict() const { return tables_->ItemDict; }

Rec<BoxReward> AllConfigController::GetBoxDataById(int boxid) const { return ValueOrEmpty(tables_->BoxDict, boxid); }

// Finds the highest level that does not exceed shopLv or, if there is none, the lowest above it.
// With rows 1, 3 and 5, level 4 takes 3 and level 0 takes 1.
Rec<EquipShop> AllConfigController::GetEquipShopByShopLv(int shopLv) const {
  return FirstOf(SortedBy(RecordsOf(tables_->EquipShopDict), [&](const EquipShop& row) {
    const bool isAbove = row.ShopLv > shopLv;
    return std::pair(isAbove, isAbove ? row.ShopLv : -row.ShopLv);
  }));
}

Rec<EquipRand> AllConfigController::getEquipRandDataByid(int randid) const {
  return RowOrThrow(tables_->EquipRandDict, randid, "EquipRand");
}

Rec<EquipRand> AllConfigController::getEquipRandDataByType(EquipAddType type) const {
  if (const Rec<EquipRand> row = FirstOf(AttributesOfType(*tables_, type))) return row;
  throw MissingRow("EquipRand", fmt::format("of type {}", static_cast<int>(type)));
}

float AllConfigController::getEquipRandData(int randid, int lv, int star) const {
  const float value = CalEquipData(*getEquipRandDataByid(randid), lv, std::min(star, kMostItemStars));
  // Above 100 the fraction is dropped, and nothing falls below 0.1, not even the 0 of a level out
  // of range.
  return value > 100 ? static_cast<float>(Truncate(value)) : std::max(value, 0.1f);
}

// Sums the attributes' values weighted by NumValue, and a skill multiplies the sum. Quality 3 at
// level 2 of 4 gives 1.4 + 0.05, a factor of about 1.45. Only the first skill slot counts.
int AllConfigController::GetEquipQiangdu(std::string_view addinfo, int lv, int starLv,
                                         std::string_view equipSkill) const {
  float sum = 0;
  for (const int id : AttributeIdsOf(addinfo)) {
    const Rec<EquipRand> attribute = getEquipRandDataByid(id);
    sum += CalEquipData(*attribute, lv, starLv) * static_cast<float>(attribute->NumValue);
  }
  if (IsEmptyList(equipSkill)) return Truncate(sum);
  const auto [id, level] = FirstOf(ParseSkillSlots(equipSkill));
  // Must come before GetSkillsLvid: it throws for a skill without rows, for which that call gives
  // an empty Rec.
  const auto levels = static_cast<float>(RowOrThrow(tables_->SkillListDict, id, "Skills").size());
  const float forQuality = static_cast<float>(GetSkillsLvid(id, level)->Quality - 1) * 0.2f + 1;
  return Truncate(sum * (forQuality + static_cast<float>(level) / levels * 0.1f));
}

// Gives "id+id|score". Locked ids come first and count towards Quality, so three locked on a
// quality 5 piece leave two to roll. An id may come up twice.
std::string AllConfigController::getequipRandAdd(const Item& itemdata, int lv, int starLv,
                                                 const std::vector<int>& locklist, std::string_view equipSkill) const {
  const std::vector<int> kinds = ParseInts(itemdata.PowerLimit, '|');
  std::vector<int> ids = locklist;
  while (std::ssize(ids) < itemdata.Quality) {
    const Rec<EquipRand> attribute = RandomOf(AttributesOfType(*tables_, static_cast<EquipAddType>(RandomOf(kinds))));
    ids.push_back(attribute ? attribute->RandId : kFallbackAttribute);
  }
  const std::string attributes = JoinInts(ids, '+');
  return fmt::format("{}|{}", attributes, GetEquipQiangdu(attributes, lv, starLv, equipSkill));
}

Rec<PlayerItemData> AllConfigController::CreateOneEquipByBox(int boxid, int buwei, int lv) const {
  const Rec<BoxReward> box = GetBoxDataById(boxid);
  if (!box) {
    LogError("table BoxReward has no row {}", boxid);
    return {};
  }
  const int quality = RollPlace(box->EquipPercent) + 1;
  const int stars = RollPlace(box->StarPercent);
  const Rec<Item> item = RandomOf(
      RecordsWhere(tables_->ItemDict, [&](const Item& row) { return row.Type == buwei && row.Quality == quality; }));
  if (!item) {
    LogError("table Item has no row of slot {} and quality {}", buwei, quality);
    return {};
  }
  // Rolled before the attributes because the score in addInfo includes the skill.
  const std::string skill = RollSkill(*this, *item, lv);
  return New(PlayerItemData{.itemid = item->ID,
                            .startlevel = stars,
                            .level = lv,
                            .addInfo = getequipRandAdd(*item, lv, stars, {}, skill),
                            .skill = skill});
}

int AllConfigController::GetEquipLevelByPveLevel(int kunnan, int nowmigongid, int huanjingnandu) const {
  const bool isCampaign = nowmigongid != 0 && nowmigongid <= kLastCampaignId;
  // Outside the campaign the player's own progress decides. The loop then steps down to the
  // nearest id with a row, so 19 falls back to 15 when 16 to 19 have none.
  int id = isCampaign ? nowmigongid : std::max(Player().PlayerBaseData->pveMaxLevel, 1);
  while (id > 0 && !GetXunlianchangDataByID(id)) --id;
  const int base = id > 0 ? GetXunlianchangDataByID(id)->EquipLevel : 1;
  // Base 20 with kunnan 1 and huanjingnandu 3 gives 20 + 10 + 6 = 36.
  return std::min(base + (kunnan == 1 ? 10 : 0) + 2 * std::max(huanjingnandu, 0), kHighestItemLevel);
}

}  // namespace ember
