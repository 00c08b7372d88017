// The run event screen over the endless field. How its panels look: tests/play/scenarios/visiting_the_field.play.
#include <gmock/gmock.h>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "engine/ui/image.h"
#include "engine/ui/sight.h"
#include "game/combat/battle_scene.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/status.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/hud/events/run_info.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/player_data_controller.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"
#include "tests/support/support.h"
#include "tests/support/without_warnings.h"

namespace ember {
namespace {

using enum MiGongEventType;
using testing::HasSubstr;
using testing::IsEmpty;

// Walks through the run event screen, mostly in the endless field: an event is put on the map,
// opened with a key and used through its widgets, and then gold, skills, troops and the clock are
// checked. EnterField starts a new run, Visit makes an event and opens its panel, and Press,
// PressCard and Learn act in it. An open panel stops game time, which IsStopped tells. A toast
// blocks the next one for kToastSeconds, so steps that expect one first wait for the last to go.
constexpr float kToastSeconds = 2;  // one that comes meanwhile is dropped

int& Gold() { return ThisRun().migongStone; }
bool IsStopped() { return Clock::Scale() == 0; }
std::string Toast() { return ReadText("TipsPanel"); }
int Living(int troop) { return Master().GetHeroAllTroops()[troop]; }

// Also where it would have to be scrolled into sight.
void Press(std::string_view name) {
  ClickAtOnce(name);
  PlayFrames(3);
}

void EnterField() {
  StartLevel({801});
  ASSERT_TRUE(RunUntil([] { return IsScreenShown("GameFightPanel"); }));
  RunFrames(2);
}

// Far from the hero. A shop offers these skills, if any are given.
Ref<MiGongEvent> Visit(MiGongEventType kind, std::vector<int> offers = {}) {
  MapSpawner& map = Map();
  const Ref<Object> point = Object::Make("Point");
  point->SetPosition({15, 0, 15});
  map.SpawnEventOfKind(*point, kind);
  // The spawner's onlyEventId names the event made last, so it is read right after the spawn.
  const Ref<MiGongEvent> event = map.allMigongEventDict.at(map.onlyEventId);
  if (!offers.empty()) event->tempDateList = offers;
  // The offers are in place before the key opens the panel. The same key leaves an open panel, so
  // none may be open when Visit is called.
  Master().ShowEndEvent(event->onlyId, true);
  TapKey(Key::E);
  // The reference turns false once the event is used up and gone, which some callers check.
  return event;
}

std::vector<int> SkillsToLearn(bool active, size_t count) {
  std::vector<int> ids;
  for (const auto& [id, levels] : Tables().GetSkillIDList()) {
    const Skills& skill = *levels.front();
    // More than two levels, so that a test can raise the skill twice; a price above 0, so that
    // buying it shows in the purse.
    const bool suits = skill.PoolKind >= 1 && skill.PoolKind <= 4 && skill.BuyPrice > 0 && levels.size() > 2;
    if (suits && IsActiveSkill(skill) == active && !Master().GetHeroAllSkill().contains(id)) ids.push_back(id);
  }
  // With fewer suitable skills than asked for, this would fill up with zeros, so count has to stay
  // within what the table offers.
  ids.resize(count);
  return ids;
}

void PressCard(std::string_view panel, int index) {
  // Children count from 0, while the numbers in widget paths count from 1: card 0 is
  // StudySkillGrid[1]. The click goes to the button itself, wherever the card is on the screen.
  const Ref<Object> card = WidgetNamed(fmt::format("{}/StudySkillGrid", panel))->Child(index);
  card->Get<KeyList>()->Find<Button>("Btn_Button")->Click();
  PlayFrames(3);
}

void Learn(int index) {
  // The old toast has to go first, or a new one would be dropped. The wait at the end lets the
  // press take its full effect before the next.
  RunSeconds(kToastSeconds);
  PressCard("StudySkill", index);
  RunSeconds(0.6f);
}

// Gives each test a started game, the veteran's account and a run with 1000 gold. The gold is set
// last because it belongs to the run that EnterField starts.
class RunScreen : public WithoutWarnings {
 protected:
  void SetUp() override {
    StartGame();
    LogInVeteran();
    EnterField();
    Gold() = 1000;
  }
};

TEST(RunScreenRules, NumbersOfTroops) {
  EXPECT_EQ(BoughtSoldiers(20, 30), 2);
  EXPECT_EQ(BoughtSoldiers(100, 20), 7);
  EXPECT_EQ(BoughtSoldiers(100, 2), 15);
  EXPECT_EQ(DefenceText(100), "100 (14.2%)");
  EXPECT_EQ(DefenceText(37), "37 (5.7%)");
  // 100 / 0.8 is 125, and a value of 0 has to give 0 although it can't be divided by.
  EXPECT_EQ(AttackRate(0.8f), 125);
  EXPECT_EQ(AttackRate(0), 0);
}

TEST_F(RunScreen, AMainButtonIsRedOnlyWhileItsPressWouldBeGranted) {
  const std::vector<int> offers = SkillsToLearn(false, 1);
  const int price = Tables().GetSkillsLvid(offers[0], 1)->BuyPrice;
  for (const int gold : {price, price - 1}) {
    Gold() = gold;
    Visit(SkillShop, offers);
    EXPECT_EQ(IsRed("StudySkillGrid[1]/Btn_Button"), gold == price);
    TapWidget("StudySkill/CloseBtn");
  }
  Gold() = 1000;
  Visit(BuyTroop);
  EXPECT_FALSE(IsRed("BuyTroopSK/Grid[1]/OkBtn")) << "the army has its three troops";
}

TEST_F(RunScreen, AShopTeachesForGoldAndEachNewOfferCostsMore) {
  const std::vector<int> offers = SkillsToLearn(false, 3);
  const int price = Tables().GetSkillsLvid(offers[0], 1)->BuyPrice;
  // A speed other than 1 shows at the end that closing the panel gives back the former speed and
  // not simply 1.
  Game().SetGameSpeed(2);
  Visit(SkillShop, offers);
  Gold() = price - 1;
  Learn(0);
  EXPECT_THAT(Toast(), HasSubstr("金币不足！"));
  EXPECT_TRUE(ThisRun().LearnSkillDic.empty());

  Gold() = price + 100;
  // Three quick presses may buy only once: 100 stays in the purse and one skill is learnt. The
  // close button pressed right after them leaves the panel open, and its texts are read next.
  for (const int card : {0, 0, 1}) PressCard("StudySkill", card);
  Press("StudySkill/CloseBtn");
  RunSeconds(0.6f);
  EXPECT_EQ(ReadText("StudySkill/fushinum_Text"), "100");
  EXPECT_EQ(ThisRun().LearnSkillDic.size(), 1);
  EXPECT_TRUE(Master().GetHeroAllSkill().contains(offers[0]));
  EXPECT_TRUE(CanSee("StudySkillGrid[1]/learned"));

  // Two clicks in quick succession count as one. The first refresh costs 30 and the second 50, so
  // 100 goes to 70 and then 20, and the 20 don't pay for a third.
  for (const int left : {70, 20, 20}) {
    for (int click = 0; click < 2; ++click) TapWidget("RefreshButton");
    EXPECT_EQ(Gold(), left);
    RunSeconds(0.5f);
  }
  EXPECT_EQ(Master().tempCurEvent->tempDateList.size(), 3);
  EXPECT_NE(Master().tempCurEvent->tempDateList, offers);

  Gold() = 100;
  // The run's list now holds just the three skills on show, so the refresh finds no other and must
  // not take its price.
  ThisRun().allMigongSkillList = Master().tempCurEvent->tempDateList;
  TapWidget("RefreshButton");
  EXPECT_EQ(Gold(), 100) << "nothing else is left to offer";
  TapWidget("StudySkill/CloseBtn");
  EXPECT_EQ(Clock::Scale(), 2);
}

TEST_F(RunScreen, TheLevelsOwnSkillsAreRecommended) {
  Visit(SkillShop, {101, 102, 130});
  EXPECT_TRUE(CanSee("StudySkillGrid[1]/tuijian"));
  EXPECT_FALSE(CanSee("StudySkillGrid[2]/tuijian"));
  EXPECT_THAT(UntidyInBothWidths(), IsEmpty());
}

TEST_F(RunScreen, AChestIsFreeButKeepsBothLimits) {
  // Seven active skills go one over the limit of 6, and thirteen others one over the limit of 12,
  // so both refusals are sure to come.
  std::vector<int> offers = SkillsToLearn(true, 7);
  std::ranges::copy(SkillsToLearn(false, 13), std::back_inserter(offers));
  Visit(BoxSkill, offers);
  EXPECT_FALSE(CanSee("RefreshButton"));
  for (int card = 0; card < 7; ++card) Learn(card);
  EXPECT_THAT(Toast(), HasSubstr("最多拥有6个主动技能"));
  EXPECT_EQ(ReadText("StudySkill/zhudong_num_Text"), "6/6");
  for (int card = 7; card < 20; ++card) Learn(card);
  EXPECT_THAT(Toast(), HasSubstr("最多学习12个技能"));
  EXPECT_EQ(ReadText("StudySkill/learn_num_Text"), "12/12");
  EXPECT_EQ(Gold(), 1000);

  // The toast gets time to go before the layout is judged. The field and the info panel are then
  // looked at with the full set of skills.
  RunSeconds(4);
  EXPECT_THAT(UntidyInBothWidths(), IsEmpty());
  TapKey(Key::E);
  EXPECT_THAT(UntidyInBothWidths(), IsEmpty());
  TapKey(Key::K);
  EXPECT_THAT(UntidyInBothWidths(), IsEmpty());
}

TEST_F(RunScreen, TheSkillThatABondGrantsTakesOneOfTheSixButtons) {
  // The first four bring the bond that grants skill 608. Six active skills follow, yet together
  // with 608 the buttons must stay at six.
  std::vector<int> offers{109, 135, 148, 181};
  std::ranges::copy(SkillsToLearn(true, 6), std::back_inserter(offers));
  Visit(BoxSkill, offers);
  for (size_t card = 0; card < offers.size(); ++card) Learn(card);
  EXPECT_TRUE(Master().GetHeroAllSkill().contains(608));
  EXPECT_EQ(Battle().playerSkillWindow->zhudongSkillDict.size(), 6);
}

TEST_F(RunScreen, TheLongestSkillTextsFitTheirCards) {
  std::vector<int> ids;
  for (const auto& [id, levels] : Tables().GetSkillIDList()) ids.push_back(id);
  // Longest first by the text of level 1, so the three kept are the hardest to fit.
  std::ranges::sort(ids, std::greater(),
                    [](int id) { return SkillDescription(*Tables().GetSkillsLvid(id, 1)).size(); });
  ids.resize(3);
  Visit(BianHuaShop, ids);
  EXPECT_THAT(UntidyInBothWidths(), IsEmpty());
}

TEST_F(RunScreen, TheColumnShowsTenBondsAndTheFullestFirst) {
  auto& bonds = Battle().playerSkillWindow->fetterShowDict;
  bonds.clear();
  const auto table = Tables().GetSkillGroupList();
  // Thirteen bonds: the first is empty, the sixth has 3 members, the last 5 and the other ten 1
  // each. The empty one is left out, and ten of the twelve others are shown: 5, 3 and eight with a
  // single member.
  for (size_t i = 0; i < 13; ++i) bonds[table.at(i)->ID].resize(i == 0 ? 0 : i == 12 ? 5 : i == 5 ? 3 : 1);
  SendEvent(UINotifEnum::UPDATE_GAME_FIGHT_SKILLGROUP);
  PlayFrames(2);
  std::vector<int> members;
  for (const Ref<Object>& mark : SeenChildren(*WidgetNamed("Left_Skillzhuhe_grid"))) {
    members.push_back(ParseInt(mark->Get<KeyList>()->Find<Label>("nownum_Text")->Text()));
  }
  EXPECT_EQ(members, (std::vector{5, 3, 1, 1, 1, 1, 1, 1, 1, 1}));
  EXPECT_THAT(UntidyInBothWidths(), IsEmpty());
}

TEST_F(RunScreen, APanelThatIsLeftDuringItsBurstStaysClosed) {
  Visit(BianHuaShop, SkillsToLearn(true, 1));
  PressCard("bianshenSkill", 0);
  // The panel is left before the burst has ended. The skill stays learnt, and the end of the burst
  // must not stop the clock again.
  TapKey(Key::E);
  RunSeconds(1);
  EXPECT_EQ(ThisRun().LearnSkillDic.size(), 1);
  EXPECT_FALSE(IsStopped());
}

TEST_F(RunScreen, TheFirstUpgradeOfAnEventAndTheFirstForgettingOfARunAreFree) {
  const std::vector<int> skills = SkillsToLearn(false, 3);
  Visit(BoxSkill, skills);
  for (const int card : {0, 1, 2}) Learn(card);
  TapKey(Key::E);

  ThisRun().SkillupNum = 3;
  Visit(SkillUpShop);
  // The skill learnt last stands on the last card, which is why skills[2] is looked at below.
  const int last = static_cast<int>(MiGongManager::CanSkillUpDic().size()) - 1;
  const auto raise = [&] {
    RunSeconds(kToastSeconds);
    PressCard("StudyUp", last);
    if (CanSee("skillupOkBtn")) TapWidget("skillupOkBtn");
    RunSeconds(0.6f);
  };
  // The first raise is free despite the count set above, the second costs 80. Together they lift
  // the skill from level 1 to 3.
  for (const int left : {1000, 920}) {
    raise();
    EXPECT_EQ(Gold(), left);
  }
  EXPECT_EQ(Master().GetHeroAllSkill().at(skills[2]), std::vector{3});
  for (int i = 0; i < 3; ++i) raise();
  EXPECT_THAT(Toast(), HasSubstr("技能等级已满"));
  TapKey(Key::E);

  Gold() = 50;
  Visit(ForgetSkill);
  // The first forgetting is free, the second takes 20 of the 50, and the third round changes
  // nothing, so one of the three skills remains. The second click of each pair must not count.
  for (const int left : {50, 30, 30}) {
    for (int click = 0; click < 2; ++click) PressCard("StudySkill", 0);
    EXPECT_EQ(ReadNumber("StudySkill/fushinum_Text"), left);
    RunSeconds(0.6f);
  }
  EXPECT_EQ(ThisRun().LearnSkillDic.size(), 1);
  EXPECT_FALSE(Master().GetHeroAllSkill().contains(skills[0]));
  EXPECT_FALSE(MiGongManager::CanSkillUpDic().contains(skills[0]));
}

TEST_F(RunScreen, AnArmyHasThreeTroopsAtMost) {
  // Two troops leave one place free: 3001 takes it, and 4001 is then refused without payment.
  ThisRun().heroCurFormations = "101+1;0;0|1001+1+1;0;2001+1+1";
  const Ref<MiGongEvent> tent = Visit(BuyTroop, {3001});
  const double price = ReadNumber("BuyTroopSK/priceText"), soldiers = ReadNumber("BuyTroopSK/num_Text");
  TapWidget("BuyTroopSK/OkBtn");
  EXPECT_EQ(Gold(), 1000 - price);
  EXPECT_EQ(Living(0), soldiers);
  EXPECT_FALSE(tent || IsStopped() || CanSee("fangwen_Button"));

  Visit(BuyTroop, {4001});
  TapWidget("BuyTroopSK/OkBtn");
  EXPECT_THAT(Toast(), HasSubstr("当前部队数量已满"));
  EXPECT_EQ(Gold(), 1000 - price);
}

TEST_F(RunScreen, SoldiersWhoAreBoughtBackRiseAtTheCloseButtonOfTheSameRun) {
  // Pays for two soldiers but leaves by the key, not by the close button, and so without raising
  // them.
  const auto buyTwoBack = [] {
    ThisRun().heroCurFormations = "101+1;0;0|0;1001+1+4;0";
    Gold() = 1000;
    Visit(FuHuoGod);
    for (int i = 0; i < 2; ++i) TapWidget("Grid[1]/dantiBtn");
    TapKey(Key::E);
  };
  const int price = 10 * Tables().GetBaseCreatureDataByID(Factory().TroopIdToTrue(1001))->Quality;
  buyTwoBack();
  EXPECT_EQ(Living(1001), 1);
  TapKey(Key::E);
  EXPECT_EQ(ReadNumber("Grid[1]/num_Text"), 1);
  // One soldier lives, two more are paid for, and this buys the last. The close button then raises
  // all three, 1 + 3 = 4, for three times the price.
  TapWidget("Grid[1]/quantiBtn");
  EXPECT_FALSE(CanSee("Grid[1]/dantiBtn"));
  TapWidget("FuHuoGodSK/CloseBtn");
  EXPECT_EQ(Living(1001), 4);
  EXPECT_EQ(Gold(), 1000 - 3 * price);

  // The two paid for in the former run must not rise in the next one, so closing there leaves a
  // single soldier.
  EnterField();
  buyTwoBack();
  EnterField();
  Visit(FuHuoGod);
  TapWidget("FuHuoGodSK/CloseBtn");
  EXPECT_EQ(Living(1001), 1);
}

TEST_F(RunScreen, HealingAndDuelsUseTheirEventUp) {
  StatusC& hero = *Battle().playerStatus;
  const int full = hero.totalHData.Hp;
  for (const auto& [kind, share] : {std::pair(MpRecover, 0.f), {AllRecover, 0.6f}, {SingleRecover, 1.f}}) {
    const Ref<MiGongEvent> event = Visit(kind);
    hero.curHp = 1;
    Press("Treatmentsk/OkBtn");
    EXPECT_NEAR(hero.curHp, share * full, full / 50);
    EXPECT_FALSE(event || IsStopped());
  }
  for (const auto& [kind, panel] : {std::pair(SpecialPk, "SpecialPkSK"), {MirrorPk, "HeroPkSk"}}) {
    const Ref<MiGongEvent> event = Visit(kind);
    // Counted before the press: a mirror duel adds one enemy, the other as many as its event holds
    // in tempDateList2[0].
    const size_t enemies = Master().GetNewestEnemys(true).size() + (kind == MirrorPk ? 1 : event->tempDateList2[0]);
    Press(fmt::format("{}/OkBtn", panel));
    EXPECT_EQ(Master().GetNewestEnemys(true).size(), enemies);
    EXPECT_FALSE(event || IsStopped());
  }
  // Held to see the old level go: the reference turns false when its manager is gone, so the
  // screen waited for belongs to the new run.
  const Ref<MiGongManager> old = Master();
  Visit(TimeBack);
  TapWidget("Timebacksk/OkBtn");
  EXPECT_TRUE(RunUntil([&] { return !old && IsScreenShown("GameFightPanel"); }));
  EXPECT_EQ(ThisRun().migongFloor, 0);
}

TEST_F(RunScreen, ALockedPieceIsNeverSold) {
  const Rec<PlayerItemData> kept = Player().ReturePlayerItemList().at(1);
  const int money = Player().PlayerBaseData->money;
  TapWidget("equip_Button");
  TapWidget("equip_Content[2]");
  TapWidget("LockBtn");
  EXPECT_TRUE(CanSee("equip_Content[2]/have_lock"));
  TapWidget("FenJie_Button");
  EXPECT_FALSE(CanSee("LockBtn"));
  // Slot 1 is chosen, the locked slot 2 refuses, and slot 3 is chosen and dropped again, so only
  // the first piece counts: 50 times its quality.
  for (const auto slot : {"equip_Content[1]", "equip_Content[2]", "equip_Content[3]", "equip_Content[3]"}) {
    TapWidget(slot);
  }
  const int quality = Tables().GetItemDataDictByID(Player().ReturePlayerItemList()[0]->itemid)->Quality;
  EXPECT_EQ(ReadNumber("selnum_Text"), 50 * quality);
  // With all chosen and one taken off, a second press clears the rest. The third chooses all again
  // for the sale, which leaves just the locked piece.
  TapWidget("AllChoose_Button");
  TapWidget("equip_Content[1]");
  TapWidget("AllChoose_Button");
  EXPECT_EQ(ReadNumber("selnum_Text"), 0);
  TapWidget("AllChoose_Button");
  TapWidget("SellChoose_Button");
  FinishRequests();
  EXPECT_EQ(ReadText("beibaonum_Text"), "1/50");
  EXPECT_GT(Player().PlayerBaseData->money, money);
  LogInAgain();
  ASSERT_EQ(Player().ReturePlayerItemList().size(), 1);
  EXPECT_EQ(Player().ReturePlayerItemList()[0]->addInfo, kept->addInfo);
  EXPECT_EQ(Player().ReturePlayerItemList()[0]->lock, 1);
}

TEST_F(RunScreen, TheInfoPanelShowsTheArmyOfThisRun) {
  for (const auto& [army, isWhole] : {std::pair("101@9", false), {"101@9 102@3 1001@1 2001@1", true}}) {
    // The army has to be taken before EnterField, because the panel shows the one the run began
    // with.
    TakeArmy(army);
    EnterField();
    TapWidget("infobtn_Button");
    TapWidget("budui_Toggle");
    EXPECT_EQ(CanSee("budui/info"), isWhole);
    EXPECT_EQ(CanSee("fenBingList[2]/HaveHero"), isWhole);
    TapWidget("hero_Toggle");
    EXPECT_EQ(CanSee("fuhero1"), isWhole);
    EXPECT_FALSE(CanSee("fuhero2"));
    EXPECT_EQ(ReadNumber("sheet/gridshuxing[1]"), Battle().playerStatus->totalHData.Hp);
    TapKey(Key::K);
  }
}

TEST_F(RunScreen, AFallenHeroOpensNoPortalButIsStillShown) {
  Battle().playerStatus->Death();
  RunSeconds(4);
  SendEvent(UINotifEnum::QUICK_GAME_FIGHT_EVENT, Portal);
  EXPECT_FALSE(IsStopped());
  TapKey(Key::K);
  TapWidget("hero_Toggle");
  EXPECT_GT(ReadNumber("sheet/gridshuxing[1]"), 0);
}

TEST_F(RunScreen, EveryOfferCanBeTakenAfterTheHeroHasFallen) {
  Battle().playerStatus->Death();
  RunSeconds(6);
  for (const auto& [kind, button] : {std::pair(BoxSkill, "StudySkillGrid[1]/Btn_Button"),
                                     {ForgetSkill, "StudySkillGrid[1]/Btn_Button"},
                                     {SingleRecover, "Treatmentsk/OkBtn"},
                                     {BuyTroop, "BuyTroopSK/OkBtn"},
                                     {MirrorPk, "HeroPkSk/OkBtn"}}) {
    Visit(kind);
    Press(button);
    // Clears away a panel that is still open after the press, or the key in the next Visit would
    // leave it instead of opening a new one.
    Stage().Close();
    RunSeconds(1);
  }
  EXPECT_TRUE(Battle().playerStatus->isDead);
}

TEST_F(RunScreen, ButtonsGoByModeAndLevel) {
  TapWidget("Zidongbtn_Button");
  EXPECT_TRUE(Battle().isPlayerAiMove && CanSee("zidongOn_Image"));
  EXPECT_FALSE(CanSee("kauijinbtn_Button"));

  const auto openOver = [](int level) {
    StartLevel({level});
    SendEvent(UINotifEnum::OPEN_GAME_FIGHT_PANEL);
    PlayFrames(3);
  };
  openOver(301);
  // Each press moves on, through 2 and 3 and back to 1.
  for (const int waves : {2, 3, 1}) {
    Press("kauijinbtn_Button");
    EXPECT_EQ(Master().RefreshGuaiwu, waves);
  }
  // In this level neither the button nor R may switch the automatic movement on, and the saved
  // preference stays at 0.
  openOver(11);
  EXPECT_FALSE(WidgetNamed("zidongOn_Image")->IsActive());
  Press("Zidongbtn_Button");
  EXPECT_THAT(Toast(), HasSubstr("第三层开启"));
  TapKey(Key::R);
  EXPECT_EQ(Preferences::GetInt(PreferenceKey::kHeroMovesByHimself), 0);
  openOver(201);
  TapKey(Key::Q);
  TapWidget("giveupPanel/exit_Button");
  EXPECT_TRUE(RunUntil([] { return !MiGongManager::Instance; }));
  EXPECT_FALSE(IsScreenShown("GameFightPanel"));
}

TEST_F(RunScreen, UnderRandomPressesTheRunStandsStillExactlyBehindOnePanel) {
  // An open panel is recognised by its shade. The parent has to hold a KeyList, and fenjiepart is
  // left out of the count.
  const auto isShade = [](Ref<Image> image) {
    return image->Owner().Name() == "Shade" && image->Owner().Parent()->Get<KeyList>() &&
           image->Owner().Parent()->Name() != "fenjiepart";
  };
  const auto leaves = [](const Object& button) {
    return button.Name() == "fangqi_Button" || button.Name() == "Chonglai_Button";
  };
  const Ref<Object> roots[] = {ScreenNamed("GameFightPanel"), WidgetNamed("warStatueUI")->Parent()};
  const std::vector kinds{SkillShop, SkillUpShop, ForgetSkill, FuHuoGod, BuyTroop, PowerUpShop, SingleRecover};
  // The fixed seed gives the same dice in each run, so the press named in a failure can be reached
  // again.
  Dice dice(1);
  for (int press = 0; press < (IsLongRun() ? 5000 : 1000); ++press) {
    std::vector<Ref<Button>> buttons;
    for (const Ref<Object>& root : roots) std::ranges::copy(root->GetAllBelow<Button>(), std::back_inserter(buttons));
    const Object& button = buttons[dice.Int(0, std::ssize(buttons))]->Owner();
    const Vec2 point = SeenBox(button).Center();
    if (press % 50 == 0 && !IsStopped()) {
      Visit(kinds[dice.Int(0, std::ssize(kinds))]);
    } else if (dice.Int(0, 3) == 0) {
      // The upper bound of Int is excluded, so a key comes in about one turn of three, spread over
      // four keys.
      TapKey(std::array{Key::E, Key::K, Key::Q, Key::R}[dice.Int(0, 4)]);
    } else if (const Ref<Object> hit = TopHitAt(point); hit && hit->IsWithin(button) && !leaves(button)) {
      // A button is pressed only if it is what lies on top at its own middle, as it would be for a
      // player.
      TapPoint(point);
    }
    int panels = 0;
    for (const Ref<Object>& root : roots) panels += std::ranges::count_if(root->GetAllBelow<Image>(), isShade);
    // A count against a truth value: no panel while time runs, exactly one while it stands. A
    // second panel fails as well.
    ASSERT_EQ(panels, IsStopped()) << "after press " << press;
  }
}

}  // namespace
}  // namespace ember
