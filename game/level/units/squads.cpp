// The soldiers who follow the hero on a real-time field, a squad for each troop. A squad's `troopIndex` names the
// anchor at which it gathers; its button is its place in the list, from which squads that have fallen are dropped.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/store/preferences.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/ai/attack_trigger.h"
#include "game/combat/hero/example_actor.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/troop_rules.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using Squad = SpawnPlayerC::Squad;

// TroopsClear makes this many anchors, TeamPos0 to TeamPos2. A squad whose troopIndex is 3 or more
// has none of them until RefreshAlly moves it down.
constexpr int kAnchors = 3;
// SpawnTroops checks this before it adds its own offers, so 15 entries are kept and may grow
// further, while 16 are emptied at the next spawn.
constexpr size_t kMostOffersRemembered = 15;

Rec<Creature> CreatureOf(int id) { return Tables().GetBaseCreatureDataByID(id); }

// The first soldier stands for the whole squad, so the squad must not be empty. Hence RefreshAlly
// drops empty squads and SpawnOneTeamTroops adds none.
StatusC& FirstOf(const Squad& squad) { return *squad.front()->MyStatusC(); }

// How many more each troop gets: once in a run, on its first floor.
int BonusSoldiers() {
  const bool isDue = ThisRun().migongFloor == 0 && !Preferences::GetInt(PreferenceKey::kBonusTroopsGiven);
  return isDue ? std::max(Battle().playerStatus->baseSkillAttr.tiancishenbing, 0) : 0;
}

// The formation is kept as text, so it is parsed, handed to `change` by reference and written back
// whole.
void ChangeRunTroops(const auto& change) {
  std::string& text = ThisRun().heroCurFormations;
  RunFormation formation = ParseRunFormation(text);
  change(formation.troops);
  text = RunFormationText(formation);
}

// An id that is not in the formation changes nothing.
void ChangeRunTroop(int baseTroopId, const auto& change) {
  ChangeRunTroops([&](std::vector<RunTroop>& troops) {
    for (RunTroop& troop : troops) {
      if (troop.id == baseTroopId) change(troop);
    }
  });
}

// The leadership grows by what the largest troop now takes.
void RecordBonus(std::vector<RunTroop> troops, int bonus) {
  // Set before the check for an empty formation, so a bonus without troops counts as given too.
  Preferences::SetInt(PreferenceKey::kBonusTroopsGiven, 1);
  std::erase_if(troops, [](const RunTroop& troop) { return troop.id == 0; });
  if (troops.empty()) return;
  int leadership = 0;
  for (RunTroop& troop : troops) {
    // The count grows first and is then copied to `most`: 20 soldiers with a bonus of 5 give 25
    // for both.
    troop.most = troop.count += bonus;
    // If one troop takes 25 * 2 = 50 and another 10 * 6 = 60, zongLeader grows by 60, not by 110.
    leadership = std::max(leadership, CreatureOf(troop.id)->Leader * troop.count);
  }
  ChangeRunTroops([&](std::vector<RunTroop>& stored) { stored = troops; });
  ThisRun().zongLeader += leadership;
  ThisRun().BattleTianCiShenBingSave();
}

}  // namespace

// Needs the hero's playerAttackC, under whose armyParentTrans the new anchors go. The squads are
// only taken off the list; no soldier is destroyed here.
void SpawnPlayerC::TroopsClear() {
  AttackTriggerC& hero = *Battle().playerAttackC;
  troopAiFriendList.clear();
  hero.armyTransList.assign(kAnchors, {});
  Battle().TeamTranList.clear();
  for (int i = 0; i < kAnchors; ++i) {
    Battle().TeamTranList.push_back(Object::Make(fmt::format("TeamPos{}", i), hero.armyParentTrans));
  }
}

// Gives the creature that a troop is now, from its level and its evolutions in this run. It also
// notes the way back for BaseTroopOf, so call it before asking for the level or base troop of the
// result. If two troops share a form, the later call wins.
int SpawnPlayerC::TroopIdToTrue(int baseTroopId) {
  const int level = Player().GeBuduiDataById(baseTroopId)->buduiLevel;
  const int id = Tables().GetTrueTroopidByBaseID(baseTroopId, level) + ThisRun().GetJinHuaNum(baseTroopId);
  troopUpToOldDict[id] = baseTroopId;
  return id;
}

