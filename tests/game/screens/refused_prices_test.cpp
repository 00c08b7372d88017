// The record service may refuse a price that the screen thought the player could pay. Then the screen gives nothing.
#include "tests/game/records/service_fixture.h"
#include "tests/game/screens/modes/in_the_modes.h"

namespace ember {
namespace {

using RefusedPrices = InTheModes;

// The way is played before the stored texts are noted and the payment after, so anything written
// by merely opening a screen does not count as a purchase.
struct Purchase {
  const char *way, *payment;
};

constexpr Purchase kPurchases[] = {
    {"send OPEN_JIUGUAN_PANEL; tap JiuGuan_Content[5]/buy_Button; wait 0.3", "tap QUEDINGBtn"},
    {"send OPEN_CHOUKA_PANEL", "tap OrdinaryRecruiting_Buttonw"},
    {"send OPEN_GUYONGBING_PANEL 1", "tap gaojichouBtn"},
    {"send OPEN_BAOKU_PANEL; tap uplevel_Tog; tap startuppart/selectbtn_Button; tap equip_Content[2]/have_Image_Button",
     "tap startuppart/dazaobtn_Button"},
    {"send OPEN_HERO_PANEL 101; tap hero_skilllist[1]", "tap SkillUpOk_Button"},
    {"send OPEN_HERO_PANEL 102; tap HeroUp_Button; tap HeroUp_Btn; wait 0.3", "tap QUEDINGBtn"},
    {"send OPEN_HERO_PANEL 103; tap Dotter_Toggle; tap five_Toggle; tap skill_force/Button_inc; tap Refine_Btn",
     "tap WashThePoint_Btn"},
};

TEST_F(RefusedPrices, BuyNothing) {
  // Empties the stored balances while the player in memory keeps the old ones. The screens
  // therefore let the payment through, and the refusal comes from the service.
  ChangeStored<PlayerBaseInfo>([](PlayerBaseInfo& base) { base.Money = base.Crystal = base.SkillPoint = 0; });
  for (const auto& [way, payment] : kPurchases) {
    SCOPED_TRACE(way);
    Play(way);
    const std::string stored = AllStoredTexts();
    Play(payment);
    // The star leaves the start of the message open, since the purchases are paid in different
    // currencies and the missing one is named there.
    SeeToast("*不足");
    EXPECT_EQ(AllStoredTexts(), stored);
  }
}

}  // namespace
}  // namespace ember
