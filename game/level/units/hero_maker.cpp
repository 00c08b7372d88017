// The player's hero, from the run's records: the main hero whole, and a fifth of each of the others.
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/object/scene.h"
#include "game/combat/ai/attack_trigger.h"
#include "game/combat/hero/hero_exp.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/data/player_records.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/follow_camera.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"

namespace ember {
namespace {

constexpr float kClearingRadius = 6;
constexpr Vec3 kPlaceOfBat{0, 0.6f, 0};
constexpr float kLevelUpSeconds = 4;

Rec<Creature> CreatureOf(const Rec<PlayerHeroData>& hero) { return Tables().GetBaseCreatureDataByID(hero->heroId); }

void AddGainsOfRun(StatusC& hero, const RunValues& run) {
  // Hp is added to what the unit has, while the other two gains overwrite their fields.
  hero.buffHData.Hp = ClampedSum(hero.buffHData.Hp, run.skillHpAdd);
  hero.killApAdd = run.moFaJinAdd;
  hero.geSongZheAtkAdd = run.geSongZheAdd;
}

}  // namespace

void SpawnPlayerC::SpawnHero(Object& bornPoint, std::string_view entourageSkills) {
  // The first hero of the run is the main one; at() throws when the list is empty.
  const Rec<Creature> creature = CreatureOf(ThisRun().tempHeroDataList.at(0));
  const Template figure = TempDataSave::GetGridBattleHeroPrefab(creature);
  StatusC& hero = MakeHeroShell(figure, BattleTeam::BlueTeam, bornPoint.Position(), unitSize);
  hero.Owner().SetRotation(bornPoint.Rotation());
  GiveMovingFigure(hero, *creature);
  // Set before SetMiGongHeroData, which starts the skill window through InitPlayerSkill.
  hero.skillWindow->learnsBondSkills = true;
  SetMiGongHeroData(creature, hero, entourageSkills);
  if (const Ref<FollowCamera> camera = FollowCamera::Main()) {
    camera->target = hero.Owner();
    camera->SetEnabled(true);
  }
  RemoveNearTree(bornPoint.Position(), kClearingRadius);
}

void SpawnPlayerC::GiveMovingFigure(StatusC& hero, const Creature& creature) {
  if (creature.Icon != "Dracula") return;
  hero.isDracula = true;
  hero.heroModel = hero.model->Owner();
  // The bat is made at once as a child of the hero and switched off. Where isDracula is set,
  // heroModel and moveChangeModel hold the two figures.
  hero.moveChangeModel = Instantiate(TempDataSave::GetUnitPrefab("Bat", PreModel::BatModel), {hero.Owner()});
  hero.moveChangeModel->SetLocalPosition(kPlaceOfBat);
  hero.moveChangeModel->SetActive(false);
}

void SpawnPlayerC::SetMiGongHeroData(Rec<Creature> creature, StatusC& unit, std::string_view entourageSkills) {
  const TempDataSave& run = ThisRun();
  const HeroList& heroes = run.tempHeroDataList;
  const Rec<PlayerHeroData> main = heroes.at(0);
  // Comes first because it also finds heroExpLv, which is filled below.
  MakePlayersHero(unit);
  unit.SetLvUpData(creature->UpLeader, creature->UpHP, creature->UpAtk, creature->UpDef, creature->UpAp,
                   creature->UpMp);
  JustSetBaseData(unit, creature, main, 1);
  // Starts at 1, as hero 0 has already given his values in full; the others go into the same
  // baseHData.
  for (size_t i = 1; i < heroes.size(); ++i) {
    CalBaseData(unit.baseHData, CreatureOf(heroes[i]), heroes[i], kSubHeroShare);
  }
  heroExpLv->level = main->heroLv;
  heroExpLv->exp = main->heroExp;
  heroExpLv->maxExp = MiGongManager::GetMaxExpByLv(main->heroLv);

  const std::string skills = GetPlayerAllSkill(entourageSkills);
  LogMessage("<color=yellow>获取英雄外围技能:{}</color>", skills);
  unit.skillWindow->InitPlayerSkill(unit, skills);

  unit.levelUpPower = HeroPowerOfRun();
  AddGainsOfRun(unit, run);
  unit.myEquipAddDict = run.playerEquipDictDict;
  EquipAddPower(unit);
  // The run's gains and the equipment are put in before this call, so that the totals can take
  // them in.
  unit.CalculateStatus();
  // Hpf is a share of the full health, so the totals have to be ready: 0.5 of 300 gives 150.
  unit.curHp = Round(run.Hpf * unit.totalHData.Hp);
  View().ShowHeroPanel(unit, heroExpLv);
}

// Points the battle's player links and heroExpLv at this unit; a later call moves them to the new
// one. SetMiGongHeroData and HeroLvUpShow rely on it having run.
void SpawnPlayerC::MakePlayersHero(StatusC& hero) {
  Battle().playerStatus = hero;
  Battle().playerSkillWindow = hero.skillWindow;
  Battle().playerAttackC = hero.Owner().Get<AttackTriggerC>();
  heroExpLv = hero.Owner().Get<HeroExp>();
}

std::string SpawnPlayerC::GetPlayerAllSkill(std::string_view entourageSkills) {
  const TempDataSave& run = ThisRun();
  std::vector<std::string> lists{std::string(entourageSkills), SkillRowsText(run.HeroOwnSkillDic),
                                 SkillRowsText(run.LearnSkillDic)};
  // An empty list would leave a stray separator, such as a "|" at the front when the entourage has
  // no skills.
  std::erase(lists, "");
  return Join(lists, "|");
}

void SpawnPlayerC::HeroLvUpShow() {
  ShowEffectOn(GetSkillPerfab(NameOf(BuffType::BuffUpLevel)), Battle().playerStatus->Owner(), kLevelUpSeconds);
}

// The tag is on a tree's trunk.
void SpawnPlayerC::RemoveNearTree(Vec3 place, float radius) {
  for (const Ref<Object>& trunk : FindTagged("Tree")) {
    // The whole tree goes with its trunk's parent. A trunk exactly at the radius counts as near,
    // and a reference that is already gone is passed over.
    if (trunk && glm::distance(trunk->Position(), place) <= radius) Destroy(trunk->Parent());
  }
}

}  // namespace ember
