/*
 * Loads the service's tables and gift codes from the content folder. The constructor walks a fixed
 * list of names, hands the texts that could be read to the tables, and then takes the gift codes.
 * A text that is missing is logged and passed over, so the rest still load.
 */
#include "game/records/service/service_tables.h"

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/store/json.h"
#include "game/data/tables/table_set.h"

namespace ember {
namespace {

// A rule that reads a further table needs its name here, for the constructor loads no others.
constexpr std::string_view kTablesOfTheRules[] = {
    "Activity",  "GlobalSet",     "Creature", "CreatureUp",    "Item",      "Shop",
    "Mission",   "Migong",        "Portrait", "XunLianChang",  "Fundation", "LoginAward",
    "PlayerEXP", "MissionLeader", "EXP",      "ActivityStart", "RmbAward",  "Skills"};

struct GiftCode {
  std::string Code;
  std::string Award;

  EMBER_FIELDS(Code, Award)
};

std::optional<std::string> ReadConfig(std::string_view name, const std::string& file) {
  auto text = ReadFile(ContentFolder() / file);
  text ? LogMessage("load config {} ok", name) : LogError("load config {} fail", name);
  return text;
}

}  // namespace

GameCofigComponent& GameCofigComponent::Inst() { return Immortal<GameCofigComponent>(); }

GameCofigComponent::GameCofigComponent() {
  for (const std::string_view name : kTablesOfTheRules) {
    if (const auto text = ReadConfig(name, TableFile(name))) tables.TakeTable(name, *text);
  }
  if (const auto text = ReadConfig("giftcodes", "giftcodes.json")) TakeGiftCodes(*text);
}

void GameCofigComponent::TakeGiftCodes(std::string_view text) {
  giftCodes_.clear();
  try {
    // ReadTable is done before the first code goes in, so a text that fails leaves the map empty.
    // Of two rows with the same Code the first one counts, as emplace does not overwrite.
    for (const auto& row : ReadTable<GiftCode>(text)) giftCodes_.emplace(row->Code, row->Award);
  } catch (const JsonError&) {
    // Not even the reason: it may name a member, and a misplaced code can be one.
    LogError("the gift codes cannot be read");
  }
}

std::optional<std::string> GameCofigComponent::AwardOfGiftCode(const std::string& code) const {
  const auto entry = giftCodes_.find(code);
  return entry == giftCodes_.end() ? std::nullopt : std::optional(entry->second);
}

}  // namespace ember
