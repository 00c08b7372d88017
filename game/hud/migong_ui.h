// The hub of a level's HUD. Everybody reaches the widgets through its fields. It also shows the mode's clock
// (migong_ui_clock.cpp), bosses and banners (migong_ui_boss.cpp), and leads out of the floor or the level
// (migong_ui_leaving.cpp). Its widgets get ready when they are created, because the level's master starts before it.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/object/object.h"
#include "game/core/singletons.h"
#include "game/level/runs/migong_manager.h"

namespace ember {

class AutoSkill;
class BattleCardUI;
class Button;
class Canvas;
class EnemyPreview;
class EventPanel;
class FloorMap;
class Image;
class JinHuaUI;
class Label;
class MainGamePlane;
class MoreTroopUI;
class QuickEventPanel;
class Rect;
class ShopUi;
class Slider;
class StatusC;
class StratagemChoosePanel;
class TipUIPrefabs;
class TurnCardUI;
class WarStatueUI;

// "01:30", and beyond an hour "1:02:05".
std::string ClockText(int seconds);

class MiGongUI : public SingletonOne<MiGongUI> {
 public:
  static constexpr int kOrder = 20;  // after the level's master

  void ShowNowStone();
  // The level line: with the wave, or with the floor unless a boss is shown.
  void ShowNowBoshu();
  void ShowLevelName();
  void ShowClock();
  // What steers the hero, and in real time what stands beside the field.
  void ShowControls(bool shown);
  void ShowPlayerUI();
  // Each does nothing while the hero is dead.
  void OpenPowerUpShopUI();
  void OpenJinHuaUI();
  void OpenMoreTroopUI();

  // The level's banner or its boss's; then the master starts the fight.
  void ShowStartSplash();
  void ShowBossSplash(int bossId);
  void ToolLateClose(float seconds, Ref<Object> banner);
  // "id:icon:name:hit points:skill list".
  void SetBossHpData(std::string_view bossInfo);
  void ShowBossHp(std::string_view text, float fill);
  void CloseBossHpShow();
  void CreateHpBar(Ref<StatusC> unit, bool isHero, bool isBoss, bool isEnemy);
  void HideBattleHealthBars();

  void OpenPortalUI();
  void ClosePortalUI();
  void PortalOkBtn();
  void GiveUpClicked();
  void AgainClicked();
  // Says on a button that calls it what it does in the tower.
  static void NameAgainButton(const Button& button);
  // Says beside the ways out what they pay, where a run pays when it is given up. Else the note stays as it is.
  static void NoteWhatLeavingPays(Label& note, bool isLost);

  // The texts that a year's buildings let float over one thing stand one above the other.
  void ResetYearBuildingFloatTextStack() { yearBuildingFloatTextStack_.clear(); }
  Vec3 GetYearBuildingFloatTextPosition(Ref<Entity> target, Vec3 worldPosition);
  Vec3 GetYearBuildingFloatTextVelocity() const;

  void OnStart() override;
  void Step() override;

  EMBER_FIELDS(canvas, runWidgets, cardWidgets, realTimeWidgets, mobileControlCanvas, radarUIObj, HealthBarPanel,
               MainGamePlane_, battleCardUI, turnCardUI, EventCardUi, shopUi, eventPanel, stratagemChoosePanel,
               enemyPreview, autoSkill, TipUIPrefab, SellAera, vfxRoot, floorMap, StartBattle_Huanjin, EndEvent_Huanjin,
               topInfoPanel, levelNameText, levelStoneText, jishiObj, jishiText, bossEndHurtObj, bossHurtNumText,
               winBackObj, winBackTimeText, quickPanel, warStatueUI, jinHuaUI, moreTroopUI, portalUI, portalText,
               portalRewardTipText, winRewardItem, passTrans, BossUI, BossStart, BossStartName, BossStartTalk,
               BossImage, ShenYuanStart, ShenYuanNameText, healthBarRoot, HeroHpBarTemplate, BossHpBarTemplate,
               yearBuildingFloatTextOffset, yearBuildingFloatTextVerticalSpacing)

  Ref<Canvas> canvas;
  // Years and purse, which an attack in the arena does without; what else a level of cards shows; and the other levels.
  std::vector<Ref<Object>> runWidgets, cardWidgets, realTimeWidgets;

  // The card battle.
  Ref<MainGamePlane> MainGamePlane_;  // the top bar
  Ref<BattleCardUI> battleCardUI;     // the hand
  Ref<TurnCardUI> turnCardUI;         // the reward after a fight
  Ref<TurnCardUI> EventCardUi;        // an event's pick or discard
  Ref<ShopUi> shopUi;
  Ref<EventPanel> eventPanel;
  Ref<StratagemChoosePanel> stratagemChoosePanel;
  Ref<EnemyPreview> enemyPreview;
  Ref<AutoSkill> autoSkill;
  Ref<TipUIPrefabs> TipUIPrefab;  // the round tip
  Ref<Rect> SellAera;
  Ref<Object> vfxRoot;
  Ref<FloorMap> floorMap;  // the tower's, like these
  Ref<Button> StartBattle_Huanjin, EndEvent_Huanjin;

  Ref<Canvas> mobileControlCanvas;  // what steers the hero and his skills

  // Real time.
  Ref<Object> radarUIObj, HealthBarPanel;  // the minimap; the hero's panel
  Ref<Object> topInfoPanel;
  Ref<Label> levelNameText, levelStoneText;
  Ref<Object> jishiObj;  // the clock
  Ref<Label> jishiText;
  Ref<Object> bossEndHurtObj;
  Ref<Label> bossHurtNumText;
  Ref<Object> winBackObj;  // the countdown to the way back
  Ref<Label> winBackTimeText;
  Ref<QuickEventPanel> quickPanel;
  Ref<WarStatueUI> warStatueUI;
  Ref<JinHuaUI> jinHuaUI;
  Ref<MoreTroopUI> moreTroopUI;
  Ref<Object> portalUI;
  Ref<Label> portalText, portalRewardTipText;
  Ref<Object> winRewardItem, passTrans;  // a reward's row, and where its copies go

  // Bosses, banners and bars.
  Ref<Object> BossUI;  // has a BossHp
  Ref<Object> BossStart;
  Ref<Label> BossStartName, BossStartTalk;
  Ref<Image> BossImage;
  Ref<Object> ShenYuanStart;
  Ref<Label> ShenYuanNameText;
  Ref<Object> healthBarRoot;  // lies below all other widgets
  Ref<Slider> HeroHpBarTemplate, BossHpBarTemplate;
  Ref<Slider> heroProgressBar;  // may be none

  Vec2 yearBuildingFloatTextOffset{0};  // along the camera's right and up
  float yearBuildingFloatTextVerticalSpacing = 0.35f;

 private:
  void OnAwake() override;
  void WriteLevelLine(int difficulty, int number, std::string_view unit);
  void ShowBossPanel(bool shown);
  bool OpenRunPanel(Component& panel);
  void PlaceClock();
  Routine LateClose(float seconds, Ref<Object> banner);

  bool awaitsRealTimeFight_ = false;
  std::unordered_map<int, int> yearBuildingFloatTextStack_;  // by the id of the thing
};

}  // namespace ember
