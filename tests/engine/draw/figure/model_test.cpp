/*
 * Checks that figure and rig texts turn into posed, layered pieces, and that such pieces blend
 * into one picture. Library loads a folder and gathers the mistakes it reports; Pose then looks up
 * a clip and has PoseFigure list the pieces for one moment, in the order they are drawn. Tests on
 * the small figures under TestData pin exact numbers, while the GameFigures tests walk the game's
 * own content folder and hold it to general rules. In a pose y runs downwards, so a point above
 * the foot has a negative y.
 */
#include <gmock/gmock.h>

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/draw/figure/model/compose.h"
#include "engine/draw/figure/model/figure_library.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Both axes must lie within 0.01 of the wanted point, because posed points come out of float
// trigonometry and rarely match exactly. The listener adds the point that was found, so a failure
// shows how far off it is.
MATCHER_P2(IsNear, x, y, "") {
  *result_listener << arg.x << " " << arg.y;
  return std::abs(arg.x - x) < 0.01f && std::abs(arg.y - y) < 0.01f;
}

struct Library {
  explicit Library(const std::filesystem::path& folder = TestData() / "figures")
      : figures(folder, [this](const std::string& problem) { problems.push_back(problem); }) {}
  // Must stand before figures: members are built in the order of declaration, and the callback may
  // push a problem while the library is still being built.
  std::vector<std::string> problems;
  FigureLibrary figures;
};

// With the default for over, one clip alone moves the figure; a second clip and its time given
// there are laid over the first. The piece numbers in the result count within this figure's own
// pieces, so a pose must be read with the figure it was made from.
std::vector<PlacedPiece> Pose(const FigureData& figure, std::string_view clip, float time, ClipMoment over = {}) {
  std::vector<PlacedPiece> pose;
  PoseFigure(figure, {figure.FindClip(clip), time}, over, pose);
  return pose;
}

// Keeps the order of the pose and repeats a sprite that is placed twice, so comparing the names
// checks the layering as well.
std::vector<std::string> Sprites(const FigureData& figure, const std::vector<PlacedPiece>& pose) {
  std::vector<std::string> names;
  for (const PlacedPiece& placed : pose) names.push_back(figure.pieces[placed.piece].sprite);
  return names;
}

TEST(FigureTexts, TiersAddToParentAndChildAlike) {
  Library sticks;
  EXPECT_THAT(sticks.figures.Names(), ElementsAre("guard_Lv0", "guard_Lv1", "guard_Lv2", "chief"));
  EXPECT_EQ(sticks.figures.Find("guard_Lv0")->body.colours.at("main"), "778899");
  EXPECT_EQ(sticks.figures.Find("guard_Lv1")->body.colours.at("main"), "445566");
  EXPECT_EQ(sticks.figures.Find("guard_Lv1")->body.size, 0.5f);
  EXPECT_EQ(sticks.figures.Find("guard_Lv2")->body.size, 1.0f);
  // A tiered figure also answers to its bare name, which stands for tier 0, although Names lists
  // only the tiers.
  EXPECT_EQ(sticks.figures.Find("guard")->atlas, "Figure/guard_Lv0");
  EXPECT_EQ(sticks.figures.Find("chief_Q")->atlas, "Figure/chief");
  EXPECT_LT(sticks.figures.Find("chief_Q")->fight.attackPoint.x, sticks.figures.Find("chief")->fight.attackPoint.x);
  // None of these may be found: folk is only something to descend from, guard ends at tier 2 and
  // has no Q form, chief has no tiers, and a suffix without a name is no figure.
  for (const char* name : {"folk", "guard_Lv3", "guard_Q", "chief_Lv0", "_Lv0", ""}) {
    EXPECT_EQ(sticks.figures.Find(name), nullptr) << name;
  }
  EXPECT_THAT(sticks.problems, IsEmpty());
}

TEST(FigureTexts, AttackPointIsTheTipAtTheHitMoment) {
  Library sticks;
  const FigureFight& fight = sticks.figures.Find("guard_Lv2")->fight;
  // The attack point is kept as a share of the figure's height, so the tip at 120 across and 140
  // up is divided by kFigureHeight on both axes.
  EXPECT_THAT(fight.attackPoint, IsNear(120 / kFigureHeight, 140 / kFigureHeight));
  EXPECT_THAT((std::array{fight.shot, fight.hits, fight.dies}), ElementsAre("arrow", "bow", "man"));
}

