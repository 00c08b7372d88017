// From the arena into real levels and back, against the stand-in.
#include "game/level/cards/arena_text.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/screens/modes/arena/arena_rules.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/game/screens/modes/in_the_modes.h"
#include "tests/game/support/peer.h"

namespace ember {
namespace {

// Starts each test on the arena panel with the peer's data loaded. A fight goes through Attack()
// and FightToTheEnd(), after which Reported() tells what the game sent to the peer.
class ArenaFights : public InTheModes {
 protected:
  ArenaFights() {
    JoinPeersArena();
    Play("wait 0.1; tap jingjichangBtn; until PVPPanel");
  }
  void Attack(int site) {
    // Without a board of his own the player is refused, so one is given before the attack.
    GivePlayerABoard();
    Play(fmt::format("tap site{}/clickbtn", site));
    // The toggle exists where a city is occupied, and picks the occupier as the opponent instead
    // of the owner.
    if (CanSee("zlz_Tog")) Play("tap zlz_Tog");
    Play("tap jingongbtn");
    AwaitLevel();
  }
  void FightToTheEnd(std::string_view result) {
    Play(fmt::format("until phase end; until {}; home; see PVPPanel", result));
  }
  // "opponent type owner won site" of the only result.
  std::string Reported() const {
    const auto results = peer.Heard<C2G_SetPvpFightReslut>();
    // Any other count is returned as text, so a report that is missing or sent twice fails the
    // comparison and names the number.
    if (results.size() != 1) return fmt::format("{} results", results.size());
    const C2G_SetPvpFightReslut& one = results[0];
    return fmt::format("{} {} {} {} {}", one.fightUserId, one.fightType, one.chengzhuId, one.winResult, one.posId);
  }
  static std::string StoredBoard() { return Player().GetFormationDatasDict().at(kArenaSnapshot)->formation; }

