/*
 * Lists the heroes who are free for a position, keeps the one tapped last, and hands him to the
 * caller's function on OK. Open clears the old choice, fills the list and binds both buttons anew,
 * so that they answer to the present caller. Nothing is written to the player model here.
 */
#include "game/screens/army/formation/hero_picker.h"

#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/copies.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// The main hero is chosen by his level, a sub-hero by his rank.
Records<PlayerHeroData> Candidates(int formationId, int position) {
  // The minus signs put the highest first, and equal heroes follow by id: level 40 with id 9, then
  // level 30 with id 3, then level 30 with id 5.
  return SortedBy(Player().GetPlayerHeroWithoutFormationList(formationId), [=](const PlayerHeroData& hero) {
    return std::pair(position == 0 ? -hero.heroLv : -hero.heroRank, hero.heroId);
  });
}

HeroPicker::Card ShowCard(Object& object, const PlayerHeroData& hero) {
  const auto card = BindKeys<HeroPicker::Card>(object);
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(hero.heroId);
  card.HeroName_Text->SetText(row->Name);
  card.Hero_Lv_Text->SetText(std::to_string(hero.heroLv));
  card.HeroICon_Image->SetSprite(Atlases().GetSprite(AtlasType::Hero, row->Icon));
  card.camp_Image->SetSprite(Atlases().GetCampIcon(row->Camp));
  SetChildActiveByNum(card.herostraobj, hero.heroRank);
  card.Select->SetActive(false);
  return card;
}

}  // namespace

void HeroPicker::Open(int formationId, int position, std::function<void(int)> place) {
  root->SetActive(true);
  // Comes before the list is filled, so the mark of the last opening is put out while it is still
  // known.
  Choose(0, nullptr);
  const Records<PlayerHeroData> heroes = Candidates(formationId, position);
  nobodyLeft->SetActive(heroes.empty());
  ShowCopies(*heroCardObj, heroCardTranform, heroes, [this](Object& copy, const Rec<PlayerHeroData>& hero) {
    const Card card = ShowCard(copy, *hero);
    SetListener(card.HeroClick_Button, [this, id = hero->heroId, mark = card.Select] { Choose(id, mark); });
  });

  SetListener(SelectFrame_heroOk_Button, [this, place] {
    root->SetActive(false);
    // OK without a choice only closes. A 0 must not get through here, because the caller takes it
    // as emptying the position.
    if (chosen_ != 0) place(chosen_);
  });
  SetGoActive(xiexia_Button, position != 0);
  SetListener(xiexia_Button, [this, place] {
    root->SetActive(false);
    place(0);
  });
}

void HeroPicker::Choose(int heroId, Ref<Object> mark) {
  chosen_ = heroId;
  // The old mark goes off before the new one goes on. A second tap on the same card has both the
  // same, and the reverse order would leave it unmarked.
  SetGoActive(std::exchange(chosenMark_, mark), false);
  SetGoActive(mark, true);
  ShowPromise(SelectFrame_heroOk_Button, heroId != 0);
}

}  // namespace ember
