/*
 * Deals cards for sale, takes the run's gold for them and switches the view between stall and
 * board. Show makes a new deal, and a paid reroll simply calls it again. Both purchases and
 * rerolls go through Pay, which changes nothing when the gold is short. ShowStall is the one place
 * that sets IsShow and swaps the stall's widgets against the top bar and the hand.
 */
#include "game/hud/shop_ui.h"

#include "engine/object/types.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/card_row.h"
#include "game/hud/comon_tip.h"
#include "game/hud/hud_parts.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/named_buttons.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

const RegisterComponent<ShopUi> kRegistered("ShopUi");

constexpr int kOfferedCards = 6;
constexpr float kGap = 14;
constexpr float kNoticeSeconds = 3;

}  // namespace

void ShopUi::OnCreated() {
  OnPress(ReRandom_Btn, *this, &ShopUi::ReRandomShop);
  OnPress(ShowHide_Btn, *this, &ShopUi::SwitchShowHide);
  OnPress("ExitShop", *this, &ShopUi::ExitShop);
}

CardPool ShopUi::Cards() const { return ShownCards(cardItemList); }

void ShopUi::Show() {
  Owner().SetActive(true);
  ReRandomPriceText->SetText(std::to_string(ReRandomPrice));
  ShowStall(true);
  const std::string cards = Game().CalEveryTurnCard(kOfferedCards);
  LogMessage("商店随机到的卡:<color=red>{}</color>", cards);
  ShowCards(cardItemList, cardItem->Owner(), cardParentTrans->Owner(), cards);
  LayOutOffer(cardItemList, *cardParentTrans, kGap);
}

void ShopUi::Buy(int index, int price) {
  LogMessage("Index{},price{}", index, price);
  const CardItem& card = *cardItemList.at(index);
  // Payment comes last in the test, so a card already sold costs nothing. The sold card stays in
  // the list, inactive, and the places of the others do not shift.
  if (!card.Owner().IsActive() || !Pay(price)) return;
  Hand().AddCard(card.CardId, card.CurCardType);
  card.Owner().SetActive(false);
}

void ShopUi::ReRandomShop() {
  std::vector<Card> wares;
  for (const Ref<CardItem>& card : Cards()) wares.push_back({card->CurCardType, card->CardId});
  // Asked before paying, so that no gold goes on a deal that could offer only the same cards.
  if (!Game().pools.HasOtherThan(wares)) return Tips().ShowTipStr("没有别的卡牌可选了", kNoticeSeconds);
  if (Pay(ReRandomPrice)) Show();
}

void ShopUi::SwitchShowHide() {
  ShowStall(!IsShow);
  if (!IsShow) Tips().ShowTipStr("离开商店后才能出牌", kNoticeSeconds);
}

void ShopUi::ExitShop() {
  // The phase is told that buying is over; hiding the stall then brings back the top bar and the
  // hand before the shop itself goes.
  Game().PhaseOf<ShopPhase>().CompleteBuy = true;
  ShowStall(false);
  Owner().SetActive(false);
}

void ShopUi::ShowStall(bool shown) {
  IsShow = shown;
  for (const Ref<Object>& widget : HideUi) widget->SetActive(shown);
  // The label names the view that the next press leads to. It is searched among hidden objects
  // too.
  ShowHide_Btn->Owner().GetBelow<Label>(Hidden::Include)->SetText(shown ? "查看棋盘" : "返回商店");
  GoldText->SetText(std::to_string(ThisRun().migongStone));
  TopBar().Owner().SetActive(!shown);
  Hand().Owner().SetActive(!shown);
  if (shown) return Tips().HideAllTroopLevelTip();
  Tips().ShowAllTroopLevelTip();
  Tips().HideTips();
}

bool ShopUi::Pay(int price) {
  if (!ThisRun().CanPay(price)) {
    Tips().ShowTipStr("金币不足！", kNoticeSeconds);
    return false;
  }
  Master().ChangeStone(-price);
  // Read again after the change, so the label shows what is left.
  GoldText->SetText(std::to_string(ThisRun().migongStone));
  return true;
}

}  // namespace ember
