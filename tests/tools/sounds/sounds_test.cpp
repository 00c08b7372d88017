/*
 * Checks the way from notation and effect texts to the sound files that the game finds. The first
 * tests read short tunes with the sample band and compare keys, times and faults, or measure
 * signals made here. The Maker fixture runs the whole making on a copy of the sample texts and
 * then points the engine at the result, so its tests can ask both the report and the clips. What
 * needs a soundfont is skipped where none is found.
 */
#include <gmock/gmock.h>

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/sound/sound.h"
#include "tests/support/support.h"
#include "tools/sounds/encode.h"
#include "tools/sounds/maker.h"
#include "tools/sounds/measure.h"
#include "tools/sounds/orders.h"

namespace ember {
namespace {

namespace fs = std::filesystem;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

Band SmallBand() { return ReadBand(*ReadFile(TestData() / "sounds/band.txt")); }
Tune TuneOf(const std::string& lines) { return ReadTune("tempo 60 key D\n" + lines, SmallBand()); }

// "key@start+length" of each note.
std::string Written(const Section& section) {
  std::vector<std::string> notes;
  for (const Note& note : section.notes) notes.push_back(fmt::format("{}@{}+{}", note.key, note.start, note.length));
  return Join(notes, " ");
}

Signal Tone(double hz, double decibels, double seconds) {
  Signal signal(SamplesIn(seconds));
  for (size_t i = 0; i < signal.size(); ++i) signal[i].left = signal[i].right = std::sin(kTurn * hz * SecondsOf(i));
  Amplify(signal, decibels);
  return signal;
}

TEST(Notation, GivesKeysAndTimes) {
  // In D the 1 is key 62. In the first case it is held for two beats, then 5, and 6' share the
  // third beat: 57 an octave down and 83 an octave up, half a beat each. The letters a, b and c
  // pick the tones of the bar's chord, and d is a again, an octave higher. In the fifth case one
  // written bar serves both bars of the section, and the slash changes the chord at beat 6. In the
  // last a dash carries a note over the bar line.
  const std::pair<std::string, std::string> cases[] = {
      {"section A 135\nreed 80 | 1 - 5,6' .", "62@0+2 57@2+0.5 83@2.5+0.5"},
      {"section A 135\nreed 80 | 4#- -7_ (13) -", "68@0+1.5 72@1.5+0.5 62@2+2 66@2+2"},
      {"section A 613\nharp 80 | a b c d", "59@0+1 62@1+1 66@2+1 71@3+1"},
      {"section A 613\nharp 80 | v - - -", "59@0+4 50@0+4 54@0+4"},
      {"section A 135 461/572\nbass 80 | a - a -", "38@0+2 38@2+2 31@4+2 33@6+2"},
      {"section A 135 135\nreed 80 | . . . 1 | - . - .", "62@3+2"},
  };
  for (const auto& [text, notes] : cases) EXPECT_EQ(Written(TuneOf(text).sections[0]), notes) << text;
}

TEST(Notation, FormLinesSectionsUpAndLeavesPartsOut) {
  const Tune tune = TuneOf("section A 135\nreed 80 | 1 . . .\ndrum 80 | . x . .\nform A-drum A");
  // Each pass of A takes 4 beats. The first leaves the drum out, so its note is missing at 1 and
  // comes at 4 + 1 = 5.
  EXPECT_EQ(Written(tune.whole), "62@0+1 62@4+1 43@5+1");
  EXPECT_EQ(tune.whole.seconds, 8);
}

TEST(Notation, NamesLineAndReasonOfAFault) {
  const std::pair<std::string, std::string> cases[] = {
      {"reed 80 | 1 2 3 | 1 2 3 4", "bar 1 has 3 beats"},
      {"reed 80 | 1 2 3 4 | 1 2 3 4 | 1 2 3 4", "3 bars"},
      {"reed 80 | 1 2 9 4", "'9' is no note"},
      {"reed 80 | 1 (23 3 4", "closing bracket"},
      {"reed 80 | x . . .", "cannot play 'x'"},
      {"reed 800 | 1 . . .", "'800'"},
      {"reed", "ends after 'reed'"},
      {"tuba 80 | 1 . . .", "'tuba'"},
      {"part reed loud 3", "'loud'"},
      {"section A 135", "'A' is there twice"},
      {"section ../B 135", "the name '../B'"},
      {"section B 135/", "'/'"},
      {"form A B", "'B'"},
      {"form A-harp", "'harp'"},
  };
  for (const auto& [line, reason] : cases) {
    try {
      TuneOf("section A 135 135\n\n" + line);
      ADD_FAILURE() << line;
    } catch (const TextFault& fault) {
      EXPECT_THAT(fmt::format("{}: {}", fault.line, fault.reason), AllOf(HasSubstr("4: "), HasSubstr(reason)));
    }
  }
}

TEST(Checks, ASemitoneClashesOnlyWhenItLasts) {
  // The harp holds 3 through the bar. A 4 of a whole beat clashes with it, also an octave higher;
  // in 4321 it lasts only a quarter of a beat, and 5 is three semitones away.
  const std::pair<std::string, size_t> cases[] = {{"4 . . .", 1}, {"4' . . .", 1}, {"4321 . . .", 0}, {"5 - - -", 0}};
  for (const auto& [bar, count] : cases) {
    const Tune tune = TuneOf("section A 135\nharp 80 | 3 - - -\nreed 80 | " + bar);
    EXPECT_EQ(FindClashes(tune.sections[0], tune.band).size(), count) << bar;
  }
}

TEST(Checks, LoudnessMeetsTheStandardsReferenceToneAndIgnoresPauses) {
  Signal signal = Tone(1000, -23, 4);
  // Adds 8 seconds of silence to 4 of tone. Were the pause counted, the mean would fall by about
  // 4.8 decibels, far outside the 0.4 allowed.
  signal.resize(3 * signal.size());
  EXPECT_NEAR(LoudestMoment(signal), -23, 0.15);
  EXPECT_NEAR(Loudness(signal), -23, 0.4);
}

TEST(Checks, AnEffectThatSmallSpeakersLoseIsMadeButFlawed) {
  std::vector<TextFault> faults;
  // The sweep from 130 down to 45 Hz is reported as a flaw, yet all three variations are rendered.
  // The last two must differ in their bytes.
  const RenderedClip clip = RenderEffect(ReadEffects("effect thud\nsine 130>45 len .3", faults)[0]);
  ASSERT_EQ(clip.flaws.size(), 1u);
  EXPECT_THAT(clip.flaws[0].reason, HasSubstr("small speaker"));
  ASSERT_EQ(clip.variations.size(), 3u);
  EXPECT_NE(EncodeWav(clip.variations[1]), EncodeWav(clip.variations[2]));
  EXPECT_LE(PeakDecibels(clip.variations[0]), -1);
}

class Maker : public testing::Test {
 protected:
  Maker() {
    fs::create_directories(texts_);
    fs::copy(TestData() / "sounds", texts_, fs::copy_options::recursive);
  }
  SoundReport Make(const fs::path& soundfont = {}) {
    const SoundReport report = MakeSounds(texts_, made_, soundfont);
    // Done after each run, so that FindClip and ClipLength answer from what was just made.
    UseSoundFolder(made_);
    return report;
  }

