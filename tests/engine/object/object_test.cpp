/*
 * Checks the life of objects and components: the order of callbacks, destruction, parents, tags,
 * messages, searches and copies. Witness writes each callback into the shared string heard, and
 * script lets a test step in at one exact callback, which is how changes in the middle of an
 * operation are tried. Family supplies a parent with two children that sleep until BringToLife;
 * Live does that and drops the words it causes. Heard empties the string, so each comparison
 * covers only what happened since the last one.
 */
#include <gmock/gmock.h>

#include <map>
#include <utility>

#include "engine/object/copy.h"
#include "engine/object/key_list.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// What was heard since the last call, as "name.callback" words.
std::string heard;
std::string Heard() { return std::string(Trim(std::exchange(heard, ""))); }

// By "name.callback": what happens there, once.
std::map<std::string, std::function<void(Object&)>> script;

struct Witness : Component {
  void Note(const char* callback) {
    const std::string word = Owner().Name() + "." + callback;
    // The word goes in before the action runs, so the words of whatever the action causes stand
    // after it.
    heard += word + " ";
    // Taking the entry out before calling it keeps an action from running again when it sets off
    // the same callback.
    if (auto action = script.extract(word)) action.mapped()(Owner());
  }
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnDisabled() override { Note("disabled"); }
  void OnStart() override { Note("start"); }
  void Step() override { Note("step"); }
  void LateStep() override { Note("late"); }
  void OnDestroyed() override { Note("destroyed"); }
  // Says yes only to Ping; the comma notes the word and still yields true.
  bool OnMessage(std::string_view name) override { return name == "Ping" && (Note("ping"), true); }
};

struct EarlyWitness : Witness {
  // A type with such an order steps and starts before types without one, whatever the age of its
  // objects.
  static constexpr int kOrder = 1;
};

template <class T = Witness>
Ref<Object> Make(const char* name, Ref<Object> parent = {}) {
  const Ref<Object> object = Object::Make(name, parent);
  // Attach leaves the component asleep until BringToLife, whereas Add lets it be created and
  // enabled at once. That is why the scripts below use Add.
  object->Attach<T>();
  return object;
}

// "a" with the children "b" and "c".
struct Family : testing::Test {
  void Live() {
    BringToLife({a});
    Heard();
  }
  // a has to come first, as b and c are made with it as their parent.
  Ref<Object> a = Make("a"), b = Make("b", a), c = Make("c", a);
};

TEST_F(Family, AllAreCreatedBeforeAnyIsEnabledAndHiddenOnesOnlyCreated) {
  // Hiding b during its creation comes before the round of enabling, so b is created but neither
  // enabled, started nor stepped.
  script["b.created"] = [](Object& self) { self.SetActive(false); };
  BringToLife({a});
  EXPECT_EQ(Heard(), "a.created b.created c.created a.enabled c.enabled");
  RunFrames();
  EXPECT_EQ(Heard(), "a.start c.start a.step c.step a.late c.late");
}

TEST_F(Family, OneThatDestroysItselfOnCreationEndsThere) {
  script["a.created"] = [](Object& self) { Destroy(self); };
  BringToLife({a});
  EXPECT_EQ(Heard(), "a.created a.destroyed");
  // Its children go with it, and as they were never created they hear nothing of their end.
  EXPECT_FALSE(c);
}

