/*
 * Shows an event with its choices and hands the effects of the chosen one to the event phase.
 * ChooseEvent has the effects prepared, Commit keeps them in pendingEvents_ and locks the rows,
 * and a wager spins the wheel before it goes on. CarryOut then fades the panel, after the card
 * selection if there is one, and CompleteEventSelection closes it. Switching the panel off runs
 * StopMoving, which clears pendingEvents_, so effects must be taken out before that.
 */
#include "game/hud/event_panel.h"

#include "engine/base/random.h"
#include "engine/object/types.h"
#include "engine/ui/canvas.h"
#include "game/data/tables/level_rows.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_tools.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/level_parts.h"

namespace ember {
namespace {

const RegisterComponent<EventPanel> kPanelRegistered("EventPanel");
const RegisterComponent<SelectUi> kRowRegistered("SelectUi");

constexpr float kDropHeight = 220;
constexpr float kDropSeconds = 1.1f;
constexpr float kFadeSeconds = 1.5f;
constexpr float kRestAfterSpin = 0.5f;

// The pointer speeds up, runs and slows down.
struct SpinStage {
  float share, seconds;
  Ease ease;
};
// The shares are of the whole angle and add nothing up: the stages end at 12, 70 and 100 percent
// of it, after 2.8 seconds in all.
constexpr SpinStage kSpin[] = {{0.12f, 0.55f, Ease::InQuad}, {0.7f, 0.75f, Ease::Linear}, {1, 1.5f, Ease::OutQuint}};

// Clockwise from the top, where the half of a loss begins.
float SpinAngle(bool won) {
  static Dice dice(1);
  const int turns = dice.Int(4, 8);
  // Whole turns leave the half unchanged. With 5 turns and a draw of 40 a loss stops at 1840,
  // which is 40 past the top, and a win at 2020, which is 220. Drawing from 1 to 179 keeps the
  // pointer off the borders.
  return 360.f * turns + (won ? 180 : 0) + dice.Float(1, 179);
}

Sprite PictureOf(const RougeEvent& event) {
  const Sprite own = Atlases().TryGetSprite(AtlasType::Univer, event.PoolIcon);
  return own ? own : Atlases().GetSprite(AtlasType::Univer, "shilaimu");
}

void Lock(SelectUi& row, bool locked, bool chosen) {
  row.HighLine->SetActive(chosen);
  row.button->interactable = !locked;
  row.button->showsState = !chosen;
}

}  // namespace

std::string WagerText(std::string_view detail) {
  std::string text(detail);
  // The marks go and what they enclose stays, so "[a](b)" is offered as "ab".
  std::erase_if(text, [](char c) { return c == '[' || c == ']' || c == '(' || c == ')'; });
  return text;
}

std::string WagerOutcomeText(std::string_view detail, bool won) {
  const size_t open = detail.find(won ? '[' : '(');
  const size_t close = detail.find(won ? ']' : ')', open);
  // From "[a](b)" a win takes "a" and a loss "b". If a mark is missing, close is npos and the
  // whole text is used.
  const std::string_view outcome = close == detail.npos ? detail : detail.substr(open + 1, close - open - 1);
  return fmt::format("{}{}", won ? "你赢了！" : "你输了，", outcome);
}

void EventPanel::OnCreated() {
  for (const Ref<SelectUi>& row : SelectUis) {
    // The choice is read from the row at the press, so one listener serves each event the row
    // shows later.
    UIToolsHelper::SetListener(row->button, [this, row] { ChooseEvent(row, row->choice); });
  }
}

void EventPanel::ShowEvent(const std::vector<Rec<RougeEvent>>& events) {
  if (events.empty()) return;
  // The scroll would cover it.
  if (const auto meter = DamageMeter()) meter->Hide();
  Owner().SetActive(false);  // ends what is left of the last one
  Owner().SetActive(true);
  isSelecting = false;
  // FadeOut leaves the panel at alpha 0 and without hits, so both are restored for the new event.
  Owner().Get<FadeGroup>()->alpha = 1;
  Owner().Get<FadeGroup>()->blocksHits = true;

  EventTitle->SetText(events[0]->CardName);
  EventInfo->SetText(events[0]->Detail);
  EventSprite->SetSprite(PictureOf(*events[0]));
  const size_t choices = events.size() - 1;
  if (choices > SelectUis.size()) {
    LogWarning("事件选项数量超过 EventPanel 已配置的 SelectUis 数量：{}/{}", choices, SelectUis.size());
  }
  // With three events the first two rows get events 1 and 2. Rows beyond the choices get null,
  // which switches them off; choices beyond the rows are not shown.
  for (size_t i = 0; i < SelectUis.size(); ++i) ShowChoice(*SelectUis[i], i < choices ? events[i + 1] : nullptr);

  Content->Get<Rect>()->SetAnchoredPosition({0, kDropHeight});
  MoveAnchoredTo(Content->Get<Rect>(), Vec2(0), kDropSeconds)->SetEase(Ease::OutBounce);
}

void EventPanel::ShowChoice(SelectUi& row, Rec<RougeEvent> choice) {
  row.choice = choice;
  row.Owner().SetActive(static_cast<bool>(choice));
  if (!choice) return;
  Lock(row, false, false);
  row.title->SetText("【" + choice->CardName + "】");
  row.result->SetText(IsRouletteEvent(choice->CardValue) ? WagerText(choice->Detail) : choice->Detail);
}

void EventPanel::StopMoving() {
  for (const Ref<Object>& moved : {Ref(Owner()), Content, ZhuanPanPointerRoot}) KillTweensOf(*moved);
  ZhuanPanRoot->SetActive(false);
  pendingEvents_.clear();
}

void EventPanel::ChooseEvent(Ref<SelectUi> row, Rec<RougeEvent> choice) {
  // Once a choice is committed, further presses end here until ShowEvent resets the flag.
  if (isSelecting || !row || !choice) return;
  if (IsRouletteEvent(choice->CardValue)) {
    // The outcome is settled here together with its effects. The wheel decides nothing, it
    // receives isWin.
    std::optional<RouletteOutcome> outcome = RandomEventManager::TryPrepareRouletteSelect(choice->CardValue);
    if (!outcome) return;
    Commit(row, std::move(outcome->effects));
    StartRoutine(Spin(row, choice->Detail, outcome->isWin));
  } else if (std::optional<EventEffects> effects = RandomEventManager::TryPrepareSelect(choice->CardValue)) {
    Commit(row, std::move(*effects));
    CarryOut();
  }
}

void EventPanel::Commit(Ref<SelectUi> chosen, std::vector<std::string> effects) {
  isSelecting = true;
  pendingEvents_ = std::move(effects);
  for (const Ref<SelectUi>& row : SelectUis) Lock(*row, true, row == chosen);
}

// The text is taken by value because it is read after the waits, when the caller has long
// returned.
Routine EventPanel::Spin(Ref<SelectUi> row, std::string detail, bool won) {
  ZhuanPanRoot->SetActive(true);
  // The stages turn to angles counted from the top, so the pointer has to start there.
  ZhuanPanPointerRoot->SetLocalAngles(Vec3(0));
  const float angle = SpinAngle(won);
  const Ref<Tween> spin = Sequence(ZhuanPanPointerRoot)->OnRealTime();
  for (const SpinStage& stage : kSpin) {
    // For an angle of 2020 the targets are -242.4, -1414 and -2020.
    spin->Append(TurnTo(ZhuanPanPointerRoot, {0, 0, -angle * stage.share}, stage.seconds)->SetEase(stage.ease));
  }
  co_await Until([spin] { return !spin; });
  co_await RealSeconds(kRestAfterSpin);
  ZhuanPanRoot->SetActive(false);
  row->result->SetText(WagerOutcomeText(detail, won));
  CarryOut();
}

// Cards are chosen while the panel still stands; all else happens when it has gone.
void EventPanel::CarryOut() {
  if (!HasEventCardSelection(pendingEvents_)) return FadeOut();
  RandomEventManager& events = *Game().randomEventManager;
  // The effects leave pendingEvents_ here, so CompleteEventSelection later passes on an empty list
  // and they are not handed over twice.
  events.ExecuteEventCardSelectionSequence(std::exchange(pendingEvents_, {}), [self = Ref(this)] {
    if (self) self->FadeOut();
  });
}

// Late, so that the outcome of a wager can be read.
void EventPanel::FadeOut() {
  const Ref<FadeGroup> group = Owner().Get<FadeGroup>();
  group->blocksHits = false;
  FadeTo(group, 0, kFadeSeconds)->SetEase(Ease::InQuad)->OnComplete([this] { CompleteEventSelection(); });
}

void EventPanel::CompleteEventSelection() {
  // Taken out first, because switching the panel off clears the list. The phase is told last, when
  // the panel is already gone.
  const EventEffects effects = std::exchange(pendingEvents_, {});
  Owner().SetActive(false);
  Game().PhaseOf<EventPhase>().Choose(effects);
}

}  // namespace ember
