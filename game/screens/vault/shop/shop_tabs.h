// The five tabs of the shop: the widgets of each, and how it is drawn. A tab is drawn anew whenever it is chosen.
// The game takes no real money, so diamonds, month cards and gift packs are only displays.
#pragma once

#include "engine/time/task.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "game/data/funds.h"

namespace ember {

// A tab that is one list, whose n-th child shows the n-th row of its kind.
struct GoodsTab {
  Ref<Object> ContentList;

  EMBER_FIELDS(ContentList)
};

void showZuanshi(const GoodsTab& tab);
void showZiyuan(const GoodsTab& tab);

struct MonthCard {
  Ref<Label> yuekagive_text, yuekaday_text, small_num_Text;  // gems once, gems a day, days left

  EMBER_FIELDS(yuekagive_text, yuekaday_text, small_num_Text)
};

struct MonthCardTab {
  MonthCard monthCard, tequanCard;

  EMBER_FIELDS(monthCard, tequanCard)
};

void showYueka(const MonthCardTab& tab);

struct GiftPackTab {
  Ref<Object> libaolist, rewardItem, infotext;
  Ref<Button> help_Button;
  Ref<ScrollView> packScroll;

  EMBER_FIELDS(libaolist, rewardItem, infotext, help_Button, packScroll)
};

void showLibao(const GiftPackTab& tab);

// A reward of a milestone: claimed, not reached, or else with its button. Nothing but this tests the milestone.
struct FundCell {
  Ref<Object> reward, yilingqu, weidadao;
  Ref<Button> claim_Button;

  EMBER_FIELDS(reward, yilingqu, weidadao, claim_Button)
};

struct FundRow {
  Ref<Object> self, jinde_dadao;
  Ref<Label> jinde_Text, dadao_Text;
  FundCell free, middle, high;

  const FundCell& Cell(FundTier tier) const { return tier == kBaseTier ? free : tier == kMiddleTier ? middle : high; }

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, jinde_dadao, jinde_Text, dadao_Text, free);
    v("45", middle);
    v("128", high);
  }
};

struct FundTab {
  Ref<Toggle> chengchang_Toggle, zhuxian_Toggle, hero_Toggle;
  Ref<Object> tittle, buy_tittle, gridcontent;
  Ref<ScrollView> fundScroll;
  FundRow award;

  // Turns to the fund that was chosen last.
  void showjijin();

  EMBER_FIELDS(chengchang_Toggle, zhuxian_Toggle, hero_Toggle, tittle, buy_tittle, gridcontent, fundScroll, award)

 private:
  void Choose(FundType fund);
  void showData();
  Task<> Claim(FundTrack track, int milestone);

  FundType nowselectjinji = kGrowthFund;
};

}  // namespace ember
