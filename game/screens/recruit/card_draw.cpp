/*
 * Runs a purchase from the press to the cards on the table. Buy checks and pays, then takes a hand
 * that is already stored and leaves it in unrevealed_ while a video or a short effect plays. Each
 * way ends in Reveal, which empties that hand into the grid, so a show that fails or is cut short
 * delays the cards but does not lose them. Listeners and timers hold the address of the CardDraw,
 * so it must stay in place and outlive them.
 */
#include "game/screens/recruit/card_draw.h"

#include "engine/draw/figure/figure.h"
#include "engine/store/preferences.h"
#include "game/core/events.h"
#include "game/core/time_helper.h"
#include "game/framework/asset_systems.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr double kRecruitClickInterval = 3;
constexpr float kEffectSeconds = 1.5f;
constexpr float kCloseMaskDelay = 1.5f;
// The fifth card has sibling index 4, so it waits 0.28 seconds and is at full size after 0.5.
constexpr float kPopSeconds = 0.22f, kPopStagger = 0.07f;

// The currency is a pointer to a member, so it can be compared directly. Whatever is neither
// crystal nor skillPoint is reported as lack of money.
std::string_view ShortageOf(int PlayerBaseData::* currency) {
  if (currency == &PlayerBaseData::crystal) return "CrystalInsufficient_error";
  return currency == &PlayerBaseData::skillPoint ? "SkillPoint_error" : "LackOfMoney_error";
}

// The card must already be in the grid, since its place among its siblings sets its delay.
void PopUp(Ref<Object> card) {
  card->SetActive(true);
  card->SetLocalScale({0, 0, 1});
  const float delay = kPopStagger * static_cast<float>(card->SiblingIndex());
  ScaleTo(card, Vec3(1), kPopSeconds)->SetEase(Ease::OutBack)->SetDelay(delay)->OnRealTime();
}

}  // namespace

bool DrawOffer::IsAffordable() const { return (*Player().PlayerBaseData).*currency >= price; }

CardDraw::CardDraw(DrawWidgets widgets, Style style) : view_(std::move(widgets)), style_(std::move(style)) {
  SetListener(view_.skipBtn1, [this] { SwitchToShortEffect(false); });
  SetListener(view_.skipBtn2, [this] { SwitchToShortEffect(true); });
  SetListener(view_.reveal.RecruitingMask_Button, [this] { OpenRevealPanel(false); });
}

// While a video or effect runs, its own end reveals the cards. Doing it here too would show them
// early.
void CardDraw::OnShow() {
  ShowSwitch();
  if (!view_.overlay->IsPlaying() && !isPlayingEffect_) Reveal();
}

bool CardDraw::UsesShortEffect() const { return Preferences::GetInt(style_.preference) == 1; }

void CardDraw::SwitchToShortEffect(bool on) const {
  Preferences::SetInt(style_.preference, on ? 1 : 0);
  ShowSwitch();
}

void CardDraw::ShowSwitch() const {
  SetGoActive(view_.skipBtn1, UsesShortEffect());
  SetGoActive(view_.skipBtn2, !UsesShortEffect());
}

// The interval starts before the other checks, so a press refused for lack of money uses it up as
// well. A press at second 10 blocks further ones until 13.
bool CardDraw::TryBeginRecruit() {
  if (!Clock::HasReached(nextRecruitClickTime, TimeKind::Real)) return false;
  nextRecruitClickTime = Clock::RealTime() + kRecruitClickInterval;
  return true;
}

// The offer is taken by value because it must live on in the coroutine while the payment is
// awaited. Nothing is rolled unless pay gives true.
Task<> CardDraw::Buy(DrawOffer offer) {
  if (!TryBeginRecruit()) co_return;
  if (!offer.IsAffordable()) co_return Tell(ShortageOf(offer.currency));
  if (!offer.poolHasCards) co_return ShowTips("卡池为空");
  if (!co_await offer.pay()) co_return;
  Hand hand = offer.take();
  HoldCloseMask();
  UsesShortEffect() ? ShowByEffect(std::move(hand)) : ShowByVideo(std::move(hand));
}

void CardDraw::ShowByVideo(Hand hand) {
  unrevealed_ = std::move(hand);
  // A refused video never calls back, so the cards are revealed at once.
  if (!view_.overlay->PlayAnimation([this] { Reveal(); })) Reveal();
}

void CardDraw::ShowByEffect(Hand hand) {
  unrevealed_ = std::move(hand);
  // If an effect is already running, the new hand is shown without one. The end of the running
  // effect then finds no cards left and changes nothing on the panel.
  if (std::exchange(isPlayingEffect_, true)) return Reveal();
  if (effect_) return PlayEffect();
  Service<ILoadAsssetSystem>().InstantiateAsync(style_.effect, [this](Ref<Object> effect) {
    effect_ = effect;
    if (effect_) effect_->SetParent(view_.screen, Keep::LocalPlacement);
    PlayEffect();
  });
}

// Over the empty reveal panel.
void CardDraw::PlayEffect() {
  const Ref<Figure> figure = effect_ ? effect_->GetBelow<Figure>(Hidden::Include) : nullptr;
  // An effect that could not be loaded, or has no figure, ends at once, which still reveals the
  // cards.
  if (!figure) return FinishEffect();
  OpenRevealPanel(true);
  effect_->MakeLastSibling();
  effect_->SetActive(true);
  figure->Play("huli_baozha");
  TimeHelper::Invoke([this] { FinishEffect(); }, kEffectSeconds);
}

void CardDraw::FinishEffect() {
  isPlayingEffect_ = false;
  SetGoActive(effect_, false);
  Reveal();
}

// So that the press that began the draw, repeated, does not close its cards unseen.
void CardDraw::HoldCloseMask() {
  isMaskDelayFinished_ = false;
  ShowCloseMask();
  TimeHelper::Invoke(
      [this, version = ++maskDelayVersion_] {
        // Only the latest hold may end the delay. If a second begins 1 second after the first, the
        // version goes from 1 to 2, and the first timer, still holding 1, is ignored.
        if (version != maskDelayVersion_) return;
        isMaskDelayFinished_ = true;
        ShowCloseMask();
      },
      kCloseMaskDelay);
}

void CardDraw::ShowCloseMask() const {
  // Both conditions are needed: a video may outlast the delay, and then the cards must be shown
  // before a press can close them.
  SetGoActive(view_.reveal.RecruitingMask_Button, isMaskDelayFinished_ && unrevealed_.empty());
}

void CardDraw::OpenRevealPanel(bool open) const {
  OnDestroyAllChild(view_.reveal.OrdinaryRecruitingGrid);
  view_.reveal.CloseTip->SetActive(false);
  SetOpenOneAndCloseOneObj(view_.reveal.self, open, {view_.GoldRecruitingPanel, style_.hiddenByReveal});
}

void CardDraw::Reveal() {
  // Video, effect and OnShow may each call this for the same hand. The first call takes it, and
  // later ones stop here.
  if (unrevealed_.empty()) return;
  Audio().Play(style_.sound, SoundLayer::UI);
  OpenRevealPanel(true);
  for (const auto& fill : std::exchange(unrevealed_, {})) {
    const Ref<Object> card = Copy(*view_.card_hero, {view_.reveal.OrdinaryRecruitingGrid});
    PopUp(card);
    fill(*card);
  }
  view_.reveal.CloseTip->SetActive(true);
  ShowCloseMask();
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
  if (style_.onRevealed) style_.onRevealed();
}

}  // namespace ember
