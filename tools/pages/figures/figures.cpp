/*
 * Brings figures into the page maker in two passes. The first shares the part files and then each
 * figure's stance as a symbol; the stance refers to parts by id, so they must be known before it.
 * The second orders one sprite for each piece and the icons that the figure's group calls for,
 * with pictures resolved by a FigurePainter from the same library. Mistakes go to the workshop, so
 * that one broken figure does not keep the others from their pages.
 */
#include "tools/pages/figures/figures.h"

#include <set>

#include "engine/base/files.h"
#include "engine/draw/figure/model/pose.h"
#include "tools/pages/figures/figure_painter.h"

namespace ember {
namespace {

struct Sharpness {
  float density, shown;
};

// A hero fills a screen 600 units high; a soldier is seldom shown above 400, and mostly at 90.
constexpr Sharpness kPortrayedSharpness{2.5f, 1.1f}, kOtherSharpness{1.75f, 0.7f};

struct IconRule {
  FigureGroup group;
  const char *atlas, *ending;
  IconSquare (*square)(const FigureData&);
  float units;
};

// Every row that fits the group makes an icon: a portrayed figure gets a bust under its own name
// and a head with the ending "_head". A group without a row gets none.
constexpr IconRule kIconRules[] = {
    {FigureGroup::Tiered, "Budui", "", HeadSquare, 128},
    {FigureGroup::Single, "Budui", "", HeadSquare, 128},
    {FigureGroup::Portrayed, "Hero", "", BustSquare, 192},
    {FigureGroup::Portrayed, "Hero", "_head", HeadSquare, 128},
};

void AddFigure(const FigureData& figure, FigurePainter& painter, Workshop& workshop) {
  const auto [density, shown] = figure.group == FigureGroup::Portrayed ? kPortrayedSharpness : kOtherSharpness;
  for (const FigurePiece& piece : figure.pieces) {
    // Pieces are trimmed to their paint. Icons below are not, so they keep their full square: 128
    // units at density 2 are 256 pixels.
    workshop.Add(figure.atlas, {.name = piece.sprite,
                                .drawing = painter.PieceOf(figure, piece, density, shown),
                                .trim = true,
                                .where = figure.where});
  }
  for (const IconRule& rule : kIconRules) {
    if (rule.group != figure.group) continue;
    workshop.Add(rule.atlas, {.name = figure.name + rule.ending,
                              .drawing = painter.IconOf(figure, rule.square(figure), rule.units),
                              .where = figure.where});
  }
}

}  // namespace

void ShareFigures(const std::filesystem::path& content, DrawingLibrary& library, Workshop& workshop) {
  for (const std::filesystem::path& file : FilesBelow(content / "figures", ".svg")) {
    workshop.Reporting([&] { library.Share(file); });
  }
  FigureLibrary figures(content / "figures", [](const std::string&) {});  // AddFigures tells their mistakes
  for (const std::string& name : figures.Names()) {
    const FigureData* figure = figures.Find(name);
    if (figure) workshop.Reporting([&] { library.Share(StanceSymbol(*figure), figure->where); });
  }
}

void AddFigures(const std::filesystem::path& content, const DrawingLibrary& library, Workshop& workshop) {
  std::set<std::string> told;  // a mistake in a parent's row comes up in each of its children
  const auto report = [&](const std::string& problem) {
    if (told.insert(problem).second) workshop.Report(problem);
  };
  FigureLibrary figures(content / "figures", report);
  FigurePainter painter(library);
  for (const std::string& name : figures.Names()) {
    // The try stands inside the loop, so a DrawingError ends only this figure. Pieces ordered
    // before the error stay ordered.
    try {
      const FigureData* figure = figures.Find(name);
      // Drawn figures get no sprites or icons here, though ShareFigures still makes their symbols.
      if (figure && figure->group != FigureGroup::Drawn) AddFigure(*figure, painter, workshop);
    } catch (const DrawingError& error) {
      report(error.what());
    }
  }
}

}  // namespace ember
