/*
 * Fills the hall with the buildings whose marks are set and with units of the main formation.
 * OnStart shows the buildings without their rise and asks for the army after a short delay;
 * ShowArmy repeats that wait until the formation has arrived, then remembers its text so that an
 * unchanged one is not built twice. Hero and troops all pass through SpawnUnit, which lists them
 * for removal at the next change and gives each an AniToAtk with this hall as its practice ground.
 */
#include "game/screens/lobby/hall/game_hall_manager.h"

#include "engine/app/application.h"
#include "engine/draw/particles/particles.h"
#include "engine/object/types.h"
#include "engine/time/tween.h"
#include "game/combat/look/depth_sorter.h"
#include "game/combat/unit/ani_to_atk.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/core/time_helper.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/guide_marks.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

const RegisterComponent<GameHallManager> kRegistered("GameHallManager");

constexpr float kArmyDelay = 0.5f;
constexpr size_t kMostTroops = 3;
constexpr int kBestSmallQuality = 5;
constexpr float kHeroScale = 0.08f;
constexpr float kSmallScale = 0.05f;
constexpr float kSeesDummiesWithin = 1000;
// That of the dummies too: before the scenery, behind the shots.
constexpr int kRingOrder = -20000;

// Meant for qualities above kBestSmallQuality: 6 gives 1 * 0.02 + 0.06 = 0.08, and 7 gives 0.10.
float LargeScale(int quality) { return static_cast<float>(quality - kBestSmallQuality) * 0.02f + 0.06f; }

void Rise(Object& building) {
  PlayParticles(building);
  // Starts wide and squat; OutBack overshoots the full size a little before it settles there.
  building.SetLocalScale({1.06f, 0.8f, 0.8f});
  ScaleTo(building, Vec3(1), 0.45f)->SetEase(Ease::OutBack);
}

void DrawLowerInFront(Object& unit) {
  const Ref<RendenrSort> sorter = unit.GetOrAdd<RendenrSort>();
  sorter->sortAxis = RendenrSortAxis::Z;
  sorter->rendenrType = RendenrType::Troop;
  sorter->AddOrder = kRingOrder;
}

}  // namespace

void GameHallManager::UpdateJianzhu() {
  if (Instance) Instance->ShowBuildings(true);
}

void GameHallManager::ShowXunLian() {
  if (Instance) Instance->ShowArmy();
}

void GameHallManager::OnDisabled() { Application::SetCalm(false); }

void GameHallManager::OnStart() {
  Application::SetCalm(true);
  ShowBuildings(false);
  ShowArmySoon();
}

void GameHallManager::ShowBuildings(bool newOnesRise) const {
  const std::pair<Ref<Object>, bool> buildings[] = {{guyongbingying, HasGuideMark(kCampMark)},
                                                    {tiejiangpu, HasGuideMark(kSmithyMark)},
                                                    {Xunlianchang, HasGuideMark(kTrainingGroundMark)},
                                                    {yuanzheng, true}};
  for (const auto& [building, stands] : buildings) {
    // Must be read before SetActive, which would wipe out the difference between a new building
    // and one that already stood.
    const bool isNew = stands && !building->IsActive();
    building->SetActive(stands);
    if (isNew && newOnesRise) Rise(*building);
  }
}

void GameHallManager::ShowArmySoon() {
  TimeHelper::Invoke(
      [hall = Ref(this)] {
        // The hall may have gone during the delay, so the reference is tested before use.
        if (hall) hall->ShowArmy();
      },
      kArmyDelay);
}

void GameHallManager::ShowArmy() {
  const auto* formation = Player().GetFormationDatasDict().Find(kMainFormation);
  if (!formation) return ShowArmySoon();
  // The remembered text starts empty, so an empty formation also counts as unchanged and nothing
  // is built.
  if ((*formation)->formation == oldFormationStr) return;
  oldFormationStr = (*formation)->formation;
  // The list is emptied as it is handed over, so the new units start from a clean one.
  for (const Ref<Object>& unit : std::exchange(xunlianObjList, {})) Destroy(unit);

  FormationSlots slots = ParseFormation(oldFormationStr);
  if (!slots.heroes.empty()) ShowHero(slots.heroes.front());
  // Zeros stand for no troop. Without them the others close up: 0, 12, 0, 7 becomes 12 and 7,
  // which take the first two places.
  std::erase(slots.troops, 0);
  // Position 0 is the hero's. Troop 0 gets positions 1 and 2, troop 1 gets 3 and 4, troop 2 gets 5
  // and 6, so a full army needs seven entries in armyTranList.
  for (size_t k = 0; k < std::min(slots.troops.size(), kMostTroops); ++k) ShowTroop(slots.troops[k], 2 * k + 1);
}

void GameHallManager::ShowHero(int heroId) {
  const Rec<Creature> hero = Tables().GetBaseCreatureDataByID(heroId);
  if (hero) SpawnUnit(TempDataSave::GetUnitPrefab(hero->Icon + "_Q", heroId), armyTranList.at(0), kHeroScale);
}

// The formation names a troop by its base id; the level picks the id whose model is shown. Up to
// quality 5 the troop appears as two small models, one at each position. Above that, a single
// larger one stands at the second position only.
void GameHallManager::ShowTroop(int troopId, size_t firstPosition) {
  const int level = Player().GeBuduiDataById(troopId)->buduiLevel;
  const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(Tables().GetTrueTroopidByBaseID(troopId, level));
  if (!troop) return;
  const Template model = TempDataSave::GetTroopPerfab(troop->Icon, std::to_string(troop->Camp));
  const bool isLarge = troop->Quality > kBestSmallQuality;
  if (!isLarge) SpawnTroop(model, armyTranList.at(firstPosition), kSmallScale);
  SpawnTroop(model, armyTranList.at(firstPosition + 1), isLarge ? LargeScale(troop->Quality) : kSmallScale);
}

void GameHallManager::SpawnTroop(Template model, Ref<Object> position, float size) {
  const Ref<AniToAtk> practice = SpawnUnit(model, position, size);
  // SpawnUnit returns nothing when no model could be made, hence the test.
  if (practice) practice->bulletVfxSize = practice->Owner().Get<AniToEvent>()->gameHallVfxSize;
}

Ref<AniToAtk> GameHallManager::SpawnUnit(Template model, Ref<Object> position, float size) {
  const Ref<Object> unit = Instantiate(model, {.parent = position});
  if (!unit) return {};
  // Listed at once, since ShowArmy removes only what it finds in this list.
  xunlianObjList.push_back(unit);
  unit->SetLocalScale(Vec3(size));
  unit->GetOrAdd<AniToEvent>()->stopSendMsg = true;
  DrawLowerInFront(*unit);
  const Ref<AniToAtk> practice = unit->Add<AniToAtk>();
  practice->ground = Owner();
  return practice;
}

// Null when there are no dummies, or when even the nearest is 1000 units away or more.
Ref<Object> GameHallManager::FindClosetTarget(const Object& unit) const {
  if (targetTranList.empty()) return nullptr;
  const auto distance = [&](Ref<Object> dummy) { return glm::distance(unit.Position(), dummy->Position()); };
  const Ref<Object> closest = std::ranges::min(targetTranList, {}, distance);
  return distance(closest) < kSeesDummiesWithin ? closest : nullptr;
}

// Unlike FindClosetTarget it has no answer for an empty list, so the scene needs at least one
// dummy.
Ref<Object> GameHallManager::RandTarget() { return targetTranList.at(dice_.Int(0, std::ssize(targetTranList))); }

}  // namespace ember
