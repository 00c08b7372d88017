// The end of a level in every mode. How it looks: tests/play/scenarios/winning_and_losing_a_level.play.
#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/hud/result/game_over_screen.h"
#include "game/hud/result/rows.h"
#include "game/level/level_parts.h"
#include "game/level/runs/level_pass.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/auto_sale.h"
#include "game/player/campaign_progress.h"
#include "game/player/player_data_controller.h"
#include "game/records/service/record_store.h"
#include "game/records/service/stored_lists.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/level_player.h"
#include "tests/play/tidy.h"
#include "tests/support/support.h"
#include "tests/support/without_warnings.h"

namespace ember {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

// Wins or loses levels of many modes and checks that the rewards shown, the player's live data and
// the stored records agree. The usual path is StartLevel, Win, Continue and GoHome. Result()
// dereferences the screen's instance, so it and Shown can be used only until GoHome has taken the
// screen away. Level() hands out the table's own row, and a change made through it before
// StartLevel shapes the level that follows.
UIGameOverScreen& Result() { return *UIGameOverScreen::Instance; }
Migong& Level(int id) { return *Tables().GetMigongDataById(id); }
int BagSize() { return static_cast<int>(Player().ReturePlayerItemList().size()); }

// Ends the level as won wherever it stands, and returns once couniteBtn can be pressed, so that
// the presses in Continue find it ready.
void Win() {
  Result().EndShow(true);
  ASSERT_TRUE(RunUntil([] { return Result().couniteBtn->interactable; }));
  RunFrames(3);
}

// Three presses, and then all has arrived and is shown.
void Continue() {
  for (int press = 0; press < 3; ++press) Result().WinBtnClicked();
  FinishRequests();
  RunSeconds(2.5f);
}

// A null instance marks that the screen is gone. The loading panel is waited for as well, so the
// caller can look at the home screen or start the next level.
void GoHome() {
  Result().ClickBossReward();
  ASSERT_TRUE(RunUntil([] { return !UIGameOverScreen::Instance && !IsScreenShown("LoadingPanel"); }));
}

// What the pass panel shows of an item.
int Shown(ItemId item) {
  // Rows are matched by icon, not by id, and their numbers added up, so a reward split over
  // several rows counts in full. Without a matching row the sum is 0.
  int sum = 0;
  for (const Ref<WinRewardItem>& row : Result().passLevelPanel->GetAllBelow<WinRewardItem>()) {
    const KeyList& keys = *row->Owner().Get<KeyList>();
    const Sprite icon = Atlases().GetSprite(AtlasType::Common, Tables().GetItemDataDictByID(item)->Icon);
    if (keys.Find<Image>("iconimg")->GetSprite() == icon) sum += ParseInt(keys.Find<Label>("numberText")->Text());
  }
  return sum;
}

class LevelEnd : public WithoutWarnings {
 protected:
  void SetUp() override {
    StartGame();
    LogInVeteran();
  }
};

TEST(ExpGain, ClimbsLevelByLevelAndGrowsOnAtTheCap) {
  // Each entry is what its level needs. From level 1 with 5, a gain of 35 makes 40; 10 and 20 are
  // paid for two levels, and the 10 left fill a quarter of 40. With the cap at 2 only the first 10
  // are paid, and 30 fill the bar to 1. The end of the table stops the climb as well: 505 - 30
  // leaves 475 at level 3.
  const std::vector table{New(EXP{.Exp = 10}), New(EXP{.Exp = 20}), New(EXP{.Exp = 40})};
  const struct {
    int gain, cap, level, rest;
    float fill;
  } cases[] = {{0, 9, 1, 5, 0.5f}, {5, 9, 2, 0, 0}, {35, 9, 3, 10, 0.25f}, {35, 2, 2, 30, 1}, {500, 9, 3, 475, 1}};
  for (const auto& [gain, cap, level, rest, fill] : cases) {
    const ExpGain gained = ExpGain::Of(table, 1, 5, gain, cap);
    EXPECT_EQ(std::tuple(gained.newLv, gained.newExp, gained.newExpFactor), std::tuple(level, rest, fill));
  }
}

TEST(FirstWin, RaisesHeroAndPlayerAndAnnouncesTheNewLevelOnce) {
  EnterHall();
  const int level = Base().PlayerLevel;
  // Leaves the player one point short of the next level, so the smallest gain from the win raises
  // him.
  GivePlayer(
      fmt::format("1:{}:{}", int{kPlayerExp}, Tables().GetPlayerEXPList()[level - 1]->Exp - Base().PlayerExp - 1));
  // More than the hero can use: he stays at the level the player had before the win, with a full
  // bar.
  Level(11).Exp = 100'000;
  StartLevel({11});
  ASSERT_TRUE(RunUntil([] { return PhaseName() == "card"; }));
  LevelPlayer(PlayStyle::Plain).PlayUntil([] { return PhaseName() == "battle"; }, 60);
  Battle().playerStatus->Death();
  RunSeconds(3);
  Win();
  TapWidget("LevelUpPanel/close_Button");
  RunSeconds(10);
  EXPECT_EQ(ReadNumber("winTeamItem/Level"), level + 1);
  EXPECT_EQ(ReadNumber("zhuJueItem/Level"), level);
  EXPECT_EQ(Result().zhuJueItem->expSlider->Fill(), 1);
  Continue();
  EXPECT_FALSE(IsScreenShown("LevelUpPanel"));
  EXPECT_EQ(Player().missionsOneEvetStrDict()[2002], "2002+1+0");
  GoHome();
  LogInAgain();
  EXPECT_EQ(Base().PlayerLevel, level + 1);
  EXPECT_EQ(Base().pveMaxLevel, 12);
  EXPECT_EQ(Player().GetPlayerHeroDataByID(101)->heroLv, level);
}

TEST_F(LevelEnd, StarsNeverFallAndTheirRewardComesOnceInEachDifficulty) {
  // The wins build on each other. With no goals a win gives one star, yet the fourth must leave
  // the record at 3. The reward comes with the win that first reaches three stars, so the fifth
  // gets none, while the other difficulty starts a record of its own.
  const struct {
    int difficulty;
    const char* goals;
    int record;
    bool isRewarded;
    const char* caption;
  } wins[] = {{0, "", 1, false, "通关奖励"}, {0, "3*x#3", 2, false, "通关奖励"}, {0, "3#3", 3, true, "通关奖励"},
              {0, "", 3, false, "通关奖励"}, {0, "3#3", 3, false, "通关奖励"},   {1, "3#3", 3, true, "首通奖励"}};
  for (const auto& [difficulty, goals, record, isRewarded, caption] : wins) {
    Level(11).ThreeStar = goals;
    StartLevel({11, difficulty});
    const int gems = Base().crystal;
    Win();
    Continue();
    EXPECT_EQ(CanSee("starP"), isRewarded);
    EXPECT_EQ(ReadText("passLevelText"), caption);
    EXPECT_EQ(Base().crystal, gems + Shown(kGems));
    EXPECT_EQ(CampaignProgress::Of(static_cast<CampaignDifficulty>(difficulty)).StarsOfLevel(11), record);
    GoHome();
  }
  LogInAgain();
  EXPECT_EQ(CampaignProgress::Of(CampaignDifficulty::Hard).nextLevel, 12);
  EXPECT_EQ(Base().pveMaxLevel, 131);
}

TEST_F(LevelEnd, OnlyTheFirstWinOnNormalTellsTheChaptersStory) {
  auto stored = DataCacheComponent::Get<PlayerBaseInfo>();
  // Both the stored record and the live one go back to 11, so that the normal win below counts as
  // the first.
  stored.pveMaxLevel = Base().pveMaxLevel = 11;
  DataCacheComponent::Set(stored);
  Level(11).JuQingType = 3;
  // The order matters: the win on the other difficulty comes first and must not use up the story,
  // which the first normal win then tells and the second does not.
  for (const auto& [difficulty, isTold] : {std::pair(1, false), {0, true}, {0, false}}) {
    StartLevel({11, difficulty});
    Win();
    EXPECT_EQ(Master().Win().hasStory, isTold) << difficulty;
    Continue();
    GoHome();
  }
}

TEST_F(LevelEnd, TheHallShowsACardForASkillThatWasWonAndNoneForItsWorth) {
  auto stored = DataCacheComponent::Get<PlayerBaseInfo>();
  GivePlayer("3:101:1|3:155:1|3:155:1|3:155:1");  // the first can rise once more
  for (const auto& [level, isShown] : {std::pair(14, true), {34, false}}) {
    // The record was read once at the top, so each turn also puts back the other values it had
    // then.
    stored.pveMaxLevel = Base().pveMaxLevel = level;
    DataCacheComponent::Set(stored);
    StartLevel({level});
    Win();
    Continue();
    GoHome();
    EXPECT_EQ(CanSee("DropPopPart"), isShown) << level;
  }
}

TEST_F(LevelEnd, InEveryModeWhatIsShownArrivesAndHomeIsItsScreen) {
  // A row gives the level, the screen GoHome must reach, the tickets spent, the pieces won and how
  // the event string must begin. Rows without attempts hold null there, and that check is skipped.
  const struct {
    int level;
    const char* home;
    int tickets, pieces;
    const char* attempts;
  } modes[] = {{12, "MainPanel", 0, 0},
               {201, "WanfaPanel", 0, 0},
               {301, "WanfaPanel", 0, 0},
               {401, "WanfaPanel", 1, 0},
               {501, "WanfaPanel", 1, 0},
               {601, "WanfaPanel", 1, 0},
               {701, "WanfaPanel", 1, 4},
               {931, "HuodongPanel", 0, 0, "1|2|2|2|"},
               {902, "HuodongPanel", 0, 0, "1|1|2|2|"},
               {941, "HuodongPanel", 0, 3, "1|1|2|1|"},
               {801, "HuodongPanel", 0, 0, "1|1|1|1|"}};
  const auto ticketsLeft = [] { return Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum)->Extend; };
  const int cards = Player().GeBuduiDataById(1001)->buduiNum;
  for (const auto& [level, home, tickets, pieces, attempts] : modes) {
    SCOPED_TRACE(level);
    StartLevel({level});
    const PlayerBaseData before = Base();
    const int hadTickets = ticketsLeft(), hadPieces = BagSize();
    const bool hasFinds = level != 701 && level != 941;
    ThisRun().outCoin = hasFinds ? 1507 : 0;  // more than the service adds at once
    ThisRun().outCrystal = hasFinds ? 47 : 0;
    ThisRun().endBossIndexHurt = 20'000;
    // The level is won on the spot, so the progress is set by hand: the floor to one below
    // DiffcultId, wujinLevel to DiffcultId itself.
    if (level == 201) ThisRun().migongFloor = Level(level).DiffcultId - 1;
    if (level == 301 || level == 801) Master().wujinLevel = Level(level).DiffcultId;
    Win();
    Continue();
    EXPECT_EQ(Base().money - before.money, Shown(kGold));
    EXPECT_EQ(Base().crystal - before.crystal, Shown(kGems));
    EXPECT_EQ(ticketsLeft(), hadTickets - tickets);
    EXPECT_EQ(BagSize(), hadPieces + pieces);
    if (attempts) EXPECT_THAT(Player().GetFindOneEventData(OneEventEnums::HuodongData)->EventStr, StartsWith(attempts));
    EXPECT_THAT(UntidyThings(), IsEmpty());
    GoHome();
    EXPECT_TRUE(IsScreenShown(home));
    EXPECT_FALSE(IsScreenShown("GameFightPanel"));
  }
  EXPECT_EQ(Player().GeBuduiDataById(1001)->buduiNum, cards + 2);
}

