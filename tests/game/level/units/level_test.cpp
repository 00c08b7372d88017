// Armies in a real level: on the board, in their rows, in the pools, in the arena and on a real-time field.
#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/draw/camera.h"
#include "engine/object/scene.h"
#include "engine/space/agent.h"
#include "engine/ui/slider.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/ai/attack_trigger.h"
#include "game/combat/ai/marcher.h"
#include "game/combat/hero/example_actor.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/combat/unit/unit_search.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/comon_tip.h"
#include "game/hud/hud_parts.h"
#include "game/level/cards/arena_text.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/level_entry.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/pools.h"
#include "game/level/units/spawn_player.h"
#include "game/player/player_data_controller.h"
#include "tests/game/level/units/board_army.h"
#include "tests/game/support/in_a_level.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::Each, testing::ElementsAre, testing::FieldsAre, testing::IsEmpty, testing::Pair, testing::SizeIs;
using enum BattleTeam;

Rec<Creature> Kind(int id) { return Tables().GetBaseCreatureDataByID(id); }

// Needs at least one unit, since the sum is divided by their number.
Vec3 MiddleOf(const UnitList& units) {
  Vec3 sum(0);
  for (const Ref<StatusC>& unit : units) sum += unit->Position();
  return sum / static_cast<float>(units.size());
}

// Counts children at every depth but not the parent itself: two children, one of them with a child
// of its own, make 3.
int ObjectsBelow(const Object& parent) {
  int count = 0;
  for (const Ref<Object>& child : parent.Children()) count += 1 + ObjectsBelow(*child);
  return count;
}

// Nobody of both sides decides or casts.
void HoldStill() {
  // Reaches just the units listed now, so it has to be called once both armies stand on the field.
  // Halt ends a walk that has already begun, which switching off the marcher alone need not do.
  for (const Ref<StatusC>& unit : Battle().ListedUnits()) {
    unit->Owner().Get<Marcher>()->SetEnabled(false);
    unit->AutoReleaseSkill = false;
    unit->Halt();
  }
}

class ArmiesInALevel : public AtTheBoard {
 protected:
  static void Start(int level = 13, std::string_view years = "1|1|1|1|1|1|1|1|1|1|1|1") {
    // Twelve plain years by default, as many as SendEveryYear fills, so a test can pass from year
    // to year without meeting a boss year.
    StartLevel({.id = level, .years = years});
    SetYear(1);
  }
  static void SendEveryYear(const std::string& troops) { Armies().TroopLib.troops.assign(12, troops); }
};

TEST_F(ArmiesInALevel, RowsFollowTheColumnsAndAllComeBackUnhurt) {
  Start();
  StatusC& hero = PutHero(2, 2);
  const UnitList back = PutTroop(1, 2, 1002), front = PutTroop(3, 2, 1001, 20);
  const UnitList top = PutTroop(2, 3, 2001), bottom = PutTroop(2, 1, 6001), corner = PutTroop(2, 0, 6001, 2);
  // Moved before the places are noted, so the way back must lead to the new cell and not to the
  // one where the troop was put.
  ASSERT_TRUE(Armies().TryMoveGridUnits(OpenCell(2, 3), OpenCell(1, 4)));
  std::vector<Vec3> places;
  for (const Ref<StatusC>& unit : Armies().BoardUnits()) places.push_back(unit->Position());

  BeginBattle();
  std::vector<std::pair<int, size_t>> rows;
  for (const UnitRow& row : Armies().unitRows) rows.emplace_back(row.rowIndex, row.units.size());
  // The first number is a hundred times the column. The 20 soldiers in front make a row of 15 and
  // one of 5, and the last row of 8 joins the 6 of the bottom cell with the 2 of the corner.
  EXPECT_EQ(rows, (decltype(rows){{100, 6}, {300, 15}, {300, 5}, {200, 1}, {100, 6}, {200, 8}}));
  EXPECT_GT(MiddleOf(front).x, hero.Position().x + 1);
  EXPECT_GT(hero.Position().x, MiddleOf(back).x + 0.5f);
  // Cells above and below the middle line become lanes of their own, at least 2 apart in depth.
  EXPECT_GT(MiddleOf(top).z, MiddleOf(front).z + 2);
  EXPECT_LT(MiddleOf(bottom).z, MiddleOf(front).z - 2);

  // One is killed and one is hurt, since both the dead and the wounded must be back in their
  // places after the fight.
  front[0]->Death();
  hero.ReduceHp(100);
  RunSeconds(2);
  EndFight();
  RunSeconds(1);
  const UnitList units = Armies().BoardUnits();
  for (size_t i = 0; i < units.size(); ++i) {
    EXPECT_LT(glm::distance(units[i]->Position(), places.at(i)), 0.001f) << i;
  }
  EXPECT_THAT(BoardFaults(), IsEmpty());
}

TEST_F(ArmiesInALevel, LargeArmiesStayWhereTheyAreSeen) {
  Start();
  SendEveryYear("3001+20|4001+20|5004+20|6001+20");
  PutTroop(3, 4, 1001, 80);
  PutTroop(3, 0, 1006, 20);
  BeginBattle();
  for (const UnitRow& row : Armies().unitRows) {
    // Compares neighbours in a row. Two units sent to the same spot would have a distance near 0.
    for (size_t i = 1; i < row.units.size(); ++i) {
      EXPECT_GT(PlanarDistance(row.units[i]->Position(), row.units[i - 1]->Position()), 0.45f)
          << "each has his own spot";
    }
  }
  RunSeconds(2);
  for (const Ref<StatusC>& unit : Battle().ListedUnits()) {
    // This allows a height on the screen from 100 to 850.
    EXPECT_NEAR(Camera::Main()->ToScreen(unit->Position()).y, 475, 375) << "between the skills and the top bar";
  }
}

