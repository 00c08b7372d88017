/*
 * Reads a content folder's parts, rigs, figures and triggers, and builds a figure's data when its
 * name is first asked for. The constructor keeps figures as rows of words and leaves their parents
 * unresolved. Find asks its cache, then Make, which splits a name into entry and tier; OutfitOf
 * gathers the pairs of the line of ancestors, and the outfit is dressed into the data. Text errors
 * travel as FigureTextError up to the constructor or Find, which report them and go on.
 */
#include "engine/draw/figure/model/figure_library.h"

#include <fmt/format.h>

#include <algorithm>
#include <pugixml.hpp>

#include "engine/base/files.h"
#include "engine/draw/figure/model/pose.h"

namespace ember {
namespace {

const ByName<FigureGroup> kHeadings = {{"[bases]", FigureGroup::Base},    {"[plain]", FigureGroup::Plain},
                                       {"[single]", FigureGroup::Single}, {"[drawn]", FigureGroup::Drawn},
                                       {"[tiered]", FigureGroup::Tiered}, {"[portrayed]", FigureGroup::Portrayed}};

struct Ending {
  std::string_view text;
  FigureGroup group;
  int tier;
  std::string_view atlasEnding;
  std::string_view variant = "";
};

// Make takes the first row whose ending and group both fit. A bare tiered name thus means the
// first tier, with the page of "_Lv0". Bases have no row, so they cannot be made by name and serve
// as parents or mounts.
constexpr Ending kEndings[] = {
    {"", FigureGroup::Plain, 0, ""},          {"", FigureGroup::Single, 0, ""},
    {"", FigureGroup::Portrayed, 0, ""},      {"_Q", FigureGroup::Portrayed, 0, "", "small"},
    {"", FigureGroup::Tiered, 0, "_Lv0"},     {"_Lv0", FigureGroup::Tiered, 0, "_Lv0"},
    {"_Lv1", FigureGroup::Tiered, 1, "_Lv1"}, {"_Lv2", FigureGroup::Tiered, 2, "_Lv2"},
    {"", FigureGroup::Drawn, 0, ""},
};

std::optional<glm::vec2> PointOf(pugi::xml_attribute attribute, const std::string& where) {
  std::vector<WordRow> rows = ReadWordRows(attribute.value(), "");
  if (rows.empty()) return std::nullopt;
  rows[0].where = where;
  return glm::vec2(rows[0].Number(0), rows[0].Number(1));
}

// A figure's first pair may exchange its parents' rig for one that builds on it.
bool NamesRig(const WordRow& title) { return title.words.size() > 3 && title.words[2] == "rig"; }

// Takes the pairs that the rows give for one tier: those before the first "+1", or those after "+1" or "+2".
void TakeTier(FigureOutfit& outfit, const std::vector<WordRow>& rows, int tier) {
  // Stands outside the loop: after "+1" the following rows belong to that tier too, until another
  // mark.
  int writtenFor = 0;
  for (const WordRow& row : rows) {
    for (size_t i = row.indented ? 0 : NamesRig(row) ? 4 : 2; i < row.words.size(); ++i) {
      if (row.words[i] == "+1" || row.words[i] == "+2") {
        writtenFor = row.words[i][1] - '0';
        continue;
      }
      // For "a b +1 c d", tier 0 takes the pair a b and tier 1 the pair c d. The step after it
      // passes the second word, whether the pair was taken or not.
      if (writtenFor == tier) tier == 0 ? outfit.Take(row, i) : outfit.TakeForTier(row, i);
      ++i;
    }
  }
}

// Needs the dressed body and the clip names, since FindClip goes through both, so Make calls it
// last.
void MeasureFight(FigureData& figure) {
  constexpr glm::vec2 kHeadPoints[] = {{0, 0.2f},       {-0.25f, 0.14f}, {0.25f, 0.14f},  {-0.45f, 0},   {0.45f, 0},
                                       {-0.15f, 0.42f}, {0.15f, 0.42f},  {-0.42f, 0.32f}, {0.42f, 0.32f}};
  // Drawings have y down and 240 units to a soldier: (60, -120) becomes (0.25, 0.5).
  const auto toWorld = [](glm::vec2 point) { return glm::vec2(point.x, -point.y) / kFigureHeight; };
  const FigureClip* attack = figure.FindClip(FigureLibrary::kAttackClip);
  // The muzzle is measured at the attack's first event, or at time 0 when there is none.
  const float moment = attack && !attack->events.empty() ? attack->events.front().time : 0;
  figure.fight.attackPoint = toWorld(MuzzleAt(figure, {attack, moment}));
  const IconSquare head = HeadSquare(figure);
  const glm::vec2 top = toWorld(head.corner + glm::vec2(head.size / 2, 0));
  figure.fight.height = top.y;
  for (glm::vec2 point : kHeadPoints) figure.fight.headPoints.push_back(top + point);
}

}  // namespace

FigureLibrary::FigureLibrary(const std::filesystem::path& folder, Reporter report) : report_(std::move(report)) {
  const auto each = [&](std::string_view extension, const auto& read) {
    for (const std::filesystem::path& file : FilesBelow(folder, extension)) {
      // An error ends the reading of its own file; what was stored before it stays, and the other
      // files follow.
      try {
        const std::optional<std::string> text = ReadFile(file);
        if (!text) throw FigureTextError(fmt::format("{}: cannot be read", file.string()));
        read(*text, file.string());
      } catch (const FigureTextError& error) {
        report_(error.what());
      }
    }
  };
  each(".svg", [&](const auto& text, const auto& file) { ReadParts(text, file); });
  // Rigs that build on another come second.
  for (const bool derived : {false, true}) {
    each(".rig", [&](const auto& text, const auto& file) {
      const std::vector<WordRow> rows = ReadWordRows(text, file);
      // A title of more than two words names a base, which ReadRigRows must find already stored.
      // Where one derived rig builds on another, the base must therefore come from an earlier
      // file.
      if (!rows.empty() && (rows[0].words.size() > 2) == derived) ReadRigRows(rows);
    });
  }
  each(".fig", [&](const auto& text, const auto& file) { ReadFigures(ReadWordRows(text, file)); });
  each(".txt", [&](const auto& text, const auto& file) { ReadTriggers(ReadWordRows(text, file)); });
}

void FigureLibrary::ReadRigRows(const std::vector<WordRow>& rows) {
  const std::vector<std::string>& title = rows[0].words;
  const Rig* base = title.size() > 2 ? FindRig(title[2]) : nullptr;
  if (title.size() > 2 && !base) rows[0].Refuse(fmt::format("there is no rig \"{}\" to build on", title[2]));
  Rig rig = ReadRig(rows, base ? *base : Rig{});
  if (rigs_.contains(rig.name)) rows[0].Refuse(fmt::format("the rig \"{}\" stands twice", rig.name));
  rigs_.emplace(std::string(rig.name), std::move(rig));
}

void FigureLibrary::ReadParts(const std::string& text, const std::string& fileName) {
  const auto where = [&](ptrdiff_t offset) {
    return fmt::format("{}:{}", fileName, 1 + std::count(text.begin(), text.begin() + offset, '\n'));
  };
  pugi::xml_document document;
  // The parser works on its own copy, so offsets can still be counted as lines in the untouched
  // text.
  const pugi::xml_parse_result parsed = document.load_string(text.c_str());
  if (!parsed) throw FigureTextError(fmt::format("{}: {}", where(parsed.offset), parsed.description()));
  for (pugi::xml_node symbol : document.document_element().children("symbol")) {
    const std::string line = where(symbol.offset_debug());
    parts_[symbol.attribute("id").value()] = {PointOf(symbol.attribute("tip"), line),
                                              PointOf(symbol.attribute("hold"), line),
                                              symbol.attribute("icon").as_float()};
  }
}

void FigureLibrary::ReadFigures(const std::vector<WordRow>& rows) {
  FigureGroup group = FigureGroup::Plain;
  Entry* open = nullptr;
  for (const WordRow& row : rows) {
    const std::string& first = row.words[0];
    if (row.indented) {
      if (open) open->rows.push_back(row);
      continue;
    }
    // Closed before the title is judged, so the rows under a refused title are dropped and do not
    // join the figure above.
    open = nullptr;
    if (kHeadings.contains(first)) {
      group = kHeadings.at(first);
    } else if (row.words.size() < 2) {
      report_(fmt::format("{}: \"{}\" is no heading, and no figure with a parent", row.where, first));
    } else if (entries_.contains(first)) {
      report_(fmt::format("{}: the figure \"{}\" stands twice", row.where, first));
    } else {
      // The title becomes rows[0] and has at least two words, which OutfitOf relies on.
      open = &(entries_[first] = {group, {row}});
      entryOrder_.push_back(first);
    }
  }
}

void FigureLibrary::ReadTriggers(const std::vector<WordRow>& rows) {
  for (const WordRow& row : rows) {
    ClipTrigger trigger{.clip = row.Word(1), .hold = row.Has("hold", 2)};
    for (const std::string& word : row.words) {
      if (word[0] == '-') trigger.muted.push_back(word.substr(1));
    }
    // Must come before the move below, which may empty the trigger. The last row with "rest" wins.
    if (row.Has("rest", 2)) restingClip_ = trigger.clip;
    triggers_[row.words[0]] = std::move(trigger);
  }
}

// Tier by tier, and in each the parents before the child: what a race gains in a tier, every kind of it gains.
FigureOutfit FigureLibrary::OutfitOf(const Entry& entry, int tier) const {
  // Oldest first. The climb ends at an entry whose parent is a rig; a figure met twice is refused,
  // as the climb would then go round for ever.
  std::vector<const Entry*> line{&entry};
  while (!rigs_.contains(line.front()->rows[0].words[1])) {
    const WordRow& row = line.front()->rows[0];
    const auto parent = entries_.find(row.words[1]);
    if (parent == entries_.end()) row.Refuse(fmt::format("\"{}\" is neither a figure nor a rig", row.words[1]));
    if (std::ranges::count(line, &parent->second)) row.Refuse("the figure descends from itself");
    line.insert(line.begin(), &parent->second);
  }
  const Rig* rig = FindRig(line.front()->rows[0].words[1]);
  for (const Entry* ancestor : line) {
    const WordRow& title = ancestor->rows[0];
    if (NamesRig(title)) rig = FindRig(title.words[3]);
    if (!rig) title.Refuse(fmt::format("there is no rig \"{}\"", title.words[3]));
  }
  FigureOutfit outfit(*rig, parts_);
  // For a race and its kind at tier 1 the order is: race, kind, the race's "+1", the kind's "+1".
  for (int step = 0; step <= tier; ++step) {
    for (const Entry* ancestor : line) TakeTier(outfit, ancestor->rows, step);
  }
  return outfit;
}

std::unique_ptr<FigureData> FigureLibrary::Make(std::string_view name) const {
  for (const Ending& ending : kEndings) {
    // Every name ends with the empty text, so "h_spear_Lv1" is first sought whole; with no such
    // entry, the row "_Lv1" finds "h_spear" if that is tiered.
    if (!name.ends_with(ending.text)) continue;
    const auto entry = entries_.find(name.substr(0, name.size() - ending.text.size()));
    if (entry == entries_.end() || entry->second.group != ending.group) continue;
    const WordRow& title = entry->second.rows[0];
    auto figure =
        std::make_unique<FigureData>(FigureData{.name = std::string(name),
                                                .family = entry->first,
                                                .atlas = fmt::format("Figure/{}{}", entry->first, ending.atlasEnding),
                                                .where = title.where,
                                                .group = ending.group,
                                                .tier = ending.tier});
    FigureOutfit outfit = OutfitOf(entry->second, ending.tier);
    outfit.TakeVariant(ending.variant);
    if (!outfit.Mount().empty()) {
      if (!entries_.contains(outfit.Mount())) title.Refuse(fmt::format("there is no mount \"{}\"", outfit.Mount()));
      FigureOutfit mount = OutfitOf(entries_.at(outfit.Mount()), ending.tier);
      mount.Carry(outfit);
      figure->mount = mount.Dress(*figure, true);
    }
    figure->body = outfit.Dress(*figure, false);
    outfit.Describe(*figure);
    MeasureFight(*figure);
    return figure;
  }
  return nullptr;
}

const FigureData* FigureLibrary::Find(std::string_view name) {
  if (const auto known = made_.find(name); known != made_.end()) return known->second.get();
  // The place is kept even when Make fails or finds nothing. The null in it answers later calls,
  // so an error is reported once.
  std::unique_ptr<FigureData>& figure = made_[std::string(name)];
  try {
    figure = Make(name);
  } catch (const FigureTextError& error) {
    report_(error.what());
  }
  return figure.get();
}

std::vector<std::string> FigureLibrary::Names() const {
  std::vector<std::string> names;
  for (const std::string& name : entryOrder_) {
    for (const Ending& ending : kEndings) {
      // Leaves out second names for a page: the bare name of a tiered figure, which shares that of
      // "_Lv0", and "_Q", which shares that of the bare name.
      const bool hasOwnPage = ending.text == ending.atlasEnding;
      if (hasOwnPage && ending.group == entries_.at(name).group) names.push_back(name + std::string(ending.text));
    }
  }
  return names;
}

const Rig* FigureLibrary::FindRig(std::string_view name) const {
  const auto found = rigs_.find(name);
  return found == rigs_.end() ? nullptr : &found->second;
}

// A name without a trigger stands for the clip of the same name.
ClipTrigger FigureLibrary::Trigger(std::string_view name) const {
  const auto found = triggers_.find(name);
  return found == triggers_.end() ? ClipTrigger{.clip = std::string(name)} : found->second;
}

}  // namespace ember
