// The texts of the card battle that need no scene: hands, goals, event choices, the arena board and the saved board.
#include <gmock/gmock.h>

#include "game/level/cards/arena_text.h"
#include "game/level/cards/board_text.h"
#include "game/level/cards/event_choice.h"
#include "game/level/cards/star_goals.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace testing;

TEST(HandText, LeavesOutWhatIsNoCard) {
  const LogCatcher log;
  // Four of these seven entries are dropped: the empty one, the type 5, the id x and the 4 without
  // an id. Only three problems are logged, so one of the four goes silently.
  const std::vector<Card> cards = ParseHand("1+1003||2+215|5+1|3+x|3+7|4");
  EXPECT_THAT(cards, ElementsAre(Card{CardType::Troop, 1003}, Card{CardType::Skill, 215}, Card{CardType::Building, 7}));
  EXPECT_EQ(HandText(cards), "1+1003|2+215|3+7");
  EXPECT_THAT(log.Problems(), SizeIs(3));
}

TEST(GoalText, GivesTypeAndTarget) {
  const struct {
    std::string text;
    int type, target;  // type 0: the star has no goal
  } cases[] = {{"1*20", 1, 20}, {"3", 3, 1},  {"5", 5, 0}, {"4*0", 4, 1}, {"4*2", 4, 2},
               {"9", 9, 1},     {"10", 0, 0}, {"0", 0, 0}, {"1*x", 0, 0}, {"", 0, 0}};
  // A missing target becomes 1 for types 3 and 9 but 0 for type 5, and a target of 0 is raised to
  // 1 for type 4. Types 0 and 10, or a target that is no number, leave the star without a goal.
  for (const auto& [text, type, target] : cases) {
    EXPECT_EQ(ParseThreeStarCondition({text}, 0), (ThreeStarConditionProgress{type != 0, type, target})) << text;
  }
  // An index past the end of the list gives an unconfigured goal.
  EXPECT_FALSE(ParseThreeStarCondition({"3"}, 1).isConfigured);
}

TEST(EventChoice, ResolvesToItsEffects) {
  // A plain 0 is a valid choice without effects, so the result holds an empty list. A broken value
  // holds no list at all.
  EXPECT_THAT(TryResolveSelectEvents("0"), Optional(IsEmpty()));
  EXPECT_THAT(TryResolveSelectEvents("1*-15#2*1"), Optional(ElementsAre("1*-15", "2*1")));
  // The numbers after the first 0 are weights for the three results: 0, 5 and -1. Only the second
  // can be drawn, which makes the outcome certain, and its # separates two effects.
  EXPECT_THAT(TryResolveSelectEvents("0*0*5*-1|1*1|1*2#2*1|1*3"), Optional(ElementsAre("1*2", "2*1")));
  // Only losses of type 1 count: 15 + 5 = 20. The gain of 40 is not set against them, and 2*-1 is
  // not gold.
  EXPECT_EQ(GoldCostOf({"1*-15", "1*40", "2*-1", "1*-5"}), 20);
}

TEST(EventChoice, TheWheelWinsByItsWeights) {
  int wins = 0;
  for (int spin = 0; spin < 1000; ++spin) {
    const RouletteOutcome outcome = TrySpinRoulette("0*70*30|1*1|1*2#2*1").value();
    // The winning result has one effect and the losing one two, so the count shows that flag and
    // effects belong to the same result.
    ASSERT_THAT(outcome.effects, SizeIs(outcome.isWin ? 1 : 2));
    wins += outcome.isWin;
  }
  // With weights 70 and 30 about 700 wins are due in 1000 spins. The standard deviation is about
  // 14.5, so a margin of 50 is seldom left by chance.
  EXPECT_NEAR(wins, 700, 50);
}

TEST(EventChoice, ABrokenValueIsNamed) {
  const struct {
    bool isWheel;
    const char *value, *reason;
  } cases[] = {{false, "", "CardValue配置为null"},
               {false, "0*50", "随机事件权重配置错误：0*50"},
               {false, "0*x|1*1", "随机事件权重数值错误：x"},
               {false, "0*0|1*1", "随机事件未取得有效权重结果：0*0|1*1"},
               {true, "0*50|1*1|1*2", "转盘随机事件配置错误：0*50|1*1|1*2"},
               {true, "0*0*-1|1*1|1*2", "转盘随机事件权重无效：0*0*-1|1*1|1*2"},
               {true, "0*1*0||1*2", "转盘随机事件结果为空：0*1*0||1*2"}};
  // A broken value gives no result and exactly one message, which quotes the value or the bad part
  // of it. The wheel also refuses one weight for two results, and an empty result even where the
  // other one has weight 0.
  for (const auto& [isWheel, value, reason] : cases) {
    const LogCatcher log;
    EXPECT_FALSE(isWheel ? TrySpinRoulette(value).has_value() : TryResolveSelectEvents(value).has_value());
    EXPECT_THAT(log.Problems(), ElementsAre(reason));
  }
}

TEST(ArenaText, IsReadAsItWasWritten) {
  const std::string text =
      "PVPV3|1+101+2,2+1#1800+120.5+120+70+0+1.1+0+1#501+1;520+3|2+1001+1,2+5#600+60+60+30+4+1.3+25+2#|"
      "4+1+3,2+1#0+0+0+0+0+0+0+3#";
  const std::vector<PvpGridSnapshot> cells = TryParsePvpFormation(text);
  ASSERT_THAT(cells, SizeIs(3));
  EXPECT_THAT(cells[0].SkillLevels, ElementsAre(Pair(501, 1), Pair(520, 3)));
  // In a cell's number list the fifth is ApDef, the seventh StratagemXiXuePer and the eighth the
  // level. The unit count stands before the first #, so the second cell reads as 5, 2, 25 and 4.
  EXPECT_THAT(std::tuple(cells[1].UnitCount, cells[1].Level, cells[1].StratagemXiXuePer, cells[1].Attributes.ApDef),
              FieldsAre(5, 2, 25, 4));
  // Writing must give back the text character for character, with fractions such as 120.5 and the
  // cell of type 4 whose values are nearly all 0.
  EXPECT_EQ(PvpFormationText(cells), text);
  EXPECT_EQ(PvpFormationText({}), "PVPV3|");
}

