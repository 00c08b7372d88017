// The widgets of content/screens/PVPPanel.xml.
#pragma once

#include <array>

#include "game/screens/modes/arena/arena_rules.h"
#include "game/screens/modes/arena/board_viewer.h"
#include "game/screens/modes/ranking.h"

namespace ember {

// The part PlayerCard.
struct PlayerCard {
  Ref<Image> PlayerIcon;
  Ref<Label> NameText, power_Text, rank_Text;

  EMBER_FIELDS(PlayerIcon, NameText, power_Text, rank_Text)

  void Show(const PlayerPVPBaseData& card) const;
};

// The part Tributary: a captive with his release, or the occupier with the revolt.
struct Tributary {
  Ref<Object> self;
  PlayerCard card;
  Ref<Label> zhenshou_money_Text, zhenshou_heijing_Text;
  Ref<Button> ICon_Button, action;

  // The card is visited under ".", just as self is, so its keys are looked up on the tributary's
  // own object and not on a child named card. The other members are visited by name.
  void Fields(auto& v) {
    v(".", self);
    v(".", card);
    EMBER_VISIT(v, zhenshou_money_Text, zhenshou_heijing_Text, ICon_Button, action);
  }
};

// The first child of a site on the map.
struct CityMarker {
  Ref<Object> chengming, lingguo, zhanlingzhe;
  Ref<Label> chengming_name_Text_Text, lingguo_name_Text_Text, lingguo_zhanli_Text_Text;
  Ref<Image> zlzIcon;
  Ref<Button> clickbtn;

  EMBER_FIELDS(chengming, lingguo, zhanlingzhe, chengming_name_Text_Text, lingguo_name_Text_Text,
               lingguo_zhanli_Text_Text, zlzIcon, clickbtn)
};

// The occupier and the captives use the same Tributary widget: the first as a single entry, the
// second as fulu_Item beside the list fulu_list.
struct OwnCityPanel {
  Ref<Object> self, fulu_list, noCaptives;
  PlayerCard ownCard;
  Ref<Label> nowczi_Text, maxczi_Text;
  Tributary zhanlingzhe_zhanlingzheinfo, fulu_Item;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, fulu_list, noCaptives, ownCard, nowczi_Text, maxczi_Text, zhanlingzhe_zhanlingzheinfo, fulu_Item);
  }
};

struct OpponentPanel {
  Ref<Object> self, HeroGo;
  // These choose whose army fills the panel: self_Tog shows the player whose city was opened,
  // zlz_Tog the one who holds it. PVPView::ShowPlayerFightInfo sets their listeners anew for each
  // city.
  Ref<Toggle> self_Tog, zlz_Tog;
  Ref<Button> jingongbtn;
  Ref<Image> HeroInfo_camp;
  Ref<Label> playername_text, name_Text, power_Text, rank_Text, Hero_LeaderNum_Text, atk_Text, ap_Text, def_Text,
      hp_Text, move_Text, gongsu_Text, shecheng_Text;
  HeroHead fuhero1, fuhero2;
  TroopChips troops;
  SkillChips skills;

  // Troops and skills share the panel's own object through ".", while the two companions are
  // visited by name. Both are a HeroHead with the same inner keys, so each needs an object of its
  // own to be told apart.
  void Fields(auto& v) {
    v(".", self);
    v(".", troops);
    v(".", skills);
    EMBER_VISIT(v, HeroGo, self_Tog, zlz_Tog, jingongbtn, HeroInfo_camp, playername_text, name_Text, power_Text,
                rank_Text, Hero_LeaderNum_Text, atk_Text, ap_Text, def_Text, hp_Text, move_Text, gongsu_Text,
                shecheng_Text, fuhero1, fuhero2);
  }
};

struct ArenaRanking {
  Ref<Object> self;
  RankingList list;
  RankingRow OneInfo;
  Ref<Label> ranklevelName;

  void Fields(auto& v) {
    v(".", self);
    v(".", list);
    EMBER_VISIT(v, OneInfo, ranklevelName);
  }
};

struct PrizeRow {
  Ref<Label> gemtext, moneytext, herotext;
  Ref<Image> Heroicon;
  Ref<Object> troop;

  EMBER_FIELDS(gemtext, moneytext, herotext, Heroicon, troop)
};

struct TierPrizes {
  Ref<Object> self, infotext;
  Ref<Button> wenhaoButton;
  std::array<Ref<Toggle>, kTiers> toggles;
  std::array<PrizeRow, kPrizeRows> rows;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, infotext, wenhaoButton);
    // The keys count from 1 and the arrays from 0, so toggles[0] is bound to "Toggle1" and rows[0]
    // to "prize1". A larger kTiers or kPrizeRows needs as many more keys in the panel.
    for (size_t i = 0; i < toggles.size(); ++i) v("Toggle" + std::to_string(i + 1), toggles[i]);
    for (size_t i = 0; i < rows.size(); ++i) v("prize" + std::to_string(i + 1), rows[i]);
  }
};

// Title and time exist twice, for the unread look (Wei) and the read look (Yi). ShowReportRows
// fills both pairs and then leaves just one of mail_weidu and mail_yidu visible, so a change of
// state needs no other text.
struct ReportRow {
  Ref<Object> mail_weidu, mail_yidu, mail_Slect;
  Ref<Label> WeiTittleText, YiTittleText, WeiTimeText, YiTimeText;
  Ref<Button> mailbtn;

  EMBER_FIELDS(mail_weidu, mail_yidu, mail_Slect, WeiTittleText, YiTittleText, WeiTimeText, YiTimeText, mailbtn)
};

// The row itemperfab is copied into mail_list once for each report. Of the two hints, noReports
// stands for an empty list and chooseHint for a list in which nothing is selected yet, so they are
// not shown together.
struct ReportsPanel {
  Ref<Object> self, mail_list, itemperfab, mail_contentPart, ZhanbaoGo_info, chooseHint, noReports;
  Ref<Label> maiTittle, mail_contentText;
  PlayerCard card;
  Ref<Button> fangwenBtn, delZhaobaoBtn;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, mail_list, itemperfab, mail_contentPart, ZhanbaoGo_info, chooseHint, noReports, maiTittle,
                mail_contentText, card, fangwenBtn, delZhaobaoBtn);
  }
};

// The nested panels are visited like the single widgets, each under its member's name. Renaming a
// member here therefore also changes the key that the panel must have.
struct PVPPanelView {
  Ref<Label> NameText, PowerText, RankText, nowlevelname_Text, ruchangjuanNum_Text;
  Ref<Image> PlayerIcon, zlzIcon;
  Ref<Object> zhanlingzhe, poslist, crests;
  Ref<Button> CloseBtn, selfcitybtn, SeeInfo_Btn, FormationButton_Button, paihangbBtn_Button, awardbtn, zhanbaobtn;
  PvpChakan Chakan;
  OwnCityPanel SelfInfoPart;
  OpponentPanel FormationPart;
  ArenaRanking phbpart;
  TierPrizes phbpartaward;
  ReportsPanel zhanbaopart;

  EMBER_FIELDS(NameText, PowerText, RankText, nowlevelname_Text, ruchangjuanNum_Text, PlayerIcon, zlzIcon, zhanlingzhe,
               poslist, crests, CloseBtn, selfcitybtn, SeeInfo_Btn, FormationButton_Button, paihangbBtn_Button,
               awardbtn, zhanbaobtn, Chakan, SelfInfoPart, FormationPart, phbpart, phbpartaward, zhanbaopart)
};

}  // namespace ember
