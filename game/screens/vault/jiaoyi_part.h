// The widgets of the trading area, beside the bag. Its rules are in trading.h.
#pragma once

#include <array>
#include <functional>

#include "engine/time/routine.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/screens/vault/trading.h"

namespace ember {

struct BoxUi {
  Ref<Button> btn;
  Ref<Label> timeText;
  Ref<Object> kaiqi, kelingqu;

  void Fields(auto& v) {
    v(".", btn);
    EMBER_VISIT(v, timeText, kaiqi, kelingqu);
  }
};

struct OfferCell {
  Ref<Object> self, yishouqing;
  Ref<Button> offerBtn;
  Ref<Image> shopItem, equipIcon;
  Ref<Label> numText, goldText;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, yishouqing, offerBtn, shopItem, equipIcon, numText, goldText);
  }
};

struct JiaoyiWidgets {
  Ref<Object> self, Content, RefrshShopPanel;
  BoxUi putong, jinjie, haohua;
  OfferCell shopBg;
  Ref<Label> DaojishiText, price;
  Ref<Button> RefrshBtn, refrshBtn, refrshBtn1, closeBtn;  // opens the panel; free; paid

  std::array<BoxUi, kTradingBoxes> Boxes() const { return {putong, jinjie, haohua}; }

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, Content, RefrshShopPanel, putong, jinjie, haohua, shopBg, DaojishiText, price, RefrshBtn, refrshBtn,
                refrshBtn1, closeBtn);
  }
};

class BaoKuJiaoyiPart {
 public:
  struct Callbacks {
    std::function<void()> onBackpackNeedRefresh;
    std::function<void(Rec<PlayerItemData> piece, int index)> onShowEquipDetail;
    std::function<void()> onNewOffers;  // an index that was handed out now means another piece
  };

  BaoKuJiaoyiPart(JiaoyiWidgets widgets, Callbacks callbacks);

  // Loads the save, and keeps the times running while the area is seen.
  void Show();
  int GetShopGoodsPrice(int index) const { return trading_.GetShopGoodsPrice(index); }
  bool TryBuyShopGoods(int index);

 private:
  Routine TimerLoop();
  void ShowNewOffers() const;
  void RefreshShopUi() const;
  void ShowTimes() const;
  void OpenRefreshPanel() const;
  void FinishRefresh() const;
  void OnClickBox(int box);

  JiaoyiWidgets view_;
  Callbacks callbacks_;
  Trading trading_;
  RoutineHandle timerCo;
};

}  // namespace ember
