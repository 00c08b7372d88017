/*
 * Builds objects from XML prefabs, scenes and parts given as text, and checks the trees, keys,
 * references, log lines and callbacks that come of it. Wick is the probe: the candle element
 * attaches it, markup fills its fields, and its callbacks write to the shared event list. Outline
 * and KeysOf reduce a result to one string, so that many cases fit in a table. Instantiate gives
 * its object at once, while the asset and scene loads need frames to run before anything arrives.
 * A LogCatcher must stand before the call whose faults it is to collect.
 */
#include "engine/store/template.h"

#include <gmock/gmock.h>

#include "engine/object/key_list.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "engine/store/assets.h"
#include "engine/store/element.h"
#include "engine/store/scenes.h"
#include "engine/time/clock.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Component callbacks and load callbacks write to this one list, so a test can check their order
// against each other.
std::vector<std::string> events;

// The fields cover several kinds of value that markup can fill: a number, a string, references to
// an object and to a component, and a template. Creation records the whole path, which proves that
// names and parents are set by then. Destruction records the bare name.
struct Wick : Component {
  void OnCreated() override { events.push_back("+" + Owner().Path()); }
  void OnDestroyed() override { events.push_back("-" + Owner().Name()); }

  int length = 1;
  std::string caption;
  Ref<Object> target;
  Ref<Wick> next;
  Template spark = nullptr;

  EMBER_FIELDS(length, caption, target, next, spark)
};
const RegisterComponent<Wick> kWick("Wick");

// Being a KeyList itself, it is found by Get<KeyList>() and spares its object a second list.
struct Shelf : KeyList {};
const RegisterComponent<Shelf> kShelf("Shelf");

// The text becomes the caption and "tall" sets the length. With tray="true" the nested elements
// land in a new child named Tray instead of directly under the candle, so paths to them gain a
// step: Arm/Tray/Tip.
const RegisterElement kCandle("candle", [](Element& element) {
  Wick& wick = element.Owner().Attach<Wick>();
  wick.caption = element.Text();
  element.Read("tall", wick.length);
  if (element.Value("tray", false)) element.PutChildrenInto(*Object::Make("Tray", element.Owner()));
});

// The names of a tree, with captions: a(b c:caption).
std::string Outline(const Object& object) {
  // Works depth first. An object without a Wick, or with an empty caption, shows its name alone,
  // and the brackets are left out when there are no children.
  std::vector<std::string> children;
  for (const Object* child : object.PeekChildren()) children.push_back(Outline(*child));
  const Ref<Wick> wick = object.Get<Wick>();
  return object.Name() + (wick && !wick->caption.empty() ? ":" + wick->caption : "") +
         (children.empty() ? "" : "(" + Join(children, " ") + ")");
}

// Lists the keys in the order of the holder's entries. The holder must have a KeyList.
std::string KeysOf(Ref<Object> holder) {
  std::vector<std::string> keys;
  for (const auto& entry : holder->Get<KeyList>()->Entries()) keys.push_back(entry.key);
  return Join(keys, " ");
}

// What may be wrong in the content's own files is logged here, before a test listens.
class Templates : public testing::Test {
  void SetUp() override { AllTemplates(); }
};

