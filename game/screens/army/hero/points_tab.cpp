/*
 * Lets the player try out a spread of points before it is saved. JiDianInterFacePanel starts with
 * nothing pending, Spread moves points between the rest and pending_, and Save adds them to the
 * record. Until then the record is untouched, so what remains is always upNum less the pending
 * sum.
 */
#include "game/screens/army/hero/points_tab.h"

#include <numeric>

#include "game/framework/sound_system.h"
#include "game/player/request_helpers.h"
#include "game/screens/army/hero/advance_panel.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kLargeStep = 5;

Task<> Wash(ShownHero hero) {
  const int all = hero.record->heroRank * kPointsAStar;
  // With every point unspent there is nothing to give back, so no gems are asked for.
  if (hero.record->upNum == all) co_return;
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::Gem100, 0, 0)) co_return;
  for (const PointsTab::Attribute& attribute : PointsTab::kAttributes) *hero.record.*attribute.spent = 0;
  hero.record->upNum = all;
  hero.Save();
}

}  // namespace

void PointsTab::JiDianInterFacePanel(const ShownHero& hero) {
  hero_ = hero;
  pending_ = {};
  one_Toggle->Set(true);
  for (size_t i = 0; i < kCount; ++i) {
    SetListener(rows[i].Button_inc, [this, i] { Spread(i, +1); });
    SetListener(rows[i].Button_sub, [this, i] { Spread(i, -1); });
  }
  SetListener(Refine_Btn, [this] { Save(); });
  SetListener(WashThePoint_Btn, [hero] { Wash(hero); });
  ShowPoints();
}

int PointsTab::Remaining() const { return hero_.record->upNum - std::reduce(pending_.begin(), pending_.end()); }

void PointsTab::Spread(size_t attribute, int direction) {
  const int change = direction * (five_Toggle->IsOn() ? kLargeStep : 1);
  // A step is taken whole or not at all: with 3 points left, a step of 5 does nothing. Points
  // saved earlier cannot be taken back here, because pending_ stops at 0.
  if (change > Remaining() || pending_[attribute] + change < 0) return;
  pending_[attribute] += change;
  ShowPoints();
}

void PointsTab::ShowPoints() const {
  TheRemainingPoints_Text->SetText(std::to_string(Remaining()));
  ShowPromise(Refine_Btn, Remaining() != hero_.record->upNum);
  for (size_t i = 0; i < kCount; ++i) {
    rows[i].total->SetText(std::to_string(*hero_.record.*kAttributes[i].spent + pending_[i]));
    rows[i].pending->SetText(std::to_string(pending_[i]));
    rows[i].added->SetText(pending_[i] > 0 ? fmt::format("+{}", pending_[i]) : "");
  }
}

void PointsTab::Save() {
  // Saving redraws the screen, which opens this tab anew and assigns hero_; the copy keeps the
  // record and callback in use until the end.
  const ShownHero hero = hero_;
  if (Remaining() == hero.record->upNum) return;
  // Must come before pending_ is cleared by the redraw: 10 points with 3 and 2 pending leave 5.
  hero.record->upNum = Remaining();
  for (size_t i = 0; i < kCount; ++i) *hero.record.*kAttributes[i].spent += pending_[i];
  if (hero.record->skills.empty()) hero.record->skills = hero.row->Skill.empty() ? "0" : hero.row->Skill;
  hero.Save();
  Audio().Play("troopUpSfx", SoundLayer::UI);
}

}  // namespace ember
