// Pools, effects, sounds, the following camera and the things of a land.
#include "engine/draw/world_sprite.h"
#include "engine/object/scene.h"
#include "game/level/units/battle_audio.h"
#include "game/level/units/follow_camera.h"
#include "game/level/units/scenery.h"
#include "game/level/units/vfx_creater.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

using FieldParts = FightTest;

Ref<Object> MakeThing(Object& holder) { return Object::Make("Thing", holder); }

// The pool starts with two and may hold three: the third Get makes a new one, the fourth finds the
// limit reached and gives nothing.
TEST_F(FieldParts, APoolHandsOutTheOldestAndGrowsToItsLimit) {
  PoolManager& pools = *FindComponent<PoolManager>();
  ObjectPool& pool = pools.CreatePool("things", MakeThing, 2, 3);
  const Ref<Object> first = pool.Get(), second = pool.Get(), third = pool.Get();
  EXPECT_TRUE(third->IsActiveInScene());
  EXPECT_FALSE(pool.Get());

  // The second thing is returned twice but may be counted once, or one object could later be
  // handed to two users.
  for (const Ref<Object>& thing : {third, second, second, first}) pools.Return("things", thing);
  EXPECT_FALSE(second->IsActiveInScene());
  EXPECT_EQ(pools.GetAllPoolInfo().at("things").ToString(), "things: Available=3, Total=3");
  // The third was returned first and would be the next one out. Destroyed while waiting, it must
  // be passed over in favour of the second.
  Destroy(third);
  EXPECT_EQ(pools.Get("things"), second);

  pool.Clear();
  EXPECT_FALSE(first);
  // Kept in a Ref, which turns false when the object is destroyed, so its end can be seen after
  // the pool is gone.
  const Ref<Object> holder = pool.Holder();
  EXPECT_TRUE(pools.RemovePool("things"));
  EXPECT_FALSE(pools.RemovePool("things"));
  EXPECT_FALSE(holder);
  pools.CreatePool("more", MakeThing);
  pools.ClearAllPools();
  EXPECT_FALSE(pools.Get("more"));
  EXPECT_TRUE(second) << "what is handed out is not the pool's";
}

TEST_F(FieldParts, AnEffectGoesBackThreeSecondsAfterItsLastPlay) {
  VfxCreater& effects = *FindComponent<VfxCreater>();
  for (const char* name : {VfxCreater::LevelUpVfx, VfxCreater::FarmAddVfx, VfxCreater::SmithVfx}) {
    const Ref<VfxObj> effect = effects.GetVfx(name, scene.Owner());
    RunSeconds(1);
    // Played again after one second. Had the first three seconds still counted, the effect would
    // be gone two seconds from here, yet it must last 2.9. Shortly after three it is back in its
    // pool.
    effect->PlayerVfx(effects.poolManager, name, true, 3);
    RunSeconds(2.9f);
    EXPECT_TRUE(effect->Owner().IsActiveInScene());
    RunSeconds(0.2f);
    EXPECT_EQ(effects.poolManager->GetPool(name)->Count(), PoolManager::kUsualCapacity);
  }
  scene.showsPictures = false;
  EXPECT_FALSE(effects.GetVfx(VfxCreater::SmithVfx, scene.Owner()));
}

TEST_F(FieldParts, FourSoundsPlayAtATimeAndNoClipTwiceInAMoment) {
  Non3DBattleAudioManager& audio = *Non3DBattleAudioManager::Instance;
  // The same clip is asked for three times with a gap of 0.05 seconds. The request in the same
  // frame starts it, the one three frames later is refused, and the one six frames later is heard
  // beside the first.
  for (const auto [frames, playing] : {std::pair{0, 1}, {3, 1}, {3, 2}}) {
    RunFrames(frames);
    audio.RequestAttackSound("troopUpSfx", 1, 0.05f);
    EXPECT_EQ(audio.PlayingCount(), playing);
  }
  // Two are playing and three more are asked for. One of the five must be dropped, as four is the
  // limit.
  audio.RequestBulkAttackSounds(std::vector<std::string>{"cast_leaf", "hit_blade", "cast_spell"}, 1);
  EXPECT_EQ(audio.PlayingCount(), 4);
  EXPECT_TRUE(RunUntil([&] { return audio.PlayingCount() == 0; }));
}

TEST_F(FieldParts, TheCameraGlidesAfterItsTargetWhileThereIsOne) {
  FollowCamera& camera = *Object::Make("Follower")->Add<FollowCamera>();
  camera.target = Object::Make("Target");
  camera.offset = {0, 20, -20};
  // One frame lets the camera settle before its target jumps.
  RunFrames();
  camera.target->SetPosition(At(30));
  RunFrames();
  // After a jump of 30 the camera has moved by 1 in a single frame: it glides and does not snap.
  EXPECT_LT(glm::distance(camera.Owner().Position(), At(1) + camera.offset), 0.001f);
  Destroy(camera.target);
  RunFrames();
  EXPECT_FALSE(camera.IsEnabled());
}

TEST_F(FieldParts, AGroupIsNumberedFromFarToNear) {
  const Ref<Object> group = Object::Make("Group");
  // The depth belongs to the stand and the order to the sprite below it, as with the real things
  // of a land.
  const auto add = [&](std::string name, float z) {
    const Ref<Object> stand = Object::Make("Stand", group);
    stand->SetPosition(At(0, z));
    return Object::Make(name, stand)->Add<WorldSprite>();
  };
  const Ref<WorldSprite> tower = add("tower", -1);
  tower->Owner().Add<MeshChangeSort>();
  group->Add<UnitsSortC>();
  RunFrames();
  EXPECT_EQ(tower->order, 2) << "alone it keeps its fixed order";

  const Ref<WorldSprite> far = add("far", 3), effect = add("effect", 0);
  effect->Owner().SetTag("SkillOrBuffEffect");
  RunFrames();
  // The far one at z = 3 gets 10 and the tower at -1 gets 11, so the nearer is drawn over it. The
  // tagged effect is not numbered and stays at 0.
  EXPECT_THAT((std::array{far->order, tower->order, effect->order}), testing::ElementsAre(10, 11, 0));
  far->Owner().Parent()->SetActive(false);
  EXPECT_THAT(group->Add<ObsThing>()->obsTrans, testing::SizeIs(4));
}

}  // namespace
}  // namespace ember
