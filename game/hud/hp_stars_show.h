// The player's hearts.
#pragma once

#include "engine/object/object.h"

namespace ember {

class HpStarsShow : public Component {
 public:
  void ChangeHp(int curHp);

  EMBER_FIELDS(HpIcons)

  Ref<Object> HpIcons;  // its children
};

}  // namespace ember
