// The land, the layout with its points, and where one may stand.
#include <algorithm>

#include "engine/space/ground.h"
#include "game/data/tables/level_rows.h"
#include "game/framework/sound_system.h"
#include "game/level/cards/draws.h"
#include "game/level/level_parts.h"
#include "game/level/runs/land/map_tree_manager.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/units/scenery.h"

namespace ember {
namespace {

constexpr int kObstacleLayouts = 9;
constexpr Vec3 kObstaclePlace{18, 0, 0};
constexpr float kSittingReach = 10;
constexpr int kLastMonsterPool = 8;

// Null if nothing bears the tag, so a map without such a point leaves playerBornTrans or endPos
// null.
Ref<Object> FirstTagged(const std::string& tag) {
  const std::vector<Ref<Object>> all = FindTagged(tag);
  return all.empty() ? nullptr : all.front();
}

}  // namespace

void MiGongManager::MakeLand() {
  // A mode fought with cards gets no music from here unless the level is in real time.
  if (IsRealTime() || !IsNewCardBattleMode(battleWanfa)) Audio().Play(ThisLevel()->MapName, SoundLayer::BG);
  const Ref<Object> object = Instantiate("Prefabs/GuanQia/" + ThisLevel()->MapName);
  // Without a prefab of the map's name there is neither ground nor obstacles, since the layout is
  // planted through the land's own MapTreeManager.
  if (!object) return;
  MapTreeManager& land = *object->Get<MapTreeManager>();
  land.ShowGround(IsRealTime());
  BuildObstacle(land);
}

void MiGongManager::BuildObstacle(const MapTreeManager& land) {
  const int listed = ThisLevel()->ObstacleId;
  // A negative id means no obstacles, 0 draws one of the layouts, and a positive id names its
  // layout: 3 loads ObstacleP_3.
  if (listed < 0) return;
  const int id = listed > 0 ? listed : RandomInt(1, kObstacleLayouts + 1);
  const Ref<Object> layout =
      Instantiate(fmt::format("Prefabs/ObstaclePrefab/ObstacleP_{}", id), {.position = kObstaclePlace});
  for (const Ref<Object>& anchor : layout->Get<ObsThing>()->obsTrans) land.PlantTree(*anchor);
}

void MiGongManager::CreateMap(std::string_view mapName, bool needCastlePos) {
  Instantiate(fmt::format("Prefabs/RandMap/{}", mapName));
  // The tags are searched after the map is made, because the points are part of it. If castle
  // points are not asked for, castlePos keeps what it held.
  if (needCastlePos) castlePos = FindTagged("CastlePos");
  playerBornTrans = FirstTagged("PlayerPos");
  endPos = FirstTagged("PortalPos");
}

// There is only one.
int MiGongManager::RandomMap() {
  Instantiate("Prefabs/RandMap/1");
  return 1;
}

std::string MiGongManager::GetRandMapName() {
  return AnyOf<std::vector<std::string>>(
      {"MapBingXue", "MapShaMo", "MapSenLin", "MapCandy", "MapDead", "MapEvil", "MapDragon", "MapMagic"});
}

const std::vector<Ref<Object>>& MiGongManager::GetAllSpawnTrans() {
  // The list is filled only when empty. Points taken by GetRandTrans(true) stay out until the last
  // is gone; then the search brings back all that are tagged.
  if (spawnTransList.empty()) spawnTransList = FindTagged("SpawnPos");
  return spawnTransList;
}

Ref<Object> MiGongManager::GetRandTrans(bool isRemove) {
  // Fills an empty list before drawing. A removed point cannot be drawn for something else while
  // others remain; without removal, two draws may give the same point.
  GetAllSpawnTrans();
  return isRemove ? TakeAnyOf(spawnTransList) : AnyOf(spawnTransList);
}

// A rectangle whose four corners are cut off.
Vec3 MiGongManager::CheckInBoundPos(Vec3 place) {
  constexpr double kCornersFrom = 18.7;
  float x = std::clamp(place.x, -31.f, 31.f);
  const float z = std::clamp(place.z, -36.f, 36.f);
  // The nearer z is to the edge, the narrower the strip for x. At z = 30 the right side ends at
  // (35 - 30) * 1.76 + 1 = 9.8 and the left at (30 - 18) * 1.76 - 29 = -7.88, so x = 31 becomes
  // 9.8. z must be clamped before this.
  if (z > kCornersFrom) x = x > 0 ? std::min(x, (35 - z) * 1.76f + 1) : std::max(x, (z - 18) * 1.76f - 29);
  if (z < -kCornersFrom) x = x > 0 ? std::min(x, (z + 35.5f) * 1.725f - 1) : std::max(x, (z + 18) * -1.725f - 31);
  return {x, place.y, z};
}

void MiGongManager::SitPlace(bool isFly, Object& object, Vec3 place) const {
  // If no ground of the right kind lies within reach, the object goes to the place asked for. A
  // flyer takes the height of the master's own object instead of the mesh's.
  std::optional<Vec3> found = SceneMesh().Nearest(place, kSittingReach, isFly ? kFlyingArea : kWalkingArea);
  if (found && isFly) found->y = Owner().Position().y;
  object.SetPosition(found.value_or(place));
}

bool MiGongManager::CheckIsSenLin() const {
  return ThisLevel()->MapName == "MapSenLin" || ThisLevel()->MapName == "MapDragon";
}

// Levels above the last pool share it: level 12 draws from pool 8. The pools are loaded in
// OnStart, so this must not be called earlier.
int MiGongManager::GetRanDonMosId(int level) const { return AnyOf(monsPoolDict.at(std::min(level, kLastMonsterPool))); }

void MiGongManager::BackToWinPost() {
  if (curLevlePost) curPostVolume->color = *curLevlePost;
}

}  // namespace ember
