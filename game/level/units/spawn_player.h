// The unit factory of a level. Every unit is made in the same order:
//
//   1. shell and figure, new or from the pool       4. what it receives: equipment, leader, battle and event bonuses;
//   2. what it is: side, boss, summon, on a cell       then the totals and its hit points
//   3. identity and base values, then the skills    5. who decides for it, its lists, its bars
//
// The factory also keeps the hero's squads of the real-time modes, and brings the dead back. The player's hero and his
// controls are fields of `Battle()`.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/time/routine.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/stat_records.h"
#include "game/level/runs/army_texts.h"

namespace ember {

class AIfriendC;
class HeroExp;
class PoolManager;
class UnitManager;
struct Creature;
struct PlayerHeroData;

// The ids under which the run state finds templates that belong to no creature.
struct PreModel {
  static constexpr int BaseHeroModel = 1, BatModel = 2, FuYouZhiXin = 1;
  static constexpr int BaseModel = 901, SheepModel = 902, CastleAlly = 903, CastleEnemy = 904;
};

class SpawnPlayerC : public Component {
 public:
  using Squad = std::vector<Ref<AIfriendC>>;

  static constexpr float unitSize = 1.3f;  // of a hero's figure on a map, and between the monsters of a group
  static constexpr float pvpUpF = 2;       // the strength of an arena opponent who comes as a boss
  static constexpr float kSubHeroShare = 0.2f;

  // Shells and figures (unit_maker.cpp).
  StatusC& BaseSpawnOneMonster(Vec3 place, Quat rotation, Template model, bool isBlueTeam, bool isBlack, float scale);
  // From the creature's pool, where there is one. Whoever goes back is stripped, and equals a new unit.
  StatusC& TakeSoldier(const Creature& creature, BattleTeam side, Vec3 place);
  void ReturnToPool(StatusC& unit);
  StatusC& MakeHeroShell(Template model, BattleTeam side, Vec3 place, float scale);
  // Side, tag, map marks; the player's soldiers follow the hero, the enemy's fight.
  void SetEnemyOrAlly(bool isBlueTeam, StatusC& unit);
  // Whichever side it is on, it fights by itself and casts by itself.
  static void LetFight(StatusC& unit);
  int GetOnlyId() { return onlyId++; }

  // The player's hero (hero_maker.cpp).
  void SpawnHero(Object& bornPoint, std::string_view entourageSkills);
  void SetMiGongHeroData(Rec<Creature> creature, StatusC& unit, std::string_view entourageSkills);
  void MakePlayersHero(StatusC& hero);
  static std::string GetPlayerAllSkill(std::string_view entourageSkills);
  // For the hero who moves as a bat.
  static void GiveMovingFigure(StatusC& hero, const Creature& creature);
  void HeroLvUpShow();
  static void RemoveNearTree(Vec3 place, float radius);

  // Values (unit_stats.cpp).
  void JustSetBaseData(StatusC& unit, Rec<Creature> creature, Rec<PlayerHeroData> hero, float factor);
  // Adds to `values`.
  static void CalBaseData(BaseHData& values, Rec<Creature> creature, Rec<PlayerHeroData> hero, float factor);
  void JustSetCeBaseData(StatusC& unit, Rec<Creature> creature, int level, float factor);
  static void CalCeBaseData(BaseHData& values, Rec<Creature> creature, int level, float factor);
  void JustSetMoBaseData(StatusC& unit, Rec<Creature> creature, bool isSummon, float strength, float bossUp);
  // Adds what `myEquipAddDict` holds: once for each unit.
  static void EquipAddPower(StatusC& unit);
  void SetMiGongMonsterData(Rec<Creature> creature, StatusC& unit, float diffcult, bool isSpecial, int spPkNum,
                            std::string_view bossSkill, bool isBoss);
  // What a monster is worth: by its quality, and as the prize of a challenge.
  static int SpRewardStone(int quality);
  static int SpRewardStone(int cretauteId, int quality);

  // Summons (summons.cpp). A lifetime of 0 has no end.
  UnitList SummonCreature(StatusC& caster, Vec3 center, int creatureId, int count, float strength, float lifetime);
  void SummonHuanXiang(Vec3 center, StatusC& caster, int count, int percent, float lifetime);
  void SummonPkHuanXiang(Vec3 place);
  void SummonFuYouZhiXin(Vec3 center, StatusC& caster, int count, int percent);
  void SpawnHeiZhiJun(StatusC& dead, StatusC& caster);
  void SummonHeiZhiJun(StatusC& caster, Vec3 place, int creatureId, int count, float strength, const SoldierHps& hps);
  static void JiChengSkill(StatusC& unit, const StatusC& hero, bool isFuYouZhiXin);