TEST_F(Family, DestroyActsInsideTheCall) {
  const Ref<Object> top = Object::Make("top");
  top->SetPosition({5, 0, 0});
  // Keeps a at local zero, so a and b move to x = 5 in the world, which is read again after the
  // end.
  a->SetParent(top, Keep::LocalPlacement);
  b->SetTag("Unit");
  Live();
  // When the first destroyed callback comes, the tree is already detached and its tags are gone,
  // but references to its members still hold. Moving b or giving it a child has no effect by then.
  script["b.destroyed"] = [&](Object& self) {
    EXPECT_TRUE(c);
    EXPECT_EQ(top->ChildCount(), 0);
    EXPECT_TRUE(FindTagged("Unit").empty());
    self.SetParent(top);
    Make("late", self)->Add<Witness>();
  };
  // A plain reference reads the object's memory, which stays until the end of the frame with its
  // last place in the world. A Ref already refuses after Destroy.
  const Object& memory = *b;
  const Ref<Object> again = b;
  Destroy(a);
  EXPECT_EQ(Heard(), "a.disabled b.disabled c.disabled a.destroyed b.destroyed c.destroyed");
  EXPECT_EQ(top->ChildCount(), 0);
  EXPECT_EQ(memory.Position(), Vec3(5, 0, 0));
  EXPECT_THROW(b->Name(), Failure);
  RunFrames();
  // The new object may take the memory of an old one, yet old references must stay empty and not
  // lead to the newcomer. They still compare by the object they once meant.
  Object::Make("takes a freed slot");
  EXPECT_FALSE(a || b || c);
  EXPECT_THAT(FindTagged("Unit"), IsEmpty());
  EXPECT_EQ(b, again);
  EXPECT_NE(b, c);
}

Routine Never() {
  heard += "routine ";
  co_return;
}

TEST_F(Family, ChangesInTheCallbacksOfADestroyDoNothingAndAreNoError) {
  Live();
  const LogCatcher log;
  const Ref<Object> outside = Object::Make("outside");
  Ref<Witness> added;
  Ref<Object> copy;
  // The same attempts are made early, while things are being disabled, and late, when b is
  // destroyed. In the callback they look harmless: added holds and c is still active. Afterwards
  // nothing may be left of them: no word from routine, tween or call, no copy, and c not rescued
  // by its new parent.
  script["a.disabled"] = script["b.destroyed"] = [&](Object& self) {
    added = self.Add<Witness>();
    added->StartRoutine(Never());
    self.Get<Witness>()->StartRoutine(Never());
    Sequence(self)->Append(MoveTo(self, kUp, 0))->AppendCall([] { heard += "tween "; });
    CallAfter(self, 0, [] { heard += "call "; });
    copy = Copy(*c, {self});
    outside->SetParent(self);
    c->SetParent(outside);
    c->SetTag("Unit");
    c->SetActive(false);
    Destroy(c->Get<Witness>());
    Destroy(c);
    Destroy(added);
    EXPECT_TRUE(added && c->IsActive());
  };
  Destroy(a);
  EXPECT_FALSE(added || copy || c);
  RunFrames(2);
  EXPECT_EQ(Heard(), "a.disabled b.disabled c.disabled a.destroyed b.destroyed c.destroyed");
  // Neither the copy nor c has ended up anywhere in the tree; only the outside object remains.
  EXPECT_THAT(RootObjects(), ElementsAre(outside));
  EXPECT_THAT(FindTagged("Unit"), IsEmpty());
  EXPECT_THAT(log.Problems(), IsEmpty());
}

Routine NoteEnd() {
  // Runs when the routine is torn down. The wait of 100 seconds is never reached here, so the word
  // means that the routine was stopped.
  const AtExit undo([] { heard += "undone "; });
  co_await Seconds(100);
}

TEST_F(Family, RoutinesEndBeforeTheFirstCallback) {
  Live();
  const Ref<Witness> witness = c->Get<Witness>();
  witness->StartRoutine(NoteEnd());
  // Hiding ends the routine for good; showing the object again does not bring it back, so a new
  // one is started below.
  a->SetActive(false);
  a->SetActive(true);
  witness->StartRoutine(NoteEnd());
  // Destroys only the component. c lives on without a witness, which is why the last line has
  // words of a and b alone.
  Destroy(witness);
  EXPECT_FALSE(witness || c->Get<Witness>());
  b->Get<Witness>()->StartRoutine(NoteEnd());
  Destroy(a);
  EXPECT_EQ(Heard(),
            "undone a.disabled b.disabled c.disabled a.enabled b.enabled c.enabled "
            "undone c.disabled c.destroyed "
            "undone a.disabled b.disabled a.destroyed b.destroyed");
}

