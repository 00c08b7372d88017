// The tables as files and as writing, and what they name outside themselves: keys in the code, pictures and clips.
#include <regex>
#include <set>

#include "engine/base/build.h"
#include "engine/base/fields.h"
#include "engine/base/files.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/sprite.h"
#include "engine/sound/sound.h"
#include "engine/store/template.h"
#include "game/combat/unit/percent.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/hud/event_panel.h"
#include "game/level/runs/temp_data_save.h"
#include "tests/game/data/content_check.h"
#include "tests/play/writing.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// The loader forgives a misspelt key and leaves the field at 0.
template <class Row>
void CheckFile(std::string_view table) {
  int number = 0;
  // Each row has to stand on a line of its own, since the search below looks at one line at a
  // time. A file that can't be read counts as empty and yields no row checks here.
  for (const std::string& line : Split(ReadFile(ContentFolder() / TableFile(table)).value_or(""), '\n')) {
    ++number;
    // Lines of at most one character, such as a lone bracket, hold no row.
    if (line.size() <= 1) continue;
    // The empty Row serves only to list the names of the fields, and their values are ignored.
    ReadFields(Row{}, [&](std::string_view field, auto&) {
      InRow(table, fmt::format("line {}, {}", number, field), [&] {
        // The quotes and the colon belong to the search, so that "CardName" can't pass for a
        // missing "Name". For the same reason no blank may stand between a key and its colon.
        MUST(Contains(line, fmt::format("\"{}\":", field)));
        // An empty text is allowed in the two unused languages alone. Elsewhere an absent text has
        // to be written in some other way, such as "0".
        MUST(!Contains(line, fmt::format("\"{}\":\"\"", field)) || OneOf(field, "Zhtw Eng"));
      });
    });
  }
}

TEST_F(Content, EveryTableLoadsAndEveryRowNamesEveryField) {
  // The catcher has to exist before LoadTables runs, or the problems logged while loading would be
  // missed.
  const LogCatcher log;
  LoadTables();
  EXPECT_EQ(log.Problems(), std::vector<std::string>());
  // The counts must agree, so a leftover file or a table without a file shows up here.
  EXPECT_EQ(FilesBelow(ContentFolder() / "tables", ".json").size(), TableNames().size());
// `#Row` makes the table's name out of the type's name, so the two must be spelt alike. A new
// table needs its own entry in this list.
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
  // Only commas outside inner brackets count, and the bracket that closes the call ends the
  // search. For `,Name(a,b),3);` the result is 2: the comma between a and b lies at depth 1, and
  // the last bracket takes the depth to -1.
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
  // With blanks and line breaks gone, a call that is wrapped over several lines still matches
  // kCall.
  std::erase_if(code, [](char c) { return c == ' ' || c == '\n'; });
  constexpr std::string_view kCall = "Tables().GetLanguageByKey(\"";
  for (size_t call = code.find(kCall); call != code.npos; call = code.find(kCall, call + 1)) {
    const size_t begin = call + kCall.size(), end = code.find('"', begin);
    const std::string key = code.substr(begin, end - begin);
    // A whole key is followed at once by the closing bracket. Anything else, such as a `+`, means
    // that the rest of the key is known only when the game runs.
    if (code[end + 1] != ')') continue;  // only the beginning of a key
    InRow("Language", fmt::format("{} (in {})", key, file.filename().string()), [&] {
      const std::string& text = Tables().GetLanguageByKey(key);
      const std::string_view before(code.data(), call);
      // Only in these two calls is the text a pattern for the arguments after it. Elsewhere there
      // is nothing to fill, and the check ends.
      if (!before.ends_with("Format(") && !before.ends_with("ShowTips(")) return;
      // `end` is the closing quote and `end + 1` the bracket of the inner call, so the count
      // starts at `end + 2`. Two further arguments fill places 0 and 1, which leaves 2 to 9
      // forbidden.
      for (int place = FurtherArguments(std::string_view(code).substr(end + 2)); place <= 9; ++place) {
        // In fmt a doubled brace prints one, so this searches for "{2" when place is 2. The
        // closing brace is left out to catch places with a format of their own as well.
        MUST(!Contains(text, fmt::format("{{{}", place)));
      }
    });
  }
}

