// The tavern shows every hero as a card, the owned ones first, and sells for gems those whose chapter is reached.
// Each card leads to the hero screen.
#include <array>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/draw/figure/animator.h"
#include "engine/draw/particles/particles.h"
#include "engine/time/delayed.h"
#include "engine/ui/scroll_view.h"
#include "game/core/event_bodies.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/troop_figure_display.h"
#include "game/player/heroes.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/hall/game_hall_manager.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// Zero is also the place of All_Toggle in OnInit's list of tabs, so the position of a tab there
// and the camp number it stands for are one and the same.
constexpr int kAllCamps = 0;
constexpr int kGuideOpensHero = 302;
constexpr float kSecondsToSparks = 0.25f;

// Bound anew from a copy of HeroChild whenever the list is built. The field names are the keys of
// the parts, and "." is the copy itself, so renaming a field breaks its binding.
struct TavernCard {
  Ref<Object> self, herostraobjSet, herostraobj, HeroBgSelect_UpImge, HeroBgSelect_NotLockUpImage, lockRow;
  Ref<Label> Hero_Lv_Text, lock_Text, HeroName_Text, HeroEnglishName_Text, ResText_Text;
  Ref<Image> HeroHave_camp_Image, HeroICon_Image;
  Ref<Button> HeroClickSelect_Button, buy_Button;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, herostraobjSet, herostraobj, HeroBgSelect_UpImge, HeroBgSelect_NotLockUpImage, lockRow, Hero_Lv_Text,
                lock_Text, HeroName_Text, HeroEnglishName_Text, ResText_Text, HeroHave_camp_Image, HeroICon_Image,
                HeroClickSelect_Button, buy_Button);
  }
};

struct ObtainedHero {
  Ref<Object> self;
  Ref<Image> heroicon;
  Ref<Figure> Image_FigureGraphic;
  Ref<Label> HeroName_Text;
  Ref<Button> Hero_Button;
  Ref<Animator> herostraobj_Animator;
  Ref<Particles> sparks;

  void Fields(auto& v) {
    v(".", self);
    // Bound by hand, as the key of this part differs from the name of the field.
    v("_5StarGet_ParticleSystem", sparks);
    EMBER_VISIT(v, heroicon, Image_FigureGraphic, HeroName_Text, Hero_Button, herostraobj_Animator);
  }
};

struct JiuGuanPanelView {
  Ref<Button> CloseBtn;
  Ref<Toggle> All_Toggle, zhanshi_Toggle, fashi_Toggle, lingxiu_Toggle;
  Ref<Image> HeroHaveSlider_Image;
  Ref<Label> HeroHaveSliderText_Text;
  Ref<ScrollView> heroScroll;
  Ref<Object> JiuGuan_Content;
  TavernCard HeroChild;
  ObtainedHero wuxing;

  EMBER_FIELDS(CloseBtn, All_Toggle, zhanshi_Toggle, fashi_Toggle, lingxiu_Toggle, HeroHaveSlider_Image,
               HeroHaveSliderText_Text, heroScroll, JiuGuan_Content, HeroChild, wuxing)
};

// A balance equal to the price is enough. It is tested when the card is drawn and again in Buy,
// because the gems may change in between.
bool CanPay(const Creature& hero) { return Player().PlayerBaseData->crystal >= hero.Shop; }