TEST_F(ArmiesInALevel, NobodyStaysStuckBehindHisOwnShooters) {
  Start();
  SendEveryYear("1002+12|1002+12");
  // The near fighters and the hero stand in the columns behind three squads of shooters, so they
  // have to get through their own ranks.
  UnitList close = PutTroop(1, 2, 1001, 6);
  close.push_back(PutHero(0, 2));
  for (const int y : {1, 2, 3}) PutTroop(3, y, 1002, 15);
  BeginBattle();
  // So many hit points that nobody falls in the seven seconds. Otherwise a gap left by the dead
  // could open the way and hide a jam.
  for (const Ref<StatusC>& unit : Battle().ListedUnits()) unit->curHp = unit->baseHData.Hp = unit->totalHData.Hp = 1e8;
  RunSeconds(7);
  for (const Ref<StatusC>& unit : Battle().allLeftUnits) {
    if (std::ranges::count(close, unit) > 0) {
      EXPECT_GT(unit->Position().x, 21) << unit->characterName << " is past the middle of the field";
    } else {
      // Shooters have two bounds: an enemy must be within their range, with half a unit to spare,
      // and none may be as near as 2.
      EXPECT_TRUE(NearestUnit(RedTeam, unit->Position(), unit->totalHData.AtkRange + 0.5f)) << "in range";
      EXPECT_FALSE(NearestUnit(RedTeam, unit->Position(), 2)) << "and not driven into the enemy";
    }
  }
}

TEST_F(ArmiesInALevel, AHeroBehindHisOwnRanksGetsToTheEnemy) {
  Start();
  SendEveryYear("6001+12");
  StatusC& hero = PutHero(1, 2);
  for (const int x : {2, 3}) PutTroop(x, 2, 1001, 30);
  BeginBattle();
  for (const Ref<StatusC>& unit : Battle().ListedUnits()) unit->curHp = unit->baseHData.Hp = unit->totalHData.Hp = 1e8;
  // Asked at the moment of each call, since the nearest enemy changes while both move.
  const auto reachesOne = [&] { return bool{NearestUnit(RedTeam, hero.Position(), hero.totalHData.AtkRange)}; };
  EXPECT_TRUE(RunUntil(reachesOne, 6));
  // Being pushed away again after a first contact would pass the check above, so the same question
  // is put once more after three seconds.
  RunSeconds(3);
  EXPECT_TRUE(reachesOne()) << "and stays there";
}

TEST_F(ArmiesInALevel, WhoMarchesPastTheArmyTurnsRoundInsideThePicture) {
  Start();
  // All three entrances are laid on the top one, so the single enemy comes along another lane than
  // the hero and can march past him.
  Armies().RightSpawnArea_Center = Armies().RightSpawnArea_Bottom = Armies().RightSpawnArea_Top;
  SendEveryYear("6001+1");
  StatusC& hero = PutHero(2, 1);
  BeginBattle();
  // The hero must neither walk nor cast, or he would meet the enemy before it has passed.
  Battle().playerAttackC->SetEnabled(false);
  hero.AutoReleaseSkill = false;
  hero.Halt();
  const StatusC& enemy = *Battle().allRightUnits.at(0);
  // The enemy has a target from the moment it turns to him. Its place on the screen is then
  // measured and must lie between 150 and 350, still inside the left edge.
  ASSERT_TRUE(RunUntil([&] { return bool{enemy.myTarget}; }));
  EXPECT_NEAR(Camera::Main()->ToScreen(enemy.Position()).x, 250, 100);
}

TEST_F(ArmiesInALevel, TenYearsChangeNoValueAndLeaveNothingBehind) {
  Start();
  SendEveryYear("5004+3|6001+3|4001+3");
  // A skill whose gift goes to the troops is part of the army on purpose: a bonus added each year
  // without being taken back would make the values climb.
  PutHero(2, 2).skillWindow->AddOrUpdatePlayerSkill("149+1", false);
  for (const auto [y, id] : {std::pair{1, 1003}, {2, 3001}, {3, 2001}}) PutTroop(3, y, id);
  Armies().UplevelTroop(OpenCell(3, 2));
  // The values are read once the battle is ready, when the gifts of the leader are in them, and
  // not on the quiet board.
  const auto year = [] {
    BeginBattle();
    std::vector<BaseHData> values;
    for (const Ref<StatusC>& unit : Armies().BoardUnits())
      values.insert(values.end(), {unit->baseHData, unit->totalHData});
    RunSeconds(3);
    EndFight();
    return values;
  };
  const auto objects = [] {
    // Four seconds let short-lived effects end before the objects are counted.
    RunSeconds(4);
    int count = 0;
    for (const Ref<Object>& root : RootObjects()) count += ObjectsBelow(*root);
    return count;
  };
  const std::vector<BaseHData> first = year();
  // The second year is played before the count, so that what is made once and then kept is not
  // taken for a leak.
  year();
  const int early = objects();
  for (int i = 3; i <= 10; ++i) EXPECT_EQ(year(), first) << "year " << i;
  EXPECT_NEAR(objects(), early, 30) << "the offered cards differ";
}

TEST_F(ArmiesInALevel, MergingBringsAGroupAndMakesAllAsStrongAsTheFirst) {
  TakeArmy("101 3001@3");
  Start();
  const Rec<Creature> kind = Kind(3001);
  MyGrid& cell = OpenCell(2, 2);
  StatusC& first = *PutTroop(2, 2, 3001).front();
  first.skillWindow->AddOrUpdatePlayerSkill("522+1", false);
  for (const int level : {2, 3}) {
    // A copy, because the merge changes the record of the first soldier in place.
    const BaseHData before = first.baseHData;
    ASSERT_TRUE(Armies().UplevelTroop(cell));
    EXPECT_GT(first.baseHData.Atk, before.Atk * 1.4f);
    // Each step adds one group: at level 2 the cell holds twice the Leader number, at level 3
    // three times.
    EXPECT_THAT(cell.Units, SizeIs(level * kind->Leader));
    EXPECT_EQ(cell.Units, Armies().BoardUnits());
    // The newcomers must also have the effect of the skill given to the first one above, not just
    // the values of the table.
    EXPECT_EQ(cell.Units.back()->totalHData, first.totalHData);
    for (const Ref<StatusC>& unit : cell.Units) {
      EXPECT_THAT(std::tuple(unit->myLevel, unit->baseHData.Atk, unit->curHp),
                  FieldsAre(level, first.baseHData.Atk, unit->totalHData.Hp));
    }
  }
  // Level 3 is the highest. A refused merge must leave the cell as it was.
  EXPECT_FALSE(Armies().UplevelTroop(cell));
  EXPECT_EQ(cell.Level(), 3);
}

