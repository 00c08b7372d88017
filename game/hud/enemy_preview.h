// Who comes in the next fight. Its button sends the camera over the enemy's ground, where a plate for each group drops
// into its place of three by three and sways, until the player turns back. All of it moves on real time.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/base/random.h"
#include "engine/base/rec.h"
#include "engine/object/object.h"

namespace ember {

class Button;
class FadeGroup;
class Image;
class Label;
struct Creature;
struct EnemyFormationGroup;

class EnemyGridShow : public Component {
 public:
  // Without a creature the plate looks empty.
  void Show(Rec<Creature> creature, int count, bool showsCount);

  EMBER_FIELDS(HasUnitBg, NullUnitBg, UnitIcon, UnitCount)

  Ref<Object> HasUnitBg, NullUnitBg;
  Ref<Image> UnitIcon;
  Ref<Label> UnitCount;  // its parent is shown and hidden with it
};

class EnemyPreview : public Component {
 public:
  // The view stays as it is.
  void Show(const std::vector<EnemyFormationGroup>& groups);
  // Also brings the camera back.
  void Hide();
  void ShowBattlefieldPreview();
  void BackToFormationMode();
  void SetFormationModeUi(bool instant);
  bool IsBoardSeen() const { return view_ == View::Formation; }

  void OnCreated() override;

  EMBER_FIELDS(previewContent, BottomGridsRoot, CenterGridsRoot, TopGridsRoot, EnemyGridShowPrefab,
               EnemyGridShowBossPrefab, SeeEnemyPreviewButton, BackButton, roundTip, TransfCameraPosition)

  Ref<Object> previewContent;
  Ref<Object> BottomGridsRoot, CenterGridsRoot, TopGridsRoot;  // each has three places for a plate
  Ref<EnemyGridShow> EnemyGridShowPrefab, EnemyGridShowBossPrefab;
  Ref<Button> SeeEnemyPreviewButton, BackButton;
  Ref<FadeGroup> roundTip;  // rests while one looks at the enemy
  Vec3 TransfCameraPosition{0};

 private:
  static constexpr int kSide = 3;
  enum class View { Formation, OnTheWay, Battlefield };
  struct Cell {
    Ref<Object> place;
    Ref<EnemyGridShow> plate;
    bool isBoss = false;
  };

  void SetView(View view);
  void FitPlate(Cell& cell, bool isBoss);
  void ShowView(bool instant);
  void Arrive();
  void Drop(Ref<Object> plate, float delay);
  void Sway(Ref<Object> plate);
  void SettlePlates();

  std::array<Cell, kSide * kSide> cells_;  // as they are read: the back row first, from left to right
  View view_ = View::Formation;
  std::optional<int> lastGridEntryAnimationRound_;
  Dice dice_{kSide};
};

}  // namespace ember
