// The four daily events, each a poster from which its level starts, and the ranking of the mechanical one.
#include <array>

#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/troop_figure_display.h"
#include "game/level/runs/level_entry.h"
#include "game/level/runs/mode_rules.h"
#include "game/player/request_helpers.h"
#include "game/screens/modes/difficulty_stepper.h"
#include "game/screens/modes/events/daily_attempts.h"
#include "game/screens/modes/ranking.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// `name` is the stem of the poster's widget keys. The label for the attempts has a key of its own,
// as those do not follow one pattern.
struct DailyEvent {
  const char *name, *attemptsKey;
  int mode;
  int levelId;

  // Each mode in the table must have a counter in its rules, since `attempt` is read without a
  // test. Asking also renews the counters on a new day.
  int AttemptsLeft() const { return DailyAttemptsLeft(*RulesOfMode(mode).attempt); }
};
constexpr DailyEvent kEvents[] = {
    {"nianshou", "nianshoutiaozhannum", WanFaType::OnlyTroop, 901},  // the two harder levels follow it
    {"xueguai", "xueguaitiaozhannum", WanFaType::OnlyBoss, 931},
    {"shilaimu", "shilaimutiaozhannum", WanFaType::OnlyBossEquip, 941},
    {"jixie", "jixiezhannum", WanFaType::JiXieWuJing, 801},
};
constexpr const char* kDifficultyNames[] = {"普通", "困难", "史诗"};
constexpr float kTroopScale = 0.28f;

// True on Tuesday from 0:00 until 5:59.
bool IsMaintenanceNight() {
  constexpr int kTuesday = 2, kReopeningHour = 6;
  const Date now = Player().GetNowDateTime();
  return now.weekday == kTuesday && now.hour < kReopeningHour;
}

// Why he cannot enter it now: empty when he can.
std::string_view RefusalOf(const DailyEvent& event) {
  // The first reason that applies is the one the player reads, so maintenance goes before spent
  // attempts. A full bag only matters for the event with equipment.
  if (event.mode == WanFaType::JiXieWuJing && IsMaintenanceNight()) return "机械狂潮维护中";
  if (event.AttemptsLeft() <= 0) return kNoAttemptLeft;
  const bool isBagFull = Player().ReturePlayerItemList().size() >= kBagLimit;
  if (event.mode == WanFaType::OnlyBossEquip && isBagFull) return Tables().GetLanguageByKey("PackageFullError");
  return {};
}

// It has no Fields of its own, because its keys depend on the event; HuodongPanelView builds them.
struct Poster {
  Ref<Button> button;
  Ref<Label> attempts, title, story;
};

// List and prize are bound at ".", so their keys are looked up in the panel itself.
struct MachineRanking {
  Ref<Object> self;
  RankingList list;
  RankingPrize prize;

  void Fields(auto& v) {
    v(".", self);
    v(".", list);
    v(".", prize);
  }
};

struct HuodongPanelView {
  // posters[i] belongs to kEvents[i]; the order of that table is the only link between them.
  std::array<Poster, std::size(kEvents)> posters;
  DifficultyStepper stepper;
  Ref<Button> CloseBtn, paihangbBtn_Button;
  Ref<Label> wujiang_awardname, nianshou_award_Text;
  Ref<Image> hero_icon;
  Ref<Figure> troopFigure;
  MachineRanking phbpart;

  void Fields(auto& v) {
    for (size_t i = 0; i < posters.size(); ++i) {
      // A std::string, so that the suffixes can be added: "nianshou" gives "nianshou_Button".
      const std::string name = kEvents[i].name;
      v(name + "_Button", posters[i].button);
      v(name + "_Title", posters[i].title);
      v(name + "_Story", posters[i].story);
      v(kEvents[i].attemptsKey, posters[i].attempts);
    }
    v(".", stepper);
    EMBER_VISIT(v, CloseBtn, paihangbBtn_Button, wujiang_awardname, nianshou_award_Text, hero_icon, troopFigure,
                phbpart);
  }
};

