/*
 * Turns the numbers of attributes, slots, qualities, fights and difficulties into words, and a
 * bond's quality into a colour. Each series is a constant array paired with the number of its
 * first entry, and WordSeries::Of does the lookup and the fallback. Attributes, slots, qualities
 * and fights go through keys of the language table, while difficulties and colours are returned as
 * they stand. An entry's place decides its number, so inserting one in the middle shifts those
 * after it.
 */
#include "game/framework/ui_show_help.h"

#include <span>

#include "game/data/tables/all_config_controller.h"

namespace ember {
namespace {

// Words for numbers that follow each other.
struct WordSeries {
  int first;
  // Only a view: the words must outlive the series, as the constant arrays below do.
  std::span<const char* const> words;

  const char* Of(int number, const char* otherwise = nullptr) const {
    // The lower bound is tested before the subtraction, and a number outside on either side gives
    // the fallback. With first 52 and four words, 54 gives words[2], while 56 is 4 places on and
    // falls outside.
    return number >= first && number - first < std::ssize(words) ? words[number - first] : otherwise;
  }
};

// Keys of the Language table.
constexpr const char* kStats[kEquipAddTypes] = {"HeroHp",
                                                "Atk",
                                                "Def",
                                                "Ap",
                                                "HeroSpeed",
                                                "HeroShecheng",
                                                "HeroGongsu",
                                                "HeroJianshang",
                                                "HeroZengshang",
                                                "HeroSkillZengshang",
                                                "HeroSkillJianshang",
                                                "HeroBaoji",
                                                "HeroBaojiShanghai",
                                                "HeroWuliXixue",
                                                "HeroJiyun",
                                                "HeroRenXing",
                                                "HeroMoChuang",
                                                "HeroShanbi",
                                                "HeroMingzhong",
                                                "HeroFanshang",
                                                "HeroTrueShanghai",
                                                "TroopsHp",
                                                "TroopsAtk",
                                                "TroopsDef",
                                                "HeroHphuifu",
                                                "TroopHphuifu"};
constexpr const char* kSlots[] = {"PeiJian", "XiangLian", "WuQi", "FangJu", "XieZi", "BaoWu"};
constexpr const char* kQualities[] = {"CiPin", "PuTong", "JingLiang", "XiYou", "ChuanShuo", "ShenJi"};
constexpr const char* kCastleFights[] = {"AtkFight", "ShouhuFight", "JiuyuanFight", "HusongFight"};
constexpr int kFirstCastleFight = 52;

constexpr const char* kDifficulties[] = {"困难", "极难", "史诗级", "天灾级", "神级"};
constexpr const char* kBondColors[] = {"60A0FF", "FFCC60"};

}  // namespace

std::string UIShowHelp::GetStatsChinese(EquipAddType stat) {
  // The order of kStats must follow the enum's values from 1: 1 gives "HeroHp", 2 gives "Atk". A
  // value outside gives a fixed word that does not come from the table.
  const char* key = WordSeries{1, kStats}.Of(static_cast<int>(stat));
  return key ? Tables().GetLanguageByKey(key) : "其它";
}

std::string UIShowHelp::GetPercentTu(EquipAddType stat) {
  using enum EquipAddType;
  // Depends on the order of the enum: what stands before AtkCd is a plain amount, and so are the
  // three named here. A new attribute from AtkCd on gets "%" unless it is added to this list.
  return stat < AtkCd || stat == ZhenShang || stat == HeroHpRecover || stat == TroopHpRecover ? "" : "%";
}

std::string UIShowHelp::GetEquipTypeChinese(int slot) {
  // A slot outside 1 to 6 is named like slot 1, so the key is never null.
  return Tables().GetLanguageByKey(WordSeries{1, kSlots}.Of(slot, kSlots[0]));
}

std::string UIShowHelp::GetEquipTypeChinese(int quality, int slot) {
  const char* key = WordSeries{1, kQualities}.Of(quality);
  // An unknown quality adds nothing, and the slot's word stands alone.
  return (key ? Tables().GetLanguageByKey(key) : "") + GetEquipTypeChinese(slot);
}

std::string UIShowHelp::GetFightNameChinese(int id) {
  // 52 to 55 have their own keys, so 53 gives "ShouhuFight"; other numbers share "BossFight".
  return Tables().GetLanguageByKey(WordSeries{kFirstCastleFight, kCastleFights}.Of(id, "BossFight"));
}

std::string UIShowHelp::getnandutext(int difficulty) { return WordSeries{1, kDifficulties}.Of(difficulty, "默认"); }

// 4 gives the first colour, 5 the second, and other qualities the fallback.
std::string UIShowHelp::getJibanColor(int quality) { return WordSeries{4, kBondColors}.Of(quality, "6A7D95"); }

}  // namespace ember
