/*
 * Plays the hero panel the way a player does: an event opens it, taps on named widgets work it,
 * and the checks read the shown texts, the toasts and the player's data. Most tests act on hero
 * 101, whose record they often change directly before opening the panel, to reach a state that
 * would take long to play. Where a result has to outlast the session, the test logs in again and
 * reads the data anew.
 */
#include "engine/base/text.h"
#include "game/data/text_forms.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/player/guide_marks.h"
#include "game/player/request_helpers.h"
#include "game/records/service/record_store.h"
#include "tests/game/screens/army/army_screens.h"
#include "tests/play/tidy.h"

namespace ember {
namespace {

using namespace UINotifEnum;
using testing::IsEmpty;

class HeroScreen : public AsVeteran {
 protected:
  // Looked up on each call, so that a check after LogInAgain reads the record the player has then.
  static PlayerHeroData& Hero() { return *Player().GetPlayerHeroDataByID(101); }
  // Counts from 0, while the widgets count from 1: Slot(1) is what hero_skilllist[2] shows. A slot
  // that is missing throws instead of passing as empty.
  static SkillEntry Slot(int index) { return ParseSkillSlots(Hero().skills).at(index); }
  static size_t BagSize() { return Player().ReturePlayerItemList().size(); }

  static void Open() { Send(OPEN_HERO_PANEL, 101); }
  // Requests finish and two frames pass after each tap, so the next place may be one that the last
  // tap brought up. Tests of presses that overtake an answer use ClickAtOnce instead.
  static void Tap(std::initializer_list<const char*> places) {
    for (const char* place : places) {
      TapWidget(place);
      FinishRequests();
      PlayFrames(2);
    }
  }
  // The bag becomes so many equal rings, in the store too.
  static void FillBagWithRings(size_t count) {
    // The pieces all come from this one ring, so their values give nothing to tell them apart by.
    const Rec<PlayerItemData> ring = Tables().CreateOneEquipByBox(1, 1, 10);
    Player().DeleteChangPlayerItemData(false, Player().ReturePlayerItemList());
    Player().UpDataServerPlayerItemDataList(Records<PlayerItemData>(count, ring));
    FinishRequests();
  }
  // Counts the pieces twice, in the player's data and in the store, since a piece could be lost or
  // doubled in one of them only. The stored hero is the front of the list, so the tests that call
  // this dress hero 101 alone.
  static void ExpectPieces(size_t inBag, size_t worn) {
    EXPECT_EQ(std::pair(BagSize(), Hero().equipList.size()), std::pair(inBag, worn));
    EXPECT_EQ(DataCacheComponent::Get<PlayerItemInfo>().ItemList.size(), inBag);
    EXPECT_EQ(DataCacheComponent::Get<PlayerHeroInfo>().HeroList.front()->equipList.size(), worn);
  }
};

TEST_F(HeroScreen, BrowsingShowsEachHeroOnOnePageAndComesRound) {
  const LogCatcher log;
  Open();
  Tap({"Equip_Toggle"});
  for (const Rec<Creature>& hero : Tables().GetHeroDataList()) {
    // The veteran owns 101 to 104; the others show their details in place of the equipment.
    const bool owned = hero->ID <= 104;
    EXPECT_EQ(ReadText("HeroPanel/Hero_Name_Text"), hero->Name);
    EXPECT_EQ(WidgetNamed("heroParent")->Children().back()->Name(), hero->Icon);
    EXPECT_EQ(std::pair(CanSee("HeroEuqip"), CanSee("DetailsPanel")), std::pair(owned, !owned)) << hero->Name;
    TapWidget("Right_Button");
  }
  // One press to the right was made for each hero, so the last one has led back to the first.
  EXPECT_EQ(ReadText("HeroPanel/Hero_Name_Text"), "云岚");
  EXPECT_EQ(TakeToast(), "");
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(HeroScreen, TheLongestTextsFitTheLearningAndTheUpgradePanel) {
  Rec<Skills> longest = Tables().GetSkillsLvid(101, 1);
  for (const auto& [id, levels] : Tables().GetSkillIDList()) {
    const Rec<Skills> last = levels.back();
    // Only skills of quality 2 to 4 are put among the player's books, each at its last level, and
    // the longest description of these is sought.
    if (last->Quality < 2 || last->Quality > 4) continue;
    Player().GetPlayerSkillBookDataList()[id] = New(PlayerSkillData{id, last->Level});
    if (SkillDescription(*last).size() > SkillDescription(*longest).size()) longest = last;
  }
  // Index 1 is the second slot, opened below as hero_skilllist[2].
  Player().ChangerPlayerSkillStr(Player().GetPlayerHeroDataByID(101), 1, longest->ID, longest->Level);
  Open();
  Tap({"hero_skilllist[2]"});
  EXPECT_EQ(WidgetNamed("Skill_Text")->Get<Label>()->Text(), SkillDescription(*longest));
  EXPECT_THAT(UntidyThings(), IsEmpty());
  Tap({"CloseSkillXueXiPanel"});

  for (const Rec<Creature>& hero : Tables().GetHeroDataList()) {
    for (const SkillEntry& innate : ParseSkillSlots(hero->Skill)) {
      // Slots with id 0 or -1 hold no skill to look up.
      const Rec<Skills> skill = innate.id > 0 ? Tables().GetSkillsLvid(innate.id, 1) : nullptr;
      if (skill && skill->Detail.size() > longest->Detail.size()) longest = skill;
    }
  }
  // The table row itself is changed, so that the first slot of hero 101 offers the longest innate
  // skill. The panel is then opened again to show it.
  Tables().GetBaseCreatureDataByID(101)->Skill = SkillListText({{longest->ID, 1}});
  Open();
  Tap({"hero_skilllist[1]"});
  EXPECT_THAT(UntidyThings(), IsEmpty());
}

TEST_F(HeroScreen, AResetGivesAllExperienceBackAndTenPointsAStar) {
  Hero().heroExp = 30;
  Open();
  // One point is spent on defence before the reset, so that the check of defup at the end has
  // something to lose.
  Tap({"Dotter_Toggle", "skill_defent/Button_inc", "Refine_Btn", "shengji_Toggle", "gem_xilian_btn", "QUEDINGBtn"});
  int spent = 30;
  // The row of a level holds the price of leaving it, so level 50 has cost rows 1 to 49, and the
  // 30 already gathered come on top.
  for (int level = 1; level < 50; ++level) spent += Tables().GetExpLv(level)->Exp;
  EXPECT_EQ(ReadNumber("ExpcoinNum_Text"), 500'000 + spent);
  EXPECT_EQ(Base().crystal, 50'000 - 200);
  Tap({"gem_xilian_btn"});
  EXPECT_EQ(TakeToast(), "英雄等级为1，无需重置");
  LogInAgain();
  // Two stars at ten points each make 20; the values are read after a new login, so the reset has
  // been stored.
  EXPECT_EQ(std::tuple(Hero().heroLv, Hero().heroExp, Hero().defup, Hero().upNum), std::tuple(1, 0, 0, 20));
}

TEST_F(HeroScreen, ALevelGoesToTheHeroForWhomItWasBought) {
  Open();
  Tap({"shengji_Toggle"});
  // The page turns before the answer to the purchase arrives. The level must still go to 101, who
  // reaches 51, while the page shows the next hero at 50.
  ClickAtOnce("levelUp/upbtn");
  ClickAtOnce("Right_Button");
  FinishRequests();
  EXPECT_EQ(Hero().heroLv, 51);
  EXPECT_EQ(ReadText("HeroLv_Text"), "50");
}

TEST_F(HeroScreen, AButtonIsRedOnlyWhileItsPressWouldBeGranted) {
  Open();
  Tap({"shengji_Toggle"});
  EXPECT_TRUE(IsRed("levelUp/upbtn"));
  // Without experience the press is refused; the amount is put back afterwards for the presses
  // that follow.
  const int experience = std::exchange(Base().ExpGoin, 0);
  Tap({"levelUp/upbtn"});
  EXPECT_EQ(TakeToast(), "英雄经验不足");
  Base().ExpGoin = experience;
  // One level below the highest, the next press is still granted, and after it both buttons must
  // lose their red mark.
  Hero().heroLv = Player().GetHeroMaxlevel() - 1;
  Tap({"levelUp/upbtn"});
  EXPECT_FALSE(IsRed("levelUp/upbtn"));
  EXPECT_FALSE(IsRed("levelUp/yijianshengji_btn"));
  Tap({"levelUp/upbtn"});
  EXPECT_EQ(TakeToast(), Tables().GetLanguageByKey("LevelUpMax"));

  Tap({"Dotter_Toggle"});
  // No point has been placed yet, so there is nothing to confirm; one placed point turns the
  // button red.
  EXPECT_FALSE(IsRed("Refine_Btn"));
  Tap({"skill_defent/Button_inc"});
  EXPECT_TRUE(IsRed("Refine_Btn"));
}

TEST_F(HeroScreen, AnAdvanceNeedsLevelGemsAndRoomForAStar) {
  Hero().heroLv = 34;
  Open();
  Tap({"HeroUp_Button", "HeroUp_Btn"});
  EXPECT_EQ(TakeToast(), "英雄等级不满35级，进阶失败");
  Hero().heroLv = 35;
  // The price is read from the panel, and the player gets one crystal less than that.
  Base().crystal = static_cast<int>(ReadNumber("cailiao_num_Text")) - 1;
  Tap({"HeroUp_Btn", "QUEDINGBtn"});
  EXPECT_EQ(TakeToast(), "货币不足");
  EXPECT_EQ(Hero().heroRank, 2);

  // The panel is opened again because the rank was changed behind its back.
  Hero().heroRank = 5;
  Open();
  EXPECT_EQ(ReadText("HeroUp_Button"), "MAX");
  Tap({"HeroUp_Button"});
  EXPECT_EQ(TakeToast(), "英雄已达最高星级");
}

TEST_F(HeroScreen, PointsMoveInWholeStepsAndAWashWithNothingSpentIsFree) {
  Open();
  // Nothing is spent yet, so this wash must leave the crystals alone.
  Tap({"Dotter_Toggle", "WashThePoint_Btn"});
  EXPECT_EQ(Base().crystal, 50'000);
  Hero().upNum = 7;
  // In steps of five the first press places 5 of the 7, and the second does nothing with only 2
  // left. Force has nothing to take away. In steps of one, defence then goes back to 4, which
  // leaves 3.
  Tap({"five_Toggle", "skill_defent/Button_inc", "skill_defent/Button_inc", "skill_force/Button_sub", "one_Toggle",
       "skill_defent/Button_sub", "Refine_Btn"});
  EXPECT_EQ(std::tuple(Hero().atkup, Hero().defup, Hero().upNum), std::tuple(0, 4, 3));
  // The 4 points already confirmed cannot be taken back by the minus button; only the last 3 can
  // be placed. The hint stays until they are confirmed too.
  Tap({"skill_defent/Button_sub", "skill_knowAp/Button_inc", "skill_knowAp/Button_inc", "skill_knowAp/Button_inc"});
  EXPECT_TRUE(CanSee("HeroJiaDian_tips"));
  Tap({"Refine_Btn"});
  EXPECT_EQ(std::tuple(Hero().apup, Hero().defup, Hero().upNum), std::tuple(3, 4, 0));
  EXPECT_FALSE(CanSee("HeroJiaDian_tips"));
  Tap({"WashThePoint_Btn"});
  // Only 7 points were spent, yet 40 come back: the wash counts the hero's points anew instead of
  // adding up the spent ones.
  EXPECT_EQ(std::tuple(Hero().apup, Hero().defup, Hero().upNum), std::tuple(0, 0, 40));
  EXPECT_TRUE(CanSee("HeroJiaDian_tips"));
}

TEST_F(HeroScreen, ASecondPressInOneFrameNeitherPaysNorRefundsASkillAgain) {
  const auto pressTwice = [](const char* button) {
    Tap({"hero_skilllist[1]", "bgskill_Up_Button"});
    // No frame runs between the two clicks, so the second arrives before the first has been
    // answered.
    ClickAtOnce(button);
    ClickAtOnce(button);
    FinishRequests();
    PlayFrames(3);
  };
  Open();
  // The row of the present level holds the price of the next one, and the row of the reached level
  // holds what a reset pays back.
  const int price = Tables().GetSkillsLvid(501, 1)->LearnCost, refund = Tables().GetSkillsLvid(501, 2)->Repay;
  pressTwice("SkillUpOk_Button");
  EXPECT_EQ(std::pair(Slot(0).level, Base().skillPoint), std::pair(2, 50'000 - price));
  EXPECT_EQ(TakeToast(), "技能升级成功");
  pressTwice("SkillForgetOk_Button");
  EXPECT_EQ(std::pair(Slot(0).level, Base().skillPoint), std::pair(1, 50'000 - price + refund));

  // Back at level 1 there is nothing to forget, so the press only brings a toast.
  Tap({"hero_skilllist[1]", "SkillForgetOk_Button"});
  EXPECT_EQ(TakeToast(), "当前技能未升级");
  Base().skillPoint = price - 1;
  Tap({"SkillUpOk_Button"});
  EXPECT_EQ(TakeToast(), "技能点不足");
}

TEST_F(HeroScreen, AResetTakesAnyInnateSkillBackToItsFirstLevel) {
  Open();
  for (int level = 2; level <= 3; ++level) {
    Tap({"hero_skilllist[3]", "SkillUpOk_Button"});
    EXPECT_EQ(TakeToast(), "技能升级成功");
  }
  // The refund stands in the row of level 3 alone, and one press leads from 3 straight to 1, not
  // to 2.
  const int points = Base().skillPoint, refund = Tables().GetSkillsLvid(Slot(2).id, 3)->Repay;
  Tap({"hero_skilllist[3]", "SkillForgetOk_Button"});
  EXPECT_EQ(std::pair(Slot(2).level, Base().skillPoint), std::pair(1, points + refund));
}

TEST_F(HeroScreen, LevelsThatANewInnateSkillLacksArePaidBackOnce) {
  // Stored when she still had 541 where a skill of one level is now.
  Player().CreatePlayerHeroData(108, 3, 50, 0, "902+2|0+0|528+3|0+0|719+1|0+0|541+3|-1+0|525+0");
  // Put into the store as well, because the new login in the loop reads the hero from there.
  Player().AddPlayerHeroDatasServer({Player().GetPlayerHeroDataByID(108)});
  FinishRequests();
  const int points = Base().skillPoint;
  // The first opening swaps 541+3 for 567+1 and pays 400 points; the second finds the skill
  // already settled, so there is no toast and the balance stays. The other raised skills, 902 and
  // 528, keep their levels.
  for (const char* toast : {"天生技能已更换，返还400技能点", ""}) {
    Send(OPEN_HERO_PANEL, 108);
    FinishRequests();
    PlayFrames(2);
    EXPECT_EQ(TakeToast(), toast);
    LogInAgain();
    EXPECT_EQ(Player().GetPlayerHeroDataByID(108)->skills, "902+2|0+0|528+3|0+0|719+1|0+0|567+1|-1+0|525+0");
    EXPECT_EQ(Base().skillPoint, points + 100 + 300);
  }
}

TEST_F(HeroScreen, ASkillOfAWornPieceCountsForItsBondAndLearningIsMarkedOnce) {
  Hero().equipList = {Tables().CreateOneEquipByBox(1, 1, 10)};
  Hero().equipList[0]->skill = "101+1";
  Open();
  // No book has been chosen here, so the press teaches nothing and leaves no mark.
  Tap({"hero_skilllist[2]", "SkillXueXiOkBtn"});
  EXPECT_FALSE(HasGuideMark(3));
  Tap({"hero_skilllist[2]", "NowAlllPlayerSKillVIew[1]", "SkillXueXiOkBtn", "hero_skilllist[2]"});
  EXPECT_EQ(ReadText("SkillzuheList[1]/SkillName_Text"), "百炼成钢  [2/3]");
  Tap({"SkillXueXiOkBtn"});
  EXPECT_EQ(Slot(1), (SkillEntry{101, 1}));
  // HasGuideMark would not show a mark that was written twice, so the raw text is split and
  // counted.
  const std::string marks = Player().GetFindOneEventData(OneEventEnums::newPlayerGuide)->EventStr;
  EXPECT_EQ(std::ranges::count(Split(marks, '|'), "3"), 1);
  EXPECT_FALSE(HasGuideMark(4));
  // Mark 4 stands for a change: it appears only when a second book replaces the learned one.
  Tap({"hero_skilllist[2]", "NowAlllPlayerSKillVIew[2]", "SkillXueXiOkBtn"});
  EXPECT_TRUE(HasGuideMark(4));
}

TEST_F(HeroScreen, ASkillThatWasTakenOffFirstIsChangedByAnotherOnly) {
  Open();
  constexpr const char *kFirst = "NowAlllPlayerSKillVIew[1]", *kSecond = "NowAlllPlayerSKillVIew[2]";
  // The slot is emptied at the end of each round. Learning the first book again is no change, but
  // the second one is, although the slot was empty in between.
  for (const auto& [book, isChanged] : {std::pair(kFirst, false), {kFirst, false}, {kSecond, true}}) {
    Tap({"hero_skilllist[2]", book, "SkillXueXiOkBtn"});
    EXPECT_EQ(HasGuideMark(4), isChanged);
    Tap({"hero_skilllist[2]", "xiexiaButton"});
  }
}

TEST_F(HeroScreen, EqualPiecesAreNeitherLostNorDoubled) {
  FillBagWithRings(3);
  Open();
  Tap({"Equip_Toggle", "beibaolist[1]", "use/zhuangbeiBtn"});
  ExpectPieces(2, 1);
  EXPECT_TRUE(HasGuideMark(7));
  // Putting on a second equal ring swaps it with the worn one, so the counts stay at 2 and 1.
  Tap({"beibaolist[1]"});
  EXPECT_TRUE(CanSee("use/downObj"));
  Tap({"use/zhuangbeiBtn"});
  ExpectPieces(2, 1);
  // The ring is locked while worn and then taken off, so the bag holds one locked ring and two
  // free ones.
  Tap({"zhuangbeilist[1]", "down/LockBtn", "down/zhuangbeiBtn"});
  ExpectPieces(3, 0);
  Tap({"FenJie_Button", "AllChoose_Button", "beibaolist[1]", "AllChoose_Button"});
  EXPECT_EQ(ReadText("selnum_Text"), "0");
  // Choosing all passes over the locked ring: two of the three are sold, and the one left must be
  // the locked one.
  Tap({"AllChoose_Button", "SellChoose_Button"});
  ExpectPieces(1, 0);
  EXPECT_EQ(Player().ReturePlayerItemList().front()->lock, 1);
  EXPECT_GT(Base().money, 500'000);
}

TEST_F(HeroScreen, ABookThatTheTablesLackIsLeftOutAndAnotherIsLearned) {
  // No row of the tables describes book 77, so the list must skip it and still offer another as
  // its first entry.
  Player().GetPlayerSkillBookDataList()[77] = New(PlayerSkillData{77, 1});
  Open();
  Tap({"hero_skilllist[2]", "NowAlllPlayerSKillVIew[1]", "SkillXueXiOkBtn"});
  EXPECT_GT(Slot(1).id, 0);
}

TEST_F(HeroScreen, ALockOnAWornPieceOutlastsARestart) {
  FillBagWithRings(1);
  Open();
  Tap({"Equip_Toggle", "beibaolist[1]", "use/zhuangbeiBtn", "zhuangbeilist[1]", "down/LockBtn"});
  // The lock was set on the hero's piece, not on one in the bag, and must have reached the store
  // with him.
  LogInAgain();
  EXPECT_EQ(Hero().equipList.at(0)->lock, 1);
}

TEST_F(HeroScreen, PiecesThatTheTablesLackAreLeftOutAndTheOthersAreWorn) {
  FillBagWithRings(2);
  const auto unknown = New(PlayerItemData{.itemid = 9999, .level = 1, .addInfo = "1|5"});
  Player().UpDataServerPlayerItemDataList({unknown});
  // The unknown pieces stay in the hero's data but must not keep the ring off: 6 + 1 = 7 at the
  // end. The one in the bag is not counted either, hence 2/50.
  Hero().equipList.assign(6, unknown);
  PlayerItemHelper::OnGetItemListAsync();
  FinishRequests();
  Open();
  Tap({"Equip_Toggle"});
  EXPECT_EQ(ReadText("bagCount"), "2/50");
  Tap({"beibaolist[1]", "use/zhuangbeiBtn"});
  EXPECT_EQ(ReadText("bagCount"), "1/50");
  EXPECT_EQ(Hero().equipList.size(), 7u);
}

TEST_F(HeroScreen, AChangeOfFilterDropsWhatWasChosenForSale) {
  Open();
  Tap({"Equip_Toggle", "FenJie_Button", "AllChoose_Button", "wuqi_Toggle"});
  EXPECT_EQ(ReadText("selnum_Text"), "0");
  EXPECT_FALSE(CanSee("AllChoose_chooseAllGou"));
  Tap({"AllChoose_Button", "SellChoose_Button"});
  // After the filter, choosing all reaches only the pieces it shows: 3 of the veteran's 20 are
  // sold.
  ExpectPieces(17, 0);
}

TEST_F(HeroScreen, AFullBagShowsFiftyAndTakesNothingBack) {
  FillBagWithRings(61);
  Open();
  Tap({"Equip_Toggle", "beibaolist[1]", "use/zhuangbeiBtn"});
  // With one ring worn, 60 remain in the bag, but only 50 cells are made.
  EXPECT_EQ(WidgetNamed("beibaolist")->ChildCount(), 50);
  EXPECT_THAT(UntidyThings(), IsEmpty());
  // Exactly 50 is already full, so the worn ring has to stay where it is.
  FillBagWithRings(50);
  Tap({"zhuangbeilist[1]", "down/zhuangbeiBtn"});
  EXPECT_EQ(TakeToast(), "背包格已满");
  ExpectPieces(50, 1);
}

TEST_F(HeroScreen, TheTutorialTeachesTheMarkedBookAndPutsABetterPieceOn) {
  const int book = Player().GetPlayerSkillBookDataOutHave().at(1)->skillId;
  Open();
  // The mark lands on the second book, the one read as at(1) above; step 403 then learns it and
  // closes the panel.
  for (const int step : {401, 402}) Send(OPEN_HERO_PLAYERGUIDE, step);
  EXPECT_TRUE(CanSee("NowAlllPlayerSKillVIew[2]/select"));
  Send(OPEN_HERO_PLAYERGUIDE, 403);
  EXPECT_FALSE(CanSee("addskillPanel"));
  EXPECT_EQ(Slot(1), (SkillEntry{book, 1}));

  // A copy with a value no other piece reaches is worn from the start. The tutorial therefore has
  // to fill another place rather than swap this one: 20 pieces become 19, and two are worn.
  const auto best = New(*Player().ReturePlayerItemList().front());
  best->addInfo = "1|99999";
  Hero().equipList = {best};
  for (const int step : {701, 702}) Send(OPEN_HERO_PLAYERGUIDE, step);
  EXPECT_TRUE(CanSee("use"));
  Send(OPEN_HERO_PLAYERGUIDE, 703);
  FinishRequests();
  EXPECT_FALSE(CanSee("use"));
  ExpectPieces(19, 2);
}

TEST_F(HeroScreen, TheTutorialDoesNothingWithoutScreenHeroBookOrPiece) {
  const LogCatcher log;
  const auto sendAllSteps = [] {
    for (const int step : {303, 304, 402, 305, 701, 702, 703, 999}) Send(OPEN_HERO_PLAYERGUIDE, step);
  };
  // The steps are sent in three states: with no screen open, with hero 110, whom the player does
  // not own, and at last with neither books nor pieces.
  sendAllSteps();
  Send(OPEN_HERO_PANEL, 110);
  sendAllSteps();
  EXPECT_EQ(BagSize(), 20u);
  EXPECT_FALSE(CanSee("addskillPanel"));

  FillBagWithRings(0);
  Player().GetPlayerSkillBookDataList().clear();
  Open();
  sendAllSteps();
  EXPECT_EQ(Slot(1), SkillEntry{});
  ExpectPieces(0, 0);
  EXPECT_THAT(log.Problems(), IsEmpty());
}

}  // namespace
}  // namespace ember