TEST_F(ArmiesInALevel, UnitsChangePlacesButNeverWithABuilding) {
  Start();
  StatusC& hero = PutHero(1, 1);
  const UnitList troop = PutTroop(2, 2, 1001);
  Armies().UplevelTroop(OpenCell(2, 2));
  // Set by hand to a value that can be recognised, to see that the people of a cell move along
  // with its troop.
  OpenCell(2, 2).CurPeople = 3;
  Armies().SpawnBuild(static_cast<int>(BuildType::Farm), OpenCell(3, 3));
  // Refused in both directions: a building can neither be pushed away nor be carried to an empty
  // cell.
  EXPECT_FALSE(Armies().TryMoveGridUnits(OpenCell(2, 2), OpenCell(3, 3)));
  EXPECT_FALSE(Armies().TryMoveGridUnits(OpenCell(3, 3), OpenCell(1, 3)));
  ASSERT_TRUE(Armies().TryMoveGridUnits(OpenCell(2, 2), OpenCell(1, 1)));
  EXPECT_THAT(OpenCell(2, 2).Units, ElementsAre(Ref(hero)));
  EXPECT_THAT(std::pair(OpenCell(1, 1).Level(), OpenCell(1, 1).CurPeople), Pair(2, 3));
  // The start position must follow as well, since it is tied to the cell in which the unit now
  // stands.
  EXPECT_LT(PlanarDistance(troop[0]->StartPositoin, OpenCell(1, 1).Owner().Position()), 1);

  // A farm begins at level 1, rises to 2 and 3, and is refused the third time.
  for (const bool rises : {true, true, false}) EXPECT_EQ(Armies().UplevelBuilding(OpenCell(3, 3)), rises);
  Armies().SpawnBuild(-1, OpenCell(1, 3));
  EXPECT_THAT(TakeProblems(), ElementsAre(testing::HasSubstr("不是建筑卡")));
  EXPECT_FALSE(OpenCell(1, 3).building);
}

TEST_F(ArmiesInALevel, AReusedUnitEqualsANewOne) {
  Start();
  StatusC& hero = PutHero(2, 2);
  SendEveryYear("5004+10");
  // One of the enemies becomes a boss, so that size, bar and mark of a boss are also among the
  // things to be undone.
  Armies().AddNextEnemyBossRule(5004, 2);
  BeginBattle();
  const UnitList veterans = Battle().allRightUnits;
  // The mode is changed just for making the elites and set back below, before the fight goes on.
  Battle().Run().wanfa = WanFaType::HuanJin;
  Armies().currentHuanJinEnemy.isElite = true;
  // Loads each enemy with what could stick to a unit that goes back to its pool: elite marks, a
  // poison, a change of size, a skill and extra attack.
  for (const Ref<StatusC>& enemy : veterans) {
    Armies().ApplyHuanJinEliteMonster(*enemy);
    enemy->ApplyBuff(hero, BuffType::BuffPoison, 30, 1);
    enemy->ApplyBuff(hero, BuffType::BuffBig, 30, 20);
    enemy->skillWindow->AddOrUpdatePlayerSkill("522+1", false);
    enemy->baseHData.Atk_P = 8;
  }
  Battle().Run().wanfa = WanFaType::Normal;
  // Proves that the marks were really there. Without it the comparison below could pass because
  // nothing had ever been changed.
  ASSERT_TRUE(veterans[0]->Owner().FindBelow("HuanJinEliteAura"));
  RunSeconds(1);
  EndFight();

  // Enough soldiers of the same kind to draw all the veterans out again, which the loop below
  // checks one by one. The last one serves as the measure.
  const UnitList soldiers = PutTroop(1, 1, 5004, 12);
  RunSeconds(1);
  const StatusC& fresh = *soldiers.back();
  // Takes three parts of the same unit and leaves out the rest, such as its place and its
  // references, which rightly differ.
  const auto fields = [](const StatusC& unit) {
    return std::tuple<UnitValues, UnitTraits, UnitConditions>(unit, unit, unit);
  };
  // What the fields do not show: leftover objects below the unit, sizes, the bar, the agent and
  // the number of skills.
  const auto looks = [](const StatusC& unit) {
    return std::tuple(ObjectsBelow(unit.Owner()), unit.Owner().Scale(), unit.model->Owner().LocalScale(),
                      unit.uiPos->LocalPosition(), unit.myAgent->radius, unit.myAgent->IsEnabled(),
                      bool{unit.myProgress}, unit.isBoss, unit.isJingYing, unit.Owner().Tag(),
                      unit.skillWindow->mySkillDict.size());
  };
  for (const Ref<StatusC>& unit : veterans) {
    EXPECT_THAT(soldiers, testing::Contains(unit));
    EXPECT_TRUE(fields(*unit) == fields(fresh));
    EXPECT_EQ(looks(*unit), looks(fresh));
  }
}

