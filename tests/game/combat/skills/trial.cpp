/*
 * Plays one skill in a small fight and lets a test look at the result. The constructor empties the
 * scene, places the units, hands the holder the skill and starts the fight; Act then sets the
 * skill off, and the other methods repeat, wait or measure. Members are built in the order of the
 * class, scene first, because Add makes its units there, and enemy is ready when the constructor's
 * body runs.
 */
#include "tests/game/combat/skills/trial.h"

#include "engine/object/scene.h"
#include "engine/time/frame.h"
#include "game/combat/ai/marcher.h"
#include "game/combat/effects/status_effects.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/skills/skill_window.h"

namespace ember {
namespace {

// The least chance in the table is 2 %.
constexpr int kTries = 700;

// Opening it anew would lay the walkable mesh each time, which takes longer than a trial.
FightScene& ClearedScene() {
  for (const Ref<Object>& root : SceneRootObjects()) {
    if (root && root->Tag() != "Ground" && root->Name() != "Camera") Destroy(root);
  }
  RunPhase(Phase::Freeing);
  return *Instantiate("FightLevel")->Get<FightScene>();
}

}  // namespace

Trial::Trial(Rec<Skills> skill, bool byHero)
    : scene(ClearedScene()), row(skill), holder(Add(kBlue, At(0), byHero ? kHeroId : kSwordsmanId)) {
  // The key is id and level, so skill 12 at level 3 reads "12+3".
  holder.skillWindow->AddOrUpdatePlayerSkill(fmt::format("{}+{}", row->ID, row->Level), false);
  holder.myTarget = enemy;
  scene.showsPictures = row->Level == 1;  // the levels of a skill look alike
  scene.StartFight();
}

StatusC& Trial::Add(BattleTeam side, Vec3 place, int creatureId) {
  BaseHData values = kValues;
  if (creatureId == kArcherId) values.AtkRange = kFarValues.AtkRange;
  StatusC& unit = scene.Make({creatureId, side, place, 1, "", values});
  unit.Owner().Get<Marcher>()->SetEnabled(false);
  unit.AutoReleaseSkill = false;
  return unit;
}

void Trial::Act() {
  SkillWindowC& skills = *holder.skillWindow;
  if (!skills.zhudongSkillDict.empty()) {
    // Emptied before each cast, so that a repeated try does not wait for the one before.
    skills.skillCdList = {};
    skills.AIMagicDo();
  } else if (!skills.chixuSkillDict.empty()) {
    // Four frames make 1.04 s, just over a full second; the last one adds no time.
    for (const float seconds : {0.26f, 0.26f, 0.26f, 0.26f, 0.f}) RunFrame(seconds);
  } else {
    Strike(holder, enemy);
  }
}

bool Trial::ActUntil(const std::function<bool()>& isSeen) {
  return Sometimes([&] {
    // Restored for each try, or the losses of many tries would add up.
    enemy.curHp = enemy.totalHData.Hp;
    Act();
    // Another figure is put on after a moment.
    const auto type = static_cast<BuffType>(row->BuffID);
    const bool takesAMoment = type == BuffType::BuffBianYang || type == BuffType::BuffBianShen;
    return WaitFor(isSeen, takesAMoment && (enemy.effects->IsEnabled() || holder.effects->IsEnabled()) ? 3 : 0);
  });
}

// Asks before each tick and once after the last, so 0 ticks still give an answer.
bool Trial::WaitFor(const std::function<bool()>& isSeen, int ticks) {
  for (int i = 0; i < ticks && !isSeen(); ++i) RunFrame(0.1f);
  return isSeen();
}

void Trial::Kill() {
  StatusC& victim = Add(kRed, At(9));
  victim.curHp = 1;
  Strike(holder, victim);
  RunFrame(0.1f);
  Destroy(Ref(victim.Owner()));
}

// The shot starts at the target and is resolved by hand, so no frame has to pass. A target that
// gains health gives a negative result.
int Trial::Strike(StatusC& attacker, StatusC& target) {
  const int before = target.curHp;
  const Ref<BulletStatusC> shot = MakeShot(attacker.attackPrefab, target.Position() + kUp * 0.6f, kRight);
  shot->Setting(attacker, target, 0, attacker.tanshegongji);
  shot->TryResolveTargetHit();
  Destroy(Ref(shot->Owner()));
  return before - target.curHp;
}

int Trial::Burn(StatusC& attacker, StatusC& target, Elementala element) {
  const int before = target.curHp;
  target.OnMagicDamage(100, element, attacker, false);
  return before - target.curHp;
}

// A 2 % chance fails 700 times in a row with 0.98^700, about 7 in ten million.
bool Trial::Sometimes(const std::function<bool()>& attempt) {
  for (int i = 0; i < kTries; ++i) {
    if (attempt()) return true;
  }
  return false;
}

}  // namespace ember
