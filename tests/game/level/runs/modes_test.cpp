// Every mode from its start to the way home.
#include <csignal>

#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/object/scene.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "game/core/preference_keys.h"
#include "game/data/text_forms.h"
#include "game/hud/hud_parts.h"
#include "game/hud/migong_ui.h"
#include "game/hud/result/game_over_screen.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/level_entry.h"
#include "game/player/requests/asking.h"
#include "game/records/service/base_record.h"
#include "game/records/service/record_store.h"
#include "tests/game/level/runs/on_a_run.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/peer.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/level_player.h"
#include "tests/play/level_words.h"

namespace ember {
namespace {

using namespace testing;
using Ways = OnARun;

// Read through the player's live record, so a test that compares before and after has to keep the
// number itself.
int Money() { return Player().PlayerBaseData->money; }
int Tickets() { return Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum)->Extend; }

// Of all daily modes together.
int AttemptsUsed() {
  const Rec<PlayerOneEventData> left = Player().GetFindOneEventData(OneEventEnums::HuodongData);
  int used = 0;
  // An entry counts down from 2 as attempts are spent, so "2|1|2" gives 0 + 1 + 0 = 1. A missing
  // record is read as an empty text.
  for (const int attempts : ParseInts(left ? left->EventStr : "", '|')) used += 2 - attempts;
  return used;
}

// The base is a copy, so the changed field reaches the game only through the Set and the
// TakeWholeBase that follow. StoreNextLevel must run before the level starts, since a win is then
// measured against this stored progress.
void StoreNextLevel(int PlayerBaseInfo::* field, int level) {
  auto base = DataCacheComponent::Get<PlayerBaseInfo>();
  base.*field = level;
  DataCacheComponent::Set(base);
  TakeWholeBase(*WholeBase(base));
}

// The buttons of GiveupPanel can be tapped only once the pause button has opened it, hence the
// short wait between the two taps.
void Pause(std::string_view button) {
  TapWidget("ParuseGame_Btn");
  RunSeconds(0.3f);
  TapWidget(fmt::format("GiveupPanel/{}", button));
}

// What one mode is expected to cost, to pay and to open afterwards. The defaults describe a mode
// that takes no ticket and no attempt, pays nothing for giving up and keeps no progress.
struct Mode {
  int level;
  const char* home;
  int ticketsOfAWin = 0, attemptsOfAWin = 0;
  bool paysForGivingUp = false;
  // The field of the base that holds the progress of this mode. Null means there is none, and
  // IsWonAndLeadsHome then neither prepares nor checks it.
  int PlayerBaseInfo::* nextLevel = nullptr;
};
// GoogleTest finds this by its name and uses it to show the parameter, so a failure names the
// level and not the raw bytes of the struct.
void PrintTo(const Mode& mode, std::ostream* out) { *out << mode.level; }

// Levels 401 to 701 cost a ticket and those from 801 on an attempt, in both cases for a win. Only
// 201, 301 and 801 pay whoever gives up. A new mode needs just a row here to go through every test
// of EachMode.
const Mode kModes[] = {
    {12, "MainPanel", 0, 0, false, &PlayerBaseInfo::pveMaxLevel},
    {201, "WanfaPanel", 0, 0, true, &PlayerBaseInfo::WujinPataMaxLevel},
    {301, "WanfaPanel", 0, 0, true, &PlayerBaseInfo::WujinShouhuMaxLevel},
    {401, "WanfaPanel", 1, 0, false, &PlayerBaseInfo::BattleMoneyMaxLevel},
    {501, "WanfaPanel", 1, 0, false, &PlayerBaseInfo::BattleSkillMaxLevel},
    {601, "WanfaPanel", 1, 0, false, &PlayerBaseInfo::BattleExpMaxLevel},
    {701, "WanfaPanel", 1, 0, false, &PlayerBaseInfo::BattleEquipMaxLevel},
    {801, "HuodongPanel", 0, 1, true},
    {901, "HuodongPanel", 0, 1},
    {931, "HuodongPanel", 0, 1},
    {941, "HuodongPanel", 0, 1},
};

// The home screen is closed first, because the button of the hub lies behind it. TapWidget throws
// when a widget cannot be pressed, so this also proves that no other panel still covers the hub.
void ExpectHomeAndTheHubBehindIt(const Mode& mode) {
  EXPECT_TRUE(IsScreenShown(mode.home));
  TapFirstOf({"CloseBtn"});
  RunSeconds(0.5f);
  EXPECT_NO_THROW(TapWidget("migongBtn"));
}

// Each row of kModes gets a fixture of its own, and with it a fresh login, so what one mode spends
// or earns does not reach the next.
class EachMode : public OnARun, public WithParamInterface<Mode> {};
INSTANTIATE_TEST_SUITE_P(, EachMode, ValuesIn(kModes));

TEST_P(EachMode, IsGivenUpOnceAndLeadsHome) {
  const Mode& mode = GetParam();
  StartLevel({mode.level});
  RunSeconds(2);
  const int money = Money(), tickets = Tickets();
  // The reward for giving up depends on how far the run got, so progress is set by hand instead of
  // being played.
  Master().wujinLevel = 3;
  Pause("fangqi_Button");
  // If the manager still stands after the button, giving up is asked for a second time. The checks
  // of money and attempts below then show that this pays and costs nothing more.
  if (MiGongManager::Instance) Master().GiveUpLevel();
  AwaitHall();

  // The tower does not go by the wujinLevel set above: with no floor climbed, its reward is that
  // of stage 1.
  const int stages = mode.level == 201 ? 1 : 3;
  int earned = 0;
  for (const RewardEntry& reward :
       ParseRewardList(mode.paysForGivingUp ? Tables().GetHuanJingOrShouhuAwardByLevel(mode.level, stages) : "")) {
    // Rewards of other kinds are left out, as Money() shows nothing but gold.
    if (reward.type == RewardType::Item && reward.id == kGold) earned += reward.count;
  }
  EXPECT_EQ(Money(), money + earned);
  RunSeconds(0.5f);
  // One tap does two things: its answer tells whether the reward panel was there, which must hold
  // just for the modes that pay, and it closes the panel, which would otherwise cover the home
  // screen.
  EXPECT_EQ(TapFirstOf({"GetAwardPanel/maskBtn"}), mode.paysForGivingUp);
  EXPECT_EQ(Tickets(), tickets);
  // The comparison yields 1 for level 801 and 0 for the rest: 801 spends its attempt even when
  // given up, while 901, 931 and 941 spend theirs only on a win.
  EXPECT_EQ(AttemptsUsed(), mode.level == 801);
  // Zero means that no run is kept for continuing.
  EXPECT_EQ(Preferences::GetInt("1MigongId"), 0);
  ExpectHomeAndTheHubBehindIt(mode);
  EXPECT_FALSE(IsScreenShown("GameFightPanel"));
  EXPECT_EQ(Clock::Scale(), 1);
}

// Unlike the test above, wujinLevel is left as the start made it, so there is nothing to pay and
// the panel must stay away, not open empty.
TEST_F(Ways, AGuardWarLeftInItsFirstYearShowsNoEmptyReward) {
  StartLevel({301});
  RunSeconds(2);
  Pause("fangqi_Button");
  AwaitHall();
  RunSeconds(0.5f);
  EXPECT_FALSE(IsScreenShown("GetAwardPanel"));
}

TEST_F(Ways, EveryKillOfAnEndlessRunCountsOnceHoweverItEndsButFindsNeedAWin) {
  const auto kills = [] {
    const Rec<PlayerOneEventData> counted = Player().GetFindOneEventData(OneEventEnums::killRewnuData);
    // The record may not exist before the first kill is counted, and that reads as 0.
    return counted ? counted->Extend : 0;
  };
  int expected = kills();
  // Each level adds 10 kills at the restart and 5 at the loss, so expected grows by 30 over both.
  // It is carried along and not read anew, so a kill counted twice would show in every later
  // check.
  for (const int level : {301, 801}) {
    StartLevel({level});
    Factory().shaGuaiNum = 10;
    // Gold found in the run, which a restart must not pay: the money is compared again after it.
    ThisRun().outCoin = 100;
    const int money = Money();
    Master().RestartLevel();
    AwaitLevel();
    FinishRequests();
    EXPECT_EQ(kills(), expected += 10);
    EXPECT_EQ(Money(), money);
    Factory().shaGuaiNum = 5;
    Master().EndLevel(false);
    // The loss has already counted the 5 kills, so giving up right after it must not add them
    // again.
    Master().GiveUpLevel();
    AwaitHall();
    EXPECT_EQ(kills(), expected += 5);
  }
}

// The levels are cut short, and the real rules win them.
TEST_P(EachMode, IsWonAndLeadsHome) {
  const Mode& mode = GetParam();
  const Rec<Migong> level = Tables().GetMigongDataById(mode.level);
  // The row belongs to the table that the game reads, so the change must come before StartLevel.
  // For 801 this number is the count of waves, as a DiffcultId of 7 makes seven of them in the
  // test of the endless field.
  if (mode.level == 201 || mode.level == 301 || mode.level == 801) level->DiffcultId = 2;
  if (mode.level == 301) level->BossLib = "3208+0.3", level->BossMonster = "3005+2+1+0.3";
  // Progress is put exactly at this level, so that the win has to move it on to the NextLevel of
  // the row.
  if (mode.nextLevel) StoreNextLevel(mode.nextLevel, mode.level);
  StartLevel({.id = mode.level, .years = "1|1"});
  // A copy on purpose: the record behind the pointer changes during the run, and a reference would
  // compare it with itself.
  const PlayerBaseData before = *Player().PlayerBaseData;
  const int tickets = Tickets();
  const size_t pieces = Player().ReturePlayerItemList().size();
  LevelPlayer(PlayStyle::Keen).PlayUntil(HasLevelEnded, 3600);
  RunSeconds(1);
  // An assertion and not an expectation, because pressing through a result that never came would
  // only hide the real failure, a level not ended within the limit of PlayUntil.
  ASSERT_TRUE(CanSee("couniteBtn"));
  PressThroughResult();
  AwaitHall();

  const PlayerBaseData& now = *Player().PlayerBaseData;
  // The modes pay in different goods, so growth in any one of gold, crystals, skill points,
  // experience, pieces or troops is enough.
  EXPECT_TRUE(now.money > before.money || now.crystal > before.crystal || now.skillPoint > before.skillPoint ||
              now.ExpGoin > before.ExpGoin || Player().ReturePlayerItemList().size() > pieces ||
              Player().GeBuduiDataById(1001)->buduiNum > 200);
  if (mode.nextLevel) EXPECT_EQ(DataCacheComponent::Get<PlayerBaseInfo>().*mode.nextLevel, level->NextLevel);
  EXPECT_EQ(Tickets(), tickets - mode.ticketsOfAWin);
  EXPECT_EQ(AttemptsUsed(), mode.attemptsOfAWin);
  ExpectHomeAndTheHubBehindIt(mode);
}

// Whenever the presses have led out of the level, it is started again.
void PressAtRandomAndLeave(int seed, const std::function<void()>& start) {
  // The caller's seed fixes the row of points, so a failing run can be repeated with the same
  // presses.
  Dice dice(seed);
  const auto somewhere = [&] { return CanvasSize() * Vec2{dice.Float(0, 1), dice.Float(0, 1)}; };
  LevelPlayer player(PlayStyle::Plain);
  for (int press = 0; press < (IsLongRun() ? 1000 : 150); ++press) {
    // Presses during loading would be lost, so the scene is awaited first. Only then is it clear
    // whether the presses led out of the level and start is needed.
    if (!MiGongManager::Instance || IsScreenShown("LoadingPanel")) {
      AwaitAnyScene();
      if (!MiGongManager::Instance) start();
    }
    const Vec2 point = somewhere();
    // Every fourth press, beginning with the first, is a drag between two random points, the
    // others are taps. The step of the player after each keeps the run moving into new phases.
    press % 4 == 0 ? DragPointer(point, somewhere(), 20) : TapPoint(point);
    player.Step();
  }
  // The comma makes each round wait for a scene before it asks for the manager, so the answer is
  // not taken in the middle of loading.
  for (int tries = 0; AwaitAnyScene(), MiGongManager::Instance; ++tries) {
    ASSERT_LT(tries, 300) << "no way out in the phase " << PhaseName();
    // Open panels go first, since they may cover the pause button. After each one closed the round
    // begins anew, as another may lie beneath.
    if (TapFirstOf({"CloseBtn", "ClosePanel", "CloseShopBtn", "CloseShow"})) continue;
    if (HasLevelEnded()) {
      PressThroughResult();
    } else if (!TapFirstOf({"GiveupPanel/fangqi_Button", "ParuseGame_Btn"})) {
      player.Step();
    }
  }
  AwaitHall();
  EXPECT_EQ(Clock::Scale(), 1);
}

TEST_P(EachMode, CanBeLeftAfterRandomPresses) {
  // The level doubles as the seed, so every mode meets other points.
  PressAtRandomAndLeave(GetParam().level, [] { StartLevel({GetParam().level}); });
}

TEST_F(Ways, TheArenaCanBeLeftAfterRandomPresses) {
  SwitchOnPeer();
  JoinPeersArena();
  GivePlayerABoard();
  Tables().GetMigongDataById(kArenaDrillLevel)->LevelType = WanFaType::PvpFormation;  // the mode that StartLevel takes
  PressAtRandomAndLeave(WanFaType::PvpFormation, [] { StartLevel({kArenaDrillLevel}); });
  // The defender and his army are set inside the routine, because it runs again after every exit
  // from the level, and each new fight needs them before StartLevel.
  PressAtRandomAndLeave(WanFaType::PvpZhanGuo, [] {
    Preferences::SetText(PreferenceKey::kArenaDefender, std::to_string(kWeakNeighbour));
    ThisRun().GoToPvpBattle({.Formation3 = ThePeer().armies[kWeakNeighbour]->formation3}, 10);
    StartLevel({kArenaAttackLevel});
  });
}

// The stall of a shop year has no pause button.
TEST_F(Ways, ARestartInAnyPhaseLeavesNothingOfTheOldRunAndCostsNothing) {
  const PlayerBaseData before = *Player().PlayerBaseData;
  StartLevel({.id = 16, .years = "1|5|11|12|6|1"});
  RunSeconds(1);
  // Taken after one second of the untouched run, and every restart below is looked at after the
  // same second, so that the two texts can be equal.
  const std::string fresh = BoardText();
  // Each round begins at the first year again, since the one before ended in a restart. The years
  // of the run are chosen so that all these phases come up.
  for (const std::string_view phase : {"card", "battle", "reward", "event", "expand", "plan"}) {
    SCOPED_TRACE(phase);
    LevelPlayer(PlayStyle::Plain).PlayUntil([&] { return PhaseName() == phase; }, 600);
    RunSeconds(0.2f);
    Pause("Chonglai_Button");
    AwaitLevel();
    RunSeconds(1);
    EXPECT_EQ(BoardText(), fresh);
    EXPECT_THAT(Enemies().size() + Allies().size(), 0);
    EXPECT_EQ(Clock::Scale(), 1);
  }
  Pause("fangqi_Button");
  AwaitHall();
  // Six restarts and the final exit together must leave money and energy as they were before the
  // first start.
  EXPECT_THAT(std::pair(Money(), Player().PlayerBaseData->energy), Pair(before.money, before.energy));
}

// The old scene stands for a moment behind the loading screen.
TEST_F(Ways, ALevelThatIsStartedAnewIsNotWonMeanwhile) {
  StartField({931});
  Hud().AgainClicked();
  // The enemies die after the new start is asked for but before the new scene stands. Level 931
  // spends an attempt on a win, so a count of 0 proves that the old scene won nothing.
  Slay(Enemies());
  AwaitLevel();
  EXPECT_EQ(AttemptsUsed(), 0);
}

// Sets the speed again in every frame and has no end of its own. It stops only when its owner
// does.
Routine Hurry() {
  for (;; co_await NextFrame()) Clock::SetScale(2);
}

TEST_F(Ways, ALevelThatIsLeftSetsTheSpeedOfTimeNoMore) {
  StartLevel({12});
  // The routine belongs to the game of this level. If it outlived the level, the scale in the hall
  // would be 2 again one frame after any reset.
  Game().StartRoutine(Hurry());
  Master().GiveUpLevel();
  AwaitHall();
  EXPECT_EQ(Clock::Scale(), 1);
}

TEST_F(Ways, ALevelThatCannotStartTellsWhyAndLeadsHome) {
  const auto refusal = [this](const LevelChoice& choice, std::string_view reason) {
    const int money = Money();
    EnterLevel(choice);
    EXPECT_TRUE(RunUntil([&] { return CanSee("TipsPanel") && ReadText("TipsPanel") == reason; })) << reason;
    AwaitHall();
    EXPECT_TRUE(CanSee("TipsPanel")) << "the reason outlasts the loading screen";
    // Taking the problem from the log is needed as well as checked, because the fixture fails a
    // test that leaves a warning there.
    EXPECT_THAT(TakeProblems(), testing::Contains(HasSubstr(reason)));
    EXPECT_EQ(Money(), money);
    EXPECT_FALSE(IsScreenShown("GetAwardPanel"));
    // Gives the tip time to go. The first two refusals share one text, so a tip still standing
    // would answer for the second.
    RunSeconds(2);
  };
  refusal({WanFaType::Normal, 9999}, "暂未开放");
  EXPECT_TRUE(IsScreenShown("MainPanel"));
  refusal({WanFaType::WuJing, 9999}, "暂未开放");

  const Rec<PlayerFormationData> main = Player().GetFormationDatasDict().at(kMainFormation);
  // The arena gets a copy of the sound main formation, so the only text that cannot be read is the
  // Formation3 of the opponent below.
  Player().AddPlayerFormationDataServer({New(PlayerFormationData{kArenaFormation, main->formation})});
  FinishRequests();
  ThisRun().GoToPvpBattle({.heroList = {Player().GetIPlayerHeroDict().at(102)}, .Formation3 = "{damaged"}, 10);
  refusal({WanFaType::PvpZhanGuo, kArenaAttackLevel}, "阵容数据无法读取");
  EXPECT_TRUE(IsScreenShown("PVPPanel"));

  Player().GetFormationDatasDict().at(kMainFormation)->formation = "0+0+0|0+0+0|";
  refusal({WanFaType::HuanJin, 201}, "请先编队");
  // A refused tower must not be left behind as a run to continue.
  EXPECT_EQ(Preferences::GetInt("1MigongId"), 0);
}

TEST_F(Ways, AHeroWithoutTroopsCanPlay) {
  TakeArmy("101@50");
  for (const int level : {12, 901}) {
    StartLevel({.id = level, .years = "1|1"});
    LevelPlayer(PlayStyle::Plain).PlayUntil(HasLevelEnded, 600);
    // Goes home whichever way the level ended, since this test asks only that it can be played to
    // an end.
    Master().GiveUpLevel();
    AwaitHall();
  }
}

void ClimbTo(int floor) {
  // migongFloor counts from 0 and the argument from 1, so floor 3 is reached at migongFloor 2. The
  // map must be visible too, as the floor alone says nothing of a fight still open on it.
  const auto stands = [&] { return Game().IsHuanJinMapVisible() && ThisRun().migongFloor + 1 == floor; };
  LevelPlayer(PlayStyle::Keen).PlayUntil(stands, 1200);
  RunSeconds(0.5f);
}

// Who stands where, without his values.
std::vector<std::string> ArmyAndGold() {
  std::vector<std::string> lines = Split(BoardText(), '\n');
  // Keeps what stands before the first colon. A line without one stays whole, because find then
  // gives npos and substr takes everything.
  for (std::string& line : lines) line = line.substr(0, line.find(':'));
  return lines;
}

TEST_F(Ways, TheTowerIsLeftAndContinuedAndTimeBackLeadsOneFloorDown) {
  StartLevel({201});
  ClimbTo(3);
  const std::vector<std::string> army = ArmyAndGold();
  const Rec<PlayerItemData> piece = Tables().CreateOneEquipByBox(1, 1, 10);
  // An unusual skill marks the piece, so that it can be recognised after leaving and continuing.
  piece->skill = "110+2";
  ThisRun().outEquipDataList = {piece};
  Pause("exit_Button");
  AwaitHall();
  EXPECT_TRUE(IsScreenShown("WanfaPanel"));

  StartLevel({.id = 201, .continuesRun = true});
  // Floor 3 is where the run was left, so this ends as soon as the map stands and nothing is
  // played in between.
  ClimbTo(3);
  EXPECT_EQ(ArmyAndGold(), army);
  EXPECT_EQ(ThisRun().outEquipDataList.at(0)->skill, "110+2");

  Master().ChangeStone(1000);
  const int gold = ThisRun().migongStone;
  Master().TimeBackGo(-1);
  // The second call comes before the scene has changed. Both together must lead down one floor,
  // from 3 to 2, and not two.
  Master().TimeBackGo(-1);
  AwaitLevel();
  EXPECT_THAT(std::pair(TowerMap().CurLevel(), ThisRun().migongStone), Pair(2, gold));

  ClimbTo(2);
  const std::vector<std::string> saved = ArmyAndGold();
  // A change made after the floor was saved. The restart must bring back the saved state, without
  // this loss.
  Master().ChangeStone(-10);
  Pause("Chonglai_Button");
  AwaitLevel();
  EXPECT_EQ(ThisRun().migongFloor, 1);
  EXPECT_EQ(ArmyAndGold(), saved);
}

TEST(ClosingTheWindow, PaysWhatGivingUpPaysAndNothingTwice) {
  const struct {
    int level;
    const char* outcome;
    int gold, attempts;
  } lives[] = {{12, "", 0, 0},     {201, "", 0, 0},   {301, "", 60, 0},   {301, "lost", 60, 0},
               {301, "won", 0, 0}, {801, "", 120, 1}, {801, "won", 0, 0}, {901, "", 0, 0}};
  // Every life has a process of its own, because Application::End closes the whole game.
  for (const auto& [level, outcome, gold, attempts] : lives) {
    SCOPED_TRACE(fmt::format("{} {}", level, outcome));
    EXPECT_TRUE(RunInOwnProcess([&] {
      OpenStartScene();
      LogInVeteran();
      StartLevel({level});
      RunSeconds(1);
      Master().wujinLevel = 3;
      if (*outcome) UIGameOverScreen::Instance->EndShow(outcome == std::string_view("won"));
      FinishRequests();
      // Read after the result has been shown and its requests are done, so a win already paid is
      // in this number. That is why the rows with "won" expect 0 more: closing must not pay again.
      // A loss at 301 still owes its 60.
      const int money = Money(), used = AttemptsUsed();
      Application::End();
      // Read from the cache, where the closing game must have put the payment.
      EXPECT_EQ(DataCacheComponent::Get<PlayerBaseInfo>().Money, money + gold);
      EXPECT_EQ(AttemptsUsed(), used + attempts);
    }));
    // Without this the next life would log into the player that the last one left behind.
    std::filesystem::remove_all(DataFolder());
  }
}

TEST(ClosingTheWindow, CountsALastFightWhoseVictorsStillCheer) {
  OpenStartScene();
  LogInVeteran();
  StartLevel({.id = 12, .years = "1"});
  LevelPlayer(PlayStyle::Keen).PlayUntil([] { return Game().PhaseOf<BattlePhase>().BattleOver; }, 600);
  // Makes sure the moment is the right one: the fight is decided, but the level has not ended yet.
  ASSERT_FALSE(HasLevelEnded());
  const int money = Money();
  Application::End();
  EXPECT_GT(DataCacheComponent::Get<PlayerBaseInfo>().Money, money);
}

TEST_F(Ways, NothingThrowsTheWinAwayForWhichTheLastVictorsStillCheer) {
  for (const bool isPaused : {true, false}) {
    StartLevel({.id = 12, .years = "1"});
    LevelPlayer(PlayStyle::Keen).PlayUntil([] { return Game().PhaseOf<BattlePhase>().BattleOver; }, 600);
    ASSERT_FALSE(HasLevelEnded());
    // Two ways to disturb the cheering, the pause and the turning back of time. Either must find
    // the level already won.
    isPaused ? TapWidget("ParuseGame_Btn") : Master().TimeBackGo(-1);
    EXPECT_TRUE(Master().IsWon());
    RunSeconds(2);
    EXPECT_TRUE(CanSee("WinPanel"));
    PressThroughResult();
    AwaitHall();
  }
}

TEST_F(Ways, AFightOfTheTowerIsWonForWhoLeavesWhileItsVictorsCheer) {
  StartLevel({201});
  // The flag of the fight is asked first, so the phase is looked at only while a fight of the
  // tower is on.
  const auto isWon = [] { return Game().IsHuanJinEnemyBattleActive && Game().PhaseOf<BattlePhase>().BattleOver; };
  LevelPlayer(PlayStyle::Keen).PlayUntil([&] { return PhaseName() == "battle" && isWon(); }, 600);
  const size_t used = ThisRun().usedCells.size();
  Pause("exit_Button");
  AwaitHall();
  StartLevel({.id = 201, .continuesRun = true});
  // The cell of the won fight counts as used after the return, though the player left before the
  // cheering was over.
  EXPECT_EQ(ThisRun().usedCells.size(), used + 1);
}

// Each life steps onto the end cell with finds, and is killed so many frames later.
TEST(Tower, AKilledGameHasTheOldFloorWithNothingPaidOrTheNewOneWithAll) {
  ASSERT_TRUE(RunInOwnProcess([] {
    OpenStartScene();
    LogInVeteran();
    StartLevel({201});
    ClimbTo(1);
    Master().ExitLevel();
    AwaitHall();
    // Written out here because the later processes read this saved run from the disk.
    Preferences::Commit();
  }));
  const int lives = IsLongRun() ? 50 : 6;
  for (int life = 0; life < lives; ++life) {
    // The answer is not checked, since a killed process cannot report success.
    RunInOwnProcess([&] {
      StartGame();
      TapWidget("EnterGame");
      AwaitHall();
      Tables().GetMigongDataById(201)->DiffcultId = 99;
      StartLevel({.id = 201, .continuesRun = true});
      RunSeconds(0.5f);
      ThisRun().outCoin = 1000;
      ThisRun().outTroopRewardList = {1002};
      TowerMap().EnterNextLevel();
      // The kill falls 0 to 5 frames after the step, so the lives cover different moments of the
      // change of floors.
      RunFrames(life % 6);
      // SIGKILL cannot be caught, so none of the game's closing code gets to save anything.
      raise(SIGKILL);
    });
  }
  LogInAgain();
  const int passed = Preferences::GetInt("1MigongFloor");
  // Some lives must have reached the new floor and some not, or the kills all fell on one side of
  // the saving and prove nothing.
  EXPECT_THAT(passed, AllOf(Gt(0), Lt(lives)));
  // Each floor passed brings exactly its 1000 gold and one soldier: with 4 passed, 504000 and 204.
  // A floor saved without its finds, or finds without the floor, breaks the pair.
  EXPECT_THAT(std::pair(Money(), Player().GeBuduiDataById(1002)->buduiNum),
              Pair(500'000 + 1000 * passed, 200 + passed));
}

TEST_F(Ways, ThereAndBackLeavesNothingBehind) {
  const auto objects = [] {
    size_t count = 0;
    // Hidden objects count too, as a leftover is easily one that was only switched off.
    for (const Ref<Object>& root : RootObjects()) count += root->GetAllBelow<Component>(Hidden::Include).size();
    return count;
  };
  const auto visit = [](int times) {
    for (int i = 0; i < times; ++i) {
      for (const int level : {16, 901}) {
        StartLevel({level});
        RunSeconds(2);
        Master().GiveUpLevel();
        AwaitHall();
      }
    }
  };
  // The first visits let everything that is loaded once and then kept come into being, so that it
  // does not look like a leak in the count below.
  visit(3);
  const size_t before = objects();
  visit(IsLongRun() ? 22 : 2);
  EXPECT_LE(objects(), before);
}

}  // namespace
}  // namespace ember
