// The run's save is one preference for each row of kSavedValues. Both saves and the resume walk that table.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/troops.h"

namespace ember {
namespace {

using Key = const std::string&;
using Run = TempDataSave;

// An empty preference gives an empty list, so a collection that was saved while empty makes the
// loops of the Get functions run zero times.
std::vector<std::string> PiecesOf(Key key, char separator) {
  const std::string text = Preferences::GetText(key);
  return text.empty() ? std::vector<std::string>() : Split(text, separator);
}

// The callers index the fields directly, so the count is checked first: "1001" where two fields
// are wanted fails here instead of reaching fields[1].
std::vector<std::string> FieldsOf(std::string_view entry, char separator, size_t count) {
  std::vector<std::string> fields = Split(entry, separator);
  if (fields.size() != count) Fail("\"{}\" does not have {} fields", entry, count);
  return fields;
}

// How each type of value is stored.

void Put(Key key, int value) { Preferences::SetInt(key, value); }
void Get(Key key, int& value) { value = Preferences::GetInt(key); }

void Put(Key key, float value) { Preferences::SetFloat(key, value); }
void Get(Key key, float& value) { value = Preferences::GetFloat(key); }

void Put(Key key, const std::string& text) { Preferences::SetText(key, text); }
void Get(Key key, std::string& text) { text = Preferences::GetText(key); }

void Put(Key key, const std::vector<int>& list, char separator = '|') { Put(key, JoinInts(list, separator)); }
void Get(Key key, std::vector<int>& list, char separator = '|') {
  list = ParseInts(Preferences::GetText(key), separator);
}

void Put(Key key, const std::array<int, 4>& levels) { Put(key, std::vector(levels.begin(), levels.end())); }
void Get(Key key, std::array<int, 4>& levels) {
  std::vector<int> list;
  Get(key, list);
  // Pads a short list with zeros and cuts a long one, so that the copy writes exactly four levels:
  // "3|1" becomes 3, 1, 0, 0.
  list.resize(levels.size());
  std::ranges::copy(list, levels.begin());
}

// The texts are parted by "$" because they can hold "|" and "+" themselves, as the shop offers do.
// None may contain "$", or it comes back as two.
void Put(Key key, const std::vector<std::string>& texts) { Put(key, Join(texts, "$")); }
void Get(Key key, std::vector<std::string>& texts) { texts = PiecesOf(key, '$'); }

// "1001+2|3005+1"
void Put(Key key, const OrderedMap<int, int>& map) {
  std::vector<std::string> entries;
  for (const auto& [id, count] : map) entries.push_back(JoinInts({id, count}, '+'));
  Put(key, Join(entries, "|"));
}
void Get(Key key, OrderedMap<int, int>& map) {
  map.clear();
  for (const std::string& entry : PiecesOf(key, '|')) {
    const auto fields = FieldsOf(entry, '+', 2);
    // An id that occurs twice keeps its later count.
    map[ParseInt(fields[0])] = ParseInt(fields[1]);
  }
}

// "item#stars#level#attributes#lock*..."
void Put(Key key, const std::vector<Rec<PlayerItemData>>& pieces) {
  std::vector<std::string> entries;
  for (const Rec<PlayerItemData>& piece : pieces) {
    entries.push_back(
        fmt::format("{}#{}#{}#{}#{}", piece->itemid, piece->startlevel, piece->level, piece->addInfo, piece->lock));
  }
  Put(key, Join(entries, "*"));
}
// The skill of a piece is not among the five fields. GetEquipSkills adds it afterwards to the
// records made here.
void Get(Key key, std::vector<Rec<PlayerItemData>>& pieces) {
  pieces.clear();
  for (const std::string& entry : PiecesOf(key, '*')) {
    const auto fields = FieldsOf(entry, '#', 5);
    pieces.push_back(New(PlayerItemData{.itemid = ParseInt(fields[0]),
                                        .startlevel = ParseInt(fields[1]),
                                        .level = ParseInt(fields[2]),
                                        .addInfo = fields[3],
                                        .lock = ParseInt(fields[4])}));
  }
}

void Put(Key key, const SkillRows& skills) { Put(key, SkillRowsText(skills)); }
void Get(Key key, SkillRows& skills) { skills = ParseSkillRows(Preferences::GetText(key)); }

// Writes one skill for each piece in the order of the list, since only the position ties a skill
// to its piece.
void PutEquipSkills(Key key, const Run& run) {
  std::vector<std::string> skills;
  for (const Rec<PlayerItemData>& piece : run.outEquipDataList) skills.push_back(piece->skill);
  Put(key, Join(skills, "*"));
}
// Fills pieces that already exist, so the list of pieces must have been read before. A surplus on
// either side is ignored: with two skills for three pieces, the third piece stays as it was.
void GetEquipSkills(Key key, Run& run) {
  const std::vector<std::string> skills = PiecesOf(key, '*');
  for (size_t i = 0; i < std::min(skills.size(), run.outEquipDataList.size()); ++i) {
    run.outEquipDataList[i]->skill = skills[i];
  }
}

// Empties the key whatever the run holds, so that text left there from before does not survive the
// save.
void PutNothing(Key key, const Run&) { Put(key, std::string()); }

// Bits, so that a row can name several occasions and Save can test for one. kAlways leaves out
// kBonusTroops and kBoard: those two narrow saves write just the rows that name them.
enum Occasion { kFull = 1, kLevel = 2, kResume = 4, kBonusTroops = 8, kBoard = 16, kAlways = kFull | kLevel | kResume };

struct SavedValue {
  std::string_view name;
  int occasions;
  void (*put)(Key key, const Run& run);
  // May be null only in a row without kResume, since GetLocalData calls it unchecked.
  void (*get)(Key key, Run& run) = nullptr;
};

// The type of the field picks the overloads of Put and Get at compile time. Without a separator
// their default holds; with '+' the list 5, 7 is stored as "5+7" instead of "5|7".
template <auto field, char... separator>
constexpr SavedValue Field(std::string_view name, int occasions = kAlways) {
  return {name, occasions, [](Key key, const Run& run) { Put(key, run.*field, separator...); },
          [](Key key, Run& run) { Get(key, run.*field, separator...); }};
}

// The order matters to a resume: EquipList has to stand before EquipSkills. The names go into the
// preference keys, so a renamed row no longer finds what was saved under the old name. A field
// without a row here is not restored by GetLocalData.
constexpr SavedValue kSavedValues[] = {
    Field<&Run::migongId>("MigongId", kFull),
    Field<&Run::migongFloor>("MigongFloor"),
    Field<&Run::migongStone>("MigongStone"),
    Field<&Run::timeBackNum>("TimeBackNum"),
    Field<&Run::zongLeader>("ZongLeader", kAlways | kBonusTroops),
    Field<&Run::outCoin>("OutCoin"),
    Field<&Run::outCrystal>("OutCrystal"),
    Field<&Run::outEquipDataList>("EquipList"),
    {"EquipSkills", kAlways, PutEquipSkills, GetEquipSkills},
    Field<&Run::outTroopRewardList>("OutTroopRewardList"),
    Field<&Run::huanJinSequenceList>("HuanJinSequence", kFull | kResume),
    Field<&Run::huanJinMonSList>("HuanJinMons", kFull | kResume),
    Field<&Run::heroCurFormations>("Formation", kAlways | kBonusTroops),
    Field<&Run::troopHps>("TroopHps"),
    Field<&Run::LearnSkillDic>("LearnSkillStr"),
    {"AllSkillStr", kLevel, [](Key key, const Run&) { Put(key, Run::GetAllSkillOutJiban()); }},
    Field<&Run::occurSkillList>("OccurSkillStr"),
    Field<&Run::HeroOwnSkillDic>("StartSkill"),
    Field<&Run::otherTroops>("OtherTroops"),
    Field<&Run::occurBuyTroops, '+'>("OccurBuyTroops"),
    Field<&Run::specialPk, '+'>("SpecialPk"),
    Field<&Run::skillHpAdd>("SkillHpAdd"),
    Field<&Run::moFaJinAdd>("MoFaJinAdd"),
    Field<&Run::geSongZheAdd>("GeSongZheAdd"),
    Field<&Run::SkillupNum>("SkillUpNum"),
    Field<&Run::FogetNum>("FogetNum"),
    Field<&Run::jinhuaDict>("JinHuaEvent"),
    Field<&Run::extraAddStrList>("ExtraAddStr"),
    Field<&Run::CurStratagemPoolId>("StratagemPool"),
    {"CacheMapShopSkill", kAlways, PutNothing, [](Key key, Run& run) { Get(key, run.mapSkillStrList); }},
    {"CacheMapInfo", kFull | kLevel, PutNothing},
    Field<&Run::firstSkillList>("FirstSkill"),
    Field<&Run::allMigongSkillList>("AllMigongSkill"),
    Field<&Run::towerSeed>("TowerSeed"),
    Field<&Run::tokenCell>("TokenCell"),
    Field<&Run::usedCells>("UsedCells"),
    Field<&Run::board>("CardGameState", kAlways | kBoard),
    Field<&Run::boardRest>("CardGameRest", kAlways | kBoard),
};

void Save(const Run& run, Occasion occasion) {
  for (const SavedValue& value : kSavedValues) {
    if (value.occasions & occasion) value.put(PreferenceKey::OfMode(run.wanfa, value.name), run);
  }
}

constexpr int kMostPowerLevels = 10'000;

// What is only looked at later in the run must not fail then.
void CheckResumed(const Run& run) {
  // A resume does not read MigongId back, so the saved floor is measured against the level that
  // was chosen for this start.
  const Rec<Migong> level = Tables().GetMigongDataById(run.migongId);
  // Floors count from 0: of ten floors, 9 passes and 10 fails.
  if (run.migongFloor < 0 || run.migongFloor >= level->DiffcultId) Fail("there is no floor {}", run.migongFloor);
  // The results are dropped, as the run keeps both as texts. They are parsed only so that a bad
  // one fails now.
  ParseTroopHps(run.troopHps);
  ParseOtherTroops(run.otherTroops);
  // A copy, so that the troops of the formation do not end up among the run's rewards.
  std::vector<int> troops = run.outTroopRewardList;
  for (const RunTroop& troop : ParseRunFormation(run.heroCurFormations).troops) troops.push_back(troop.id);
  for (const int id : troops) {
    // An id of 0 is let through without a look at the table.
    if (id != 0 && !Tables().GetBaseCreatureDataByID(id)) Fail("there is no troop {}", id);
  }
  for (const auto& [id, evolutions] : run.jinhuaDict) {
    const Rec<Creature> tier = TierOf(id);
    // The table must have the form that is reached: tier 1001 with 2 evolutions needs a creature
    // 1003. The count comes from the save and can be any int, hence ClampedSum instead of a plain
    // addition.
    if (!tier || !Tables().GetBaseCreatureDataByID(ClampedSum(tier->ID, evolutions)))
      Fail("troop {} has not evolved {} times", id, evolutions);
  }
  for (const Rec<PlayerItemData>& piece : run.outEquipDataList) {
    if (!Tables().GetItemDataDictByID(piece->itemid)) Fail("there is no item {}", piece->itemid);
    if (piece->level < 0 || piece->level > kHighestItemLevel) Fail("no piece has the level {}", piece->level);
  }
  for (const int level : run.extraAddStrList) {
    if (level < 0 || level > kMostPowerLevels) Fail("the war statue has no level {}", level);
  }
}

}  // namespace

void TempDataSave::WuJinSaveInitData() const { Save(*this, kFull); }
void TempDataSave::WuJinBattleEndSaveData() const { Save(*this, kLevel); }
void TempDataSave::BattleTianCiShenBingSave() const { Save(*this, kBonusTroops); }

// The mode must be set before, as it selects the keys. Values go straight into this run, row by
// row, so a failure leaves it partly filled and the caller has to clean it, as ResumeTower does.
void TempDataSave::GetLocalData() {
  for (const SavedValue& value : kSavedValues) {
    if (value.occasions & kResume) value.get(PreferenceKey::OfMode(wanfa, value.name), *this);
  }
  CheckResumed(*this);
}

// Both texts are emptied before the save, which then writes only these two rows and leaves the
// rest of the stored run as it was.
void TempDataSave::ClearCardGameState() {
  board = boardRest = "";
  Save(*this, kBoard);
}

// Each cast picks one base part to overwrite. Fields outside the two parts, such as LevelSequences
// and those of the arena's opponent, keep their present values.
void TempDataSave::GoBackToKept() {
  static_cast<RunGains&>(*this) = kept_;
  static_cast<RunProgress&>(*this) = kept_;
}

}  // namespace ember
