// A canvas draws the widgets below it: parents before children, later siblings over earlier ones. Its rectangle is
// the whole screen, and it stands so that world points below it are screen points. The components of this file change
// how a whole subtree is drawn and hit.
#pragma once

#include <string>
#include <vector>

#include "engine/draw/drawable.h"
#include "engine/time/tween.h"

namespace ember {

class Canvas : public Component {
 public:
  int order = 0;  // a higher canvas covers a lower one; of two equal ones the younger

  void OnCreated() override;

  EMBER_FIELDS(order)
};

// To survive scene changes its top-level object needs KeepAcrossScenes.
Ref<Object> MakeCanvas(std::string name, int order, Ref<Object> parent = {});
// The running ones, lowest first.
std::vector<Ref<Canvas>> Canvases();
// Gives them the screen's size. Every layout begins with it.
void FitCanvases();

// Lifts or lowers its subtree inside its canvas, where all else has the order 0, and frees it from the masks above.
// Disable or destroy it to give the order up.
class OwnOrder : public Component {
 public:
  int order = 0;

  EMBER_FIELDS(order)
};

// What lies below it is drawn and hit only inside its rectangle.
class Mask : public Component {};

class FadeGroup : public Component {
 public:
  float alpha = 1;           // multiplied down the tree
  bool interactable = true;  // else the controls below are locked
  bool blocksHits = true;    // else pointers go through everything below

  EMBER_FIELDS(alpha, interactable, blocksHits)
};

// The alpha of a group, or of an image, label, figure or sprite.
Ref<Tween> FadeTo(Ref<FadeGroup> group, float alpha, float seconds);
Ref<Tween> FadeTo(Ref<Drawable> drawable, float alpha, float seconds);

}  // namespace ember
