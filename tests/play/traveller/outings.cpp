/*
 * Takes the traveller into levels and back, and sees to it that each attempt ends outside the
 * level. PlayLevel plays whatever level a press has started; campaign, dungeons, endless modes and
 * events differ only in the way to that press. A mode's level is tried when the campaign has
 * reached its difficulty and it has not been lost before; otherwise the dungeons and endless modes
 * sweep the level below. Losses are shared through LostToday, which Try fills and IsWorthATry
 * reads.
 */
#include "tests/play/traveller/outings.h"

#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/wan_fa_type.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/player/campaign_progress.h"
#include "game/screens/lobby/hub/main_view.h"
#include "tests/play/eyes.h"
#include "tests/play/traveller/ways.h"

namespace ember::traveller {
namespace {

constexpr float kLongestLevel = 2 * 3600;
constexpr int kLevelThatOpensModes = 17;
constexpr int kMostRounds = 3;  // as many as tower and guard war have attempts

// Lives as long as the process, so a loss in one round still counts in the next rounds and calls.
std::set<int>& LostToday() {
  static std::set<int> levels;
  return levels;
}

// From the press that has started it. Answers whether it was won.
bool PlayLevel() {
  WaitFor("the level", [] { return !PhaseName().empty(); });
  LevelPlayer(howHePlays).PlayUntil(HasLevelEnded, kLongestLevel);
  // Noted before the way out is taken, since it decides which button to wait for and what the
  // caller is told.
  const bool isWon = Master().IsWon();
  WaitFor("the result", [&] {
    Settle();
    return CanPress(isWon ? "couniteBtn" : "giveUpObj");
  });
  LookAround(isWon ? "a won level" : "a lost level");
  WaitFor("the way out of the level", [] {
    for (const std::string_view button : {"PassBtn", "couniteBtn", "giveUpObj"}) {
      // One press may already lead out, so each button first asks whether he is still in the
      // level. The round is repeated until he is not.
      if (IsInLevel() && CanPress(button)) Press(button);
    }
    Settle();
    return !IsInLevel();
  });
  return isWon;
}

void OpenCampaignLevel(int levelId) {
  PressAndSettle("MainPanel/migongBtn");
  // Chapters and places count from 1, the entries of both lists from 0.
  Press(*ObjectOfKey(*Listed("level_Content", ChapterOfLevel(levelId) - 1), "Enter_Button"));
  Press(*ObjectOfKey(*Listed("guanka_Content", PlaceOfLevel(levelId) - 1), "Enter_Button"));
  LookAround("a level's panel");
}

// The other modes

struct DungeonWay {
  std::string_view card;
  // A pointer to the member, not its value, so each visit reads how far the player has come by
  // then.
  int PlayerBaseData::* nextLevel;
};
constexpr DungeonWay kDungeons[] = {{"equip_Button", &PlayerBaseData::BattleEquipMaxLevel},
                                    {"gold_Button", &PlayerBaseData::BattleMoneyMaxLevel},
                                    {"skill_Button", &PlayerBaseData::BattleSkillMaxLevel},
                                    {"exp_Button", &PlayerBaseData::BattleExpMaxLevel}};

struct EndlessWay {
  std::string_view card, page;
  int PlayerBaseData::* nextLevel;
  std::array<std::string_view, 3> buttons;  // of its levels
};
constexpr EndlessWay kEndlessModes[] = {{"middle_wujinpata_Button",
                                         "wujinpataPart",
                                         &PlayerBaseData::WujinPataMaxLevel,
                                         {"ptBtn", "kunnanBtn", "emengBtn"}},
                                        {"middle_shouhuzhan_Button",
                                         "shouhuzhanPart",
                                         &PlayerBaseData::WujinShouhuMaxLevel,
                                         {"icon_Button", "icon_Button", "icon_Button"}}};

struct EventWay {
  std::string_view button, attempts;
  int levelId;
};
constexpr EventWay kEvents[] = {{"nianshou_Button", "nianshoutiaozhannum", 901},
                                {"xueguai_Button", "xueguaitiaozhannum", 931},
                                {"shilaimu_Button", "shilaimutiaozhannum", 941},
                                {"jixie_Button", "jixiezhannum", 801}};

// A level is as hard as the campaign's level of that number.
bool IsReached(int levelId) {
  // False for a level that the table does not have.
  const Rec<Migong> level = Tables().GetMigongDataById(levelId);
  return level && level->Nandu <= Tables().GetMigongDataById(CampaignLevel())->Nandu;
}

bool IsWorthATry(int levelId) { return IsReached(levelId) && !LostToday().contains(levelId); }

void Try(std::string_view startButton, int levelId) {
  Press(startButton);
  const bool isWon = PlayLevel();
  // Kept so that later rounds sweep below this level instead of losing it again.
  if (!isWon) LostToday().insert(levelId);
  fmt::print("  level {} is {} before {}\n", levelId, isWon ? "won" : "lost", CampaignLevel());
  // Shows the line at once, even when the output is buffered and the next level takes long.
  std::fflush(stdout);
}

void VisitDungeon(const DungeonWay& dungeon) {
  // The last two digits are the level's place within its mode: 305 is place 5.
  const int next = *Player().PlayerBaseData.*dungeon.nextLevel, place = next % 100;
  const bool sweeps = !IsWorthATry(next);
  // Nothing lies below the first level that could be swept.
  if (sweeps && place == 1) return;
  Press("middle_huodongfb_Button");
  LookAround("the dungeons");
  Press(dungeon.card);
  // sweeps counts as 1 when true: at place 5 he enters level 5 to try it, or level 4 to sweep it.
  Press(fmt::format("WanfaPanel/level{}/Enter_Button", place - sweeps));
  LookAround("a dungeon's panel");
  sweeps ? PressAndSettle("WanfaPanel/SaodangBtn") : Try("WanfaPanel/EnterMigonBtn", next);
}

// One attempt.
void VisitEndlessMode(const EndlessWay& mode) {
  const int next = *Player().PlayerBaseData.*mode.nextLevel, place = next % 100;
  const bool sweeps = !IsWorthATry(next);
  if ((sweeps && place == 1) || !CanPress(mode.card)) return;
  const auto named = [&](std::string_view key) { return fmt::format("{}/{}", mode.page, key); };
  Press(mode.card);
  LookAround(mode.page);
  // A run that was broken off is taken up first. The saved number belongs to this mode only if its
  // hundreds agree: with next 203, a saved 202 is resumed here and a saved 102 is not.
  if (const int saved = Preferences::GetInt(PreferenceKey::SavedLevel(WanFaType::HuanJin)); saved / 100 == next / 100) {
    Press(named(mode.buttons.at(saved % 100 - 1)));
    // The result is booked for the saved level, which need not be the next one.
    return Try("QUEDINGBtn", saved);
  }
  // Read only after the saved run, which is resumed whatever number is shown here.
  if (ReadNumber(named("wujinpataNum_Text")) == 0) return;
  if (sweeps && place <= std::ssize(mode.buttons) && CanPress(named("left_Button"))) Press(named("left_Button"));
  // Buttons count from 0: place 3 presses the third to try it, or the second to sweep the level
  // below.
  Press(named(mode.buttons.at(place - 1 - sweeps)));
  sweeps ? PressAndSettle(named("saodangBtn")) : Try(named("tiaozhanBtn"), next);
}

int Tickets() { return Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum)->Extend; }

}  // namespace