// A card is in one of three states: owned, locked or for sale. The flags exclude each other, since
// `locked` requires that the hero is not owned, and the sale parts require neither.
void ShowCard(const TavernCard& card, const Creature& hero) {
  // A hero the player lacks is told by heroId 0 in the record, which is read here without a null
  // test.
  const Rec<PlayerHeroData> record = Player().GetPlayerHeroDataByID(hero.ID);
  const bool owned = record->heroId != 0;
  // The whole division turns the level into a chapter: with LockLv 3, level 29 gives 2 and stays
  // locked, while 30 gives 3 and opens the sale.
  const bool locked = !owned && Player().PlayerBaseData->pveMaxLevel / 10 < hero.LockLv;
  card.HeroName_Text->SetText(hero.Name);
  card.HeroEnglishName_Text->SetText(hero.Icon);
  card.HeroICon_Image->SetSprite(Atlases().GetSprite(AtlasType::Hero, hero.Icon));
  card.HeroHave_camp_Image->SetSprite(Atlases().GetCampIcon(hero.Camp));
  SetChildActiveByNum(card.herostraobjSet, hero.Quality);

  card.HeroBgSelect_UpImge->SetActive(owned);
  card.Hero_Lv_Text->SetText(std::to_string(owned ? record->heroLv : 1));
  SetChildActiveByNum(card.herostraobj, record->heroRank);

  card.HeroBgSelect_NotLockUpImage->SetActive(!owned && !locked);
  SetGoActive(card.buy_Button, !owned && !locked);
  // Too few gems do not hide the button, they only change what is passed here. Buy makes the
  // binding test.
  ShowPromise(card.buy_Button, CanPay(hero));
  card.ResText_Text->SetText(std::to_string(hero.Shop));

  card.lockRow->SetActive(locked);
  card.lock_Text->SetText(Format(Tables().GetLanguageByKey("LockLevel"), hero.LockLv));
}

// Returns whether a figure was found, so that the caller can fall back on the bust. The figure is
// switched off first: without data it stays off, and the hero of an earlier purchase is not left
// on view.
bool BindPurchaseHeroFigure(Figure& figure, const Creature& hero) {
  const FigureData* data = FindFigure(hero.Icon + "_Q");
  figure.Owner().SetActive(false);
  if (data) TroopFigureDisplayHelper::ApplyTroopFigureGraphic(figure, data);
  if (!data) LogWarning("the hero has no figure {}_Q", hero.Icon);
  return data != nullptr;
}

// A hero without a figure is his bust, black until the sparks fly.
void ChouKaGaoJiPanel(const ObtainedHero& panel, const Creature& hero) {
  panel.self->SetActive(true);
  panel.HeroName_Text->SetText(hero.Name);
  panel.heroicon->SetSprite(Atlases().GetSprite(AtlasType::Hero, hero.Icon));
  panel.heroicon->color = {0, 0, 0, 1};
  // Either the bust or the figure is seen, depending on whether the hero has figure data.
  SetGoActive(panel.heroicon, !BindPurchaseHeroFigure(*panel.Image_FigureGraphic, hero));
  Audio().Play(hero.Icon, SoundLayer::UI);
  panel.herostraobj_Animator->SetTrigger("XinJi");
  // The panel's references are captured by value, because the delayed call runs after this
  // function has returned. The colour is restored even if the bust is hidden, which does no harm
  // as the next purchase blackens it again.
  CallAfter(*panel.self, kSecondsToSparks, [panel] {
    panel.sparks->Play();
    panel.heroicon->color = Color();
  });
}

// Tabs, purchases and outside updates meet in HeroShowPanel, which rebuilds the cards from the
// player model and the chosen camp. Nothing is patched on a single card, so a change has to reach
// the model before the panel is drawn.
class JiuGuanView : public BaseUIView<JiuGuanPanelView> {
 public:
  void OnInit() override {
    Audio().Play("Jiuguan", SoundLayer::UI);
    SetListener(view.CloseBtn, [this] {
      Hide();
      GameHallManager::ShowXunLian();
      SendEvent(UINotifEnum::UPDATE_MAIN_TIPS);
    });
    SetListener(view.wuxing.Hero_Button, [this] { view.wuxing.self->SetActive(false); });
    // The order matters: the index becomes the camp that HeroShowPanel compares with hero.Camp, so
    // lingxiu_Toggle at index 3 shows camp 3.
    const std::array tabsByCamp = {view.All_Toggle, view.zhanshi_Toggle, view.fashi_Toggle, view.lingxiu_Toggle};
    for (int camp = 0; camp < std::ssize(tabsByCamp); ++camp) {
      SetListener(tabsByCamp[camp], [this, camp](bool on) {
        // The listener is also told when a toggle goes off. Ignoring that keeps the tab being left
        // from drawing its own camp.
        if (on) ShowCamp(camp);
      });
    }
    ToShow();
  }

  void OnShow() override {
    // Set silently, since ShowCamp follows directly and the list would otherwise be built twice.
    view.All_Toggle->SetSilently(true);
    ShowCamp(kAllCamps);
  }

