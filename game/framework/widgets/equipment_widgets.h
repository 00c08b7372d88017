// How equipment is shown: the parts EquipCell, EquipCard, EquipLines and AttributeSheet of content/parts/army.xml.
#pragma once

#include <functional>

#include "game/data/player_records.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/tables/equip_add_type.h"
#include "game/framework/ui_tools.h"

namespace ember {

// The frame tells all six qualities apart; that of a reward ends at five.
void ShowFramedEquip(Image& icon, Image& frame, const Item& item);

struct EquipCell {
  Ref<Button> have_Image_Button;
  Ref<Image> icon_Image, pinzhi_Image;
  Ref<Object> have, starinfo, have_lock, skill;
  Ref<Object> have_sel, upAni;  // chosen; better than what is worn

  EMBER_FIELDS(have_Image_Button, icon_Image, pinzhi_Image, have, starinfo, have_lock, skill, have_sel, upAni)
};

// Neither chosen nor marked as better; the button is the caller's. Without a piece the cell is empty and takes no
// press.
EquipCell ShowEquipCell(Object& cell, const Rec<PlayerItemData>& piece);

struct EquipCard {
  Ref<Label> NameText, wuqiTypeText, qiangduText, lock_Text;
  Ref<Image> QaIcon_Image, Icon_Image;
  Ref<Button> LockBtn;
  Ref<Object> starinfo, lockgo, lines;
  Ref<Object> upObj, downObj;  // better, and not better, than what is worn

  EMBER_FIELDS(NameText, wuqiTypeText, qiangduText, lock_Text, QaIcon_Image, Icon_Image, LockBtn, starinfo, lockgo,
               lines, upObj, downObj)

  void ShowLock(const PlayerItemData& piece) const;
};

// With both marks of comparison hidden; the lock button is the caller's.
EquipCard ShowEquipCard(Object& card, const PlayerItemData& piece);
// The piece's attributes and its skill.
void ShowEquipLines(Object& lines, const PlayerItemData& piece);

// One row for each kind of attribute.
void ShowAttributeSheet(Object& sheet, const std::function<float(EquipAddType)>& valueOf);

}  // namespace ember
