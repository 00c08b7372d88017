// The recycling list of long scroll views. It sits on the view's content, makes only as many widgets as the window
// holds plus one line, and hands a widget that has scrolled out to the entry that comes in. Its owner calls Init once,
// sets OnItemShow, and sets the count whenever its records change:
//
//   grid->OnItemShow = [this](GridItem& item) { Fill(BindKeys<MailRow>(item.itemData->Owner()), item.index); };
//   grid->SetItemCount(mails.size());
//
// In templates: the part ReuseList of content/parts/game.xml.
#pragma once

#include <any>
#include <array>
#include <functional>
#include <vector>

#include "engine/base/rec.h"
#include "engine/object/key_list.h"
#include "engine/time/routine.h"
#include "engine/ui/rect.h"

namespace ember {

struct GridItem {
  int index = -1;  // of the entry that it shows; -1 while it is free
  std::any data;   // for the owner
  Ref<KeyList> itemData;
};

enum class ScrollType { Vertical, Horizontal };
constexpr auto EnumNames(ScrollType) { return std::array{"Vertical", "Horizontal"}; }

enum class Constraint { FixedCount, FixedColumnCount, FixedRowCount };
constexpr auto EnumNames(Constraint) { return std::array{"FixedCount", "FixedColumnCount", "FixedRowCount"}; }

class AdaptiveReuseGrid : public Component {
 public:
  // No entries and no widgets; the view scrolls only along `scrollType`.
  void Init();
  // Refreshes too.
  void SetItemCount(int count);

  // Sizes the content, places the widgets and has all of them filled. The second leaves the window where it is.
  void RefrashItemGrid();
  void RefrashTaoZhuangItemGrid();
  // Have one widget filled: that of an entry if it has one, the first in use, this one.
  void FlushItem(int index);
  void CallShow_OnItemShow();
  void CallAction(GridItem& item);
  // Only the entries from `index` on are filled again.
  void InsertItem(int index);
  void DeleteItem(int index);
  void DeleteALL();

  // Scrolls smoothly until the entry's line comes first, as far as the content allows.
  void ToIndex(int index);
  Routine ToPosition(Vec2 target);
  // Scrolls a widget's height at a time until the entry is in the window, and has it filled.
  void TaoZhuanDongHua(int index, int localIndex);
  void ClickLastOrDownItemShow(int index, int step);

  // A cell with its spacing.
  int GetItemSizeX() const;
  int GetItemSizeY() const;

  void OnEnabled() override;
  void Step() override;

  EMBER_FIELDS(DebugLog, scrollType, cellSize, spacing, itemTemplateObject, scrollViewRectTransform, ConstraintType,
               FixedColumnCount, FixedRowCount)

  std::function<void(GridItem&)> OnItemShow;
  bool DebugLog = false;
  ScrollType scrollType = ScrollType::Vertical;
  Vec2 cellSize{100};
  Vec2 spacing{0};
  Ref<Object> itemTemplateObject;     // a hidden holder
  Ref<Rect> scrollViewRectTransform;  // the viewport
  // With FixedColumnCount the window is not measured: it has FixedColumnCount rows and FixedRowCount columns.
  Constraint ConstraintType = Constraint::FixedCount;
  int FixedColumnCount = 1;
  int FixedRowCount = 1;

 private:
  bool IsVertical() const { return scrollType == ScrollType::Vertical; }
  Rect& Content() const;
  glm::ivec2 ItemSize() const { return {GetItemSizeX(), GetItemSizeY()}; }
  // Columns and rows.
  glm::ivec2 WindowSize() const;
  int EntriesPerLine() const { return WindowSize()[IsVertical() ? 0 : 1]; }
  Rec<GridItem> ItemOf(int index) const;

  void Arrange();
  void ArrangeAnew();
  void CalContentChildView();
  bool CalStartEndIndex();
  void RefrashGrid(bool callBack);
  void Place(GridItem& item, int index) const;
  void ShowFrom(int index);

  std::vector<Rec<GridItem>> items;  // the pool, which never shrinks
  int mItemCount = 0;
  int itemRendererCount = 0;      // widgets needed
  glm::ivec2 arrangedWindow_{0};  // in whose lines the widgets stand
  Vec2 lastPosition{0};
  int startIndex = 0;  // the window of entries, without its end
  int endIndex = 0;
  RoutineHandle scrolling_;
};

}  // namespace ember
