// Reads a rig text: a row at the margin opens a section, the indented rows below belong to it.
#include "engine/draw/figure/model/rig.h"

#include <fmt/format.h>

#include <algorithm>

namespace ember {
namespace {

const ByName<KeyEase> kEases = {{"in", KeyEase::In}, {"out", KeyEase::Out}, {"even", KeyEase::Even}};

glm::vec2 PointAt(const WordRow& row, size_t index) { return {row.Number(index), row.Number(index + 1)}; }

// The words replace what the base listed under that name; they are not added to it.
void ReadSet(Rig& rig, const WordRow& row) { rig.sets[row.words[0]].assign(row.words.begin() + 1, row.words.end()); }

// The parent and the twin are looked up among bones already read, and the new bone is pushed last.
// So a bone must stand below those it names and cannot name itself.
void ReadBone(Rig& rig, const WordRow& row) {
  if (rig.FindBone(row.words[0]) != kNoBone) row.Refuse(fmt::format("the bone \"{}\" stands twice", row.words[0]));
  Bone bone{.name = row.words[0], .parent = rig.BoneFor(row, row.Word(1)), .pivot = PointAt(row, 2)};
  // In "arm body 120 90 lag 0.3" the first four words are name, parent and pivot, so the options
  // begin at word 4. "lag" also takes the word after it.
  for (size_t i = 4; i < row.words.size(); ++i) {
    const std::string& word = row.words[i];
    if (word == "lag")
      bone.lag = row.Number(++i);
    else if (word == "grip")
      bone.grip = true;
    else if (word == "hang")
      bone.hang = true;
    else if (word[0] == '=')
      bone.twin = rig.BoneFor(row, word.substr(1));
    else
      row.Refuse(fmt::format("a bone cannot be \"{}\"", word));
  }
  // Bones are read before animations, so clips found here come from the base. Their key lists were
  // sized for its bones, and a new bone would have no list in them.
  if (!rig.clips.empty()) row.Refuse("a rig that builds on another keeps its bones");
  rig.bones.push_back(std::move(bone));
}

// "hand@arm" makes the slot "hand" on the bone "arm"; a plain "arm" names both slot and bone. A
// star on the first word takes the outline from the whole row, while stars on later words are only
// cut off.
void ReadDrawLine(Rig& rig, const WordRow& row) {
  // Counting goes on from the base's last line, so added slots lie in front of the base's and
  // never share an outline with them.
  const int line = rig.slots.empty() ? 0 : rig.slots.back().line + 1;
  const bool outlined = row.words[0][0] != '*';
  for (std::string_view word : row.words) {
    if (word[0] == '*') word.remove_prefix(1);
    const size_t at = word.find('@');
    const std::string_view bone = at == word.npos ? word : word.substr(at + 1);
    rig.slots.push_back({std::string(word.substr(0, at)), rig.BoneFor(row, bone), line, outlined});
  }
}

void ReadReach(Rig& rig, const WordRow& row) {
  const LimbReach reach{rig.BoneFor(row, row.Word(0)), rig.BoneFor(row, row.Word(1)), rig.BoneFor(row, row.Word(2)),
                        row.Number(3), row.Has("hold", 4)};
  // BoneFor has refused unknown names by now, so the index is valid.
  if (rig.bones[reach.lower].parent != reach.upper) row.Refuse("the second bone must hang on the first");
  rig.reaches.push_back(reach);
}

void ReadBuild(Rig& rig, const WordRow& row) {
  std::vector<BoneMove>& build = rig.builds[row.words[0]];
  // Bones that no pair names keep their size from the base's build, or stand unchanged if there
  // was none. The bones section is read earlier, so the count is final.
  build.resize(rig.bones.size());
  for (size_t i = 1; i < row.words.size(); i += 2) build[rig.BoneFor(row, row.words[i])] = ReadBoneSize(row, i + 1);
}

void ReadIcon(Rig& rig, const WordRow& row) {
  constexpr float kBustOverHead = 1.42f;
  const IconSquare square{PointAt(row, 1), row.Number(3)};
  if (row.words[0] == "head")
    rig.headIcon = square;
  else if (row.words[0] == "bust")
    rig.bustIcon = square;
  else if (row.words[0] == "face") {
    // The row gives the middle of the face as an offset from the head's pivot. With the pivot at
    // 128 60, "face 0 -10 100" puts the middle at 128 50 and the head icon's corner at 78 0. The
    // bust icon is 142 wide, begins at x 57 and shares the upper edge.
    rig.headBone = rig.BoneFor(row, "head");
    const glm::vec2 face = rig.bones[rig.headBone].pivot + square.corner;
    rig.headIcon = {face - square.size / 2, square.size};
    rig.bustIcon = {{face.x - square.size * kBustOverHead / 2, rig.headIcon.corner.y}, square.size * kBustOverHead};
  } else
    row.Refuse("an icon is \"face\", \"head\" or \"bust\"");
}

void ReadPoint(Rig& rig, const WordRow& row) {
  if (row.words[0] == "muzzle")
    rig.muzzle = {rig.BoneFor(row, row.Word(1)), PointAt(row, 2)};
  else if (row.words[0] == "seat")
    rig.seat = rig.BoneFor(row, row.Word(1));
  else
    row.Refuse("a point is \"muzzle\" or \"seat\"");
}

// Word refuses a row without a second word, so reading words[1] afterwards is sound. The result
// refers into the row, and both callers store a copy.
const std::string& ClipWord(const Rig& rig, const WordRow& row) {
  if (!rig.FindClip(row.Word(1))) row.Refuse(fmt::format("there is no animation \"{}\"", row.words[1]));
  return row.words[1];
}

void ReadName(Rig& rig, const WordRow& row) { rig.names[row.words[0]] = ClipWord(rig, row); }
void ReadCarrying(Rig& rig, const WordRow& row) { rig.carrying[row.words[0]] = ClipWord(rig, row); }
void ReadVariant(Rig& rig, const WordRow& row) { rig.variants[row.words[0]] = row; }

void OpenClip(Rig& rig, const WordRow& row) {
  // ReadRig has already taken out the base's clips that this text replaces, so a match here was
  // opened earlier in the same text.
  if (rig.FindClip(row.Word(1))) row.Refuse(fmt::format("the animation \"{}\" stands twice", row.words[1]));
  FigureClip clip{.name = row.words[1], .length = row.Number(2), .loop = row.Has("loop", 3), .add = row.Has("add", 3)};
  if (clip.length < 0.01f) row.Refuse("an animation must last");
  // One list for each bone, because ReadKey uses the bone's index to find its list.
  clip.keys.resize(rig.bones.size());
  rig.clips.push_back(std::move(clip));
}

// Looking at the last entry of each list is enough, since this very check keeps them in order.
// Equal times pass, so several rows may share a moment.
bool HasLaterThan(const FigureClip& clip, float time) {
  const auto later = [time](const auto& list) { return !list.empty() && list.back().time > time; };
  return later(clip.events) || later(clip.swaps) || std::ranges::any_of(clip.keys, later);
}

// "hand:fist" shows "fist" in the slot "hand", and "hand:-" stores no word. The caller has made
// sure that there is a colon.
void AddSwap(const Rig& rig, const WordRow& row, float time, std::string_view word, FigureClip& clip) {
  const std::string_view slot = word.substr(0, word.find(':')), drawing = word.substr(slot.size() + 1);
  if (!rig.HasSlot(slot)) row.Refuse(fmt::format("there is no slot \"{}\"", slot));
  clip.swaps.push_back({time, std::string(slot), std::string(drawing == "-" ? "" : drawing)});
}

// Only bones that already have keys get one, those named earlier in the same row included. The
// place of "=" among the row's words therefore matters.
void AddStance(FigureClip& clip, BoneKey key) {
  key.stance = true;
  for (std::vector<BoneKey>& keys : clip.keys) {
    if (!keys.empty()) keys.push_back(key);
  }
}

// One key is carried along the row, so an ease holds for the words after it: "0.5 out arm 30 body
// 0,4,0" eases both bones out. The clip is the one OpenClip pushed for the margin row above.
void ReadKey(Rig& rig, const WordRow& row) {
  FigureClip& clip = rig.clips.back();
  BoneKey key{.time = row.Number(0)};
  if (key.time < 0 || key.time > clip.length) row.Refuse("the key lies outside its animation");
  if (HasLaterThan(clip, key.time)) row.Refuse("keys must stand in the order of time");
  for (size_t i = 1; i < row.words.size(); ++i) {
    const std::string& word = row.words[i];
    // The order of these tests decides what a word means. A bone named like an ease, or with a
    // colon in its name, would never be reached by the last branch.
    if (kEases.contains(word))
      key.ease = kEases.at(word);
    else if (word == "=")
      AddStance(clip, key);
    else if (word[0] == '!')
      clip.events.push_back({key.time, word.substr(1)});
    else if (word.find(':') != word.npos)
      AddSwap(rig, row, key.time, word, clip);
    else {
      const int bone = rig.BoneFor(row, word);
      key.move = ReadBoneMove(row, ++i);
      clip.keys[bone].push_back(key);
    }
  }
}

struct Section {
  std::string_view name;
  void (*read)(Rig&, const WordRow&);
  void (*open)(Rig&, const WordRow&) = nullptr;
};

// In the order in which they are read, whatever their order in the text: each names only things of those above.
constexpr Section kSections[] = {
    {"bones", ReadBone},         {"draw", ReadDrawLine}, {"sets", ReadSet},          {"reach", ReadReach},
    {"builds", ReadBuild},       {"icons", ReadIcon},    {"points", ReadPoint},      {"variants", ReadVariant},
    {"anim", ReadKey, OpenClip}, {"names", ReadName},    {"carrying", ReadCarrying},
};

// Goes through all rows once for each section, so a section may be opened several times and its
// rows are read as if they stood together. A margin row of another name ends it.
void ReadSection(Rig& rig, const Section& section, const std::vector<WordRow>& rows) {
  bool inside = false;
  for (const WordRow& row : rows) {
    if (!row.indented) inside = row.words[0] == section.name;
    if (!inside) continue;
    if (row.indented)
      section.read(rig, row);
    else if (section.open)
      section.open(rig, row);
  }
}

}  // namespace

int Rig::FindBone(std::string_view bone) const {
  const auto found = std::ranges::find(bones, bone, &Bone::name);
  return found == bones.end() ? kNoBone : static_cast<int>(found - bones.begin());
}

int Rig::BoneFor(const WordRow& row, std::string_view bone) const {
  const int found = FindBone(bone);
  if (found == kNoBone) row.Refuse(fmt::format("the rig {} has no bone \"{}\"", name, bone));
  return found;
}

bool Rig::HasSlot(std::string_view slot) const { return std::ranges::find(slots, slot, &RigSlot::name) != slots.end(); }

// The pointer leads into `clips` and holds only until that list changes.
const FigureClip* Rig::FindClip(std::string_view clip) const {
  const auto found = std::ranges::find(clips, clip, &FigureClip::name);
  return found == clips.end() ? nullptr : &*found;
}

// Needs at least one row, as the first is taken for the title.
Rig ReadRig(const std::vector<WordRow>& rows, const Rig& base) {
  const WordRow& title = rows.front();
  if (title.words[0] != "rig") title.Refuse("a rig begins with \"rig NAME\"");
  for (const WordRow& row : rows) {
    const bool known = std::ranges::find(kSections, row.words[0], &Section::name) != std::end(kSections);
    // The title is told apart by its address, so a second "rig" row at the margin is refused.
    if (&row != &title && !row.indented && !known) row.Refuse(fmt::format("\"{}\" opens no section", row.words[0]));
  }
  Rig rig = base;
  rig.name = title.Word(1);
  // The base's clips must go before any section is read, or OpenClip would refuse their
  // replacements as duplicates.
  for (const WordRow& row : rows) {
    if (row.words[0] == "anim") std::erase_if(rig.clips, [&](const auto& clip) { return clip.name == row.Word(1); });
  }
  for (const Section& section : kSections) ReadSection(rig, section, rows);
  return rig;
}

BoneMove ReadBoneMove(const WordRow& row, size_t index) {
  const std::vector<float> given = row.Numbers(index, 6);
  // A missing height follows the width, so "10,0,0,2" turns by 10 and doubles both sides, while
  // "10" only turns. Numbers gives one to six values, so the copy fits.
  float n[] = {0, 0, 0, 1, given.size() > 3 ? given[3] : 1, 1};
  std::ranges::copy(given, n);
  return {n[0], {n[1], n[2]}, {n[3], n[4]}, n[5]};
}

BoneMove ReadBoneSize(const WordRow& row, size_t index) {
  const std::vector<float> given = row.Numbers(index, 4);
  // "1.2" sets width and height to 1.2; "1.2,1" widens only.
  float n[] = {1, given[0], 0, 0};
  std::ranges::copy(given, n);
  if (n[0] <= 0 || n[1] <= 0) row.Refuse("a size must be above 0");
  return {.shift = {n[2], n[3]}, .scale = {n[0], n[1]}};
}

}  // namespace ember
