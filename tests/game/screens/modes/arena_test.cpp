/*
 * Checks the arena on two levels. Plain tests call the rule functions with numbers on both sides
 * of their limits; fixture tests play scenarios on the running screen against a peer object. A
 * scenario test changes the peer's captives, armies or reports before it enters, so that the
 * screen loads them, and afterwards reads from Heard how many requests arrived. The viewer tests
 * need no such data: they store a board text as the arena snapshot and look at what is drawn from
 * it.
 */
#include "engine/ui/canvas.h"
#include "game/screens/modes/arena/arena_rules.h"
#include "game/screens/modes/arena/board_reading.h"
#include "tests/game/screens/modes/in_the_modes.h"
#include "tests/game/support/peer.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Arena : public InTheModes {
 protected:
  Arena() { JoinPeersArena(); }
  void Enter() { Play("wait 0.1; tap jingjichangBtn; until PVPPanel"); }
  // Needs the arena to be open already, since it taps a button there; the board is stored first so
  // that the viewer finds it.
  void ViewBoard(const std::string& board) {
    Player().CreateFormationData(kArenaSnapshot, board);
    Play("tap SeeInfo_Btn");
  }
  // Counts the whole subtree without the object itself: two children, one of them with a child of
  // its own, give 3.
  static int ObjectsBelow(const Object& object) {
    int count = object.ChildCount();
    for (const Object* child : object.PeekChildren()) count += ObjectsBelow(*child);
    return count;
  }

  // Member initializers run after the base constructor and before the constructor's body, so the
  // veteran is logged in, then the peer is switched on, and only then JoinPeersArena runs.
  Peer& peer = SwitchOnPeer();
};

TEST(ArenaRules, PointsFallWithTheLeadInPower) {
  // Neighbouring cases stand on the two sides of a limit. A lead of -3000 means 5000 against 8000
  // and gives 25; one point less of a gap gives 24.
  const std::pair<int, int> cases[] = {{-3000, 25}, {-2999, 24}, {-2000, 24}, {-1999, 23}, {1000, 23}, {1001, 18},
                                       {2000, 18},  {2001, 17},  {3000, 17},  {3001, 16},  {4000, 16}, {4001, 15}};
  for (const auto& [lead, points] : cases) EXPECT_EQ(addRank(5000, 5000 - lead), points) << lead;
}

TEST(ArenaRules, PrizesGoByTierRowAndWeek) {
  EXPECT_EQ(PrizeOf(2, 0), (WeeklyPrize{3000, 10000, 6}));
  EXPECT_EQ(PrizeOf(2, 1), (WeeklyPrize{1500, 5000, 2}));
  EXPECT_EQ(PrizeOf(3, 3), (WeeklyPrize{500, 2000, 0}));
  // The cases fit weeks counted from day 1 and a cycle of six troops: day 366 comes after 365 / 7
  // = 52 full weeks, and 52 mod 6 = 4 leads to the fifth troop, 5009.
  for (const auto& [day, troop] : {std::pair(1, 1009), {8, 2009}, {42, 6009}, {43, 1009}, {366, 5009}}) {
    EXPECT_EQ(TroopOfTheWeek(day), troop);
  }
  EXPECT_EQ(getLevelName(4), "新手场");
}

TEST_F(Arena, TheCityGrowsWithTheCampaign) {
  for (const auto& [level, captives] : {std::pair(49, 2), {50, 3}, {69, 3}, {70, 4}, {89, 4}, {90, 5}}) {
    Base().pveMaxLevel = level;
    EXPECT_EQ(getfulumaxnum(), captives);
  }
}

