/*
 * Checks animated figures: which clips run, which events they send, and how they are painted. A
 * trigger makes the Animator start a clip on the Figure, passing time moves the clip on, and the
 * events it crosses arrive as messages at the components of the same object, where Ear records
 * them. Time passes through RunFrame and RunSeconds, or through Advance for a single figure. The
 * painting tests compare the quads and above all the identity of their pages, as figures that look
 * alike share frames kept from one painting to the next.
 */
#include "engine/draw/figure/figure.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/draw/figure/animator.h"
#include "engine/draw/figure/dye.h"
#include "engine/object/copy.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Writes down each message before it reacts, so the record is complete even when the reaction
// destroys the object. The reaction runs in the middle of the step that sent the message.
struct Ear : Component {
  bool OnMessage(std::string_view name) override {
    heard.emplace_back(name);
    if (react) react();
    return true;
  }
  std::vector<std::string> heard;
  std::function<void()> react;
};

// The object must stay the first member, because the others are initialised from it in the order
// of declaration. The name may be a path, of which the last part finds the figure.
struct Model {
  explicit Model(std::string_view name = "Some/Folder/h_spear_Lv1") : object(MakeFigureObject(name)) {}
  Ref<Object> object;
  Ref<Figure> figure = object->Get<Figure>();
  Ref<Animator> animator = object->Get<Animator>();
  Ref<Ear> ear = object->Add<Ear>();
};

// Paints one figure with its feet at the given place, where height is the number of canvas units
// to one unit of the figure. The clip stands for the visible area, and a figure outside it yields
// no quads.
std::vector<Quad> Painted(const Figure& figure, bool software, Vec2 feet = {500, 300}, float height = 96) {
  Paint paint;
  paint.software = software;
  paint.SetClip({{0, 0}, {1920, 1080}});
  figure.Draw(paint, {feet, {height, 0}, {0, height}}, 1);
  return paint.Quads();
}

TEST(Animator, AnAttackHitsOnceAndFallsBackToIdleInFramesOfAnyLength) {
  for (const float frame : {1.f / 120, 1.f / 60, 0.17f, 0.33f}) {
    // At double speed a frame of 0.33 s moves the clip by 0.66 s, so a single step can pass far
    // beyond the hit, which must still be sent once.
    Clock::SetScale(2);
    Model model;
    model.animator->SetTrigger("ToAtk");
    EXPECT_EQ(model.animator->CurrentClip(), "thrust");
    for (float time = 0; time < 1; time += frame) RunFrame(frame);
    EXPECT_THAT(model.ear->heard, ElementsAre("AtkNear")) << frame;
    EXPECT_EQ(model.animator->CurrentClip(), "idle");
  }
}

TEST(Animator, AnInterruptedAttackNeverHitsAndDeathHolds) {
  Model model;
  model.animator->SetTrigger("ToAtk");
  // Stops short of the hit, so dying cuts the attack off before it can send anything.
  RunSeconds(0.15f);
  model.animator->SetTrigger("Die");
  model.animator->SetTrigger("Unknown");
  // Long after the clip is over it still shows, unlike an attack, until Rebind.
  RunSeconds(3);
  EXPECT_THAT(model.ear->heard, ElementsAre("DieTrigger"));
  EXPECT_EQ(model.animator->CurrentClip(), "die");
  model.animator->Rebind();
  EXPECT_EQ(model.animator->CurrentClip(), "idle");
}

TEST(Animator, ASpellIsNoAttack) {
  Model caster("shiweng");
  caster.animator->SetTrigger("UseMagic");
  RunSeconds(1);
  EXPECT_THAT(caster.ear->heard, ElementsAre("UseMagicEvent"));
  caster.animator->SetTrigger("ToAtk");
  RunSeconds(1);
  EXPECT_THAT(caster.ear->heard, testing::Contains("AtkNear"));
}

TEST(Animator, AStarPopsAndEndsAsItStoodAlsoWhenTriggeredTwice) {
  const Ref<Object> star = Object::Make("star");
  star->SetLocalScale(Vec3(2));
  const Ref<Animator> animator = star->Add<Animator>();
  animator->SetTrigger("XinJi");
  EXPECT_GT(star->LocalScale().x, 4);
  RunSeconds(0.1f);
  // The star is still swollen here. If the second pop took this as its resting size, the star
  // would not return to 2.
  animator->SetTrigger("XinJi");
  RunSeconds(1);
  EXPECT_EQ(star->LocalScale(), Vec3(2));
  EXPECT_EQ(star->LocalAngles(), Vec3(0));
  EXPECT_EQ(animator->CurrentClip(), "");
}

