// The rules of skills, on rows of the tests' own.
#include "engine/base/text.h"
#include "engine/object/scene.h"
#include "engine/space/ground.h"
#include "engine/store/json.h"
#include "engine/time/frame.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/units/spawn_player.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

using testing::ElementsAre;

void Pass(float seconds) {
  for (int i = 0; i < std::lround(seconds * 10); ++i) RunFrame(0.1f);
}

// A row of UseKind 2 at level 1, which the other row makers start from and change. What is not set
// here keeps its default, so a test has to set ranges, buffs and the like itself.
Skills Passive(int id, std::string icon, int base, int factor = 0) {
  return {.ID = id, .Icon = std::move(icon), .Level = 1, .UseKind = 2, .SkillFactor = factor, .SkillBase = base};
}

// UseKind 3 with a range of 4. An impact of 0 works on the caster's own side and 1 on the enemies.
// There is no way to pass a factor, so SkillFactor stays 0.
Skills Aura(int id, std::string icon, int base, int impact = 0) {
  Skills row = Passive(id, std::move(icon), base);
  row.UseKind = 3;
  row.AOERange = 4;
  row.ImpactType = impact;
  return row;
}

// Cast at a place, against enemies.
Skills Active(int id, std::string icon, int base, float area = 0, int factor = 0) {
  Skills row = Passive(id, std::move(icon), base, factor);
  // Replaces the UseKind 2 that Passive has set. A test that wants a skill for its own side has to
  // set ImpactType back to 0 afterwards, as the one for "Wudi" does.
  row.UseKind = row.SpawnPlace = row.ImpactType = 1;
  row.AOERange = area;
  row.Cooldown = 10;
  row.BuffDuration = 2;
  return row;
}

// Changes the level and nothing else, so several rows can share an ID and differ only in level and
// base. Unit texts name such a row as "ID+level", for instance "1+3".
Skills AtLevel(int level, Skills row) {
  row.Level = level;
  return row;
}

// Tests put their rows in with Use, build units from "ID+level" texts joined by "|", cast directly
// or let frames pass, and then read losses, slots or summons. A test that does not call Use works
// on the rows already loaded, so its numbers depend on that table.
class Skill : public FightTest {
 protected:
  // Set before any unit is made, so each test starts in a running fight.
  Skill() { scene.isGameStart = true; }
  // The rows go in as JSON text, through the tables' own reader. Call it before making the units
  // whose skills it describes, as the tests here do.
  static void Use(std::vector<Skills> rows) { Tables().TakeTable("Skills", WriteJson(rows)); }
  // The hero stands at the origin, so the distances in a test can be read straight from its At()
  // calls.
  StatusC& StillHero(std::string skills, BattleTeam side = kBlue) {
    return Still(Hero(side, At(0), std::move(skills)));
  }
  // Casts at once, without the animation or the choice of a target by the unit itself. The place
  // has to be stored first, because MagicSkill is given only the slot. The slot is a zero-based
  // index into skillWindow->skill, not a skill ID; passives take no slot, so "2+1|1+1" with a
  // passive 2 has skill 1 in slot 0.
  static void Cast(StatusC& caster, Vec3 place, int slot = 0) {
    caster.skillWindow->skillSpawnPos = place;
    caster.skillWindow->MagicSkill(slot);
  }
  // Lists the skill IDs in slot order and leaves out slots with ID 0, which are empty. The result
  // therefore shows the order of the skills but not where a gap lies.
  static std::vector<int> Slots(const StatusC& unit) {
    std::vector<int> ids;
    for (const SkillSetting& slot : unit.skillWindow->skill) {
      if (slot.skillId != 0) ids.push_back(slot.skillId);
    }
    return ids;
  }
  // Takes the newest units of one side and drops those that were not summoned, so that heroes and
  // dummies of the test do not count.
  UnitList Summons(BattleTeam side = kBlue) {
    UnitList units = side == kBlue ? scene.GetNewestAllys(true) : scene.GetNewestEnemys(true);
    std::erase_if(units, [](Ref<StatusC> unit) { return unit->summonType != SummonType::Summon; });
    return units;
  }
};

