// Top bar, meter, preview and boss, in a running card level.
#include <map>

#include "engine/base/random.h"
#include "engine/draw/canvas_size.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/sight.h"
#include "game/core/preference_keys.h"
#include "game/framework/atlas_controller.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/card_move.h"
#include "game/hud/comon_tip.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/hud/enemy_preview.h"
#include "game/hud/event_tip.h"
#include "game/hud/jie_suan_tonji.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/role_skill_panel_ui.h"
#include "game/hud/setting_panel_ui.h"
#include "game/hud/year_show_ui.h"
#include "game/level/cards/board_camera.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/game/support/peer.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/level_player.h"
#include "tests/play/level_words.h"
#include "tests/play/tidy.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The limit for a single PlayUntil, so that a condition which does not come true ends in a stop
// and not in an endless run.
constexpr float kLongestLevel = 1200;

using HudInLevel = AtTheBoard;

// Plays the level on with a new plain player for each call, so nothing that an earlier player
// remembered carries over between two waits.
void PlayUntil(const std::function<bool()>& condition) {
  LevelPlayer(PlayStyle::Plain).PlayUntil(condition, kLongestLevel);
}

// With an army that wins.
void SitDownStrong(const LevelWish& level) {
  // The army is chosen before the level starts, because the level is set up from what the player
  // brings.
  TakeArmy("101@50 1001@9 2001@9 6001@9");
  SitDown(level);
}

// Ten years make 19 items: year n stands at 2n - 2 and the odd items lie between two years. Year 5
// is therefore item 8, and the last year is item 18.
TEST_F(HudInLevel, TheStripKeepsTheRunningYearUnderItsDigit) {
  SitDown({.id = 16});
  const Object& items = TopBar().yearShowUi->content->Owner();
  ASSERT_EQ(items.ChildCount(), 19);
  const auto shows = [&](int item, std::string_view sprite) {
    return items.Child(item)->Get<Image>()->GetSprite() == Atlases().GetSprite(AtlasType::ShowYear, sprite);
  };
  // The years also run backwards, from 5 to 3, so a picture that was switched to its passed form
  // has to be switched back. Item 8 shows this: it changes only once the year is beyond 5.
  for (const int year : {2, 5, 3, 10}) {
    TopBar().UpdateDayShow(year);
    RunSeconds(0.4f);
    const Label& text = *TopBar().DayShow;
    const float digit = text.Owner().ToWorld(Vec3(text.BoxOfCharacter(1).Center(), 0)).x;
    EXPECT_NEAR(items.Child(2 * year - 2)->Position().x, digit, 1) << year;
    EXPECT_TRUE(shows(2 * year - 3, "tianshulianjie2"));
    EXPECT_TRUE(shows(8, year > 5 ? "shangdian2" : "shangdian"));
  }
  // A year past the last one has no item of its own; the final item then changes its picture and
  // stands at its normal size.
  TopBar().UpdateDayShow(11);
  EXPECT_TRUE(shows(18, "shengli2"));
  EXPECT_EQ(items.Child(18)->LocalScale(), Vec3(1));
}

// Speed two is chosen once, before the loop, so each phase also checks that the pauses before it
// have left the speed alone.
TEST_F(HudInLevel, APauseStopsEveryPhaseAndGivesSpeedTwoBack) {
  SitDownStrong({.years = "1|5|12|6|1"});
  TapWidget("Speed2");
  for (const std::string_view phase : {"card", "battle", "event", "expand", "reward", "plan"}) {
    SCOPED_TRACE(phase);
    PlayUntil([&] { return PhaseName() == phase; });
    RunFrames(2);
    TapWidget("ParuseGame_Btn");
    const std::string board = BoardText();
    const Vec3 hero = UnitOn(2, 2).Position();
    // Taps go along the top and the bottom of the screen, 100 apart, over whatever buttons and
    // cards lie there. Phase, board and the hero's place must then be what they were before, even
    // after four more seconds.
    for (float x = 60; x < CanvasSize().x; x += 100) {
      for (const float y : {100.f, 1024.f}) TapPoint({x, y});
    }
    RunSeconds(4);
    EXPECT_EQ(PhaseName(), phase);
    EXPECT_EQ(BoardText(), board);
    EXPECT_EQ(UnitOn(2, 2).Position(), hero);
    TapWidget("closeBtn");
    EXPECT_EQ(Clock::Scale(), 2);
  }
}

