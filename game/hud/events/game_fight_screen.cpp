// The run event screen lies over a level in real time: buttons at the right edge, the hero's bonds at the left, and the
// visit button, which opens the panel of the map event at which he stands. It outlives the level.
#include <algorithm>

#include "engine/input/input.h"
#include "engine/object/types.h"
#include "engine/store/preferences.h"
#include "engine/ui/rect.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/core/build_settings.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/events/army_panels.h"
#include "game/hud/events/run_bag.h"
#include "game/hud/events/run_info.h"
#include "game/hud/events/skill_panel.h"
#include "game/hud/hud_parts.h"
#include "game/hud/migong_ui.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"

namespace ember {
namespace {

using namespace UIToolsHelper;
using namespace UINotifEnum;

constexpr size_t kMostBonds = 10;
constexpr size_t kMembersThatRank = 4;  // more do not move a bond further up
constexpr int kMostWavesAtATime = 3;
constexpr float kVisitAboveSkills = 204, kVisitBelowWindow = 72;
constexpr int kFloorOfAutoMove = 2;

// Floors count from zero: migongFloor 0 and 1 are locked and 2 opens it, which is the third floor
// that the tip in ClickAutoMove names. Other levels are not locked.
bool IsAutoMoveLocked() {
  return ThisRun().migongId == kFirstCampaignLevel && ThisRun().migongFloor < kFloorOfAutoMove;
}
bool PrefersAutoMove() { return Preferences::GetInt(PreferenceKey::kHeroMovesByHimself) != 0; }

// On the screen's root.
class RunKeys : public Component {
 public:
  // The screen outlives the level, so the keys are dropped while no MiGongManager exists. OnInit
  // has to set pressed before the first key arrives, because calling an empty std::function
  // throws.
  void Step() override {
    for (const Key key : {Key::E, Key::K, Key::Q, Key::R}) {
      if (Input::KeyPressed(key) && MiGongManager::Instance) pressed(key);
    }
  }

  std::function<void(Key)> pressed;
};
const RegisterComponent<RunKeys> kKeysRegistered("RunKeys");

struct GiveUpPanel : RunPanel {
  void Fill() override {
    SetGoActive(Chonglai_Button, PlayMode() != WanFaType::PvpZhanGuo);
    SetGoActive(exit_Button, IsTower());
    MiGongUI::NoteWhatLeavingPays(*leavingNote, false);
    CloseAnd(resumeBtn, [] {});
    CloseAnd(fangqi_Button, [] { Master().GiveUpLevel(); });
    CloseAnd(exit_Button, [] { Master().ExitLevel(); });
    CloseAnd(Chonglai_Button, [] {
      SendEvent(CLOSE_GAME_FIGHT_PANEL);
      Master().RestartLevel();
    });
  }

  // The stage closes first, which clears its open panel and brings the battle UI back, and the
  // choice runs after that. A plain function pointer is enough, since the choices capture nothing;
  // it is copied into the listener.
  static void CloseAnd(Ref<Button> button, void (*then)()) {
    SetListener(button, [then] {
      Stage().Close();
      then();
    });
  }

  void Fields(auto& v) {
    RunPanel::Fields(v);
    EMBER_VISIT(v, resumeBtn, Chonglai_Button, fangqi_Button, exit_Button, leavingNote);
  }

  Ref<Button> resumeBtn, Chonglai_Button, fangqi_Button, exit_Button;
  Ref<Label> leavingNote;
};

// Stands between the closing story that brings a follower and the result.
struct FollowerPanel : RunPanel {
  // followerId has to be set before the stage opens the panel, because Open calls Fill, and it
  // must name a row of the table, as the result is dereferenced at once. The skill is shown at
  // level 1.
  void Fill() override {
    const Entourage& follower = *Tables().GetEntourage(followerId);
    const Skills& skill = *Tables().GetSkillsLvid(follower.BuffByLevel, 1);
    name_Text->SetText(follower.Name);
    camp_Text->SetText(follower.Camp);
    des_Text->SetText(follower.Story);
    skill_icon->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill.Icon));
    Skillname_Text->SetText(fmt::format("{} LV.{}", skill.Name, skill.Level));
    skill_Text->SetText(skill.Detail);
    suicongGO->SetData(FindFigure(follower.Icon));
    Audio().Play(follower.Icon, SoundLayer::UI);
  }

