// One creature in one tier, as plain data that never changes: its rig, what it wears, how it stands and how it fights.
#pragma once

#include <glm/vec2.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/figure/model/rig.h"

namespace ember {

// The height of a plain soldier in units of the drawings.
constexpr float kFigureHeight = 240;

// What a part's symbol says about itself.
struct PartMarks {
  std::optional<glm::vec2> tip;   // where shots leave and charms hang
  std::optional<glm::vec2> hold;  // a second grip, for the far hand
  float icon = 0;                 // least width of a head icon that shows this part well
};

// One picture on the figure's page.
struct FigurePiece {
  enum class Form { Bare, Outlined, Rim };  // Rim: the outline's shape alone, laid under all parts of a line
  std::string drawing;
  Form form = Form::Bare;
  bool far = false;      // a little darker
  bool carrier = false;  // in the colours of the mount
  float scale = 1;       // how large the figure shows it
  std::string sprite;
};

constexpr int kNoPiece = -1;

struct WornPart {
  int piece = kNoPiece, rim = kNoPiece;
};

struct DressedSlot {
  WornPart own;
  ByName<WornPart> swaps;
  PartMarks marks;
};

// A rig as one creature wears it. A rider has two.
struct FigureBody {
  const Rig* rig = nullptr;
  std::vector<DressedSlot> slots;  // by slot
  std::vector<BoneMove> stance;    // by bone; its scale reaches all bones below
  std::vector<BoneMove> build;     // by bone; its scale shapes that bone alone
  ByName<std::string> colours;
  float size = 1;
};

// Points are in world units at scale 1, from the feet of a figure that faces right, y up.
struct FigureFight {
  std::string shot = "slash";  // the word of the attack template
  std::string hits, dies;      // the words of the sounds
  int heads = 1;               // so many shoot on display
  glm::vec2 attackPoint{0, 0};
  std::vector<glm::vec2> headPoints;  // above the head, from the middle outwards
  float height = 1;                   // of the top of the head
};

enum class FigureGroup {
  Base,       // only a parent or a mount of others
  Plain,      // NAME
  Tiered,     // NAME_Lv0 to NAME_Lv2, each with a head icon; NAME is the first
  Portrayed,  // NAME and the small NAME_Q, with a bust and a head icon
  Single,     // NAME, with a head icon like a tier's
  Drawn,      // NAME, without a page: it only stands in drawings
};

struct FigureData {
  std::string name;
  std::string family;  // the name without its ending
  std::string atlas;   // holds the pieces
  std::string where;   // "file:line"
  FigureGroup group = FigureGroup::Plain;
  int tier = 0;
  FigureBody body;
  std::optional<FigureBody> mount;
  std::vector<FigurePiece> pieces;
  ByName<std::string> names;  // other names of clips
  int shadowPiece = kNoPiece;
  float shadow = 1;       // size of the ground shadow against a soldier's
  IconSquare iconChange;  // added to the squares of the icons
  FigureFight fight;

  // By its own name or another ("atk", "move"); none when missing.
  const FigureClip* FindClip(std::string_view clip) const;
  bool HasAnimation(std::string_view clip) const { return FindClip(clip) != nullptr; }
  std::vector<std::string> Animations() const;
};

}  // namespace ember
