// A series of sign-ins is one one-event: its text counts the claimed days, its number is the time of the last claim.
#pragma once

namespace ember {

struct SignInClaims {
  int days = 0;
  int lastTime = 0;
};

// Makes the record when it is missing.
SignInClaims SignInClaimsOf(int oneEventId);
// In the player model only: the service writes its own record when it grants the day.
void StoreSignInClaims(int oneEventId, SignInClaims claims);

}  // namespace ember
