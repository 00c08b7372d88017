// The banners before a fight, the boss's panel, and the bars over hero and boss.
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/object/copy.h"
#include "engine/time/routine.h"
#include "engine/ui/point_follower.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/hud/boss_hp.h"
#include "game/hud/creature_icon.h"
#include "game/hud/migong_ui.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

constexpr float kLevelBannerSeconds = 1;
constexpr float kBossBannerSeconds = 1.3f;
constexpr float kWaitAfterBanner = 0.2f;
constexpr float kWaitWithoutBanner = 0.8f;

}  // namespace

// Each branch must end in StartOpenUI, or the fight would not go on. The banners get there through
// LateClose, and the last branch calls it directly with a longer wait, 0.8 instead of 0.2.
void MiGongUI::ShowStartSplash() {
  // On the first floor the level's banner goes before a boss's, so a boss there has no splash from
  // here. A boss trial skips this branch.
  if (ThisRun().migongFloor == 0 && Master().clock.kind != LevelClock::Kind::BossTrial) {
    ShenYuanNameText->SetText(ThisLevel()->Name);
    ShenYuanStart->SetActive(true);
    ToolLateClose(kLevelBannerSeconds, ShenYuanStart);
  } else if (Battle().nowbossid != 0) {
    ShowBossSplash(Battle().nowbossid);
  } else {
    Master().StartOpenUI(kWaitWithoutBanner);
  }
}

void MiGongUI::ShowBossSplash(int bossId) {
  LogMessage("ShowBossSplash");
  const Rec<Creature> boss = Tables().GetBaseCreatureDataByID(bossId);
  BossStartName->SetText(boss->Name);
  BossStartTalk->SetText(boss->SplashTalk);
  BossImage->SetSprite(CreatureFigureIcon(bossId, boss->Icon));
  BossStart->SetActive(true);
  ToolLateClose(kBossBannerSeconds, BossStart);
}

void MiGongUI::ToolLateClose(float seconds, Ref<Object> banner) { StartRoutine(LateClose(seconds, banner)); }

// Besides hiding the banner this moves the level on, so it should run once for each start of a
// fight. The call returns to its caller at once; the wait happens in the routine.
Routine MiGongUI::LateClose(float seconds, Ref<Object> banner) {
  co_await Seconds(seconds);
  banner->SetActive(false);
  Master().StartOpenUI(kWaitAfterBanner);
}

void MiGongUI::SetBossHpData(std::string_view bossInfo) {
  // For "7:icon:Name:900:skills" the panel gets 7, icon, Name and skills, and 900 goes to the
  // health text over a full bar. With fewer than five fields, at() throws. A colon inside the
  // skill list would cut it short.
  const std::vector<std::string> fields = Split(bossInfo, ':');
  BossUI->Get<BossHp>()->Show(ParseInt(fields.at(0)), fields.at(1), fields.at(2), fields.at(4));
  ShowBossHp(fields.at(3), 1);
  ShowBossPanel(true);
}

void MiGongUI::ShowBossHp(std::string_view text, float fill) { BossUI->Get<BossHp>()->ShowHealth(text, fill); }

void MiGongUI::CloseBossHpShow() { ShowBossPanel(false); }

// It has the place of the level line.
void MiGongUI::ShowBossPanel(bool shown) {
  BossUI->SetActive(shown);
  topInfoPanel->SetActive(!shown);
}

// A new bar is hidden until its unit fights.
void MiGongUI::CreateHpBar(Ref<StatusC> unit, bool isHero, bool isBoss, bool isEnemy) {
  const bool isOwnHero = isHero && !isEnemy;
  // A unit that has a bar keeps it, so a second call changes nothing. An enemy hero gets a bar
  // only if he is a boss, and then the boss's kind.
  if (unit->myProgress || !(isOwnHero || isBoss)) return;
  const Slider& original = isOwnHero ? *HeroHpBarTemplate : *BossHpBarTemplate;
  const Ref<Object> bar = Copy(original.Owner(), {.parent = healthBarRoot});
  // A unit without a uiPos is followed by its own object.
  bar->Get<PointFollower>()->Follow(unit->uiPos ? unit->uiPos : Ref(unit->Owner()));
  unit->myProgress = bar->Get<Slider>();
  if (isOwnHero) heroProgressBar = unit->myProgress;
}

void MiGongUI::HideBattleHealthBars() {
  // The bars are only hidden, not destroyed, so each unit's myProgress stays usable. Unlike
  // CloseBossHpShow, this does not bring back the level line.
  for (const Ref<Object>& bar : healthBarRoot->Children()) bar->SetActive(false);
  BossUI->SetActive(false);
}

}  // namespace ember