  // Initialized before the constructor's body runs, so the peer is already on when
  // JoinPeersArena() is called there.
  Peer& peer = SwitchOnPeer();
};

// The refusals come one by one: no board of his own, for an attack and for a revolt, then no board
// on the other side, then no tickets. The red dot appears when both boards and a ticket are there.
TEST_F(ArenaFights, NoTicketIsSpentWithoutBothBoards) {
  Play("tap site1/clickbtn; tap jingongbtn");
  SeeToast("请先完成编队演练");
  EXPECT_FALSE(IsRed("jingongbtn"));
  Play("tap FormationPart/closeBtn; tap selfcitybtn; tap zhanlingzhe_zhanlingzheinfo/action");
  SeeToast("请先完成编队演练");
  GivePlayerABoard();
  Play("tap SelfInfoPart/closeBtn; tap site4/clickbtn; tap jingongbtn");
  SeeToast("对方尚未布阵");
  EXPECT_EQ(ArenaTickets()->Extend, 10);
  Play("tap FormationPart/closeBtn; tap site1/clickbtn");
  EXPECT_TRUE(IsRed("jingongbtn"));
  ArenaTickets()->Extend = 0;
  Play("tap FormationPart/closeBtn; tap site1/clickbtn; tap jingongbtn");
  SeeToast("竞技场入场券不足");
  EXPECT_FALSE(IsRed("jingongbtn"));
  Play("tap FormationPart/closeBtn; tap selfcitybtn");
  EXPECT_FALSE(IsRed("zhanlingzhe_zhanlingzheinfo/action"));
}

TEST_F(ArenaFights, AWinMakesACaptiveAndAReport) {
  Attack(1);
  EXPECT_EQ(ThisRun().pvpFenShu, 15);
  FightToTheEnd("pvpPointText \"[+15]\"");
  // Opponent 1, type 0, no owner, won, site 1.
  EXPECT_EQ(Reported(), "1 0 0 1 1");
  Play(
      "see site1/chengming \"柳溪渔父\"; see RankText 1020; see ruchangjuanNum_Text 9; tap zhanbaobtn; count mail_list "
      "4");
  Play("tap close_Button; tap paihangbBtn_Button; see OneInfo/HeroRankNum_Text 9");
}

TEST_F(ArenaFights, ALossIsReportedOnce) {
  Attack(2);
  FightToTheEnd("giveUpObj");
  EXPECT_EQ(Reported(), "2 0 0 0 2");
  Play("see site2/lingguo; see RankText 1000");
}

TEST_F(ArenaFights, AnOccupiedCityIsWonFromItsOccupier) {
  Attack(3);
  FightToTheEnd("couniteBtn");
  // The opponent is occupier 4 while 3 remains the owner, and the type is 2. Once won, the site
  // offers no further fight.
  EXPECT_EQ(Reported(), "4 2 3 1 3");
  Play("tap site3/clickbtn; gone zlz_Tog; gone jingongbtn");
}

TEST_F(ArenaFights, ARevoltFreesTheCity) {
  GivePlayerABoard();
  Play("see selfcitybtn/zhanlingzhe; tap selfcitybtn; tap zhanlingzhe_zhanlingzheinfo/action");
  AwaitLevel();
  FightToTheEnd("couniteBtn");
  // A revolt has type 1 and site 0, since it is fought over the player's own city.
  EXPECT_EQ(Reported(), "6 1 0 1 0");
  Play("gone selfcitybtn/zhanlingzhe; tap selfcitybtn; gone zhanlingzhe_zhanlingzheinfo");
}

TEST_F(ArenaFights, AFullCityWarnsOnceAndTakesNoTicketBeforeTheYes) {
  GivePlayerABoard();
  // Fills the list to 5, the number at which the warning appears, with copies of the first
  // captive; the list must have one to copy.
  Player().GetCaptiveList().resize(5, Player().GetCaptiveList()[0]);
  Play("tap site1/clickbtn; tap jingongbtn; until CommonPanel \"城民已满*\"; wait 0.5; tap QUXIAOBtn");
  EXPECT_EQ(ArenaTickets()->Extend, 10);
  // The warning was answered with no, yet the second attempt starts without asking again and takes
  // the ticket.
  Play("tap jingongbtn; gone PVPPanel");
  EXPECT_EQ(ArenaTickets()->Extend, 9);
}

TEST_F(ArenaFights, TheYesToThatWarningStartsTheFight) {
  GivePlayerABoard();
  Player().GetCaptiveList().resize(5, Player().GetCaptiveList()[0]);
  Play("tap site1/clickbtn; tap jingongbtn; wait 0.5; tap QUEDINGBtn; gone PVPPanel");
  EXPECT_EQ(ArenaTickets()->Extend, 9);
}

TEST_F(ArenaFights, TheClockRunsOutAndTheFightIsLost) {
  // Set before the attack, because the level is built from this army.
  peer.armies[kWeakNeighbour]->formation3 = "PVPV3|1+102+2,2+1#90000000+1+900+0+0+1.4+0+1#";
  Attack(1);
  Play("until phase battle");
  // Shortens the battle to its last seconds. It has to wait for the battle phase, when this clock
  // is running.
  Master().clock.secondIndex = 2;
  FightToTheEnd("giveUpObj");
  EXPECT_EQ(Reported(), "1 0 0 0 1");
}

TEST_F(ArenaFights, ALastBlowInTheLastSecondWins) {
  peer.armies[kWeakNeighbour]->formation3 = "PVPV3|1+102+2,2+1#90000000+1+900+0+0+1.4+0+1#";
  Attack(1);
  Play("until phase battle; wait 2");
  // The enemy falls while the clock is at its last second, and the victory must count before the
  // timeout does.
  Master().clock.secondIndex = 1;
  EndFight();
  FightToTheEnd("couniteBtn");
  EXPECT_EQ(Reported(), "1 0 0 1 1");
}

TEST_F(ArenaFights, TheDrillStoresTheBoardWithWhichHeThenAttacks) {
  const int powerBefore = OwnArenaCard().power;
  Play("tap SeeInfo_Btn; tap GoPvpFormation_Button");
  AwaitLevel();
  Play("play end; home; see PVPPanel; tap SeeInfo_Btn; tidy");
  const std::string board = StoredBoard();
  const std::vector<PvpGridSnapshot> cells = TryParsePvpFormation(board);
  // Makes sure that the loops over the cells below have something to compare.
  ASSERT_GT(cells.size(), 2);
  EXPECT_NE(OwnArenaCard().power, powerBefore);
  // The new power must have reached the peer too, not just the player's own card.
  EXPECT_EQ(peer.own->playerPVPInfo->power, OwnArenaCard().power);
  for (const PvpGridSnapshot& cell : cells) {
    Play("tap " + FormatIndex(cell.GridIndex));
    if (cell.CardType != CardType::Building) EXPECT_EQ(ReadNumber("Status/hp"), cell.Attributes.Hp);
  }

  Play("tap GoPvpFormation_Button");
  AwaitLevel();
  Play("until phase card; wait 3; tap ParuseGame_Btn; tap fangqi_Button; wait 0.5");
  // The question before giving up does not have to appear, so it is answered when it is there.
  if (IsScreenShown("CommonPanel")) Play("tap QUEDINGBtn");
  Play("until PVPPanel; until gone LoadingPanel");
  // Emptied first, so the board compared next can only come from the fetch. The drill that was
  // given up must not have replaced it.
  Player().GetFormationDatasDict().clear();
  Finish(PlayerFormationHelper::OnGetFormationAsync(false));
  EXPECT_EQ(StoredBoard(), board);

  // Attack() is not used here, as it would give the player another board in place of the one from
  // the drill.
  Play("tap site1/clickbtn; tap jingongbtn");
  AwaitLevel();
  for (const PvpGridSnapshot& cell : cells)
    Play(fmt::format("see cell {} {}", FormatIndex(cell.GridIndex), cell.CharacterId));
  Play("see enemy 2,2 102; see enemy 1,2 1001 2");
  FightToTheEnd("couniteBtn");
  EXPECT_EQ(Reported(), "1 0 0 1 1");
}

}  // namespace
}  // namespace ember