TEST_F(Arena, CaptivesTakeTheirSitesBeforeNeighboursAndLeaveThemAtOnce) {
  // Captive 12 has site 0, which is no place of its own, so it gets site 1 and pushes the first
  // neighbour on to site 2.
  for (const auto& [id, site] : {std::pair(11, 6), {12, 0}}) {
    peer.captives.push_back(New(CaptiveData{New(PlayerPVPBaseData{id, fmt::format("民{}", id)}), 0, 0, site}));
  }
  Enter();
  Play("see site6 \"雪岭阿七\"; see site1 \"民12\"; gone site1/clickbtn; see site2 \"柳溪渔父\"; see site7/Mist");
  Play("see site4/zhanlingzhe; gone site3/zhanlingzhe; tap selfcitybtn; see nowczi_Text 3");
  // Nothing answers requests between this click and the reading, so the count has to drop from 3
  // to 2 without waiting for the peer.
  ClickAtOnce("fulu_list[3]/action");
  EXPECT_EQ(ReadText("nowczi_Text"), "2");
  Play("wait 0.1; tap SelfInfoPart/closeBtn; see site1 \"柳溪渔父\"; see site5/Mist");
  EXPECT_EQ(peer.Heard<C2G_SheMianFulo>().size(), 1);
  EXPECT_EQ(peer.captives.size(), 2);
}

TEST_F(Arena, AnOccupiedCityIsAttackedOnlyThroughItsOccupier) {
  Enter();
  // The second opening must manage with the army that the first one fetched, hence a single
  // request at the end.
  for (int opening = 0; opening < 2; ++opening) {
    Play("tap site3/clickbtn; see playername_text \"采莲小娘\"; state self_Tog on; gone jingongbtn; tap zlz_Tog");
    Play("see playername_text \"黑风寨主\"; see jingongbtn; see FormationPart/TroopsGrid \"骷髅兵\"; tidy");
    Play("tap FormationPart/closeBtn");
  }
  EXPECT_EQ(peer.Heard<C2G_GetPlayerFightInfo>().size(), 1);
}

TEST_F(Arena, ReportsAreReadVisitedAndDeletedOnce) {
  Enter();
  Play("tap zhanbaobtn; see mail_list[1]/mail_weidu; see mail_list[1] \"2026/01/05*08:00\"");
  Play(
      "tap mail_list[1]/mailbtn; tap mail_list[1]/mailbtn; see mail_list[1]/mail_yidu; see zhanbaopart/card "
      "\"铜皮校尉\"");
  Play("tap fangwenBtn; see playername_text \"铜皮校尉\"; gone jingongbtn; tap FormationPart/closeBtn");
  // Reports 2 and 3 are opened too, yet one update is expected in all, so opening these two must
  // send none.
  Play("tap mail_list[2]/mailbtn; tap fangwenBtn; see jingongbtn; tap FormationPart/closeBtn");
  Play("tap mail_list[3]/mailbtn; gone ZhanbaoGo_info");
  EXPECT_EQ(ReadText("mail_contentPart"), "删除");
  Play("tap delZhaobaoBtn; gone mail_contentPart; count mail_list 2");
  EXPECT_EQ(peer.Heard<C2G_UpdateFightReport>().size(), 1);
  EXPECT_EQ(peer.Heard<C2G_DelFightReport>().size(), 1);
  EXPECT_EQ(peer.reports.size(), 2);
}

TEST_F(Arena, EachRefusalIsOneToastAndOpensNothing) {
  Enter();
  for (const char* button : {"site1/clickbtn", "selfcitybtn", "paihangbBtn_Button", "zhanbaobtn"}) {
    Play(fmt::format("peer refuses \"稍后再试\"; tap {}; gone LoadingMask", button));
    SeeToast("稍后再试");
    // Taking the problems in each pass keeps the count at one per button instead of adding up.
    EXPECT_THAT(TakeProblems(), testing::SizeIs(1));
  }
}

TEST_F(Arena, EventsChangeNothingWhileItIsHidden) {
  Enter();
  Play("tap CloseBtn; send PVP_ZHAOBAO_SHOW; send PVP_PAIHANGBANG_SHOW 3; send OPEN_PVP_PANEL; gone zhanbaopart");
  Play("gone phbpart; send PVP_PAIHANGBANG_SHOW 3; see OneInfo/paimingGo \"3\"");
}

