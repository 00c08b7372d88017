// The ranking of tower and guard war, and the formation behind each of its entries.
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/screens/modes/play/endless_mode.h"

namespace ember {
namespace {

// What is no number reads as 0, which is nobody.
std::vector<int> IdsOf(std::string_view text) {
  std::vector<int> ids;
  for (const std::string& piece : Split(text, '|')) ids.push_back(TryParseInt(piece).value_or(0));
  return ids;
}

// For as long as no list has come.
HighPlayerData UnlistedEntry(const EndlessRules& rules) {
  const PlayerBaseData& base = *Player().PlayerBaseData;
  return {.playerName = base.nickName, .portraitId = base.portrait, .levels = rules.Record()->Extend, .rankLv = -1};
}

}  // namespace

// "hero|hero|hero|troop|troop|troop#skill|skill". The third troop is not shown.
void RankedFormation::Show(const HighPlayerData& entry) const {
  if (entry.playerformation.empty()) return;
  std::vector<std::string> parts = Split(entry.playerformation, '#');
  parts.resize(2);
  std::vector<int> army = IdsOf(parts[0]);
  army.resize(5);
  std::vector<SkillEntry> learned;
  for (const int id : IdsOf(parts[1])) learned.push_back({id, 1});

  self->SetActive(true);
  hero.Show(army[0]);
  fuhero1.Show(army[1]);
  fuhero2.Show(army[2]);
  troops.Show({army[3], army[4]});
  skills.Show(learned);
}

void EndlessRanking::Show(const EndlessRules& rules) const {
  const Records<HighPlayerData> entries = (Player().*rules.ranking)();
  const Rec<HighPlayerData> own = Player().*rules.ownEntry ? Player().*rules.ownEntry : New(UnlistedEntry(rules));
  const auto isPrize = [&](const Portrait& portrait) { return portrait.Price == rules.prizePrice; };
  self->SetActive(true);
  wujiangxiangqing.self->SetActive(false);
  prize.Show(entries.empty());
  award_Image->SetSprite(PortraitHead(LastOf(RecordsWhere(Tables().GetAllPortraitData(), isPrize))->TouXiangId));
  OneInfo.Show(*own);
  UIToolsHelper::SetListener(OneInfo.HeroPlayRankBook_Button, [this, own] { wujiangxiangqing.Show(*own); });
  list.Show(entries, [this](const HighPlayerData& entry) { wujiangxiangqing.Show(entry); });
}

}  // namespace ember
