/*
 * Shows the run's years as a row of icons and links, and keeps the running year's icon under the
 * digit of the year text. An update either rebuilds the row or, when the round is exactly one
 * further, reuses it. Both ways lay out the items anew, and that pass yields the x from which the
 * scroll target is worked out. The layout reads the kinds taken at the last rebuild, so the row's
 * children and that list must stay in step.
 */
#include "game/hud/year_show_ui.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/copies.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

const RegisterComponent<YearShowUi> kRegistered("YearShowUi");

constexpr float kActiveShare = 1.15f;  // of a year's width
constexpr float kLinkWidth = 32;
constexpr float kOverlap = 18;
constexpr float kScrollSeconds = 0.3f;
constexpr float kPulseFrom = 1.15f, kPulseTo = 1.4f, kPulseSeconds = 0.6f;

// The picture of a year that is over, and of the link behind it, has the same name with a "2".
struct Look {
  std::string_view sprite;
  Vec2 size{62};
};
constexpr Look kLink{"tianshulianjie", {28, 16}};

Look LookOfYear(int kind) {
  // Tested before the switch, so that any kind from kBossYear upwards gets the boss picture. Kinds
  // below it without a case of their own get that of a fight.
  if (kind >= kBossYear) return {"shengli"};
  switch (kind) {
    case kEventYear: return {"shijian"};
    case kStratagemYear: return {"zhengce"};
    case kShopYear: return {"shangdian", Vec2(45)};
    case kExpansionYear: return {"kuodi", Vec2(45)};
    default: return {"zhandou"};
  }
}

void ShowLook(const Object& icon, const Look& look, bool isOver) {
  icon.Get<Image>()->SetSprite(
      Atlases().GetSprite(AtlasType::ShowYear, std::string(look.sprite) + (isOver ? "2" : "")));
  icon.Get<Rect>()->SetSize(look.size);
}

void Announce(int kind) {
  if (const Rec<Migongzhanshi> row = Tables().GetMigongZhanShiDataById(kind)) Audio().Play(row->Music, SoundLayer::UI);
}

}  // namespace

void YearShowUi::UpdateUi(int realRound) {
  // A repeat of the round on show is dropped, so that its scroll and pulse are not started over. A
  // hidden strip does not drop it, and tries to build again on each call.
  if (realRound <= 0 || (IsShown() && realRound == displayedRound_)) return;
  const bool stepsOn = IsShown() && realRound == displayedRound_ + 1;
  if (!stepsOn) Build();
  if (!IsShown()) return;
  const int years = static_cast<int>(kinds_.size());
  // Only a step may pass the end: from 10 to 11 in a run of 10 years, all icons turn to their
  // finished look and none pulses. A rebuild for 11 is held at 10.
  displayedRound_ = stepsOn ? realRound : std::min(realRound, years);

  const float middle = ShowItems();
  if (displayedRound_ > years) return;
  if (stepsOn) Announce(kinds_[displayedRound_ - 1]);
  // An icon lies at the content's x plus its own middle, so the content goes to the pointer's x
  // less that middle: 300 - 120 = 180.
  const Vec3 target{PointerX() - middle, content->Owner().LocalPosition().y, 0};
  // A scroll still under way would go on moving the content away from the new target.
  KillTweensOf(content->Owner());
  if (!stepsOn) return content->Owner().SetLocalPosition(target);
  MoveLocallyTo(content->Owner(), target, kScrollSeconds)->SetEase(Ease::OutCubic);
}

void YearShowUi::Build() {
  const GameManager& game = Game();
  kinds_ = ThisRun().LevelSequences;
  // Cuts or pads the sequence to the run's length: with 10 rounds, 12 kinds lose the last two and
  // 8 gain two plain years.
  if (!kinds_.empty() && game.CurMaxRound > 0) kinds_.resize(game.CurMaxRound, kPlainYear);
  // Five years need nine items. Zero is handled apart, as the unsigned 2 * 0 - 1 would wrap to a
  // huge count.
  KeepCopies(itemTemplate->Owner(), content->Owner(), kinds_.empty() ? 0 : 2 * kinds_.size() - 1);
  Owner().SetActive(IsShown());
}

float YearShowUi::ShowItems() {
  Pulse({});
  float left = 0, middle = 0;
  for (int index = 0; index < content->Owner().ChildCount(); ++index) {
    // Items 0, 1 and 2 are year 1, its link and year 2. A link thus counts to the year before it
    // and looks finished together with it.
    const int year = index / 2 + 1;
    const bool isLink = index % 2 == 1, isRunning = !isLink && year == displayedRound_;
    const float width = isLink ? kLinkWidth : itemTemplate->Width() * (isRunning ? kActiveShare : 1);
    const Ref<Object> icon = content->Owner().Child(index);
    ShowLook(*icon, isLink ? kLink : LookOfYear(kinds_[year - 1]), year < displayedRound_);
    icon->Get<Rect>()->SetAnchoredPosition({left + width / 2, 0});
    if (isRunning) {
      middle = left + width / 2;
      Pulse(icon);
    }
    // Neighbours overlap by 18, so a link of 32 moves the next item on by only 14.
    left += width - kOverlap;
  }
  return middle;
}

void YearShowUi::Pulse(Ref<Object> icon) {
  // The tween loops without end, so the former icon has to be stopped and set back to its size
  // here, before another takes its place.
  if (const Ref<Object> last = std::exchange(pulsingIcon_, icon)) {
    KillTweensOf(*last);
    last->SetLocalScale(Vec3(1));
  }
  if (!icon) return;
  icon->SetLocalScale(Vec3(kPulseFrom));
  ScaleTo(icon, Vec3(kPulseTo), kPulseSeconds)
      ->SetEase(Ease::InOutSine)
      ->SetLoops(kEndless, Loop::BackAndForth)
      ->OnRealTime();
}

// Of the first digit of "第3年", in the viewport.
float YearShowUi::PointerX() const {
  // Both layouts are brought up to date first, or the digit would be measured where it stood
  // before the text last changed.
  LayOutNow(yearTxt->Area());
  LayOutNow(*viewport);
  const Box digit = yearTxt->BoxOfCharacter(1);
  return viewport->Owner().ToLocal(yearTxt->Owner().ToWorld(Vec3((digit.min + digit.max) / 2.f, 0))).x;
}

}  // namespace ember
