// What the rules of a level tell its player, and ask him. Each operation does nothing, or gives a neutral answer, until
// a HUD overrides it: so a level plays the same when nobody looks.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/base/rec.h"
#include "engine/object/object.h"
#include "engine/time/routine.h"
#include "game/level/cards/card_type.h"

namespace ember {

class MyGrid;
struct RougeEvent;

class LevelView : public Component {
 public:
  void OnCreated() override;

  // The cards (level/cards/).

  // The level is played with cards. When its last fight is over there is nothing left to play.
  virtual void OpenBoard() {}
  virtual void CloseBoard() {}
  virtual void EnterPhase(GamePhase /*phase*/) {}
  virtual void LeavePhase(GamePhase /*phase*/) {}
  virtual void ShowYear(int /*year*/) {}
  // What a year teaches; the empty text hides it.
  virtual void ShowYearTip(std::string_view /*text*/) {}
  virtual void ShowBossWarning(bool /*shown*/) {}
  virtual void ShowHearts(int /*hearts*/) {}
  virtual void ShowGoals() {}
  // The members held of each bond.
  virtual void ShowBonds(const OrderedMap<int, std::vector<int>>& /*members*/) {}
  virtual void Announce(std::string_view /*title*/, std::string_view /*text*/, float /*seconds*/) {}
  virtual void HideInfoPanel() {}

  // What a building has added this year: soldiers, gold, attack or hit points. Its text rises over the thing.
  virtual void RecordYield(BuildType /*building*/, float /*amount*/) {}
  virtual void ShowYearText(Object& /*thing*/, float /*height*/, std::string_view /*text*/) {}
  // Both sides set out; and the outcome is known.
  virtual void MarchOut() {}
  virtual void EndCounting() {}

  // Each of these ends when the player has seen it.
  virtual Routine FlyBondCard(int skillId);
  virtual Routine VisitDefenders();

  // A reward after a fight: he gets the first card. All offers are hand texts.
  virtual void OfferReward(std::string_view cards);
  // An event gives so many of these cards, or takes so many of the hand: the first.
  virtual void OfferCards(std::string_view cards, int count, std::function<void()> finished);
  virtual void AskForCards(int count, std::function<void()> finished);
  virtual bool IsChoosingCards() const { return false; }
  // He leaves at once.
  virtual void OpenShop();
  // The story and its choices: he takes the first that he can pay.
  virtual void ShowEvent(const std::vector<Rec<RougeEvent>>& event);
  // Stratagem pools: the first. `chosen` gets 0 where there is none.
  virtual void OfferPools(const std::vector<int>& pools, std::function<void(int)> chosen,
                          std::function<void()> finished);
  // The tower's two buttons: on with the walk, and into the fight.
  virtual void OfferTowerWays(bool /*canGoOn*/, bool /*canFight*/) {}

  // The armies (level/units/).

  // The tag at a cell tells what stands there.
  virtual void ShowTroopLevelTip(MyGrid& /*cell*/) {}

  // The run (level/runs/).

  virtual void ShowTipStr(std::string_view /*text*/, float /*seconds*/) {}
  virtual void ShowGold(int /*gold*/) {}
};

// That of the open level. Where there is none a neutral one answers.
LevelView& View();

}  // namespace ember