TEST_F(Content, TheCodeAsksForTextsThatExistAndFillsAllTheirPlaces) {
  for (const char* ending : {".cpp", ".h"}) {
    // This scans the game's sources next to the content folder, so the test needs the source tree
    // and not just the built program.
    for (const auto& file : FilesBelow(ContentFolder().parent_path() / "game", ending)) CheckKeysIn(file);
  }
  ForRows("Language", all.languageDataDict, [](const Language& row) { MUST(row.Zhtw.empty() && row.Eng.empty()); });
  // The code has these keys in tables of its own.
  for (const std::string& key : Words(
           "CiPin PuTong JingLiang XiYou ChuanShuo ShenJi PeiJian XiangLian WuQi FangJu XieZi BaoWu Atk Def Ap HeroHp "
           "HeroSpeed HeroShecheng HeroGongsu HeroJianshang HeroZengshang HeroSkillZengshang HeroSkillJianshang "
           "HeroBaoji HeroBaojiShanghai HeroWuliXixue HeroJiyun HeroRenXing HeroMoChuang HeroShanbi HeroMingzhong "
           "HeroFanshang HeroTrueShanghai TroopsAtk TroopsHp TroopsDef HeroHphuifu TroopHphuifu BossFight AtkFight "
           "HusongFight ShouhuFight JiuyuanFight Tip Login_error2 Login_error4 Login_error5 Login_error6 "
           "Energy_Error NoFormation_error Tips1 Tips2 Tips3 Tips4 Tips5 Tips6 Tips7 Tips8 Tips9 Tips10 Tips11")) {
    MUST(!Tables().GetLanguageByKey(key).empty());
  }
}

// With the places of a pattern filled, and without the marks that the game takes out.
std::string AsShown(std::string_view file, const std::string& text) {
  // Static, so that the pattern is built once and not for each text.
  static const std::regex kPlaceOfAPart(R"(\$\{\w+\})");
  // The places are filled with 1 because the text is judged as the player reads it. Each kind of
  // file has its own way to mark a place, and a file with a new one needs a case here.
  if (file == "Language.json") return Format(text, 1, 1);
  if (file == "Stratagem.json") return TempDataSave::ReplaceStratagemDetailValue(text, 1);
  if (file == "RougeEvent.json") return WagerText(text);
  return file.ends_with(".xml") ? std::regex_replace(text, kPlaceOfAPart, "1") : text;
}

// What is Chinese between quotes and tags is for the player.
void CheckWriting(const std::filesystem::path& path) {
  std::string content = ReadFile(path).value();
  // Quotes and angle brackets become line breaks, so one split separates texts from keys, tags and
  // attributes in JSON and XML alike.
  std::ranges::replace_if(content, [](char c) { return c == '"' || c == '<' || c == '>'; }, '\n');
  for (const std::string& text : Split(content, '\n')) {
    // In UTF-8 the bytes of a Chinese character have their high bit set and are negative in a
    // signed `char`. A piece without such a byte is a key, a number or markup, and is skipped.
    if (std::ranges::all_of(text, [](char c) { return c >= 0; })) continue;
    EXPECT_EQ(WrongForm(AsShown(path.filename().string(), text)), "") << path.filename() << ": " << text;
  }
}

TEST_F(Content, EveryTextKeepsToTheSmallForms) {
  for (const char* folder : {"tables", "screens", "parts", "prefabs", "scenes"}) {
    for (const char* ending : {".json", ".xml"}) {
      for (const auto& file : FilesBelow(ContentFolder() / folder, ending)) CheckWriting(file);
    }
  }
}

void Need(bool exists, const std::string& what) {
  // The rule is reported under the words in `what`, for example "figure Bat exists", because the
  // bare expression would not tell which name is missing.
  CheckRule([&] { return exists; }, (what + " exists").c_str(), __FILE__, __LINE__);
}

// These three take names joined by blanks.
void NeedSprites(std::string_view atlas, std::string_view names) {
  for (const std::string& name : Words(names)) Need(FindSprite(atlas, name), fmt::format("sprite {}[{}]", atlas, name));
}
void NeedFigures(std::string_view names) {
  for (const std::string& name : Words(names)) Need(FindFigure(name), "figure " + name);
}
void NeedClips(std::string_view names) {
  for (const std::string& name : Words(names)) Need(FindClip(name), "clip " + name);
}

// A person needs the figure and two sprites in the Hero atlas: for a name X these are X and
// X_head.
void NeedPerson(const std::string& name) {
  NeedFigures(name);
  NeedSprites("Hero", fmt::format("{0} {0}_head", name));
}

