// A reward is "type:id:count". Its type names the table of its row, the atlas of its picture and what its text says.
#include "game/framework/widgets/reward_widget.h"

#include <algorithm>
#include <optional>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/object/copy.h"
#include "engine/object/key_list.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_tools.h"

namespace ember::UIToolsHelper {
namespace {

constexpr float kSkillIconScale = 1.33f;

// What the different tables have in common, so that callers need not know where a row came from.
// Quality stays 1 where none is given, as for boxes.
struct RewardRow {
  std::string name, icon;
  int quality = 1;
};

struct RewardLook {
  RewardType type;
  AtlasType atlas;
  std::string_view iconEnding;
  std::string_view text;  // {0} the name, {1} the count
};

// Each type that RowOf can answer needs an entry here, since FaceOfReward takes the found look
// without testing for the end. A hero with the icon "h1" shows the sprite "h1_head" and his name;
// three of a skill named Fire read "Fire×3"; an item shows its count alone.
constexpr RewardLook kLooks[] = {
    {RewardType::Item, AtlasType::Common, "", "{1}"},     {RewardType::Hero, AtlasType::Hero, "_head", "{0}"},
    {RewardType::Skill, AtlasType::Skill, "", "{0}×{1}"}, {RewardType::Troop, AtlasType::Budui, "", "{0}×{1}"},
    {RewardType::Equipment, AtlasType::Equip, "", "{0}"}, {RewardType::Box, AtlasType::Equip, "", "{0}"},
};

// Empty for a missing row and also for a type outside the switch, which can come from the plain
// number that GetRewardQuality casts.
std::optional<RewardRow> RowOf(RewardType type, int id) {
  // Generic because the rows are of different types that share these three column names.
  const auto of = [](const auto& row) -> std::optional<RewardRow> {
    if (!row) return {};
    return RewardRow{row->Name, row->Icon, row->Quality};
  };
  switch (type) {
    case RewardType::Item:
    case RewardType::Equipment: return of(Tables().GetItemDataDictByID(id));
    case RewardType::Hero:
    case RewardType::Troop: return of(Tables().GetBaseCreatureDataByID(id));
    // A reward names no level for a skill, so the row of level 1 lends name, icon and quality.
    case RewardType::Skill: return of(Tables().GetSkillsLvid(id, 1));
    case RewardType::Box:
      // A box names its columns differently, so `of` does not fit. Without a row the case runs out
      // of the switch to the empty result.
      if (const auto box = Tables().GetBoxDataById(id)) return RewardRow{box->boxName, box->Icon};
  }
  return {};
}

template <class T = Object>
Ref<T> Keyed(const Object& widget, std::string_view key) {
  // A widget without a key list gives null, so the parts are tested before they are written.
  const Ref<KeyList> keys = widget.Get<KeyList>();
  return keys ? keys->Find<T>(key) : nullptr;
}

Ref<Image> ImageOf(Ref<Object> object) { return object ? object->Get<Image>() : nullptr; }

void ShowReward(Object& widget, const RewardEntry& reward) {
  const auto look = std::ranges::find(kLooks, reward.type, &RewardLook::type);
  // Must come before FaceOfReward, which throws for a type that has no row. Picture and text then
  // stay as they are.
  if (look == std::end(kLooks)) return;
  const RewardFace face = FaceOfReward(reward);
  if (const Ref<Image> icon = Keyed<Image>(widget, "iconimg")) {
    icon->SetSprite(face.icon);
    // The other types set the scale back to 1, since a reused widget may still have the larger one
    // of a skill.
    const float scale = reward.type == RewardType::Skill ? kSkillIconScale : 1;
    icon->Owner().SetLocalScale({scale, scale, 1});
  }
  if (const Ref<Label> text = Keyed<Label>(widget, "numberText"))
    text->SetText(Format(look->text, face.name, reward.count));
  // A count of 0 turns this mark on for equipment. Other types leave it untouched.
  if (reward.type == RewardType::Equipment) SetGoActive(Keyed(widget, "yijingqu"), reward.count == 0);
}

}  // namespace

RewardFace FaceOfReward(const RewardEntry& reward) {
  const auto row = RowOf(reward.type, reward.id);
  if (!row) Fail("the reward {} has no row", RewardListText({reward}));
  const RewardLook& look = *std::ranges::find(kLooks, reward.type, &RewardLook::type);
  return {row->name, Atlases().GetSprite(look.atlas, row->icon + std::string(look.iconEnding)), row->quality};
}

void ShowPrsRes(Ref<Object> widget, std::string_view entry) {
  widget->SetActive(true);
  // A Failure from parsing or from a missing row hides this one widget and is logged, so
  // ShowRewardList goes on with its next entry.
  try {
    const std::vector<RewardEntry> rewards = ParseRewardList(entry);
    if (rewards.empty()) Fail("it is empty");
    // An entry that holds several rewards shows its first.
    ShowReward(*widget, rewards[0]);
    ApplyRewardQualityBg(static_cast<int>(rewards[0].type), rewards[0].id, GetRewardAwardLvImg(widget));
  } catch (const Failure& failure) {
    widget->SetActive(false);
    LogWarning("the reward \"{}\" cannot be shown: {}", entry, failure.what());
  }
}

void ShowRewardList(Ref<Object> list, Ref<Object> item, std::string_view rewards) {
  // Comes before the test for an empty list, so that an empty list also clears what was shown.
  OnDestroyAllChild(list);
  if (IsEmptyList(rewards)) return;
  for (const std::string& entry : Split(rewards, '|')) {
    // Splitting "a||b" gives an empty piece in the middle, which is passed over instead of
    // becoming a hidden copy and a warning.
    if (!entry.empty()) ShowPrsRes(Copy(*item, {list}), entry);
  }
}

void ShowStarAndlv(Ref<Object> widget, int stars, int level) {
  widget->SetActive(true);
  if (const Ref<Label> text = Keyed<Label>(*widget, "LvText")) text->SetText(std::to_string(level));
  SetChildActiveByNum(Keyed(*widget, "starlv"), stars);
}

// Looks for the frame from the surest place to the vaguest: the key, the child "awardlv", the
// widget's own image, its first child. The result can be null, which ApplyRewardQualityBg accepts.
Ref<Image> GetRewardAwardLvImg(Ref<Object> widget) {
  if (!widget) return nullptr;
  if (const Ref<Image> keyed = Keyed<Image>(*widget, "awardlvimg")) return keyed;
  if (const Ref<Image> named = ImageOf(widget->Child("awardlv"))) return named;
  const Ref<Image> own = ImageOf(widget), icon = Keyed<Image>(*widget, "iconimg");
  // With an icon elsewhere, the widget's own image cannot be the icon and so is taken as the
  // frame.
  if (widget->ChildCount() == 0 || (own && icon && own != icon)) return own;
  const Ref<Image> first = ImageOf(widget->Child(0));
  // Here the own image is missing or may be the icon itself, so the first child is preferred
  // unless it is the icon or has no image.
  return first && first != icon ? first : own;
}

// An unknown type or a missing row counts as quality 1, the default of RewardRow, instead of
// failing.
int GetRewardQuality(int type, int id) {
  return RowOf(static_cast<RewardType>(type), id).value_or(RewardRow()).quality;
}

void ApplyRewardQualityBg(int type, int id, Ref<Image> frame) {
  if (!frame) return;
  if (const Sprite sprite = Atlases().GetItemRewardBgSprite(GetRewardQuality(type, id))) frame->SetSprite(sprite);
}

}  // namespace ember::UIToolsHelper
