// Contact sheets of figures, posed and composed by the same code as in the game.
#include <fmt/format.h>
#include <fnmatch.h>

#include <algorithm>

#include "engine/draw/figure/model/compose.h"
#include "tools/pages/figures/figure_painter.h"
#include "tools/pages/figures/figures.h"

namespace ember {
namespace {

// Opaque colours with alpha in the top byte: the ground of a cell, the ground of an event's
// moment, and what shows between cells.
constexpr uint32_t kPaper = 0xffe4cea2, kGold = 0xfff6d680, kWood = 0xff4c2a1e;
constexpr std::string_view kMoves[] = {"idle", "walk", "atk", "cast", "hurt", "die", "cheer"};
// A sheet of moves has 4 * 4 = 16 columns, so its cells are 1920 / 16 = 120 pixels wide.
constexpr int kMomentsPerMove = 4, kMovesPerRow = 4, kFiguresPerRow = 9, kSheetWidth = 1920;
// A cell spans 420 figure units each way, and the feet stand nine tenths of the way down.
constexpr float kCellUnits = 420, kFeetHeight = 0.9f;

// Paints every piece once, then composes as many poses from those paintings as are asked for.
// `pictures_` points into the pixels that `bitmaps_` owns, so the bitmaps must stay unchanged for
// as long as the object prints.
class SheetFigure {
 public:
  SheetFigure(const FigureData& figure, FigurePainter& painter, int cell) : figure_(figure), cell_(cell) {
    bitmaps_.reserve(figure.pieces.size());
    for (const FigurePiece& piece : figure.pieces) {
      // Pieces get 1.4 times the pixels that the cell needs, before PieceOf rounds to quarters. A
      // 120 pixel cell asks for 1.4 * 120 / 420 = 0.4, which at scale 1 becomes 0.5.
      const Drawing picture = painter.PieceOf(figure, piece, 1.4f * cell / kCellUnits, 0.7f);
      const Bitmap& bitmap = bitmaps_.emplace_back(Rasterise(picture));
      // The transform leads from the bitmap's pixels back to figure units: divide by the density,
      // then move to the corner of the painted box.
      pictures_.push_back({bitmap.pixels.data(),
                           bitmap.width,
                           {bitmap.width, bitmap.height},
                           Affine::Of({picture.box.x, picture.box.y}, 0, glm::vec2(1 / picture.density))});
    }
  }

  void Print(ClipMoment moment, uint32_t ground, int column, int row, Bitmap& sheet) const {
    std::vector<PlacedPiece> pose;
    PoseFigure(figure_, moment, {}, pose);
    ComposedPose composed = ComposePose(pose, pictures_, glm::vec2(cell_ / kCellUnits));
    // The cell is 2 pixels smaller than its place and is laid 1 pixel in, which leaves a line of
    // wood around it.
    Bitmap picture(composed.size.x, composed.size.y), cell(cell_ - 2, cell_ - 2, ground);
    picture.pixels = std::move(composed.pixels);
    // `composed.corner` is relative to the figure's origin at its feet, so it is added to the
    // point where they stand: 60, 108 in a cell of 120.
    LayOver(cell, picture, cell_ / 2 + composed.corner.x, static_cast<int>(cell_ * kFeetHeight) + composed.corner.y);
    LayOver(sheet, cell, column * cell_ + 1, row * cell_ + 1);
  }

  // A clip with an event is shown before it, at it, just after it and near its end.
  void PrintMove(const FigureClip& clip, int column, int row, Bitmap& sheet) const {
    // An event at time 0 counts as none. With length 1 and an event at 0.4 the moments are 0.2,
    // 0.4, 0.6 and 0.85; without one they are 0, 0.25, 0.5 and 0.75.
    const float hit = clip.events.empty() ? 0 : clip.events.front().time;
    const float aroundHit[kMomentsPerMove] = {hit / 2, hit, hit + (clip.length - hit) / 3, clip.length * 0.85f};
    for (int i = 0; i < kMomentsPerMove; ++i) {
      const float time = hit > 0 ? aroundHit[i] : clip.length * i / kMomentsPerMove;
      Print({&clip, time}, hit > 0 && i == 1 ? kGold : kPaper, column + i, row, sheet);
    }
  }

