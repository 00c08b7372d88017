// The run's state: its start, its save, and what it hands to the player's records.
#include "engine/store/preferences.h"
#include "game/level/cards/game_manager.h"
#include "game/player/auto_sale.h"
#include "tests/game/level/runs/on_a_run.h"
#include "tests/game/support/new_player.h"
#include "tests/play/eyes.h"

namespace ember {
namespace {

using namespace testing;
using RunStart = OnARun;
using RunSave = OnARun;
using RunRewards = OnARun;

// Without a scene.
void Begin(int levelId) {
  const Rec<Migong> level = Tables().GetMigongDataById(levelId);
  ThisRun().wanfa = level->LevelType;
  ThisRun().migongId = levelId;
  ThisRun().WanfaSetData(level);
}

Rec<PlayerItemData> FoundPiece(int box) { return Tables().CreateOneEquipByBox(box, 1, 10); }

// Dirties a run of level 16 and then begins level 11, so a value that survives the change of level
// shows up as a 7, a leftover skill or a stored 1 or 2.
TEST_F(RunStart, LeavesNothingOfTheRunBefore) {
  TempDataSave& run = ThisRun();
  Begin(16);
  // The chain gives the same 7 to five separate counters. None of them may come through the second
  // Begin.
  run.migongFloor = run.outCoin = run.FogetNum = run.extraAddStrList[1] = run.timeBackNum = 7;
  run.LearnSkillDic = ParseSkillRows("101+1");
  run.SetTroopJinHua(1001);
  Preferences::SetInt("tiancishenbing", 1);
  Preferences::SetInt("fuhuonum", 2);

  Begin(11);
  EXPECT_THAT(
      (std::array{run.migongFloor, run.outCoin, run.FogetNum, run.extraAddStrList[1], run.timeBackNum,
                  run.GetJinHuaNum(1001), Preferences::GetInt("tiancishenbing"), Preferences::GetInt("fuhuonum")}),
      Each(0));
  EXPECT_TRUE(run.LearnSkillDic.empty());
  // Read from the table instead of written as a number, so tuning the level's start coins does not
  // break the test.
  EXPECT_EQ(run.migongStone, Tables().GetMigongDataById(11)->StartCoin);
  // The first part holds the hero and two further places, the part after the bar the three troops.
  // The middle place may be any number, the rest is fixed.
  EXPECT_THAT(run.heroCurFormations, MatchesRegex(R"(101\+1\+1;[0-9]+;0\|1001\+1\+1;2001\+1\+1;6001\+1\+1)"));
  EXPECT_EQ(Preferences::GetInt("0MigongId"), 11);
  // Without this an empty list would let the loop below pass without checking anything.
  ASSERT_THAT(run.allMigongSkillList, Not(IsEmpty()));
  for (const int id : run.allMigongSkillList) EXPECT_TRUE(Tables().GetSkillsLvid(id, 1)) << id;
}

// The number 101 is both the hero's id and the id of one of his skills here. The book at level 3
// lifts 101+1 to 101+3, 520+0 comes out at level 1, 501+1 stays as it is, and the order is kept.
TEST_F(RunStart, TakesAHerosSkillsAsHeHasEarnedThemAndAsTheirBooksStand) {
  PlayerHeroData& hero = *Player().GetPlayerHeroDataByID(101);
  hero.heroLv = 5;
  hero.skills = "501+1|101+1|520+0";
  Player().SetChangerPlayerSkillBookDataDict({New(PlayerSkillData{101, 3})});
  Begin(11);
  EXPECT_EQ(SkillRowsText(ThisRun().HeroOwnSkillDic), "501+1|101+3|520+1");
}

TEST_F(RunStart, KnowsWhichFloorIsABossAndWhichLevelLendsItsYears) {
  Tables().GetMigongDataById(11)->LevelSequence = "1|51|1|1";
  Begin(11);
  std::vector<std::pair<bool, bool>> bosses;
  // The loop variable is the run's own floor, because both checks read it from there. Floor 4 lies
  // past the four entries and must give false twice. On floor 2 the next one counts as a boss,
  // though floor 3 does not when asked about itself, so the two answers are not simply shifted
  // copies.
  for (int& floor = ThisRun().migongFloor; floor < 5; ++floor) {
    bosses.emplace_back(ThisRun().CheckIsBossLevel(), ThisRun().CheckNextIsBoss());
  }
  EXPECT_THAT(bosses, ElementsAre(Pair(false, true), Pair(true, false), Pair(false, true), Pair(false, false),
                                  Pair(false, false)));

  const Rec<Migong> dungeon = Tables().GetMigongDataById(401);
  EXPECT_EQ(TempDataSave::GetCardBattleRoundConfig(dungeon)->MiGongID, 401);
  // With a sequence of 0 the dungeon takes its years from level 11. Begin(401) must therefore end
  // with the sequence written into level 11 at the top of this test.
  dungeon->LevelSequence = "0";
  EXPECT_EQ(TempDataSave::GetCardBattleRoundConfig(dungeon)->MiGongID, 11);
  Begin(401);
  EXPECT_THAT(ThisRun().LevelSequences, ElementsAre(1, 51, 1, 1));
}

// The two texts carry different words and the two values differ, so each expected string tells
// both which text and which value was taken.
TEST_F(RunStart, TheModeChoosesAStratagemsValueAndThePlayerHisPool) {
  const Rec<Stratagem> card = New(Stratagem{});
  card->Detail = "攻击+{}";
  card->Detail1 = "防御+{}";
  card->CardValue1 = 1.5f;
  card->CardValue3 = 4;
  ThisRun().wanfa = 1;
  EXPECT_EQ(ThisRun().GetStratagemDetail(card), "攻击+1.5") << "in the hall";
  // The second pair shows a choice that cannot be played: -2 is stored, and the level runs with
  // pool 1.
  for (const auto [chosen, played] : {std::pair(3, 3), {-2, 1}}) {
    TempDataSave::SavePlayerStratagemPoolId(chosen);
    StartLevel({});
    EXPECT_THAT(Game().pools.activatedStratagemPoolIds, ElementsAre(played));
  }
  // Modes 1 and 6 take Detail1 with CardValue3. The other three, the far-off 99 among them, take
  // Detail with CardValue1.
  for (const auto& [mode, text] :
       {std::pair(0, "攻击+1.5"), {1, "防御+4"}, {6, "防御+4"}, {7, "攻击+1.5"}, {99, "攻击+1.5"}}) {
    ThisRun().wanfa = mode;
    EXPECT_EQ(ThisRun().GetStratagemDetail(card), text);
  }
}

TEST_F(RunSave, KeepsItsStoredFormsAndBringsEverythingBack) {
  TempDataSave& run = ThisRun();
  Begin(201);
  EXPECT_EQ(Preferences::GetInt("1MigongId"), 201);
  // The id comes from a piece really made, since a stored piece with an unknown id makes the whole
  // save unreadable, as the next test shows.
  const int item = FoundPiece(1)->itemid;
  // The addInfo contains a plus and a bar on purpose. Pieces are stored with # between their
  // fields and * between each other, so those signs must pass through untouched.
  run.outEquipDataList = {New(PlayerItemData{.itemid = item, .startlevel = 2, .level = 5, .addInfo = "1+2|30"}),
                          FoundPiece(2)};
  run.outEquipDataList[1]->skill = "110+2";
  run.migongFloor = 6;
  run.migongStone = 70;
  run.HeroOwnSkillDic = ParseSkillRows("110+2|101+1");
  run.moFaJinAdd = 0.1f;
  run.extraAddStrList = {1, 2, 0, 0};
  run.occurBuyTroops = {1003, 2004};
  run.outTroopRewardList = {1001, 1001};
  run.mapSkillStrList = {"1|101"};
  // Each call counts one step for the troop. The stored text 3005+1|1001+2 keeps the order of the
  // first calls and is not sorted by id.
  for (const int troop : {3005, 1001, 1001}) run.SetTroopJinHua(troop);
  run.WuJinBattleEndSaveData();

  // Just the beginning is compared, because the second piece is whatever the box gave.
  EXPECT_THAT(Preferences::GetText("1EquipList"), StartsWith(fmt::format("{}#2#5#1+2|30#0*", item)));
  const std::pair<const char*, const char*> stored[] = {
      {"1EquipSkills", "*110+2"},     {"1JinHuaEvent", "3005+1|1001+2"}, {"1ExtraAddStr", "1|2|0|0"},
      {"1StartSkill", "110+2|101+1"}, {"1OccurBuyTroops", "1003+2004"},  {"1OutTroopRewardList", "1001|1001"},
      {"1CacheMapShopSkill", ""}};
  // The fallback differs from the listed texts, so a key that was never written fails as well.
  for (const auto& [key, text] : stored) EXPECT_EQ(Preferences::GetText(key, "none"), text) << key;

  // Beginning 301 puts another run in memory, so what 201 shows afterwards has to come from its
  // stored keys. The leading digit keeps the saves apart: 11 writes under 0, 201 under 1 and 301
  // under 2.
  Begin(301);
  EXPECT_EQ(Preferences::GetInt("2MigongId"), 301);
  Begin(201);
  EXPECT_THAT(std::tuple(run.migongFloor, run.migongStone, run.moFaJinAdd, run.GetJinHuaNum(1001)),
              FieldsAre(6, 70, 0.1f, 2));
  EXPECT_THAT(run.extraAddStrList, ElementsAre(1, 2, 0, 0));
  EXPECT_THAT(run.occurBuyTroops, ElementsAre(1003, 2004));
  EXPECT_EQ(SkillRowsText(run.HeroOwnSkillDic), "110+2|101+1");
  ASSERT_THAT(run.outEquipDataList, SizeIs(2));
  EXPECT_EQ(run.outEquipDataList[0]->addInfo, "1+2|30");
  EXPECT_EQ(run.outEquipDataList[1]->skill, "110+2");
  EXPECT_EQ(run.tempHeroDataList.at(0)->heroId, 101);

  // An older game has stored no floor.
  for (const char* key : {"1TowerSeed", "1TokenCell", "1UsedCells"}) Preferences::Remove(key);
  // Keys that are absent are no damage: the run keeps floor 6, whereas an unreadable text in
  // 1UsedCells throws the save away in the next test.
  Begin(201);
  EXPECT_EQ(run.migongFloor, 6);
}

TEST_F(RunSave, ThatCannotBeReadGivesAFreshRun) {
  // Some rows break the form, as 3001#2 with too few fields or 1001+x with a letter for a number.
  // Others are well formed but name an id or a count that is refused, as 987654 or 1001+50.
  const std::pair<const char*, const char*> damages[] = {{"1Formation", "999+1;0;0|0;0;0"},
                                                         {"1Formation", "101+1;0;0|77+1+1;0;0"},
                                                         {"1Formation", ""},
                                                         {"1EquipList", "3001#2"},
                                                         {"1EquipList", "987654#1#1#0#0"},
                                                         {"1JinHuaEvent", "1001+x"},
                                                         {"1TroopHps", "a;b"},
                                                         {"1OtherTroops", "1003;|"},
                                                         {"1OutTroopRewardList", "77"},
                                                         {"1JinHuaEvent", "1001+50"},
                                                         {"1UsedCells", "3|x"}};
  const auto expectFreshRun = [this] {
    // A card game is planted beside the damaged run. It belongs to that run and must be dropped
    // with it, not picked up by the fresh one.
    Preferences::SetText("1CardGameState", "3;3;0;1;@2,2:H+101");
    Preferences::SetText("1CardGameRest", "{}");
    Begin(201);
    // Exactly one message is expected each time, so those of the damage before must already have
    // been taken.
    EXPECT_THAT(TakeProblems(), ElementsAre(HasSubstr("存档无法读取")));
    EXPECT_EQ(ThisRun().migongFloor, 0);
    EXPECT_FALSE(ThisRun().HasCardGameState());
    EXPECT_EQ(Preferences::GetText("1CardGameState") + Preferences::GetText("1CardGameRest"), "");
  };
  Begin(201);
  for (const auto& [key, text] : damages) {
    SCOPED_TRACE(text);
    // Set anew for each damage. Otherwise the floor would still be 0 from the fresh run before,
    // and the check for 0 would prove nothing.
    Preferences::SetInt("1MigongFloor", 5);
    Preferences::SetText(key, text);
    expectFreshRun();
    // The damaged text must be replaced in the store too, or the next start would stumble over it
    // again. The key is appended to both sides merely to name it in a failure.
    EXPECT_NE(Preferences::GetText(key) + key, std::string(text) + key);
  }
  for (const int floor : {-1, 20, 99999}) {
    SCOPED_TRACE(floor);
    Preferences::SetInt("1MigongFloor", floor);
    expectFreshRun();
  }
  RunFrames(2);
  EXPECT_NO_THROW(SeeText("TipsPanel", "存档无法读取"));
}

TEST_F(RunRewards, BecomeThePlayersOnceAndThoseOfATickedQualityAreSold) {
  StartLevel({201});
  TempDataSave& run = ThisRun();
  // A copy, not a reference, since the rewards change the player's own record.
  const PlayerBaseData before = *Player().PlayerBaseData;
  const size_t pieces = Player().ReturePlayerItemList().size();
  const auto quality = [](const Rec<PlayerItemData>& piece) {
    return Tables().GetItemDataDictByID(piece->itemid)->Quality;
  };
  const Rec<PlayerItemData> kept = FoundPiece(16), sold = FoundPiece(1);
  // The sale goes by quality, so two pieces of the same one would both be sold and the counts
  // below would mean nothing.
  ASSERT_NE(quality(kept), quality(sold));
  SetAutoSaleQualities({quality(sold)});
  run.outCrystal = 5;
  run.outEquipDataList = {kept};
  run.outTroopRewardList = {1002};
  // Each entry reads kind, id and amount: five crystals, one piece, one troop.
  EXPECT_THAT(run.RewardToShowStr(), ElementsAre("1:11:5", fmt::format("5:{}:1", kept->itemid), "4:1002:1"));

  run.outCoin = 40;
  run.outEquipDataList.push_back(sold);
  run.outTroopRewardList = {1002, 3003, 3003};
  Factory().shaBossNum = 3;
  Factory().shaGuaiNum = 10;
  // The second round must add nothing. That is what the exact crystal count and the single new
  // piece check.
  for (int times = 0; times < 2; ++times) {
    run.RewardToServer();
    FinishRequests();
  }
  EXPECT_EQ(Player().PlayerBaseData->crystal, before.crystal + 5);
  // At least 40, because the price of the sold piece may come on top of the coins.
  EXPECT_GE(Player().PlayerBaseData->money, before.money + 40);
  EXPECT_THAT(Player().ReturePlayerItemList(), SizeIs(pieces + 1));
  EXPECT_EQ(Player().GeBuduiDataById(1002)->buduiNum, 201);
  EXPECT_THAT(std::pair(Player().GeBuduiDataById(3003)->buduiLevel, Player().GeBuduiDataById(3003)->buduiNum),
              Pair(1, 1));
  const Rec<PlayerOneEventData> kills = Player().GetFindOneEventData(OneEventEnums::killRewnuData);
  EXPECT_THAT(std::pair(kills->EventStr, kills->Extend), Pair("3", 10));
  EXPECT_THAT(run.RewardToShowStr(), IsEmpty());
}

TEST_F(RunRewards, OnlyABetterScoreOfTheRankedLevelIsKept) {
  const auto best = [](int oneEvent) { return Player().GetFindOneEventData(oneEvent)->Extend; };
  StartLevel({203, 2});
  TempDataSave& run = ThisRun();
  // Level 202 scores nothing even on floor 9. In 203 floor 7 gives 1100, floor 6 leaves that
  // standing, and floor 8 raises it by 100 to 1200.
  for (const auto [level, floor, score] : {std::array{202, 9, 0}, {203, 7, 1100}, {203, 6, 1100}, {203, 8, 1200}}) {
    run.migongId = level;
    run.migongFloor = floor;
    run.UpdateHuanJinLevelServer();
    run.UpdateWujinShouhuLevelServer();
    FinishRequests();
    EXPECT_EQ(best(OneEventEnums::WujinPataDate), score);
  }
  EXPECT_EQ(best(OneEventEnums::ShouhuModelTongGuo), 0);
  // Reduces the army to ids with a bar between them, keeping 0 for an empty place. Troop 1001
  // appears as its true id for 7, while 1002 stays as written.
  EXPECT_EQ(TempDataSave::GetBattleFormation("101+1;0;102|1001+1+1;0;1002+1+1"),
            fmt::format("101|0|102|{}|0|1002", Tables().GetTrueTroopidByBaseID(1001, 7)));
}

}  // namespace
}  // namespace ember
