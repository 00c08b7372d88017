// The formation screen: a main hero, two sub-heroes and three troops on its first tab, bonds and stratagems on the
// others. It owns no data: each change is one call of an editor of the player model, and then the cards are drawn anew.
#include "game/data/list_tools.h"
#include "game/data/text_forms.h"
#include "game/framework/screen.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/stratagem_choose_panel.h"
#include "game/player/guide_marks.h"
#include "game/player/player_data_controller.h"
#include "game/screens/army/formation/bond_tab.h"
#include "game/screens/army/formation/formation_cards.h"
#include "game/screens/army/formation/hero_picker.h"
#include "game/screens/army/formation/stratagem_tab.h"
#include "game/screens/army/formation/troop_picker.h"
#include "game/screens/army/troop_detail.h"
#include "game/screens/lobby/hall/game_hall_manager.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// Heroes and troops alike; Slots() brings both lists to this length.
constexpr int kSlots = 3;
// A sub-hero's slot opens when the next level to beat lies beyond this.
constexpr int kFirstSubHeroLevel = 40, kSecondSubHeroLevel = 60;

// The steps that the player guide sends with its event. They work on the first troop slot.
enum GuideCode { kGuideOpensPicker = 602, kGuideMarksTroop = 603, kGuidePlacesTroop = 604 };

struct FormationPanelView {
  Ref<Button> CloseBtn, wenhao_Btn;
  Ref<Toggle> SwitchSolider, SwitchSkill, SwitchStratagem;
  Ref<Object> isjjcgo, fenBingList, HeroDivideItem, fuheroDetail, overlays;
  MainHeroCard heroItem;
  SubHeroSlot fuhero1, fuhero2;
  HeroPicker SelectFrame_Hero;
  TroopPicker SelectFrame_arms;
  Ref<TroopDetail> Uptroops_Tuarms;
  SkillGroupSetUi bonds;
  StratagemPanel stratagems;

  void Fields(auto& v) {
    EMBER_VISIT(v, CloseBtn, wenhao_Btn, SwitchSolider, SwitchSkill, SwitchStratagem, isjjcgo, fenBingList,
                HeroDivideItem, fuheroDetail, overlays, heroItem, fuhero1, fuhero2, SelectFrame_Hero, SelectFrame_arms,
                Uptroops_Tuarms);
    // The name "." stands for the panel itself, so the widgets of these two tabs are looked up
    // there and not under a child.
    v(".", bonds);
    v(".", stratagems);
  }
};

// Control runs in a circle: a button opens a picker, its answer goes to the player model through
// ChooseHero or PlaceTroop, and ShowChange draws the cards from the model again. No copy of the
// formation is kept between these steps; Slots() parses the stored text afresh whenever it is
// needed.
class FormationView : public BaseUIView<FormationPanelView> {
 public:
  void OnInit() override {
    SetListener(view.CloseBtn, [this] {
      Hide();
      GameHallManager::ShowXunLian();
    });
    // Each tab's page is the mark of its toggle.
    SetListener(view.SwitchSkill, [this](bool on) {
      // The listener also hears its toggle go off, so the page is drawn only when it opens.
      if (on) view.bonds.UpdateSkillGroup();
    });
    SetListener(view.SwitchStratagem, [this](bool on) {
      if (on) view.stratagems.ShowPanel();
    });
    BindHeroes();
    BindTroopPicker();
    ToShow();
  }

  // Closes the overlays and returns to the first tab, so nothing of an earlier visit stays in
  // front.
  void OnShow() override {
    SetChildActiveByNum(view.overlays, 0);
    view.SwitchSolider->Set(true);
    view.isjjcgo->SetActive(localIndex == kArenaFormation);
    ShowFormationInfo();
  }

  void ShowFormationInfo() {
    const FormationSlots slots = Slots();
    const int maxlevel = Player().PlayerBaseData->pveMaxLevel;
    view.heroItem.Show(slots.heroes[0]);
    // At a pveMaxLevel of 40 the first sub-hero is still locked and at 41 he is open; the second
    // follows at 61.
    view.fuhero1.Show(slots.heroes[1], maxlevel <= kFirstSubHeroLevel);
    view.fuhero2.Show(slots.heroes[2], maxlevel <= kSecondSubHeroLevel);
    // Empty slots are drawn too, since the list has three entries. The main hero goes along
    // because his leadership sets the number of units.
    ShowCopies(*view.HeroDivideItem, view.fenBingList, slots.troops,
               [&](Object& item, int troopId) { ShowTroopSlot(item, troopId, slots.heroes[0]); });
  }

  // The first step opens the picker with the slot's present troop, the second marks the first
  // candidate, and the third places it. The candidate is looked up anew at each step, so the last
  // two agree as long as the list is unchanged. Without a candidate those two do nothing.
  void newPlayerGuideSelectEvent(int step) {
    LogMessage("点击部队");
    if (step == kGuideOpensPicker) return view.SelectFrame_arms.SelectFrameArms(localIndex, 0, Slots().troops[0]);
    const Rec<PlayerBuduiData> first = FirstOf(Player().GetCanUpBuduiList(localIndex, 0));
    if (!first) return;
    if (step == kGuideMarksTroop) view.SelectFrame_arms.SelectFrameArms(localIndex, 0, first->buduiId);
    if (step == kGuidePlacesTroop) PlaceTroop(0, first->buduiId);
  }