TEST(FigureTexts, AMistakeNamesItsLineAndSparesTheRest) {
  const struct {
    const char *file, *text, *problem;
  } cases[] = {
      {"x.fig", "bad chief\n tool sword", "x.fig:2: there is no drawing for \"tool sword\""},
      {"x.fig", "bad chief tool", "x.fig:1: a word is missing"},
      {"x.fig", "bad chief hat tall", "x.fig:1: \"hat\" means nothing"},
      {"x.fig", "bad chief @leg 3", "x.fig:1: the rig stick has no bone \"leg\""},
      {"x.fig", "bad chief @arm 3,x", "x.fig:1: \"3,x\" is no list"},
      {"x.fig", "bad chief size 0", "x.fig:1: a size must be above 0"},
      {"x.fig", "bad chief atk dance", "x.fig:1: there is no animation \"dance\""},
      {"x.fig", "bad chief mount pony", "x.fig:1: there is no mount"},
      {"x.fig", "bad nobody", "x.fig:1: \"nobody\" is neither"},
      {"x.fig", "bad worse\nworse bad", "descends from itself"},
      {"x.fig", "\nchief folk", "x.fig:2: the figure \"chief\" stands twice"},
      {"x.rig", "rig x\nbones\n a b 0 0", "x.rig:3: the rig x has no bone \"b\""},
      {"x.rig", "rig x\nanim a 0", "x.rig:2: an animation must last"},
      {"x.rig", "rig x\nanim a 1\n 2 root 0", "x.rig:3: the key lies outside"},
      {"x.rig", "rig x\nanim a 1\n .5 !A\n .2 !B", "x.rig:4: keys must stand in the order"},
      {"x.rig", "rig x\nbone", "x.rig:2: \"bone\" opens no section"},
      {"x.svg", "<svg>\n<symbol></svg>", "x.svg:2:"},
  };
  for (const auto& [file, text, problem] : cases) {
    const std::filesystem::path folder = MakeScratchFolder();
    // Copying without options takes the files that lie directly in the folder and leaves out what
    // is in subfolders. A fresh copy for each case keeps one mistake from showing up in the next.
    std::filesystem::copy(TestData() / "figures", folder);
    WriteFile(folder / file, text);
    Library broken(folder);
    EXPECT_EQ(broken.figures.Find("bad"), nullptr) << text;
    EXPECT_NE(broken.figures.Find("chief"), nullptr) << text;
    EXPECT_THAT(broken.problems, ElementsAre(HasSubstr(problem))) << text;
    std::filesystem::remove_all(folder);
  }
}

TEST(Pose, ALineSharesItsOutlineAndSwapsComeAndGo) {
  Library sticks;
  const FigureData& chief = *sticks.figures.Find("chief");
  // Later pieces lie on top. The shin comes twice: its rim goes beneath the thigh and its plain
  // drawing above it, so no line is drawn across the joint while both share one outline.
  EXPECT_THAT(Sprites(chief, Pose(chief, "atk", 0.25f)),
              ElementsAre("shin.plain rim", "thigh.plain outlined", "shin.plain", "body.plain outlined",
                          "tool.pike outlined", "fx.spark"));
  // The pose has six pieces at 0.25 but five shortly before and after, so a piece that a clip
  // brings in must also leave again.
  EXPECT_EQ(Pose(chief, "atk", 0.19f).size(), 5u);
  EXPECT_EQ(Pose(chief, "atk", 0.3f).size(), 5u);
}

TEST(Pose, TheKneeBendsForwardAndTheFootStays) {
  Library sticks;
  const Affine shin = Pose(*sticks.figures.Find("chief"), "idle", 0.5f)[2].place;
  EXPECT_THAT(shin * glm::vec2(128, 248), IsNear(0, 0));
  // The shin is 40 long and its knee stands 30 above the foot, which leaves the square root of
  // 1600 - 900, about 26.5, to the side. The positive sign is the point of the check: a knee bent
  // backwards would have the same length but a negative x.
  EXPECT_THAT(shin * glm::vec2(128, 208), IsNear(std::sqrt(40.f * 40 - 30 * 30), -30));
}

