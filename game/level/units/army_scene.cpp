/*
 * Passes what a fight asks of its scene on to the unit keeper, the unit factory or the functions
 * for field objects, and adds no fight logic of its own. Creation fills the two references through
 * which most calls go, so it has to come before them. Mines, swamps, ice fields and stones bypass
 * both references, as do the template lookup and the attack sounds.
 */
#include "game/level/units/army_scene.h"

#include "engine/base/log.h"
#include "engine/object/scene.h"
#include "game/combat/field/field_objects.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/battle_audio.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {

// The base class is set up first. The factory is taken from the keeper instead of being searched
// for, so both work with the same one; the keeper must therefore exist, and hold its factory, by
// the time this runs.
void ArmyScene::OnCreated() {
  BattleScene::OnCreated();
  unitManager = FindComponent<UnitManager>(Hidden::Include);
  spawnPlayerC = unitManager->spawnPlayerC;
}

void ArmyScene::UnregisterBattleUnit(StatusC& unit, bool left) { unitManager->UnregisterBattleUnit(unit, left); }

bool ArmyScene::HasReviveableBattleTroop(BattleTeam side) { return unitManager->HasReviveableBattleTroop(side); }

int ArmyScene::ReviveDeadBattleTroops(BattleTeam side, int amount) {
  return unitManager->ReviveDeadBattleTroops(side, amount);
}

void ArmyScene::LateChongSheng(StatusC& unit) { spawnPlayerC->LateChongSheng(unit); }

UnitList ArmyScene::SummonCreature(StatusC& caster, Vec3 place, int creatureId, int count, float strength,
                                   float lifetime) {
  return spawnPlayerC->SummonCreature(caster, place, creatureId, count, strength, lifetime);
}

void ArmyScene::SummonHuanXiang(Vec3 place, StatusC& caster, int count, int percent, float lifetime) {
  spawnPlayerC->SummonHuanXiang(place, caster, count, percent, lifetime);
}

void ArmyScene::SummonFuYouZhiXin(Vec3 place, StatusC& caster, int count, int percent) {
  spawnPlayerC->SummonFuYouZhiXin(place, caster, count, percent);
}

void ArmyScene::SpawnHeiZhiJun(StatusC& dead, StatusC& raiser) { spawnPlayerC->SpawnHeiZhiJun(dead, raiser); }

// Mines are objects of the field and not units, so neither the keeper nor the factory takes part.
// Skill and caster go along, as they do for the swamp and the ice field.
void ArmyScene::SummonDilei(Vec3 place, const SkillSetting& skill, StatusC& caster, int count) {
  PlaceMines(place, skill, caster, count);
}

void ArmyScene::SummonZaoZeDi(Vec3 place, const SkillSetting& skill, StatusC& caster) {
  PlaceSwamp(place, skill, caster);
}

void ArmyScene::SummonBingYu(Vec3 place, const SkillSetting& skill, StatusC& caster) {
  PlaceIceField(place, skill, caster);
}

// Stones get neither a skill nor a caster, only a place and a lifetime.
void ArmyScene::SummonStone(Vec3 place, float lifetime) {
  LogMessage("SummonStone");
  PlaceStones(place, lifetime);
}

void ArmyScene::RefreshEnemy(StatusC& dead) { spawnPlayerC->RefreshEnemy(dead); }

void ArmyScene::JustRefreshEnemy() { spawnPlayerC->JustRefreshEnemy(); }

void ArmyScene::RefreshAlly() { spawnPlayerC->RefreshAlly(); }

// Units take their passives off while the scene ends, too.
void ArmyScene::RefreshLeaderAddTroop(bool isPlayer) {
  // By then the factory may be gone, which leaves the reference empty, and the refresh is simply
  // dropped. The other calls have no such test and count on a living scene.
  if (spawnPlayerC) spawnPlayerC->RefreshLeaderAddTroop(isPlayer);
}

int ArmyScene::CheckRenZuNum() { return spawnPlayerC->CheckRenZuNum(); }

void ArmyScene::ChangeToNoAi() { spawnPlayerC->ChangeToNoAi(); }

int ArmyScene::TroopIndexOf(int group) { return spawnPlayerC->TroopIndexOf(group); }

void ArmyScene::MoveToTarget(int group) { spawnPlayerC->MoveToTarget(group); }

void ArmyScene::CancelToControl(int group) { spawnPlayerC->CancelToControl(group); }

// Needs neither of the two references, so it doesn't depend on the keeper having been found.
Template ArmyScene::GetUnitPrefab(std::string_view icon, int creatureId) {
  return TempDataSave::GetUnitPrefab(icon, creatureId);
}

void ArmyScene::RequestAttackSound(std::string_view clip, float volume, float pitchRange) {
  // Without an audio manager the fight goes on in silence.
  if (const auto audio = Non3DBattleAudioManager::Instance) audio->RequestAttackSound(clip, volume, pitchRange);
}

}  // namespace ember
