// Things of which there is one.
#pragma once

#include <typeinfo>
#include <utility>

#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/base/symbol.h"
#include "engine/object/scene.h"

namespace ember {

// One for the life of the process: its object survives scene changes, and a second component removes itself.
template <class T>
class SingleInstanceComponent : public Component {
 public:
  static inline Ref<T> Instance;

  void OnCreated() final {
    if (Instance) {
      LogWarning("Removing superfluous {} from scene.", Type().name);
      return Destroy(Ref<Component>(this));
    }
    Instance = static_cast<T*>(this);
    KeepAcrossScenes(Owner());
    OnAwake();
  }
  void OnDestroyed() final {
    if (Instance.Get() == this) Release();
  }

 protected:
  // Both for the kept instance only.
  virtual void OnAwake() {}
  virtual void Release() {}
};

// A plain object, one for the process, made at its first use.
template <class T>
class SingleInstance {
 public:
  static T& Instance() { return Immortal<T>(); }

 protected:
  SingleInstance() {
    static bool exists = false;
    if (std::exchange(exists, true)) LogError("Removing superfluous {} from scene.", ReadableSymbol(typeid(T).name()));
  }
};

// One for each scene: a second takes its whole object with it.
template <class T>
class SingletonOne : public Component {
 public:
  static inline Ref<T> Instance;

  void OnCreated() final {
    if (Instance) return Destroy(Ref(Owner()));
    Instance = static_cast<T*>(this);
    OnAwake();
  }

 protected:
  // For the kept instance only.
  virtual void OnAwake() {}
};

}  // namespace ember