TEST(Pose, KeysLeadFromTheStanceAndBackByTheShortWay) {
  Library sticks;
  const FigureData& guard = *sticks.figures.Find("guard");
  const auto angle = [&](float time) {
    // The stance handed in is 10 degrees, so the clip has to leave from 10 at its start and be
    // back at 10 at 0.5. From 360 at 0.4 the short way home is 10 degrees onward, not 350 back.
    return SampleBone({guard.FindClip("atk"), time}, guard.body.rig->FindBone("arm"), {.angle = 10}).angle;
  };
  EXPECT_NEAR(angle(0), 10, 0.01);
  EXPECT_NEAR(angle(0.05f), 75, 0.01);
  EXPECT_NEAR(angle(0.4f), 360, 0.01);
  EXPECT_NEAR(angle(0.5f), 10, 0.01);
}

TEST(Pose, ALoopClosesAndASecondTrackMovesOnlyItsBones) {
  Library sticks;
  const FigureData& chief = *sticks.figures.Find("chief");
  // The idle runs at 0.75 while swing is laid over it at 0.2. Index 4 is the tool, so its place
  // shows both the bones swing moves and those left to the idle.
  const Affine tool = Pose(chief, "idle", 0.75f, {chief.FindClip("swing"), 0.2f})[4].place;
  EXPECT_THAT(tool * glm::vec2(0, 80), IsNear(120, -130));
}

// Red covers x from 0 to 2, one blue lies over 1 to 2 and the other over 2 to 3. Mirrored, this
// spans -3 to 0, so the lone blue comes first. In the middle, blue at alpha 0x80 leaves 255 - 128
// = 127 (0x7f) of the red and adds 0x80 of blue. Alpha is straight, not multiplied in, on both
// sides.
TEST(Compose, BlendsInOrderAndMirrors) {
  const uint32_t red[] = {0xffff0000, 0xffff0000}, blue[] = {0x800000ff};
  const PiecePixels pictures[] = {{red, 2, {2, 1}}, {blue, 1, {1, 1}}};
  const PlacedPiece pose[] = {{0}, {1, Affine::Of({1, 0})}, {1, Affine::Of({2, 0})}};
  const ComposedPose composed = ComposePose(pose, pictures, {-1, 1});
  EXPECT_EQ(composed.corner, glm::ivec2(-3, 0));
  EXPECT_THAT(composed.pixels, ElementsAre(0x800000ff, 0xff7f0080, 0xffff0000));
}

TEST(GameFigures, EveryFighterHasItsClipsAndHitsOnceAndEarly) {
  Library game(ContentFolder() / "figures");
  // Without this, an empty or misplaced folder would let the loop below pass with nothing checked.
  ASSERT_GT(game.figures.Names().size(), 100u);
  for (const std::string& name : game.figures.Names()) {
    const FigureData* figure = game.figures.Find(name);
    // Only a plain figure without an attack is let off; one of another group has to have all the
    // clips.
    if (!figure || (figure->group == FigureGroup::Plain && !figure->HasAnimation("atk"))) continue;
    SCOPED_TRACE(name);
    for (const char* clip : {"idle", "walk", "move", "hurt", "die", "cheer"}) {
      EXPECT_TRUE(figure->HasAnimation(clip)) << clip;
    }
    for (const char* attack : {"atk", "near", "far", "cast"}) {
      SCOPED_TRACE(attack);
      ASSERT_TRUE(figure->HasAnimation(attack));
      const std::vector<ClipEvent>& events = figure->FindClip(attack)->events;
      // Has to end the test when the count is not 1, since the next line dereferences the found
      // event and would otherwise read past the end.
      ASSERT_EQ(std::ranges::count(events, "AtkNear", &ClipEvent::name), 1);
      EXPECT_LE(std::ranges::find(events, "AtkNear", &ClipEvent::name)->time, 0.2f);
    }
    EXPECT_THAT(figure->fight.shot, testing::AnyOf("slash", "arrow", "bolt", "stone", "beam"));
    EXPECT_GT(figure->fight.attackPoint.y, 0);
  }
  EXPECT_THAT(game.problems, IsEmpty());
}

