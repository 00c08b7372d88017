// Rows, columns and grids. They are measured by arranging them in endless room.
#include "engine/ui/layout.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/layout_pass.h"

namespace ember {
namespace {

using Slot = Layout::Slot;
using Slots = std::vector<Slot>;
using Settings = Layout::Settings;

constexpr float kEndlessRoom = std::numeric_limits<float>::infinity();

// In endless room there is no rest to take, so such a child is measured by its content instead.
bool TakesRest(const Slot& slot, int axis, float room) {
  return slot.child->Wish().sizing[axis] == Sizing::Rest && std::isfinite(room);
}

// A height is asked for the slot's width, so size.x must be set before axis 1 is measured.
float Wished(const Slot& slot, int axis) {
  return axis == 0 ? PreferredWidth(*slot.child) : PreferredHeight(*slot.child, slot.size.x);
}

// Endless room gives 0, because infinity times an align of 0 would not be a number. Contents
// longer than the room start before its edge unless align is 0.
float Aligned(float length, float room, float align) { return std::isfinite(room) ? (room - length) * align : 0; }

float LengthOf(const Slots& slots, int axis, float gap) {
  // Starts one gap short, as the loop adds one too many: three children of 10 with a gap of 5 give
  // -5 + 45 = 40.
  float length = slots.empty() ? 0 : -gap;
  for (const Slot& slot : slots) length += slot.size[axis] + gap;
  return length;
}

float LargestOf(const Slots& slots, int axis) {
  float length = 0;
  for (const Slot& slot : slots) length = std::max(length, slot.size[axis]);
  return length;
}

// Whoever reaches a limit keeps that length, and the others share again.
void ShareOut(std::vector<Slot*> sharers, int axis, float rest) {
  float shares = 0;
  for (const Slot* slot : sharers) shares += slot->child->Wish().share[axis];
  for (Slot* slot : sharers) {
    // With 100 to share equally and one child limited to 30, that child keeps 30 and the other
    // gets 70 in the next round. Children sized before the limit was met are sized again.
    const float due = std::max(rest, 0.f) * slot->child->Wish().share[axis] / shares;
    slot->size[axis] = WithinWish(*slot->child, axis, due);
    if (slot->size[axis] == due) continue;
    // This ends the walk through the list, so the call has to return. Each round has one sharer
    // fewer, so the rounds come to an end.
    std::erase(sharers, slot);
    return ShareOut(std::move(sharers), axis, rest - slot->size[axis]);
  }
}

void SizeAlong(Slots& slots, int axis, float room, float gap) {
  std::vector<Slot*> sharers;
  for (Slot& slot : slots) {
    // Sharers keep their initial size of 0 for now, so LengthOf below counts the other children
    // and the gaps between all of them.
    TakesRest(slot, axis, room) ? sharers.push_back(&slot) : void(slot.size[axis] = Wished(slot, axis));
  }
  ShareOut(std::move(sharers), axis, room - LengthOf(slots, axis, gap));
}

void SizeAcross(Slots& slots, int axis, float room) {
  for (Slot& slot : slots) {
    float length = TakesRest(slot, axis, room) ? room : Wished(slot, axis);
    // A text that is wider than its column wraps.
    if (axis == 0 && slot.child->Wish().sizing[0] == Sizing::Content) length = std::min(length, room);
    slot.size[axis] = WithinWish(*slot.child, axis, length);
  }
}

void PlaceAlong(Slots& slots, int axis, float start, float gap) {
  for (Slot& slot : slots) {
    slot.corner[axis] = start;
    start += slot.size[axis] + gap;
  }
}

Slots Stacked(Slots slots, const Settings& settings, Vec2 room) {
  const int along = settings.kind == Layout::Kind::Row ? 0 : 1, across = 1 - along;
  const float gap = settings.gap[along];
  // Width comes first for rows and columns alike, since SizeAlong and SizeAcross both need it to
  // measure heights.
  for (const int axis : {0, 1})
    axis == along ? SizeAlong(slots, axis, room[axis], gap) : SizeAcross(slots, axis, room[axis]);
  // Along the axis the children are aligned as one block; across it, each is aligned by itself.
  PlaceAlong(slots, along, Aligned(LengthOf(slots, along, gap), room[along], settings.align[along]), gap);
  for (Slot& slot : slots) slot.corner[across] = Aligned(slot.size[across], room[across], settings.align[across]);
  return slots;
}

void SizeCell(Slot& slot, const Settings& settings, float width) {
  // A fixed cell overrides what the child wishes, its limits included.
  if (settings.cell) {
    slot.size = *settings.cell;
    return;
  }
  const float columns = std::max(settings.columns, 1);
  // One gap is added before dividing, as a line has one gap fewer than columns: (320 + 10) / 3 -
  // 10 gives three columns of 100. Without a column count the child takes the whole width.
  slot.size.x = TakesRest(slot, 0, width) ? (width + settings.gap.x) / columns - settings.gap.x : Wished(slot, 0);
  slot.size.y = Wished(slot, 1);
}

bool IsFull(const Slots& line, const Slot& next, const Settings& settings, float width) {
  if (settings.columns > 0) return std::ssize(line) >= settings.columns;
  // The small allowance keeps rounding from breaking a line that was measured for this very width.
  // In endless width no line gets full, so the preferred width is that of a single line.
  return LengthOf(line, 0, settings.gap.x) + settings.gap.x + next.size.x > width + 0.01f;
}

std::vector<Slots> BreakIntoLines(Slots slots, const Settings& settings, float width) {
  // Fixed rows are made in advance, at most one per child, and children are dealt out in turn:
  // five in two rows give 0, 2, 4 and 1, 3. They take precedence over a column count when lines
  // are broken.
  std::vector<Slots> lines(std::clamp<ptrdiff_t>(settings.rows, 0, std::ssize(slots)));
  for (size_t i = 0; i < slots.size(); ++i) {
    SizeCell(slots[i], settings, width);
    // The child is added even if it is wider than the room, so no line stays empty.
    if (settings.rows <= 0 && (lines.empty() || IsFull(lines.back(), slots[i], settings, width))) lines.emplace_back();
    (settings.rows > 0 ? lines[i % lines.size()] : lines.back()).push_back(slots[i]);
  }
  return lines;
}

Slots InGrid(Slots slots, const Settings& settings, Vec2 room) {
  std::vector<Slots> lines = BreakIntoLines(std::move(slots), settings, room.x);
  float height = -settings.gap.y;
  for (const Slots& line : lines) height += LargestOf(line, 1) + settings.gap.y;
  float top = Aligned(height, room.y, settings.align.y);
  Slots placed;
  for (Slots& line : lines) {
    // Cells stand under each other, also in a last line that is not full.
    const float width = LengthOf(settings.cell ? lines.front() : line, 0, settings.gap.x);
    PlaceAlong(line, 0, Aligned(width, room.x, settings.align.x), settings.gap.x);
    for (const Slot& slot : line) placed.push_back({slot.child, {slot.corner.x, top}, slot.size});
    top += LargestOf(line, 1) + settings.gap.y;
  }
  return placed;
}

float ExtentOf(const Slots& slots, int axis) {
  float extent = 0;
  // The farthest edge, which serves rows, columns and grids alike. Measured in endless room, the
  // first child starts at 0.
  for (const Slot& slot : slots) extent = std::max(extent, slot.corner[axis] + slot.size[axis]);
  return extent;
}

}  // namespace

void Layout::Set(const Settings& settings) {
  settings_ = settings;
  if (const Ref<Rect> rect = Owner().Get<Rect>()) rect->ContentChanged();
}

std::vector<Slot> Layout::Arrange(Vec2 room) const {
  Slots slots;
  for (Rect* child : CountedChildren(Owner())) slots.push_back({child});
  return (settings_.kind == Kind::Grid ? InGrid : Stacked)(std::move(slots), settings_, room);
}

float Layout::ContentWidth() const { return ExtentOf(Arrange(Vec2(kEndlessRoom)), 0); }
// With the width given, texts wrap and children can take the rest of it; only the height is open.
float Layout::ContentHeight(float width) const { return ExtentOf(Arrange({width, kEndlessRoom}), 1); }

// Adds a rectangle if the object has none, since layout works through it.
void Layout::OnEnabled() { Owner().GetOrAdd<Rect>()->ContentChanged(); }

}  // namespace ember
