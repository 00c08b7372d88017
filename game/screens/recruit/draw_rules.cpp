/*
 * Rolls draws and stores their result. Troops all go through DrawTroopsAfter, which fills up from
 * a given first card, while skills are rolled by DrawSkills and stored by TakeSkills, which also
 * accepts rows rolled elsewhere. Player data is changed before the cards are returned, so callers
 * only have to show them.
 */
#include "game/screens/recruit/draw_rules.h"

#include <algorithm>

#include "game/data/rewards.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/player/troops.h"

namespace ember {
namespace {

constexpr size_t kCardsOfADraw = 5;
constexpr int kAnyQuality = 0;
constexpr int kTutorialTroop = 5004, kTutorialTier = 1;

// The sub-types of the missions that count draws.
enum DrawMissions { kSkillDraws = 4, kTroopDraws = 5 };

// Adds one for the whole draw, not one for each card, to the daily and the chapter missions.
void CountDraw(DrawMissions subType) {
  for (const int type : {kDailyMissions, kChapterMissions}) Player().MissionListStr(type, subType, 1, false);
}

// The book gets a new skill at once, so that a second card of the same draw raises it.
SkillChouKa TakeSkill(int id) {
  auto& book = Player().GetPlayerSkillBookDataList();
  SkillChouKa card{.IsNew = !book.contains(id)};
  if (card.IsNew) book[id] = New(PlayerSkillData{.skillId = id, .level = 1});
  PlayerSkillData& owned = *book[id];
  // A repeated skill rises until its list of levels ends, and is then converted. With five levels,
  // a card at level 4 raises it to 5, and the next one counts as SkillZhuanHuan.
  card.SkillZUp = !card.IsNew && owned.level < std::ssize(Tables().GetSkillIDList(id));
  card.SkillZhuanHuan = !card.IsNew && !card.SkillZUp;
  if (card.SkillZUp) ++owned.level;
  // Looked up after the raise, so the card shows the new level.
  card.skill = Tables().GetSkillsLvid(id, owned.level);
  return card;
}

Rows<Creature> DrawTroopsAfter(Rec<Creature> first, int tier) {
  Rows<Creature> rolled{std::move(first)};
  while (rolled.size() < kCardsOfADraw) rolled.push_back(Tables().GetBuduiDataByQuality(1, tier, kAnyQuality));
  Records<PlayerBuduiData> changed;
  for (const Rec<Creature>& row : rolled) changed.push_back(TakeTroopCards(row->ID, 1));
  Player().UpDataServerPlayerBuduiDataList(changed);
  CountDraw(kTroopDraws);
  return rolled;
}

}  // namespace

Rows<Skills> DrawableSkills(int pool) {
  Rows<Skills> rows;
  for (const auto& [id, levels] : Tables().GetSkillIDList()) {
    // The first level stands for the whole skill in the tests of quality and pool.
    const Rec<Skills>& first = levels.front();
    if (IsDrawn(first->Quality) && (pool == 0 || first->PoolKind == pool)) rows.push_back(first);
  }
  return rows;
}

std::vector<SkillChouKa> DrawSkills(int pool, bool forGems) {
  Rows<Skills> rolled;
  const Rec<Skills> ofUse = forGems ? Tables().GetSkillCardsDataByQuality(pool, true) : nullptr;
  // The lookup can also answer with a row whose ID is 0, which is no card. The loop below then
  // rolls all five.
  if (ofUse && ofUse->ID != 0) rolled.push_back(ofUse);
  while (rolled.size() < kCardsOfADraw) rolled.push_back(Tables().GetSkillCardsDataByQuality(pool, false));
  return TakeSkills(rolled);
}

std::vector<SkillChouKa> TakeSkills(const Rows<Skills>& rolled) {
  std::vector<SkillChouKa> cards;
  Records<PlayerSkillData> changed;
  int refund = 0;
  for (const Rec<Skills>& row : rolled) {
    cards.push_back(TakeSkill(row->ID));
    changed.push_back(Player().GetPlayerSkillBookDataList()[row->ID]);
    // Converted cards add up to one refund, which is sent negated in a single request after the
    // loop.
    if (cards.back().SkillZhuanHuan) refund += RefundOf(row->Quality);
  }
  if (refund != 0) PlayerBaseHelper::OnC2G_AddOrJianshaoSkillAsync(-refund, 0);
  Player().SetChangerPlayerSkillBookDataDict(changed);
  PlayerSkillBookHelper::OnUpdateSkillAsync(changed);
  CountDraw(kSkillDraws);
  return cards;
}

bool HasTroopsToDraw(int tier) {
  return std::ranges::any_of(Tables().GetTroopsDataList(tier),
                             [](const Rec<Creature>& row) { return row->Persent > 0; });
}

Rows<Creature> DrawTroops(int tier, bool forGems) {
  // Gems ask for a first card of the best quality. If there is none, it is rolled like the other
  // four.
  const Rec<Creature> best = forGems ? Tables().GetBuduiDataByQuality(1, tier, kBestDrawnQuality) : nullptr;
  return DrawTroopsAfter(best ? best : Tables().GetBuduiDataByQuality(1, tier, kAnyQuality), tier);
}

Rows<Creature> DrawTutorialTroops() {
  return DrawTroopsAfter(Tables().GetBaseCreatureDataByID(kTutorialTroop), kTutorialTier);
}

}  // namespace ember