void NeedCreature(const Creature& unit) {
  // Camps above 10 hold troops, which need just a figure and one sprite. The comma lets both calls
  // stand in a single return.
  if (unit.Camp > 10) return NeedFigures(unit.Icon), NeedSprites("Budui", unit.Icon);
  NeedPerson(unit.Icon);
  NeedFigures(unit.Icon + "_Q");
  // A hero X has three clips: X, X1 and X2.
  NeedClips(fmt::format("{0} {0}1 {0}2", unit.Icon));
}

TEST_F(Content, EveryPictureAndClipThatARowNamesExists) {
  ForRows("Creature", all.allBaseCreatureDataDict, NeedCreature);
  ForRows("Portrait", all.PortraitDict, [](const Portrait& row) { NeedPerson(row.Icon); });
  ForRows("Entourage", all.EntourageDict, [](const Entourage& row) { NeedPerson(row.Icon), NeedClips(row.Icon); });
  ForSkillLevels([](const Skills& skill) { NeedSprites("Skill", skill.Icon); });
  ForRows("SkillGroup", all.SkillGroupDict, [](const SkillGroup& bond) {
    NeedSprites("Skill", bond.Icon);
    NeedSprites("Univer", fmt::format("{0}_J {0}_B", bond.Icon));
  });
  // Items of type 0 have their pictures in another atlas than the rest, so changing an item's type
  // also changes where its icon is looked for.
  ForRows("Item", all.ItemDict, [](const Item& item) { NeedSprites(item.Type == 0 ? "Common" : "Equip", item.Icon); });
  ForRows("BoxReward", all.BoxDict, [](const BoxReward& box) { NeedSprites("Equip", box.Icon); });
  ForRows("Shop", all.ShopDict, [](const Shop& offer) { NeedSprites("Common", offer.Icon); });
  ForRows("Migong", all.MigongDict, [](const Migong& level) {
    NeedSprites(In(level.LevelType, 3, 6) ? "Jianzhu" : "Fuben", level.Icon);
    NeedClips(level.MapName);
  });
  ForRows("Migongzhanshi", all.MigongzhanshiDict,
          [](const Migongzhanshi& kind) { NeedSprites("Jianzhu", kind.EventIcon), NeedClips(kind.Music); });
  ForRows("Stratagem", all.StratagemDict, [](const Stratagem& card) {
    NeedSprites("Jianzhu", card.CardIcon + " " + card.PoolIcon);
    // Only cards of kind 3 are buildings. Besides their two icons they need a sprite for each of
    // the levels 0 to 2 and two prefabs, one of them ending in "_ui".
    if (card.Kind != 3) return;
    NeedSprites("Jianzhu", fmt::format("{0}_Lv0 {0}_Lv1 {0}_Lv2", card.CardIcon));
    for (const std::string& prefab : {card.CardIcon, card.CardIcon + "_ui"}) {
      Need(FindTemplate("Prefabs/Building/" + prefab), "prefab Building/" + prefab);
    }
  });
  ForRows("RougeEvent", all.RougeEventDict, [](const RougeEvent& event) { NeedSprites("Univer", event.PoolIcon); });
  ForRows("MissionLeader", all.MissionLeaderDict,
          [](const MissionLeader& step) { NeedClips(step.sound1 + " " + step.sound2); });
}

TEST_F(Content, EveryPictureAndClipWithAFixedNameExists) {
  // No row leads to these names, so the lists are kept by hand: a new fixed name in the code has
  // to be added here to be checked.
  NeedSprites("Common",
              "icon_yingxiong_01 icon_yingxiong_02 icon_yingxiong_03 Toops_Human Toops_Woods Toops_Beast Toops_Ice "
              "Toops_Demon Toops_Ghost Toops_Jixie icon_shuxing_06 troopsbg_A troopsbg_S troopsbg_SS troopsbg_SSS "
              "skill_A skill_S skill_SS img_frame1 img_frame2 img_frame3 img_frame4 img_frame5 img_frame6 img_frame5A "
              "img_touming mission_icon_rune pinzhi_hui pinzhi_lan pinzhi_jin pinzhi_hong icon_ren icon_shibing "
              "icon_mofa icon_jianzhu icon_wannengka");
  NeedSprites("Univer", "shilaimu skillgrouppinzhi3 skillgrouppinzhi4 skillgrouppinzhi5");
  for (const std::string& year : Words("zhandou shijian zhengce shangdian kuodi shengli tianshulianjie")) {
    NeedSprites("ShowYear", fmt::format("{0} {0}2", year));
  }
  // The number of chapters comes from the tables, so a new chapter fails until its background is
  // drawn.
  for (int chapter = 1; chapter <= Tables().GetMigongZhangjieCount(); ++chapter) {
    NeedSprites("Fuben", fmt::format("bg_fuben_{}", chapter));
  }
  NeedFigures("Sheep Bat FuYouZhiXinObj ZerideVirar");
  NeedClips(
      "denglubeijing bgm_world_map building inbattle Win MapBingXue MapShaMo MapSenLin MapCandy MapDead MapEvil "
      "MapDragon MapMagic yisell Reward_09 CardSelection CardPlace jibanVfx ChouSkill ChouGuYongBing troopUpSfx "
      "Jiuguan Jinengxueyuan");
}

