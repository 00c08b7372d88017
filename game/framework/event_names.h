// The names by which screens are opened, closed and refreshed, screen by screen. Who hears which: screen_table.cpp.
#pragma once

#include <string_view>

namespace ember::UINotifEnum {

// Sender and listener meet only through the text, so each text must be unique: two constants with
// the same text would be one event. The name doesn't tell which body goes with it, so look at the
// listener before sending. The loading screen sends this one, without a body, when a scene can't
// be loaded and the open scene is GameHall.
inline constexpr std::string_view OPEN_MAIN_PANEL = "OPEN_MAIN_PANEL";
// The loading screen sends this when the scene MiGong is ready, just before it uncovers the scene.
inline constexpr std::string_view CLOSE_MAIN_PANEL = "CLOSE_MAIN_PANEL";
inline constexpr std::string_view UPDATE_MAIN_RES = "UPDATE_MAIN_RES";
inline constexpr std::string_view UPDATE_MAIN_TIPS = "UPDATE_MAIN_TIPS";
inline constexpr std::string_view OPEN_MAIN_PLAYERGUIDE = "OPEN_MAIN_PLAYERGUIDE";
inline constexpr std::string_view OPEN_MAIN_SHOUCHONGBTN = "OPEN_MAIN_SHOUCHONGBTN";
// Its ending differs from that of OPEN_MAIN_SHOUCHONGBTN, so neither name can be made from the
// other by changing the prefix.
inline constexpr std::string_view CLOSE_MAIN_SHOUCHONGPART = "CLOSE_MAIN_SHOUCHONGPART";

inline constexpr std::string_view OPEN_LOGIN_PANEL = "OPEN_LOGIN_PANEL";
inline constexpr std::string_view OPEN_LOGIN_NAME = "OPEN_LOGIN_NAME";
inline constexpr std::string_view CLOSE_LOGIN_PANEL = "CLOSE_LOGIN_PANEL";

// The body is the text, as a std::string. While a toast is on screen, further texts are dropped,
// so of two sent in a row only the first is seen.
inline constexpr std::string_view OPEN_TIPS_PANEL = "OPEN_TIPS_PANEL";
// The toast doesn't wait for this: its own timer hides it after two seconds.
inline constexpr std::string_view CLOSE_TIPS_PANEL = "CLOSE_TIPS_PANEL";

// The body is a NoticeAction with the texts and the actions of the buttons. An empty title is
// replaced by the language table's "Tip"; the other texts have no such default. An action may be
// left empty, and its button then only hides the dialog.
inline constexpr std::string_view OPEN_COMMON_PANEL = "OPEN_COMMON_PANEL";
// The dialog's three buttons hide it directly and don't send this.
inline constexpr std::string_view CLOSE_COMMON_PANEL = "CLOSE_COMMON_PANEL";

// The loading screen reads the scene's name from Scenes().CurrentSceneName when it is shown, so
// set that before sending. Showing it again during a change stops the running routine and begins
// with the name that stands there now.
inline constexpr std::string_view OPEN_LOADING_PANEL = "OPEN_LOADING_PANEL";
// The loading screen sends this itself: half a second after reaching 100 per cent, or at once when
// the scene can't be loaded. The routine runs on Main, not on the screen.
inline constexpr std::string_view CLOSE_LOADING_PANEL = "CLOSE_LOADING_PANEL";

inline constexpr std::string_view OPEN_MAIL_PANEL = "OPEN_MAIL_PANEL";
inline constexpr std::string_view CLOSE_MAIL_PANEL = "CLOSE_MAIL_PANEL";

inline constexpr std::string_view OPEN_HERO_PANEL = "OPEN_HERO_PANEL";
inline constexpr std::string_view CLOSE_HERO_PANEL = "CLOSE_HERO_PANEL";
inline constexpr std::string_view OPEN_HERO_PLAYERGUIDE = "OPEN_HERO_PLAYERGUIDE";

inline constexpr std::string_view OPEN_GAME_FIGHT_PANEL = "OPEN_GAME_FIGHT_PANEL";
inline constexpr std::string_view CLOSE_GAME_FIGHT_PANEL = "CLOSE_GAME_FIGHT_PANEL";
inline constexpr std::string_view OPEN_GAME_FIGHT_EVENT = "OPEN_GAME_FIGHT_EVENT";
inline constexpr std::string_view QUICK_GAME_FIGHT_EVENT = "QUICK_GAME_FIGHT_EVENT";
inline constexpr std::string_view LEAVE_GAME_FIGHT_EVENT = "LEAVE_GAME_FIGHT_EVENT";
inline constexpr std::string_view UPDATE_GAME_FIGHT_SKILLGROUP = "UPDATE_GAME_FIGHT_SKILLGROUP";
inline constexpr std::string_view SHOW_GAME_FIGHT_ZI_DONG_BTN = "SHOW_GAME_FIGHT_ZI_DONG_BTN";
inline constexpr std::string_view SHOW_GAME_FIGHT_GET_SUICONG = "SHOW_GAME_FIGHT_GET_SUICONG";
inline constexpr std::string_view OPEN_GAME_SMALL = "OPEN_GAME_SMALL";
inline constexpr std::string_view CLOSE_GAME_SMALL = "CLOSE_GAME_SMALL";

// The body is a LevelUpInfo. Fill in both the old and the new level, as the popup also shows the
// difference.
inline constexpr std::string_view OPEN_LEVELUP_PANEL = "OPEN_LEVELUP_PANEL";
// The popup's close button hides it directly and doesn't send this.
inline constexpr std::string_view CLOSE_LEVELUP_PANEL = "CLOSE_LEVELUP_PANEL";

inline constexpr std::string_view OPEN_PVP_PANEL = "OPEN_PVP_PANEL";
inline constexpr std::string_view CLOSE_PVP_PANEL = "CLOSE_PVP_PANEL";
inline constexpr std::string_view PVP_CAPLIST_SHOW = "PVP_CAPLIST_SHOW";
inline constexpr std::string_view PVP_FORMATION_SHOW = "PVP_FORMATION_SHOW";
// Listed with the PVP names although its text lacks the prefix. It is a different event from
// PVP_FORMATION_SHOW.
inline constexpr std::string_view UPDATE_FORMATION_SHOW = "UPDATE_FORMATION_SHOW";
inline constexpr std::string_view PVP_PAIHANGBANG_SHOW = "PVP_PAIHANGBANG_SHOW";
inline constexpr std::string_view PVP_ZHAOBAO_SHOW = "PVP_ZHAOBAO_SHOW";

inline constexpr std::string_view OPEN_FORMATION_PANEL = "OPEN_FORMATION_PANEL";
inline constexpr std::string_view CLOSE_FORMATION_PANEL = "CLOSE_FORMATION_PANEL";
// Listed with the formation names, not with those of OPEN_HERO_PANEL.
inline constexpr std::string_view UPDATE_HEROINFO_PANEL = "UPDATE_HEROINFO_PANEL";
inline constexpr std::string_view OPEN_FORMATION_PLAYERGUIDE = "OPEN_FORMATION_PLAYERGUIDE";

inline constexpr std::string_view OPEN_SHOP_PANEL = "OPEN_SHOP_PANEL";
inline constexpr std::string_view CLOSE_SHOP_PANEL = "CLOSE_SHOP_PANEL";
inline constexpr std::string_view UPDATE_SHOP_UI = "UPDATE_SHOP_UI";

inline constexpr std::string_view OPEN_CHOUKA_PANEL = "OPEN_CHOUKA_PANEL";
inline constexpr std::string_view CLOSE_CHOUKA_PANEL = "CLOSE_CHOUKA_PANEL";
inline constexpr std::string_view OPEN_CHOUKA_PLAYERGUIDE = "OPEN_CHOUKA_PLAYERGUIDE";

// The body is the reward list as a string. This only shows the rewards and grants nothing. Opening
// also refreshes the resource bars, so the rewards should be in the player's data before it is
// sent.
inline constexpr std::string_view OPEN_AWARD_PANEL = "OPEN_AWARD_PANEL";
// A press on the popup's mask hides it directly, after refreshing the resource bars, and doesn't
// send this.
inline constexpr std::string_view CLOSE_AWARD_PANEL = "CLOSE_AWARD_PANEL";

inline constexpr std::string_view OPEN_SKILL_PANEL = "OPEN_SKILL_PANEL";
inline constexpr std::string_view CLOSE_SKILL_PANEL = "CLOSE_SKILL_PANEL";

inline constexpr std::string_view OPEN_TASK_PANEL = "OPEN_TASK_PANEL";
inline constexpr std::string_view CLOSE_TASK_PANEL = "CLOSE_TASK_PANEL";

inline constexpr std::string_view OPEN_HUODONG_PANEL = "OPEN_HUODONG_PANEL";
inline constexpr std::string_view CLOSE_HUODONG_PANEL = "CLOSE_HUODONG_PANEL";
// Shares its ending with PVP_PAIHANGBANG_SHOW but is a separate event: who listens to one doesn't
// hear the other.
inline constexpr std::string_view HUODONG_PAIHANGBANG_SHOW = "HUODONG_PAIHANGBANG_SHOW";

inline constexpr std::string_view OPEN_SET_PANEL = "OPEN_SET_PANEL";
inline constexpr std::string_view CLOSE_SET_PANEL = "CLOSE_SET_PANEL";

inline constexpr std::string_view OPEN_EFFECT_PANEL = "OPEN_EFFECT_PANEL";
inline constexpr std::string_view CLOSE_EFFECT_PANEL = "CLOSE_EFFECT_PANEL";
inline constexpr std::string_view UPDATE_CLICK_EFFECT = "UPDATE_CLICK_EFFECT";

inline constexpr std::string_view OPEN_PLAYERGUIDE_PANEL = "OPEN_PLAYERGUIDE_PANEL";
inline constexpr std::string_view CLOSE_PLAYERGUIDE_PANEL = "CLOSE_PLAYERGUIDE_PANEL";
inline constexpr std::string_view SHOW_PLAYERGUIDE_STEP = "SHOW_PLAYERGUIDE_STEP";
inline constexpr std::string_view SHOW_JUQING_STEP = "SHOW_JUQING_STEP";

inline constexpr std::string_view OPEN_GONGGAO_PANEL = "OPEN_GONGGAO_PANEL";
inline constexpr std::string_view CLOSE_GONGGAO_PANEL = "CLOSE_GONGGAO_PANEL";

inline constexpr std::string_view OPEN_BAOKU_PANEL = "OPEN_BAOKU_PANEL";
inline constexpr std::string_view CLOSE_BAOKU_PANEL = "CLOSE_BAOKU_PANEL";

inline constexpr std::string_view OPEN_SHENYUAN_PANEL = "OPEN_SHENYUAN_PANEL";
inline constexpr std::string_view CLOSE_SHENYUAN_PANEL = "CLOSE_SHENYUAN_PANEL";
inline constexpr std::string_view OPEN_SHENYUAN_UNLOCK = "OPEN_SHENYUAN_UNLOCK";
inline constexpr std::string_view OPEN_SHENYUAN_PLAYERGUIDE = "OPEN_SHENYUAN_PLAYERGUIDE";

inline constexpr std::string_view OPEN_JIUGUAN_PANEL = "OPEN_JIUGUAN_PANEL";
inline constexpr std::string_view CLOSE_JIUGUAN_PANEL = "CLOSE_JIUGUAN_PANEL";
// Has no OPEN_ in front, unlike OPEN_HERO_PLAYERGUIDE and its like, so don't build these names
// from a screen's name.
inline constexpr std::string_view JIUGUAN_PLAYERGUIDE = "JIUGUAN_PLAYERGUIDE";

// The body is a bool that switches the mask: true puts it up, false takes it away. It is switched
// off after 20 seconds in any case, so a request that takes longer is no longer covered.
inline constexpr std::string_view OPEN_WAIT_PANEL = "OPEN_WAIT_PANEL";
// The mask's own timer doesn't send this. It switches off the mask object and leaves the panel
// itself open.
inline constexpr std::string_view CLOSE_WAIT_PANEL = "CLOSE_WAIT_PANEL";

inline constexpr std::string_view OPEN_WANFA_PANEL = "OPEN_WANFA_PANEL";
inline constexpr std::string_view CLOSE_WANFA_PANEL = "CLOSE_WANFA_PANEL";
inline constexpr std::string_view OPEN_WANFA_PLAYERGUIDE = "OPEN_WANFA_PLAYERGUIDE";

inline constexpr std::string_view OPEN_GUYONGBING_PANEL = "OPEN_GUYONGBING_PANEL";
inline constexpr std::string_view CLOSE_GUYONGBING_PANEL = "CLOSE_GUYONGBING_PANEL";
inline constexpr std::string_view OPEN_GUYONGBING_PLAYERGUIDE = "OPEN_GUYONGBING_PLAYERGUIDE";

inline constexpr std::string_view OPEN_TROOPSUNIVER_PANEL = "OPEN_TROOPSUNIVER_PANEL";
inline constexpr std::string_view CLOSE_TROOPSUNIVER_PANEL = "CLOSE_TROOPSUNIVER_PANEL";
inline constexpr std::string_view OPEN_TROOPSUNIVER_PLAYERGUIDE = "OPEN_TROOPSUNIVER_PLAYERGUIDE";

inline constexpr std::string_view OPEN_NEWPLAYER_PANEL = "OPEN_NEWPLAYER_PANEL";
inline constexpr std::string_view CLOSE_NEWPLAYER_PANEL = "CLOSE_NEWPLAYER_PANEL";

}  // namespace ember::UINotifEnum
