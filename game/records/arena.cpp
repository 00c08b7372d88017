// The answering side of the arena, the rankings and the battle reports, as long as there are no other players: the
// arena is closed and every list is empty. What follows runs and formation edits is accepted, since an error would be
// shown each time. Nothing refers to this file, so a full answering side can take its place; docs/records.md has the
// rules for player ids that it must keep.
#include "game/records/arena_messages.h"
#include "game/records/service/dispatcher.h"

namespace ember {
namespace {

template <class T>
void NobodyThere(const T&, typename T::Reply&) {
  Refuse({ErrorCode::ERR_DBException, "单机模式下没有其他玩家"});
}

const RegisterHandlers kClosed(&NobodyThere<C2G_GetSelfPvpInfo>, &NobodyThere<C2G_GetPlayerFightInfo>,
                               &NobodyThere<C2G_SheMianFulo>);

const RegisterHandlers kEmptyLists(&Accept<C2G_GetPVPHighPlayerList>, &Accept<C2G_GetHighPlayerList>,
                                   &Accept<C2G_GetJiXieHighPlayerList>, &Accept<C2G_GetWujinptaList>,
                                   &Accept<C2G_GetFightReportList>, &Accept<C2G_GetCaptiveInfo>);

const RegisterHandlers kAccepted(&Accept<C2G_SetPvpFightReslut>, &Accept<C2G_SetPlayerPvpFormation>,
                                 &Accept<C2G_UpPVPHighPlayerData>, &Accept<C2G_UpHighPlayerData>,
                                 &Accept<C2G_UpJiXieHighPlayerData>, &Accept<C2G_UpWujinptaData>,
                                 &Accept<C2G_UpdateFightReport>, &Accept<C2G_DelFightReport>);

}  // namespace
}  // namespace ember
