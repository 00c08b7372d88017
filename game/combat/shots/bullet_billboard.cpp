/*
 * Draws a sprite turned along its flight as the camera sees it. Step advances the frame index,
 * Frame turns it into a share of the texture, and Draw cuts that share out of the sprite's area on
 * its page. Enabling starts the sheet over, so a shot hidden after playing once can be shown
 * again.
 */
#include "game/combat/shots/bullet_billboard.h"

#include "engine/draw/camera.h"
#include "engine/object/types.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

const RegisterComponent<BulletBillboard> kRegistered("BulletBillboard");

}  // namespace

glm::ivec2 BulletBillboard::Grid() const {
  // A single picture counts as a grid of one cell, and the minimum of 1 keeps Frame from dividing
  // by zero.
  return PlaysSheet() ? glm::max(glm::ivec2(frameColumns, frameRows), 1) : glm::ivec2(1);
}

Box BulletBillboard::Frame() const {
  // In a grid of 4 by 4, frame 6 is column 2, row 1: from (0.5, 0.25) to (0.75, 0.5).
  const Vec2 cell(currentFrame_ % Grid().x, currentFrame_ / Grid().x);
  return {cell / Vec2(Grid()), (cell + 1.f) / Vec2(Grid())};
}

void BulletBillboard::OnEnabled() {
  Drawable::OnEnabled();
  currentFrame_ = 0;
  frameTimer_ = 0;
}

bool BulletBillboard::IsOnScreen() const {
  const Ref<Camera> camera = Camera::Main();
  // Without a camera the sheet plays on, so one that plays once still ends.
  if (!camera) return true;
  const Plane plane = camera->UprightPlane(Owner());
  return Box{Vec2(0), CanvasSize()}.Grown(width * plane.Scale()).Contains(plane.origin);
}

void BulletBillboard::Step() {
  if (!PlaysSheet() || !IsOnScreen()) return;
  frameTimer_ += Clock::Delta();
  // At most one frame passes per step, and time left over is dropped. A rate of 0 means 100
  // seconds per frame.
  if (frameTimer_ < 1 / std::max(frameRate, 0.01f)) return;
  frameTimer_ = 0;
  currentFrame_ = (currentFrame_ + 1) % (Grid().x * Grid().y);
  if (currentFrame_ == 0 && playMode == PlayMode::Once) Owner().SetActive(false);
}

Vec3 BulletBillboard::FlightDirection() const {
  const Ref<Object> parent = followParentForward ? Owner().Parent() : Ref<Object>();
  const Vec3 flight = parent ? parent->Forward() : RotationOf({-directionPitch, directionYaw, 0}) * kForward;
  return flipDirection ? -flight : flight;
}

void BulletBillboard::Draw(Paint& paint, const Plane& plane, float alpha) const {
  const Sprite texture = PlaysSheet() ? sheetTexture : singleTexture;
  const Ref<Camera> camera = Camera::Main();
  if (!texture || !camera) return;
  // What flies straight at the camera, or away from it, stays upright.
  const Vec2 seen(glm::dot(FlightDirection(), camera->Right()), glm::dot(FlightDirection(), camera->Up()));
  Vec2 right(1, 0);
  // With Axis::Y the picture's up follows the flight: flying to the right, (1, 0), gives right (0,
  // -1) and thus up (1, 0).
  if (glm::length(seen) > 0.01f) right = glm::normalize(alignAxis == Axis::X ? seen : Vec2(seen.y, -seen.x));

  const Box& whole = texture->source;
  const Box source{whole.min + whole.Size() * Frame().min, whole.min + whole.Size() * Frame().max};
  const Vec2 size = Vec2(1, source.Size().y / source.Size().x) * width * plane.Scale();
  paint.Add({.page = texture->page,
             .source = source,
             .corners = Plane{plane.origin, right, {-right.y, right.x}}.Corners({-pivot * size, (1.f - pivot) * size}),
             .color = color.WithAlpha(color.a * alpha)});
}

}  // namespace ember
