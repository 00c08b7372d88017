// Cells, what cards do on them, buildings and bonds.
#include "engine/draw/floating_texts.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/card_effects.h"
#include "game/level/cards/play_card.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/level/cards/at_the_board.h"

namespace ember {
namespace {

using namespace testing;

// The hero already stands on 2,2 when a test begins, so the cells beside him are 1,2, 3,2, 2,1 and
// 2,3. The level gets five years, enough for the tests that pass several.
class OnTheBoard : public AtTheBoard {
 protected:
  OnTheBoard() { SitDown({.years = "1|1|1|1|1"}); }
};

// Keeps the order in which the entries are held, on which the ElementsAre checks below rely.
std::vector<std::string> FloatingNow() {
  std::vector<std::string> texts;
  for (const FloatingTexts::Entry& entry : FloatingTexts::Main()->Shown()) texts.push_back(entry.text);
  return texts;
}

int Summoned(int creatureId) {
  return std::ranges::count_if(Armies().battleSummons, [&](auto& unit) { return unit->characterId == creatureId; });
}

TEST_F(OnTheBoard, OnlyCellsBesideOpenOnesAreWon) {
  // The numbers fit an open square of 3 by 3 cells, from 1,1 to 3,3, in the middle of a board of 5
  // by 5. The corner 1,1 has two open neighbours by side, and the edge cell 1,2 has five of eight.
  // 3 * 4 = 12 closed cells touch the square by a side, which leaves out corners such as 0,0, and
  // 25 - 9 = 16 are closed altogether. Asking for 99 yields as many as there are.
  EXPECT_THAT(Board().GetGroundCells4(Cell(1, 1)), ElementsAre(Ref(Cell(1, 2)), Ref(Cell(2, 1))));
  EXPECT_THAT(Board().GetGroundCells8(Cell(1, 2)), SizeIs(5));
  EXPECT_THAT(Board().GetGroundCells8(Board().FindEnemyGridByIndex({2, 2})), IsEmpty());
  EXPECT_THAT(Board().GetAdjacentUnlockedGrids(99), AllOf(SizeIs(12), Not(testing::Contains(Ref(Cell(0, 0))))));
  EXPECT_THAT(Board().GetRandomUnUseGrids(99), SizeIs(16));
  // Up to seven places come back as asked; for eight there are none, as 8 % 8 = 0.
  for (int count = 0; count <= 8; ++count) EXPECT_THAT(Board().GetTroopPosition(count), SizeIs(count % 8));

  while (const Ref<MyGrid> cell = Board().GetRandomUnUseGrid()) cell->Win();
  EXPECT_THAT(BoardFaults(), IsEmpty());
  // No closed cell is left to win, so the expansion has to move on to the reward without a choice.
  Game().SwitchPhase(GamePhase::Expansion);
  AwaitPhase(GamePhase::RewardCard);
}

TEST_F(OnTheBoard, EachCardKnowsItsCells) {
  Lay("1+1001", 1, 2);
  Lay("3+1", 3, 2);
  // The magic 4+8 costs 30, so with less gold the troop would refuse it for the price and not for
  // its kind.
  Gold() = 30;
  const std::pair<const char*, const char*> cases[] = {
      // Taken by the Empty cell, the Hero, the Troop, the Farm.
      {"0+101", "EH"}, {"0+1001", ""}, {"1+1001", "ET"}, {"1+1101", "ET"}, {"1+2001", "E"},
      {"1+9", ""},     {"1+101", ""},  {"3+1", "EF"},    {"3+2", "E"},     {"3+3", ""},
      {"2+101", "HT"}, {"2+138", "H"}, {"2+162", "T"},   {"2+9", ""},      {"4+3", "TF"},
      {"4+5", "TF"},   {"4+6", "T"},   {"4+8", "T"},     {"4+10", "HT"},   {"4+1", ""},
  };
  for (const auto& [card, wanted] : cases) {
    std::string takers;
    // The letters are tried in the order E, H, T, F, and the expected texts must keep that order.
    // 1+1001 gives ET, because a troop takes its own kind but not 1+2001.
    for (const auto [letter, cell] :
         {std::pair('E', &Cell(1, 1)), {'H', &Cell(2, 2)}, {'T', &Cell(1, 2)}, {'F', &Cell(3, 2)}}) {
      if (CanPlayCard(*TryParseCard(card), *cell)) takers += letter;
    }
    EXPECT_EQ(takers, wanted) << card;
  }
}

TEST_F(OnTheBoard, ASkillForWhichThereIsNoSlotIsRefused) {
  // A reference to the hero's live dictionary, so the loop below sees it grow and stops when the
  // slots are full.
  const SkillBook& active = UnitOn(2, 2).skillWindow->zhudongSkillDict;
  for (int skill = 126; active.size() < SkillWindowC::kSlots; ++skill) Lay(CardText({CardType::Skill, skill}), 2, 2);
  EXPECT_FALSE(CanPlayCard({CardType::Skill, 142}, Cell(2, 2)));
  // Full slots only shut out a skill that would need a new one: 126 was laid by the loop and can
  // be laid again, and 101 is accepted as well.
  for (const int skill : {101, 126}) EXPECT_TRUE(CanPlayCard({CardType::Skill, skill}, Cell(2, 2))) << skill;
}

TEST_F(OnTheBoard, MergingGrowsATroopTwice) {
  Lay("1+1001", 1, 2);
  // The same troop card leads to level 2, the magic 4+3 to level 3. Size and attack are read
  // before each card, so both steps must raise both, for every soldier.
  for (const auto [card, level] : {std::pair("1+1001", 2), {"4+3", 3}}) {
    const size_t soldiers = Cell(1, 2).Units.size();
    const float attack = UnitOn(1, 2).totalHData.Atk;
    Lay(card, 1, 2);
    EXPECT_EQ(Cell(1, 2).Level(), level);
    EXPECT_GT(Cell(1, 2).Units.size(), soldiers);
    for (const Ref<StatusC>& unit : Cell(1, 2).Units) EXPECT_GT(unit->totalHData.Atk, attack);
  }
  // Level 3 is the last, and neither way leads beyond it.
  for (const char* card : {"1+1001", "4+3"}) EXPECT_FALSE(PlayCard(*TryParseCard(card), Cell(1, 2)));
  EXPECT_THAT(BoardFaults(), IsEmpty());
}

TEST_F(OnTheBoard, MagicCopiesAddsAndInvests) {
  // The form in which card 1001 stands on the board when the army holds it at 4.
  constexpr int kRaisedForm = 1101;
  TakeArmy("101 1001@4");
  Hand().ShowBattleCard("1+1001");
  PlayFromHand(*Hand().Cards().at(0), Cell(1, 2));
  ASSERT_EQ(UnitOn(1, 2).characterId, kRaisedForm);
  Lay("3+2", 3, 2);
  Hand().ShowBattleCard("");
  Lay("4+5", 1, 2);
  Lay("4+5", 3, 2);
  // The copy of the troop names the base card 1001, not the raised form that stands on the cell.
  EXPECT_EQ(HandNow(), "1+1001|3+2");

  const float attack = UnitOn(1, 2).totalHData.Atk;
  Gold() = 29;
  EXPECT_FALSE(PlayCard({CardType::Magic, 8}, Cell(1, 2)));
  // Reads 29, which shows that the refused card took nothing, and then adds the one that was
  // lacking. The 30 are spent by 4+8 in the loop below.
  EXPECT_EQ(Gold()++, 29);
  for (const char* card : {"4+8", "4+10", "2+101"}) Lay(card, 1, 2);
  EXPECT_EQ(Gold(), 0);
  EXPECT_GT(UnitOn(1, 2).totalHData.Atk, attack);
  EXPECT_EQ(UnitOn(1, 2).stratagemXiXuePer, 25);

  // The table row itself is changed, which gives this form room for the people that 4+6 brings.
  Tables().GetBaseCreatureDataByID(kRaisedForm)->UpLeader = 10;
  Lay("4+6", 1, 2);
  ASSERT_THAT(std::tuple(Cell(1, 2).Units.size(), Cell(1, 2).CurPeople), FieldsAre(7, 5));
  // The last unit in the list has just joined. It must have the values and the skill that the
  // squad gained before it came.
  const StatusC& newcomer = *Cell(1, 2).Units.back();
  EXPECT_EQ(newcomer.totalHData, UnitOn(1, 2).totalHData);
  EXPECT_TRUE(newcomer.skillWindow->mySkillDict.contains(101));

  // A cell holds at most 100 units, however many are added; a full one gains nobody and refuses
  // 4+6.
  Cell(1, 2).AddPeople(1000, false);
  EXPECT_EQ(Cell(1, 2).Units.size(), 100) << "where nobody else finds room";
  Cell(1, 2).AddPeople(1000, false);
  EXPECT_EQ(Cell(1, 2).Units.size(), 100);
  EXPECT_FALSE(PlayCard({CardType::Magic, 6}, Cell(1, 2)));
}

TEST_F(OnTheBoard, AFarmFeedsTheTroopsBesideItAndATreasuryPays) {
  // The farm touches 1,1 and 3,1 by a side, while 3,2 lies diagonally. The hero on 2,2 touches it
  // too, but must stay alone.
  Lay("3+1", 2, 1);
  Lay("1+1001", 1, 1);
  Lay("1+2001", 3, 1);
  Lay("1+6001", 3, 2);
  for (int level = 1; level <= 3; ++level) Lay("3+7", 1, 3);
  // Three cards have brought the treasury to level 3, where raising it further fails.
  EXPECT_FALSE(Cell(1, 3).building->LebelUp());
  const int gold = Gold();
  Hand().ShowBattleCard("");
  AwaitPhase(GamePhase::Battle);
  EXPECT_THAT(FloatingNow(), ElementsAre("单位+1", "单位+1", "金币+18"));
  EXPECT_EQ(Gold(), gold + 18);
  // The fight has already begun here; PassYear then finds its phase reached and finishes the same
  // year.
  PassYear();
  Lay("3+1", 2, 1);
  PassYear();
  // The squads beside the farm reach 9, which fits 6 + 1 in the first year + 2 from the farm at
  // its second level. The one on 3,2 keeps its 6.
  EXPECT_THAT(
      std::tuple(Cell(1, 1).Units.size(), Cell(3, 1).Units.size(), Cell(3, 2).Units.size(), Cell(2, 2).Units.size()),
      FieldsAre(9, 9, 6, 1));
  EXPECT_THAT(BoardFaults(), IsEmpty());
}

TEST_F(OnTheBoard, EveryTextOfAYearIsShownAlsoOverOneCell) {
  // The troop stands between the two buildings, so both texts rise over its cell, and neither may
  // push out the other.
  Lay("1+1001", 2, 1);
  Lay("3+1", 1, 1);
  Lay("3+2", 3, 1);
  Hand().ShowBattleCard("");
  AwaitPhase(GamePhase::Battle);
  EXPECT_THAT(FloatingNow(), ElementsAre(StartsWith("单位+"), StartsWith("攻击+")));
}

TEST_F(OnTheBoard, TheHeroKeepsWhatBuildingsHaveGivenHim) {
  const StatusC& hero = UnitOn(2, 2);
  // A copy, while hero stays a reference to the living unit. The lambda therefore measures what
  // has been gained since this point, even after the hero has moved.
  const BaseHData before = hero.baseHData;
  const auto gains = [&] {
    const BaseHData& now = hero.baseHData;
    return std::tuple(now.Atk_P - before.Atk_P, now.Hp_P - before.Hp_P, now.AtkSpeed_P - before.AtkSpeed_P);
  };
  Lay("3+2", 1, 2);
  Lay("3+4", 3, 2);
  Lay("3+9", 2, 3);
  PassYear();
  PassYear();
  EXPECT_THAT(gains(), FieldsAre(8, 12, 12));
  // None of the three buildings touches 2,1 by a side. The third year must add nothing, but what
  // the first two gave stays.
  ASSERT_TRUE(Armies().TryMoveGridUnits(Cell(2, 2), Cell(2, 1)));
  EXPECT_FALSE(TrigerYearBuildingEddect());
  PassYear();
  EXPECT_THAT(gains(), FieldsAre(8, 12, 12));
}

TEST_F(OnTheBoard, AltarAndCemeterySummon) {
  for (int level = 1; level <= 2; ++level) {
    Lay("3+12", 1, 3);
    Lay("3+11", 1, 1);
  }
  Lay("1+1001", 2, 1);
  BeginFight();
  EXPECT_EQ(Summoned(6006), 1);
  // The hero's death calls no 6001, a soldier's calls two. The death of a called creature must
  // leave the count at 2, or one fall would lead to another.
  UnitOn(2, 2).Death();
  EXPECT_EQ(Summoned(6001), 0);
  UnitOn(2, 1).Death();
  EXPECT_EQ(Summoned(6001), 2);
  Armies().battleSummons.back()->Death();
  EXPECT_EQ(Summoned(6001), 2);
  EXPECT_EQ(Cell(1, 3).building->Owner().Get<AltarBuilding>()->permanentStrengthPercent, 4);
  EndFight();
  // The hero and a soldier have died, yet the board must hold them unhurt again once the fight is
  // over.
  EXPECT_THAT(BoardFaults(), IsEmpty());
}

TEST_F(OnTheBoard, TheAltarsCreatureIsTheStrongerTheMoreHaveFallen) {
  Lay("3+12", 1, 3);
  BeginFight();
  AltarBuilding& altar = *Cell(1, 3).building->Owner().Get<AltarBuilding>();
  // The first creature came at the start of the fight, without any bonus. With 50 percent set, a
  // second call of the same effect must bring one with 1.5 times its health; the tolerance of 1
  // allows for rounding.
  altar.RestorePermanentStrength(50);
  altar.BattleStartEffect();
  ASSERT_THAT(Armies().battleSummons, SizeIs(2));
  EXPECT_NEAR(Armies().battleSummons[1]->totalHData.Hp, 1.5 * Armies().battleSummons[0]->totalHData.Hp, 1);
}

TEST_F(OnTheBoard, TheYearWaitsForTheCardsOfBondsWhichComeOnce) {
  Lay("1+1001", 1, 2);
  for (const char* skill : {"2+101", "2+102", "2+131", "2+130"}) Lay(skill, 2, 2);
  // A skill known to two units does not help to complete a bond, so none is active yet.
  Lay("2+101", 1, 2);
  EXPECT_EQ(Game().skillGroupManager->GetActiveSkillGroup(), 0);
  EXPECT_EQ(SkillGroupManager::GetSkillGroup(101)->DoSkill, 601);

  // The bond of 601 is completed across units: the hero knows 101 and 102, the troop learns 103.
  // One second later 126 completes the second bond, so two cards are due when the hand is emptied,
  // and the fight may only begin after both have arrived.
  Lay("2+103", 1, 2);
  RunSeconds(1);
  Lay("2+126", 1, 2);
  Hand().ShowBattleCard("");
  AwaitPhase(GamePhase::Battle);
  EXPECT_EQ(HandNow(), "2+601|2+604");

  PassYear();
  // A further skill must neither send another card nor change the number of active bonds.
  Lay("2+104", 2, 2);
  EXPECT_FALSE(Game().skillGroupManager->IsCardOnItsWay());
  EXPECT_EQ(Game().skillGroupManager->GetActiveSkillGroup(), 2);
}

TEST_F(OnTheBoard, NothingIsPlayedOrSoldIntoAFight) {
  Hand().ShowBattleCard("1+1001");
  // The wait also shows that a card still held does not keep the fight from coming.
  AwaitPhase(GamePhase::Battle);
  EXPECT_FALSE(PlayFromHand(*Hand().Cards().at(0), Cell(1, 1)));
  EXPECT_FALSE(SellFromHand(*Hand().Cards().at(0)));
  EXPECT_FALSE(Armies().TryMoveGridUnits(Cell(2, 2), Cell(2, 1)));
  EXPECT_EQ(HandNow(), "1+1001");
}

TEST_F(OnTheBoard, TheFirstTwoDealsHoldOneCardOfEachKind) {
  ThisLevel()->FirstStratagem = "";
  for (int deal = 0; deal < 3; ++deal) {
    int troops = 0, skills = 0;
    // Only troops and skills are counted; the third card of the deal may be of another kind. The
    // deals are asked for directly, without a year between them.
    for (const Card card : ParseHand(Game().CalEveryTurnCard(3))) {
      troops += card.type == CardType::Troop;
      skills += card.type == CardType::Skill;
    }
    EXPECT_THAT(std::pair(troops, skills), Pair(1, 1));
  }
}

TEST_F(OnTheBoard, TheCartComesInTheSecondYear) {
  EXPECT_FALSE(IsCartOpen());
  PassYear();
  EXPECT_TRUE(IsCartOpen());
}

TEST_F(OnTheBoard, LeadersAddUpAndOfTeamPassivesTheBestCounts) {
  SkillEffectManager& effects = *Game().skillEffectManager;
  for (const Skills& skill : {
           Skills{.ID = 1, .Icon = "SenLinLingXiu", .Level = 1, .SkillBase = 10},
           Skills{.ID = 2, .Icon = "datongshuai", .Level = 2, .SkillBase = 5},
           Skills{.ID = 2, .Icon = "datongshuai", .Level = 1, .SkillBase = 50},
           Skills{.ID = 3, .Icon = "JinZhanShengMing", .Level = 1, .SkillBase = 10},
           Skills{.ID = 4, .Icon = "JinZhanShengMing", .Level = 1, .SkillBase = 15},
           Skills{.ID = 5, .Icon = "BuDuiSheCheng", .Level = 1, .SkillBase = 7},
           Skills{.ID = 701, .Icon = "SenLinLingXiu", .Level = 1, .SkillFactor = 2001, .SkillBase = 20},
           Skills{.ID = 800, .Level = 1, .SkillFactor = 2001, .SkillBase = 20},
       }) {
    effects.CacheBattleUnitAttributeSkill(New(skill));
  }
  // 10 from the forest's leader + 5 from datongshuai, which counts for the other camp as well.
  // That skill is cached twice, and the higher level wins although its base is 5 and not 50. Skill
  // 701 has the leader's icon but adds nothing here.
  EXPECT_EQ(effects.GetBattleCampLeaderAdd(CampTeam::Senlin), 15);
  EXPECT_EQ(effects.GetBattleCampLeaderAdd(CampTeam::JiXie), 5);
  EXPECT_EQ(effects.GetBattleCampLeaderAdd(static_cast<CampTeam>(17)), 0);
  // Two cached skills name 2001 with 20 each; its form 2101 gets 20, not 40.
  EXPECT_EQ(effects.GetBattleTroopAttributeAdd(2101), 20);
  // Of 10 and 15 the better counts, not the sum. The arguments 5 and 6 lie on both sides of the
  // border between melee and ranged.
  EXPECT_THAT(std::tuple(effects.GetBattleMeleeHpAdd(5), effects.GetBattleMeleeHpAdd(6),
                         effects.GetBattleTroopRangeAdd(5), effects.GetBattleTroopRangeAdd(6)),
              FieldsAre(15, 0, 0, 7));

  Lay("2+158", 2, 2);
  Lay("2+198", 2, 2);
  Lay("1+2001", 1, 2);
  Lay("1+1001", 2, 1);
  // Read before the fight, because the health passive takes effect at its start.
  const int archers = UnitOn(1, 2).curHp, spearmen = UnitOn(2, 1).curHp;
  BeginFight();
  // The start of a fight fills the cache anew from the units on the board, so the skills cached by
  // hand above are gone.
  EXPECT_EQ(effects.GetBattleCampLeaderAdd(CampTeam::Senlin), 0);
  EXPECT_EQ(UnitOn(1, 2).troopAddAttri.farAtkUp, 20);
  EXPECT_EQ(UnitOn(1, 2).curHp, archers);
  EXPECT_NEAR(UnitOn(2, 1).curHp, 1.2 * spearmen, 1);
}

TEST_F(OnTheBoard, ATroopsKnowledgeRaisesTheHerosMagicOnce) {
  UnitOn(2, 2).myLevel = 9;
  const float magic = UnitOn(2, 2).totalHData.Ap;
  Lay("1+1001", 1, 2);
  Lay("2+527", 1, 2);
  PassYear();
  // 10 + 2 * 9 = 28, counted once although every soldier of the squad carries the skill.
  EXPECT_EQ(UnitOn(2, 2).LongTimeXueshiApAdd, 10 + 2 * 9);
  EXPECT_GT(UnitOn(2, 2).totalHData.Ap, magic);
  for (const Ref<StatusC>& unit : Cell(1, 2).Units) unit->skillWindow->RemoveSkill("527+1");
  EXPECT_EQ(UnitOn(2, 2).totalHData.Ap, magic) << "it goes when nobody knows it any more";
}

}  // namespace
}  // namespace ember