TEST_F(ArmiesInALevel, ThePreviewedGroupsComeWithTheLeftColumnInFront) {
  Start();
  PutHero(2, 2);
  // Nine groups, each with its own kind, so a unit on the field can be traced back to its group by
  // its id alone.
  SendEveryYear("1001+1|1002+2|1003+3|2001+4|2002+5|2003+6|3001+7|3002+8|3003+9");
  Armies().RefreshEnemyPreview();
  // A copy of what the player was shown, to be compared with what really comes.
  const EnemyFormation previewed = Armies().preparedEnemyFormation;
  BeginBattle();
  std::array<std::array<Vec3, 3>, 3> middles;
  for (const EnemyFormationGroup& group : previewed) {
    UnitList units = Battle().allRightUnits;
    std::erase_if(units, [&](Ref<StatusC> unit) { return unit->characterId != group.UnitId; });
    ASSERT_THAT(units, SizeIs(group.UnitCount));
    middles[group.GridIndex.x][group.GridIndex.y] = MiddleOf(units);
  }
  // One pair of loops checks both directions: x must grow with the column and depth with the line.
  // The enemy stands on the right, so the smallest x is his front.
  for (int line = 0; line < 3; ++line) {
    for (int i = 0; i < 2; ++i) {
      EXPECT_LT(middles[i][line].x + 0.5f, middles[i + 1][line].x);
      EXPECT_LT(middles[line][i].z + 2, middles[line][i + 1].z);
    }
  }
}

class ElitesInALevel : public ArmiesInALevel, public testing::WithParamInterface<int> {};

TEST_P(ElitesInALevel, ComeAsPromisedBeforeOrAfterThePreview) {
  Start(GetParam());
  Armies().EnsureBattleConfigLoaded();
  for (const int year : {4, 5}) {
    SetYear(year);
    // In year 4 the promises are made before that year's enemy is shown, in year 5 afterwards. In
    // the second case a preview that already exists must be made anew.
    if (year == 5) Armies().RefreshEnemyPreview();
    ASSERT_TRUE(Armies().AddNextEnemyFormationReplacement({1}, 1.5f));
    ASSERT_TRUE(Armies().AddNextEnemyBossRule(6001, 3));
    Armies().RefreshEnemyPreview();
    // The same year without any promise, as the measure. The boss is appended behind these groups,
    // so their indices still match.
    const EnemyFormation plain = BuildEnemyFormation(Armies().TroopLib.troops.at(year - 1), 0);
    ASSERT_THAT(Armies().preparedEnemyFormation, SizeIs(plain.size() + 1));
    EXPECT_TRUE(Armies().preparedEnemyFormation.back().IsBoss);
    EXPECT_FLOAT_EQ(Armies().preparedEnemyFormation.back().Dif, Armies().GetCurrentEnemyDifficulty() * 3);
    for (size_t i = 0; i < plain.size(); ++i) {
      const EnemyFormationGroup& elite = Armies().preparedEnemyFormation[i];
      // The last three digits rise by one, as from 1001 to 1002. The thousands are not compared.
      EXPECT_EQ(elite.UnitId % 1000, plain[i].UnitId % 1000 + 1);
      EXPECT_FLOAT_EQ(elite.Dif, Armies().GetCurrentEnemyDifficulty() * 1.5f);
    }
  }
  SetYear(6);
  Armies().RefreshEnemyPreview();
  // Promises hold for one battle. In year 6 no group may still carry a strength of its own.
  EXPECT_THAT(Armies().preparedEnemyFormation, Each(testing::Field(&EnemyFormationGroup::Dif, 0)));
}
INSTANTIATE_TEST_SUITE_P(Levels, ElitesInALevel, testing::Values(14, 95));

TEST_F(ArmiesInALevel, ABossStandsLargeInTheMiddleWithRingAndBar) {
  const Rec<Migong> level = Tables().GetMigongDataById(13);
  // The table is changed before the level starts, so that the level begins with this boss.
  level->BossLib = "6001+1";
  level->BossMonster = "6001+2+8+1";
  Start(13, "1|51|1");
  // The 51 stands second in the years, so the boss comes in year 2.
  SetYear(2);
  PutHero(2, 2);
  BeginBattle();
  UnitList escort = Battle().allRightUnits;
  // The search must succeed before its result may be used. The boss is then taken out, so that the
  // middle below is that of the escort alone.
  const Ref<StatusC> boss = *std::ranges::find_if(escort, [](Ref<StatusC> unit) { return unit->isBoss; });
  std::erase(escort, boss);
  ASSERT_THAT(escort, SizeIs(16));
  EXPECT_LT(PlanarDistance(boss->Position(), MiddleOf(escort)), 0.6f);
  EXPECT_FLOAT_EQ(boss->model->Height(), 3 * escort[0]->model->Height());
  EXPECT_EQ(boss->baseHData.Hp, 2 * escort[0]->baseHData.Hp);
  EXPECT_TRUE(boss->Owner().FindBelow("AuraRingLight(Clone)"));
  EXPECT_TRUE(RunUntil([&] { return boss->myProgress->Owner().IsActiveInScene(); }, 1.5f));
}

TEST_F(ArmiesInALevel, TwoOfFiveFallenRiseWhereTheyFell) {
  Start();
  SendEveryYear("1001+6");
  PutTroop(2, 2, 2001, 6);
  BeginBattle();
  // With both sides held still nobody falls or walks except by the steps of the test, so places
  // and numbers can be compared.
  HoldStill();
  for (const BattleTeam side : {BlueTeam, RedTeam}) {
    UnitList fallen = Battle().UnitsOf(side);
    StatusC& priest = *fallen.back();
    // The last one is kept alive as the priest, and the other five fall.
    fallen.pop_back();
    priest.skillWindow->AddOrUpdatePlayerSkill("549+1", false);
    std::map<Ref<StatusC>, Vec3> places;
    for (const Ref<StatusC>& unit : fallen) {
      places[unit] = unit->Position();
      unit->Death();
    }
    // Time for the deaths to be completed, since the dead are to rise and not the dying.
    RunSeconds(1.5f);
    priest.ApplyBuff(priest, BuffType::BuffFuhuo, 0, 2);
    RunSeconds(1.85f);
    std::erase_if(fallen, [](Ref<StatusC> unit) { return !unit->CanBeTarget(); });
    EXPECT_THAT(fallen, SizeIs(2));
    // The priest and the two who rose. The other three must not be listed.
    EXPECT_THAT(Battle().UnitsOf(side), SizeIs(3));
    for (const Ref<StatusC>& unit : fallen) {
      EXPECT_LT(PlanarDistance(unit->Position(), places[unit]), 0.3f);
      EXPECT_EQ(unit->curHp, unit->totalHData.Hp);
    }
  }
  // All six of the enemy are still out of the pool, even the three who lie dead: one who had gone
  // back could be handed out anew and no longer be raised.
  EXPECT_EQ(Game().poolManager->GetPool(Kind(1001)->Name)->Count(), PoolManager::kUsualCapacity - 6);
}

