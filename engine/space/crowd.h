// Agents as plain data. The crowd library steers, avoids and keeps them apart; what it lacks is added around its step.
// Before it: whole paths, since the library plans only a few at a time, and whoever asks anew each frame would never
// get one. After it: priorities, and the velocity that was really reached, and who had better wait (queueing.cpp).
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/space/gait.h"

class dtCrowd;
struct dtCrowdAgent;

namespace ember {

class Walker;

class Crowd {
 public:
  explicit Crowd(const WalkMesh& mesh);
  ~Crowd();

  // Plans the pending paths, also when no time passes, and moves everybody.
  void Step(float seconds);

 private:
  friend class Walker;

  dtCrowd& GroupOf(AreaMask areas);
  void Move(float seconds);

  const WalkMesh& mesh_;
  std::map<AreaMask, std::unique_ptr<dtCrowd>> groups_;  // those who meet each other
  std::vector<Walker*> walkers_;                         // in the order of their coming
};

// The library's crowd as a group uses it.
std::unique_ptr<dtCrowd> MakeLibraryCrowd(const WalkMesh& mesh, AreaMask areas);

// One member of a crowd. Crowd and gait outlive it. Its places have height 0.
class Walker {
 public:
  Walker(Crowd& crowd, const Gait& gait);
  Walker(const Walker&) = delete;
  Walker& operator=(const Walker&) = delete;
  ~Walker();

  // Keeps the destination. Too far from the mesh, it is off the mesh.
  void PutAt(Vec3 place);
  // Takes note of a changed mesh or area mask.
  void CatchUp();
  bool IsOnMesh() const { return body_ != nullptr; }
  const std::optional<Vec3>& Destination() const { return destination_; }
  bool IsPathPending() const { return goal_.has_value(); }
  PathState Path() const { return path_; }
  void DropPath();

  // Only on the mesh.
  Vec3 Place() const;
  bool SetDestination(Vec3 destination);
  Vec3 Velocity() const { return velocity_; }
  void SetVelocity(Vec3 velocity);
  const dtCrowdAgent& InLibrary() const { return *body_; }

  bool stopped = false;

 private:
  friend class Crowd;

  static constexpr float kBlockedPace = 0.2f;  // of its speed
  static constexpr float kInTheWay = 0.3f;     // cosine

  struct Wait {
    struct Other {
      const dtCrowdAgent* body;  // the library's slot, which outlives its walker
      Vec3 place;
    };
    Vec3 bearing;  // towards the end of its path
    Vec3 way;      // towards the next corner
    float secondsLeft;
    std::vector<Other> ahead;
  };

  void Enter(Vec3 place);
  void Leave();
  bool SlideTo(Vec3 place);
  bool AskForPath(Vec3 destination);
  void Plan();
  PathState FindCorridorTo(const WalkMesh::Spot& goal);
  void FollowDestination();
  bool HasArrived();
  bool HasOverrunCorner() const;
  bool Dawdles() const;
  void Prepare(float seconds);

  Walker& Neighbour(int number) const;
  bool LetsPass(const Walker& other) const;
  bool SlipsPast(const Walker& other) const { return LetsPass(other) || other.LetsPass(*this); }
  Vec3 PushBy(const Walker& other, Vec3 Walker::* place) const;
  void StandFirm();
  void GiveWay();

  Vec3 Bearing() const;
  Vec3 Way() const;
  float Ahead(Vec3 place) const;
  bool MayWaitFor(const Walker& other) const;
  void WaitIfHeldUp(float seconds);
  bool RunsInto(const Walker& other) const;
  bool MeetsHeadOn(const Walker& other) const;
  void StepAsideFor(const Walker& other, float seconds);
  void PartTheRear(float seconds);
  void StirThoseWaiting(float seconds);
  void EndWaitWhenDue(float seconds);
  void EndWait();
  void BeginTry();

  Crowd& crowd_;
  const Gait& gait_;
  dtCrowd* group_ = nullptr;
  dtCrowdAgent* body_ = nullptr;  // null while it is off the mesh
  int slot_ = -1;
  AreaMask areas_ = 0;  // as they were when it last looked for the mesh
  int meshVersion_ = -1;

  std::optional<Vec3> destination_;
  Vec3 plannedFor_{0};                  // the destination when a path was last asked for
  std::optional<WalkMesh::Spot> goal_;  // while the path is pending
  PathState path_ = PathState::None;
  bool destinationMoved_ = false;  // by too little for a new path
  bool arrived_ = false;
  float blockedFor_ = 0;

  bool parting_ = false;  // others stepped aside for it in the last step
  bool going_ = false;    // it wants to get on in this step, even if it waits
  Vec3 triedFrom_{0};     // where it last got on
  float triedFor_ = 0;
  std::optional<Wait> wait_;

  Vec3 before_{0};    // its place before the step, or where it waits off the mesh
  Vec3 unpushed_{0};  // where the step would have taken it alone
  Vec3 settled_{0};   // where it stands before it gives way
  Vec3 velocity_{0};
};

}  // namespace ember
