// The part RankingWindow of content/parts/modes.xml: the list that all four rankings share.
#pragma once

#include <functional>
#include <string>

#include "engine/ui/scroll_view.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/adaptive_reuse_grid.h"
#include "game/player/player_data_controller.h"

namespace ember {

// The head of a player's portrait; of the first portrait for an id without a row.
Sprite PortraitHead(int portraitId);

struct RankingRow {
  Ref<Image> playerPortraitImg;
  Ref<Label> HeroName_Text, HeroRank_Text, Heropower_Text, HeroRankNum_Text;
  Ref<Object> paimingGo, opensMark;
  Ref<Button> HeroPlayRankBook_Button;

  EMBER_FIELDS(playerPortraitImg, HeroName_Text, HeroRank_Text, Heropower_Text, HeroRankNum_Text, paimingGo, opensMark,
               HeroPlayRankBook_Button)

  void Show(const HighPlayerData& entry) const;
};

struct RankingList {
  using Press = std::function<void(const HighPlayerData&)>;

  Ref<AdaptiveReuseGrid> HeroRankListParent;
  Ref<ScrollView> rankScroll;
  RankingRow HeroRankBookObj;
  Ref<Object> nobody;

  EMBER_FIELDS(HeroRankListParent, rankScroll, HeroRankBookObj, nobody)

  // In the given order, from the top. An entry that is not ranked shows no score.
  void Show(Records<HighPlayerData> entries, Press press = {}) const;
};

// The chest of a ranking, and the prize behind it.
struct RankingPrize {
  Ref<Button> award_Button;
  Ref<Object> award, unpaid;

  EMBER_FIELDS(award_Button, award, unpaid)

  // Shuts it. While nobody is ranked, it says that nothing is paid.
  void Show(bool isRankingEmpty) const;
};

}  // namespace ember
