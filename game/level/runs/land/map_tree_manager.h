// The root of a land's template: its two grounds, of which it shows one, its light, and the trees that can stand in
// the way on it. Light and haze colour ground and scenery, never figures.
#pragma once

#include <vector>

#include "engine/draw/drawable.h"
#include "engine/store/template.h"

namespace ember {

class WorldSprite;

class MapTreeManager : public Component {
 public:
  // The ground of a card level is shown until this says otherwise.
  void ShowGround(bool isRealTime);
  // A tree of this land as the anchor's child, in a size of its own and perhaps mirrored.
  void PlantTree(Object& anchor) const;
  // How much of `fogColor` lies over the ground this far behind its near edge.
  float HazeAt(float distance) const;
  // The player's setting.
  static bool ShowsShadows();

  EMBER_FIELDS(canReverse, treePrefabList, ambientLight, fogColor, fogStartDis, fogEndDIs, cardGround, fieldGround)

  bool canReverse = false;
  std::vector<Template> treePrefabList;
  Color ambientLight;
  Color fogColor{1, 1, 1, 0};  // its alpha is that of the thickest haze
  float fogStartDis = 14, fogEndDIs = 80;
  Ref<Object> cardGround, fieldGround;
};

// A tree that is in the way. At the message "Fall" it sinks down.
class StandingTree : public Component {
 public:
  bool OnMessage(std::string_view name) override;

  EMBER_FIELDS(picture, shade)

  Ref<WorldSprite> picture;
  Ref<Object> shade;
};

// Its colour, over the whole world.
class WorldTint : public Drawable {
 public:
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;
};

}  // namespace ember