// Compares three accounts of the same army: the prepared groups, the plates of the preview and the
// units that really stand in the fight. Heads are summed by unit id, because several groups may
// have the same kind of unit.
TEST_F(HudInLevel, WhoIsShownIsWhoComes) {
  SitDown({.id = 26, .years = "1|1|1|51"});
  for (int year = 1; year <= 4; ++year) {
    RunSeconds(2.5f);
    TapWidget("SeeEnemyPreviewButton");
    RunSeconds(3);
    std::map<int, int> shown, come;
    for (const EnemyFormationGroup& group : Armies().preparedEnemyFormation) {
      // The row of a group counts from the bottom, so this order of the three roots must match
      // GridIndex.y.
      const Ref<Object> rows[] = {Hud().enemyPreview->BottomGridsRoot, Hud().enemyPreview->CenterGridsRoot,
                                  Hud().enemyPreview->TopGridsRoot};
      const auto plate = rows[group.GridIndex.y]->Child(group.GridIndex.x)->GetBelow<EnemyGridShow>();
      ASSERT_TRUE(plate);
      // A boss has its number hidden, yet the text is still read below, so it must hold the right
      // count even when nobody sees it.
      EXPECT_EQ(plate->UnitCount->Owner().IsActiveInScene(), !group.IsBoss);
      shown[group.UnitId] += ParseInt(plate->UnitCount->PlainText());
    }
    // The loop above finds a plate for each group; equal numbers show that no plate is left over
    // from an earlier year.
    EXPECT_EQ(Hud().enemyPreview->previewContent->GetAllBelow<EnemyGridShow>().size(),
              Armies().preparedEnemyFormation.size());
    BeginFight();
    for (const Ref<StatusC>& enemy : Battle().UnitsOf(BattleTeam::RedTeam)) ++come[enemy->characterId];
    EXPECT_EQ(come, shown) << year;
    EndFight();
    Hand().ShowBattleCard("1+1001|1+2001|1+6001");
    // After the fourth year there is nothing more to compare, so the level is not played on to
    // another card phase.
    if (year < 4) PlayUntil([] { return PhaseName() == "card"; });
  }
}

// The tag is fetched before the second card is laid, so the same object has to take on the new
// count, follow the troop to the other cell and be gone from the old one. Carrying a troop must
// not open the info panel either.
TEST_F(HudInLevel, ATagGoesWithItsTroop) {
  SitDown();
  Lay("1+1001", 1, 1);
  const Ref<TroopLevelTip> tag = Tips().GetTroopLevelTip(Cell(1, 1));
  Lay("1+1001", 1, 1);
  EXPECT_EQ(tag->UnitCount->PlainText(), std::to_string(Cell(1, 1).Units.size()));
  const std::string from[] = {"cell", "1,1"}, to[] = {"cell", "3,3"};
  DragPointer(PointOfLevelPlace(from), PointOfLevelPlace(to), 20);
  EXPECT_EQ(Tips().GetTroopLevelTip(Cell(3, 3)), tag);
  EXPECT_FALSE(Tips().GetTroopLevelTip(Cell(1, 1)));
  EXPECT_LT(glm::distance(Vec2(tag->Owner().Position()), PointOfLevelPlace(to)), 70);
  EXPECT_FALSE(CanSee("RoleSkillPanel"));
}

// Lays each passive skill from 101 to 143 on one hero, which fills the panel as far as it can go,
// and then looks for anything untidy. Each id in that range needs a row at level 1 in the tables,
// since the row is read without a check.
TEST_F(HudInLevel, TheInfoPanelHasRoomForAllThatAHeroLearns) {
  SitDown();
  for (int id = 101; id <= 143; ++id) {
    if (Tables().GetSkillsLvid(id, 1)->UseKind == Skills::kPassive) Lay(fmt::format("2+{}", id), 2, 2);
  }
  RoleSkillPanelUi::Instance->ShowForGrid(Ref(Cell(2, 2)));
  RunFrames(2);
  TapWidget("SkillBtn");
  EXPECT_THAT(UntidyThings(), IsEmpty());
}