TEST_F(ArmiesInALevel, WhatALeaderPromisesHoldsAllThroughTheFight) {
  using T = TroopAddAttribute;
  const struct {
    int skill, troop;
    // Points to the attribute that the skill should fill, so one loop can check them all.
    int T::* field;
  } promises[] = {
      {145, 1001, &T::campAdd},          {146, 2001, &T::campAdd},         {147, 3001, &T::campAdd},
      {148, 4001, &T::campAdd},          {150, 5004, &T::campAdd},         {151, 6001, &T::campAdd},
      {152, 7001, &T::campAdd},          {614, 3001, &T::campAdd},         {701, 1101, &T::troopIdAdd},
      {149, 1001, &T::qiDaoAdd},         {808, 1001, &T::qiDaoAdd},        {153, 1001, &T::moveAdd},
      {156, 1001, &T::farDamageDown},    {157, 1001, &T::nearDamageDown},  {805, 1001, &T::magicDamageDown},
      {158, 2001, &T::farAtkUp},         {163, 2001, &T::rangeAdd},        {611, 6001, &T::wanglingjiahu},
      {166, 1001, &T::tuanzhanlaojiang}, {806, 1007, &T::jingyingzhanshu},
  };
  // Each promise takes one fight and so one year. The one more keeps the level from ending with
  // the last of them.
  Start(13, Join(std::vector<std::string>(std::size(promises) + 1, "1"), "|"));
  Armies().TroopLib.troops.assign(std::size(promises) + 1, "1001+1");
  SkillWindowC& book = *PutHero(2, 2).skillWindow;
  std::map<int, Ref<StatusC>> soldiers;
  for (const auto& [skill, troop, field] : promises) {
    // Counted before the next line, where asking the map already adds an entry. The number gives
    // the cell, five to a line: the seventh kind has number 6 and goes to (1, 1).
    const int cell = std::ssize(soldiers);
    if (!soldiers[troop]) soldiers[troop] = PutTroop(cell % 5, cell / 5, troop, 1).front();
  }
  for (const auto& [skill, troop, field] : promises) {
    // Replaces the skill of the promise before, so that two gifts never mix.
    book.InitPlayerSkill(*book.myStatuss, fmt::format("{}+1", skill));
    BeginBattle();
    const int promised = Tables().GetSkillsLvid(skill, 1)->SkillBase;
    EXPECT_EQ(soldiers[troop]->troopAddAttri.*field, promised) << skill;
    // A second refresh in the middle of the fight must neither double the gift nor lose it.
    Battle().RefreshLeaderAddTroop(true);
    EXPECT_EQ(soldiers[troop]->troopAddAttri.*field, promised) << skill;
    EndFight();
  }
}

TEST_F(ArmiesInALevel, ArenaBoardsFightWithTheirStoredValues) {
  // Values that differ from one another, so a mix-up of two fields would be noticed.
  const BaseHData stored{.Atk = 77, .Def = 33, .Ap = 55, .ApDef = 5, .Hp = 4321, .AtkCd = 0.75f};
  const auto board = [&](bool withAltar) {
    std::vector<PvpGridSnapshot> cells{{CardType::Hero, 101, {1, 2}, 1, 1, 0, stored, {{149, 1}}},
                                       {CardType::Troop, 1001, {3, 2}, 4, 3, 0, stored, {{527, 1}}}};
    if (withAltar) cells.push_back({CardType::Building, static_cast<int>(BuildType::Altar), {2, 3}, 1, 3});
    return PvpFormationText(cells);
  };
  // Sets out without waiting for the level, since both formations have to be in place before the
  // arena reads them.
  SetOutFor({.id = kArenaAttackLevel});
  ThisRun().AttackerPvpFormation = board(false);
  ThisRun().DefendPvpFormation = board(true);
  ASSERT_TRUE(RunUntil([] { return GameManager::Instance && Armies().BattleReadyComplete; }, 30));
  EXPECT_EQ(Board().FindEnemyGridByIndex({2, 3})->building->CurLevel, 3);
  const auto stars = Tips().GetTroopLevelTip(Board().FindGridByIndex({3, 2}))->LevelStars->Children();
  EXPECT_EQ(std::ranges::count_if(stars, [](const Ref<Object>& star) { return star->IsActive(); }), 3);
  HoldStill();
  const UnitList attackers = Battle().allLeftUnits, defenders = Battle().allRightUnits;
  // One hero and four soldiers on each side. The altar of the defender is no unit.
  ASSERT_THAT(attackers, SizeIs(5));
  ASSERT_THAT(defenders, SizeIs(5));
  const auto expectStored = [&] {
    for (const Ref<StatusC>& unit : Battle().ListedUnits()) {
      const BaseHData& total = unit->totalHData;
      EXPECT_THAT(std::tuple(total.Hp, total.Def, total.ApDef), FieldsAre(4321, 33, 5));
      // Three fractional values are compared at once as the distance of two points, which allows
      // for the error of float.
      EXPECT_LT(glm::distance(Vec3(total.Atk, total.Ap, total.AtkCd), Vec3(77, 55, 0.75f)), 0.001f);
    }
  };
  expectStored();
  StatusC &soldier = *Board().FindEnemyGridByIndex({3, 2})->Units[0],
          &hero = *Board().FindEnemyGridByIndex({1, 2})->Units[0];
  // The defender's board is mirrored: his column 3 faces the attacker and so has the smaller x.
  EXPECT_LT(soldier.Position().x, hero.Position().x) << "his front column is his front again";
  // The weakening lasts one second. Afterwards the value must return to the stored 33 and not to
  // one worked out from the tables.
  soldier.ApplyBuff(*attackers[0], BuffType::BuffDownDef, 1, 10);
  EXPECT_LT(soldier.totalHData.Def, 33);
  RunSeconds(1.2f);
  expectStored();

  // Clears the side of the enemy alone, so the five attackers must remain on the board.
  Armies().ClearPvpGridFormation(false);
  EXPECT_THAT(Armies().BoardUnits(), testing::UnorderedElementsAreArray(attackers));
}

