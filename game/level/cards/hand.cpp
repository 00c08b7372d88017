/*
 * Keeps the cards the player holds and carries out the ways in which they come and go. A card
 * enters through Numbered, which looks up its form and price and gives it a number, and a single
 * card leaves through Remove, which finds it by that number. Callers name cards by place, but
 * places shift when a card further left goes, so the methods copy the card first and work with its
 * number. Listeners are told after the list has changed, and so read the new hand.
 */
#include "game/level/cards/hand.h"

#include <algorithm>

#include "game/data/tables/all_config_controller.h"
#include "game/framework/sound_system.h"
#include "game/level/cards/board_look.h"
#include "game/level/cards/draws.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/play_card.h"
#include "game/level/cards/sell_place.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/troop_form.h"

namespace ember {
namespace {

constexpr std::string_view kWhere = "the hand";

bool IsCardPhase() { return Game().IsInPhase(GamePhase::CardUsage); }

// The calendar and the phase's flag come first, so that the tower's deal, tried last, finds the
// hero already placed.
void NoteHeroPlaced() {
  GameManager& manager = Game();
  manager.calendar.PlaceHero();
  manager.PhaseOf<CardUsagePhase>().PlaceHero = true;
  manager.PhaseOf<CardUsagePhase>().TryDealHuanJinInitialCardsAfterHeroPlaced();
}

}  // namespace

// A hero or troop is placed by the id of its form, while the card itself keeps its own id, which
// is the one Text writes.
Card HandCard::Played() const { return {card.type, form ? form->ID : card.id}; }

HandCard CardInRun(Card card) {
  // The price is copied here, so a card in the hand keeps the one it had when it came.
  const auto creature = [&](const Rec<Creature>& form) { return HandCard{card, form, form->Shop}; };
  switch (card.type) {
    case CardType::Hero: return creature(Tables().GetBaseCreatureDataByID(card.id));
    case CardType::Troop: return creature(FormInRun(card.id));
    case CardType::Skill: return {card, nullptr, Tables().GetSkillsLvid(card.id, GetSkillCardLevel(card.id))->BuyPrice};
    case CardType::Building:
    case CardType::Magic: return {card, nullptr, Tables().GetStratagem(card.id)->Price};
    default: Fail("no card is of the kind {}", static_cast<int>(card.type));
  }
}

void CardHand::Deal(std::string_view cards) {
  // The new hand is built aside, because CardInRun throws for an id without a row; the old hand
  // then stays as it was. Listeners hear of the whole deal once.
  std::vector<HandCard> dealt;
  for (const Card card : ParseHand(cards)) dealt.push_back(Numbered(card));
  cards_ = std::move(dealt);
  changed.Raise(kWhere);
}

void CardHand::Add(Card card) {
  cards_.push_back(Numbered(card));
  changed.Raise(kWhere);
}

bool CardHand::Play(int place, MyGrid& cell) {
  const HandCard card = cards_.at(place);
  // The phase is checked first, so outside it nothing is tried on the cell. A card that PlayCard
  // refuses stays in the hand.
  if (!IsCardPhase() || !PlayCard(card.Played(), cell)) return false;
  Remove(card.number);
  // Follows the removal, so that the hero card is already gone when the tower deals.
  if (card.card.type == CardType::Hero) NoteHeroPlaced();
  return true;
}

bool CardHand::Sell(int place) {
  if (!IsCardPhase()) return false;
  // Worked out before Discard, after which the place may belong to another card. A price of 7
  // brings 3.
  const int gold = SellingPrice(cards_.at(place).price);
  Discard(place);
  Audio().Play("coins", SoundLayer::UI);
  ShowBoardText(Game().sellPlace->Owner(), kOverBuilding, fmt::format("金币+{}", gold));
  return true;
}

void CardHand::Discard(int place) {
  const HandCard card = cards_.at(place);
  Master().ChangeStone(SellingPrice(card.price));
  Remove(card.number);
}

void CardHand::Lose(int count) {
  // SomeOf draws from its own copy of the hand, so removing cards inside the loop is harmless.
  // Listeners are told once for each card lost.
  for (const HandCard& card : SomeOf(cards_, count)) Remove(card.number);
}

int CardHand::PlaceOf(int number) const {
  const auto card = std::ranges::find(cards_, number, &HandCard::number);
  return card == cards_.end() ? -1 : static_cast<int>(card - cards_.begin());
}

std::string CardHand::Text() const {
  std::vector<Card> cards;
  for (const HandCard& held : cards_) cards.push_back(held.card);
  return HandText(cards);
}

HandCard CardHand::Numbered(Card card) {
  HandCard held = CardInRun(card);
  // Numbers start at 1 and are not used again, even after a new deal, so an old number cannot find
  // a newer card. 0 is left for cards in nobody's hand.
  held.number = ++lastNumber_;
  return held;
}

void CardHand::Remove(int number) {
  std::erase_if(cards_, [&](const HandCard& card) { return card.number == number; });
  changed.Raise(kWhere);
}

}  // namespace ember