TEST_F(LevelEnd, OnlyTheFirstOutcomeCountsAndNotEveryModeIsPlayedAgain) {
  for (const auto& [level, again] : {std::pair(405, false), {701, true}}) {
    StartLevel({level});
    // The loss comes first and has to stand: neither the later win nor the press may bring up a
    // win panel.
    Result().EndShow(false);
    Result().EndShow(true);
    RunSeconds(1.5f);
    Result().WinBtnClicked();
    EXPECT_TRUE(CanSee("LosePanel"));
    EXPECT_FALSE(CanSee("WinPanel") || CanSee("PassLevelPanel"));
    EXPECT_EQ(CanSee("againObj"), again);
    EXPECT_EQ(Contains(ReadText("lossNote"), "首领"), level == 405);  // whose last year is a boss's
  }
}

TEST_F(LevelEnd, WonPiecesAreSoldAtOnceOrLostToAFullBag) {
  // Fills the bag up to inBag pieces, wins level 701 and returns how far the bag is above inBag
  // afterwards. It only adds, so a bag that is fuller already has to be emptied by the caller.
  const auto winPieces = [](int inBag) {
    Records<PlayerItemData> more;
    while (BagSize() + std::ssize(more) < inBag) more.push_back(Tables().CreateOneEquipByBox(1, 1, 1));
    Player().UpDataServerPlayerItemDataList(more);
    StartLevel({701});
    Win();
    Result().WinBtnClicked();
    FinishRequests();
    RunFrames(5);
    return BagSize() - inBag;
  };
  // With these qualities sold on arrival the four pieces turn into money, and the bag stays at 20.
  SetAutoSaleQualities({1, 2, 3, 4, 5});
  const int money = Base().money;
  EXPECT_EQ(winPieces(20), 0);
  EXPECT_GT(Base().money, money);
  RunSeconds(2.5f);
  EXPECT_TRUE(CanSee("passTrans[4]/yijingqu"));
  SetAutoSaleQualities({});
  EXPECT_EQ(winPieces(50), 0);
  EXPECT_THAT(ReadText("TipsPanel"), HasSubstr(Tables().GetLanguageByKey("PackageFullError")));
  RunSeconds(4);
  EXPECT_TRUE(CanSee("passLevelText") && CanSee("noRewards"));
  EXPECT_THAT(UntidyThings(), IsEmpty());
  // One free place is enough: at 49 the bag takes all four pieces and goes to 53, so the limit of
  // 50 is not applied to each piece.
  Player().DeleteChangPlayerItemData(false, {Player().ReturePlayerItemList().back()});
  EXPECT_EQ(winPieces(49), 4);
}

