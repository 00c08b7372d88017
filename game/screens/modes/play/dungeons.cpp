/*
 * Runs the four ticket dungeons: a card opens the road of a dungeon's levels, a post on it opens
 * the panel of one level, and from there it is entered or swept. Init must come first, as it binds
 * the cards and stores the callback that Enter needs. `lastType` remembers the open dungeon for
 * later refreshes, and `sweep_` holds the sweep under way, which blocks both entering and another
 * sweep. Progress is read from the player model each time a road is filled.
 */
#include "game/screens/modes/play/dungeons.h"

#include "game/core/events.h"
#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_tools.h"
#include "game/level/runs/level_entry.h"
#include "game/player/auto_sale.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct Dungeon {
  int mode;
  const char* title;
  // A pointer to the member with this dungeon's progress, so that one piece of code serves all
  // four.
  int PlayerBaseData::* nextLevel;
  int missions;  // their sub-type
};
// The order matters twice: DungeonOf takes the distance from GoldDungeon as index, so the modes
// must follow one another like this, and cards[i] belongs to entry i.
constexpr Dungeon kDungeons[] = {
    {WanFaType::GoldDungeon, "金币战争", &PlayerBaseData::BattleMoneyMaxLevel, 26},
    {WanFaType::SkillDungeon, "秘卷之争", &PlayerBaseData::BattleSkillMaxLevel, 27},
    {WanFaType::ExpDungeon, "英雄冒险", &PlayerBaseData::BattleExpMaxLevel, 28},
    {WanFaType::EquipDungeon, "龙之秘宝", &PlayerBaseData::BattleEquipMaxLevel, 34},
};
constexpr float kRoadLead = 0.04f;  // the road opens a little before the next level

const Dungeon& DungeonOf(int mode) { return kDungeons[mode - WanFaType::GoldDungeon]; }
int NextLevelOf(const Dungeon& dungeon) { return (*Player().PlayerBaseData).*dungeon.nextLevel; }
// The last two digits of an id are the level's place: a next level ending in 07 means 6 are
// passed.
int PassedLevelsOf(const Dungeon& dungeon) { return NextLevelOf(dungeon) % 100 - 1; }
Sprite PictureOf(const Migong& level) { return Atlases().GetSprite(AtlasType::Jianzhu, level.Icon); }
Rec<PlayerOneEventData> Tickets() { return Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum); }

// The text for what he lacks: a ticket, or room for equipment, where a bag below its limit may go beyond. Null when
// he has both.
const char* LackFor(int mode) {
  // `Extend` of this record is the number of tickets. A missing ticket is reported before a full
  // bag.
  if (Tickets()->Extend < 1) return "resouceNone";
  const bool isBagFull = Player().ReturePlayerItemList().size() >= kBagLimit;
  return mode == WanFaType::EquipDungeon && isBagFull ? "PackageFullError" : nullptr;
}

// If not, the player is told.
bool HasWhatItTakes(const Migong& level) {
  const char* lack = LackFor(level.LevelType);
  if (lack) Tell(lack);
  return !lack;
}

void CountForMissions(const Migong& level) {
  Player().MissionListStr(kDailyMissions, DungeonOf(level.LevelType).missions, 1, false);
}

}  // namespace

// The listeners keep `this`, so the object must stay where it is after this call.
void Dungeons::Init(std::function<void()> leave) {
  leave_ = std::move(leave);
  for (size_t i = 0; i < cards.size(); ++i) {
    const Rec<Migong> first = Tables().GetBattleOtherByType(kDungeons[i].mode, 1);
    cards[i].name->SetText(first->Name);
    cards[i].story->SetText(first->Story);
    SetListener(cards[i].button, [this, mode = kDungeons[i].mode] {
      SetOpenOneAndCloseOneObj(LevelPart.self, true, {middleNext});
      EnterZhangjie(mode);
    });
  }
  const DungeonDetail& detail = SelectDifLevelPanel;
  for (const Ref<Button>& button : {detail.CloseMapInfoBtn, detail.maskBtn}) {
    SetListener(button, [panel = detail.self] { panel->SetActive(false); });
  }
  SetListener(detail.bianduiBtn, [] { SendEvent(UINotifEnum::OPEN_FORMATION_PANEL, int{kMainFormation}); });
}

// An open road is filled again with `lastType`, so that a level won since then shows as passed.
void Dungeons::Refill() {
  ShowTickets();
  for (size_t i = 0; i < cards.size(); ++i) {
    cards[i].progress->SetText(fmt::format("{} / {}", PassedLevelsOf(kDungeons[i]), kLevelsOfADungeon));
  }
  if (LevelPart.self->IsActive()) EnterZhangjie(lastType);
}

