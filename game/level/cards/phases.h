// The phases of a year. One is current and is stepped by the manager; it ends itself by switching to the next, when the
// player has done what it waits for (level_view.h). A year runs
//
//   event or shop, or else (stratagem choice or expansion, then) a reward card  ->  card use  ->  battle
//
// The first year begins with two card phases, for the hero and for the first deal.
#pragma once

#include <string>
#include <vector>

#include "engine/time/routine.h"
#include "engine/time/tween.h"
#include "game/level/cards/card_type.h"

namespace ember {

class GameManager;
class MyGrid;

// Each is made once and entered again and again.
class PhaseState {
 public:
  explicit PhaseState(GameManager& manager) : manager(manager) {}
  virtual ~PhaseState() = default;
  virtual void Enter() = 0;
  virtual void Update() = 0;
  virtual void Exit() {}

 protected:
  GameManager& manager;
};

// Ends by itself when the hand is small enough; in the tower never.
class CardUsagePhase : public PhaseState {
 public:
  static constexpr GamePhase kType = GamePhase::CardUsage;
  using PhaseState::PhaseState;
  void Enter() override;
  void Update() override;
  void Exit() override;

  // In the tower, once.
  void TryDealHuanJinInitialCardsAfterHeroPlaced();

  int RemainUseCard = 0;   // so many cards may stay in the hand
  bool BossLevel = false;  // the boss warning shows
  bool PlaceHero = false;
  bool hasDealtHuanJinInitialCards = false;

 private:
  void OpenYear();
  void GrantWhatWaitedForTheDeal();
  void ShowBossWarning(bool shown);
  void ShowRoundTipIfNeeded();
  void SetSellAreaVisible(bool visible);
  GamePhase NextPhase();

  float RemainWarnTime = 0;
};

class CardRewardPhase : public PhaseState {
 public:
  static constexpr GamePhase kType = GamePhase::RewardCard;
  using PhaseState::PhaseState;
  void Enter() override;
  void Update() override;

  // A card of the offer joins the hand.
  void Take(Card card);

  int RemainChoseCard = 0;
};

class ExpansionPhase : public PhaseState {
 public:
  static constexpr GamePhase kType = GamePhase::Expansion;
  using PhaseState::PhaseState;
  void Enter() override;
  void Update() override;
  void Exit() override;

 private:
  std::vector<Ref<MyGrid>> UnLockGrids;
  float RemainTime = 0;
};

class ShopPhase : public PhaseState {
 public:
  static constexpr GamePhase kType = GamePhase::Shop;
  using PhaseState::PhaseState;
  void Enter() override;
  void Update() override;

  bool CompleteBuy = false;  // set when the player leaves the shop

 private:
  float CurDelayTime = 0;
};

class EventPhase : public PhaseState {
 public:
  static constexpr GamePhase kType = GamePhase::EventPhase;
  using PhaseState::PhaseState;
  void Enter() override;
  void Update() override;
  void Exit() override { Stop(opening_); }

  // Ends the event; what it brings happens at once, or waits for the first deal.
  void Choose(const std::vector<std::string>& effects);

  bool ChooseSelect = false;

 private:
  RoutineHandle opening_;
};

class StratagemChoosePhase : public PhaseState {
 public:
  static constexpr GamePhase kType = GamePhase::StratagemChoose;
  using PhaseState::PhaseState;
  void Enter() override;
  void Update() override;

 private:
  bool chooseFinished = false;
};

// The buildings work, both sides fight, and the outcome leads on. The year ends inside Exit, which does not run when
// the level ends. On the arena board and after a visit in the tower nobody fights.
class BattlePhase : public PhaseState {
 public:
  static constexpr GamePhase kType = GamePhase::Battle;
  using PhaseState::PhaseState;
  void Enter() override;
  void Update() override;
  void Exit() override;

  bool IsBossBattle() const;
  // Whoever leaves or pauses while the victors still cheer has won the fight. Answers whether that wins the level.
  bool EndCheers();

  bool Battleing = false;      // until the outcome is acted on
  bool isFinishSpawn = false;  // both sides are ready
  bool BattleOver = false;     // the outcome is known
  int Result = 0;              // 1 won, 2 lost, 0 nobody is left

 private:
  bool IsSettlementOnly() const;
  bool IsTowerStop() const;
  bool IsLastYear() const;
  Routine DelayEnter();
  Routine CompleteSettlementOnlyRound();
  void ActOnOutcome();
  void BeginNextYear();

  float curExitDelay = 0;
};

}  // namespace ember
