// The three map events at which the run's gold buys something for its army: a troop's next form, more soldiers, and
// percents for hero or troops. The hub opens them and stops the fight; closing one lets it go on.
#pragma once

#include <vector>

#include "engine/object/object.h"
#include "engine/store/template.h"

namespace ember {

class Image;
class Label;

class ShrinePanel : public Component {
 public:
  void CloseShopBtn();

  void OnCreated() override;

  EMBER_FIELDS(powerUpVfxObj, StoneText)

  Template powerUpVfxObj = nullptr;
  Ref<Label> StoneText;

 protected:
  void ShowGold();
  // With the purchase effect at `place`, or else with a notice.
  bool Pay(int price, Ref<Object> place);
};

class JinHuaUI : public ShrinePanel {
 public:
  void SetJinHuaShow();
  void LeftBtn() { Choose(-1); }
  void RightBtn() { Choose(1); }
  void BuyBtn();

  void OnCreated() override;

  void Fields(auto& v) {
    ShrinePanel::Fields(v);
    EMBER_VISIT(v, troop1NameText, troop1Icon, troop1Num, troop2NameText, troop2Icon, troop2Num, teamSelText,
                jinHuaDetaiText, CostText, changeTeamObj);
  }

  // The chosen troop, and its next form.
  Ref<Label> troop1NameText, troop1Num, troop2NameText, troop2Num;
  Ref<Image> troop1Icon, troop2Icon;
  Ref<Label> teamSelText, jinHuaDetaiText, CostText;
  Ref<Object> changeTeamObj;
  int jinhuaCost = 30;

 private:
  void Choose(int step);
  void ShowChosen();

  std::vector<int> canUpList_;  // base ids
  int curChoose_ = 0;
};

class MoreTroopItem : public Component {
 public:
  // By the last digit of the troop's id.
  static int GetNumByQa(int digit, int playerLevel);
  // 0 is an empty slot.
  void SetItemData(int troopId, int playerLevel);
  void ClickedMe();

  void OnCreated() override;

  EMBER_FIELDS(troopNameText, troopIcon, troopNum, costText, btnObj)

  Ref<Label> troopNameText, troopNum, costText;
  Ref<Image> troopIcon;
  Ref<Object> btnObj;  // gone for good after a purchase
  int getNum = 0, cost = 0, otroopId = 0;
};

class MoreTroopUI : public ShrinePanel {
 public:
  void SetMoreTroopShow();
  // Answers whether it was paid.
  bool BuyBtn(const MoreTroopItem& item);

  void Fields(auto& v) {
    ShrinePanel::Fields(v);
    EMBER_VISIT(v, moreTList);
  }

  std::vector<Ref<MoreTroopItem>> moreTList;

 private:
  void ShowPromises() const;
};

class WarStatueUI : public ShrinePanel {
 public:
  void SetWarStatueShow();
  void AddAtkBtn() { BuyStep(kHero, vfx1Pos); }
  void AddDefBtn() { BuyStep(kTroops, vfx2Pos); }

  void OnCreated() override;

  void Fields(auto& v) {
    ShrinePanel::Fields(v);
    EMBER_VISIT(v, heroNameText, heroIcon, atkText, defText, vfx1Pos, vfx2Pos, wuJiangCostText, buduiCostText);
  }

  Ref<Label> heroNameText;
  Ref<Image> heroIcon;
  Ref<Label> atkText, defText, wuJiangCostText, buduiCostText;
  Ref<Object> vfx1Pos, vfx2Pos;

 private:
  static constexpr int kHero = 0, kTroops = 1;

  void BuyStep(int type, Ref<Object> place);
};

}  // namespace ember
