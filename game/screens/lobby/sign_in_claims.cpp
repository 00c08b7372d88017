/*
 * Translates between a one-event record and a pair of numbers.
 */
#include "game/screens/lobby/sign_in_claims.h"

#include "engine/base/number.h"
#include "game/player/player_data_controller.h"

namespace ember {

SignInClaims SignInClaimsOf(int oneEventId) {
  // The text "0" reads back as no claimed day, as does unreadable text.
  if (!Player().GetFindOneEventData(oneEventId)) Player().CreateOneEvent(oneEventId, 0, "0");
  const PlayerOneEventData& record = *Player().GetFindOneEventData(oneEventId);
  return {TryParseInt(record.EventStr).value_or(0), record.Extend};
}

void StoreSignInClaims(int oneEventId, SignInClaims claims) {
  // Makes no record itself, so SignInClaimsOf must have run for this id before.
  const Rec<PlayerOneEventData> record = Player().GetFindOneEventData(oneEventId);
  record->EventStr = std::to_string(claims.days);
  record->Extend = claims.lastTime;
}

}  // namespace ember