TEST(Figure, OneLongStepSendsEachPassOfALoop) {
  Model model;
  int ends = 0;
  model.figure->Play("thrust", {.loop = true, .track = 1, .onEnd = [&] { ++ends; }});
  model.figure->Advance(1.5f);
  // Three hits but two ends in 1.5 s mean that a pass lasts between 0.5 and 0.75 s and that the
  // third is cut short after its hit. Track 0 goes on with idle meanwhile.
  EXPECT_EQ(model.ear->heard.size(), 3u);
  EXPECT_EQ(ends, 2);
  EXPECT_EQ(model.figure->CurrentAnimation(0), "idle");
}

TEST(Figure, AListenerMayStartAnotherClipOrDestroyTheObject) {
  Model restarted, destroyed;
  // Starts the same clip again from within its own event. The rest of the long step must not run
  // on into the new clip, or a second hit would be heard.
  restarted.ear->react = [&] { restarted.figure->Play("cast"); };
  int heard = 0;
  destroyed.ear->react = [&] { ++heard, Destroy(destroyed.object); };
  for (const Model* model : {&restarted, &destroyed}) {
    model->figure->Play("cast", {.onEnd = [] { ADD_FAILURE() << "a clip that was cut off has ended"; }});
    model->figure->Advance(5);
  }
  EXPECT_THAT(restarted.ear->heard, ElementsAre("AtkNear"));
  EXPECT_EQ(heard, 1);
}

TEST(Figure, RunsOnACanvasWhileTheGameStandsAndNotWhileHidden) {
  Model world, widget, hidden;
  const Ref<Object> canvas = Object::Make("canvas");
  canvas->MarkAsCanvas();
  widget.object->SetParent(canvas);
  hidden.object->SetParent(canvas);
  hidden.object->SetActive(false);
  // Stops game time. Figures beneath a canvas go on regardless, so of the two that are visible the
  // widget alone attacks.
  Clock::SetScale(0);
  for (const Model* model : {&world, &widget, &hidden}) model->animator->SetTrigger("ToAtk");
  RunSeconds(1);
  EXPECT_THAT(world.ear->heard, IsEmpty());
  EXPECT_THAT(hidden.ear->heard, IsEmpty());
  EXPECT_THAT(widget.ear->heard, ElementsAre("AtkNear"));
  hidden.object->SetActive(true);
  // The hidden figure kept its clip waiting at the start, so the hit comes soon after it is shown.
  RunSeconds(0.2f);
  EXPECT_THAT(hidden.ear->heard, ElementsAre("AtkNear"));
}

TEST(Figure, ACopyTakesTheDataButNotWhatPlays) {
  Model model;
  model.animator->SetTrigger("Die");
  const Ref<Figure> copy = Copy(*model.object)->Get<Figure>();
  // The copy shares the figure's data but starts in idle, though the original is dying.
  EXPECT_EQ(copy->Data(), FindFigure("h_spear_Lv1"));
  EXPECT_EQ(copy->CurrentAnimation(), "idle");
  EXPECT_FALSE(MakeFigureObject("nobody"));
}

TEST(Figure, PointsFollowFacingAndWidgetSize) {
  Model model;
  model.figure->scaleX = -1;
  EXPECT_EQ(model.figure->LocalPoint({1, 2}), Vec3(-1, 2, 0));
  // One unit of a figure is as many canvas units high as the constant says.
  EXPECT_EQ(MakeFigureWidget("yunlan_Q")->Get<Figure>()->LocalPoint({0, 1}).y, kWidgetFigureHeight);
}

TEST(FigurePaint, SmallFiguresShareAReadyFrameInSoftwareAndOthersArePieces) {
  Model first, second;
  const std::vector<Quad> ready = Painted(*first.figure, true);
  // In software a small figure is composed into one page first and then drawn as a single quad.
  ASSERT_EQ(ready.size(), 1u);
  EXPECT_NEAR(ready[0].corners[0].y, 300, 16);
  EXPECT_NEAR(ready[0].corners[3].y, 410, 16);
  // The place does not matter for sharing, while mirroring and the skin below each call for a page
  // of their own.
  EXPECT_EQ(Painted(*second.figure, true, {800, 200})[0].page, ready[0].page);
  second.figure->scaleX = -1;
  EXPECT_NE(Painted(*second.figure, true)[0].page, ready[0].page);
  // Undone so that the skin is the one difference left. A skin that does not exist is refused.
  second.figure->scaleX = 1;
  EXPECT_FALSE(second.figure->SetSkin("Lv7"));
  EXPECT_TRUE(second.figure->SetSkin("Lv2"));
  EXPECT_NE(Painted(*second.figure, true)[0].page, ready[0].page);

  EXPECT_GT(Painted(*first.figure, false).size(), 15u);
  EXPECT_GT(Painted(*first.figure, true, {500, 300}, 600).size(), 15u);
  EXPECT_THAT(Painted(*first.figure, false, {-2000, 300}), IsEmpty());
  first.figure->color.a = 0.75f;
  EXPECT_EQ(Painted(*first.figure, false).size(), 1u) << "faded pieces would show through each other";
}

