// Requests that change the base record, and the push of one-event records.
#include <set>

#include "engine/base/immortal.h"
#include "game/core/events.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/player/requests/asking.h"
#include "game/player/troops.h"
#include "game/records/player_messages.h"

namespace ember {
namespace {

template <class T>
Task<bool> ChangeBase(T request, BaseFields changed) {
  const auto reply = co_await Ask(request);
  if (reply) TakePartOfBase(*reply->playerBase, changed);
  co_return static_cast<bool>(reply);
}

// No mask stops a second press. It would send the hero's old level again, and so pay or refund that level twice.
Task<bool> ChangeHeroExperience(int type, Rec<PlayerHeroData> hero) {
  struct WaitingHeroes : std::set<int> {};
  if (!Immortal<WaitingHeroes>().insert(hero->heroId).second) co_return false;
  const AtExit answered([id = hero->heroId] { Immortal<WaitingHeroes>().erase(id); });
  const auto reply =
      co_await Ask(C2G_ChangeExpGoin{.type = type, .nowHeroLv = hero->heroLv, .nowHeroExp = hero->heroExp});
  if (!reply) co_return false;
  TakePartOfBase(*reply->playerBase, CarriedFields::kHeroExperience);
  if (type < 0) co_return true;
  hero->heroLv = reply->upHeroLv;
  hero->heroExp = reply->upHeroExp;
  Player().AddPlayerHeroDatasServer({hero});
  co_return true;
}

Task<bool> GetAward(C2G_GetAwardByConfig request) {
  const auto reply = co_await Ask(request, WaitMask::Around);
  if (!reply) co_return false;
  TakePartOfBase(*reply->playerBase, CarriedFields::kAward);
  // A save of a troop that is asked for before the list has come again would store its old number. Saves hold the
  // model's own record, so also one that waits already gets the cards.
  for (const auto& [troopId, cards] : reply->troopCards) TakeTroopCards(troopId, cards);
  if (!reply->skillList.empty()) PlayerSkillBookHelper::OnGetSkillListAsync();
  if (reply->troopsGranted) PlayerBuduiHelper::OnGetBuduiListAsync();
  if (reply->heroesGranted) PlayerHeroHelper::OnGetHeroListAsync();
  Player().SavePlayerFormationDict(reply->formationList);
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
  co_return true;
}

}  // namespace

Task<> PlayerBaseHelper::OnUpdateMoneyOrGemAsync(int addmoney, int addgem) {
  if (co_await ChangeBase(C2G_AddGoldOrGem{.goldNum = addmoney, .gemNum = addgem}, CarriedFields::kGoldAndGems)) {
    SendEvent(UINotifEnum::UPDATE_MAIN_RES);
  }
}

Task<bool> PlayerBaseHelper::OnUpdateExpGoinAsync(int type, Rec<PlayerHeroData> herodata) {
  return FalseOnFailure(ChangeHeroExperience(type, std::move(herodata)));
}

Task<bool> PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward type, int awardId, int oherID, bool /*showWait*/) {
  return FalseOnFailure(GetAward({.type = type, .awardId = awardId, .oherID = oherID}));
}

Task<bool> PlayerBaseHelper::OnC2G_AddOrJianshaoSkillAsync(int skillPoint, int enery) {
  return FalseOnFailure(ChangeBase(C2G_ChangeOtherHuoBi{.skillPoint = skillPoint, .energy = enery},
                                   CarriedFields::kSkillPointsAndEnergy));
}

Task<bool> PlayerBaseHelper::OnC2G_ChangeIconAsync(int portrait, int suiChong) {
  return FalseOnFailure(ChangeBase(C2G_ChangeIcon{.portrait = portrait, .suiChong = suiChong}, CarriedFields::kIcons));
}

Task<> ExchangeHelper::OnGetExchangeAwardAsync(std::string exchangeCode) {
  const auto reply = co_await Ask(C2G_GetExchange{.exchangeCode = std::move(exchangeCode)}, WaitMask::Around);
  if (!reply) co_return;
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, reply->award);
  Player().AddExchanged(reply->exchangeCode);
  TakePartOfBase(*reply->playerBase, CarriedFields::kGiftCode);
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
}

Task<> OneEventHelper::OnUpdateOneEventAsync(std::vector<Rec<PlayerOneEventDataServer>> list) {
  std::erase_if(list, [](const auto& record) { return record->eventStr.empty(); });
  if (!list.empty()) co_await Ask(C2G_UpdateOneEvent{.oneEventList = std::move(list)}, WaitMask::HideAfterRefusal);
}

}  // namespace ember
