// How screens and the player model reach the stored records. Each operation queues one request and returns; when the
// reply comes, in a later frame, it copies what the reply carries into the player model and tells the open screens.
// A refusal is shown as a toast and anything else that goes wrong is logged: a Task<bool> then gives false; a Task<>
// is not meant to be awaited. Requests hold the given records themselves, which are read when the request is handled.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/time/task.h"
#include "game/data/award_kinds.h"
#include "game/data/player_records.h"

namespace ember {

namespace PlayerBaseHelper {
// Signed changes; the service cuts them to kMostGoldAtOnce and kMostGemsAtOnce.
Task<> OnUpdateMoneyOrGemAsync(int addmoney, int addgem);
// Type 0 raises the hero as far as possible, 1 by one level; -1 refunds its experience and leaves it untouched.
// Gives false while an earlier one for this hero is under way.
Task<bool> OnUpdateExpGoinAsync(int type, Rec<PlayerHeroData> herodata);
// Always behind the wait mask. Showing the reward is the caller's business.
Task<bool> OnGetAwardByConfigAsync(ConfigGetAward type, int awardId, int oherID, bool showWait = true);
// Positive amounts are spent, negative ones given back.
Task<bool> OnC2G_AddOrJianshaoSkillAsync(int skillPoint, int enery);
Task<bool> OnC2G_ChangeIconAsync(int portrait, int suiChong);
}  // namespace PlayerBaseHelper

namespace ExchangeHelper {
Task<> OnGetExchangeAwardAsync(std::string exchangeCode);
}

namespace OneEventHelper {
// Records with an empty text are left out.
Task<> OnUpdateOneEventAsync(std::vector<Rec<PlayerOneEventDataServer>> list);
}  // namespace OneEventHelper

// Saves and deletions send what the caller has already changed in the player model; a refusal does not undo that.

namespace PlayerHeroHelper {
Task<> OnGetHeroListAsync();
Task<> OnUpdateHeroAsync(std::vector<Rec<PlayerHeroData>> herolist);
Task<> OnDeleteHeroAsync(std::vector<Rec<PlayerHeroData>> herolist);
}  // namespace PlayerHeroHelper

namespace PlayerBuduiHelper {
Task<> OnGetBuduiListAsync();
Task<> OnUpdateBuduiAsync(std::vector<Rec<PlayerBuduiData>> buduilist);
}  // namespace PlayerBuduiHelper

namespace PlayerFormationHelper {
// With `open`, the formation screen opens when they have come.
Task<> OnGetFormationAsync(bool open);
Task<> OnUpdateFormationAsync(std::vector<Rec<PlayerFormationData>> formationList);
}  // namespace PlayerFormationHelper

// Each listed piece changes, adds or removes exactly one stored piece.
namespace PlayerItemHelper {
Task<> OnGetItemListAsync();
// `addinfo` is the piece's attribute text before a star-up or re-roll, and else empty.
Task<> OnUpdateItemAsync(Rec<PlayerItemData> item, std::string addinfo);
Task<> OnUpdateItemListAsync(std::vector<Rec<PlayerItemData>> itemlist);
// With `isaddgold` the pieces are sold. Pieces that were `neverInBag` are only paid for.
Task<> OnDeleteItemAsync(std::vector<Rec<PlayerItemData>> itemlist, bool isaddgold, bool neverInBag = false);
}  // namespace PlayerItemHelper

namespace PlayerMailHelper {
Task<> OnGetMailListAsync();
Task<> OnUpdateMailAsync(Rec<PlayerMailData> Mail);
Task<> OnDeleteMailAsync(Rec<PlayerMailData> Mail);
}  // namespace PlayerMailHelper

namespace PlayerSkillBookHelper {
Task<> OnGetSkillListAsync();
Task<> OnUpdateSkillAsync(std::vector<Rec<PlayerSkillData>> skilllist);
}  // namespace PlayerSkillBookHelper

namespace PlayerPvpHelper {
// Loads the player's arena record, or offers to join the arena. With `showUI` the arena screen opens.
Task<bool> OnGetSelfPvpInfoAsync(bool showUI);
// Sends the player's arena card.
Task<> OnSetPlayerPvpFormationAsync(int saveFormation);
Task<> OnGetCaptiveInfoAsync();
Task<bool> OnGetPlayerFightInfoAsync(int64_t userid, int Typefight);
// `fightType`: 0 an attack on a player, 1 a revolt, 2 an attack on the occupier of the city of `chengzhuId`.
Task<> OnSetPvpFightReslutAsync(int64_t defuserid, int fightType, int64_t chengzhuId, int win, int posid);
// Releases a captive.
Task<> OnSheMianFuloAsync(int64_t shemianid);
Task<> OnGetHighPlayerListAsync();
}  // namespace PlayerPvpHelper

namespace PlayerFightReportHelper {
Task<> OnGetFightReportListAsync();
Task<> OnUpdateFightReportAsync(Rec<PlayerFightReportData> frdata);
Task<> OnDeleteFightReportAsync(Rec<PlayerFightReportData> frdata);
}  // namespace PlayerFightReportHelper

// The rankings of the guard war and of the mechanical guard.
namespace HighPlayerHelper {
Task<> OnGetHighPlayerListAsync();
Task<> OnGetJiXieHighPlayerListAsync();
Task<> OnUpdateHighPlayerAsync(Rec<HighPlayerData> pdata);
Task<> OnUpdateJixieHighPlayerAsync(Rec<HighPlayerData> pdata);
}  // namespace HighPlayerHelper

// The ranking of the endless tower.
namespace WujinpataHelper {
Task<> OnGetHighPlayerListAsync();
// Sends nothing on Thursdays before 6:00, while the week is settled.
Task<> OnUpdateHighPlayerAsync(Rec<HighPlayerData> pdata);
}  // namespace WujinpataHelper

}  // namespace ember