TEST_F(Templates, InstanceStandsWholeUnderItsParentBeforeAnyCallback) {
  const LogCatcher log;
  AddTemplates(R"(
    <prefabs folder="Test/Light">
      <prefab name="TestSpark"/>
      <prefab name="TestLamp" tag="Lit" layer="9" place="1 2 3" angles="0 0 450" scale="2">
        <Wick length="7" next="Arm/Tray/Tip" spark="TestSpark" enabled="false"/>
        <candle name="Arm" tray="true" target=".." active="false"> <candle name="Tip" tall="3" length="4"/> </candle>
      </prefab>
    </prefabs>)");
  const Ref<Object> table = Object::Make("Table");
  // The short name "TestSpark" in the markup finds its template although the folder is part of the
  // full path. The instance itself is made by full path and named after the last part of it.
  const Ref<Object> lamp = Instantiate("Test/Light/TestLamp", {table});

  // Parents come before children, and each path already begins with Table. The disabled Wick on
  // the lamp and the two under the inactive Arm get their callback as well.
  EXPECT_THAT(events, ElementsAre("+Table/TestLamp(Clone)", "+Table/TestLamp(Clone)/Arm",
                                  "+Table/TestLamp(Clone)/Arm/Tray/Tip"));
  EXPECT_THAT(FindTagged("Lit"), ElementsAre(lamp));
  EXPECT_EQ(lamp->Layer(), 9);
  EXPECT_EQ(lamp->LocalPosition(), Vec3(1, 2, 3));
  EXPECT_EQ(lamp->LocalAngles(), Vec3(0, 0, 450));
  EXPECT_EQ(lamp->LocalScale(), Vec3(2));
  const Ref<Wick> wick = lamp->Get<Wick>();
  EXPECT_FALSE(wick->IsEnabled());
  EXPECT_EQ(wick->length, 7);
  // Tip sets both tall="3" and length="4". The component's own field wins over what the element
  // read, and the path in "next" leads through the Tray that the element made.
  EXPECT_EQ(wick->next->length, 4);
  EXPECT_EQ(PathOf(wick->spark), "Test/Light/TestSpark");
  EXPECT_FALSE(lamp->Child("Arm")->IsActive());
  // The target ".." is the parent of the object that carries the attribute, here the lamp.
  EXPECT_EQ(lamp->Child("Arm")->Get<Wick>()->target, lamp);
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(Templates, KeysGoToTheNearestHolderAndReferencesToTheNearestObject) {
  const LogCatcher log;
  // A used part holds its own keys unless holder="false", which passes its inner "icon" up to the
  // list. "second;last" gives one object two keys, and the first of them becomes its name.
  AddTemplates(R"(
    <part name="TestRow"> <object> <candle name="Light" target="icon"/> <object key="icon" name="Picture"/> </object> </part>
    <prefab name="TestList">
      <Shelf/>
      <use part="TestRow" key="first"/> <use part="TestRow" key="second;last"/> <use part="TestRow" key="open" holder="false"/>
      <object holder="true" name="Box"> <object> <object key="deep"/> </object> </object>
    </prefab>)");
  const Ref<Object> list = Instantiate("TestList");

  // The Shelf serves as the key list, so no plain KeyList was added next to it.
  EXPECT_EQ(list->PeekComponents().size(), 1);
  EXPECT_EQ(KeysOf(list), "first second last open icon");
  // The key "deep" passes the keyless object around it and stops at Box, the nearest holder.
  EXPECT_EQ(KeysOf(list->Child("Box")), "deep");
  const Ref<Object> second = list->Get<Shelf>()->Find("last");
  EXPECT_EQ(second->Name(), "second");
  // Several rows contain an "icon". The reference must find the one in its own row, not the first
  // in the list.
  EXPECT_EQ(second->GetBelow<Wick>()->target, second->Child("Picture"));
  const Ref<Object> copy = Copy(*second);
  // The entries of a copied key list point into the copy, not back to the original.
  EXPECT_EQ(copy->Get<KeyList>()->Find("icon"), copy->Child("Picture"));
  EXPECT_THAT(log.Problems(), IsEmpty());
  EXPECT_TRUE(AnyTemplateNames("last"));
  EXPECT_FALSE(AnyTemplateNames("nowhere at all"));
}

TEST_F(Templates, PartsTakeValuesAndChildren) {
  const LogCatcher log;
  // "$$" stands for a plain dollar sign, so "$text $$5" with the text "a" gives "a $5". An empty
  // $note for tall is no fault and leaves the length alone.
  AddTemplates(R"(<parts>
    <part name="Tag" n="1" note=""> <candle name="t${n}x" tall="$note">$text $$5</candle> </part>
    <part name="Plain"> <candle name="p">old</candle> </part>
    <part name="Frame" title="">
      <object name="f">
        <candle if="$title" name="head">$title</candle> <object unless="$title" name="bare"/>
        <object name="body"> <slot/> </object> <slot name="foot"> <object name="ok"/> </slot>
      </object>
    </part>
    <part name="Dialog"> <use part="Frame" title="[$title]"> <object name="pad"/> <slot slot="foot"/> </use> </part>
    <part name="Burning"> <Wick caption="hot" length="2"/> <object name="smoke"/> </part>
  </parts>)");
  // Content without a slot name goes to the unnamed slot, and content for "foot" replaces the "ok"
  // that stands there by default. With title="T", z is written first but comes out last, because
  // the order is that of the slots. In Dialog, an unnamed slot sits inside the foot of Frame, so
  // "yes" ends up there. Burning adds its pieces to the object that uses it, and the later Wick
  // changes the same component instead of adding another.
  const std::pair<std::string, std::string> cases[] = {
      {R"(<use part="Tag" n="2">火</use>)", "(t2x:火 $5)"},
      {R"(<use part="Tag" text="a" name="mine"/>)", "(mine:a $5)"},
      {R"(<use part="Plain">new<object name="c"/></use>)", "(p:new(c))"},
      {R"(<use part="Plain"><Wick caption="set"/></use>)", "(p:set)"},
      {R"(<use part="Frame"/>)", "(f(bare body ok))"},
      {R"(<use part="Frame" title="T"><object name="z" slot="foot"/><use part="Plain"/></use>)",
       "(f(head:T body(p:old) z))"},
      {R"(<use part="Dialog" title="D"><object name="yes"/></use>)", "(f(head:[D] body(pad) yes))"},
      {R"(<use part="Frame"><use part="Frame"/></use>)", "(f(bare body(f(bare body ok)) ok))"},
      {R"(<use part="Burning"/><Wick caption="cold"/>)", ":cold(smoke)"},
  };
  for (const auto& [inside, outline] : cases) {
    // Each round defines "P" anew, and the latest definition is the one that Instantiate uses.
    AddTemplates("<prefab name='P'>" + inside + "</prefab>");
    EXPECT_EQ(Outline(*Instantiate("P")), "P(Clone)" + outline);
  }
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(Templates, FaultIsOneLineOnceAndCostsOnlyItsPiece) {
  AddTemplates(R"(<part name="Tall"><candle tall="$n"/></part>
                  <part name="Loop"><use part="Loop"/></part>)",
               "parts.xml");
  const std::pair<std::string, std::string> cases[] = {
      {"<lantern><object/></lantern>", "a.xml:2: there is no element <lantern>"},
      {"<Lantern/>", "a.xml:2: there is no component Lantern"},
      {"<Wick\n width='1'/>", "a.xml:3: <Wick> has no attribute width"},
      {"<object length='1'><Wick/></object>", "a.xml:2: <object> has no attribute length"},
      {"<Wick length='long'/>", "a.xml:2: length: "},
      {"<Wick target='Table'/>", "a.xml:2: target: there is no object \"Table\""},
      {"<Wick spark='Nothing'/>", "a.xml:2: spark: there is no template \"Nothing\""},
      {"<object place='1 2'/>", "a.xml:2: place: "},
      {"<object layer='Nowhere'/>", "a.xml:2: layer: "},
      {"<Collider form='cone'/>", "a.xml:2: form: \"cone\" is none of sphere, box, capsule"},
      {"<Collider form='3'/>", "a.xml:2: form: "},
      {"<object>words</object>", "a.xml:2: <object> takes no text"},
      {"<object key='end'/>\n", "a.xml:3: the key \"end\" stands twice"},
      {"<use part='Nothing'/>", "a.xml:2: there is no part \"Nothing\""},
      {"<use part='Tall'/>", "a.xml:2: the part Tall needs a value for $n"},
      {"<use part='Tall' n='x'/>", "a.xml:2: tall: "},
      {"<use part='Tall' n='1'><object slot='s'/></use>", "a.xml:2: the part Tall has no slot \"s\""},
      {"<use part='Loop'/>", "parts.xml:2: the part Loop uses itself"},
  };
  const Ref<Object> table = Object::Make("Table");
  for (const auto& [piece, line] : cases) {
    const LogCatcher log;
    AddTemplates("<prefab name='P'>\n" + piece + "<object key='end' name='Last'/></prefab>", "a.xml");
    // Two instances are made from one definition, and the log must still hold a single line. The
    // second must also contain Last, so what follows the faulty piece survives.
    Instantiate("P", {table});
    EXPECT_TRUE(Instantiate("P", {table})->Child("Last")) << piece;
    EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr(line))) << piece;
  }
}

