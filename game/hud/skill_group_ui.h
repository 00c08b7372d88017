// The bonds of which the board holds a skill: a row for each, which says how near it is.
#pragma once

#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/object/object.h"

namespace ember {

class FadeGroup;
class Image;
class Label;
class Rect;
struct SkillGroup;

class SkillGroupObj : public Component {
 public:
  // The bar measures against all members, the number against those that are needed.
  void UpdateUi(Rec<SkillGroup> skillGroup, int hasCount, int allCount);
  void SetCountText(int hasCount, const SkillGroup& skillGroup);

  EMBER_FIELDS(Progress, SkillIcon, nameText, text)

  Ref<Image> Progress, SkillIcon;
  Ref<Label> nameText, text;
};

class SkillGroupUi : public Component {
 public:
  // The members held of each bond. Without any the list is hidden.
  void UpdateUI(const OrderedMap<int, std::vector<int>>& fetterShowDict);

  // It hangs over the enemy's rear and over cells of the tower's floor, and is longer than the meter that covers it. So
  // it fades away for a fight, a walk and the meter.
  void Step() override;

  EMBER_FIELDS(skillGroupObjPrefab, rowRoot, scroll, fade)

  Ref<SkillGroupObj> skillGroupObjPrefab;
  Ref<Object> rowRoot;
  Ref<Rect> scroll;  // grows with the rows, up to a limit
  Ref<FadeGroup> fade;
};

}  // namespace ember
