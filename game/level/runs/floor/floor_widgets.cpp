// A cell's object, and the pop-up of an encounter.
#include "engine/object/types.h"
#include "game/framework/ui_tools.h"
#include "game/level/runs/floor/huanjin_map.h"

namespace ember {
namespace {

const RegisterComponent<HuanjinGrid> kGrid("HuanjinGrid");
const RegisterComponent<EventTanChuangUI> kEncounter("EventTanChuangUI");

constexpr float kBossScale = 1.35f;

// The hexagon that stands on its tip and fills the cell's rectangle.
bool IsOnSlab(const HuanjinGrid& grid, Vec2 screenPoint) {
  const Rect& area = *grid.Owner().Get<Rect>();
  const std::optional<Vec2> point = area.ScreenToLocal(screenPoint);
  if (!point) return false;
  const Vec2 share = glm::abs(*point) / (area.Size() / 2.f);
  return share.x <= 1 && share.y + share.x / 2 <= 1;
}

}  // namespace

const CellContent& HuanjinGrid::Content() const { return ownerMap->CurrentFloor().cells.at(index).content; }

// An event's picture is too large to stand on a slab: it hangs in a signboard.
void HuanjinGrid::SetModel(Sprite model) {
  const bool isEvent = Content().gridType == GridType::Event;
  (isEvent ? signPicture : Model)->SetSprite(model);
  Model->Owner().SetLocalScale(Vec3(Content().IsBossEnemy ? kBossScale : 1));
  signboard->SetActive(isEvent);
  Model->Owner().SetActive(model && !isEvent);
}

bool HuanjinGrid::Takes(const Gesture& gesture) const {
  return gesture.kind == GestureKind::Click && gesture.IsPrimary();
}

// The corners of its rectangle belong to other cells.
void HuanjinGrid::OnGesture(const Gesture& gesture) {
  const auto& grids = ownerMap->huanjinGrids;
  const auto hit =
      std::ranges::find_if(grids, [&](Ref<HuanjinGrid> grid) { return IsOnSlab(*grid, gesture.position); });
  if (hit != grids.end()) ownerMap->TryMovePlayerToGrid(*hit);
}

void EventTanChuangUI::Show(std::function<void()> enterAction, std::function<void()> exitAction) {
  UIToolsHelper::SetListener(Enter, std::move(enterAction));
  UIToolsHelper::SetListener(Exit, std::move(exitAction));
  Owner().SetActive(true);
}

}  // namespace ember
