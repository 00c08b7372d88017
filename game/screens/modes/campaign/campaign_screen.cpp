// The campaign has three pages: the row of chapters, a chapter's levels on a map, and over that the panel of one level,
// from which it is started or swept. The screen keeps no records: it shows the player model, and energy is taken by the
// record service when it pays for a level.
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/object/copy.h"
#include "game/core/event_bodies.h"
#include "game/data/list_tools.h"
#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/level/runs/level_entry.h"
#include "game/player/energy_purchases.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/screens/modes/campaign/campaign_widgets.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// This is only the figure after the slash in the energy text; a level can be entered or swept from
// an energy of 1.
constexpr int kDailyEnergy = 6;
constexpr int kSweep = -1;          // the second number of the award request
constexpr int kSweepMissions = 29;  // their sub-type

// Each list opens a little before the place that the player has reached.
constexpr float kChaptersInList = 12;
constexpr float kChapterListLead = 0.1f;
constexpr float kLevelListLead = 0.05f;

// The numbers that arrive with OPEN_SHENYUAN_PLAYERGUIDE. Any other number matches no case and
// does nothing.
enum GuideStep { kGuideOpensChapter = 202, kGuideOpensLevel = 203, kGuideStartsLevel = 204 };

// Listeners that fit every chapter and level are bound once in OnInit. Those that carry a chapter
// or level id are set again each time its card or panel is filled, and read `nandutype` when
// pressed.
class ShenYuanView : public BaseUIView<ShenyuanPanelView> {
 public:
  void OnInit() override {
    BindButtons();
    BindGuankaScrollBackground();
    Reuse();
  }

  // The difficulty must be settled before showzhangjieinfo reads it. A chapter asked for from
  // outside opens in the normal campaign; without one the difficulty of the last visit stays.
  void OnShow() override {
    view.infotext->SetActive(false);
    CloseLevel();
    ShowChapterPage(false);
    view.kunnan_lock->SetActive(!IsHardCampaignOpen());
    if (openzhangjie != 0) {
      nandutype = CampaignDifficulty::Normal;
      view.putong_Toggle->SetSilently(true);
    }
    showzhangjieinfo();
    if (openzhangjie != 0) EnterZhangjie(openzhangjie, CampaignProgress::Of(nandutype));
    SHowResPanel();
  }

  // The event behind this can come while there is no view or no player data yet, hence the first
  // test. eneryPanduan tests the energy again when the button is pressed.
  void SHowResPanel() const {
    if (!SelfUIView || !Player().PlayerBaseData) return;
    const int energy = Player().PlayerBaseData->energy;
    view.energyText->SetText(Format("{0} / {1}", energy, kDailyEnergy));
    ShowPromise(view.SelectDifLevelPanel.EnterMigonBtn, energy >= 1);
  }

  // Step 202 shows chapter 1 with a default progress, whatever the player has reached. Step 203
  // turns to the level page without filling it, so the cards must have been filled by an earlier
  // EnterZhangjie.
  void newPlayerGuideSelectEvent(int step) {
    if (!SelfUIView) return;
    switch (step) {
      case kGuideOpensChapter: return EnterZhangjie(1, CampaignProgress());
      case kGuideOpensLevel: ShowChapterPage(true); return OpenSelectLevel(kFirstCampaignLevel);
      case kGuideStartsLevel: return StartGuidedLevel();
    }
  }

  int openzhangjie = 0;  // the chapter with which it opens; 0 for the list

 private:
  void BindButtons() {
    // One listener serves all three buttons: it opens the help when it is closed and closes it
    // when it is open.
    const auto flipHelp = [this] { view.infotext->SetActive(!view.infotext->IsActive()); };
    for (const Ref<Button>& button : {view.help_Button, view.helpMaskBtn, view.helpCloseBtn}) {
      SetListener(button, flipHelp);
    }
    const LevelDetail& detail = view.SelectDifLevelPanel;
    for (const Ref<Button>& button : {detail.CloseMapInfoBtn, detail.maskBtn}) {
      SetListener(button, [this] { CloseLevel(); });
    }
    SetListener(detail.BianduiBtn, [] { SendEvent(UINotifEnum::OPEN_FORMATION_PANEL, int{kMainFormation}); });
    SetListener(view.CloseBtn, [this] { GoBack(); });
    // A toggle also reports being switched off, so only the one that goes on may change the
    // difficulty.
    SetListener(view.putong_Toggle, [this](bool on) {
      if (on) SwitchTo(CampaignDifficulty::Normal);
    });
    SetListener(view.kunnan_Toggle, [this](bool on) {
      if (on) AskForHard();
    });
  }

