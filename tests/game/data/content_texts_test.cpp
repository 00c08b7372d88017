// The tables as files and as writing, and what they name outside themselves: keys in the code, pictures and clips.
#include <cmath>
#include <map>
#include <set>

#include "engine/base/build.h"
#include "engine/base/fields.h"
#include "engine/base/files.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/sprite.h"
#include "engine/sound/sound.h"
#include "tests/game/data/content_check.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// While this is false, missing pictures and clips are only listed.
constexpr bool kRefuseMissingArt = false;

// The loader forgives a misspelt key and leaves the field at 0.
template <class Row>
void CheckFile(std::string_view table) {
  int number = 0;
  for (const std::string& line : Split(ReadFile(ContentFolder() / TableFile(table)).value_or(""), '\n')) {
    ++number;
    if (line.size() <= 1) continue;
    ReadFields(Row{}, [&](std::string_view field, auto&) {
      InRow(table, fmt::format("line {}, {}", number, field), [&] {
        MUST(Contains(line, fmt::format("\"{}\":", field)));
        MUST(!Contains(line, fmt::format("\"{}\":\"\"", field)) || OneOf(field, "Zhtw Eng"));
      });
    });
  }
}

TEST_F(Content, EveryTableLoadsAndEveryRowNamesEveryField) {
  const LogCatcher log;
  LoadTables();
  EXPECT_EQ(log.Problems(), std::vector<std::string>());
  EXPECT_EQ(FilesBelow(ContentFolder() / "tables", ".json").size(), TableNames().size());
#define CHECK_FILE(Row) CheckFile<Row>(#Row)
  CHECK_FILE(GlobalSet), CHECK_FILE(Pingbizi), CHECK_FILE(Language), CHECK_FILE(RandName), CHECK_FILE(Creature);
  CHECK_FILE(CreatureUp), CHECK_FILE(EXP), CHECK_FILE(PlayerEXP), CHECK_FILE(Item), CHECK_FILE(EquipRand);
  CHECK_FILE(BoxReward), CHECK_FILE(EquipShop), CHECK_FILE(Portrait), CHECK_FILE(Shop), CHECK_FILE(Fundation);
  CHECK_FILE(RmbAward), CHECK_FILE(Skills), CHECK_FILE(Mission), CHECK_FILE(MissionLeader), CHECK_FILE(LoginAward);
  CHECK_FILE(Activity), CHECK_FILE(ActivityStart), CHECK_FILE(Migong), CHECK_FILE(Migongzhanshi);
  CHECK_FILE(Entourage), CHECK_FILE(SkillGroup), CHECK_FILE(BattleWuJinPaTa), CHECK_FILE(XunLianChang);
  CHECK_FILE(Stratagem), CHECK_FILE(RougeEvent);
#undef CHECK_FILE
}

// The further arguments of the call whose first argument ends where `code` begins.
int FurtherArguments(std::string_view code) {
  int depth = 0, commas = 0;
  for (const char c : code) {
    depth += (c == '(' || c == '{') - (c == ')' || c == '}');
    if (depth < 0) break;
    commas += c == ',' && depth == 0;
  }
  return commas;
}

void CheckKeysIn(const std::filesystem::path& file) {
  std::string code = ReadFile(file).value();
  std::erase_if(code, [](char c) { return c == ' ' || c == '\n'; });
  constexpr std::string_view kCall = "Tables().GetLanguageByKey(\"";
  for (size_t call = code.find(kCall); call != code.npos; call = code.find(kCall, call + 1)) {
    const size_t begin = call + kCall.size(), end = code.find('"', begin);
    const std::string key = code.substr(begin, end - begin);
    if (code[end + 1] != ')') continue;  // only the beginning of a key
    InRow("Language", fmt::format("{} (in {})", key, file.filename().string()), [&] {
      const std::string& text = Tables().GetLanguageByKey(key);
      const std::string_view before(code.data(), call);
      if (!before.ends_with("Format(") && !before.ends_with("ShowTips(")) return;
      const int filled = FurtherArguments(std::string_view(code).substr(end + 2));
      MUST(!Contains(text, fmt::format("{{{}", filled)));
    });
  }
}

