/*
 * Carries out the lines of a scenario: PlayWord looks up the first word in a table, checks the
 * number of arguments and the state of the game, and calls the word's function with the rest. The
 * functions share the Playthrough, where settings wait for the next life of the game and kept
 * values wait for later checks. Words that begin a life all go through BeginLife, which applies
 * those settings. Any word fails by throwing, and `until` builds on that by repeating a check
 * until it no longer throws.
 */
#include "tests/play/words.h"

#include <algorithm>
#include <cstdio>

#include "engine/app/application.h"
#include "engine/base/date.h"
#include "engine/base/failure.h"
#include "engine/base/files.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/draw/canvas_size.h"
#include "engine/draw/picture.h"
#include "engine/sound/sound.h"
#include "engine/store/scenes.h"
#include "engine/store/template.h"
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"
#include "engine/ui/sight.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "game/core/build_settings.h"
#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/framework/scene_system.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/peer.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/level_words.h"
#include "tests/play/script.h"
#include "tests/play/tidy.h"

namespace ember {
namespace {

using Game = Playthrough::Game;
using enum ScenarioWord::Kind;

constexpr int kCanvasHeight = 1080;
constexpr int kZoneSeconds = 8 * 3600;
// With three frames between looks, `until` makes up to 1201 of them, the first at once.
constexpr int kLongestWaitFrames = 60 * 60;
constexpr int kFramesToPickUp = 15;
constexpr int kFramesBetweenLooks = 3;
constexpr float kNearEnough = 0.015f;  // of a volume, or of a slider's range

// Asks for the canvas of a window this wide and 1080 high; a width that does not come back
// unchanged is refused.
int CanvasWidth(std::string_view text) {
  const int width = ParseInt(text);
  if (CanvasFor({width, kCanvasHeight}).x != width) Fail("a canvas is 1920 to 2340 units wide");
  return width;
}

// Each pass takes its own width, and passes beyond the last width repeat it: `size 1920 2340`
// gives 1920 to pass 0 and 2340 to pass 1.
void SetSize(Playthrough& play, WordArguments widths) {
  play.width = CanvasWidth(widths[std::min(play.pass, widths.size() - 1)]);
}

void SetSeed(Playthrough& play, WordArguments words) { play.seed = ParseLong(words[0]); }

void SetTime(Playthrough& play, WordArguments words) {
  Date date;
  const std::string text = words[0] + " " + words[1];
  const int read = std::sscanf(text.c_str(), "%d-%d-%d %d:%d:%d", &date.year, &date.month, &date.day, &date.hour,
                               &date.minute, &date.second);
  // Five numbers are enough, as the seconds may be left out.
  if (read < 5) Fail("a time is written 2026-12-26 09:00");
  // Scenarios write the time of a zone eight hours ahead of UTC: 09:00 becomes 01:00 UTC of the
  // same day.
  play.calendar = UtcSeconds(date) - kZoneSeconds;
  play.isCalendarSet = true;
}

void Expect(Playthrough& play, WordArguments words) { play.announced.push_back({Unquoted(words[0])}); }

// Clock, seed and window size are set before the application begins, so that its start already
// runs under them. The game counts as running only once that has succeeded.
void BeginLife(Playthrough& play) {
  Clock::DriveByHand(play.calendar);
  // The next life must not repeat the draws of this one.
  SeedRandom(play.seed++);
  Application::SetWindowSize({play.width, kCanvasHeight});
  Application::Begin();
  play.game = Game::Running;
}

void BeginGame(Playthrough& play) {
  BeginLife(play);
  // Set before the scene opens, so that the start scene already finds it.
  TheBuildSettings().isNewGuide = play.isGuided;
  if (!OpenScene("Start")) Fail("there is no start scene");
  PlayFrames();
}

// The data folder is emptied before the game begins, so nothing of an earlier player is left.
// `restart` and `start` skip this step and thereby keep what was saved.
void New(Playthrough& play, WordArguments who) {
  const std::string kind = who.empty() ? "" : who[0];
  play.isGuided = kind == "guided";
  std::filesystem::remove_all(DataFolder());
  BeginGame(play);
  if (kind == "veteran") return LogInVeteran();
  if (!kind.empty() && !play.isGuided) Fail("there is no such player");
}

void Give(Playthrough&, WordArguments rewards) {
  GivePlayer(rewards[0]);
  PlayerHeroHelper::OnGetHeroListAsync();
  PlayerBuduiHelper::OnGetBuduiListAsync();
  // Lets the requests made above finish, so that the next word does not run ahead of them.
  FinishRequests();
}

// Bare `peer` only switches it on, `joined` also enters the arena, and `drilled` adds a board to
// that. `refuses` with a text just stores the refusal and switches nothing on; without a text it
// is an error.
void PeerWord(Playthrough&, WordArguments words) {
  const std::string how = words.empty() ? "" : words[0];
  if (how == "refuses" && words.size() == 2) {
    ThePeer().refusal = Unquoted(words[1]);
    return;
  }
  if (!how.empty() && how != "joined" && how != "drilled") Fail("the peer cannot do that");
  SwitchOnPeer();
  if (!how.empty()) JoinPeersArena();
  if (how == "drilled") GivePlayerABoard();
  PlayFrames();
}

void Restart(Playthrough& play, WordArguments) {
  // Must be read before BeginGame, which marks the game as running.
  const bool wasRunning = play.game == Game::Running;
  BeginGame(play);
  if (!wasRunning) Fail("no game was running");
}

// The counterpart of `restart`: this one demands that the previous life is over.
void StartAgain(Playthrough& play, WordArguments) {
  const bool wasRunning = play.game == Game::Running;
  BeginGame(play);
  if (wasRunning) Fail("the game was still running");
}

// Begins a life without the start scene, so the template stands alone on a canvas of its own.
void ShowScreen(Playthrough& play, WordArguments words) {
  BeginLife(play);
  const Template screen = FindTemplate(words[0]);
  if (!screen) Fail("there is no such template");
  Instantiate(screen, {.parent = MakeCanvas("Canvas", 0)})->SetActive(true);
  PlayFrames(2);
}

// A name, a place in a level, or two numbers.
Vec2 PointOf(WordArguments place, Vec2 (*ofName)(std::string_view)) {
  if (IsLevelPlace(place)) return PointOfLevelPlace(place);
  if (place.size() == 1) return ofName(place[0]);
  if (place.size() != 2) Fail("a place is a name or two numbers");
  const Vec2 point(ParseFloat(place[0]), ParseFloat(place[1]));
  if (!Box{Vec2(0), CanvasSize()}.Contains(point)) Fail("the point is outside the canvas");
  return point;
}

void Tap(Playthrough&, WordArguments place) { TapPoint(PointOf(place, PointToPress)); }

// The tutorial's opening takes the press in place of the widget that it shows.
void Follow(Playthrough&, WordArguments name) {
  const Box shown = UnmaskedBox(*SeeWidget(name[0]));
  const Ref<Object> hit = TopHitAt(shown.Center());
  // The topmost thing at the centre must be a button of the tutorial's own grid; a press that
  // would reach the widget itself does not count.
  const bool isOpening = hit && hit->Get<Button>() && hit->IsWithin(*WidgetNamed("PlayerGuidePanel/stepGrid"));
  // The corner is checked as well, since a hit at the centre alone would also pass for an opening
  // that leaves the widget's edge out.
  if (!isOpening || !SeenBox(*hit).Contains(shown.min)) Fail("the finger does not point at it");
  TapPoint(shown.Center());
}

// `to` parts the two places, each of which may have several words: `drag A to B` has three
// arguments, `drag 100 200 to 300 400` has five. A drag from a cell passes a pause of 15 frames
// for picking up.
void Drag(Playthrough&, WordArguments words) {
  const auto to = std::ranges::find(words, "to");
  if (to == words.end()) Fail("it is written: drag A to B");
  const Vec2 from = PointOf({words.begin(), to}, PointToPress);
  DragPointer(from, PointOf({to + 1, words.end()}, PointOfPlace), words[0] == "cell" ? kFramesToPickUp : 0);
}

void Type(Playthrough&, WordArguments words) { TypeInto(words[0], Unquoted(words[1])); }

void PressKey(Playthrough&, WordArguments words) {
  const std::optional<Key> key = KeyNamed(words[0]);
  if (!key) Fail("there is no such key");
  words.size() == 1 ? TapKey(*key) : HoldKey(*key, ParseFloat(words[1]));
}

// A std::any gives its value back only as the exact type it was stored with, so events that expect
// a special type come first. The rest go by how the word is written: quoted text, true or false,
// else a whole number. A level-up with a single number uses it for both fields.
std::any BodyOf(std::string_view event, WordArguments body) {
  if (body.empty()) return {};
  if (event == UINotifEnum::OPEN_COMMON_PANEL) return New(NoticeAction{.centent = Unquoted(body[0])});
  if (event == UINotifEnum::OPEN_LEVELUP_PANEL) return LevelUpInfo{ParseInt(body.front()), ParseInt(body.back())};
  if (event == UINotifEnum::PVP_FORMATION_SHOW) return int64_t{ParseInt(body[0])};
  if (event.ends_with("_GAME_FIGHT_EVENT")) return static_cast<MiGongEventType>(ParseInt(body[0]));
  if (IsQuoted(body[0])) return Unquoted(body[0]);
  if (body[0] == "true" || body[0] == "false") return body[0] == "true";
  return ParseInt(body[0]);
}

void Send(Playthrough&, WordArguments words) {
  // With a scene named, the scene is changed directly and no event is sent.
  if (words[0] == UINotifEnum::OPEN_LOADING_PANEL && words.size() > 1) {
    ChangeScene(Unquoted(words[1]));
  } else {
    Service<IUIModuleSystem>().DispatchEvent(words[0], BodyOf(words[0], words.subspan(1)));
  }
  PlayFrames(2);  // with that of the click which would have sent it, three
}

// Leaves `play.width` as it is, so the next life opens at the width of `size` again.
void Resize(Playthrough&, WordArguments width) {
  Application::SetWindowSize({CanvasWidth(width[0]), kCanvasHeight});
  PlayFrames();
}

// Seconds become the nearest whole number of frames.
void Wait(Playthrough&, WordArguments words) { PlayFrames(Round(ParseFloat(words[0]) / kFrameSeconds)); }

bool Takes(const ScenarioWord& word, size_t count) {
  return count >= word.leastArguments && count <= word.mostArguments;
}

void WaitUntil(Playthrough& play, WordArguments words) {
  if (WaitInLevel(words)) return;
  std::vector<std::string> check(words.begin(), words.end());
  const ScenarioWord* const word = FindScenarioWord(words[0]);
  // Whatever is not a check with a fitting number of arguments is read as something to see: `until
  // GoldText 500` becomes `see GoldText 500`, while `until gone GoldText` stays as it is.
  if (!word || word->kind != Check || !Takes(*word, words.size() - 1)) check.insert(check.begin(), "see");
  for (int frames = 0;; frames += kFramesBetweenLooks) {
    try {
      return PlayWord(play, check);
    } catch (const Failure&) {
      // The last failure is passed on, so the line reports why the check did not hold. After a
      // quit there is no point in waiting longer.
      if (frames >= kLongestWaitFrames || Application::IsQuitting()) throw;
    }
    PlayFrames(kFramesBetweenLooks);
  }
}

// A number is tried first, so a value kept under a name that reads as a number is never found. A
// minus in front is taken off and the rest looked up.
double ValueOf(const Playthrough& play, const std::string& term) {
  if (const std::optional<double> number = TryParseDouble(term)) return *number;
  if (term.starts_with('-')) return -ValueOf(play, term.substr(1));
  const auto kept = std::ranges::find(play.kept, term, &Playthrough::Kept::name);
  if (kept == play.kept.end()) Fail("nothing was kept as {}; a text stands in quotes", term);
  return kept->value;
}

// gold+500-price
double SumOf(const Playthrough& play, std::string_view terms) {
  double sum = 0;
  // Each minus becomes a plus with a negative term, so that splitting at the plus is enough. With
  // gold 1200 and price 300, the terms are 1200, 500 and -300, which make 1400. A leading minus
  // leaves an empty first term, which counts as 0. Kept names can therefore contain neither sign.
  for (const std::string& term : Split(Replace(terms, "-", "+-"), '+')) sum += term.empty() ? 0 : ValueOf(play, term);
  return sum;
}

// A quoted second word is compared as text, an unquoted one as a sum of numbers and kept values.
// Up to four arguments are let in by the table for places in a level; a widget takes two at most.
void See(Playthrough& play, WordArguments words) {
  if (IsLevelPlace(words)) return SeeLevelPlace(words);
  if (words.size() > 2) Fail("it takes a name and a text");
  SeeWidget(words[0]);
  if (words.size() == 1) return;
  if (IsQuoted(words[1])) return SeeText(words[0], Unquoted(words[1]));
  const double wanted = SumOf(play, words[1]);
  // The small slack absorbs rounding in sums of decimals.
  if (std::abs(ReadNumber(words[0]) - wanted) > 1e-4) Fail("it shows \"{}\", not {}", ReadText(words[0]), wanted);
}

void Gone(Playthrough&, WordArguments words) {
  if (IsLevelPlace(words)) {
    if (CanSeeLevelPlace(words)) Fail("it can be seen");
    return;
  }
  if (words.size() > 1) Fail("it takes one name");
  if (CanSee(words[0])) Fail("it can be seen: {}", WidgetNamed(words[0])->Path());
}

void Read(Playthrough&, WordArguments words) { fmt::print("{}: {}\n", words[0], ReadText(words[0])); }

void KeepValue(Playthrough& play, WordArguments words) {
  if (words.size() == 1) {
    if (words[0] != "board") Fail("it is written: keep gold GoldText, or keep board");
    play.keptBoard = BoardText();
    return;
  }
  // Goes in front, because the search takes the first match: keeping a name again hides its older
  // value.
  play.kept.insert(play.kept.begin(), {words[0], ReadNumber(words[1])});
}

// Children out of sight are not counted, and the wanted number may be a sum such as `before+1`.
void Count(Playthrough& play, WordArguments words) {
  const size_t seen = SeenChildren(*WidgetNamed(words[0])).size();
  if (seen != SumOf(play, words[1])) Fail("{} can be seen", seen);
}

void State(Playthrough&, WordArguments words) {
  const Ref<Control> control = SeeWidget(words[0])->GetBelow<Control>();
  if (!control) Fail("it has no state");
  const std::string wanted = Unquoted(words[1]);
  // Compared with its quotes still on, so that a quoted "locked" remains a text to look for in an
  // input field.
  if (words[1] == "locked" || words[1] == "usable") {
    if (control->IsUsable() != (wanted == "usable")) Fail("it is {}", control->IsUsable() ? "usable" : "locked");
  } else if (const Slider* slider = As<Slider>(*control)) {
    // A slider from 0 to 100 may be 1.5 off; one with whole numbers must match exactly.
    const float slack = slider->wholeNumbers ? 0 : kNearEnough * (slider->Max() - slider->Min());
    if (std::abs(slider->Value() - ParseFloat(wanted)) > slack) Fail("it stands at {}", slider->Value());
  } else if (const InputField* field = As<InputField>(*control)) {
    if (!MatchesPattern(field->Text(), wanted)) Fail("it holds \"{}\"", field->Text());
  } else {
    // A control that is not a toggle counts as on when it is usable.
    const bool on = As<Toggle>(*control) ? control->IsOn() : control->IsUsable();
    if (wanted != (on ? "on" : "off")) Fail("it is {}", on ? "on" : "off");
  }
}

void Ended(Playthrough& play, WordArguments) {
  if (!Application::IsQuitting()) Fail("the game is running");
  // Ends the application only while the game is still marked as running, so a second `ended` does
  // not end it twice.
  if (play.game == Game::Running) Application::End();
  play.game = Game::QuitAsExpected;
}

void Hear(Playthrough&, WordArguments words) {
  const std::optional<float> volume = HeardVolume(words[0]);
  // Gathered only for the message, to show what was playing instead.
  std::vector<std::string> others;
  for (const Sound& sound : Sounds()) others.push_back(sound.clip->name);
  if (!volume) Fail("it does not play; heard: {}", others.empty() ? "nothing" : Join(others, ", "));
  if (words.size() > 1 && std::abs(*volume - ParseFloat(words[1])) > kNearEnough) Fail("it plays at {}", *volume);
}

void Tidy(Playthrough&, WordArguments) {
  if (const std::vector<std::string> flaws = UntidyThings(); !flaws.empty()) Fail("{}", Join(flaws, "\n"));
}

void Picture(Playthrough& play, WordArguments words) {
  if (play.pictures.empty()) {
    TakePicture();  // what fails in drawing fails this line
    return;
  }
  std::filesystem::path file = play.pictures / Unquoted(words[0]);
  // Passes differ in width, so the width keeps them from overwriting each other: hall.png becomes
  // hall-2340.png.
  if (play.passes > 1) file.replace_filename(fmt::format("{}-{}.png", file.stem().string(), CanvasSize().x));
  SavePicture(file);
}

// clang-format off
constexpr ScenarioWord kWords[] = {
    {"size",    Setting, 1, 2, SetSize},
    {"seed",    Setting, 1, 1, SetSeed},
    {"time",    Setting, 2, 2, SetTime},
    {"expect",  Setting, 1, 1, Expect},
    {"new",     Start,   0, 1, New},
    {"restart", Start,   0, 0, Restart},
    {"start",   Start,   0, 0, StartAgain},
    {"screen",  Start,   1, 1, ShowScreen},
    {"tap",     Action,  1, 2, Tap},
    {"follow",  Action,  1, 1, Follow},
    {"drag",    Action,  3, 5, Drag},
    {"type",    Action,  2, 2, Type},
    {"key",     Action,  1, 2, PressKey},
    {"send",    Action,  1, 3, Send},
    {"give",    Action,  1, 1, Give},
    {"peer",    Action,  0, 2, PeerWord},
    {"wait",    Action,  1, 1, Wait},
    {"until",   Action,  1, 5, WaitUntil},
    {"resize",  Action,  1, 1, Resize},
    {"read",    Action,  1, 1, Read},
    {"keep",    Action,  1, 2, KeepValue},
    {"picture", Action,  1, 1, Picture},
    {"level",   Action,  1, 3, StartLevelWord},
    {"deal",    Action,  1, 1, Deal},
    {"play",    Action,  0, 1, PlayOn},
    {"event",   Action,  1, 2, PlaceEvent},
    {"end",     Action,  1, 1, EndLevel},
    {"home",    Action,  0, 0, GoHome},
    {"same",    Check,   1, 1, SameBoard},
    {"see",     Check,   1, 4, See},
    {"gone",    Check,   1, 4, Gone},
    {"count",   Check,   2, 2, Count},
    {"state",   Check,   2, 2, State},
    {"hear",    Check,   1, 2, Hear},
    {"tidy",    Check,   0, 0, Tidy},
    {"ended",   Check,   0, 0, Ended},
};
// clang-format on

}  // namespace

// The pointer leads into the constant table and stays valid for the whole run.
const ScenarioWord* FindScenarioWord(std::string_view name) {
  const auto word = std::ranges::find(kWords, name, &ScenarioWord::name);
  return word == std::end(kWords) ? nullptr : word;
}

void PlayWord(Playthrough& play, WordArguments line) {
  const ScenarioWord* const word = FindScenarioWord(line[0]);
  if (!word) Fail("there is no such word");
  // The functions read their arguments by index without checking, so the least number in a word's
  // row must cover what its function reads.
  if (!Takes(*word, line.size() - 1)) Fail("it takes {} to {} arguments", word->leastArguments, word->mostArguments);
  if (word->kind == Action || word->kind == Check) {
    if (play.game == Game::NotStarted) Fail("no game is running: begin with new or screen");
    // `ended` has to work after a quit, and so does `until`, which may be waiting for just that.
    // Settings and starts are not held up by the state of the game.
    if (Application::IsQuitting() && word->play != Ended && word->play != WaitUntil) Fail("the game has quit");
  }
  word->play(play, line.subspan(1));
}

}  // namespace ember
