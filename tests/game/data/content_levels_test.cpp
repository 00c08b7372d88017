// The tables of levels, cards and events: every text has the form that its mode reads, and names rows that exist.
#include <cmath>
#include <ranges>
#include <set>

#include "engine/store/template.h"
#include "game/combat/pickups/reward_entry.h"
#include "game/level/units/enemy_formation.h"
#include "tests/game/data/content_check.h"

namespace ember {
namespace {

constexpr int kChapters = 12;
constexpr int kFirstChapterOfCaptains = 3;  // from there on every level ends with a boss
constexpr int kGemBoss = 931, kTreasureBoss = 941;
constexpr int kOrdinaryYear = 1, kEventYear = 5, kChoiceYear = 6, kShopYear = 11, kBossYear = 51;

// Entries joined by "|" of `count` numbers each.
std::vector<std::vector<double>> Entries(std::string_view text, std::string_view separators, size_t count) {
  std::vector<std::vector<double>> entries;
  // With "+" and a count of 2, "7001+3|7002+2" gives {7001, 3} and {7002, 2}.
  for (std::string entry : Split(text, '|')) {
    for (const char separator : separators) std::ranges::replace(entry, separator, ' ');
    entries.emplace_back();
    for (const std::string& number : Words(entry)) entries.back().push_back(ParseDouble(number));
    // Callers index the numbers without a check of their own, and rely on this count.
    if (entries.back().size() != count) Fail("\"{}\" does not hold entries of {} numbers", text, count);
  }
  return entries;
}

bool IsCard(int id) { return static_cast<bool>(Tables().GetStratagem(id)); }
bool IsAnnounced(const RewardEntry& reward) {
  return reward.type == RewardType::Skill || reward.type == RewardType::Troop;
}
RewardEntry LastOfFirstWin(const Migong& level) { return LastOf(ParseRewardList(RewardGroup(level.BossReward, 1))); }
// The campaign has three groups, dungeons one, and tower, guard war and level 801 two.
size_t RewardGroups(const Migong& level) { return Split(level.BossReward, '#').size(); }
// Boxes need a check of their own, because IsGrantable refuses them.
bool HoldsBoxes(const Migong& level) {
  const std::vector<RewardEntry> rewards = ParseRewardList(level.BossReward);
  return !rewards.empty() && Each(rewards, [](const RewardEntry& box) {
    return box.type == RewardType::Box && Tables().GetBoxDataById(box.id);
  });
}

void CheckBoss(const Migong& level) {
  // The boss is "id+factor", and only the first entry is read.
  const auto boss = Entries(level.BossLib, "+", 2).at(0);
  MUST(IsCreature(boss[0]) && boss[1] > 0);
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(boss[0]);
  // A captain is the boss of a campaign level that does not close its chapter. He may have any id
  // of the right rank, while the other bosses up to type 6 need one that ends in 7, 8 or 9, such
  // as 3008, and a splash talk.
  const bool isCaptain = level.LevelType == 0 && level.DiffcultId != kLevelsPerChapter;
  if (level.LevelType <= 6) MUST(row->BuDuiLv == 2 && (isCaptain || (row->ID % 10 >= 7 && row->SplashTalk != "0")));
  if (level.BossMonster == "0") return;
  double groups = 0;
  // The third number of each escort counts groups: entries with 3 and 4 make 7, which is within
  // the 8 allowed. The fourth is a factor and may be 0 here, which the tower asks for.
  for (const auto& escort : Entries(level.BossMonster, "+", 4)) {
    MUST(IsCreature(escort[0]) && escort[1] >= 1 && escort[2] >= 1 && escort[3] >= 0);
    groups += escort[2];
  }
  MUST(groups <= 8);
}

// They live longer for it, so that a fight lasts.
int AttackPercentOf(const Migong& level) { return 15 + (level.Nandu - 1) / kLevelsPerChapter; }

// Campaign and dungeons
void CheckYears(const Migong& level) {
  const std::vector<int> years = ParseInts(level.LevelSequence, '|');
  MUST(In(years.size(), 5, 14));
  MUST(Each(years, [](int year) { return OneOf(year, {1, 5, 6, 11, 12, 21, 22, 23, 24, 25, 51}); }));
  MUST(!OneOf(years.at(0), {kEventYear, kChoiceYear}));
  // The right side is 1 or 0, so a boss year comes once at the end or not at all.
  MUST(std::ranges::count(years, kBossYear) == (years.back() == kBossYear));
  // Only an ordinary year brings a free card. The first level has hints in their place.
  const auto cardsBy = [&](size_t year) { return std::ranges::count(years | std::views::take(year), kOrdinaryYear); };
  // At least two of the first four years are ordinary, and three of the first seven if the run is
  // that long.
  MUST(level.MiGongID == 11 || (cardsBy(4) >= 2 && (years.size() < 7 || cardsBy(7) >= 3)));
  if (years.back() == kBossYear) {
    CheckBoss(level);
    // These factors are their whole strength: the year and the level's difficulty do not raise it further.
    const double ofTheYear = (1 + 0.2 * (std::ssize(years) - 1)) * level.Difficult;
    const double boss = Entries(level.BossLib, "+", 2)[0][1];
    // Unlike in CheckBoss, a "0" for no escort does not pass here, since Entries wants four
    // numbers.
    for (const auto& escort : Entries(level.BossMonster, "+", 4)) {
      // Ten years at a Difficult of 2 give (1 + 0.2 * 9) * 2 = 5.6, so an escort's factor may lie
      // between 4.76 and 15.68. With an escort at 6, the boss has to lie between 11.7 and 14.7.
      MUST(In(escort[3] / ofTheYear, 0.85, 2.8) && In(boss / escort[3], 1.95, 2.45));
    }
  }
  const auto lib = Entries(level.TroopLib, "#", 4).at(0);
  const double pool = lib[0], tier = lib[1], spread = lib[2];
  // WeightOf reads the pools at pool - spread, pool and pool + spread, so both ends have to exist:
  // 3 with a spread of 2 means pools 1, 3 and 5.
  MUST(pool - spread >= 1 && pool + spread <= 7 && In(tier, 0, 2) && lib[3] == 0);
}

void CheckStars(const Migong& level) {
  const auto goals = Split(level.ThreeStar, '#');
  MUST(goals.size() == 2 && goals[0] != goals[1]);
  int poolGoals = 0;
  for (const std::string& text : goals) {
    const std::vector<int> goal = ParseInts(text, '*');
    // Goals 1, 2 and 5 carry an amount, as in "5*3"; the others from 3 to 9 stand alone. The first
    // branch takes 5 before the range can.
    MUST(OneOf(goal.at(0), {1, 2, 5}) ? goal.size() == 2 && goal[1] > 0 : In(goal[0], 3, 9) && goal.size() == 1);
    poolGoals += goal.at(0) >= 6;
  }
  MUST(poolGoals < 2);  // a run begins with one pool
}

void CheckCampaign(const Migong& level) {
  // Level 34 is the fourth of chapter 3.
  const int chapter = level.MiGongID / 10, place = level.MiGongID % 10;
  MUST(level.LevelType == 0 && level.ChaptersId == chapter && level.DiffcultId == place);
  // The ids leave a gap between chapters: 34 leads to 35, but 36 leads to 3 * 10 + 11 = 41.
  MUST(level.NextLevel == (place == kLevelsPerChapter ? chapter * 10 + 11 : level.MiGongID + 1));
  MUST(level.Nandu == (chapter - 1) * kLevelsPerChapter + place);
  // An equality, so a boss at the end of an early level is as wrong as a missing one later.
  MUST(level.LevelSequence.ends_with("|51") == (chapter >= kFirstChapterOfCaptains || place == kLevelsPerChapter));
  MUST(level.ChildLevelName == fmt::format("{}-{}", chapter, place));
  // The division in AttackPercentOf drops the remainder, so a chapter shares one percentage: 15 in
  // the first, and 16 from level 21 on, whose Nandu is 7.
  MUST(level.StartCoin == 30 && level.Exp > 0 && level.DiffXiShu == AttackPercentOf(level));
  MUST(chapter == 1 || std::ranges::count(ParseInts(level.LevelSequence, '|'), kShopYear) == 1);
  CheckYears(level);
  CheckStars(level);
  MUST(RewardGroups(level) == 3 && Each(Split(level.BossReward, '#'), IsGrantable));
  // The hub's card shows the drop of the id before the next level's, which is never a chapter's last.
  const RewardType drop = LastOfFirstWin(level).type;
  MUST(place != kLevelsPerChapter || (drop != RewardType::Troop && drop != RewardType::Skill));
}

void CheckDungeon(const Migong& level) {
  // Level 405 has type 3 and difficulty 5; its Nandu is then 5 + 4 * 5 = 25, and its attack 15 +
  // 24 / 6 = 19 percent.
  MUST(level.LevelType == level.MiGongID / 100 - 1 && level.DiffcultId == level.MiGongID % 100);
  MUST(level.NextLevel == level.MiGongID + 1 && level.ChildLevelName == fmt::format("Lv{}", level.DiffcultId));
  MUST(level.Nandu == 5 + 4 * level.DiffcultId && level.DiffXiShu == AttackPercentOf(level));
  CheckYears(level);
  // CheckYears accepts a run with or without a boss; here he is tied to every fifth level.
  MUST(level.LevelSequence.ends_with("|51") == (level.DiffcultId % 5 == 0));
  MUST(RewardGroups(level) == 1);
  const std::vector<RewardEntry> rewards = ParseRewardList(level.BossReward);
  // Type 6, the levels from 701, pays in boxes; the other dungeons pay exactly one item entry.
  if (level.LevelType != 6) {
    return MUST(IsGrantable(level.BossReward) && rewards.size() == 1 && rewards[0].type == RewardType::Item);
  }
  MUST(HoldsBoxes(level));
}

// Tower and guard war
void CheckEndless(const Migong& level) {
  MUST(level.LevelType == level.MiGongID / 100 - 1 && level.NextLevel == level.MiGongID + 1);
  double bound = 0;
  for (const auto& stage : Entries(level.TroopLib, "#", 4)) {
    // The exchange hands out the bound of the stage before and stores this one, so the bounds must
    // rise strictly from above 0. MUST evaluates its condition once, which keeps this step from
    // happening twice.
    MUST(stage[0] > std::exchange(bound, stage[0]) && In(stage[1], 1, 8) && stage[2] > 0);
  }
  // The loop leaves the last and highest bound, so the stages reach as far as the level's own
  // number.
  MUST(bound >= level.DiffcultId);
  // So few come at first that each of them has to be strong, or nobody of the player's falls.
  MUST(TowerEnemyConfigOf(level, 1)->difficulty > TowerEnemyConfigOf(level, 7)->difficulty);
  CheckBoss(level);
  MUST(RewardGroups(level) == 2 && Each(Split(level.BossReward, '#'), IsGrantable));
  // What follows holds for the tower alone; the guard war may go without finds and give its escort
  // a factor.
  if (level.LevelType != 1) return;
  MUST(level.BoxAndMonsterReward != "0");
  // His escort grows with the years.
  MUST(Each(Entries(level.BossMonster, "+", 4), [](const auto& escort) { return escort[3] == 0; }));
}

void CheckMachines(const Migong& level) {
  MUST(level.LevelType == 9 && level.DiffcultId == 60 && level.NextLevel == 0);
  // The boss is joined by "*" here, so CheckBoss, which splits at "+", cannot read him.
  MUST(Entries(level.BossLib, "*", 2).size() == 1);
  for (const auto& waves : Entries(level.BossMonster, "#*", 4)) {
    // The second number counts from 7000, so 12 means creature 7012.
    MUST(Tables().GetBaseCreatureDataByID(7000 + waves[1])->Camp == 18 && waves[2] > 0);
  }
  MUST(RewardGroups(level) == 2 && Each(Split(level.BossReward, '#'), IsGrantable));
  // Level 801 uses the sets stored under 1.
  const auto& sets = Tables().GetWuJinPaTaById(level.MiGongID % 100);
  MUST(sets.size() == 20);
  ForRows("BattleWuJinPaTa", sets, [](const BattleWuJinPaTa& set) { MUST(IsSkillList(set.BossSkill)); });
}

void CheckDaily(const Migong& level) {
  const bool paysPieces = level.MiGongID == kTreasureBoss;
  MUST(paysPieces ? HoldsBoxes(level) : IsGrantable(level.BossReward));
  MUST(level.LevelType == (level.MiGongID == kGemBoss ? 8 : paysPieces ? 10 : 7));
  // Types 8 and 10 lie above 6, so CheckBoss does not ask for a boss's rank or talk there.
  if (level.LevelType != 7) return CheckBoss(level);
  MUST(Entries(level.BossMonster, "+", 2).size() == 1 && In(level.BossMonsterNum, 1, 8));
}

TEST_F(Content, EveryLevelHasTheFormsOfItsMode) {
  // The list is exact, so a new level has to be added here, and to the branches below that sort
  // levels by id.
  MUST(HasIds(all.MigongDict,
              {{11, 16},   {21, 26},   {31, 36},   {41, 46},   {51, 56},   {61, 66},   {71, 76},   {81, 86},
               {91, 96},   {101, 106}, {111, 116}, {121, 126}, {201, 203}, {301, 303}, {401, 415}, {501, 515},
               {601, 615}, {701, 715}, {801, 801}, {901, 903}, {931, 931}, {941, 941}, {999, 999}}));
  ForRows("Migong", all.MigongDict, [](const Migong& level) {
    MUST(FindTemplate("Prefabs/GuanQia/" + level.MapName) && In(level.ObstacleId, -1, 3));
    MUST(level.Difficult > 0);
    // A level with a story needs its closing scene, such as "3_6_end" for the last level of
    // chapter 3.
    MUST(level.JuQingType == 0 || FindTemplate(fmt::format("{}_{}_end", level.ChaptersId, level.DiffcultId)));
    MUST(IsSkillList(level.BossSkill));
    MUST(!IsEmptyList(level.FirstSklillLib) && Each(ParseInts(level.FirstSklillLib, ':'), IsSkill));
    // A 0 may stand among the cards, but not among the skills above.
    MUST(Each(ParseInts(level.FirstStratagem, ':'), [](int id) { return id == 0 || IsCard(id); }));
    const int id = level.MiGongID;
    // The order of these branches matters. Once campaign and dungeons have returned, an id below
    // 400 can only be 201 to 303, one below 999 only 901 to 941, and what is left is 999.
    if (id < 200) return CheckCampaign(level);
    // The queries by chapter, and the hub's announcement, do not ask for the mode.
    MUST(level.ChaptersId == 0 && !IsAnnounced(LastOfFirstWin(level)));
    if (In(id, 401, 715)) return CheckDungeon(level);
    // The two boss levels of the daily group may choose their percentage; the tower has 60 and the
    // rest 100.
    MUST(OneOf(id, {kGemBoss, kTreasureBoss}) || level.DiffXiShu == (level.LevelType == 1 ? 60 : 100));
    MUST(level.LevelSequence == "1");
    if (id < 400) return CheckEndless(level);
    if (id == 801) return CheckMachines(level);
    if (id < 999) return CheckDaily(level);
    MUST(level.LevelType == 99);
  });
}

TEST_F(Content, TheCampaignBeginsAndEndsAsTheRulesExpect) {
  const Rec<Migong> first = Tables().GetMigongDataById(11);
  // None of these years is an ordinary one, which is why CheckYears lets level 11 off its count of
  // cards.
  MUST(first->LevelSequence == "21|22|23|24|25" && first->ObstacleId == -1);
  MUST(LastOfFirstWin(*first) == RewardEntry{RewardType::Troop, 1002, 1});
  // The arena drill is played on it, and stores the board in the tenth year.
  MUST(ParseInts(Tables().GetMigongDataById(16)->LevelSequence, '|').size() >= 10);
  // Else the last level would pay its first win for ever.
  MUST(Tables().GetGlobalByID(1015)->Value1 > Tables().GetMigongByCHapterId(kChapters, kLevelsPerChapter)->NextLevel);
  for (int chapter = 1; chapter <= kChapters; ++chapter) {
    InRow("Migong", fmt::format("chapter {}", chapter), [&] {
      std::set<int> announced;
      for (int place = 1; place <= kLevelsPerChapter; ++place) {
        if (IsAnnounced(LastOfFirstWin(*Tables().GetMigongByCHapterId(chapter, place)))) announced.insert(place);
      }
      // Two of the first five places in each chapter end their first win with a skill or a troop.
      MUST(announced.size() == 2 && !announced.contains(kLevelsPerChapter));
    });
  }
}

TEST_F(Content, TheCampaignKeepsBringingSomethingNew) {
  // Starts at 0, which no boss with an id from 1000 up can match, so the first chapter passes.
  int lastBossRace = 0;
  std::set<std::string> lands;
  ForRows("Migong", all.MigongDict, [&](const Migong& level) {
    // Stands before the returns, so the maps of the other modes count too.
    lands.insert(level.MapName);
    if (level.MiGongID < 13) {
      MUST(Each(ParseInts(level.LevelSequence, '|'),
                [](int year) { return !OneOf(year, {kEventYear, kChoiceYear, 11}); }));
    }
    if (level.LevelType != 0 || level.DiffcultId != kLevelsPerChapter) return;
    // The thousands of the id are the race: 3008 belongs to 3.
    const int race = ParseInt(Split(level.BossLib, '+')[0]) / 1000;
    // Compares with the chapter before and stores this one, so a race may come back later, but not
    // twice running. This relies on the rows coming in the order of their ids.
    MUST(race != std::exchange(lastBossRace, race));
  });
  MUST(lands.size() == 8);  // all that there are
  // The counterpart of the rule for levels 11 and 12: all three kinds have to appear in level 15.
  const std::vector<int> introduced = ParseInts(Tables().GetMigongDataById(15)->LevelSequence, '|');
  for (const int year : {kEventYear, kChoiceYear, 11}) MUST(std::ranges::count(introduced, year) > 0);
  for (int chapter = 1; chapter <= 10; ++chapter) {
    InRow("Creature", fmt::format("LockLv {}", chapter), [&] {
      MUST(std::ranges::any_of(Tables().GetHeroDataList(), [&](const auto& hero) { return hero->LockLv == chapter; }));
    });
  }
}

// The logarithm of the strength that a level asks for, by the measured formula of docs/balance.md.
double WeightOf(const Migong& level) {
  const auto lib = Entries(level.TroopLib, "#", 4).at(0);
  const auto pools = Tables().GetMonsPollDict();
  double troops = 0;
  for (const int step : {-1, 0, 1}) {
    const std::vector<int>& pool = pools.at(lib[0] + step * lib[2]);
    for (const int id : pool) {
      // Each tier lies 100 ids higher, so troop 1002 at tier 2 is read from row 1202.
      const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(id + 100 * lib[1]);
      // Half the logarithm of the product is that of the geometric mean of health and attack.
      // Dividing by the size of the pool and by 3 lets each pool count the same, however many
      // troops it holds.
      troops += std::log(troop->HP * troop->Atk) / 2 / pool.size() / 3;
    }
  }
  // Factors become sums here, so the difference of two weights is the logarithm of a ratio. One
  // more year adds 0.065, or about 6.7 percent.
  return std::log(level.Difficult) + 0.6 * std::log(level.DiffXiShu) + troops +
         0.065 * ParseInts(level.LevelSequence, '|').size();
}

TEST_F(Content, EachLevelAsksALittleMoreThanTheOneBefore) {
  ForRows("Migong", all.MigongDict, [](const Migong& level) {
    const Rec<Migong> next = Tables().GetMigongDataById(level.NextLevel);
    // The exponent turns the difference back into a ratio: the next level may ask for the same
    // strength or up to 15 percent more. The last level has no next row and is skipped.
    if (level.LevelType == 0 && next) MUST(In(std::exp(WeightOf(*next) - WeightOf(level)), 1.0, 1.15));
  });
}

TEST_F(Content, WhatCanBeWonAgainPaysLessThanItsEnergyCosts) {
  ForRows("Migong", all.MigongDict, [](const Migong& level) {
    if (level.MiGongID > 900) return;  // their result screen has rules of its own
    // Where there are two groups the repeated win is the second; with one or three it is the
    // first.
    const std::string repeated = RewardGroup(level.BossReward, RewardGroups(level) == 2 ? 1 : 0);
    MUST(AmountIn(repeated, kGems) <= 10 && AmountIn(repeated, kEnergy) == 0);
    // A hero who is won twice pays his price in gems.
    MUST(Each(ParseRewardList(repeated), [](const RewardEntry& reward) { return reward.type != RewardType::Hero; }));
  });
}

// Only in the tower does the player keep them; elsewhere they are gold of the run.
TEST_F(Content, TheFindsOfAFloorStaySmall) {
  constexpr int kMostGold = 1500, kMostGems = 20;
  constexpr int kMostFindsOnAFloor = 8;
  constexpr double kLuckiestRoll = 1.2;
  ForRows("Migong", all.MigongDict, [&](const Migong& level) {
    if (level.BoxAndMonsterReward == "0") return;
    const bool isTower = level.LevelType == 1;
    for (const std::string& text : Split(level.BoxAndMonsterReward, '|')) {
      using enum PickupType;
      const PickupEntry find = ParsePickupEntry(text);
      // The worst floor has eight finds, each rolled highest and then cut to a whole number.
      // Crystals of 2 give 8 * 2 = 16 and pass; crystals of 3 give 8 * 3 = 24 and break the limit
      // of 20.
      const int most = kMostFindsOnAFloor * Truncate(find.amount * kLuckiestRoll);
      MUST(find.weight > 0 && find.amount > 0 && (isTower || find.type == Stones));
      // Only coins and crystals have a limit; a type that is not named here fails.
      MUST(find.type == Coins      ? most <= kMostGold
           : find.type == Crystals ? most <= kMostGems
                                   : find.type == Stones || find.type == Equipment || find.type == Troop);
    }
  });
}

TEST_F(Content, TheTrainingGroundKnowsEveryProgressAndNeverYieldsLess) {
  ForRows("Migong", all.MigongDict, [](const Migong& level) {
    if (level.LevelType != 0) return;
    const auto now = Tables().GetXunlianchangDataByID(level.MiGongID);
    // The last level, 126, names 131 as its next, so this table needs one row more than there are
    // campaign levels.
    const auto next = Tables().GetXunlianchangDataByID(level.NextLevel);
    MUST(now->Money > 0 && now->ExpReward > 0 && next->Money > now->Money && next->ExpReward > now->ExpReward);
    // Gems and equipment may stay level from one row to the next, while money and experience have
    // to rise.
    MUST(In(now->Gem, 1, next->Gem) && next->Gem <= 4);
    MUST(In(now->EquipLevel, 1, next->EquipLevel) && next->EquipLevel <= 50);
  });
}

TEST_F(Content, CardsAndKindsOfYearsAreAllThere) {
  MUST(HasIds(all.StratagemDict, {{1, 12}}));
  ForRows("Stratagem", all.StratagemDict, [](const Stratagem& card) {
    // Three cards in a row share a pool: 1 to 3 are in pool 1, and 10 to 12 in pool 4.
    MUST(card.PoolId == (card.StaId + 2) / 3 && In(card.Kind, 3, 4) && In(card.Qa, 2, 4) && card.Price > 0);
    const auto numbersWith = [&](double value) {
      std::vector<double> numbers = NumbersIn(card.CardValue2);
      numbers.push_back(value);
      return numbers;
    };
    // Both texts may show the numbers of CardValue2, but each only its own single value besides.
    MUST(ShowsOnly(card.Detail, numbersWith(card.CardValue1)) && ShowsOnly(card.Detail1, numbersWith(card.CardValue3)));
  });
  // Cards 11 and 12 keep creature ids in their values, so these have to name rows.
  MUST(IsCreature(Tables().GetStratagem(11)->CardValue3));
  MUST(Each(ParseInts(Tables().GetStratagem(12)->CardValue2, '|'), IsCreature));
  for (const int id : {1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12,  14,  15,  16,
                       17, 18, 19, 20, 21, 22, 23, 24, 25, 51, 99, 105, 106, 122, 124}) {
    InRow("Migongzhanshi", std::to_string(id), [&] { MUST(Tables().GetMigongZhanShiDataById(id)->Explain != "0"); });
  }
}

// "type*value*..."
bool IsEffect(const std::string& text) {
  const auto tokens = Split(text, '*');
  // A missing token throws in at(), which MUST reports as a broken rule.
  const auto whole = [&](size_t i) { return ParseInt(tokens.at(i)); };
  const auto endsInFactor = [&] { return tokens.size() == 3 && ParseFloat(tokens[2]) > 0; };
  switch (whole(0)) {
    case 1: return tokens.size() == 2 && whole(1) != 0;
    case 2:
      // With two tokens the second is a small number; with three, the last is the id of a card, a
      // skill or a creature.
      return tokens.size() == 2 ? In(whole(1), -9, 9) : IsCard(whole(2)) || IsSkill(whole(2)) || IsCreature(whole(2));
    case 3: return whole(1) >= 0 && In(whole(2), 0, 1) && In(whole(3), 1, 5) && In(ParseFloat(tokens.at(4)), -0.9, 1);
    // An effect such as "4*1&3*1.5" names steps 1 and 3 and ends in a factor.
    case 4: return endsInFactor() && Each(ParseInts(tokens[1], '&'), [](int step) { return In(step, 1, 3); });
    case 5: return endsInFactor() && IsCreature(whole(1));
    case 6: return tokens.size() == 2 && In(whole(1), -2, 2);
    default: return false;
  }
}

// Those of all its outcomes.
std::vector<std::string> EffectsOf(const RougeEvent& choice) {
  // A choice without effects gives an empty list, which passes every check made with Each.
  if (choice.CardValue == "0") return {};
  std::vector<std::string> outcomes = Split(choice.CardValue, '|');
  // A leading 0 marks a gamble: "0*50*50|1*30|1*-30" loses its first part and leaves "1*30" and
  // "1*-30". The text has to show one outcome in square brackets and then the other in round ones.
  if (choice.CardValue.starts_with('0')) {
    MUST(outcomes.size() == 3 && outcomes[0] == "0*50*50");  // as the halves of the wheel
    MUST(Contains(choice.Detail, "[") && choice.Detail.find(']') < choice.Detail.find('(') &&
         Contains(choice.Detail, ")"));
    outcomes.erase(outcomes.begin());
  }
  // An outcome can itself hold several effects joined by "#", so all are put into one text and
  // split again.
  return Split(Join(outcomes, "#"), '#');
}

// Digits stand for amounts, years and percents. What is gained is called by its name.
void CheckChoiceText(const RougeEvent& choice, const std::vector<std::string>& effects) {
  // Gathers what the text may show; the last line then refuses any other number.
  std::vector<double> own;
  for (const std::string& effect : effects) {
    const auto tokens = Split(effect, '*');
    const int type = ParseInt(tokens.at(0));
    const double last = ParseDouble(tokens.back());
    if (type == 2 && tokens.size() == 3) {
      const int id = Truncate(last);
      // Asks in the same order as IsEffect: card, then skill, and a creature if it is neither.
      MUST(Contains(choice.Detail, IsCard(id)    ? Tables().GetStratagem(id)->CardName
                                   : IsSkill(id) ? Tables().GetSkillsLvid(id, 1)->Name
                                                 : Tables().GetBaseCreatureDataByID(id)->Name));
      continue;
    }
    if (type == 5) MUST(Contains(choice.Detail, Tables().GetBaseCreatureDataByID(ParseInt(tokens[1]))->Name));
    // Allowed in the text but not demanded, unlike the amount below.
    if (type == 3) own.push_back(ParseInt(tokens.at(1)));
    // Type 3 turns 0.25 into 25, and types 4 and 5 turn a factor of 0.8 into 20. The sign is
    // dropped because NumbersIn does not read it either.
    const int amount = Round(std::abs(type == 3 ? last * 100 : In(type, 4, 5) ? (last - 1) * 100 : last));
    own.push_back(amount);
    if (amount != 0) MUST(std::ranges::count(NumbersIn(choice.Detail), amount) > 0);
  }
  MUST(ShowsOnly(choice.Detail, own));
}

TEST_F(Content, EveryEventHasThreeChoicesOfWhichOneIsFree) {
  MUST(all.RougeEventPools.size() >= 20);
  std::set<char> usedTypes;
  std::set<int> poolsWithFreeChoice;
  ForRows("RougeEvent", all.RougeEventDict, [&](const RougeEvent& row) {
    const Rows<RougeEvent> pool = Tables().GetRougeEventsByPoolId(row.PoolId);
    // The first row of a pool is the event itself and has no effect; the three others are its
    // choices.
    if (row.StaId == pool[0]->StaId) return MUST(pool.size() == 4 && row.CardValue == "0");
    const std::vector<std::string> effects = EffectsOf(row);
    MUST(Each(effects, IsEffect));
    CheckChoiceText(row, effects);
    // Types are single digits, so the first character is enough.
    for (const std::string& effect : effects) usedTypes.insert(effect[0]);
    // Free means that no effect of type 1 is negative. As EffectsOf lists every outcome, a gamble
    // that can cost something does not count as free.
    if (Each(effects, [](const std::string& effect) { return !effect.starts_with("1*-"); })) {
      poolsWithFreeChoice.insert(row.PoolId);
    }
  });
  // Only after the loop over all rows is it known which pools have a free choice.
  for (const auto& [id, pool] : all.RougeEventPools) {
    InRow("RougeEvent", fmt::format("pool {}", id), [&] { MUST(poolsWithFreeChoice.contains(id)); });
  }
  // IsEffect knows six types, and each has to occur somewhere.
  MUST(usedTypes.size() == 6);
}

}  // namespace
}  // namespace ember
