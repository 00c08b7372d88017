#include "tools/pages/figures/figure_painter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <glm/common.hpp>

namespace ember {
namespace {

constexpr float kOutline = 3.2f;
constexpr float kIconDensity = 2;
constexpr float kBoxMargin = 12;

// Against the square that the rig gives. Beyond it the face would be too small at 64 units, so the hat is cut instead.
constexpr float kLargestSquare = 1.24f;

// No part reaches further from the 256 box, or from its grip.
constexpr UnitBox kPartsPlane{-256, -256, 672, 608};

// An icon tells its tier by what lies behind the head, by a badge before it, and by making room for the crest.
struct TierMarks {
  const char *ground, *badge;
  float widening;
};
constexpr TierMarks kTierMarks[] = {
    {"ground", nullptr, 0}, {"tier.disc", "tier.silver", 0.14f}, {"tier.rays", "tier.gold", 0.22f}};

// Mostly upwards and backwards, where crests lean.
IconSquare Widened(const IconSquare& square, float share) {
  return {square.corner - glm::vec2(0.7f, 0.8f) * square.size * share, square.size * (1 + share)};
}

// Makes room for a tall hat or antlers; the chin stays where it is.
IconSquare RaisedTo(const IconSquare& square, float top, float largest) {
  const float more = std::max(0.0f, std::min(square.corner.y - top, largest - square.size));
  return {square.corner - glm::vec2(more / 2, more), square.size + more};
}

Skin SkinOf(const FigureData& figure, const FigurePiece& piece) {
  Skin skin = (piece.carrier ? *figure.mount : figure.body).colours;
  skin.erase("ground");
  if (skin["light"] == "-") skin.erase("light");
  return skin;
}

// A larger part gets no thicker outline than the others.
std::string BodyOf(const FigurePiece& piece, std::string_view values = "") {
  std::string body = fmt::format("<use href='#{}'{}/>", piece.drawing, values);
  const auto wash = [](std::string_view colour, float opacity) {
    return fmt::format("<g fx='clip'><rect x='{}' y='{}' width='{}' height='{}' fill='{}' opacity='{}'/></g>",
                       kPartsPlane.x, kPartsPlane.y, kPartsPlane.width, kPartsPlane.height, colour, opacity);
  };
  if (piece.far) body += wash("#1e0c1c", 0.3f);
  if (piece.form == FigurePiece::Form::Bare) return fmt::format("<g fx='fade 1'>{}</g>", body);
  return fmt::format("<g fx='grow {:.2f} #1a0c0c'>{}</g>", kOutline / std::sqrt(piece.scale), body);
}

std::string Placed(const Affine& at, const std::string& body) {
  return fmt::format("<g transform='matrix({:.4f} {:.4f} {:.4f} {:.4f} {:.2f} {:.2f})'>{}</g>", at.x.x, at.x.y, at.y.x,
                     at.y.y, at.origin.x, at.origin.y, body);
}

std::vector<PlacedPiece> StanceOf(const FigureData& figure) {
  std::vector<PlacedPiece> pose;
  PoseFigure(figure, {}, {}, pose);
  return pose;
}

std::string Shaded(const std::string& colour, float factor) {
  const unsigned long rgb = std::strtoul(colour.c_str(), nullptr, 16);
  const auto channel = [&](int shift) { return std::min(255, static_cast<int>((rgb >> shift & 255) * factor)); };
  return fmt::format("{:02x}{:02x}{:02x}", channel(16), channel(8), channel(0));
}

bool Touches(const Affine& place, const UnitBox& box, float units) {
  const glm::vec2 half = glm::vec2(box.width, box.height) / 2.0f;
  const glm::vec2 away = glm::abs(place * (glm::vec2(box.x, box.y) + half) - units / 2);
  const glm::vec2 reach = glm::abs(place.x) * half.x + glm::abs(place.y) * half.y + units / 2;
  return away.x < reach.x && away.y < reach.y;
}

}  // namespace

std::string StanceSymbol(const FigureData& figure) {
  std::string body;
  for (const PlacedPiece& placed : StanceOf(figure)) {
    const FigurePiece& piece = figure.pieces[placed.piece];
    std::string colours;
    for (const auto& [name, colour] : SkinOf(figure, piece)) colours += fmt::format(" {}='{}'", name, colour);
    body += Placed(placed.place, BodyOf(piece, colours));
  }
  return fmt::format("<symbol id='figure.{}'>{}</symbol>", figure.name, body);
}

// A rough, small painting tells how little of the plane needs painting in full.
UnitBox FigurePainter::BoxOf(const FigureData& figure, const FigurePiece& piece) {
  constexpr float kUnitsPerPixel = 4;
  if (const auto known = boxes_.find(piece.drawing); known != boxes_.end()) return known->second;
  const Layer layer = library_.Resolve(BodyOf({.drawing = piece.drawing}), SkinOf(figure, piece), figure.where);
  const PixelBox box = PaintedBox(Rasterise({kPartsPlane, 1 / kUnitsPerPixel, 1, layer}));
  return boxes_[piece.drawing] = {
             kPartsPlane.x + box.x * kUnitsPerPixel - kBoxMargin, kPartsPlane.y + box.y * kUnitsPerPixel - kBoxMargin,
             box.width * kUnitsPerPixel + 2 * kBoxMargin, box.height * kUnitsPerPixel + 2 * kBoxMargin};
}

// Of all that sits rigidly on the head, with a little air above it; plumes and crests have bones of their own.
float FigurePainter::TopOfHead(const FigureData& figure, const std::vector<PlacedPiece>& pose) {
  const Rig& rig = *figure.body.rig;
  float top = 0;
  for (size_t slot = 0; slot < rig.slots.size(); ++slot) {
    const auto placed = std::ranges::find(pose, figure.body.slots[slot].own.piece, &PlacedPiece::piece);
    if (rig.slots[slot].bone != rig.headBone || placed == pose.end()) continue;
    const UnitBox box = BoxOf(figure, figure.pieces[placed->piece]);
    top = std::min(top, (placed->place * glm::vec2(box.x + box.width / 2, box.y + kBoxMargin * 0.75f)).y);
  }
  return top;
}

Drawing FigurePainter::PieceOf(const FigureData& figure, const FigurePiece& piece, float density, float shown) {
  // Quarters, so that the box, a multiple of 4 units, is whole pixels, and tiers that differ little share paintings.
  const float stepped = std::max(1.0f, std::round(density * piece.scale * 4)) / 4;
  return {BoxOf(figure, piece), stepped, shown, library_.Resolve(BodyOf(piece), SkinOf(figure, piece), figure.where)};
}

Drawing FigurePainter::IconOf(const FigureData& figure, IconSquare square, float units) {
  const TierMarks& marks = kTierMarks[figure.tier];
  const std::vector<PlacedPiece> pose = StanceOf(figure);
  square = RaisedTo(Widened(square, marks.widening), TopOfHead(figure, pose), square.size * kLargestSquare);
  const std::string& ground = figure.body.colours.at("ground");
  const Skin shades = {{"a", Shaded(ground, 1.45f)}, {"b", ground}, {"c", Shaded(ground, 0.4f)}};
  const auto shown = [&](std::string_view drawing) {
    return library_.Resolve(fmt::format("<g transform='scale({})'><use href='#{}'/></g>", units / 128, drawing), shades,
                            figure.where);
  };
  Layer front{.treatments = {{Treatment::Kind::Clip}}};
  const Affine framing = Affine::Of({0, 0}, 0, glm::vec2(units / square.size)) * Affine::Of(-square.corner);
  for (const PlacedPiece& placed : pose) {
    const FigurePiece& piece = figure.pieces[placed.piece];
    const Affine at = framing * placed.place;
    if (placed.piece == figure.shadowPiece || !Touches(at, BoxOf(figure, piece), units)) continue;
    front.children.push_back(library_.Resolve(Placed(at, BodyOf(piece)), SkinOf(figure, piece), figure.where));
  }
  if (marks.badge) front.children.push_back(shown(marks.badge));
  return {{0, 0, units, units}, kIconDensity, 1, {.children = {shown(marks.ground), std::move(front)}}};
}

}  // namespace ember
