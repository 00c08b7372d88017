// What the choices of events do.
#include <set>

#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/event_panel.h"
#include "game/hud/migong_ui.h"
#include "game/level/cards/random_events.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/play/level_player.h"

namespace ember {
namespace {

using namespace testing;

// Belongs to the running level, so it is looked up anew at each call.
RandomEventManager& Fate() { return *Game().randomEventManager; }

class Events : public AtTheBoard {
 protected:
  Events() { SitDown({.years = "1|1|1|1"}); }
};

TEST_F(Events, NoneComesBackWithinFive) {
  std::vector<int> pools;
  // The pool of the first row identifies the event. Every window of six draws in a row must hold
  // six different pools, so a pool is missing from the five draws after it.
  for (int draw = 0; draw < 100; ++draw) pools.push_back(Fate().GetRandomEvent().at(0)->PoolId);
  for (auto first = pools.begin(); first + 6 <= pools.end(); ++first)
    ASSERT_THAT(std::set(first, first + 6), SizeIs(6));
}

TEST_F(Events, GainsDoNotHelpToPay) {
  Gold() = 49;
  // The effects are a gain of 10, a price of 50 and a card. With 49 gold the gain would cover the
  // price, yet the choice must fail and change nothing. With 50 it leaves 50 + 10 - 50 = 10.
  const std::function<bool()> choose = Fate().GetSelectFunc("1*10#1*-50#2*1*1001");
  Hand().ShowBattleCard("");
  EXPECT_FALSE(choose());
  EXPECT_THAT(std::tuple(Gold()++, HandNow()), FieldsAre(49, ""));
  EXPECT_TRUE(choose());
  EXPECT_THAT(std::tuple(Gold(), HandNow()), FieldsAre(10, "1+1001"));
}

TEST_F(Events, CardsAreLostBeforeOthersAreGained) {
  const std::pair<const char*, const char*> cases[] = {
      {"2*1*3#2*1*11#2*1*131#2*1*2004#2*0", "4+3|3+11|2+131|1+2004"}, {"2*-5#2*1*999", ""}, {"2*0#6*-2", ""}};
  for (const auto& [value, hand] : cases) {
    Hand().ShowBattleCard("1+1001|1+2001");
    Fate().DoSelect(value);
    EXPECT_EQ(HandNow(), hand) << value;
  }
}

TEST_F(Events, ABrokenEffectIsNamedAndTheOthersAct) {
  Gold() = 0;
  // Only the last effect is sound, and its 5 gold must arrive in spite of the broken ones before
  // it.
  Fate().DoSelect("x*1#1*x#3*1*2*1*0.2#3*1*0#4*1*0#4*x*1#5*9*1#7*1#1*5");
  EXPECT_EQ(Gold(), 5);
  EXPECT_THAT(Fate().activeRandomEventBuffs, IsEmpty());
  // Taking the problems out of the log also keeps the fixture from failing over them.
  EXPECT_THAT(TakeProblems(), IsSupersetOf({"随机事件效果配置错误：x*1", "随机事件效果配置错误：1*x",
                                            "随机事件 Buff 参数无效：3*1*2*1*0.2", "随机事件 Buff 配置错误：3*1*0",
                                            "随机事件怪物替换配置错误：4*1*0", "随机事件精英怪 ID 增量无效：x",
                                            "随机事件怪物替换参数无效：4*x*1", "随机事件 BOSS 参数无效：5*9*1"}));
}

TEST_F(Events, ABuffLastsItsYearsAndReachesNewcomersAndEnemies) {
  // After the leading 3 come the years, the side, the value and the share. The checks show 1 for
  // the enemy's side, and that a buff with 0 years outlasts both years passed here.
  Fate().DoSelect("3*1*0*1*0.2#3*2*0*2*0.125#3*0*1*3*-0.15#3*0*0*4*0.5");
  Lay("1+2001", 1, 2);
  // A reference to the live values, so the later checks see what each year has taken away.
  const BaseHData& gains = UnitOn(1, 2).randomEventBuffHData;
  EXPECT_FLOAT_EQ(gains.AtkRange, 3.75f);
  BeginFight();
  // The share of 0.125 becomes 12 whole percent.
  EXPECT_THAT(std::tuple(gains.Hp_P, gains.Atk_P, gains.AtkSpeed_P), FieldsAre(20, 12, 0));
  EXPECT_EQ(Battle().allRightUnits.at(0)->randomEventBuffHData.AtkSpeed_P, -15);
  PassYear();
  EXPECT_THAT(std::tuple(gains.Hp_P, gains.Atk_P), FieldsAre(0, 12));
  PassYear();
  EXPECT_THAT(std::tuple(gains.Atk_P, gains.AtkRange), FieldsAre(0, Gt(0)));
}

TEST_F(Events, WhoJoinsASquadSharesItsBuffs) {
  Lay("1+1001", 1, 2);
  Fate().DoSelect("3*0*0*1*0.2#3*0*0*5*0.5");
  Lay("1+1001", 1, 2);
  // Soldiers join in two ways, by merging and by AddPeople, and all must match the first one.
  Cell(1, 2).AddPeople(20, false);
  const auto valuesOf = [](Ref<StatusC> unit) { return std::pair(unit->totalHData.Hp, unit->totalHData.Ap); };
  const auto first = valuesOf(UnitOn(1, 2));
  for (const Ref<StatusC>& unit : Cell(1, 2).Units) EXPECT_EQ(valuesOf(unit), first);
  // A refresh computes the buffs anew; it must not put them on top of what is there.
  Fate().RefreshAllRandomEventBuffUnits();
  EXPECT_EQ(valuesOf(UnitOn(1, 2)), first);
}

TEST_F(Events, AShareOfABaseValueGrowsWithTheSkillThatRaisesIt) {
  Fate().DoSelect("3*0*0*5*0.5");
  Lay("2+183", 2, 2);
  // Taken right after the skill was learned. If the buff's share still came from the older base,
  // the refresh would change it.
  const double power = UnitOn(2, 2).totalHData.Ap;
  Fate().RefreshAllRandomEventBuffUnits();
  EXPECT_EQ(UnitOn(2, 2).totalHData.Ap, power);
}

TEST_F(Events, APromisedBossComesToTheNextFight) {
  PassYear();
  Fate().DoSelect("5*3007*1.2");
  BeginFight();
  EXPECT_THAT(Battle().allRightUnits,
              testing::Contains(Truly([](Ref<StatusC> unit) { return unit->characterId == 3007; })));
}

// What a text promises, as far as it can be read: "获得40金币", "花费15金币", "提高20%", "获得一张…卡".
void ExpectAsTold(const RougeEvent& choice, int gold, int cards) {
  const std::string& text = choice.Detail;
  // A discarded card pays half its price.
  if (gold != 0 && !Contains(text, "弃掉")) EXPECT_THAT(text, HasSubstr(fmt::format("{}金币", std::abs(gold))));
  // The share is rounded as a percentage before it is compared, as 0.15 * 100 need not be exactly
  // 15 in floating point. The sign decides which of the two words the text must hold.
  for (const RandomEventBuff& buff : Fate().activeRandomEventBuffs) {
    EXPECT_THAT(
        text, HasSubstr(fmt::format("{}{}%", buff.percent > 0 ? "提高" : "降低", Round(std::abs(buff.percent) * 100))));
    EXPECT_THAT(text, HasSubstr(buff.isEnemy ? "敌方" : "我方"));
  }
  // The outcome of a roulette is open, so its text cannot be held to the gains it mentions.
  if (IsRouletteEvent(choice.CardValue)) return;
  if (Contains(text, "金币")) EXPECT_NE(gold, 0);
  if (Contains(text, "获得一张")) EXPECT_EQ(cards, 1);
  if (Contains(text, "方") && Contains(text, "%")) EXPECT_THAT(Fate().activeRandomEventBuffs, Not(IsEmpty()));
}

TEST_F(Events, EveryChoiceDoesWhatItSaysAndTheYearGoesOn) {
  PassYear();
  Game().SetGameSpeed(2);
  EventPanel& panel = *Hud().eventPanel;
  for (const auto& [pool, rows] : Tables().GetRougeEventPools()) {
    // Row 0 is the event itself and the choices follow, so row i belongs to button i - 1.
    for (size_t i = 1; i < rows.size(); ++i) {
      SCOPED_TRACE(rows[i]->CardName);
      Game().SwitchPhase(GamePhase::EventPhase);
      ASSERT_TRUE(RunUntil([&] { return panel.Owner().IsActive(); }));
      // The gold, the five cards and the cleared buffs are the baseline from which the differences
      // below are taken.
      Gold() = 100;
      Hand().ShowBattleCard("1+1001|1+2001|1+6001|3+1|3+2");
      Fate().ClearRandomEventBuffs();
      // Replaces whatever event the phase has drawn by the one under test.
      panel.ShowEvent(rows);
      panel.ChooseEvent(panel.SelectUis.at(i - 1), rows[i]);
      // Plays on through whatever the choice opens; the card phase must come back.
      LevelPlayer(PlayStyle::Plain).PlayUntil([] { return Game().IsInPhase(GamePhase::CardUsage); }, 20);
      ExpectAsTold(*rows[i], Gold() - 100, Hand().GetHandCard() - 5);
    }
  }
}

}  // namespace
}  // namespace ember
