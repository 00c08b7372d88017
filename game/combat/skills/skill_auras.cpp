// What auras do, once a second.
#include <algorithm>

#include "engine/space/ground.h"
#include "engine/space/queries.h"
#include "game/combat/battle_scene.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_buff.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/unit_rows.h"

namespace ember {
namespace {

void HealFlesh(StatusC& unit, const Rec<Skills>& aura) {
  if (!unit.jixiedanwei && !unit.feishenwu) unit.HealPercent(aura->SkillBase * 0.1f, true);
}

void RepairMachine(StatusC& unit, const Rec<Skills>& aura) {
  if (unit.jixiedanwei) unit.HealPercent(aura->SkillBase * 0.1f, false);
}

void HealInForest(StatusC& unit, const Rec<Skills>& aura) {
  if (Battle().CheckIsSenLin()) unit.Heal(aura->SkillBase);
}

// A tree is the parent of a collider tagged "Tree". It stops blocking the way, and hears the message "Fall".
void Trample(StatusC& unit, const Rec<Skills>&) {
  unit.daxingdanwei = true;
  if (unit.isfly) return;
  for (const ColliderHit& trunk : FindOverlaps(unit.Position(), 2, {.tag = "Tree"})) {
    trunk.collider->SetEnabled(false);
    const Ref<Object> tree = trunk.collider->Owner().Parent();
    if (!tree) continue;
    if (const Ref<Obstacle> obstacle = tree->Get<Obstacle>()) obstacle->SetEnabled(false);
    tree->Send("Fall");
  }
}

void Pulse(StatusC& unit, const Rec<Skills>& aura) { CastRowAt(aura, unit, unit.Position(), 1); }

struct Aura {
  std::string_view icon;
  void (*act)(StatusC& unit, const Rec<Skills>& aura);
};

constexpr Aura kAuras[] = {
    {"Ziyushu", HealFlesh}, {"NaMiKeJi", RepairMachine}, {"Senlindanwei", HealInForest}, {"Daxingdanwei", Trample},
    {"Guwu", Pulse},
};
constexpr std::string_view kHumanAura = "Renzudanwei";
// These glow all the time, and their pulses go with the unit.
constexpr std::string_view kRadiantAuras[] = {"Zhiliaozhihuan", "Huoyanfengbao", "Shenfa"};

}  // namespace

bool HasAuraEffect(std::string_view icon) {
  return icon == kHumanAura ||
         std::ranges::count(kAuras, icon, &Aura::icon) + std::ranges::count(kRadiantAuras, icon) > 0;
}

void SkillWindowC::TickAuras() {
  // What an aura does may kill the unit, and so change its book.
  for (size_t i = 0; i < chixuSkillDict.size(); ++i) {
    const Rec<Skills> row = chixuSkillDict.begin()[i].second;
    const auto aura = std::ranges::find(kAuras, row->Icon, &Aura::icon);
    if (aura != std::end(kAuras)) aura->act(*myStatuss, row);
    if (std::ranges::count(kRadiantAuras, row->Icon) > 0) Radiate(row);
    if (row->Icon == kHumanAura) CountFellows();
  }
}

// While there are fellows, their number overwrites what passives give; the difference is kept for when it ends. On a
// board nobody is counted, and what a card has given to the unit stays.
void SkillWindowC::CountFellows() {
  int& chance = myStatuss->baseSkillAttr.critAtkPercent;
  chance -= std::exchange(critFromFellows_, 0);
  const int fellows = Battle().CheckRenZuNum();
  if (fellows > 0) critFromFellows_ = 2 * fellows - std::exchange(chance, 2 * fellows);
}

void SkillWindowC::Radiate(const Rec<Skills>& aura) {
  if (!guangVfxDict_.contains(aura->Icon)) {
    guangVfxDict_[aura->Icon] = ShowEffectOn(GetSkillPerfab("GH" + aura->Icon), Owner(), 0, {0, 0.1f, 0});
  }
  if (const Ref<Object> pulse = CastRowAt(aura, *myStatuss, myStatuss->Position(), 1)) pulse->SetParent(Owner());
}

void SkillWindowC::EndAura(const Skills& aura) {
  if (aura.Icon == "Daxingdanwei") myStatuss->daxingdanwei = false;
  if (aura.Icon == kHumanAura) myStatuss->baseSkillAttr.critAtkPercent -= std::exchange(critFromFellows_, 0);
  if (const Ref<Object>* glow = guangVfxDict_.Find(aura.Icon)) Destroy(*glow);
  guangVfxDict_.erase(aura.Icon);
}

}  // namespace ember