TEST_F(Family, OneStartsOnceWhenItFirstRunsAndKeepsItsAge) {
  Live();
  b->SetActive(false);
  a->Get<Witness>()->SetEnabled(false);
  RunFrames();
  EXPECT_EQ(Heard(), "b.disabled a.disabled c.start c.step c.late");
  for (const bool active : {false, true}) a->SetActive(active);
  b->SetActive(true);
  for (const bool enabled : {true, false, true}) a->Get<Witness>()->SetEnabled(enabled);
  // Turning a off and on reaches only c, as b is hidden itself and a's witness is disabled. Nobody
  // starts here: a start waits for the first frame in which the component runs.
  EXPECT_EQ(Heard(), "c.disabled c.enabled b.enabled a.enabled a.disabled a.enabled");
  script["a.step"] = [&](Object&) { c->SetActive(false); };
  RunFrames();
  // a and b start now and c does not start again. Stepping goes by age and not by who ran first,
  // and c, hidden during a's step, drops out of the rest of the frame.
  EXPECT_EQ(Heard(), "a.start b.start a.step c.disabled b.step a.late b.late");
}

TEST_F(Family, ANewParentDecidesWhetherOneIsActiveAndTagsListTheActiveByAge) {
  Live();
  for (const Ref<Object>& object : {c, b, a}) object->SetTag("Unit");
  // An object has one tag, so this takes a out of the Unit list.
  a->SetTag("Tree");
  EXPECT_THAT(FindTagged("Unit"), ElementsAre(b, c));
  const Ref<Object> pool = Object::Make("pool");
  pool->SetActive(false);
  b->SetParent(pool);
  EXPECT_THAT(FindTagged("Unit"), ElementsAre(c));
  EXPECT_FALSE(Object::Make("new", pool)->IsActiveInScene());
  b->SetParent(a);
  EXPECT_EQ(Heard(), "b.disabled b.enabled");
  // Coming back puts b last among the children, while the tag list still goes by age and has b
  // first.
  EXPECT_THAT(a->Children(), ElementsAre(c, b));
  EXPECT_THAT(FindTagged("Unit"), ElementsAre(b, c));
}

TEST_F(Family, NobodyHearsOfAStateThatIsOver) {
  Live();
  script["b.disabled"] = [&](Object&) { a->SetActive(true); };
  a->SetActive(false);
  // a is shown again before c has heard of the hiding. For c nothing has changed in the end, so it
  // hears neither disabled nor enabled.
  EXPECT_EQ(Heard(), "a.disabled b.disabled a.enabled b.enabled");
}

TEST_F(Family, PlacedTypesStepFirstAndWhatStartsMakeStartsAtOnce) {
  Make<EarlyWitness>("first", c);
  Live();
  // What is made during the starts still starts and steps in this frame. What is made during the
  // steps is enabled at once but has to wait for the next frame, and b, destroyed before its turn,
  // does not step.
  script["a.start"] = [](Object&) { Object::Make("byStart")->Add<Witness>(); };
  script["a.step"] = [&](Object&) {
    Object::Make("byStep")->Add<Witness>();
    Destroy(b);
  };
  RunFrames();
  EXPECT_EQ(Heard(),
            "first.start a.start byStart.created byStart.enabled b.start c.start byStart.start first.step a.step "
            "byStep.created byStep.enabled b.disabled b.destroyed c.step byStart.step first.late a.late c.late "
            "byStart.late");
}

TEST_F(Family, AFailureIsLoggedWithThePathAndTheNextIsCalled) {
  Live();
  const LogCatcher log;
  script["b.disabled"] = [](Object&) { Fail("broken"); };
  a->SetActive(false);
  // The failure in b must not keep c from its callback.
  EXPECT_EQ(Heard(), "a.disabled b.disabled c.disabled");
  EXPECT_THAT(log.Problems(), ElementsAre("a/b: broken"));
}

