// The master of the scene "MiGong". Its start sets the run up for the play mode: the run's state, the land, and either
// the card battle or a real-time field with hero, army and enemies. While the level lasts it changes the run's gold and
// draws its offers, and every way out of the level leads through it.
//
// `isGameStart`, `isGameOver` and `UIPlaceObj` are fields of Battle(). What outlives a floor (gold, skills, offers, the
// war statue's levels, the gains by kills) lies in TempDataSave.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/ordered_map.h"
#include "game/core/singletons.h"
#include "game/level/runs/level_clock.h"
#include "game/level/runs/level_pass.h"
#include "game/level/runs/migong_event_type.h"
#include "game/level/runs/skill_rows.h"

namespace ember {

class MapSpawner;
class MapTreeManager;
class MiGongEvent;
class SpawnPlayerC;
class StatusC;
class WorldTint;
struct EndlessWave;
struct PlayerHeroData;

class MiGongManager : public SingletonOne<MiGongManager> {
 public:
  static constexpr int kOrder = 10;  // it starts before all else in the level

  // The start (master_start.cpp)

  // Whether the level is fought without cards: in the daily modes, and on a boss floor of the campaign.
  static bool IsRealTime();
  static bool IsNewCardBattleMode(int mode);
  void OnStart() override;
  void Step() override { clock.Step(); }
  void OnDestroyed() override;
  // Restores a saved board in the next frame.
  void StartNewCardBattle();
  void InitPlayerHeroAndArmy(Ref<Object> bornAt);

  // What lies over the field, and time (master_switches.cpp)

  // After so many seconds the fight begins, and its controls show.
  void StartOpenUI(float waitTime);
  // For a panel over the level: these stop and resume time.
  void CloseBattleUI();
  void OpenBattleUI();
  void CloseDamageShow();
  void OpenDamageShow();
  // For the result screen: time runs at speed 1.
  void EndCloseUI();
  void ShowPlayerUI();

  // Gold, the war statue and the army (migong_manager.cpp)

  void AddStone(int amount);
  // Never below 0. What it falls by counts as spent.
  void ChangeStone(int value);
  // Pays unless `justCheck`. Tells the player when the gold is short.
  bool CheckEnoughMoney(int cost, bool justCheck);
  // Type 0 is the hero, 1 the troops; `upLevel` levels more than were bought.
  int GetExtrePower(int extraType, int upLevel) const;
  int GetExtrePowerCost(int extraType, int upLevel) const;
  void AddExtraPower(int addType, int addPower);
  // All units with the side's tag, as last listed or listed anew.
  std::vector<Ref<StatusC>> GetNewestAllys(bool needRefresh);
  std::vector<Ref<StatusC>> GetNewestEnemys(bool needRefresh);
  // The living of each troop of the formation; whoever has joined on the way counts for 0.
  OrderedMap<int, int> GetHeroAllTroops();
  // The raised dead who live.
  int GetAllDeathNum() const;
  // The levels of each skill, and the members of each bond, that the hero has.
  OrderedMap<int, std::vector<int>> GetHeroAllSkill() const;
  OrderedMap<int, std::vector<int>> GetHeroFetterSkill() const;
  void AddExp(float factor);
  // Whether the tutorial has a word on this boss, and begins it.
  bool CheckBossYinDao() const;

  // Floors (master_floor.cpp) and ways out (master_end.cpp). Of TimeBackGo, RestartLevel, GiveUpLevel and ExitLevel
  // only the first call in a scene acts.

  // Negative to go back.
  void GoToNextLevel(int floors);
  // Counts the army, and saves the run; in the tower the finds become the player's.
  void LevelPassUpdateToServer();
  void TimeBackGo(int backNum);
  // From its beginning; in the tower the run goes back to its save, whole.
  void RestartLevel();
  void GiveUpLevel();
  // The run goes on from here, wherever it is left. What a stop of the tower has begun is then begun again, and a lost
  // run goes on from its last save.
  void ExitLevel();
  // Remembers the run with its board as they stand.
  void KeepRun();
  // Whatever decides the level calls this, and the player sees the result. Only the first call in a scene acts, and a
  // level that has been won stays won.
  void EndLevel(bool won);
  // Pays and records the level, for when something is shown before the result. Only the first call in a scene acts, and
  // all answer what it gave.
  const LevelPass& Win();
  bool HasEnded() const { return hasEnded_; }
  bool IsWon() const { return pass_.has_value(); }
  // After a won fight: the level's closing story if it has one to tell, else the result.
  void ShowStoryOrResult();
  // Recounts the army into the run's texts.
  void BianDuiJiSuan();
  static void CalOneHeroExp(PlayerHeroData& hero, int exp);
  static int GetMaxExpByLv(int heroLv);
  static int GetHeroMaxLv();
  // A list of levels joined by "|", with this one in it.
  static std::string SetAreadyPass(std::string_view passed, int levelId);

  // Events and their offers (master_events.cpp)

