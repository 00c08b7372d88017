/*
 * Lists skills as cards, each made from a Deal, and lets the player learn, forget or raise them.
 * Fill calls Refresh, which draws the gold and the counters and asks the panel's ShowDeals for its
 * deals; ShowCards turns these into cards whose button calls back with the deal and the card. A
 * successful action pays, changes the run's skills, tells the battle's skill window, and ends in
 * Celebrate, which redraws the panel half a second later.
 */
#include "game/hud/events/skill_panel.h"

#include <algorithm>

#include "engine/draw/particles/particles.h"
#include "game/combat/battle_scene.h"
#include "game/combat/skills/skill_window.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/bond_widgets.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kMostActiveSkills = 6, kMostLearnedSkills = 12;
constexpr int kFirstRefreshPrice = 30;
constexpr int kPriceStep = 20;  // of each further refresh, upgrade and forgetting
constexpr int kOffersOfAShop = 3, kOffersOfAGreatShop = 9;
constexpr float kBurstSeconds = 0.5f;

std::vector<int> ShopOffers() {
  return Master().lastSkillShop ? Master().lastSkillShop->tempDateList : std::vector<int>();
}

// Rises with the refreshes already bought at this event: 30, then 50, then 70.
int RefreshPrice() { return kFirstRefreshPrice + kPriceStep * Master().tempCurEvent->skillRefreshTimes; }

// With what his bonds grant: each takes one of the six buttons.
int ActiveSkillsOfHero() {
  const auto isActive = [](const auto& held) { return IsActiveSkill(*Tables().GetSkillsLvid(held.first, 1)); };
  return static_cast<int>(std::ranges::count_if(Master().GetHeroAllSkill(), isActive));
}

// What keeps the hero from learning it, if anything does.
std::string_view LimitOf(const Skills& skill) {
  // A passive skill passes the first test. The second counts LearnSkillDic alone, so skills in
  // HeroOwnSkillDic take none of the twelve places.
  if (IsActiveSkill(skill) && ActiveSkillsOfHero() >= kMostActiveSkills) return "最多拥有6个主动技能";
  if (ThisRun().LearnSkillDic.size() >= kMostLearnedSkills) return "最多学习12个技能";
  return {};
}

// The top level is the number of entries in the skill's list: with three entries, level 3 is the
// last.
bool IsAtTop(const Skills& skill) { return skill.Level >= std::ssize(Tables().GetSkillIDList(skill.ID)); }

std::string CounterText(size_t count, int most) { return fmt::format("<color=#4C72D7>{}</color>/{}", count, most); }
std::string EntryOf(const Skills& skill) { return SkillListText({{skill.ID, skill.Level}}); }

// A skill that the hero owns is replaced where it is; any other, a new one included, goes among
// the learned. Without the test, raising an own skill would enter it a second time and use up one
// of the twelve places.
void StoreInRun(const Rec<Skills>& skill) {
  TempDataSave& run = ThisRun();
  (run.HeroOwnSkillDic.contains(skill->ID) ? run.HeroOwnSkillDic : run.LearnSkillDic)[skill->ID] = skill;
}

}  // namespace

void SkillSheet::setSkillInfo(const Skills& skill) const {
  Title_Text->SetText(skill.Name);
  Detail_Text->SetText(SkillDescription(skill));
  Cd_Text->SetText(std::to_string(skill.Cooldown));
  jiban_Text->SetText(BondNameOf(skill.ID));
  IconImg->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill.Icon));
  ShowSkillKind(zhudong, beidong, skill);
  ShowSkillStars(starGrid, skill, skill.Level);
}

void SkillPanel::Fill() {
  // A redraw still pending from an earlier opening is cancelled, so that it cannot run into this
  // one.
  if (burst_) burst_->Cancel();
  Refresh();
  SkillScroll->SetRelativeY(1);
}

void SkillPanel::OnCloseButton() {
  if (!IsBusy()) VisitPanel::OnCloseButton();
}

void SkillPanel::Refresh() {
  ShowGold();
  zhudong_num_Text->SetText(CounterText(ActiveSkillsOfHero(), kMostActiveSkills));
  learn_num_Text->SetText(CounterText(ThisRun().LearnSkillDic.size(), kMostLearnedSkills));
  ShowDeals();
}