  // What leaders give (leaders.cpp). The caller of the first recalculates.
  static void TroopAddAttriDo(const StatusC& leader, StatusC& soldier);
  static int GetCampAdd(const StatusC& leader, CampTeam camp);
  static int GetTroopIdAdd(int troopId, const std::map<int, int>& troopIdDict);
  // For a soldier on the board: of each bonus the best that one of these heroes gives.
  static void TakeBestOfLeaders(const UnitList& heroes, StatusC& soldier);
  void RefreshLeaderAddTroop(bool isHero);
  void HeroUpPower(int percent);
  void TroopUpPower(int percent);
  void RefreshLevelUpPower(int percent);

  // The hero's squads (squads.cpp).
  void TroopsClear();
  void SpawnTroops(const std::vector<RunTroop>& troops, const std::vector<SoldierHps>& hps);
  int TroopIdToTrue(int baseTroopId);
  // The player's troop that fights in this form; of two, the one for which TroopIdToTrue was asked last.
  int BaseTroopOf(int creatureId) const;
  // Its level in the player's record, at least 1.
  int TroopLevelOf(int creatureId) const;
  void SpawnOneTeamTroops(int troopIndex, int creatureId, int count, SummonType type, const SoldierHps& hps);
  // Hit points of 0 are full.
  void SetMiGongTroopData(Rec<Creature> creature, StatusC& unit, int curHp, bool isPvp);
  void SpawnBuyTroops(int creatureId, int count, const SoldierHps& hps);
  void DoMoreTroopModel(int baseTroopId, int addCount);
  // After the run state has counted the evolution.
  void DoJinHuaModel(int baseTroopId);
  void FuHuoTroops(int baseTroopId, int count);
  // Of one who has risen from the dead: his troop's, or a new one.
  void RejoinSquad(StatusC& unit);
  void RefreshAlly();
  void SetTroopBtnIcons();
  BaseHData FindBattleTroopById(int baseTroopId);
  int CheckBattleEndTroopNum(int baseTroopId) const;
  int CheckRenZuNum() const;
  // These three count the squads as their buttons do. The last gives the squad's place in `TeamTranList`, or -1.
  void MoveToTarget(int squad);
  void CancelToControl(int squad);
  int TroopIndexOf(int squad) const;

  // While they fight (revive.cpp).
  void LateChongSheng(StatusC& unit);
  void RecoverHero();
  void RecoverTroops();
  void ChangeToNoAi();
  void ChangeToUseAi();
  void InitPlayerMobileControl();
  void RefreshEnemy(StatusC& dead);
  void JustRefreshEnemy();
  void Step() override;

  EMBER_FIELDS(unitManager, poolManager, blackMat)

  Ref<UnitManager> unitManager;
  Ref<PoolManager> poolManager;
  Color blackMat = Color::Hex(0x2c2440);  // the tint of mirror images

  int onlyId = 0;
  Ref<HeroExp> heroExpLv;
  Ref<StatusC> bossStatus;  // leads the enemies of a map
  int levelStone = 0;       // the gold for a usual one of them
  int shaGuaiNum = 0, shaBossNum = 0;

  std::vector<Squad> troopAiFriendList;
  // By the id under which a troop fights.
  std::map<int, BaseHData> cacheTroopDataDict;
  std::map<int, int> troopUpToOldDict, pvpTroopUpLvDict;

 private:
  void SetIdentity(StatusC& unit, const Creature& creature);
  // With the hit points that the run has kept for it; 0 leaves it unhurt.
  static void StartHurt(StatusC& unit, int hp);

  StatusC& MakeSummon(StatusC& caster, const Rec<Creature>& creature, Vec3 place, float strength, SummonType type);
  StatusC& MakeImage(StatusC& original, BattleTeam side, Vec3 place, int percent);
  void TakeAfter(StatusC& unit, const StatusC& original);
  Routine WatchFuYouZhiXinOwner(Ref<StatusC> owner, Ref<StatusC> heart);

  Squad MakeSoldiers(int troopIndex, int creatureId, int count, SummonType type, const SoldierHps& hps = {});
  std::optional<int> SquadOf(int baseTroopId) const;
  int FreeTroopIndex() const;
  UnitList SquadSoldiers() const;

  Routine ChongSheng(float seconds, Ref<StatusC> unit);
};

// The skills of a monster: those of its creature, after those that the level gives to a boss.
std::string MonsterSkills(const Creature& creature, std::string_view bossSkill);

}  // namespace ember