TEST_F(ArmiesInALevel, AnEmptyBoardLosesAtOnce) {
  Start();
  EnterBattle();
  EXPECT_TRUE(RunUntil([] { return Game().CurPlayerHp() == 0; }, 3));
}

TEST_F(ArmiesInALevel, AFightBeginsWithoutWhoIsGoneOnHisWayToHisRow) {
  Start();
  PutHero(2, 2);
  const UnitList troop = PutTroop(3, 2, 1001, 3);
  EnterBattle();
  // Waits until the army is listed but not yet ready, which is the time of the march to the rows.
  ASSERT_TRUE(RunUntil([] { return !Battle().allLeftUnits.empty(); }));
  Destroy(Ref(troop[0]->Owner()));
  // The wait for the march must not count on the one who was destroyed, or the fight would never
  // begin.
  EXPECT_TRUE(RunUntil([] { return Armies().BattleReadyComplete; }, 3));
}

TEST_F(ArmiesInALevel, AYearWithoutEnemiesIsLoggedAndPasses) {
  Start();
  PutHero(2, 2);
  // The loaded enemies are dropped and the text they come from is spoiled. In the second round the
  // level itself has no row in the table.
  Armies().TroopLib = {};
  Tables().GetMigongDataById(13)->TroopLib = "nonsense";
  for (const int level : {13, 7777}) {
    // A new catcher for each round, so the message of the first cannot stand in for that of the
    // second.
    const LogCatcher own;
    const int year = Game().RealRound();
    Battle().Run().migongId = level;
    EnterBattle();
    EXPECT_TRUE(RunUntil([&] { return Game().RealRound() > year; }, 2));
    EXPECT_TRUE(own.Has(level == 13 ? "TroopLib 无法解析" : "找不到迷宫配置：7777"));
  }
  // Two years without an enemy have passed and cost no heart.
  EXPECT_EQ(Game().CurPlayerHp(), kFullHearts);
  TakeProblems();
}

TEST_F(ArmiesInALevel, AHeroCanBeMadeOnTheFieldAndOneOfThemFliesAsABat) {
  Start();
  const Rec<Creature> kind = Kind(101);
  // The picture named in the table is what makes this hero the one who flies.
  kind->Icon = "Dracula";
  const StatusC& hero = Armies().SpawnHero(kind, Vec3(15, 0, 0));
  EXPECT_EQ(Battle().playerStatus.Get(), &hero);
  EXPECT_TRUE(hero.isDracula && hero.moveChangeModel && hero.curHp > 0);
  Factory().HeroLvUpShow();
  const Ref<Object> effect = hero.Owner().FindBelow("BuffUpLevel(Clone)");
  ASSERT_TRUE(effect);
  // The effect removes itself after about four seconds, and the Ref turns false with it.
  RunSeconds(4.1f);
  EXPECT_FALSE(effect);
}

TEST_F(ArmiesInALevel, SubHeroesLendAFifthOfTheirValuesAndEquipment) {
  TakeArmy("101@20 102@30 103@40");
  HeroList heroes;
  for (const int id : {101, 102, 103}) heroes.push_back(Player().GetPlayerHeroDataByID(id));
  for (const Rec<PlayerHeroData>& hero : heroes) hero->equipList = {Tables().CreateOneEquipByBox(16, 1, 50)};
  Start();
  StatusC& hero = PutHero(2, 2);
  const auto valuesOf = [&](const HeroList& group) {
    ThisRun().tempHeroDataList = group;
    ThisRun().playerEquipDictDict = TempDataSave::CalHeroEquipAdd(group);
    // Emptied first, because the values of the heroes are added to what is already there.
    hero.baseHData = {};
    Factory().SetMiGongHeroData(Kind(group[0]->heroId), hero, "");
    // The sum over all kinds of bonus is enough here, since the same share applies to each of
    // them.
    float worn = 0;
    for (const auto& [type, value] : ThisRun().playerEquipDictDict) worn += value;
    return std::pair<float, float>(hero.baseHData.Hp, worn);
  };
  const auto all = valuesOf(heroes), first = valuesOf({heroes[0]}), second = valuesOf({heroes[1]}),
             third = valuesOf({heroes[2]});
  // If the three had 1000, 500 and 300, the group would have 1000 + 0.2 * 800 = 1160. The 2 allows
  // for rounding each hero by himself.
  EXPECT_NEAR(all.first, first.first + 0.2f * (second.first + third.first), 2);
  EXPECT_NEAR(all.second, first.second + 0.2f * (second.second + third.second), 0.1f);
}