TEST_F(Family, MessagesReachDisabledComponentsButNoChildren) {
  Live();
  a->Get<Witness>()->SetEnabled(false);
  const LogCatcher log;
  EXPECT_TRUE(a->Send("Ping", Unanswered::Log));
  EXPECT_FALSE(a->Send("Pong", Unanswered::Log));
  EXPECT_EQ(Heard(), "a.disabled a.ping");
  // Only the unanswered Pong is logged; a disabled component still answers Ping.
  EXPECT_EQ(log.Problems().size(), 1u);
}

TEST_F(Family, AMessageStopsWhereItDestroysItsObject) {
  // Gives a a second witness, which would hear the same message if sending went on after the first
  // one destroyed the object.
  a->Attach<Witness>();
  Live();
  script["a.ping"] = [](Object& self) {
    Destroy(self);
    // Drops the ping and the words of the destruction, so anything left afterwards would come from
    // the second witness.
    Heard();
  };
  EXPECT_TRUE(a->Send("Ping"));
  EXPECT_EQ(Heard(), "");
}

struct Relative : Component {
  // Marks the moment when the memory is freed, which comes later than the Destroy call.
  ~Relative() override { heard += "freed "; }
  void OnParentChanged() override { heard += Owner().Name() + ".parent "; }
  void OnChildrenChanged() override { heard += Owner().Name() + ".children "; }
};

TEST(Tree, TellsOfItsChangesAndFreesAtTheEndOfTheFrame) {
  const Ref<Object> x = Make<Relative>("x"), y = Make<Relative>("y"), z = Make<Relative>("z", y);
  BringToLife({x, y});
  y->SetParent(x);
  // The whole moved branch hears of a new parent, z included, though its own parent is still y.
  // With a move between two parents, the old one hears of its children before the new one.
  EXPECT_EQ(Heard(), "y.parent z.parent x.children");
  z->SetParent(x);
  EXPECT_EQ(Heard(), "z.parent y.children x.children");
  z->SetActive(false);
  Destroy(z);
  EXPECT_EQ(Heard(), "x.children x.children");
  RunFrames();
  EXPECT_EQ(Heard(), "freed");
}

TEST_F(Family, Searches) {
  const Ref<Object> deep = Make<EarlyWitness>("c", b);
  b->SetActive(false);
  // Goes down b's branch before looking at c, and finds hidden objects too, unlike FindObject,
  // which has to be asked for them.
  EXPECT_EQ(a->FindBelow("c"), deep);
  EXPECT_EQ(a->Child("b/c"), deep);
  EXPECT_EQ(FindObject("c"), c);
  EXPECT_EQ(FindObject("c", Hidden::Include), deep);
  // The search includes a itself and leaves out the hidden branch, so it counts the witnesses of a
  // and c.
  EXPECT_EQ(a->GetAllBelow<Witness>().size(), 2u);
  EXPECT_FALSE(a->GetBelow<EarlyWitness>());
  // Compares the ids because the two references have different component types.
  EXPECT_EQ(a->GetBelow<EarlyWitness>(Hidden::Include).Id(), deep->Get<Witness>().Id());
  b->PlaceAfter(*c);
  EXPECT_THAT(a->Children(), ElementsAre(c, b));
  const Ref<Object> d = Object::Make("d", a);
  d->PlaceAfter(*c);
  EXPECT_THAT(a->Children(), ElementsAre(c, d, b));
  // The index counts after c has been taken out: d and b remain, and place 1 lies between them.
  c->SetSiblingIndex(1);
  EXPECT_THAT(a->Children(), ElementsAre(d, c, b));
}

TEST_F(Family, ReparentingKeepsThePlaceInTheWorld) {
  b->SetLocalPosition({1, 2, 3});
  c->SetLocalAngles({0, 450, 0});
  c->SetLocalScale(Vec3(2));
  b->SetParent(c);
  EXPECT_LT(glm::distance(b->Position(), Vec3(1, 2, 3)), 1e-5f);
  // c is twice as large, so b needs half the scale to keep its size in the world.
  EXPECT_EQ(b->LocalScale(), Vec3(0.5f));
  EXPECT_LT(glm::distance(b->Forward(), kForward), 1e-5f);
  // Angles are kept as given and not brought into one turn, so 450 stays 450 and does not become
  // 90.
  EXPECT_EQ(c->LocalAngles().y, 450);
  a->SetPosition({10, 0, 0});
  EXPECT_NEAR(b->Position().x, 11, 1e-5f);
  // b stands below c and c below a, so this would close a ring.
  EXPECT_THROW(a->SetParent(b), Failure);
  c->SetLocalScale(Vec3(0));
  b->SetPosition({1, 2, 3});
  // Under a scale of 0 no local position can reach the wanted place, and dividing by it would give
  // infinities; the result is zero.
  EXPECT_EQ(b->LocalPosition(), Vec3(0));
}

