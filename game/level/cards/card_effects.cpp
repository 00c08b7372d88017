/*
 * Carries out what a played card or an event gives: changes to one board cell, cards for the hand,
 * gold for the purse. The functions keep no state of their own; the hand is reached through
 * Game(), the gold through Master(), the levels through Armies(). Those that work on a cell change
 * it first and then celebrate on it. They don't ask whether the cell suits the card, so the caller
 * must.
 */
#include "game/level/cards/card_effects.h"

#include "engine/object/types.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/sound_system.h"
#include "game/level/cards/board.h"
#include "game/level/cards/board_look.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"
#include "game/level/units/vfx_creater.h"

namespace ember {
namespace {

const RegisterComponent<SkillEffectManager> kRegistered("SkillEffectManager");

void Celebrate(MyGrid& cell, const char* picture = VfxCreater::LevelUpVfx) {
  Audio().Play("CardPlace", SoundLayer::Game);
  ShowBoardEffect(picture, cell.Owner());
  View().ShowTroopLevelTip(cell);
}

}  // namespace

void SkillEffectManager::AddGridLevel(MyGrid& cell) {
  if (cell.building) {
    Armies().UplevelBuilding(cell);
  } else {
    Armies().UplevelTroop(cell);
  }
  Celebrate(cell);
}

void SkillEffectManager::CopyGridCard(MyGrid& cell) {
  const SpawnPlayerC& factory = *Armies().spawnPlayerC;
  // A cell without a building must hold at least one unit, and its first unit stands for all of
  // them.
  const int id = cell.building ? cell.building->buildId : factory.BaseTroopOf(cell.Units.at(0)->characterId);
  Game().hand.Add({cell.CardType, id});
  Celebrate(cell);
}

void SkillEffectManager::AddGridPeopleCount(MyGrid& cell, int people) {
  cell.AddPeople(people, false);
  Celebrate(cell, VfxCreater::FarmAddVfx);
}

void SkillEffectManager::AddGridXiXuePer(MyGrid& cell, int percent) {
  for (const Ref<StatusC>& unit : cell.Units) unit->stratagemXiXuePer += percent;
  Celebrate(cell);
}

void SkillEffectManager::ApplyZhonJinTouruEffect(MyGrid& cell, float percent, int gold) {
  ChangePlayerGold(-gold);
  for (const Ref<StatusC>& unit : cell.Units) {
    // Adds to what earlier plays gave, so 20 after 20 makes 40. The status is calculated after the
    // raise, so that it takes in the new percent.
    unit->zhonJinTouRuPer += percent;
    unit->CalculateStatus();
  }
  Celebrate(cell);
}

void SkillEffectManager::ChangePlayerGold(int amount) { Master().ChangeStone(amount); }

void SkillEffectManager::GetCardById(int id) {
  // A stratagem row settles the matter even if its kind is neither building nor magic; then no
  // card is added. An id found nowhere adds nothing either, nor does a creature below 1000.
  if (const Rec<Stratagem> stratagem = Tables().GetStratagem(id)) {
    const CardType type = CardTypeOfKind(stratagem->Kind);
    if (type == CardType::Building || type == CardType::Magic) Game().hand.Add({type, id});
  } else if (Tables().GetSkillsLvid(id, 1)) {
    Game().hand.Add({CardType::Skill, id});
  } else if (id >= kFirstTroopId && Tables().GetBaseCreatureDataByID(id)) {
    Game().hand.Add({CardType::Troop, id});
  }
}

void SkillEffectManager::GetRandomCard(int count) {
  GameManager& manager = Game();
  for (int i = 0; i < count; ++i) {
    const std::optional<Card> card = TryParseCard(Split(manager.CalEveryTurnCard(1), '|').front());
    if (card && card->type != CardType::Hero) {
      Game().hand.Add(*card);
    } else {
      // Keeps the promised number of cards when the draw gave a hero or no readable card.
      Game().hand.Add({CardType::Troop, manager.pools.GetRandomTroopCardId()});
    }
  }
}

void SkillEffectManager::ReduceRandomCard(int count) { Game().hand.Lose(count); }

}  // namespace ember
