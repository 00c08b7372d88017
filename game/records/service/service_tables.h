// The service's own rows of the tables that its rules read, and the gift codes. They come from the same files as the
// client's, whose screens may change theirs, and are loaded at once on first use. A file that is missing or broken is
// logged and its table stays empty: the rules that need it refuse.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "game/data/tables/all_config_controller.h"

namespace ember {

class GameCofigComponent {
 public:
  static GameCofigComponent& Inst();
  GameCofigComponent();

  // Replaces the gift codes by the rows of this JSON text: { "Code", "Award" }. A broken text leaves none.
  void TakeGiftCodes(std::string_view text);
  // Case counts.
  std::optional<std::string> AwardOfGiftCode(const std::string& code) const;

  AllConfigController tables;

 private:
  std::map<std::string, std::string> giftCodes_;
};

inline const AllConfigController& ServiceTables() { return GameCofigComponent::Inst().tables; }

}  // namespace ember
