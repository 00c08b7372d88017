// Shows on the HUD what the rules of a level tell, and hands their questions to its panels.
#include "engine/object/types.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/rect.h"
#include "engine/ui/slider.h"
#include "game/combat/battle_scene.h"
#include "game/combat/hero/example_actor.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/status.h"
#include "game/hud/auto_skill.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/card_move.h"
#include "game/hud/card_row.h"
#include "game/hud/comon_tip.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/hud/enemy_preview.h"
#include "game/hud/event_panel.h"
#include "game/hud/event_tip.h"
#include "game/hud/floor_map.h"
#include "game/hud/health_bar_canvas.h"
#include "game/hud/hp_stars_show.h"
#include "game/hud/hud_parts.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/quick_event_panel.h"
#include "game/hud/result/game_over_screen.h"
#include "game/hud/role_skill_panel_ui.h"
#include "game/hud/shop_ui.h"
#include "game/hud/skill_group_ui.h"
#include "game/hud/stratagem_choose_panel.h"
#include "game/hud/three_star_conditions.h"
#include "game/hud/tip_ui_prefabs.h"
#include "game/hud/turn_card_ui.h"
#include "game/hud/unit_drag.h"
#include "game/level/cards/board.h"
#include "game/level/cards/board_camera.h"
#include "game/level/cards/board_look.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/units/enemy_formation.h"

namespace ember {
namespace {

// Shared by the light and the card, so that the card appears within the light.
constexpr Vec3 kLightPlace{0, 50, 0};
constexpr float kLightScale = 1.05f, kCardScale = 0.75f;
// Together FlyBondCard takes 1.4 + 0.5 + 0.65 = 2.55 seconds, of which only the flight is set to
// real time.
constexpr float kOpeningSeconds = 1.4f, kShowingSeconds = 0.5f, kFlightSeconds = 0.65f;
constexpr float kLookAtDefendersSeconds = 2;

// Whether cards may be played, and the board be touched.
void FreeBoard(bool free) {
  RoleSkillPanelUi::Instance->SetCardUsagePhaseActive(free);
  // Drag and selling area end whichever way the board changes, so that neither is carried from one
  // phase into the next.
  DragGridUnitManager::Instance->CancelCurrentDrag();
  Hud().SellAera->Owner().SetActive(false);
  free ? Hand().EnableUseCard() : Hand().DisableUseCard();
}

void OfferWay(Button& button, bool shown) {
  button.interactable = shown;
  button.Owner().SetActive(shown);
  // The last sibling lies over the others. OfferTowerWays handles the fight second, so with both
  // ways offered under one parent that button is on top.
  if (shown) button.Owner().MakeLastSibling();
}

void OpenLight() {
  const Ref<Object> light = Instantiate("jibanVfx", {Hud().vfxRoot});
  // Without the effect the card is still shown, after the same wait.
  if (!light) return;
  light->SetLocalPosition(kLightPlace);
  light->SetLocalScale(Vec3(kLightScale));
}

Ref<Object> ShowCardInLight(int skillId) {
  const Ref<Object> card = Copy(*Hand().cardItem, {Hud().vfxRoot});
  // The copy is a picture for the flight and no card of the hand, so it must not move like one.
  card->Get<CardMove>()->SetEnabled(false);
  card->Get<CardItem>()->SetSkillGInfo(skillId);
  // Anchor and pivot are centred before the place is set, since changing them later could shift
  // the card.
  card->Get<Rect>()->SetAnchor(Vec2(0.5f));
  card->Get<Rect>()->SetPivot(Vec2(0.5f));
  card->SetActive(true);
  card->SetLocalPosition(kLightPlace);
  card->SetLocalScale(Vec3(kCardScale));
  return card;
}

Wait Arrival(Ref<Tween> move) {
  // The reference turns empty when the tween is over, and that is what is awaited; an empty one
  // counts as arrived. The lambda holds its own copy because it outlives this call.
  return Until([move] { return !move; });
}

// The rules reach the HUD through LevelView and need to know no widget. Answers go back through
// the callbacks handed in, as in OfferPools, or are asked for, as in IsChoosingCards. Phases are
// opened and closed in several places: what OfferReward, OfferPools or MarchOut shows or hides is
// undone in LeavePhase, so a change to one needs a look at the other.
class HudView : public LevelView {
 public:
  // Fights show some things by themselves.
  void OnCreated() override {
    LevelView::OnCreated();
    Battle().UIPlaceObj = UIPlaceObj;
    Battle().exActor = exActor;
  }

