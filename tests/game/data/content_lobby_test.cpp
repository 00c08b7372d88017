// The tables of missions, offers, people and constants.
#include <array>

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/store/json.h"
#include "game/player/mission_kinds.h"
#include "tests/game/data/content_check.h"

namespace ember {
namespace {

// A counted kind works only for the types of mission to which some screen reports it.
bool IsReported(int kind, int type) {
  // The first matching rule decides. Kinds 4, 5, 40 and 41 may stand in chapter and daily
  // missions, kind 10 in daily missions and achievements, and what remains must be a daily mission
  // of kinds 25 to 31, 34 or 37.
  if (OneOf(kind, {4, 5, 40, 41})) return type != kAchievements;
  if (kind == 10) return type != kChapterMissions;
  return type == kDailyMissions && (In(kind, 25, 31) || OneOf(kind, {34, 37}));
}

// Missions, the tasks of the first week and the guided quest all pass through here, so a rule for
// a kind holds in the three tables alike.
void CheckTarget(const std::string& text, int kind, int useId, int target) {
  MUST(target > 0);
  if (kind == 1) {
    const Rec<Migong> level = Tables().GetMigongDataById(useId);
    // Kind 1 names a campaign level by its id, and the text must end with that level's own number,
    // so renumbering a level means rewriting the texts that send the player there.
    MUST(level->LevelType == 0 && text.ends_with("远征" + level->ChildLevelName));
  } else {
    // The factor 1.0 turns both integers into doubles for the list. A number in the text that is
    // neither the id nor the target fails.
    MUST(ShowsOnly(text, {1.0 * useId, 1.0 * target}));
    // A target of 1 may go unsaid, but a larger one has to appear in the text. With target 5, a
    // text without a 5 fails.
    MUST(target == 1 || std::ranges::count(NumbersIn(text), target) > 0);
  }
  if (OneOf(kind, {1, 15, 16, 17, 21, 22, 23})) MUST(target == 1);
  // These limits follow the tables: taking a hero, a troop or a chapter out can put an existing
  // target out of reach.
  if (OneOf(kind, {2, 3, 6, 7})) MUST(target <= std::ssize(Tables().GetHeroDataList()));
  if (kind == 11) MUST(In(useId, 2, 4) && target <= 12);
  if (kind == 12) MUST(target <= std::ssize(Tables().GetTroopsDataList(0)));
  if (kind == 14) MUST(target <= Tables().GetMigongZhangjieCount());
  if (OneOf(kind, {18, 19, 20, 33})) MUST(target <= 15);
}

// Without any level won twice, and with the missions of the chapters before it alone.
int PlayerLevelAfter(int chapter) {
  constexpr int kFirstLevel = 5, kExpOfAWin = 20;
  // The sum starts from one win in each level of the first `chapter` chapters, at 20 experience
  // each.
  int left = chapter * kLevelsPerChapter * kExpOfAWin;
  for (const auto& [id, mission] : Tables().All().MissionDict) {
    // For a chapter mission, Level is the chapter. The comparison is strict because a mission may
    // not count on the rewards of its own chapter to reach the level it asks for.
    if (mission->Type == kChapterMissions && mission->Level < chapter) left += AmountIn(mission->Reward, kPlayerExp);
  }
  int level = kFirstLevel;
  // Each level is paid for before the next is reached. If level 5 cost 60 and level 6 cost 80, a
  // sum of 100 would leave 40 and stop at level 6. The body must subtract before `++level`, or it
  // would charge the price of the wrong level.
  for (; left >= Tables().GetPlayerExpByLv(level)->Exp; ++level) left -= Tables().GetPlayerExpByLv(level)->Exp;
  return level;
}

// These rules apply to chapter missions alone, since Level is read as a chapter here. They keep a
// mission from asking for more than a player at the end of that chapter can have.
void CheckWithinChapter(const Mission& mission) {
  const int chapter = mission.Level, kind = mission.SubType, useId = ParseInt(mission.UseId);
  // The tens of a level's id are its chapter: 26 / 10 gives 2, so that mission fits chapter 2 or
  // later.
  if (kind == 1) MUST(useId / 10 <= chapter);
  if (kind == 14) MUST(mission.UseNum <= chapter);
  if (kind == 42) MUST(mission.UseNum <= PlayerLevelAfter(chapter));
  // No hero rises above the player, and each star asks for ten more levels.
  if (kind == 2) MUST(useId <= PlayerLevelAfter(chapter));
  // With useId 2 the sum is 25, so the chapter must bring the player to level 25 at least.
  if (kind == 6) MUST(5 + 10 * useId <= PlayerLevelAfter(chapter));
  // The camp's pools open with chapters 1, 3 and 6.
  if (kind == 11) MUST(chapter >= std::array{1, 3, 6}.at(useId - 2));
  // Place p of a dungeon is as hard as the campaign's level number 5 + 4 p.
  if (OneOf(kind, {18, 19, 20, 33})) MUST(5 + 4 * mission.UseNum <= chapter * kLevelsPerChapter);
  if (In(kind, 21, 23)) MUST(chapter >= 3);
}

TEST_F(Content, EveryMissionCanAdvanceAndPays) {
  // The groups are keyed by Level: chapters 1 to 8 for chapter missions, and a single group 1 for
  // achievements and for daily missions.
  MUST(HasIds(Tables().MissionTypeDict(kChapterMissions), {{1, 8}}));
  MUST(HasIds(Tables().MissionTypeDict(kAchievements), {{1, 1}}));
  MUST(HasIds(Tables().MissionTypeDict(kDailyMissions), {{1, 1}}));
  MUST(Each(Tables().MissionTypeDict(kChapterMissions),
            [](const auto& group) { return In(group.second.size(), 8, 10); }));
  MUST(Tables().GetFindNowTaskDataDict(kDailyMissions, 1).size() >= 8);  // the daily chest needs so many
  ForRows("Mission", all.MissionDict, [](const Mission& mission) {
    MUST(In(mission.Type, 1, 3));
    // Measured kinds are barred from daily missions. The other kinds depend on being reported, so
    // IsReported has to allow the pair of kind and type.
    MUST(IsMeasuredMission(mission.SubType) ? mission.Type != kDailyMissions
                                            : IsReported(mission.SubType, mission.Type));
    CheckTarget(mission.Name, mission.SubType, ParseInt(mission.UseId), mission.UseNum);
    MUST(IsGrantable(mission.Reward));
    if (mission.Type == kChapterMissions) CheckWithinChapter(mission);
    // Only the first mission of a group carries the group's name and reward, so the rows after it
    // leave here.
    if (Tables().FindLevelFirstTaskData(mission.Type, mission.Level)->MissionID != mission.MissionID) return;
    MUST(mission.ChapterName != "0");
    // A reward of "0" stands for none, which achievements alone may have.
    MUST(IsGrantable(mission.ChapterReward) || (mission.Type == kAchievements && mission.ChapterReward == "0"));
  });
}

TEST_F(Content, TheFirstWeeksTasksAndTheGuidedQuestCanBeFinished) {
  // Five tasks a day with a Liveness of 20 each, as checked below, add up to 100 for each day.
  for (int day = 1; day <= 7; ++day) MUST(Tables().ActivityStartList(day).size() == 5);
  ForRows("ActivityStart", all.ActivityStartDict, [](const ActivityStart& task) {
    MUST(In(task.Day, 1, 7) && task.Liveness == 20 && IsMeasuredMission(task.Type));
    CheckTarget(task.Name, task.Type, task.UseId, task.UseNum);
    MUST(IsGrantable(task.Reward) && ParseRewardList(task.Reward).size() == 1);
  });
  // The steps form one chain. `std::exchange` compares the id with the one announced by the step
  // before and then stores the next, so a gap or a jump fails.
  int next = 1;
  for (const auto& [id, step] : all.MissionLeaderDict) MUST(id == std::exchange(next, step->nextid));
  // The last step must name 0 as its successor. An empty table fails here too, because `next`
  // would still be 1.
  MUST(next == 0);
  MUST(Tables().GetMissionLeaderDataByID(1)->type == 1 && Tables().GetMissionLeaderDataByID(1)->uiIndex == 2);
  // This sum runs on from row to row, so it depends on the steps being visited in the order of the
  // chain.
  int energy = 0;
  ForRows("MissionLeader", all.MissionLeaderDict, [&](const MissionLeader& step) {
    MUST(step.type == 0 ? In(step.uiIndex, 2, 7) : step.type == 1 && IsMeasuredMission(step.MissionType));
    CheckTarget(step.showTip, step.MissionType, ParseInt(step.UseId), step.UseNum);
    MUST(IsGrantable(step.Reward));
    // The first day refills no energy, and still lasts to the end of chapter 3.
    energy += AmountIn(step.Reward, kEnergy);
    // The step's own reward is already in the sum. Level 16 asks for the energy of one chapter's
    // levels (16 / 10 = 1) and level 26 for that of two, at one energy a level.
    if (const int level = ParseInt(step.UseId); OneOf(level, {16, 26})) MUST(energy >= level / 10 * kLevelsPerChapter);
  });
}

void CheckPack(const Shop& pack) {
  // Type 6 has a second reward, built from two fields as kind 4 with Addinfo as the id and DayGive
  // as the amount. Its Give is still checked by the next line.
  if (pack.Type == 6) MUST(IsGrantable(fmt::format("4:{}:{}", pack.Addinfo, pack.DayGive)));
  if (pack.Type != 7) return MUST(IsGrantable(pack.Give));
  // In type 7 the fields change their meaning: DayGive is the id of an item, and Give a plain
  // number from 1 to 50 instead of a reward list.
  MUST(Tables().GetItemDataDictByID(pack.DayGive)->Type > 0 && In(ParseInt(pack.Give), 1, 50));
  // Addinfo holds the equipment before the '#' and its skills after it. Without the '#', `at(1)`
  // throws instead of reading past the end.
  const auto piece = Split(pack.Addinfo, '#');
  MUST(Tables().GetEquipQiangdu(piece.at(0), ParseInt(pack.Give), 0, "") > 0 && StrengthOf(piece[0]) > 0);
  MUST(IsSkillList(piece.at(1)));
}

TEST_F(Content, OffersCostSomethingAndHoldWhatCanBeGiven) {
  // The ids are listed in full, so adding or removing an offer means changing this list as well.
  MUST(HasIds(all.ShopDict, {{101, 108},
                             {201, 206},
                             {301, 306},
                             {501, 501},
                             {504, 504},
                             {507, 507},
                             {510, 510},
                             {519, 519},
                             {522, 522},
                             {531, 531},
                             {537, 537},
                             {601, 601},
                             {604, 604},
                             {607, 609},
                             {701, 703}}));
  MUST(Tables().GetShopDataById(107)->DayGive == 300 && Tables().GetShopDataById(108)->DayGive == 500);
  ForRows("Shop", all.ShopDict, [](const Shop& offer) {
    MUST(ParseInt(offer.Price) > 0);
    const int group = offer.ShopID / 100;
    // The type follows from the hundreds of the id: 203 gives 2, 501 gives 6 and 607 gives 7.
    // Offers 107 and 108 are the exception and have type 4.
    MUST(offer.Type == (group >= 5 ? group + 1 : In(offer.ShopID, 107, 108) ? 4 : group));
    if (group >= 5) return CheckPack(offer);
    // Give is a bare amount in groups 1 and 2. Group 3 is left out of this rule.
    if (group != 3) MUST(ParseInt(offer.Give) > 0);
  });
}

TEST_F(Content, RewardTracksAreInOrder) {
  for (int type = 1; type <= 3; ++type) {
    MUST(Tables().GetFundationDict(type).size() == 11);
    int before = 0;
    ForRows(fmt::format("Fundation of type {},", type), Tables().GetFundationDict(type), [&](const Fundation& step) {
      // `std::exchange` hands back the level of the step before while storing this one. Levels
      // must rise strictly, and the first must be above 0.
      MUST(step.Level > std::exchange(before, step.Level));
      MUST(IsGrantable(step.lv0) && ParseRewardList(step.lv0).size() == 1);
      MUST(In(step.lv45, 500, 2500) && In(step.lv128, 1500, 10000));
    });
  }
  MUST(HasIds(all.RmbAwardDict, {{1, 6}}));
  ForRows("RmbAward", all.RmbAwardDict, [](const RmbAward& step) {
    MUST(IsGrantable(step.Give) && IsGrantable(step.Troop) && ParseRewardList(step.Troop).size() == 1);
    MUST(ParseRewardList(step.Troop).at(0).type == RewardType::Troop);  // a skill would lower an owned book
    MUST(AmountIn(step.Give, kGems) <= 200);  // the whole track can be claimed on the first day
  });
  MUST(HasIds(all.LoginAwardDict, {{1, 7}}));
  ForRows("LoginAward", all.LoginAwardDict, [](const LoginAward& day) { MUST(IsGrantable(day.Give)); });
  int days = 0;
  ForRows("Activity", Tables().ActivityList(1), [&](const Activity& day) {
    // The count rises with each row, so the days must come as 1, 2, 3 and so on. A repeated or
    // missing day fails at once, and the total is checked after the loop.
    MUST(day.Day == ++days);
    MUST(IsGrantable(day.Give));
  });
  MUST(days == 8);
}

TEST_F(Content, ConstantsHaveTheValuesThatScreensAndServiceShare) {
  // The gaps count too: a row 1005 or 1013 would fail.
  MUST(HasIds(all.globalSetDict, {{1001, 1004}, {1006, 1012}, {1014, 1018}}));
  const GlobalSet fixed[] = {{1002, 3000, "1000"}, {1004, 2000, "200"},      {1009, 0, "1000|100"},
                             {1010, 0, "600|60"},  {1016, 0, "601+604+614"}, {1017, 1, "2"}};
  for (const GlobalSet& wanted : fixed) {
    // The row's id is attached to the checks inside, so a failure tells which constant is wrong.
    InRow("GlobalSet", std::to_string(wanted.ID), [&] {
      const Rec<GlobalSet> row = Tables().GetGlobalByID(wanted.ID);
      MUST(row->Value1 == wanted.Value1 && row->Value2 == wanted.Value2);
    });
  }
  for (const int notice : {1006, 1007, 1008}) MUST(Tables().GetGlobalByID(notice)->Value1 == 0);
  // One constant holds five chests, parted by '#', and each part must be a reward list in its own
  // right.
  const auto chests = Split(Tables().GetGlobalByID(1014)->Value2, '#');
  MUST(chests.size() == 5 && Each(chests, IsGrantable));
  MUST(ParseInts(Tables().GetGlobalByID(1018)->Value2, '|').size() == 3);
}

struct GiftCode {
  std::string Code, Award;
  EMBER_FIELDS(Code, Award)
};

TEST_F(Content, GiftCodesCanBeTypedAndGranted) {
  // Gift codes are no part of the loaded tables in `all`, so the test reads their file itself.
  ForRows("giftcodes", ReadTable<GiftCode>(ReadFile(ContentFolder() / "giftcodes.json").value()), [](const auto& gift) {
    MUST(gift.Code.size() == 8 && Each(gift.Code, [](char c) { return In(c, 'A', 'Z') || In(c, '0', '9'); }));
    MUST(IsGrantable(gift.Award));
  });
}

TEST_F(Content, PortraitsAndFollowersAreNumberedWithoutGaps) {
  MUST(HasIds(all.PortraitDict, {{1, 12}}));
  int prizes = 0;
  ForRows("Portrait", all.PortraitDict, [&](const Portrait& row) {
    // The first three portraits are free. The others either cost 100 to 500 or carry -1 or -2,
    // which mark prizes and not prices.
    MUST(row.TouXiangId <= 3 ? row.Price == 0 : In(row.Price, -2, -1) || In(row.Price, 100, 500));
    // `std::min` turns positive prices into 0, so only the prizes enter the sum.
    prizes += std::min(row.Price, 0);
  });
  MUST(prizes == -1 + -2);
  MUST(HasIds(all.EntourageDict, {{1, 9}}));
  ForRows("Entourage", all.EntourageDict, [](const Entourage& row) {
    MUST(row.BuffByLevel == 800 + row.SuiChongId && Tables().GetSkillIDList(row.BuffByLevel).size() == 5);
    // Follower 1 is there from the start with 0, follower 2 has 21 and follower 9 has 91.
    MUST(row.UnLock == (row.SuiChongId == 1 ? 0 : row.SuiChongId * 10 + 1));
  });
}

TEST_F(Content, EveryRandomNameIsAccepted) {
  ForRows("Pingbizi", all.PingbiziDataList,
          [](const Pingbizi& word) { MUST(word.des == Lower(word.des) && Decode(word.des).size() > 1); });
  // The limit is six characters after decoding, not six bytes. A true result from IsPingbizi
  // speaks for the name.
  const auto isAccepted = [](const std::string& name) { return Decode(name).size() <= 6 && Tables().IsPingbizi(name); };
  MUST(!all.randomNames.empty());
  ForRows("RandName", all.randomNames, [&](const RandName& first) {
    // Each first part meets each second part, because any pair may be drawn. The work grows with
    // the square of the table: 100 rows make 20,000 names.
    MUST(Each(all.randomNames, [&](const Rec<RandName>& second) {
      return isAccepted(first.Boyname1 + second->Boyname2) && isAccepted(first.Girname1 + second->Girname2);
    }));
  });
}

}  // namespace
}  // namespace ember