TEST_F(Templates, CheckFindsFaultsWithoutCallbacksAndBrokenTextAddsNothing) {
  const LogCatcher log;
  AddTemplates("<prefab name='Broken'>\n<object>\n</prefab>", "broken.xml");
  AddTemplates("<scene name='Yard'><candle tall='x'/></scene>", "yard.xml");
  EXPECT_FALSE(FindTemplate("Broken"));
  EXPECT_THAT(AllTemplates(), testing::Contains(FindTemplate("Yard")));
  // Yard was added although its "tall" is no number. The check reports that by the file and line,
  // and leaves neither an event nor a root object behind.
  CheckTemplate(FindTemplate("Yard"));
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("broken.xml:3: "), HasSubstr("yard.xml:1: tall")));
  EXPECT_THAT(events, IsEmpty());
  EXPECT_THAT(RootObjects(), IsEmpty());
}

TEST_F(Templates, FallbackIsAskedOnceForEachUnknownName) {
  std::vector<std::string> asked;
  // Made/Up has no definition but the text returned here. Its root is made by the candle element,
  // so "lit" becomes the caption, and its name is the last part of the path.
  const TemplateFallback fallback([&](std::string_view name) {
    asked.emplace_back(name);
    return name == "Made/Up" ? "<prefab as='candle'>lit</prefab>" : "";
  });
  AddTemplates("<prefab name='Known'/>");
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Outline(*Instantiate("Made/Up")), "Up(Clone):lit");
    EXPECT_FALSE(Instantiate("Missing"));
    EXPECT_TRUE(Instantiate("Known"));
  }
  // Two rounds ask once for each unknown name, so a miss is remembered like a find. Known is never
  // asked for.
  EXPECT_THAT(asked, ElementsAre("Made/Up", "Missing"));
}

