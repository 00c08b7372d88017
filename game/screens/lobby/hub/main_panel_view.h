// The widgets of content/screens/MainPanel.xml that the hub changes or listens to.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace ember {

struct MainPanelView {
  Ref<Label> GoldText, GemText, NameText, PlayerLevel_Text, missionleader_Image_Text;
  Ref<Image> PlayerIcon, playerexp_Image;
  Ref<Button> migongBtn, troopsBtn, baokuBtn, XunlianchangBtn;
  Ref<Button> changeHead, mailBtn, TaskBtn, SignBtn, settingBtn, missionLeaderBtn;
  Ref<Button> TroopsUniverBtn, ArmsBtn, skillBtn, HeroBtn, wanfaBtn, huodongBtn;
  Ref<Button> RMBBtn, BuduiLibaoBtn, EquipLibaoBtn, guoqingBtn, chunjieBtn;
  Ref<Button> pingjiaBtn, GotopingjiaButton, ClosepingjiaButton;
  Ref<Button> jingjichangBtn, storeBtn, shouchongBtn, nphuodongBtn;
  Ref<Object> MailBtn_tips, SignBtn_tips, nphuodongBtn_tips, XunlianChang_award;
  Ref<Object> missionleadergo, MLeaderWanchengGo, fingerGo;
  Ref<Object> guyongbytittle, troopsBtn_lock, guyongbyJianZaoVfx;
  Ref<Object> tiejiangputitle, tiejiangpu_Lock, tiejiangpuJianZaoVfx;
  Ref<Object> xunlianchangtitle, XunlianChang_Lock, xunlianchangJianZaoVfx;
  Ref<Object> pingjiapart, buduiLibaoPart, EquipLibaoPart, shouchongPart;

  template <class V>
  void Fields(V& v) {
    v("GoldText", GoldText);
    v("GemText", GemText);
    v("NameText", NameText);
    v("PlayerLevel_Text", PlayerLevel_Text);
    v("missionleader_Image_Text", missionleader_Image_Text);
    v("PlayerIcon", PlayerIcon);
    v("playerexp_Image", playerexp_Image);
    v("migongBtn", migongBtn);
    v("troopsBtn", troopsBtn);
    v("baokuBtn", baokuBtn);
    v("XunlianchangBtn", XunlianchangBtn);
    v("changeHead", changeHead);
    v("mailBtn", mailBtn);
    v("TaskBtn", TaskBtn);
    v("SignBtn", SignBtn);
    v("settingBtn", settingBtn);
    v("missionLeaderBtn", missionLeaderBtn);
    v("TroopsUniverBtn", TroopsUniverBtn);
    v("ArmsBtn", ArmsBtn);
    v("skillBtn", skillBtn);
    v("HeroBtn", HeroBtn);
    v("wanfaBtn", wanfaBtn);
    v("huodongBtn", huodongBtn);
    v("RMBBtn", RMBBtn);
    v("BuduiLibaoBtn", BuduiLibaoBtn);
    v("EquipLibaoBtn", EquipLibaoBtn);
    v("guoqingBtn", guoqingBtn);
    v("chunjieBtn", chunjieBtn);
    v("pingjiaBtn", pingjiaBtn);
    v("GotopingjiaButton", GotopingjiaButton);
    v("ClosepingjiaButton", ClosepingjiaButton);
    v("jingjichangBtn", jingjichangBtn);
    v("storeBtn", storeBtn);
    v("shouchongBtn", shouchongBtn);
    v("nphuodongBtn", nphuodongBtn);
    v("MailBtn_tips", MailBtn_tips);
    v("SignBtn_tips", SignBtn_tips);
    v("nphuodongBtn_tips", nphuodongBtn_tips);
    v("XunlianChang_award", XunlianChang_award);
    v("missionleadergo", missionleadergo);
    v("MLeaderWanchengGo", MLeaderWanchengGo);
    v("fingerGo", fingerGo);
    v("guyongbytittle", guyongbytittle);
    v("troopsBtn_lock", troopsBtn_lock);
    v("guyongbyJianZaoVfx", guyongbyJianZaoVfx);
    v("tiejiangputitle", tiejiangputitle);
    v("tiejiangpu_Lock", tiejiangpu_Lock);
    v("tiejiangpuJianZaoVfx", tiejiangpuJianZaoVfx);
    v("xunlianchangtitle", xunlianchangtitle);
    v("XunlianChang_Lock", XunlianChang_Lock);
    v("xunlianchangJianZaoVfx", xunlianchangJianZaoVfx);
    v("pingjiapart", pingjiapart);
    v("buduiLibaoPart", buduiLibaoPart);
    v("EquipLibaoPart", EquipLibaoPart);
    v("shouchongPart", shouchongPart);
  }
};

}  // namespace ember