std::optional<int> PlayCampaignLevel(int levelId) {
  // OpenCampaignLevel starts from the hall, so it must be passed over when a level is already
  // running.
  if (!IsInLevel()) {  // else the tutorial has led him there
    OpenCampaignLevel(levelId);
    Press("EnterMigonBtn");
  }
  const bool isWon = PlayLevel();
  GoHome();
  // No value means a loss; a win gives the stars that the progress holds after it.
  return isWon ? std::optional(CampaignProgress::Of(CampaignDifficulty::Normal).StarsOfLevel(levelId)) : std::nullopt;
}

void SweepCampaignLevel(int levelId) {
  OpenCampaignLevel(levelId);
  while (Player().PlayerBaseData->energy > 0 && CanPress("saodangBtn")) PressAndSettle("saodangBtn");
  GoHome();
}

void PlayOtherModes() {
  if (CampaignLevel() < kLevelThatOpensModes) return;
  // Going round again lets a win open the next level for another try, and a loss turn the next
  // visit into a sweep.
  for (int round = 0; round < kMostRounds; ++round) {
    for (const DungeonWay& dungeon : kDungeons) {
      // Asked before each dungeon, as the one before may have used the last ticket. The endless
      // modes do not depend on tickets.
      if (Tickets() > 0) Visit("wanfaBtn", [&] { VisitDungeon(dungeon); });
    }
    for (const EndlessWay& mode : kEndlessModes) Visit("wanfaBtn", [&] { VisitEndlessMode(mode); });
  }
  // Once a day's outing, outside the rounds. Earlier losses are not asked about here, only
  // difficulty and attempts.
  for (const auto& [button, attempts, levelId] : kEvents) {
    if (!IsReached(levelId)) continue;
    Visit("huodongBtn", [&] {
      // The number stands on the events' panel, so it can be read only once the visit has opened
      // it.
      if (ReadNumber(attempts) > 0) Try(button, levelId);
    });
  }
}

}  // namespace ember::traveller
