// Some levels give a troop or a skill at their first win. A tag at the gate names the next one, and a card shows the
// one that was just won. A skill that can rise no further has neither: its win has noted the card as shown.
#include <optional>

#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/core/time_helper.h"
#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/reward_widget.h"
#include "game/hud/card_item.h"
#include "game/player/prizes.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr float kSecondsToGateRest = 0.5f;

struct DropTip {
  Ref<Image> IconImg;
  Ref<Label> NameTxt, TipTxt;

  EMBER_FIELDS(IconImg, NameTxt, TipTxt)
};

struct DropCard {
  Ref<Image> IconImg, QualityImg, TypeImg;
  Ref<Label> NameTxt, DescTxt, TitleTxt;

  EMBER_FIELDS(IconImg, QualityImg, TypeImg, NameTxt, DescTxt, TitleTxt)
};

std::optional<RewardEntry> DropAtEndOf(std::string_view rewardList) {
  const std::vector<RewardEntry> rewards = ParseRewardList(rewardList);
  if (rewards.empty()) return {};
  const RewardEntry& last = rewards.back();
  return last.type == RewardType::Troop || last.type == RewardType::Skill ? std::optional(last) : std::nullopt;
}

void Fill(const DropCard& card, const RewardEntry& drop) {
  const bool isTroop = drop.type == RewardType::Troop;
  const RewardFace face = FaceOfReward(drop);
  card.IconImg->SetSprite(face.icon);
  card.NameTxt->SetText(face.name);
  card.TitleTxt->SetText(isTroop ? "获得士兵" : "获得技能");
  SetGoActive(card.DescTxt, !isTroop);
  card.DescTxt->SetText(isTroop ? "" : Tables().GetSkillsLvid(drop.id, 1)->Detail);
  card.TypeImg->SetSprite(Atlases().GetSprite(AtlasType::Common, isTroop ? "icon_shibing" : "icon_mofa"));
  card.QualityImg->SetSprite(Atlases().GetSprite(AtlasType::Common, CardItem::GetNameBgSpriteName(face.quality)));
}

}  // namespace

void MainView::ShowDropTips() {
  const auto [entry, level] = Tables().GetDropTipsStr(CampaignLevel());
  const auto drop = DropAtEndOf(AsGiven(entry));
  view.DropTipsPart->SetActive(drop.has_value());
  if (!drop) return;
  const auto tip = BindKeys<DropTip>(*view.DropTipsPart);
  const RewardFace face = FaceOfReward(*drop);
  tip.IconImg->SetSprite(face.icon);
  tip.NameTxt->SetText(face.name);
  tip.TipTxt->SetText(fmt::format("第{}关", Tables().GetMigongDataById(level)->ChildLevelName));
}

void MainView::ShowDropPop() {
  const HubPanel panel = Panel(view.DropPopPart);
  if (panel.root->IsActive()) panel.Close();
  const Rec<Migong> won = Tables().GetMigongDataById(CampaignLevel() - 1);
  const auto drop = won ? DropAtEndOf(RewardGroup(won->BossReward, kFirstClearReward)) : std::nullopt;
  if (!drop) return;
  const std::string shown = PreferenceKey::DropShown(Player().PlayerBaseData->userid, won->MiGongID);
  if (Preferences::GetInt(shown) != 0) return;
  Preferences::SetInt(shown, 1);
  Fill(panel.Open<DropCard>(), *drop);

  // The hall has only just come into sight, so its gate shines on for a moment.
  panel.gateLight->SetActive(true);
  const auto rest = [panel] {
    if (panel.root->IsActive()) panel.gateLight->SetActive(false);
  };
  TimeHelper::Invoke(rest, kSecondsToGateRest);
}

}  // namespace ember
