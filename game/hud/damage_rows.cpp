/*
 * Keeps damage totals in rows, ranks the rows and draws their bars. AddDamage and AddBearDamage
 * only add to the numbers; ShowRanking later sums the current view over all rows, orders them and
 * passes the sum to each Refresh as the full length of a bar. A tab press changes the view and
 * calls the derived class's RefreshDamageProgresses, which chooses the span to show.
 */
#include "game/hud/damage_rows.h"

#include <algorithm>
#include <numeric>

#include "engine/object/types.h"
#include "game/hud/named_buttons.h"

namespace ember {
namespace {

const RegisterComponent<DamageProgress> kRegistered("DamageProgress");

constexpr Color kChosenTabText = Color::Hex(0xb3c9e3);
constexpr Color kOtherTabText = Color::Hex(0x758599);

void StyleTab(const Button& tab, bool chosen) {
  tab.Owner().Get<Image>()->color.a = chosen ? 1 : 0;
  tab.Owner().GetBelow<Label>(Hidden::Include)->color = chosen ? kChosenTabText : kOtherTabText;
}

}  // namespace

int64_t DamageTotals::Of(DamageStatisticViewType view) const {
  return view == DamageStatisticViewType::Damage ? std::reduce(dealt.begin(), dealt.end()) : taken;
}

std::string DamageProgress::FormatStatisticValue(int64_t value) {
  if (value < 1000) return std::to_string(value);
  // The remainder is cut to one digit: 9999 gives 9 and 999 * 10 / 1000 = 9, so "9.9K"; 12999
  // gives "1.2W"; 1050 has a zero tenth and becomes "1K".
  const auto [unit, letter] = value > 9999 ? std::pair{10000, 'W'} : std::pair{1000, 'K'};
  const int64_t tenth = value % unit * 10 / unit;
  return tenth == 0 ? fmt::format("{}{}", value / unit, letter) : fmt::format("{}.{}{}", value / unit, tenth, letter);
}

void DamageProgress::Initialize(UnitDamageStatisticData record, Sprite icon) {
  data = std::move(record);
  UnitName->SetText(data.UnitName);
  UnitIcon->SetSprite(icon);
}

void DamageProgress::AddDamage(int damage, DamageType type) {
  // Each hit goes into both spans, so the round can be cleared without touching the whole battle.
  // A type outside the array throws.
  for (DamageTotals* totals : {&data.round, &data.wholeBattle}) totals->dealt.at(static_cast<size_t>(type)) += damage;
}

void DamageProgress::AddBearDamage(int damage) {
  for (DamageTotals* totals : {&data.round, &data.wholeBattle}) totals->taken += damage;
}

void DamageProgress::Refresh(const DamageTotals& totals, DamageStatisticViewType view, int64_t all) {
  AllDamage->SetText(FormatStatisticValue(totals.Of(view)));
  const bool showsDealt = view == DamageStatisticViewType::Damage;
  // Damage taken is not split by type: it fills the first segment, and the zeros behind it hide
  // the others.
  const std::array<int64_t, kDamageTypeCount> amounts = showsDealt ? totals.dealt : decltype(amounts){totals.taken};
  for (int i = 0; i < kDamageTypeCount; ++i) {
    Object& segment = *ProgressImageRoot->Owner().Child(i);
    segment.SetActive(amounts[i] > 0);
    // Also keeps the division below from a sum of zero, when no row has any damage.
    if (amounts[i] <= 0) continue;
    segment.Get<Image>()->color = showsDealt ? damageTypeColors.at(i) : BearDamageProgressColor;
    // On a bar 200 wide, 250 out of 1000 gives a segment of 50.
    segment.Get<Rect>()->SetWidth(ProgressImageRoot->OwnSize().x * static_cast<float>(amounts[i]) / all);
  }
}

void DamageRows::OnCreated() {
  OnPress(DamageTongji_Btn, *this, &DamageRows::ShowDamageTongji);
  OnPress(BearTongji_Btn, *this, &DamageRows::BearTongjiTongji);
  StyleTabs();
}

void DamageRows::SwitchView(DamageStatisticViewType view) {
  currentViewType_ = view;
  StyleTabs();
  RefreshDamageProgresses();
}

void DamageRows::StyleTabs() {
  StyleTab(*DamageTongji_Btn, currentViewType_ == DamageStatisticViewType::Damage);
  StyleTab(*BearTongji_Btn, currentViewType_ == DamageStatisticViewType::BearDamage);
}

std::vector<Ref<DamageProgress>> DamageRows::Ranking(Span span, DamageStatisticViewType view) const {
  std::vector<Ref<DamageProgress>> ranking = damageProgresses_;
  std::ranges::sort(ranking, {}, [&](const Ref<DamageProgress>& row) {
    // The negated total puts the largest first, and equal totals go by the lower stable order.
    // Totals of 500 with order 1, 500 with order 0 and 900 rank as the third, the second, the
    // first.
    return std::pair{-(row->data.*span).Of(view), row->stableOrder[static_cast<size_t>(view)]};
  });
  return ranking;
}

void DamageRows::ShowRanking(Span span) {
  int64_t all = 0;
  // The sum must be complete before the first row is drawn, as each share depends on it.
  for (const Ref<DamageProgress>& row : damageProgresses_) all += (row->data.*span).Of(currentViewType_);
  int place = 0;
  for (const Ref<DamageProgress>& row : Ranking(span, currentViewType_)) {
    if (row->Owner().SiblingIndex() != place) row->Owner().SetSiblingIndex(place);
    row->Refresh(row->data.*span, currentViewType_, all);
    ++place;
  }
}

}  // namespace ember