TEST_F(ArmiesInALevel, TheTowerSendsTheEnemyOfTheEnteredCell) {
  StartLevel({.id = 201});
  PutHero(2, 2);
  EXPECT_FALSE(Armies().PrepareEnemyFormationForCurrentRound()) << "while no cell is entered";
  // A refused cell gives false: here for an id that cannot be used, and below for a strength of 0.
  EXPECT_FALSE(Armies().SetHuanJinEnemyBattleData("77+1", 1, false, true));
  EXPECT_FALSE(Armies().SetHuanJinEnemyBattleData("1001+2", 0, false, false));
  const struct {
    const char* enemy;
    bool isElite, isBoss;
    int hp;
  } cells[] = {{"1001+2", true, false, 2}, {"1001+3", true, true, 6}, {"1001+2", false, false, 2}};
  // A boss has three times the strength of the cell, so 2 becomes 6. A cell marked as both is a
  // boss and no elite, and the last row shows that no mark of the two before it is left.
  for (const auto& [enemy, isElite, isBoss, hp] : cells) {
    ASSERT_TRUE(Armies().SetHuanJinEnemyBattleData(enemy, 2, isElite, isBoss));
    Game().IsHuanJinEnemyBattleActive = true;
    Armies().BattleSpawn();
    ASSERT_TRUE(RunUntil([] { return Armies().BattleReadyComplete; }));
    const UnitList enemies = Battle().allRightUnits;
    // Looks for the first unit whose mark equals the one wanted: the boss if the cell has one,
    // otherwise any enemy.
    const StatusC& unit = **std::ranges::find(enemies, isBoss, [](Ref<StatusC> enemy) { return enemy->isBoss; });
    EXPECT_THAT(std::tuple(unit.isJingYing, unit.isBoss, unit.baseHData.Hp),
                FieldsAre(isElite && !isBoss, isBoss, hp * Kind(1001)->HP));
    EXPECT_EQ(bool{unit.Owner().FindBelow("HuanJinEliteAura")}, unit.isJingYing);
    Armies().ClearBattleInfo();
  }
}

TEST_F(ArmiesInALevel, LeadersWhomTheTowersEventsPromiseGrowWithTheYears) {
  StartLevel({.id = 201});
  SetYear(40);
  Game().IsHuanJinEnemyBattleActive = true;
  const auto meet = [&](const char* enemy, bool isBoss) {
    Armies().SetHuanJinEnemyBattleData(enemy, 2, !isBoss, isBoss);
    Armies().PrepareEnemyFormationForCurrentRound();
    return Armies().preparedEnemyFormation;
  };
  Armies().AddNextEnemyBossRule(3007, 1.2f);
  // The promised leader is appended last. His 1.2 is multiplied by 8.8 in year 40 and by the
  // difficulty of the level.
  EXPECT_FLOAT_EQ(meet("1001+2", false).back().Dif, 1.2f * 8.8f * ThisLevel()->Difficult);

  ThisLevel()->BossMonster = "1001+2+3+0";
  EXPECT_THAT(meet("2207+1", true), SizeIs(4)) << "he and his escort";
}

TEST_F(ArmiesInALevel, EachStepOfANightmaresDifficultyMakesEnemiesATenthStronger) {
  for (const int level : {203, 303}) {
    int hp[2];
    for (const int difficulty : {0, 5}) {
      StartLevel({.id = level, .difficulty = difficulty});
      const Vec3 place(20, 0, 0);
      // The two difficulties 0 and 5 give the places 0 and 1. Five steps of a tenth make the
      // factor 1.5.
      hp[difficulty / 5] = Armies().SpawnTroop(Kind(1001), true, place, 10).baseHData.Hp;
    }
    EXPECT_EQ(hp[1], 1.5f * hp[0]) << level;
  }
}

class Squads : public ArmiesInALevel {
 protected:
  // The level's own make way for these.
  Squads() {
    StartLevel({.id = 931});
    for (const Ref<StatusC>& enemy : Battle().GetNewestEnemys(true)) enemy->Owner().Get<Marcher>()->SetEnabled(false);
    for (const Ref<StatusC>& ally : Battle().GetNewestAllys(true)) {
      // Only the hero remains, and the soldiers of each test take the place of these.
      if (!ally->isHero) Destroy(Ref(ally->Owner()));
    }
    RunUntil([] { return Battle().isGameStart; });
    Battle().playerAttackC->SetEnabled(false);
    Battle().playerStatus->Halt();
    // The second slot is empty, so the number of a slot and that of a button differ: 2001 stands
    // in slot 2, counted from 0, but has button 1.
    run.heroCurFormations = "101+1;0;0|1001+3+3;0;2001+2+2";
  }
  void Spawn() {
    Factory().TroopsClear();
    // The hit points belong to the first squad. The second has none stored and comes with full
    // ones.
    Factory().SpawnTroops(ParseRunFormation(run.heroCurFormations).troops, ParseTroopHps("50+50+40;"));
    RunFrames(2);
  }
  static UnitList SquadAt(int button) {
    UnitList units;
    for (const Ref<AIfriendC>& soldier : Factory().troopAiFriendList.at(button)) units.push_back(soldier->MyStatusC());
    return units;
  }

  TempDataSave& run = ThisRun();
};

