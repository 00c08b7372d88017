// What the HUD says without a scene.
#include <gtest/gtest.h>

#include "game/combat/unit/status.h"
#include "game/hud/damage_rows.h"
#include "game/hud/event_panel.h"
#include "game/hud/migong_ui.h"
#include "game/hud/shrine_panels.h"
#include "game/hud/unit_sheet.h"

namespace ember {
namespace {

TEST(HudTexts, TheClockShowsHoursOnlyBeyondOne) {
  // The hour field appears only when the time exceeds 3600 seconds, so a full hour still reads
  // 60:00, while 3725 = 3600 + 2 * 60 + 5 gives 1:02:05.
  const std::pair<int, const char*> cases[] = {{9, "00:09"},    {90, "01:30"},     {725, "12:05"},
                                               {3600, "60:00"}, {3601, "1:00:01"}, {3725, "1:02:05"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(ClockText(seconds), text);
}

TEST(HudTexts, DamageIsShortenedAndNeverRoundedUp) {
  // One decimal is kept by cutting, and a zero decimal is dropped: 1050 is 1.05K and reads 1K. W
  // replaces K from 10000 on. The last case, 5000000.1W, needs more digits than a float holds.
  const std::pair<int64_t, const char*> cases[] = {
      {0, "0"},      {999, "999"},  {1050, "1K"},    {9999, "9.9K"},
      {10000, "1W"}, {10999, "1W"}, {12345, "1.2W"}, {50'000'001'000, "5000000.1W"}};
  for (const auto& [damage, text] : cases) EXPECT_EQ(DamageProgress::FormatStatisticValue(damage), text);
}

TEST(HudTexts, AWagerTellsOnlyWhatCameOfIt) {
  EXPECT_EQ(WagerText("或[赢牌]，或(输钱)。"), "或赢牌，或输钱。");
  EXPECT_EQ(WagerOutcomeText("或[赢牌]，或(输钱)。", true), "你赢了！赢牌");
  EXPECT_EQ(WagerOutcomeText("或[赢牌]，或(输钱)。", false), "你输了，输钱");
  // Brackets that do not pair up, here and in the next case, leave the whole text standing after
  // the verdict.
  EXPECT_EQ(WagerOutcomeText("赢牌]", true), "你赢了！赢牌]");
  EXPECT_EQ(WagerOutcomeText(")(输钱", false), "你输了，)(输钱");
}

TEST(HudTexts, AUnitsSheetLeavesOutMagicThatItLacks) {
  BaseHData values{};
  values.Hp = 1200;
  // A zero interval has to read as zero attacks per second, not as a division by it; 0.8 below
  // gives 1 / 0.8 = 1.25.
  values.AtkCd = 0;
  values.Atk = 35.456f;
  values.Move = 35.0004f;
  EXPECT_EQ(AttributeText(values, {}),
            "生命值：1200\n攻击力：35.46\n防御：0\n每秒攻击次数：0\n移速：35\n射程：0\n技能：\n无");
  values.Ap = 7;
  values.AtkCd = 0.8f;
  EXPECT_TRUE(AttributeText(values, {}).find("法强：7\n防御：0\n每秒攻击次数：1.25") != std::string::npos);
  EXPECT_EQ(SkillDetailsText({}), "暂无技能");
}

TEST(HudTexts, TheCampGivesFewerOfHigherForms) {
  // The second argument stays at 45 throughout, so the number of soldiers depends on the digit
  // alone here; 4 and 6 share one size.
  for (const auto& [digit, soldiers] : {std::pair{3, 10}, {4, 6}, {6, 6}, {7, 4}}) {
    EXPECT_EQ(MoreTroopItem::GetNumByQa(digit, 45), soldiers);
  }
}

}  // namespace
}  // namespace ember