  // Leaves camp_ and the scroll position alone, so a purchase or an update from elsewhere redraws
  // the cards under the tab and at the place where the player is. ShowCamp is the one that resets
  // the scroll.
  void HeroShowPanel() {
    ShowOwnedShare();
    heroCreature = RecordsWhere(HeroesOwnedFirst(),
                                [&](const Creature& hero) { return camp_ == kAllCamps || hero.Camp == camp_; });
    ShowCopies(
        *view.HeroChild.self, view.JiuGuan_Content, heroCreature, [this](Object& copy, const Rec<Creature>& hero) {
          // The listeners below keep their own `hero` reference, so they do not depend on
          // heroCreature, which is replaced at the next rebuild.
          const auto card = BindKeys<TavernCard>(copy);
          ShowCard(card, *hero);
          SetListener(card.HeroClickSelect_Button, [hero] { SendEvent(UINotifEnum::OPEN_HERO_PANEL, hero->ID); });
          SetListener(card.buy_Button, [this, hero] { Offer(hero); });
        });
  }

  // Opens the hero of the first card as it stands now, which depends on the chosen camp. Other
  // steps and an empty list do nothing.
  void newPlayerGuideSelectEvent(int step) const {
    if (step == kGuideOpensHero && !heroCreature.empty()) SendEvent(UINotifEnum::OPEN_HERO_PANEL, heroCreature[0]->ID);
  }

 private:
  void ShowCamp(int camp) {
    camp_ = camp;
    HeroShowPanel();
    view.heroScroll->SetRelativeY(1);
  }

  // Counts heroes of every camp, whichever tab is chosen. With 5 of 20 the text reads 5/20 and the
  // bar fills to 0.25; the casts prevent a whole division, which would give 0, and an empty table
  // gives 0 instead of a division by zero.
  void ShowOwnedShare() const {
    const size_t owned = Player().GetIPlayerHeroDict().size(), all = Tables().GetHeroDataList().size();
    view.HeroHaveSliderText_Text->SetText(Format("<color=#56DBFF>{0}</color><color=#ffffff>/{1}</color>", owned, all));
    view.HeroHaveSlider_Image->SetFill(all > 0 ? static_cast<float>(owned) / static_cast<float>(all) : 0);
  }

  // The notice is answered later, so the hero is kept by value in its callback.
  void Offer(Rec<Creature> hero) {
    ShowNotice(
        {.centent = Format("是否花费{0}钻石购买{1}", hero->Shop, hero->Name), .yes = [this, hero] { Buy(hero); }});
  }

  // The order is test, request, record, display. A refusal by the service ends the method before
  // the model or the screen changes. The hero is taken by value because the coroutine goes on
  // after its caller has returned, when a reference could dangle.
  Task<> Buy(Rec<Creature> hero) {
    if (!CanPay(*hero)) co_return Tell("CrystalInsufficient_error");
    if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::HeroUp, hero->ID, 0)) co_return;
    // Has to come before HeroShowPanel, which reads the model to show the hero as owned and to
    // raise the owned share.
    Player().AddPlayerHeroDatasServer({Player().CreatePlayerHeroData(hero->ID, 0, 1, 0, hero->Skill)});
    ChouKaGaoJiPanel(view.wuxing, *hero);
    HeroShowPanel();
  }

  // Kept between rebuilds, so that HeroShowPanel needs no argument when an event calls it.
  int camp_ = kAllCamps;
  Rows<Creature> heroCreature;  // as the cards stand
};

struct JiuGuanViewModule : BaseUIModule<JiuGuanView> {
  JiuGuanViewModule() {
    On(UINotifEnum::JIUGUAN_PLAYERGUIDE, [this](int step) { selfView.newPlayerGuideSelectEvent(step); });
    // Redraws the cards in place, with the chosen camp kept.
    WhileShown(UINotifEnum::UPDATE_HEROINFO_PANEL, [this] { selfView.HeroShowPanel(); });
  }
};

// Creating this object registers the module under the panel's name; nothing else in the file
// refers to it.
const RegisterScreen<JiuGuanViewModule> kRegistered("JiuGuanPanel");

}  // namespace
}  // namespace ember
