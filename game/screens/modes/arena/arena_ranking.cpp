// The ranking of the player's tier, and the weekly prizes of all three.
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/screens/modes/arena/arena_screen.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// All rows offer the same troop, chosen by the day of the year; only its number differs. A row
// without troops hides the troop, though its icon and text are still filled in.
void ShowPrizes(const TierPrizes& panel, int tier) {
  const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(TroopOfTheWeek(Player().GetNowDateTime().dayOfYear));
  for (int i = 0; i < kPrizeRows; ++i) {
    const PrizeRow& row = panel.rows[i];
    const WeeklyPrize prize = PrizeOf(tier, i);
    row.gemtext->SetText(std::to_string(prize.gems));
    row.moneytext->SetText(std::to_string(prize.gold));
    row.troop->SetActive(prize.troops > 0);
    row.Heroicon->SetSprite(Atlases().GetSprite(AtlasType::Budui, troop->Icon));
    row.herotext->SetText(fmt::format("{}×{}", troop->Name, prize.troops));
  }
}

}  // namespace

void PVPView::ShowPaihangBang(int selfpaiming) {
  const ArenaRanking& panel = view.phbpart;
  const PlayerPVPBaseData& card = OwnArenaCard();
  panel.self->SetActive(true);
  // Opened from the ranking, a player can be looked at but not attacked, and no site belongs to
  // him.
  panel.list.Show(Player().GetPVPPaihangbangDataList(),
                  [this](const HighPlayerData& entry) { ShowPlayerInfoLocal(this, entry.playerId, kNoAttack, 0); });
  panel.ranklevelName->SetText(getLevelName(card.rankLevel));
  // The own line is built from the arena card, not from the list. A place of 0 or less is handed
  // on as -1.
  panel.OneInfo.Show({.playerName = card.nickName,
                      .portraitId = card.portraitId,
                      .levels = card.rank,
                      .rankLv = selfpaiming > 0 ? selfpaiming : -1,
                      .playerformation = std::to_string(card.power)});
}

void PVPView::showphbaward() {
  const TierPrizes& panel = view.phbpartaward;
  // The tier becomes an index into the toggles below, so a rank outside 1 to 3 must be brought
  // inside: rank 0 opens the first tier.
  const int ownTier = std::clamp(OwnArenaCard().rankLevel, 1, kTiers);
  panel.self->SetActive(true);
  panel.infotext->SetActive(false);
  SetListener(panel.wenhaoButton, [&panel] { panel.infotext->SetActive(!panel.infotext->IsActive()); });
  for (int tier = 1; tier <= kTiers; ++tier) {
    // The listener also hears of the toggle that goes off, and ignores it. The tier is captured by
    // value and counts from 1, while the toggles count from 0.
    SetListener(panel.toggles[tier - 1], [&panel, tier](bool on) {
      if (on) ShowPrizes(panel, tier);
    });
  }
  // Set without calling the listener, so the prizes are drawn once, by the call below.
  panel.toggles[ownTier - 1]->SetSilently(true);
  ShowPrizes(panel, ownTier);
}

}  // namespace ember