// These three cards give the hero enough bonds to reach the row that is looked for. The same
// button opens and closes the meter, and half a second lets it finish moving before the row is
// looked for again.
TEST_F(HudInLevel, NoneOfManyBondsPeeksOutBelowTheMeter) {
  SitDown();
  for (const char* card : {"2+116", "2+109", "2+102"}) Lay(card, 2, 2);
  RunFrames(2);
  EXPECT_TRUE(CanSee("BondRows[6]"));
  TapWidget("DamageStatistics_Btn");
  RunSeconds(0.5f);
  EXPECT_FALSE(CanSee("BondRows[6]"));
  TapWidget("DamageStatistics_Btn");
  RunSeconds(0.5f);
  EXPECT_TRUE(CanSee("BondRows[6]"));
}

// Being chosen and being dragged exclude each other: a tap gives the first, a press that moves
// gives the second.
TEST_F(HudInLevel, ACardTellsHowItIsHeldAndTheCameraWhatItSees) {
  SitDown();
  const Object& card = Hand().Cards()[0]->Owner();
  const CardMove& move = *card.GetBelow<CardMove>();
  const Vec2 place = SeenBox(card).Center();
  TapPoint(place);
  EXPECT_TRUE(move.IsChoose() && !move.IsDragging());
  TapPoint(place);
  // Press and move are fed in separate frames, so that the card takes the press before it sees the
  // movement. The pointer is not released again, so the card is still held during the camera
  // checks.
  Feed({.kind = EventKind::PointerDown, .position = place});
  RunFrames();
  Feed({.kind = EventKind::PointerMove, .position = place + Vec2(0, 200)});
  RunFrames();
  EXPECT_TRUE(move.IsDragging() && !move.IsChoose());

  EXPECT_TRUE(ComonTip::IsInViewport(Cell(2, 2).Owner().Position()));
  EXPECT_FALSE(ComonTip::IsInViewport(Cell(2, 2).Owner().Position() + Vec3(100, 0, 0)));
  CameraManager& camera = *Game().cameraManager;
  camera.MoveToBattlePositionWithCallback();
  RunSeconds(camera.moveDuration + 0.1f);
  EXPECT_EQ(camera.Owner().Position(), camera.BattlePosition);
}

TEST_F(HudInLevel, TheCartIsFramedWhileACardIsCarriedOverTheBoard) {
  SitDown();
  PassYear();
  // Carries the first card 200 upwards, looks for the frame and lets go. The look has to come
  // before the release, which ends the carrying; the half second after it gives the card time to
  // settle before the next round.
  const auto isFramedWhileCarrying = [] {
    const Vec2 place = SeenBox(Hand().Cards()[0]->Owner()).Center();
    Feed({.kind = EventKind::PointerDown, .position = place});
    RunFrames();
    Feed({.kind = EventKind::PointerMove, .position = place + Vec2(0, 200)});
    RunFrames();
    const bool isFramed = CanSee("SellAera");
    Feed({.kind = EventKind::PointerUp, .position = place + Vec2(0, 200)});
    RunSeconds(0.5f);
    return isFramed;
  };
  EXPECT_TRUE(isFramedWhileCarrying());
  EXPECT_FALSE(CanSee("SellAera"));
  TapWidget("SeeEnemyPreviewButton");
  RunSeconds(3);
  // While the preview is open, the same movement must not bring up the frame, and closing the
  // preview must not bring it up late.
  EXPECT_FALSE(isFramedWhileCarrying());
  TapWidget("BackButton");
  RunSeconds(3);
  EXPECT_FALSE(CanSee("SellAera"));
}

// The volume is stored as 40 of 100 before the level starts. Switching off comes first in the
// loop, so the 0.4 at the end can only be right if silence has not overwritten the stored value.
TEST_F(HudInLevel, SoundsThatAreSwitchedOffComeBackAsLoudAsTheyWere) {
  Preferences::SetInt(PreferenceKey::kEffectsVolume, 40);
  SitDown();
  SettingPanelUI& panel = *SettingPanelUI::Instance;
  panel.OpenPanel();
  for (const bool on : {false, true}) {
    panel.SetEffectEnabled(on);
    panel.SetMusicEnabled(on);
    EXPECT_FLOAT_EQ(ListenerVolume(), on ? 0.4f : 0);
  }
}

