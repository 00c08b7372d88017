// The services that live as long as the process: systems (events, assets, sound, scenes) and controllers, which own
// state (screens, atlases, tables, the player). They are made on first use, in one fixed order, and each may use those
// before it. A service's header has a short way to it, such as Audio() or Tables().
#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

namespace ember {

struct IFSystem {
  virtual ~IFSystem() = default;
};
struct IFController {
  virtual ~IFController() = default;
};

class TesselFramework {
 public:
  // Null for a type that is not registered.
  template <class T>
  T* GetSystem() const {
    return Find<T>(systems);
  }
  template <class T>
  T* GetController() const {
    return Find<T>(Controllers);
  }

  // Makes the services that are not there yet.
  void Init();

 private:
  void InitSystem();
  void InitController();

  template <class Base>
  using Services = std::unordered_map<std::type_index, std::unique_ptr<Base>>;

  template <class T, class Base>
  static T* Find(const Services<Base>& services) {
    const auto found = services.find(typeid(T));
    return found == services.end() ? nullptr : static_cast<T*>(found->second.get());
  }

  Services<IFSystem> systems;
  Services<IFController> Controllers;
};

class FGameMain : public TesselFramework {
 public:
  static FGameMain& Instance();
};

// The registered T, looked up once.
template <class T>
T& Service() {
  static T* service = nullptr;
  if (service) return *service;
  if constexpr (std::is_base_of_v<IFSystem, T>) {
    service = FGameMain::Instance().GetSystem<T>();
  } else {
    service = FGameMain::Instance().GetController<T>();
  }
  return *service;
}

}  // namespace ember
