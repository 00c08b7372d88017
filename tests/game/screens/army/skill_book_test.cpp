/*
 * Opens the skill book in a simple grid and checks the order of its cards: books the player owns
 * come first, then those that are locked or belong to a hero.
 */
#include "engine/store/template.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/skill_widgets.h"
#include "tests/game/screens/army/army_screens.h"

namespace ember {
namespace {

using SkillBook = AsVeteran;

// Replaces the usual screen with a bare one that has a plain grid and the other keys the panel
// works with.
constexpr const char* kWithPlainGrid = R"(<screen name="SkillPanel"><UIView/>
  <grid key="SkillBookList" cell="184 244" columns="10"/>
  <use part="SkillCard" key="skillBookObj" active="false"/><use part="BondFilter" key="jibanpart"/>
  <box key="right;chooseHint"/><image key="Skill_Image"/><button key="CloseBtn;chakanBtn;maxskill_Button"/>
  <text key="nowjibanname;SkillName_Text;SkillUpName_Text;SkillTips_Text;SkillLv_Text;cd_Text;jiban_Text"/>
</screen>)";

TEST_F(SkillBook, APlainGridHoldsAllBooksTheOwnedFirst) {
  AddTemplates(kWithPlainGrid);
  // Two heroes share this skill, yet the names joined below must give a single one.
  Tables().GetBaseCreatureDataByID(103)->Skill = Tables().GetBaseCreatureDataByID(104)->Skill = "133+1";
  SendEvent(UINotifEnum::OPEN_SKILL_PANEL);
  PlayFrames(3);

  const std::vector<Ref<Object>> cards = WidgetNamed("SkillBookList")->Children();
  EXPECT_EQ(cards.size(), 112u);
  std::string signs, heroes;
  for (const Ref<Object>& object : cards) {
    const auto card = BindKeys<SkillCard>(*object);
    heroes += card.heroname_text->Text();
    // A plus is a book that is neither locked nor tied to a hero. The signs in a row show at once
    // whether an owned one comes too late.
    signs += card.lock->IsActive() || !card.heroname_text->Text().empty() ? '-' : '+';
  }
  const size_t owned = Player().GetPlayerSkillBookDataList().size();
  EXPECT_EQ(signs, std::string(owned, '+') + std::string(cards.size() - owned, '-'));
  EXPECT_EQ(heroes, "阿雪");
}

}  // namespace
}  // namespace ember