TEST(ArenaText, ReadsOlderAndLooseEntries) {
  const PvpGridSnapshot old = TryParsePvpGridSnapshot("2+1001+1,2+0#2.5+1e1+0+0+0+1+0+0#101+102", false).value();
  // A count of 0 and a level of 0 are both raised to 1, 2.5 hit points are cut to 2, and 1e1 is
  // read as 10.
  EXPECT_THAT(std::tuple(old.UnitCount, old.Level, old.Attributes.Hp, old.Attributes.Atk), FieldsAre(1, 1, 2, 10));
  // The older form lists bare skill ids joined by +, and each gets level 1.
  EXPECT_THAT(old.SkillLevels, ElementsAre(Pair(101, 1), Pair(102, 1)));
  // Of two entries for skill 7 the first one stays. Skill 8 at level 0 and the x are dropped, and
  // the cell itself survives.
  EXPECT_THAT(TryParsePvpFormation("PVPV3|2+1001+1,2+1#9+1+0+0+0+1+0+1#7+3;7+1;8+0;x").at(0).SkillLevels,
              ElementsAre(Pair(7, 3)));
  // A header without cells, or with another number than 3, gives an empty list.
  for (const char* text : {"", "PVPV3", "PVPV3|", "PVPV4|2+1001+1,2+1#9+1+0+0+0+1+0+1#"}) {
    EXPECT_THAT(TryParsePvpFormation(text), IsEmpty()) << text;
  }
}

TEST(ArenaText, DoesNotTrustAnotherPlayer) {
  for (const std::string entry : {
           "2+1001+1,2+5#600+60+60+30+4+1.3+25#",       // seven values
           "3+1001+1,2+5#600+60+60+30+4+1.3+25+2#",     // a skill
           "2+1001+1,2+1001#600+60+60+30+4+1.3+25+2#",  // too many
           "2+1001+1,2+5#600+inf+60+30+4+1.3+25+2#",
           "2+1001+nan,2+5#600+60+60+30+4+1.3+25+2#",
           "2+1001+1,2+5#0.4+60+60+30+4+1.3+25+2#",  // dead
           "2+1001+2,2+5#600+60+60+30+4+1.3+25+2#",  // on the hero's cell
           "2+1001+1,2+5",
       }) {
    // A fresh catcher for each entry, so that one entry's message cannot pass for another's.
    // Common C++ number parsers accept inf and nan, which is why those two have entries of their
    // own.
    const LogCatcher log;
    // A good hero cell goes before the bad entry. A size of 1 shows that the bad cell is dropped
    // and the rest of the formation kept.
    EXPECT_THAT(TryParsePvpFormation("PVPV3|1+101+2,2+1#1800+120+120+70+0+1.1+0+1#|" + entry), SizeIs(1)) << entry;
    EXPECT_THAT(log.Problems(), ElementsAre("PVP 阵容快照中存在无效网格数据：" + entry));
  }
}

TEST(BoardText, KeepsItsForm) {
  const std::string text = "3;2;0;1;1+1005@0,0:H+101#1,0:T+1005+2+6+3+1+0.5#0,1:B+1+1+1#1,1:E#2,1:B+12+2+1+4";
  const SavedBoard board = TryParseBoard(text).value();
  // The text has 2+6+3+1 after the id, but SavedCell takes them as 2, 1, 6, 3: the last whole
  // number of the text moves up to second place.
  EXPECT_EQ(board.cells.at(1), (SavedCell{{1, 0}, CardType::Troop, 1005, 2, 1, 6, 3, 0.5f}));
  // A building may carry a fourth number, the altar's strength. The one on (0, 1) is written
  // without it.
  EXPECT_EQ(board.cells.at(4).altarStrength, 4);
  EXPECT_EQ(BoardText(board), text);
  EXPECT_TRUE(TryParseBoardRest(R"({"RealRound":3,"Refused":[101]})"));  // of an older save
}

TEST(BoardText, ReadsWhatIsLeftOfADamagedOne) {
  const std::pair<const char*, const char*> cases[] = {
      {"3;2", ""},
      {"3;x;0;1;@", ""},
      {"0;3;6;0", "0;3;4;0;@"},
      {"2;3;-1;0;@", "2;3;0;1;@"},
      {"0;3;0;1;@1,1:T+1001+1+0+0+1", "0;3;0;1;@1,1:T+1001+1+1+0+1+0"},
      {"1;3;0;1;@1,1:T+1001+1+x+0+1##1:H+101#H+101#2,2:H+101#3,3:Q", "1;3;0;1;@1,1:E#2,2:H+101#3,3:E"},
  };
  const LogCatcher log;
  // A bad head refuses the whole text, while a value out of range is mended: 6 becomes 4, -1
  // becomes 0, a count of 0 becomes 1. A cell whose contents cannot be read turns into E if its
  // place is known, and is dropped if it is not.
  for (const auto& [text, read] : cases) {
    const std::optional<SavedBoard> board = TryParseBoard(text);
    EXPECT_EQ(board ? BoardText(*board) : "", read) << text;
  }
  // Six damaged texts give four problems, so some damage is mended without a word.
  EXPECT_THAT(log.Problems(), SizeIs(4));
}

}  // namespace
}  // namespace ember
