// The card battle of a level. It takes the player through the years, one phase at a time (phases.h), deals his cards,
// counts his stars, and holds the other components of the board. One class, in a file for each subject.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/handlers.h"
#include "engine/time/routine.h"
#include "game/core/singletons.h"
#include "game/level/cards/calendar.h"
#include "game/level/cards/card_pools.h"
#include "game/level/cards/card_type.h"
#include "game/level/cards/hand.h"
#include "game/level/cards/phases.h"
#include "game/level/cards/star_goals.h"

namespace ember {

class CameraManager;
class GridSystem;
class HuanJinMap;
class PoolManager;
class RandomEventManager;
class SellPlace;
class SkillEffectManager;
class SkillGroupManager;
class UnitManager;
class VfxCreater;
struct RougeEvent;

inline constexpr int kFullHearts = 3;
// The first hand, a reward, and what an event offers.
inline constexpr int kCardsOfADeal = 3;

class GameManager : public SingletonOne<GameManager> {
 public:
  // Phases, time and hearts (game_manager.cpp)

  // The last step of a level's start. In real time it hides the board and enters no phase.
  void DoStart();
  // Runs the old phase's Exit and the new one's Enter before it returns, also for the phase that is current.
  void SwitchPhase(GamePhase newPhase);
  // The same without the Exit, for a restored run.
  void ResumeInPhase(GamePhase phase);
  // False before the first phase, and in real time.
  bool IsInPhase(GamePhase phase) const { return currentState && currentPhaseType == phase; }
  // PhaseOf<ShopPhase>().CompleteBuy = true
  template <class Kind>
  Kind& PhaseOf() const {
    return static_cast<Kind&>(*phaseStates.at(Kind::kType));
  }
  // The card phase, and the year (calendar.h).
  int Round() const { return calendar.Round(); }
  int RealRound() const { return calendar.RealRound(); }
  // Of year 1 and up; a plain year where the level has no such entry.
  int KindOfYear(int year) const;

  // 1 or 2. It is kept in `Battle().CurGameSpeed`, and for later levels.
  void SetGameSpeed(float speed);
  // Whoever stops or resumes time in a level does it through these two.
  void PauseGame();
  void ContinueGame();

  int CurPlayerHp() const { return _curPlayerHp; }
  void ChangePlayerHp(int delta);
  void RestorePlayerHp(int hp);

  void Step() override;

  // Dealing (dealing.cpp)

  void InitCardPoolsFromOuterFormation();
  // A hand text of at most so many cards, all different.
  std::string CalEveryTurnCard(int count);

  // Stars (star_goals.cpp). They are tracked in the campaign only.

  void InitializeThreeStarConditionProgress();
  void RefreshThreeStarConditionProgress();
  bool IsThreeStarTrackingActive() const { return threeStarTrackingInitialized; }
  bool IsThreeStarConditionMet(int type, int configuredTarget);
  void CaptureThreeStarSoldierCountBeforeBattle();
  void RecordThreeStarHeroLearnedSkill(int skillId);
  void RecordThreeStarGoldSpent(int amount);
  void MarkThreeStarLevelPassed();

  // The tower (tower_flow.cpp). Its map opens the phases; each stop ends with a button and counts as a year.

  // False, and nothing changes, unless the hero is free to walk.
  bool EnterHuanJinEvent(int eventPoolId);
  bool EnterHuanJinShop();
  bool EnterHuanJinEnemyBattle();
  // The two buttons.
  void CompleteHuanJinEventRound();
  void StartHuanJinEnemyBattle();
  bool IsHuanJinMapVisible() const;
  void ShowHuanJinMap();
  // For the phases. The rows of the visited event; none outside such a visit.
  std::vector<Rec<RougeEvent>> TryGetHuanJinEvent() const;
  void NotifyHuanJinEventSelectionCompleted();
  void NotifyHuanJinShopCompleted();
  // The next card phase goes on with the year: no hero card and no deal.
  void ResumeNextCardUsage() { resumeCardUsageAfterHuanJinEvent = true; }
  bool ConsumeHuanJinEventCardUsageResume() { return std::exchange(resumeCardUsageAfterHuanJinEvent, false); }
  void FinishHuanJinEventRoundSettlement();
  void FinishHuanJinEnemyBattle(bool playerWon);
  // The visit has given what it gives, and its year is still to be settled.
  bool IsHuanJinVisitOver() const { return huanJinEventSelectionCompleted || IsHuanJinEventRoundSettlementPending; }
  void ResumeHuanJinVisit();
  // Nothing is under way that a save would lose, or bring twice.
  bool CanBeSaved() const;