// Writes each row as the unit's id and its amount, with "!" where the mark of the best is shown.
// Hidden rows are included, so a panel can be read without being open.
std::vector<std::string> RowsOf(const DamageRows& panel) {
  std::vector<std::string> rows;
  for (const auto& row : panel.DamageProgressRoot->GetAllBelow<DamageProgress>(Hidden::Include)) {
    rows.push_back(
        fmt::format("{} {}{}", row->data.CreatureId, row->AllDamage->PlainText(), row->MvpIcon->IsActive() ? "!" : ""));
  }
  return rows;
}

// Damage counts only between the begin and the end of a fight, so the first 500 each leave both
// rows at 0. The building that is laid beside the troop gets no row.
TEST_F(HudInLevel, TheMeterRanksAFightAndTheResultTheLevel) {
  SitDown();
  Lay("1+1001", 1, 1);
  Lay("3+1", 1, 2);
  DamageStatisticPanel& meter = *DamageMeter();
  const auto deal = [&](int hero, int troop) {
    meter.RecordDamage(UnitOn(2, 2), hero, DamageType::MagicDamage);
    meter.RecordDamage(UnitOn(1, 1), troop, DamageType::PhysicalDamage);
    RunFrames();
  };
  TapWidget("DamageStatistics_Btn");
  deal(500, 500);
  EXPECT_THAT(RowsOf(meter), ElementsAre("101 0", "1001 0"));
  meter.BeginBattleStatistics();
  deal(100, 300);
  meter.RecordBearDamage(UnitOn(2, 2), 40);
  meter.EndBattleStatistics();
  EXPECT_THAT(RowsOf(meter), ElementsAre("1001 300", "101 100"));
  meter.BeginBattleStatistics();
  // Both have 50, and the troop stays ahead because it led the fight before with 300 to 100.
  deal(50, 50);
  EXPECT_THAT(RowsOf(meter), ElementsAre("1001 50", "101 50")) << "a tie follows the last ranking";
  // Now the hero has 250 in this fight and 350 with the 100 from the first; the troop has 300 + 50
  // = 350. The second fight is not ended, so the result must count a running fight too.
  deal(200, 0);

  meter.RecordFarmAddTroop(4);
  meter.RecordTreasuryAddGold(9);
  JIeSuanTonji& result = *FindComponent<JIeSuanTonji>(Hidden::Include);
  result.Show();
  EXPECT_THAT(RowsOf(result), ElementsAre("101 350!", "1001 350"));
  // Both the farm's troops and the treasury's gold are recorded, but with only a farm on the board
  // only its line appears.
  ASSERT_EQ(result.TonJiContent->ChildCount(), 1);
  EXPECT_EQ(result.TonJiContent->Child(0)->Get<Label>()->PlainText(), "农场增加士兵4");
  // The same rows now show the damage that was borne: 40 for the hero, none for the troop, and no
  // mark for the best.
  result.BearTongjiTongji();
  EXPECT_THAT(RowsOf(result), ElementsAre("101 40", "1001 0"));
  meter.ResetWholeBattleStatistics();
  result.Show();
  EXPECT_THAT(RowsOf(result), ElementsAre("101 0", "1001 0"));
}

// The phase begins before all units are there, so the end of the spawning is awaited as well. The
// phase is asked first, and the battle's own state is read only while it runs.
bool IsFighting() { return PhaseName() == "battle" && Game().PhaseOf<BattlePhase>().isFinishSpawn; }

