/*
 * Puts a foreign figure on a unit and takes it off again, for the sheep and the transformation.
 * The record keeps what the unit was, and the functions that end the effect read it from there.
 * Flight, skills and range return with the undo, the figure only in `WearOwnFigure`, which may
 * come later; until then the own figure is merely hidden. The two effects displace each other,
 * since the second would otherwise keep the foreign figure as the unit's own.
 */
#include "game/combat/effects/foreign_shape.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/draw/figure/animator.h"
#include "game/combat/battle_scene.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/combat/unit/percent.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"

namespace ember {
namespace {

constexpr int kSheepId = 902;
constexpr float kSheepSize = 0.65f;
constexpr float kLeaderSheepSize = 1.25f;
constexpr float kCreatureSize = 1.3f;

// A unit that stays as it is keeps its path.
void Fly(StatusC& unit, int flyOrLand) {
  if (std::exchange(unit.flyOrLand, flyOrLand) != flyOrLand) unit.SetFlyOrLand();
}

void WearFigure(StatusC& unit, OwnShape& own, std::string_view icon, int creatureId, float size) {
  own.figure = unit.model;
  own.isDracula = std::exchange(unit.isDracula, false);
  own.flyOrLand = unit.flyOrLand;
  own.foreignFigure = unit.ChangeModel(icon, creatureId);
  // Flight and `isDracula` are kept by now, as the undo reads them whether or not a figure came.
  if (!own.foreignFigure) return;

  own.foreignFigure->Owner().SetLocalScale(Vec3(size));
  if (own.figure) own.figure->Owner().SetActive(false);
  if (unit.moveChangeModel) unit.moveChangeModel->SetActive(false);
  // So that the next request for a clip reaches the new figure.
  unit.myAniType = AniStatus::none;
}

// Those that the unit was not set up with.
std::vector<std::string> NewSkills(const SkillWindowC& window, const Creature& creature) {
  // Only ids are compared, so a skill the unit already has stays as it is, whatever else the
  // creature's entry says.
  const std::vector<SkillEntry> own = ParseSkillList(window.mySkills);
  std::vector<std::string> entries;
  for (const SkillEntry& entry : ParseSkillList(creature.Skill)) {
    if (std::ranges::find(own, entry.id, &SkillEntry::id) == own.end()) entries.push_back(SkillListText({entry}));
  }
  return entries;
}

}  // namespace

void BecomeSheep(StatusC& unit, EffectRecord& record) {
  WearFigure(unit, record.own, "Sheep", kSheepId, unit.isHero || unit.isBoss ? kLeaderSheepSize : kSheepSize);
  Battle().RequestAttackSound(unit.atkClip, 1, 0.05f);
  Fly(unit, 0);
}

bool LacksCreature(const StatusC& unit, const EffectOrder& order) {
  if (Tables().GetBaseCreatureDataByID(order.amount)) return false;
  LogWarning("{} cannot turn into creature {}: it has no row", unit.Owner().Name(), order.amount);
  return true;
}

// Relies on the row being there, as `LacksCreature` refuses the order otherwise. An attack of 200
// at 50 percent adds 100.
EffectAmounts CreatureAmounts(const StatusC&, const EffectOrder& order) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(order.amount);
  const auto share = [&](int value) { return PercentOf(value, order.amount2); };
  return {.Atk = static_cast<float>(share(creature->Atk)),
          .Def = share(creature->Def),
          .Ap = static_cast<float>(share(creature->Ap))};
}

void BecomeCreature(StatusC& unit, EffectRecord& record) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(record.order.amount);
  OwnShape& own = record.own;
  WearFigure(unit, own, creature->Icon, creature->ID, kCreatureSize);
  // The table gives the range in hundredths: 250 becomes 2.5. It replaces the base value instead
  // of adding to it, so the old one is kept whole.
  own.atkRange = std::exchange(unit.baseHData.AtkRange, creature->Range * 0.01f);
  if (unit.skillWindow) own.addedSkills = NewSkills(*unit.skillWindow, *creature);
  for (const std::string& entry : own.addedSkills) unit.skillWindow->AddOrUpdatePlayerSkill(entry, false);
  Fly(unit, creature->FlyOrLand);
}

void StopBeingCreature(StatusC& unit, EffectRecord& record) {
  // There are entries only if the unit had a skill window when it was transformed.
  for (const std::string& entry : record.own.addedSkills) unit.skillWindow->GiveBackSkill(entry);
  unit.baseHData.AtkRange = record.own.atkRange;
  TakeOwnFlight(unit, record);
}

void TakeOwnFlight(StatusC& unit, EffectRecord& record) { Fly(unit, record.own.flyOrLand); }

void WearOwnFigure(StatusC& unit, EffectRecord& record) {
  const OwnShape& own = record.own;
  unit.isDracula = own.isDracula;
  if (!own.foreignFigure) return;

  Destroy(Ref(own.foreignFigure->Owner()));
  if (own.figure) own.figure->Owner().SetActive(true);
  unit.GetNewModelInfo(own.figure);
  // A living unit forgets its clip, so that the next request reaches the figure now worn. A dead
  // one gets no further request here, so its own figure is told to die.
  if (!unit.isDead) {
    unit.myAniType = AniStatus::none;
  } else if (unit.animator) {
    unit.animator->SetTrigger("Die");
  }
}

}  // namespace ember
