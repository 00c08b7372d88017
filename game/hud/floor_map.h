// The tower's floor as the player sees it and presses it: a slab for each cell, and the hero's token, which the map
// keeps in sight. What he may do there, and what it does, are rules (level/runs/floor/).
#pragma once

#include <functional>
#include <vector>

#include "engine/draw/sprite.h"
#include "engine/object/object.h"
#include "engine/ui/gesture.h"
#include "game/level/runs/floor/floor.h"

namespace ember {

class Button;
class FadeGroup;
class Figure;
class FloorMap;
class Image;
class Label;
class Rect;

// A cell's slab, with what stands on it.
class HuanjinGrid : public Component, public GestureListener {
 public:
  const CellContent& Content() const;
  void SetModel(Sprite model);

  bool Takes(const Gesture& gesture) const override;
  void OnGesture(const Gesture& gesture) override;

  EMBER_FIELDS(Ground, Model, signPicture, signboard, gateLight, boss)

  Ref<Image> Ground, Model, signPicture;
  Ref<Object> signboard, gateLight;
  Ref<Figure> boss;  // himself, before the light that is his model
  Ref<FloorMap> ownerMap;
  int index = 0;  // of the cell
};

// Asks whether to fight the enemy that the token has met.
class EventTanChuangUI : public Component {
 public:
  void Show(std::function<void()> enterAction, std::function<void()> exitAction);
  void Hide() { Owner().SetActive(false); }

  EMBER_FIELDS(Enter, Exit)

  Ref<Button> Enter, Exit;
};

class FloorMap : public Component {
 public:
  // The current floor, with random pictures.
  void Build();
  void ClearCell(int cell) { huanjinGrids.at(cell)->SetModel(nullptr); }
  void ShowEncounter(bool shown);
  void ShowFinds(int coins, int crystals);

  void LateStep() override;

  EMBER_FIELDS(GridPrefab, huanjin, slabs, GroundSprites, EnemySprites, TreeSprites, ObstacleSprites, RewardSprites,
               ShopSprite, BossSprite, Born, eventTanChuangUI, hint, gold, diamond, PlayerHeroScale, PlayerHeroOffset,
               LockCameraToPlayer, HuanJinCameraScale, HuanJinCameraOffset, HuanJinCameraFollowSpeed)

  Ref<HuanjinGrid> GridPrefab;
  Ref<Rect> huanjin;  // the viewport
  Ref<Rect> slabs;    // holds the cells and the token, and moves under the viewport
  std::vector<Sprite> GroundSprites, TreeSprites, ObstacleSprites, RewardSprites;
  std::vector<Sprite> EnemySprites;  // the elite, then the ordinary enemy
  Sprite ShopSprite = nullptr, BossSprite = nullptr, Born = nullptr;
  Ref<EventTanChuangUI> eventTanChuangUI;
  Ref<FadeGroup> hint;  // below the floor
  Ref<Label> gold, diamond;
  float PlayerHeroScale = 0.1f;
  Vec2 PlayerHeroOffset{0};
  bool LockCameraToPlayer = true;
  float HuanJinCameraScale = 0.8f;
  Vec2 HuanJinCameraOffset{0};
  float HuanJinCameraFollowSpeed = 12;

  std::vector<Ref<HuanjinGrid>> huanjinGrids;  // by the index of their cells

 private:
  void MakeGrids();
  Sprite GetModelSprite(const CellContent& content) const;
  void AlignGeneratedMapBottomToParent();
  void SpawnPlayerHero();
  void FollowToken();
  void UpdateHuanJinCamera(bool immediate);
  void FadeHint();

  float bottomAlignedMapY = 0;  // the slabs never rise above it
  Ref<Figure> token_;
};

}  // namespace ember