TEST(Assets, ArriveInALaterFrameInTheOrderAskedAlsoWhenMissing) {
  AddTemplates("<prefab name='Known'/>");
  // A missing template still calls back, with a null object. The load begun inside the callback
  // arrives in a later frame, and the failure after it must not keep the other two callbacks from
  // running.
  InstantiateLater("Missing", [](Ref<Object> object) {
    events.push_back(object ? "object" : "none");
    LoadTemplate("Known", [](Template source) { events.push_back(PathOf(source)); });
    Fail("the caller is gone");
  });
  LoadText("no such file", [](std::optional<std::string> text) { events.push_back(text.value_or("no text")); });
  InstantiateLater("Known", [](Ref<Object> object) { events.push_back(object->Path()); });
  EXPECT_THAT(events, IsEmpty());
  RunFrames();
  EXPECT_THAT(events, ElementsAre("none", "no text", "Known(Clone)"));
  RunFrames();
  EXPECT_EQ(events.back(), "Known");
}

class Scenes : public testing::Test {
  void SetUp() override {
    AddTemplates(R"(<scene name="Yard"> <candle name="Gate"/> <candle name="Keeper"/> </scene>
                    <scene name="Cellar"> <candle name="Door" target="Cask"/> <object name="Cask"/> </scene>
                    <scene name="Attic"> <candle name="Beam"/> </scene> <prefab name="NoScene"/>)");
    OpenScene("Yard");
    KeepAcrossScenes(*FindObject("Keeper"));
    // Opening Yard has recorded its candles. Clearing the list lets each test begin with Gate,
    // which goes with Yard, and Keeper, which outlives it.
    events.clear();
  }
};