TEST_F(Skill, TheHighestLevelHeldCounts) {
  Use({Passive(1, "Gongjili", 10), AtLevel(2, Passive(1, "Gongjili", 20)), AtLevel(3, Passive(1, "Gongjili", 30))});
  // Levels 1 and 3 of the same skill are held together, and 77 has no row. Only the highest level
  // counts: 100 + 30 is 130, not 140.
  StatusC& unit = Dummy(kBlue, At(0), "1+1|1+3|77+1");
  SkillWindowC& book = *unit.skillWindow;
  EXPECT_EQ(unit.totalHData.Atk, 130);
  // Level 2 is not held, so taking it away must change nothing. Adding it while level 3 is held
  // leaves the levels 1 and 3 as they were.
  book.RemoveSkill("1+2");
  book.AddOrUpdatePlayerSkill("1+2", true);
  EXPECT_THAT(book.mySkillDict.at(1), ElementsAre(1, 3));
  book.RemoveSkill("1+3");
  EXPECT_EQ(unit.totalHData.Atk, 110);
  // Level 1 is held already, and a second one turns the pair into level 2: the attack is 100 + 20.
  // Taking away level 2 then leaves nothing, which shows that no level 1 stayed behind.
  book.AddOrUpdatePlayerSkill("1+1", true);
  EXPECT_EQ(unit.totalHData.Atk, 120);
  book.RemoveSkill("1+2");
  EXPECT_EQ(unit.totalHData.Atk, 100);
  EXPECT_TRUE(book.beidongSkillDict.empty());
}

