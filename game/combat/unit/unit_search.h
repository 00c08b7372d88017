// Finding units. All searches see the units of the scene, listed or not, that can be a target and fight for `side`.
// Each side's units lie in a grid that is filled once a frame, so a search for the nearest costs the same in a large
// fight as in a small one.
#pragma once

#include <vector>

#include "game/combat/unit/status.h"

namespace ember {

enum class Buildings { Include, Skip };

// By the distance on the ground between the places. Of equally near ones the oldest.
Ref<StatusC> NearestUnit(BattleTeam side, Vec3 from, float reach, Buildings buildings = Buildings::Include);
// A building only where there is nobody else.
Ref<StatusC> NearestUnitOrElseBuilding(BattleTeam side, Vec3 from, float reach);
Ref<StatusC> OldestUnit(BattleTeam side, Vec3 from, float reach);
// Oldest first.
std::vector<Ref<StatusC>> UnitsWithin(BattleTeam side, Vec3 from, float reach);
// The last of a team on its march, whomever it fights for at the moment.
Ref<StatusC> HindmostUnit(BattleTeam team);

// For splash, areas and auras: those whose body the sphere touches at this moment, oldest first. This one
// asks the colliders and not the grid: it is not for what every unit does in every frame.
std::vector<Ref<StatusC>> UnitsTouched(BattleTeam side, Vec3 center, float radius);

// For StatusC, while it is running.
void EnterSearches(StatusC& unit);
void LeaveSearches(StatusC& unit);
void NoteUnitMoved();

}  // namespace ember
