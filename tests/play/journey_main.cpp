// Plays the game from its first start as a player would, day by day, and prints a line a level. Each day is a life of
// the game in a process of its own. Whatever a login does not bring back, is logged as a fault, never comes or looks
// untidy ends the journey.
#include <fmt/core.h>

#include <csignal>
#include <cstdio>
#include <limits>
#include <span>

#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/value_text.h"
#include "engine/draw/picture.h"
#include "engine/store/json.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/campaign_progress.h"
#include "game/screens/lobby/hub/main_view.h"
#include "tests/play/traveller/belongings.h"
#include "tests/play/traveller/errands.h"
#include "tests/play/traveller/outings.h"
#include "tests/play/traveller/ways.h"
#include "tests/play/words.h"

namespace ember::traveller {
namespace {

constexpr const char* kUsage =
    "usage: journey [--seed 1] [--until 126] [--player keen] [--kills 0] [--life 40000] [--saves FOLDER]";

constexpr int kLossesADay = 3;
constexpr int kMostDays = 40;
constexpr int kSecondsADay = 24 * 3600;

struct Options {
  int seed = 1;
  int lastLevel = 126;
  int kills = 0;                // so many lives end by a kill, and the next goes on with the same day
  int longestLife = 40'000;     // of those, in frames
  std::filesystem::path saves;  // gets the data folder before each level's first try, and a picture of a failure
};

// What one day hands on to the next.
struct Journey {
  int day = 1;
  int tries = 0;  // at the next level
  bool hasArrived = false;
  int kills = 0;
  double killedAt = 0;
  Belongings stored;

  // These fields travel as JSON from the process of one day to the next, so whatever a new day
  // must know belongs in this list.
  EMBER_FIELDS(day, tries, hasArrived, kills, killedAt, stored)
};

// Every option takes a value, so words are read in pairs and an odd number of them fails at once.
// Whole numbers go through the table straight into their fields.
Options ReadOptions(std::span<char*> words) {
  constexpr std::pair<std::string_view, int Options::*> kNumbers[] = {{"--seed", &Options::seed},
                                                                      {"--until", &Options::lastLevel},
                                                                      {"--kills", &Options::kills},
                                                                      {"--life", &Options::longestLife}};
  Options options;
  if (words.size() % 2 != 0) Fail("{}", kUsage);
  for (size_t i = 0; i < words.size(); i += 2) {
    const std::string_view word = words[i], value = words[i + 1];
    const auto number = std::ranges::find(kNumbers, word, [](const auto& entry) { return entry.first; });
    if (number != std::end(kNumbers)) {
      options.*number->second = ParseInt(value);
    } else if (word == "--saves") {
      options.saves = value;
    } else if (word == "--player") {
      howHePlays = Parsed<PlayStyle>(value);
    } else {
      Fail("{}", kUsage);
    }
  }
  return options;
}

void PrintLevel(int levelId, const Journey& journey, int stars) {
  const PlayerBaseData& purse = *Player().PlayerBaseData;
  const std::string formation = Player().GetFormationDatasDict().at(kMainFormation)->formation;
  fmt::print("level {:3}: day {:2}, {} tries, power {:6}, {} stars; player {}, {} gold, {} gems, {} skill points\n",
             levelId, journey.day, journey.tries, Player().CalculatePlayerPVPPower(formation), stars, purse.PlayerLevel,
             purse.money, purse.crystal, purse.skillPoint);
  // A kill throws away what is still buffered, so each line is flushed at once.
  std::fflush(stdout);
}

// The data folder is "data" inside the scratch folder, so this lands beside it, where Run reads it
// after the day's process has ended.
void HandOn(const Journey& journey) { WriteFile(DataFolder().parent_path() / "journey", WriteJson(journey)); }

// The army is written as the level runner reads it.
void PrintEvening(const Journey& journey) {
  const FormationSlots slots = ParseFormation(Player().GetFormationDatasDict().at(kMainFormation)->formation);
  std::vector<std::string> army;
  for (const int id : slots.heroes) {
    // An id of 0 is an empty slot.
    if (id != 0) army.push_back(fmt::format("{}@{}", id, Player().GetPlayerHeroDataByID(id)->heroLv));
  }
  for (const int id : slots.troops) {
    if (id != 0) army.push_back(fmt::format("{}@{}", id, Player().GeBuduiDataById(id)->buduiLevel));
  }
  fmt::print("day {} ends with the army {}, at the missions of chapter {} and the leader's step {}\n", journey.day,
             Join(army, " "), Player().GetFindOneEventData(OneEventEnums::CommonTask)->Extend,
             Player().GetFindOneEventData(OneEventEnums::newPlayerGuide)->Extend);
  std::fflush(stdout);
}

// One life of the game, from login to its end. The frame hook is static and reaches the living Day
// through today_, which the constructor sets and the destructor clears, so there must be only one
// at a time.
class Day {
 public:
  Day(const Options& options, Journey& journey) : options_(options), journey_(journey) { today_ = this; }
  ~Day() { today_ = nullptr; }