class HuoDongView : public BaseUIView<HuodongPanelView> {
 public:
  void OnInit() override {
    for (size_t i = 0; i < view.posters.size(); ++i) {
      // Name and story come from the tables and do not change with the player, so they are set
      // just once. The troop event shows those of its easiest level.
      const Rec<Migong> level = Tables().GetMigongDataById(kEvents[i].levelId);
      view.posters[i].title->SetText(level->Name);
      view.posters[i].story->SetText(level->Story);
      SetListener(view.posters[i].button, [this, i] { Start(kEvents[i]); });
    }
    // This only asks for the ranking. The panel opens when HUODONG_PAIHANGBANG_SHOW arrives.
    SetListener(view.paihangbBtn_Button, [] { HighPlayerHelper::OnGetJiXieHighPlayerListAsync(); });
    SetListener(view.CloseBtn, [this] {
      Hide();
      SendEvent(UINotifEnum::OPEN_MAIN_PANEL);
    });
    ToShow();
  }

  // `troopid` is taken once here, so that the picture, the name and the level started later agree.
  // Each opening goes back to the lowest difficulty and closes the ranking.
  void OnShow() override {
    troopid = TroopOfTheDay();
    const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(troopid);
    view.hero_icon->SetSprite(Atlases().GetSprite(AtlasType::Budui, troop->Icon));
    view.wujiang_awardname->SetText(troop->Name);
    TroopFigureDisplayHelper::BindTroopFigureGraphic(view.troopFigure, troop, kTroopScale);
    ShowRes();
    ChooseDifficulty(1);
    view.phbpart.self->SetActive(false);
  }

  // Also called on every change of the player's resources, even without a view. The posters follow
  // the same RefusalOf that Start asks.
  void ShowRes() const {
    if (!SelfUIView) return;
    for (size_t i = 0; i < view.posters.size(); ++i) {
      view.posters[i].attempts->SetText(fmt::format("{}/{}", kEvents[i].AttemptsLeft(), kAttemptsOfAnEvent));
      ShowPromise(view.posters[i].button, RefusalOf(kEvents[i]).empty());
    }
  }

  void ShowPaihangBang() const {
    const Records<HighPlayerData> entries = Player().GetJiXieShouHuPlayerDataList();
    view.phbpart.self->SetActive(true);
    view.phbpart.prize.Show(entries.empty());
    view.phbpart.list.Show(entries);
  }

 private:
  // Showing the stepper again gives its buttons the neighbours of the new value. They are disabled
  // at 1 and 3, which keeps the index into the names within the table.
  void ChooseDifficulty(int difficulty) {
    nandu = difficulty;
    view.stepper.Show(kDifficultyNames[nandu - 1], nandu, 1, std::size(kDifficultyNames),
                      [this](int next) { ChooseDifficulty(next); });
    view.nianshou_award_Text->SetText(std::to_string(nandu));
  }

  void Start(const DailyEvent& event) {
    // Asked again at the press, because maintenance may have begun or a bag filled since the
    // posters were drawn.
    if (const std::string_view refusal = RefusalOf(event); !refusal.empty()) return ShowTips(refusal);
    LevelChoice choice{.mode = event.mode, .levelId = event.levelId};
    if (event.mode == WanFaType::OnlyTroop) {
      // The third difficulty gives 901 + 2 = 903. The other events have one level each and ignore
      // the stepper.
      choice.levelId += nandu - 1;
      choice.troopOfTheDay = troopid;
    }
    Hide();
    EnterLevel(choice);
  }

  int nandu = 1;    // of the troop challenge
  int troopid = 0;  // the troop that is shown, also when midnight has passed since
};

// The ranking is heard only while the screen is shown, so a late reply does not open it elsewhere.
// ShowRes tests for the view itself.
struct HuoDongViewModule : BaseUIModule<HuoDongView> {
  HuoDongViewModule() {
    On(UINotifEnum::OPEN_HUODONG_PANEL, [this] {
      Audio().Play("bgm_world_map", SoundLayer::BG);
      InstanceOrReuse();
    });
    WhileShown(UINotifEnum::HUODONG_PAIHANGBANG_SHOW, [this] { selfView.ShowPaihangBang(); });
    On(UINotifEnum::UPDATE_MAIN_RES, [this] { selfView.ShowRes(); });
  }
};

const RegisterScreen<HuoDongViewModule> kRegistered("HuodongPanel");

}  // namespace
}  // namespace ember
