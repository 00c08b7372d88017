/*
 * Carries out the words of a written playthrough that concern a running level. Places such as a
 * board cell, a card in the hand, an offer or a stop on the floor are turned into points on the
 * screen, or compared with what is expected there. Other words start a level, fix the next deal,
 * play on, end the level or go home, with the plain LevelPlayer making the moves where a word has
 * to wait for progress. What does not fit ends in Fail, whose text says what was found instead.
 * IsLevelPlace must have accepted the words before the other place functions read them, since
 * those take the second word for granted.
 */
#include "tests/play/level_words.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/draw/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/sight.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/status.h"
#include "game/data/text_forms.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/floor_map.h"
#include "game/hud/hud_parts.h"
#include "game/hud/migong_ui.h"
#include "game/hud/result/game_over_screen.h"
#include "game/hud/shop_ui.h"
#include "game/hud/turn_card_ui.h"
#include "game/level/cards/board.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/sell_place.h"
#include "game/level/level_parts.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/level_player.h"

namespace ember {
namespace {

constexpr int kFramesToRead = 30;
constexpr int kMostPressesHome = 60;
constexpr float kLongestPhase = 600;
constexpr float kLongestLevel = 4 * 3600;

// "end" is missing here because NearestStop asks the floor for its end cell instead of searching
// by kind.
constexpr std::pair<std::string_view, GridType> kStops[] = {
    {"enemy", GridType::Enemy}, {"event", GridType::Event}, {"reward", GridType::Reward}, {"shop", GridType::Shop}};

// Gives a clear failure when a word is used outside a level, before Game() is touched.
GameManager& OpenLevel() {
  if (!GameManager::Instance) Fail("no level is running");
  return Game();
}

Vec2 OnScreen(Vec3 place) { return Camera::Main()->ToScreen(place); }

std::vector<Ref<CardItem>> OfferedCards() {
  const MiGongUI& hud = Hud();
  if (hud.EventCardUi->Owner().IsActiveInScene()) return hud.EventCardUi->Cards();
  // When neither the event cards nor the shop is open, the turn's cards are returned even if
  // hidden; PointOnWidget and SeeLevelPlace then report that.
  return hud.shopUi->Owner().IsActiveInScene() ? hud.shopUi->Cards() : hud.turnCardUI->Cards();
}

// Cards overlap and sink below the edge, so it is the middle of what would take a press.
Vec2 PointOnWidget(const Object& widget) {
  if (!widget.IsActiveInScene()) Fail("it is hidden");
  const Box box = SeenBox(widget).Within({Vec2(0), CanvasSize()});
  // Four points are tried at 60% of the height. On a box from 100 to 300 across they lie at 200,
  // 150, 120 and 250, and the first where the widget itself or something within it is on top wins.
  for (const float across : {0.5f, 0.25f, 0.1f, 0.75f}) {
    const Vec2 point = glm::mix(box.min, box.max, Vec2(across, 0.6f));
    if (const Ref<Object> hit = TopHitAt(point); hit && hit->IsWithin(widget)) return point;
  }
  const Ref<Object> cover = TopHitAt(box.Center());
  Fail("it is {}", box.IsEmpty() || !cover ? "out of reach" : "covered by " + cover->Path());
}

const Object& NthOf(const std::vector<Ref<CardItem>>& cards, const std::string& number) {
  // Numbers are written from 1. A written 0 becomes -1, which as size_t is huge and so fails the
  // check below.
  const size_t index = ParseInt(number) - 1;
  if (index >= cards.size()) Fail("there are {} cards", cards.size());
  return cards[index]->Owner();
}

const Object& NearestStop(const std::string& kind) {
  const HuanJinMap& map = *OpenLevel().huanJinMap;
  const auto* stop = std::ranges::find(kStops, kind, &std::pair<std::string_view, GridType>::first);
  std::optional<int> cell;
  if (kind == "end") cell = map.CurrentFloor().EndCell();
  if (stop != std::end(kStops)) cell = map.NearestGrid(stop->second);
  // An unknown kind and a kind that the floor has no more of both end here.
  if (!cell) Fail("the floor has no such cell");
  return Hud().floorMap->huanjinGrids.at(*cell)->Owner();
}

const Object& WidgetOf(WordArguments place) {
  OpenLevel();
  if (place[0] == "floor") return NearestStop(place[1]);
  return NthOf(place[0] == "card" ? Hand().Cards() : OfferedCards(), place[1]);
}

bool IsCell(WordArguments place) { return place[0] == "cell" || place[0] == "enemy"; }

MyGrid& CellOf(WordArguments place) {
  // "2,3" is x 2 and y 3. A missing second number makes at() throw instead of reading past the
  // end.
  const std::vector<int> numbers = ParseInts(place[1], ',');
  const Vec2 index(numbers.at(0), numbers.at(1));
  const GridSystem& board = *OpenLevel().gridSystem;
  const Ref<MyGrid> cell = place[0] == "cell" ? board.FindGridByIndex(index) : board.FindEnemyGridByIndex(index);
  if (!cell) Fail("there is no such cell");
  return *cell;
}

// A troop by the id of any of its forms.
void SeeOnCell(const MyGrid& cell, WordArguments wanted) {
  if (!cell.IsUnlocked()) Fail("it is locked");
  if (!cell.building && cell.Units.empty()) Fail("it is empty");
  // A building goes before units when a cell has both.
  const int id = cell.building ? cell.building->buildId : cell.Units.front()->characterId;
  // The amount means the level of a building, the number of soldiers in a troop, and else the
  // level of the cell.
  const int amount = cell.building       ? cell.building->CurLevel
                     : cell.HoldsTroop() ? std::ssize(cell.Units)
                                         : cell.Level();
  // Drops the hundreds digit: 1201 becomes 1 * 1000 + 1 = 1001, so both 1201 and 1001 are accepted
  // for that troop.
  const int baseId = cell.HoldsTroop() ? id / 1000 * 1000 + id % 100 : id;
  const bool isOther = !wanted.empty() && ParseInt(wanted[0]) != id && ParseInt(wanted[0]) != baseId;
  if (isOther || (wanted.size() > 1 && ParseInt(wanted[1]) != amount)) Fail("there stands {} {}", id, amount);
}

std::string UnitText(const StatusC& unit) {
  const BaseHData& total = unit.totalHData;
  std::string text =
      fmt::format("{} level {}: {}/{} hp, {:.1f} {} {:.1f}, range {:.2f}, every {:.3f} s;", unit.characterId,
                  unit.myLevel, unit.curHp, total.Hp, total.Atk, total.Def, total.Ap, total.AtkRange, total.AtkCd);
  for (const auto& [id, levels] : unit.skillWindow->mySkillDict) {
    // Skills without levels are left out, since the maximum of an empty range is undefined.
    if (!levels.empty()) text += fmt::format(" {}+{}", id, std::ranges::max(levels));
  }
  return text;
}

// A round is counted when the first two card phases end, and then with each fight.
int RoundOfNextDeal() {
  const int round = OpenLevel().Round();
  // During a battle the fight going on is still to be counted, hence one more than the present
  // round.
  if (!OpenLevel().IsInPhase(GamePhase::CardUsage)) return round + OpenLevel().IsInPhase(GamePhase::Battle);
  if (round > 0 && IsTower()) return round;
  const bool dealsBeforeFirstFight =
      OpenLevel().KindOfYear(1) == kShopYear || OpenLevel().KindOfYear(1) == kExpansionYear;
  // In round 1 the next deal is number 3 if the first year is neither a shop nor an expansion
  // year, and else 2. Outside round 1 it is simply the next: 4 gives 5.
  return round == 1 && !dealsBeforeFirstFight ? 3 : round + 1;
}

// What stands on the tower's floor.
std::string FloorText(const HuanJinMap& map) {
  std::string text = fmt::format("\nfloor {}:", map.CurLevel());
  for (const FloorCell& cell : map.CurrentFloor().cells) {
    const CellContent& content = cell.content;
    text += fmt::format(" {},{} {}{}{}", cell.Position.x, cell.Position.y, static_cast<int>(content.gridType),
                        content.EnemyTroopData, content.EventId);
  }
  return text;
}

}  // namespace

bool IsLevelPlace(WordArguments words) {
  if (words.size() == 1) return words[0] == "sell";
  return !words.empty() && (IsCell(words) || words[0] == "card" || words[0] == "offer" || words[0] == "floor");
}

Vec2 PointOfLevelPlace(WordArguments place) {
  if (place[0] == "sell") return OnScreen(OpenLevel().sellPlace->Middle());
  // A cell's point is taken from its position in the world without asking what covers it; a
  // widget's point is sure to hit it.
  return IsCell(place) ? OnScreen(CellOf(place).Owner().Position()) : PointOnWidget(WidgetOf(place));
}

void SeeLevelPlace(WordArguments words) {
  // The words behind the place are what is wanted there: first the id, then the amount, and both
  // may be left out.
  if (IsCell(words)) return SeeOnCell(CellOf(words), words.subspan(2));
  if (words[0] == "sell" ? !OpenLevel().sellPlace->CanSellCard() : !WidgetOf(words).IsActiveInScene())
    Fail("it is hidden");
  if (words[0] == "sell" || words.size() < 3) return;
  const CardItem& card = *WidgetOf(words).Get<CardItem>();
  // With "card 1 2001" the first card of the hand has to be 2001.
  if (card.CardId != ParseInt(words[2])) Fail("it is the card {}", card.CardId);
}

bool CanSeeLevelPlace(WordArguments words) {
  // Asked outside the try, so that a missing level remains a failure and is not taken for a hidden
  // place.
  OpenLevel();
  try {
    SeeLevelPlace(words);
    return true;
  } catch (const Failure&) {
    return false;
  }
}

bool WaitInLevel(WordArguments words) {
  // False means that the words are not a wait of this kind, while a wait that runs out of time
  // fails.
  if (words.size() != 2) return false;
  if (words[0] == "phase") {
    // Here frames merely pass and nobody plays, so the phase has to come by itself. The wait for a
    // floor below plays the level to get there.
    if (!RunUntil([&] { return PhaseName() == words[1]; }, kLongestPhase)) Fail("the phase is \"{}\"", PhaseName());
    PlayFrames(2);
    return true;
  }
  const std::optional<int> floor = words[0] == "floor" ? TryParseInt(words[1]) : std::nullopt;
  if (!floor) return false;
  // A later floor counts as well, in case the wanted one has already been passed.
  const auto stands = [&] { return OpenLevel().IsHuanJinMapVisible() && OpenLevel().huanJinMap->CurLevel() >= *floor; };
  // The end of the level also stops the wait; otherwise a lost run would be played on until the
  // time limit.
  LevelPlayer(PlayStyle::Plain).PlayUntil([&] { return stands() || HasLevelEnded(); }, kLongestLevel);
  if (HasLevelEnded()) Fail("the run has ended on floor {}", OpenLevel().huanJinMap->CurLevel());
  PlayFrames(2);
  return true;
}

// One line for the level, one for each cell and an indented one for each unit, so that SameBoard
// can name the first line that differs.
std::string BoardText() {
  std::string text = fmt::format("year {}, {} hearts, {} gold, hand {}", OpenLevel().RealRound(),
                                 OpenLevel().CurPlayerHp(), ThisRun().migongStone, Hand().GetHandCardInfoString());
  for (const Ref<MyGrid>& cell : OpenLevel().gridSystem->GetActiveGrids()) {
    text += fmt::format("\n{},{}", cell->index.x, cell->index.y);
    if (cell->building) text += fmt::format(" building {} level {}", cell->building->buildId, cell->building->CurLevel);
    if (cell->HoldsUnits()) text += fmt::format(" level {}, {} people", cell->Level(), cell->CurPeople);
    for (const Ref<StatusC>& unit : cell->Units) text += "\n  " + UnitText(*unit);
  }
  return IsTower() ? text + FloorText(*OpenLevel().huanJinMap) : text;
}

void SameBoard(Playthrough& play, WordArguments words) {
  if (words[0] != "board") Fail("it is written: same board");
  const std::vector<std::string> kept = Split(play.keptBoard, '\n'), now = Split(BoardText(), '\n');
  // If one text is the beginning of the other, the shorter side stands at its end and must not be
  // read; it is shown as empty.
  const auto [was, is] = std::ranges::mismatch(kept, now);
  if (kept != now) Fail("it was: {}\nit is:  {}", was == kept.end() ? "" : *was, is == now.end() ? "" : *is);
}

void StartLevelWord(Playthrough&, WordArguments words) {
  LevelWish level{ParseInt(words[0])};
  for (const std::string& word : words.subspan(1)) {
    if (word == "hard") {
      level.difficulty = 1;
    } else if (word == "saved") {
      level.continuesRun = true;
    } else {
      // Any other word is taken for the years, so a misspelt "hard" lands here too.
      level.years = word;
    }
  }
  StartLevel(level);
}

void Deal(Playthrough&, WordArguments cards) {
  const int next = RoundOfNextDeal();
  OpenLevel().UseTestCard = true;
  // The list has one entry a round. If the next deal is number 3, it gets three entries and the
  // cards go into the last.
  OpenLevel().CardSpawnStr.assign(next, "");
  OpenLevel().CardSpawnStr.back() = cards[0];
}

void PlayOn(Playthrough&, WordArguments words) {
  if (!words.empty() && words[0] != "end") Fail("it is written: play, or play end");
  // The view stays valid while the level moves on, because PhaseName hands out string literals.
  const std::string_view phase = PhaseName();
  // Without a word, any change of phase is enough, also to the empty name; with "end" only the end
  // of the level counts. The time limit differs accordingly.
  const auto isThere = [&] { return HasLevelEnded() || (words.empty() && PhaseName() != phase); };
  LevelPlayer(PlayStyle::Plain).PlayUntil(isThere, words.empty() ? kLongestPhase : kLongestLevel);
  PlayFrames(2);
}

void PlaceEvent(Playthrough&, WordArguments kind) {
  constexpr Vec3 kBesideHero{1.2f, 0, 0.4f};
  OpenLevel();
  if (!MiGongManager::IsRealTime() || !Battle().playerStatus) Fail("no hero stands on a real-time field");
  // The point merely tells the spawner where to put the event and is destroyed right after.
  const Ref<Object> point = Object::Make("EventPoint");
  point->SetPosition(Battle().playerStatus->Position() + kBesideHero);
  Map().SpawnEventOfKind(*point, EventKindNamed(kind[0]));
  Destroy(point);
  // A second word, whatever it says, also shows the ending of the event, so the event must have
  // been spawned first.
  if (kind.size() > 1) Master().ShowEndEvent(Map().onlyEventId, true);
  PlayFrames(2);
}

void EndLevel(Playthrough&, WordArguments outcome) {
  if (outcome[0] != "won" && outcome[0] != "lost") Fail("a level is won or lost");
  OpenLevel();
  Hand().Owner().SetActive(false);
  // Only a win in the normal mode goes by way of the story; a loss or another mode opens the
  // result screen directly.
  const bool hasStory = outcome[0] == "won" && PlayMode() == WanFaType::Normal;
  hasStory ? Master().ShowStoryOrResult() : UIGameOverScreen::Instance->EndShow(outcome[0] == "won");
  PlayFrames(3);
}

void GoHome(Playthrough&, WordArguments) { PressThroughResult(); }

void PressThroughResult() {
  const auto pressOn = [] {
    PlayFrames(kFramesToRead);
    // The order matters when several buttons can be seen: the first usable one is tapped, and the
    // return leaves the others for a later round.
    for (const char* button : {"LevelUpPanel/close_Button", "couniteBtn", "PassBtn", "giveUpObj"}) {
      if (CanSee(button) && WidgetNamed(button)->Get<Button>()->IsUsable()) return TapWidget(button);
    }
  };
  for (int presses = 0; GameManager::Instance && !IsScreenShown("LoadingPanel"); ++presses) {
    // Rounds without a button to press count too, so it gives up after 60 rounds of at least 30
    // frames, 1800 in all.
    if (presses == kMostPressesHome) Fail("no result leads home");
    pressOn();
  }
  // The loop may stop as soon as the loading screen appears, so the hall is there only once that
  // has gone.
  if (!RunUntil([] { return !IsScreenShown("LoadingPanel"); })) Fail("no hall has come");
  PlayFrames(2);
}

}  // namespace ember