  // The arena (arena_board.cpp; board_entries.h has the text)

  std::string BuildPvpFormationData() const;
  // Stores it as the player's arena board, and sends it.
  static void SavePvpFormationData(const std::string& snapshot);
  void SavePvpeFormationData() const { SavePvpFormationData(BuildPvpFormationData()); }
  // A snapshot that is kept aside, to be stored later or dropped.
  void CachePvpeFormationData();
  void SaveCachedPvpeFormationData();
  void ClearCachedPvpeFormationData() { pendingPvpFormationSnapshot.clear(); }
  // Both sides, from the run state. True when both could be read.
  bool RestorePvpFormation();
  bool RestorePvpFormation(std::string_view text, bool isAttacker);
  bool RestorePvpDefenderFormation(std::string_view text) { return RestorePvpFormation(text, false); }
  // The player's own stored board, on his side.
  bool RestorePvpDefenderTest();

  EMBER_FIELDS(cameraManager, gridSystem, skillGroupManager, skillEffectManager, randomEventManager, sellPlace,
               UseTestCard, CardSpawnStr)

  int CurLevelType = 0;  // the kind of year that was read last
  int CurMaxRound = 0;
  bool GamePause = false;
  GamePhase currentPhaseType = GamePhase::CardUsage;
  Handlers<int> ChangePlayerHpEvent;

  Ref<CameraManager> cameraManager;
  Ref<GridSystem> gridSystem;
  Ref<SkillGroupManager> skillGroupManager;
  Ref<SkillEffectManager> skillEffectManager;
  Ref<RandomEventManager> randomEventManager;
  Ref<SellPlace> sellPlace;
  // These lie in other parts of the scene, and are found when it is created.
  Ref<UnitManager> unitManager;
  Ref<PoolManager> poolManager;
  Ref<VfxCreater> vfxCreater;
  Ref<HuanJinMap> huanJinMap;  // its object is active while the floor is open

  Calendar calendar;
  CardHand hand;
  CardPools pools;
  // With this set, entry `Round()` - 1 is dealt, unless it is missing or empty.
  bool UseTestCard = false;
  std::vector<std::string> CardSpawnStr;

  ThreeStarConditionProgress firstStarConditionProgress, twoStarConditionProgress, threeStarConditionProgress;

  bool IsHuanJinEventActive = false;  // an event or a shop, until its year is settled
  bool IsHuanJinShopActive = false;
  bool IsHuanJinEventRoundSettlementPending = false;
  bool IsHuanJinEnemyBattleActive = false;  // waits for the start button, or runs

  bool HasPvpAttackerFormation = false, HasPvpDefenderFormation = false;

 protected:
  void OnAwake() override;

 private:
  template <class... Kinds>
  void Register();

  int GetThreeStarConditionCurrentValue(int type) const;
  int GetGridThreeStarSoldierCount() const;
  std::optional<int> UntrackedValue(int type) const;

  void InitializeHuanJinMode();
  bool CanEnterHuanJinStop() const;
  void HideHuanJinMap();
  void RefreshHuanJinActionButtons() const;

  Routine StartPvpBattleAfterDefenderPreview();

  std::map<GamePhase, std::unique_ptr<PhaseState>> phaseStates;
  PhaseState* currentState = nullptr;
  int _curPlayerHp = 0;

  bool threeStarTrackingInitialized = false;
  bool threeStarLevelPassed = false;
  int threeStarGoldSpent = 0;
  int threeStarInitialStratagemPoolId = 0;
  std::optional<int> threeStarSoldierCountBeforeBattle;
  std::set<int> threeStarHeroLearnedSkillIds;
  double nextThreeStarProgressRefreshTime = 0;

  int pendingHuanJinEventPoolId = 0;
  bool huanJinEventSelectionCompleted = false;
  bool resumeCardUsageAfterHuanJinEvent = false;

  std::string pendingPvpFormationSnapshot;
};

}  // namespace ember