  EMBER_FIELDS(UIPlaceObj, exActor)

  Ref<Object> UIPlaceObj;
  Ref<ExampleActor> exActor;

  // The cards.
  void OpenBoard() override { Hud().mobileControlCanvas->Owner().SetActive(false); }
  void CloseBoard() override {
    ShowHand(false);
    Hud().turnCardUI->Owner().SetActive(false);
  }
  // RewardCard and StratagemChoose have no case here, since OfferReward and OfferPools open their
  // panels once the choices are known.
  void EnterPhase(GamePhase phase) override {
    switch (phase) {
      case GamePhase::CardUsage: Tips().ShowAllTroopLevelTip(); return FreeBoard(true);
      case GamePhase::Expansion: return ShowHand(false);
      case GamePhase::Battle:
        Hud().ResetYearBuildingFloatTextStack();
        Hud().autoSkill->Owner().SetActive(true);
        // Hidden for a boss fight; it is shown again by an ordinary fight or on leaving
        // RewardCard.
        TopBar().SetYearProgressVisible(!Game().PhaseOf<BattlePhase>().IsBossBattle());
        // The counting is ended by EndCounting, not by leaving the phase.
        return DamageMeter()->BeginBattleStatistics();
      default: return;
    }
  }
  void LeavePhase(GamePhase phase) override {
    switch (phase) {
      case GamePhase::CardUsage:
        Hud().ShenYuanStart->SetActive(false);
        Hud().TipUIPrefab->HideTip();
        Hud().enemyPreview->Hide();
        Hand().UpdateLayout();
        return FreeBoard(false);
      case GamePhase::RewardCard:
        Hand().UpdateLayout();
        TopBar().SetYearProgressVisible(true);
        return ShowHand(true);
      case GamePhase::Expansion: return ShowHand(true);
      case GamePhase::StratagemChoose: return Hud().stratagemChoosePanel->Owner().SetActive(false);
      case GamePhase::Battle:
        // Takes back what EnterPhase and MarchOut set up for the fight: the automatic skills, the
        // controls and the hidden hand.
        Hud().autoSkill->Owner().SetActive(false);
        Hud().mobileControlCanvas->Owner().SetActive(false);
        return ShowHand(true);
      default: return;
    }
  }
  // The hero's bar rests until he fights.
  void ShowYear(int year) override {
    TopBar().UpdateDayShow(year);
    if (!Hud().heroProgressBar) return;
    // Filled before it is hidden, so that it does not come back with the last fight's value.
    Hud().heroProgressBar->Set(1);
    Hud().heroProgressBar->Owner().SetActive(false);
  }
  void ShowYearTip(std::string_view text) override { Hud().TipUIPrefab->ShowTip(text); }
  void ShowBossWarning(bool shown) override {
    Hud().ShenYuanStart->SetActive(shown);
    Hud().SellAera->Owner().SetActive(false);
    ShowHand(!shown);
    // The end of the warning brings back the hand but not the preview, which needs a new call of
    // PreviewEnemies.
    if (shown) Hud().enemyPreview->Hide();
  }
  void ShowHearts(int hearts) override { TopBar().hpShow->ChangeHp(hearts); }
  void ShowGoals() override { TopBar().threeStarConditions_->RefreshUI(); }
  void ShowBonds(const OrderedMap<int, std::vector<int>>& members) override {
    TopBar().skillGroupUi->UpdateUI(members);
  }
  void Announce(std::string_view title, std::string_view text, float seconds) override {
    Tips().eventTip->ShowEventTip(title, text, seconds);
  }

  // Troops, gold and health are counted in whole numbers, so a yield of 2.9 adds 2; attack is
  // passed on with its fraction. Other buildings are not recorded.
  void RecordYield(BuildType building, float amount) override {
    if (building == BuildType::Farm) DamageMeter()->RecordFarmAddTroop(Truncate(amount));
    if (building == BuildType::Treasury) DamageMeter()->RecordTreasuryAddGold(Truncate(amount));
    if (building == BuildType::Smithy) DamageMeter()->RecordSmithAddAttack(amount);
    if (building == BuildType::Forest) DamageMeter()->RecordForestAddHp(Truncate(amount));
  }
  void ShowYearText(Object& thing, float height, std::string_view text) override {
    // The point above the thing is only a wish: the HUD returns the final one, and its stack of
    // such texts is reset when a Battle phase begins.
    FloatText(text, Hud().GetYearBuildingFloatTextPosition(thing, thing.Position() + kUp * height),
              Hud().GetYearBuildingFloatTextVelocity(), true);
  }
  void MarchOut() override {
    ShowHand(false);
    Tips().HideAllTroopLevelTip();
    Hud().mobileControlCanvas->Owner().SetActive(true);
  }
  void EndCounting() override { DamageMeter()->EndBattleStatistics(); }

