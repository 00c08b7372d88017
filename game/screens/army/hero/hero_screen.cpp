// The hero screen: one hero at a time, owned or not, beside one of four tabs. Whatever changes him, and every change of
// hero or tab, ends in Redraw, which opens the current tab anew.
#include "engine/base/log.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/framework/widgets/overlay.h"
#include "game/framework/widgets/resource_bar.h"
#include "game/player/heroes.h"
#include "game/player/player_data_controller.h"
#include "game/screens/army/hero/advance_panel.h"
#include "game/screens/army/hero/details_page.h"
#include "game/screens/army/hero/equipment_tab.h"
#include "game/screens/army/hero/hero_stage.h"
#include "game/screens/army/hero/level_up_block.h"
#include "game/screens/army/hero/points_tab.h"
#include "game/screens/army/hero/skill_column.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// Counts from 0, so this is the second slot.
constexpr int kGuidedSlot = 1;

struct HeroPanelView {
  Ref<Button> CloseBtn, Left_Button, Right_Button, xiangqingbtn_Button;
  Ref<Toggle> Details_Toggle, shengji_Toggle, Equip_Toggle, Dotter_Toggle;
  Ref<Object> HeroJiaDian_tips, DetailsPanel, HeroEuqip, overlays, shuxinginfo, attributeSheet;
  HeroStage stage;
  DetailsPage details;
  SkillColumn skills;
  LevelUpBlock levelUp;
  EquipmentTab equipment;
  PointsTab Hero_SkillPointPanel;
  AdvancePanel advance;

  // The key "." binds a part to the panel's own object, so its widgets are looked up there.
  // levelUp and Hero_SkillPointPanel have objects of their own, named like the fields.
  void Fields(auto& v) {
    EMBER_VISIT(v, CloseBtn, Left_Button, Right_Button, xiangqingbtn_Button, Details_Toggle, shengji_Toggle,
                Equip_Toggle, Dotter_Toggle, HeroJiaDian_tips, DetailsPanel, HeroEuqip, overlays, shuxinginfo,
                attributeSheet, levelUp, Hero_SkillPointPanel);
    v(".", stage);
    v(".", details);
    v(".", skills);
    v(".", equipment);
    v(".", advance);
  }
};

// Holds the shown hero and the list to browse through. SetPlayerData fills both before the widgets
// need to exist; the listeners then work on hero_, and the panels receive it through Redraw.
class HeroView : public BaseUIView<HeroPanelView> {
 public:
  void OnInit() override {
    SetListener(view.CloseBtn, [this] { Close(); });
    SetListener(view.Left_Button, [this] { ShowHeroNext(-1); });
    SetListener(view.Right_Button, [this] { ShowHeroNext(+1); });
    SetListener(view.xiangqingbtn_Button, [this] { UpdateEquippedValues(); });
    // The height is read at the press, from the object that holds the large figure.
    SetListener(view.details.HeroUp_Button,
                [this] { view.advance.Open(hero_, view.stage.heroParent->Get<Rect>()->Height()); });
    for (const Ref<Toggle>& tab : {view.Details_Toggle, view.shengji_Toggle, view.Equip_Toggle, view.Dotter_Toggle}) {
      SetListener(tab, [this](bool on) {
        if (on) OpenTab();
      });
    }
    // The small hero gives way to the skill card and returns when the card's overlay closes.
    view.skills.infoShown = [this] { view.stage.SetLittleHeroVisible(false); };
    view.skills.skillinfo.root->Get<Overlay>()->closed.Add([this] { view.stage.SetLittleHeroVisible(true); });
    view.equipment.Bind();
    ToShow();
  }

  void OnShow() override {
    // Opening always starts on the details tab with the overlays reset. The toggle is set
    // silently, so OpenTab has to be called by hand, and the tab is drawn once.
    SetChildActiveByNum(view.overlays, 0);
    view.Details_Toggle->SetSilently(true);
    OpenTab();
  }

  // Runs before the panel is instantiated, so it must touch data alone and no widget. A hero who
  // is missing from the list is still selected, but selectindex then keeps its former value.
  void SetPlayerData(int heroId) {
    heroCreature = HeroesOwnedFirst();
    const auto listed = std::ranges::find(heroCreature, heroId, [](const Rec<Creature>& row) { return row->ID; });
    if (listed != heroCreature.end()) selectindex = static_cast<int>(listed - heroCreature.begin());
    Select(Tables().GetBaseCreatureDataByID(heroId));
  }

  void ShowRes() const {
    // The event can arrive before the panel has been created, when there is no label to write to.
    if (SelfUIView) view.stage.ShowRes(hero_);
  }

  void newPlayerGuideSelectEvent(int step) {
    // SelfUIView is tested first, because hero_ has no record to ask until a hero has been
    // selected.
    if (!SelfUIView || !hero_.IsOwned()) return;
    // Steps 303 to 305 and 401 to 403 are the same lesson of opening the slot, picking a book and
    // learning it, with the first and then the second book. Steps without a case are ignored.
    switch (step) {
      case 303:
      case 401: return OpenGuidedSlot();
      case 304: return view.skills.addskillPanel.PickCard(0);
      case 402: return view.skills.addskillPanel.PickCard(1);
      case 305:
      case 403: return view.skills.addskillPanel.Learn();
      case 701: return OpenEquipment();
      case 702: return ShowFirstPiece();
      case 703: return WearFirstPiece();
    }
  }

