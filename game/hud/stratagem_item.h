// One pool's card in the chooser of stratagem pools. It lifts while it is the chosen one.
#pragma once

#include <functional>
#include <vector>

#include "game/data/tables/level_rows.h"
#include "game/framework/ui_tools.h"

namespace ember {

class StratagemItem : public Component {
 public:
  // A pool bears the name and the emblem of its first card.
  void Show(const std::vector<Rec<Stratagem>>& stratagems, bool locked, std::function<void()> tapped);
  // A locked card stays unmarked.
  void Select(bool select);
  int PoolId() const { return _poolId; }
  bool IsLocked() const { return Lock->IsActive(); }

  EMBER_FIELDS(StratagemIcon, StratagemName, highLine, Lock, Select_btn, cardList, cardRow)

  Ref<Image> StratagemIcon;
  Ref<Label> StratagemName;
  Ref<Object> highLine, Lock;
  Ref<Button> Select_btn;
  Ref<Object> cardList, cardRow;

 private:
  int _poolId = 0;
};

}  // namespace ember
