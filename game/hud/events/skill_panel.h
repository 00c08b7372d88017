// The events at which the hero learns, raises and forgets skills for the run's gold. Each is the same list of cards,
// with other prices and another action.
#pragma once

#include <functional>
#include <vector>

#include "engine/time/delayed.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/hud/events/panel_stage.h"

namespace ember {

struct Skills;

// The part SkillSheet.
struct SkillSheet {
  void setSkillInfo(const Skills& skill) const;

  EMBER_FIELDS(Title_Text, Detail_Text, Cd_Text, jiban_Text, IconImg, starGrid, zhudong, beidong)

  Ref<Label> Title_Text, Detail_Text, Cd_Text, jiban_Text;
  Ref<Image> IconImg;
  Ref<Object> starGrid, zhudong, beidong;
};

// The part SkillOffer: a sheet with a price and a button.
struct SkillOffer : SkillSheet {
  void Fields(auto& v) {
    SkillSheet::Fields(v);
    EMBER_VISIT(v, Btn_Button, action_Text, consume_Text, consume, freetext, learned, tuijian, studyskill);
  }

  Ref<Button> Btn_Button;
  Ref<Label> action_Text, consume_Text;
  Ref<Object> consume, freetext, learned, tuijian;
  Ref<Object> studyskill;  // the burst of a skill that is learned, raised or forgotten
};

// The part SkillWindow.
struct SkillPanel : VisitPanel {
  void Fill() final;
  void OnCloseButton() final;

  void Fields(auto& v) {
    VisitPanel::Fields(v);
    EMBER_VISIT(v, SkillItem, SkillScroll, StudySkillGrid, noSkills, zhudong_num_Text, learn_num_Text);
  }

  Ref<Object> SkillItem, StudySkillGrid, noSkills;
  Ref<ScrollView> SkillScroll;
  Ref<Label> zhudong_num_Text, learn_num_Text;

 protected:
  struct Deal {
    Rec<Skills> skill;
    std::optional<int> price;  // none: it says that it is free
    bool isLearned = false, isRecommended = false;
    bool isBarred = false;  // by a limit, whatever it costs
  };
  using Action = std::function<void(const Deal&, const SkillOffer&)>;

  virtual void ShowDeals() {}
  void Refresh();
  void ShowCards(const std::vector<Deal>& deals, std::string_view word, Action action) const;
  // The card bursts, and until that is over no press counts. Then the panel is filled anew.
  void Celebrate(const SkillOffer& card);
  bool IsBusy() const { return static_cast<bool>(burst_); }

 private:
  Ref<DelayedCall> burst_;
};

// The transformation shop.
struct SkillLearnShop : SkillPanel {
 protected:
  void ShowDeals() override;

 private:
  void Learn(const Deal& deal, const SkillOffer& card);
};

// The chest, both skill shops and the well of forgetting.
struct SkillShopPanel : SkillLearnShop {
  // The bonds to which the offers of the last shop belong.
  void ShowJinengZhuheInStudySkill() const;

  void Fields(auto& v) {
    SkillLearnShop::Fields(v);
    EMBER_VISIT(v, RefreshButton, RefreshBtn_Text_Text, bondBlock, SkillzuheList, zuheitem);
  }

  Ref<Button> RefreshButton;
  Ref<Label> RefreshBtn_Text_Text;
  Ref<Object> bondBlock, SkillzuheList, zuheitem;

 private:
  void ShowDeals() override;
  void BuyNewOffers();
  void ForgetSkillGrid();
  void Forget(const Deal& deal, const SkillOffer& card);
};

struct SkillUpgradePanel : SkillPanel {
  void Fields(auto& v) {
    SkillPanel::Fields(v);
    EMBER_VISIT(v, skillUp, SkillItembefore, SkillItemafter, skillupOkBtn, skillupquxiao);
  }

  Ref<Object> skillUp;  // asks, with the old and the new sheet
  SkillSheet SkillItembefore, SkillItemafter;
  Ref<Button> skillupOkBtn, skillupquxiao;

 private:
  void ShowDeals() override;
  void Ask(const Deal& deal, const SkillOffer& card);
  void Raise(const Deal& deal, const SkillOffer& card);
};

}  // namespace ember
