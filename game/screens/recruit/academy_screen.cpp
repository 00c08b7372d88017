// The academy: the player picks a pool and draws five skills from it, for skill points or gems. Two lists help him to
// choose: the skills of the pool, and the bonds with the members that he has.
#include <array>
#include <optional>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/data/global_set_type_num.h"
#include "game/data/list_tools.h"
#include "game/data/prices.h"
#include "game/data/rewards.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/bond_widgets.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/screens/recruit/card_draw.h"
#include "game/screens/recruit/draw_rules.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr std::array kPoolNames = {"全部", "战士系", "法师系", "领袖系", "变身系"};
// Index of the first name. It stands for no restriction, so DrawableSkills with it also gives the
// total for the collection bar.
constexpr int kAllPools = 0;
constexpr int kSkillPointPrice = 500;
// The first framed quality is child 0 of the frames, so quality 4 takes child 2 and shines as
// well.
constexpr int kFirstFramedQuality = 2, kFirstShiningQuality = 4;

struct SkillRevealCard {
  Ref<Image> img_hero_Image;
  Ref<Label> Hero_name_Text, ZhuanHuan_Num;
  Ref<Object> herostraobjSet, pinzhi, ZhuanHuanMask, levelup, newMark, ChouKaZoneYellow;

  void Fields(auto& v) {
    EMBER_VISIT(v, img_hero_Image, Hero_name_Text, ZhuanHuan_Num, herostraobjSet, pinzhi, ZhuanHuanMask, levelup,
                ChouKaZoneYellow);
    // The widget's key is a C++ keyword and cannot name a field, so it is bound by hand and left
    // out of the list above.
    v("new", newMark);
  }
};

struct ChoukaPanelView {
  DrawWidgets draw;
  SkillRevealCard card_hero;
  Ref<Button> CloseBtn, Left_Button, Right_Button, kachi_Button, SkillBook_Button, help_Button, chakanBtn;
  Ref<Button> OrdinaryRecruiting_Buttonw, OrdinaryRecruitingMore_Button;
  Ref<Label> HeroHaveSliderText_Text, choukatypename, kachiname, kachi_listtext, OrdinaryRecruitingMore_Text;
  Ref<Image> HeroHaveSlider_Image;
  Ref<Object> fenlei, kachipart, kachilist, infotext, jinengzuhe, zuhe, SkillzuheList, zuheitem;

  void Fields(auto& v) {
    v(".", draw);
    EMBER_VISIT(v, card_hero, CloseBtn, Left_Button, Right_Button, kachi_Button, SkillBook_Button, help_Button,
                chakanBtn, OrdinaryRecruiting_Buttonw, OrdinaryRecruitingMore_Button, HeroHaveSliderText_Text,
                choukatypename, kachiname, kachi_listtext, OrdinaryRecruitingMore_Text, HeroHaveSlider_Image, fenlei,
                kachipart, kachilist, infotext, jinengzuhe, zuhe, SkillzuheList, zuheitem);
  }
};

// Handed to HandOf as the function that fills a card. The card's widgets are bound afresh from the
// given object, so one function serves every copy.
void ShowCard(Object& widget, const SkillChouKa& drawn) {
  const auto card = BindKeys<SkillRevealCard>(widget);
  const Skills& skill = *drawn.skill;
  card.img_hero_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill.Icon));
  // A skill that rose a level shows the level-up mark in place of its name.
  card.Hero_name_Text->SetText(drawn.SkillZUp ? "" : skill.Name);
  ShowSkillStars(card.herostraobjSet, skill, skill.Level);
  SetChildActiveByIndex(card.pinzhi, skill.Quality - kFirstFramedQuality);
  card.ChouKaZoneYellow->SetActive(skill.Quality >= kFirstShiningQuality);
  card.newMark->SetActive(drawn.IsNew);
  card.levelup->SetActive(drawn.SkillZUp);
  card.ZhuanHuanMask->SetActive(drawn.SkillZhuanHuan);
  card.ZhuanHuan_Num->SetText(std::to_string(RefundOf(skill.Quality)));
}