  fs::path texts_ = DataFolder() / "texts";
  fs::path made_ = DataFolder() / "made";
};

TEST_F(Maker, WithoutASoundfontMakesOnlyEffects) {
  EXPECT_THAT(Make().faults, IsEmpty());
  EXPECT_NEAR(ClipLength("knock"), 0.06, 0.02);
  // The chime is an effect in spite of its kind, so it is there; the piece named fanfare needs a
  // soundfont and is not.
  EXPECT_EQ(FindClip("chime")->kind, ClipKind::Fanfare);
  EXPECT_FALSE(FindClip("fanfare"));
}

TEST_F(Maker, MakesAgainOnlyWhatChangedOrWasLostAndRemovesWhatIsGone) {
  Make();
  const auto before = ReadFile(made_ / "knock.1.wav");
  EXPECT_EQ(Make().made, 0);
  fs::remove(made_ / "knock.1.wav");
  EXPECT_EQ(Make().made, 1);
  // The file must come back byte for byte, so what varies between variations may not change from
  // run to run.
  EXPECT_TRUE(ReadFile(made_ / "knock.1.wav") == before);

  const fs::path file = texts_ / "effects/small.fx";
  // The remark moves each line down by one, which must not count as a change. Only the effect with
  // the new number is made again.
  WriteFile(file, "// A remark.\n" + Replace(*ReadFile(file), "880", "660"));
  EXPECT_EQ(Make().made, 1);
  fs::remove(file);
  Make();
  EXPECT_THAT(FilesBelow(made_, ".wav"), IsEmpty());
}

TEST_F(Maker, TellsEachFaultInEveryRunAndGoesOn) {
  WriteFile(texts_ / "music/bad.tune", "tempo 60 key H");
  WriteFile(texts_ / "effects/third.fx",
            "effect broken\n wood 620 len\neffect knock\n wood 900\neffect twin level -7\n wood 620 len .07 | sine "
            "340>220 len .05 "
            "vol -6\neffect thud\n sine 90");
  // The second run has the same texts and must still tell the same faults. The thud is flawed but
  // made, while the broken effect has no clip.
  for (int run = 0; run < 2; ++run) {
    EXPECT_THAT(Make().faults,
                ElementsAre(HasSubstr("bad.tune:1: 'H'"), HasSubstr("third.fx:3: 'knock' is already in small.fx"),
                            HasSubstr("third.fx:2: the line ends after 'len'"),
                            HasSubstr("third.fx:5: 'twin' is too like 'knock'"),
                            HasSubstr("third.fx:7: what a small speaker")));
    EXPECT_TRUE(FindClip("thud"));
    EXPECT_FALSE(FindClip("broken"));
  }
}

TEST_F(Maker, PlaysTunesAndRefusesANoteOutOfRange) {
  if (FindSoundfont().empty()) GTEST_SKIP();
  WriteFile(texts_ / "motifs/high.tune", "tempo 200 key C\nsection squeak 135\nbass 90 | 1''' . . .");
  EXPECT_THAT(Make(FindSoundfont()).faults,
              ElementsAre(AllOf(HasSubstr("high.tune:3"), HasSubstr("beyond the range"))));
  EXPECT_EQ(FindClip("fanfare")->kind, ClipKind::MusicOnce);
  EXPECT_GT(ClipLength("fanfare"), 3);
  // A piece that plays once must carry no loop tag.
  EXPECT_THAT(*ReadFile(made_ / "fanfare.ogg"), testing::Not(HasSubstr("LOOPSTART")));
}

TEST(Loop, BothEndsHoldTheSameSamples) {
  if (FindSoundfont().empty()) GTEST_SKIP();
  const RenderedClip clip = RenderPiece(TuneOf("section A 135 512\nharp 90 | a b c ef\nform A"), FindSoundfont());
  const Signal& signal = clip.variations[0];
  const size_t start = SamplesIn(kLoopStartSeconds);
  // Two bars of 4 beats at tempo 60 last 8 seconds.
  ASSERT_EQ(clip.loopSamples, SamplesIn(8));
  // Keeps the furthest index of the loop below, start + 99 + loopSamples, inside the signal.
  ASSERT_GT(signal.size(), start + clip.loopSamples + 100);
  // Compares 100 samples on either side of the loop's start with those one loop later. As they
  // agree, a jump back from the end goes unheard.
  for (size_t i = start - 100; i < start + 100; ++i) {
    ASSERT_NEAR(signal[i].left, signal[i + clip.loopSamples].left, 1e-4);
  }
  EXPECT_THAT(clip.flaws, testing::Contains(testing::Field(&TextFault::reason, HasSubstr("the loop's length"))));
  EXPECT_THAT(EncodeOgg(Tone(440, -9, 0.1), 7, 9), AllOf(HasSubstr("LOOPSTART=7"), HasSubstr("LOOPLENGTH=9")));
}

TEST(SoundContent, PassesAllChecksAndEveryTextWasMade) {
  EXPECT_EQ(ReadFile(MadeFolder() / "sounds" / kSoundFaultsFile), "");
  std::vector<std::string> faults;
  // Reads the orders from the texts again and looks each one up among the finished clips, so a
  // text added without making its sound fails by name.
  for (const ClipOrder& order : ReadOrders(ContentFolder() / "sounds", FindSoundfont(), faults)) {
    EXPECT_TRUE(FindClip(order.name)) << order.name;
  }
  EXPECT_THAT(faults, IsEmpty());
}

}  // namespace
}  // namespace ember