  // The event becomes `tempCurEvent`. The first shows the visit button, the second opens its panel at once.
  void ShowEndEvent(int onlyId, bool sendMsg);
  void QuickEndEvent(int onlyId);
  // The visited event is used up.
  void DestroyTempEventObj();
  void SpawnBuyTroops(int troopsId, int troopsNum, const std::vector<int>& hps = {});
  // Both where the visited event stands, or stood.
  void SpawnSpecialPk(int troopsId, int troopsNum);
  void SpawnMirrorPk();
  // The hero's skills that can be raised.
  static SkillRows CanSkillUpDic();
  // 0 when nothing is left to offer.
  static int GetNewSkill();
  // Distinct skills, fewer when the pool runs out.
  static std::vector<int> RefreshMoreSkillShop(int num);
  static int GetNewBianShenSkill() { return 0; }
  static std::vector<int> GetNewTroopId();
  static int GetNewPkId(int heroLv);
  // What the player's follower gives the hero: an entry of a skill list, or nothing.
  static std::string EntourageSkill();
  // The chest of a treasure hunter, and the gold of the wealthy.
  void StartSkillSpawn();

  // The map (master_map.cpp)

  void CreateMap(std::string_view mapName, bool needCastlePos);
  int RandomMap();
  static std::string GetRandMapName();
  const std::vector<Ref<Object>>& GetAllSpawnTrans();
  int GetRandTransCount() const { return static_cast<int>(spawnTransList.size()); }
  Ref<Object> GetRandTrans(bool isRemove);
  // The nearest place of the play area.
  static Vec3 CheckInBoundPos(Vec3 place);
  // Moves the object to where it can stand near that place.
  void SitPlace(bool isFly, Object& object, Vec3 place) const;
  bool CheckIsSenLin() const;
  int GetRanDonMosId(int level) const;
  void BackToWinPost();

  // Waves (master_waves.cpp), to be started as the master's routines.

  Routine SpawnEndLess(std::vector<EndlessWave> waves);
  Routine SpawnByTimes(int times);

  EMBER_FIELDS(spawnPlayerC, mapSpawner, UIPlaceDamage, curLevlePost, curPostVolume)

  Ref<SpawnPlayerC> spawnPlayerC;
  Ref<MapSpawner> mapSpawner;
  int battleWanfa = 0;      // how the level is fought: mostly its mode
  bool isEndLevel = false;  // this floor is the run's last
  int wujinLevel = 0;       // the wave, or the year of a card battle
  int RefreshGuaiwu = 1;    // waves that come at a time
  LevelClock clock;

  int guaiWuUp = 1;  // multiplies the gold that is found
  int UpPower = 20;  // percent for a level of the war statue
  int upPowerCost = 30;

  SkillRows AllSkillDic;                                 // the hero's, as the scene began
  OrderedMap<int, std::vector<int>> skillGroupDictList;  // the members of each bond
  OrderedMap<int, std::vector<int>> monsPoolDict;        // monsters by pool level

  // The event that the hero has reached last. Its offers are read and changed where they lie, in its `tempDateList`.
  Ref<MiGongEvent> tempCurEvent;
  Ref<MiGongEvent> lastSkillShop;  // the last of them that offers skills
  float curLevelDiffcult = 1;      // the strength of a duel's troops

  std::vector<Ref<Object>> spawnTransList, castlePos;
  Ref<Object> playerBornTrans, endPos;

  // Only seen. Each may be missing.
  Ref<Object> UIPlaceDamage;
  std::optional<Color> curLevlePost;  // the tint of a won level
  Ref<WorldTint> curPostVolume;

 protected:
  void OnAwake() override;

 private:
  friend struct ModeRules;  // whose rows name how a mode is set up and settled

  void StartRun();
  void MigongDataInit();
  void SpawnMigongThings();
  void SetUpCampaignFloor();
  void SetUpTroopOfTheDay();
  void SetUpBossTrial();
  Ref<Object> SetUpSingleBoss(std::string_view boss, std::string_view skills);
  void SetUpEndlessField();
  void SetUpArenaAttack();
  void MakeLand();
  void BuildObstacle(const MapTreeManager& land);

  Routine LateStartUI(float waitTime);
  void ShowOverlays(bool shown);

  std::optional<std::string> SettleTower();
  std::optional<std::string> SettleGuardWar();
  std::optional<std::string> SettleEndlessField();
  void Refuse(std::string_view reason);
  bool BeginLeaving();
  void SaveExitLevelProgress();
  // The program ends in the middle of the level: by the way out of the pause window, which keeps a run of the tower,
  // and gives up any other.
  void LeaveWithProgram();
  Routine WatchForTheEnd();
  void WriteRunBack();
  void CalEndLv();

  MiGongEventType Visit(int onlyId);

  std::vector<Ref<StatusC>> AllyObjs, enemyObjs;
  Vec3 visitedPlace_{0};
  std::optional<LevelPass> pass_;  // of a level that is won
  bool hasEnded_ = false;
  bool isLeaving_ = false;
  std::pair<int, int> keptKills_;  // bosses and monsters beaten when the run was last kept
  int quitHandler_ = 0;
};

}  // namespace ember
