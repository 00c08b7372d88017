// The state of a run. A mode's screen chooses the level (level_entry.h), each load of the level's scene starts the run
// anew, and only a run of the tower is resumed from its save. The level plays on these very fields. It outlives scene
// changes, and the copy that comes with the next load of the hall removes itself. It also knows where the templates of
// units lie.
//
// Mode, level and what fights add (finds, gains by kills) are its RunValues, which combat reaches as Battle().Run().
#pragma once

#include <array>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/store/template.h"
#include "game/combat/run_values.h"
#include "game/core/singletons.h"
#include "game/data/tables/equip_add_type.h"
#include "game/data/wan_fa_type.h"
#include "game/level/runs/skill_rows.h"
#include "game/level/runs/waves.h"

namespace ember {

struct Creature;
struct FightInfo;
struct Migong;
struct PlayerBuduiData;
struct PlayerHeroData;
struct Stratagem;

using HeroList = std::vector<Rec<PlayerHeroData>>;
using SkillLevels = OrderedMap<int, int>;  // by skill id

// Why a run cannot start, in words for the player.
struct RunRefused {
  std::string reason;
};

// What every run begins without.
struct RunProgress {
  int migongFloor = 0;         // counted from 0
  int migongStone = 0;         // the gold
  int CurStratagemPoolId = 0;  // 0 until cards are dealt

  // The army. The first three are the texts of army_texts.h, as last counted.
  std::string heroCurFormations, troopHps, otherTroops;
  HeroList tempHeroDataList;  // the player's own records, the main hero first
  float Hpf = 1;              // the share of his hit points with which the main hero starts
  int zongLeader = 0;         // the leadership from which troops take their numbers
  std::map<EquipAddType, float> playerEquipDictDict, pvpEquipDictDict;  // what the heroes wear, summed up
  OrderedMap<int, int> jinhuaDict;                                      // evolutions by base troop id
  std::array<int, 4> extraAddStrList{};  // levels bought at the war statue: hero, troops, and two that are only counted

  // Skills.
  SkillRows HeroOwnSkillDic;            // with which the hero starts
  SkillRows LearnSkillDic;              // learned in the run
  std::string pvpHero1SkillStr;         // the skill list of the arena's opponent
  int FogetNum = 0, SkillupNum = 0;     // forgotten and upgraded at events
  std::vector<int> firstSkillList;      // offered first
  std::vector<int> allMigongSkillList;  // offered after those

  // Offered already: skills, troops for sale (also those that were bought), and for a duel. A save of the tower forgets
  // the last.
  std::vector<int> occurSkillList, occurBuyTroops, specialPk;

  // The floors.
  std::vector<std::string> huanJinSequenceList;  // what each holds; "51" is a boss
  std::vector<std::string> huanJinMonSList;
  std::vector<std::string> curHuanJinMonsList;  // of a boss floor: boss, his skills, monster group, number of groups
  std::vector<std::string> mapSkillStrList;     // the offers of this floor's shops: "event|skill+skill"

  // The tower. Its floors are drawn from the seed, each the same whenever it is made.
  int towerSeed = 0;
  int tokenCell = 0;             // where the token stands on this floor
  std::vector<int> usedCells;    // what it has used up there
  std::string board, boardRest;  // the card battle: the two texts of board_text.h
};

class TempDataSave : public SingletonOne<TempDataSave>, public RunValues, public RunProgress {
 public:
  // The start (run_start.cpp)

  // Throws RunRefused when the player has no formation for it. A save that cannot be read gives a fresh run.
  void WanfaSetData(Rec<Migong> level);
  void InitCleanData();
  void CalStartShopData(const Migong& level);
  void ResetAllMigongSkillList();
  void CalStartTeamData(int formationId);
  // Before an attack in the arena: takes the opponent, both boards and the points at stake.
  void GoToPvpBattle(const FightInfo& opponent, int score);

  // Floors and years (temp_data_save.cpp)

  // The level whose years and enemies are played: a dungeon without its own has those of the first level.
  static Rec<Migong> GetCardBattleRoundConfig(Rec<Migong> level);
  // Empty beyond the last floor.
  std::string GetCurHuanJinInfo() const;
  bool CheckIsBossLevel() const;
  bool CheckNextIsBoss() const;
  float GetZhuXianNanDu() const { return pveNandu == 1 ? 2 : 1; }
  bool CanPay(int price) const { return migongStone >= price; }
  int GetJinHuaNum(int baseTroopId) const;
  void SetTroopJinHua(int baseTroopId) { ++jinhuaDict[baseTroopId]; }

  // Stratagems (stratagems.cpp). Tower, guard war and dungeons play them with their second value and text.

