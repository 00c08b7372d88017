// The player's hand: what he holds, and how a card leaves it. How a card looks, and where it lies, is the HUD's.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/handlers.h"
#include "engine/base/rec.h"
#include "game/level/cards/card_type.h"

namespace ember {

class MyGrid;
struct Creature;

// What selling or discarding a card brings.
constexpr int SellingPrice(int price) { return price / 2; }

struct HandCard {
  Card card;
  Rec<Creature> form;  // in which a hero or troop is placed
  int price = 0;
  int number = 0;  // tells two cards of a kind apart, and stays

  // With the id of the form, as play_card.h takes it.
  Card Played() const;
};

// What the card is in this run, in nobody's hand. Throws for an id without a row.
HandCard CardInRun(Card card);

// The cards count from the left, and a new one comes last.
class CardHand {
 public:
  // Replaces the hand by the cards of a hand text.
  void Deal(std::string_view cards);
  void Add(Card card);

  // These two act in the card phase only. A card for which they answer true has left the hand.
  bool Play(int place, MyGrid& cell);
  // For half its price. Whether the cart is there is the caller's question.
  bool Sell(int place);
  // For half its price too, when an event asks for it.
  void Discard(int place);
  // At most so many, drawn at random, for nothing.
  void Lose(int count);

  const std::vector<HandCard>& Cards() const { return cards_; }
  int Count() const { return static_cast<int>(cards_.size()); }
  // The place of the card with this number, or -1.
  int PlaceOf(int number) const;
  std::string Text() const;

  Handlers<> changed;

 private:
  HandCard Numbered(Card card);
  void Remove(int number);

  std::vector<HandCard> cards_;
  int lastNumber_ = 0;
};

}  // namespace ember