// Both bosses have the same id, so they are told apart by their address. The reference to the
// first is taken at the start and stays with it when the panel moves on to the second.
TEST_F(HudInLevel, OfTwoBossesThePanelShowsOneAndThenTheOther) {
  SitDownStrong({.years = "1|1"});
  for (const int id : {3007, 3007}) Armies().AddNextEnemyBossRule(id, 50);
  PlayUntil(IsFighting);
  StatusC& shown = *Battle().shownBoss;
  const UnitList enemies = Battle().allRightUnits;
  StatusC& other = **std::ranges::find_if(enemies, [&](auto unit) { return unit->isBoss && unit.Get() != &shown; });
  const auto seeHealthOf = [](const StatusC& boss) {
    SeeText("BOSShp_text", fmt::format("{}/{}", boss.curHp, boss.totalHData.Hp));
  };
  // The damage makes the two health texts differ, so the panel cannot pass by showing the wrong
  // boss.
  other.ReduceHp(100);
  seeHealthOf(shown);
  shown.Death();
  seeHealthOf(other);
  RunFrames();
  EXPECT_TRUE(other.myProgress->Owner().IsActiveInScene());
  other.Death();
  EXPECT_FALSE(CanSee("BossUI"));
}

TEST_F(HudInLevel, NothingOfATowersBossIsLeftInTheNextFight) {
  TakeArmy("101@50 1001@9 2001@9 6001@9");
  StartLevel({.id = 201});
  Battle().showsPictures = false;
  // The condition is tested only while a fight is running, with all units in place. After a fight
  // is ended, the wait for another phase keeps the loop from taking the same fight for the next
  // one.
  const auto winEveryFightUntil = [&](const std::function<bool()>& condition) {
    for (PlayUntil(IsFighting); !condition(); PlayUntil(IsFighting)) {
      EndFight();
      PlayUntil([] { return PhaseName() != "battle"; });
    }
  };
  winEveryFightUntil([] { return CanSee("BossUI"); });
  // The reference is kept across the fights, so that the end of the test can tell whether the bar
  // itself was destroyed and not merely hidden.
  const Ref<Slider> bar = Battle().shownBoss->myProgress;
  EXPECT_TRUE(bar);
  // Reading the skills stops the clock, so they have to be closed again before the fight can go on
  // to its end.
  TapWidget("ShowSkill");
  EXPECT_EQ(Clock::Scale(), 0);
  EXPECT_THAT(SeenChildren(*WidgetNamed("BossSkillRows")), testing::Not(IsEmpty()));
  TapWidget("CloseShow");
  EndFight();
  PlayUntil([] { return Game().IsHuanJinMapVisible(); });
  RunSeconds(3);
  SeeText("DayShow", "第*层");
  // An event may have promised one more.
  winEveryFightUntil(
      [] { return std::ranges::none_of(Armies().preparedEnemyFormation, &EnemyFormationGroup::IsBoss); });
  EXPECT_FALSE(bar);
  for (const char* gone : {"BossUI", "YearShow", "topInfoPanel"}) EXPECT_FALSE(CanSee(gone)) << gone;
}

// Skill 522 is listed at level 1 and at level 3, and 609 once. That makes two rows, and the one
// for 522 must give the text of level 3.
TEST_F(HudInLevel, ABossTellsEachSkillOnceAndAsStrongAsItIs) {
  SitDown();
  Hud().SetBossHpData("2209:f_tree_Lv2:撑天老木:9/9:522+1|609+1|522+3");
  RunFrames(2);
  TapWidget("ShowSkill");
  EXPECT_THAT(SeenChildren(*WidgetNamed("BossSkillRows")), testing::SizeIs(2));
  SeeText("BossSkillRows[1]/Detail", Tables().GetSkillsLvid(522, 3)->Detail);
}

// Up to the last second of a fight against a weak neighbour.
void ReachLastSecondOfArena() {
  // The peer, the arena, the board and the defender must all be in place before the level starts.
  // A failed ASSERT in here leaves only this function, and the calling test runs on.
  SwitchOnPeer();
  JoinPeersArena();
  GivePlayerABoard();
  Preferences::SetText(PreferenceKey::kArenaDefender, std::to_string(kWeakNeighbour));
  ThisRun().GoToPvpBattle({.Formation3 = ThePeer().armies[kWeakNeighbour]->formation3}, 10);
  StartLevel({.id = 999});
  SeeText("jishiText", "01:30");
  // The clock starts at 90 and is seen to reach 89, so it is known to run before it is set to its
  // last second.
  ASSERT_TRUE(RunUntil([] { return Master().clock.secondIndex == 89; }, 30));
  Master().clock.secondIndex = 1;
}

