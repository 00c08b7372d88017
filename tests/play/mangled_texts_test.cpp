// The texts that the game reads back from a save or from another player are mangled at random, and the game goes on
// with them. It may say what it cannot read, but it must not crash, hang or keep the player from the hall.
#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>

#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/level/runs/temp_data_save.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/peer.h"
#include "tests/play/careless_player.h"
#include "tests/play/traveller/ways.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using traveller::PressAndSettle;
using traveller::WaitFor;

constexpr int kTower = 201;
constexpr int kFramesPlayedOn = 2400;
constexpr std::string_view kSplinters[] = {
    "",     "0",   "-1",     "1", "7",    "101", "1001", "99999", "2147483647", "-2147483648", "99999999999",
    "1e38", "nan", "0.0001", "|", "+",    "#",   ",",    ";",     "@",          ":",           "*",
    "$",    "\"",  "{",      "[", "null", "烬",  "\xff"};
constexpr std::string_view kRunTexts[] = {
    "EquipList",   "EquipSkills",    "OutTroopRewardList", "HuanJinSequence", "HuanJinMons",
    "Formation",   "TroopHps",       "LearnSkillStr",      "OccurSkillStr",   "StartSkill",
    "OtherTroops", "OccurBuyTroops", "SpecialPk",          "JinHuaEvent",     "ExtraAddStr",
    "FirstSkill",  "AllMigongSkill", "CacheMapShopSkill",  "UsedCells"};

// Mostly a number gives way to a splinter; else a piece is put in, doubled or cut off.
std::string Mangled(std::string text, Dice& dice) {
  constexpr const char* kDigits = "0123456789";
  for (int edits = dice.Int(1, 4); edits > 0; --edits) {
    const size_t at = dice.Int(0, std::ssize(text) + 1), digit = text.find_first_of(kDigits, at);
    const std::string_view splinter = kSplinters[dice.Int(0, std::size(kSplinters))];
    const int roll = dice.Int(0, 10);
    if (roll < 7 && digit != text.npos) {
      text.replace(digit, text.find_first_not_of(kDigits, digit) - digit, splinter);
    } else if (roll < 9) {
      text.insert(at, roll == 8 ? text.substr(at, dice.Int(1, 40)) : std::string(splinter));
    } else {
      text.resize(at);
    }
  }
  return text;
}

void MangleStored(std::string_view key, Dice& dice) {
  Preferences::SetText(key, Mangled(Preferences::GetText(key), dice));
}

void GoOnWithTheTower(const std::string& key, Dice& dice) {
  StartLevel({kTower});
  LevelPlayer(PlayStyle::Keen).PlayUntil([] { return TempDataSave::Instance->migongFloor > 0; }, 1000);
  for (const auto button : {"ParuseGame_Btn", "exit_Button"}) PressAndSettle(button);
  WaitFor("the hall", std::not_fn(traveller::IsInLevel));
  traveller::GoHome();
  MangleStored(key, dice);
  SetOutFor({.id = kTower, .continuesRun = true});
}

void RunSave(Dice& dice) {
  GoOnWithTheTower(PreferenceKey::OfMode(WanFaType::HuanJin, kRunTexts[dice.Int(0, std::size(kRunTexts))]), dice);
}

void BoardSave(Dice& dice) {
  GoOnWithTheTower((dice.Int(0, 2) ? PreferenceKey::SavedBoard : PreferenceKey::SavedBoardRest)(WanFaType::HuanJin),
                   dice);
}

void ArenaSnapshot(Dice& dice) {
  auto& armies = ThePeer().armies;
  armies[kWeakNeighbour]->formation3 = Mangled(armies[kStrongNeighbour]->formation3, dice);
  for (const auto button : {"jingjichangBtn", "site1/clickbtn", "jingongbtn"}) PressAndSettle(button);
}

void TradingSave(Dice& dice) {
  traveller::Visit("baokuBtn", [] {});
  MangleStored(PreferenceKey::kTradingArea, dice);
  PressAndSettle("baokuBtn");
}

struct Victim {
  const char* name;
  void (*mangleAndBegin)(Dice&);
};

void PrintTo(const Victim& victim, std::ostream* out) { *out << victim.name; }

class MangledText : public testing::TestWithParam<Victim> {};

// The long form goes on for ten minutes.
TEST_P(MangledText, LeavesAGameThatGoesOn) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(IsLongRun() ? 10 : 0);
  for (int seed = 1; seed <= 4 || std::chrono::steady_clock::now() < end; ++seed) {
    const bool wentOn = RunInOwnProcess([&] {
      alarm(240);
      BeginWithEverythingOpen();
      Dice dice(seed);
      GetParam().mangleAndBegin(dice);
      CarelessPlayer player(seed);
      player.Attend(kFramesPlayedOn);
      for (int inputs = 0; inputs < 20; ++inputs) player.Act();
      EXPECT_TRUE(player.FindsTheHall());
    });
    ASSERT_TRUE(wentOn) << "with seed " << seed;
  }
}

INSTANTIATE_TEST_SUITE_P(, MangledText,
                         testing::Values(Victim{"RunSave", RunSave}, Victim{"BoardSave", BoardSave},
                                         Victim{"ArenaSnapshot", ArenaSnapshot}, Victim{"TradingSave", TradingSave}));

}  // namespace
}  // namespace ember
