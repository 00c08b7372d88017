// The draw of academy and camp: pay, roll and store, and only then a video or a short effect, and the five cards.
// So whatever becomes of the show, the cards are the player's. The screen says what a draw costs and gives; the
// widgets are those of content/parts/draw.xml.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/time/task.h"
#include "engine/ui/button.h"
#include "game/data/model_records.h"
#include "game/screens/recruit/draw_overlay.h"

namespace ember {

struct RevealPanel {
  Ref<Object> self, OrdinaryRecruitingGrid, CloseTip;
  Ref<Button> RecruitingMask_Button;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, OrdinaryRecruitingGrid, CloseTip, RecruitingMask_Button);
  }
};

struct DrawWidgets {
  Ref<Object> screen, GoldRecruitingPanel, card_hero;
  Ref<Button> skipBtn1, skipBtn2;  // the switch to the short effect, ticked and not
  Ref<ChoukaDonhuaUi> overlay;
  RevealPanel reveal;

  void Fields(auto& v) {
    v(".", screen);
    EMBER_VISIT(v, GoldRecruitingPanel, card_hero, skipBtn1, skipBtn2, overlay, reveal);
  }
};

// For each card, what fills its copy of "card_hero".
using Hand = std::vector<std::function<void(Object& card)>>;

template <class Card>
Hand HandOf(const std::vector<Card>& cards, void (*show)(Object&, const Card&)) {
  Hand hand;
  for (const Card& card : cards) hand.push_back([=](Object& widget) { show(widget, card); });
  return hand;
}

struct DrawOffer {
  bool IsAffordable() const;

  int PlayerBaseData::* currency;
  int64_t price;
  bool poolHasCards;
  std::function<Task<bool>()> pay;
  std::function<Hand()> take;  // rolls and stores
};

class CardDraw {
 public:
  struct Style {
    std::string_view preference;  // of the switch
    std::string effect, sound;
    Ref<Object> hiddenByReveal;  // besides the draw panel; may be none
    std::function<void()> onRevealed;
  };

  CardDraw(DrawWidgets widgets, Style style);

  // At each showing of the screen. Cards whose video was cut short are revealed.
  void OnShow();
  // A press of a draw button.
  Task<> Buy(DrawOffer offer);
  // Of cards that are stored already.
  void ShowByVideo(Hand hand);

 private:
  bool TryBeginRecruit();
  void SwitchToShortEffect(bool on) const;
  void ShowSwitch() const;
  bool UsesShortEffect() const;
  void ShowByEffect(Hand hand);
  void PlayEffect();
  void FinishEffect();
  void HoldCloseMask();
  void ShowCloseMask() const;
  void OpenRevealPanel(bool open) const;
  void Reveal();

  DrawWidgets view_;
  Style style_;
  double nextRecruitClickTime = 0;
  Hand unrevealed_;
  Ref<Object> effect_;  // made at its first use
  bool isPlayingEffect_ = false;
  int maskDelayVersion_ = 0;
  bool isMaskDelayFinished_ = true;
};

}  // namespace ember
