// The small cards that show somebody's army in rankings and in the arena: the parts HeroHead, TroopChip and SkillChip
// of content/parts/modes.xml. The ids may come from another player, so one without a row is left out.
#pragma once

#include <functional>
#include <vector>

#include "game/data/tables/unit_rows.h"
#include "game/data/text_forms.h"
#include "game/framework/ui_tools.h"

namespace ember {

struct HeroHead {
  Ref<Object> self;
  Ref<Image> head, frame;
  Ref<Label> name;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, head, frame, name);
  }

  // Without such a hero it is an empty place.
  void Show(int heroId) const;
};

struct TroopChips {
  Ref<Object> TroopsGrid, HeroDivideItem;

  EMBER_FIELDS(TroopsGrid, HeroDivideItem)

  void Show(const std::vector<int>& troopIds) const;
};

struct SkillChips {
  Ref<Object> skillView_Content, SkillObj;

  EMBER_FIELDS(skillView_Content, SkillObj)

  void Show(const std::vector<SkillEntry>& skills, std::function<void(const Skills&)> press = {}) const;
};

// Keeps a skill's first entry, and none whose id is not above 0.
void AddOnce(std::vector<SkillEntry>& skills, SkillEntry skill);

}  // namespace ember
