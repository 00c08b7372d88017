// Peoples the map of a real-time level: events with their offers, chests, a portal, and the monsters and bosses. The
// unit factory makes the units; this says which, how strong and where, and knows when the last of them has fallen.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/time/routine.h"
#include "game/combat/battle_scene.h"

namespace ember {

class ChestReward;
class MiGongEvent;
class SpawnPlayerC;
enum class MiGongEventType;
struct Creature;
struct PlayerBuduiData;
struct Skills;

enum class BattleWinType { killAllEnemy = 1 };

class MapSpawner : public Component {
 public:
  using Points = std::vector<Ref<Object>>;

  // Events (map_events.cpp).
  void SetMgReward(int exp, std::string_view rewardS);
  void SpawnHuanJinEvent(std::string_view monsCalStr);
  // By the spawner of its kind.
  void SpawnEventOfKind(Object& startTrans, MiGongEventType eventType);
  void SpawnEventobj(Object& startTrans, MiGongEventType eventType);
  void SpawnShopEventobj(Object& startTrans, MiGongEventType eventType, int skillNum);
  void SpawnAllShopEventobj(Object& startTrans, MiGongEventType eventType, int skillNum);
  void SpawnCastleShopEventobj(Object& spawnevet, int skillNum);
  void SpawnBuyTroopEventObj(Object& startTrans, MiGongEventType eventType);
  void SpawnSpecialPkEventObj(Object& startTrans, MiGongEventType eventType);
  void SpawnJingYingEventObj(std::string_view monStr, Object& startTrans, MiGongEventType eventType);
  void SpawnEventStoryobj(Object& startTrans, std::string_view name, int child);
  void SpawnChestobj(Vec3 pos, MiGongEventType eventType, std::string_view chestRewardStr);
  void BossBoxSpawn(Vec3 bossDeadPos);
  void SpawnPortal(Vec3 spPos, bool startActive);
  void ShowPortal();
  // The ids of all events, the portal's last.
  std::vector<int> GetEventList() const;
  // The last enemy has fallen: chests open, and then comes the result, the story or the portal.
  void DoEndShow();

  // Monsters (map_monsters.cpp).
  void SpawnSingleMonster(Object& startTrans, std::string_view monsterStr, int monsterNum, float diffcult,
                          bool isSpecail, bool isAgress, bool isJingYing);
  void SpawnRandomMonster(Object& startTrans, std::string_view monsterStr, int monsterNum, float diffcult);
  void SpawnBossMonster(Points spawnTrans, int bossMonsterNum, std::string_view bossMonster, bool isAgress);
  void SpawnSingleBoss(Object& startTrans, std::string_view bossInfo, std::string_view bossSkill, bool isAgress,
                       bool needBoss);
  void SpawnPvpBoss(Object& startTrans);
  void SpawnPvpBossMonster(const Points& spawnTrans);
  void SpawnPvpSingleMonster(Object& startTrans, Rec<PlayerBuduiData> pvpPlData);
  void SetMiGongCastleData(Rec<Creature> creature, StatusC& unit, float difficult, std::string_view bossSkill);
  void SetMiGongAllyData(Rec<Creature> creature, StatusC& unit, float diffcult);
  static std::vector<Rec<Skills>> mergeSkill(const std::vector<Rec<Skills>>& beforeskills,
                                             const std::vector<Rec<Skills>>& equipSkills);
  // An enemy has died: he leaves gold in the mode that has it, and the win is due to be looked at.
  void RefreshEnemy(const StatusC& dead);
  void DropKillGold(const StatusC& dead) const;
  int GetRewardMonId();
  void SetAllEnemyFaKuang();
  bool CheckAliveEnemyToWin();
  void ShowCastleDestory(Vec3 vfxPos);

  EMBER_FIELDS(factory, isClean, castleDestoryVfxPrefab)

  Ref<SpawnPlayerC> factory;
  Template castleDestoryVfxPrefab = nullptr;

  bool isClean = false;
  OrderedMap<int, Ref<MiGongEvent>> allMigongEventDict;
  int onlyEventId = 0;
  std::vector<Ref<ChestReward>> allChestList;
  Ref<Object> levelPortal;
  std::vector<std::string> shopEventSkillStrList;

  int levelExp = 0;
  std::string rewardStr;
  Template rewardPrefab = nullptr;
  std::vector<int> rewardMonsterIdList;
  int huanJinBoss = 0;

  BattleWinType battleWinTpye = BattleWinType::killAllEnemy;
  bool isGoToCheckWin = false;
  bool isLastSpawnMonster = true;
  int aliveEnemyNum = 0;

 private:
  MiGongEvent& MakeEvent(Vec3 place, MiGongEventType kind);
  void MigongEventDictAdd(MiGongEvent& event);
  Routine DoEndShowEvent();

  StatusC& MakeMonster(Object& point, const Creature& creature, int index, int groupSize);
  StatusC& MakeBoss(Object& point, const Creature& creature);
  Rec<Creature> DrawMonster(std::string_view ids);
};

}  // namespace ember
