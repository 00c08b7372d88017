// All services, in the order in which they are made.
#include "game/core/locator.h"

#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/asset_systems.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/game_system.h"
#include "game/framework/scene_system.h"
#include "game/framework/screen_controller.h"
#include "game/framework/sound_system.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// Each stands in the map before the next is made.
template <class... Kinds>
void RegisterInOrder(auto& services) {
  ((services.contains(typeid(Kinds)) || services.emplace(typeid(Kinds), std::make_unique<Kinds>()).second), ...);
}

}  // namespace

void TesselFramework::InitSystem() {
  RegisterInOrder<IUIModuleSystem, ILoadAsssetSystem, IUILoadAsssetSystem, ISoundSystem, ISceneSystem, GameSystem>(
      systems);
}

void TesselFramework::InitController() {
  RegisterInOrder<IUIModuleController, IAtlasController, IAllConfigController, IPlayerDataController>(Controllers);
}

void TesselFramework::Init() {
  InitSystem();
  InitController();
}

FGameMain& FGameMain::Instance() {
  static FGameMain* main = nullptr;
  if (main) return *main;
  main = new FGameMain;  // stored first: a service that is being made may ask for those before it
  main->Init();
  return *main;
}

}  // namespace ember
