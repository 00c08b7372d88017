// What is dealt: the level's card pools, from the player's formation, and the cards that are drawn from them.
#include "engine/base/random.h"
#include "game/data/tables/level_rows.h"
#include "game/data/text_forms.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// Inclusive: rounds 0, 1 and 2 pass true to the pools' Draw, and round 3 is the first to pass
// false.
constexpr int kLastRoundWithOneOfEach = 2;

// A pool set by the mode's rules wins; 0 there means that the mode sets none, and the player's
// saved one is used.
int GetStratagemPoolId() {
  const int poolOfMode = Rules().stratagemPool;
  return poolOfMode != 0 ? poolOfMode : TempDataSave::LoadPlayerStratagemPoolId();
}

// A continued run deals those with which it began.
std::vector<int> TroopsOf(std::string_view runFormation) {
  std::vector<int> ids;
  for (const RunTroop& troop : ParseRunFormation(runFormation).troops) ids.push_back(troop.id);
  return ids;
}

}  // namespace

void GameManager::InitCardPoolsFromOuterFormation() {
  TempDataSave& run = ThisRun();
  const int formationId = run.wanfa == WanFaType::PvpFormation ? kArenaFormation : kMainFormation;
  const std::string& formation = Player().GetFormationDatasDict().at(formationId)->formation;
  LogMessage("{}", formation);
  const FormationSlots slots = ParseFormation(formation);
  // Only an unset id is filled in, so a run that already has a pool keeps it, whatever the rules
  // or the saved choice say by now.
  if (run.CurStratagemPoolId == 0) run.CurStratagemPoolId = GetStratagemPoolId();

  // Starts from nothing, because the calls below add to the pools and then take away from them.
  // The carried skills can be removed only after the groups have been added.
  pools = {};
  pools.troopFormation = IsTower() ? TroopsOf(run.heroCurFormations) : slots.troops;
  pools.battleSkillTs = run.battleSkillTs;
  pools.AddSkillsOf(GetUnlockedSkillGroupFormation(slots.skillGroups));
  pools.RemoveCarriedHeroSkillsFromRandomPool(SkillRowsText(run.HeroOwnSkillDic));
  pools.ActivateBattleStratagemPool(run.CurStratagemPoolId);
}

std::string GameManager::CalEveryTurnCard(int count) {
  std::vector<Card> cards = pools.Draw(count, Round() <= kLastRoundWithOneOfEach);
  // Round 1 reads entry 0, and round 0 has no entry. A test hand also shuts out the fixed
  // stratagem, which otherwise takes the place of a random drawn card, so the hand does not grow.
  if (UseTestCard && Round() >= 1 && Round() <= std::ssize(CardSpawnStr) && !CardSpawnStr[Round() - 1].empty()) {
    cards = ParseHand(CardSpawnStr[Round() - 1]);
  } else if (const auto fixed = pools.TryGetFirstStratagem(ThisLevel()->FirstStratagem, RealRound());
             fixed && count > 1) {
    cards[RandomInt(0, count)] = *fixed;
  }
  // Comes last, because a test hand or the fixed stratagem may have brought in a card twice.
  return HandText(pools.EnsureUniqueEveryTurnCards(cards));
}

}  // namespace ember