TEST_F(Content, ATroopsFigureFightsAsItsRowSays) {
  ForRows("Creature", all.allBaseCreatureDataDict, [](const Creature& unit) {
    const FigureData* figure = FindFigure(unit.Icon);
    // Heroes are passed over. A troop without a figure is too, since the test of the rows'
    // pictures already reports it.
    if (unit.Camp <= 10 || !figure) return;
    const bool far = unit.BaseType == 1;
    // Comparing two booleans checks both directions: a far troop may not slash, and a near one
    // must.
    MUST(far == (figure->fight.shot != "slash"));
    // A far troop attacks with the clip "far" or "cast", and a near one with neither. The figure
    // must have an "atk" clip, as the result is used without a test.
    MUST(far == OneOf(figure->FindClip("atk")->name, "far cast"));
    MUST((unit.FlyOrLand == 1) == (figure->body.rig->name == "flyer"));
    MUST(FindClip("hit_" + figure->fight.hits) && FindClip("die_" + figure->fight.dies));
  });
}

// The texts of one column. Two are twins when only their numbers, or the names of their rows, tell them apart.
class Column {
 public:
  void AddName(const std::string& name) {
    // Add drops the characters of numbers before it compares, so a name with a number in it could
    // clash with another or hide a difference. Names must do without them.
    MUST(std::ranges::none_of(name, IsOfNumber));
    Add(name);
  }
  void Add(const std::string& text, const std::string& ownName = "") {
    // Without the row's own name, "Ann gains 5" and "Bob gains 7" both shrink to " gains " and
    // count as twins. An empty own name leaves the text as it is.
    std::string bare = ownName.empty() ? text : Replace(text, ownName, "");
    std::erase_if(bare, IsOfNumber);
    // "0" stands for no text and may occur any number of times. For the others, `insert` reports
    // false when the same bare text is already in the set.
    if (text != "0") MUST(seen_.insert(bare).second);
  }

 private:
  // Holds the stripped texts and not the originals, so a Column must live as long as the rows
  // being compared with each other.
  std::set<std::string> seen_;
};

// Names stand once, also as the names of figures' pools, and so does each further column.
template <class Row>
void CheckWriting(std::string_view table, const RowsById<Row>& rows, std::string Row::* name,
                  std::initializer_list<std::string Row::*> texts = {}) {
  // Names and further texts are kept apart, so a name may equal a description. All columns in
  // `texts` share one set.
  Column names, others;
  ForRows(table, rows, [&](const Row& row) {
    names.AddName(row.*name);
    for (const auto text : texts) others.Add(row.*text, row.*name);
  });
}