// A squad's form may belong to two troops, of which one has evolved into it, so the squads note whose it is.
int SpawnPlayerC::BaseTroopOf(int creatureId) const {
  const auto noted = troopUpToOldDict.find(creatureId);
  // Without a note the branch digits are dropped, so 1203 gives 1003.
  return noted == troopUpToOldDict.end() ? TroopIdWithoutBranch(creatureId) : noted->second;
}

int SpawnPlayerC::TroopLevelOf(int creatureId) const {
  return std::max(Player().GeBuduiDataById(BaseTroopOf(creatureId))->buduiLevel, 1);
}

// The slot in the formation is both the anchor and the place in `hps`. An empty slot is skipped
// but still counts: a troop in slot 2 gathers at anchor 2 even when slot 1 is empty.
void SpawnPlayerC::SpawnTroops(const std::vector<RunTroop>& troops, const std::vector<SoldierHps>& hps) {
  const int bonus = BonusSoldiers();
  std::vector<int>& offered = ThisRun().occurBuyTroops;
  if (offered.size() > kMostOffersRemembered) offered.clear();
  troopUpToOldDict.clear();
  for (int slot = 0; slot < std::ssize(troops); ++slot) {
    if (troops[slot].id == 0) continue;
    offered.push_back(troops[slot].id);
    const int id = TroopIdToTrue(troops[slot].id);
    // Filled even if the count is 0 and no squad comes of it, because FindBattleTroopById falls
    // back on this entry and throws without it.
    CalCeBaseData(cacheTroopDataDict[id], CreatureOf(id), TroopLevelOf(id), 1);
    SpawnOneTeamTroops(slot, id, troops[slot].count + bonus, SummonType::normalTroops,
                       slot < std::ssize(hps) ? hps[slot] : SoldierHps());
  }
  if (bonus > 0) RecordBonus(troops, bonus);
}

void SpawnPlayerC::SpawnOneTeamTroops(int troopIndex, int creatureId, int count, SummonType type,
                                      const SoldierHps& hps) {
  // An empty squad on the list would break all that read its first soldier.
  if (count <= 0) return;
  troopAiFriendList.push_back(MakeSoldiers(troopIndex, creatureId, count, type, hps));
  cacheTroopDataDict[creatureId] = FirstOf(troopAiFriendList.back()).baseHData;
  SetTroopBtnIcons();
}

// Only makes the soldiers. The caller puts them on the list and refreshes the buttons where the
// number or look of the squads changes.
Squad SpawnPlayerC::MakeSoldiers(int troopIndex, int creatureId, int count, SummonType type, const SoldierHps& hps) {
  const Rec<Creature> creature = CreatureOf(creatureId);
  const Template figure = TempDataSave::GetUnitPrefab(creature->Icon, creatureId);
  Squad squad;
  for (int i = 0; i < count; ++i) {
    StatusC& unit = BaseSpawnOneMonster(Battle().playerStatus->Position(), kUnturned, figure, true, false, 1);
    unit.Owner().SetName(fmt::format("Player_{}_{}", creature->Icon, i));
    unit.summonType = type;
    unit.AutoReleaseSkill = true;
    unit.levelUpPower = TroopPowerOfRun();
    // Soldiers beyond the end of `hps` pass 0.
    SetMiGongTroopData(creature, unit, i < std::ssize(hps) ? hps[i] : 0, false);
    squad.push_back(unit.Owner().Get<AIfriendC>());
    squad.back()->troopIndex = troopIndex;
    // SquadOf finds squads by this. Bought soldiers are given none, so they don't pass for a squad
    // of the formation.
    if (type == SummonType::normalTroops) squad.back()->baseTroop = BaseTroopOf(creatureId);
  }
  return squad;
}

// The order matters: base values, skills and the leader's attributes must be in place before
// CalculateStatus makes the totals. Health is then filled from the total, and StartHurt comes
// last, or the filling would undo it.
void SpawnPlayerC::SetMiGongTroopData(Rec<Creature> creature, StatusC& unit, int curHp, bool isPvp) {
  // A creature missing from pvpTroopUpLvDict is added with 0 and so fights at level 1.
  const int level = isPvp ? std::max(pvpTroopUpLvDict[creature->ID], 1) : TroopLevelOf(creature->ID);
  JustSetCeBaseData(unit, creature, level, isPvp ? pvpUpF : 1);
  unit.skillWindow->InitCreatureSkill(unit, creature->Skill);
  if (const Ref<StatusC> leader = isPvp ? bossStatus : Battle().playerStatus) TroopAddAttriDo(*leader, unit);
  unit.CalculateStatus();
  unit.curHp = unit.totalHData.Hp;
  StartHurt(unit, curHp);
}

