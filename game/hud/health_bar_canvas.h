// The hero's panel in a real-time fight: face, name, level, health and experience.
#pragma once

#include "engine/object/object.h"

namespace ember {

class HeroExp;
class Image;
class Label;
class StatusC;

class HealthBarCanvasC : public Component {
 public:
  // After `stat` and `heroExp` were set.
  void InitHeroIcon();

  void Step() override;

  EMBER_FIELDS(hpBar, expBar, hpText, lvText, NmaeText, heroicon)

  Ref<Image> hpBar, expBar;
  Ref<Label> hpText, lvText, NmaeText;
  Ref<Image> heroicon;
  Ref<StatusC> stat;
  Ref<HeroExp> heroExp;
};

}  // namespace ember