TEST_F(Family, ASceneEndsWithWhatItsCallbacksMakeButNotWithWhatStays) {
  Live();
  const Ref<Object> stays = Object::Make("stays");
  KeepAcrossScenes(*stays);
  // Made while the scene is already being destroyed, and so easily left behind; it has to go as
  // well.
  script["c.destroyed"] = [](Object&) { Object::Make("farewell"); };
  DestroySceneObjects();
  EXPECT_THAT(RootObjects(), ElementsAre(stays));
}

struct Pointer : Component {
  // Fields listed here can be set from text and are copied. noField is left out, so a copy starts
  // with its default of 0.
  EMBER_FIELDS(inside, outside, numbers)
  Ref<Witness> inside;
  Ref<Object> outside;
  std::vector<int> numbers;
  int noField = 0;
};
const RegisterComponent<Pointer> kPointer("Pointer");

TEST_F(Family, ACopyPointsIntoItself) {
  const Ref<Object> other = Object::Make("other");
  Pointer& pointer = a->Attach<Pointer>();
  // Turns a name in the text into an object, from which the Ref<Witness> field then takes the
  // component.
  const ObjectFinder find = [](std::string_view name) { return FindObject(name); };
  for (const auto& [field, text] : {std::pair{"inside", "b"}, {"outside", "other"}, {"numbers", "1 2"}}) {
    EXPECT_TRUE(FindComponentType("Pointer")->setField(pointer, field, text, find));
  }
  pointer.noField = 1;
  a->Attach<KeyList>().Enter("", c);
  a->Get<KeyList>()->Enter("c", b);
  c->SetActive(false);
  b->SetTag("Unit");
  b->SetLayer(9);
  b->SetLocalPosition(kUp);
  b->SetLocalAngles({0, 450, 0});
  b->Get<Witness>()->SetEnabled(false);

  const Ref<Object> copy = Copy(*a, {other, kRight});
  // The originals were never brought to life, so the words come from the copy alone. It keeps b's
  // disabled witness and c's hidden state, and neither is enabled.
  EXPECT_EQ(Heard(), "a(Clone).created b.created c.created a(Clone).enabled");
  EXPECT_THAT(FindTagged("Unit"), ElementsAre(b, copy->Child("b")));
  EXPECT_EQ(copy->Child("b")->Layer(), 9);
  EXPECT_EQ(copy->Child("b")->Position(), kRight + kUp);
  EXPECT_EQ(copy->Path(), "other/a(Clone)");
  // A reference to something inside the copied branch leads to its counterpart in the copy, while
  // one to the outside keeps its target.
  EXPECT_EQ(copy->Get<Pointer>()->inside->Owner().Parent(), copy);
  EXPECT_EQ(copy->Get<Pointer>()->outside, other);
  EXPECT_THAT(copy->Get<Pointer>()->numbers, ElementsAre(1, 2));
  EXPECT_EQ(copy->Get<Pointer>()->noField, 0);
  EXPECT_EQ(copy->Get<KeyList>()->Find("c"), copy->Child("c"));
  EXPECT_FALSE(copy->Get<KeyList>()->Find<Pointer>("c"));
  EXPECT_FALSE(copy->Child("c")->IsActive());
  EXPECT_EQ(copy->Child("b")->LocalAngles().y, 450);
  // Copying b into itself must not include the copy that is being made, which would never end.
  EXPECT_EQ(Copy(*b, {b})->ChildCount(), 0);
}

}  // namespace
}  // namespace ember
