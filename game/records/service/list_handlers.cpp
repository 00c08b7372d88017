// Reading and changing the stored troops, formations, skill books, heroes, mail and one-event records.
#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "game/data/game_day.h"
#include "game/data/model_records.h"
#include "game/records/player_messages.h"
#include "game/records/service/dispatcher.h"
#include "game/records/service/record_store.h"
#include "game/records/service/service_tables.h"
#include "game/records/service/stored_lists.h"

namespace ember {
namespace {

using Store = DataCacheComponent;

constexpr int kHighestTroopLevel = 12;
constexpr int64_t kSecondsThatEmptyMailIsKept = 2 * kSecondsADay;
// Their number is a time, which is negative from 2038 on.
constexpr int kTimedOneEvents[] = {
    OneEventEnums::Xunlianchang,  OneEventEnums::QianDaoTimes, OneEventEnums::GuoQingData, OneEventEnums::ChunjieData,
    OneEventEnums::ShopBuduiData, OneEventEnums::HuodongData,  OneEventEnums::ZhucheTime};

// Every stored record with the key of a sent one takes its values; a sent record that matches none is appended.
template <class Family, class Record>
void Merge(std::vector<Rec<Record>> Family::* list, int Record::* key, const std::vector<Rec<Record>>& sent,
           void (*limit)(Record&) = nullptr) {
  auto family = Store::Get<Family>();
  for (const Rec<Record>& record : sent) {
    // Looked up anew for each sent record. If a new key is sent twice, the first record is
    // appended and the second then finds it and overwrites it.
    const auto matches = AllWith(family.*list, key, (*record).*key);
    // A copy goes in, so that the list does not share the record with the request.
    if (matches.empty()) (family.*list).push_back(New(*record));
    for (const Rec<Record>& stored : matches) {
      *stored = *record;
      // Comes after the copy, which brings the sent value in unlimited.
      if (limit) limit(*stored);
    }
  }
  // The list can be empty here only if nothing was stored and nothing was sent, and then there is
  // nothing to write.
  if (!(family.*list).empty()) Store::Set(family);
}

void GetBuduiList(const C2G_GetBuduiList&, G2C_GetBuduiList& reply) {
  reply.buduiList = Store::Get<PlayerBuduiInfo>().BuduiList;
}

// A stored troop that is sent with level 15 ends at 12, one sent with 9 keeps 9.
void LimitLevel(PlayerBuduiData& troop) { troop.buduiLevel = std::min(troop.buduiLevel, kHighestTroopLevel); }

void UpdateBuduiList(const C2G_UpdateBuduiList& request, G2C_UpdateBuduiList&) {
  Merge(&PlayerBuduiInfo::BuduiList, &PlayerBuduiData::buduiId, request.buduiList, &LimitLevel);
}

void GetFromationList(const C2G_GetFromationList&, G2C_GetFromationList& reply) {
  reply.formationList = Store::Get<PlayerFormationInfo>().FormationList;
}

void UpdateFromationList(const C2G_UpdateFromationList& request, G2C_UpdateFromationList&) {
  Merge(&PlayerFormationInfo::FormationList, &PlayerFormationData::formationId, request.formationList);
}

void GetSkillList(const C2G_GetSkillList&, G2C_GetSkillList& reply) {
  reply.skillList = Store::Get<PlayerSkillsInfo>().SkillList;
}

void UpdateSkillList(const C2G_UpdateSkillList& request, G2C_UpdateSkillList&) {
  Merge(&PlayerSkillsInfo::SkillList, &PlayerSkillData::skillId, request.skillList);
}

void GetHeroList(const C2G_GetHeroList&, G2C_GetHeroList& reply) {
  reply.heroList = Store::Get<PlayerHeroInfo>().HeroList;
}

void LogMalformedHero(int64_t playerId, const PlayerHeroData& hero) {
  LogError("C2G_UpdateHeroListHandler pi.PlayerId:{}", playerId);
  LogError("C2G_UpdateHeroListHandler rEvent.HeroId:{}", hero.heroId);
  LogError("C2G_UpdateHeroListHandler rEvent.Skills:{}", hero.skills);
  LogError("C2G_UpdateHeroListHandler rEvent.EquipList:{}", LogText(hero.equipList));
}

// One malformed hero, or one above the player's level, drops the whole request without an error.
void UpdateHeroList(const C2G_UpdateHeroList& request, G2C_UpdateHeroList&) {
  // The Set at the end is the only write. If the second of three heroes ends the request, the
  // first is not stored either.
  auto heroes = Store::Get<PlayerHeroInfo>();
  // CreateRole stores two heroes, so an empty list is taken for bad data.
  if (heroes.HeroList.empty()) Refuse(kDataError);
  const auto base = Store::Get<PlayerBaseInfo>();
  for (const auto& hero : request.heroList) {
    if (hero->heroId < 1 || hero->skills.empty()) return LogMalformedHero(base.Userid, *hero);
    // An id that the creature table lacks is only logged; the hero goes on to the next checks.
    if (!ServiceTables().GetBaseCreatureDataByID(hero->heroId)) LogError("武将信息:{}", hero->heroId);
    const auto matches = AllWith(heroes.HeroList, &PlayerHeroData::heroId, hero->heroId);
    // An equal level passes: with a player of level 20, an owned hero may be sent with 20, while
    // 21 ends the request.
    if (!matches.empty() && hero->heroLv > base.PlayerLevel) return;
    if (matches.empty()) heroes.HeroList.push_back(New(*hero));
    // The item family loaded in this loop is not used: a damaged one throws, which ends the
    // request before Set.
    for (const auto& stored : matches) {
      // A damaged bag has not taken the piece back, and refuses this too.
      if (hero->equipList.size() < stored->equipList.size()) Store::Get<PlayerItemInfo>();
      *stored = *hero;
    }
  }
  Store::Set(heroes);
}

// Only heroId is compared, so the other values of a sent hero do not matter. An id that is not
// stored changes nothing.
void DelHeroList(const C2G_DelHeroList& request, G2C_DelHeroList&) {
  auto heroes = Store::Get<PlayerHeroInfo>();
  for (const auto& hero : request.heroList) {
    std::erase_if(heroes.HeroList, [&](const auto& stored) { return stored->heroId == hero->heroId; });
  }
  Store::Set(heroes);
}

// Mail in any other state, such as unread with a gift, stays however old it is. An age of exactly
// two days is still kept, as the comparison is strict. The time goes through StoredTime because a
// stored time turns negative from 2038 on.
bool HasExpired(const Rec<PlayerMailData>& mail) {
  const bool holdsNothing = mail->state == kMailUnread || mail->state == kMailRead;
  return holdsNothing && ClientNowSeconds() - StoredTime(mail->createtime) > kSecondsThatEmptyMailIsKept;
}

void GetMailList(const C2G_GetMailList&, G2C_GetMailList& reply) {
  auto mail = Store::Get<PlayerMailInfo>();
  // Expired mail goes when the list is asked for. The family is written only if something was
  // removed.
  if (std::erase_if(mail.MailList, HasExpired) > 0) Store::Set(mail);
  reply.mailList = mail.MailList;
}

void UpdateMail(const C2G_UpdateMail& request, G2C_UpdateMail&) {
  const PlayerMailData& sent = *request.mail;
  // Can be const: the list itself stays as it is, and only the records behind its pointers change.
  const auto mail = Store::Get<PlayerMailInfo>();
  for (const auto& stored : AllWith(mail.MailList, &PlayerMailData::createtime, sent.createtime)) {
    // Mail made in the same second shares its createtime, so award and title have to match as
    // well.
    if (stored->award == sent.award && stored->tittle == sent.tittle) stored->state = sent.state;
  }
  Store::Set(mail);
}

void DelMail(const C2G_DelMail& request, G2C_DelMail&) {
  const PlayerMailData& sent = *request.mail;
  auto mail = Store::Get<PlayerMailInfo>();
  std::erase_if(mail.MailList, [&](const auto& stored) {
    // The state must be the stored one: after UpdateMail has changed it, a deletion that names the
    // former state removes nothing.
    return stored->createtime == sent.createtime && stored->state == sent.state;
  });
  Store::Set(mail);
}

bool IsValid(const Rec<PlayerOneEventDataServer>& record) {
  // The test for null has to come first, since the others read the record.
  if (!record || record->oneEventId < 1 || record->eventStr.empty()) return false;
  // A negative number passes only for the timed ids; under another id it makes the record invalid.
  return record->extend >= 0 || std::ranges::count(kTimedOneEvents, record->oneEventId) > 0;
}

// The text of the tickets is the time of the last day refresh. An older one from the client would repeat that day.
bool HoldsRefreshTime(const PlayerOneEventDataServer& stored) {
  // What counts is that the text parses, not its value: "0" is kept too, while a text that is no
  // number may be replaced.
  return stored.oneEventId == OneEventEnums::RuchangjuanNum && TryParseInt(stored.eventStr);
}

// One invalid record drops the whole request without an error.
void UpdateOneEvent(const C2G_UpdateOneEvent& request, G2C_UpdateOneEvent&) {
  auto events = Store::Get<PlayerOneEventInfo>();
  if (events.OneList.empty()) Refuse(kDataError);
  // Checks every record before the first one is changed.
  if (!std::ranges::all_of(request.oneEventList, IsValid)) return;
  for (const auto& record : request.oneEventList) {
    const auto matches = AllWith(events.OneList, &PlayerOneEventDataServer::oneEventId, record->oneEventId);
    if (matches.empty()) {
      events.OneList.push_back(New(*record));
      continue;
    }
    // Unlike Merge, this changes only the first of several records with the same id.
    PlayerOneEventDataServer& stored = *matches.front();
    if (!HoldsRefreshTime(stored)) stored.eventStr = record->eventStr;
    // Taken even where the text is kept: for the tickets it is their count.
    stored.extend = record->extend;
  }
  Store::Set(events);
}

// The last two requests have no effect, but need a handler, since an opcode without one is
// answered with an error.
const RegisterHandlers kHandlers(&GetBuduiList, &UpdateBuduiList, &GetFromationList, &UpdateFromationList,
                                 &GetSkillList, &UpdateSkillList, &GetHeroList, &UpdateHeroList, &DelHeroList,
                                 &GetMailList, &UpdateMail, &DelMail, &UpdateOneEvent,
                                 &Accept<C2G_UpdatePlayerBaseData>, &Accept<C2G_HeartBeat>);

}  // namespace
}  // namespace ember
