// The tables of heroes, troops, skills and equipment agree with each other and with what the rules take for granted.
#include <array>
#include <map>
#include <numeric>
#include <set>

#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_window.h"
#include "tests/game/data/content_check.h"

namespace ember {
namespace {

// Indexed by race, the thousands digit of a troop's ID. Races start at 1, so entry 0 just fills
// the gap, and race 7 breaks the run: its camp is 18, not 17.
constexpr int kCampOfRace[] = {0, 11, 12, 13, 14, 15, 16, 18};

Rec<Creature> Unit(int id) { return Tables().GetBaseCreatureDataByID(id); }
// Reads the row of level 1. A check made through this helper says nothing about higher levels,
// except for name and icon, which a test below holds equal across all levels of a skill.
Rec<Skills> Skill(int id) { return Tables().GetSkillsLvid(id, 1); }

// Each level adds this share of the base values.
bool GrowsBy(const Creature& unit, double share) {
  // The growth may miss the share by 15 percent either way: a base of 1000 with a share of 0.06
  // allows 51 to 69. A base of 0 demands a growth of 0.
  const auto fits = [&](int base, float growth) { return In(growth, base * share * 0.85, base * share * 1.15); };
  return fits(unit.HP, unit.UpHP) && fits(unit.Atk, unit.UpAtk) && fits(unit.Def, unit.UpDef) &&
         fits(unit.Ap, unit.UpAp);
}

void CheckHero(const Creature& hero) {
  MUST(GrowsBy(hero, 0.06));
  // A hero of lower quality may not unlock later than a better one. If this hero has quality 3 and
  // LockLv 2, a quality 2 hero with LockLv 4 fails the row; heroes of equal quality are free to
  // differ.
  MUST(Each(Tables().GetHeroDataList(), [&](const Rec<Creature>& other) {
    return other->Quality >= hero.Quality || other->LockLv <= hero.LockLv;
  }));
  MUST(In(hero.Camp, 1, 3) && hero.IsUse == 1);
  MUST(In(hero.Quality, 2, 5) && In(hero.LockLv, 0, 10));
  MUST(In(hero.Shop, 500, 5000));
  MUST(hero.Leader > 0 && hero.SplashTalk != "0");
  // Parsing the text and writing it back must give the same text, so the table has to hold the
  // exact form that the model itself would write.
  const std::vector<SkillEntry> slots = ParseSkillSlots(hero.Skill);
  MUST(slots.size() == 9 && SkillListText(slots) == hero.Skill);
  // Slots 0, 2, 4, 6 and 8 carry the hero's own skills, which belong to no pool. The first starts
  // at level 1, the others at level 0.
  for (size_t i = 0; i < slots.size(); i += 2) {
    MUST(Skill(slots[i].id)->PoolKind == 0 && slots[i].level == (i == 0 ? 1 : 0));
  }
  // The slots between them hold no skill yet: slot 1 has id 0, while 3, 5 and 7 have -1. The
  // player tests put a book into slot 1 of a starting hero.
  for (size_t i = 1; i < slots.size(); i += 2) MUST(slots[i] == SkillEntry{i == 1 ? 0 : -1, 0});
}

void CheckTroop(const Creature& troop) {
  // The ID encodes the scheme: 3204 is race 3, tier 2, kind 4. The checks below derive the other
  // columns from these three numbers, so a renumbered troop has to change along with them.
  const int race = troop.ID / 1000, tier = troop.ID / 100 % 10, kind = troop.ID % 100;
  MUST(troop.Camp == kCampOfRace[race] && troop.BuDuiLv == tier && troop.IsUse == (tier == 0));
  // The nine kinds form three pools of three, with qualities 2, 3 and 4 in each. Kind 5 gives pool
  // (5 + 2) / 3 = 2 and quality 2 + 4 % 3 = 3.
  MUST(troop.GachaPool == (kind + 2) / 3 && troop.Quality == 2 + (kind - 1) % 3);
  MUST(In(troop.Persent, 3, 20) && troop.Leader == (troop.Quality == 4 ? 7 : 6));
  MUST(In(troop.UpLeader, 2, 5) && In(troop.Shop, 20, 80) && In(troop.CSize, 0.89, 1.31));
  MUST(troop.Icon.ends_with(fmt::format("_Lv{}", tier)));
  MUST(IsSkillList(troop.Skill) && ParseSkillList(troop.Skill).size() <= 8);
  MUST(GrowsBy(troop, 0.08));
  // Above quality 2 the previous ID is the next lower quality of the same pool, so a better troop
  // must have a strictly smaller Persent than the one before it.
  if (troop.Quality > 2) MUST(troop.Persent < Unit(troop.ID - 1)->Persent);
  // Strength is hit points times attack, as a ratio to another unit. The leading 1.0 makes the
  // whole chain floating point; whole numbers would cut the ratio and could overflow in the
  // product. 1200 HP with 60 attack against 1000 with 50 gives 1.44.
  const auto worthAgainst = [&](int id) { return 1.0 * troop.HP * troop.Atk / Unit(id)->HP / Unit(id)->Atk; };
  // The same kind one tier lower is 100 IDs back. Tier 0 has nothing below it, hence the guard.
  if (tier > 0) MUST(In(worthAgainst(troop.ID - 100), 1.25, 1.55));
  if (kind > 1) MUST(In(worthAgainst(troop.ID - 1), 1.05, 1.25));
  // Dropping the race and adding 1000 finds the same tier and kind in race 1: 3204 is measured
  // against 1204. Race 1 is measured against itself and passes with a ratio of about 1.
  MUST(In(worthAgainst(1000 + troop.ID % 1000), 0.85, 1.15));  // races differ by character alone
}

TEST_F(Content, HeroesAndTroopsFollowTheirSchemes) {
  for (int id = 101; id <= 122; ++id) InRow("Creature", std::to_string(id), [&] { CheckHero(*Unit(id)); });
  for (int race = 1; race <= 7; ++race) {
    int flyers = 0;
    for (int place = 0; place < 27; ++place) {
      // Walks the 27 troops of a race tier by tier. Place 13 is tier 1 and kind 5, so race 3 gives
      // 3105.
      const int id = race * 1000 + place / 9 * 100 + place % 9 + 1;
      InRow("Creature", std::to_string(id), [&] {
        CheckTroop(*Unit(id));
        flyers += Unit(id)->FlyOrLand;
      });
    }
    // Counted over all three tiers together, so three rows of a race may fly, and none of race 7.
    EXPECT_EQ(flyers, race == 7 ? 0 : 3) << "race " << race;
  }
  ForRows("Creature", all.allBaseCreatureDataDict, [](const Creature& unit) {
    // BaseType 2 needs a short range and BaseType 1 a long one. A third type fails through the
    // second branch, whatever its range is.
    MUST(unit.BaseType == 2 ? In(unit.Range, 120, 300) : unit.BaseType == 1 && In(unit.Range, 600, 1000));
    MUST(unit.HP > 0 && unit.Atk >= 20 && unit.AtkCd > 0);
    MUST(unit.ID < 8000 || (unit.IsUse == 0 && IsSkillList(unit.Skill)));
  });
}

TEST_F(Content, UnitsThatTheRulesNameAreWhatTheyExpect) {
  // The player tests find both of these heroes in a fresh account, so neither may wait for a
  // level.
  for (const int id : {101, 102}) MUST(Unit(id)->Quality == 2 && Unit(id)->LockLv == 0);
  // A second hero with this icon would make a search by icon ambiguous, and none would leave it
  // empty. Both fail the count.
  MUST(RecordsWhere(Tables().GetHeroDataList(), [](const Creature& hero) { return hero.Icon == "Dracula"; }).size() ==
       1);
  // The cards' texts name these four.
  MUST(Unit(6001)->Name == "骷髅兵" && Unit(6005)->Name == "吸血鬼");
  MUST(Unit(6006)->Name == "巫妖" && Unit(6008)->Name == "骨龙");
  // Skill 568 names this unit in its BuffBase, which a test on skills checks from the other side.
  MUST(Contains(Unit(8001)->Icon, "DemonWarrior"));
  MUST(Unit(9001)->Camp == 22 && Unit(9001)->Move == 0);
}

TEST_F(Content, TheScreensOfTheArmyFindWhatTheyTakeForGranted) {
  // Rows above level 1 are skipped. A skill that belongs to a pool must not count as innate, or
  // the two groups would overlap.
  ForSkillLevels([](const Skills& skill) { MUST(skill.Level > 1 || skill.PoolKind == 0 || !IsInnate(skill.ID)); });
  ForRows("Creature", Tables().GetTroopsCreatureList(), [](const Creature& troop) { MUST(troop.Leader > 0); });
  ForRows("Stratagem", all.StratagemDict,
          [](const Stratagem& card) { MUST(Tables().GetStratagemsByPoolId(card.PoolId).size() <= 3); });
}

TEST_F(Content, GrowthHasNoGapsAndNeverGetsCheaper) {
  for (const auto& [name, table] : {std::pair("EXP", &all.EXPDict), std::pair("PlayerEXP", &all.PlayerEXPDict)}) {
    MUST(HasIds(*table, {{1, 70}}));
    int before = 1;
    // The exchange hands back the previous row's value while storing this one, so rows must arrive
    // in ascending order. 100, 100, 150 passes; 100, 90 fails. Starting from 1 also rules out a
    // first row that costs nothing.
    ForRows(name, *table, [&](const EXP& row) { MUST(row.Exp >= std::exchange(before, row.Exp)); });
  }
  // The count works together with the lookup below. That lookup has to return the very row being
  // visited, so two rows with the same level and pool cannot both pass. 33 distinct pairs out of
  // 33 possible ones leave no gap.
  MUST(all.CreatureUpDict.size() == 3 * 11);
  ForRows("CreatureUp", all.CreatureUpDict, [](const CreatureUp& row) {
    // A row for level 12 would show the arrow at the top level.
    MUST(In(row.Level, 1, 11) && In(row.Pool, 1, 3) && &*Tables().GetCreatureUpData(row.Level, row.Pool) == &row);
    // Pointers to the two price methods let the same comparisons run for both costs.
    for (const auto cost : {&AllConfigController::GetTroopsUpNum, &AllConfigController::GetTroopsUpGold}) {
      for (int quality = 2; quality <= 5; ++quality) {
        // Level 1 has no level before it and is compared with 1 instead, so the first upgrade
        // cannot be free.
        const int before = row.Level == 1 ? 1 : (Tables().*cost)(quality, row.Level - 1, row.Pool);
        const int price = (Tables().*cost)(quality, row.Level, row.Pool);
        MUST(price >= before);
        if (row.Pool > 1) MUST(price >= (Tables().*cost)(quality, row.Level, row.Pool - 1));
        if (quality > 2) MUST(price >= (Tables().*cost)(quality - 1, row.Level, row.Pool));
      }
    }
  });
}

// Pools 1 to 3 are the cards that bonds are built from. Pool 4 and the skills without a pool, kind
// 0, do not count.
bool IsSkillCard(const Skills& skill) { return In(skill.PoolKind, 1, 3); }

void CheckSkillPool(const Skills& skill) {
  // Splits the skills into three groups: cards, the pool 4 range from 301 to 349, and the rest.
  // Each early return ends the function, so the checks at the end apply to the second group alone.
  if (IsSkillCard(skill)) return MUST(In(skill.ID, 101, 299) && In(skill.Quality, 2, 4));
  // Any lower quality could be drawn as a book.
  if (!In(skill.ID, 301, 349)) return MUST(skill.PoolKind == 0 && In(skill.Quality, 5, 6));
  MUST(skill.PoolKind == 4 && In(skill.Quality, 2, 4) && skill.BuffID == 20);
  MUST(In(skill.BuffBase, 1, 9) || IsCreature(skill.BuffBase));
}

// Some effects read their numbers as ids or counts.
void CheckSkillNumbers(const Skills& skill) {
  // Skills are picked by icon, not by ID, so a new skill that reuses one of these icons comes
  // under the same limits.
  const auto is = [&](std::string_view icons) { return OneOf(skill.Icon, icons); };
  if (is("Zhaohuanshitouren Zhaohuanjianta ZhaohuanGuLong Zhaohuanguangxian Guizhiqiyue Zhaohuantianshi")) {
    MUST(IsCreature(skill.SkillFactor));
  }
  if (is("Zhaohuanshu GaoJiZhaohuanshu")) MUST(In(skill.SkillFactor, 1, 8));
  if (is("Heizhixuqu")) MUST(IsCreature(skill.SkillBase));
  if (is("Zhaohuandashi Gulonghun")) MUST(In(skill.SkillBase, 1, 2));
  if (is("Jinjiwenshu")) MUST(OneOf(skill.SkillBase, {100, 200}));
  if (is("dazhaohuanshi")) MUST(In(skill.SkillBase, 1, 4));
  // The two literals are joined into one list. The space at the end of the first keeps its last
  // name apart from the first name of the second.
  if (is("Zhaohuanqiyue Jingshenli Tanshegongji TanSheXiShou SanShe Chuangyuezhe Chipin xingzhe BuDuiYiSu Qianggong "
         "BuDuiSheCheng ChongJiPao sheshouzhihun")) {
    MUST(In(skill.SkillBase, 1, 3));
  }
  if (is("SanXianGongJi")) MUST(skill.SkillBase == 1);
  if (is("Fenlie Tianshizhili FuYouZhiXin")) MUST(In(skill.SkillFactor, 1, 4));
  if (is("Shikongmofa Xueguo Zhihuiyu FaShuZhiYue")) MUST(In(skill.SkillBase, 1, 5));
  // Whole tens: anything below 20 does nothing.
  if (is("Chuanci Nvwang ShengZheHuiGui Yongzhe Wujuqiangzhe KeZhiJingYing")) MUST(skill.SkillBase >= 20);
  if (is("Jingshenli")) MUST(In(skill.SkillFactor, 1, 3));
  // A buff for friends would also heal them.
  if (skill.UseKind != 2 && skill.ImpactType == 0 && skill.BuffID != 0) MUST(skill.SkillBase + skill.SkillFactor == 0);
  // These skills must name a troop of the lowest tier: 3004 would do, 3104 would not.
  if (In(skill.ID, 701, 720)) MUST(Unit(skill.SkillFactor)->BuDuiLv == 0);
}

TEST_F(Content, SkillsHaveTheirLevelsInOrderAndNumbersThatTheirEffectCanUse) {
  int nextLevel = 1;
  ForSkillLevels([&](const Skills& skill) {
    const int levels = static_cast<int>(Tables().GetSkillIDList(skill.ID).size());
    MUST(skill.Level == nextLevel && skill.MaxLv == levels && OneOf(levels, {1, 3, 5}));
    // Wraps round after the last level: with three rows the expected level runs 1, 2, 3 and then 1
    // for the next skill. A missing, doubled or misplaced row breaks the sequence.
    nextLevel = nextLevel % levels + 1;
    MUST(skill.Name == Skill(skill.ID)->Name && skill.Icon == Skill(skill.ID)->Icon);
    MUST(In(skill.UseKind, 1, 3) && In(skill.LimitUnit, 0, 2) && In(skill.MagicSys, 0, 6));
    MUST(In(skill.BuffID, 0, 32) && In(skill.BuffHitChance, 0, 100));
    CheckSkillPool(skill);
    CheckSkillNumbers(skill);
  });
}

bool HasEffect(const Skills& skill) {
  // The rules look for these three by their ids.
  if (OneOf(skill.ID, {kKnowledgeSkill, kCompanionSkill, kTimeBackSkill})) return true;
  // So does the card battle for this one, by its icon.
  if (skill.Icon == "JinZhanShengMing") return true;
  // Passive skills and auras are decided by their own lookups and do not reach the test for a
  // prefab or the numbers of the plain template.
  if (skill.UseKind == 2) return HasPassiveEffect(skill);
  if (skill.UseKind == 3) return HasAuraEffect(skill.Icon);
  if (GetSkillPerfab(skill.Icon)) return true;
  // Chaos magic casts 116 and 503, and bonds and summons are more than their numbers.
  if (OneOf(skill.ID, {116, 503}) || skill.ID > 600) return false;
  // The plain template only harms, heals an area, or buffs.
  const bool hasAmount = skill.SkillBase + skill.SkillFactor > 0 && (skill.ImpactType != 0 || skill.AOERange > 0);
  // An amount of 50 with neither an impact type nor a range does nothing, and a buff with a hit
  // chance of 0 does not rescue it.
  return hasAmount || (skill.BuffID != 0 && skill.BuffHitChance > 0);
}

TEST_F(Content, EverySkillsIconHasAnEffectAndTogetherTheyAreVaried) {
  std::set<std::string> icons, auras, summons;
  std::set<int> elements;
  ForSkillLevels([&](const Skills& skill) {
    MUST(HasEffect(skill));
    icons.insert(skill.Icon);
    elements.insert(skill.MagicSys);
    if (skill.UseKind == 3) auras.insert(skill.Icon);
    if (skill.ID > 900) summons.insert(skill.Icon);
  });
  // Another test keeps MagicSys between 0 and 6, so seven different values mean that each one
  // occurs.
  MUST(icons.size() >= 60 && elements.size() == 7 && auras.size() >= 3 && summons.size() >= 5);
}

TEST_F(Content, SkillsCostSomethingAndAResetNeverPaysMoreThanThat) {
  int paid = 0;
  ForSkillLevels([&](const Skills& skill) {
    if (skill.Level == 1) paid = 0;
    // At this point `paid` holds the costs of the levels below this one. With costs of 10, 20 and
    // 0, the three rows may repay at most 0, 10 and 30. Adding the row's own cost before this
    // check would let a reset return too much.
    MUST(In(skill.Repay, 0, paid));
    MUST(skill.Level == skill.MaxLv ? skill.LearnCost == 0 : skill.LearnCost > 0);
    MUST(In(skill.BuyPrice, 10, 60));
    paid += skill.LearnCost;
  });
}

TEST_F(Content, EveryPoolOfSkillsHasEveryQualityThatIsRolled) {
  std::map<std::pair<int, int>, int> counts;
  // Adding the comparison counts a skill once, at level 1, however many levels it has.
  ForSkillLevels([&](const Skills& skill) { counts[{skill.PoolKind, skill.Quality}] += skill.Level == 1; });
  for (int pool = 1; pool <= 4; ++pool) {
    // The minimum for qualities 2, 3 and 4 in that order. A pair without skills reads as 0 from
    // the map and fails.
    const auto least = pool < 4 ? std::array{10, 8, 4} : std::array{6, 4, 2};
    InRow("Skills", fmt::format("pool {}", pool), [&] {
      for (int quality = 2; quality <= 4; ++quality) MUST(counts[{pool, quality}] >= least[quality - 2]);
    });
  }
}

TEST_F(Content, SkillsThatTheRulesNameAreWhatTheyExpect) {
  for (const int id : {116, 124, 130, 149, 201, 575}) InRow("Skills", std::to_string(id), [&] { MUST(IsSkill(id)); });
  const std::map<int, std::string_view> icons = {{503, "Yunshitianjiang"}, {527, "Xueshi"},      {538, "Chongsheng"},
                                                 {548, "Tianshizhili"},    {565, "FuYouZhiXin"}, {568, "DiYuShiZhe"},
                                                 {569, "HuiDaoGuoQu"}};
  for (const auto& [id, icon] : icons) InRow("Skills", std::to_string(id), [&] { MUST(Skill(id)->Icon == icon); });
  MUST(Skill(131)->UseKind == 1 && Skill(131)->ImpactType != 0);
  bool hasChainLightning = false;
  ForSkillLevels([&](const Skills& skill) {
    // With a range, every friend in it would revive as many again.
    if (skill.ID == 549) MUST(skill.BuffID == 22 && skill.ImpactType == 0 && skill.AOERange == 0);
    if (skill.ID == 568) MUST(skill.BuffBase == 8001);
    if (skill.ID > 900) MUST(skill.UseKind == 1 && skill.SpawnPlace != 0);
    // The flag gathers over all rows, since one such skill with an ID up to 200 is enough.
    hasChainLightning |= skill.ID <= 200 && skill.Icon == "Liansuoshandian";
  });
  MUST(hasChainLightning);
}

TEST_F(Content, BondsCanBeCompletedAndTheFirstThreeFillADeck) {
  MUST(all.SkillGroupDict.size() == 15);
  std::set<int> dealt;
  ForRows("SkillGroup", all.SkillGroupDict, [&](const SkillGroup& bond) {
    MUST(bond.IsUse == 1 && In(bond.Quality, 3, 5) && In(bond.SkillNum, 3, 4));
    MUST(In(bond.DoSkill, 601, 615) && IsSkill(bond.DoSkill));
    // The lookup must lead back to this bond, so two bonds cannot share a DoSkill. With 15 bonds
    // and the range above, 601 to 615 are each used once.
    MUST(Tables().GetSkillGroupDataByDoSkill(bond.DoSkill)->ID == bond.ID);
    const std::vector<int> children = ParseInts(bond.SkillChild, '+');
    // The set drops repeated children, so a card listed twice does not help to reach six.
    MUST(In(std::set(children.begin(), children.end()).size(), 6, 8));
    MUST(Each(children, [](int id) { return IsSkillCard(*Skill(id)); }));
    dealt.insert(children.begin(), children.end());
  });
  // A card in no bond is never dealt.
  ForSkillLevels([&](const Skills& skill) { MUST(!IsSkillCard(skill) || dealt.contains(skill.ID)); });
  // Bonds may share cards. A set counts a shared card once, so the minimum below is about
  // different cards, not the sum of the lists.
  std::set<int> deck;
  for (const int bond : ParseInts(Tables().GetGlobalByID(1016)->Value2, '+')) {
    for (const int child : ParseInts(Tables().GetSkillGroupDataByDoSkill(bond)->SkillChild, '+')) deck.insert(child);
  }
  MUST(deck.size() >= 15);
}

TEST_F(Content, EverySlotHasPiecesOfEveryQualityWithAttributesThatExist) {
  for (int id = kGems; id <= kRuneStone; ++id) MUST(Tables().GetItemDataDictByID(id)->Type == 0);
  std::map<std::pair<int, int>, int> pieces;
  std::map<int, std::set<int>> slotsOfKind;
  ForRows("Item", all.ItemDict, [&](const Item& item) {
    if (item.ID <= kRuneStone) return;
    // The hundreds of the ID name the slot: 301 must have Type 3.
    MUST(item.Type == item.ID / 100 && In(item.Type, 1, 6) && In(item.Quality, 1, 6));
    ++pieces[{item.Type, item.Quality}];
    const std::vector<int> kinds = ParseInts(item.PowerLimit, '|');
    MUST(std::set(kinds.begin(), kinds.end()).size() >= 3);
    MUST(Each(kinds, [](int kind) { return In(kind, 1, kEquipAddTypes); }));
    for (const int kind : kinds) slotsOfKind[kind].insert(item.Type);
    // Pieces below quality 5 carry no skill, while those of quality 5 and 6 must name one, and
    // each named skill must exist.
    MUST(IsEmptyList(item.EquipSkill) == (item.Quality < 5) && Each(ParseInts(item.EquipSkill, '|'), IsSkill));
  });
  // Six slots times six qualities: the size proves that no pair is missing, the second half that
  // each has at least two pieces.
  MUST(pieces.size() == 6 * 6 && Each(pieces, [](const auto& kind) { return kind.second >= 2; }));
  for (int kind = 1; kind <= kEquipAddTypes; ++kind) {
    MUST(Tables().getEquipRandDataByType(EquipAddType{kind}));
    // Critical damage counts in whole hundreds, and no piece brings as much.
    MUST(slotsOfKind.contains(kind) == (EquipAddType{kind} != EquipAddType::CirtHurt));
  }
  MUST(all.EquipRandDict.contains(1) && all.EquipRandDict.contains(20));
  ForRows("EquipRand", all.EquipRandDict, [&](const EquipRand& row) {
    MUST(row.XiShu > 0 && row.NumValue > 0 && row.Lv10 > 0);
    for (int level = 2; level <= kHighestItemLevel; ++level) {
      MUST(Tables().getEquipRandData(row.RandId, level, 0) >= Tables().getEquipRandData(row.RandId, level - 1, 0));
    }
    using enum EquipAddType;
    // Only these four attributes are capped. Six rolls on a piece, two slots and a value of 8 make
    // 96 and pass; a value of 9 makes 108 and fails.
    if (row.Type != Dodge && row.Type != WuKang && row.Type != ApDef && row.Type != HeroWuliXixue) return;
    // A piece can roll the same attribute six times, and nobody may become untouchable.
    MUST(6 * slotsOfKind[static_cast<int>(row.Type)].size() * Tables().getEquipRandData(row.RandId, 50, 5) < 100);
  });
}

// The full sum is never rolled, so a last weight of 1 would never come up.
bool AreRollableWeights(std::string_view text) {
  std::vector<int> weights = ParseInts(text, '|');
  // Counted before the zeros go, because the limit is on the places in the text, not on the
  // weights that can come up.
  const bool fits = weights.size() <= 6;
  // With the zeros gone, the last element is the last weight that can be drawn: "60|40|0|0" is
  // judged by 40, not by 0.
  std::erase(weights, 0);
  // The sum is tested before back() is called. A list that adds up to 100 cannot be empty, so the
  // order of these conditions matters.
  return fits && std::accumulate(weights.begin(), weights.end(), 0) == 100 && weights.back() >= 2;
}

// A hundred times the mean place, counted from 0, when the weights add up to 100: "50|50" gives 50
// and "0|50|50" gives 150. Zeros have to stay in the list, since they move the later places.
int MeanPlaceInPercent(std::string_view weights) {
  int sum = 0, place = 0;
  for (const int weight : ParseInts(weights, '|')) sum += weight * place++;
  return sum;
}

TEST_F(Content, BoxesHaveWeightsThatCanBeRolledAndTheSmithyOffersThem) {
  MUST(HasIds(all.BoxDict, {{1, 16}, {101, 103}}));
  ForRows("BoxReward", all.BoxDict, [](const BoxReward& box) {
    MUST(AreRollableWeights(box.EquipPercent));
    MUST(AreRollableWeights(box.StarPercent));
    MUST(box.Price > 0);
    // Boxes 1 and 101 have no predecessor, so the lookup comes back empty and the comparison is
    // skipped. Within each of the two runs the mean quality must rise strictly.
    const Rec<BoxReward> worse = Tables().GetBoxDataById(box.BoxId - 1);
    if (worse) MUST(MeanPlaceInPercent(box.EquipPercent) > MeanPlaceInPercent(worse->EquipPercent));
  });
  MUST(HasIds(all.EquipShopDict, {{1, 50}}));
  ForRows("EquipShop", all.EquipShopDict, [](const EquipShop& row) {
    MUST(row.ShopLv == row.ShopId && In(row.BoxLv, 1, 13));
    MUST(row.Box1 == 101 && row.Box2 == 102 && row.Box3 == 103);
  });
}

}  // namespace
}  // namespace ember
