/*
 * Fills the two pickers with cards and reports one id when the player confirms. Each opening makes
 * a shared number that the cards' handlers write and the confirm handler reads, so closing without
 * confirming changes nothing outside. The two treat locked cards differently: a locked portrait
 * cannot be chosen, only bought, while a locked follower can be chosen to look at his skill and is
 * refused on confirming.
 */
#include "game/screens/lobby/profile/profile_pickers.h"

#include "engine/base/build.h"
#include "engine/base/text.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/player/followers.h"
#include "game/player/player_data_controller.h"
#include "game/screens/lobby/profile/bust_card.h"
#include "game/screens/lobby/profile/portraits.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kFirstId = 1;  // of portraits and of followers: everybody has that one

void AddKingCard(const KingPicker& picker, Rec<Portrait> portrait, Rec<int> chosen) {
  const auto card = BustCard::Add(picker.kingGrid, picker.kingCardObj, portrait->Name, portrait->Icon);
  card.ShowLock(OwnsPortrait(portrait->TouXiangId) ? "" : HowToGet(*portrait, "排行榜奖励获得"));
  SetListener(card.heroClick_Button, [card, portrait, chosen] {
    // Ownership is asked at each click, not once when the card is made, so a portrait bought while
    // the picker is open can be chosen by the next click.
    if (OwnsPortrait(portrait->TouXiangId)) {
      card.MarkAsChosen();
      *chosen = portrait->TouXiangId;
    } else if (portrait->Price >= 0) {
      // Buying only takes the lock off; it does not choose the portrait. Prizes have negative
      // prices and never get here, so clicking a locked one does nothing.
      OfferPortrait(*portrait, [card] { card.ShowLock(""); });
    }
  });
}

// Empty for one who has joined.
std::string LockTextOf(int followerId) {
  if (OwnsFollower(followerId)) return "";
  // The threshold is shown divided by ten: an UnLock of 30 reads as 3.
  return Format(Tables().GetLanguageByKey("LockLevel"), Tables().GetEntourage(followerId)->UnLock / 10);
}

void AddFollowerCard(const FollowerPicker& picker, const Entourage& follower, Rec<int> chosen) {
  const int id = follower.SuiChongId;
  const auto card = BustCard::Add(picker.suicongView_Content, picker.suicongCardObj, follower.Name, follower.Icon);
  card.ShowLock(LockTextOf(id));
  ObjectOfKey(*card.self, "intimacy")->SetActive(OwnsFollower(id));
  BindKeys<IntimacyWidgets>(*card.self).Show(id);
  // Shared by the click and by the preselection below, so both leave mark, number and skill panel
  // in agreement.
  const auto choose = [picker, card, chosen, id] {
    card.MarkAsChosen();
    *chosen = id;
    picker.ShowChosen(id);
    Audio().Play(Tables().GetEntourage(id)->Icon, SoundLayer::UI);
  };
  SetListener(card.heroClick_Button, choose);
  // Replaces the default choice with the follower in use, sound included. If he is not owned, the
  // default stays.
  if (id == Player().PlayerBaseData->SuiChong && OwnsFollower(id)) choose();
}

}  // namespace

void IntimacyWidgets::Show(int followerId) const {
  const Intimacy intimacy = IntimacyOf(followerId);
  SetChildActiveByNum(herostraobjSet, intimacy.stages);
  SetChildActiveByNum(herostraobj, intimacy.stage);
  exp_Image->SetFill(intimacy.Share());
}

void KingPicker::Open(Confirmed confirmed) const {
  self->SetActive(true);
  const Rec<Portrait> king = PortraitInUse();
  king_name_Text->SetText(king->Name);
  guowang_img->SetSprite(Atlases().GetSprite(AtlasType::Hero, king->Icon));
  version_Text->SetText(VersionText());
  Id_text->SetText(std::to_string(Player().PlayerBaseData->userid));

  // Starts from the portrait in use, so confirming without a click keeps it.
  const Rec<int> chosen = New(OwnsPortrait(king->TouXiangId) ? king->TouXiangId : kFirstId);
  OnDestroyAllChild(kingGrid);
  for (const auto& [id, portrait] : Tables().GetAllPortraitData()) AddKingCard(*this, portrait, chosen);
  SetListener(close_Button, [picker = self] { picker->SetActive(false); });
  SetListener(queding_Button, [picker = self, chosen, confirmed] {
    picker->SetActive(false);
    confirmed(*chosen);
  });
}

void FollowerPicker::Open(Confirmed confirmed) const {
  self->SetActive(true);
  const Rec<int> chosen = New(kFirstId);
  // Fills the skill panel even if no card preselects itself below.
  ShowChosen(*chosen);
  OnDestroyAllChild(suicongView_Content);
  for (const auto& [id, follower] : Tables().GetAllEntourageData()) {
    // Must come before the card is made, which reads ownership for its lock and hearts. Reaching
    // the threshold exactly is enough: 30 against an UnLock of 30 joins.
    if (!OwnsFollower(id) && Player().PlayerBaseData->pveMaxLevel >= follower->UnLock) GrantFollower(id);
    AddFollowerCard(*this, *follower, chosen);
  }
  SetListener(close_Button, [picker = self] { picker->SetActive(false); });
  SetListener(queding_Button, [picker = self, chosen, confirmed] {
    // A locked choice leaves the picker open and tells what is missing.
    if (!OwnsFollower(*chosen)) return ShowTips(LockTextOf(*chosen));
    picker->SetActive(false);
    confirmed(*chosen);
  });
}

void FollowerPicker::ShowChosen(int followerId) const {
  ShowPromise(queding_Button, OwnsFollower(followerId));
  const int skillId = Tables().GetEntourage(followerId)->BuffByLevel;
  // The skill's row depends on the stage of intimacy too, so the same follower shows a higher
  // level as he advances.
  const Rec<Skills> skill = Tables().GetSkillsLvid(skillId, IntimacyOf(followerId).stage);
  Skillname_Text->SetText(fmt::format("{} LV.{}", skill->Name, skill->Level));
  Skill_Text->SetText(skill->Detail);
  suicong_skillicon->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill->Icon));
}

}  // namespace ember