  // The pool that the player has chosen: at least 1.
  static int LoadPlayerStratagemPoolId();
  static void SavePlayerStratagemPoolId(int poolId);
  float GetStratagemCardValue(const Rec<Stratagem>& card) const;
  // Without a value it tells the card's own.
  std::string GetStratagemDetail(const Rec<Stratagem>& card, std::optional<float> value = {}) const;
  // The value in place of every "{...}".
  static std::string ReplaceStratagemDetailValue(std::string text, float value);

  // The save (run_save.cpp): preferences whose keys begin with the mode's number.

  // At the start; it marks the run as unfinished.
  void WuJinSaveInitData() const;
  // When a floor is passed or left.
  void WuJinBattleEndSaveData() const;
  // Throws for a value that cannot be read.
  void GetLocalData();
  // Leadership and formation only.
  void BattleTianCiShenBingSave() const;
  // The card battle is stored with the run; only clearing it acts on the save at once.
  void SaveCardGameState(std::string text) { board = std::move(text); }
  const std::string& GetCardGameState() const { return board; }
  void ClearCardGameState();
  bool HasCardGameState() const { return !board.empty(); }
  // Remembers all that a save holds, as it stands, and goes back to what was remembered: at first the run's start.
  void Keep() { kept_ = {*this, *this}; }
  void GoBackToKept();

  // The army (run_army.cpp). Both throw for a hero whom the player does not have.

  // From the text of a formation record. Takes its heroes.
  std::string CalInitFormation(std::string_view formation);
  // Takes the heroes of a run's formation, with what they wear.
  void CalLoadFormation(std::string_view runFormation);
  void CalPvpEnemyFormation(const HeroList& heroes);
  // The skill list with which a formation starts.
  static std::string GetLvLimitUseSkill(const HeroList& heroes, const SkillLevels& equipSkills);
  static SkillLevels GetHeroEquipSkill(const PlayerHeroData& hero);
  static std::map<EquipAddType, float> CalHeroEquipAdd(const HeroList& heroes);
  // The level that a hero's own skill has when he is this level's boss.
  int CalWuJinSkillLv(int skillId) const;

  // Rewards and records (run_rewards.cpp). Nothing waits for a reply.

  // Kills and finds become the player's.
  void RewardToServer();
  static void HandOverKills();
  // The finds, as entries of a reward list.
  std::vector<std::string> RewardToShowStr() const;
  // Each acts only in the ranked level of its mode: tower, guard war, endless field.
  void UpdateHuanJinLevelServer() const;
  void UpdateWujinShouhuLevelServer() const;
  void UpdateJixieWujinShouhuLevelServer() const;
  // Also for a run that is given up from the hall. Only a best score asks for its army.
  static void ScoreTowerRun(int levelId, int floor, int difficulty, const std::function<std::string()>& army);
  // For a ranking: the ids of heroes and troops, and those of the run's skills, each joined by "|".
  static std::string GetBattleFormation(std::string_view runFormation);
  static std::string GetAllSkillOutJiban();

  // Templates (unit_templates.cpp). FindTemplate remembers every answer. Where neither a template nor a figure bears
  // the name, those that know the creature give a plain soldier in its place, the others none.

  static Template GetUnitPrefab(std::string_view icon, int creatureId);
  static Template GetHeroPerfab(std::string_view icon);
  static Template GetTroopPerfab(std::string_view icon, std::string_view campFolder);
  // The small figure of a hero, else the large one.
  static Template GetGridBattleHeroPrefab(const Rec<Creature>& hero);

  // Chosen before the run.
  int wujinNandu = 0;    // both guard wars: 0 to 5
  int wanfaTroopId = 0;  // the troop of the day

  std::vector<int> LevelSequences;       // the kind of each year
  std::vector<int> battleSkillTs;        // skill cards that are dealt before any is drawn
  std::vector<EndlessWave> endLessList;  // of the endless field
  SkillLevels playerEquipSkillDict, pvpEquipSkillDict;

  // The arena's opponent.
  HeroList pvpHeroDataList;
  std::vector<Rec<PlayerBuduiData>> pvpEnemyTroopList;
  OrderedMap<int, int> pvpTroopDict;  // soldiers by troop id
  int pvpFenShu = 0;                  // the points at stake
  std::string AttackerPvpFormation, DefendPvpFormation;

 private:
  friend struct ModeRules;  // whose rows name the starts of the modes
  struct Moment : RunGains, RunProgress {};

  void StartPlainly(const Migong& level);
  void StartWithFloors(const Migong& level);
  void StartCampaign(const Migong& level);
  void StartTower(const Migong& level);
  bool ResumeTower();
  void StartGuardWar(const Migong& level);
  void StartEndlessField(const Migong& level);
  void StartArenaAttack(const Migong& level);

  void OnAwake() override { KeepAcrossScenes(Owner()); }

  Moment kept_;
};

}  // namespace ember
