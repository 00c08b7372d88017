// Tower and guard war are one sub-view with a row of data each: three levels, of which the last has a chosen difficulty
// and a ranking, and three attempts a day that runs and sweeps share. Only the way to choose a level differs.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "game/screens/modes/army_cards.h"
#include "game/screens/modes/difficulty_stepper.h"
#include "game/screens/modes/play/under_way.h"
#include "game/screens/modes/ranking.h"

namespace ember {

struct EndlessRules {
  int mode;
  int firstLevel;
  int PlayerBaseData::* nextLevel;
  int oneEvent;  // its text counts today's attempts, its number is the best score
  std::string_view difficultyKey;
  int missions;    // their sub-type
  int prizePrice;  // marks the portrait that is the prize
  Task<> (*askForRanking)();
  Records<HighPlayerData> (PlayerDataController::*ranking)() const;
  Rec<HighPlayerData> PlayerDataController::* ownEntry;

  int LastLevel() const { return firstLevel + 2; }
  int NextLevel() const { return (*Player().PlayerBaseData).*nextLevel; }
  Rec<PlayerOneEventData> Record() const { return Player().GetFindOneEventData(oneEvent); }
  // 0 for all but the last level.
  int DifficultyOf(int levelId) const;
};

// The army with which a ranked score was reached.
struct RankedFormation {
  Ref<Object> self;
  HeroHead hero, fuhero1, fuhero2;
  TroopChips troops;
  SkillChips skills;

  void Fields(auto& v) {
    v(".", self);
    v(".", troops);
    v(".", skills);
    EMBER_VISIT(v, hero, fuhero1, fuhero2);
  }

  void Show(const HighPlayerData& entry) const;
};

struct EndlessRanking {
  Ref<Object> self;
  RankingList list;
  RankingPrize prize;
  RankingRow OneInfo;
  Ref<Image> award_Image;
  RankedFormation wujiangxiangqing;

  void Fields(auto& v) {
    v(".", self);
    v(".", list);
    v(".", prize);
    EMBER_VISIT(v, OneInfo, award_Image, wujiangxiangqing);
  }

  void Show(const EndlessRules& rules) const;
};

class EndlessMode {
 public:
  virtual ~EndlessMode() = default;

  // `leave` hides the screen.
  void Init(std::function<void()> leave);
  // Whenever the sub-view is shown.
  void Refill();
  void ShowAttempts() const;

  void Fields(auto& v) {
    v(".", self);
    v(".", stepper);
    EMBER_VISIT(v, wujinpataNum_Text, attemptsText, TittleText, StoryText, awardgrid, award, levelxuanzhe, nomal, nandu,
                wujinpaihang_Button, bianduiBtn, tiaozhanBtn, saodangBtn, paihangbpart);
  }

  Ref<Object> self;

 protected:
  explicit EndlessMode(const EndlessRules& rules) : rules_(&rules) {}
  virtual void ShowLevels() = 0;
  void OpenLevelPanel(int levelId);
  void SetOut(int levelId, bool continuesRun);

  const EndlessRules* rules_;
  std::optional<Task<>> payment_;  // until its reply the attempt or the run is not spent yet

 private:
  void ShowDifficulty() const;
  bool HasAttempt() const;
  void SpendAttempt() const;
  static Task<> Sweep(const EndlessMode* mode, int levelId);

  Ref<Label> wujinpataNum_Text, attemptsText, TittleText, StoryText;
  Ref<Object> awardgrid, award, levelxuanzhe, nomal, nandu;
  Ref<Button> wujinpaihang_Button, bianduiBtn, tiaozhanBtn, saodangBtn;
  DifficultyStepper stepper;
  EndlessRanking paihangbpart;
  std::function<void()> leave_;
};

// Its levels are storeys. A run that was left unfinished is continued or given up before another can begin.
class Tower : public EndlessMode {
 public:
  Tower();

  void Fields(auto& v) {
    EndlessMode::Fields(v);
    EMBER_VISIT(v, ptBtn, kunnanBtn, emengBtn, knLock, emngLock, unfinishedNote);
    for (size_t i = 0; i < ribbons.size(); ++i) v("unfinished" + std::to_string(i + 1), ribbons[i]);
  }

 private:
  void ShowLevels() override;
  void Choose(int levelId);
  static Task<> ClearWujinpataAndJiesuan(Tower* tower);

  Ref<Button> ptBtn, kunnanBtn, emengBtn;
  Ref<Object> knLock, emngLock, unfinishedNote;
  std::array<Ref<Object>, 3> ribbons;
};

// Its levels are pictures between two arrows.
class GuardWar : public EndlessMode {
 public:
  GuardWar();

  void Fields(auto& v) {
    EndlessMode::Fields(v);
    EMBER_VISIT(v, icon_Button, left_Button, right_Button, name_Text, story_Text, icon, lockgo);
  }

 private:
  void ShowLevels() override;
  void Select(int levelId);

  Ref<Button> icon_Button, left_Button, right_Button;
  Ref<Label> name_Text, story_Text;
  Ref<Object> icon, lockgo;
};

}  // namespace ember