TEST_F(Content, TheCodeAsksForTextsThatExistAndFillsAllTheirPlaces) {
  for (const char* ending : {".cpp", ".h"}) {
    for (const auto& file : FilesBelow(ContentFolder().parent_path() / "game", ending)) CheckKeysIn(file);
  }
  // The code has these keys in tables of its own.
  for (const std::string& key : Words(
           "CiPin PuTong JingLiang XiYou ChuanShuo ShenJi PeiJian XiangLian WuQi FangJu XieZi BaoWu Atk Def Ap HeroHp "
           "HeroSpeed HeroShecheng HeroGongsu HeroJianshang HeroZengshang HeroSkillZengshang HeroSkillJianshang "
           "HeroBaoji HeroBaojiShanghai HeroWuliXixue HeroJiyun HeroRenXing HeroMoChuang HeroShanbi HeroMingzhong "
           "HeroFanshang HeroTrueShanghai TroopsAtk TroopsHp TroopsDef HeroHphuifu TroopHphuifu BossFight AtkFight "
           "HusongFight ShouhuFight JiuyuanFight Tip Login_error2 Login_error4 Login_error5 Energy_Error "
           "NoFormation_error")) {
    MUST(!Tables().GetLanguageByKey(key).empty());
  }
}

class MissingArt {
 public:
  void NeedSprite(std::string_view atlas, const std::string& name) {
    if (!FindSprite(atlas, name)) missing_[fmt::format("atlas {}", atlas)].insert(name);
  }
  void NeedFigure(const std::string& name) {
    if (!FindFigure(name)) missing_["figures"].insert(name);
  }
  void NeedClip(const std::string& name) {
    if (!FindClip(name)) missing_["clips"].insert(name);
  }
  void NeedPerson(const std::string& name) {
    NeedFigure(name);
    for (const char* ending : {"", "_head"}) NeedSprite("Hero", name + ending);
  }
  void NeedCreature(const Creature& unit) {
    if (unit.Camp > 10) return NeedFigure(unit.Icon), NeedSprite("Budui", unit.Icon);
    NeedPerson(unit.Icon);
    NeedFigure(unit.Icon + "_Q");
    for (const char* ending : {"", "1", "2"}) NeedClip(unit.Icon + ending);
  }

  std::string Text() const {
    std::string text;
    for (const auto& [kind, names] : missing_) {
      text += fmt::format("{} ({}): {}\n", kind, names.size(), Join({names.begin(), names.end()}, " "));
    }
    return text;
  }

 private:
  std::map<std::string, std::set<std::string>> missing_;
};

TEST_F(Content, EveryPictureAndClipThatARowNamesExists) {
  MissingArt art;
  for (const auto& [id, unit] : all.allBaseCreatureDataDict) art.NeedCreature(*unit);
  for (const auto& [id, row] : all.PortraitDict) art.NeedPerson(row->Icon);
  for (const auto& [id, row] : all.EntourageDict) art.NeedPerson(row->Icon), art.NeedClip(row->Icon);
  for (const auto& [id, levels] : all.SkillListDict) art.NeedSprite("Skill", levels[0]->Icon);
  for (const auto& [id, bond] : all.SkillGroupDict) {
    art.NeedSprite("Skill", bond->Icon);
    for (const char* ending : {"_J", "_B"}) art.NeedSprite("Univer", bond->Icon + ending);
  }
  for (const auto& [id, item] : all.ItemDict) art.NeedSprite(item->Type == 0 ? "Common" : "Equip", item->Icon);
  for (const auto& [id, box] : all.BoxDict) art.NeedSprite("Equip", box->Icon);
  for (const auto& [id, offer] : all.ShopDict) art.NeedSprite("Common", offer->Icon);
  for (const auto& [id, level] : all.MigongDict) {
    art.NeedSprite(In(level->LevelType, 3, 6) ? "Jianzhu" : "Fuben", level->Icon);
    art.NeedClip(level->MapName);
  }
  for (const auto& [id, kind] : all.MigongzhanshiDict)
    art.NeedSprite("Jianzhu", kind->EventIcon), art.NeedClip(kind->Music);
  for (const auto& [id, card] : all.StratagemDict) {
    for (const std::string& icon : {card->CardIcon, card->PoolIcon}) art.NeedSprite("Jianzhu", icon);
  }
  for (const auto& [id, event] : all.RougeEventDict) art.NeedSprite("Univer", event->PoolIcon);
  for (const auto& [id, step] : all.MissionLeaderDict) art.NeedClip(step->sound1), art.NeedClip(step->sound2);
  for (const char* clip : {"bgm_world_map", "Reward_09", "yisell"}) art.NeedClip(clip);
  for (int quality = 1; quality <= 6; ++quality) art.NeedSprite("Common", fmt::format("img_frame{}", quality));

  if (kRefuseMissingArt) {
    EXPECT_TRUE(art.Text().empty()) << art.Text();
  } else if (!art.Text().empty()) {
    fmt::print("Still missing:\n{}", art.Text());
  }
}

