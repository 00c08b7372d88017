/*
 * Tests how sound sources play, mix and fall silent, largely without a sound device. The fixture
 * writes a small clip list and points the sound code at its folder, so lengths and kinds come from
 * that list and not from audio files. A test acts on one or more sources, lets time run, and then
 * looks at what sounds through Sounds() and HeardVolume(), which cover all sources together. Tests
 * that open a device first choose the SDL driver through the environment, and close the device at
 * the end.
 */
#include "engine/sound/source.h"

#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include <cstdlib>

#include "engine/base/files.h"
#include "engine/base/random.h"
#include "engine/object/object.h"
#include "engine/time/clock.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::FloatEq;
using testing::HasSubstr;
using testing::Optional;

Ref<SoundSource> MakeSource() { return Object::Make("Source")->Add<SoundSource>(); }

// A list of clips is all that is needed while no device is open.
class Source : public testing::Test {
 protected:
  Source() {
    // After the name come the kind (0 looping music, 1 a piece that plays once, 2 an effect), the
    // length in seconds and the number of variations. The tests below count on these numbers.
    std::string list = "song 0 2 1\nmarch 0 2 1\nwin 1 1 1\nhit 2 1 3\n";
    for (int i = 0; i < 20; ++i) list += fmt::format("step{} 2 1 1\n", i);
    WriteFile(DataFolder() / kClipListFile, list);
    UseSoundFolder(DataFolder());
  }

  Ref<SoundSource> source_ = MakeSource();
};

// At pitch 1.25 the clip of 1 s lasts 0.8 s, so 0.3 s are left after 0.5 s. The 2 s of pause do
// not count, and neither does the clock's scale of 0.
TEST_F(Source, PlaysForTheClipsLengthInRealTimeAndHoldsWhilePaused) {
  Clock::SetScale(0);
  source_->pitch = 1.25f;
  source_->Play("hit");
  RunSeconds(0.5f);
  PauseSound(true);
  RunSeconds(2);
  PauseSound(false);
  EXPECT_NEAR(source_->SecondsLeft(), 0.3, 0.02);
  RunSeconds(0.35f);
  EXPECT_FALSE(source_->IsPlaying());
  EXPECT_FALSE(HeardVolume("hit"));
}

TEST_F(Source, LoopsEveryClipButAPieceThatPlaysOnce) {
  source_->loop = true;
  // Three seconds outlast each of these clips, so what still sounds then has looped.
  for (const auto& [clip, stays] : {std::pair{"song", true}, {"hit", true}, {"win", false}}) {
    source_->Play(clip);
    RunSeconds(3);
    EXPECT_EQ(Sounds().size(), stays ? 1u : 0u) << clip;
  }
}

TEST_F(Source, VolumesActOnWhatIsPlaying) {
  source_->Play("song");
  source_->PlayOver("hit", 0.5f);
  source_->SetVolume(0.6f);
  SetListenerVolume(0.5f);
  // The factors multiply: 0.6 * 0.5 = 0.3 for the song, and 0.5 * 0.6 * 0.5 = 0.15 for the effect.
  // A negative listener volume counts as 0.
  EXPECT_THAT(HeardVolume("song"), Optional(FloatEq(0.3f)));
  EXPECT_THAT(HeardVolume("hit"), Optional(FloatEq(0.15f)));
  SetListenerVolume(-3);
  EXPECT_THAT(HeardVolume("song"), Optional(0.f));
}

TEST_F(Source, PlayBeginsAgainAndOnePieceSoundsAtATime) {
  source_->Play("song");
  RunSeconds(1);
  source_->Play();
  EXPECT_EQ(source_->SecondsLeft(), 2);
  MakeSource()->Play("march");
  EXPECT_FALSE(source_->IsPlaying());
}

TEST_F(Source, AMissingClipCutsOffTheOldOneAndIsLoggedOnce) {
  const LogCatcher log;
  source_->Play("hit");
  for (const char* name : {"nothing", "", "nothing"}) source_->Play(name);
  EXPECT_TRUE(Sounds().empty());
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("nothing")));
}

TEST_F(Source, FallsSilentWhenHiddenDisabledOrDestroyed) {
  const std::function<void(Ref<SoundSource>)> ends[] = {
      [](Ref<SoundSource> source) { source->Owner().SetActive(false); },
      [](Ref<SoundSource> source) { source->SetEnabled(false); },
      [](Ref<SoundSource> source) { Destroy(Ref<Object>(source->Owner())); },
  };
  for (const auto& end : ends) {
    const Ref<SoundSource> source = MakeSource();
    source->Play("song");
    source->PlayOver("hit");
    end(source);
    // The last of the endings destroys the source, so the reference is tested before use. A hidden
    // or disabled source must refuse to play.
    if (source) source->Play();
    EXPECT_TRUE(Sounds().empty());
  }
}