TEST_F(Scenes, OldSceneIsGoneBeforeTheNewOneIsCreated) {
  Clock::SetScale(0);
  // Asking for a scene puts the time scale back to 1 at once, before any frame has run.
  const auto load = LoadScene("Cellar");
  EXPECT_EQ(Clock::Scale(), 1);
  RunFrames();
  EXPECT_THAT(load->progress, testing::AllOf(testing::Gt(0), testing::Lt(1)));
  EXPECT_EQ(OpenSceneName(), "Yard");
  RunFrames();
  EXPECT_EQ(load->state, SceneLoad::State::Done);
  EXPECT_EQ(load->progress, 1);
  // Keeper is missing from the events because it was kept. Cask has no Wick and so records
  // nothing.
  EXPECT_THAT(events, ElementsAre("-Gate", "+Door"));
  EXPECT_EQ(FindObject("Door")->Get<Wick>()->target, FindObject("Cask"));
  EXPECT_EQ(OpenSceneName(), "Cellar");
}

TEST_F(Scenes, SameNameJoinsAndAnotherReplaces) {
  const auto first = LoadScene("Cellar");
  RunFrames();
  // Asking again for the scene under way returns the same load. Asking for another fails the
  // first, whose Door is then never created.
  EXPECT_EQ(LoadScene("Cellar"), first);
  const auto second = LoadScene("Attic");
  EXPECT_EQ(first->state, SceneLoad::State::Failed);
  RunFrames(3);
  EXPECT_EQ(second->state, SceneLoad::State::Done);
  EXPECT_THAT(events, ElementsAre("-Gate", "+Beam"));
}

TEST_F(Scenes, FailedLoadLeavesTheOldSceneStanding) {
  // One name has no template at all, the other belongs to a prefab that is no scene. Both fail
  // with one log line that contains the name.
  for (const char* name : {"Nowhere", "NoScene"}) {
    const LogCatcher log;
    const auto load = LoadScene(name);
    RunFrames(3);
    EXPECT_EQ(load->state, SceneLoad::State::Failed);
    EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr(name)));
  }
  EXPECT_THAT(events, IsEmpty());
  EXPECT_EQ(OpenSceneName(), "Yard");
}

TEST_F(Scenes, SceneBesideGoesByItselfOrWithTheNextChange) {
  // Two requests for Attic share one load, which is why "+Beam" appears once below. An unknown
  // scene ends its task with false.
  const Task<bool> attic = LoadSceneBeside("Attic"), again = LoadSceneBeside("Attic"), none = LoadSceneBeside("No");
  LoadSceneBeside("Cellar");
  EXPECT_FALSE(attic.IsDone());
  RunFrames();
  EXPECT_TRUE(attic.Result() && again.Result() && !none.Result());
  EXPECT_EQ(RootsOfSceneBeside("Cellar").size(), 2);
  UnloadSceneBeside("Attic");
  RunFrames();
  // Yard stays open meanwhile, so there is no "-Gate". Cellar was loaded although its task was not
  // kept.
  EXPECT_THAT(events, ElementsAre("+Beam", "+Door", "-Beam"));
  EXPECT_FALSE(HasSceneBeside("Attic"));
  OpenScene("Yard");
  EXPECT_FALSE(HasSceneBeside("Cellar") || FindObject("Door"));
}

}  // namespace
}  // namespace ember
