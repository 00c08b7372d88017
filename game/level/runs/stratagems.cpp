// The stratagem pool that the player has chosen, and what its cards are worth in the mode that is played.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/level_rows.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// Both the pool given to a player who has not chosen and the lowest id that is loaded or saved.
constexpr int kFirstPool = 1;

// Ties the choice to the player, so that several on one device keep their own. Without a positive
// userid the stored player id serves, and "-1" if there is none.
std::string GetPlayerStratagemPoolPrefsKey() {
  const Rec<PlayerBaseData> player = Player().PlayerBaseData;
  if (player && player->userid > 0) return PreferenceKey::StratagemPool(std::to_string(player->userid));
  return PreferenceKey::StratagemPool(Preferences::GetText(PreferenceKey::kPlayerId, "-1"));
}

// Outside a level the cards are told as the campaign plays them, whatever was played last.
bool PlaysSecondValues(int mode) { return MiGongManager::Instance && RulesOfMode(mode).playsSecondValues; }

}  // namespace

// The first call for a player also writes pool 1 to the preferences. The maximum covers a stored 0
// or negative number, which counts as 1.
int TempDataSave::LoadPlayerStratagemPoolId() {
  const std::string key = GetPlayerStratagemPoolPrefsKey();
  if (!Preferences::Has(key)) Preferences::SetInt(key, kFirstPool);
  return std::max(Preferences::GetInt(key), kFirstPool);
}

void TempDataSave::SavePlayerStratagemPoolId(int poolId) {
  Preferences::SetInt(GetPlayerStratagemPoolPrefsKey(), std::max(poolId, kFirstPool));
}

float TempDataSave::GetStratagemCardValue(const Rec<Stratagem>& card) const {
  if (!card) return 0;
  return PlaysSecondValues(wanfa) ? static_cast<float>(card->CardValue3) : card->CardValue1;
}

std::string TempDataSave::GetStratagemDetail(const Rec<Stratagem>& card, std::optional<float> value) const {
  if (!card) return "";
  // Text and default value follow the same test of the mode, so that they belong together.
  return ReplaceStratagemDetailValue(PlaysSecondValues(wanfa) ? card->Detail1 : card->Detail,
                                     value.value_or(GetStratagemCardValue(card)));
}

std::string TempDataSave::ReplaceStratagemDetailValue(std::string text, float value) {
  const std::string number = NumberText(value, "0.##");
  // Each search goes on behind the number just inserted: with 12.5, "{0}% and {1}%" becomes "12.5%
  // and 12.5%". A brace that is never closed ends the loop and stays in the text.
  for (size_t open = text.find('{'); open != text.npos; open = text.find('{', open + number.size())) {
    const size_t close = text.find('}', open);
    if (close == text.npos) break;
    text.replace(open, close - open + 1, number);
  }
  return text;
}

}  // namespace ember