TEST_F(Squads, TheSecondButtonSendsTheSquadOfTheThirdSlot) {
  Spawn();
  EXPECT_THAT(std::tuple(SquadAt(0)[2]->curHp, SquadAt(1)[0]->curHp), FieldsAre(40, SquadAt(1)[0]->totalHData.Hp));
  ExampleActor& controls = *Battle().exActor;
  const Vec3 home = Battle().playerStatus->Position(), goal = home + Vec3(-7, 0, -3);
  controls.OnTroopButtonPressed(1);
  controls.OnActivateTroops(1);
  // The goal is kept by slot and the command by button, hence 2 here and 1 above.
  Battle().TeamTranList.at(2)->SetPosition(goal);
  RunSeconds(4);
  EXPECT_LT(PlanarDistance(MiddleOf(SquadAt(1)), goal), 2.5f);
  EXPECT_THAT(Factory().troopAiFriendList[0],
              Each(testing::Truly([](auto soldier) { return !soldier->isInControll; })));
  controls.OnCancelTroop(1);
  EXPECT_FALSE(Factory().troopAiFriendList[1][0]->isInControll);
  // A cancelled squad gets its marker back below the hero, so it follows him again.
  EXPECT_TRUE(Battle().TeamTranList.at(2)->IsWithin(Battle().playerStatus->Owner()));

  Factory().SpawnBuyTroops(6001, 2, {});
  Factory().SpawnBuyTroops(5004, 1, {});
  // The squads bought since must not push 2001 from its button.
  EXPECT_THAT((std::array{Factory().TroopIndexOf(2), Factory().TroopIndexOf(3)}), ElementsAre(1, 3));
  RunSeconds(1);
}

TEST_F(Squads, TheyCastByThemselves) {
  run.heroCurFormations = "101+1;0;0|5004+1+1;0;0";
  Spawn();
  const StatusC& mage = *SquadAt(0)[0];
  // A running cooldown is the proof that the first skill has been cast.
  EXPECT_TRUE(RunUntil([&] { return mage.skillWindow->skillCdList[0] > 0; }, 10));
}

TEST_F(Squads, WhoIsRaisedFromTheDeadBelongsToHisSquadAgain) {
  Spawn();
  const UnitList spears = SquadAt(0), archers = SquadAt(1);
  for (const Ref<StatusC>& unit : {spears[0], archers[0], archers[1]}) unit->Death();
  RunSeconds(2);
  // The archers are all dead and their squad has left the list, so those who rise must found it
  // anew.
  ASSERT_THAT(Factory().troopAiFriendList, SizeIs(1));
  Armies().ReviveDeadBattleTroops(BlueTeam, 3);
  RunSeconds(2);
  ASSERT_THAT(Factory().troopAiFriendList, ElementsAre(SizeIs(3), SizeIs(2)));
  // The two orders below show that the risen are really members again: one reaches all squads, the
  // other just the second.
  Factory().TroopUpPower(40);
  EXPECT_EQ(spears[0]->levelUpPower, 40);
  Factory().MoveToTarget(1);
  EXPECT_TRUE(archers[0]->Owner().Get<AIfriendC>()->isInControll);
}

TEST_F(Squads, TheyGrowEvolveFallAndComeBack) {
  Battle().playerStatus->baseSkillAttr.tiancishenbing = 2;
  const int leadership = run.zongLeader;
  Spawn();
  // The bonus of 2 goes to each squad once: 3 become 5 and 2 become 4.
  EXPECT_EQ(run.heroCurFormations, "101+1;0;0|1001+5+5;2001+4+4");
  EXPECT_EQ(run.zongLeader, leadership + 5 * Kind(1001)->Leader);
  EXPECT_EQ(Factory().CheckRenZuNum(), 5);

  Factory().DoMoreTroopModel(2001, 3);
  EXPECT_EQ(Factory().CheckBattleEndTroopNum(2001), 7);
  run.zongLeader = 0;
  run.SetTroopJinHua(1001);
  Factory().DoJinHuaModel(1001);
  // The army is written with the base id 1001, while the soldier who stands there is already a
  // 1002.
  EXPECT_EQ(run.heroCurFormations, "101+1;0;0|1001+1+1;2001+7+7");
  EXPECT_EQ(SquadAt(0).at(0)->characterId, 1002);

  SquadAt(0)[0]->Death();
  EXPECT_THAT(Factory().troopAiFriendList, SizeIs(1));
  // The record of the squad outlives its last soldier, so it can evolve further and be called
  // back.
  EXPECT_EQ(Factory().FindBattleTroopById(1001).Hp, Kind(1002)->HP);
  run.SetTroopJinHua(1001);
  Factory().DoJinHuaModel(1001);
  EXPECT_EQ(Factory().FindBattleTroopById(1001).Hp, Kind(1003)->HP) << "the fallen evolve too";
  Factory().FuHuoTroops(1001, 2);
  // The fallen squad left the list, so it returns behind the archers and now has button 1.
  EXPECT_THAT(SquadAt(1), SizeIs(2));

  StatusC& opponent = *SquadAt(1)[0];
  Factory().pvpTroopUpLvDict[1001] = 2;
  Factory().SetMiGongTroopData(Kind(1001), opponent, 0, true);
  // Level 2 adds one step of growth to the value of the table.
  EXPECT_EQ(opponent.baseHData.Hp, 2 * (Kind(1001)->HP + Kind(1001)->UpHP));
  Spawn();
  EXPECT_THAT(SquadAt(0), SizeIs(1)) << "the bonus comes once in a run";
}

TEST_F(Squads, ATroopIsNotTakenForAnotherInTheSameForm) {
  run.heroCurFormations = "101+1;0;0|1001+1+1;1002+1+1;0";
  Spawn();
  // These wear the form of 1001 but belong to no squad, so the count below must stay at 1.
  Factory().SummonHeiZhiJun(*Battle().playerStatus, {}, 1001, 2, 1, {});
  EXPECT_EQ(Master().GetHeroAllTroops()[1001], 1);
  // After the first evolution both squads look like 1002. The second must then change the squad
  // that was 1002 from the start and leave the other alone.
  for (const int troop : {1001, 1002}) {
    run.SetTroopJinHua(troop);
    Factory().DoJinHuaModel(troop);
    const std::string army = run.heroCurFormations;
    // Counts the army anew from the field. Going by looks it would write both squads as one.
    Master().BianDuiJiSuan();
    EXPECT_EQ(run.heroCurFormations, army);
  }
  EXPECT_THAT(std::pair(SquadAt(0)[0]->characterId, SquadAt(1)[0]->characterId), Pair(1002, 1003));
}

}  // namespace
}  // namespace ember
