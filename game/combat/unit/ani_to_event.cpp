/*
 * Supplies what a unit's figure knows about its attack: template text built from figure data,
 * points and heights in the world, and the relay of the hit message. The points and the height are
 * read from the figure's data at each call, while the template text carries the shot, clips and
 * head count into the component's fields.
 */
#include "game/combat/unit/ani_to_event.h"

#include <numbers>

#include "engine/draw/figure/figure.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<AniToEvent> kRegistered("AniToEvent");

// Figures stand upright towards a camera that looks down at 45°: what is seen at their height lies this much higher.
constexpr float kSeenHeight = std::numbers::sqrt2_v<float>;

// A plain name is asked for by screens, so that figure gets a widget's rectangle.
std::string TemplateFromFigure(std::string_view name) {
  const bool isUnitPath = name.starts_with("Prefabs/Role_Heroes/") || name.starts_with("Prefabs/Role_Troops/");
  // Other paths with a slash give an empty text, even if their last part names a figure.
  const FigureData* figure = isUnitPath || !Contains(name, "/") ? FindFigure(name) : nullptr;
  if (!figure) return "";
  const FigureFight& fight = figure->fight;
  // "hit" and "2" make "hit_2"; an empty word gives an empty clip name, not "hit_".
  const auto clip = [](std::string_view kind, const std::string& word) {
    return word.empty() ? "" : fmt::format("{}_{}", kind, word);
  };
  return fmt::format(
      "<prefab {}><Figure figure='{}'/><Animator/>"
      "<AniToEvent attackPrefab='Prefabs/Attack/{}' atkClip='{}' dieClip='{}' heads='{}'/></prefab>",
      isUnitPath ? "" : "as='box' size='0 0'", figure->name, fight.shot, clip("hit", fight.hits),
      clip("die", fight.dies), fight.heads);
}

const TemplateFallback kFromFigures(&TemplateFromFigure);

const FigureFight& FightOf(const Object& model) {
  static const FigureFight kNone;
  const Ref<Figure> figure = model.Get<Figure>();
  return figure && figure->Data() ? figure->Data()->fight : kNone;
}

Vec3 InWorld(const Object& model, Vec2 point) {
  const Ref<Figure> figure = model.Get<Figure>();
  if (!figure) return model.Position();
  // The zero drops any depth offset, and height grows by the square root of 2: a point 2 up at
  // scale 1 ends about 2.83 above the object.
  return model.Position() + figure->LocalPoint(point) * model.Scale() * Vec3(1, kSeenHeight, 0);
}

}  // namespace

Vec3 AniToEvent::AttackPoint() const { return InWorld(Owner(), FightOf(Owner()).attackPoint); }

std::vector<Vec3> AniToEvent::HeadPoints() const {
  std::vector<Vec3> points;
  for (const Vec2 point : FightOf(Owner()).headPoints) points.push_back(InWorld(Owner(), point));
  return points;
}

float AniToEvent::Height() const { return FightOf(Owner()).height * Owner().Scale().y * kSeenHeight; }

bool AniToEvent::OnMessage(std::string_view name) {
  if (name != "AtkNear") return false;
  // With stopSendMsg set or no parent nothing is sent, yet the message still counts as handled.
  if (const Ref<Object> unit = Owner().Parent(); unit && !stopSendMsg) unit->Send("AtkNearEvent");
  return true;
}

}  // namespace ember
