// The flat picture of a shot. It faces the camera with one of its axes along the flight, and may play a sheet of
// frames, from left to right and the top row first. Off the screen the sheet rests.
#pragma once

#include <array>

#include "engine/draw/drawable.h"

namespace ember {

class BulletBillboard : public Drawable {
 public:
  enum class AnimMode { SingleFrame, SpriteSheet };
  enum class PlayMode { Loop, Once };  // once: then it hides its object
  enum class Axis { X, Y };
  friend constexpr auto EnumNames(AnimMode) { return std::array{"SingleFrame", "SpriteSheet"}; }
  friend constexpr auto EnumNames(PlayMode) { return std::array{"Loop", "Once"}; }
  friend constexpr auto EnumNames(Axis) { return std::array{"X", "Y"}; }

  // The part of the texture that is shown, as shares of it from its upper left corner.
  Box Frame() const;

  void OnEnabled() override;
  void Step() override;
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;

  void Fields(auto& v) {
    Drawable::Fields(v);
    EMBER_VISIT(v, animMode, singleTexture, sheetTexture, playMode, frameColumns, frameRows, frameRate, alignAxis,
                followParentForward, directionYaw, directionPitch, flipDirection, width, pivot);
  }

  AnimMode animMode = AnimMode::SingleFrame;
  Sprite singleTexture = nullptr;
  Sprite sheetTexture = nullptr;
  PlayMode playMode = PlayMode::Loop;
  int frameColumns = 4, frameRows = 4;
  float frameRate = 20;

  Axis alignAxis = Axis::Y;
  bool followParentForward = true;  // else it flies by yaw and pitch
  float directionYaw = 0, directionPitch = 0;
  bool flipDirection = false;

  float width = 1;  // of one frame, in the world
  Vec2 pivot{0.5f};

 private:
  bool PlaysSheet() const { return animMode == AnimMode::SpriteSheet; }
  bool IsOnScreen() const;
  glm::ivec2 Grid() const;
  Vec3 FlightDirection() const;

  int currentFrame_ = 0;
  float frameTimer_ = 0;
};

}  // namespace ember
