// The first two steps of every unit: its shell with a figure inside, and its side.
#include "engine/draw/figure/figure.h"
#include "engine/object/types.h"
#include "engine/space/agent.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/ai/ai_set.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/data/tables/unit_rows.h"
#include "game/level/level_view.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/pools.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<SpawnPlayerC> kRegistered("SpawnPlayerC");

Template SoldierShell() { return TempDataSave::GetUnitPrefab("BaseModel", PreModel::BaseModel); }

// The scale goes to the figure, not to the shell. If the model yields no figure, the unit is
// returned without one. It has no side yet; the caller sets that.
StatusC& MakeShell(Template shell, Template model, const Placement& placement, float scale) {
  StatusC& unit = *Instantiate(shell, placement)->Get<StatusC>();
  if (const Ref<Object> figure = Instantiate(model, {unit.Owner()})) {
    figure->SetLocalScale(Vec3(scale));
    unit.GetNewModelInfo(figure->Get<AniToEvent>());
  }
  return unit;
}

// On a unit of a pool. It knows how the unit was made, and takes off whatever a life has added.
class Reusable : public Component {
 public:
  // Must run when the figure is in and nothing else has been added, as this state is what Renew
  // restores. SoldierMaker therefore adds this component last.
  void OnCreated() override {
    unit_ = Owner().Get<StatusC>();
    ownPieces_ = Owner().ChildCount();
    anchor_ = unit_->uiPos->LocalPosition();
    figureScale_ = unit_->model->Owner().LocalScale();
    gait_ = *unit_->myAgent;
    unit_->myAgent->SetEnabled(false);
  }

  // All that acts on others or is seen. Its poison may still be at work, so it keeps its name and side for now.
  void Retire() {
    // Pieces added during the life come after the unit's own, so the child at ownPieces_ is
    // destroyed until only the own ones are left.
    StatusC& unit = *unit_;
    unit.ResetStatus(Vec3(0), true);
    unit.skillWindow->InitCreatureSkill(unit, "");
    unit.skillWindow->ResetSkillStates();
    unit.skillWindow->NewStudySkills.clear();
    View().TakeHealthBar(unit);
    while (Owner().ChildCount() > ownPieces_) Destroy(Owner().Child(ownPieces_));
    isUsed_ = true;
  }

  void Renew() {
    // A soldier fresh from the maker has not been retired and needs nothing.
    if (!std::exchange(isUsed_, false)) return;
    StatusC& unit = *unit_;
    // Each assignment resets just that base part of the unit to its defaults, while its object and
    // components stay.
    static_cast<UnitIdentity&>(unit) = {};
    static_cast<UnitValues&>(unit) = {};
    static_cast<UnitTraits&>(unit) = {};
    static_cast<Gait&>(*unit.myAgent) = gait_;
    unit.SetBattleFlyingNavMeshEnabled(true);
    unit.uiPos->SetLocalPosition(anchor_);
    unit.model->Owner().SetLocalScale(figureScale_);
    unit.GetNewModelInfo(unit.model);
    // New deciders carry nothing over from the last life. Which of them acts is settled by
    // SetEnemyOrAlly, so that has to follow.
    Replace<AIsetC>();
    Replace<AIfriendC>();
  }

 private:
  template <class Decider>
  void Replace() {
    Destroy(Ref<Component>(Owner().Get<Decider>()));
    Owner().Add<Decider>();
  }

  // Taken once in OnCreated, except isUsed_, which is true from Retire until the next Renew.
  Ref<StatusC> unit_;
  int ownPieces_ = 0;
  Vec3 anchor_{0}, figureScale_{1};
  Gait gait_;
  bool isUsed_ = false;
};

ObjectPool::Maker SoldierMaker(const Creature& creature) {
  const Template figure = TempDataSave::GetUnitPrefab(creature.Icon, creature.ID);
  // Figure, size and name are captured by value, because the pool keeps this maker after the
  // reference to the creature may have ended.
  return [figure, size = creature.CSize, name = creature.Icon](Object& holder) {
    Object& soldier = MakeShell(SoldierShell(), figure, {holder}, size).Owner();
    soldier.SetName(name);
    soldier.Add<Reusable>();
    return Ref(soldier);
  };
}