// A deal without a price is free: it shows the free text and counts as 0 when the gold is checked.
// The listener keeps its own copies of the deal, the card and the action, since the caller's list
// is gone when the button is pressed.
void SkillPanel::ShowCards(const std::vector<Deal>& deals, std::string_view word, Action action) const {
  noSkills->SetActive(deals.empty());
  ShowCopies(*SkillItem, StudySkillGrid, deals, [&](Object& copy, const Deal& deal) {
    const auto card = BindKeys<SkillOffer>(copy);
    card.setSkillInfo(*deal.skill);
    card.tuijian->SetActive(deal.isRecommended);
    card.action_Text->SetText(std::string(word));
    card.consume_Text->SetText(std::to_string(deal.price.value_or(0)));
    SetOpenOneAndCloseOneObj(card.freetext, !deal.price, {card.consume});
    SetOpenOneAndCloseOneObj(card.learned, deal.isLearned, {card.Btn_Button->Owner()});
    ShowPromise(card.Btn_Button, !deal.isBarred && ThisRun().CanPay(deal.price.value_or(0)));
    SetListener(card.Btn_Button, [=, this] {
      if (!IsBusy()) action(deal, card);
    });
  });
}

void SkillPanel::Celebrate(const SkillOffer& card) {
  PlayParticles(*card.studyskill);
  ShowGold();
  burst_ = CallAfter(*root, kBurstSeconds, [this] {
    // Within the half second the panel may have been closed or the level may have ended, so both
    // are asked before the redraw.
    if (Stage().IsOpen(*this) && MiGongManager::Instance) Refresh();
  });
}

// Learning

void SkillLearnShop::ShowDeals() {
  const std::vector<int> recommended = ParseInts(ThisLevel()->FirstSklillLib, ':');
  std::vector<Deal> deals;
  for (const int id : ShopOffers()) {
    const Rec<Skills> skill = Tables().GetSkillsLvid(id, 1);
    // An offer that has no row at level 1 is left out.
    if (!skill) continue;
    deals.push_back({.skill = skill,
                     .price = kind == MiGongEventType::BoxSkill ? std::nullopt : std::optional(skill->BuyPrice),
                     .isLearned = ThisRun().LearnSkillDic.contains(id) || ThisRun().HeroOwnSkillDic.contains(id),
                     .isRecommended = std::ranges::count(recommended, id) > 0,
                     .isBarred = !LimitOf(*skill).empty()});
  }
  ShowCards(deals, "学习", std::bind_front(&SkillLearnShop::Learn, this));
}

void SkillLearnShop::Learn(const Deal& deal, const SkillOffer& card) {
  const Skills& skill = *deal.skill;
  // Asked again at the press, before anything is paid, and ahead of the gold, so that the tip
  // names the limit if both stand in the way.
  if (const std::string_view limit = LimitOf(skill); !limit.empty()) return ShowTips(limit);
  if (!IsAffordable(deal.price.value_or(0))) return;
  ShowTips("学习了 " + skill.Name);
  Master().ChangeStone(-deal.price.value_or(0));
  StoreInRun(deal.skill);
  std::erase(ThisRun().occurSkillList, skill.ID);
  Battle().playerSkillWindow->AddOrUpdatePlayerSkill(EntryOf(skill), false);
  Celebrate(card);
}

void SkillShopPanel::ShowDeals() {
  using enum MiGongEventType;
  // One panel serves both learning and forgetting, and kind decides which deals it lists. New
  // offers can be bought at the two shop kinds alone.
  kind == ForgetSkill ? ForgetSkillGrid() : SkillLearnShop::ShowDeals();
  SetGoActive(RefreshButton, kind == SkillShop || kind == MoreSkillShop);
  RefreshBtn_Text_Text->SetText(std::to_string(RefreshPrice()));
  SetListener(RefreshButton, [this] { BuyNewOffers(); });
  ShowJinengZhuheInStudySkill();
}

void SkillShopPanel::BuyNewOffers() {
  if (IsBusy() || !IsAffordable(RefreshPrice())) return;
  const std::vector<int> offers =
      Master().RefreshMoreSkillShop(kind == MiGongEventType::SkillShop ? kOffersOfAShop : kOffersOfAGreatShop);
  MiGongEvent& shop = *Master().tempCurEvent;
  const auto isOffered = [&](int skill) { return std::ranges::count(shop.tempDateList, skill) > 0; };
  // Compared before paying, so a draw that brings nothing new costs nothing. An empty draw ends
  // here too, since all_of holds for an empty list.
  if (std::ranges::all_of(offers, isOffered)) return ShowTips("没有别的技能可选了");
  // Charged before the counter rises, because RefreshPrice depends on it: the first refresh costs
  // 30, not 50.
  Master().ChangeStone(-RefreshPrice());
  ++shop.skillRefreshTimes;
  shop.tempDateList = offers;
  Fill();
}

