/*
 * Checks how CardPools deals, with tables and a player loaded but no level running. The fixture
 * fills three troops, three skills and stratagem pool 1; the tests then change these public lists
 * to force a shortage and look at what is dealt instead. Drawing and replacing repeats both take
 * skills out of AllSkills, so the result of one call shapes the next. The remaining tests cover
 * which stratagem pools can be opened and which skills bonds contribute.
 */
#include "game/level/cards/card_pools.h"

#include <gmock/gmock.h>

#include "game/data/text_forms.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace testing;

class Dealing : public Test {
 protected:
  Dealing() {
    // The pool is activated after the tables are loaded; the member itself is built before them.
    LoadTablesAndPlayer();
    pools.troopFormation = {1001, 2001, 6001};
    pools.AllSkills = {101, 102, 103};
    pools.ActivateBattleStratagemPool(1);
  }
  std::string Unique(std::string_view hand) { return HandText(pools.EnsureUniqueEveryTurnCards(ParseHand(hand))); }

  CardPools pools;
};

// Takes a card type or a matcher over types, such as AnyOf.
auto OfType(auto type) { return Field(&Card::type, type); }

TEST_F(Dealing, TheFirstDealsHoldOneOfEachAndUseTheSkillsUp) {
  // This skill goes ahead of the random ones. With the three of the fixture that makes four, one
  // for each deal, in any order after the first.
  pools.battleSkillTs = {124};
  std::vector<int> skills;
  for (int deal = 0; deal < 4; ++deal) {
    const std::vector<Card> cards = pools.Draw(3, true);
    skills.push_back(std::ranges::find(cards, CardType::Skill, &Card::type)->id);
    // The last skill is gone in mid-deal, and the order with it.
    if (deal == 3) break;
    EXPECT_THAT(cards, UnorderedElementsAre(OfType(CardType::Troop), OfType(CardType::Skill),
                                            OfType(AnyOf(CardType::Building, CardType::Magic))));
  }
  EXPECT_EQ(skills.front(), 124);
  EXPECT_THAT(skills, UnorderedElementsAre(101, 102, 103, 124));
  EXPECT_THAT(pools.Draw(50, true), Each(Not(OfType(CardType::Skill))));
}

TEST_F(Dealing, WithoutSkillsAndStratagemsTroopsComeAndNoneTwiceInARow) {
  pools.AllSkills.clear();
  pools.celueList.clear();
  const std::vector<Card> cards = pools.Draw(50, true);
  EXPECT_THAT(cards, Each(OfType(CardType::Troop)));
  // Looks for two equal neighbours; reaching the end means that there are none.
  EXPECT_EQ(std::ranges::adjacent_find(cards), cards.end());
}

TEST_F(Dealing, ARepeatedCardGivesWayToItsKindThenToAnyThenToNone) {
  // Each second card becomes another of its own kind. The skill 102 that steps in is used up,
  // while 101 stays, since it came with the text and was not drawn.
  EXPECT_EQ(Unique("1+2001|1+2001|3+1|3+1|2+101|2+101"), "1+2001|1+1001|3+1|3+2|2+101|2+102");
  EXPECT_THAT(pools.AllSkills, ElementsAre(101, 103));

  // No other troop, one skill and one stratagem are left. Of four equal cards the first stays, two
  // become 2+103 and 3+1, and the fourth is dropped.
  pools.troopFormation = {0, 0, 0};
  pools.AllSkills = {103};
  pools.celueList.resize(1);
  EXPECT_EQ(pools.GetRandomTroopCardId(), kDefaultTroop);
  EXPECT_EQ(Unique("1+1001|1+1001|1+1001|1+1001"), "1+1001|2+103|3+1");
}

TEST_F(Dealing, TheYearsOwnStratagemNeedsItsPool) {
  const LogCatcher log;
  // Years count from 1 and the entries are split by colons: year 2 gives 3, year 3 gives 12. The
  // latter needs pool 4, so it is refused until that is active.
  EXPECT_EQ(pools.TryGetFirstStratagem("0:3:12", 2), (Card{CardType::Magic, 3}));
  for (const int year : {0, 1, 3, 4}) EXPECT_FALSE(pools.TryGetFirstStratagem("0:3:12", year)) << year;
  EXPECT_TRUE(pools.ActivateBattleStratagemPool(4));
  EXPECT_EQ(pools.TryGetFirstStratagem("0:3:12", 3), (Card{CardType::Building, 12}));
  EXPECT_FALSE(pools.TryGetFirstStratagem("99", 1));
  EXPECT_THAT(log.Problems(), ElementsAre("FirstStratagem 配置无效：99"));
}

TEST_F(Dealing, APoolIsOfferedUntilItIsActive) {
  EXPECT_THAT(pools.GetRemainingStratagemPoolChoices(2), AllOf(SizeIs(2), IsSubsetOf({2, 3, 4})));
  // Pool 1 is refused because the fixture has activated it already.
  for (const int refused : {0, 1, 9}) EXPECT_FALSE(pools.ActivateBattleStratagemPool(refused));
  for (const int pool : {2, 4}) pools.ActivateBattleStratagemPool(pool);
  EXPECT_THAT(pools.GetRemainingStratagemPoolChoices(2), ElementsAre(3));
  EXPECT_THAT(pools.celueList, SizeIs(9));
}

TEST_F(Dealing, SkillsComeFromTheBondsButNotThoseTheHeroCarries) {
  pools.AllSkills.clear();
  pools.AddSkillsOf({601, 603});
  pools.RemoveCarriedHeroSkillsFromRandomPool("106+1|0+0|101+2");
  // 106 and 101 are gone, and the empty slot 0+0 removes nothing. 102 stands twice, as the lists
  // of the two bonds are not merged.
  EXPECT_THAT(pools.AllSkills, ElementsAre(102, 103, 104, 110, 102, 114, 133, 129, 173, 168, 198));

  const std::vector<int> defaults = ParseInts(Tables().GetGlobalByID(1016)->Value2, '+');
  // Zeros drop out, and a shorter formation is not filled up with the defaults.
  EXPECT_EQ(GetUnlockedSkillGroupFormation({defaults[0], 0, defaults[1]}), defaults);
  EXPECT_THAT(GetUnlockedSkillGroupFormation({defaults[1]}), ElementsAre(defaults[1]));
}

}  // namespace
}  // namespace ember