  // The other modes and the sweep have their turn only while the goal is not reached. The day is
  // counted on before the journey is handed over, so the next process starts with the new number.
  void Live() {
    LogIn();
    Campaign();
    if (!HasArrived()) {
      PlayOtherModes();
      Campaign();
      SweepWhatIsLeft();
    }
    journey_.hasArrived = HasArrived();
    PrintEvening(journey_);
    ++journey_.day;
    Application::End();
    // Looks after the application has ended, so that faults logged while it closes count as well.
    LookAtLog();
  }

  // When the frame's changes are written.
  static void EndFrame() {
    // The hook also runs in frames when no Day is alive.
    if (today_) today_->LookBack();
  }

 private:
  // The goal itself must be won: with 126 as the last level, he has arrived when the campaign
  // stands at 127.
  bool HasArrived() const { return CampaignLevel() > options_.lastLevel; }

  void LogIn() {
    Playthrough play{.game = Playthrough::Game::QuitAsExpected,
                     .seed = (options_.seed * kMostDays + journey_.day) * (1 + journey_.kills),
                     .calendar = std::max(kTestCalendar + (journey_.day - 1) * kSecondsADay, journey_.killedAt + 1),
                     .isGuided = true};
    PlayWord(play, std::array<std::string, 1>{"start"});
    if (Preferences::Found().state != FoundSave::State::Sound) Fail("the save is damaged");
    // More lives are short than long.
    if (journey_.kills < options_.kills)
      framesToLive_ = 1 + Round(options_.longestLife * std::pow(Dice(play.seed).Float(0, 1), 3.f));
    EnterTheGame([&] {
      // Day 0 means that nothing has been noted yet. The check must come before isLoggedIn_ is
      // set, or LookBack could overwrite the old note with the new state before the two are
      // compared.
      if (journey_.stored.day > 0) CheckBelongings(journey_.stored, journey_.day);
      isLoggedIn_ = true;
    });
  }

  void LookBack() {
    // Noted again in each frame in which everything is stored, so that after a kill the latest
    // note tells what the next login must bring back.
    if (isLoggedIn_ && AreBelongingsStored()) journey_.stored = NoteBelongings(journey_.day);
    // Who has logged a fault lives on to tell it.
    if (--framesToLive_ > 0 || !log_.Problems().empty()) return;
    ++journey_.kills;
    journey_.killedAt = Clock::Calendar();
    // Nothing runs after the kill, no destructor either, so the journey has to be written first.
    // Its day is not counted on, and the greater number of kills tells Run that this end was
    // planned.
    HandOn(journey_);
    std::raise(SIGKILL);
  }

  void LookAtLog() const {
    if (!log_.Problems().empty()) Fail("it has logged: {}", log_.Problems().front());
  }

  void RunErrands() {
    LookAtLog();
    if (IsInLevel()) return;
    LookAround("the hall");
    // Once in each life: the exchange sets the mark as it reads it.
    if (!std::exchange(hasClaimedToday_, true)) ClaimWhatNoDotShows();
    ClaimWhatIsDue();
    StrengthenTheArmy();
    // Strengthening the army may have made more rewards due, so they are claimed a second time.
    ClaimWhatIsDue();
  }

