// Units of a card battle that are made on the field, and not on a cell.
#include <algorithm>

#include "engine/base/log.h"
#include "engine/space/agent.h"
#include "game/combat/look/vfx.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/unit_rows.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr float kBossSize = 3;
constexpr float kBossRadius = 0.5f;
constexpr Vec3 kBossBarRaise{0.2f, 2.3f, 0};
constexpr float kAuraSize = 0.9f;

Ref<Object> Wear(StatusC& unit, std::string_view aura) {
  const Ref<Object> shown = ShowEffectOn(GetSkillPerfab(aura), unit.Owner());
  if (shown) shown->SetLocalScale(Vec3(kAuraSize));
  return shown;
}

// The figure is scaled first, so that what follows works on the large one: GetNewModelInfo gets
// the grown model, and Height sets the lowest place for the bar.
void MakeBoss(StatusC& unit) {
  Object& figure = unit.model->Owner();
  figure.SetLocalScale(figure.LocalScale() * kBossSize);
  unit.GetNewModelInfo(unit.model);
  unit.myAgent->radius = kBossRadius;
  Vec3 anchor = unit.uiPos->LocalPosition() + kBossBarRaise;
  anchor.y = std::max(anchor.y, unit.model->Height());  // or his bar would lie across his face
  unit.uiPos->SetLocalPosition(anchor);
  Wear(unit, "AuraRingLight");
  PresentBoss(unit);
  View().GiveHealthBar(unit);
}

}  // namespace

// A difficulty of 0 means the year's, which StrengthAt puts in. Event buffs go on before the unit
// is let fight, and a boss is enlarged last, when his data is already set.
StatusC& UnitManager::SpawnTroop(Rec<Creature> creature, bool isEnemy, Vec3 place, float difficulty, bool isBoss,
                                 std::string_view bossSkill) {
  StatusC& unit = spawnPlayerC->TakeSoldier(*creature, isEnemy ? BattleTeam::RedTeam : BattleTeam::BlueTeam, place);
  spawnPlayerC->SetMiGongMonsterData(creature, unit, StrengthAt(difficulty), false, 0, bossSkill, isBoss);
  ApplyEventBuffs(unit);
  SpawnPlayerC::LetFight(unit);
  if (isBoss) MakeBoss(unit);
  return unit;
}

// Builds the hero by the same steps as SpawnPlayerC::SpawnHero, but hangs him under this manager
// and leaves the camera and the trees alone. SetMiGongHeroData also makes him the battle's player.
StatusC& UnitManager::SpawnHero(Rec<Creature> creature, Vec3 place) {
  const Template figure = TempDataSave::GetGridBattleHeroPrefab(creature);
  StatusC& hero = spawnPlayerC->MakeHeroShell(figure, BattleTeam::BlueTeam, place, 1);
  hero.Owner().SetParent(Owner());
  SpawnPlayerC::GiveMovingFigure(hero, *creature);
  spawnPlayerC->SetMiGongHeroData(creature, hero, MiGongManager::EntourageSkill());
  return hero;
}

void UnitManager::ApplyHuanJinEliteMonster(StatusC& monster) {
  // Written on every call, so the mark is also cleared outside the tower or on a floor without an
  // elite.
  monster.isJingYing = IsTower() && currentHuanJinEnemy.isElite;
  if (!monster.isJingYing) return;
  // The unit keeps its elite mark even when the effect is missing; it just goes without the aura.
  if (!GetSkillPerfab("AuraSimpleFire")) return LogWarning("[UnitManager] 幻境精英怪缺少 AuraSimpleFire 特效。");
  if (const Ref<Object> aura = Wear(monster, "AuraSimpleFire")) aura->SetName("HuanJinEliteAura");
}

}  // namespace ember