void SkillShopPanel::ShowJinengZhuheInStudySkill() const {
  // Held as a copy that may change, because held[bond] adds an empty entry for a bond of which the
  // hero has no member, which gives the count 0. A bond that several offers share is listed once,
  // as bonds is keyed by its id.
  OrderedMap<int, std::vector<int>> held = Master().GetHeroFetterSkill();
  OrderedMap<int, size_t> bonds;
  for (const int offer : ShopOffers()) {
    for (const auto& [bond, members] : Master().skillGroupDictList) {
      if (std::ranges::count(members, offer) > 0) bonds[bond] = held[bond].size();
    }
  }
  bondBlock->SetActive(!bonds.empty());
  ShowCopies(*zuheitem, SkillzuheList, bonds, [](Object& row, const auto& bond) {
    ShowBondRow(row, *Tables().GetSkillGroupData(bond.first), bond.second);
  });
}

// Forgetting

void SkillShopPanel::ForgetSkillGrid() {
  std::vector<Deal> deals;
  // With FogetNum at 0 the price is 0, and at 2 it is 40. It is set even when it is 0, so Forget
  // may dereference it.
  for (const auto& [id, skill] : ThisRun().LearnSkillDic) deals.push_back({skill, kPriceStep * ThisRun().FogetNum});
  ShowCards(deals, "遗忘", std::bind_front(&SkillShopPanel::Forget, this));
}

void SkillShopPanel::Forget(const Deal& deal, const SkillOffer& card) {
  if (!IsAffordable(*deal.price)) return;
  ShowTips("遗忘了 " + deal.skill->Name);
  Master().ChangeStone(-*deal.price);
  ++ThisRun().FogetNum;
  ThisRun().LearnSkillDic.erase(deal.skill->ID);
  Battle().playerSkillWindow->RemoveSkill(EntryOf(*deal.skill));
  PlayMusic();
  Celebrate(card);
}

// Raising. The first upgrade at each event is free.

void SkillUpgradePanel::ShowDeals() {
  std::optional<int> price;
  // Raise sets isFirstFree, so it is true once this event's free upgrade has been used. Until
  // then, or while SkillupNum is 0, the price stays empty; afterwards a SkillupNum of 3 makes it
  // 60.
  if (ThisRun().SkillupNum > 0 && Master().tempCurEvent->isFirstFree) price = kPriceStep * ThisRun().SkillupNum;
  std::vector<Deal> deals;
  for (const auto& [id, skill] : MiGongManager::CanSkillUpDic()) {
    deals.push_back({.skill = skill, .price = price, .isBarred = IsAtTop(*skill)});
  }
  ShowCards(deals, "强化", std::bind_front(&SkillUpgradePanel::Ask, this));
  skillUp->SetActive(false);
}

void SkillUpgradePanel::Ask(const Deal& deal, const SkillOffer& card) {
  const Skills& skill = *deal.skill;
  // Has to come before the lookup of Level + 1 below, which has no row for a skill at its last
  // level.
  if (IsAtTop(skill)) return ShowTips(skill.Name + " 技能等级已满");
  SkillItembefore.setSkillInfo(skill);
  SkillItemafter.setSkillInfo(*Tables().GetSkillsLvid(skill.ID, skill.Level + 1));
  SetListener(skillupquxiao, [this] { skillUp->SetActive(false); });
  SetListener(skillupOkBtn, [=, this] { Raise(deal, card); });
  ShowPromise(skillupOkBtn, ThisRun().CanPay(deal.price.value_or(0)));
  skillUp->SetActive(true);
}

void SkillUpgradePanel::Raise(const Deal& deal, const SkillOffer& card) {
  if (!IsAffordable(deal.price.value_or(0))) return;
  const Skills& skill = *deal.skill;
  ShowTips("强化了 " + skill.Name);
  Master().ChangeStone(-deal.price.value_or(0));
  Master().tempCurEvent->isFirstFree = true;
  ++ThisRun().SkillupNum;
  StoreInRun(Tables().GetSkillsLvid(skill.ID, skill.Level + 1));
  Battle().playerSkillWindow->AddOrUpdatePlayerSkill(EntryOf(skill), true);
  skillUp->SetActive(false);
  Celebrate(card);
}

}  // namespace ember
