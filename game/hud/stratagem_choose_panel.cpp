/*
 * Runs the choice of one stratagem pool in two modes that share one window, one list of cards and
 * one stored callback. Both ways in go through Open, which resets the choice, the tweens and the
 * fade before it fills the list. Before a battle a tap marks a card and Confirm reports it. In a
 * battle the tap itself reports the pool and starts the fade, and the second callback follows when
 * the fade ends. The mode decides which taps still count.
 */
#include "game/hud/stratagem_choose_panel.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/wan_fa_type.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/hud/stratagem_item.h"
#include "game/level/level_parts.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr float kDropHeight = 220, kDropSeconds = 1.1f, kFadeSeconds = 1;

const RegisterComponent<StratagemChoosePanel> kRegistered("StratagemChoosePanel");

}  // namespace

void StratagemChoosePanel::OnCreated() {
  const auto dismiss = [this] {
    // In a battle a tap on the shade does nothing. Before one, it closes the panel and leaves the
    // stored callback uncalled.
    if (mode_ == Mode::BeforeBattle) Owner().SetActive(false);
  };
  SetListener(Close_Btn, dismiss);
  SetListener(shade, dismiss);
  SetListener(Confirm_Btn, [this] { Confirm(); });
}

void StratagemChoosePanel::ShowPanel(int poolId, PoolCallback callback) {
  std::vector<int> all;
  for (const auto& [id, cards] : Tables().GetStratagemsPoolDicByPoolId()) all.push_back(id);
  Open(Mode::BeforeBattle, all, std::move(callback));
  if (all.empty()) return;
  // The place in `all` serves as the place among the children, so the cards must stand in the
  // order of the ids. With pools 3, 5, 8 and poolId 5 the index is 1.
  const auto listed = std::ranges::find(all, poolId);
  const int index = listed == all.end() ? 0 : static_cast<int>(listed - all.begin());
  SelectStratagemItem(Content->Child(index)->Get<StratagemItem>());
}

void StratagemChoosePanel::ShowBattleStratagemChoices(const std::vector<int>& poolIds, PoolCallback onSelected,
                                                      std::function<void()> onFadeCompleted) {
  std::vector<int> offered = poolIds;
  // StratagemItem::Show reads its first card with at(0), which throws on an empty list, so pools
  // without cards must go before the cards are made.
  std::erase_if(offered, [](int id) { return Tables().GetStratagemsByPoolId(id).empty(); });
  if (offered.empty()) {
    if (onSelected) onSelected(0);
    if (onFadeCompleted) onFadeCompleted();
    return;
  }
  // The window would cover it.
  if (const auto meter = DamageMeter()) meter->Hide();
  starNote->SetActive(PlayMode() == WanFaType::Normal);
  Open(Mode::InBattle, offered, std::move(onSelected));
  // Open clears this callback, so it can be stored only afterwards.
  battleFadeCompletedCallback = std::move(onFadeCompleted);
  PlayBattleShowAnimation();
}

void StratagemChoosePanel::Open(Mode mode, const std::vector<int>& poolIds, PoolCallback callback) {
  mode_ = mode;
  curPoolId = 0;
  _callback = std::move(callback);
  battleFadeCompletedCallback = nullptr;
  // A drop or fade left from an earlier opening would go on changing the window, or switch the
  // panel off, so both end before the position and the alpha are put back.
  Kill(battleShowTween);
  Kill(battleFadeTween);
  window->Get<Rect>()->SetAnchoredPosition({0, 0});
  battleCanvasGroup->alpha = 1;
  battleCanvasGroup->blocksHits = true;
  SetGoActive(Confirm_Btn, mode == Mode::BeforeBattle);
  SetGoActive(Close_Btn, mode == Mode::BeforeBattle);
  Owner().SetActive(true);
  ShowCopies(*stratagemItemPrefab, Content, poolIds, [this](Object& card, int poolId) {
    const Ref<StratagemItem> item = card.Get<StratagemItem>();
    item->Show(Tables().GetStratagemsByPoolId(poolId), false, [this, item] { SelectStratagemItem(item); });
  });
  scrollRect->SetRelativeX(0);
}

void StratagemChoosePanel::SelectStratagemItem(Ref<StratagemItem> stratagemItem) {
  // After the choice in a battle the mode is Fading, so a second tap during the fade can't report
  // another pool.
  if (!stratagemItem || stratagemItem->IsLocked() || mode_ == Mode::Fading) return;
  curPoolId = stratagemItem->PoolId();
  for (const Ref<StratagemItem>& item : Content->GetAllBelow<StratagemItem>(Hidden::Include)) {
    item->Select(item == stratagemItem);
  }
  if (mode_ != Mode::InBattle) return;
  // The fade begins first, so that a callback which opens the panel anew also ends it.
  PlayBattleFadeOut();
  // Taken out of the member before it runs, because the callback may open the panel anew and store
  // its own, which must stay.
  if (const PoolCallback selected = std::exchange(_callback, nullptr)) selected(curPoolId);
}

void StratagemChoosePanel::Confirm() {
  // Open sets the id to 0, so a press with no card marked does nothing.
  if (curPoolId <= 0) return;
  // Closed before the callback runs, so that a callback which opens the panel again isn't undone.
  Owner().SetActive(false);
  if (_callback) _callback(curPoolId);
}

void StratagemChoosePanel::PlayBattleShowAnimation() {
  const Ref<Rect> rect = window->Get<Rect>();
  rect->SetAnchoredPosition({0, kDropHeight});
  battleShowTween = MoveAnchoredTo(rect, {0, 0}, kDropSeconds)->SetEase(Ease::OutBounce)->OnRealTime();
}

void StratagemChoosePanel::PlayBattleFadeOut() {
  mode_ = Mode::Fading;
  battleCanvasGroup->blocksHits = false;
  battleFadeTween = FadeTo(battleCanvasGroup, 0, kFadeSeconds)->OnRealTime()->OnComplete([this] {
    Owner().SetActive(false);
    // Emptied before the call, so it runs once and may itself start the next choice.
    if (const auto completed = std::exchange(battleFadeCompletedCallback, nullptr)) completed();
  });
}

}  // namespace ember