  // Clear instead of Close: Close would call OpenBattleUI and set the run going again just before
  // it ends.
  void OnCloseButton() override {
    Stage().Clear();
    Master().EndLevel(true);
  }

  void Fields(auto& v) {
    // The base Fields is left out, since this template's close button goes by the key
    // queding_Button instead of CloseBtn.
    v(".", root);
    v("queding_Button", CloseBtn);
    EMBER_VISIT(v, name_Text, camp_Text, des_Text, skill_icon, Skillname_Text, skill_Text, suicongGO);
  }

  Ref<Label> name_Text, camp_Text, des_Text, Skillname_Text, skill_Text;
  Ref<Image> skill_icon;
  Ref<Figure> suicongGO;
  int followerId = 0;
};

struct BondMark {
  Ref<Image> bg_icon_Image, exp_Image;
  Ref<Label> nownum_Text, shangxianNum_Text;

  EMBER_FIELDS(bg_icon_Image, exp_Image, nownum_Text, shangxianNum_Text)
};

struct GameFightPanelView {
  Ref<Button> Zidongbtn_Button, kauijinbtn_Button, infobtn_Button, equip_Button, Fangqibtn_Button, fangwen_Button;
  Ref<Label> kuaijin_Text_Text, fangwen_Text;
  Ref<Object> controls;  // the buttons at the right and the bonds
  Ref<Object> zidongOn_Image, Left_Skillzhuhe_grid, zuheitem, steam_E, steam_k, steam_R, steam_Q;

  SkillShopPanel StudySkill;
  SkillLearnShop bianshenSkill;
  SkillUpgradePanel StudyUp;
  BlessingPanel Treatmentsk, Timebacksk;
  TroopPurchasePanel BuyTroopSK;
  TroopDuelPanel SpecialPkSK;
  MirrorDuelPanel HeroPkSk;
  RevivalPanel FuHuoGodSK;
  RunBag beibaopart;
  RunInfo infopart;
  GiveUpPanel giveupPanel;
  FollowerPanel GetSuicongPart;

  EMBER_FIELDS(Zidongbtn_Button, kauijinbtn_Button, infobtn_Button, equip_Button, Fangqibtn_Button, fangwen_Button,
               kuaijin_Text_Text, fangwen_Text, controls, zidongOn_Image, Left_Skillzhuhe_grid, zuheitem, steam_E,
               steam_k, steam_R, steam_Q, StudySkill, bianshenSkill, StudyUp, Treatmentsk, Timebacksk, BuyTroopSK,
               SpecialPkSK, HeroPkSk, FuHuoGodSK, beibaopart, infopart, giveupPanel, GetSuicongPart)
};

void OpenPortal(MiGongUI& hud) {
  // playerStatus can be null, and a dead hero may not travel. The battle UI is closed here because
  // a HUD panel does not pass through PanelStage::Open, which does it for the panels of this
  // screen.
  if (!Battle().playerStatus || Battle().playerStatus->isDead) return;
  Master().CloseBattleUI();
  hud.OpenPortalUI();
}

class GameFightView : public BaseUIView<GameFightPanelView> {
 public:
  void OnInit() override {
    SelfUIView->Owner().Get<RunKeys>()->pressed = [this](Key key) { AnjianGongneng(key); };
    SetListener(view.fangwen_Button, [this] { ClickFangwenBtn(); });
    SetListener(view.infobtn_Button, [this] { Stage().Toggle(view.infopart); });
    SetListener(view.equip_Button, [this] { Stage().Toggle(view.beibaopart); });
    SetListener(view.Fangqibtn_Button, [this] { Stage().Toggle(view.giveupPanel); });
    SetListener(view.Zidongbtn_Button, [this] { ClickAutoMove(); });
    // Steps through 1, 2 and 3 and round again: 1 % 3 + 1 is 2, 2 gives 3, and 3 % 3 + 1 is 1.
    SetListener(view.kauijinbtn_Button, [this] { ShowWaves(Master().RefreshGuaiwu % kMostWavesAtATime + 1); });
    ToShow();
  }