void ShowBond(Object& row, const Rec<SkillGroup>& bond) {
  std::vector<int> owned = MembersOf(*bond);
  // Leaves the members that the player has in his skill book. Of three members with two owned, the
  // row gets the count 2 and those two ids.
  std::erase_if(owned, [](int id) { return !Player().GetPlayerSkillBookDataList().contains(id); });
  ShowBondRow(row, *bond, owned.size()).ShowMembers(*bond, owned);
}

// Valid pools are 0 to 4. The arrows use the same test on the neighbours of the current pool.
bool IsPool(int pool) { return pool >= 0 && pool < std::ssize(kPoolNames); }

int ChosenPool() {
  const int stored = Preferences::GetInt(PreferenceKey::kSkillPool);
  // A stored value outside the range falls back to all pools, so the lookup of the name with at()
  // cannot throw.
  return IsPool(stored) ? stored : kAllPools;
}

// Reads the same settings row that PayGems names in its request, so the label, the offer and the
// payment refer to one entry.
int GemPrice() { return ParseInt(Tables().GetGlobalByID(globalSetTypeNum::ChouSkillPrice)->Value2); }

Task<bool> PayGems() {
  return PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::GlobaSet, globalSetTypeNum::ChouSkillPrice, kInGems);
}

// The price sent is the constant that OfferOf checks against, so the two cannot drift apart.
Task<bool> PaySkillPoints() { return PlayerBaseHelper::OnC2G_AddOrJianshaoSkillAsync(kSkillPointPrice, 0); }

// Puts together what CardDraw needs for one purchase: the balance to check, the price, whether the
// pool has cards, how to pay and how to draw. Nothing is paid or drawn here. `take` holds pool and
// currency by value, so switching the pool later does not change an offer already made.
DrawOffer OfferOf(int pool, bool forGems) {
  return {.currency = forGems ? &PlayerBaseData::crystal : &PlayerBaseData::skillPoint,
          .price = forGems ? GemPrice() : kSkillPointPrice,
          .poolHasCards = !DrawableSkills(pool).empty(),
          .pay = forGems ? &PayGems : &PaySkillPoints,
          .take = [=] { return HandOf(DrawSkills(pool, forGems), &ShowCard); }};
}

class ChouKaView : public BaseUIView<ChoukaPanelView> {
 public:
  void OnInit() override {
    // Built here and not with the view, because it needs the bound widgets; hence the optional.
    // The view must not use draw_ before this.
    draw_.emplace(view.draw, CardDraw::Style{.preference = PreferenceKey::kShortSkillDraw,
                                             .effect = "chouSkillVfx",
                                             .sound = "ChouSkill",
                                             .onRevealed = [this] { view.zuhe->SetActive(false); }});
    // The bonds panel is moved behind its siblings in order each time an overlay animation ends,
    // as it is when the player opens it.
    view.draw.overlay->OnAnimationComplete.Add([this] { view.jinengzuhe->MakeLastSibling(); });
    BindButtons();
    ToShow();
  }

  void OnShow() override {
    // exchange returns the old flag and sets it in one step, so the greeting plays at the first
    // showing and not again until the close button clears the flag.
    if (!std::exchange(ismusic, true)) Audio().Play("Jinengxueyuan", SoundLayer::UI);
    // The help, the pool's list and the bonds start closed at each showing, whatever was open
    // before.
    for (const Ref<Object>& panel : {view.infotext, view.kachipart, view.zuhe}) panel->SetActive(false);
    view.OrdinaryRecruitingMore_Text->SetText(std::to_string(GemPrice()));
    ShowPool(ChosenPool());
    SHowResPanel();
    draw_->OnShow();
  }

  void SHowResPanel() const {
    // The resource event may arrive before the template, when nothing is bound yet.
    if (!SelfUIView) return;
    const size_t owned = Player().GetPlayerSkillBookDataList().size(), all = DrawableSkills(kAllPools).size();
    view.HeroHaveSliderText_Text->SetText(Format("{0}/{1}", owned, all));
    // An empty table gives 0 instead of a division by zero. The casts keep the fraction: 30 of 120
    // fills 0.25, where whole numbers would give 0.
    view.HeroHaveSlider_Image->SetFill(all > 0 ? static_cast<float>(owned) / static_cast<float>(all) : 0);
    // Judged for the pool chosen at this moment, with the same offer that the button would buy.
    ShowPromise(view.OrdinaryRecruitingMore_Button, OfferOf(ChosenPool(), true).IsAffordable());
  }

