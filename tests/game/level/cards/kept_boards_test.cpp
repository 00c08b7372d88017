// Boards that outlive their level: the tower's save, and the arena's snapshot.
#include "engine/store/preferences.h"
#include "game/combat/skills/skill_window.h"
#include "game/core/preference_keys.h"
#include "game/data/text_forms.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/level/cards/board_save.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/play_card.h"
#include "game/level/cards/random_events.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"
#include "game/player/followers.h"
#include "game/player/player_data_controller.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/game/support/started_game.h"
#include "tests/play/level_player.h"
#include "tests/play/level_words.h"

namespace ember {
namespace {

using namespace testing;

// The same level id starts the run and continues it.
constexpr int kTower = 201;

// The army is chosen before the level starts. Leave and ComeBack go through the real save, so
// between the two a test can change the stored texts or the player's choices as if in the hall.
class InTheTower : public AtTheBoard {
 protected:
  InTheTower() {
    TakeArmy("101@20 1001@7 2001@1");
    SitDown({kTower});
  }

  static void SettleVisit() {
    LevelPlayer(PlayStyle::Plain).PlayUntil([] { return Game().IsInPhase(GamePhase::CardUsage); }, 20);
    // The round is completed twice on purpose: the second call must not count another year.
    Game().CompleteHuanJinEventRound();
    Game().CompleteHuanJinEventRound();
    AwaitPhase(GamePhase::CardUsage);
  }
  static void Leave() {
    Master().ExitLevel();
    // The level's manager and the loading screen both have to be gone before anything is changed
    // or started again.
    ASSERT_TRUE(RunUntil([] { return !GameManager::Instance && !IsScreenShown("LoadingPanel"); }));
  }
  static void ComeBack() {
    StartLevel({.id = kTower, .continuesRun = true});
    // Gives the restored level time to settle before it is compared.
    RunSeconds(3);
  }
  // A bond, a merged and taught troop, two buildings that have worked, buffs, and promised enemies.
  static void BuildUp() {
    Hand().ShowBattleCard("1+1001");
    // The card is read back from the hand, so that Lay gets the form that the hand has made of
    // 1001.
    const std::string spears = CardText(CardOf(*Hand().Cards().at(0)));
    // Pays for 4+8.
    Gold() = 100;
    for (const char* card : {spears.c_str(), spears.c_str(), "2+101", "2+102", "4+8", "4+10"}) Lay(card, 1, 2);
    // The troop has 101 and 102, so this third skill on the hero completes the bond across both.
    Lay("2+103", 2, 2);
    Lay("3+2", 1, 1);
    Lay("3+1", 1, 3);
    // The cell lies outside the open square and has to be won before it can take a building.
    Cell(0, 2).Win();
    for (int level = 1; level <= 2; ++level) Lay("3+12", 0, 2);
    // Gives the altar a gain of its own without a fight, which the save then has to carry.
    Cell(0, 2).building->Owner().Get<AltarBuilding>()->OnAllyDeath();
    RunSeconds(3);
    Game().EnterHuanJinShop();
    // One buff for a limited time, one without an end, one replacement of enemies and one boss, so
    // each kind of promise is in the save.
    Game().randomEventManager->DoSelect("3*1*0*1*0.2#3*0*0*2*0.1#4*1&1*1.3#5*3007*1.2");
    SettleVisit();
    // The farm's recruits get the buffs with the next refresh, which a restore is too.
    Game().randomEventManager->RefreshAllRandomEventBuffUnits();
  }
};

TEST_F(InTheTower, AVisitIsAYearAndNoOtherStopOpensMeanwhile) {
  const std::string hand = HandNow();
  // An unknown event is refused with one logged problem, and the shop can still be entered
  // afterwards.
  EXPECT_FALSE(Game().EnterHuanJinEvent(99));
  EXPECT_THAT(TakeProblems(), SizeIs(1));
  ASSERT_TRUE(Game().EnterHuanJinShop());
  // Comes too early, while the visit is still open: it must not end it, so the other stops stay
  // closed and the map hidden.
  Game().CompleteHuanJinEventRound();
  EXPECT_FALSE(Game().EnterHuanJinEvent(1) || Game().EnterHuanJinEnemyBattle() || Game().IsHuanJinMapVisible());
  SettleVisit();
  EXPECT_THAT(std::tuple(Game().Round(), Game().RealRound(), HandNow(), Game().IsHuanJinMapVisible()),
              FieldsAre(2, 2, hand, true));
}

TEST_F(InTheTower, ABuffForTheNextFightWaitsForIt) {
  // Follows the live value of the hero through the whole test.
  const int& percent = UnitOn(2, 2).randomEventBuffHData.Hp_P;
  // Two shop visits pass after the buff for one fight was given. They count as years, but must not
  // use it up: it still gives 20 in the fight and is gone after it.
  ASSERT_TRUE(Game().EnterHuanJinShop());
  Game().randomEventManager->DoSelect("3*1*0*1*0.2");
  SettleVisit();
  ASSERT_TRUE(Game().EnterHuanJinShop());
  SettleVisit();
  // The enemies have to be set before the battle is entered.
  Armies().SetHuanJinEnemyBattleData("1001+5", 1, false, false);
  ASSERT_TRUE(Game().EnterHuanJinEnemyBattle());
  Game().StartHuanJinEnemyBattle();
  BeginFight();
  EXPECT_EQ(percent, 20);
  EndFight();
  EXPECT_EQ(percent, 0);
}

TEST_F(InTheTower, TheRunComesBackAsItWasLeft) {
  BuildUp();
  // The second soldier gets gains that the others lack, so a save that kept one set of values for
  // the squad would be found out.
  StatusC& killer = *Cell(1, 2).Units.at(1);
  killer.geSongZheAtkAdd = 12;
  killer.killApAdd = 3;
  killer.CalculateStatus();
  const std::string board = BoardText();
  const std::vector<int> skills = Game().pools.AllSkills;
  const auto promised = [] {
    return std::pair(Armies().QueuedReplacements().size(), Armies().QueuedBossRules().size());
  };
  // Makes sure that both queues hold something, otherwise the comparison after the return would
  // prove little.
  ASSERT_THAT(promised(), Pair(1, 1));
  Leave();
  // The save consists of two texts, joined here to compare both at once.
  const auto texts = [] { return ThisRun().GetCardGameState() + ThisRun().boardRest; };
  const std::string saved = texts();
  ComeBack();
  EXPECT_EQ(BoardText(), board);
  EXPECT_EQ(Game().pools.AllSkills, skills);
  EXPECT_THAT(promised(), Pair(1, 1));
  EXPECT_TRUE(Game().IsHuanJinMapVisible());
  EXPECT_THAT(BoardFaults(), IsEmpty());
  // Saving the restored board must write the same texts again, so nothing may shift with repeated
  // leaving.
  CardGameSaveLoad::Save();
  EXPECT_EQ(texts(), saved);
}

TEST_F(InTheTower, WhatTheHeroHasGainedAndACardOnItsWayAreNotLostByLeaving) {
  // These gains are kept in the run, not on the unit; the checks at the end show that the restored
  // hero gets them back.
  ThisRun().skillHpAdd = 40;
  ThisRun().moFaJinAdd = 3;
  ThisRun().geSongZheAdd = 2;
  for (const char* skill : {"2+101", "2+102", "2+103"}) Lay(skill, 2, 2);
  // The level has to be left while the card is still travelling; no time may pass before Leave.
  ASSERT_TRUE(Game().skillGroupManager->IsCardOnItsWay());
  Leave();
  ComeBack();
  EXPECT_THAT(HandNow(), EndsWith("|2+601"));
  const StatusC& hero = UnitOn(2, 2);
  EXPECT_THAT(std::tuple(hero.buffHData.Hp, hero.killApAdd, hero.geSongZheAtkAdd), FieldsAre(40, 3, 2));
}

TEST_F(InTheTower, AHeroWhoHasRisenMeanwhileIsStrongerAndKeepsWhatBuildingsHaveGivenHim) {
  Lay("3+2", 1, 2);
  Game().EnterHuanJinShop();
  SettleVisit();
  // A copy, because the hero goes with the level. The building beside him has worked during the
  // visit, which the next line makes sure of.
  const BaseHData before = UnitOn(2, 2).baseHData;
  ASSERT_GT(before.Atk_P, 0);
  Leave();
  TakeArmy("101@40 1001@7 2001@1");
  ComeBack();
  // Health and attack follow the new level of 40, while the percentage from the building stays
  // exactly as it was.
  EXPECT_THAT(UnitOn(2, 2).baseHData,
              AllOf(Field(&BaseHData::Hp, Gt(before.Hp)), Field(&BaseHData::Atk, Gt(before.Atk)),
                    Field(&BaseHData::Atk_P, before.Atk_P)));
}

TEST_F(InTheTower, TheHeroComesBackWithTheSkillsWithWhichHeWasLeft) {
  const auto skills = [] {
    // Only the ids are compared, not the levels.
    std::vector<int> ids;
    for (const auto& [id, levels] : UnitOn(2, 2).skillWindow->mySkillDict) ids.push_back(id);
    return ids;
  };
  Lay("2+101", 2, 2);
  UnitOn(2, 2).skillWindow->RemoveSkill("501+1");  // as a rebirth that has been used
  const std::vector<int> before = skills();
  Leave();
  // A follower is gained and chosen in the hall; the returning hero must not pick up a skill from
  // it.
  GrantFollower(2);
  Player().PlayerBaseData->SuiChong = 2;
  ComeBack();
  EXPECT_EQ(skills(), before);
}

TEST_F(InTheTower, WhomItHasBeatenCountsOnceForMissions) {
  const auto counted = [] { return Player().GetFindOneEventData(OneEventEnums::killRewnuData)->Extend; };
  // Ten are counted when the stop is entered. The five beaten inside it are dropped, because the
  // stop starts over after the return.
  Factory().shaGuaiNum = 10;
  Game().EnterHuanJinShop();
  Factory().shaGuaiNum += 5;  // in a stop that begins again
  // Leaving twice must not count the same ten again.
  for (int times = 0; times < 2; ++times) {
    Leave();
    EXPECT_EQ(counted(), 10);
    ComeBack();
  }
  // Giving up adds the three that are now on the count: 10 + 3 = 13.
  Factory().shaGuaiNum = 3;
  Master().GiveUpLevel();
  EXPECT_EQ(counted(), 13);
}

TEST_F(InTheTower, TheRunDealsItsOwnCardsWhateverIsChosenInTheHallMeanwhile) {
  const auto pools = [] { return std::pair(Game().pools.troopFormation, Game().pools.activatedStratagemPoolIds); };
  const auto before = pools();
  Leave();
  // Both the troops and the stratagem pool are chosen anew, yet the run must keep the ones it
  // started with.
  TakeArmy("101@20 3001@1 4001@1");
  TempDataSave::SavePlayerStratagemPoolId(3);
  ComeBack();
  EXPECT_EQ(pools(), before);
}

TEST_F(InTheTower, ABargainLeftHalfwayIsNotKept) {
  // Leaving once first makes sure that the gold read below is what the save holds.
  Leave();
  ComeBack();
  const int gold = Gold();
  Hand().ShowBattleCard("1+1001");
  // The 50 gold come at once, but the card to give up still has to be chosen. Left at that point,
  // the run must fall back to the gold from before the bargain.
  Game().randomEventManager->DoSelect("1*50#6*-1");
  ASSERT_TRUE(RunUntil([] { return View().IsChoosingCards(); }));
  EXPECT_EQ(Gold(), gold + 50);
  Leave();
  ComeBack();
  EXPECT_EQ(Gold(), gold);
}

TEST_F(InTheTower, WithoutTheSecondTextTheFirstCountsAlone) {
  BuildUp();
  Hand().ShowBattleCard("");
  const int soldiers = Cell(1, 2).Units.size();
  Leave();
  const std::string key = PreferenceKey::SavedBoardRest(1);
  // Cuts the second text short, so it can no longer be read.
  Preferences::SetText(key, Preferences::GetText(key).substr(0, 100));
  ComeBack();
  EXPECT_THAT(TakeProblems(), SizeIs(1));
  // Cells, soldiers and the building's level come from the first text. The year does not: it
  // starts again at 1, although BuildUp has made a visit.
  EXPECT_THAT(std::tuple(HandNow(), Game().RealRound(), Cell(1, 2).Units.size(), Cell(0, 2).building->CurLevel),
              FieldsAre("", 1, soldiers, 2));
}

TEST_F(InTheTower, WithBothTextsDamagedTheHeroCardComes) {
  Leave();
  // With neither text readable the run begins anew, with an empty board and no map.
  Preferences::SetText(PreferenceKey::SavedBoard(1), "3;2");
  Preferences::SetText(PreferenceKey::SavedBoardRest(1), "{");
  ComeBack();
  EXPECT_EQ(HandNow(), "0+101");
  EXPECT_THAT(Armies().BoardUnits(), IsEmpty());
  EXPECT_FALSE(Game().IsHuanJinMapVisible());
}

TEST_F(InTheTower, ASaveOfAnotherPhaseResumesInTheShopWithoutItsBadCellsAndCards) {
  Leave();
  // Most of these cards and cells cannot stand: unknown ids, a second occupant for 2,2, the hero's
  // id as a troop, a cell off the board. Each is dropped with a logged problem while the rest is
  // still used, so the hero and the card 2+101 remain.
  Preferences::SetText(PreferenceKey::SavedBoard(1),
                       "3;7;6;1;2+101|1+9999|2+999|3+99@"
                       "2,2:H+101#2,2:T+1001+1+6+0+1#1,1:T+1999+1+6+0+1#1,2:T+101+1+6+0+1#1,3:B+3+2+2#9,9:E");
  ComeBack();
  EXPECT_THAT(TakeProblems(), SizeIs(7));
  EXPECT_THAT(Armies().BoardUnits(), SizeIs(1));
  EXPECT_THAT(std::tuple(PhaseName(), Game().CurPlayerHp(), Game().IsHuanJinMapVisible()), FieldsAre("shop", 3, true));
  LevelPlayer(PlayStyle::Plain).PlayUntil([] { return PhaseName() == "card"; }, 20);
  EXPECT_EQ(HandNow(), "2+101");
}

using ArenaBoard = AtTheBoard;

// Empty text stands for a snapshot that was never stored.
std::string StoredBoard() {
  const auto* stored = Player().GetFormationDatasDict().Find(kArenaSnapshot);
  return stored ? (*stored)->formation : "";
}

TEST_F(ArenaBoard, ASnapshotThatWasKeptAsideIsStoredAndStandsAgain) {
  SitDown();
  for (const char* card : {"1+1001", "1+1001", "2+101", "4+10"}) Lay(card, 1, 2);
  for (int level = 1; level <= 3; ++level) Lay("3+1", 1, 1);
  const std::string board = Game().BuildPvpFormationData();
  Game().CachePvpeFormationData();
  // With the kept snapshot cleared, saving has nothing to store and must say so.
  Game().ClearCachedPvpeFormationData();
  Game().SaveCachedPvpeFormationData();
  EXPECT_THAT(TakeProblems(), ElementsAre("没有可提交的战前PVP快照"));

  Game().CachePvpeFormationData();
  // Laid after the snapshot was taken. What is stored must be the kept board, without this troop.
  Lay("1+2001", 3, 3);
  Game().SaveCachedPvpeFormationData();
  EXPECT_EQ(StoredBoard(), board);
  // A malformed text is refused with one problem, and the stored board can still be restored after
  // it.
  EXPECT_FALSE(Game().RestorePvpDefenderFormation("PVPV3|"));
  EXPECT_THAT(TakeProblems(), SizeIs(1));
  EXPECT_TRUE(Game().RestorePvpDefenderTest());
  // Building the text again from the restored board must give the same one, so the troop on 3,3 is
  // gone as well.
  EXPECT_EQ(Game().BuildPvpFormationData(), board);
  EXPECT_THAT(BoardFaults(), IsEmpty());
}

}  // namespace
}  // namespace ember
