/*
 * Runs three purchase panels over one base that shows the gold, takes payment and closes. Each
 * panel is filled by its Set...Show method, which reads the run's present state. A purchase pays
 * first, then changes the run or its army, and then refreshes what the new balance or form
 * affects. Buttons are marked by whether the gold suffices, but the payment decides for itself.
 */
#include "game/hud/shrine_panels.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/framework/ui_tools.h"
#include "game/hud/comon_tip.h"
#include "game/hud/creature_icon.h"
#include "game/hud/hud_parts.h"
#include "game/hud/named_buttons.h"
#include "game/level/level_parts.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/troop_form.h"
#include "game/level/units/spawn_player.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

const RegisterComponent<JinHuaUI> kEvolutionRegistered("JinHuaUI");
const RegisterComponent<MoreTroopUI> kCampRegistered("MoreTroopUI");
const RegisterComponent<MoreTroopItem> kSlotRegistered("MoreTroopItem");
const RegisterComponent<WarStatueUI> kStatueRegistered("WarStatueUI");

using UIToolsHelper::ShowPromise;

constexpr float kEffectSeconds = 2;
constexpr float kNoticeSeconds = 0.8f;
constexpr int kFinalStage = 9;
constexpr int kEvolutionSurcharge = 20;

std::vector<RunTroop> TroopsOfRun() { return ParseRunFormation(ThisRun().heroCurFormations).troops; }

// The stage is the last three digits of the base id with the evolutions of this run added: base
// 1007 evolved twice gives 1009, stage 9.
int StageOf(int baseTroopId) { return (baseTroopId + ThisRun().GetJinHuaNum(baseTroopId)) % 1000; }

// None for a troop in its final form.
Rec<Creature> NextFormOf(int baseTroopId) {
  // From stage 9 on there is no next form, so the table is not asked for one.
  return StageOf(baseTroopId) < kFinalStage ? FormInRun(baseTroopId, 1) : nullptr;
}

// Without a form all three are emptied.
void ShowForm(const Rec<Creature>& form, Image& icon, Label& name, Label& number) {
  icon.SetSprite(form ? CreatureIcon(form->ID, form->Icon) : nullptr);
  name.SetText(form ? form->Name : "");
  number.SetText(form ? std::to_string(SoldiersFor(ThisRun().zongLeader, form->Leader)) : "");
}

void ShowStep(int type, Label& bonus, Label& price) {
  // The bonus now, and in colour the one after a further step. The price is that of this next
  // step.
  bonus.SetText(fmt::format("{}% > <color=#F3FF61>{}%</color>", Master().GetExtrePower(type, 0),
                            Master().GetExtrePower(type, 1)));
  const int cost = Master().GetExtrePowerCost(type, 0);
  price.SetText(std::to_string(cost));
  ShowPromise(price.Owner().GetAbove<Button>(), ThisRun().CanPay(cost));
}

}  // namespace

void ShrinePanel::OnCreated() { OnPress("CloseShopBtn", *this, &ShrinePanel::CloseShopBtn); }

void ShrinePanel::CloseShopBtn() {
  // The way back to the battle is opened before this panel goes inactive.
  Master().OpenBattleUI();
  Owner().SetActive(false);
}

void ShrinePanel::ShowGold() { StoneText->SetText(std::to_string(ThisRun().migongStone)); }

bool ShrinePanel::Pay(int price, Ref<Object> place) {
  // On failure nothing here changes, so callers must alter the army only after a true answer.
  if (!Master().CheckEnoughMoney(price, false)) return false;
  ShowGold();
  DestroyAfter(*Instantiate(powerUpVfxObj, {.parent = place}), kEffectSeconds);
  return true;
}

// Evolution

void JinHuaUI::OnCreated() {
  ShrinePanel::OnCreated();
  OnPress("LeftBtn", *this, &JinHuaUI::LeftBtn);
  OnPress("RightBtn", *this, &JinHuaUI::RightBtn);
  OnPress("BuyBtn", *this, &JinHuaUI::BuyBtn);
}

void JinHuaUI::SetJinHuaShow() {
  ShowGold();
  canUpList_.clear();
  for (const RunTroop& troop : TroopsOfRun()) {
    // An id of 0 is an empty place. Troops already at stage 9 stay in the list, so they can be
    // looked at, though ShowChosen then offers no next form.
    if (troop.id != 0 && StageOf(troop.id) <= kFinalStage) canUpList_.push_back(troop.id);
  }
  changeTeamObj->SetActive(canUpList_.size() > 1);
  // A step of 0 keeps the earlier choice but wraps it into the new list, which may be shorter.
  Choose(0);
}

void JinHuaUI::Choose(int step) {
  // At least 1, because an empty list would otherwise make the remainder divide by zero.
  const int troops = std::max<int>(canUpList_.size(), 1);
  // The added count keeps a step to the left from going negative: with 3 troops, 0 - 1 + 3 gives
  // 2, the last one.
  curChoose_ = (curChoose_ + step + troops) % troops;
  teamSelText->SetText(fmt::format("队伍 {}", curChoose_ + 1));
  ShowChosen();
}

