/*
 * Plays the formation screen with an advanced player and checks what it shows and what it leaves
 * in the formation text. The fixture starts the game and logs in; a test then prepares the
 * player's data, opens the panel by an event, presses widgets by name and reads the data back. The
 * text has three parts divided by `|`, for heroes, troops and skill groups, with the ids of a part
 * joined by `+` and 0 for an empty slot. Data has to be prepared before the panel is opened. Only
 * the FormationBonds test does without a started game.
 */
#include <set>

#include "engine/draw/figure/figure.h"
#include "engine/draw/figure/figure_paint.h"
#include "game/data/text_forms.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/guide_marks.h"
#include "game/records/service/record_store.h"
#include "game/screens/army/formation/formation_bonds.h"
#include "game/screens/army/troop_detail.h"
#include "game/screens/lobby/hall/game_hall_manager.h"
#include "tests/game/screens/army/army_screens.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/tables.h"
#include "tests/play/tidy.h"

namespace ember {
namespace {

using namespace UINotifEnum;
using testing::IsEmpty;

using Formation = AsVeteran;

// Gives a reference, so assigning to it changes the player's own formation, not a copy.
std::string& FormationOf(int id) { return Player().GetFormationDatasDict().at(id)->formation; }

TEST_F(Formation, SubHeroSlotsOpenAfterTheirChapters) {
  FormationOf(kMainFormation) = "101+102+103|1001+2001+6001|601+604+614";
  // The pairs sit on both sides of each border: at 40 both slots are locked, 41 opens the first,
  // 60 changes nothing and 61 opens the second.
  for (const auto& [level, open] : {std::pair(40, 0), {41, 1}, {60, 1}, {61, 2}}) {
    Base().pveMaxLevel = level;
    Send(OPEN_FORMATION_PANEL, kMainFormation);
    EXPECT_EQ(CanSee("fuhero1/NameText") + CanSee("fuhero2/NameText"), open) << level;
    // Each slot shows either a name or a lock, so the two sums always make 2.
    EXPECT_EQ(CanSee("fuhero1/LockHero") + CanSee("fuhero2/LockHero"), 2 - open) << level;
  }
}

TEST_F(Formation, TheHallShowsTheNewArmyAndTheNextLevelDealsIt) {
  Send(OPEN_FORMATION_PANEL, kMainFormation);
  // In turn: another hero, another troop in the first slot, the third slot emptied, and the panel
  // closed, after which the hall has to show the change.
  for (const char* place :
       {"genghuan_Button", "\"石翁\"", "SelectFrame_heroOk_Button", "fenBingList[1]/Troops_Button", "\"弓手\"",
        "SelectOkBtn", "fenBingList[3]/HaveHero_xiazhenButton_Button", "FormationPanel/CloseBtn"}) {
    TapWidget(place);
  }
  std::set<std::string> inTheHall;
  for (const Ref<Object>& unit : GameHallManager::Instance->xunlianObjList) {
    inTheHall.insert(unit->Get<Figure>()->Data()->name);
  }
  const auto icon = [](int id) { return Tables().GetBaseCreatureDataByID(id)->Icon; };
  // The hero stands there under its icon with "_Q". The second troop appears with the icon of
  // 2201, although the level below deals it as 2001.
  EXPECT_EQ(inTheHall, (std::set{icon(102) + "_Q", icon(1002), icon(2201)}));

  StartLevel({.id = 16});
  // The emptied slot stays in its place as 0 and the others do not move up.
  EXPECT_THAT(Game().pools.troopFormation, testing::ElementsAre(1002, 2001, 0));
}

TEST_F(Formation, TheTallestTroopStaysBelowItsNameFromTheFirstOpeningOn) {
  // The troop is given before the panel opens, so that the detail view can find it.
  Player().UpDataLocalPlayerBuduiDataList({New(PlayerBuduiData{6007, 7, 0})});
  Send(OPEN_FORMATION_PANEL, kMainFormation);
  WidgetNamed("Uptroops_Tuarms")->Get<TroopDetail>()->Open(6007, nullptr);
  RunSeconds(1);
  const Ref<Figure> figure = WidgetNamed("info_icongo")->GetBelow<Figure>();
  // Turns the painted height into a share of kFigureHeight and then into the space of the figure's
  // owner.
  const Vec3 top = figure->LocalPoint({0, PaintedHeightOf(*figure->Data()) / kFigureHeight});
  const float room = WidgetNamed("info_icongo")->Get<Rect>()->Height();
  const float feet = figure->Owner().Get<Rect>()->AnchoredPosition().y;
  // The owner's scale is applied to the top and the height of the feet is added. The sum has to
  // meet the height of the box within 1, neither above it nor far below.
  EXPECT_NEAR(feet + top.y * figure->Owner().LocalScale().y, room, 1);
}

TEST_F(Formation, TheArenasFormationIsEditedApartButItsBondsAreTheMainOnes) {
  // Both formations are read before anything is pressed, so the parts that must not change can be
  // compared afterwards.
  const FormationSlots main = ParseFormation(FormationOf(kMainFormation));
  const FormationSlots arena = ParseFormation(FormationOf(kArenaFormation));
  Send(OPEN_FORMATION_PANEL, kArenaFormation);
  EXPECT_TRUE(CanSee("isjjcgo"));
  for (const char* place : {"genghuan_Button", "\"阿雪\"", "SelectFrame_heroOk_Button", "SwitchSkill",
                            "skillGroupRoot[1]/ReplaceBtn", "Replace_Btn"}) {
    TapWidget(place);
  }
  // The new hero lands in the arena's text alone, whose own skill groups stay as they were.
  EXPECT_EQ(ParseFormation(FormationOf(kArenaFormation)),
            (FormationSlots{{104, 0, 0}, arena.troops, arena.skillGroups}));
  // The bond that was replaced on the arena's screen is written to the main formation, while its
  // heroes and troops stay.
  EXPECT_EQ(ParseFormation(FormationOf(kMainFormation)), (FormationSlots{main.heroes, main.troops, {603, 604, 614}}));
}

TEST_F(Formation, ABondTellsWhatItsSkillsDoAtTheLevelOfTheirBooks) {
  const int bond = ParseFormation(FormationOf(kMainFormation)).skillGroups.front();
  // SkillChild holds skill ids joined by `+`; the first is the one whose text the detail view
  // shows.
  const int skill = ParseInts(Tables().GetSkillGroupDataByDoSkill(bond)->SkillChild, '+').front();
  const auto* book = Player().GetPlayerSkillBookDataList().Find(skill);
  ASSERT_TRUE(book);
  (*book)->level = 2;
  Send(OPEN_FORMATION_PANEL, kMainFormation);
  for (const char* place : {"SwitchSkill", "skillGroupRoot[1]/DetailButton"}) TapWidget(place);
  // The text has to follow the level of the book, 2, set before the panel was opened.
  EXPECT_EQ(ReadText("groupDetail/SingleSkillDetail"), Tables().GetSkillsLvid(skill, 2)->Detail);
}

TEST_F(Formation, OpensWithShortOrDamagedFormationsAndTroopsThatAreNotOwned) {
  const LogCatcher log;
  // Each pair holds a formation and the number of troops that may appear. In "0+0+0|1001+0+9999|0"
  // the 0 is an empty slot and 9999 is left out, so only 1001 remains.
  for (const auto& [formation, troops] :
       {std::pair("101", 0), {"101+0+0|7009", 1}, {"0+0+0|1001+0+9999|0", 1}, {"q01+0+0|1001+x+0|601", 1}}) {
    FormationOf(kMainFormation) = formation;
    Send(OPEN_FORMATION_PANEL, kMainFormation);
    int shown = 0;
    for (const int slot : {1, 2, 3}) shown += CanSee(fmt::format("fenBingList[{}]/HaveHero", slot));
    EXPECT_EQ(shown, troops) << formation;
    TapWidget("FormationPanel/CloseBtn");
  }
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(Formation, BondsThatCannotBeUsedAreReplacedByTheFirstOnesAndStored) {
  // Whether a bond is open depends on this level, so it is fixed before the cases are judged.
  Base().pveMaxLevel = 29;
  const std::pair<const char*, const char*> cases[] = {
      {"102+0+0|1001+0+0|603+605", "102+0+0|1001+0+0|603+605"},
      {"102+0+0|1001+0+0|603+0+605|more", "102+0+0|1001+0+0|601+604+614"},
      {"102+0+0|1001+0+0|601+604+609", "102+0+0|1001+0+0|601+604+614"},
      {"102+0+0|1001+0+0|601+604+999", "102+0+0|1001+0+0|601+604+614"},
      {"|1001|x", "101+0+0|1001|601+604+614"},
      {"102+0+0", "102+0+0|0+0+0|601+604+614"},
  };
  // Two good bonds are left alone, but one bad entry or a fourth part replaces the whole group by
  // 601+604+614. A missing hero part becomes 101+0+0 and a missing troop part 0+0+0, while the
  // short "1001" stays as written.
  for (const auto& [stored, repaired] : cases) {
    const LogCatcher log;
    FormationOf(kMainFormation) = stored;
    EXPECT_EQ(LoadServerFormation(), ParseFormation(repaired).skillGroups);
    EXPECT_EQ(FormationOf(kMainFormation), repaired);
    // The repair is logged only when the text changed. Without std::string the comparison would be
    // one of pointers.
    EXPECT_EQ(log.Has("已补回默认技能组"), std::string(stored) != repaired);
  }
  FinishRequests();
  LogInAgain();
  // After a new login the text comes from the store, so the repair of the last case has to have
  // been sent and not just made in memory.
  EXPECT_EQ(FormationOf(kMainFormation), "102+0+0|0+0+0|601+604+614");
}

TEST(FormationBonds, ALockedOneNamesTheChapterThatOpensIt) {
  LoadTablesAndPlayer();
  for (const Rec<SkillGroup>& bond : Tables().GetSkillGroupList()) {
    int chaptersWon = -1;
    // Raises the level chapter by chapter until the bond opens: 0 chapters won is level 11, 1 is
    // 21, 2 is 31. The bound of 20 ends the loop for a bond that never opens.
    do Player().PlayerBaseData->pveMaxLevel = (++chaptersWon + 1) * 10 + 1;
    while (!IsUnlocked(*bond) && chaptersWon < 20);
    // The bond is open by now, yet the tip still has to name its chapter. Only a bond that is open
    // from the start has an empty one.
    EXPECT_EQ(GetSkillGroupUnlockTip(*bond), chaptersWon ? fmt::format("通关第{}章解锁", chaptersWon) : "");
  }
}

TEST_F(Formation, AnUpgradeThatIsRefusedChangesNothing) {
  const Rec<PlayerBuduiData> troop = Player().GeBuduiDataById(1001);
  Send(OPEN_FORMATION_PANEL, kMainFormation);
  TapWidget("fenBingList[1]/HaveHero_UpButton_Button");
  // Sets what the player seems to own, presses upgrade and returns the toast. Level 7 and the
  // cards have to be unchanged each time, and TakeToast waits until the toast is gone, so the next
  // press reads its own.
  const auto press = [&](int gold, int cards) {
    Base().money = gold;
    troop->buduiNum = cards;
    TapWidget("Uptroops_Tuarms/upbtn");
    FinishRequests();
    PlayFrames(3);
    EXPECT_EQ(std::pair(troop->buduiLevel, troop->buduiNum), std::pair(7, cards));
    return TakeToast();
  };
  // When both are lacking, the gold is named first.
  EXPECT_EQ(press(0, 0), "货币不足");
  EXPECT_EQ(press(500'000, 0), "部队卡片不足");

  auto stored = DataCacheComponent::Get<PlayerBaseInfo>();
  // Now the player's data shows enough gold but the store has none, so the refusal has to come
  // from the service and still change nothing.
  stored.Money = 0;
  DataCacheComponent::Set(stored);
  EXPECT_EQ(press(500'000, 200), "货币不足");
}

TEST_F(Formation, TheTutorialPlacesTheFirstCandidateAndNeedsOne) {
  // This step comes before the panel is open and must not place anything; the first slot still
  // holds 1001 afterwards.
  Send(OPEN_FORMATION_PLAYERGUIDE, 604);
  Send(OPEN_FORMATION_PANEL, kMainFormation);
  EXPECT_EQ(ParseFormation(FormationOf(kMainFormation)).troops[0], 1001);
  Send(OPEN_FORMATION_PLAYERGUIDE, 602);
  EXPECT_EQ(ReadText("TroopsInfo/Hero_name_Text"), "赤羽枪卫");
  Send(OPEN_FORMATION_PLAYERGUIDE, 603);
  EXPECT_TRUE(CanSee("SelectTroopsTransForm[1]/Head_SelectTroops"));
  // Step 604 places the candidate that 603 picked and closes the frame, which turns 1001 into
  // 1002.
  Send(OPEN_FORMATION_PLAYERGUIDE, 604);
  EXPECT_FALSE(CanSee("SelectFrame_arms"));
  EXPECT_EQ(ParseFormation(FormationOf(kMainFormation)).troops[0], 1002);
  Send(OPEN_FORMATION_PLAYERGUIDE, 602);
  // In the second round the candidate is read from the list, not named, so the test holds
  // whichever troop is offered first.
  const std::string offered = ReadText("SelectTroopsTransForm[1]/TroopsName_Text");
  Send(OPEN_FORMATION_PLAYERGUIDE, 603);
  EXPECT_EQ(ReadText("TroopsInfo/Hero_name_Text"), offered);
  Send(OPEN_FORMATION_PLAYERGUIDE, 604);

  const LogCatcher log;
  // Without any troop there is no candidate. The steps have to pass without a logged problem and
  // without leaving the frame open.
  Player().GetPlayerBuduiDict().clear();
  for (const int step : {603, 604}) Send(OPEN_FORMATION_PLAYERGUIDE, step);
  EXPECT_FALSE(CanSee("SelectFrame_arms"));
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(Formation, AChangeWithoutTheTutorialReachesTheLeadersGoalToo) {
  Send(OPEN_FORMATION_PANEL, kMainFormation);
  // Opening the picker and closing it again is no change yet and must not set the mark.
  for (const char* place : {"fenBingList[1]/Troops_Button", "SelectFrame_arms/CloseButton"}) TapWidget(place);
  EXPECT_FALSE(HasGuideMark(kArmyChangedMark));
  TapWidget("fenBingList[1]/HaveHero_xiazhenButton_Button");
  EXPECT_TRUE(HasGuideMark(kArmyChangedMark));
}

TEST_F(Formation, AStoredPoolThatTheTableLacksBecomesTheFirst) {
  TempDataSave::SavePlayerStratagemPoolId(99);
  Send(OPEN_FORMATION_PANEL, kMainFormation);
  TapWidget("SwitchStratagem");
  EXPECT_EQ(ReadText("stratagemPanel/StratagemName"), "农业");
  // The replacement is stored as well, not only shown, so 99 does not come back at the next
  // opening.
  EXPECT_EQ(TempDataSave::LoadPlayerStratagemPoolId(), 1);
}

TEST_F(Formation, ThePickersHoldAllTroopsAndHeroes) {
  // The player gets every troop and, below, every hero before the panel opens, so both pickers are
  // checked at their fullest.
  for (const Rec<Creature>& troop : Tables().GetTroopsDataList(0)) {
    Player().UpDataLocalPlayerBuduiDataList({New(PlayerBuduiData{troop->ID, 12, 0})});
  }
  for (const Rec<Creature>& hero : Tables().GetHeroDataList())
    Player().CreatePlayerHeroData(hero->ID, 5, 60, 0, hero->Skill);
  Send(OPEN_FORMATION_PANEL, kMainFormation);
  TapWidget("genghuan_Button");
  EXPECT_THAT(UntidyThings(), IsEmpty());
  TapWidget("frame_arms_CloseBtn");
  TapWidget("fenBingList[1]/Troops_Button");
  EXPECT_THAT(UntidyThings(), IsEmpty());
}

}  // namespace
}  // namespace ember
