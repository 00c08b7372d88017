/*
 * Lists the skill groups that are held, one row each, and fades the list out when something else
 * needs the view. UpdateUI receives group ids with the members held, copies a row for each and
 * fits the scroll area to the result. Step works apart from this, every frame, and touches only
 * the fade.
 */
#include "game/hud/skill_group_ui.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/level/cards/game_manager.h"

namespace ember {
namespace {

const RegisterComponent<SkillGroupUi> kListRegistered("SkillGroupUi");
const RegisterComponent<SkillGroupObj> kRowRegistered("SkillGroupObj");

constexpr float kMostHeight = 560;  // six rows, and half of the next
constexpr float kFadeSeconds = 0.4f;

}  // namespace

void SkillGroupObj::UpdateUi(Rec<SkillGroup> skillGroup, int hasCount, int allCount) {
  if (!skillGroup) return;
  SkillIcon->SetSprite(Atlases().GetSprite(AtlasType::Univer, skillGroup->Icon + "_J"));
  nameText->SetText(skillGroup->Name);
  SetCountText(hasCount, *skillGroup);
  // The style marks a group that has reached the number it needs.
  Owner().Get<Image>()->SetStyle(hasCount >= skillGroup->SkillNum ? "chosen" : "row");
  // The bar measures against all members, not against the number needed: 2 held of 5 fill 0.4. A
  // group without members would divide by zero.
  if (allCount > 0) Progress->SetFill(static_cast<float>(hasCount) / allCount);
}

void SkillGroupObj::SetCountText(int hasCount, const SkillGroup& skillGroup) {
  text->SetText(fmt::format("<color=#ffffff>{}</color><color=#bfbfbf>/{}</color>", hasCount, skillGroup.SkillNum));
}

void SkillGroupUi::UpdateUI(const OrderedMap<int, std::vector<int>>& fetterShowDict) {
  Owner().SetActive(!fetterShowDict.empty());
  ShowCopies(skillGroupObjPrefab->Owner(), rowRoot, fetterShowDict, [](Object& row, const auto& held) {
    const Rec<SkillGroup> bond = Tables().GetSkillGroupData(held.first);
    // The members are joined by plus signs, so the count of pieces is the size of the whole group.
    row.Get<SkillGroupObj>()->UpdateUi(bond, held.second.size(), Split(bond->SkillChild, '+').size());
  });
  Rect& rows = *rowRoot->Get<Rect>();
  // The height read below is right only once the new rows have been laid out.
  LayOutNow(rows);
  scroll->SetHeight(std::min(rows.Height(), kMostHeight));
}

void SkillGroupUi::Step() {
  const Ref<GameManager> game = GameManager::Instance;
  const bool isInTheWay =
      game && (game->IsInPhase(GamePhase::Battle) || game->IsHuanJinMapVisible() || DamageMeter()->Owner().IsActive());
  // Real time is used and the full way takes 0.4 seconds, so a frame of 0.1 seconds moves the
  // alpha by 0.25. A change of mind halfway turns back from the present value.
  fade->alpha = std::clamp(fade->alpha + (isInTheWay ? -1 : 1) * Clock::RealDelta() / kFadeSeconds, 0.f, 1.f);
  // Switches at once, so a list that is still fading out no longer catches taps.
  fade->blocksHits = !isInTheWay;
}

}  // namespace ember
