/*
 * Fills the rows, the list and the prize chest of a ranking window. RankingList::Show gives the
 * grid a callback that binds a row and fills it through RankingRow::Show whenever an item is
 * shown, so the entries and the press handler live on inside it. RankingRow::Show also works
 * alone, for a single entry outside the list.
 */
#include "game/screens/modes/ranking.h"

#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kFirstPortrait = 1;
constexpr int kMedals = 3;

}  // namespace

Sprite PortraitHead(int portraitId) {
  // The first portrait steps in both for an id without a row and for a row whose sprite is not
  // found. If that fails too, the result is null.
  for (const int id : {portraitId, kFirstPortrait}) {
    const Rec<Portrait> row = Tables().GetPortrait(id);
    if (const Sprite head = row ? Atlases().GetSprite(AtlasType::Hero, row->Icon + "_head") : nullptr) return head;
  }
  return nullptr;
}

void RankingRow::Show(const HighPlayerData& entry) const {
  // Below 0 means not ranked. Places 1 to 3 show a medal and no number, so place 2 lights child 1;
  // from 4 on the number is shown instead.
  const int place = entry.rankLv;
  playerPortraitImg->SetSprite(PortraitHead(entry.portraitId));
  HeroName_Text->SetText(entry.playerName);
  HeroRank_Text->SetText(std::to_string(entry.levels));
  Heropower_Text->SetText(entry.playerformation);
  opensMark->SetActive(!entry.playerformation.empty());
  paimingGo->SetActive(place >= 0 && place <= kMedals);
  SetChildActiveByIndex(paimingGo, std::max(place, 0) - 1);
  HeroRankNum_Text->SetText(place < 0         ? Tables().GetLanguageByKey("NotRank_Error")
                            : place > kMedals ? std::to_string(place)
                                              : "");
}

void RankingList::Show(Records<HighPlayerData> entries, Press press) const {
  nobody->SetActive(entries.empty());
  // An empty callback marks a grid that has not been set up, so this test must come before the
  // assignment below.
  if (!HeroRankListParent->OnItemShow) HeroRankListParent->Init();
  HeroRankListParent->OnItemShow = [entries, press](GridItem& item) {
    const auto row = BindKeys<RankingRow>(item.itemData->Owner());
    const Rec<HighPlayerData> entry = entries.at(item.index);
    row.Show(*entry);
    // Overrides the score that Show has just written, in the list only; a row shown alone keeps
    // it.
    if (entry->rankLv < 0) row.HeroRank_Text->SetText("0");
    if (press) SetListener(row.HeroPlayRankBook_Button, [press, entry] { press(*entry); });
  };
  // Set after the callback, through which the items are filled.
  HeroRankListParent->SetItemCount(static_cast<int>(entries.size()));
  rankScroll->SetRelativeY(1);
}

void RankingPrize::Show(bool isRankingEmpty) const {
  award->SetActive(false);
  unpaid->SetActive(isRankingEmpty);
  SetListener(award_Button, [panel = award] { panel->SetActive(true); });
}

}  // namespace ember
