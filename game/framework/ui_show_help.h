// The words by which screens name attributes, equipment, fights and difficulties.
#pragma once

#include <string>

#include "game/data/tables/equip_add_type.h"

namespace ember::UIShowHelp {

std::string GetStatsChinese(EquipAddType stat);
// What follows the value that a piece gives of it: "%" or nothing.
std::string GetPercentTu(EquipAddType stat);
// A slot is an item's Type, 1 to 6.
std::string GetEquipTypeChinese(int slot);
std::string GetEquipTypeChinese(int quality, int slot);
// By the number of its event in a run.
std::string GetFightNameChinese(int id);
std::string getnandutext(int difficulty);
// A bond's colour: six digits without "#".
std::string getJibanColor(int quality);

}  // namespace ember::UIShowHelp
