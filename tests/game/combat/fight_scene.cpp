/*
 * Runs fights on the game's own unit classes and keeps the score. Open brings up the scene, Make
 * turns an order into a unit ready to fight, and Begin sets up and starts the battle. Make and the
 * two damage hooks share tallies_, which holds one entry per unit, and Scores sums these by side
 * and creature. Result reads the two unit lists, unless EndShow has already given a verdict.
 */
#include "tests/game/combat/fight_scene.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/base/random.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "engine/space/ground.h"
#include "engine/store/scenes.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/skills/skill_window.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

const RegisterComponent<FightScene> kRegistered("FightScene");

// Searches the scene by tag instead of reading the battle lists, so it does not depend on a unit
// being listed. Tagged objects without a StatusC are passed over.
UnitList Tagged(BattleTeam side) {
  UnitList units;
  for (const Ref<Object>& object : FindTagged(TagOf(side))) {
    if (const auto unit = object->Get<StatusC>()) units.push_back(unit);
  }
  return units;
}

}  // namespace

FightScene& FightScene::Open() {
  // The known template also stands for loaded tables, so later calls skip both and just open the
  // scene again.
  if (!FindTemplate("Fight")) {
    LoadTables();
    AddTemplates(ReadFile(TestData() / "fight/scene.xml").value(), "tests/data/fight/scene.xml");
  }
  OpenScene("Fight");
  return *FindComponent<FightScene>();
}

void FightScene::OnCreated() {
  ArmyScene::OnCreated();
  // Else it would hand the hero to his own decisions in every frame.
  spawnPlayerC->SetEnabled(false);
}

StatusC& FightScene::Make(const UnitOrder& order) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(order.creatureId);
  if (!creature) Fail("there is no creature {}", order.creatureId);
  // Ids below 200 are heroes: 101 goes to MakeHero, 1001 to MakeSoldier.
  StatusC& unit = creature->ID < 200 ? MakeHero(creature, order) : MakeSoldier(creature, order);
  // The order of the steps counts from here on: base values, skills and what the leader adds come
  // before CalculateStatus, and health is filled from the new total after it. Filled earlier, it
  // would not match the values ordered.
  if (order.values) unit.baseHData = *order.values;

  const std::string skills = order.skills.value_or(creature->Skill);
  unit.isHero ? unit.skillWindow->InitPlayerSkill(unit, skills) : unit.skillWindow->InitCreatureSkill(unit, skills);
  const Ref<StatusC> leader = order.side == BattleTeam::BlueTeam ? playerStatus : spawnPlayerC->bossStatus;
  // Without a leader this is skipped, so a soldier made before his side has one goes without it.
  if (leader && !unit.isHero) SpawnPlayerC::TroopAddAttriDo(*leader, unit);
  unit.CalculateStatus();
  unit.curHp = unit.totalHData.Hp;
  SpawnPlayerC::LetFight(unit);
  if (order.listed) unitManager->RegisterBattleUnit(unit, order.side == BattleTeam::BlueTeam);
  // Opens the entry at zero, so a unit that neither deals nor takes damage is still counted in
  // Scores.
  TallyOf(unit);
  return unit;
}

StatusC& FightScene::MakeHero(const Rec<Creature>& creature, const UnitOrder& order) {
  const Template figure = TempDataSave::GetGridBattleHeroPrefab(creature);
  StatusC& hero = spawnPlayerC->MakeHeroShell(figure, order.side, order.place, creature->CSize);
  if (order.side == BattleTeam::BlueTeam && !playerStatus) spawnPlayerC->MakePlayersHero(hero);
  spawnPlayerC->JustSetBaseData(hero, creature, New(PlayerHeroData{.heroLv = order.level}), 1);
  return hero;
}

StatusC& FightScene::MakeSoldier(const Rec<Creature>& creature, const UnitOrder& order) {
  const bool left = order.side == BattleTeam::BlueTeam;
  const Template figure = GetUnitPrefab(creature->Icon, creature->ID);
  StatusC& unit = spawnPlayerC->BaseSpawnOneMonster(order.place, kUnturned, figure, left, false, creature->CSize);
  spawnPlayerC->JustSetCeBaseData(unit, creature, order.level, 1);
  if (left) {
    // Leaves exactly one squad and keeps the soldiers already in it.
    spawnPlayerC->troopAiFriendList.resize(1);
    spawnPlayerC->troopAiFriendList[0].push_back(unit.Owner().Get<AIfriendC>());
  }
  return unit;
}

