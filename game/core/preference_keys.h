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
inline constexpr std::string_view kTroopPackTime = "BuduiLibaotime";
inline constexpr std::string_view kTroopPackId = "BuduiLibaoId";
inline constexpr std::string_view kEquipmentPackTime = "EquipLibaotime";
inline constexpr std::string_view kEquipmentPackId = "EquipLibaoId";
inline constexpr std::string_view kFirstPackShown = "OpenShouchong";
inline std::string DropShown(int64_t playerId, int level) {
  return "ShowDropPop" + std::to_string(playerId) + std::to_string(level);
}

// Recruitment and vault.
inline constexpr std::string_view kSkillPool = "choukatype";
inline constexpr std::string_view kShortSkillDraw = "ybzl_chouskill_state";
inline constexpr std::string_view kShortTroopDraw = "ybzl_chouka_state";
inline constexpr std::string_view kAutoSale = "fenjieset";
inline constexpr std::string_view kTradingArea = "BaokuJiaoyiShopSave";
inline std::string VaultRefreshes(int64_t playerId) { return "baokushangdianshuaxin" + std::to_string(playerId); }

// The chosen difficulty of the last level.
inline constexpr std::string_view kTowerDifficulty = "huanjinNandu";
inline constexpr std::string_view kGuardWarDifficulty = "wujinNandu";

// Levels.
inline constexpr std::string_view kBattleSpeed = "BattleGameSpeed";
inline constexpr std::string_view kHeroMovesByHimself = "isPlayerAiMove";
inline std::string StratagemPool(std::string_view playerId) {
  return std::string("CurStratagemPoolId_").append(playerId);
}

// Of the running run, in whatever mode.
inline constexpr std::string_view kBonusTroopsGiven = "tiancishenbing";
inline constexpr std::string_view kRevivalsUsed = "fuhuonum";

// The attack in the arena that is under way, from the arena's screen to the result. The users' ids are texts.
inline constexpr std::string_view kArenaFightType = "PvpType";
inline constexpr std::string_view kArenaDefender = "PvpFightID";
inline constexpr std::string_view kArenaCityOwner = "PvpChengzhuId";
inline constexpr std::string_view kArenaPosition = "PvpPosID";

// The run save of a play mode.
inline std::string OfMode(int mode, std::string_view name) { return std::to_string(mode).append(name); }
// The level of the mode's unfinished run; 0 for none.
inline std::string SavedLevel(int mode) { return OfMode(mode, "MigongId"); }
inline std::string SavedFloor(int mode) { return OfMode(mode, "MigongFloor"); }
inline std::string SavedFormation(int mode) { return OfMode(mode, "Formation"); }
inline std::string SavedSkillIds(int mode) { return OfMode(mode, "AllSkillStr"); }
inline std::string SavedBoard(int mode) { return OfMode(mode, "CardGameState"); }
inline std::string SavedBoardRest(int mode) { return OfMode(mode, "CardGameRest"); }

}  // namespace ember::PreferenceKey
