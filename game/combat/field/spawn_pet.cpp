/*
 * Turns a summoning skill into a request to the battle. InitSpawn settles the place, gives up its
 * own object and looks the skill's icon up in kSummons; the row found gets a Summoning, which
 * works out strength, lifetime and number from the caster's attributes. An icon without a row
 * summons nothing, yet the object is still removed.
 */
#include "game/combat/field/spawn_pet.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/space/ground.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"

namespace ember {
namespace {

const RegisterComponent<SpawnPetC> kRegistered("SpawnPetC");

// What is added to a creature's id for each tier.
constexpr int kTier = 100;

// Holds references to the skill and the caster, so it must not outlive the call it is made for.
struct Summoning {
  const SkillSetting& skill;
  StatusC& caster;
  Vec3 place;

  const BaseSkillAttribute& Gifts() const { return caster.baseSkillAttr; }
  // The two bonuses are added, not multiplied: 20 and 30 give 1.5.
  float Strength() const { return 1 + Gifts().zhaohuanzhili / 100.f + caster.tuxifashi / 100.f; }
  float Lifetime() const { return (1 + Gifts().zhaohuanmiwen / 100.f) * skill.buffDuration; }
  // A pact brings more of the lesser summons only.
  int Few() const { return Gifts().jingshenli[0] + 1; }
  // With jingshenli[0] at 1 and zhaohuanqiyue at 2, Few gives 2 and Many gives 4.
  int Many() const { return Few() + Gifts().zhaohuanqiyue; }

  void Creatures(int id, int count) const {
    // Ap 100 and skillBase 20 give 100 * 20 / 1000 + 1 = 3; without any Ap the factor is still 1.
    const float fromPower = caster.totalHData.Ap * skill.skillBase / 1000 + 1;
    Battle().SummonCreature(caster, place, id, count, Strength() * fromPower, Lifetime());
  }
};

void Stones(const Summoning& s) {
  // Stones have their own sum and ignore Lifetime(): dixingdashi 50, buffDuration 8 and
  // magicAddTime 2 make 14.
  Battle().SummonStone(s.place, (1 + s.caster.dixingdashi / 100.f) * s.skill.buffDuration + s.Gifts().magicAddTime);
}

void MirrorImage(const Summoning& s) {
  Battle().SummonHuanXiang(s.place, s.caster, 1, Truncate(s.Strength() * s.skill.skillBase), s.Lifetime());
}

void RandomMonsters(const Summoning& s) {
  const int drawn = Battle().GetRanDonMosId(s.caster.dazhaohuanshi + s.skill.skillFactor);
  // A drawn id of 12 with zhaohuandashi 2 becomes 212, so the ids of the tiers must lie kTier
  // apart.
  s.Creatures(drawn + s.Gifts().zhaohuandashi * kTier, s.Many());
}

void LesserCreatures(const Summoning& s) { s.Creatures(s.skill.skillFactor, s.Many()); }
void GreatCreature(const Summoning& s) { s.Creatures(s.skill.skillFactor, s.Few()); }
void BoneDragon(const Summoning& s) { s.Creatures(s.skill.skillFactor + s.Gifts().gulonghun * kTier, s.Few()); }

struct Summon {
  std::string_view icon;
  void (*call)(const Summoning& summoning);
};

constexpr Summon kSummons[] = {
    {"Dixing", Stones},
    {"Huanxiang", MirrorImage},
    {"Dilei", [](const Summoning& s) { Battle().SummonDilei(s.place, s.skill, s.caster, s.Many()); }},
    {"BingYu", [](const Summoning& s) { Battle().SummonBingYu(s.place, s.skill, s.caster); }},
    {"Zaozedi", [](const Summoning& s) { Battle().SummonZaoZeDi(s.place, s.skill, s.caster); }},
    {"Zhaohuanshu", RandomMonsters},
    {"GaoJiZhaohuanshu", RandomMonsters},
    {"Zhaohuanshitouren", LesserCreatures},
    {"Zhaohuanjianta", LesserCreatures},
    {"ZhaohuanGuLong", BoneDragon},
    {"Zhaohuanguangxian", GreatCreature},
    {"Guizhiqiyue", GreatCreature},
    {"Zhaohuantianshi", GreatCreature},
};

Vec3 CheckSummonPos(Vec3 wanted, Vec3 casterPlace) {
  const Vec3 onGround{wanted.x, 0, wanted.z};
  // The mesh only decides yes or no: the wanted spot itself is returned, at height 0, not the
  // point that was found.
  return SceneMesh().Nearest(onGround, 1, kWalkingArea) ? onGround : casterPlace;
}

}  // namespace

void SpawnPetC::InitSpawn(const SkillSetting& skill, StatusC& caster) {
  const Vec3 place = CheckSummonPos(Owner().Position(), caster.Position());
  Destroy(Ref(Owner()));
  const auto summon = std::ranges::find(kSummons, skill.skillIcon, &Summon::icon);
  if (summon != std::end(kSummons)) summon->call({skill, caster, place});
}

}  // namespace ember