// Makes a squad of its own even if the same creature already fights, and leaves the run's
// formation as it is.
void SpawnPlayerC::SpawnBuyTroops(int creatureId, int count, const SoldierHps& hps) {
  SpawnOneTeamTroops(FreeTroopIndex(), creatureId, count, SummonType::BuyTroops, hps);
}

void SpawnPlayerC::DoMoreTroopModel(int baseTroopId, int addCount) {
  const int id = TroopIdToTrue(baseTroopId);
  ChangeRunTroop(baseTroopId, [&](RunTroop& troop) {
    troop.count += addCount;
    troop.most += addCount;
    int& leadership = ThisRun().zongLeader;
    // Raised to what this troop needs, never lowered: 30 soldiers at 3 each need 90, so 80 becomes
    // 90 and 100 stays.
    leadership = std::max(leadership, ClampedProduct(troop.count, CreatureOf(id)->Leader));
  });
  FuHuoTroops(baseTroopId, addCount);
}

// Adds to the fight only; the run's formation is the caller's business, as in DoMoreTroopModel.
void SpawnPlayerC::FuHuoTroops(int baseTroopId, int count) {
  const int creatureId = TroopIdToTrue(baseTroopId);
  const std::optional<int> place = SquadOf(baseTroopId);
  if (!place) return SpawnOneTeamTroops(FreeTroopIndex(), creatureId, count, SummonType::normalTroops, {});
  // The newcomers take the anchor of the squad they join. The buttons stay as they are, since no
  // squad is added.
  const Squad more = MakeSoldiers(TroopIndexOf(*place), creatureId, count, SummonType::normalTroops);
  troopAiFriendList[*place].insert(troopAiFriendList[*place].end(), more.begin(), more.end());
}

// The run must already count the evolution, since TroopIdToTrue reads it from there. The troop is
// filled up anew from the whole leadership, so its losses are made good.
void SpawnPlayerC::DoJinHuaModel(int baseTroopId) {
  const int id = TroopIdToTrue(baseTroopId);
  const int count = SoldiersFor(ThisRun().zongLeader, CreatureOf(id)->Leader);
  ChangeRunTroop(baseTroopId, [&](RunTroop& troop) { troop.count = troop.most = count; });
  CalCeBaseData(cacheTroopDataDict[id], CreatureOf(id), TroopLevelOf(id), 1);  // the army's panel shows the fallen too
  const std::optional<int> place = SquadOf(baseTroopId);
  // A troop with no squad left changes only in the formation and the cached values.
  if (!place) return;
  const Squad evolved = MakeSoldiers(TroopIndexOf(*place), id, count, SummonType::normalTroops);
  // The new squad takes the old one's place before the old soldiers are destroyed, so the button
  // stays the same.
  for (const Ref<AIfriendC>& old : std::exchange(troopAiFriendList[*place], evolved)) Destroy(Ref(old->Owner()));
  cacheTroopDataDict[id] = FirstOf(evolved).baseHData;
  SetTroopBtnIcons();
}

void SpawnPlayerC::RefreshAlly() {
  Battle().GetNewestAllys(true);
  // A dead soldier with chongsheng stays in his squad.
  const auto isGone = [](Ref<AIfriendC> soldier) {
    return !soldier || (soldier->MyStatusC()->isDead && soldier->MyStatusC()->baseSkillAttr.chongsheng == 0);
  };
  for (Squad& squad : troopAiFriendList) std::erase_if(squad, isGone);
  // Must come before the loop below, which reads the first soldier of each squad.
  std::erase(troopAiFriendList, Squad());
  // A fourth squad moves up to the button of one that has fallen, and needs its anchor.
  for (const Squad& squad : troopAiFriendList) {
    // Asked anew for each squad, as the one before may have taken the free anchor. With squads at
    // 0, 2 and 3 the last moves to 1; with 0 to 3 all taken the answer is 4 and nobody moves.
    const int free = FreeTroopIndex();
    if (squad.front()->troopIndex < kAnchors || free >= kAnchors) continue;
    for (const Ref<AIfriendC>& soldier : squad) soldier->troopIndex = free;
  }
  SetTroopBtnIcons();
}