TEST_F(Skill, SlotsFollowTheBook) {
  std::vector<Skills> rows{Active(565, "x", 1)};
  for (int id = 1; id <= 8; ++id) rows.push_back(Active(id, "x", 1));
  Use(rows);
  // Nine active skills compete for eight slots. 565 stands first in the text and still is the one
  // left without a slot; it moves in at the end once others are removed.
  StatusC& hero = StillHero("565+1|1+1|2+1|3+1|4+1|5+1|6+1|7+1|8+1");
  EXPECT_THAT(Slots(hero), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
  for (const char* entry : {"1+1", "8+1", "3+1"}) hero.skillWindow->RemoveSkill(entry);
  EXPECT_THAT(Slots(hero), ElementsAre(2, 4, 5, 6, 7, 565));

  StatusC& reused = Dummy(kBlue, At(1), "1+1|2+1");
  reused.killApAdd = 5;
  // Setting a unit up again must drop its old slots and also the values gathered on it, here
  // killApAdd, or a reused unit would start with gains of its earlier life.
  reused.skillWindow->InitCreatureSkill(reused, "3+1");
  EXPECT_THAT(Slots(reused), ElementsAre(3));
  EXPECT_EQ(reused.killApAdd, 0);
}

TEST_F(Skill, AUnitThatIsSetUpAnewOrCopiedOverKeepsNoAuraAndNoBondOfItsEarlierLife) {
  StatusC& blank = Dummy(kRed, At(5));
  for (const bool isCopied : {false, true}) {
    StatusC& unit = Dummy(kBlue, At(0), "551+1|558+1");
    SkillWindowC& book = *unit.skillWindow;
    book.AddOrUpdatePlayerSkill("101+1", false);
    // Auras act once a second, so 1.3 seconds let them act at least once before the check.
    Pass(1.3f);
    // Makes sure that aura, trait and bond are really there. Without it the checks below would
    // also pass on a unit that never had them.
    ASSERT_TRUE(unit.baseSkillAttr.critAtkPercent > 0 && unit.daxingdanwei && !book.fetterShowDict.empty());
    isCopied ? book.CopySkillsFrom(*blank.skillWindow) : book.InitCreatureSkill(unit, "0");
    EXPECT_EQ(unit.baseSkillAttr.critAtkPercent, 0) << isCopied;
    EXPECT_FALSE(unit.daxingdanwei) << isCopied;
    EXPECT_TRUE(book.fetterShowDict.empty()) << isCopied;
  }
}

TEST_F(Skill, EveryPassiveChangesSomethingAndIsTakenOffExactly) {
  // Those of the game's table are held in promises_test.cpp.
  constexpr std::string_view kIcons =
      "Xueguo BuChaQian Zhaohuandashi Ziranwuyu Chuangyuezhe Gulonghun Longjiashu Xunbaozhe Maoxianjia Chuanci Nvlei "
      "Duilijingjie Jingjixue ZhiNengFenXi Nvwang SanShe Jinjiwenshu Caifushu ShengZheHuiGui JuZiZhan Xianfachaodu "
      "Shenggongji Yongzhe Shengqianghua Zhaohuanqiyue Zhaohuanmiwen Wujuqiangzhe Shoumingkongzhi Gongchengshu "
      "Zhuwang TianCiShenBing Shikongmofa FenLieGongJi SanXianGongJi Gesongzhe Mofajin wuxianlan FaShiBiHu "
      "HunDunGongJi JiJiuXu mofazhiyuan Linghundaji MinMie Jingshenli Heizhixuqu dixingdashi yiruoshengqiang "
      "shougezhe dazhaohuanshi hebao tuxifashi shuaxin zhanfa yilingkexing Qianggong Mofajiazu Shouzuzhihun "
      "Feixingmofa sheshouzhihun xingzhe zhanshen ChongJiPao gongchengdashi heizhitongshuai RenZuJiaHu ShouZuJiaHu "
      "SenLinJiaHu DiYuJiaHu BingXueJiaHu BuDuiMoJi KeZhiJingYing JianSheFangHu tulongzhe emobudui FaShuZhiYue "
      "TanSheXiShou Chengqiang Feishenwu Jingshenmainyi Tuxifashu Qixifashu Guangxifashu Anxifashu DiYuZhiLu "
      "Shouzudanwei Shengmingtisheng Moli Tianshizhufu";
  Use({Passive(1, "", 25, 3)});
  StatusC& hero = StillHero("");
  // Some passives write to lists of the scene or to flags rather than to the unit's values, so all
  // of these are compared. A passive that writes somewhere else needs that place added here.
  const auto state = [&] {
    return std::tuple(UnitValues(hero), UnitTraits(hero), hero.isBuild, hero.isfly, scene.zhiYueMoFaList,
                      scene.tanSheXiShouList);
  };
  const auto before = state();
  for (const std::string& icon : Words(kIcons)) {
    // The one row is changed in place, and the same skill is put on and taken off again under each
    // icon in turn.
    Tables().GetSkillsLvid(1, 1)->Icon = icon;
    hero.skillWindow->AddOrUpdatePlayerSkill("1+1", false);
    EXPECT_TRUE(state() != before) << icon;
    // The base health is raised while the passive is on. A removal that worked out its share anew
    // would fail: 25 percent of the extra 500 is 125 too much taken off. What was added has to be
    // what is taken off.
    hero.baseHData.Hp += 500;
    hero.skillWindow->RemoveSkill("1+1");
    hero.baseHData.Hp -= 500;
    hero.CalculateStatus();
    // Stops at the first failure, since a leftover of one passive would spoil the comparison for
    // the icons after it.
    ASSERT_TRUE(state() == before) << icon;
  }
}

TEST_F(Skill, PassivesAreOnExactlyOnceWhateverHappensBetweenTwoFights) {
  Use({Passive(1, "Gongjili", 10), Passive(2, "Jiansheng", 1), Passive(3, "Shouzudanwei", 50), Passive(4, "Xixue", 7)});
  StatusC& unit = Dummy(kBlue, At(0), "1+1|2+1|3+1");
  // Two resets in a row must not put the passives on twice: the +10 of skill 1 would otherwise
  // give 120 or more.
  FightScene::ResetAfterFight(unit);
  FightScene::ResetAfterFight(unit);
  EXPECT_EQ(unit.totalHData.Atk, 110);
  unit.skillWindow->AddOrUpdatePlayerSkill("4+1", false);
  unit.skillWindow->ReapplyPassiveEffects();

  // The copy already has skills 2 and 4 before it takes over the same ones. Its own must come off
  // first, or its xixue would be 14 instead of 7.
  StatusC& copy = Dummy(kBlue, At(1), "2+1|4+1");
  copy.skillWindow->CopySkillsFrom(*unit.skillWindow);
  for (const StatusC* each : {&unit, &copy}) {
    EXPECT_EQ(each->totalHData.Atk, 111);
    EXPECT_EQ(each->curHp, 1500);
    EXPECT_EQ(each->baseSkillAttr.xixue, 7);
  }
  FightScene::ResetAfterFight(unit);
  // One removal has to bring the value back to 0. If the reset had applied the passive a second
  // time, 7 would remain.
  unit.skillWindow->RemoveSkill("4+1");
  EXPECT_EQ(unit.baseSkillAttr.xixue, 0);
}

TEST_F(Skill, OnlyLeadersLead) {
  Use({Passive(1, "Qidao", 10), Passive(701, "Gongjili", 20, kSwordsmanId)});
  // A troop holding leader skills adds nothing to the troops. It is made before the hero, so the
  // hero's skills must also reach units that already stand on the field.
  StatusC& troop = Dummy(kBlue, At(1), "1+1|701+1");
  EXPECT_TRUE(troop.leaderAddTroopAttri == TroopAddAttribute{});
  StatusC& hero = StillHero("1+1|701+1");
  // 100 + 10 from skill 1 + 20 from skill 701, whose factor names the swordsman. The hero gets
  // neither for himself, and removing 701 takes away just its 20.
  EXPECT_EQ(troop.totalHData.Atk, 130);
  EXPECT_EQ(hero.totalHData.Atk, 100);
  hero.skillWindow->RemoveSkill("701+1");
  EXPECT_EQ(troop.totalHData.Atk, 110);
}

TEST_F(Skill, AGodOfWarSharesHisInvulnerability) {
  Skills shelter = Active(1, "Wudi", 0);
  shelter.ImpactType = shelter.SpawnPlace = 0;
  shelter.BuffID = static_cast<int>(BuffType::BuffWuDi);
  shelter.BuffHitChance = 100;
  shelter.AOERange = 7;
  Use({shelter, Passive(2, "zhanshen", 1)});
  // He stands 11 from the hero but only 4 from the place of the cast, with a range of 7. That the
  // first cast misses him shows that nearness to that place is not enough; skill 2 makes the
  // difference.
  StatusC& far = Dummy(kBlue, At(11));
  Cast(StillHero("1+1"), At(7));
  EXPECT_FALSE(far.wudi);
  Cast(StillHero("2+1|1+1"), At(7));
  EXPECT_TRUE(far.wudi);
}

TEST_F(Skill, HeroesAndBossesCastAgainAndTroopsOnce) {
  Use({Active(1, "x", 10), Passive(2, "Mofachilun", 40), Passive(3, "FaShuZhiYue", 4), Passive(4, "Zhihuiyu", 9)});
  struct Case {
    StatusC& caster;
    float distance;
    int casts;  // in 13 seconds
  };
  scene.spawnPlayerC->bossStatus = Dummy(kRed, At(0, 20));
  // Set before InitCreatureSkill, so that the skills are set up for a unit that is already a boss.
  scene.spawnPlayerC->bossStatus->isBoss = true;
  scene.spawnPlayerC->bossStatus->skillWindow->InitCreatureSkill(*scene.spawnPlayerC->bossStatus, "1+1|3+1");
  const Case cases[] = {{Dummy(kBlue, At(0, 5), "1+1|4+1"), 9, 1},
                        {Dummy(kBlue, At(0, 10), "1+1"), 9.5f, 0},
                        {StillHero("1+1"), 2, 1},                  // every 14
                        {StillHero("1+1|2+1"), 2, 2},              // 8
                        {*scene.spawnPlayerC->bossStatus, 2, 3}};  // 5
  for (const Case& c : cases) {
    // The boss is left without AutoReleaseSkill and is still expected to cast.
    c.caster.AutoReleaseSkill = !c.caster.isBoss;
    // Each caster gets a target of its own, so the loss of that target counts the casts of one
    // unit.
    c.caster.myTarget = Dummy(Opposite(c.caster.myTeam), c.caster.Position() + At(c.distance));
  }
  RunFrame(0);
  Pass(0.9f);
  EXPECT_EQ(Lost(*cases[0].caster.myTarget), 0);
  // With the 0.9 seconds before, 13.3 have passed. If the first cast falls at 1 second, a period
  // of 5 gives casts at 1, 6 and 11, a period of 8 at 1 and 9, and a period of 14 only the first.
  // The printed number on a failure is the index of the case.
  Pass(12.4f);
  for (const Case& c : cases) EXPECT_EQ(Lost(*c.caster.myTarget), 10 * c.casts) << &c - cases;
}

TEST_F(Skill, WhatCannotWorkIsNotCastByItself) {
  Use({Active(kTimeBackSkill, "HuiDaoGuoQu", 2), Active(kReviveSkill, "x", 1), Active(301, "x", 1), Active(400, "x", 1),
       Active(1, "x", 1)});
  StatusC& hero = StillHero("569+1|549+1|301+1|400+1");
  hero.jixiedanwei = true;
  // AIMagicDo is called directly, so no waiting time can be the reason that nothing is cast. A
  // cast would leave its cooldown in skillCdList, hence the check for zeros.
  hero.skillWindow->AIMagicDo();
  StatusC& silenced = Dummy(kBlue, At(1), "1+1");
  silenced.silence = true;
  silenced.skillWindow->AIMagicDo();
  EXPECT_THAT(hero.skillWindow->skillCdList, testing::Each(0));
  EXPECT_THAT(silenced.skillWindow->skillCdList, testing::Each(0));
}

TEST_F(Skill, TimeIsTurnedBackOnlySoOften) {
  Use({Active(kTimeBackSkill, "HuiDaoGuoQu", 2), Passive(1, "Chuangyuezhe", 2)});
  // The uses are counted beyond the life of one hero: the first has 2 left, the next only 1,
  // though both are built from the same text. Each tries twice, so the fourth cast of the four
  // must do nothing.
  for (const int usesLeft : {2, 1}) {
    StatusC& hero = StillHero("569+1|1+1");
    EXPECT_EQ(hero.skillWindow->skill[0].skillNum, usesLeft);
    Cast(hero, At(0));
    Cast(hero, At(0));
  }
  // Three casts that worked, 2 floors each. With the uses spent, a hero without skill 1 does not
  // even get a slot for the skill.
  EXPECT_EQ(scene.floorsBack, 6);
  EXPECT_THAT(Slots(StillHero("569+1")), ElementsAre());
}

TEST_F(Skill, ACastByHandComesAfterAMomentAndNotFromTheDead) {
  Use({Active(1, "Huoqiu", 10)});
  StatusC& hero = StillHero("1+1");
  StatusC& chosen = Dummy(kRed, At(3, 3));
  hero.myTarget = Dummy(kRed, At(3));
  // The choice made by hand holds for one cast. The first goes to the chosen unit and the second
  // to myTarget, so each has lost 10 in the end.
  hero.skillWindow->SetManualSkillTarget(0, chosen);
  for (int i = 0; i < 2; ++i) {
    hero.DoSkillAni();
    Pass(0.3f);
    EXPECT_EQ(hero.myAniType, AniStatus::skill);
    Pass(0.8f);
    EXPECT_EQ(hero.myAniType, AniStatus::idle);
  }
  hero.DoSkillAni();
  // Dies after the third cast has begun but before it takes effect. The losses stay at 10 each,
  // and the end of the cast must not put the animation back from die to idle.
  hero.Death();
  Pass(1);
  EXPECT_EQ(hero.myAniType, AniStatus::die);
  EXPECT_EQ(Lost(chosen), 10);
  EXPECT_EQ(Lost(*hero.myTarget), 10);
}

TEST_F(Skill, AurasActOnceASecondOnTheRightSide) {
  Use({Aura(1, "Zhiliaozhihuan", 10), Aura(2, "Huoyanfengbao", 7, 1), Aura(3, "Ziyushu", 10), Aura(4, "NaMiKeJi", 20)});
  StatusC& hero = StillHero("1+1|2+1");
  StatusC& machine = Dummy(kBlue, At(-1), "3+1|4+1");
  machine.jixiedanwei = true;
  const std::array units{&Dummy(kBlue, At(1)), &Dummy(kRed, At(2)), &Dummy(kRed, At(4)), &machine,
                         &Dummy(kBlue, At(9), "3+1|4+1")};
  const auto losses = [&] {
    std::vector<int> lost;
    for (StatusC* unit : units) lost.push_back(Lost(*unit));
    return lost;
  };
  // Everyone starts 100 short, so that healing can show and is not cut off at full health.
  for (StatusC* unit : units) unit->curHp -= 100;
  Pass(3.5f);
  // Three rounds have passed. The friend is healed by 3 * 10 and the near enemy loses 3 * 7, while
  // the one at exactly 4 is out of reach. The machine takes only the 20 of skill 4, not the
  // healing of 1 or 3; the far friend gets only his own 10 a round.
  EXPECT_THAT(losses(), ElementsAre(70, 121, 100, 40, 70));

  // The hero changes sides, and his auras must follow in the next round: the former friend loses
  // 7, the former enemy is healed by 10, and the machine goes from 40 to 27 by -20 and +7.
  hero.ApplyBuff(*units[1], BuffType::BuffHeartControl, 9, 0);
  Pass(1.1f);
  EXPECT_THAT(losses(), ElementsAre(77, 111, 100, 27, 60));
  scene.isGameOver = true;
  Pass(2);
  EXPECT_EQ(Lost(*units[0]), 77);
}

TEST_F(Skill, TheNumberOfFellowsReplacesAChanceThatIsGivenOnlyWhereTheyAreCounted) {
  StatusC& unit = Dummy(kBlue, At(0), "551+1|111+1");
  const int given = Tables().GetSkillsLvid(111, 1)->SkillFactor;
  Pass(1.3f);
  EXPECT_EQ(unit.baseSkillAttr.critAtkPercent, 2);
  // With nobody left to count, the chance of skill 111 must come back in the next round. Removing
  // 551 afterwards must not take that chance along.
  scene.spawnPlayerC->troopAiFriendList.clear();  // as on a board
  Pass(1.3f);
  EXPECT_EQ(unit.baseSkillAttr.critAtkPercent, given);
  unit.skillWindow->RemoveSkill("551+1");
  EXPECT_EQ(unit.baseSkillAttr.critAtkPercent, given);
}

TEST_F(Skill, PassivesWidenAurasAndBlasts) {
  Skills sacrifice = Passive(5, "Xisheng", 100);
  sacrifice.AOERange = 4;
  sacrifice.ImpactType = 1;
  Use({Aura(1, "Shenfa", 1, 1), Passive(2, "Nvlei", 100), Aura(3, "Huoyanfengbao", 10, 1), Passive(4, "Mofajiazu", 1),
       sacrifice, Passive(6, "hebao", 50)});
  // Stands at exactly 4, the plain range, where an aura does not reach yet. Only the widened ones
  // can touch him.
  StatusC& far = Dummy(kRed, At(4));
  StatusC& plain = StillHero("1+1|3+1|5+1");
  StatusC& gifted = StillHero("1+1|2+1|3+1|4+1|5+1|6+1");
  Pass(1.3f);
  EXPECT_TRUE(far.mabi);
  plain.Death();
  gifted.Death();
  // One round of fire and one death blast of the gifted hero: 10 + 1 and 100 + 50. Had the plain
  // hero reached him as well, the sum would be higher.
  EXPECT_EQ(Lost(far), 161);
}

TEST_F(Skill, ATroopDevoursTheLivingAndAHeroOnlyBites) {
  Use({Active(1, "TunShi", 30)});
  StatusC& prey = Dummy(kRed, At(1));
  StatusC& hero = StillHero("1+1");
  StatusC& troop = Dummy(kBlue, At(0, 1), "1+1");
  hero.myTarget = troop.myTarget = prey;
  troop.curHp = 100;
  Cast(hero, At(1));
  EXPECT_EQ(Lost(prey), 30);
  Cast(troop, At(1));
  // The prey is dead by now. The troop rose from 100 to 400 with the first cast, and a second
  // helping from the corpse would take it higher.
  Cast(troop, At(1));
  EXPECT_TRUE(prey.isDead);
  EXPECT_EQ(troop.curHp, 400);
}

TEST_F(Skill, ABlinkMovesTheCaster) {
  Use({Active(1, "Shunyi", 0)});
  StatusC& hero = StillHero("1+1");
  Cast(hero, At(5, 4));
  Pass(1.2f);
  EXPECT_LT(PlanarDistance(hero.Position(), At(5, 4)), 0.1f);
  EXPECT_FALSE(FindObject("Shunyi(Clone)"));
}

TEST_F(Skill, SummonsComeInTheirNumberAndGoInTheirTime) {
  const std::pair<const char*, size_t> cases[] = {
      {"Huanxiang", 1},         {"Zhaohuanshu", 4},    {"GaoJiZhaohuanshu", 4},
      {"Zhaohuanshitouren", 4}, {"Zhaohuanjianta", 4}, {"Zhaohuanguangxian", 2},
      {"ZhaohuanGuLong", 2},    {"Guizhiqiyue", 2},    {"Zhaohuantianshi", 2}};
  for (const auto& [icon, count] : cases) {
    SCOPED_TRACE(icon);
    // The factor is the ID of the creature to summon. The duration of 2 seconds is halved by the
    // -50 of skill 3, so the summons are there at 0.9 seconds and gone at 1.1.
    Use({Active(901, icon, 50, 0, Contains(icon, "Zhaohuanshu") ? 1 : 3001), Passive(1, "Zhaohuanqiyue", 2),
         Passive(2, "Jingshenli", 1), Passive(3, "Zhaohuanmiwen", -50)});
    StatusC& caster = StillHero("901+1|1+1|2+1|3+1", kRed);
    Cast(caster, At(6));
    EXPECT_LT(PlanarDistance(Summons(kRed).at(0)->Position(), At(6)), 1);
    Pass(0.9f);
    EXPECT_EQ(Summons(kRed).size(), count);
    Pass(0.2f);
    // None may be left, also because the next icon counts the summons of the same side.
    EXPECT_THAT(Summons(kRed), ElementsAre());
  }
}

TEST_F(Skill, SummonsGrowWithTheCasterAndStayOnTheField) {
  Use({Active(901, "ZhaohuanGuLong", 5, 0, 6008), Passive(1, "Gulonghun", 1), Passive(2, "Zhaohuanzhili", 100)});
  // The place lies far off the field, and the dragon appears beside the caster instead.
  Cast(StillHero("901+1|1+1|2+1"), At(500));
  const StatusC& dragon = *Summons().at(0);
  // The row asks for 6008, and skill 1 turns it into 6108. The attack is then three times that of
  // the 6108 row, not of the one first named.
  EXPECT_EQ(dragon.characterId, 6108);
  EXPECT_FLOAT_EQ(dragon.baseHData.Atk, 3 * Tables().GetBaseCreatureDataByID(6108)->Atk);
  EXPECT_LT(PlanarDistance(dragon.Position(), At(0)), 0.1f);
}

TEST_F(Skill, NewEnvoysReplaceThoseOfTheirOwnSide) {
  StatusC& hero = StillHero("568+2");
  StatusC& rival = StillHero("568+1", kRed);
  // The dummy is made before the first cast, since the whole list is built before the loop starts.
  // The two sides cast in turn, so a replacement that ignored sides would remove the rival's envoy
  // or the hero's.
  for (StatusC* caster : {&hero, &rival, &hero, &rival, &Dummy(kBlue, At(1), "568+1")}) Cast(*caster, At(4));
  EXPECT_EQ(Summons(kBlue).size(), 2u);
  EXPECT_EQ(Summons(kRed).size(), 1u);
}

TEST_F(Skill, AreasActEachSecondUntilTheirTimeOrTheirCasterIsGone) {
  Use({Active(1, "BingYu", 1, 3), Active(2, "Zaozedi", 3, 3)});
  StatusC& hero = StillHero("1+1|2+1");
  // Has to be set before the casts to count for these areas.
  hero.baseSkillAttr.magicAddTime = 1;
  StatusC& frozen = Dummy(kRed, At(6));
  StatusC& sunk = Dummy(kRed, At(-6));
  StatusC& friendly = Dummy(kBlue, At(7));
  Cast(hero, At(6), 0);
  Cast(hero, At(-6), 1);
  // The cast itself already does damage; the rounds of the area come on top.
  EXPECT_EQ(Lost(frozen), 1);
  Pass(0.2f);
  EXPECT_EQ(Lost(frozen), 2);
  Pass(11);
  // 1 from the cast and 11 from the rounds. The other area ends sooner, after five times 3. The
  // friend stands within its reach all along and loses nothing.
  EXPECT_EQ(Lost(frozen), 12);
  EXPECT_EQ(Lost(sunk), 5 * 3);
  EXPECT_EQ(Lost(friendly), 0);
  EXPECT_FALSE(FindObject("BingYuObject(Clone)") || FindObject("ZaozediObject(Clone)"));

  Cast(hero, At(6), 0);
  Destroy(Ref(hero.Owner()));
  Pass(2);
  // Only the damage of the new cast is added, 12 + 1. With its caster destroyed, the area must not
  // act again.
  EXPECT_EQ(Lost(frozen), 13);
}

TEST_F(Skill, AMineGoesOffOnceUnlessAFriendTrodOnItFirst) {
  Use({Active(1, "Dilei", 50, 3)});
  StatusC& hero = StillHero("1+1");
  for (const bool friendFirst : {false, true}) {
    // The two mines lie 20 apart, so neither round can disturb the other.
    Cast(hero, At(10, friendFirst ? 10 : -10));
    const Ref<Object> mine = FindObject("DileiObject(Clone)");
    const Vec3 place = mine->Position();
    if (friendFirst) Dummy(kBlue, place);
    // Gives the friend time to tread on the mine before any enemy exists.
    Pass(0.2f);
    const std::array enemies{&Dummy(kRed, place + At(0.4f)), &Dummy(kRed, place - At(0.4f))};
    Pass(0.3f);
    for (const StatusC* enemy : enemies) EXPECT_EQ(Lost(*enemy), friendFirst ? 0 : 50);
    // The reference turns false once its object is destroyed. A mine that went off is gone, and
    // one that a friend trod on first stays and no longer harms those who come near.
    EXPECT_EQ(static_cast<bool>(mine), friendFirst);
  }
}

TEST_F(Skill, ARingOfStonesShutsWalkersInForAWhile) {
  Use({Active(1, "Dixing", 0)});
  Cast(StillHero("1+1"), At(8));
  Pass(2.8f);
  // From inside the ring to the hero outside. Partial means that the path ends before its goal;
  // flyers get through at the same moment. The ring opens between 2.8 and 3.2 seconds.
  EXPECT_EQ(SceneMesh().FindPath(At(8), At(0), kWalkingArea).state, PathState::Partial);
  EXPECT_EQ(SceneMesh().FindPath(At(8), At(0), kFlyingArea).state, PathState::Complete);
  Pass(0.4f);
  EXPECT_EQ(SceneMesh().FindPath(At(8), At(0), kWalkingArea).state, PathState::Complete);
}

TEST_F(Skill, ARainFallsOnEnemiesForFiveSecondsOrAsLongAsItsCasterExists) {
  Use({Active(1, "Yunshitianjiang", 1)});
  StatusC& hero = StillHero("1+1");
  StatusC& friendly = Dummy(kBlue, At(9, 1));
  for (const Vec3 place : {At(8), At(10), At(9, -1.5f), At(9, 2)}) Dummy(kRed, place);
  Cast(hero, At(9));
  Pass(4.5f);
  EXPECT_TRUE(FindObject("Yunshi(Clone)"));
  Pass(1.6f);
  EXPECT_FALSE(FindObject("Yunshi(Clone)") || FindObject("Yunshitianjiang(Clone)"));
  // Only a lower bound is checked, over all four enemies together. The extra brackets keep the
  // macro from splitting its argument at the comma inside the braces.
  EXPECT_GT((scene.Scores()[{kRed, kSwordsmanId}].taken), 2);
  EXPECT_EQ(Lost(friendly), 0);

  Cast(hero, At(9));
  Destroy(Ref(hero.Owner()));
  Pass(0.1f);
  EXPECT_FALSE(FindObject("Yunshitianjiang(Clone)"));
}

TEST_F(Skill, BondsCountWhatIsHeldAndOfferWhatIsMissing) {
  // The first bond needs four of its five skills, the second both of its two. Skill 101 belongs to
  // both, so removing it can break the two at once.
  std::vector<SkillGroup> bonds{{.ID = 1, .DoSkill = 601, .SkillNum = 4, .SkillChild = "101+102+103+104+105"},
                                {.ID = 2, .DoSkill = 602, .SkillNum = 2, .SkillChild = "101+106"}};
  Tables().TakeTable("SkillGroup", WriteJson(bonds));
  AddTemplates(
      "<prefabs folder='Prefabs/Skill'><prefab name='MagicFieldWhite'/><prefab name='PowerupGlow2'/></prefabs>");
  StatusC& hero = StillHero("101+1|102+1|103+1");
  SkillWindowC& book = *hero.skillWindow;
  book.InitPlayerSkill(hero, book.mySkills);
  // 104 and 105 may come in either order, so their sum is compared. An offer is not repeated: 106
  // follows, and then 0 says that nothing is left to offer.
  EXPECT_EQ(book.GetNotHaveFetterSkillId() + book.GetNotHaveFetterSkillId(), 104 + 105);
  EXPECT_EQ(book.GetNotHaveFetterSkillId(), 106);
  EXPECT_EQ(book.GetNotHaveFetterSkillId(), 0);

  // The fourth skill of the first bond, which switches it on. With 106 the second bond joins in,
  // and its effect must replace the earlier one rather than stand beside it.
  book.AddOrUpdatePlayerSkill("104+1", false);
  EXPECT_TRUE(hero.Owner().Child("MagicFieldWhite(Clone)"));
  book.AddOrUpdatePlayerSkill("106+1", false);
  EXPECT_THAT(book.oldUseFetterList, ElementsAre(601, 602));
  EXPECT_TRUE(hero.Owner().Child("PowerupGlow2(Clone)") && !hero.Owner().Child("MagicFieldWhite(Clone)"));
  book.RemoveSkill("101+1");
  // Three of four and one of two are left, so both bonds go off. The skills still held stay
  // listed, as they count again when the bond is completed.
  EXPECT_THAT(book.fetterShowDict.at(1), ElementsAre(102, 103, 104));
  EXPECT_THAT(book.fetterShowDict.at(2), ElementsAre(106));
  EXPECT_THAT(book.oldUseFetterList, testing::IsEmpty());
}

}  // namespace
}  // namespace ember
