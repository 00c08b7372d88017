// Decides for the hero's followers on the maps where he is steered. A follower strikes the nearest enemy that it sees,
// and without one keeps to its place. Sent away by the player, it goes to its group's place and does not fight.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/combat/unit/status.h"

namespace ember {

class AIfriendC : public Component {
 public:
  static constexpr int kOrder = kDecidingOrder;
  enum class AIStatus { Idle, FollowHero, Moving };

  Ref<StatusC> MyStatusC() const { return Owner().Get<StatusC>(); }
  void SetInControll() { isInControll = true; }
  // Sends it to a place of its own.
  void SetAllyInControl(Vec3 startPos);
  void CancelControl();

  void OnStart() override;
  void Step() override;
  // "AtkNear" and "AtkNearEvent": the hit moment.
  bool OnMessage(std::string_view name) override;

  int troopIndex = 0;          // its group
  int baseTroop = 0;           // the troop of the formation to which it belongs; 0 for whoever has joined on the way
  bool isFuYouZhiXin = false;  // a companion heart: it floats beside the hero
  Ref<Object> master;          // its own place in the formation, which ends with it; of a summon, the hero
  AIStatus myStatus = AIStatus::Idle;
  bool isInControll = false;  // sent away by the player
  bool isAlly = true;         // else it turns back when it is farther than `heroLeaderRange` from its place
  float searchEnemyRange = 50;
  float heroLeaderRange = 50;
  float tempAtkTime = 10;  // since its last attack
  Ref<StatusC> followTarget;

 private:
  void GiveUpPlace(const StatusC& unit);
  void StepAsHeart(StatusC& unit);
  void ShowControlEffects(StatusC& unit);
  void Decide(StatusC& unit);
  void Fight(StatusC& unit);
  void Chase(StatusC& unit);
  bool FindClosest(StatusC& unit);
  bool BeginsAttack(StatusC& unit);
  Vec3 GetMasterPosition() const;
  bool WalkToPlace(StatusC& unit);

  std::optional<Vec3> sentTo_;                  // a place of its own
  std::vector<Ref<StatusC>> fenlieTargetList_;  // all in range, for attacks with several shots
  float xunluWait_ = 0;                         // until it asks for the way again
};

}  // namespace ember