 private:
  void BindButtons() {
    SetListener(view.CloseBtn, [this] {
      // Cleared only here: leaving in another way keeps the greeting silent on return.
      ismusic = false;
      Hide();
    });
    // Both arrows may ask for a pool out of range; ChoosePool ignores it, so the choice does not
    // wrap round.
    SetListener(view.Left_Button, [this] { ChoosePool(ChosenPool() - 1); });
    SetListener(view.Right_Button, [this] { ChoosePool(ChosenPool() + 1); });
    // The offer is made at the press and not at binding, so it takes the pool and the price of
    // that moment.
    SetListener(view.OrdinaryRecruiting_Buttonw, [this] { draw_->Buy(OfferOf(ChosenPool(), false)); });
    SetListener(view.OrdinaryRecruitingMore_Button, [this] { draw_->Buy(OfferOf(ChosenPool(), true)); });
    SetListener(view.SkillBook_Button, [] { SendEvent(UINotifEnum::OPEN_SKILL_PANEL); });
    SetListener(view.kachi_Button, [this] { view.kachipart->SetActive(!view.kachipart->IsActive()); });
    SetListener(view.help_Button, [this] { view.infotext->SetActive(!view.infotext->IsActive()); });
    SetListener(view.chakanBtn, [this] { ToggleChouKaZuhePanel(); });
  }

  void ChoosePool(int pool) const {
    if (!IsPool(pool)) return;
    // The preference is the only place where the choice is kept. The draw buttons and the gem
    // button's state read it back through ChosenPool.
    Preferences::SetInt(PreferenceKey::kSkillPool, pool);
    ShowPool(pool);
  }

  void ShowPool(int pool) const {
    for (const Ref<Label>& name : {view.choukatypename, view.kachiname}) name->SetText(kPoolNames.at(pool));
    SetChildActiveByIndex(view.fenlei, pool);
    // At pool 0 the left arrow is dead, at pool 4 the right one.
    view.Left_Button->interactable = IsPool(pool - 1);
    view.Right_Button->interactable = IsPool(pool + 1);
    SetGoActive(view.kachi_Button, pool != kAllPools);
    // The full pool has no list of its own: its button is hidden above, and a list left open from
    // another pool is closed.
    if (pool == kAllPools) return view.kachipart->SetActive(false);
    // The label's object serves as the pattern, copied once for each skill that can be drawn from
    // the pool.
    ShowCopies(view.kachi_listtext->Owner(), view.kachilist, DrawableSkills(pool),
               [](Object& copy, const Rec<Skills>& skill) { copy.Get<Label>()->SetText(skill->Name); });
  }

  // Filled whenever it opens; a draw closes it.
  void ToggleChouKaZuhePanel() const {
    view.zuhe->SetActive(!view.zuhe->IsActive());
    // The state is read after the flip, so a press that closes the panel stops here and builds no
    // rows.
    if (!view.zuhe->IsActive()) return;
    view.jinengzuhe->MakeLastSibling();
    // Bonds whose IsUse is 0 stay in the table but get no row.
    const auto inUse = [](const SkillGroup& bond) { return bond.IsUse != 0; };
    ShowCopies(*view.zuheitem, view.SkillzuheList, RecordsWhere(Tables().GetSkillGroupList(), inUse), &ShowBond);
  }

  std::optional<CardDraw> draw_;
  bool ismusic = false;  // the greeting has sounded since the player last left by the button
};

struct ChouKaViewModule : BaseUIModule<ChouKaView> {
  ChouKaViewModule() {
    // Keeps the collection bar and the gem button right when the resources change while the screen
    // is open.
    On(UINotifEnum::UPDATE_MAIN_RES, [this] { selfView.SHowResPanel(); });
  }
};

const RegisterScreen<ChouKaViewModule> kRegistered("ChoukaPanel");

}  // namespace
}  // namespace ember
