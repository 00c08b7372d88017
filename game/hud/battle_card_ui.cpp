#include "game/hud/battle_card_ui.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/ui/rect.h"
#include "game/hud/card_item.h"
#include "game/hud/card_row.h"
#include "game/level/cards/card_move.h"
#include "game/level/cards/card_type.h"

namespace ember {
namespace {

const RegisterComponent<BattleCardUI> kRegistered("BattleCardUI");

constexpr float kRestingY = -192;  // only a card's picture and name are seen
constexpr int kCardsAtSpacing = 4;
constexpr float kCloserPerCard = 30;
constexpr float kLeastSeenWidth = 64;

}  // namespace

void BattleCardUI::ShowBattleCard(std::string_view cards) {
  CardMove::PreloadCardSounds();
  ShowCards(cardItemList, *cardItem, cardParentTrans, cards);
  UpdateLayout();
}

void BattleCardUI::AddCard(int cardId, CardType type) {
  const auto spare = std::ranges::find_if(cardItemList, [](const auto& card) { return !card->Owner().IsActive(); });
  if (spare == cardItemList.end()) {
    AddSpareCard(cardItemList, *cardItem, cardParentTrans);
  } else {
    std::rotate(spare, spare + 1, cardItemList.end());
  }
  CardItem& card = *cardItemList.back();
  card.SetInfo(type, cardId);
  card.Owner().MakeLastSibling();
  card.Owner().SetActive(true);
  UpdateLayout();
  const Ref<CardMove> move = card.Owner().Get<CardMove>();
  move->InitializePosition(card.Owner().Get<Rect>()->AnchoredPosition());
  move->ResetCard();
}

void BattleCardUI::UpdateLayout() {
  const CardPool cards = Cards();
  const float count = cards.size();
  const float cardWidth = cardItem->Get<Rect>()->Width();
  const float step = std::max(cardWidth + spacing - kCloserPerCard * (count - kCardsAtSpacing), kLeastSeenWidth);
  float x = std::max(0.f, (parentRect->Width() - cardWidth - step * (count - 1)) / 2);
  for (const Ref<CardItem>& card : cards) {
    PlaceCard(*card, {x, kRestingY});
    x += step;
  }
}

CardPool BattleCardUI::Cards() const { return ShownCards(cardItemList); }

int BattleCardUI::GetHandCard() const {
  return std::ranges::count_if(cardItemList, [](const auto& card) { return card->Owner().IsActive(); });
}

std::string BattleCardUI::GetHandCardInfoString() const {
  std::vector<Card> hand;
  for (const Ref<CardItem>& card : Cards()) hand.push_back({card->CurCardType, card->CardId});
  return HandText(hand);
}

}  // namespace ember