  Routine FlyBondCard(int skillId) override {
    OpenLight();
    co_await Seconds(kOpeningSeconds);
    const Ref<Object> card = ShowCardInLight(skillId);
    co_await Seconds(kShowingSeconds);
    co_await Arrival(FlyTo(card, *Hand().cardParentTrans, kFlightSeconds)->SetEase(Ease::InOutQuad)->OnRealTime());
    // Only the picture ends here. Nothing in this routine adds the skill's card to the hand.
    Destroy(card);
  }
  // The level tips are hidden while the camera travels, and only the side in view gets them back:
  // the defenders for two seconds, then the attackers after the return. Each move is awaited, or
  // the tips would show before the camera has arrived.
  Routine VisitDefenders() override {
    CameraManager& camera = *Game().cameraManager;
    Tips().HideDefendTroopLevelTip();
    Tips().HideAttackerTroopLevelTip();
    co_await Arrival(camera.MoveCameraToPosition(Hud().enemyPreview->TransfCameraPosition, 0));
    Tips().ShowDefendTroopLevelTip();
    // In real time, so that the game's speed does not shorten the look.
    co_await RealSeconds(kLookAtDefendersSeconds);
    Tips().HideDefendTroopLevelTip();
    co_await Arrival(camera.MoveCameraToPosition(camera.StartPosition, 0));
    Tips().ShowAttackerTroopLevelTip();
  }

  // Leaving RewardCard brings the hand and the year's progress back, but the cards stay barred
  // until CardUsage is entered.
  void OfferReward(std::string_view cards) override {
    Hud().turnCardUI->ShowBattleRewardCard(cards);
    Hand().DisableUseCard();
    ShowHand(false);
    TopBar().SetYearProgressVisible(false);
    Tips().ShowAllTroopLevelTip();
  }
  void OfferCards(std::string_view cards, int count, std::function<void()> finished) override {
    Hud().EventCardUi->ShowEventCardSelection(cards, count, false, {}, std::move(finished));
  }
  // Uses the panel of OfferCards, but the choice is among the player's own cards: it gets the hand
  // as text and the hand's widgets too.
  void AskForCards(int count, std::function<void()> finished) override {
    Hud().EventCardUi->ShowEventCardSelection(Game().hand.Text(), count, true, Hand().Cards(), std::move(finished));
  }
  // The open panel is itself the state, so this holds for OfferCards and AskForCards alike until
  // the panel closes.
  bool IsChoosingCards() const override { return Hud().EventCardUi->Owner().IsActive(); }
  void OpenShop() override { Hud().shopUi->Show(); }
  void ShowEvent(const std::vector<Rec<RougeEvent>>& event) override { Hud().eventPanel->ShowEvent(event); }
  void OfferPools(const std::vector<int>& pools, std::function<void(int)> chosen,
                  std::function<void()> finished) override {
    Hud().stratagemChoosePanel->ShowBattleStratagemChoices(pools, std::move(chosen), std::move(finished));
  }
  void OfferTowerWays(bool canGoOn, bool canFight) override {
    OfferWay(*Hud().EndEvent_Huanjin, canGoOn);
    OfferWay(*Hud().StartBattle_Huanjin, canFight);
  }

