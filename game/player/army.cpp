// The player's heroes, troops, skill books and bonds.
#include <set>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/data/experience.h"
#include "game/data/global_set_type_num.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

constexpr int kMostPoints = 100;

// No screen could show a hero or troop of whom the tables know nothing.
bool IsInTables(int creatureId) {
  // Callers skip such a creature, and LogOnce keeps the same message from filling the log.
  if (Tables().GetBaseCreatureDataByID(creatureId)) return true;
  LogOnce(fmt::format("the player has creature {}, which has no row", creatureId));
  return false;
}

// Works on the record itself: points of 130 become 100 and -5 becomes 0. For upNum only the upper
// bound is enforced.
void ClampPoints(PlayerHeroData& hero) {
  for (int* points : {&hero.atkup, &hero.defup, &hero.apup, &hero.mpup}) *points = std::clamp(*points, 0, kMostPoints);
  hero.upNum = std::min(hero.upNum, kMostPoints);
}

// Takes the hero by value, so the skills filled in here reach only the sent copy and the stored
// hero keeps its empty text. Without a row, or with no skills in it, "0" is sent.
Rec<PlayerHeroData> CopyToSend(PlayerHeroData hero) {
  if (hero.skills.empty()) {
    const Rec<Creature> row = Tables().GetBaseCreatureDataByID(hero.heroId);
    hero.skills = row && !row->Skill.empty() ? row->Skill : "0";
  }
  return New(std::move(hero));
}

// Entries of other types or ids are passed over, and the sum stops at the limit instead of
// overflowing.
int PlayerExpIn(std::string_view rewards) {
  int sum = 0;
  for (const RewardEntry& reward : ParseRewardList(rewards)) {
    if (reward.type == RewardType::Item && reward.id == kPlayerExp) sum = ClampedSum(sum, reward.count);
  }
  return sum;
}

}  // namespace

// For a hero the player lacks this gives a new default record that is not stored, so changes to it
// are lost unless it is handed to ChangePlayerHeroData.
Rec<PlayerHeroData> PlayerDataController::GetPlayerHeroDataByID(int heroId) const {
  return heroes_.contains(heroId) ? heroes_.at(heroId) : New<PlayerHeroData>();
}

Rec<PlayerHeroData> PlayerDataController::PlayerMaxHeroData() const {
  // Negating the level puts the highest first.
  return FirstOf(SortedBy(RecordsOf(heroes_), [](const PlayerHeroData& hero) { return -hero.heroLv; }));
}

// UseId holds the least quality that counts: 3 counts heroes of quality 3 and above.
int PlayerDataController::HuoDeHeroQualityNum(const Mission& mission) const {
  const int quality = ParseInt(mission.UseId);
  return static_cast<int>(RecordsWhere(heroes_, [&](const PlayerHeroData& hero) {
                            return Tables().GetBaseCreatureDataByID(hero.heroId)->Quality >= quality;
                          }).size());
}

void PlayerDataController::SetIPlayerHeroDict(const Records<PlayerHeroData>& heroes) {
  for (const Rec<PlayerHeroData>& hero : heroes) {
    if (IsInTables(hero->heroId)) ChangePlayerHeroData(hero);
  }
}

void PlayerDataController::ChangePlayerHeroData(Rec<PlayerHeroData> hero) { heroes_[hero->heroId] = hero; }

// A hero already owned comes back unchanged and the other arguments are ignored. A new one is only
// stored here; sending it is left to AddPlayerHeroDatasServer.
Rec<PlayerHeroData> PlayerDataController::CreatePlayerHeroData(int heroId, int rank, int level, int upNum,
                                                               std::string skills) {
  if (heroes_.contains(heroId)) return heroes_.at(heroId);
  return heroes_[heroId] = New(PlayerHeroData{
             .heroId = heroId, .heroRank = rank, .heroLv = level, .upNum = upNum, .skills = std::move(skills)});
}

// The bounds are applied to the caller's records, which then become the stored ones; the server
// gets separate copies.
void PlayerDataController::AddPlayerHeroDatasServer(const Records<PlayerHeroData>& heroes) {
  Records<PlayerHeroData> sent;
  for (const Rec<PlayerHeroData>& hero : heroes) {
    ClampPoints(*hero);
    ChangePlayerHeroData(hero);
    sent.push_back(CopyToSend(*hero));
  }
  PlayerHeroHelper::OnUpdateHeroAsync(std::move(sent));
}

Rec<PlayerHeroData> PlayerDataController::GetExpPlayerHeroData(Rec<PlayerHeroData> hero, int experience) {
  hero->heroExp = ClampedSum(hero->heroExp, experience);
  return ExpHeroUp(hero);
}

Rec<PlayerHeroData> PlayerDataController::ExpHeroUp(Rec<PlayerHeroData> hero) {
  const Rows<EXP> table = Tables().GetEXPList();
  // The level stops at the hero maximum or at the end of the table, whichever is lower. Both level
  // and experience are changed in the record, which is why it is sent afterwards even if no level
  // was gained.
  RaiseLevel(hero->heroLv, hero->heroExp, table, std::min<int>(GetHeroMaxlevel(), table.size()));
  AddPlayerHeroDatasServer({hero});
  return hero;
}

