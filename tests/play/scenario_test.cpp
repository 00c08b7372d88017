// A check that cannot fail would make every scenario worthless, so each is shown to fail here, and for its reason.
#include "tests/play/scenario.h"

#include <gmock/gmock.h>

#include <csignal>

#include "engine/app/application.h"
#include "engine/base/date.h"
#include "engine/base/files.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/draw/canvas_size.h"
#include "engine/object/types.h"
#include "engine/sound/source.h"
#include "engine/store/preferences.h"
#include "engine/store/template.h"
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/theme.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::HasSubstr;

// The game that the scenarios are played on. OnStart writes the date, a random number and the
// canvas width once, so these labels tell what a life was started with, while Step rewrites the
// gold from the preferences, where it outlives the process. Each button brings about one thing
// that a scenario must notice: a changed value, a quit, a warning, a crash or a sound.
class TinyGame : public Component {
 public:
  void OnStart() override {
    Show("Date", DateTimeText(LocalDate(Clock::CalendarSeconds())));
    Show("Luck", std::to_string(RandomInt(0, 1'000'000)));
    Show("Width", std::to_string(Round(CanvasSize().x)));
    On("Earn", [] { Preferences::SetInt("gold", Preferences::GetInt("gold") + 1500); });
    On("Quit", Application::Quit);
    On("Warn", [] { LogWarning("the well is dry"); });
    // SIGKILL cannot be caught, so the process dies without handing anything back.
    On("Crash", [] { std::raise(SIGKILL); });
    On("Sing", [this] { Sing(); });
  }
  void Step() override {
    Show("Gold", fmt::format("金币 {}", Preferences::GetInt("gold")));
    // Hidden for the first three seconds, so that "wait 2.5; see Late" fails and "until Late" has
    // something to wait for.
    Owner().FindBelow("Late")->SetActive(Clock::RealTime() > 3);
  }

 private:
  // The lookups are not checked: each name needs a node with a Label in kTinyGame, and for On one
  // with a Button.
  void Show(std::string_view name, std::string text) { Owner().FindBelow(name)->Get<Label>()->SetText(text); }
  void On(std::string_view name, std::function<void()> act) {
    Owner().FindBelow(name)->Get<Button>()->clicked.Add(act);
  }
  void Sing() {
    const Ref<SoundSource> source = Owner().Add<SoundSource>();
    // Half volume lets a scenario tell a right volume from a wrong one: 0.5 passes and 0.3 is
    // refused.
    source->SetVolume(0.5f);
    source->Play("bgm_world_map");
  }
};
const RegisterComponent<TinyGame> kRegistered("TinyGame");

// Twice stands in both columns to tell a bare name from a path. Veil and Slab lie over Shaded and
// Buried, while the cover on Rim is 100 by 60 on a button of 300 by 100, whose edge stays free to
// press. The texts of Heap are written as 丙, 乙, 甲 but placed to read 甲, 乙, 丙 from the top left,
// which shows that numbering goes by place; 丁 is inactive and must not count.
constexpr char kTinyGame[] = R"(
<scene name="Start"><canvas name="Canvas"><TinyGame/>
  <col name="Lower" holder="true" anchor="left">
    <text key="Gold"/><text key="Date"/><text key="Luck"/><text key="Width"/><text key="Late">迟到</text>
    <text key="Twice">下</text>
    <button key="Earn" style="main">领取</button><button key="Quit" size="60 60"/><button key="Warn" size="60 60"/>
    <button key="Crash" size="60 60"/><button key="Sing" size="60 60"/>
  </col>
  <col name="Upper" holder="true">
    <text key="Twice">上</text>
    <button key="Hidden" size="60 60" active="false"/><button key="Faded" size="60 60" alpha="0"/>
    <button key="Locked" size="60 60" interactable="false"/><button key="Far" size="60 60" anchor="top" pos="0 -900"/>
    <box><button key="Shaded" size="60 60"/><box name="Veil" size="80 80" color="00000080"/></box>
    <box><text key="Buried">埋</text><image name="Slab" size="80 80" color="000000"/></box>
    <box><button key="Rim" size="300 100"/><box size="100 60" color="000000"/></box>
    <toggle key="Tick" style="check"/><slider key="Slide" size="300 56" value="0.5"/><input key="Field" size="300 60"/>
    <box key="Heap" size="200 100">
      <text anchor="bottom left">丙</text><text anchor="top right">乙</text><text anchor="top left" pos="0 4">甲</text>
      <text active="false">丁</text>
    </box>
  </col>