  // The map lies outside the scroll view, and keeps its distance to the levels.
  void BindGuankaScrollBackground() {
    const Ref<Rect> map = view.bg_guanqia, levels = view.levelScroll->content;
    // Measured once, before any scrolling. With the map at 300 and the levels at 100 the distance
    // is 200, so levels scrolled to -50 put the map at 150.
    const float distance = map->AnchoredPosition().x - levels->AnchoredPosition().x;
    view.levelScroll->moved.Add(
        [=](Vec2) { map->SetAnchoredPosition({levels->AnchoredPosition().x + distance, map->AnchoredPosition().y}); });
  }

  void ShowChapterPage(bool shown) const { SetOpenOneAndCloseOneObj(view.LevelPart, shown, {view.zhangjiepart}); }
  void CloseLevel() const { view.SelectDifLevelPanel.self->SetActive(false); }

  // One press closes one layer: first the help, then the level page, and only from the chapter
  // list does it leave for the main panel.
  void GoBack() {
    if (view.infotext->IsActive()) return view.infotext->SetActive(false);
    if (view.LevelPart->IsActive()) return ShowChapterPage(false);
    Hide();
    SendEvent(UINotifEnum::OPEN_MAIN_PANEL);
  }

  void SwitchTo(CampaignDifficulty difficulty) {
    nandutype = difficulty;
    showzhangjieinfo();
  }

  // When refused, `nandutype` has not changed yet, so only the toggle has to go back.
  // BeginHardCampaign runs before SwitchTo, which reads the hard progress at once.
  void AskForHard() {
    if (!IsHardCampaignOpen()) {
      ShowTips(Format(Tables().GetLanguageByKey("LockLevel"), kChapterThatOpensHard));
      return view.putong_Toggle->Set(true);
    }
    BeginHardCampaign();
    SwitchTo(CampaignDifficulty::Hard);
  }

  // Cards are copied only while there are fewer than chapters, so a second call fills the old ones
  // again. The place in `zhangjieList` is the chapter less 1.
  void showzhangjieinfo() {
    const CampaignProgress progress = CampaignProgress::Of(nandutype);
    if (nandutype == CampaignDifficulty::Normal) LogMessage("当前关卡进度:{}", progress.nextLevel);
    const int chapters = Tables().GetMigongZhangjieCount();
    while (std::ssize(zhangjieList) < chapters) {
      zhangjieList.push_back(BindKeys<ChapterCard>(*Copy(*view.levelItem.self, {view.level_Content})));
    }
    SetChildActiveByNum(view.level_Content, chapters);
    for (int chapter = 1; chapter <= chapters; ++chapter) {
      const ChapterCard& card = zhangjieList[chapter - 1];
      ShowChapterCard(card, chapter, progress);
      SetListener(card.Enter_Button, [this, chapter] { EnterZhangjie(chapter, CampaignProgress::Of(nandutype)); });
    }
    // With chapter 4 reached this is 4 / 12 - 0.1, about 0.23.
    view.chapterScroll->SetRelativeX(static_cast<float>(progress.Chapter()) / kChaptersInList - kChapterListLead);
  }

  // The caller chooses the progress, because the guide shows the chapter with a default one.
  // Places count from 1 and cards from 0; a place without a row hides its card.
  void EnterZhangjie(int chapter, const CampaignProgress& progress) {
    ShowChapterPage(true);
    ShowChapterHeader(view.levelInfo, chapter, progress);
    for (int place = 1; place <= std::ssize(view.guankaList); ++place) {
      const Rec<Migong> level = Tables().GetMigongByCHapterId(chapter, place);
      const LevelCard& card = view.guankaList[place - 1];
      card.self->SetActive(static_cast<bool>(level));
      if (!level) continue;
      ShowLevelCard(card, *level, progress);
      // The id is copied, since `level` ends with this turn of the loop.
      SetListener(card.Enter_Button, [this, id = level->MiGongID] { OpenSelectLevel(id); });
    }
    // Without the cast the integer division would give 0 until the whole chapter is passed.
    const auto passed = static_cast<float>(progress.PassedLevelsOf(chapter));
    view.levelScroll->SetRelativeX(passed / kLevelsPerChapter - kLevelListLead);
  }

