// The welcome track: a few tiers of rewards, each free and given once.
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/reward_widget.h"
#include "game/player/request_helpers.h"
#include "game/player/troops.h"
#include "game/screens/lobby/hub/main_view.h"
#include "game/screens/lobby/hub/track_claims.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct TrackWidgets {
  Ref<Object> signgrid;
  Ref<Button> gotoBtn;

  EMBER_FIELDS(signgrid, gotoBtn)
};

struct TrackSlot {
  Ref<Label> numberText, nameText;

  EMBER_FIELDS(numberText, nameText)
};

// Joins both reward lists with the separator between entries, so that they are shown as one.
std::string RewardsOf(const RmbAward& tier) { return tier.Give + "|" + tier.Troop; }

// Changes the local model first and then sends the same book to the service.
void GrantSkillBook(int id, int level) {
  const auto book = New(PlayerSkillData{.skillId = id, .level = level});
  Player().SetChangerPlayerSkillBookDataDict({book});
  PlayerSkillBookHelper::OnUpdateSkillAsync({book});
}

// The service gives only the tier's `Give`.
void Claim(size_t index, const RmbAward& tier) {
  // Noted before anything else, so that the redraw after the claim finds the tier claimed.
  NoteTierAsClaimed(index);
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, RewardsOf(tier));
  PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::RMBAward, tier.Id, 0);
  // The extras in Troop are therefore granted from here, one entry at a time. Entries that are
  // neither troops nor skills are shown in the award panel but not granted by this loop.
  for (const RewardEntry& extra : ParseRewardList(tier.Troop)) {
    if (extra.type == RewardType::Troop) {
      Player().UpDataServerPlayerBuduiDataList({TakeTroopCards(extra.id, extra.count)});
    }
    // For a skill book the entry's count is its level, not a number of copies.
    if (extra.type == RewardType::Skill) GrantSkillBook(extra.id, extra.count);
  }
}

void ShowTier(const ClaimCell& cell, const RmbAward& tier) {
  const std::vector<RewardEntry> rewards = ParseRewardList(RewardsOf(tier));
  ShowRewardList(cell.rewardgrid, cell.rewardItem, RewardListText(rewards));
  // Slot i must belong to reward i, so the grid is filled from the same parsed list that gives the
  // names and counts.
  for (int i = 0; i < std::ssize(rewards); ++i) {
    const auto slot = BindKeys<TrackSlot>(*cell.rewardgrid->Child(i));
    slot.nameText->SetText(FaceOfReward(rewards[i]).name);
    slot.numberText->SetText(std::to_string(rewards[i].count));
  }
}

}  // namespace

void MainView::ShowRMBPart() {
  const HubPanel panel = Panel(view.RMBPart);
  const auto widgets = panel.Open<TrackWidgets>();
  SetListener(widgets.gotoBtn, [panel] {
    panel.Close();
    SendEvent(UINotifEnum::OPEN_SHOP_PANEL);
  });
  const Rows<RmbAward> tiers = Tables().GetRMBAwardDayList();
  // The template decides how many cells there are, and the table must have at least that many
  // tiers, as at(i) demands.
  for (int i = 0; i < widgets.signgrid->ChildCount(); ++i) {
    const auto cell = BindKeys<ClaimCell>(*widgets.signgrid->Child(i));
    ShowTier(cell, *tiers.at(i));
    // No tier is ever locked here: it is claimable until it is claimed.
    cell.ShowState(IsTierClaimed(i) ? ClaimState::Claimed : ClaimState::Claimable);
    SetListener(cell.lingqu_Button, [this, i, tier = tiers.at(i)] {
      Claim(i, *tier);
      UpdateTipsData();
      UpdateUIData();
      // Redraws the whole panel, which turns the claimed cell's button off and binds the listeners
      // anew.
      ShowRMBPart();
    });
  }
}

}  // namespace ember
