// The modules of all screens, and the four canvases on which they lie.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "game/framework/screen.h"

namespace ember {

// On the object "UIRoot" of the start scene. Each field is a canvas; a later one covers the earlier ones.
class UIRoot : public Component {
 public:
  void OnCreated() override;
  Ref<Object> GetPanelRoot(UICanvasType canvasType) const;

  EMBER_FIELDS(BgPanel, UIPanel, TopPanel, NoticeCanvas)

  Ref<Object> BgPanel, UIPanel, TopPanel, NoticeCanvas;
};

class UIModuleController : public IFController {
 public:
  // Makes a module for every row of the screen table and subscribes it to the row's events.
  void Init();
  // None while there is no such object.
  Ref<UIRoot> Root();
  // The root of a screen by its template's name; none before its first open.
  Ref<Object> RootOf(std::string_view prefabName) const;
  std::span<const std::unique_ptr<IUIModule>> Modules() const { return modules; }

 private:
  std::vector<std::unique_ptr<IUIModule>> modules;
  Ref<UIRoot> root_;
};
using IUIModuleController = UIModuleController;

inline IUIModuleController& Screens() { return Service<IUIModuleController>(); }

}  // namespace ember