  // `levelId` must have a row. Both listeners are set anew for it, so the buttons act on the level
  // last opened.
  void OpenSelectLevel(int levelId) {
    const Rec<Migong> level = Tables().GetMigongDataById(levelId);
    const LevelDetail& detail = view.SelectDifLevelPanel;
    detail.self->SetActive(true);
    ShowLevelDetail(detail, *level, CampaignProgress::Of(nandutype));
    SetListener(detail.saodangBtn, [this, level] {
      if (eneryPanduan()) energyRequest_ = Sweep(level);
    });
    SetListener(detail.EnterMigonBtn, [this, levelId] {
      if (eneryPanduan()) SetBeginMigongData(levelId);
    });
  }

  // Whether there is energy for a level. If not, the player is offered some, or told why not.
  bool eneryPanduan() {
    // While a request runs, further presses are dropped. Otherwise two quick ones could count on
    // the same energy, and the second would replace the running task.
    if (energyRequest_ && !energyRequest_->IsDone()) return false;
    if (Player().PlayerBaseData->energy >= 1) return true;
    const int purchases = PurchasesToday();
    if (purchases >= kDailyEnergyPurchases) {
      Tell("Energy_Error");
      return false;
    }
    // At least one purchase is left here, so the number in the question is never 0.
    ShowNotice({.centent = Format(Tables().GetLanguageByKey("BuyEnery"), kDailyEnergyPurchases - purchases),
                .yes = [this] { energyRequest_ = BuyEnergy(); }});
    return false;
  }

  // The record is passed by value so that the coroutine's own frame holds it across the wait, even
  // if the button gets another listener meanwhile. When the request fails, no award is shown and
  // no mission counted.
  static Task<bool> Sweep(Rec<Migong> level) {
    // Read before the request, because the reply may raise the level in the model. With 7 before
    // and 8 after, the level-up panel opens; with 7 and 7 it does not.
    const int oldLevel = Player().PlayerBaseData->PlayerLevel;
    if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::PveTonguan, level->MiGongID, kSweep))
      co_return false;
    SendEvent(UINotifEnum::OPEN_AWARD_PANEL, RewardGroup(level->BossReward, kClearReward));
    const LevelUpInfo levels{oldLevel, Player().PlayerBaseData->PlayerLevel};
    if (levels.newlevel > oldLevel) SendEvent(UINotifEnum::OPEN_LEVELUP_PANEL, levels);
    Player().MissionListStr(kDailyMissions, kSweepMissions, 1, false);
    co_return true;
  }

  // The first level needs a main formation with somebody in it; without one the player is told and
  // stays on this screen.
  void StartGuidedLevel() {
    CloseLevel();
    const auto formation = ValueOrEmpty(Player().GetFormationDatasDict(), int{kMainFormation});
    if (!formation || formation->formation.empty()) return Tell("NoFormation_error");
    SetBeginMigongData(kFirstCampaignLevel);
  }

  // The panel's button and the guide both enter a level through here. The panel is closed too, so
  // that it does not stand open when the screen returns.
  void SetBeginMigongData(int levelId) {
    CloseLevel();
    Hide();
    EnterLevel({.mode = WanFaType::Normal, .levelId = levelId, .difficulty = static_cast<int>(nandutype)});
  }

  CampaignDifficulty nandutype = CampaignDifficulty::Normal;
  // One card for each chapter, in order; it grows and never shrinks.
  std::vector<ChapterCard> zhangjieList;
  // The last sweep or purchase. Until its reply the model's energy is out of date.
  std::optional<Task<bool>> energyRequest_;
};

// The last two events are heard whether or not the screen exists, so the methods they call test
// SelfUIView themselves.
struct ShenYuanViewModule : BaseUIModule<ShenYuanView> {
  ShenYuanViewModule() {
    OpenWith(UINotifEnum::OPEN_SHENYUAN_PANEL, selfView.openzhangjie,
             [] { Audio().Play("bgm_world_map", SoundLayer::BG); });
    On(UINotifEnum::UPDATE_MAIN_RES, [this] { selfView.SHowResPanel(); });
    On(UINotifEnum::OPEN_SHENYUAN_PLAYERGUIDE, [this](int step) { selfView.newPlayerGuideSelectEvent(step); });
  }
};

// Its constructor runs at program start, which is what makes the panel known under this name.
const RegisterScreen<ShenYuanViewModule> kRegistered("ShenyuanPanel");

}  // namespace
}  // namespace ember
