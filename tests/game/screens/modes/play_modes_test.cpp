/*
 * Plays the dungeons, the endless tower and the guard war of a veteran, and follows what each win,
 * sweep, defeat or surrender pays and costs. The fixture's helpers walk from the hall to a dungeon
 * level, plant an unfinished tower run in the preferences or make the service refuse awards.
 * Tickets, attempts, the bag and the currencies are then compared with their values before the
 * action. Most amounts come from the game's own tables, so the tests follow them when they change.
 */
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/data/game_day.h"
#include "game/data/text_forms.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/auto_sale.h"
#include "game/records/player_messages.h"
#include "game/records/service/dispatcher.h"
#include "tests/game/screens/modes/in_the_modes.h"
#include "tests/game/support/peer.h"

namespace ember {
namespace {

using namespace OneEventEnums;

class PlayModes : public InTheModes {
 protected:
  // Starts in the hall, as its first tap is on a button there; place counts the levels of the
  // dungeon from 1.
  void OpenDungeonLevel(std::string_view dungeon, int place) {
    Play(fmt::format("tap wanfaBtn; tap middle_huodongfb_Button; tap {}_Button; tap level{}/Enter_Button", dungeon,
                     place));
  }
  // Leaves the preferences as an unfinished run would, so the tower offers to continue or give up.
  // A test has to call it before it taps the button of that tower.
  void SaveTowerRun(int levelId, int floor) {
    Preferences::SetInt(PreferenceKey::SavedLevel(WanFaType::HuanJin), levelId);
    Preferences::SetInt(PreferenceKey::SavedFloor(WanFaType::HuanJin), floor);
    Preferences::SetText(PreferenceKey::SavedFormation(WanFaType::HuanJin), "101+1;102;0|1001+5+6;1002+1+1;0");
    Preferences::SetText(PreferenceKey::SavedSkillIds(WanFaType::HuanJin), "501+1|106+2|");
  }
  static void RefuseAwards() {
    MessageDispatcherComponent::ReplaceHandlers<C2G_GetAwardByConfig>([](auto&, auto&) { Refuse(kDataError); });
  }
  // Entries have the form id+progress+..., and the id leads to the mission's type in the table.
  // Without a match the result is -1, so a check for more than 0 also fails when the mission is
  // missing.
  static int ProgressOfDailyMission(int subType) {
    for (const std::string& entry : Player().MissionListStr(kDailyMissions, -1, 0, true)) {
      const std::vector<int> numbers = ParseInts(entry, '+');
      if (Tables().FindMissionData(numbers[0])->SubType == subType) return numbers[1];
    }
    return -1;
  }
  static size_t Bag() { return Player().ReturePlayerItemList().size(); }
};

struct DungeonCase {
  const char* name;
  int lastLevel, missions;
  int PlayerBaseData::* account;  // null: the bag
};
struct EachDungeon : PlayModes, testing::WithParamInterface<DungeonCase> {};

TEST_P(EachDungeon, AWinAndASweepEachPayAndCostATicket) {
  const auto [name, levelId, missions, account] = GetParam();
  // A null account means that the dungeon pays in items, so the size of the bag stands in for a
  // balance.
  const auto owned = [&] { return account ? Base().*account : static_cast<int>(Bag()); };
  const std::vector<RewardEntry> rewards = ParseRewardList(Tables().GetMigongDataById(levelId)->BossReward);
  // A currency dungeon pays the count of its first reward; for equipment each reward entry is
  // taken as one place in the bag.
  const int pay = account ? rewards[0].count : static_cast<int>(rewards.size()), before = owned();
  OpenDungeonLevel(name, 15);
  // Level 15 is not beaten yet, so it offers no sweep.
  Play("gone SaodangBtn; tap EnterMigonBtn");
  AwaitLevel();
  EXPECT_EQ(ThisRun().migongId, levelId);
  // Entering costs nothing yet: the ticket goes with the win, from 12 to 11, and the sweep takes
  // the next, down to 10.
  EXPECT_EQ(Record(RuchangjuanNum).Extend, 12);
  Play("end won; home; see LevelPart; see num2_Text 11; see level15/Pass");
  // A lower bound, since a played level may bring more than its final reward; the sweep below has
  // to match exactly.
  EXPECT_GE(owned(), before + pay);
  EXPECT_GT(ProgressOfDailyMission(missions), 0);

  const int afterWin = owned();
  Play("tap level15/Enter_Button; tap SaodangBtn");
  CloseRewards();
  Play("see SaodangBtn; see ticketsText 10; tidy; tap CloseMapInfoBtn; see num2_Text 10");
  EXPECT_EQ(owned(), afterWin + pay);
}

INSTANTIATE_TEST_SUITE_P(PlayModes, EachDungeon,
                         testing::Values(DungeonCase{"gold", 415, 26, &PlayerBaseData::money},
                                         DungeonCase{"skill", 515, 27, &PlayerBaseData::skillPoint},
                                         DungeonCase{"exp", 615, 28, &PlayerBaseData::ExpGoin},
                                         DungeonCase{"equip", 715, 34, nullptr}),
                         [](const auto& info) { return info.param.name; });

TEST_F(PlayModes, ABeginnerFindsAllButTheFirstLevelsLocked) {
  // At 30 the tower is still closed, and tapping its button makes the scenario throw; at 31 it
  // opens, with its two harder forms locked.
  Base().pveMaxLevel = 30;
  Base().BattleMoneyMaxLevel = 401;
  Base().WujinPataMaxLevel = 201;
  Base().WujinShouhuMaxLevel = 301;
  OpenDungeonLevel("gold", 2);
  Play("see lockedNote; gone EnterMigonBtn; gone SaodangBtn; tap CloseMapInfoBtn; gone level1/lock; see level2/lock");
  Play("tidy; tap CloseBtn; tap CloseBtn; see wujinpata_lock");
  EXPECT_ANY_THROW(Play("tap middle_wujinpata_Button"));

  Play("tap middle_shouhuzhan_Button; gone shouhuzhanPart/wujinpaihang_Button; gone lockgo; tap right_Button");
  Play("see lockgo; state icon_Button locked; tidy");
  Base().pveMaxLevel = 31;
  Play("tap CloseBtn; tap middle_wujinpata_Button; see knLock; see emngLock; tidy; tap kunnanBtn");
  Play("gone wujinpataPart/levelxuanzhe; tap ptBtn; see wujinpataPart/nomal; gone wujinpataPart/saodangBtn");
}

TEST_F(PlayModes, EquipmentNeedsRoomAndASweepSellsTheTickedQualities) {
  OpenDungeonLevel("equip", 14);
  // With every quality ticked the loot is sold at once: the bag stays at 20 items and the gold
  // grows instead.
  SetAutoSaleQualities({1, 2, 3, 4, 5, 6});
  const int gold = Base().money;
  Play("tap SaodangBtn; until AwardList[1]/yijingqu");
  CloseRewards();
  EXPECT_EQ(Bag(), 20);
  EXPECT_GT(Base().money, gold);

  // Thirty items fill the bag, which must stop both the sweep and the entry before a ticket is
  // spent; the 11 at the end shows only the first sweep's cost.
  Player().UpDataServerPlayerItemDataList(Records<PlayerItemData>(30, Player().ReturePlayerItemList()[0]));
  for (const char* button : {"tap SaodangBtn", "tap EnterMigonBtn"}) {
    Play(button);
    SeeToast("背包格已满");
  }
  Play("tap CloseMapInfoBtn; tap level14/Enter_Button");
  EXPECT_FALSE(IsRed("EnterMigonBtn"));
  EXPECT_EQ(Record(RuchangjuanNum).Extend, 11);
}

TEST_F(PlayModes, TheLastTicketPaysOneSweep) {
  Record(RuchangjuanNum).Extend = 1;
  OpenDungeonLevel("gold", 14);
  const int gold = Base().money;
  EXPECT_TRUE(IsRed("EnterMigonBtn"));
  // All three clicks come before a reply, with a single ticket left. Only the first may count, so
  // the gold grows by one reward and the tickets end at 0, not below.
  for (const char* button : {"SaodangBtn", "SaodangBtn", "EnterMigonBtn"}) ClickAtOnce(button);
  CloseRewards();
  for (const char* button : {"tap SaodangBtn", "tap EnterMigonBtn"}) {
    Play(button);
    SeeToast("入场券不足");
  }
  EXPECT_FALSE(IsRed("EnterMigonBtn"));
  EXPECT_EQ(Base().money, gold + ParseRewardList(Tables().GetMigongDataById(414)->BossReward)[0].count);
  EXPECT_EQ(Record(RuchangjuanNum).Extend, 0);
}

TEST_F(PlayModes, ARefusedAwardSpendsNeitherTicketNorAttemptNorRun) {
  // Three awards are refused in turn: a dungeon sweep, a tower sweep and the payment for a run
  // that is given up. Each must leave its price unspent and log one problem.
  RefuseAwards();
  OpenDungeonLevel("equip", 14);
  Play("tap SaodangBtn");
  SeeToast("服务器*");
  Play("tap CloseMapInfoBtn; tap CloseBtn; tap CloseBtn; tap middle_wujinpata_Button; tap ptBtn");
  Play("tap wujinpataPart/saodangBtn");
  SeeToast("服务器*");
  SaveTowerRun(203, 12);
  Play("tap wujinpataPart/xuanzhecloseBtn; tap emengBtn; wait 0.5; tap QUXIAOBtn");
  SeeToast("服务器*");

  EXPECT_THAT(TakeProblems(), testing::SizeIs(3));
  EXPECT_FALSE(IsScreenShown("GetAwardPanel"));
  EXPECT_EQ(Bag(), 20);
  EXPECT_EQ(Record(RuchangjuanNum).Extend, 12);
  EXPECT_EQ(Record(WujinPataDate).EventStr, "0");
  EXPECT_EQ(Record(WujinPataDate).Extend, 0);
  // The saved run survives the refusal, so its payment is not lost.
  EXPECT_EQ(Preferences::GetInt(PreferenceKey::SavedLevel(WanFaType::HuanJin)), 203);
}

TEST_F(PlayModes, SweepsAndRunsOfTheGuardWarShareThreeAttempts) {
  const int gems = Base().crystal;
  Play("tap wanfaBtn; tap middle_shouhuzhan_Button; tap left_Button; tap left_Button; tap icon_Button");
  for (int sweep = 0; sweep < 2; ++sweep) {
    Play("tap shouhuzhanPart/saodangBtn; wait 1; count AwardList 4");
    CloseRewards();
  }
  // Two sweeps bring 140 gems each, 280 together, and leave one of the three attempts for the run
  // below.
  EXPECT_EQ(Base().crystal, gems + 2 * 140);
  EXPECT_GT(ProgressOfDailyMission(30), 0);

  // A stored difficulty of 4 must not reach this run, which belongs to level 301 and has to start
  // with 0.
  Preferences::SetInt(PreferenceKey::kGuardWarDifficulty, 4);
  Play("see shouhuzhanPart/attemptsText 1; tap shouhuzhanPart/tiaozhanBtn");
  AwaitLevel();
  EXPECT_EQ(ThisRun().migongId, 301);
  EXPECT_EQ(ThisRun().wujinNandu, 0);
  Play("end lost; home");
  // A lost run may or may not show rewards; the panel is closed if it is there, so that it does
  // not cover the next taps.
  if (IsScreenShown("GetAwardPanel")) CloseRewards();
  Play("see shouhuzhanPart/wujinpataNum_Text 0; tap icon_Button; tap shouhuzhanPart/tiaozhanBtn");
  SeeToast("今天挑战次数已用尽");
  EXPECT_FALSE(IsRed("shouhuzhanPart/tiaozhanBtn"));
  Clock::Skip(kSecondsADay);
  Play("until shouhuzhanPart/attemptsText 3");
  EXPECT_TRUE(IsRed("shouhuzhanPart/tiaozhanBtn"));
}

TEST_F(PlayModes, TheNightmareTakesTheChosenDifficultyWithinItsBounds) {
  Play("tap wanfaBtn; tap middle_wujinpata_Button; tap emengBtn; state wujinpataPart/nanduSubBtn locked");
  Play("see wujinpataPart/nandu_Text \"默认\"");
  // Five steps lead from the default to the highest difficulty, where the button locks; the run
  // then has to carry 5.
  for (int press = 0; press < 5; ++press) Play("tap wujinpataPart/nanduIncBtn");
  Play("state wujinpataPart/nanduIncBtn locked");
  Play("see wujinpataPart/nandu_Text \"神级\"; tap wujinpataPart/tiaozhanBtn");
  EXPECT_EQ(ThisRun().migongId, 203);
  EXPECT_EQ(ThisRun().huanjinNandu, 5);
  EXPECT_EQ(Record(WujinPataDate).EventStr, "1");
}

TEST_F(PlayModes, GivingUpANightmarePaysItsFloorsAndUploadsOnlyABetterScore) {
  const Peer& peer = SwitchOnPeer();
  Preferences::SetInt(PreferenceKey::kTowerDifficulty, 3);
  Play("tap wanfaBtn; tap middle_wujinpata_Button");
  // Both runs end with the same score. Each pays 12 floors * 4 = 48 gems, but only the first beats
  // the best score so far and is uploaded.
  for (int run = 0; run < 2; ++run) {
    const int gems = Base().crystal;
    SaveTowerRun(203, 12);
    Play("tap ptBtn; gone wujinpataPart/levelxuanzhe; tap emengBtn; wait 0.5; tap QUXIAOBtn");
    CloseRewards();
    EXPECT_EQ(Base().crystal, gems + 12 * 4);
  }
  // A run without a cleared floor pays nothing and uploads nothing, but giving it up must still
  // remove it.
  SaveTowerRun(203, 0);
  Play("tap emengBtn; wait 0.5; tap QUXIAOBtn; wait 0.5; gone GetAwardPanel; gone unfinished3");
  const auto uploads = peer.Heard<C2G_UpWujinptaData>();
  // Stops the test here if the number is wrong, because the lines below read the first upload.
  ASSERT_EQ(uploads.size(), 1);
  EXPECT_EQ(uploads[0].playerHighData->levels, 1800);
  // The saved "101+1;102;0" is uploaded as bare ids, with 0 for the empty place, and the skills
  // 501 and 106 follow after "#" without their levels.
  EXPECT_THAT(uploads[0].playerHighData->playerformation,
              testing::MatchesRegex(R"(101\|102\|0\|1201\|1002.*#501\|106)"));
  Play("tap wujinpataPart/wujinpaihang_Button; see wujinpataPart/OneInfo/HeroRankNum_Text 8");
  Play("tap wujinpataPart/OneInfo; see wujinpataPart/hero \"云岚\"; count wujinpataPart/TroopsGrid 2");
}

TEST_F(PlayModes, ARankedFormationThatIsDamagedShowsWhatCanBeRead) {
  Peer& peer = SwitchOnPeer();
  // Of this text one hero and one troop can be read, and with no "#" there are no skills. The
  // empty text below must not open the details at all.
  peer.guardRanking[0]->playerformation = "101|x|99999|1001";
  peer.guardRanking[1]->playerformation = "";
  Play("tap wanfaBtn; tap middle_shouhuzhan_Button; tap shouhuzhanPart/wujinpaihang_Button; tap \"镇北大将军\"");
  Play("gone shouhuzhanPart/wujiangxiangqing; tap \"柳溪渔父\"; see shouhuzhanPart/hero \"云岚\"");
  Play("count shouhuzhanPart/TroopsGrid 1; count shouhuzhanPart/skillView_Content 0; tidy");
}

TEST_F(PlayModes, AMissionLeadsToTheDungeonsOnlyWhileTheScreenIsShown) {
  // The event arrives first while the screen is closed and must not be remembered: the next
  // opening still shows the first page. Sent again with the screen open, it turns to the dungeons.
  Play("tap wanfaBtn; tap CloseBtn; send OPEN_WANFA_PLAYERGUIDE 1; tap wanfaBtn; see middle");
  Play("send OPEN_WANFA_PLAYERGUIDE 1; see middleNext; gone middle");
}

}  // namespace
}  // namespace ember