  void OnShow() override {
    // The first time the template may arrive after the level has ended.
    if (!MiGongManager::Instance || Master().HasEnded()) return Hide();
    // Clear, not Close, because a panel left from the last run must vanish without resuming
    // anything. It also forgets which music was heard.
    Stage().Clear();
    view.FuHuoGodSK.fuhuoTroop.clear();
    for (const Ref<Object>& letter : {view.steam_E, view.steam_k, view.steam_R, view.steam_Q}) {
      letter->SetActive(IsSteam());
    }
    SetGoActive(view.kauijinbtn_Button, PlayMode() == WanFaType::WuJing);
    ShowWaves(Master().RefreshGuaiwu);
    // The stored preference may be on while the first campaign level still locks it; in normal
    // mode the mark stays off there.
    view.zidongOn_Image->SetActive(PrefersAutoMove() && !(PlayMode() == WanFaType::Normal && IsAutoMoveLocked()));
    ShowControls(true);
    ShowVisitButton(false);
    ShowJinengZhuheInUI();
  }

  // They give way to a panel. The visit button sinks below its window, and says so if it would close it.
  void ShowControls(bool shown) const {
    view.controls->SetActive(shown);
    view.fangwen_Button->Owner().Get<Rect>()->SetAnchoredPosition({0, shown ? kVisitAboveSkills : kVisitBelowWindow});
    // The wording comes from the stage, so the stage must already have noted the change: Open and
    // Close both set open_ before they touch the battle UI.
    view.fangwen_Text->SetText(Stage().IsVisiting() ? "收起" : "拜访");
  }

  void ShowVisitButton(bool shown) const { SetGoActive(view.fangwen_Button, shown); }
  void ShowZidongBtn() const { view.zidongOn_Image->SetActive(PrefersAutoMove()); }

  // The fullest first.
  void ShowJinengZhuheInUI() const {
    std::vector<std::pair<int, size_t>> bonds;
    for (const auto& [id, members] : Master().GetHeroFetterSkill()) {
      if (!members.empty()) bonds.emplace_back(id, members.size());
    }
    // Counts above four rank as four, and the stable sort keeps such ties in the order in which
    // they came: 2, 4 and 6 members become 4, 6, 2. The mark still shows the true count. The list
    // is cut after sorting, so that the bonds dropped are the least full.
    std::ranges::stable_sort(bonds, std::greater(), [](auto bond) { return std::min(bond.second, kMembersThatRank); });
    if (bonds.size() > kMostBonds) bonds.resize(kMostBonds);
    ShowCopies(*view.zuheitem, view.Left_Skillzhuhe_grid, bonds, [](Object& copy, auto held) {
      const SkillGroup& bond = *Tables().GetSkillGroupData(held.first);
      const auto mark = BindKeys<BondMark>(copy);
      mark.bg_icon_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, bond.Icon));
      mark.nownum_Text->SetText(std::to_string(held.second));
      mark.shangxianNum_Text->SetText(fmt::format("/{}", bond.SkillNum));
      // The cast comes before the division to keep the fraction: 2 members of 4 fill the ring to
      // 0.5 and not to 0.
      mark.exp_Image->SetFill(static_cast<float>(held.second) / bond.SkillNum);
    });
    // The skill panel lists bond counts as well, so an update that comes while it is open has to
    // reach it from here.
    if (Stage().IsOpen(view.StudySkill)) view.StudySkill.ShowJinengZhuheInStudySkill();
  }

  // A kind has a panel here, or one in the HUD, or none.
  void ClickFangwenBtn() {
    using enum MiGongEventType;
    using enum EventMusic;
    // Kinds that share a panel are told apart by the kind that Toggle stores in it. A kind may
    // have just one row: a second would toggle the panel again in the same click and close it.
    // BoxSkill and the three skill shops share one music group, so what was heard at one is not
    // repeated at another until a close button ends it.
    const std::tuple<MiGongEventType, VisitPanel&, EventMusic> own[] = {
        {BoxSkill, view.StudySkill, SkillShops},      {SkillShop, view.StudySkill, SkillShops},
        {MoreSkillShop, view.StudySkill, SkillShops}, {BianHuaShop, view.bianshenSkill, SkillShops},
        {ForgetSkill, view.StudySkill, EveryTime},    {SkillUpShop, view.StudyUp, Upgrade},
        {AllRecover, view.Treatmentsk, EveryTime},    {SingleRecover, view.Treatmentsk, EveryTime},
        {MpRecover, view.Treatmentsk, EveryTime},     {TimeBack, view.Timebacksk, EveryTime},
        {BuyTroop, view.BuyTroopSK, Purchase},        {FuHuoGod, view.FuHuoGodSK, Revival},
        {SpecialPk, view.SpecialPkSK, EveryTime},     {MirrorPk, view.HeroPkSk, EveryTime},
    };
    const std::pair<MiGongEventType, std::function<void(MiGongUI&)>> ofHud[] = {
        {JinHuaShenDian, &MiGongUI::OpenJinHuaUI},
        {PowerUpShop, &MiGongUI::OpenPowerUpShopUI},
        {MoreTroop, &MiGongUI::OpenMoreTroopUI},
        {Portal, OpenPortal},
    };
    // Asked before the loops, because opening a panel makes the stage no longer free. A click that
    // closes a panel skips this.
    if (Stage().IsFree()) Factory().ChangeToUseAi();  // a hero who has waited here fights again afterwards
    for (const auto& [kind, panel, music] : own) {
      if (kind == EventType) Stage().Toggle(panel, kind, music);
    }
    for (const auto& [kind, open] : ofHud) {
      // These open only from a free stage and have no toggle, so a second click does not close
      // them as it does the panels above.
      if (kind == EventType && Stage().IsFree()) open(Hud());
    }
  }

  MiGongEventType EventType{};  // of the event that was reported last

 private:
  void AnjianGongneng(Key key) {
    // The visible button tells that the hero stands at an event, as EventType keeps its last value
    // after he leaves. For K and Q the stage itself decides whether a panel may open.
    if (key == Key::E && view.fangwen_Button->Owner().IsActive()) ClickFangwenBtn();
    if (key == Key::K) Stage().Toggle(view.infopart);
    if (key == Key::Q) Stage().Toggle(view.giveupPanel);
    if (key == Key::R) SwitchAutoMove();
  }

  void ClickAutoMove() const {
    if (IsAutoMoveLocked()) return ShowTips("第三层开启");
    SwitchAutoMove();
    if (PrefersAutoMove()) ShowVisitButton(false);
  }

  void SwitchAutoMove() const {
    // The battle's flag takes the new value first and is then stored as 0 or 1. ShowZidongBtn
    // reads the preference back, so it has to come last.
    Battle().isPlayerAiMove = !PrefersAutoMove();
    Preferences::SetInt(PreferenceKey::kHeroMovesByHimself, Battle().isPlayerAiMove);
    ShowZidongBtn();
  }

  void ShowWaves(int atATime) const {
    Master().RefreshGuaiwu = atATime;
    view.kuaijin_Text_Text->SetText(std::to_string(atATime));
  }
};

