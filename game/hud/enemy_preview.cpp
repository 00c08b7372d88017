/*
 * Lays the enemy's groups out on a board of three by three plates and runs the trip of the camera
 * to that board and back. The state shared by the methods is view_: a button sets it, ShowView
 * derives the buttons and the content from it, and the camera's callbacks compare it with what
 * they expect, so that a late arrival does nothing. On arrival the plates drop or sway by tweens,
 * and a sway starts itself again until SettlePlates stops it.
 */
#include "game/hud/enemy_preview.h"

#include "engine/object/types.h"
#include "engine/ui/canvas.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/card_move.h"
#include "game/hud/comon_tip.h"
#include "game/hud/creature_icon.h"
#include "game/hud/hud_parts.h"
#include "game/hud/migong_ui.h"
#include "game/hud/named_buttons.h"
#include "game/level/cards/board_camera.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/enemy_formation.h"

namespace ember {
namespace {

const RegisterComponent<EnemyPreview> kPreviewRegistered("EnemyPreview");
const RegisterComponent<EnemyGridShow> kPlateRegistered("EnemyGridShow");

constexpr float kButtonFadeSeconds = 0.25f;
constexpr float kBreathScale = 1.08f, kBreathSeconds = 0.6f;
constexpr float kDropHeight = 140, kDropSeconds = 0.6f, kDropInterval = 0.08f;
// Least and most.
constexpr Vec2 kSwayPause{2, 5}, kSwaySeconds{0.2f, 0.35f}, kSwayDegrees{1.5f, 3.5f};

// A shown button breathes. While it fades it takes no presses.
void SetButtonVisible(const Button& button, bool visible, bool instant) {
  const Ref<Object> object = button.Owner();
  const Ref<FadeGroup> group = object->GetOrAdd<FadeGroup>();
  // Ends a breath that may be running and takes back the scale it left, so that the next breath
  // starts from 1.
  KillTweensOf(*object);
  object->SetLocalScale(Vec3(1));
  const auto settle = [=] {
    object->SetActive(visible);
    group->alpha = visible ? 1 : 0;
    group->blocksHits = visible;
    if (!visible) return;
    ScaleTo(object, Vec3(kBreathScale), kBreathSeconds)
        ->SetEase(Ease::InOutSine)
        ->SetLoops(kEndless, Loop::BackAndForth)
        ->OnRealTime();
  };
  // A hidden button that is already inactive settles at once. The path below switches the object
  // on first, which would bring it back for the length of the fade.
  if (instant || (!visible && !object->IsActive())) return settle();
  object->SetActive(true);
  // A fade in starts from 0. A fade out goes on from the alpha the button has, so that it does not
  // jump.
  if (visible) group->alpha = 0;
  group->blocksHits = false;
  FadeTo(group, visible ? 1 : 0, kButtonFadeSeconds)->OnRealTime()->OnComplete(settle);
}

CameraManager& BoardCamera() { return *Game().cameraManager; }

}  // namespace

void EnemyGridShow::Show(Rec<Creature> creature, int count, bool showsCount) {
  Owner().SetActive(true);
  HasUnitBg->SetActive(static_cast<bool>(creature));
  NullUnitBg->SetActive(!creature);
  UnitIcon->SetSprite(creature ? CreatureFigureIcon(creature->ID, creature->Icon) : nullptr);
  UnitCount->Owner().Parent()->SetActive(creature && showsCount);
  UnitCount->SetText(std::to_string(count));
}

void EnemyPreview::OnCreated() {
  const Ref<Object> rows[] = {TopGridsRoot, CenterGridsRoot, BottomGridsRoot};
  // Cell 5, for instance, is row 1 and child 2, the last place of CenterGridsRoot.
  for (int i = 0; i < std::ssize(cells_); ++i) cells_[i].place = rows[i / kSide]->Child(i % kSide);
  OnPress(SeeEnemyPreviewButton, *this, &EnemyPreview::ShowBattlefieldPreview);
  OnPress(BackButton, *this, &EnemyPreview::BackToFormationMode);
}

void EnemyPreview::Show(const std::vector<EnemyFormationGroup>& groups) {
  if (PlayMode() == WanFaType::PvpFormation) return Hide();
  Owner().SetActive(true);
  ShowView(true);
  // Switched off, not destroyed, so that FitPlate can use them again. Those that no group claims
  // stay hidden.
  for (const Cell& cell : cells_) UIToolsHelper::SetGoActive(cell.plate, false);
  for (const EnemyFormationGroup& group : groups) {
    const glm::ivec2 at = group.GridIndex;
    // Without this check x = 3, y = 2 would give cell 3 and land in the row below.
    if (at.x < 0 || at.x >= kSide || at.y < 0 || at.y >= kSide) continue;
    // y counts from the bottom while the cells start at the top: (1, 0) becomes (3 - 1 - 0) * 3 +
    // 1 = 7, the middle of the bottom row. Of two groups with one index the later is shown.
    Cell& cell = cells_[(kSide - 1 - at.y) * kSide + at.x];
    FitPlate(cell, group.IsBoss);
    cell.plate->Show(Tables().GetBaseCreatureDataByID(group.UnitId), group.UnitCount, !group.IsBoss);
  }
}

void EnemyPreview::FitPlate(Cell& cell, bool isBoss) {
  // A new copy is needed when the place has no plate yet or when it changes between boss and
  // ordinary.
  if (cell.plate && cell.isBoss == isBoss) return;
  DestroyChildren(*cell.place);
  const EnemyGridShow& original = isBoss ? *EnemyGridShowBossPrefab : *EnemyGridShowPrefab;
  cell.plate = Copy(original.Owner(), {.parent = cell.place})->Get<EnemyGridShow>();
  cell.isBoss = isBoss;
}

void EnemyPreview::Hide() {
  // Has to come before SetView, which overwrites the view that tells whether the camera was sent
  // out.
  if (view_ != View::Formation) BoardCamera().MoveToStartPosition();
  SetView(View::Formation);
  SettlePlates();
  previewContent->SetActive(false);
  SetButtonVisible(*SeeEnemyPreviewButton, false, true);
  SetButtonVisible(*BackButton, false, true);
  Owner().SetActive(false);
}

void EnemyPreview::SetView(View view) {
  view_ = view;
  roundTip->alpha = view == View::Formation ? 1 : 0;
}

void EnemyPreview::ShowView(bool instant) {
  previewContent->SetActive(view_ == View::Battlefield);
  SetButtonVisible(*SeeEnemyPreviewButton, view_ == View::Formation, instant);
  // While the camera is on its way the content is still hidden, but the back button is already
  // coming in, so the player can turn round early.
  SetButtonVisible(*BackButton, view_ != View::Formation, instant);
}

void EnemyPreview::SetFormationModeUi(bool instant) {
  SetView(View::Formation);
  ShowView(instant);
}

void EnemyPreview::ShowBattlefieldPreview() {
  CardMove::DeselectCurrent();  // a lifted card would lie under the plates
  SetView(View::OnTheWay);
  ShowView(false);
  Tips().HideAllTroopLevelTip();
  BoardCamera().MoveCameraToPosition(TransfCameraPosition, 0, [self = Ref(this)] {
    // If the player has turned back meanwhile, view_ is Formation and the arrival is dropped.
    if (self && self->view_ == View::OnTheWay) self->Arrive();
  });
}

void EnemyPreview::BackToFormationMode() {
  SettlePlates();
  SetFormationModeUi(false);
  BoardCamera().MoveCameraToPosition(BoardCamera().StartPosition, 0, [self = Ref(this)] {
    // The troop tips stay hidden if the player has set out again or the panel was hidden before
    // the camera came home.
    if (!self || self->view_ != View::Formation || !self->Owner().IsActive()) return;
    Tips().ShowAllTroopLevelTip();
  });
}

// The plates drop in once a year.
void EnemyPreview::Arrive() {
  view_ = View::Battlefield;
  previewContent->SetActive(true);
  SettlePlates();
  const int year = Game().RealRound();
  // Stores this round and compares it with the one before. The empty optional equals no number, so
  // the first arrival drops; a second one in the same round sways, and the next round drops again.
  const bool drops = std::exchange(lastGridEntryAnimationRound_, year) != year;
  float delay = 0;
  for (const Cell& cell : cells_) {
    if (!cell.plate || !cell.plate->Owner().IsActive()) continue;
    drops ? Drop(cell.plate->Owner(), delay) : Sway(cell.plate->Owner());
    // Counts shown plates, not cells, so gaps on the board cost no time: the third plate starts
    // after 0.16 seconds.
    delay += kDropInterval;
  }
}

void EnemyPreview::Drop(Ref<Object> plate, float delay) {
  // Raised at once and not when the delay ends, so a plate waits above its place for its turn.
  plate->Get<Rect>()->SetAnchoredPosition({0, kDropHeight});
  MoveAnchoredTo(plate->Get<Rect>(), Vec2(0), kDropSeconds)
      ->SetEase(Ease::OutBounce)
      ->SetDelay(delay)
      ->OnRealTime()
      ->OnComplete([this, plate] { Sway(plate); });
}

void EnemyPreview::Sway(Ref<Object> plate) {
  const auto draw = [this](Vec2 range) { return dice_.Float(range.x, range.y); };
  const Shake shake{.strength = {0, 0, draw(kSwayDegrees)}, .vibrations = 6, .randomness = 45};
  const Ref<Tween> sway = ShakeRotation(plate, draw(kSwaySeconds), shake);
  // Draws a new angle, length and pause for the next round. There is no end condition here, so the
  // chain lasts until the tween is killed.
  sway->SetDelay(draw(kSwayPause))->OnRealTime()->OnComplete([this, plate] { Sway(plate); });
}

void EnemyPreview::SettlePlates() {
  for (const Cell& cell : cells_) {
    if (!cell.plate) continue;
    Object& plate = cell.plate->Owner();
    // The kill comes first, since a running tween would write over the position and angle set
    // below.
    KillTweensOf(plate);
    plate.Get<Rect>()->SetAnchoredPosition(Vec2(0));
    plate.SetLocalAngles(Vec3(0));
  }
}

}  // namespace ember
