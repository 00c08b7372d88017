// The equipment tab: the hero's six slots beside his figure, and the bag. A press on a piece opens its card beside that
// of the worn one; while pieces are being sold, it chooses the piece instead.
#pragma once

#include <array>

#include "game/player/batch_sale.h"
#include "game/screens/army/hero/shown_hero.h"
#include "game/screens/army/hero/wearing.h"

namespace ember {

struct EquipmentTab {
  // By the type that they let through; the first lets all through.
  static constexpr const char* kFilterKeys[kEquipTypes + 1] = {"all_Toggle",  "peijian_Toggle", "xianglian_Toggle",
                                                               "wuqi_Toggle", "fangju_Toggle",  "xiezi_Toggle",
                                                               "baowu_Toggle"};

  // Once, when its keys are bound.
  void Bind();
  void ShowEquip(const ShownHero& hero);
  void ShowAllTypes() const { filters[0]->SetSilently(true); }
  // Either may be none.
  void ShowCards(const Rec<PlayerItemData>& ofBag, const Rec<PlayerItemData>& worn);

  void Fields(auto& v) {
    EMBER_VISIT(v, beibaolist, bagCell, bagCount, zhuangbeilist, FenJie_Button, FenJieDetailObj, FenJieCancel_Button,
                SellChoose_Button, AllChoose_Button, AllChoose_chooseAllGou, selnum_Text, ZhuangBeiPanel, use, down);
    for (size_t type = 0; type < filters.size(); ++type) v(kFilterKeys[type], filters[type]);
  }

  Ref<Object> beibaolist, bagCell, zhuangbeilist, FenJieDetailObj, AllChoose_chooseAllGou, ZhuangBeiPanel, use, down;
  Ref<Button> FenJie_Button, FenJieCancel_Button, SellChoose_Button, AllChoose_Button;
  Ref<Label> selnum_Text, bagCount;
  std::array<Ref<Toggle>, kEquipTypes + 1> filters;

 private:
  struct Listed {
    Rec<PlayerItemData> piece;
    Ref<Object> mark;  // shown while it is chosen for sale
  };

  void showbeibao();
  void showheroequip();
  void Press(const Listed& listed);
  void showEquipinfo(Object& object, const Rec<PlayerItemData>& piece, bool isheroequip);
  void SwitchLock(const Rec<PlayerItemData>& piece, bool isheroequip);
  void Wear(Rec<PlayerItemData> piece) const;
  void TakeOff(Rec<PlayerItemData> piece) const;

  void SetSelling(bool selling);
  void ChooseAll(bool chosen);
  void ShowSale() const;
  void Sell();

  ShownHero hero_;
  std::vector<Listed> equilist;
  BatchSale sale_;
};

}  // namespace ember
