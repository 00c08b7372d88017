/*
 * Draws the stored pool of stratagems and stores another when one is chosen. The stored id is the
 * only link between the two: SelectPool writes it, and ShowPanel reads it back.
 */
#include "game/screens/army/formation/stratagem_tab.h"

#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/hud/card_item.h"
#include "game/hud/stratagem_choose_panel.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {

void StratagemPanel::ShowPanel() {
  const int poolId = TempDataSave::LoadPlayerStratagemPoolId();
  const RowGroups<Stratagem> pools = Tables().GetStratagemsPoolDicByPoolId();
  if (pools.empty()) return;
  // This calls ShowPanel again, which now finds the pool.
  if (!pools.contains(poolId)) return SelectPool(pools.begin()->first);

  const Rows<Stratagem>& cards = pools.at(poolId);
  StratagemIcon->SetSprite(Atlases().GetSprite(AtlasType::Jianzhu, cards.front()->PoolIcon));
  StratagemName->SetText(cards.front()->PoolName);
  UIToolsHelper::SetChildActiveByNum(cardItems, static_cast<int>(cards.size()));
  // Stops at the shorter of the two: 5 cards on 4 places fill 4.
  for (int i = 0; i < std::min<int>(cards.size(), cardItems->ChildCount()); ++i) {
    cardItems->Child(i)->GetBelow<CardItem>(Hidden::Include)->SetStratagemCardInfo(cards[i]->StaId);
  }
  UIToolsHelper::SetListener(replaceButton, [this, poolId] {
    stratagemChoosePanel->ShowPanel(poolId, [this](int chosen) { SelectPool(chosen); });
  });
}

void StratagemPanel::SelectPool(int poolId) {
  // Must come before ShowPanel, which would otherwise read the missing id again and never end.
  TempDataSave::SavePlayerStratagemPoolId(poolId);
  ShowPanel();
}

}  // namespace ember
