// The stored base record and its form in messages.
#pragma once

#include "game/data/base_fields.h"
#include "game/records/service/families.h"

namespace ember {

// The other fields are empty.
Rec<PlayerBaseDataServer> PartOfBase(const PlayerBaseInfo& base, BaseFields fields);
Rec<PlayerBaseDataServer> WholeBase(const PlayerBaseInfo& base);
// Everything but the id: the player is always 0.
PlayerBaseInfo BaseOfNewRole(const PlayerBaseDataServer& sent);

}  // namespace ember
