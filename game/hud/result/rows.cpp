/*
 * Fills the rows of rewards, experience and troops. An experience row is set going by Climb, which
 * stores where the bar starts and where it must end. Step then moves it on with game time through
 * TakeStep and redraws it with ShowBar, until level and fill both match the goal. WinTeamItem
 * extends ShowBar to show the numbers as well.
 */
#include "game/hud/result/rows.h"

#include "engine/base/number.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/particles/particles.h"
#include "engine/object/types.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_tools.h"
#include "game/hud/creature_icon.h"

namespace ember {
namespace {

const RegisterComponent<WinRewardItem> kReward("WinRewardItem");
const RegisterComponent<WinTeamItem> kTeam("WinTeamItem");
const RegisterComponent<WinHeroItem> kHero("WinHeroItem");
const RegisterComponent<WinTroopItem> kTroop("WinTroopItem");

constexpr float kStepSeconds = 0.03f;
constexpr float kStepOfALevel = 0.01f;  // the more levels there are to climb, the faster the bar runs
constexpr int kStepsWithinALevel = 30;
constexpr float SettlementHeroModelScale = 0.35f;

}  // namespace

void WinRewardItem::ShowPrsRes(std::string_view entry) { UIToolsHelper::ShowPrsRes(Owner(), entry); }
// Goes through the text form, so both overloads draw a reward in the same way.
void WinRewardItem::ShowPrsRes(const RewardEntry& reward) { ShowPrsRes(RewardListText({reward})); }

void ExpRow::Climb(const ExpGain& gain) {
  curLv = gain.oldLv;
  endLv = gain.newLv;
  curExpFactor = gain.oldExpFactor;
  endExpFactor = gain.newExpFactor;
  // From level 3 to 5 a step is 3 * 0.01 = 0.03 of the bar. Within one level the way is cut into
  // 30 steps: from 0.2 to 0.8 each is 0.02.
  calStep = endLv > curLv ? (endLv - curLv + 1) * kStepOfALevel : (endExpFactor - curExpFactor) / kStepsWithinALevel;
  tempExpTime = 0;
  ShowBar();
}

void ExpRow::Step() {
  // The exact comparison of floats works because TakeStep ends on endExpFactor itself, through
  // std::min, and not merely near it.
  if (IsAtEnd()) return;
  tempExpTime += Clock::Delta();
  if (tempExpTime <= kStepSeconds) return;
  // Time left over is dropped, so a frame makes one step at most and a slow frame does not make
  // the bar jump.
  tempExpTime = 0;
  TakeStep();
  ShowBar();
}

void ExpRow::TakeStep() {
  // While levels remain, the bar runs to exactly 1. The next step raises the level and starts
  // again from 0, so the full bar is seen before it empties.
  if (curLv == endLv || curExpFactor < 1) {
    curExpFactor = std::min(curExpFactor + calStep, curLv < endLv ? 1 : endExpFactor);
    return;
  }
  ++curLv;
  curExpFactor = 0;
  PlayParticles(*flash);
}

void ExpRow::ShowBar() {
  heroLvText->SetText(std::to_string(curLv));
  expSlider->SetFill(curExpFactor);
}

void WinTeamItem::SetHeroExpInfo(const ExpGain& gain) {
  expText->SetText(fmt::format("[ +{} ]", gain.gain));
  Climb(gain);
}

void WinTeamItem::ShowBar() {
  ExpRow::ShowBar();
  // A negative amount is treated as 0, and the text then reads "0/0".
  const int needed = std::max(0, ExpOfLevel(Tables().GetPlayerEXPList(), curLv));
  // Turns the fill back into points: 0.25 of 200 is shown as "50/200".
  expProgressText->SetText(fmt::format("{}/{}", Round(curExpFactor * needed), needed));
}

void WinHeroItem::SetHeroExpInfo(int heroId, const ExpGain& gain) {
  heroImage->SetSprite(CreatureIcon(heroId, Tables().GetBaseCreatureDataByID(heroId)->Icon));
  ShowGain(gain);
}

void WinHeroItem::SetMainHeroExpInfo(int heroId, const ExpGain& gain) {
  const Rec<Creature> hero = Tables().GetBaseCreatureDataByID(heroId);
  heroName->SetText(hero->Name);
  // Clears away an earlier figure, so that filling the row again does not leave two. If no new one
  // can be made the place stays empty, but name and gain are still shown.
  DestroyChildren(*heroSpineParent);
  if (const Ref<Object> figure = MakeFigureWidget(hero->Icon)) {
    figure->SetParent(heroSpineParent, Keep::LocalPlacement);
    figure->SetLocalScale({SettlementHeroModelScale, SettlementHeroModelScale, 1});
  }
  ShowGain(gain);
}

void WinHeroItem::ShowGain(const ExpGain& gain) {
  expText->SetText(fmt::format("+{}", gain.gain));
  Climb(gain);
}

void WinTroopItem::SetInfo(int troopId, int number) {
  troopImage->SetSprite(Atlases().GetSprite(AtlasType::Budui, Tables().GetBaseCreatureDataByID(troopId)->Icon));
  troopLoseText->SetText(fmt::format("[{}]", number));
}

}  // namespace ember