bool IsOfNumber(char c) { return In(c, '0', '9') || c == '.'; }

// The texts of one column. Two are twins when only their numbers, or the names of their rows, tell them apart.
class Column {
 public:
  void AddName(const std::string& name) {
    MUST(std::ranges::none_of(name, IsOfNumber));
    Add(name);
  }
  void Add(const std::string& text, const std::string& ownName = "") {
    std::string bare = ownName.empty() ? text : Replace(text, ownName, "");
    std::erase_if(bare, IsOfNumber);
    if (text != "0") MUST(seen_.insert(bare).second);
  }

 private:
  std::set<std::string> seen_;
};

// Names stand once, also as the names of figures' pools, and so does each further column.
template <class Row>
void CheckWriting(std::string_view table, const RowsById<Row>& rows, std::string Row::* name,
                  std::initializer_list<std::string Row::*> texts = {}) {
  Column names, others;
  ForRows(table, rows, [&](const Row& row) {
    names.AddName(row.*name);
    for (const auto text : texts) others.Add(row.*text, row.*name);
  });
}

TEST_F(Content, NoTextIsACopyOfAnother) {
  RowsById<Skills> skills;
  for (const auto& [id, levels] : all.SkillListDict) skills[id] = levels[0];
  CheckWriting("Skills", skills, &Skills::Name, {&Skills::Detail});
  CheckWriting("Creature", all.allBaseCreatureDataDict, &Creature::Name, {&Creature::SplashTalk});
  CheckWriting("SkillGroup", all.SkillGroupDict, &SkillGroup::Name);
  CheckWriting("Item", all.ItemDict, &Item::Name);
  CheckWriting("BoxReward", all.BoxDict, &BoxReward::boxName);
  CheckWriting("Portrait", all.PortraitDict, &Portrait::Name);
  CheckWriting("Entourage", all.EntourageDict, &Entourage::Name, {&Entourage::Story});
  CheckWriting("Stratagem", all.StratagemDict, &Stratagem::CardName, {&Stratagem::Detail});
  CheckWriting("RougeEvent", all.RougeEventDict, &RougeEvent::CardName, {&RougeEvent::Detail});
  Column stories, speeches, packs;
  ForRows("Migong", all.MigongDict, [&](const Migong& level) { stories.Add(level.LevelStory); });
  ForRows("MissionLeader", all.MissionLeaderDict, [&](const MissionLeader& step) {
    for (const std::string& speech : {step.story1, step.story2}) speeches.Add(speech);
  });
  ForRows("Shop", all.ShopDict, [&](const Shop& offer) {
    if (offer.Type > 2) packs.AddName(offer.Name);
  });
  // Tasks may differ in their target alone.
  std::set<std::string> missions, tasks;
  ForRows("Mission", all.MissionDict, [&](const Mission& mission) {
    MUST(missions.insert(fmt::format("{}{}", mission.Level, mission.Name)).second);
  });
  ForRows("ActivityStart", all.ActivityStartDict,
          [&](const ActivityStart& task) { MUST(tasks.insert(task.Name).second); });
}

std::vector<double> NumbersIn(std::string text) {
  std::ranges::replace_if(text, std::not_fn(IsOfNumber), ' ');
  std::vector<double> numbers;
  for (const std::string& word : Words(text)) numbers.push_back(ParseDouble(word));
  return numbers;
}

// Constants of the code are written in Chinese numerals.
TEST_F(Content, EveryNumberInASkillsTextIsOneOfItsRow) {
  ForSkillLevels([](const Skills& skill) {
    std::vector<double> own = {skill.AOERange};
    for (const int number : {skill.SkillBase, skill.SkillFactor, skill.Cooldown, skill.Range, skill.BuffHitChance,
                             skill.BuffBase, skill.BuffBase2, skill.BuffDuration}) {
      own.push_back(number);
    }
    if (OneOf(skill.Icon,
              "Ziyushu NaMiKeJi Chuanci Nvwang ShengZheHuiGui Yongzhe Wujuqiangzhe KeZhiJingYing "
              "Gongchengshu Gesongzhe Mofajin wuxianlan Linghundaji")) {
      own.push_back(skill.SkillBase / 10.0);
    }
    if (OneOf(skill.Icon, "Zhimingyiji HuiXinYiJi")) own.push_back(skill.SkillBase * 100);
    MUST(Each(NumbersIn(skill.Detail), [&](double shown) {
      return std::ranges::any_of(own, [&](double number) { return std::abs(number - shown) < 1e-4; });
    }));
  });
}

}  // namespace
}  // namespace ember
