// The real-time field: what stands on it, what its events offer, and how its fights end.
#include <set>

#include "engine/draw/camera.h"
#include "engine/object/scene.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "game/combat/pickups/add_item.h"
#include "game/combat/pickups/chest_reward.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/text_forms.h"
#include "game/hud/hud_parts.h"
#include "game/hud/migong_ui.h"
#include "game/level/level_parts.h"
#include "game/level/runs/land/map_tree_manager.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/reward_generator.h"
#include "game/player/followers.h"
#include "game/player/guide_marks.h"
#include "tests/game/level/runs/on_a_run.h"
#include "tests/game/support/new_player.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"

namespace ember {
namespace {

using namespace testing;
using enum MiGongEventType;

// Starts levels on the real-time field, mostly by changing a table row first so that few or known
// enemies come. The tests then reach into the level's manager, its map and the run's saved data,
// let time pass, and compare what these hold with what the screen shows.
class Field : public OnARun {
 protected:
  // Nobody comes, and the level does not end.
  static void StartEmpty() {
    // The row must be changed before StartField, which builds the level from it.
    Tables().GetMigongDataById(801)->DiffcultId = 0;
    StartField({801});
  }
  // A campaign level whose first floor is a boss.
  static void StartBossFloor(std::string_view floors) {
    Tables().GetMigongDataById(16)->BossMonster = "3001|3002+2+0.5";
    StartField({.id = 16, .years = floors});
  }
  static Object& PointAt(Vec3 place) {
    Object& point = *Object::Make("Point");
    point.SetPosition(place);
    return point;
  }
  static MiGongEvent& EventNumber(int id) { return *Map().allMigongEventDict.at(id); }
  static bool HasEnded() { return Master().HasEnded(); }
};

TEST_F(Field, EachEventShowsTheVisitButtonWhileTheHeroIsWithinReach) {
  StartEmpty();
  std::vector<int> kinds;
  for (const int id : Map().GetEventList()) kinds.push_back(EventNumber(id).eventId);
  ASSERT_THAT(kinds, ElementsAre(8, 9, 7, 4, 22, 15, 5, 19, 3, 10, 17, 18, 24, 6, 99));
  EXPECT_THAT(Map().allChestList, SizeIs(2));

  // Puts the hero beside the event and gives the game 1.2 seconds to notice him or lose him before
  // looking for the button.
  const auto standBy = [](const MiGongEvent& event, float distance) {
    Master().SitPlace(false, Hero().Owner(), event.EventObj()->Position() + Vec3(distance, 0, 0));
    RunSeconds(1.2f);
    return CanSee("fangwen_Button");
  };
  // The last of the fifteen events, kind 99, is left out of this walk.
  for (int id = 1; id <= 14; ++id) {
    const MiGongEvent& event = EventNumber(id);
    EXPECT_TRUE(event.randarObject->IsActive());
    // The reach ends somewhere between 1.8 and 2.2.
    EXPECT_TRUE(standBy(event, 1.8f)) << id;
    // The event the hero stands by becomes the current one, and DestroyTempEventObj below works on
    // that.
    EXPECT_EQ(Master().tempCurEvent.Get(), &event);
    EXPECT_FALSE(standBy(event, 2.2f)) << id;
    // Once visited, an event swaps its radar mark for the grey one.
    EXPECT_TRUE(event.grayRandarObject->IsActive() && !event.randarObject->IsActive());
  }
  // Makes the first event the current one again, so that it is the one destroyed next.
  EXPECT_TRUE(standBy(EventNumber(1), 1));
  Master().DestroyTempEventObj();
  RunFrames(2);
  EXPECT_FALSE(CanSee("fangwen_Button") || CanSee("guaiwuClean"));
  EXPECT_THAT(Map().GetEventList(), SizeIs(14));

  // With the floor marked as clean, the end of an event brings up guaiwuClean, which stayed hidden
  // after the first one.
  Map().isClean = true;
  Master().ShowEndEvent(2, false);
  Master().DestroyTempEventObj();
  RunSeconds(0.5f);
  EXPECT_TRUE(CanSee("guaiwuClean"));
}

TEST_F(Field, SkillsAreOfferedFirstFromTheLevelsOwnAndNeverTwice) {
  StartEmpty();
  EXPECT_THAT(EventNumber(2).tempDateList, UnorderedElementsAreArray(ParseInts(ThisLevel()->FirstSklillLib, ':')));
  std::vector<int>& offered = ThisRun().occurSkillList;
  // GetNewSkill gives 0 when nothing is left, which ends the loop. The test adds each skill to the
  // offered list itself, and the limit of 200 keeps a repeating offer from looping for good.
  for (int draws = 0; const int id = Master().GetNewSkill(); ++draws) {
    ASSERT_LT(draws, 200);
    ASSERT_TRUE(Tables().GetSkillsLvid(id, 1)) << id;
    ASSERT_THAT(offered, Not(testing::Contains(id)));
    ASSERT_FALSE(ThisRun().HeroOwnSkillDic.contains(id));
    ASSERT_THAT(id, Not(AnyOf(195, 198, 200))) << "against machines they are of no use, or on boards only";
    offered.push_back(id);
  }
  // Frees four skills again. After the list is rebuilt a shop for nine can find only these, so it
  // comes back with four.
  std::erase_if(offered, [](int id) { return id >= 160 && id <= 163; });
  ThisRun().ResetAllMigongSkillList();
  EXPECT_THAT(Master().RefreshMoreSkillShop(9), UnorderedElementsAre(160, 161, 162, 163));

  // Copied first, because `offered` refers to the run's own list, which the update cuts down to
  // its newest 30.
  const std::vector<int> newest(offered.end() - 30, offered.end());
  Master().LevelPassUpdateToServer();
  EXPECT_EQ(offered, newest);
}

TEST_F(Field, TheHeroHoldsTheSkillOfABondWhileItIsComplete) {
  StartEmpty();
  SkillWindowC& book = *Battle().playerSkillWindow;
  // These three members complete the bond, whose skill 603 shows in wukang. Taking away one of
  // them must take the effect away too.
  for (const char* member : {"102+1", "106+1", "133+1"}) book.AddOrUpdatePlayerSkill(member, false);
  EXPECT_EQ(Hero().baseSkillAttr.wukang, Tables().GetSkillsLvid(603, 1)->SkillBase);
  book.RemoveSkill("106+1");
  EXPECT_EQ(Hero().baseSkillAttr.wukang, 0);
}

TEST_F(Field, TroopsAndDuelsAreOfferedAgainOnlyWhenAllHaveBeen) {
  StartEmpty();
  ThisRun().occurBuyTroops.clear();
  for (int offers = 0; offers < 18; ++offers) {
    const std::vector<int> ids = Master().GetNewTroopId();
    // The last digit of an id tells its slot: 1 to 3 belong to the first, 4 to 6 to the second, 7
    // to 9 to the third. For 1004 this is (4 - 1) / 3 = 1.
    for (int slot = 0; slot < 3; ++slot) EXPECT_EQ((ids.at(slot) % 1000 - 1) / 3, slot);
  }
  // 18 offers of three make 54, and 54 different ids mean that none came twice.
  EXPECT_THAT(std::set(ThisRun().occurBuyTroops.begin(), ThisRun().occurBuyTroops.end()), SizeIs(54));
  // With all of them used up, the next offer still fills its three slots.
  EXPECT_THAT(Master().GetNewTroopId(), SizeIs(3));

  for (const auto& [level, forms] :
       {std::pair(1, std::set{3, 4, 5}), {31, {106, 107, 108}}, {51, {208, 209}}, {120, {209}}}) {
    ThisRun().specialPk.clear();
    std::set<int> drawn;
    // Twenty draws are far more than a level has forms, so the offers have to begin anew, and the
    // set must hold every form and no other.
    for (int i = 0; i < 20; ++i) drawn.insert(Master().GetNewPkId(level) % 1000);
    EXPECT_EQ(drawn, forms);
  }
}

TEST_F(Field, GoldIsNeverNegativeAndTheWarStatueGrowsDearer) {
  StartEmpty();
  MiGongManager& master = Master();
  // One short of the price, so that adding a single stone tests the exact limit.
  ThisRun().migongStone = 29;
  EXPECT_FALSE(master.CheckEnoughMoney(30, false));
  master.AddStone(1);
  EXPECT_TRUE(master.CheckEnoughMoney(30, true));
  EXPECT_TRUE(master.CheckEnoughMoney(master.GetExtrePowerCost(0, 0), false));
  // Takes more than there is: the stock stops at 0.
  master.ChangeStone(-50);
  EXPECT_EQ(ThisRun().migongStone, 0);

  const float attack = Hero().totalHData.Atk;
  master.AddExtraPower(0, 1);
  master.AddExtraPower(4, 1);
  // Only the kind that was bought grows dearer: kind 0 now costs 60, while kind 1 still costs 30.
  EXPECT_THAT((std::array{master.GetExtrePower(0, 0), master.GetExtrePowerCost(0, 0), master.GetExtrePowerCost(1, 0)}),
              ElementsAre(20, 60, 30));
  EXPECT_GT(Hero().totalHData.Atk, attack);
}

TEST_F(Field, AFollowerGivesHisSkillAndCountsTheFloors) {
  GrantFollower(2);
  GrantFollower(1);
  Player().PlayerBaseData->SuiChong = 1;
  // Leaves follower 1 just below a threshold: the floor finished below is enough to raise his
  // skill from +2 to +3.
  AddIntimacy(1, 149);
  StartEmpty();
  const int skill = Tables().GetEntourage(1)->BuffByLevel;
  EXPECT_TRUE(Master().GetHeroAllSkill().contains(skill));
  EXPECT_EQ(MiGongManager::EntourageSkill(), fmt::format("{}+2", skill));
  Master().GoToNextLevel(-1);
  EXPECT_EQ(ThisRun().migongFloor, 0);
  EXPECT_EQ(MiGongManager::EntourageSkill(), fmt::format("{}+3", skill));
  // Follower 2 is owned but does not walk along, so his stage stays at 1.
  EXPECT_EQ(IntimacyOf(2).stage, 1);
}

TEST_F(Field, TheArmyIsRecountedAndFirstAidBringsSomeBack) {
  TakeArmy("101@5 1001@1");
  StartEmpty();
  TempDataSave& run = ThisRun();
  Factory().DoMoreTroopModel(1001, 3);
  Master().SpawnBuyTroops(2003, 2, {11, 12});
  int hp = 0;
  for (const Ref<StatusC>& unit : Allies()) {
    // Gives the soldiers 20, 40, 60 and 80 hit points in turn, so that each can be told apart in
    // the saved text.
    if (unit->characterId == 1001) unit->curHp = hp += 20;
  }
  // Fells the one with 20, which leaves the 40+60+80 expected in the first case.
  Slay({Allies().at(1)});
  Hero().curHp = Hero().totalHData.Hp;
  EXPECT_EQ(Master().GetHeroAllTroops().at(1001), 3);

  // Three of ten still stand. The values fit a share of the ten with the fraction dropped: 0.25
  // brings 2 back and makes 5, 0.01 brings nobody, and 0.9 would bring 9 but stops at the full
  // ten. With any first aid the list of wounds is emptied.
  const std::tuple<float, const char*, const char*> cases[] = {
      {0, "1001+3+10", "40+60+80;;;"}, {0.25f, "1001+5+10", ""}, {0.01f, "1001+3+10", ""}, {0.9f, "1001+10+10", ""}};
  for (const auto& [firstAid, troop, hps] : cases) {
    // Written anew for every case, because BianDuiJiSuan overwrites it with its result.
    run.heroCurFormations = "101+1+1;0;0|1001+5+10;0;0";
    Hero().baseSkillAttr.jijiushu = firstAid;
    Master().BianDuiJiSuan();
    EXPECT_EQ(run.heroCurFormations, fmt::format("101+1;0;0|{};0;0", troop));
    EXPECT_EQ(run.troopHps, hps);
  }
  EXPECT_EQ(run.otherTroops, "2003+2;|11+12;*");
}

TEST_F(Field, ACarriedArmyReturnsWithItsWoundsItsBoughtAndItsRaised) {
  StartEmpty();
  // The army that came with the level is removed first, so that the list below holds nothing but
  // what the saved texts bring.
  for (const Ref<StatusC>& unit : Allies()) Destroy(Ref(unit->Owner()));
  TempDataSave& run = ThisRun();
  run.heroCurFormations = "101+0.5;0;0|0;1001+2+5;0";
  run.troopHps = ";7;;";
  // Bought troops stand before the *, raised ones after it. Within each half the bar parts the
  // units from their hit points: one 2003 with 9, two 6001 with 3 and 4.
  run.otherTroops = "2003+1;|9;*6001+2;|3+4;";
  run.CalLoadFormation(run.heroCurFormations);
  Master().InitPlayerHeroAndArmy(PointAt({0, 0, 0}));
  std::vector<int> hps;
  for (const Ref<StatusC>& unit : Allies()) hps.push_back(unit->curHp);
  // The hero comes at half his strength. The first soldier has his saved 7, and the second, with
  // no saved value, comes with more than 100.
  EXPECT_THAT(hps, ElementsAre(Hero().totalHData.Hp / 2, 7, Gt(100), 9, 3, 4));
  EXPECT_EQ(Master().GetAllDeathNum(), 2);
}

TEST_F(Field, APanelStopsTimeAndHidesTheControlsUntilTheyAreAskedBack) {
  StartEmpty();
  MiGongManager& master = Master();
  const auto state = [&] {
    return std::tuple(Clock::Scale(), CanSee("radarUIObj"), Hud().mobileControlCanvas->IsEnabled());
  };
  master.CloseBattleUI();
  EXPECT_THAT(state(), FieldsAre(0, false, false));
  master.OpenBattleUI();
  EXPECT_THAT(state(), FieldsAre(1, true, true));
  // Closing this way starts time and the radar at once, but the touch controls follow only within
  // the next 0.6 seconds.
  master.EndCloseUI();
  master.ShowPlayerUI();
  EXPECT_THAT(state(), FieldsAre(1, true, false));
  RunSeconds(0.6f);
  EXPECT_THAT(state(), FieldsAre(1, true, true));
  master.BackToWinPost();
  EXPECT_GT(master.curPostVolume->color.a, 0);
}

TEST_F(Field, TheTutorialHasAWordOnlyOnTheLastFloorOfItsLevels) {
  // Two floors, so floor 0 is not the last and floor 1 is.
  StartLevel({.id = 23, .years = "1|1"});
  EXPECT_FALSE(Master().CheckBossYinDao());
  ThisRun().migongFloor = 1;
  EXPECT_TRUE(Master().CheckBossYinDao());
  // Once this guide mark is set, the same floor has nothing more to say.
  AddGuideMark(84);
  EXPECT_FALSE(Master().CheckBossYinDao());
}

TEST_F(Field, WavesComeByThemselvesAndTheirGoldFliesToTheHero) {
  StartField({801});
  EXPECT_EQ(Master().wujinLevel, 1);
  ASSERT_THAT(Enemies(), SizeIs(15));
  const int gold = ThisRun().migongStone;
  Slay(Enemies());
  EXPECT_TRUE(RunUntil([] { return Master().wujinLevel == 2; }, 5));
  // Nobody of the second wave can die now, so no further gold joins the first wave's: 15 enemies,
  // 45 stones.
  for (const Ref<StatusC>& enemy : Enemies()) enemy->curHp = INT_MAX;
  EXPECT_TRUE(RunUntil([&] { return ThisRun().migongStone == gold + 45; }, 8)) << ThisRun().migongStone - gold;
  EXPECT_NO_THROW(SeeText("levelNameText", "*第 2 波"));
  // With the second wave alive the third comes by time alone: not within these 12 seconds, but
  // within the next 10.
  EXPECT_FALSE(RunUntil([] { return Master().wujinLevel == 3; }, 12));
  EXPECT_TRUE(RunUntil([] { return Master().wujinLevel == 3; }, 10));
}

TEST_F(Field, WavesThatComeAtATimeAreCopiesAndTheLastOneWins) {
  StartEmpty();
  std::vector<EndlessWave> waves;
  for (int tier = 1; tier <= 7; ++tier) waves.push_back({.monsters = fmt::format("100{}+1+1", tier)});
  Master().RefreshGuaiwu = 3;
  Master().StartRoutine(Master().SpawnEndLess(waves));
  std::map<int, int> met;
  RunUntil(
      [&] {
        // Each enemy is counted once, because all that are counted are slain in the same step.
        for (const Ref<StatusC>& enemy : Enemies()) ++met[enemy->characterId];
        Slay(Enemies());
        return HasEnded();
      },
      30);
  // Seven waves of three make 21 enemies. Waves 1 to 3 all send 1001, waves 4 to 6 send 1004 and
  // wave 7 sends 1007: the first wave of every three is copied over the other two, so 1002 and
  // 1003 are never met.
  EXPECT_THAT(met, ElementsAre(Pair(1001, 9), Pair(1004, 9), Pair(1007, 3)));
  EXPECT_TRUE(CanSee("couniteBtn"));
}

TEST_F(Field, TimedGroupsEndWithTheBoss) {
  StartEmpty();
  ThisRun().migongId = 16;
  ThisLevel()->BossMonster = "3001+1+0.1";
  Master().StartRoutine(Master().SpawnByTimes(2));
  // Just past the first ten seconds: one group is there, and no boss yet. The boss comes with the
  // second ten.
  RunSeconds(10.1f);
  EXPECT_THAT(Enemies(), SizeIs(3));
  EXPECT_FALSE(Factory().bossStatus || Map().isLastSpawnMonster);
  RunSeconds(10);
  EXPECT_TRUE(Factory().bossStatus->isBoss && Map().isLastSpawnMonster);
}

TEST_F(Field, IsWonWithTheLastEnemyAlsoWhenThatIsASummonWhoRunsOut) {
  StartField({901});
  // Taken before the summon appears, so the Slay below does not touch it.
  const UnitList enemies = Enemies();
  EXPECT_THAT(enemies, SizeIs(4));
  EXPECT_EQ(enemies.at(0)->characterId, 1201);
  Factory().SummonCreature(*enemies[0], {-20, 0, 0}, 1001, 1, 1000, 6);
  enemies[1]->baseSkillAttr.chongsheng = 100;
  enemies[1]->Death();
  Slay(enemies);
  EXPECT_TRUE(RunUntil([&] { return !enemies[1]->isDead; }, 2)) << "he is reborn, and no longer awaited";
  enemies[1]->Death();
  // All four are down for good, but the summon still stands and holds back the win until its time
  // runs out.
  EXPECT_FALSE(RunUntil(HasEnded, 3.5f));
  EXPECT_TRUE(RunUntil(HasEnded, 4));
  EXPECT_TRUE(CanSee("couniteBtn"));
}

TEST_F(Field, TheHeroIsSteeredWithinThePlayAreaAndCasts) {
  for (const int level : {931, 941}) {
    StartField({level});
    TapKey(Key::Digit1);
    // A running cooldown in the first slot shows that the key has cast the skill.
    EXPECT_TRUE(RunUntil([] { return Battle().playerSkillWindow->skillCdList[0] > 0; }, 1));
    // Starts three units from the edge. Four seconds of walking left would lead well past it, so
    // stopping at -29 shows the limit.
    Master().SitPlace(false, Hero().Owner(), {-26, 0, 0});
    HoldKey(Key::A, 4);
    EXPECT_NEAR(Hero().Position().x, -29, 0.1f);
    EXPECT_NEAR(Camera::Main()->ToScreen(Hero().Position()).x, 960, 100);
  }
}

TEST_F(Field, IsLostWithTheLastSoldierUnlessHeIsReborn) {
  StartField({901});
  // The enemies cannot be beaten, so the field can end only with the loss of the hero's side.
  for (const Ref<StatusC>& enemy : Enemies()) enemy->curHp = INT_MAX;
  UnitList others = Allies();
  const Ref<StatusC> last = others.back();
  others.pop_back();
  Slay(others);
  last->baseSkillAttr.chongsheng = 100;
  last->Death();
  // Everybody is down for a moment, yet the defeat must wait for the one who will rise.
  EXPECT_FALSE(RunUntil(HasEnded, 3));
  // Asks for the allies afresh, which now include the reborn soldier.
  Slay(Allies());
  EXPECT_TRUE(RunUntil(HasEnded, 1.1f));
  RunSeconds(1);
  EXPECT_TRUE(CanSee("giveUpObj"));
}

TEST_F(Field, ABossFloorOpensItsChestsAndThePortal) {
  StartBossFloor("51|1");
  EXPECT_THAT(Enemies(), SizeIs(7));
  EXPECT_TRUE(Factory().bossStatus->isBoss && CanSee("BossUI") && !Map().levelPortal->IsActive());
  // Set before the chests appear, so that they hold this reward.
  Map().rewardStr = "1:12:30";
  Map().BossBoxSpawn({-20, 0, 0});
  Slay(Enemies());
  ASSERT_TRUE(RunUntil([] { return Map().levelPortal->IsActive(); }));
  EXPECT_THAT(Map().allChestList, AllOf(SizeIs(3), Each(Truly([](const auto& chest) { return chest->isOpen; }))));
  // Three chests with 30 each make the 90.
  EXPECT_TRUE(RunUntil([] { return ThisRun().outCoin >= 90; }));
  // A second floor follows, so the portal opens and the level goes on.
  EXPECT_FALSE(HasEnded());

  Master().QuickEndEvent(Map().GetEventList().back());
  RunSeconds(0.5f);
  TapWidget("PortalOkBtn");
  AwaitLevel();
  EXPECT_EQ(Preferences::GetInt("0MigongFloor"), 0) << "only the tower is resumed";
}

TEST_F(Field, TheLastBossFloorCountsDownToTheResult) {
  StartBossFloor("51");
  Map().rewardStr = "1:11:30";
  Map().BossBoxSpawn({-20, 0, 0});
  // Read before the boss falls, for the payment comes before the result is shown.
  const int gems = Player().PlayerBaseData->crystal;
  Slay(Enemies());
  ASSERT_TRUE(RunUntil([] { return CanSee("winBackObj"); }));
  EXPECT_EQ(ReadText("winBackTimeText"), "5");
  // Lets the pending requests finish first, so that the gems are already booked while the
  // countdown is still running.
  FinishRequests();
  EXPECT_GE(Player().PlayerBaseData->crystal, gems + 3 * 3 * 24) << "the win is paid at once, with the chests";
  // The countdown starts at 5, so the end is not due within 5.5 seconds but comes within the next
  // one.
  EXPECT_FALSE(RunUntil(HasEnded, 5.5f));
  EXPECT_TRUE(RunUntil(HasEnded, 1));
}

TEST_F(Field, MonstersStandGuardOnAFloorsEventsAndItsSavedOffersReturn) {
  StartEmpty();
  MiGongManager& master = Master();
  TempDataSave& run = ThisRun();
  run.huanJinSequenceList = {"1+9+2+11+25"};
  // Saved offers are kept by event number: event 16 must come back with 130 and 131, not with a
  // fresh draw.
  run.mapSkillStrList = {"15|120", "16|130+131"};
  // Exactly three places are offered, and the spawn uses them all up. That is why the second spawn
  // further down adds no enemies.
  master.spawnTransList = {PointAt({20, 0, 0}), PointAt({-20, 0, 0}), PointAt({0, 0, 20})};
  Map().SpawnHuanJinEvent("1001|2102+4+1");
  EXPECT_THAT(EventNumber(16).tempDateList, ElementsAre(130, 131));
  EXPECT_EQ(master.GetRandTransCount(), 0);
  const UnitList enemies = Enemies();
  ASSERT_THAT(enemies, SizeIs(12));
  EXPECT_TRUE(enemies[0]->isJingYing && !enemies[1]->isJingYing);
  EXPECT_LT(glm::distance(enemies[4]->Position(), EventNumber(16).EventObj()->Position()), 2.5f);
  EXPECT_THAT(Map().GetRewardMonId(), AnyOf(1001, 2002));

  // Turns the waiting guards aggressive.
  Map().SetAllEnemyFaKuang();
  EXPECT_TRUE(enemies[0]->isAggress);
  Map().SpawnHuanJinEvent("1001+4+1");
  EXPECT_THAT(Enemies(), SizeIs(12)) << "no point is left";
}

TEST_F(Field, EveryKindOfEventHasItsTemplateAndItsOffer) {
  StartEmpty();
  Object& point = PointAt({20, 0, 0});
  // Skills already offered are passed over, so the list is emptied to let the offers reach their
  // full size.
  ThisRun().occurSkillList.clear();
  for (const int kind : {3, 4, 5, 6, 7, 8, 9, 10, 14, 15, 16, 17, 18, 19, 20, 22, 24}) {
    Map().SpawnEventOfKind(point, MiGongEventType(kind));
    // Kinds not listed here must come without an offer.
    const std::map<int, size_t> offers{{3, 1}, {9, 3}, {15, 3}, {17, 3}, {24, 9}};
    EXPECT_THAT(EventNumber(Map().onlyEventId).tempDateList, SizeIs(offers.contains(kind) ? offers.at(kind) : 0))
        << kind;
  }
  Map().SpawnJingYingEventObj("1001|1002+4+1.5", point, JingYingGuai);
  const MiGongEvent& challenge = EventNumber(Map().onlyEventId);
  // The count 4 is shown as it stands in the text, while the 1.5 is shown as strength 3.
  EXPECT_EQ(challenge.pkDetailStr, "挑战队伍是" + Tables().GetBaseCreatureDataByID(1001)->Name + "，数量×4，强度3");
  EXPECT_THAT(challenge.rewardStr, StartsWith("1:20:"));

  const int registered = Map().onlyEventId;
  Map().SpawnEventStoryobj(Hero().Owner(), "Story", 3);
  RunSeconds(1.2f);
  // A story object takes no event number, so the shop spawned next gets the one that follows
  // `registered`.
  EXPECT_EQ(Map().onlyEventId, registered);
  Map().SpawnCastleShopEventobj(*Instantiate("Prefabs/Event/MoreSkillShop"), 5);
  EXPECT_THAT(EventNumber(registered + 1).tempDateList, SizeIs(5));
}

TEST_F(Field, ADuelsGoldIsSharedAndTheMirrorStandsWhereItsEventStood) {
  StartEmpty();
  Master().ShowEndEvent(11, false);
  // Read before the event is destroyed, as its object is gone afterwards.
  const Vec3 place = EventNumber(11).EventObj()->Position();
  Master().DestroyTempEventObj();
  RunFrames();
  Tables().GetBaseCreatureDataByID(1005)->Quality = 5;
  Master().SpawnSpecialPk(1005, 4);
  Master().SpawnMirrorPk();
  const UnitList enemies = Enemies();
  // Four from the duel and one mirror.
  ASSERT_THAT(enemies, SizeIs(5));
  EXPECT_EQ(enemies[0]->stoneReward, 22);
  for (const Ref<StatusC>& enemy : enemies) EXPECT_LT(glm::distance(enemy->Position(), place), 4);
}

TEST_F(Field, AnArenaOpponentCanComeAsABossWithHisTroops) {
  StartEmpty();
  TempDataSave& run = ThisRun();
  run.GoToPvpBattle({{Player().GetIPlayerHeroDict().at(102), Player().GetIPlayerHeroDict().at(103)},
                     {Player().GeBuduiDataById(1002)}},
                    9);
  // Must come before the spawning, which takes the troops from what is worked out here.
  run.CalPvpEnemyFormation(run.pvpHeroDataList);
  Object& point = PointAt({10, 0, 0});
  Map().SpawnPvpBoss(point);
  Map().SpawnPvpBossMonster({point});
  EXPECT_GT(run.pvpTroopDict.at(1002), 1);
  EXPECT_THAT(Enemies(), SizeIs(1 + run.pvpTroopDict.at(1002)));
  const StatusC& boss = *Factory().bossStatus;
  EXPECT_THAT(std::pair(boss.characterId, boss.curHp), Pair(102, boss.totalHData.Hp));
  EXPECT_TRUE(CanSee("BossUI"));
  // Nothing is checked after this; the five seconds let the boss and his troops act.
  RunSeconds(5);
}

TEST_F(Field, CastlesStandStillAndTheLuckyFindMore) {
  StartBossFloor("51|1");
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(1001);
  const auto make = [&] {
    return Ref(Factory().BaseSpawnOneMonster({20, 0, 0}, kUnturned, TempDataSave::GetUnitPrefab(row->Icon, row->ID),
                                             true, false, 1));
  };
  const Ref<StatusC> castle = make(), ally = make();
  Map().SetMiGongCastleData(row, *castle, 2.5f, "0");
  Map().SetMiGongAllyData(row, *ally, 2);
  // Hit points are scaled by 2.5 and cut to a whole number. Attack and speed are 0, so the castle
  // neither strikes nor walks.
  EXPECT_EQ(castle->baseHData.Hp, static_cast<int>(row->HP * 2.5f));
  EXPECT_THAT((std::array{castle->baseHData.Atk, castle->baseHData.Move}), Each(0));
  EXPECT_TRUE(ally->summonType == SummonType::Summon && ally->totalHData.Atk > 0);
  Map().ShowCastleDestory(castle->Position());

  const int gold = ThisRun().migongStone;
  // The two skills take effect in StartSkillSpawn: the first brings a chest, the second 50 stones.
  Hero().baseSkillAttr.xunbaozhe = 100;
  Hero().baseSkillAttr.caifushu = 50;
  Master().StartSkillSpawn();
  EXPECT_THAT(Map().allChestList, SizeIs(1));
  EXPECT_EQ(ThisRun().migongStone, gold + 50);

  for (int i = 0; i < 200; ++i)
    Instantiate(Map().rewardPrefab)->Get<RewardGenerator>()->GeneratorRewardThing("1:12:1", 2, false);
  // One in five of 200 is 40, and two pieces from each make about 80. The bounds leave room for
  // chance on both sides.
  EXPECT_THAT(FindComponents<AddItemC>().size(), AllOf(Gt(50), Lt(120))) << "one in five leaves two";
  RunSeconds(2.1f);
  EXPECT_THAT(FindComponents<RewardGenerator>(), IsEmpty());
}

TEST_F(Field, NoTreeStandsOnTheBoardOrWhereAnArmyLinesUp) {
  const Rec<Migong> level = Tables().GetMigongDataById(16);
  std::set<std::string> lands;
  while (lands.size() < 8) lands.insert(MiGongManager::GetRandMapName());
  // The loop counts in the table row itself, so each StartLevel below reads the next ObstacleId.
  for (level->ObstacleId = 1; level->ObstacleId <= 9; ++level->ObstacleId) {
    // Nine obstacle sets share eight lands: 1 to 7 take their own index, 8 takes index 0, and 9
    // meets index 1 again.
    level->MapName = *std::next(lands.begin(), level->ObstacleId % 8);
    StartLevel({16});
    const std::vector<Ref<Object>> trunks = FindTagged("Tree");
    ASSERT_THAT(trunks.size(), AllOf(Ge(6), Le(14)));
    for (const Ref<Object>& trunk : trunks) {
      EXPECT_EQ(static_cast<int>(trunk->Layer()), 11);
      EXPECT_GT(trunk->Position().x, 6);
      for (const char* area : {"LeftTop", "LeftCenter", "LeftBottom", "RightTop", "RightCenter", "RightBottom"}) {
        // Armies line up around these six points, so a trunk must keep at least 3 away from each.
        EXPECT_GE(glm::distance(trunk->Position(), FindObject(area)->Position()), 3) << level->ObstacleId << area;
      }
    }
    // The radius is so small that only the tree at this very place goes, and its neighbours stay.
    SpawnPlayerC::RemoveNearTree(trunks[0]->Position(), 0.5f);
    RunSeconds(1);
    EXPECT_THAT(FindTagged("Tree"), SizeIs(trunks.size() - 1));
  }
  Master().RandomMap();
  EXPECT_THAT(Master().GetAllSpawnTrans(), SizeIs(18));
  EXPECT_THAT(Master().monsPoolDict.at(8), testing::Contains(Master().GetRanDonMosId(12)));
}

}  // namespace
}  // namespace ember
