// The mercenary camp: five troops a draw, for gold or gems, from one of three tiers that the campaign opens. The
// compendium of all troops lies over it.
#include <array>
#include <optional>

#include "engine/base/text.h"
#include "game/core/preference_keys.h"
#include "game/data/prices.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/screens/recruit/card_draw.h"
#include "game/screens/recruit/compendium.h"
#include "game/screens/recruit/draw_rules.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// The first level of its chapter opens a tier.
constexpr std::array kChapterOfTier = {0, 3, 6};
// Tiers count from 1, so a tier's entry here and in TierTabs is at tier - 1. A further chapter
// above also needs a further tab there, since that array takes its size from this.
constexpr int kTiers = kChapterOfTier.size();
constexpr int kFirstShiningLockLv = 4;
constexpr int kGuideDraws = 502;

struct TroopRevealCard {
  Ref<Image> icon, pinzhi_Image, camp_Image;
  Ref<Label> Hero_name_Text;
  Ref<Object> ChouKaZoneYellow;

  EMBER_FIELDS(icon, pinzhi_Image, camp_Image, Hero_name_Text, ChouKaZoneYellow)
};

struct GuyongbingPanelView {
  DrawWidgets draw;
  TroopRevealCard card_hero;
  CompendiumWidgets tujian;
  Ref<Toggle> low_Toggle, middle_Toggle, high_Toggle;
  Ref<Button> CloseBtn, help_Button, BuduiBook_Button, putongchouBtn, gaojichouBtn;
  Ref<Label> unlock_Text, OrdinaryRecruiting_Text, OrdinaryRecruitingMore_Text;
  Ref<Object> infotext, zhaodai_zhaodaiicon, openTier, lockedTier;

  // In the order of the tiers: low is tier 1, at index 0, and high is tier 3, at index 2.
  std::array<Ref<Toggle>, kTiers> TierTabs() const { return {low_Toggle, middle_Toggle, high_Toggle}; }

  void Fields(auto& v) {
    v(".", draw);
    EMBER_VISIT(v, card_hero, tujian, low_Toggle, middle_Toggle, high_Toggle, CloseBtn, help_Button, BuduiBook_Button,
                putongchouBtn, gaojichouBtn, unlock_Text, OrdinaryRecruiting_Text, OrdinaryRecruitingMore_Text,
                infotext, zhaodai_zhaodaiicon, openTier, lockedTier);
  }
};

// Fills one copy of the card template. The widgets are bound anew at each call, because every card
// of a hand is a copy of its own.
void ShowCard(Object& widget, const Rec<Creature>& troop) {
  const auto card = BindKeys<TroopRevealCard>(widget);
  card.icon->SetSprite(Atlases().GetSprite(AtlasType::Budui, troop->Icon));
  card.pinzhi_Image->SetSprite(Atlases().GetBuduiPinzhiBgSprite(troop->Quality));
  card.camp_Image->SetSprite(Atlases().GetCampIcon(troop->Camp));
  card.Hero_name_Text->SetText(troop->Name);
  card.ChouKaZoneYellow->SetActive(troop->LockLv >= kFirstShiningLockLv);
}

// Price and pool are read when the offer is made. The two callbacks hold the tier and the currency
// by value, so a tab switched while the payment is awaited does not change what is then drawn.
DrawOffer OfferOf(int tier, PaidIn paidIn) {
  const bool forGems = paidIn == kInGems;
  return {.currency = forGems ? &PlayerBaseData::crystal : &PlayerBaseData::money,
          .price = forGems ? TroopDrawPrice(tier).gems : TroopDrawPrice(tier).gold,
          .poolHasCards = HasTroopsToDraw(tier),
          .pay = [=] { return PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::ChouTroop, tier, paidIn); },
          .take = [=] { return HandOf(DrawTroops(tier, forGems), &ShowCard); }};
}

class GuYongBingYingView : public BaseUIView<GuyongbingPanelView> {
 public:
  // The draw and the compendium need bound widgets, so they are optionals that are empty until
  // here. Both are made before ToShow, because OnShow and the button handlers use them unchecked.
  void OnInit() override {
    draw_.emplace(view.draw, CardDraw::Style{.preference = PreferenceKey::kShortTroopDraw,
                                             .effect = "chouTrooplVfx",
                                             .sound = "ChouGuYongBing",
                                             .hiddenByReveal = view.zhaodai_zhaodaiicon});
    compendium_.emplace(view.tujian);
    BindButtons();
    ToShow();
  }