  // The armies.
  void ShowTroopLevelTip(MyGrid& cell) override { Tips().ShowTroopLevelTip(cell); }
  void MoveTroopLevelTip(MyGrid& source, MyGrid& target) override { Tips().MoveTroopLevelTip(source, target); }
  void GiveHealthBar(StatusC& unit) override {
    Hud().CreateHpBar(unit, unit.isHero, unit.isBoss, unit.myTeam == BattleTeam::RedTeam);
    // The bar is made with the unit but stays hidden until ShowHealthBars opens those of all
    // listed units.
    if (unit.myProgress) unit.myProgress->Owner().SetActive(false);
  }
  void ShowHealthBars() override {
    for (const Ref<StatusC>& unit : Battle().ListedUnits()) {
      if (unit->myProgress) unit->myProgress->Owner().SetActive(true);
    }
  }
  void TakeHealthBar(StatusC& unit) override {
    // A unit may have no bar, and then there is nothing to destroy.
    if (unit.myProgress) Destroy(Ref(unit.myProgress->Owner()));
  }
  void ShowHeroPanel(StatusC& hero, Ref<HeroExp> experience) override {
    // The panel may still be inactive at this time, so hidden objects are searched as well.
    HealthBarCanvasC& panel = *Hud().HealthBarPanel->GetBelow<HealthBarCanvasC>(Hidden::Include);
    panel.stat = hero;
    panel.heroExp = experience;
    panel.InitHeroIcon();
  }
  void ShowBossPanel(const StatusC& boss) override {
    // Everything travels in one text, split by colons: id, icon, name, health, skills. Health
    // reads like 300/500. The order must stay in step with what SetBossHpData expects.
    Hud().SetBossHpData(fmt::format("{}:{}:{}:{}/{}:{}", boss.characterId, boss.iconStr, boss.characterName, boss.curHp,
                                    boss.totalHData.Hp, boss.skillWindow->mySkills));
  }
  void HideYear() override { TopBar().DayShow->Owner().SetActive(false); }
  void PreviewEnemies(const EnemyFormation& groups) override {
    // An empty formation means that there is nothing to preview, so it closes the window.
    groups.empty() ? Hud().enemyPreview->Hide() : Hud().enemyPreview->Show(groups);
  }
  void RegisterUnit(StatusC& unit) override { DamageMeter()->RegisterUnit(unit); }
  Ref<Object> PictureRoot() override { return Hud().canvas->Owner(); }

  // The tower.
  void ShowFloor(int floor) override {
    Hud().floorMap->Build();
    TopBar().UpdateHuanJinLevelShow(floor);
  }
  void ShowFloorMap(bool shown) override {
    Hud().floorMap->Owner().SetActive(shown);
    // Closed on both ways, so that no information from the map stays over the board, or the
    // reverse.
    HideInfoPanel();
  }
  void ClearFloorCell(int cell) override { Hud().floorMap->ClearCell(cell); }
  void ShowEncounter(bool shown) override { Hud().floorMap->ShowEncounter(shown); }
  void ShowFinds(int coins, int crystals) override { Hud().floorMap->ShowFinds(coins, crystals); }

  // The run.
  void ShowStartSplash() override { Hud().ShowStartSplash(); }
  void ShowTipStr(std::string_view text, float seconds) override { Tips().ShowTipStr(text, seconds); }
  void ShowGold(int gold) override {
    // The stones are refreshed along with the gold; no other method here does it.
    Hud().ShowNowStone();
    TopBar().UpdateGoldShow(gold);
  }
  void ShowControls(bool shown) override { Hud().ShowControls(shown); }
  void ShowPlayerUI() override { Hud().ShowPlayerUI(); }
  void ShowNowBoshu() override { Hud().ShowNowBoshu(); }
  void ShowLevelName() override { Hud().ShowLevelName(); }
  void ShowClock() override { Hud().ShowClock(); }
  void ShowBossHp(std::string_view text, float fill) override { Hud().ShowBossHp(text, fill); }
  void CloseBossHpShow() override { Hud().CloseBossHpShow(); }
  void RecordDamage(StatusC& attacker, int damage, DamageType kind) override {
    DamageMeter()->RecordDamage(attacker, damage, kind);
  }
  void RecordBearDamage(StatusC& unit, int damage) override { DamageMeter()->RecordBearDamage(unit, damage); }
  void ShowEventList(const std::vector<int>& eventIds) override { Hud().quickPanel->ShowEventList(eventIds); }
  // No value ends the countdown and hides it, while 0 is a value and is still shown. The text is
  // left alone when hidden, since it is set again before it counts.
  void ShowWinBack(std::optional<int> secondsLeft) override {
    Hud().winBackObj->SetActive(secondsLeft.has_value());
    if (secondsLeft) Hud().winBackTimeText->SetText(std::to_string(*secondsLeft));
  }
  void ShowResult() override { UIGameOverScreen::Instance->ShowResult(); }
};

// The class is visible only in this unit, so it is created by this name and used through
// LevelView.
const RegisterComponent<HudView> kRegistered("HudView");

}  // namespace
}  // namespace ember