void JinHuaUI::ShowChosen() {
  const Rec<Creature> now = canUpList_.empty() ? nullptr : FormInRun(canUpList_[curChoose_]);
  const Rec<Creature> next = now ? NextFormOf(canUpList_[curChoose_]) : nullptr;
  ShowForm(now, *troop1Icon, *troop1NameText, *troop1Num);
  ShowForm(next, *troop2Icon, *troop2NameText, *troop2Num);
  CostText->SetText(now ? std::to_string(jinhuaCost) : "-");
  ShowPromise(CostText->Owner().GetAbove<Button>(), next && ThisRun().CanPay(jinhuaCost));
  // A next form exists only where there is a present one, so the first case may read both names.
  jinHuaDetaiText->SetText(next  ? fmt::format("将【{}】进化为【{}】", now->Name, next->Name)
                           : now ? fmt::format("【{}】已经到最终形态", now->Name)
                                 : "");
}

void JinHuaUI::BuyBtn() {
  // Emptiness is tested first, as the index is valid only in a list with entries. The whole test
  // precedes the payment, so a troop without a next form costs nothing.
  if (canUpList_.empty() || !NextFormOf(canUpList_[curChoose_])) {
    return Tips().ShowTipStr("无法进化", kNoticeSeconds);
  }
  if (!Pay(jinhuaCost, troop1Icon->Owner())) return;
  // Each evolution makes the next one dearer, whichever troop it is for: 30, then 50, then 70. The
  // payment above still took the old price.
  jinhuaCost += kEvolutionSurcharge;
  ThisRun().SetTroopJinHua(canUpList_[curChoose_]);
  Factory().DoJinHuaModel(canUpList_[curChoose_]);
  // Comes last, since the forms and the price are read anew from what was just changed.
  ShowChosen();
}

// More soldiers

int MoreTroopItem::GetNumByQa(int digit, int playerLevel) {
  // Lower digits get more soldiers, and every full 20 levels add one: digit 5 at level 45 gives 4
  // + 2 = 6.
  return (digit < 4 ? 8 : digit < 7 ? 4 : 2) + playerLevel / 20;
}

void MoreTroopItem::OnCreated() { OnPress(btnObj->Get<Button>(), *this, &MoreTroopItem::ClickedMe); }

void MoreTroopItem::SetItemData(int troopId, int playerLevel) {
  otroopId = troopId;
  // Leaves before the form is looked up, because an empty slot has none.
  if (troopId == 0) return Owner().SetActive(false);
  const Rec<Creature> form = FormInRun(troopId);
  // The digit is taken from the form the troop has in this run, not from its base id, so evolving
  // changes both number and price. Digit 3 costs 3 * 20 + 40 = 100.
  const int digit = form->ID % 10;
  getNum = GetNumByQa(digit, playerLevel);
  cost = digit * 20 + 40;
  troopIcon->SetSprite(CreatureIcon(form->ID, form->Icon));
  troopNameText->SetText(form->Name);
  troopNum->SetText(fmt::format("+{}", getNum));
  costText->SetText(std::to_string(cost));
}

void MoreTroopItem::ClickedMe() {
  // The button goes only after a successful payment; with too little gold it stays for another
  // try.
  if (Owner().GetAbove<MoreTroopUI>()->BuyBtn(*this)) btnObj->SetActive(false);
}

void MoreTroopUI::SetMoreTroopShow() {
  ShowGold();
  std::vector<RunTroop> troops = TroopsOfRun();
  // Brought to the number of slots, so that one index serves both lists. Troops beyond the last
  // slot are not shown.
  troops.resize(moreTList.size());
  for (size_t i = 0; i < troops.size(); ++i) moreTList[i]->SetItemData(troops[i].id, Player().GetHeroMaxlevel());
  ShowPromises();
}

void MoreTroopUI::ShowPromises() const {
  for (const Ref<MoreTroopItem>& item : moreTList) {
    ShowPromise(item->btnObj->Get<Button>(), ThisRun().CanPay(item->cost));
  }
}

bool MoreTroopUI::BuyBtn(const MoreTroopItem& item) {
  if (!Pay(item.cost, item.troopIcon->Owner())) return false;
  // The gold has fallen, so the other slots may no longer be affordable.
  ShowPromises();
  Factory().DoMoreTroopModel(item.otroopId, item.getNum);
  return true;
}

// The war statue

void WarStatueUI::OnCreated() {
  ShrinePanel::OnCreated();
  OnPress("AddAtkBtn", *this, &WarStatueUI::AddAtkBtn);
  OnPress("AddDefBtn", *this, &WarStatueUI::AddDefBtn);
}

void WarStatueUI::SetWarStatueShow() {
  const StatusC& hero = *Battle().playerStatus;
  heroNameText->SetText(fmt::format("【{}】", hero.characterName));
  heroIcon->SetSprite(CreatureFigureIcon(hero.characterId, hero.iconStr));
  ShowGold();
  ShowStep(kHero, *atkText, *wuJiangCostText);
  ShowStep(kTroops, *defText, *buduiCostText);
}

void WarStatueUI::BuyStep(int type, Ref<Object> place) {
  // The price is asked for again at the press, by the same call that ShowStep used for the label.
  if (!Pay(Master().GetExtrePowerCost(type, 0), place)) return;
  Master().AddExtraPower(type, 1);
  // Redraws both steps: the bought one has a new bonus and price, and the other must be measured
  // against the smaller purse.
  SetWarStatueShow();
}

}  // namespace ember
