// The order of a level's phases, its time, its hearts and its stars.
#include "engine/base/text.h"
#include "engine/draw/figure/animator.h"
#include "engine/time/clock.h"
#include "engine/ui/label.h"
#include "game/combat/hero/example_actor.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/three_star_conditions.h"
#include "game/level/cards/board_camera.h"
#include "game/level/cards/play_card.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/game/support/started_game.h"
#include "tests/play/level_player.h"

namespace ember {
namespace {

using namespace testing;
using Years = AtTheBoard;

// Plays to the end and wins each fight at once. `entered` is called with each new phase.
void RushThrough(const std::function<void(std::string_view)>& entered) {
  LevelPlayer player(PlayStyle::Plain);
  while (!HasLevelEnded()) {
    // The phase is remembered before `entered` runs. If the callback itself lets the phase pass,
    // the wait below is over at once.
    const std::string_view phase = PhaseName();
    entered(phase);
    if (phase != "battle") {
      player.PlayUntil([&] { return PhaseName() != phase; }, 60);
      continue;
    }
    // The fight is decided here, but the phase lasts a little longer, so the player waits until it
    // is left.
    EndFight();
    player.PlayUntil([] { return PhaseName() != "battle"; }, 60);
  }
}

std::string PhasesOf(const LevelWish& level) {
  SitDown(level);
  std::string phases;
  RushThrough([&](std::string_view phase) {
    // Only a battle adds its year and a comma, so each group in the result is one year, such as
    // "reward card battle 2, ".
    phases += fmt::format("{}{}", phase, phase == "battle" ? fmt::format(" {}, ", Game().RealRound()) : " ");
  });
  return phases;
}

TEST_F(Years, EachKindOpensWithItsOwnPhase) {
  EXPECT_EQ(PhasesOf({16}),
            "card battle 1, event card battle 2, reward card battle 3, expand reward card battle 4, "
            "shop card battle 5, event card battle 6, reward card battle 7, plan reward card battle 8, "
            "reward card battle 9, reward card battle 10, ");
  EXPECT_THAT(Board().GetActiveGrids(), SizeIs(10));
  EXPECT_THAT(Game().pools.activatedStratagemPoolIds, SizeIs(2));
}

TEST_F(Years, AFirstExpansionComesBetweenTwoCardPhases) {
  // As the first year, 12 puts its expansion after a card phase and deals again. Later in a level
  // the expansion opens the year, as in the fourth year of the test above.
  EXPECT_EQ(PhasesOf({.years = "12|1"}), "card expand reward card battle 1, reward card battle 2, ");
}

TEST_F(Years, AFirstShopGivesNoReward) { EXPECT_EQ(PhasesOf({.years = "11"}), "card shop card battle 1, "); }

// The deal would replace it.
TEST_F(Years, TheCardOfABondThatTheHeroBringsComesAfterTheFirstDeal) {
  // The row is changed before the level starts, so that skill 501 alone completes the bond.
  const Rec<SkillGroup> bond = Tables().GetSkillGroupData(1);
  bond->SkillChild = "501";
  bond->SkillNum = 1;
  SitDown();
  // Right after sitting down the hand holds just the three dealt cards. The bond's card joins at
  // the end once the deal is over.
  EXPECT_EQ(Game().hand.Count(), 3);
  RunSeconds(3);
  EXPECT_THAT(HandNow(), EndsWith(fmt::format("|2+{}", bond->DoSkill)));
}

TEST_F(Years, AnEntryThatIsNoNumberIsAPlainYear) {
  EXPECT_EQ(PhasesOf({.years = "1|x"}), "card battle 1, reward card battle 2, ");
  EXPECT_THAT(TakeProblems(), SizeIs(1));
}

TEST_F(Years, AYearPaysOnceAndPutsEverybodyBack) {
  SitDown({.years = "1|1"});
  Lay("1+1001", 3, 2);
  const int gold = Gold();
  BeginFight();
  UnitOn(3, 2).Death();
  UnitOn(2, 2).ReduceHp(100);
  RunSeconds(1);
  // Taken while the enemies still live: a fallen soldier and a wounded hero must bring no gold.
  const int spoils = Gold() - gold;
  // The loop runs over a copy, so deaths that change allRightUnits cannot upset it.
  for (const Ref<StatusC>& enemy : UnitList(Battle().allRightUnits)) enemy->Death();
  RunFrames(30);
  EXPECT_EQ(UnitOn(2, 2).animator->CurrentClip(), "cheer");
  // Read after the enemies' deaths, so the 10 gold expected below are what the end of the fight
  // pays, apart from anything the kills gave.
  const int before = Gold();
  AwaitPhase(GamePhase::RewardCard);
  EXPECT_EQ(UnitOn(2, 2).animator->CurrentClip(), "idle");
  // The two counters differ at this point: RealRound is 2 while Round is already 3.
  EXPECT_THAT(std::tuple(Game().RealRound(), Game().Round(), Gold() - before, spoils), FieldsAre(2, 3, 10, 0));
  EXPECT_THAT(BoardFaults(), IsEmpty());
  RunSeconds(1.1f);
  EXPECT_EQ(Game().cameraManager->Owner().Position(), Game().cameraManager->StartPosition);
}

TEST_F(Years, ASpellIsReadyAndTheChosenSpeedKeptInTheNextFightAndTheNextLevel) {
  SitDown({.years = "1|1"});
  Game().SetGameSpeed(2);
  BeginFight();
  // A cooldown of 1000 would outlast the fight by far, so the 0 below can only come from a reset.
  Battle().exActor->SetCooldown(0, 1000);
  EndFight();
  EXPECT_EQ(Battle().exActor->Cooldown(0), 0);
  Master().GiveUpLevel();
  // The old level's manager and the loading panel must both be gone before the next SitDown, or it
  // could meet the level that is being left.
  ASSERT_TRUE(RunUntil([] { return !GameManager::Instance && !IsScreenShown("LoadingPanel"); }));
  SitDown();
  // SetGameSpeed is not called for this second level; the 2 is carried over from the first.
  EXPECT_EQ(Clock::Scale(), 2);
}

TEST_F(Years, OneLostFightCostsAllHearts) {
  SitDown();
  std::vector<int> told;
  Game().ChangePlayerHpEvent.Add([&](int hearts) { told.push_back(hearts); });
  Game().RestorePlayerHp(7);
  Game().ChangePlayerHp(5);
  BeginFight();
  EndFight(BattleTeam::BlueTeam);
  // Neither the 7 nor the 5 lifts the hearts above 3. The listener hears of a 3, and then of the 0
  // that the lost fight leaves.
  EXPECT_THAT(told, ElementsAre(3, 0));
  EXPECT_TRUE(HasLevelEnded());
  EXPECT_FALSE(Master().IsWon());
}

TEST_F(Years, WhenBothSidesDieAMiddleYearGoesOnAndTheLastIsLost) {
  SitDown({.years = "1|1"});
  const auto allDie = [] {
    BeginFight();
    for (const Ref<StatusC>& unit : Battle().ListedUnits()) unit->Death();
    EndFight();
  };
  allDie();
  EXPECT_EQ(Game().CurPlayerHp(), 3);
  // The middle year goes on to a reward, which must be left before the next fight can begin.
  LevelPlayer(PlayStyle::Plain).PlayUntil([] { return PhaseName() != "reward"; }, 10);
  allDie();
  EXPECT_TRUE(HasLevelEnded());
  EXPECT_FALSE(Master().IsWon());
}

TEST_F(Years, AFightWaitsForTheLastOfASideToRiseAgain) {
  SitDown();
  BeginFight();
  for (const BattleTeam side : {BattleTeam::BlueTeam, BattleTeam::RedTeam}) {
    // A copy, so taking the last unit off it leaves the battle's own list as it is.
    UnitList others = Battle().UnitsOf(side);
    StatusC& last = *others.back();
    others.pop_back();
    for (const Ref<StatusC>& unit : others) unit->Death();
    // Set before Death, so that the whole side is down for a moment but one of it will rise. The
    // battle must not be decided in that gap, for either side.
    last.baseSkillAttr.chongsheng = 60;
    last.Death();
    RunSeconds(2);
    EXPECT_FALSE(last.isDead) << TagOf(side);
    EXPECT_EQ(PhaseName(), "battle");
  }
  EXPECT_TRUE(RunUntil([] { return PhaseName() != "battle"; }, 15)) << "they fight on";
}

TEST_F(Years, APauseStopsEveryPhaseAndBringsTheSpeedBack) {
  SitDown({.years = "1|5|11|12|6"});
  // A speed of 1.5 is asked for, yet the scale that has to come back after each pause is 2.
  Game().SetGameSpeed(1.5f);
  RushThrough([](std::string_view phase) {
    Game().PauseGame();
    const double time = Clock::Time();
    // Frames still run here while Clock::Time stands still. The expansion is watched for 3.5
    // seconds, the other phases for half a second.
    RunSeconds(phase == "expand" ? 3.5f : 0.5f);
    // An emptied hand ends the card phase without waiting.
    EXPECT_THAT(PhaseName(), AnyOf(phase, phase == "card" ? "battle" : phase));
    EXPECT_EQ(Clock::Time(), time) << phase;
    Game().ContinueGame();
    EXPECT_EQ(Clock::Scale(), 2) << phase;
  });
}

TEST_F(Years, TheYearsTextsFloatAtNormalSpeedAndWaitOutAPause) {
  SitDown();
  Game().SetGameSpeed(2);
  Lay("3+7", 1, 1);
  Hand().ShowBattleCard("");
  AwaitPhase(GamePhase::Battle);
  RunFrames(5);
  // The chosen speed is 2, but the scale is held at 1 while the texts float.
  EXPECT_EQ(Clock::Scale(), 1);
  Game().PauseGame();
  // Longer than the 1.5 seconds after which the speed is back below. If the texts ran on during
  // the pause, the scale after it would already be 2.
  RunSeconds(3);
  EXPECT_EQ(Clock::Scale(), 0);
  Game().ContinueGame();
  RunFrames(5);
  EXPECT_EQ(Clock::Scale(), 1);
  RunSeconds(1.5f);
  EXPECT_EQ(Clock::Scale(), 2);
}

TEST_F(Years, GoalsCountWhatThePlayerHasDone) {
  SitDown();
  // Finds a count through a yes-or-no question by raising the target until it is no longer met.
  // With six soldiers the targets 1 to 6 are met and 7 is not, so the answer is 6.
  const auto valueOf = [](int type) {
    int value = 0;
    while (Game().IsThreeStarConditionMet(type, value + 1)) ++value;
    return value;
  };
  Lay("1+1001", 3, 2);
  for (const char* skill : {"2+101", "2+101", "2+131"}) Lay(skill, 2, 2);
  Lay("2+124", 3, 2);
  // Set by hand just before the card that spends it, which explains the 30 among the values.
  Gold() = 30;
  Lay("4+8", 3, 2);
  std::vector<int> values;
  for (int type = kSoldiersGoal; type <= kFarmingGoal; ++type) values.push_back(valueOf(type));
  EXPECT_THAT(values, ElementsAre(6, 2, 1, 0, 30, 0, 0, 0, 1));

  BeginFight();
  UnitOn(2, 2).Death();
  UnitOn(3, 2).Death();
  RunSeconds(0.2f);
  EXPECT_FALSE(Game().twoStarConditionProgress.isMet);
  // The deaths take nothing from what was counted: the goal of eight soldiers still stands at 6,
  // as before the fight.
  EXPECT_EQ(Game().threeStarConditionProgress, (ThreeStarConditionProgress{true, kSoldiersGoal, 8, 6, false}));
}

TEST_F(Years, AGoalThatNamesAPoolIsMetByBeginningWithIt) {
  SitDown();
  for (int goal = kMilitaryGoal; goal <= kFarmingGoal; ++goal) {
    // A single entry here sets the goal of the second star. It and the pool must be in place
    // before the progress is initialized anew.
    ThisLevel()->ThreeStar = std::to_string(goal);
    for (const auto& [pool, cards] : Tables().GetStratagemsPoolDicByPoolId()) {
      ThisRun().CurStratagemPoolId = pool;
      Game().InitializeThreeStarConditionProgress();
      const std::string text = TopBar().threeStarConditions_->threeStarConditionUi2->StarConditionContent->Text();
      // The expected answer comes from the text on screen: the goal is met exactly when that text
      // names the pool. So there is no second table of goals and pools to keep in step.
      EXPECT_EQ(Game().twoStarConditionProgress.isMet, Contains(text, cards[0]->PoolName)) << text << " " << pool;
    }
  }
}

TEST_F(Years, ADungeonHasItsOwnPoolAndValuesAndCountsNoStars) {
  SitDown({401});
  EXPECT_THAT(Game().pools.activatedStratagemPoolIds, ElementsAre(PlayMode() - 2));
  Lay("1+1001", 3, 2);
  Gold() = 30;
  Lay("4+8", 3, 2);
  // The card takes all 30 gold here as well.
  EXPECT_EQ(Gold(), 0);
  EXPECT_EQ(UnitOn(3, 2).zhonJinTouRuPer, 15);
  EXPECT_FALSE(Game().firstStarConditionProgress.isConfigured);
  EXPECT_TRUE(Game().IsThreeStarConditionMet(kHeroLivesGoal, 0));
  // Not met even for a target of 0, although 30 gold have just been spent: nothing is counted in a
  // dungeon, while the hero's life is still judged.
  EXPECT_FALSE(Game().IsThreeStarConditionMet(kGoldSpentGoal, 0));
}

}  // namespace
}  // namespace ember
