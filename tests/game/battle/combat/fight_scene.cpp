/*
 * Carries out the fight that the battle tests run in: opens the scene, keeps score, revives the
 * fallen and answers what units ask of their surroundings. Open loads the scene, and Begin then
 * sets it up and starts it. A unit that dies moves from its side's list to fallen_ and counts as
 * lost; a revival waits in a routine, and then puts it back and takes the loss away again. Units,
 * lists and scores must therefore change together.
 */
#include "tests/game/battle/combat/fight_scene.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/base/random.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "engine/sound/source.h"
#include "engine/space/agent.h"
#include "engine/space/ground.h"
#include "engine/store/scenes.h"
#include "engine/time/routine.h"
#include "game/battle/combat/ai/ai_friend.h"
#include "game/battle/combat/ai/attack_trigger.h"
#include "game/battle/combat/look/vfx.h"
#include "game/battle/combat/skills/skill_window.h"
#include "game/runs/temp_data_save.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

const RegisterComponent<FightScene> kRegistered("FightScene");

// Searches the scene by tag each time instead of reading the lists of the fight; tagged objects
// without a StatusC are left out.
UnitList Tagged(BattleTeam side) {
  UnitList units;
  for (const Ref<Object>& object : FindTagged(TagOf(side))) {
    if (const auto unit = object->Get<StatusC>()) units.push_back(unit);
  }
  return units;
}

void TellGroup(int group, void (AIfriendC::*order)()) {
  for (const Ref<AIfriendC>& follower : FindComponents<AIfriendC>()) {
    if (follower->IsEnabled() && follower->troopIndex == group) ((*follower).*order)();
  }
}

}  // namespace

FightScene& FightScene::Open() {
  // The template doubles as the mark that the tables are loaded, so that later tests in the same
  // process skip both.
  if (!FindTemplate("Fight")) {
    LoadTables();
    AddTemplates(ReadFile(TestData() / "fight/scene.xml").value(), "tests/data/fight/scene.xml");
  }
  OpenScene("Fight");
  return *FindComponent<FightScene>();
}

void FightScene::Begin() {
  RunFrames();
  SetUpFight();
  StartFight();
}

void FightScene::ResetAfterFight(StatusC& unit) {
  unit.StopTimed();
  unit.ResetStatus(unit.StartPositoin, true);
  unit.Owner().SetActive(true);
  unit.ClearAllTemporaryBuffs();
  unit.skillWindow->ResetSkillStates();
  unit.skillWindow->ResetTianshiZhiLiUses();
}

// An end declared by EndShow goes before the lists. Otherwise the side with units left wins, two
// empty sides give None, and two standing ones leave it Open.
FightScene::Winner FightScene::Result() const {
  if (ended_) return *ended_ ? Winner::Left : Winner::Right;
  if (allLeftUnits.empty()) return allRightUnits.empty() ? Winner::None : Winner::Right;
  return allRightUnits.empty() ? Winner::Left : Winner::Open;
}

void FightScene::EndShow(bool won) {
  ended_ = won;
  isGameOver = true;
}

void FightScene::ShowBossHp(std::string_view text, float fill) { bossBar = fmt::format("{} {}", text, fill); }

void FightScene::RequestAttackSound(std::string_view clip, float volume, float pitchRange) {
  // Noted before the speaker is looked for, so that requests can be checked in a scene without
  // one.
  sounds.emplace_back(clip);
  if (!speaker) return;
  // A range of 0.1 gives a pitch between 0.9 and 1.1.
  speaker->pitch = 1 + pitches_.Float(-pitchRange, pitchRange);
  speaker->PlayOver(clip, volume);
}

// A wall that is down is inactive, so the search has to include hidden objects or it could never
// be put up again.
void FightScene::SetWall(bool standing) { FindObject("Wall", Hidden::Include)->SetActive(standing); }

void FightScene::UnregisterBattleUnit(StatusC& unit, bool left) {
  // A unit that was no longer listed ends here, so a second call doesn't count the same death
  // twice. One that leaves alive is taken off the list but is neither lost nor revivable.
  if (std::erase(left ? allLeftUnits : allRightUnits, Ref(unit)) == 0 || !unit.isDead) return;
  unit.revivePosition = unit.Position();
  fallen_.push_back(unit);
  ++ScoreOf(unit).lost;
}

// Units already waiting to rise are left out, so two calls in a row don't choose the same one.
// Entries whose unit no longer exists are skipped.
UnitList FightScene::Reviveable(BattleTeam side) const {
  UnitList units;
  std::ranges::copy_if(fallen_, std::back_inserter(units), [&](Ref<StatusC> unit) {
    return unit && unit->myTeam == side && unit->isDead && !unit->isPendingRevive && !unit->isHero && !unit->isBuild &&
           !unit->isAlly && !unit->toBeMinMie && unit->summonType <= SummonType::BuyTroops;
  });
  return units;
}

