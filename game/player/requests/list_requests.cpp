// Loading and saving heroes, troops, formations, equipment, mail and skill books.
#include "game/core/events.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/player/requests/asking.h"
#include "game/records/player_messages.h"

namespace ember {
namespace {

// An award loads these lists again while its caller may go on to change them. A list that was read before such a
// change is saved would undo it in the model, so it is asked for once more.
template <class Load, class Save>
Task<Rec<typename Load::Reply>> LoadAfterSaves() {
  // Suppose a load is queued and then a save. When the list arrives the save still waits, so the
  // list is dropped and a second load goes out behind the save, bringing the saved state. The loop
  // ends with the first list that finds no such save waiting, or with null after a refusal.
  for (;;) {
    const auto reply = co_await Ask(Load{});
    if (!reply || Session().Waiting<Save>().empty()) co_return reply;
  }
}

}  // namespace

Task<> PlayerHeroHelper::OnGetHeroListAsync() {
  const auto reply = co_await LoadAfterSaves<C2G_GetHeroList, C2G_UpdateHeroList>();
  // After a refusal the heroes in the model stay as they are.
  if (reply) Player().SetIPlayerHeroDict(reply->heroList);
}

// While one of these waits, a hero list that arrives is thrown away and asked for again.
Task<> PlayerHeroHelper::OnUpdateHeroAsync(Records<PlayerHeroData> herolist) {
  co_await Ask(C2G_UpdateHeroList{.heroList = std::move(herolist)});
}

Task<> PlayerHeroHelper::OnDeleteHeroAsync(Records<PlayerHeroData> herolist) {
  co_await Ask(C2G_DelHeroList{.heroList = std::move(herolist)});
}

Task<> PlayerBuduiHelper::OnGetBuduiListAsync() {
  // Each list names its own kind of save; a waiting hero save does not delay the troops.
  const auto reply = co_await LoadAfterSaves<C2G_GetBuduiList, C2G_UpdateBuduiList>();
  if (reply) Player().SetPlayerBuduiDataServerDict(reply->buduiList);
}

Task<> PlayerBuduiHelper::OnUpdateBuduiAsync(Records<PlayerBuduiData> buduilist) {
  co_await Ask(C2G_UpdateBuduiList{.buduiList = std::move(buduilist)});
}

Task<> PlayerFormationHelper::OnGetFormationAsync(bool open) {
  // Asked only once, without regard to waiting saves. An award brings its formations in its own
  // reply and does not start this load.
  const auto reply = co_await Ask(C2G_GetFromationList{});
  if (!reply) co_return;
  // Stored before the screen is opened, so that it shows what has just come.
  Player().SavePlayerFormationDict(reply->formationList);
  if (open) SendEvent(UINotifEnum::OPEN_FORMATION_PANEL, int{kMainFormation});
}

Task<> PlayerFormationHelper::OnUpdateFormationAsync(Records<PlayerFormationData> formationList) {
  co_await Ask(C2G_UpdateFromationList{.formationList = std::move(formationList)});
}

Task<> PlayerItemHelper::OnGetItemListAsync() {
  // The model takes the pieces only from an accepted reply; otherwise the bag keeps its present
  // content.
  if (const auto reply = co_await Ask(C2G_GetItemList{})) Player().GetServerPlayerItemData(reply->itemList);
}

Task<> PlayerItemHelper::OnUpdateItemAsync(Rec<PlayerItemData> item, std::string addinfo) {
  // The piece goes out in its new state, with its earlier attribute text beside it.
  co_await Ask(C2G_UpdateItemOne{.itemInfo = std::move(item), .oldAddInfo = std::move(addinfo)});
}

Task<> PlayerItemHelper::OnUpdateItemListAsync(Records<PlayerItemData> itemlist) {
  co_await Ask(C2G_UpdateItemList{.itemList = std::move(itemlist)});
}

Task<> PlayerItemHelper::OnDeleteItemAsync(Records<PlayerItemData> itemlist, bool isaddgold, bool neverInBag) {
  const auto reply =
      co_await Ask(C2G_DelItemList{.itemList = std::move(itemlist), .isAddgold = isaddgold, .neverInBag = neverInBag});
  // The reply carries the new total of gold, not the gain. With 500 held and 620 in the reply, the
  // player then has 620. A total below 1 leaves the gold and its display alone.
  if (!reply || reply->playerMoney < 1) co_return;
  Player().PlayerBaseData->money = reply->playerMoney;
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
}

Task<> PlayerMailHelper::OnGetMailListAsync() {
  const auto reply = co_await Ask(C2G_GetMailList{});
  if (!reply) co_return;
  Player().SavePlayerMailDict(reply->mailList);
  // Comes after the mail is stored, so that whoever updates the tips finds the new mail in the
  // model.
  SendEvent(UINotifEnum::UPDATE_MAIN_TIPS);
}

Task<> PlayerMailHelper::OnUpdateMailAsync(Rec<PlayerMailData> Mail) {
  co_await Ask(C2G_UpdateMail{.mail = std::move(Mail)});
}

Task<> PlayerMailHelper::OnDeleteMailAsync(Rec<PlayerMailData> Mail) {
  co_await Ask(C2G_DelMail{.mail = std::move(Mail)});
}

Task<> PlayerSkillBookHelper::OnGetSkillListAsync() {
  // `GetAward` starts this load without waiting for it, so its caller may save a book meanwhile;
  // the loop keeps such a change from being overwritten.
  const auto reply = co_await LoadAfterSaves<C2G_GetSkillList, C2G_UpdateSkillList>();
  if (reply) Player().SetChangerPlayerSkillBookDataDict(reply->skillList);
}

// Several changed books go in one request, and while it waits it makes a skill list load repeat.
Task<> PlayerSkillBookHelper::OnUpdateSkillAsync(Records<PlayerSkillData> skilllist) {
  co_await Ask(C2G_UpdateSkillList{.skillList = std::move(skilllist)});
}

}  // namespace ember
