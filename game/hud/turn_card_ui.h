// Cards offered over the board. As the reward of a fight, the one that is pressed flies into the hand. For an event, so
// many are picked, or so many of the hand are given up for half their price.
#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/object/object.h"

namespace ember {

class BattleCardUI;
class CardItem;
class Label;
class Rect;

class TurnCardUI : public Component {
 public:
  static constexpr int kRollPrice = 10;

  // `cards` is a hand text.
  void ShowBattleRewardCard(std::string_view cards);
  // A press on an offered card, in either use.
  void SwitchSelectCard(Ref<CardItem> card);
  // The offer is whole again when a flying card turns round.
  void TakeBackPick() { ShowOffer(true); }
  // From the offer to the board, and back.
  void SwitchShow();
  void RollNewCard();

  // For a discard, `sources` are the hand's cards in the order of the offer. `finished` is called once, and last.
  void ShowEventCardSelection(std::string_view cards, int count, bool discard, std::vector<Ref<CardItem>> sources,
                              std::function<void()> finished);
  void SelectEventCard(Ref<CardItem> card);
  void FinishEventCardSelection();
  bool IsEventCardSelection() const { return choice_.has_value(); }

  // Those that can still be taken, from left to right.
  std::vector<Ref<CardItem>> Cards() const;

  void OnCreated() override;

  EMBER_FIELDS(cardItem, cardParentTrans, Tip, TipText, battleCardUI, HideBtn)

  Ref<CardItem> cardItem;  // what is copied
  Ref<Rect> cardParentTrans;
  Ref<Object> Tip;     // the offer's frame
  Ref<Label> TipText;  // only for events
  Ref<BattleCardUI> battleCardUI;
  Ref<Object> HideBtn;  // only for rewards
  std::vector<Ref<CardItem>> cardItemList;
  Ref<CardItem> CurSelectCardItem;  // the reward of this offer that was pressed last

 private:
  struct EventChoice {
    bool discards = false;
    int remaining = 0;
    std::vector<Ref<CardItem>> sources;
    std::function<void()> finished;
  };

  void ShowOffer(bool shown);
  void TakeReward();
  void EventCardShow();
  bool Discard(Ref<CardItem> card);
  void PromptOrFinish();

  std::optional<EventChoice> choice_;
};

}  // namespace ember