TEST_F(Source, PlaysWhenEnabledUnlessItsMakerDisablesItAtOnce) {
  source_->playWhenEnabled = true;
  source_->SetClip("hit");
  source_->SetEnabled(false);
  source_->SetEnabled(true);
  // The start waits for a frame, which gives the maker time to disable the source again. Once that
  // first start is over, showing the object plays at once.
  EXPECT_FALSE(source_->IsPlaying());
  RunFrames();
  EXPECT_TRUE(source_->IsPlaying());
  source_->Owner().SetActive(false);
  source_->Owner().SetActive(true);
  EXPECT_TRUE(source_->IsPlaying());
}

TEST_F(Source, ACrowdIsHeldInCheck) {
  // The second of two equal effects at the same moment adds nothing, and a fourth that overlaps
  // three others does not raise the count. Each lasts 1 s, so none ends during the loop.
  for (const size_t expected : {1, 2, 3, 3}) {
    source_->PlayOver("hit");
    source_->PlayOver("hit");
    EXPECT_EQ(Sounds().size(), expected);
    RunSeconds(0.1f);
  }
  source_->Play("song");
  for (int i = 0; i < 20; ++i) source_->PlayOver(fmt::format("step{}", i));
  EXPECT_EQ(Sounds().size(), kMostEffects + 1u);
  EXPECT_TRUE(HeardVolume("song") && HeardVolume("step19"));
  EXPECT_LT(Sounds().back().softening, 0.65f);
}

TEST_F(Source, NeverRepeatsAVariationAndLeavesTheGamesChanceAlone) {
  const int draw = RandomInt(0, 1'000'000);
  SeedRandom(1);
  for (int play = 0, last = -1; play < 30; ++play, RunSeconds(0.1f)) {
    source_->Play("hit");
    EXPECT_NE(std::exchange(last, Sounds()[0].variation), Sounds()[0].variation);
  }
  // The same number comes again only if the test began in the state that SeedRandom(1) gives and
  // no choice of variation drew from this generator.
  EXPECT_EQ(RandomInt(0, 1'000'000), draw);
}

TEST_F(Source, GoesOnWithoutADevice) {
  setenv("SDL_AUDIODRIVER", "none", true);
  const LogCatcher log;
  EXPECT_FALSE(OpenSoundDevice());
  source_->Play("song");
  RunFrames();
  EXPECT_TRUE(source_->IsPlaying());
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("声音设备")));
}

TEST_F(Source, AMissingFileIsLoggedOnce) {
  setenv("SDL_AUDIODRIVER", "dummy", true);
  ASSERT_TRUE(OpenSoundDevice());
  const LogCatcher log;
  source_->Play("song");
  for (int i = 0; i < 3; ++i, RunSeconds(0.1f)) source_->PlayOver("step0");
  // The list names clips that have no files here. The effect is reported first although the song
  // was asked for before it.
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("step0.0.wav"), HasSubstr("song.ogg")));
  CloseSoundDevice();
}

TEST(SoundDevice, TakesUpMusicDucksItAndFadesItFrameByFrame) {
  if (!FindClip("inbattle")) GTEST_SKIP() << "built without music";
  setenv("SDL_AUDIODRIVER", "dummy", true);
  const LogCatcher log;
  const Ref<SoundSource> source = MakeSource();
  source->Play("inbattle");
  ASSERT_TRUE(OpenSoundDevice());
  RunFrames();
  EXPECT_TRUE(Mix_PlayingMusic());
  // An argument of -1 only asks for the volume. While the effect sounds, the music sinks from 81
  // to about half, and the change to another piece passes through a similar level before it is
  // back at 81.
  EXPECT_EQ(Mix_VolumeMusic(-1), 81);
  EXPECT_DOUBLE_EQ(Mix_GetMusicLoopStartTime(nullptr), 5);

  source->pitch = 0.95f;
  source->PlayOver("levelup");
  EXPECT_EQ(Mix_Playing(-1), 1);
  RunSeconds(0.3f);
  EXPECT_NEAR(Mix_VolumeMusic(-1), 40, 1);
  RunSeconds(3);

  source->Play("Win");
  RunSeconds(0.2f);
  EXPECT_NEAR(Mix_VolumeMusic(-1), 40, 4);
  RunSeconds(0.3f);
  EXPECT_EQ(Mix_VolumeMusic(-1), 81);
  EXPECT_NEAR(Mix_MusicDuration(nullptr), ClipLength("Win"), 0.01);
  PauseSound(true);
  EXPECT_TRUE(Mix_PausedMusic());
  CloseSoundDevice();
  EXPECT_THAT(log.Problems(), testing::IsEmpty());
}

}  // namespace
}  // namespace ember