// A unit without this decider is left as it is.
template <class Decider>
void Switch(const StatusC& unit, bool on) {
  if (const auto decider = unit.Owner().Get<Decider>()) decider->SetEnabled(on);
}

void Show(Ref<Object> mark, bool shown) {
  if (mark) mark->SetActive(shown);
}

}  // namespace

// For units that are not pooled: they have no Reusable, so ReturnToPool passes them over.
StatusC& SpawnPlayerC::BaseSpawnOneMonster(Vec3 place, Quat rotation, Template model, bool isBlueTeam, bool isBlack,
                                           float scale) {
  StatusC& unit = MakeShell(SoldierShell(), model, {Owner(), place, rotation}, scale);
  if (const Ref<Figure> figure = unit.GetSkeletonAnimator(); figure && isBlack) figure->color = blackMat;
  unit.StartPositoin = place;
  SetEnemyOrAlly(isBlueTeam, unit);
  return unit;
}

StatusC& SpawnPlayerC::MakeHeroShell(Template model, BattleTeam side, Vec3 place, float scale) {
  const Template shell = TempDataSave::GetUnitPrefab("BaseHeroModel", PreModel::BaseHeroModel);
  StatusC& hero = MakeShell(shell, model, {Owner(), place}, scale);
  hero.StartPositoin = place;
  SetEnemyOrAlly(side == BattleTeam::BlueTeam, hero);
  return hero;
}

// Base values and skills are left to the caller. The pool goes by the creature's Name, and
// ReturnToPool looks for it by characterName, so the two must agree for the soldier to get back.
StatusC& SpawnPlayerC::TakeSoldier(const Creature& creature, BattleTeam side, Vec3 place) {
  if (!poolManager->HasPool(creature.Name)) poolManager->CreatePool(creature.Name, SoldierMaker(creature));
  Ref<Object> object = poolManager->Get(creature.Name);
  // If the pool has none to give, one is made outside it; it has a Reusable too and can be
  // returned like the others.
  if (!object) object = SoldierMaker(creature)(Owner());
  // Comes before the settings below, since it resets values and replaces the deciders that
  // SetEnemyOrAlly switches.
  object->Get<Reusable>()->Renew();
  object->SetPosition(place);
  object->SetRotation(kUnturned);
  object->SetLocalScale(Vec3(1));

  StatusC& unit = *object->Get<StatusC>();
  unit.StartPositoin = place;
  unit.levelUpPower = TroopPowerOfRun();
  SetEnemyOrAlly(side == BattleTeam::BlueTeam, unit);
  return unit;
}

// A defender belongs to his cell.
void SpawnPlayerC::ReturnToPool(StatusC& unit) {
  const Ref<Reusable> reusable = unit.Owner().Get<Reusable>();
  // In these cases the unit is left untouched, and the caller still has it on the field.
  if (!reusable || unit.isPvpDefend || !poolManager->HasPool(unit.characterName)) return;
  reusable->Retire();
  poolManager->Return(unit.characterName, unit.Owner());
}

// Blue units act through AIfriendC, red ones through AIsetC, never both. Buildings keep their
// deciders as they are. Of the three map marks exactly one is shown, if the unit has it.
void SpawnPlayerC::SetEnemyOrAlly(bool isBlueTeam, StatusC& unit) {
  unit.JoinSide(isBlueTeam ? BattleTeam::BlueTeam : BattleTeam::RedTeam);
  if (!unit.isBuild) {
    Switch<AIfriendC>(unit, isBlueTeam);
    Switch<AIsetC>(unit, !isBlueTeam);
  }
  Show(unit.myMiniMap, isBlueTeam && !unit.isAlly);
  Show(unit.allMiniMap, isBlueTeam && unit.isAlly);
  Show(unit.enemyMiniMap, !isBlueTeam);
}

// Call it after SetEnemyOrAlly, which would switch a blue unit back to AIfriendC.
void SpawnPlayerC::LetFight(StatusC& unit) {
  Switch<AIfriendC>(unit, false);
  Switch<AIsetC>(unit, true);
  unit.AutoReleaseSkill = true;
}

}  // namespace ember
