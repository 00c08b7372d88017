/*
 * Draws skill and troop cards as a newly logged-in player and checks what the cards turn into,
 * then how the compendium orders and words its troops. Own fills the skill book in memory and the
 * draw rules work on that same player. Where the lasting result counts, FinishRequests comes
 * before LogInAgain, so that the new login finds the finished draw.
 */
#include "game/screens/recruit/draw_rules.h"

#include <gmock/gmock.h>

#include "game/screens/recruit/compendium.h"
#include "tests/game/records/service_fixture.h"

namespace ember {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::Field;

struct DrawRules : testing::Test {
  DrawRules() { LogInNewPlayer(); }
};

int TopLevel(int skillId) { return static_cast<int>(Tables().GetSkillIDList(skillId).size()); }

void Own(int skillId, int level) {
  Player().GetPlayerSkillBookDataList()[skillId] = New(PlayerSkillData{.skillId = skillId, .level = level});
}

Rec<Skills> DrawableOfQuality(int quality) { return LastWith(DrawableSkills(0), &Skills::Quality, quality); }

// All five cards go through one call, so the second copy of the new skill finds the first already
// owned and raises it to level 2. The blue and violet skills stand at their top beforehand, and
// their three cards together bring the 100 points checked below.
TEST_F(DrawRules, ASkillIsNewThenRaisedAndAtItsTopTurnsIntoPoints) {
  const Rec<Skills> fresh = DrawableOfQuality(2), blue = DrawableOfQuality(3), violet = DrawableOfQuality(4);
  for (const auto& skill : {blue, violet}) Own(skill->ID, TopLevel(skill->ID));
  const int points = Player().PlayerBaseData->skillPoint;

  std::vector<std::string> marks;
  for (const SkillChouKa& card : TakeSkills({fresh, blue, fresh, violet, blue})) {
    marks.push_back(card.IsNew ? "new" : card.SkillZUp ? fmt::format("level {}", card.skill->Level) : "points");
  }
  EXPECT_THAT(marks, ElementsAre("new", "points", "level 2", "points", "points"));

  FinishRequests();
  LogInAgain();
  EXPECT_EQ(Player().PlayerBaseData->skillPoint, points + 100);
  EXPECT_EQ(Player().GetPlayerSkillBookDataList()[fresh->ID]->level, 2);
  EXPECT_EQ(Player().GetPlayerSkillBookDataList()[blue->ID]->level, TopLevel(blue->ID));
}

TEST_F(DrawRules, EveryPoolGivesFiveOfItsOwnSkills) {
  for (int pool = 1; pool <= 4; ++pool) {
    for (int draw = 0; draw < 20; ++draw) {
      const auto cards = DrawSkills(pool, draw % 2 == 0);
      ASSERT_EQ(cards.size(), 5u);
      for (const SkillChouKa& card : cards) EXPECT_EQ(card.skill->PoolKind, pool);
    }
  }
}

// With the whole pool at its top level every card is converted. Setting one skill back to level 1
// puts a raise in front, and removing another puts a new skill in front.
TEST_F(DrawRules, TheFirstSkillForGemsIsOfUseWhileThePoolHasOne) {
  const Rows<Skills> pool = DrawableSkills(1);
  for (const Rec<Skills>& skill : pool) Own(skill->ID, TopLevel(skill->ID));
  EXPECT_THAT(DrawSkills(1, true), Each(Field(&SkillChouKa::SkillZhuanHuan, true)));
  Own(pool.back()->ID, 1);
  EXPECT_TRUE(DrawSkills(1, true).front().SkillZUp);
  Player().GetPlayerSkillBookDataList().erase(pool.front()->ID);
  EXPECT_TRUE(DrawSkills(1, true).front().IsNew);
}

TEST_F(DrawRules, TheFirstCardOfATroopJoinsAndTheOthersAreSpare) {
  std::map<int, int> drawn;
  for (int draw = 0; draw < 10; ++draw) {
    const Rows<Creature> troops = DrawTroops(3, true);
    ASSERT_EQ(troops.size(), 5u);
    EXPECT_EQ(troops.front()->Quality, 4);
    for (const Rec<Creature>& troop : troops) ++drawn[troop->ID];
  }
  FinishRequests();
  LogInAgain();
  for (const auto& [id, cards] : drawn) {
    EXPECT_EQ(Tables().GetBaseCreatureDataByID(id)->GachaPool, 3);
    // The first card makes the troop itself and the rest are counted beside it: three cards are
    // stored as {id, 1, 2}.
    EXPECT_EQ(LogText(*Player().GeBuduiDataById(id)), LogText(PlayerBuduiData{id, 1, cards - 1}));
  }
}

TEST_F(DrawRules, TheCompendiumListsOwnedTroopsFirstByLevelThenByLeadership) {
  Player().UpDataLocalPlayerBuduiDataList(
      {New(PlayerBuduiData{1009, 1, 0}), New(PlayerBuduiData{2008, 1, 0}), New(PlayerBuduiData{2007, 4, 0})});
  std::vector<int> ids;
  for (const Rec<Creature>& troop : CompendiumTroops(3)) ids.push_back(troop->ID);
  // 2007 leads through its level 4. 2008 and 1009 tie at level 1, so the second key decides
  // between them.
  EXPECT_THAT(std::span(ids).first(4), ElementsAre(2007, 2008, 1009, 1007));
  EXPECT_EQ(CompendiumTroops(0).size(), 63u);
}

TEST_F(DrawRules, AFarmsShareIsThatOfTheFirstTier) {
  const std::pair<float, const char*> kCases[] = {{0, "0"}, {1, "+1"}, {2.5f, "1/2"}, {3.5f, "1/4"}};
  for (const auto& [upLeader, text] : kCases) {
    // The value is written to row 1001 but the text is asked for 1201, so it must be taken across
    // from that row.
    Tables().GetBaseCreatureDataByID(1001)->UpLeader = upLeader;
    EXPECT_EQ(GetTroopFarmRoleNumText(*Tables().GetBaseCreatureDataByID(1201)), text);
  }
}

}  // namespace
}  // namespace ember