// Gives the first match in drawing order, or null if there is none. The pointer leads into the
// pose, so the pose has to outlive it.
const PlacedPiece* PieceNamed(const FigureData& figure, const std::vector<PlacedPiece>& pose, std::string_view start) {
  const auto found = std::ranges::find_if(
      pose, [&](const PlacedPiece& placed) { return figure.pieces[placed.piece].drawing.starts_with(start); });
  return found == pose.end() ? nullptr : &*found;
}

TEST(GameFigures, AWeaponComesBackOverTheTopAndNotThroughTheGround) {
  Library game(ContentFolder() / "figures");
  const std::pair<const char*, const char*> cases[] = {{"h_blade", "atk"}, {"qilao", "atk"}, {"hongying", "cast"}};
  for (const auto& [name, clip] : cases) {
    const FigureData& figure = *game.figures.Find(name);
    for (float time = 0.4f; time < figure.FindClip(clip)->length; time += 0.01f) {
      const std::vector<PlacedPiece> pose = Pose(figure, clip, time);
      const glm::vec2 blade = PieceNamed(figure, pose, "weapon.")->place.Turned({0, -1});
      // The drawing's up direction, turned by the piece, is where the blade points. It must stay
      // more than 45 degrees away from straight down: (0.8, 0.6) passes, (0.6, 0.8) fails.
      // Comparing y with x makes the length irrelevant.
      ASSERT_LT(blade.y, std::abs(blade.x)) << name << " points at the ground at " << time;
    }
  }
}

TEST(GameFigures, NobodyLiesDeadWithOpenEyes) {
  Library game(ContentFolder() / "figures");
  for (const std::string& name : game.figures.Names()) {
    const FigureData& figure = *game.figures.Find(name);
    // Ghosts dissolve, engines have no head, and a blindfold has no eyes under it.
    const Rig& rig = *figure.body.rig;
    if (figure.group == FigureGroup::Drawn || rig.name == "ghost" || rig.headBone == kNoBone || name == "sichen")
      continue;
    // Shut eyes on a piece with a carrier do not count, so they can neither satisfy the check for
    // die nor break the one for hurt.
    const auto isShut = [&](const PlacedPiece& placed) {
      const FigurePiece& piece = figure.pieces[placed.piece];
      return !piece.carrier && piece.drawing.ends_with(".shut");
    };
    EXPECT_TRUE(std::ranges::any_of(Pose(figure, "die", figure.FindClip("die")->length), isShut)) << name;
    // Rules out a figure whose eyes are shut all the time, which would pass the check above
    // without ever closing them.
    EXPECT_TRUE(std::ranges::none_of(Pose(figure, "hurt", figure.FindClip("hurt")->length), isShut)) << name;
  }
}

TEST(GameFigures, ARigThatBuildsOnAnotherReplacesOnlyItsOwnClips) {
  Library game(ContentFolder() / "figures");
  const FigureData &light = *game.figures.Find("h_spear"), &heavy = *game.figures.Find("h_guard");
  // The longer walk shows that the heavy rig's own clip took the place of the inherited one; the
  // equal cast and the wider set of animations show that the rest came along unchanged.
  EXPECT_GT(heavy.FindClip("walk")->length, light.FindClip("walk")->length);
  EXPECT_EQ(heavy.FindClip("cast")->length, light.FindClip("cast")->length);
  EXPECT_THAT(heavy.Animations(), testing::IsSupersetOf(light.Animations()));
}

TEST(GameFigures, AMountMovesWithEveryClipOfItsRider) {
  Library game(ContentFolder() / "figures");
  for (const std::string& name : game.figures.Names()) {
    const FigureData* figure = game.figures.Find(name);
    if (!figure || !figure->mount) continue;
    for (const char* clip : {"idle", "walk", "atk", "cast", "hurt", "die", "cheer"}) {
      // Looks for the name of the clip that FindClip returned, not for the word asked for, because
      // carrying is keyed by the rider's clip.
      EXPECT_TRUE(figure->mount->rig->carrying.contains(figure->FindClip(clip)->name)) << name << ' ' << clip;
    }
  }
}

}  // namespace
}  // namespace ember
