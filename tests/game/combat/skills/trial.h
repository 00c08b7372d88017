// One row of the skills table in the hands of one unit, among a friend and a few enemies who do nothing. Nobody has any
// defence, so what is dealt is what is lost.
#pragma once

#include <functional>
#include <vector>

#include "game/data/tables/unit_rows.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {

class Trial {
 public:
  static constexpr BaseHData kValues{.Atk = 100, .Ap = 200, .Hp = 100'000, .Move = 5, .AtkRange = 1.5f};

  // Clears the open scene "Fight" for it.
  Trial(Rec<Skills> skill, bool byHero);

  // With kValues and its own range, and without skills.
  StatusC& Add(BattleTeam side, Vec3 place, int creatureId = kSwordsmanId);
  // Lets the skill act: a cast, the pulse of an aura, or one attack on the enemy.
  void Act();
  // Acts again and again, until it is seen or has had every chance.
  bool ActUntil(const std::function<bool()>& isSeen);
  // Ticks of a tenth of a second.
  bool WaitFor(const std::function<bool()>& isSeen, int ticks);
  // A new enemy dies of one attack, and is gone when its killer has been paid.
  void Kill();

  // Each answers what the struck unit lost.
  static int Strike(StatusC& attacker, StatusC& target);
  static int Burn(StatusC& attacker, StatusC& target, Elementala element = Elementala::Normal);
  // Whether any of many tries gives this.
  static bool Sometimes(const std::function<bool()>& attempt);

  FightScene& scene;
  Rec<Skills> row;
  StatusC& holder;
  StatusC& comrade = Add(kBlue, At(-1));
  StatusC& enemy = Add(kRed, At(1.2f));
  StatusC& neighbour = Add(kRed, At(1.2f, 0.6f));
};

}  // namespace ember
