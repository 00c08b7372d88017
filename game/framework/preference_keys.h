// The keys of all preferences but the record families. They stand in players' saves, so none is ever renamed.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace ember::PreferenceKey {

// Settings.
inline constexpr std::string_view kMusicVolume = "music_on";
inline constexpr std::string_view kEffectsVolume = "Effectmusic";
inline constexpr std::string_view kFrameRate = "Zhenlv";
inline constexpr std::string_view kShadows = "shadow_on";

// Start and login.
inline constexpr std::string_view kVersion = "versionStr";
inline constexpr std::string_view kPrivacyConsent = "com.velkaro.emberveil.Privace";
inline constexpr std::string_view kServerId = "serverid";
inline constexpr std::string_view kRecommendedServer = "tuijianserverid";
inline constexpr std::string_view kNickname = "nickname";
inline constexpr std::string_view kPlayerId = "PlayerId";
inline constexpr std::string_view kSteadySecondsAtLogin = "timechaju";

// The hub.
inline constexpr std::string_view kRatingAsked = "pingjiabtn";
inline constexpr std::string_view kFormationMade = "InitFormationed";

// Recruitment and vault.
inline constexpr std::string_view kSkillPool = "choukatype";
inline constexpr std::string_view kShortSkillDraw = "ybzl_chouskill_state";
inline constexpr std::string_view kShortTroopDraw = "ybzl_chouka_state";
inline constexpr std::string_view kAutoSale = "fenjieset";
inline constexpr std::string_view kTradingArea = "BaokuJiaoyiShopSave";
inline std::string VaultRefreshes(int64_t playerId) { return "baokushangdianshuaxin" + std::to_string(playerId); }

// Levels.
inline constexpr std::string_view kHeroMovesByHimself = "isPlayerAiMove";

// The run save of a play mode.
inline std::string OfMode(int mode, std::string_view name) { return std::to_string(mode).append(name); }
// The level of the mode's unfinished run; 0 for none.
inline std::string SavedLevel(int mode) { return OfMode(mode, "MigongId"); }

}  // namespace ember::PreferenceKey