void Dungeons::ShowTickets() const {
  for (const Ref<Label>& label : {num_Text, LevelPart.num2_Text, SelectDifLevelPanel.ticketsText}) {
    label->SetText(std::to_string(Tickets()->Extend));
  }
  // It depends on the dungeon too, since only the one for equipment needs room in the bag.
  ShowPromise(SelectDifLevelPanel.EnterMigonBtn, !LackFor(lastType));
}

// Each of the places up to kLevelsOfADungeon must have a row. Ids below the next level are passed,
// the equal one is current, and greater ones show the lock in place of the icon.
void Dungeons::EnterZhangjie(int type) {
  lastType = type;
  const Dungeon& dungeon = DungeonOf(type);
  const int nextLevel = NextLevelOf(dungeon);
  const Rec<Migong> first = Tables().GetBattleOtherByType(type, 1);
  LevelPart.Title_Text->SetText(dungeon.title);
  LevelPart.icon_Image->SetSprite(PictureOf(*first));
  LevelPart.award_Text->SetText(first->Story);
  for (int place = 1; place <= kLevelsOfADungeon; ++place) {
    const Rec<Migong> level = Tables().GetBattleOtherByType(type, place);
    const DungeonPost& post = LevelPart.posts[place - 1];
    post.Pass->SetActive(level->MiGongID < nextLevel);
    post.current->SetActive(level->MiGongID == nextLevel);
    SetOpenOneAndCloseOneObj(post.lock, level->MiGongID > nextLevel, {post.icon});
    post.nandu_Text->SetText(std::to_string(level->Nandu));
    post.Level_Text->SetText(level->ChildLevelName);
    SetListener(post.Enter_Button, [this, level, nextLevel] { OpenSelectLevel(level, nextLevel); });
  }
  // The cast keeps the fraction, which integer division would cut to 0 before the last level.
  LevelPart.levelScroll->SetRelativeX(static_cast<float>(PassedLevelsOf(dungeon)) / kLevelsOfADungeon - kRoadLead);
}

// `nextLevel` is the value with which the road was drawn, so panel and post agree on what is
// locked.
void Dungeons::OpenSelectLevel(const Rec<Migong>& level, int nextLevel) {
  const DungeonDetail& detail = SelectDifLevelPanel;
  const int id = level->MiGongID;
  detail.self->SetActive(true);
  detail.chapterImage->SetSprite(PictureOf(*level));
  detail.LevelName_Text->SetText(level->Name + "  " + level->ChildLevelName);
  detail.nandu_Text->SetText(std::to_string(level->Nandu));
  detail.StoryText->SetText(level->LevelStory);
  ShowRewardList(detail.award_awardList, detail.rewardItem, level->BossReward);
  SetGoActive(detail.bianduiBtn, id == nextLevel);
  SetGoActive(detail.SaodangBtn, id < nextLevel);
  SetGoActive(detail.EnterMigonBtn, id <= nextLevel);
  detail.lockedNote->SetActive(id > nextLevel);
  // Brings the ticket count and the enter button up to date for this panel.
  ShowTickets();
  SetListener(detail.SaodangBtn, [this, level] { Sweep(level); });
  SetListener(detail.EnterMigonBtn, [this, level] { Enter(*level); });
}

// The missions count the start here, not a win. The level is entered last, after the panel is
// closed and the screen left.
void Dungeons::Enter(const Migong& level) {
  if (IsUnderWay(sweep_) || !HasWhatItTakes(level)) return;
  CountForMissions(level);
  SelectDifLevelPanel.self->SetActive(false);
  leave_();
  EnterLevel({.mode = level.LevelType, .levelId = level.MiGongID});
}

void Dungeons::Sweep(const Rec<Migong>& level) {
  // The ticket is only taken off after the reply, so without the first test a second press could
  // pass on the same ticket.
  if (!IsUnderWay(sweep_) && HasWhatItTakes(*level)) sweep_ = PayOutSweep(this, level);
}

// The record is held by value across the wait, but `dungeons` is a plain pointer and must still be
// valid when the reply comes. A failed request costs no ticket and counts for no mission.
Task<> Dungeons::PayOutSweep(const Dungeons* dungeons, Rec<Migong> level) {
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::OTherTonguan, level->MiGongID, 0)) co_return;
  const std::vector<RewardEntry> listed = RewardsOf(*level, kClearReward);
  // The equipment dungeon opens the listed boxes and gives what they hold. The others give just
  // the first entry, so their list must not be empty.
  const std::vector<RewardEntry> rewards = level->LevelType == WanFaType::EquipDungeon
                                               ? OpenBoxes(listed, Tables().GetEquipLevelByPveLevel(0, 0, 0))
                                               : std::vector{listed.front()};
  // The model is lowered first, because the record sent next carries the new count; ShowTickets at
  // the end shows it.
  --Tickets()->Extend;
  Player().SingerUpDatePlayerOneEventServerDict({Tickets()});
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, RewardListText(rewards));
  CountForMissions(*level);
  dungeons->ShowTickets();
}

}  // namespace ember
