// What the HUD has only in real time.
#include "engine/object/scene.h"
#include "engine/ui/image.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/hud/health_bar_canvas.h"
#include "game/hud/migong_ui.h"
#include "game/hud/quick_event_panel.h"
#include "game/level/level_parts.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/temp_data_save.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/level_player.h"
#include "tests/play/tidy.h"

namespace ember {
namespace {

using testing::IsEmpty;

// Plays the HUD of a running level by taps, drags and passing seconds, and compares what its
// widgets show with the gold, soldiers, hero and clock behind them. Each test first calls Enter,
// which takes a fixed army into the level and leaves 5000 gold, so the tests can reckon with exact
// sums. Panels are opened straight through Hud() and mostly given two frames before the first tap.
// Soldiers counts units in the scene, so a purchase is checked by its effect as well as its price.
class HudInRealTime : public AtTheBoard {
 protected:
  static void Enter(int level) {
    TakeArmy("101@50 1001@1 2001@1");
    StartLevel({.id = level});
    // A failed wait returns from Enter alone, and the test body still runs on.
    ASSERT_TRUE(RunUntil([] { return Battle().isGameStart; }));
    Gold() = 5000;
  }
  static int Soldiers(int creatureId) {
    return std::ranges::count(FindComponents<StatusC>(), creatureId, [](auto unit) { return unit->characterId; });
  }
};

TEST_F(HudInRealTime, EachEvolutionIsDearerUntilTheLastForm) {
  Enter(801);
  Hud().OpenJinHuaUI();
  RunFrames(2);
  TapWidget("LeftBtn");
  SeeText("teamSelText", "队伍 2");
  // The price climbs from 30 by 20 a step up to 170, 800 in all. Of the 5000 gold 4200 are left,
  // so the refusal after the last form can't come from an empty purse.
  for (int step = 0; step < 8; ++step) {
    const int gold = Gold();
    TapWidget("jinHuaUI/BuyBtn");
    EXPECT_EQ(gold - Gold(), 30 + 20 * step);
    EXPECT_GT(Soldiers(2002 + step), 0);
  }
  SeeText("jinHuaDetaiText", "【*】已经到最终形态");
  const int gold = Gold();
  TapWidget("jinHuaUI/BuyBtn");
  SeeText("Notices", "无法进化");
  EXPECT_EQ(Gold(), gold);
  // The notice has to run out although the panel holds the clock at 0.
  RunSeconds(2.1f);
  EXPECT_FALSE(CanSee("\"无法进化\""));
  EXPECT_EQ(Clock::Scale(), 0);
  EXPECT_FALSE(WidgetNamed("jinHuaUI")->FindBelow("PurchaseVfx(Clone)"));
}

TEST_F(HudInRealTime, TheCampSellsOnceToEachTroop) {
  Enter(801);
  Hud().OpenMoreTroopUI();
  RunFrames(2);
  EXPECT_FALSE(CanSee("Slot3"));
  const int soldiers = Soldiers(1001);
  TapWidget("Slot1/ClickedMe");
  EXPECT_EQ(Gold(), 5000 - 60);
  EXPECT_EQ(Soldiers(1001), soldiers + 8);
  TapWidget("moreTroopUI/CloseShopBtn");
  EXPECT_EQ(Clock::Scale(), 1);
  // Opened anew, the panel still knows that the first troop was served, while the second can yet
  // be bought.
  Hud().OpenMoreTroopUI();
  RunFrames(2);
  EXPECT_FALSE(CanSee("Slot1/ClickedMe"));
  EXPECT_TRUE(CanSee("Slot2/ClickedMe"));
}

TEST_F(HudInRealTime, TheStatueRaisesHeroAndTroopsApart) {
  Enter(801);
  const float attack = Battle().playerStatus->totalHData.Atk;
  Hud().OpenPowerUpShopUI();
  RunFrames(2);
  TapWidget("AddAtkBtn");
  EXPECT_GT(Battle().playerStatus->totalHData.Atk, attack);
  // One purchase for 30 moves the first pair on to its next step at 60. The second pair stays at
  // its first step, so each counts its own purchases.
  EXPECT_EQ(ReadText("atkText") + " " + ReadText("wuJiangCostText"), "20% > 40% 60");
  EXPECT_EQ(ReadText("defText") + " " + ReadText("buduiCostText"), "0% > 20% 30");
  SeeText("warStatueUI/StoneText", "4970");
  TapWidget("warStatueUI/CloseShopBtn");
  Battle().playerStatus->isDead = true;
  Hud().OpenPowerUpShopUI();
  EXPECT_FALSE(CanSee("warStatueUI"));
}

TEST_F(HudInRealTime, AShrineSellsInRedOnlyWhatThePurseHolds) {
  struct Shrine {
    void (MiGongUI::*open)();
    const char* button;
    int price;
  };
  Enter(801);
  for (const auto& [open, button, price] : {Shrine{&MiGongUI::OpenJinHuaUI, "jinHuaUI/BuyBtn", 30},
                                            Shrine{&MiGongUI::OpenMoreTroopUI, "Slot1/ClickedMe", 60},
                                            Shrine{&MiGongUI::OpenPowerUpShopUI, "AddAtkBtn", 30}}) {
    SCOPED_TRACE(button);
    // At exactly the price the button is red, one gold below it is not: 30 against 29, say.
    // Nothing is bought, so each price stays at its first step.
    for (const int gold : {price, price - 1}) {
      Gold() = gold;
      (Hud().*open)();
      RunFrames(2);
      EXPECT_EQ(IsRed(button), gold == price);
      TapWidget("CloseShopBtn");
    }
  }
}

TEST_F(HudInRealTime, TheStickSteersTheHero) {
  Enter(931);
  RunFrames(2);
  const Vec2 middle = PointToPress("Stick");
  const float start = Battle().playerStatus->Position().x;
  DragPointer(middle, middle - Vec2(100, 0));
  EXPECT_FALSE(Battle().isPlayerAiMove);
  EXPECT_LT(Battle().playerStatus->Position().x, start);
  EXPECT_THAT(UntidyThings(), IsEmpty());
}

TEST_F(HudInRealTime, ABossWhoFallsUncoversAWrittenLevelLine) {
  Enter(931);
  EXPECT_FALSE(CanSee("topInfoPanel"));
  Hud().CloseBossHpShow();
  RunFrames(2);
  SeeText("levelNameText", "*第 1 层");
}

TEST_F(HudInRealTime, TheHerosBarMovesOnWhileTimeStands) {
  Enter(801);
  Game().PauseGame();
  StatusC& hero = *Battle().playerStatus;
  hero.curHp = hero.totalHData.Hp / 5;
  const Image& bar = *FindComponent<HealthBarCanvasC>()->hpBar;
  // From full, the bar is at 0.5 after half a second and so loses one whole length a second. It
  // meets the new value 0.2 after 0.8 seconds and stays there.
  RunSeconds(0.5f);
  EXPECT_NEAR(bar.Fill(), 0.5f, 0.02f);
  RunSeconds(0.5f);
  EXPECT_NEAR(bar.Fill(), 0.2f, 0.001f);
}

TEST_F(HudInRealTime, TheListOfEventsFollowsItsBannerAndLeadsToThem) {
  Enter(801);
  std::vector<int> ids;
  for (const auto& [id, event] : Map().allMigongEventDict) {
    // Events of this kind go to the front, so that the first row, which paths count from 1, opens
    // warStatueUI.
    ids.insert(event->Kind() == MiGongEventType::PowerUpShop ? ids.begin() : ids.end(), id);
  }
  Hud().quickPanel->ShowEventList(ids);
  RunFrames(30);
  EXPECT_TRUE(CanSee("guaiwuClean"));
  RunSeconds(1);
  EXPECT_THAT(UntidyThings(), IsEmpty());
  TapWidget("ClickDownBtn");
  EXPECT_FALSE(CanSee("EventList"));
  Hud().quickPanel->ShowEventList(ids);
  RunFrames(2);
  TapWidget("QuickEventRows[1]");
  EXPECT_TRUE(CanSee("warStatueUI"));
}

TEST_F(HudInRealTime, TheBossClockFollowsSpeedAndEndsWithFilledStatistics) {
  Enter(931);
  TapWidget("Speed2");
  RunSeconds(14);
  EXPECT_FALSE(HasLevelEnded());
  EXPECT_GT(ThisRun().endBossIndexHurt, 0);
  EXPECT_NEAR(ReadNumber("bossHurtNumText"), ThisRun().endBossIndexHurt, 500);
  ASSERT_TRUE(RunUntil(HasLevelEnded, 4));
  EXPECT_EQ(Master().clock.secondIndex, 0);
  EXPECT_EQ(DamageMeter()->GetWholeBattleStatistics().size(), 3u);
}

TEST_F(HudInRealTime, TextsOverOneThingStandAboveEachOther) {
  Enter(801);
  const Ref<Object> thing = Hud().Owner();
  const Vec3 first = Hud().GetYearBuildingFloatTextPosition(thing, Vec3(0));
  // Each call for the same thing moves the next text 0.35 further, until the reset starts again at
  // the first place.
  EXPECT_NEAR(glm::distance(Hud().GetYearBuildingFloatTextPosition(thing, Vec3(0)), first), 0.35f, 1e-4f);
  Hud().ResetYearBuildingFloatTextStack();
  EXPECT_EQ(Hud().GetYearBuildingFloatTextPosition(thing, Vec3(0)), first);
  EXPECT_FLOAT_EQ(Hud().GetYearBuildingFloatTextVelocity().y, 1);
}

}  // namespace
}  // namespace ember
