// Flat figures cover each other by their sorting order alone. This keeps the order of one of them in step with its
// place: who stands nearer to the camera is drawn later.
#pragma once

#include <array>

#include "engine/object/object.h"

namespace ember {

class Drawable;

// Decides among those at the same depth: effect over boss over troop over hero over building.
enum class RendenrType { Vfx, Troop, Boss, Hero, Building };
constexpr auto EnumNames(RendenrType) { return std::array{"Vfx", "Troop", "Boss", "Hero", "Building"}; }
enum class RendenrSortAxis { X, Y, Z };
constexpr auto EnumNames(RendenrSortAxis) { return std::array{"X", "Y", "Z"}; }

int DepthOrder(float depth, RendenrType type);

class RendenrSort : public Component {
 public:
  void SetSkeleton(Ref<Drawable> drawable, RendenrType type);
  void UpdateOrder();

  // Without a drawable it takes the first at or below its object.
  void OnStart() override;
  void LateStep() override { UpdateOrder(); }

  EMBER_FIELDS(AddOrder, rendenrType, sortAxis)

  Ref<Drawable> meshRenderer;
  int AddOrder = 0;
  RendenrType rendenrType = RendenrType::Vfx;
  RendenrSortAxis sortAxis = RendenrSortAxis::X;
};

}  // namespace ember
