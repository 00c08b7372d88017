// A resource bar is an object "res" with a slot for each resource. A screen hands in the texts that it knows; the
// others are found in the bar, in marked key lists and by their names. Where a screen's keys and the names of the slots
// disagree, the slots win: gold lands in "Gold" and gems in "zuanshi".
#include <algorithm>
#include <array>

#include "engine/object/types.h"
#include "game/data/player/player_data_controller.h"
#include "game/framework/screen_controller.h"
#include "game/framework/ui_tools.h"

namespace ember::UIToolsHelper {
namespace {

enum Resource { kGoldValue, kGemValue, kSkillValue, kResources };
using Texts = std::array<Ref<Label>, kResources>;
using Names = std::vector<std::string_view>;

// Where a resource's texts are looked for. Of a row of names the first that exists counts.
struct Search {
  Names slots;
  Names keys;
  std::vector<Names> objects;
};

const Search kSearches[kResources] = {
    {{"Gold", "tongbi", "jinbi"}, {"GoldText", "GoldTxt"}, {{"GoldText", "GoldTxt"}, {"tongbi", "jinbi", "Coin_Text"}}},
    {{"zuanshi"}, {"GemText", "GemTxt"}, {{"GemText", "GemTxt", "DiamondText"}}},
    {{"skillpoint", "jinengdian", "SkillPoint"},
     {"SkillPointText"},
     {{"SkillPointText", "skillPointText", "jinengdian", "skillpoint"}}},
};

Ref<Object> FirstNamed(Object& root, const Names& names) {
  for (const std::string_view name : names) {
    if (const Ref<Object> found = root.FindHereOrBelow(name)) return found;
  }
  return nullptr;
}

Ref<Label> TextNamed(Object& root, const Names& names) {
  const Ref<Object> object = FirstNamed(root, names);
  return object ? object->GetBelow<Label>(Hidden::Include) : nullptr;
}

Ref<Label> TextOfSlot(Ref<Object> slot) {
  if (!slot) return nullptr;
  if (const Ref<Label> own = slot->Get<Label>()) return own;
  const auto texts = slot->GetAllBelow<Label>(Hidden::Include);
  const auto named = std::ranges::find_if(texts, [](Ref<Label> text) { return text->Owner().Name() == "Text"; });
  if (named != texts.end()) return *named;
  return texts.empty() ? nullptr : texts.back();
}

bool LiesInSlot(Ref<Label> text, std::string_view slot) {
  if (!text) return false;
  for (Ref<Object> object = text->Owner(); object && object->Name() != "res"; object = object->Parent()) {
    if (object->Name() == slot && object->Parent() && object->Parent()->Name() == "res") return true;
  }
  return false;
}

Texts TextsOfBar(Object& root, const Texts& given) {
  const Ref<Object> bar = root.FindHereOrBelow("res");
  if (!bar) return {};
  std::array<Ref<Object>, kResources> slots;
  for (int i = 0; i < kResources; ++i) slots[i] = FirstNamed(*bar, kSearches[i].slots);

  const Ref<Object> goldSlot = slots[kGoldValue], gemSlot = slots[kGemValue];
  const Ref<Label> gold = given[kGoldValue], gem = given[kGemValue];
  const auto slotHolding = [&](Ref<Label> text) -> Ref<Object> {
    if (text->Owner().IsWithin(*gemSlot)) return gemSlot;
    return text->Owner().IsWithin(*goldSlot) ? goldSlot : nullptr;
  };
  if (goldSlot && gemSlot) {
    if (gold && gem) {
      slots[kGoldValue] = slotHolding(gold);
      slots[kGemValue] = slotHolding(gem);
    } else if ((gold && slotHolding(gold) == gemSlot) || (gem && slotHolding(gem) != gemSlot)) {
      std::swap(slots[kGoldValue], slots[kGemValue]);
    }
  }
  return {TextOfSlot(slots[kGoldValue]), TextOfSlot(slots[kGemValue]), TextOfSlot(slots[kSkillValue])};
}

std::vector<Ref<Label>> TextsByKeyOrName(Object& root, const Search& search) {
  std::vector<Ref<Label>> texts;
  for (const Ref<SignSerializableUI>& list : root.GetAllBelow<SignSerializableUI>(Hidden::Include)) {
    for (const auto& [key, object] : list->Entries()) {
      if (object && std::ranges::count(search.keys, key) > 0) texts.push_back(object->Get<Label>());
    }
  }
  for (const Names& names : search.objects) texts.push_back(TextNamed(root, names));
  return texts;
}

const RegisterComponent<SignSerializableUI> kRegistered("SignSerializableUI");

}  // namespace

void NotifyPlayerResourceChanged() { SendEvent(UINotifEnum::UPDATE_MAIN_RES); }

void SyncPlayerResourceBar(Ref<Label> goldText, Ref<Label> gemText, Ref<Label> skillText, Ref<Object> searchRoot) {
  const Rec<PlayerBaseData> player = Player().PlayerBaseData;
  if (!player) return;
  const std::string values[kResources] = {GetLargeNumberOf(player->money), std::to_string(player->crystal),
                                          std::to_string(player->skillPoint)};
  Texts given{goldText, gemText, skillText};
  Texts ofBar = searchRoot ? TextsOfBar(*searchRoot, given) : Texts();
  if (LiesInSlot(goldText, "zuanshi") && LiesInSlot(gemText, "Gold")) {
    std::swap(given[kGoldValue], given[kGemValue]);
    std::swap(ofBar[kGoldValue], ofBar[kGemValue]);
  }
  for (int i = 0; i < kResources; ++i) {
    auto texts = searchRoot && !given[i] ? TextsByKeyOrName(*searchRoot, kSearches[i]) : std::vector{given[i]};
    texts.push_back(ofBar[i]);
    for (const Ref<Label>& text : texts) {
      if (text) text->SetText(values[i]);
    }
  }
}

void SyncPlayerResourceBar(Ref<Object> root, bool includeSkillPoints) {
  const Ref<Label> skillText =
      root && includeSkillPoints ? TextNamed(*root, {"SkillPointText", "skillPointText", "jinengdian"}) : nullptr;
  SyncPlayerResourceBar(nullptr, nullptr, skillText, root);
}

void SyncAllActivePanelResourceBars() {
  const Ref<UIRoot> root = Screens().Root();
  if (!root) return;
  for (const UICanvasType layer : {UICanvasType::BG, UICanvasType::UI, UICanvasType::Top}) {
    for (const Ref<Object>& screen : root->GetPanelRoot(layer)->Children()) {
      const Ref<UIView> keys = screen->Get<UIView>();
      const auto keyed = [&](std::string_view key) { return keys ? keys->Find<Label>(key) : nullptr; };
      const Ref<Label> gold = keyed("GoldText"), gem = keyed("GemText");
      SyncPlayerResourceBar(gold, gem, keyed("SkillPointText"), gold && gem ? nullptr : screen);
    }
  }
}

}  // namespace ember::UIToolsHelper
