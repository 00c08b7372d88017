/*
 * Lays out the offered cards and carries out a press on one, in two uses told apart by choice_.
 * Without it the pressed card flies to the hand and on landing goes to the reward phase. With it
 * each press adds a card to the hand or discards one from it and counts down, until the panel
 * closes and the caller's function runs. Both uses share the card list and its layout.
 */
#include "game/hud/turn_card_ui.h"

#include "engine/object/types.h"
#include "engine/ui/canvas.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/card_row.h"
#include "game/hud/comon_tip.h"
#include "game/hud/enemy_preview.h"
#include "game/hud/hud_parts.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/named_buttons.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<TurnCardUI> kRegistered("TurnCardUI");

constexpr int kOfferedCards = 3;
constexpr float kGap = 48;
constexpr float kFlightSeconds = 0.3f;
constexpr float kFadeInSeconds = 0.35f;

}  // namespace

void TurnCardUI::OnCreated() {
  // Where there is no HideBtn, the button for a new roll isn't bound either.
  if (!HideBtn) return;
  OnPress(HideBtn->Get<Button>(), *this, &TurnCardUI::SwitchShow);
  OnPress("RollNewCard", *this, &TurnCardUI::RollNewCard);
}

CardPool TurnCardUI::Cards() const { return ShownCards(cardItemList); }

void TurnCardUI::ShowBattleRewardCard(std::string_view cards) {
  Hud().enemyPreview->Hide();
  Owner().SetActive(true);
  ShowOffer(true);
  CurSelectCardItem = {};
  ShowCards(cardItemList, cardItem->Owner(), cardParentTrans->Owner(), cards);
  LayOutOffer(cardItemList, *cardParentTrans, kGap);
}

void TurnCardUI::ShowOffer(bool shown) {
  Tip->SetActive(shown);
  cardParentTrans->Owner().SetActive(shown);
  if (!HideBtn) return;
  HideBtn->SetActive(true);
  // The caption names what the next press brings: the board while the offer shows, the offer while
  // it is hidden.
  HideBtn->GetBelow<Label>(Hidden::Include)->SetText(shown ? "查看棋盘" : "返回选牌");
}

// Another press resets the flying card, and so ends its flight.
void TurnCardUI::SwitchSelectCard(Ref<CardItem> card) {
  if (choice_) return SelectEventCard(card);
  CurSelectCardItem = card;
  Tip->SetActive(false);
  // Without the button the player can't switch to the board while a card is flying. ShowOffer
  // brings it back.
  UIToolsHelper::SetGoActive(HideBtn, false);
  ScaleTo(card->Owner(), Vec3(0), kFlightSeconds);
  FlyTo(card->Owner(), battleCardUI->parentRect->Owner(), kFlightSeconds)->OnComplete([this] { TakeReward(); });
}

// Runs when the flight ends. The type and id are read from the card after HideCards, which must
// therefore leave them as they are.
void TurnCardUI::TakeReward() {
  HideCards(cardItemList);
  Game().PhaseOf<CardRewardPhase>().Take({CurSelectCardItem->CurCardType, CurSelectCardItem->CardId});
}

void TurnCardUI::SwitchShow() {
  // The frame's active state tells which side is shown now; `showsBoard` is the side after this
  // press.
  const bool showsBoard = Tip->IsActive();
  ShowOffer(!showsBoard);
  battleCardUI->Owner().SetActive(showsBoard);
  TopBar().SetYearProgressVisible(showsBoard);
  Tips().ShowAllTroopLevelTip();  // a look at the enemy may have hidden them
  // In the card phase the preview is refreshed even when the offer returns; outside it, the
  // preview goes with the board.
  if (showsBoard || Game().IsInPhase(GamePhase::CardUsage)) {
    Armies().RefreshEnemyPreview();
  } else {
    Hud().enemyPreview->Hide();
  }
}

void TurnCardUI::RollNewCard() {
  if (!Master().CheckEnoughMoney(kRollPrice, false)) return;
  ShowBattleRewardCard(Game().CalEveryTurnCard(kOfferedCards));
}

void TurnCardUI::ShowEventCardSelection(std::string_view cards, int count, bool discard, CardPool sources,
                                        std::function<void()> finished) {
  choice_ = {discard, count, std::move(sources), std::move(finished)};
  ShowBattleRewardCard(cards);
  for (const Ref<CardItem>& card : Cards()) card->ShowRefund(discard);
  // ShowBattleRewardCard has just switched this button on through ShowOffer, so it can be hidden
  // only after that call.
  UIToolsHelper::SetGoActive(HideBtn, false);
  EventCardShow();
  // With a count of 0 or no cards this ends the choice at once, and `finished` runs before the
  // function returns.
  PromptOrFinish();
}

void TurnCardUI::EventCardShow() {
  const Ref<FadeGroup> group = Owner().GetOrAdd<FadeGroup>();
  KillTweensOf(Owner());
  group->alpha = 0;
  // Presses count only once the fade is complete, after 0.35 seconds of real time.
  group->interactable = false;
  FadeTo(group, 1, kFadeInSeconds)->OnRealTime()->OnComplete([group] { group->interactable = true; });
}

void TurnCardUI::SelectEventCard(Ref<CardItem> card) {
  // A card already taken is inactive, so a second press on it isn't counted.
  if (!choice_ || !card || !card->Owner().IsActive()) return;
  if (!choice_->discards) {
    battleCardUI->AddCard(card->CardId, card->CurCardType);
  } else if (!Discard(card)) {
    // A discard that fails leaves the card in the offer and the count as it was.
    return;
  }
  card->Owner().SetActive(false);
  --choice_->remaining;
  PromptOrFinish();
}

bool TurnCardUI::Discard(Ref<CardItem> card) {
  // The offer's index is also the index into `sources`: with 3 sources an index of 3 finds none,
  // and the discard is refused.
  const Ref<CardItem> source = card->index < std::ssize(choice_->sources) ? choice_->sources[card->index] : nullptr;
  return source && source->Owner().IsActive() && DiscardFromHand(*source);
}

void TurnCardUI::PromptOrFinish() {
  // Asking for 3 cards from an offer of 2 ends after the second, since none is left to take.
  if (choice_->remaining <= 0 || Cards().empty()) return FinishEventCardSelection();
  if (TipText)
    TipText->SetText(Format(choice_->discards ? "请选择卡牌丢弃{0}" : "请选择战利品，剩余{0}", choice_->remaining));
}

void TurnCardUI::FinishEventCardSelection() {
  // Emptied first, so that `finished` may start another selection without having it wiped here.
  // With no choice open, the call just closes the panel.
  const std::optional<EventChoice> ended = std::exchange(choice_, {});
  HideCards(cardItemList);
  KillTweensOf(Owner());
  Owner().SetActive(false);
  if (ended && ended->finished) ended->finished();
}

}  // namespace ember
