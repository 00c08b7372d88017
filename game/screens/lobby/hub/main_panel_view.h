// The widgets of content/screens/MainPanel.xml that the hub changes or listens to.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace ember {

// MainView reaches these as `view`. Most are set again by OnShow() and the refresh methods, so a
// change made elsewhere may last only until the next refresh.
struct MainPanelView {
  Ref<Label> GoldText, GemText, NameText, PlayerLevel_Text, missionleader_Image_Text;
  // playerexp_Image takes a fill between empty and 1, the share of the level's experience.
  Ref<Image> PlayerIcon, playerexp_Image;
  Ref<Button> migongBtn, troopsBtn, baokuBtn, XunlianchangBtn;
  Ref<Button> changeHead, mailBtn, TaskBtn, SignBtn, settingBtn, missionLeaderBtn;
  Ref<Button> TroopsUniverBtn, ArmsBtn, skillBtn, HeroBtn, wanfaBtn, huodongBtn;
  Ref<Button> RMBBtn, BuduiLibaoBtn, EquipLibaoBtn, guoqingBtn, chunjieBtn;
  Ref<Button> pingjiaBtn, GotopingjiaButton, ClosepingjiaButton;
  // ShowOffers() hides these four on every show, although BindButtons() gives them listeners.
  Ref<Button> jingjichangBtn, storeBtn, shouchongBtn, nphuodongBtn;
  Ref<Object> MailBtn_tips, TaskBtn_tips, SignBtn_tips, nphuodongBtn_tips, XunlianChang_award;
  // missionleadergo is hidden when there is no current step; MLeaderWanchengGo is lit when that
  // step is done.
  Ref<Object> missionleadergo, MLeaderWanchengGo, fingerGo;
  Ref<Object> guyongbytittle, troopsBtn_lock, guyongbyJianZaoVfx;
  Ref<Object> tiejiangputitle, tiejiangpu_Lock, tiejiangpuJianZaoVfx;
  Ref<Object> xunlianchangtitle, XunlianChang_Lock, xunlianchangJianZaoVfx;
  // migongvfxgo is the light that Panel() hands to every HubPanel, so it goes out while one of
  // them is open.
  Ref<Object> migongvfxgo, DropTipsPart, DropPopPart, signPart, guoqingPart, chunjiePart, XunlianChangPart;
  // pingjiapart is switched directly by the rating buttons and not through a HubPanel, so the
  // gate's light stays as it is.
  Ref<Object> pingjiapart, RMBPart, buduiLibaoPart, EquipLibaoPart, shouchongPart, missionLeaderPart, changeheadicon;

  // Names each field declared above, though not in the same order. A new widget has to be added in
  // both places.
  EMBER_FIELDS(GoldText, GemText, NameText, PlayerLevel_Text, missionleader_Image_Text, PlayerIcon, playerexp_Image,
               migongBtn, troopsBtn, baokuBtn, XunlianchangBtn, changeHead, mailBtn, TaskBtn, SignBtn, settingBtn,
               missionLeaderBtn, TroopsUniverBtn, ArmsBtn, skillBtn, HeroBtn, wanfaBtn, huodongBtn, RMBBtn,
               BuduiLibaoBtn, EquipLibaoBtn, guoqingBtn, chunjieBtn, pingjiaBtn, GotopingjiaButton, ClosepingjiaButton,
               jingjichangBtn, storeBtn, shouchongBtn, nphuodongBtn, MailBtn_tips, SignBtn_tips, nphuodongBtn_tips,
               XunlianChang_award, missionleadergo, MLeaderWanchengGo, fingerGo, guyongbytittle, troopsBtn_lock,
               guyongbyJianZaoVfx, tiejiangputitle, tiejiangpu_Lock, tiejiangpuJianZaoVfx, xunlianchangtitle,
               XunlianChang_Lock, xunlianchangJianZaoVfx, pingjiapart, buduiLibaoPart, EquipLibaoPart, shouchongPart,
               TaskBtn_tips, migongvfxgo, DropTipsPart, DropPopPart, signPart, guoqingPart, chunjiePart,
               XunlianChangPart, RMBPart, missionLeaderPart, changeheadicon)
};

}  // namespace ember