</canvas></scene>)";

// What the scenario prints; it has failed just when that is not empty.
std::string Complaints(std::string_view scenario) {
  testing::internal::CaptureStdout();
  const bool well = PlayScenario("test", Replace(scenario, "; ", "\n"), DataFolder() / "pictures");
  const std::string printed = testing::internal::GetCapturedStdout();
  // The answer and the printout must agree, or a scenario could fail silently or complain and
  // pass.
  EXPECT_EQ(well, printed.empty()) << scenario << "\n" << printed;
  return printed;
}

struct Case {
  std::string_view given;
  std::string_view complaint;  // empty: it passes
};

// Any text contains the empty one, so the second expectation cannot prove silence; the first does.
void Check(const Case& row, const std::string& complaints) {
  EXPECT_EQ(complaints.empty(), row.complaint.empty()) << row.given << "\n" << complaints;
  EXPECT_THAT(complaints, HasSubstr(row.complaint)) << row.given;
}

void CheckScenarios(std::initializer_list<Case> rows) {
  AddTemplates(kTinyGame);
  for (const Case& row : rows) Check(row, Complaints(row.given));
}

// The bare Twice means the topmost, 上, and the path reaches 下. A # outside quotes starts a remark,
// while one inside them is text. A number is sought within the label, so 1500 matches "金币 1500",
// but a quoted text must match whole, with * for the rest.
TEST(Scenario, FindsWhatNamesMean) {
  CheckScenarios({
      {R"(new; see Twice "上" # the topmost; see Lower/Twice "下"; see Gold "金*"; gone Hidden; gone "丁")", ""},
      {R"(new; count Heap 3; see Heap[1] "甲"; see Heap[2] "乙"; see Upper/Heap[3] "丙"; gone Heap[4])", ""},
      {R"(new; tap Rim; tap "领取"; see Gold 1500; until Late; until gone Hidden; tap Sing; hear bgm_world_map 0.5)",
       ""},
      {R"(new; type Field "a #b"; state Field "a #b"; type Field ""; state Field "")", ""},
  });
}

// Rows give a piece of the complaint, so that a line failing for another reason does not pass.
// Gold is kept as 0, so gold+500 asks for 500 while Earn has made it 1500. "new; dance; wait"
// expects two complaints, since a failed line does not end the scenario. No file can be made below
// /dev/null, so storing that picture fails.
TEST(Scenario, EachCheckFailsWithWhatWasSeen) {
  CheckScenarios({
      {"new; ; tap Hidden", "test:3: tap Hidden\n    Hidden is hidden"},
      {"new; tap Locked", "switched off"},
      {"new; tap Far", "outside the canvas"},
      {"new; tap 2000 10", "outside the canvas"},
      {"new; tap Shaded", "covered by Canvas/Upper/box/Veil"},
      {"new; tap Gold", "takes no presses"},
      {"new; drag Shaded to Tick", "covered by"},
      {"new; type Tick 字", "takes no text"},
      {"new; key Any", "no such key"},
      {"new; see Faded", "faded out"},
      {"new; see Buried", "covered by Canvas/Upper/box/Slab"},
      {"new; see Upper/Gold", "there is no Upper/Gold"},
      {"new; wait 2.5; see Late", "hidden"},
      {R"(new; see Gold "金币")", "shows \"金币 0\""},
      {"new; keep gold Gold; tap Earn; see Gold gold+500", "\"金币 1500\", not 500"},
      {"new; see Gold silver", "nothing was kept as silver"},
      {"new; gone Earn", "can be seen"},
      {"new; gone Eran", "no template has Eran"},
      {"new; until Hidden", "hidden"},
      {"new; until gone Earn", "can be seen"},
      {"new; count Heap 4", "3 can be seen"},
      {"new; state Tick on", "it is off"},
      {"new; state Tick locked", "it is usable"},
      {"new; state Slide 0.45", "stands at 0.5"},
      {"new; state Field 字", "holds \"\""},
      {"new; hear bgm_world_map", "does not play"},
      {"new; tap Sing; hear bgm_world_map 0.3", "plays at 0.5"},
      {"new; picture /dev/null/a.png", "picture"},
      {"new; dance; wait", "no such word\ntest:3: wait\n    it takes 1"},
      {"see Gold; new", "no game is running"},
      {"size 1920; # new", "never starts"},
      {"screen Nowhere", "no such template"},
  });
}

// restart keeps the saved gold and new clears it: 1500 is kept, a second Earn makes 3000, which is
// gold+1500, and after new the label is back at gold-gold, 0. The calendar moves on by the wait of
// 60 seconds and a few more between lives, hence 09:01:*, but a time set within a life is where
// the next one begins, hence 23:30:00.
TEST(Scenario, LivesShareOnlyTheirDataAndWhatWasKept) {
  CheckScenarios({
      {"new; tap Earn; keep gold Gold; restart; tap Earn; see Gold gold+1500; new; see Gold gold-gold", ""},
      {"new; tap Earn; tap Quit; ended; start; see Gold 1500", ""},
      {R"(time 2026-12-26 09:00; new; wait 60; restart; see Date "2026/12/26 09:01:*")", ""},
      {R"(new; time 2027-01-02 23:30; tap Quit; until ended; start; see Date "2027/1/2 23:30:00")", ""},
      {"seed 7; new; keep luck Luck; seed 7; new; see Luck luck", ""},
      {"seed 7; new; keep luck Luck; seed 9; new; see Luck luck", "test:6:"},
      {"size 1920 2340; new; see Width 1920", "[2340] see Width 1920"},
      {"new; ended", "the game is running"},
      {"new; start", "still running"},
      {"new; tap Quit", "quit by itself"},
      {"new; tap Quit; see Gold; ended", "the game has quit"},
      {"new; tap Crash; see Gold", "tap Crash\n    the game has crashed"},
  });
}

// An announcement may come before the game starts and covers an entry that contains it. It is also
// a promise: if nothing of the kind was logged by the end, the last line fails.
TEST(Scenario, AWarningFailsItsLineUnlessAnnounced) {
  CheckScenarios({
      {"new; tap Warn; see Gold", "tap Warn\n    logged: the well is dry"},
      {R"(expect "is dry"; new; tap Warn; restart)", ""},
      {R"(new; expect "is wet"; tap Warn)", "logged: the well is dry"},
      {R"(new; expect "is dry")", "was to be logged"},
  });
}

TEST(Scenario, StoresAPictureOfEachWidthIfThereIsAFolder) {
  CheckScenarios({{"size 1920 2340; new; picture both.png", ""}, {"new; picture one.png", ""}});
  const auto folder = DataFolder() / "pictures";
  EXPECT_THAT(FilesBelow(folder, ".png"),
              testing::ElementsAre(folder / "both-1920.png", folder / "both-2340.png", folder / "one.png"));
  // The path that fails with a folder passes here, because without one nothing is stored.
  EXPECT_TRUE(PlayScenario("test", "new\npicture /dev/null/a.png", {}));
}

TEST(Scenario, PlaysTheExampleOnItsScreenAndTheme) {
  const auto example = [](const char* file) { return ReadFile(TestData() / "screen" / file).value(); };
  ReplaceTheme(example("theme.xml"));
  AddTemplates(example("note.xml"), "note.xml");
  EXPECT_EQ(Complaints(example("reading_a_note.play")), "");
}

TEST(Scenario, AFaultOfTheThemeFailsTheLineThatMeetsIt) {
  ReplaceTheme("<theme>\n<text name='light' size='large'/></theme>");
  AddTemplates("<screen name='Tried'><text>一</text></screen>");
  EXPECT_THAT(Complaints("screen Tried"), HasSubstr("logged: theme.xml:2: \"large\" is not a number"));
}

// Here given is markup, not a scenario, and each row's Tried must replace the one before.
void CheckScreens(std::initializer_list<Case> rows) {
  for (const Case& row : rows) {
    AddTemplates(fmt::format("<screen name='Tried'>{}</screen>", row.given));
    Check(row, Complaints("screen Tried; tidy"));
  }
}

// Several rows have a counterpart in RaisesNoFalseAlarm that marks the border: text drawn over
// Shade is checked, text beneath it is not; a bare button over the whole canvas leaves text in
// view, a picture does not; x3 is faulted where ×4 passes.
TEST(Tidy, FindsFlaws) {
  CheckScreens({
      {"<text size='60 -' lines='1'>一二三四五</text>", "is cut off"},
      {"<text size='60 30'>一二三四五</text>", "is cut off"},
      {"<box size='60 60' mask='true'><text wrap='false'>一二三四五</text></box>", "cut off by its mask"},
      {"<scroll size='200 200'><col><button size='260 60'/></col></scroll>", "cut off by its mask"},
      {"<scroll size='200 60'><box size='* 60'><text pos='0 30'>一</text></box></scroll>", "cut off by its mask"},
      {"<button style='main' size='90 60'>一二三四五六</button>", "一二三四五六"},
      {"<col style='window' size='300 100'><text>一</text><text>二</text><text>三</text></col>", "out of its frame"},
      {"<text anchor='right' pos='20 0'>一二</text>", "outside the canvas"},
      {"<button size='60 60' anchor='top' pos='0 -200'/>", "outside the canvas"},
      {"<box style='window' size='600 1000' pos='0 100'/>", "outside the canvas"},
      {"<text>一二三</text><text pos='40 10'>四五六</text>", "covered by Canvas/Tried/text \"四五六\""},
      {"<text>一二三四五六</text><image sprite='re_gold' size='48 48' pos='60 0'/>", "covered by Canvas/Tried/image"},
      {"<text>一二三</text><figure figure='yunlan' scale='0.5' pos='0 200'/>", "covered by Canvas/Tried/figure"},
      {"<button style='main' size='200 60'/><image color='000000' size='200 60' pos='100 0'/>", "covered by"},
      {"<button style='main' size='200 60'/><button size='200 60' pos='100 0'/>", "covered by"},
      {"<use part='Shade'/><text size='60 30'>一二三四五</text>", "is cut off"},
      {"<text size='60 30'>一二三四五</text><button size='* *'/>", "is cut off"},
      {"<text>一,二</text>", "half-width sign"},
      {"<text>提高5%.</text>", "half-width sign"},
      {"<text>一(二)</text>", "half-width brackets"},
      {"<text>士兵{4}</text>", "a brace"},
      {"<text>书 *1</text>", "no ×"},
      {"<text>x3</text>", "no ×"},
      {"<text>防御60.0</text>", "empty decimal"},
  });
}

// A column taller than its scroll area is no flaw, whereas a button 260 wide in an area of 200 is
// one. An input may hold more than it shows, and a faint image may lie over text.
TEST(Tidy, RaisesNoFalseAlarm) {
  CheckScreens({
      {"<text size='60 30'>一二三四五</text><use part='Shade'/><text>六</text>", ""},
      {"<text size='60 30'>一二三四五</text><image sprite='bg_dusk' size='* *'/>", ""},
      {"<text size='60 30' alpha='0'>一二三四五</text><text active='false'>六</text><text>七</text>", ""},
      {"<col><scroll size='200 90'><col><text>一</text><text>二</text><text>三</text><text>四</text></col></scroll>"
       "<button style='main'>五</button></col>",
       ""},
      {"<text>一</text><image sprite='frame3' size='96 96'/><image color='ffffff30' size='96 96'/>", ""},
      {"<button style='main'>一二三四<use part='Dot'/></button>", ""},
      {"<box><button style='row' size='* *'/><text>一</text></box>", ""},
      {"<use part='Window' title='一' size='600 400'/>", ""},
      {"<input size='120 60'>一二三四五六七八</input>", ""},
      {"<text>一</text><box name='TipsPanel' style='toast'>二</box>", ""},
      {"<text>一，二（三）×4 [1/3] 10.05 12:30 4.0 +1</text>", ""},
  });
}

}  // namespace
}  // namespace ember
