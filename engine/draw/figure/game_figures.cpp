/*
 * Opens one library of figures to the rest of the engine, by name or by path, and builds objects
 * that wear a figure from it.
 */
#include "engine/draw/figure/game_figures.h"

#include "engine/base/build.h"
#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/draw/figure/animator.h"
#include "engine/draw/figure/figure.h"
#include "engine/ui/rect.h"

namespace ember {

FigureLibrary& GameFigures() {
  // Made at the first call and not deleted, so pointers to its figures hold until the program
  // ends.
  static auto* const library =
      new FigureLibrary(ContentFolder() / "figures", [](const std::string& problem) { LogError("{}", problem); });
  return *library;
}

const FigureData* FindFigure(std::string_view nameOrPath) {
  // The path "a/b/yunlan" gives "yunlan". Without a slash rfind gives npos, and npos + 1 wraps to
  // 0, which keeps the whole name.
  return GameFigures().Find(nameOrPath.substr(nameOrPath.rfind('/') + 1));
}

void ParseValue(std::string_view text, const FigureData*& value) {
  value = FindFigure(text);
  if (!value && !text.empty()) Fail("there is no figure \"{}\"", text);
}

Ref<Object> MakeFigureObject(std::string_view nameOrPath) {
  const FigureData* data = FindFigure(nameOrPath);
  if (!data) return {};
  const Ref<Object> object = Object::Make(data->name);
  object->Add<Figure>()->SetData(data);
  object->Add<Animator>();
  return object;
}

Ref<Object> MakeFigureWidget(std::string_view nameOrPath) {
  const Ref<Object> object = MakeFigureObject(nameOrPath);
  if (object) object->Add<Rect>();
  return object;
}

}  // namespace ember
