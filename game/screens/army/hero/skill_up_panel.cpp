/*
 * Shows a skill at two levels side by side and runs the two changes, Raise and Reset. Both work on
 * a copy of the slot taken when the panel opened, and write it after the request for the points
 * has succeeded, so that a failed one leaves the slot as it was and the panel open. The two
 * buttons share request_, so neither starts while the other is waiting.
 */
#include "game/screens/army/hero/skill_up_panel.h"

#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/widgets/bond_widgets.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

Rec<Skills> RowOf(SkillEntry skill) { return Tables().GetSkillsLvid(skill.id, skill.level); }
// Counts the rows, so a skill's levels have to run from 1 without gaps: five rows make 5 the last.
int LastLevelOf(SkillEntry skill) { return static_cast<int>(Tables().GetSkillIDList(skill.id).size()); }

// The price of a step stands in the row it starts from: going from 3 to 4 costs the LearnCost of
// level 3.
bool CanPayNextLevel(SkillEntry skill) { return Player().PlayerBaseData->skillPoint >= RowOf(skill)->LearnCost; }

Task<> Raise(HeroSkillSlot slot, Ref<Object> panel) {
  if (slot.holds.level >= LastLevelOf(slot.holds)) co_return;
  if (!CanPayNextLevel(slot.holds)) co_return Tell("SkillPoint_error");
  if (!co_await PlayerBaseHelper::OnC2G_AddOrJianshaoSkillAsync(RowOf(slot.holds)->LearnCost, 0)) co_return;
  slot.Write({slot.holds.id, slot.holds.level + 1}, kSkillRaised);
  panel->SetActive(false);
  Tell("SkillUpOk");
}

Task<> Reset(HeroSkillSlot slot, Ref<Object> panel) {
  if (slot.holds.level <= 1) co_return Tell("nowSelectSkillNotUp");
  // The same request as in Raise with the sign turned: a Repay of 40 goes out as -40. It comes
  // from the row of the level held, before that drops to 1.
  if (!co_await PlayerBaseHelper::OnC2G_AddOrJianshaoSkillAsync(-RowOf(slot.holds)->Repay, 0)) co_return;
  slot.Write({slot.holds.id, 1}, kSkillReset);
  panel->SetActive(false);
}

}  // namespace

void SkillUpPanel::HeroNowSkillUpShowPanel(const HeroSkillSlot& slot) {
  const int refund = RowOf(slot.holds)->Repay;
  root->SetActive(true);
  SkillForgetOkButton_Text->SetText(Tables().GetLanguageByKey("Chongzhi"));
  fanhuan_Text->SetText(std::to_string(refund));
  // With nothing to give back, the parent is hidden and not just the number.
  fanhuan_Text->Owner().Parent()->SetActive(refund != 0);
  Show(slot.holds, false);
  SetListener(SkillUpOk_Button, [this, slot] {
    // Assigning replaces the former task, so that one has to be done first.
    if (!IsWaiting()) request_ = Raise(slot, root);
  });
  SetListener(SkillForgetOk_Button, [this, slot] {
    if (!IsWaiting()) request_ = Reset(slot, root);
  });
}

void SkillUpPanel::Show(SkillEntry held, bool atLastLevel) const {
  const int last = LastLevelOf(held);
  const Rec<Skills> shown = RowOf({held.id, atLastLevel ? last : held.level}),
                    next = RowOf({held.id, shown->Level + 1});
  // The shown level decides for both columns whether a cooldown is given at all.
  const auto cooldown = [&](const Skills& skill) { return shown->Cooldown ? fmt::format("{}s", skill.Cooldown) : "-"; };
  Skill_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, shown->Icon));
  SkillName_Text->SetText(shown->Name);
  ShowSkillKind(zhuongd, beidong, *shown);
  jiban_Text->SetText(BondNameOf(held.id));
  lv_Text->SetText(std::to_string(shown->Level));
  uplv_Text->SetText(std::to_string(next->Level));
  cd_Text->SetText(cooldown(*shown));
  upcd_Text->SetText(cooldown(*next));
  SkillTips_Text->SetText(shown->Detail);
  upSkillTips_Text->SetText(next->Detail);
  // A press pays for the level that he has, whichever is shown.
  SkillLearnCost_Text->SetText(std::to_string(RowOf(held)->LearnCost));
  ShowPromise(SkillUpOk_Button, CanPayNextLevel(held));
  // At the last level there is nothing left to buy or to preview.
  SkillUpOk_Button->interactable = bgskill_Up_Button->interactable = held.level < last;
  previewText->SetText(Tables().GetLanguageByKey(atLastLevel ? "NowSkillProperty" : "MaxProperty"));
  // Draws anew with the flag turned. `held` stays the same, and so does the price.
  SetListener(bgskill_Up_Button, [=, this] { Show(held, !atLastLevel); });
}

}  // namespace ember
