/*
 * Works the stratagem panel in its two uses, the choice in a battle, where one tap decides and the
 * panel fades, and the opening with a confirm button. The callbacks write into heard, so its order
 * shows what was called and when.
 */
#include <gmock/gmock.h>

#include "engine/store/template.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "game/hud/stratagem_choose_panel.h"
#include "tests/game/support/tables.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;

class StratagemChooser : public testing::Test {
 protected:
  StratagemChooser() {
    LoadTables();
    AddTemplates("<screen name='Host'><TempDataSave/><use part='StratagemChooser' key='chooser'/></screen>");
    panel = Instantiate("Host", {.parent = MakeCanvas("Canvas", 0)})->GetBelow<StratagemChoosePanel>(Hidden::Include);
  }

  // The pool callback notes the chosen number, the second one notes that the panel has gone.
  void Offer(const std::vector<int>& pools) {
    panel->ShowBattleStratagemChoices(
        pools, [this](int pool) { heard.push_back(std::to_string(pool)); }, [this] { heard.push_back("gone"); });
    PlayFrames();
  }

  Ref<StratagemChoosePanel> panel;
  std::vector<std::string> heard;
};

TEST_F(StratagemChooser, InABattleTheFirstTapChoosesAlsoWhileTheGameStandsStill) {
  Clock::SetScale(0);
  // The earlier opening has a confirm button, which the battle choice must not inherit.
  panel->ShowPanel(2, {});
  // Pool 99 has no cards, so two of the three are shown.
  Offer({4, 99, 2});
  RunSeconds(1.2f);
  EXPECT_EQ(SeenChildren(*WidgetNamed("Pools")).size(), 2u);
  EXPECT_FALSE(CanSee("Confirm_Btn") || CanSee("CloseBtn") || CanSee("highLine"));
  TapPoint({20, 20});

  // Taken before the first tap, so that the late one hits the same place whatever the panel does
  // meanwhile.
  const Vec2 other = PointToPress("Pools[2]/Select_btn");
  TapWidget("Pools[1]/Select_btn");
  TapPoint(other);
  EXPECT_THAT(heard, ElementsAre("4"));
  RunSeconds(1);
  EXPECT_THAT(heard, ElementsAre("4", "gone"));
  EXPECT_FALSE(panel->Owner().IsActive());
}

TEST_F(StratagemChooser, WithoutAPoolThatHasCardsItEndsAtOnce) {
  // Pool 0 means no choice; the end is reported too, so that the caller is not left waiting.
  Offer({});
  Offer({99});
  EXPECT_THAT(heard, ElementsAre("0", "gone", "0", "gone"));
  EXPECT_FALSE(panel->Owner().IsActive());
}

TEST_F(StratagemChooser, ANewOpeningEndsTheFadeAndDropsItsCallback) {
  Offer({1, 2});
  TapWidget("Pools[2]/Select_btn");
  RunSeconds(0.5f);
  panel->ShowPanel(99, [this](int pool) { heard.push_back(fmt::format("confirmed {}", pool)); });
  // Long enough for the old fade to have ended, yet "gone" must not be heard. Pool 99 has no
  // cards, so pool 1 is confirmed instead.
  RunSeconds(1);
  TapWidget("Confirm_Btn");
  EXPECT_THAT(heard, ElementsAre("2", "confirmed 1"));
}

}  // namespace
}  // namespace ember
