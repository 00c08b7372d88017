// What texts say besides amounts: how often, how long, whom it reaches and whom it leaves out. Chances are counted
// over many tries, and times waited out.
#include "tests/game/combat/skills/promise.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/object/scene.h"
#include "game/combat/effects/effect_rules.h"
#include "game/combat/effects/status_effects.h"

namespace ember {
namespace {

constexpr int kTries = 400;
constexpr int kSkeletonId = 6001;

// Within three and a half standard deviations, and a point for the rolls that hit at the chance itself.
bool HappensIn(Trial& t, float percent, const std::function<bool()>& attempt) {
  // Seeding by skill and level, 1013 for skill 101 at level 3, gives the same rolls on every run
  // whatever ran before.
  SeedRandom(t.row->ID * 10 + t.row->Level);
  // A certain thing needs no large sample: one miss in 40 tries is already 2.5 points off, and the
  // margin is then a single point.
  const int tries = percent == 100 ? kTries / 10 : kTries;
  int hits = 0;
  for (int i = 0; i < tries; ++i) {
    // Full life before each try keeps hundreds of blows from killing anyone, and lets an attempt
    // read the loss of that try alone.
    for (StatusC* unit : {&t.holder, &t.enemy, &t.neighbour}) unit->curHp = unit->totalHData.Hp;
    hits += attempt();
  }
  // For 20 percent over 400 tries the deviation is 2 points, so 12 to 28 percent passes. At 2
  // percent the margin reaches below zero, so at least one hit is asked for as well.
  return hits > 0 &&
         std::abs(100.f * hits / tries - percent) <= 1 + 3.5f * std::sqrt(percent * (100 - percent) / tries);
}

bool Evades(Trial& t, N n) {
  return HappensIn(t, n[0], [&] { return t.Strike(t.enemy, t.holder) == 0; });
}

bool StrikesHard(Trial& t, N n) {
  return HappensIn(t, n[0], [&] { return t.Strike(t.holder, t.enemy) > 100; });
}

bool KnocksBack(Trial& t, N n) {
  return HappensIn(t, n[0], [&] {
    t.Act();
    // Clears the mark while reading it, or one push would count again in each later try.
    return std::exchange(t.enemy.flinch, false);
  });
}

// Tells whether the object was there and takes it away, so the next try does not find the remains
// of this one.
bool Remove(std::string_view name) {
  const Ref<Object> object = FindObject(name);
  const bool wasThere = static_cast<bool>(object);
  Destroy(object);
  return wasThere;
}

bool CallsChaos(Trial& t, N n) {
  // Those who are not heroes have half the chance that the text names: 20 percent is tried as 10.
  return HappensIn(t, n[0] / (t.holder.isHero ? 1 : 2), [&] {
    t.Act();
    return Remove("Luolei(Clone)") || Remove("Yunshitianjiang(Clone)");
  });
}

bool Plunders(Trial& t, N n) {
  return HappensIn(t, n[0], [&] {
    t.Kill();
    // Emptying the purse while reading it lets each kill be judged by its own gold.
    return std::exchange(t.scene.gold, 0) > 0;
  });
}

bool RaisesSkeletons(Trial& t, N n) {
  return HappensIn(t, n[0], [&] {
    t.Kill();
    StatusC& last = *t.scene.allLeftUnits.back();
    if (last.characterId != kSkeletonId) return false;
    // The skeleton has to go, or it would still be the last unit on the left in a try that raises
    // nobody.
    last.SummonTimeOut();
    return true;
  });
}

// Timed effects.

bool HasEffect(const Skills& row) { return RuleOf(static_cast<BuffType>(row.BuffID)) != nullptr; }
bool IsSummon(const Skills& row) { return row.BuffID == 0 && row.UseKind == 1 && row.SkillBase > 0; }
bool IsSwamp(const Skills& row) { return Contains(row.Detail, "留存"); }
bool IsRockfall(const Skills& row) { return row.Icon == "Dixing"; }

// Also one that has yet to take hold.
bool IsAffected(const StatusC& unit) { return unit.effects->IsEnabled(); }

// Lets the skill act on units without effects, and gives the one whom it has affected.
StatusC* Affect(Trial& t) {
  for (StatusC* unit : {&t.holder, &t.enemy}) unit->effects->UndoAll();
  // A text about being hit describes an answer to a blow, so here the enemy strikes and the holder
  // does not act.
  if (Says(t, "击中自己")) {
    t.Strike(t.enemy, t.holder);
  } else {
    t.Act();
  }
  // An ice field or swamp left lying could affect units in the next try and count as a hit that
  // the skill did not make.
  if (!Remove("BingYuObject(Clone)")) Remove("ZaozediObject(Clone)");
  return IsAffected(t.enemy) ? &t.enemy : IsAffected(t.holder) ? &t.holder : nullptr;
}

// The texts of what only heroes hold need not say that others have less luck with it.
bool AffectsSoOften(Trial& t, float percent) {
  // For others than heroes a hard effect comes a fifth as often, so 50 percent in the text is
  // tried as 10.
  const bool isHard = Says(t, "五分之一") || (t.row->LimitUnit == 1 && (Says(t, "麻痹") || Says(t, "魅惑")));
  return HappensIn(t, percent / (isHard && !t.holder.isHero ? 5 : 1), [&] { return Affect(t) != nullptr; });
}

// A text with an effect but no chance is held to 100 percent, through the empty phrase in the
// table.
bool NamesNoChance(const Skills& row) { return HasEffect(row) && !Match(row.Detail, "#%几率"); }

// An effect ends at the first check after its time: a tenth of a second late at most, poison a second.
bool EffectLasts(Trial& t, N n) {
  const StatusC* unit = nullptr;
  if (!t.Sometimes([&] { return (unit = Affect(t)) != nullptr; })) return false;
  const auto holds = [&] { return unit->effects->Has(static_cast<BuffType>(t.row->BuffID)); };
  const auto isOver = std::not_fn(holds);
  // The order matters: first the effect must take hold, then outlast all but the last tenth, then
  // end. For 3 seconds that means still there after 29 checks and gone within 2 more, or 11 for
  // poison.
  return t.WaitFor(holds, 2) && !t.WaitFor(isOver, 10 * n[0] - 1) && t.WaitFor(isOver, Says(t, "中毒") ? 11 : 2);
}

bool SummonLasts(Trial& t, N n) {
  t.Act();
  return t.scene.GetNewestAllys(true).back()->maxSumTim == n[0];
}

// Whom it reaches.

bool IsTouched(const StatusC& unit) { return Lost(unit) > 0 || IsAffected(unit); }

bool ReachesEnemiesAround(Trial& t, N) {
  // Reach is tested from both sides: the neighbour must be touched, the far enemy and the comrade
  // must not.
  const StatusC& far = t.Add(kRed, At(9));
  return t.ActUntil([&] { return IsTouched(t.neighbour); }) && !IsTouched(far) && !IsTouched(t.comrade);
}

bool ReachesOne(Trial& t, N) {
  t.Act();
  return IsTouched(t.enemy) && !IsTouched(t.neighbour);
}

// Among units of that kind nobody is healed or affected. Who drains life is of none: it is its victim that counts.
template <bool UnitTraits::* kind>
bool LeavesOut(Trial& t, N) {
  for (StatusC* unit : {&t.holder, &t.comrade, &t.enemy}) {
    (*unit).*kind = unit != &t.holder || !Says(t, "伤害");
    // Far below full life, so that healing would show.
    unit->curHp = 1000;
  }
  // Thirty rounds, as a skill that works only by chance could pass a single one without showing
  // anything.
  for (int i = 0; i < 30; ++i) {
    t.Burn(t.holder, t.enemy);
    t.enemy.curHp = t.enemy.totalHData.Hp;
    t.Act();
    if (IsAffected(t.enemy)) return false;
  }
  return t.holder.curHp == 1000 && t.comrade.curHp == 1000;
}

constexpr auto kNoMachine = LeavesOut<&UnitTraits::jixiedanwei>;
constexpr auto kNoUndead = LeavesOut<&UnitTraits::wanglingdanwei>;

// clang-format off
const Promise kPromises[] = {
    {"#%几率闪开", Evades}, {"#%几率格挡", Evades}, {"#%几率避开", Evades},
    {"暴击率提高#%", StrikesHard}, {"#%几率打出会心一击", StrikesHard},
    {"#%几率翻倍", [](Trial& t, N n) { return HappensIn(t, n[0], [&] { return t.Burn(t.holder, t.enemy) == 200; }); }},
    {"#%几率把目标撞退", KnocksBack}, {"#%几率引来落雷或陨星", CallsChaos},
    {"#%几率得到", Plunders}, {"#%几率化作骷髅兵", RaisesSkeletons},
    {"#%几率用丝线绊住", [](Trial& t, N n) { return KnocksBack(t, {n[0] / (t.holder.isHero ? 1 : 5)}); }},
    {"#%几率勾走敌人生命上限的#%", [](Trial& t, N n) {
       // A blow does 100, and one percent of the full 100,000 is 1000, so both parts must arrive
       // together.
       return HappensIn(t, n[0], [&] { return t.Strike(t.holder, t.enemy) == 100 + 1000 * n[1]; }); }},
    {"#%几率算准落点", [](Trial& t, N n) {
       return HappensIn(t, n[0], [&] {
         t.holder.OnMagicDamage(100, Elementala::Normal, t.enemy, true);
         return Lost(t.holder) == 0;
       }); }},
    {"#%几率使敌人眩晕、魅惑", [](Trial& t, N n) {
       // Effects are undone before each blow, as one still running from an earlier try would count
       // as a hit.
       return HappensIn(t, n[0], [&] {
         t.enemy.effects->UndoAll();
         t.Strike(Says(t, "部队") ? t.comrade : t.holder, t.enemy);
         return IsAffected(t.enemy);
       }); }},
    {"#%几率", [](Trial& t, N n) { return AffectsSoOften(t, n[0]); }, HasEffect},
    {"", [](Trial& t, N) { return AffectsSoOften(t, 100); }, NamesNoChance},

    {"#秒", EffectLasts, [](const Skills& row) { return HasEffect(row) && !IsSwamp(row); }},
    {"#秒", SummonLasts, IsSummon},
    {"留存#秒", [](Trial& t, N n) { return AreaLasts(t, "ZaozediObject(Clone)", n[0]); }},
    // They take another second to fall.
    {"屹立#秒", [](Trial& t, N n) { return AreaLasts(t, "DiXingStone(Clone)", n[0] + 1); }, IsRockfall},
    {"地面十秒", [](Trial& t, N) { return AreaLasts(t, "BingYuObject(Clone)", 10); }},
    {"连落五秒", [](Trial& t, N) { return AreaLasts(t, "Yunshitianjiang(Clone)", 5); }},

    {"片敌人", ReachesEnemiesAround}, {"周围的敌人", ReachesEnemiesAround}, {"区域的敌人", ReachesEnemiesAround},
    {"每秒对近旁的敌人", ReachesEnemiesAround}, {"其中的敌人", ReachesEnemiesAround}, {"沼中敌人", ReachesEnemiesAround},
    {"紧挨着的敌人", ReachesEnemiesAround}, {"当前目标", ReachesOne},
    {"机械无效", kNoMachine}, {"机械免疫", kNoMachine}, {"机械不会被", kNoMachine}, {"亡灵与", kNoUndead},
};
// clang-format on

}  // namespace

std::optional<PhraseInText> Match(std::string_view text, std::string_view phrase) {
  // Starts are tried from the left, so a number is met at its first digit and read whole. An empty
  // phrase matches at once with size 0, except in an empty text.
  for (size_t start = 0; start < text.size(); ++start) {
    std::vector<float> numbers;
    size_t at = start;
    const bool matches = std::ranges::all_of(phrase, [&](char wanted) {
      if (wanted != '#') return at < text.size() && text[at++] == wanted;
      // A # takes the longest run of digits and points. At the end of the text the search finds
      // nothing, and the minimum turns that into the text's length; a run of no length fails the
      // match.
      const size_t from = std::exchange(at, std::min(text.find_first_not_of("0123456789.", at), text.size()));
      if (at > from) numbers.push_back(ParseFloat(text.substr(from, at - from)));
      return at > from;
    });
    if (matches) return PhraseInText{start, at - start, numbers};
  }
  return {};
}

bool Says(const Trial& t, std::string_view words) { return Contains(t.row->Detail, words); }

bool AreaLasts(Trial& t, std::string_view name, float seconds) {
  t.Act();
  const auto isGone = [&] { return !FindObject(name); };
  // Also fails if the thing never appeared, since it then counts as gone at the first look. For 10
  // seconds it must still lie there after 99 checks and be gone within 2 more.
  return !t.WaitFor(isGone, 10 * seconds - 1) && t.WaitFor(isGone, 2);
}

// The span points at the table above, which lives as long as the program.
std::span<const Promise> PromisesOfChanceTimeAndReach() { return kPromises; }

}  // namespace ember