 private:
  const FigureData& figure_;
  int cell_;
  std::vector<Bitmap> bitmaps_;
  std::vector<PiecePixels> pictures_;
};

// A name without a star may also be one that has no page of its own, such as a small figure's.
std::vector<const FigureData*> Matching(FigureLibrary& library, const std::vector<std::string>& patterns) {
  std::vector<const FigureData*> figures;
  for (const std::string& pattern : patterns) {
    // An exact name is tried alone; otherwise the pattern runs over all listed names. Names that
    // Find does not give are passed over, and a figure that fits two patterns comes twice.
    for (const std::string& name : library.Find(pattern) ? std::vector{pattern} : library.Names()) {
      if (fnmatch(pattern.c_str(), name.c_str(), 0) == 0 && library.Find(name)) figures.push_back(library.Find(name));
    }
  }
  if (figures.empty()) throw std::runtime_error("no figure has such a name");
  return figures;
}

// Rounds up, so 10 figures at 9 a row take 2 rows.
int RowsFor(size_t count, int perRow) { return static_cast<int>((count + perRow - 1) / perRow); }

Bitmap SideBySide(const std::vector<const FigureData*>& figures, FigurePainter& painter) {
  // One or two figures still get a third of the width, so no cell is larger than 640 pixels.
  const int perRow = std::clamp(static_cast<int>(figures.size()), 3, kFiguresPerRow), cell = kSheetWidth / perRow;
  Bitmap sheet(kSheetWidth, RowsFor(figures.size(), perRow) * cell, kWood);
  for (int i = 0; i < std::ssize(figures); ++i) {
    // The temporary frees this figure's paintings before the next one is painted. The empty moment
    // gives the plain stance.
    SheetFigure(*figures[i], painter, cell).Print({}, kPaper, i % perRow, i / perRow, sheet);
    fmt::print("{}{}", figures[i]->name, (i + 1) % perRow && i + 1 < std::ssize(figures) ? ' ' : '\n');
  }
  return sheet;
}

Bitmap Moving(const std::vector<const FigureData*>& figures, FigurePainter& painter) {
  const int cell = kSheetWidth / (kMovesPerRow * kMomentsPerMove), rows = RowsFor(std::size(kMoves), kMovesPerRow);
  Bitmap sheet(kSheetWidth, static_cast<int>(figures.size()) * rows * cell, kWood);
  for (int i = 0; i < std::ssize(figures); ++i) {
    const SheetFigure figure(*figures[i], painter, cell);
    // A figure with none of the usual clips, such as an effect, shows its own.
    std::vector<std::string> names(std::begin(kMoves), std::end(kMoves));
    if (!figures[i]->HasAnimation(kMoves[0])) names = figures[i]->Animations();
    // The sheet has room for only as many moves as `kMoves` has, so further names are dropped.
    names.resize(std::min(names.size(), std::size(kMoves)));
    for (int move = 0; move < std::ssize(names); ++move) {
      const FigureClip* clip = figures[i]->FindClip(names[move]);
      // Move 5 starts at column 5 % 4 * 4 = 4 in the figure's second row. A missing clip leaves
      // its four cells as bare wood.
      if (clip) figure.PrintMove(*clip, move % kMovesPerRow * kMomentsPerMove, i * rows + move / kMovesPerRow, sheet);
    }
    fmt::print("{}: {}\n", figures[i]->name, fmt::join(names, " "));
  }
  return sheet;
}

}  // namespace

Bitmap FigureSheet(const std::filesystem::path& content, const DrawingLibrary& library,
                   const std::vector<std::string>& patterns, bool moves) {
  const auto report = [](const std::string& problem) { fmt::print(stderr, "{}\n", problem); };
  FigureLibrary figures(content / "figures", report);
  FigurePainter painter(library);
  return (moves ? Moving : SideBySide)(Matching(figures, patterns), painter);
}

}  // namespace ember