// Replaces one slot and keeps the others in their places. An index outside the list leaves the
// skills as they were, but the hero is still stored and sent.
void PlayerDataController::ChangerPlayerSkillStr(Rec<PlayerHeroData> hero, int index, int skillId, int level) {
  std::vector<std::string> entries = Split(hero->skills, '|');
  if (index >= 0 && index < std::ssize(entries)) entries[index] = SkillListText({{skillId, level}});
  hero->skills = Join(entries, "|");
  AddPlayerHeroDatasServer({hero});
}

// Only foretells the level: it calculates on copies and leaves the player's data alone. An
// experience other than 0 takes precedence over what the rewards contain, and the panel is
// announced only if the level rises.
void PlayerDataController::ShowPlayerLevelUPByAward(std::string_view rewards, int experience) const {
  LevelUpInfo levels{PlayerBaseData->PlayerLevel, PlayerBaseData->PlayerLevel};
  int total = ClampedSum(PlayerBaseData->PlayerExp, experience != 0 ? experience : PlayerExpIn(rewards));
  const Rows<PlayerEXP> table = Tables().GetPlayerEXPList();
  RaiseLevel(levels.newlevel, total, table, std::ssize(table));
  if (levels.newlevel > levels.oldlevel) SendEvent(UINotifEnum::OPEN_LEVELUP_PANEL, levels);
}

// An unknown troop is answered with a new record of level 1, which is not stored.
Rec<PlayerBuduiData> PlayerDataController::GeBuduiDataById(int troopId) const {
  return troops_.contains(troopId) ? troops_.at(troopId) : New(PlayerBuduiData{.buduiLevel = 1});
}

void PlayerDataController::SetPlayerBuduiDataServerDict(const Records<PlayerBuduiData>& troops) {
  for (const Rec<PlayerBuduiData>& troop : troops) {
    if (IsInTables(troop->buduiId)) troops_[troop->buduiId] = troop;
  }
}

void PlayerDataController::UpDataLocalPlayerBuduiDataList(const Records<PlayerBuduiData>& troops) {
  for (const Rec<PlayerBuduiData>& troop : troops) {
    Rec<PlayerBuduiData>& stored = troops_[troop->buduiId];
    // Whoever still holds the old record sees the new values through this copy; the next line then
    // makes the new record the stored one, so later changes to it count.
    if (stored) *stored = *troop;
    stored = troop;
  }
}

// The local data is changed first and does not wait for the server's answer.
void PlayerDataController::UpDataServerPlayerBuduiDataList(const Records<PlayerBuduiData>& troops) {
  UpDataLocalPlayerBuduiDataList(troops);
  PlayerBuduiHelper::OnUpdateBuduiAsync(troops);
}

void PlayerDataController::SetChangerPlayerSkillBookDataDict(const Records<PlayerSkillData>& books) {
  for (const Rec<PlayerSkillData>& book : books) {
    const int levels = static_cast<int>(Tables().GetSkillIDList(book->skillId).size());
    // The number of rows is the highest level: a book at 7 with 5 rows is lowered to 5. A skill
    // without rows keeps its level, as there is nothing to measure it by.
    if (levels > 0) book->level = std::min(book->level, levels);
    skillBooks_[book->skillId] = book;
  }
}

// Gives the books whose skill no hero carries in a slot. They are ordered by falling quality, then
// by falling UseKind, hence the minus signs; a book without a row sorts as 0 in both.
Records<PlayerSkillData> PlayerDataController::GetPlayerSkillBookDataOutHave() const {
  std::set<int> carried;
  for (const auto& [id, hero] : heroes_) {
    for (const SkillEntry& slot : ParseSkillSlots(hero->skills)) carried.insert(slot.id);
  }
  const auto isFree = [&](const PlayerSkillData& book) { return !carried.contains(book.skillId); };
  return SortedBy(RecordsWhere(skillBooks_, isFree), [](const PlayerSkillData& book) {
    const Rec<Skills> row = Tables().GetSkillsLvid(book.skillId, 1);
    return row ? std::pair(-row->Quality, -row->UseKind) : std::pair(0, 0);
  });
}

// Bonds open with progress, in table order, and the first groups are open from the start. They do
// not use up what was earned and come last in the list.
std::vector<int> PlayerDataController::GetUnlockSkillList() const {
  const std::vector<int> first = ParseInts(Tables().GetGlobalByID(globalSetTypeNum::FirstSkillGroups)->Value2, '+');
  const Rec<GlobalSet> pace = Tables().GetGlobalByID(globalSetTypeNum::SkillGroupPace);
  // A pveMaxLevel of 57 gives 57 / 10 - 1 = 4 chapters; anything below 20 gives none.
  const int chaptersDone = std::max(PlayerBaseData->pveMaxLevel / 10 - 1, 0);
  // Only full steps earn something: 4 chapters at a pace of 2 with 3 bonds a step make 4 / 2 * 3 =
  // 6. The pace is held at 1 or more to avoid dividing by zero.
  const int earned = ClampedProduct(chaptersDone / std::max(pace->Value1, 1), ParseInt(pace->Value2));

  std::vector<int> open;
  for (const Rec<SkillGroup>& bond : Tables().GetSkillGroupList()) {
    // Tested before adding, so with nothing earned the table adds no bond.
    if (std::ssize(open) >= earned) break;
    if (bond->IsUse != 0 && std::ranges::count(first, bond->DoSkill) == 0) open.push_back(bond->DoSkill);
  }
  open.insert(open.end(), first.begin(), first.end());
  return open;
}

}  // namespace ember
