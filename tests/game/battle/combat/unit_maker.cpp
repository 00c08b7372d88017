// Units from the tables, as a level makes them with factor 1, rank 0 and no points.
#include "engine/base/number.h"
#include "game/battle/combat/ai/attack_trigger.h"
#include "game/battle/combat/skills/skill_window.h"
#include "game/battle/combat/unit/ani_to_event.h"
#include "game/runs/temp_data_save.h"
#include "tests/game/battle/combat/fight_scene.h"
#include "tests/game/support/tables.h"

namespace ember {
namespace {

constexpr float kHeroSize = 1.3f;

// Attack, defence, Ap and life grow with the level and are rounded even where they are stored as
// floats. Pace, range and cooldown are the same at any level and are merely converted.
BaseHData ValuesAt(const Creature& creature, int level) {
  const auto grown = [&](int base, float growth) {
    return Round(PlayerDataController::SetCretureSingleCalculatedValue(base, growth, level, 0, 0));
  };
  return {.Atk = static_cast<float>(grown(creature.Atk, creature.UpAtk)),
          .Def = grown(creature.Def, creature.UpDef),
          .Ap = static_cast<float>(grown(creature.Ap, creature.UpAp)),
          .Hp = grown(creature.HP, creature.UpHP),
          .Move = creature.Move * 0.01f,
          .AtkRange = creature.Range * 0.01f,
          .AtkCd = creature.AtkCd / 10.f};
}

void SetIdentity(StatusC& unit, const Creature& creature) {
  unit.characterId = creature.ID;
  unit.characterName = creature.Name;
  unit.iconStr = creature.Icon;
  unit.quality = creature.Quality;
  unit.myCamp = static_cast<CampTeam>(creature.Camp);
  unit.flyOrLand = creature.FlyOrLand;
  // The last digit of the id: creature 1003 gets 3. Whether the unit is a hero must be settled
  // before this runs.
  if (!unit.isHero) unit.troopLeaderLv = creature.ID % 10;
  unit.SetLvUpData(creature.UpLeader, creature.UpHP, creature.UpAtk, creature.UpDef, creature.UpAp, creature.UpMp);
}

}  // namespace

// Builds a unit in a fixed order: identity and values, figure, bonuses of the leader, skills, and
// the totals last, since they rest on all of these.
StatusC& FightScene::Make(const UnitOrder& order) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(order.creatureId);
  if (!creature) Fail("there is no creature {}", order.creatureId);
  // Creature 101 is a hero, 1001 a soldier, and 101 with a figure of its own a soldier too.
  const bool isHero = creature->ID < 200 && order.figure.empty();
  const Ref<Object> shell =
      Instantiate(isHero ? GetUnitPrefab("BaseHeroModel", 1) : GetUnitPrefab("BaseModel", 901), {{}, order.place});
  StatusC& unit = *shell->Get<StatusC>();
  unit.JoinSide(order.side);
  SetIdentity(unit, *creature);
  unit.myLevel = order.level;
  unit.onlyId = nextOnlyId_++;
  unit.summonType = order.summonType;
  unit.StartPositoin = order.place;
  unit.AutoReleaseSkill = true;
  unit.baseHData = order.values.value_or(ValuesAt(*creature, order.level));

  const std::string& icon = order.figure.empty() ? creature->Icon : order.figure;
  const Ref<Object> figure = Instantiate(
      isHero ? TempDataSave::GetGridBattleHeroPrefab(creature) : GetUnitPrefab(icon, creature->ID), {shell});
  figure->SetLocalScale(Vec3(creature->CSize * (isHero ? kHeroSize : 1)));
  unit.GetNewModelInfo(figure->Get<AniToEvent>());

  // A later blue hero does not take the place of the first. This comes before the leader is looked
  // up, so that the soldiers made next find him.
  if (isHero && order.side == BattleTeam::BlueTeam && !playerStatus) {
    playerStatus = unit;
    playerSkillWindow = unit.skillWindow;
    playerAttackC = shell->Get<AttackTriggerC>();
  }
  if (order.listed) UnitsOf(order.side).push_back(unit);
  // Unlisted units are counted as well.
  ++ScoreOf(unit).count;
  // A soldier made before his leader gets nothing here, so the leader has to be made first.
  const Ref<StatusC> leader = order.side == BattleTeam::BlueTeam ? playerStatus : boss;
  if (leader && !isHero) TroopAddAttriDo(*leader, unit);

  const std::string skills = order.skills.value_or(creature->Skill);
  isHero ? unit.skillWindow->InitPlayerSkill(unit, skills) : unit.skillWindow->InitCreatureSkill(unit, skills);
  unit.SetFlyOrLand();
  unit.CalculateStatus();
  // Life is filled up from the fresh totals; set any earlier it would miss what bonuses and skills
  // add.
  unit.curHp = unit.totalHData.Hp;
  return unit;
}

}  // namespace ember
