/*
 * Carries out an award request on a draft: it checks the request, lets the rule for its kind
 * change the draft, fills the reply from the result and stores the draft at the very end. A
 * refusal or failure on the way leaves the stored records as they were.
 */
#include "game/records/service/award.h"

#include "game/records/service/base_record.h"
#include "game/records/service/dispatcher.h"
#include "game/records/service/stored_lists.h"

namespace ember {
namespace {

// A kind without a rule changes nothing, and succeeds.
void ApplyRule(ConfigGetAward kind, Award& award) {
  // The first match ends the search, so a kind listed twice would run only its earlier rule:
  // claims, then passes, then prices.
  for (const auto rules : {ClaimRules(), PassRules(), PriceRules()}) {
    for (const AwardRule& rule : rules) {
      if (rule.kind == kind) return rule.apply(award);
    }
  }
}

void GetAwardByConfig(const C2G_GetAwardByConfig& request, G2C_GetAwardByConfig& reply) {
  // A mail is named by its time, which is negative from 2038 on.
  if (request.awardId < 0 && request.type != ConfigGetAward::Mail) Refuse(kBadRequest);
  Award award{request.awardId, request.oherID, reply};
  if (!DataCacheComponent::Has<PlayerBaseInfo>() || award.draft.Read<PlayerOneEventInfo>().OneList.empty()) {
    Refuse(kDataError);
  }
  ApplyRule(request.type, award);
  // Read from the draft after the rule, so the balances already include its costs and gains.
  reply.playerBase = PartOfBase(award.draft.Read<PlayerBaseInfo>(), CarriedFields::kAward);
  reply.skillList = award.granted.skills;
  reply.troopCards = award.granted.troops;
  reply.troopsGranted = !award.granted.troops.empty();
  reply.heroesGranted = award.granted.heroes;
  award.draft.Store();
}

const RegisterHandlers kHandlers(&GetAwardByConfig);

}  // namespace

Rec<PlayerOneEventDataServer> Award::OneEventToChange(int oneEventId) {
  return OneEvent(draft.Change<PlayerOneEventInfo>(), oneEventId);
}

}  // namespace ember