TEST_F(Arena, AnArmyThatIsDamagedShowsWhatCanBeRead) {
  PlayerFightData& army = *peer.armies[kWeakNeighbour];
  army.heroList = {New(PlayerHeroData{.heroId = 987, .skills = "501+1|x|99999+1"})};
  // Good entries stand among unknown ids and a last one that is cut short; one troop and two
  // skills must survive.
  army.formation3 = "PVPV3|2+1009+0,0+4#1|2+1009+0,1+2#1|2+0+0,2+1#1|2+77+1,1+1#1|1+987+2,2+1#1#106+2;113+0|2+2001+";
  peer.armies[kStrongNeighbour]->heroList.clear();
  Enter();
  Play("tap site1/clickbtn; count FormationPart/TroopsGrid 1; count FormationPart/skillView_Content 2; tidy");
  Play("tap FormationPart/closeBtn; tap site2/clickbtn; count FormationPart/TroopsGrid 3");
  TakeProblems();
}

TEST_F(Arena, TheViewerTellsWhatTheBoardSaysAndElseWhatTheTableSays) {
  Enter();
  // In the first unit 300 is shown as hp, 5 as def and the last 2 as Lv2, while skill 101 is
  // listed twice and shown once. The entries for 1001 lie at 5 or -1, or break off, so none
  // becomes a figure.
  ViewBoard(
      "PVPV3|2+2008+1,2+5#300+20+5+0+0+1500+0+2#101+2;101+3|1+101+2,2+1#0+x|4+1+0,0+1#0+0+0+0+0+0+0+3#|"
      "2+1001+5,0+1#1|2+1001+-1,3+1#1|2+77+4,4+1#1|2+1001+3,3");
  Play("see Chakan/fuhero1 \"石翁\"; gone Chakan/fuhero2; gone emptyBoard; tap 1,2; see UnitName \"鹿角祭司Lv2\"");
  Play("see hp 300; see def 5; see gongsu 0.7; count Chakan/skillView_Content 1; tap 2,2; see hp 1800; see gongsu 0");
  Play("tap 0,0; see UnitName \"农场Lv3\"; see Detail \"*+6*\"; gone atts; tap 4,4; see hp 0; tidy");
  EXPECT_EQ(WidgetNamed("PvpFormationFigure_2008")->Get<OwnOrder>()->order, 102);
  EXPECT_TRUE(WidgetNamed("PvpFormationBuilding_1")->Child(2)->IsActive());
  EXPECT_THAT(WidgetsNamed("PvpFormationFigure_1001"), IsEmpty());

  const int objects = ObjectsBelow(*WidgetNamed("Chakan"));
  // Each opening has to replace the figures of the one before; if any stayed behind, the count
  // would grow.
  for (int opening = 0; opening < 50; ++opening) ClickAtOnce("SeeInfo_Btn");
  EXPECT_EQ(ObjectsBelow(*WidgetNamed("Chakan")), objects);
  Play("tap Close_Btn");
  ViewBoard("PVPV4|1+101+2,2+1#0");
  Play("see emptyBoard");
}

TEST_F(Arena, AnOlderBoardTakesItsSkillsFromTableAndHero) {
  const auto hero = New(PlayerHeroData{.heroId = 101, .skills = "999+1|107+2|520+0"});
  hero->equipList = {New(PlayerItemData{.skill = "113+2"})};
  const auto units = ParseFormation3("PVPV2|2+2008+1,2+5#1#105+101|1+101+2,2+1#1#106");
  const auto idsOf = [&](const FormationUnitInfo& unit) {
    std::vector<int> ids;
    for (const SkillEntry& skill : GetDisplaySkillIds(unit, {hero})) ids.push_back(skill.id);
    return ids;
  };
  // The board's own skills come first, in ascending order. For the hero below, 107 comes from its
  // skills and 113 from its equipment, while 999+1 and 520+0 are left out.
  EXPECT_THAT(idsOf(units.at(0)), ElementsAre(101, 105, 552, 137, 527));
  EXPECT_THAT(idsOf(units.at(1)), ElementsAre(106, 501, 107, 113));
}

}  // namespace
}  // namespace ember