bool FightScene::HasReviveableBattleTroop(BattleTeam side) { return !Reviveable(side).empty(); }

// Draws at random without repeating: 5 wanted and 3 fallen gives 3. The result counts revivals
// begun, as the units rise later.
int FightScene::ReviveDeadBattleTroops(BattleTeam side, int amount) {
  UnitList dead = Reviveable(side);
  int revived = 0;
  for (; revived < amount && !dead.empty(); ++revived) {
    const auto chosen = dead.begin() + RandomInt(0, std::ssize(dead));
    (*chosen)->baseSkillAttr.chongsheng = 100;
    (*chosen)->isPendingRevive = true;
    // Must come after isPendingRevive is set, because the routine gives up on a unit that isn't
    // marked.
    LateChongSheng(**chosen);
    dead.erase(chosen);
  }
  return revived;
}

void FightScene::LateChongSheng(StatusC& unit) { StartRoutine(ChongSheng(unit)); }

// Takes the reference by value, so that it lives in the routine across the waits. After each wait
// the unit may be gone, no longer marked, or the fight over, so all three are checked again.
Routine FightScene::ChongSheng(Ref<StatusC> unit) {
  const auto isAwaited = [&] { return unit && unit->isPendingRevive && isGameStart; };
  co_await Seconds(1.5f);
  if (!isAwaited()) co_return;
  ShowEffect(GetSkillPerfab("ChongSheng"), {{}, unit->revivePosition}, 0.8f);
  co_await Seconds(0.3f);
  if (!isAwaited()) co_return;

  unit->RiseAgain();
  // Only a unit recorded as fallen returns to its side's list and has its loss taken back; without
  // the check, one that was never removed would be listed twice.
  if (std::erase(fallen_, unit) > 0) {
    UnitsOf(unit->myTeam).push_back(unit);
    --ScoreOf(*unit).lost;
  }
  if (unit->myTeam == BattleTeam::RedTeam) enemyChongShengNum = std::max(enemyChongShengNum - 1, 0);
}

void FightScene::ChangeToNoAi() {
  if (playerAttackC) playerAttackC->ChangeToNoAi();
}

void FightScene::MoveToTarget(int group) { TellGroup(group, &AIfriendC::SetInControll); }

void FightScene::CancelToControl(int group) { TellGroup(group, &AIfriendC::CancelControl); }

// A rectangle with its four corners cut off.
Vec3 FightScene::CheckInBoundPos(Vec3 place) {
  float x = std::clamp(place.x, -31.f, 31.f);
  const float z = std::clamp(place.z, -36.f, 36.f);
  // Uses z after clamping. At z = 30 the right edge is (35 - 30) * 1.76 + 1 = 9.8 and the left one
  // (30 - 18) * 1.76 - 29 = -7.88, so the corners aren't mirror images.
  if (z > 18.7) x = x > 0 ? std::min(x, (35 - z) * 1.76f + 1) : std::max(x, (z - 18) * 1.76f - 29);
  if (z < -18.7) x = x > 0 ? std::min(x, (z + 35.5f) * 1.725f - 1) : std::max(x, (z + 18) * -1.725f - 31);
  return {x, place.y, z};
}

void FightScene::SitPlace(bool isFly, Object& object, Vec3 place) {
  // Looks within 10 for ground of the fitting kind, and keeps the wanted place if there is none.
  object.SetPosition(SceneMesh().Nearest(place, 10, isFly ? kFlyingArea : kWalkingArea).value_or(place));
}

UnitList FightScene::GetNewestAllys(bool) { return Tagged(BattleTeam::BlueTeam); }

UnitList FightScene::GetNewestEnemys(bool) { return Tagged(BattleTeam::RedTeam); }

int FightScene::GetAllDeathNum() {
  return std::ranges::count_if(allLeftUnits,
                               [](Ref<StatusC> unit) { return unit && unit->summonType == SummonType::DeathTroops; });
}

Template FightScene::GetUnitPrefab(std::string_view icon, int creatureId) {
  return TempDataSave::GetUnitPrefab(icon, creatureId);
}

// Dealt and taken damage are reported by separate calls, so a hit shows in both scores only if
// both are made.
void FightScene::RecordDamage(StatusC& attacker, int damage, DamageType) { ScoreOf(attacker).dealt += damage; }

void FightScene::RecordBearDamage(StatusC& unit, int damage) { ScoreOf(unit).taken += damage; }

}  // namespace ember