  // The module may have put any number but 0 into nowSelecttype, so one out of range falls back to
  // tier 1: 2 stays 2, while 7 becomes 1. The draw comes last, since it may reveal waiting cards,
  // which hides the icon that CloseCompendium has just shown.
  void OnShow() override {
    view.infotext->SetActive(false);
    CloseCompendium();
    ShowTier(nowSelecttype >= 1 && nowSelecttype <= kTiers ? nowSelecttype : 1);
    draw_->OnShow();
  }

  // Called at each change of tier and at each UPDATE_MAIN_RES. The module listens for that with On
  // and not WhileShown, hence the test of SelfUIView before a widget is touched.
  void ShowPromiseOfDraw() const {
    if (SelfUIView) ShowPromise(view.gaojichouBtn, OfferOf(nowSelecttype, kInGems).IsAffordable());
  }

  // The tutorial's draw is free.
  void newPlayerGuideSelectEvent(int step) {
    // Other steps of the tutorial pass through here too and are ignored. The draw goes past Buy,
    // so there is no click interval, no payment and no hold of the close mask, and the video plays
    // whatever the switch says.
    if (step != kGuideDraws) return;
    ShowTier(1);
    draw_->ShowByVideo(HandOf(DrawTutorialTroops(), &ShowCard));
  }

  int nowSelecttype = 1;  // the tier

 private:
  void BindButtons() {
    SetListener(view.CloseBtn, [this] { Hide(); });
    SetListener(view.help_Button, [this] { view.infotext->SetActive(!view.infotext->IsActive()); });
    // The offer is built at the press and not at binding, so it is for the tier selected at that
    // moment and its current price.
    SetListener(view.putongchouBtn, [this] { draw_->Buy(OfferOf(nowSelecttype, kInGold)); });
    SetListener(view.gaojichouBtn, [this] { draw_->Buy(OfferOf(nowSelecttype, kInGems)); });
    SetListener(view.tujian.closeBtn, [this] { CloseCompendium(); });
    // The icon is hidden here and comes back through CloseCompendium.
    SetListener(view.BuduiBook_Button, [this] {
      view.zhaodai_zhaodaiicon->SetActive(false);
      compendium_->showTuijian();
    });
    for (int tier = 1; tier <= kTiers; ++tier) {
      SetListener(view.TierTabs()[tier - 1], [this, tier](bool on) {
        // A toggle also reports being switched off, so without the test the tab that is left would
        // select its own tier again.
        if (on) ShowTier(tier);
      });
    }
  }

  // The reveal panel hides the icon as well, so the icon returns only if that panel is not open.
  void CloseCompendium() const {
    view.tujian.self->SetActive(false);
    view.zhaodai_zhaodaiicon->SetActive(!view.draw.reveal.self->IsActive());
  }

  // The tier must be 1 to kTiers, as at() throws for others. The tab is set silently, because its
  // listener would call this method again.
  void ShowTier(int tier) {
    nowSelecttype = tier;
    const int chapter = kChapterOfTier.at(tier - 1);
    view.TierTabs()[tier - 1]->SetSilently(true);
    view.draw.overlay->ShowPoolModel(tier);
    // Ten levels make a chapter, and the comparison is strict: tier 2 has chapter 3 and opens at
    // level 31, not 30. Tier 1 needs a pveMaxLevel above 0.
    SetOpenOneAndCloseOneObj(view.openTier, Player().PlayerBaseData->pveMaxLevel > chapter * 10, {view.lockedTier});
    view.unlock_Text->SetText(Format(Tables().GetLanguageByKey("LockLevel"), chapter));
    view.OrdinaryRecruiting_Text->SetText(std::to_string(TroopDrawPrice(tier).gold));
    view.OrdinaryRecruitingMore_Text->SetText(std::to_string(TroopDrawPrice(tier).gems));
    ShowPromiseOfDraw();
  }

  std::optional<CardDraw> draw_;
  std::optional<Compendium> compendium_;
};

struct GuYongBingYingModule : BaseUIModule<GuYongBingYingView> {
  GuYongBingYingModule() {
    On(UINotifEnum::OPEN_GUYONGBING_PANEL, [this](int tier) {
      // A tier of 0 keeps the one selected last. It is stored before the screen is opened, because
      // OnShow reads it.
      if (tier != 0) selfView.nowSelecttype = tier;
      InstanceOrReuse();
    });
    // CardDraw sends this event after a reveal, so the gem button is judged again once a draw has
    // been paid for.
    On(UINotifEnum::UPDATE_MAIN_RES, [this] { selfView.ShowPromiseOfDraw(); });
    WhileShown(UINotifEnum::OPEN_GUYONGBING_PLAYERGUIDE,
               [this](int step) { selfView.newPlayerGuideSelectEvent(step); });
  }
};

const RegisterScreen<GuYongBingYingModule> kRegistered("GuyongbingPanel");

}  // namespace
}  // namespace ember
