/*
 * Shows a long list with a small pool of widgets, moving each to another entry's cell once its own
 * leaves the window. A change of count goes through Arrange, which sizes the content, works out
 * the range from startIndex to endIndex and places the widgets; ShowFrom then has them filled.
 * Scrolling goes through Step, which notices that the content has moved and fills just the widgets
 * that changed entry. The index of a GridItem ties both paths together: -1 marks a free widget,
 * and an entry has at most one.
 */
#include "game/framework/widgets/adaptive_reuse_grid.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/object/copy.h"
#include "engine/object/types.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "game/core/time_helper.h"

namespace ember {
namespace {

const RegisterComponent<AdaptiveReuseGrid> kRegistered("AdaptiveReuseGrid");

constexpr Vec2 kTopLeft{0, 1};
constexpr float kLeastSquaredMove = 0.1f;
// This is 0.37 squared: a scroll that comes this close to its target is set onto it.
constexpr float kSquaredArrival = 0.1369f;
constexpr float kScrollRate = 10;
constexpr float kStepSeconds = 0.01f;

int DivideUp(int a, int b) { return (a + b - 1) / b; }
float SquaredLength(Vec2 vector) { return glm::dot(vector, vector); }

}  // namespace

Rect& AdaptiveReuseGrid::Content() const { return *Owner().Get<Rect>(); }
// Whole units, and at least 1 because positions are divided by it: a cell of 100.5 with a spacing
// of 4.7 gives 105.
int AdaptiveReuseGrid::GetItemSizeX() const { return std::max(1, Truncate(cellSize.x + spacing.x)); }
int AdaptiveReuseGrid::GetItemSizeY() const { return std::max(1, Truncate(cellSize.y + spacing.y)); }

// Across the scroll direction only whole cells count; along it a cut one does too, plus one line
// to cover a partly scrolled view. A vertical viewport of 500 by 450 with cells of 100 gives 5
// columns and 5 + 1 rows, so at most 30 widgets.
glm::ivec2 AdaptiveReuseGrid::WindowSize() const {
  if (ConstraintType == Constraint::FixedColumnCount) return glm::max(glm::ivec2(FixedRowCount, FixedColumnCount), 1);
  const Vec2 fitting = scrollViewRectTransform->Size() / Vec2(ItemSize());
  glm::ivec2 size(fitting);
  const int along = IsVertical() ? 1 : 0;
  size[along] = Truncate(std::ceil(fitting[along])) + 1;
  return glm::max(size, 1);
}

Rec<GridItem> AdaptiveReuseGrid::ItemOf(int index) const {
  const auto found = std::ranges::find_if(items, [=](const Rec<GridItem>& item) { return item->index == index; });
  return found == items.end() ? nullptr : *found;
}

void AdaptiveReuseGrid::Init() {
  if (DebugLog) LogMessage("AdaptiveReuseGrid.Init()");
  if (const Ref<ScrollView> view = Owner().GetAbove<ScrollView>()) {
    view->vertical = IsVertical();
    view->horizontal = !IsVertical();
  }
  mItemCount = itemRendererCount = startIndex = endIndex = 0;
  for (const Rec<GridItem>& item : std::exchange(items, {})) {
    if (item->itemData) Destroy(Ref(item->itemData->Owner()));
  }
}

void AdaptiveReuseGrid::SetItemCount(int count) {
  mItemCount = std::max(count, 0);
  RefrashItemGrid();
}

void AdaptiveReuseGrid::RefrashItemGrid() {
  Arrange();
  ShowFrom(0);
}

void AdaptiveReuseGrid::RefrashTaoZhuangItemGrid() {
  CalContentChildView();
  RefrashGrid(true);
  ShowFrom(0);
}

void AdaptiveReuseGrid::FlushItem(int index) {
  // The index is tested too, since ItemOf(-1) finds a free widget.
  if (const Rec<GridItem> item = ItemOf(index); item && index >= 0) CallAction(*item);
}

void AdaptiveReuseGrid::CallShow_OnItemShow() {
  // This is the first in the order of the pool, which need not be the topmost entry.
  const auto used = std::ranges::find_if(items, [](const Rec<GridItem>& item) { return item->index >= 0; });
  if (used != items.end()) FlushItem((*used)->index);
}

// On a copy: the callback may set another.
void AdaptiveReuseGrid::CallAction(GridItem& item) {
  if (const auto show = OnItemShow) show(item);
}

void AdaptiveReuseGrid::InsertItem(int index) {
  const int oldCount = mItemCount++;
  Arrange();
  // An index outside the list counts as appending. Entries from the new one on have moved by one,
  // so their widgets need other records.
  ShowFrom(index < 0 || index > oldCount ? oldCount : index);
}

void AdaptiveReuseGrid::DeleteItem(int index) {
  if (mItemCount == 0) return;
  --mItemCount;
  // The window may move back, and entries before the deleted one come into it: those need filling as well.
  const int oldStart = startIndex;
  Arrange();
  // With 30 widgets at the end of 98 entries the window starts at 68. Deleting 90 moves it to 67,
  // so 67 is filled here and 90 to 96 below.
  for (int entry = startIndex; entry < std::min(oldStart, index); ++entry) FlushItem(entry);
  ShowFrom(std::max(index, 0));
}

void AdaptiveReuseGrid::DeleteALL() { SetItemCount(0); }

void AdaptiveReuseGrid::ShowFrom(int index) {
  // Runs on a copy of the pool, because a callback may call Init or add widgets. The index must
  // not be negative, or free widgets would be filled as well.
  for (const Rec<GridItem>& item : std::vector(items)) {
    if (item->index >= index) CallAction(*item);
  }
}

void AdaptiveReuseGrid::Arrange() {
  CalContentChildView();
  CalStartEndIndex();
  RefrashGrid(false);
}

void AdaptiveReuseGrid::CalContentChildView() {
  LayOutNow(*scrollViewRectTransform);  // a screen fills itself before its first layout
  const glm::ivec2 window = WindowSize();
  // While widgets stand, the old window stays recorded, so that Step sees the difference and
  // arranges them anew.
  if (items.empty()) arrangedWindow_ = window;
  itemRendererCount = std::min(window.x * window.y, mItemCount);
  glm::ivec2 cells = window;
  // A last line that is only partly filled still takes its full size: 23 entries at 5 per line
  // make 5 lines.
  cells[IsVertical() ? 1 : 0] = DivideUp(mItemCount, EntriesPerLine());
  Content().SetSize(cells * ItemSize());

  while (std::ssize(items) < itemRendererCount) {
    const Ref<Object> widget = Copy(*itemTemplateObject, {Owner()});
    widget->SetActive(true);
    const Ref<Rect> rect = widget->GetOrAdd<Rect>();
    rect->SetSize(cellSize);
    rect->SetAnchor(kTopLeft);
    rect->SetPivot(kTopLeft);
    Place(*items.emplace_back(New(GridItem{.itemData = widget->GetOrAdd<KeyList>()})), -1);
  }
}

bool AdaptiveReuseGrid::CalStartEndIndex() {
  const glm::ivec2 window = WindowSize();
  const float scrolled = std::max(0.f, IsVertical() ? lastPosition.y : -lastPosition.x);
  const int line = Truncate(scrolled) / (IsVertical() ? GetItemSizeY() : GetItemSizeX());
  const int first = std::max(0, std::min(line * EntriesPerLine(), mItemCount - window.x * window.y));
  const int end = std::min(mItemCount, first + itemRendererCount);
  if (first == startIndex && end == endIndex) return false;
  startIndex = first;
  endIndex = end;
  if (DebugLog) LogMessage("起止下标:{} - {}", first, end);
  return true;
}

// Leaving widgets are freed before entries are placed. As the range is never longer than the pool,
// ItemOf(-1) below then finds one for each entry still without a widget; in the other order it
// could return null.
void AdaptiveReuseGrid::RefrashGrid(bool callBack) {
  for (const Rec<GridItem>& item : items) {
    if (item->index < 0 || (item->index >= startIndex && item->index < endIndex)) continue;
    if (DebugLog) LogMessage("下标{0} 越界 item.index:{0}", item->index);
    Place(*item, -1);
  }
  for (int entry = startIndex; entry < endIndex; ++entry) {
    if (ItemOf(entry)) continue;
    const Rec<GridItem> item = ItemOf(-1);
    Place(*item, entry);
    if (callBack) CallAction(*item);
  }
}

// A free widget is parked outside the content, scaled to nothing.
void AdaptiveReuseGrid::Place(GridItem& item, int index) const {
  const int line = index / EntriesPerLine(), inLine = index % EntriesPerLine();
  // Rows run downwards from the top left corner, so their y is negative: entry 7 at 5 per line
  // stands in cell (2, -1).
  const Vec2 cell = index < 0 ? Vec2(-1, 1) : IsVertical() ? Vec2(inLine, -line) : Vec2(line, -inLine);
  Object& widget = item.itemData->Owner();
  item.index = index;
  widget.SetLocalScale(Vec3(index < 0 ? 0 : 1));
  widget.Get<Rect>()->SetAnchoredPosition(cell * Vec2(ItemSize()));
}

void AdaptiveReuseGrid::OnEnabled() {
  if (!items.empty() && CalStartEndIndex()) RefrashGrid(true);
}

// Every entry has another place in lines of another length.
void AdaptiveReuseGrid::ArrangeAnew() {
  // All are freed first, because RefrashGrid leaves a widget alone while its entry stays in the
  // range, even if its cell is now wrong.
  for (const Rec<GridItem>& item : items) Place(*item, -1);
  CalContentChildView();
  arrangedWindow_ = WindowSize();
  CalStartEndIndex();
  RefrashGrid(true);
}

void AdaptiveReuseGrid::Step() {
  if (!items.empty() && WindowSize() != arrangedWindow_) ArrangeAnew();
  const Vec2 position = Content().AnchoredPosition();
  // Measured from the last position acted upon, so slow drifting adds up until it counts.
  if (SquaredLength(position - lastPosition) < kLeastSquaredMove) return;
  lastPosition = position;
  if (CalStartEndIndex()) RefrashGrid(true);
}

void AdaptiveReuseGrid::ToIndex(int index) {
  LayOutNow(*scrollViewRectTransform);
  const glm::ivec2 visible = glm::max(glm::ivec2(scrollViewRectTransform->Size()) / ItemSize(), 1);
  const int perLine = IsVertical() ? visible.x : visible.y, lines = IsVertical() ? visible.y : visible.x;
  const int line = std::max(0, std::min(index / perLine, DivideUp(mItemCount, perLine) - lines));
  Stop(scrolling_);  // two that pull to different places would never arrive
  scrolling_ =
      StartRoutine(ToPosition(IsVertical() ? Vec2(0, line * GetItemSizeY()) : Vec2(-line * GetItemSizeX(), 0)));
}

// It keeps its own position: the view may hold the content back from a target beyond its end.
Routine AdaptiveReuseGrid::ToPosition(Vec2 target) {
  Vec2 position = Content().AnchoredPosition();
  while (SquaredLength(target - position) > kSquaredArrival) {
    // Covers a share of the remaining way, a fifth in a frame of 0.02 seconds. The limit of 1
    // keeps a long frame from overshooting.
    position += (target - position) * std::min(1.f, kScrollRate * Clock::RealDelta());
    Content().SetAnchoredPosition(position);
    co_await NextFrame();
  }
  Content().SetAnchoredPosition(target);
}

// Each round moves the content by one cell height and calls itself again a little later, which
// gives Step time to move the window. localIndex goes one further towards the entry each time.
void AdaptiveReuseGrid::TaoZhuanDongHua(int index, int localIndex) {
  if (items.empty()) return;
  if (index >= startIndex && index < endIndex) return FlushItem(index);
  localIndex += index < startIndex ? -1 : 1;
  const Vec2 before = Content().AnchoredPosition();
  ClickLastOrDownItemShow(localIndex + std::max(FixedRowCount, 1), Truncate(cellSize.y));
  // Without movement another round would change nothing, so the chain ends here.
  if (Content().AnchoredPosition() == before) return;
  // The grid may be gone or stopped by the time this runs.
  const auto goOn = [=, grid = Ref(this)] {
    if (grid && grid->IsRunning()) grid->TaoZhuanDongHua(index, localIndex);
  };
  TimeHelper::Invoke(goOn, kStepSeconds);
}

void AdaptiveReuseGrid::ClickLastOrDownItemShow(int index, int step) {
  if (index < 2 || (index >= mItemCount - 2 && index <= mItemCount)) return;
  // With startIndex 10, endIndex 16 and FixedColumnCount 6 the middle is 13: 10 to 12 scroll back,
  // 13 and 14 do nothing, 15 and 16 scroll on.
  const int middle = startIndex + std::max(FixedColumnCount, 1) / 2;
  const bool inUpperHalf = index >= startIndex && index < middle;
  if (!inUpperHalf && (index <= middle + 1 || index > endIndex)) return;
  Content().SetAnchoredPosition(Content().AnchoredPosition() + Vec2(0, inUpperHalf ? -step : step));
}

}  // namespace ember