TEST_F(Content, NoTextIsACopyOfAnother) {
  RowsById<Skills> skills;
  // One level stands for the whole skill, as the levels of a skill share their name and would be
  // reported as copies of each other.
  for (const auto& [id, levels] : all.SkillListDict) skills[id] = levels[0];
  CheckWriting("Skills", skills, &Skills::Name, {&Skills::Detail});
  CheckWriting("Creature", all.allBaseCreatureDataDict, &Creature::Name, {&Creature::SplashTalk});
  CheckWriting("SkillGroup", all.SkillGroupDict, &SkillGroup::Name);
  CheckWriting("Item", all.ItemDict, &Item::Name);
  CheckWriting("Portrait", all.PortraitDict, &Portrait::Name);
  CheckWriting("Entourage", all.EntourageDict, &Entourage::Name, {&Entourage::Story});
  CheckWriting("Stratagem", all.StratagemDict, &Stratagem::CardName, {&Stratagem::Detail});
  CheckWriting("RougeEvent", all.RougeEventDict, &RougeEvent::CardName, {&RougeEvent::Detail});
  Column stories, chapters, speeches, packs;
  ForRows("Migong", all.MigongDict, [&](const Migong& level) {
    // Stories are compared across all levels, with the level's own name taken out first.
    stories.Add(level.LevelStory, level.Name);
    // The chapter's name and story are taken only from rows of type 0 and difficulty 1, so rows of
    // other difficulties may repeat them. Both go into the same Column.
    if (level.LevelType == 0 && level.DiffcultId == 1) chapters.AddName(level.Name), chapters.Add(level.Story);
  });
  ForRows("MissionLeader", all.MissionLeaderDict, [&](const MissionLeader& step) {
    // Both speeches of a step enter one set, so a line may not come back later, nor twice in the
    // same step.
    for (const std::string& speech : {step.story1, step.story2}) speeches.Add(speech);
  });
  ForRows("Shop", all.ShopDict, [&](const Shop& offer) {
    // Offers of types 1 and 2 are left out, so their names may repeat or contain numbers.
    if (offer.Type > 2) packs.AddName(offer.Name);
  });
  // Tasks may differ in their target alone.
  std::set<std::string> missions, tasks;
  ForRows("Mission", all.MissionDict, [&](const Mission& mission) {
    // Unlike a Column this keeps the numbers in the text. The Level is part of the key, so another
    // chapter may use the same name again.
    MUST(missions.insert(fmt::format("{}{}", mission.Level, mission.Name)).second);
  });
  ForRows("ActivityStart", all.ActivityStartDict,
          [&](const ActivityStart& task) { MUST(tasks.insert(task.Name).second); });
}

// Constants of the code are written in Chinese numerals.
TEST_F(Content, EveryNumberInASkillsTextIsOneOfItsRow) {
  ForSkillLevels([](const Skills& skill) {
    // Starts with the one field that goes in by itself. The list grows to hold every number that
    // the text may show, and ShowsOnly then rejects any other.
    std::vector<double> own = {skill.AOERange};
    for (const int number : {skill.SkillBase, skill.SkillFactor, skill.Cooldown, skill.Range, skill.BuffHitChance,
                             skill.BuffBase, skill.BuffBase2, skill.BuffDuration}) {
      own.push_back(number);
    }
    if (OneOf(skill.Icon,
              "Ziyushu NaMiKeJi Chuanci Nvwang ShengZheHuiGui Yongzhe Wujuqiangzhe KeZhiJingYing "
              "Gongchengshu Gesongzhe Mofajin wuxianlan Linghundaji")) {
      // These skills show their base in tenths: a SkillBase of 25 reads as 2.5 in the text.
      // Dividing by 10.0 and not by 10 keeps the fraction.
      own.push_back(skill.SkillBase / 10.0);
    }
    // These two show the base a hundredfold, so a SkillBase of 3 may be written as 300.
    if (OneOf(skill.Icon, "Zhimingyiji HuiXinYiJi")) own.push_back(skill.SkillBase * 100);
    MUST(ShowsOnly(skill.Detail, own));
    // Every level repeats the text of the highest one, so a change to the last level's Detail has
    // to be copied into MaxDetail of all levels.
    MUST(skill.MaxDetail == Tables().GetSkillIDList(skill.ID).back()->Detail);
  });
}

TEST_F(Content, ATransformationSaysWhatTheFightGives) {
  ForSkillLevels([](const Skills& skill) {
    // For the skills 301 to 349, BuffBase is the id of a creature whose shape is taken on. Other
    // skills get a null record and leave at the next line.
    const Rec<Creature> shape = In(skill.ID, 301, 349) ? Tables().GetBaseCreatureDataByID(skill.BuffBase) : nullptr;
    if (!shape) return;
    // BuffBase2 is the percentage of the creature's attack and defence that is granted. Using
    // PercentOf from the combat code keeps the rounding here equal to the one there.
    const int attack = PercentOf(shape->Atk, skill.BuffBase2), defence = PercentOf(shape->Def, skill.BuffBase2);
    // The text is the finished description and not the raw Detail, since the two values are worked
    // out from the creature. The searched part ends with the defence number, so what follows it is
    // left open.
    MUST(Contains(SkillDescription(skill), fmt::format("攻+{}）（防+{}", attack, defence)));
  });
}

}  // namespace
}  // namespace ember
