// The tower, floor after floor, with its save. How it looks: tests/play/scenarios/climbing_the_tower.play.
#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "engine/draw/figure/figure.h"
#include "engine/store/preferences.h"
#include "engine/ui/image.h"
#include "engine/ui/sight.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/floor_map.h"
#include "game/hud/result/game_over_screen.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/level_parts.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"
#include "game/player/player_data_controller.h"
#include "game/records/service/record_store.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/level_player.h"
#include "tests/play/level_words.h"
#include "tests/play/tidy.h"
#include "tests/support/support.h"
#include "tests/support/without_warnings.h"

namespace ember {
namespace {

constexpr int kTower = 201;

// The floor is looked up anew on each call, so after a climb the same index means a cell of the
// new floor.
const CellContent& On(int cell) { return TowerMap().CurrentFloor().cells.at(cell).content; }
int Gate() { return TowerMap().CurrentFloor().EndCell(); }
// Throws if the floor has no such stop, so lay the floor with one first.
int Nearest(GridType stop) { return TowerMap().NearestGrid(stop).value(); }

void PlayUntilTheFloorShows() {
  LevelPlayer(PlayStyle::Keen).PlayUntil([] { return Game().IsHuanJinMapVisible(); }, 600);
}

// Until it stands still, which is at the first cell with content.
void WalkTowards(int cell) {
  TowerMap().TryMovePlayerToGrid(cell);
  // Two ways to stand still: the token can take a new order, or an encounter has opened and waits
  // for an answer.
  RunUntil([] { return TowerMap().CanWalk() || TowerMap().IsEncounterOpen(); });
  RunSeconds(0.4f);
}

void LeaveTheScene(const std::function<void()>& leave) {
  // Held from before leaving, because the next scene may already have a manager of its own; the
  // wait is for this one to be gone. A failed ASSERT here ends only this helper, not the calling
  // test.
  const Ref<GameManager> old = Game();
  leave();
  ASSERT_TRUE(RunUntil([&] { return !old && !IsScreenShown("LoadingPanel"); }));
  RunSeconds(1);
}

// With nothing on the floors but these.
void LayFloorsWith(GridType only) {
  // A range of exactly one for the chosen type and none for the others. OpenSpace matches none of
  // the three, which gives floors without events, enemies or rewards, though a boss or a shop can
  // still stand there.
  const auto count = [only](GridType type) { return Vec2(type == only ? 1 : 0); };
  TowerMap().RandomEventCount = count(GridType::Event);
  TowerMap().EnemyEventCount = count(GridType::Enemy);
  TowerMap().RewardEventCount = count(GridType::Reward);
  // The floor that came with the level was laid with the old counts, so it has to be laid again.
  TowerMap().CreateHuanjinByCurLevel();
}

// The level must be started first, since the counts are set on its map. A run that goes on gets
// the same counts again, so `only` should be the type it was entered with.
void EnterTower(GridType only, bool continues = false) {
  StartLevel({.id = kTower, .continuesRun = continues});
  LayFloorsWith(only);
  PlayUntilTheFloorShows();
}

void SkipToFloor(int level) {
  // The run counts the floors already climbed: floor 4 is stored as 3.
  ThisRun().migongFloor = level - 1;
  TowerMap().CreateHuanjinByCurLevel();
}

class Tower : public WithoutWarnings {
 protected:
  // The table row is changed before a test starts its level. Tests that need other rewards change
  // the same row before they call EnterTower.
  void SetUp() override {
    StartGame();
    LogInVeteran();
    // Enemies that any army beats.
    Tables().GetMigongDataById(kTower)->TroopLib = "20#1#0.01#0.001";
  }
};

TEST_F(Tower, ABossBarsTheGateUntilHeIsBeaten) {
  EnterTower(GridType::OpenSpace);
  SkipToFloor(4);
  WalkTowards(Gate());
  // The walk was meant for the gate, so the cell where it stopped is the one the boss holds.
  const int boss = TowerMap().currentPlayerGrid;
  ASSERT_TRUE(On(boss).IsBossEnemy);
  EXPECT_EQ(On(boss).EnemyDifficulty, Armies().TryGetHuanJinEnemyDifficulty(4));
  const Ref<Figure> figure = WidgetNamed(fmt::format("HuanjinGrid_{}/Boss", boss))->Get<Figure>();
  EXPECT_EQ(figure->Data(), FindFigure("f_rider_Lv2")) << "who is seen is who fights";
  // A second order to walk on while the encounter is open must not get past him.
  WalkTowards(Gate());
  EXPECT_THAT(UntidyThings(), testing::IsEmpty());
  TapWidget("EncounterExit");
  RunSeconds(1);
  // Cells of the main path are numbered in order, so one less is the cell he was approached from.
  // Declining the fight and losing it both lead back there.
  EXPECT_EQ(TowerMap().currentPlayerGrid, boss - 1);

  TapWidget(fmt::format("HuanjinGrid_{}/Ground", boss));
  RunSeconds(1);
  TapWidget("EncounterEnter");
  Game().FinishHuanJinEnemyBattle(false);
  RunSeconds(1);
  EXPECT_EQ(TowerMap().currentPlayerGrid, boss - 1);

  WalkTowards(Gate());
  TapWidget("EncounterEnter");
  PlayUntilTheFloorShows();
  EXPECT_EQ(On(boss).gridType, GridType::OpenSpace);
  EXPECT_FALSE(figure->IsRunning());
  // Only now does the same order reach the gate and lead from floor 4 to floor 5.
  WalkTowards(Gate());
  EXPECT_EQ(TowerMap().CurLevel(), 5);
}

bool HintLiesOnASlab() {
  const Box hint = SeenBox(*WidgetNamed("FloorMap/Hint"));
  // A hidden hint covers nothing. Children of the slab layer without a Ground are passed over.
  return CanSee("FloorMap/Hint") && std::ranges::any_of(WidgetNamed("FloorMap/Slabs")->Children(), [&](auto thing) {
           const Ref<Object> slab = thing->Child("Ground");
           return slab && hint.Overlaps(SeenBox(*slab));
         });
}

// They come down to it while the hero climbs.
TEST_F(Tower, TheHintNeverLiesOnASlab) {
  EnterTower(GridType::OpenSpace);
  for (const int level : {1, 8, 16}) {
    // Set before the floor is laid, so that the climb begins at the bottom and not where the walk
    // on the previous floor ended.
    ThisRun().tokenCell = Floor::kStartCell;
    SkipToFloor(level);
    RunFrames();
    EXPECT_TRUE(CanSee("FloorMap/Hint"));
    // One cell short of the gate, as stepping onto the gate would change the floor during the
    // check.
    TowerMap().TryMovePlayerToGrid(Gate() - 1);
    // Ends at the first overlap or with the walk, so an overlap on the way is caught as well as
    // one at its end.
    RunUntil([] { return HintLiesOnASlab() || !TowerMap().IsWalking(); });
    EXPECT_FALSE(HintLiesOnASlab()) << "on floor " << level;
  }
  EXPECT_FALSE(CanSee("FloorMap/Hint"));
}

TEST_F(Tower, EachRunHasOtherFloorsAndElitesAreTwiceAsStrong) {
  const auto floorOfANewRun = [](float elitePercent) {
    StartLevel({.id = kTower});
    TowerMap().EliteEnemyProbability = elitePercent;
    LayFloorsWith(GridType::Enemy);
    // A copy, because the map does not outlast the scene that is left in the next line.
    const Floor floor = TowerMap().CurrentFloor();
    LeaveTheScene([] { Master().GiveUpLevel(); });
    return floor;
  };
  const auto strengthOn = [](const Floor& floor) {
    float sum = 0;
    for (const FloorCell& cell : floor.cells) sum += cell.content.EnemyDifficulty;
    return sum;
  };
  // Both floors are laid with one enemy, so chances of 0 and 100 percent for an elite make the
  // sums comparable: the second must be exactly double.
  const Floor plain = floorOfANewRun(0), elite = floorOfANewRun(100);
  EXPECT_GT(strengthOn(plain), 0);
  EXPECT_FLOAT_EQ(strengthOn(elite), 2 * strengthOn(plain));
  // Only positions are compared; the contents differ in strength anyway and would prove nothing
  // about the layout.
  EXPECT_FALSE(std::ranges::equal(plain.cells, elite.cells, {}, &FloorCell::Position, &FloorCell::Position));
}

TEST_F(Tower, AShopComesEverySecondOrThirdFloor) {
  EnterTower(GridType::OpenSpace);
  for (int level = 2, lastShop = 0; level <= 30; ++level) {
    SkipToFloor(level);
    const bool hasShop = TowerMap().NearestGrid(GridType::Shop).has_value();
    // After a shop on floor 4, floor 5 must have none, floor 6 may have one, and floor 7 must have
    // one if floor 6 had none. Floors are visited in order, with 0 standing for no shop yet.
    EXPECT_TRUE(hasShop ? level - lastShop >= 2 : level - lastShop < 3) << level;
    if (hasShop) lastShop = level;
  }
}

TEST_F(Tower, AFullBagLeavesAPieceOnItsCell) {
  // A single entry makes the draw certain: the chest holds a piece of equipment.
  Tables().GetMigongDataById(kTower)->BoxAndMonsterReward = "1:1:1";
  EnterTower(GridType::Reward);
  // Thirty pieces fill the bag. The piece is made once and entered thirty times, which is enough
  // where only the number counts.
  ThisRun().outEquipDataList.assign(30, Tables().CreateOneEquipByBox(1, 1, 1));
  const int start = TowerMap().currentPlayerGrid, chest = Nearest(GridType::Reward);
  WalkTowards(chest);
  EXPECT_EQ(On(chest).gridType, GridType::Reward);
  ThisRun().outEquipDataList.pop_back();
  // The find is taken on arrival, so the token has to step away and come back once there is room.
  WalkTowards(start);
  WalkTowards(chest);
  EXPECT_EQ(On(chest).gridType, GridType::OpenSpace);
  EXPECT_EQ(ThisRun().outEquipDataList.size(), 30);
}

TEST_F(Tower, AChestHoldsATroopWhoeverIsBeatenOnItsFloor) {
  // Again a single entry, this time of the type that gives a troop.
  Tables().GetMigongDataById(kTower)->BoxAndMonsterReward = "1:4:1";
  EnterTower(GridType::Reward);
  WalkTowards(Nearest(GridType::Reward));
  EXPECT_EQ(ThisRun().outTroopRewardList.size(), 1);
}

// A kill finds what the last commit has written, and a commit leaves nothing unwritten.
TEST_F(Tower, EveryCommitHoldsTheOldFloorWithNothingPaidOrTheNewOneWithAll) {
  Tables().GetMigongDataById(kTower)->BoxAndMonsterReward = "1:12:30";
  EnterTower(GridType::Reward);
  WalkTowards(Nearest(GridType::Reward));
  const int found = ThisRun().outCoin;
  // The entry says 30, and the amount found may differ from it by a fifth: 24 to 36.
  EXPECT_THAT(found, testing::AllOf(testing::Ge(24), testing::Le(36)));
  EXPECT_EQ(ReadNumber("FoundGold"), found);

  const int before = Player().PlayerBaseData->money;
  // Floors climbed, whether a board is saved, and the player's money. A set keeps each distinct
  // state once, however many frames it lasts.
  std::set<std::tuple<int, bool, int>> onDisk;
  TowerMap().TryMovePlayerToGrid(Gate());
  // Stepped frame by frame, so that a commit between two others is seen too.
  for (int frame = 0; frame < 400; ++frame) {
    RunFrames();
    // While changes are unwritten, the values read here are not yet what a kill would leave
    // behind.
    if (Preferences::HasUnwrittenChanges()) continue;
    onDisk.emplace(Preferences::GetInt("1MigongFloor"), !Preferences::GetText("1CardGameState").empty(),
                   DataCacheComponent::Get<PlayerBaseInfo>().Money);
  }
  // Exactly two states, sorted by floor. With 30 coins found, the money is `before` on the old
  // floor and `before + 30` on the new one; a third state would mean that floor, board and money
  // were written apart.
  EXPECT_THAT(onDisk, testing::ElementsAre(std::tuple(0, false, before), std::tuple(1, true, before + found)));
  EXPECT_EQ(ReadNumber("FoundGold"), 0);
}

TEST_F(Tower, ARunThatIsLeftGoesOnWithItsFloorItsBoardAndItsFinds) {
  EnterTower(GridType::Enemy);
  LevelPlayer(PlayStyle::Keen).PlayUntil([] { return TowerMap().CurLevel() == 3; }, 600);
  ThisRun().outEquipDataList = {Tables().CreateOneEquipByBox(16, 1, 10)};
  // Set by hand, so that a piece made anew from the tables could not pass for the saved one.
  ThisRun().outEquipDataList[0]->skill = "503+1";
  const std::string board = BoardText();
  Master().ExitLevel();
  ASSERT_TRUE(RunUntil([] { return !GameManager::Instance && !IsScreenShown("LoadingPanel"); }));

  EnterTower(GridType::Enemy, true);
  EXPECT_EQ(TowerMap().CurLevel(), 3);
  EXPECT_EQ(BoardText(), board);
  ASSERT_EQ(ThisRun().outEquipDataList.size(), 1);
  EXPECT_EQ(ThisRun().outEquipDataList[0]->skill, "503+1");
}

TEST_F(Tower, ASkillPaysItsGoldOnceAFloorHoweverOftenTheRunIsLeft) {
  EnterTower(GridType::OpenSpace);
  Battle().playerStatus->baseSkillAttr.buchaqian = 15;
  // Read before the gate, because the skill pays on the step to the next floor.
  const int gold = ThisRun().migongStone;
  TowerMap().TryMovePlayerToGrid(Gate());
  ASSERT_TRUE(RunUntil([] { return TowerMap().CurLevel() == 2; }));
  EXPECT_EQ(ThisRun().migongStone, gold + 15);
  for (int times = 0; times < 2; ++times) {
    Master().ExitLevel();
    ASSERT_TRUE(RunUntil([] { return !GameManager::Instance && !IsScreenShown("LoadingPanel"); }));
    EnterTower(GridType::OpenSpace, true);
    // Still 15 more after both returns, not 30 or 45: laying the saved floor again must not pay
    // again.
    EXPECT_EQ(ThisRun().migongStone, gold + 15);
  }
}

std::vector<Sprite> PicturesOfTheFloor() {
  std::vector<Sprite> pictures;
  // Hidden maps are included, since some moments of leaving have the map out of sight. The
  // pictures come in grid order, ground before model, so two lists can be compared cell by cell.
  for (const Ref<HuanjinGrid>& grid : FindComponent<FloorMap>(Hidden::Include)->huanjinGrids) {
    for (const Ref<Image>& image : {grid->Ground, grid->Model}) pictures.push_back(image->GetSprite());
  }
  return pictures;
}

// Each walks to such a moment, and gives the state in which the run goes on.
struct MomentOfLeaving {
  const char* name;
  // Both the only content laid on the floor and the stop that is walked to before `reach` is
  // called.
  GridType stop;
  // A plain function pointer keeps the table constexpr, so the lambdas in it cannot capture.
  std::string (*reach)();
};

constexpr MomentOfLeaving kMomentsOfLeaving[] = {
    {"on the way from a find", GridType::Reward,
     [] {
       // Half a second into the way to the gate, so the run is left while the token has an order
       // under way.
       TowerMap().TryMovePlayerToGrid(Gate());
       RunSeconds(0.5f);
       return BoardText();
     }},
    {"an enemy bars the way", GridType::Enemy, [] { return BoardText(); }},
    {"before a fight", GridType::Enemy,
     [] {
       TapWidget("EncounterEnter");
       return BoardText();
     }},
    {"in a fight", GridType::Enemy,
     [] {
       TapWidget("EncounterEnter");
       // Taken before the fight starts, because a run left in the middle of one goes on from
       // before it; what happens in these four seconds is lost.
       const std::string before = BoardText();
       Game().StartHuanJinEnemyBattle();
       RunSeconds(4);
       return before;
     }},
    {"after an event", GridType::Event,
     [] {
       // The event has to be played out first, up to a point at which the run can be saved.
       LevelPlayer(PlayStyle::Plain).PlayUntil([] { return Game().CanBeSaved(); }, 60);
       return BoardText();
     }},
};

TEST_F(Tower, ARunGoesOnWhereverItIsLeft) {
  for (const auto& [name, stop, reach] : kMomentsOfLeaving) {
    SCOPED_TRACE(name);
    EnterTower(stop);
    WalkTowards(Nearest(stop));
    const std::string state = reach();
    // Kept for the check after the return: if this is true when the run is left, the map must be
    // hidden then, otherwise it must show.
    const bool isVisiting = Game().IsHuanJinVisitOver();
    const std::vector<Sprite> pictures = PicturesOfTheFloor();
    LeaveTheScene([] { Master().ExitLevel(); });

    // Not EnterTower, which would play on until the map shows and so lose the very state to be
    // compared.
    StartLevel({.id = kTower, .continuesRun = true});
    LayFloorsWith(stop);
    EXPECT_EQ(BoardText(), state);
    EXPECT_EQ(PicturesOfTheFloor(), pictures);
    // The stop that was reached must not be met a second time under the token.
    EXPECT_FALSE(On(TowerMap().currentPlayerGrid).IsContent());
    EXPECT_NE(Game().IsHuanJinMapVisible(), isVisiting);
    PlayUntilTheFloorShows();
    // Given up rather than left, so the next moment starts from a new run.
    LeaveTheScene([] { Master().GiveUpLevel(); });
  }
}

TEST_F(Tower, AnEventThatIsLeftUndecidedWaitsOnItsCell) {
  EnterTower(GridType::Event);
  // Taken before the walk, since an undecided event must leave no trace on the board.
  const std::string before = BoardText();
  WalkTowards(Nearest(GridType::Event));
  ASSERT_TRUE(Game().IsInPhase(GamePhase::EventPhase));
  LeaveTheScene([] { Master().ExitLevel(); });
  EnterTower(GridType::Event, true);
  EXPECT_EQ(BoardText(), before);
}

// Whatever the run has gathered by then.
TEST_F(Tower, ARunThatIsLeftAgainAndAgainClimbsOn) {
  StartLevel({.id = kTower});
  LevelPlayer player(PlayStyle::Keen);
  // A fixed seed gives the same series of lifetimes, from 1 to 1500 frames, on each run of the
  // test.
  Dice dice(1);
  int floor = 1;
  for (int life = 0; life < (IsLongRun() ? 200 : 20); ++life) {
    int frames = dice.Int(1, 1500);
    // The condition counts its own calls, so the life ends after the drawn number of checks, or
    // sooner if the level ends.
    player.PlayUntil([&] { return --frames < 0 || HasLevelEnded(); }, 60);
    if (HasLevelEnded()) break;
    // Leaving may cost progress within a floor, but not a floor that was already reached.
    EXPECT_GE(TowerMap().CurLevel(), floor);
    floor = TowerMap().CurLevel();
    Game().randomEventManager->RefreshAllRandomEventBuffUnits();  // recruits are left out until then
    // Only a state at rest can be expected back unchanged. With a card on its way, or at a moment
    // that cannot be saved, the run may return to an earlier state.
    const bool isAtRest = Game().CanBeSaved() && !Game().skillGroupManager->IsCardOnItsWay();
    const std::string state = BoardText();
    LeaveTheScene([] { Master().ExitLevel(); });
    StartLevel({.id = kTower, .continuesRun = true});
    if (isAtRest) EXPECT_EQ(BoardText(), state);
  }
  EXPECT_GT(floor, 3);
}

TEST_F(Tower, ARunGoesBackToItsSaveWholeHoweverItIsLost) {
  EnterTower(GridType::Reward);
  LevelPlayer(PlayStyle::Keen).PlayUntil([] { return TowerMap().CurLevel() == 2; }, 600);
  const std::string saved = BoardText();
  // The level is ended as lost, and the second gives the result screen time to appear.
  const auto lose = [] {
    UIGameOverScreen::Instance->EndShow(false);
    RunSeconds(1);
  };
  // Back to the save from the result screen, out of the level from that screen, and back from the
  // pause menu without having lost.
  const std::function<void()> ways[] = {
      [&] {
        lose();
        EXPECT_EQ(ReadText("againObj"), "回到存档");
        TapWidget("againObj");
      },
      [&] {
        lose();
        Master().ExitLevel();
      },
      [] {
        TapWidget("ParuseGame_Btn");
        EXPECT_EQ(ReadText("Chonglai_Button"), "回到存档");
        TapWidget("Chonglai_Button");
      },
  };
  std::set<std::vector<std::string>> finds;
  for (const auto& leave : ways) {
    WalkTowards(Nearest(GridType::Reward));
    finds.insert(ThisRun().RewardToShowStr());
    // Makes the board differ from the save for certain, whatever the chest gave.
    Master().ChangeStone(-5);
    EXPECT_NE(BoardText(), saved);
    LeaveTheScene(leave);
    // One of the ways ends outside a level, so the run has to be taken up by hand; where a manager
    // is present, the save is already loaded.
    if (!GameManager::Instance) StartLevel({.id = kTower, .continuesRun = true});
    LayFloorsWith(GridType::Reward);
    EXPECT_EQ(BoardText(), saved);
    EXPECT_TRUE(ThisRun().RewardToShowStr().empty());
  }
  // Three ways put in three lists of finds. One element left means they were equal, so reloading
  // cannot be used to draw again.
  EXPECT_EQ(finds.size(), 1) << "going back gives no other find";
}

TEST_F(Tower, TimeGoesBackAFloorWithTheBoard) {
  EnterTower(GridType::OpenSpace);
  LevelPlayer(PlayStyle::Keen).PlayUntil([] { return TowerMap().CurLevel() == 3; }, 600);
  LeaveTheScene([] { Master().TimeBackGo(-1); });
  EXPECT_EQ(TowerMap().CurLevel(), 2);
  // The board must come back playable, with the map showing and the player's status present.
  EXPECT_TRUE(Game().IsHuanJinMapVisible() && Battle().playerStatus);
}

TEST_F(Tower, APauseStopsTheToken) {
  EnterTower(GridType::Reward);
  const int chest = Nearest(GridType::Reward);
  TowerMap().TryMovePlayerToGrid(chest);
  // Short enough that the token is still on its way when the pause begins.
  RunSeconds(0.2f);
  TapWidget("ParuseGame_Btn");
  // The same ten seconds that suffice for the walk after the pause, so a token that still moved
  // would have emptied the chest.
  RunSeconds(10);
  EXPECT_EQ(On(chest).gridType, GridType::Reward);
  TapWidget("closeBtn");
  RunSeconds(10);
  EXPECT_EQ(On(chest).gridType, GridType::OpenSpace);
}

TEST_F(Tower, TheGateOfTheLastFloorWinsAndOpensTheNextTower) {
  auto base = DataCacheComponent::Get<PlayerBaseInfo>();
  // The cached record and the live player data are set alike. With this tower as the highest open
  // one, a win must raise the value by one.
  base.WujinPataMaxLevel = Player().PlayerBaseData->WujinPataMaxLevel = kTower;
  DataCacheComponent::Set(base);
  EnterTower(GridType::OpenSpace);
  if (!IsLongRun()) SkipToFloor(19);
  // Sets which floor is the last. The short run starts on it, while the long run climbs all 20.
  Tables().GetMigongDataById(kTower)->DiffcultId = IsLongRun() ? 20 : 19;
  LevelPlayer(PlayStyle::Keen).PlayUntil(HasLevelEnded, 3600);
  ASSERT_TRUE(Master().IsWon());
  RunSeconds(1.5f);
  TapWidget("couniteBtn");
  // The new record is read only after the pending requests are done.
  FinishRequests();
  EXPECT_EQ(Player().PlayerBaseData->WujinPataMaxLevel, kTower + 1);
  // A won tower leaves no saved run to go on with.
  EXPECT_EQ(Preferences::GetInt(PreferenceKey::SavedLevel(WanFaType::HuanJin)), 0);
}

}  // namespace
}  // namespace ember