// The dead have left their squad. What it was given meanwhile he gets now.
void SpawnPlayerC::RejoinSquad(StatusC& unit) {
  const Ref<AIfriendC> soldier = unit.Owner().Get<AIfriendC>();
  // Relies on the order of SummonType: kinds after BuyTroops don't rejoin.
  const bool isSoldier = !unit.isHero && !unit.isAlly && unit.summonType <= SummonType::BuyTroops;
  if (!isSoldier || !soldier || !soldier->IsEnabled() || std::ranges::count(SquadSoldiers(), Ref(unit)) > 0) return;
  // Both must match, as two troops can share a form. If the squad has evolved since he died, he no
  // longer fits and starts one of his own.
  const auto squad = std::ranges::find_if(troopAiFriendList, [&](const Squad& other) {
    return FirstOf(other).characterId == unit.characterId && other.front()->baseTroop == soldier->baseTroop;
  });
  if (squad == troopAiFriendList.end()) {
    // Taken before he is on the list, or his old index would count as occupied.
    soldier->troopIndex = FreeTroopIndex();
    soldier->isInControll = false;
    troopAiFriendList.push_back({soldier});
  } else {
    soldier->troopIndex = squad->front()->troopIndex;
    soldier->isInControll = squad->front()->isInControll;
    squad->push_back(soldier);
  }
  if (unit.summonType == SummonType::normalTroops) unit.levelUpPower = TroopPowerOfRun();
  TroopAddAttriDo(*Battle().playerStatus, unit);
  unit.CalculateStatus();
}

// The icons go out in list order, which is what ties a button to its squad.
void SpawnPlayerC::SetTroopBtnIcons() {
  if (!Battle().exActor) return;
  std::vector<Sprite> icons;
  for (const Squad& squad : troopAiFriendList) {
    icons.push_back(Atlases().GetSprite(AtlasType::Budui, FirstOf(squad).iconStr));
  }
  Battle().exActor->ShowTroopGroups(icons);
}

std::optional<int> SpawnPlayerC::SquadOf(int baseTroopId) const {
  for (int place = 0; place < std::ssize(troopAiFriendList); ++place) {
    if (troopAiFriendList[place].front()->baseTroop == baseTroopId) return place;
  }
  return std::nullopt;
}

// Takes a place in the list and gives -1 if there is none.
int SpawnPlayerC::TroopIndexOf(int squad) const {
  return squad >= 0 && squad < std::ssize(troopAiFriendList) ? troopAiFriendList[squad].front()->troopIndex : -1;
}

// The smallest index no squad holds, which may lie beyond the anchors: 0 and 2 give 1, but 0, 1
// and 2 give 3.
int SpawnPlayerC::FreeTroopIndex() const {
  int index = 0;
  const auto hasIt = [&](const Squad& squad) { return squad.front()->troopIndex == index; };
  while (std::ranges::any_of(troopAiFriendList, hasIt)) ++index;
  return index;
}

// Leaves out soldiers whose object is gone, but not the dead that RefreshAlly has yet to remove.
UnitList SpawnPlayerC::SquadSoldiers() const {
  UnitList soldiers;
  for (const Squad& squad : troopAiFriendList) {
    for (const Ref<AIfriendC>& soldier : squad) {
      if (soldier) soldiers.push_back(soldier->MyStatusC());
    }
  }
  return soldiers;
}

// A standing squad gives totals with all bonuses, a fallen one the base values cached for its
// present form.
BaseHData SpawnPlayerC::FindBattleTroopById(int baseTroopId) {
  const std::optional<int> place = SquadOf(baseTroopId);
  return place ? FirstOf(troopAiFriendList[*place]).totalHData : cacheTroopDataDict.at(TroopIdToTrue(baseTroopId));
}

// Counts what is on the list, so the dead are included until RefreshAlly has run.
int SpawnPlayerC::CheckBattleEndTroopNum(int baseTroopId) const {
  const std::optional<int> place = SquadOf(baseTroopId);
  return place ? std::ssize(troopAiFriendList[*place]) : 0;
}

int SpawnPlayerC::CheckRenZuNum() const {
  return std::ranges::count(SquadSoldiers(), CampTeam::Renzu, [](Ref<StatusC> soldier) { return soldier->myCamp; });
}

// `squad` is the place in the list, not the troopIndex; a place beyond the end throws.
void SpawnPlayerC::MoveToTarget(int squad) {
  for (const Ref<AIfriendC>& soldier : troopAiFriendList.at(squad)) soldier->SetInControll();
}

void SpawnPlayerC::CancelToControl(int squad) {
  for (const Ref<AIfriendC>& soldier : troopAiFriendList.at(squad)) soldier->CancelControl();
}

}  // namespace ember
