// The names by which screens are opened, closed and refreshed, screen by screen. Who hears which: screen_table.cpp.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/geometry.h"
#include "engine/base/rec.h"
#include "game/core/event_bodies.h"

namespace ember {

// Declared without its values. A scoped enum has int beneath it unless told otherwise, and that is
// enough for Event to carry it, so this header need not include the definition.
enum class MiGongEventType;

// A view, so that the constants below can be constexpr; the text must outlive the name, as a
// literal does. Listeners are found by this text and not by the constant: two constants with the
// same text would reach the same listeners.
struct EventName : std::string_view {
  // Explicit, so that a bare text cannot be passed to SendEvent. A misspelt constant fails to
  // compile, while a misspelt text would merely find no listener.
  explicit constexpr EventName(const char* name) : std::string_view(name) {}
};

// A name that knows the type of its body.
template <class Body = void>
struct Event : EventName {
  using EventName::EventName;
};

namespace UINotifEnum {

// An Event<> is sent by its name alone. Giving it a body does not compile, since nothing converts
// to void.
inline constexpr Event<> OPEN_MAIN_PANEL{"OPEN_MAIN_PANEL"};
inline constexpr Event<> CLOSE_MAIN_PANEL{"CLOSE_MAIN_PANEL"};
inline constexpr Event<> UPDATE_MAIN_RES{"UPDATE_MAIN_RES"};
inline constexpr Event<> UPDATE_MAIN_TIPS{"UPDATE_MAIN_TIPS"};
// The type is enforced on sending with a body, but the body may still be left out: the name then
// passes as a plain EventName and GetParms<int>() gives 0. A listener for which 0 has a meaning of
// its own has to look at `body` to tell the two apart.
inline constexpr Event<int> OPEN_MAIN_PLAYERGUIDE{"OPEN_MAIN_PLAYERGUIDE"};
inline constexpr Event<int> OPEN_MAIN_SHOUCHONGBTN{"OPEN_MAIN_SHOUCHONGBTN"};
inline constexpr Event<int> CLOSE_MAIN_SHOUCHONGPART{"CLOSE_MAIN_SHOUCHONGPART"};

inline constexpr Event<> OPEN_LOGIN_PANEL{"OPEN_LOGIN_PANEL"};
inline constexpr Event<> OPEN_LOGIN_NAME{"OPEN_LOGIN_NAME"};
inline constexpr Event<> CLOSE_LOGIN_PANEL{"CLOSE_LOGIN_PANEL"};

// A literal may be given, since SendEvent makes a std::string of it before it is stored. A
// std::string_view has to be converted by the sender, as ShowTips does, because it does not turn
// into a std::string by itself.
inline constexpr Event<std::string> OPEN_TIPS_PANEL{"OPEN_TIPS_PANEL"};
inline constexpr Event<> CLOSE_TIPS_PANEL{"CLOSE_TIPS_PANEL"};

// The body is the record and not the NoticeAction in it, so a listener has to ask for
// GetParms<Rec<NoticeAction>>(). ShowNotice does the wrapping for senders.
inline constexpr Event<Rec<NoticeAction>> OPEN_COMMON_PANEL{"OPEN_COMMON_PANEL"};
inline constexpr Event<> CLOSE_COMMON_PANEL{"CLOSE_COMMON_PANEL"};

// Sent without a body it reads as ChangeSenceType::None, the enumerator with the value 0.
inline constexpr Event<ChangeSenceType> OPEN_LOADING_PANEL{"OPEN_LOADING_PANEL"};
inline constexpr Event<> CLOSE_LOADING_PANEL{"CLOSE_LOADING_PANEL"};

inline constexpr Event<> OPEN_MAIL_PANEL{"OPEN_MAIL_PANEL"};
inline constexpr Event<> CLOSE_MAIL_PANEL{"CLOSE_MAIL_PANEL"};

inline constexpr Event<int> OPEN_HERO_PANEL{"OPEN_HERO_PANEL"};
inline constexpr Event<> CLOSE_HERO_PANEL{"CLOSE_HERO_PANEL"};
inline constexpr Event<int> OPEN_HERO_PLAYERGUIDE{"OPEN_HERO_PLAYERGUIDE"};

inline constexpr Event<> OPEN_GAME_FIGHT_PANEL{"OPEN_GAME_FIGHT_PANEL"};
inline constexpr Event<> CLOSE_GAME_FIGHT_PANEL{"CLOSE_GAME_FIGHT_PANEL"};
// This and the next event have the same body type, so a handler that hears both can tell them
// apart only by the notification's Name.
inline constexpr Event<MiGongEventType> OPEN_GAME_FIGHT_EVENT{"OPEN_GAME_FIGHT_EVENT"};
inline constexpr Event<MiGongEventType> QUICK_GAME_FIGHT_EVENT{"QUICK_GAME_FIGHT_EVENT"};
inline constexpr Event<> LEAVE_GAME_FIGHT_EVENT{"LEAVE_GAME_FIGHT_EVENT"};
inline constexpr Event<> UPDATE_GAME_FIGHT_SKILLGROUP{"UPDATE_GAME_FIGHT_SKILLGROUP"};
inline constexpr Event<> SHOW_GAME_FIGHT_ZI_DONG_BTN{"SHOW_GAME_FIGHT_ZI_DONG_BTN"};
inline constexpr Event<int> SHOW_GAME_FIGHT_GET_SUICONG{"SHOW_GAME_FIGHT_GET_SUICONG"};
inline constexpr Event<> OPEN_GAME_SMALL{"OPEN_GAME_SMALL"};
// Takes a real bool: an int variable is refused as narrowing. Without a body it reads as false.
inline constexpr Event<bool> CLOSE_GAME_SMALL{"CLOSE_GAME_SMALL"};

// An event carries a single value, so both levels travel in one struct. The sender has to name it,
// as in LevelUpInfo{3, 4}, because a bare {3, 4} gives the template no type to deduce.
inline constexpr Event<LevelUpInfo> OPEN_LEVELUP_PANEL{"OPEN_LEVELUP_PANEL"};
inline constexpr Event<> CLOSE_LEVELUP_PANEL{"CLOSE_LEVELUP_PANEL"};

inline constexpr Event<> OPEN_PVP_PANEL{"OPEN_PVP_PANEL"};
inline constexpr Event<> CLOSE_PVP_PANEL{"CLOSE_PVP_PANEL"};
inline constexpr Event<> PVP_CAPLIST_SHOW{"PVP_CAPLIST_SHOW"};
// Wider than the other whole-number bodies. An int may be sent and is widened first, but the
// listener must ask for GetParms<int64_t>(): asking for int throws, however small the number is.
inline constexpr Event<int64_t> PVP_FORMATION_SHOW{"PVP_FORMATION_SHOW"};
inline constexpr Event<> UPDATE_FORMATION_SHOW{"UPDATE_FORMATION_SHOW"};
inline constexpr Event<int> PVP_PAIHANGBANG_SHOW{"PVP_PAIHANGBANG_SHOW"};
inline constexpr Event<> PVP_ZHAOBAO_SHOW{"PVP_ZHAOBAO_SHOW"};

inline constexpr Event<int> OPEN_FORMATION_PANEL{"OPEN_FORMATION_PANEL"};
inline constexpr Event<> CLOSE_FORMATION_PANEL{"CLOSE_FORMATION_PANEL"};
inline constexpr Event<> UPDATE_HEROINFO_PANEL{"UPDATE_HEROINFO_PANEL"};
inline constexpr Event<int> OPEN_FORMATION_PLAYERGUIDE{"OPEN_FORMATION_PLAYERGUIDE"};

inline constexpr Event<> OPEN_SHOP_PANEL{"OPEN_SHOP_PANEL"};
inline constexpr Event<> CLOSE_SHOP_PANEL{"CLOSE_SHOP_PANEL"};
inline constexpr Event<int> UPDATE_SHOP_UI{"UPDATE_SHOP_UI"};

inline constexpr Event<int> OPEN_CHOUKA_PANEL{"OPEN_CHOUKA_PANEL"};
inline constexpr Event<> CLOSE_CHOUKA_PANEL{"CLOSE_CHOUKA_PANEL"};
inline constexpr Event<int> OPEN_CHOUKA_PLAYERGUIDE{"OPEN_CHOUKA_PLAYERGUIDE"};

inline constexpr Event<std::string> OPEN_AWARD_PANEL{"OPEN_AWARD_PANEL"};
inline constexpr Event<> CLOSE_AWARD_PANEL{"CLOSE_AWARD_PANEL"};

inline constexpr Event<> OPEN_SKILL_PANEL{"OPEN_SKILL_PANEL"};
inline constexpr Event<> CLOSE_SKILL_PANEL{"CLOSE_SKILL_PANEL"};

inline constexpr Event<> OPEN_TASK_PANEL{"OPEN_TASK_PANEL"};
inline constexpr Event<> CLOSE_TASK_PANEL{"CLOSE_TASK_PANEL"};

inline constexpr Event<> OPEN_HUODONG_PANEL{"OPEN_HUODONG_PANEL"};
inline constexpr Event<> CLOSE_HUODONG_PANEL{"CLOSE_HUODONG_PANEL"};
inline constexpr Event<> HUODONG_PAIHANGBANG_SHOW{"HUODONG_PAIHANGBANG_SHOW"};

inline constexpr Event<> OPEN_SET_PANEL{"OPEN_SET_PANEL"};
inline constexpr Event<> CLOSE_SET_PANEL{"CLOSE_SET_PANEL"};

inline constexpr Event<> OPEN_EFFECT_PANEL{"OPEN_EFFECT_PANEL"};
inline constexpr Event<> CLOSE_EFFECT_PANEL{"CLOSE_EFFECT_PANEL"};
inline constexpr Event<Vec2> UPDATE_CLICK_EFFECT{"UPDATE_CLICK_EFFECT"};

inline constexpr Event<> OPEN_PLAYERGUIDE_PANEL{"OPEN_PLAYERGUIDE_PANEL"};
inline constexpr Event<> CLOSE_PLAYERGUIDE_PANEL{"CLOSE_PLAYERGUIDE_PANEL"};
inline constexpr Event<int> SHOW_PLAYERGUIDE_STEP{"SHOW_PLAYERGUIDE_STEP"};
// Its body is text, where that of SHOW_PLAYERGUIDE_STEP is a number. GetParms converts nothing, so
// a handler that serves both must check the Name before it reads the body.
inline constexpr Event<std::string> SHOW_JUQING_STEP{"SHOW_JUQING_STEP"};

inline constexpr Event<> OPEN_GONGGAO_PANEL{"OPEN_GONGGAO_PANEL"};
inline constexpr Event<> CLOSE_GONGGAO_PANEL{"CLOSE_GONGGAO_PANEL"};

inline constexpr Event<> OPEN_BAOKU_PANEL{"OPEN_BAOKU_PANEL"};
inline constexpr Event<> CLOSE_BAOKU_PANEL{"CLOSE_BAOKU_PANEL"};

inline constexpr Event<int> OPEN_SHENYUAN_PANEL{"OPEN_SHENYUAN_PANEL"};
inline constexpr Event<> CLOSE_SHENYUAN_PANEL{"CLOSE_SHENYUAN_PANEL"};
inline constexpr Event<int> OPEN_SHENYUAN_UNLOCK{"OPEN_SHENYUAN_UNLOCK"};
inline constexpr Event<int> OPEN_SHENYUAN_PLAYERGUIDE{"OPEN_SHENYUAN_PLAYERGUIDE"};

inline constexpr Event<> OPEN_JIUGUAN_PANEL{"OPEN_JIUGUAN_PANEL"};
inline constexpr Event<> CLOSE_JIUGUAN_PANEL{"CLOSE_JIUGUAN_PANEL"};
// Prefixes such as OPEN_ mean nothing to the dispatch; what an event does is decided by the
// listeners subscribed to its full text.
inline constexpr Event<int> JIUGUAN_PLAYERGUIDE{"JIUGUAN_PLAYERGUIDE"};

inline constexpr Event<bool> OPEN_WAIT_PANEL{"OPEN_WAIT_PANEL"};
inline constexpr Event<> CLOSE_WAIT_PANEL{"CLOSE_WAIT_PANEL"};

inline constexpr Event<> OPEN_WANFA_PANEL{"OPEN_WANFA_PANEL"};
inline constexpr Event<> CLOSE_WANFA_PANEL{"CLOSE_WANFA_PANEL"};
inline constexpr Event<int> OPEN_WANFA_PLAYERGUIDE{"OPEN_WANFA_PLAYERGUIDE"};

inline constexpr Event<int> OPEN_GUYONGBING_PANEL{"OPEN_GUYONGBING_PANEL"};
inline constexpr Event<> CLOSE_GUYONGBING_PANEL{"CLOSE_GUYONGBING_PANEL"};
inline constexpr Event<int> OPEN_GUYONGBING_PLAYERGUIDE{"OPEN_GUYONGBING_PLAYERGUIDE"};

inline constexpr Event<> OPEN_TROOPSUNIVER_PANEL{"OPEN_TROOPSUNIVER_PANEL"};
inline constexpr Event<> CLOSE_TROOPSUNIVER_PANEL{"CLOSE_TROOPSUNIVER_PANEL"};
inline constexpr Event<int> OPEN_TROOPSUNIVER_PLAYERGUIDE{"OPEN_TROOPSUNIVER_PLAYERGUIDE"};

inline constexpr Event<> OPEN_NEWPLAYER_PANEL{"OPEN_NEWPLAYER_PANEL"};
inline constexpr Event<> CLOSE_NEWPLAYER_PANEL{"CLOSE_NEWPLAYER_PANEL"};

}  // namespace UINotifEnum
}  // namespace ember