// One second is left, so 1.1 seconds must be enough for the end; the two seconds after that let
// the panel appear.
TEST_F(HudInLevel, TheArenaIsLostWhenItsClockRunsOut) {
  ReachLastSecondOfArena();
  ASSERT_TRUE(RunUntil(HasLevelEnded, 1.1f));
  RunSeconds(2);
  EXPECT_TRUE(CanSee("LosePanel"));
}

// The fight is won half a second before the clock runs out. The two seconds that follow go past
// that moment, and the loss must not replace the win.
TEST_F(HudInLevel, AnArenaWonInItsLastSecondIsWon) {
  ReachLastSecondOfArena();
  RunSeconds(0.5f);
  EndFight();
  ASSERT_TRUE(RunUntil(HasLevelEnded));
  RunSeconds(2);
  EXPECT_TRUE(CanSee("WinPanel"));
}

// The callback comes exactly once, when the time is up: not yet at 2.9 seconds, but at 3.1.
TEST_F(HudInLevel, TheEventTipEndsOnTime) {
  SitDown();
  EventTip& tip = *Tips().eventTip;
  int calls = 0;
  tip.ShowEventTip("题", "文", 3, [&] { ++calls; });
  RunSeconds(2.9f);
  EXPECT_TRUE(CanSee("eventTip"));
  EXPECT_EQ(calls, 0);
  RunSeconds(0.2f);
  EXPECT_FALSE(CanSee("eventTip"));
  EXPECT_EQ(calls, 1);
  tip.ShowTip("题", "文", 1, 1, 2, [&] { ++calls; });
  // The pulse takes the place of the tip that is still running, whose callback must then stay away
  // even after twelve seconds. HideTip has a callback of its own, which comes when its animation
  // has ended.
  tip.PlayInfinitePulse();
  RunSeconds(12);
  EXPECT_EQ(calls, 1) << "what is broken off does not call back";
  tip.HideTip([&] { ++calls; });
  RunSeconds(tip.animDuration + 0.1f);
  EXPECT_EQ(calls, 2);
}

// Anywhere but on the ways out of the level.
void PressAtRandom(Dice& dice) {
  const auto anywhere = [&] { return Vec2(dice.Float(0, CanvasSize().x), dice.Float(0, CanvasSize().y)); };
  const auto buttons = FindComponents<Button>();
  // The upper end of Int has to be exclusive, as the index into the buttons below needs it. So one
  // press in three aims at a button, and with no buttons on the screen no index is drawn at all.
  const bool aims = !buttons.empty() && dice.Int(0, 3) == 0;
  const Vec2 point = aims ? SeenBox(buttons[dice.Int(0, buttons.size())]->Owner()).Center() : anywhere();
  // A paused level is set going again instead of being pressed, which keeps the presses off the
  // pause panel. The point is drawn before this, so the dice move on in either case.
  if (TopBar().IsPaused()) return TopBar().StartGame();
  dice.Int(0, 3) == 0 ? DragPointer(point, anywhere(), dice.Int(0, 20)) : TapPoint(point);
}

// The dice have a fixed seed, so that a failure can be repeated. The test passes by coming to an
// end: whatever the presses have done, each phase must still lead to another or to the end of the
// level.
TEST_F(HudInLevel, PressesAtRandomLeaveALevelThatCanBeFinished) {
  SitDownStrong({.id = 16, .years = "1|5|11|12|6|5|51"});
  Dice dice(7);
  while (!HasLevelEnded()) {
    const std::string_view phase = PhaseName();
    for (int press = 0; press < (IsLongRun() ? 400 : 40) && PhaseName() == phase; ++press) PressAtRandom(dice);
    // Panels that the presses may have opened are closed and a pause is lifted, since either could
    // keep the player below from going on.
    for (const char* close : {"continueBtn", "CloseShow"}) {
      if (CanSee(close)) TapWidget(close);
    }
    TopBar().StartGame();
    PlayUntil([&] { return PhaseName() != phase || HasLevelEnded(); });
  }
}

}  // namespace
}  // namespace ember
