// One row for each sub-type of mission: how its progress is known, and where its "go" button leads.
#include "game/player/mission_kinds.h"

#include "engine/base/number.h"
#include "game/core/events.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/gates.h"
#include "game/player/player_data_controller.h"
#include "game/player/skill_slots.h"

namespace ember {
namespace {

using Model = PlayerDataController;
using Base = PlayerBaseData;

// Measures. `useId` is the mission's parameter.

template <class Test>
int CountHeroes(Model& player, Test test) {
  return static_cast<int>(RecordsWhere(player.GetIPlayerHeroDict(), test).size());
}

// The field is a template argument, so every instance is a plain function that fits the `measure`
// column of kKinds.
template <int PlayerHeroData::* field>
int HeroesWith(Model& player, int useId) {
  return CountHeroes(player, [&](const PlayerHeroData& hero) { return hero.*field >= useId; });
}

// A book may have risen since the hero's slots were settled.
int LevelOf(SkillEntry skill) {
  // The level in the slot counts only when no book is found for the skill.
  const Rec<PlayerSkillData> book = BookOf(skill.id);
  return book ? book->level : skill.level;
}

// A hero counts once, however many of his skills reach the level.
int HeroesWithSkillLevel(Model& player, int useId) {
  return CountHeroes(player, [&](const PlayerHeroData& hero) {
    return std::ranges::any_of(ParseSkillSlots(hero.skills), [&](SkillEntry skill) { return LevelOf(skill) >= useId; });
  });
}

// The getter is a template argument, and the parameter has no name because the mission's number
// plays no part: the whole map is counted.
template <auto getMap>
int Owned(Model& player, int) {
  return static_cast<int>((player.*getMap)().size());
}

int BestTroopLevel(Model& player, int useId) {
  int best = 0;
  for (const auto& [id, troop] : player.GetPlayerBuduiDict()) {
    // `useId` counts from 1 and GachaPool from 0, so a mission with 1 looks at troops whose
    // GachaPool is 0. A troop without a row is passed over, and with no match the result stays 0.
    const Rec<Creature> row = Tables().GetBaseCreatureDataByID(id);
    if (row && row->GachaPool + 1 == useId) best = std::max(best, troop->buduiLevel);
  }
  return best;
}

// pveMaxLevel is the level to be played next, hence the strict comparison: level 23 is won once it
// reads 24. The result is 0 or 1.
int HasWonLevel(Model& player, int useId) { return player.PlayerBaseData->pveMaxLevel > useId; }

// As in HasWonLevel the field holds the next level, but the level asked for is fixed by the table
// row: for 301 the result turns to 1 at 302.
template <int Base::* next, int level>
int HasWon(Model& player, int) {
  return *player.PlayerBaseData.*next > level;
}

// The hundreds are dropped and the next level itself is not counted: 105 gives 4. A field of 0
// gives -1, which GetWanChengStrs replaces with the stored progress if that is higher.
template <int Base::* next>
int DungeonLevelsWon(Model& player, int) {
  return *player.PlayerBaseData.*next % 100 - 1;
}

// The tens hold the chapter and the last digit the level. While that digit is within
// kLevelsPerChapter the chapter is still being played and does not count: 34 then gives 2. Once
// the digit is past it, the chapter itself counts too.
int ChaptersWon(Model& player, int) {
  const int next = player.PlayerBaseData->pveMaxLevel;
  return next / 10 - (next % 10 <= kLevelsPerChapter ? 1 : 0);
}

// Extend holds the monsters and EventStr the bosses, as text. CreateOneEvent stores before it
// sends, so the second lookup finds the new record and callers may use the result unchecked. The
// text starts as "0" because an empty one would not reach the service.
Rec<PlayerOneEventData> Kills(Model& player) {
  if (!player.GetFindOneEventData(OneEventEnums::killRewnuData)) {
    player.CreateOneEvent(OneEventEnums::killRewnuData, 0, "0");
  }
  return player.GetFindOneEventData(OneEventEnums::killRewnuData);
}

int MonstersKilled(Model& player, int) { return Kills(player)->Extend; }
// A text that is no number counts as no bosses.
int BossesKilled(Model& player, int) { return TryParseInt(Kills(player)->EventStr).value_or(0); }
int OwnLevel(Model& player, int) { return player.PlayerBaseData->PlayerLevel; }

// Ways

template <const auto& event>
void Open(int) {
  SendEvent(event);
}

// These are function pointers that take a `useId` and ignore it, as the `go` column demands.
constexpr auto ToCampaign = Open<UINotifEnum::OPEN_SHENYUAN_PANEL>;
constexpr auto ToTavern = Open<UINotifEnum::OPEN_JIUGUAN_PANEL>;
constexpr auto ToAcademy = Open<UINotifEnum::OPEN_CHOUKA_PANEL>;
constexpr auto ToCamp = Open<UINotifEnum::OPEN_GUYONGBING_PANEL>;
constexpr auto ToVault = Open<UINotifEnum::OPEN_BAOKU_PANEL>;
constexpr auto ToHub = Open<UINotifEnum::OPEN_MAIN_PANEL>;

// The last digit is the level, so 34 opens chapter 3.
void ToChapter(int useId) { SendEvent(UINotifEnum::OPEN_SHENYUAN_PANEL, useId / 10); }

// Before chapter 2 is reached the button does nothing.
void ToModes(int) {
  if (HasReachedChapter(2)) SendEvent(UINotifEnum::OPEN_WANFA_PANEL);
}

void ToDungeons(int) {
  if (!HasReachedChapter(2)) return;
  SendEvent(UINotifEnum::OPEN_WANFA_PANEL);
  SendEvent(UINotifEnum::OPEN_WANFA_PLAYERGUIDE, 1);
}

void ToArena(int) { OpenArena(); }

// A value-initialised kind, with both pointers null, stands for a sub-type that the table lacks.
struct MissionKind {
  int subType;
  // Null for a mission that never advances, Counted for one that lives on reported events,
  // otherwise a reader of the player's records.
  int (*measure)(Model&, int useId);
  void (*go)(int useId);
};

// In place of a measure: its progress is the sum of what screens report.
int Counted(Model&, int) { return 0; }

// KindOf takes the first row with a matching `subType`, so a second row with the same number would
// have no effect. There is no row for 36, which is therefore treated as unknown. Row 13 has a way
// but no measure.
constexpr MissionKind kKinds[] = {
    {1, HasWonLevel, ToChapter},
    {2, HeroesWith<&PlayerHeroData::heroLv>, ToTavern},
    {3, HeroesWithSkillLevel, ToTavern},
    {4, Counted, ToAcademy},  // skill draws
    {5, Counted, ToCamp},     // troop draws
    {6, HeroesWith<&PlayerHeroData::heroRank>, ToTavern},
    {7, Owned<&Model::GetIPlayerHeroDict>, ToTavern},
    {8, Counted, ToVault},
    {9, Owned<&Model::GetPlayerSkillBookDataList>, ToAcademy},
    {10, Counted, ToHub},  // claims at the training ground
    {11, BestTroopLevel, ToCamp},
    {12, Owned<&Model::GetPlayerBuduiDict>, ToCamp},
    {13, nullptr, ToVault},
    {14, ChaptersWon, ToCampaign},
    {15, HasWon<&Base::WujinShouhuMaxLevel, 301>, ToModes},
    {16, HasWon<&Base::WujinShouhuMaxLevel, 302>, ToModes},
    {17, HasWon<&Base::WujinShouhuMaxLevel, 303>, ToModes},
    {18, DungeonLevelsWon<&Base::BattleMoneyMaxLevel>, ToDungeons},
    {19, DungeonLevelsWon<&Base::BattleSkillMaxLevel>, ToDungeons},
    {20, DungeonLevelsWon<&Base::BattleExpMaxLevel>, ToDungeons},
    {21, HasWon<&Base::WujinPataMaxLevel, 201>, ToModes},
    {22, HasWon<&Base::WujinPataMaxLevel, 202>, ToModes},
    {23, HasWon<&Base::WujinPataMaxLevel, 203>, ToModes},
    {24, Counted, ToVault},
    {25, Counted, ToCamp},      // troop upgrades
    {26, Counted, ToDungeons},  // runs for gold
    {27, Counted, ToDungeons},  // for skill points
    {28, Counted, ToDungeons},  // for experience
    {29, Counted, ToCampaign},  // levels won or swept
    {30, Counted, ToModes},     // guard wars
    {31, Counted, ToModes},     // towers
    {32, Counted, ToTavern},
    {33, DungeonLevelsWon<&Base::BattleEquipMaxLevel>, ToDungeons},
    {34, Counted, ToDungeons},  // runs for equipment
    {35, Counted, ToCamp},
    {37, Counted, ToArena},  // arena fights
    {38, MonstersKilled, ToCampaign},
    {39, BossesKilled, ToCampaign},
    {40, Counted, ToChapter},
    {41, Counted, ToChapter},
    {42, OwnLevel, ToCampaign},
};

// The sub-types whose measure reads its `useId`. A new measure that does so must be added here, or
// missions pass it 0: without the 2, every hero of level 0 or more would count. The ways are not
// concerned; ToChapter gets its number regardless.
constexpr int kKindsWithUseId[] = {1, 2, 3, 6, 11};

MissionKind KindOf(int subType) {
  const auto* kind = std::ranges::find(kKinds, subType, &MissionKind::subType);
  return kind == std::end(kKinds) ? MissionKind{} : *kind;
}

}  // namespace

void AddKills(int bosses, int monsters) {
  Model& player = Player();
  // This is the stored record itself, so the changes below are seen at once by whoever holds it.
  const Rec<PlayerOneEventData> kills = Kills(player);
  // BossesKilled reads the old text before the assignment replaces it.
  kills->EventStr = std::to_string(ClampedSum(BossesKilled(player, 0), bosses));
  kills->Extend = ClampedSum(kills->Extend, monsters);
  player.SingerUpDatePlayerOneEventServerDict({kills});
}

// Counted is recognised by its address, so a counted row must name that very function, not another
// one that returns 0.
bool IsCountedMission(int subType) { return KindOf(subType).measure == Counted; }

bool IsMeasuredMission(int subType) { return KindOf(subType).measure && !IsCountedMission(subType); }

bool TakesUseId(int subType) { return std::ranges::count(kKindsWithUseId, subType) > 0; }

int PlayerDataController::MissionCompete(int subType, int useId, int /*target*/) {
  // The check also keeps a null measure from being called, for row 13 and for unknown sub-types.
  // Both give 0.
  return IsMeasuredMission(subType) ? KindOf(subType).measure(*this, useId) : 0;
}

void PlayerDataController::RefureCommonTaskTypeOneEvet(int subType, int useId) const {
  // An unknown sub-type has no way, and nothing opens.
  if (const auto go = KindOf(subType).go) go(useId);
}

}  // namespace ember