TEST_F(LevelEnd, TwentyRewardsStandInGoodOrder) {
  Level(12).ThreeStar = "3#3";
  StartLevel({12});
  // These 17 pieces and three other rewards of the win make the 20.
  for (int i = 0; i < 17; ++i) ThisRun().outEquipDataList.push_back(Tables().CreateOneEquipByBox(16, 1 + i % 6, 1));
  Win();
  Continue();
  RunSeconds(3);
  EXPECT_EQ(Result().passTrans->ChildCount(), 20);
  EXPECT_THAT(UntidyInBothWidths(), IsEmpty());
}

TEST_F(LevelEnd, ATroopRowShowsItsTroopAndNumber) {
  const Ref<WinTroopItem> row = Object::Make("Row")->Add<WinTroopItem>();
  row->troopImage = Object::Make("Icon")->Add<Image>();
  row->troopLoseText = Object::Make("Number")->Add<Label>();
  row->SetInfo(1002, 7);
  EXPECT_TRUE(row->troopImage->GetSprite());
  EXPECT_EQ(row->troopLoseText->Text(), "[7]");
}

// A kill finds what the last commit has written, and a commit leaves nothing unwritten.
TEST_F(LevelEnd, EveryCommitHoldsAllOfAWinOrNothing) {
  const auto stored = [] {
    return std::tuple(DataCacheComponent::Get<PlayerBaseInfo>().Money,
                      DataCacheComponent::Get<PlayerItemInfo>().ItemList.size(),
                      OneEvent(DataCacheComponent::Get<PlayerOneEventInfo>(), OneEventEnums::RuchangjuanNum)->extend);
  };
  StartLevel({701});
  ThisRun().outCoin = 5;
  // Requests left over from the start are finished first, or the state taken next might not be the
  // last one before the win.
  FinishRequests();
  const auto [money, pieces, tickets] = stored();
  std::set<decltype(stored())> onDisk{stored()};
  // No button is pressed: the win alone has to store its rewards within the 60 frames.
  Result().EndShow(true);
  for (int frame = 0; frame < 60; ++frame) {
    RunFrames();
    // While changes are unwritten the store runs ahead of the disk, so only settled frames are
    // collected.
    if (!Preferences::HasUnwrittenChanges()) onDisk.insert(stored());
  }
  // Exactly two states may have been seen, before and after. Money without its pieces, or pieces
  // without the spent ticket, would be a third.
  EXPECT_EQ(onDisk, (std::set{std::tuple(money, pieces, tickets), std::tuple(money + 5, pieces + 4, tickets - 1)}));
}

}  // namespace
}  // namespace ember
