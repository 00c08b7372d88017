#include "engine/draw/figure/model/figure_data.h"

namespace ember {

const FigureClip* FigureData::FindClip(std::string_view clip) const {
  // A name may stand for a name once more: "atk" is "near", and a spearman's "near" is "thrust".
  for (int step = 0; step < 2; ++step) {
    if (const auto other = names.find(clip); other != names.end()) clip = other->second;
  }
  return body.rig->FindClip(clip);
}

std::vector<std::string> FigureData::Animations() const {
  std::vector<std::string> all;
  for (const FigureClip& clip : body.rig->clips) all.push_back(clip.name);
  return all;
}

}  // namespace ember