 private:
  // Changes the selection without drawing it; callers follow with OpenTab, or the opening of the
  // screen does. The redraw callback stored here is what lets a panel refresh the whole screen
  // after a change.
  void Select(Rec<Creature> row) {
    hero_ = {row, Player().GetPlayerHeroDataByID(row->ID), [this] { Redraw(); }};
    // The sound is named after the icon and a random number, so the icon "Knight" can give
    // "Knight2".
    Audio().Play(fmt::format("{}{}", row->Icon, voices_.Int(1, 3)), SoundLayer::UI);
  }

  void ShowHeroNext(int step) {
    const int count = static_cast<int>(heroCreature.size());
    // Adding count keeps the sum from going negative, as % would keep the sign. With 5 heroes, a
    // step of -1 from 0 gives 4, and +1 from 4 gives 0.
    selectindex = (selectindex + step + count) % count;
    Select(heroCreature[selectindex]);
    // Moving to the details tab beforehand keeps OpenTab from complaining when the player is
    // merely browsing.
    if (!hero_.IsOwned()) view.Details_Toggle->SetSilently(true);
    OpenTab();
  }

  void OpenTab() {
    // The other tabs change the hero's record, and that of a hero who is not owned is stored
    // nowhere.
    if (!hero_.IsOwned() && !view.Details_Toggle->IsOn()) {
      Tell("HeroNot_Error");
      view.Details_Toggle->SetSilently(true);
    }
    // Must precede Redraw, which reads the filter to fill the bag. Redraw leaves the filter alone,
    // so it survives the wearing of a piece.
    view.equipment.ShowAllTypes();
    Redraw();
  }

  // What only one tab shows is the mark of its toggle.
  void Redraw() {
    const ShownHero hero = hero_;
    SyncPlayerResourceBar(SelfUIView->Owner());
    view.stage.Show(hero);
    view.stage.SetLittleHeroVisible(view.Details_Toggle->IsOn());
    // Points still to be spent light the hint, whichever tab is open.
    view.HeroJiaDian_tips->SetActive(hero.record->upNum > 0);
    view.details.Show(hero);
    // The slots are rebuilt on every tab, so the tutorial can open one of them without switching
    // to the details first.
    view.skills.HeroNowSkillShowPanel(hero);
    // The details and level-up tabs share this panel; the level-up block adds its own part below.
    view.DetailsPanel->SetActive(view.Details_Toggle->IsOn() || view.shengji_Toggle->IsOn());
    view.HeroEuqip->SetActive(view.Equip_Toggle->IsOn());
    if (view.shengji_Toggle->IsOn()) view.levelUp.OpenLevelUp(hero, [this] { view.stage.ShowLevelUp(); });
    if (view.Equip_Toggle->IsOn()) view.equipment.ShowEquip(hero);
    if (view.Dotter_Toggle->IsOn()) view.Hero_SkillPointPanel.JiDianInterFacePanel(hero);
  }

  // Computes the values at the press, so they include the equipment worn at that moment.
  void UpdateEquippedValues() const {
    view.shuxinginfo->SetActive(true);
    ShowAttributeSheet(*view.attributeSheet,
                       [this](EquipAddType stat) { return HeroValue(*hero_.row, *hero_.record, stat); });
  }

  void Close() {
    Hide();
    SendEvent(UINotifEnum::UPDATE_HEROINFO_PANEL);
    SendEvent(UINotifEnum::UPDATE_MAIN_TIPS);
  }

  // The tutorial's steps. One that lacks its slot, book or piece does nothing.

  void OpenGuidedSlot() {
    if (std::ssize(view.skills.slots) <= kGuidedSlot) return;
    view.skills.addskillPanel.SkillAddPanel(view.skills.slots[kGuidedSlot], false);
  }

  void OpenEquipment() {
    // Set silently, as OpenTab below does the drawing and a listener would do it a second time.
    view.Equip_Toggle->SetSilently(true);
    OpenTab();
  }

  // Takes the first improvement in the order of the bag, which need not be the best. Null when no
  // piece improves on what he wears.
  Rec<PlayerItemData> FirstBetterPiece() const {
    const auto isBetter = [this](const PlayerItemData& piece) { return IsBetterFor(*hero_.record, piece); };
    return FirstOf(RecordsWhere(Player().ReturePlayerItemList(), isBetter));
  }

  void ShowFirstPiece() {
    const Rec<PlayerItemData> piece = FirstBetterPiece();
    // The cards belong to the equipment tab, so they are opened only while it is shown.
    if (piece && view.Equip_Toggle->IsOn()) view.equipment.ShowCards(piece, nullptr);
  }

  void WearFirstPiece() {
    const Rec<PlayerItemData> piece = FirstBetterPiece();
    if (!piece) return;
    WearPiece(hero_.record, piece);
    // Takes the place of the hero's own redraw and brings the equipment tab forward as well.
    OpenEquipment();
  }

  ShownHero hero_;
  Rows<Creature> heroCreature;  // in the order of the last opening
  int selectindex = 0;
  Dice voices_{static_cast<uint64_t>(Clock::LocalTicks())};
};

struct HeroViewModule : BaseUIModule<HeroView> {
  HeroViewModule() {
    // The hero is chosen first, because showing the panel draws whatever hero_ holds.
    On(UINotifEnum::OPEN_HERO_PANEL, [this](int heroId) {
      LogMessage("打开英雄界面");
      selfView.SetPlayerData(heroId);
      InstanceOrReuse();
    });
    On(UINotifEnum::UPDATE_MAIN_RES, [this] { selfView.ShowRes(); });
    On(UINotifEnum::OPEN_HERO_PLAYERGUIDE, [this](int step) { selfView.newPlayerGuideSelectEvent(step); });
  }
};

const RegisterScreen<HeroViewModule> kRegistered("HeroPanel");

}  // namespace
}  // namespace ember
