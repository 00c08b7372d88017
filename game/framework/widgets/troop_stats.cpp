/*
 * Fills a troop's stat rows in two layers. ShowTroopStats turns a table row and a level into
 * finished strings, and ShowTroopStatTexts writes such strings into the labels. The second also
 * serves callers with their own values, but it still takes the flying mark and the skills from the
 * tier. Nothing is kept between calls, as the labels are bound anew each time.
 */
#include "game/framework/widgets/troop_stats.h"

#include "engine/base/number.h"
#include "engine/ui/label.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/panel_keys.h"
#include "game/player/heroes.h"
#include "game/player/troops.h"

namespace ember {
namespace {

struct Stats {
  Ref<Label> atk_Text, hp_Text, def_Text, ap_Text, shecheng_Text, move_Text, gongsu_Text, SkillText_Text;
  Ref<Object> info_feibing;

  EMBER_FIELDS(atk_Text, hp_Text, def_Text, ap_Text, shecheng_Text, move_Text, gongsu_Text, SkillText_Text,
               info_feibing)
};

// The format applies to the value alone, and an empty one means PlainText. The growth is printed
// by PlainText in either case. A value that prints as 120 with a growth of 8 becomes
// "120<color=#38DA59> +8</color>".
std::string FormatTroopAttrPlusText(float value, float growth, std::string_view numberFormat, std::string_view colour) {
  const std::string number = numberFormat.empty() ? PlainText(value) : NumberText(value, numberFormat);
  return fmt::format("{}<color=#{}> +{}</color>", number, colour, PlainText(growth));
}

// A slot without a row in the skill table is left out. Each skill ends in a line break, the last
// one too, and a tier without skills gives an empty text.
std::string SkillsText(const Creature& tier) {
  std::string text;
  for (const auto& [id, level] : ParseSkillSlots(tier.Skill)) {
    if (const Rec<Skills> skill = Tables().GetSkillsLvid(id, level)) text += skill->Name + "：" + skill->Detail + "\n";
  }
  return text;
}

}  // namespace

void ShowTroopStatTexts(Object& object, const Creature& tier, const TroopStatTexts& texts) {
  const auto stats = BindKeys<Stats>(object);
  stats.atk_Text->SetText(texts.attack);
  stats.hp_Text->SetText(texts.health);
  stats.def_Text->SetText(texts.defence);
  stats.ap_Text->SetText(texts.magic);
  // The label's parent is switched, so that the whole row goes and not just its number. It is set
  // both ways, because the same panel may show a troop with magic next.
  stats.ap_Text->Owner().Parent()->SetActive(!texts.magic.empty());
  stats.shecheng_Text->SetText(texts.range);
  stats.move_Text->SetText(texts.speed);
  stats.gongsu_Text->SetText(texts.rate);
  stats.info_feibing->SetActive(tier.FlyOrLand == 1);
  stats.SkillText_Text->SetText(SkillsText(tier));
}

void ShowTroopStats(Object& object, const Creature& tier, int level, GrowthColours colours) {
  // The level goes into the value only. The growth behind it is the table's figure as it stands,
  // not multiplied by the level.
  const auto grown = [&](int base, float growth, std::string_view numberFormat, std::string_view colour) {
    return FormatTroopAttrPlusText(TroopValue(base, growth, level), growth, numberFormat, colour);
  };
  // Magic is judged by the base value: with an Ap of 0 the text is empty and the row hidden,
  // whatever UpAp says. Range, speed and rate do not grow with the level.
  ShowTroopStatTexts(object, tier,
                     {.attack = grown(tier.Atk, tier.UpAtk, "", colours.usual),
                      .health = grown(tier.HP, tier.UpHP, "", colours.usual),
                      .defence = grown(tier.Def, tier.UpDef, "0.0", colours.usual),
                      .magic = tier.Ap != 0 ? grown(tier.Ap, tier.UpAp, "0.#", colours.magic) : "",
                      .range = std::to_string(tier.Range),
                      .speed = std::to_string(tier.Move),
                      .rate = std::to_string(AttackRateOf(tier))});
}

}  // namespace ember
