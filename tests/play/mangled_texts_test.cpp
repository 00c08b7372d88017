// The texts that the game reads back from a save or from another player are mangled at random, and the game goes on
// with them. It may say what it cannot read, but it must not break off what it does, crash, hang or keep the player
// from the hall.
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <chrono>

#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/level/level_parts.h"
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
constexpr rlimit kMostWork{.rlim_cur = 240, .rlim_max = 240};  // seconds of the processor
constexpr std::string_view kSplinters[] = {
    "",     "0",   "-1",     "1", "7",    "101", "1001", "99999", "2147483647", "-2147483648", "99999999999",
    "1e38", "nan", "0.0001", "|", "+",    "#",   ",",    ";",     "@",          ":",           "*",
    "$",    "\"",  "{",      "[", "null", "烬",  "\xff"};
constexpr std::string_view kNumbers[] = {"0", "-1", "1", "7", "101", "1001", "99999", "2147483647", "-2147483648"};
constexpr const char* kDigits = "0123456789";

// What is read of a run that goes on. Where this run has nothing yet, an example stands for it.
// clang-format off
constexpr std::pair<std::string_view, std::string_view> kRunTexts[] = {
    {"Formation", ""},
    {"TroopHps", ""},
    {"StartSkill", ""},
    {"ExtraAddStr", ""},
    {"EquipList", "101#2#5#1+2|30#0"},
    {"EquipSkills", "110+2"},
    {"OutTroopRewardList", "1001|2001"},
    {"LearnSkillStr", "110+2|101+1"},
    {"OccurSkillStr", "101|102"},
    {"OtherTroops", "1003+2;|90+75;*"},
    {"OccurBuyTroops", "1003+2004"},
    {"SpecialPk", "1+2"},
    {"JinHuaEvent", "1001+1"},
    {"FirstSkill", "101|102"},
    {"AllMigongSkill", "103|104"},
    {"CacheMapShopSkill", "1|101+102"},
    {"UsedCells", "1|2"},
};
// clang-format on

// Mostly a number gives way to a splinter; else a piece is put in, doubled or cut off.
void Break(std::string& text, Dice& dice) {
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

// A whole number takes the place of another, so that the text can still be read.
void Falsify(std::string& text, Dice& dice) {
  constexpr const char* kOfNumbers = "-.0123456789";
  const size_t digit = text.find_last_of(kDigits, dice.Int(0, std::ssize(text) + 1));
  if (digit == text.npos) return;
  const size_t begin = text.find_last_not_of(kOfNumbers, digit) + 1, end = text.find_first_not_of(kOfNumbers, digit);
  text.replace(begin, end - begin, kNumbers[dice.Int(0, std::size(kNumbers))]);
}

struct Mangler {
  explicit Mangler(int seed) : dice(seed), edit(seed % 2 == 0 ? &Falsify : &Break) {}

  std::string Mangled(std::string text) {
    for (int edits = dice.Int(1, 4); edits > 0; --edits) edit(text, dice);
    return text;
  }

  Dice dice;
  void (*edit)(std::string& text, Dice& dice);
};

void MangleStored(std::string_view key, Mangler& mangler) {
  Preferences::SetText(key, mangler.Mangled(Preferences::GetText(key)));
}

void LeaveTheTower() {
  StartLevel({kTower});
  LevelPlayer(PlayStyle::Keen).PlayUntil([] { return ThisRun().migongFloor > 0; }, 1000);
  for (const auto button : {"ParuseGame_Btn", "exit_Button"}) PressAndSettle(button);
  WaitFor("the hall", std::not_fn(traveller::IsInLevel));
  traveller::GoHome();
}

void GoOnWithTheTower() { SetOutFor({.id = kTower, .continuesRun = true}); }

void RunSave(Mangler& mangler) {
  LeaveTheTower();
  const auto keyOf = [](std::string_view name) { return PreferenceKey::OfMode(WanFaType::HuanJin, name); };
  for (const auto& [name, example] : kRunTexts) {
    if (!example.empty()) Preferences::SetText(keyOf(name), std::string(example));
  }
  MangleStored(keyOf(kRunTexts[mangler.dice.Int(0, std::size(kRunTexts))].first), mangler);
  GoOnWithTheTower();
}

void BoardSave(Mangler& mangler) {
  LeaveTheTower();
  const auto keyOf = mangler.dice.Int(0, 2) ? PreferenceKey::SavedBoard : PreferenceKey::SavedBoardRest;
  MangleStored(keyOf(WanFaType::HuanJin), mangler);
  GoOnWithTheTower();
}

void ArenaSnapshot(Mangler& mangler) {
  auto& armies = ThePeer().armies;
  armies[kWeakNeighbour]->formation3 = mangler.Mangled(armies[kStrongNeighbour]->formation3);
  for (const auto button : {"jingjichangBtn", "site1/clickbtn", "jingongbtn"}) PressAndSettle(button);
}

void TradingSave(Mangler& mangler) {
  traveller::Visit("baokuBtn", [] {});
  MangleStored(PreferenceKey::kTradingArea, mangler);
  PressAndSettle("baokuBtn");
}

struct Victim {
  const char* name;
  void (*mangleAndBegin)(Mangler&);
};

void PrintTo(const Victim& victim, std::ostream* out) { *out << victim.name; }

class MangledText : public testing::TestWithParam<Victim> {};

// The long form goes on for ten minutes.
TEST_P(MangledText, LeavesAGameThatGoesOn) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(IsLongRun() ? 10 : 0);
  for (int seed = 1; seed <= 4 || std::chrono::steady_clock::now() < end; ++seed) {
    const bool wentOn = RunInOwnProcess([&] {
      setrlimit(RLIMIT_CPU, &kMostWork);
      const LogSubscription log([](const LogEntry& entry) { EXPECT_NE(entry.level, LogLevel::Exception); });
      BeginWithEverythingOpen();
      Mangler mangler(seed);
      GetParam().mangleAndBegin(mangler);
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
