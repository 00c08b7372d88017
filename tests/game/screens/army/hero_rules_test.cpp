/*
 * Checks the rules behind the hero screen without opening it: how a hero's numbers are worked out,
 * in what order heroes are listed, which skill slots open and what picture stands for a hero. Each
 * test logs in a new player first, because the functions called here work with the shared Player()
 * and Tables(). Rows and hero records are mostly made by hand, so that the expected values follow
 * from numbers in the test.
 */
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/picture.h"
#include "game/framework/atlas_controller.h"
#include "game/player/heroes.h"
#include "game/player/skill_slots.h"
#include "game/screens/army/hero/hero_stage.h"
#include "tests/game/support/new_player.h"
#include "tests/support/support.h"

namespace ember {
namespace {

TEST(HeroRules, ValuesGrowWithLevelPointsAndRankAndOnlyAShooterGainsRange) {
  using enum EquipAddType;
  LogInNewPlayer();
  const auto pieceWith = [](EquipAddType stat) {
    return New(
        PlayerItemData{.level = 20, .addInfo = fmt::format("{}|1", Tables().getEquipRandDataByType(stat)->RandId)});
  };
  const PlayerHeroData hero{
      .heroRank = 2, .heroLv = 11, .atkup = 20, .equipList = {pieceWith(AtkRange), pieceWith(AtkCd)}};
  const auto worn = [&](EquipAddType stat) { return Player().SetPlayerHeroEquipDataNumType(hero.equipList, stat); };
  Creature row{.HP = 1000, .UpHP = 10, .Atk = 100, .UpAtk = 3, .Range = 400, .AtkCd = 12};
  // Level 11 is ten steps above the first: 1000 + 10 * 10 = 1100, and two ranks add a fifth.
  // Attack is 100 + 10 * 3 + 20 points = 150 before the same factor.
  EXPECT_FLOAT_EQ(HeroValue(row, hero, HeroHp), 1100 * 1.2f);
  EXPECT_FLOAT_EQ(HeroValue(row, hero, HeroAtk), 150 * 1.2f);
  EXPECT_FLOAT_EQ(HeroValue(row, {}, HeroAtk), 100);
  // Worn points count as percents of the base of 83, hence 0.83 for each.
  EXPECT_FLOAT_EQ(HeroValue(row, hero, AtkCd), 83 + 0.83f * worn(AtkCd));
  EXPECT_FLOAT_EQ(HeroValue(row, hero, AtkRange), 400);
  // At 400 the worn range added nothing; one more makes the hero a shooter, for whom it counts.
  // With an AtkCd of 0 in the row the result stays 0, whatever is worn.
  row.Range = 401;
  row.AtkCd = 0;
  EXPECT_GT(HeroValue(row, hero, AtkRange), 401);
  EXPECT_EQ(HeroValue(row, hero, AtkCd), 0);
}

TEST(HeroRules, TheOwnedComeFirstByLevel) {
  LogInNewPlayer();
  Player().CreatePlayerHeroData(110, 0, 4, 0, "0");
  std::vector<int> ids;
  for (const Rec<Creature>& hero : HeroesOwnedFirst()) ids.push_back(hero->ID);
  ids.resize(5);
  EXPECT_THAT(ids, testing::ElementsAre(110, 101, 102, 103, 104));
}

TEST(HeroRules, SlotsOpenByLevelAndStarsButNotAboveThePlayersLevel) {
  LogInNewPlayer();
  const Creature row{.Skill = "501+1|0+0|520+0|-1+0|701+0|-1+0|521+0|-1+0|523+0"};
  const Rec<PlayerHeroData> hero = Player().GetPlayerHeroDataByID(101);
  // An id of -1 is a shut slot, 0 an open and empty one, and an innate skill at level 0 still
  // waits. Skill 701 needs stars too: level 59 without any leaves it at 0, level 30 with five
  // wakes it. In the last case the hero's 60 exceeds the player's 59, so nothing opens.
  const struct {
    int playerLevel, level, rank;
    std::string slots;
  } cases[] = {
      {60, 4, 0, row.Skill},
      {60, 5, 0, "501+1|0+0|520+1|-1+0|701+0|-1+0|521+0|-1+0|523+0"},
      {60, 59, 0, "501+1|0+0|520+1|0+0|701+0|-1+0|521+0|-1+0|523+0"},
      {60, 30, 5, "501+1|0+0|520+1|0+0|701+1|0+0|521+0|-1+0|523+0"},
      {60, 60, 5, "501+1|0+0|520+1|0+0|701+1|0+0|521+1|0+0|523+1"},
      {59, 60, 5, row.Skill},
  };
  for (const auto& [playerLevel, level, rank, slots] : cases) {
    // Settling rewrites hero->skills, so the hero is set afresh or a case would start from the
    // slots of the one before.
    Player().PlayerBaseData->PlayerLevel = playerLevel;
    *hero = {.heroId = 101, .heroRank = rank, .heroLv = level, .skills = row.Skill};
    EXPECT_EQ(SkillListText(SettleSkillSlots(row, hero)), slots);
    EXPECT_EQ(hero->skills, slots);
  }

  Player().SetChangerPlayerSkillBookDataDict({New(PlayerSkillData{101, 3})});
  // The learned 101 takes level 3 from the player's book, while 524 gives way to the row's 520 and
  // keeps its own level.
  hero->skills = "501+1|101+1|524+3";
  SettleSkillSlots(row, hero);
  EXPECT_EQ(hero->skills, "501+1|101+3|520+3") << "a level fights with the innate skill of the table too";
}

TEST(HeroRules, AHeroWithoutAFigureShowsALocalPictureOrHisPortrait) {
  LogInNewPlayer();
  RunUntil([] { return Atlases().HasLoaded(); });
  const Ref<Object> root = MakeWidget("Root", nullptr)->Owner();
  const Ref<Image> picture = MakeWidget("picture", root)->Owner().Add<Image>();
  const auto pictureOf = [&](const std::string& name, const std::string& icon) {
    ShowHeroVisual(*root, {.Name = name, .Icon = icon});
    return picture->GetSprite();
  };
  const std::filesystem::path file = DataFolder() / "_AddressRes/Sprite/new/正比英雄/无名.png";

  EXPECT_EQ(pictureOf("云岚", "yunlan"), nullptr);
  EXPECT_TRUE(root->GetBelow<Figure>());
  EXPECT_EQ(pictureOf("无名", "nobody"), nullptr);
  EXPECT_FALSE(root->GetBelow<Figure>());
  EXPECT_EQ(pictureOf("yunlan", "nobody"), FindSprite("Hero[yunlan]"));
  // The file exists but cannot be read as a picture, so the portrait named by the icon is shown.
  // This failure is not remembered: the real picture saved next at the same path is found.
  WriteFile(file, "no picture");
  EXPECT_EQ(pictureOf("无名", "yunlan_head"), FindSprite("Hero[yunlan_head]"));

  SavePicture(file, {33, 18});
  const Sprite local = pictureOf("无名", "yunlan_head");
  EXPECT_EQ(local->size, Vec2(33, 18));
  EXPECT_THAT(local->page->LevelPixels(0), testing::Each(0xff000000));
  // A picture once loaded is kept, so the same sprite comes back without its file.
  std::filesystem::remove(file);
  EXPECT_EQ(pictureOf("无名", "nobody"), local);
}

}  // namespace
}  // namespace ember