void FightScene::Begin() {
  RunFrames();
  SetUpFight();
  StartFight();
}

void FightScene::ResetAfterFight(StatusC& unit) {
  unit.StopTimed();
  unit.ResetStatus(unit.StartPositoin, true);
  unit.Owner().SetActive(true);
  unit.ClearAllTemporaryBuffs();
  unit.skillWindow->ResetSkillStates();
  unit.skillWindow->ResetTianshiZhiLiUses();
}

FightScene::Winner FightScene::Result() const {
  // The verdict outranks the lists: after EndShow(false) the right side has won, even if units are
  // left on the other.
  if (ended_) return *ended_ ? Winner::Left : Winner::Right;
  if (allLeftUnits.empty()) return allRightUnits.empty() ? Winner::None : Winner::Right;
  return allRightUnits.empty() ? Winner::Left : Winner::Open;
}

void FightScene::EndShow(bool won) {
  ended_ = won;
  isGameOver = true;
}

void FightScene::ShowBossHp(std::string_view text, float fill) { bossBar = fmt::format("{} {}", text, fill); }

void FightScene::RequestAttackSound(std::string_view clip, float volume, float pitchRange) {
  sounds.emplace_back(clip);
  ArmyScene::RequestAttackSound(clip, volume, pitchRange);
}

void FightScene::SetWall(bool standing) { FindObject("Wall", Hidden::Include)->SetActive(standing); }

// A rectangle with its four corners cut off.
Vec3 FightScene::CheckInBoundPos(Vec3 place) {
  float x = std::clamp(place.x, -31.f, 31.f);
  const float z = std::clamp(place.z, -36.f, 36.f);
  // Past z 18.7 the limits of x close in with z, and each corner has a slope of its own. At z 30,
  // x 20 is pulled in to (35 - 30) * 1.76 + 1 = 9.8, and x -20 to (30 - 18) * 1.76 - 29 = -7.88.
  if (z > 18.7) x = x > 0 ? std::min(x, (35 - z) * 1.76f + 1) : std::max(x, (z - 18) * 1.76f - 29);
  if (z < -18.7) x = x > 0 ? std::min(x, (z + 35.5f) * 1.725f - 1) : std::max(x, (z + 18) * -1.725f - 31);
  return {x, place.y, z};
}

void FightScene::SitPlace(bool isFly, Object& object, Vec3 place) {
  // If the mesh offers no point near by, the object is put at the very place asked for.
  object.SetPosition(SceneMesh().Nearest(place, 10, isFly ? kFlyingArea : kWalkingArea).value_or(place));
}

// The refresh flag is ignored, since the search is done anew on each call.
UnitList FightScene::GetNewestAllys(bool) { return Tagged(BattleTeam::BlueTeam); }

UnitList FightScene::GetNewestEnemys(bool) { return Tagged(BattleTeam::RedTeam); }

int FightScene::GetAllDeathNum() {
  // An entry may refer to a unit that is gone, so it is tested before its type is read.
  return std::ranges::count_if(allLeftUnits,
                               [](Ref<StatusC> unit) { return unit && unit->summonType == SummonType::DeathTroops; });
}

int FightScene::GetRanDonMosId(int level) {
  // Levels above 8 share the pool of level 8.
  const std::vector<int> pool = Tables().GetMonsPollDict().at(std::min(level, 8));
  return pool.at(RandomInt(0, std::ssize(pool)));
}

FightScene::Tally& FightScene::TallyOf(StatusC& unit) {
  // Side and creature are noted when the entry is first made. A unit that changes sides later
  // keeps its score under the first one, and a unit not made by Make gets its entry with its first
  // damage.
  return tallies_.try_emplace(unit, Tally{{unit.myTeam, unit.characterId}}).first->second;
}

void FightScene::RecordDamage(StatusC& attacker, int damage, DamageType) { TallyOf(attacker).dealt += damage; }

void FightScene::RecordBearDamage(StatusC& unit, int damage) { TallyOf(unit).taken += damage; }

std::map<std::pair<BattleTeam, int>, FightScene::Score> FightScene::Scores() const {
  std::map<std::pair<BattleTeam, int>, Score> scores;
  for (const auto& [unit, tally] : tallies_) {
    Score& score = scores[tally.kind];
    ++score.count;
    score.lost += unit && unit->isDead;
    score.dealt += tally.dealt;
    score.taken += tally.taken;
  }
  return scores;
}

}  // namespace ember
