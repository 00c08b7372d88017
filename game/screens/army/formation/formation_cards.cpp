/*
 * Fills the cards for the main hero, a sub-hero and a troop from an id, joining the table's row
 * with the player's own record. The cards keep no state, so after a change they must be shown
 * again. A troop's card also depends on the main hero, whose leadership sets its number of units.
 */
#include "game/screens/army/formation/formation_cards.h"

#include "engine/base/number.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/player/heroes.h"
#include "game/player/player_data_controller.h"
#include "game/player/troops.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// 0 without a hero.
float Leadership(int heroId) {
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(heroId);
  return row ? LeadershipOf(*row, *Player().GetPlayerHeroDataByID(heroId)) : 0;
}

}  // namespace

void MainHeroCard::Show(int heroId) const {
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(heroId);
  const Rec<PlayerHeroData> hero = Player().GetPlayerHeroDataByID(heroId);
  Hero_name_Text->SetText(row ? row->Name : "");
  Hero_Lv_Text->SetText(std::to_string(hero->heroLv));
  Leader_Text->SetText(NumberText(Leadership(heroId), "0"));
  SetChildActiveByNum(herostraobjSet, row ? row->Quality : 0);
  SetChildActiveByNum(herostraobj, hero->heroRank);
  Hero_camp_Image->SetSprite(row ? Atlases().GetCampIcon(row->Camp) : nullptr);
  havehero_img_hero->SetSprite(row ? Atlases().GetSprite(AtlasType::Hero, row->Icon) : nullptr);
}

// Just one of the three faces is on: locked wins, then the hero, then the invitation to add one.
void SubHeroSlot::Show(int heroId, bool locked) const {
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(heroId);
  LockHero->SetActive(locked);
  HaveHero->SetActive(!locked && row);
  NotAddHero->SetActive(!locked && !row);
  if (!row) return;
  HaveTroops_card->SetSprite(Atlases().GetSprite(AtlasType::Hero, row->Icon));
  NameText->SetText(row->Name);
}

void TroopSlot::Show(int troopId, int mainHeroId) const {
  const Rec<Creature> tier = TierOf(troopId);
  SetOpenOneAndCloseOneObj(HaveHero, static_cast<bool>(tier), {NotAddHero});
  if (!tier) return;
  Hero_name_Text->SetText(tier->Name);
  Hero_Lv_Text->SetText(std::to_string(Player().GeBuduiDataById(troopId)->buduiLevel));
  // An UpLeader of 1 reads "+1", one of 5 reads "+1/5".
  HaveHero_renkou_text->SetText(tier->UpLeader == 1 ? "+1" : "+1/" + PlainText(tier->UpLeader));
  // Part units are cut off: a leadership of 250 over a Leader of 40 is 6.25 and shows 6. Without a
  // main hero the leadership is 0, and so is the number.
  arms_number_Text->SetText(std::to_string(Truncate(Leadership(mainHeroId) / tier->Leader)));
  HaveHero_arms_camp_Image->SetSprite(Atlases().GetCampIcon(tier->Camp));
  HaveTroops_card->SetSprite(Atlases().GetSprite(AtlasType::Budui, tier->Icon));
  pinzhi_Image->SetSprite(Atlases().GetBuduiPinzhiBgSprite(tier->Quality));
  leveup_tips->SetActive(HasCardsToUpgrade(troopId));
}

}  // namespace ember