struct GameFightViewModule : BaseUIModule<GameFightView> {
  GameFightViewModule() {
    On(OPEN_GAME_FIGHT_EVENT, [this](MiGongEventType kind) {
      selfView.EventType = kind;
      selfView.ShowVisitButton(true);
    });
    On(QUICK_GAME_FIGHT_EVENT, [this](MiGongEventType kind) {
      // The kind is noted even while the screen is not active, but a panel opens only on an active
      // one.
      selfView.EventType = kind;
      if (IsActive()) selfView.ClickFangwenBtn();
    });
    WhileShown(CLOSE_GAME_SMALL, [this](bool withVisitButton) {
      selfView.ShowControls(false);
      if (withVisitButton) selfView.ShowVisitButton(false);
    });
    // A card level has not opened the screen.
    On(SHOW_GAME_FIGHT_GET_SUICONG, [this](int followerId) {
      // The id goes in before Open, whose Fill reads it. Open is used instead of Toggle, since the
      // stage is not free once the battle is over. The screen may have hidden itself again in
      // OnShow, hence the test of IsActive.
      InstanceOrReuse([this, followerId] {
        selfView.view.GetSuicongPart.followerId = followerId;
        if (IsActive()) Stage().Open(selfView.view.GetSuicongPart);
      });
    });
    WhileShown(OPEN_GAME_SMALL, [this] { selfView.ShowControls(true); });
    WhileShown(LEAVE_GAME_FIGHT_EVENT, [this] { selfView.ShowVisitButton(false); });
    WhileShown(UPDATE_GAME_FIGHT_SKILLGROUP, [this] { selfView.ShowJinengZhuheInUI(); });
    WhileShown(SHOW_GAME_FIGHT_ZI_DONG_BTN, [this] { selfView.ShowZidongBtn(); });
  }
};

const RegisterScreen<GameFightViewModule> kRegistered("GameFightPanel");

}  // namespace
}  // namespace ember