TEST(FigurePaint, ADyeTakesThePlaceOfTheMainColourAndKeepsItsFolds) {
  struct Cloth : Page {
    glm::ivec2 Size() const override { return {4, 1}; }
    void WriteLevel(int, std::span<uint32_t> into) const override {
      // The second pixel is half the first in each channel, so its dyed colour is half the dye:
      // 0x4080e0 becomes 0x204070. The last has the main colour but no alpha, and stays as it is.
      std::ranges::copy(std::array{0xffb8382au, 0xff5c1c15u, 0xfff6c9a2u, 0x00b8382au}, into.begin());
    }
  } cloth;
  const std::vector<uint32_t> dyed = DyedPage(cloth, Color::Hex(0xb8382a), Color::Hex(0x4080e0)).LevelPixels(0);
  EXPECT_EQ(dyed[0], 0xff4080e0) << "the main colour";
  EXPECT_EQ(dyed[1], 0xff204070) << "in its own shadow";
  EXPECT_GT(dyed[2] >> 16 & 255, 0xd0) << "skin keeps its colour but for a trace";
  EXPECT_EQ(dyed[3], 0x00b8382a) << "what is clear";

  Model own, worn;
  worn.object->Add<Dye>()->color = Color::Hex(0x4080e0);
  for (const bool software : {true, false}) {
    EXPECT_NE(Painted(*own.figure, software)[0].page, Painted(*worn.figure, software)[0].page);
  }
}

TEST(FigurePaint, AFrameComposesOnlyAFewPosesOfAClipAndGivesTheSamePixelsAgain) {
  Model model;
  std::set<const Page*> pages;
  for (const bool framesPass : {false, true}) {
    model.figure->Play("die");
    for (int i = 0; i < 10; ++i) {
      // Starts a new frame without letting time pass, so that Advance alone moves the clip and
      // both rounds meet the same poses.
      if (framesPass) RunFrame(0);
      model.figure->Advance(0.1f);
      pages.insert(Painted(*model.figure, true)[0].page);
    }
    // Within one frame two new poses are composed, and the later ones make do with those. The
    // second round adds the other eight to the same set.
    EXPECT_EQ(pages.size(), framesPass ? 10u : 2u);
  }
  const std::vector<uint32_t> pixels = (*pages.begin())->LevelPixels(0);
  EXPECT_EQ((*pages.begin())->LevelPixels(0), pixels);
}

TEST(FigurePaint, OfManyNewFiguresTwoComeInEachFrameButAllIntoASinglePicture) {
  const auto countOfPainted = [](int tier, bool goesOn) {
    Paint paint;
    paint.goesOn = goesOn;
    for (const char* name : {"h_guard", "h_bow", "b_ape", "m_giant"}) {
      // The figure is made anew for each call, so a ready frame belongs to the look and not to the
      // object.
      Model(fmt::format("{}_Lv{}", name, tier)).figure->Draw(paint, {{500, 300}, {96, 0}, {0, 96}}, 1);
    }
    return paint.Quads().size();
  };
  // While the show goes on, a figure may wait for a later frame: two come now and two in the next.
  // A single picture has no later frame, so all four must be there at once. The other tier makes
  // sure that none is ready beforehand.
  EXPECT_EQ(countOfPainted(1, true), 2u);
  RunFrame(0);
  EXPECT_EQ(countOfPainted(1, true), 4u);
  EXPECT_EQ(countOfPainted(2, false), 4u);
}

TEST(FigurePaint, ReadyFramesMakeRoomButNotThoseOfThisFrame) {
  Model model("h_guard_Lv2");
  const Quad first = Painted(*model.figure, true)[0];
  // Keeps the number and not the pixels: the page object stays, and a new version tells that
  // another figure has taken its place.
  const int version = first.page->Version();
  for (const char* name : {"h_guard_Lv2", "h_rider_Lv2", "b_ape_Lv2", "m_giant_Lv2", "d_rider_Lv2"}) {
    model.figure->SetData(FindFigure(name));
    for (const std::string& clip : model.figure->Animations()) {
      model.figure->Play(clip);
      // Asks for many large frames in one go, more than there is room for.
      for (const float height : {220.f, 235.f, 250.f}) Painted(*model.figure, true, {500, 300}, height);
    }
  }
  Painted(*model.figure, true, {500, 300}, 50);
  // The first frame was used in this same frame, so its pixels must stay until the picture is
  // done, however little room is left.
  EXPECT_EQ(first.page->Version(), version);
  RunFrame(0);
  Painted(*model.figure, true, {500, 300}, 60);
  EXPECT_NE(first.page->Version(), version);
}

}  // namespace
}  // namespace ember