  // The formation that is shown and edited. It is public because the module binds it to the
  // opening event.
  int localIndex = kMainFormation;

 private:
  // Always three heroes and three troops.
  FormationSlots Slots() const {
    // The formation must already have a record, as at() has no fallback value.
    FormationSlots slots = ParseFormation(Player().GetFormationDatasDict().at(localIndex)->formation);
    // Missing entries become 0, which is an empty slot, and extra ones are cut: 101, 7 becomes
    // 101, 7, 0.
    slots.heroes.resize(kSlots);
    slots.troops.resize(kSlots);
    return slots;
  }

  void BindHeroes() {
    SetListener(view.wenhao_Btn, [this] { view.fuheroDetail->SetActive(true); });
    SetListener(view.heroItem.HaveClickHero_Btn, [this] {
      // Read at the click and not when the listener is set, because the main hero can change in
      // between.
      if (const int heroId = Slots().heroes[0]; heroId > 0) SendEvent(UINotifEnum::OPEN_HERO_PANEL, heroId);
    });
    // The filled and the empty face of a sub-hero's slot have a button each, and both lead to the
    // same choice.
    const std::pair<Ref<Button>, int> positions[] = {
        {view.heroItem.genghuan_Button, 0}, {view.fuhero1.Hero1_Button, 1},     {view.fuhero1.Add_Hero1_Button, 1},
        {view.fuhero2.Hero1_Button, 2},     {view.fuhero2.Add_Hero1_Button, 2},
    };
    for (const auto& [button, position] : positions) SetListener(button, [this, position] { ChooseHero(position); });
  }

  void BindTroopPicker() {
    TroopPicker& picker = view.SelectFrame_arms;
    SetListener(picker.SelectOkBtn, [this, &picker] {
      const int troopId = picker.ShowBaesTroopid;
      LogMessage("{}", troopId);
      // With nothing highlighted, OK only closes the picker. Passing the 0 on would empty the
      // slot.
      if (troopId == 0) return picker.root->SetActive(false);
      for (const int number : {picker.slot, localIndex, troopId}) LogMessage("{}", number);
      PlaceTroop(picker.slot, troopId);
    });
    SetListener(picker.UpButtonBtn, [this, &picker] { ShowTroopDetail(picker.ShowBaesTroopid); });
  }

  void ShowTroopSlot(Object& item, int troopId, int mainHeroId) {
    const auto card = BindKeys<TroopSlot>(item);
    // The place among the siblings serves as the slot number, so the copies must stand in the
    // order of the troops.
    const int slot = item.SiblingIndex();
    card.Show(troopId, mainHeroId);
    for (const Ref<Button>& button : {card.Troops_Button, card.Add_Troops_Button}) {
      SetListener(button, [=, this] {
        LogMessage("formationIndex{},troopsID{}", slot, troopId);
        view.SelectFrame_arms.SelectFrameArms(localIndex, slot, troopId);
      });
    }
    // Taking a troop out is placing 0.
    SetListener(card.HaveHero_xiazhenButton_Button, [=, this] { PlaceTroop(slot, 0); });
    SetListener(card.HaveHero_UpButton_Button, [=, this] { ShowTroopDetail(troopId); });
  }

  // The detail can be opened from a card or from the picker. The cards are therefore redrawn in
  // both cases, and the picker only if it is open.
  void ShowTroopDetail(int troopId) {
    view.Uptroops_Tuarms->Open(troopId, [this] {
      ShowFormationInfo();
      if (view.SelectFrame_arms.root->IsActive()) view.SelectFrame_arms.Redraw();
    });
  }

  void ChooseHero(int position) {
    view.SelectFrame_Hero.Open(localIndex, position, [this, position](int heroId) {
      Player().AddFormationDataPlayerHeroServer(position, localIndex, heroId);
      ShowChange();
    });
  }

  // Also reached from a card's own button and from the guide, so the picker may already be closed.
  void PlaceTroop(int slot, int troopId) {
    Player().AddFormationDataTroopsServer(slot, localIndex, troopId);
    view.SelectFrame_arms.root->SetActive(false);
    ShowChange();
  }

  // The module doesn't listen to the event sent here, so this screen has to redraw itself; the
  // event is for others.
  void ShowChange() {
    NoteFirstTime(kArmyChangedMark);
    ShowFormationInfo();
    SendEvent(UINotifEnum::UPDATE_FORMATION_SHOW);
  }
};

struct FormationViewModule : BaseUIModule<FormationView> {
  FormationViewModule() {
    OpenWith(UINotifEnum::OPEN_FORMATION_PANEL, selfView.localIndex);
    WhileShown(UINotifEnum::UPDATE_HEROINFO_PANEL, [this] { selfView.ShowFormationInfo(); });
    WhileShown(UINotifEnum::OPEN_FORMATION_PLAYERGUIDE, [this](int step) { selfView.newPlayerGuideSelectEvent(step); });
  }
};

const RegisterScreen<FormationViewModule> kRegistered("FormationPanel");

}  // namespace
}  // namespace ember