  void KeepSave(int levelId) const {
    // A level that was already tried keeps the save from before its first try.
    if (options_.saves.empty() || journey_.tries > 0) return;
    using enum std::filesystem::copy_options;
    std::filesystem::copy(DataFolder(), options_.saves / std::to_string(levelId), recursive | overwrite_existing);
  }

  void Campaign() {
    RunErrands();
    // Ends on arrival, without energy, or after three losses in a row. The losses belong to the
    // Day, so if the first Campaign ends by them, the second only runs errands.
    while (!HasArrived() && Player().PlayerBaseData->energy > 0 && losses_ < kLossesADay) {
      const int levelId = CampaignLevel();
      KeepSave(levelId);
      const std::optional<int> stars = PlayCampaignLevel(levelId);
      ++journey_.tries;
      // A win starts the row afresh: loss, loss, win counts 1, 2, 0.
      losses_ = stars ? 0 : losses_ + 1;
      if (stars) {
        // Printed before the tries are cleared, so that the winning one is included.
        PrintLevel(levelId, journey_, *stars);
        journey_.tries = 0;
      }
      RunErrands();
    }
  }

  void SweepWhatIsLeft() {
    const CampaignProgress progress = CampaignProgress::Of(CampaignDifficulty::Normal);
    int best = progress.nextLevel;
    // Walks down from the next level to the nearest one that is in the tables and has full stars.
    // The first level ends the walk even if it has fewer.
    while (best > kFirstCampaignLevel &&
           (!Tables().GetMigongDataById(best) || progress.StarsOfLevel(best) < kStarsOfALevel))
      --best;
    if (Player().PlayerBaseData->energy > 0) SweepCampaignLevel(best);
    RunErrands();
  }

  static inline Day* today_ = nullptr;

  const Options& options_;
  Journey& journey_;
  LogCatcher log_;
  int framesToLive_ = std::numeric_limits<int>::max();
  bool isLoggedIn_ = false;
  int losses_ = 0;  // in a row
  bool hasClaimedToday_ = false;
};

// Links the static hook to the drawing phase of each frame; being a static, it stands before the
// first Day is made.
const FrameWork kEndOfFrame(Phase::Drawing, &Day::EndFrame);

void LiveADay(const Options& options, Journey& journey) {
  try {
    Day(options, journey).Live();
  } catch (const Failure&) {
    // Taken in the day's own process, since the one that started it has no game to show; then the
    // failure goes on to end the day.
    if (!options.saves.empty()) SavePicture(options.saves / "failure.png");
    throw;
  }
}

int Run(const Options& options) {
  const std::filesystem::path scratch = MakeScratchFolder();
  const AtExit tidy([&] { std::filesystem::remove_all(scratch); });
  // Set once, before the first day's process starts, so that all days share one data folder.
  setenv("EMBERVEIL_DATA", (scratch / "data").c_str(), true);
  // In this notation the sign is turned round: CST-8 is eight hours ahead of UTC, without summer
  // time. It makes the days begin at the same hour on every machine.
  setenv("TZ", "CST-8", true);
  tzset();
  if (!options.saves.empty()) std::filesystem::create_directories(options.saves);
  Journey journey;
  while (!journey.hasArrived) {
    if (journey.day > kMostDays) Fail("he has not arrived after {} days", kMostDays);
    const int killsBefore = journey.kills;
    const bool endedWell = RunInOwnProcess([&] {
      LiveADay(options, journey);
      HandOn(journey);
    });
    // What the day's process changed in its copy of the journey does not reach this one; only the
    // file brings it back.
    ReadStrictJson(ReadFile(scratch / "journey").value_or("{}"), journey);
    // A planned kill also ends the process badly, but raises the count, and the loop then plays
    // the same day again. A bad end with the old count is a real failure.
    if (!endedWell && journey.kills == killsBefore) Fail("the journey has ended on day {}", journey.day);
  }
  // Live has already counted on: a journey that arrives on day 5 comes back with day 6.
  fmt::print("level {} is won on day {}, after {} kills\n", options.lastLevel, journey.day - 1, journey.kills);
  return 0;
}

}  // namespace
}  // namespace ember::traveller

int main(int count, char** arguments) {
  try {
    return ember::traveller::Run(ember::traveller::ReadOptions({arguments + 1, arguments + count}));
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 1;
  }
}
