/*
 * Fills equipment widgets from a player's piece and the table rows it points to. Each widget
 * function binds the parts of the given object by their keys and writes them; cell and card also
 * hand the bound parts back, so that the caller can wire buttons and turn on marks. The card
 * passes its `lines` object on to ShowEquipLines, and both attribute lists write their rows
 * through ShowAttribute. Nothing is remembered between calls, so a changed piece must be shown
 * again.
 */
#include "game/framework/widgets/equipment_widgets.h"

#include "engine/base/number.h"
#include "engine/ui/scroll_view.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_show_help.h"
#include "game/framework/widgets/copies.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct AttributeRow {
  Ref<Label> name_Text, num_Text;

  EMBER_FIELDS(name_Text, num_Text)
};

struct Lines {
  Ref<Object> gridshuxing, attributeRow;
  Ref<Label> skilldes;

  EMBER_FIELDS(gridshuxing, attributeRow, skilldes)
};

struct Sheet {
  Ref<Object> gridshuxing, attributeRow;
  Ref<ScrollView> ShuxingScroll;

  EMBER_FIELDS(gridshuxing, attributeRow, ShuxingScroll)
};

void ShowAttribute(Object& object, EquipAddType stat, const std::string& value) {
  const auto row = BindKeys<AttributeRow>(object);
  row.name_Text->SetText(UIShowHelp::GetStatsChinese(stat));
  row.num_Text->SetText(value);
}

// None for a piece without one.
Rec<Skills> SkillOf(const PlayerItemData& piece) {
  // Only the first entry of the skill field counts. It is looked up by ID and level together, so
  // name and detail come from the row of that level.
  const std::vector<SkillEntry> skills = ParseSkillSlots(piece.skill);
  return skills.empty() ? nullptr : Tables().GetSkillsLvid(skills.front().id, skills.front().level);
}

}  // namespace

void ShowFramedEquip(Image& icon, Image& frame, const Item& item) {
  icon.SetSprite(Atlases().GetSprite(AtlasType::Equip, item.Icon));
  // The quality goes straight into the sprite's name: 4 asks the Common atlas for "img_frame4".
  frame.SetSprite(Atlases().GetSprite(AtlasType::Common, fmt::format("img_frame{}", item.Quality)));
}

EquipCell ShowEquipCell(Object& object, const Rec<PlayerItemData>& piece) {
  const auto cell = BindKeys<EquipCell>(object);
  cell.have->SetActive(static_cast<bool>(piece));
  // Both marks are reset before the test for a piece, because a reused cell may still carry them
  // from what it showed before.
  cell.have_sel->SetActive(false);
  cell.upAni->SetActive(false);
  // Icon, stars, lock and skill mark are not rewritten for an empty cell; switching off `have` is
  // what empties it. The bound parts are returned all the same.
  if (!piece) return cell;
  ShowFramedEquip(*cell.icon_Image, *cell.pinzhi_Image, *Tables().GetItemDataDictByID(piece->itemid));
  ShowStarAndlv(cell.starinfo, piece->startlevel, piece->level);
  cell.have_lock->SetActive(piece->lock == 1);
  cell.skill->SetActive(!IsEmptyList(piece->skill));
  return cell;
}

// Touches the lock picture and its text alone, so it can be called again after a change of the
// lock without filling the whole card.
void EquipCard::ShowLock(const PlayerItemData& piece) const {
  lockgo->SetActive(piece.lock == 1);
  lock_Text->SetText(Tables().GetLanguageByKey(piece.lock == 1 ? "locked" : "unlock"));
}

EquipCard ShowEquipCard(Object& object, const PlayerItemData& piece) {
  const auto card = BindKeys<EquipCard>(object);
  const Rec<Item> item = Tables().GetItemDataDictByID(piece.itemid);
  card.NameText->SetText(item->Name);
  card.wuqiTypeText->SetText(UIShowHelp::GetEquipTypeChinese(item->Quality, item->Type));
  card.qiangduText->SetText(std::to_string(StrengthOf(piece.addInfo)));
  ShowFramedEquip(*card.Icon_Image, *card.QaIcon_Image, *item);
  ShowStarAndlv(card.starinfo, piece.startlevel, piece.level);
  card.upObj->SetActive(false);
  card.downObj->SetActive(false);
  card.ShowLock(piece);
  ShowEquipLines(*card.lines, piece);
  return card;
}

void ShowEquipLines(Object& object, const PlayerItemData& piece) {
  const auto lines = BindKeys<Lines>(object);
  // An attribute ID is looked up twice: for its kind, and for its value at the piece's level and
  // star level. With the value text "12.5" and the unit "%" the row reads "+12.5%".
  ShowCopies(*lines.attributeRow, lines.gridshuxing, AttributeIdsOf(piece.addInfo), [&](Object& row, int id) {
    const EquipAddType stat = Tables().getEquipRandDataByid(id)->Type;
    const std::string value = NumberText(Tables().getEquipRandData(id, piece.level, piece.startlevel), "0.#");
    ShowAttribute(row, stat, fmt::format("+{}{}", value, UIShowHelp::GetPercentTu(stat)));
  });
  const Rec<Skills> skill = SkillOf(piece);
  // The empty text is written on purpose: reused lines would otherwise go on showing the skill of
  // the piece before.
  lines.skilldes->SetText(skill ? fmt::format("{} Lv.{}\n{}", skill->Name, skill->Level, skill->Detail) : "");
}

void ShowAttributeSheet(Object& object, const std::function<float(EquipAddType)>& valueOf) {
  const auto sheet = BindKeys<Sheet>(object);
  KeepCopies(*sheet.attributeRow, sheet.gridshuxing, kEquipAddTypes);
  for (int i = 0; i < kEquipAddTypes; ++i) {
    // Rows count from 0 and the kinds from 1, so child 0 shows kind 1 and the last child shows
    // kind kEquipAddTypes. The kinds must therefore be numbered without gaps.
    const auto stat = static_cast<EquipAddType>(i + 1);
    // The attack speed itself is no percentage, though what raises it is.
    const std::string unit = stat == EquipAddType::AtkCd ? "" : UIShowHelp::GetPercentTu(stat);
    ShowAttribute(*sheet.gridshuxing->Child(i), stat, NumberText(valueOf(stat), "0.#") + unit);
  }
  sheet.ShuxingScroll->SetRelativeY(1);
}

}  // namespace ember
