/*
 * Draws the course of the endless modes at random. CalWuJinStr builds the endless field wave by
 * wave, taking monsters from the level's groups and adding a boss with skills at regular steps.
 * CalWuJinLevelSeq draws the kinds of years for a guard war. Both work from the level's length and
 * share no state, so each call gives a new course.
 */
#include "game/level/runs/waves.h"

#include <algorithm>
#include <array>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/card_type.h"

namespace ember {
namespace {

constexpr std::array<float, 6> kDifficultyFactors{2, 3, 4, 7, 9, 13};
constexpr int kWavesPerBoss = 3;
constexpr int kMonstersPerGroup = 5;
constexpr int kMachineLevel = 801, kMachineCamp = 7;
constexpr int kFirstHero = 101, kHeroesEnd = 121, kHeroWhoIsNoBoss = 115;
constexpr std::array kStratagemsAfterPercent{16, 54};

// "base*growth"
struct Strength {
  explicit Strength(std::string_view text)
      : base(ParseFloat(Split(text, '*').at(0))), growth(ParseFloat(Split(text, '*').at(1))) {}
  float base, growth;
};

// "until#monster#base*growth": of the first group whose last wave has not passed, else of the last.
std::vector<std::string> GroupOf(const Migong& level, int wave) {
  // With groups until 10 and until 20, wave 9 takes the first, wave 10 the second, and wave 25
  // still the second.
  std::vector<std::string> group;
  for (const std::string& entry : Split(level.BossMonster, '|')) {
    group = Split(entry, '#');
    if (wave < ParseInt(group[0])) break;
  }
  return group;
}

std::string MonstersOf(const Migong& level, int wave, float factor) {
  const std::vector<std::string> group = GroupOf(level, wave);
  const auto draw = [&] {
    // The camp becomes the thousands of the troop id: monster 5 of camp 3 is 3005, and always 7005
    // in the machine level.
    return ParseInt(group.at(1)) + 1000 * (level.MiGongID == kMachineLevel ? kMachineCamp : RandomInt(1, kMachineCamp));
  };
  const int first = draw(), second = draw();
  const Strength strength(group.at(2));
  // The difficulty scales only the growth here: "2*0.5" at factor 3 and wave 4 gives 2 + 3 * 0.5 *
  // 4 = 8. For a boss it scales the base too.
  return fmt::format("{}|{}+{}+{}", first, second, kMonstersPerGroup,
                     ShortestText(strength.base + factor * strength.growth * wave));
}

// The sets are listed from the weakest to the strongest.
std::string BossSkillsAt(const Migong& level, float progress) {
  const Rows<BattleWuJinPaTa>& sets = Tables().GetWuJinPaTaById(level.MiGongID % 100);
  // Shifts the choice a tenth up or down: halfway through, nine sets give index 3 or 5. Near the
  // end the share can pass 1, so the index is capped at the last set.
  const float share = progress < 0.2f ? RandomFloat(0, 0.2f) : progress + (RandomFloat(0, 1) < 0.5f ? 0.1f : -0.1f);
  return sets.at(std::min<size_t>(Truncate(share * sets.size()), sets.size() - 1))->BossSkill;
}

// Shops take 10% and expansions 5% even when a stratagem is due, so that one may have to wait.
// Otherwise events get 30% of the remaining 85%, about 25%.
int DrawYear(bool isStratagemDue) {
  const float roll = RandomFloat(0, 1);
  if (roll < 0.1f) return kShopYear;
  if (roll < 0.15f) return kExpansionYear;
  if (isStratagemDue) return kStratagemYear;
  return RandomFloat(0, 1) < 0.3f ? kEventYear : kPlainYear;
}

}  // namespace

std::vector<EndlessWave> CalWuJinStr(const Migong& level, int difficulty) {
  // A difficulty outside 1 to 5 takes the first factor.
  const float factor = kDifficultyFactors[difficulty >= 1 && difficulty <= 5 ? difficulty : 0];
  std::vector<EndlessWave> waves;
  for (int i = 0; i < level.DiffcultId; ++i) {
    EndlessWave& wave = waves.emplace_back();
    if (i > 0 && i % kWavesPerBoss == 0) {
      const Strength strength(level.BossLib);
      wave.boss = fmt::format("{}+{}", GetHeroBossId(), ShortestText(factor * (strength.base + strength.growth * i)));
      wave.bossSkills = BossSkillsAt(level, static_cast<float>(i) / level.DiffcultId);
    }
    wave.monsters = MonstersOf(level, i, factor);
  }
  return waves;
}

int GetHeroBossId() {
  const int id = RandomInt(kFirstHero, kHeroesEnd);
  // The second draw covers only the lower ids, which therefore come up a little more often.
  return id == kHeroWhoIsNoBoss ? RandomInt(kFirstHero, kHeroWhoIsNoBoss) : id;
}

std::vector<int> CalWuJinLevelSeq(int years) {
  std::vector<int> kinds{kPlainYear, kPlainYear};
  // Two plain years before and the boss after make up the other three: 10 years draw 7.
  for (int i = 0; i < years - 3; ++i) {
    const size_t chosen = std::ranges::count(kinds, kStratagemYear);
    // In 50 years the first stratagem is due once i passes 8 and the second once it passes 27.
    // Each stays due until drawn. The size test must come first, as it guards the index.
    const bool isDue = chosen < kStratagemsAfterPercent.size() && i > kStratagemsAfterPercent[chosen] * years / 100;
    kinds.push_back(DrawYear(isDue));
  }
  kinds.push_back(kBossYear);
  return kinds;
}

}  // namespace ember
