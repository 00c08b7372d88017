// The rectangle of a widget, with y up. Two anchors name points of the parent's rectangle, from (0, 0) bottom left to
// (1, 1) top right; the size is the span between them plus a size of its own, and the pivot is the point of the
// rectangle at which its object stands. The object's position is the only place kept, so moving the object moves the
// rectangle, and what is anchored follows its parent at once. Sizes that come from content or from a row or column
// wait for the frame's layout, or for LayOutNow (engine/ui/layout.h).
#pragma once

#include <array>
#include <limits>
#include <optional>

#include "engine/draw/sprite.h"
#include "engine/object/object.h"
#include "engine/time/tween.h"

namespace ember {

// How long a side is: as it was set, as its content needs, or the rest of its row or column.
enum class Sizing { Fixed, Content, Rest };

// What a rectangle asks of the layout.
struct SizeWish {
  std::array<Sizing, 2> sizing{Sizing::Fixed, Sizing::Fixed};
  Vec2 share{1};  // of the rest
  Vec2 least{0};
  Vec2 most{std::numeric_limits<float>::infinity()};
  bool floats = false;  // anchored to the parent's whole rectangle, outside its row, column or grid
};

class Rect : public Component {
 public:
  // As laid out.
  Vec2 Size() const { return size_; }
  float Width() const { return size_.x; }
  float Height() const { return size_.y; }
  // These fix the sides that they set: such a side no longer stretches.
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSide(0, width); }
  void SetHeight(float height) { SetSide(1, height); }
  // The size beyond the span of the anchors.
  Vec2 OwnSize() const { return ownSize_; }
  void SetOwnSize(Vec2 size);

  // From the anchors to the pivot. Other anchors or another pivot keep it, and so move the rectangle.
  Vec2 AnchoredPosition() const { return Vec2(Owner().LocalPosition()) - anchorPoint_; }
  void SetAnchoredPosition(Vec2 position);
  const Box& Anchors() const { return anchors_; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchor(Vec2 point) { SetAnchors(point, point); }
  Vec2 Pivot() const { return pivot_; }
  void SetPivot(Vec2 pivot);
  // From each anchor to its corner.
  void SetOffsets(const Box& offsets);
  void StretchOverParent();

  const SizeWish& Wish() const { return wish_; }
  void SetWish(const SizeWish& wish);
  // The edge that its children keep clear of.
  const Edges& Padding() const { return padding_; }
  void SetPadding(const Edges& padding);

  // Around the pivot, in the object's own units; the second without the padding.
  Box LocalBox() const { return {-pivot_ * size_, (1.f - pivot_) * size_}; }
  Box InnerBox() const;
  Box BoxOnCanvas() const { return BoxOnCanvas(LocalBox()); }
  // The upright box around any one in its own space.
  Box BoxOnCanvas(const Box& local) const;
  // None while the rectangle is scaled to nothing or seen edge on.
  std::optional<Vec2> ScreenToLocal(Vec2 screenPoint) const;
  bool Contains(Vec2 screenPoint) const;

  // For components that give it content: its wanted size, or the places of its children, may have changed.
  void ContentChanged();

  void OnCreated() override;
  void OnEnabled() override;
  void OnParentChanged() override;
  void OnChildrenChanged() override { ContentChanged(); }

  EMBER_FIELDS(anchors_, anchorPoint_, pivot_, ownSize_, size_, wish_, padding_)

 private:
  friend struct LayoutPass;

  void SetSide(int axis, float length);
  Box AnchorBox() const;
  // Works out size and place anew from the parent, and then those of the children.
  void FollowAnchors();
  void RefitChildren();
  void WishChanged();
  void AwaitLayout();

  Box anchors_{Vec2(0.5f), Vec2(0.5f)};
  Vec2 anchorPoint_{0};  // in the parent's units
  Vec2 pivot_{0.5f};
  Vec2 ownSize_{100};
  Vec2 size_{100};
  SizeWish wish_;
  Edges padding_;

  int parentId_ = 0;
  bool stale_ = true;
  bool queued_ = false;
  std::optional<float> contentWidth_;
  std::optional<Vec2> contentHeight_;  // x is the width for which it was asked
};

// An empty widget, 100 units square, in the middle of its parent.
Ref<Rect> MakeWidget(std::string name, Ref<Object> parent);
// None at the top level and below an object without a rectangle.
Ref<Rect> ParentRect(const Object& object);

Ref<Tween> MoveAnchoredTo(Ref<Rect> rect, Vec2 position, float seconds);

}  // namespace ember
