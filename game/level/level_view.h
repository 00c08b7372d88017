// What the rules of a level tell its player, and ask him. Each operation does nothing, or gives a neutral answer, until
// a HUD overrides it: so a level plays the same when nobody looks.
#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/base/rec.h"
#include "engine/object/object.h"
#include "engine/time/routine.h"
#include "game/combat/unit/kinds.h"
#include "game/level/cards/card_type.h"

namespace ember {

class HeroExp;
class MyGrid;
class StatusC;
struct EnemyFormationGroup;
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

  // The tag at a cell tells what stands there. The tags of two cells change places with what stands on them.
  virtual void ShowTroopLevelTip(MyGrid& /*cell*/) {}
  virtual void MoveTroopLevelTip(MyGrid& /*source*/, MyGrid& /*target*/) {}
  // Over a hero of the player, or a boss. It is hidden until the camera is on the field, and all are shown.
  virtual void GiveHealthBar(StatusC& /*unit*/) {}
  virtual void ShowHealthBars() {}
  virtual void TakeHealthBar(StatusC& /*unit*/) {}
  virtual void ShowHeroPanel(StatusC& /*hero*/, Ref<HeroExp> /*experience*/) {}
  virtual void ShowBossPanel(const StatusC& /*boss*/) {}
  // A boss's panel takes the place of the year.
  virtual void HideYear() {}
  // Who comes this year; nobody to hide it.
  virtual void PreviewEnemies(const std::vector<EnemyFormationGroup>& /*groups*/) {}
  // The meter has a row for each kind of the player's units, even for those who never strike.
  virtual void RegisterUnit(StatusC& /*unit*/) {}
  // What a picture over the whole level is made on. None: nobody would see it.
  virtual Ref<Object> PictureRoot() { return nullptr; }

  // The tower (level/runs/floor/).

  // The hero comes to this floor. What is random in its looks is drawn now, from the floor's own seed.
  virtual void ShowFloor(int /*floor*/) {}
  // It lies over the board while he may walk.
  virtual void ShowFloorMap(bool /*shown*/) {}
  virtual void ClearFloorCell(int /*cell*/) {}
  // An enemy bars his way: he fights or retreats.
  virtual void ShowEncounter(bool /*shown*/) {}
  // They are paid at the next floor.
  virtual void ShowFinds(int /*coins*/, int /*crystals*/) {}

  // The run (level/runs/).

  // Before a fight in real time, which begins when the banner is gone: without one at once.
  virtual void ShowStartSplash();
  virtual void ShowTipStr(std::string_view /*text*/, float /*seconds*/) {}
  virtual void ShowGold(int /*gold*/) {}
  // What steers the hero, and in real time minimap, hero panel and level line. The second brings back only the first
  // two of them, and the controls a little later.
  virtual void ShowControls(bool /*shown*/) {}
  virtual void ShowPlayerUI() {}
  // The level line, with its wave or its floor.
  virtual void ShowNowBoshu() {}
  virtual void ShowLevelName() {}
  virtual void ShowClock() {}
  virtual void ShowBossHp(std::string_view /*text*/, float /*fill*/) {}
  virtual void CloseBossHpShow() {}
  virtual void RecordDamage(StatusC& /*attacker*/, int /*damage*/, DamageType /*kind*/) {}
  virtual void RecordBearDamage(StatusC& /*unit*/, int /*damage*/) {}
  // The map events that are left.
  virtual void ShowEventList(const std::vector<int>& /*eventIds*/) {}
  // Seconds until the result; none to hide them.
  virtual void ShowWinBack(std::optional<int> /*secondsLeft*/) {}
  // The level has ended, as the master knows.
  virtual void ShowResult() {}
};

// That of the open level. Where there is none a neutral one answers.
LevelView& View();

}  // namespace ember
