/*
 * Checks the helpers that turn numbers, reward entries and player data into what a screen shows.
 * The fixture loads the tables and atlases and gives the player fixed amounts. A test then builds
 * a small screen from template text, calls a helper on it and reads back texts, sprites and active
 * children by name. Faulty input is tested as well, by what gets hidden and what is logged.
 */
#include "game/framework/ui_tools.h"

#include <gmock/gmock.h>

#include "engine/store/template.h"
#include "engine/ui/canvas.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_show_help.h"
#include "game/framework/widgets/resource_bar.h"
#include "game/framework/widgets/troop_figure_display.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace UIToolsHelper;
using namespace TroopFigureDisplayHelper;

struct UiTools : testing::Test {
  // The atlases have to arrive first, because the tests compare sprites. The amounts are chosen
  // for their texts: 12345678 is long enough to be shortened to 1234w.
  void SetUp() override {
    LoadTablesAndPlayer();
    RunUntil([] { return Atlases().HasLoaded(); });
    Player().PlayerBaseData->money = 12'345'678;
    Player().PlayerBaseData->crystal = 22;
    Player().PlayerBaseData->skillPoint = 3;
  }

  // Stores the content under the same name again and points screen at the new object. What was
  // found by name before still belongs to the earlier screen. The default canvas is made anew in
  // each call.
  void Make(std::string_view content, Ref<Object> canvas = MakeCanvas("Canvas", 0)) {
    AddTemplates(fmt::format("<screen name='T'><UIView/>{}</screen>", content));
    screen = Instantiate("T", {canvas});
  }
  Ref<Object> Named(std::string_view name) const { return screen->FindBelow(name); }
  Ref<Label> LabelIn(std::string_view name) const { return Named(name)->GetBelow<Label>(); }
  std::string TextIn(std::string_view name) const { return LabelIn(name)->Text(); }
  // One digit for each direct child in its order, 1 if active: 0111 means that only the first is
  // off.
  std::string ShownChildren(std::string_view name) const {
    std::string shown;
    for (const Ref<Object>& child : Named(name)->Children()) shown += child->IsActive() ? '1' : '0';
    return shown;
  }

  Ref<Object> screen;
};

TEST_F(UiTools, Texts) {
  using namespace UIShowHelp;
  // Joins the name of a value to its percent mark, so one text tests both: 7 gives a mark, 6 gives
  // none.
  const auto stat = [](int number) {
    return GetStatsChinese(EquipAddType(number)) + GetPercentTu(EquipAddType(number));
  };
  // Shortening starts at ten million and divides by ten thousand, but leaves negative numbers
  // whole. 90000 seconds are a day and an hour, while GetFurtureTime drops the day from 90061 and
  // keeps 01:01:01. SubString does not split a character: a limit of 3 leaves one of the two.
  const std::pair<std::string, const char*> cases[] = {
      {GetLargeNumberOf(9'999'999), "9999999"},
      {GetLargeNumberOf(10'000'000), "1000w"},
      {GetLargeNumberOf(-20'000'000), "-20000000"},
      {GetTimeNoSecond(3599), "0时"},
      {GetTimeNoSecond(90'000), "1天1时"},
      {GetFurtureTimeOnlyHourAndMin(59), "0分"},
      {GetFurtureTimeOnlyHourAndMin(3660), "1时1分"},
      {GetFurtureTime(90'061), "01:01:01"},
      {SubString("云岚", 3), "云"},
      {SubString("云岚é", 5), "云岚é"},
      {stat(6), "射程"},
      {stat(7), "攻速%"},
      {stat(8), "物抗%"},
      {stat(21), "真实伤害"},
      {stat(26), "部队生命恢复"},
      {stat(27), "其它%"},
      {GetEquipTypeChinese(7, 3), "武器"},
      {GetEquipTypeChinese(5, 0), "传说戒指"},
      {GetFightNameChinese(55) + GetFightNameChinese(56), "护送战遭遇战"},
      {getnandutext(0) + getnandutext(5), "默认神级"},
      {getJibanColor(5) + getJibanColor(3), "FFCC606A7D95"},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(text, wanted);
  // The two Chinese characters count 2 each, a and b 1 each, and the question mark 2 again, which
  // makes 8.
  EXPECT_EQ(GetStrLength("云岚ab?"), 8);
  // One more than the largest int, so it is made of digits but does not fit.
  EXPECT_FALSE(IsInteger("2147483648"));
  // These return an index, not a value, and the first of equal numbers wins: in 1, 4, 4 that is
  // index 1. If there are only negative numbers, the answer is 0.
  EXPECT_EQ(GetMaxValueList({-3, -1}), 0);
  EXPECT_EQ(GetMaxValueList({1, 4, 4}), 1);
  EXPECT_EQ(GetMinValueList({3, 1, 1}), 1);
}

TEST_F(UiTools, SwitchesChildrenAndButtons) {
  Make("<row name='r'><button name='aCamp'/><button name='ab'/><button name='c'/><button name='d'/></row>");
  SetChildActiveByNum(Named("r"), 1, false);
  EXPECT_EQ(ShownChildren("r"), "0111");
  // The first child, switched off by the call before, is on again: this sets the others too, not
  // only the one at the index.
  SetChildActiveByIndex(Named("r"), 2, false);
  EXPECT_EQ(ShownChildren("r"), "1101");
  SetChildActiveByIndex(Named("r"), "c");
  EXPECT_EQ(ShownChildren("r"), "0010");
  EXPECT_EQ(OnDesryTransformationIndex(*Named("r"), "a"), 1);
  OnDesryTransformationName(*Named("r"), "a");
  EXPECT_FALSE(IsTransformationName(*Named("r"), "a"));
  // A fresh row, since the calls above have changed the children of the first.
  Make("<row name='r'><button name='aCamp'/><button name='ab'/><button name='c'/><button name='d'/></row>");

  const auto buttons = screen->GetAllBelow<Control>(Hidden::Include);
  OrderedMap<int, int> amounts;
  // The order of adding matters and is not sorted. Without type 1 the amounts are 0, 5, 0 and 1,
  // and they go to the other three buttons in turn: off, on, off. The last amount has no button
  // left.
  for (const auto& [type, amount] : {std::pair(4, 0), {1, 9}, {2, 5}, {3, 0}, {5, 1}}) amounts[type] = amount;
  SetOpenOneAndCloseOneObj(buttons[0], true, 1, amounts, {buttons[1], buttons[2], buttons[3]});
  for (int i = 0; i < 4; ++i) EXPECT_EQ(buttons[i]->interactable, i % 2 == 0) << i;
}

TEST_F(UiTools, AHandlerThatIsReplacedWhileItRunsFinishes) {
  Make("<button name='b'/>");
  const Ref<Button> button = Named("b")->Get<Button>();
  std::string ran;
  SetListener(button, [&] { ran += "old"; });
  // The text is too long to be stored inside the string object, so it lies on the heap. If
  // replacing the handler destroyed the running one, the read after it would touch freed memory.
  SetListener(button, [&, word = std::string(30, 'a')] {
    SetListener(button, [&] { ran += 'b'; });
    ran += word.front();
  });
  button->Click();
  button->Click();
  // The first click runs the handler that replaces itself, the second its successor. The very
  // first handler does not run, because setting a listener replaces and does not add.
  EXPECT_EQ(ran, "ab");
}

TEST_F(UiTools, OneRewardWidgetShowsEveryKindInTurn) {
  Make("<use part='RewardItem' key='w' active='false'/><use part='EquipStars'/>");
  const Rec<Creature> hero = Tables().GetBaseCreatureDataByID(105), troop = Tables().GetBaseCreatureDataByID(2008);
  const Rec<Skills> skill = Tables().GetSkillsLvid(116, 1);
  const Rec<Item> piece = Tables().GetItemDataDictByID(301), gold = Tables().GetItemDataDictByID(12);
  const Rec<BoxReward> box = Tables().GetBoxDataById(Tables().GetEquipShopByShopLv(1)->Box1);
  // An entry reads kind, id and amount, and further parts are ignored. The kind decides the table,
  // the atlas and the text: kind 1 shows just the amount, kind 5 just the name. A box takes the
  // quality 1.
  const struct {
    std::string entry, text, atlas, icon;
    int quality;
  } cases[] = {
      {"3:116:2", skill->Name + "×2", "Skill", skill->Icon, skill->Quality},
      {"1:12:500:more", "500", "Common", gold->Icon, gold->Quality},
      {"2:105:1", hero->Name, "Hero", hero->Icon + "_head", hero->Quality},
      {"4:2008:3", troop->Name + "×3", "Budui", troop->Icon, troop->Quality},
      {fmt::format("6:{}:1", box->BoxId), box->boxName, "Equip", box->Icon, 1},
      {"5:301:0", piece->Name, "Equip", piece->Icon, piece->Quality},
      {"5:301:1", piece->Name, "Equip", piece->Icon, piece->Quality},
  };
  for (const auto& [entry, text, atlas, icon, quality] : cases) {
    SCOPED_TRACE(entry);
    // One widget serves all the entries, so each call must undo what the last one set. A skill
    // enlarges the icon to 1.33, and the next entry has to bring it back to 1.
    ShowPrsRes(Named("w"), entry);
    EXPECT_TRUE(Named("w")->IsActive());
    EXPECT_EQ(TextIn("numberText"), text);
    EXPECT_EQ(Named("iconimg")->Get<Image>()->GetSprite(), FindSprite(atlas, icon));
    EXPECT_EQ(Named("iconimg")->LocalScale().x, atlas == "Skill" ? 1.33f : 1);
    EXPECT_EQ(Named("awardlvimg")->Get<Image>()->GetSprite(), Atlases().GetItemRewardBgSprite(quality));
    // The mark appears for an amount of 0 only, and goes again with the entry that follows.
    EXPECT_EQ(Named("yijingqu")->IsActive(), entry == "5:301:0");
  }
  ShowStarAndlv(Named("starinfo"), 2, 30);
  EXPECT_EQ(TextIn("LvText") + " " + ShownChildren("starlv"), "30 11000");

  // A part is missing, the id is no number, or the tables do not know it. In these cases the
  // widget is hidden and not left with the reward shown before.
  for (const char* entry : {"1:12", "1:x:1", "4:424242:1", "3:424242:1", ""}) {
    const LogCatcher log;
    ShowPrsRes(Named("w"), entry);
    EXPECT_TRUE(!Named("w")->IsActive() && log.Has("cannot be shown")) << entry;
  }
}

TEST_F(UiTools, AResourceBarFillsItselfButNotBeforeLogin) {
  const auto shown = [&] { return fmt::format("{} {} {}", TextIn("Gold"), TextIn("zuanshi"), TextIn("skillpoint")); };
  // Takes the player data away, as it is before login, and keeps it for later. The bar must then
  // show zeros and not read through a null record.
  const Rec<PlayerBaseData> player = std::exchange(Player().PlayerBaseData, nullptr);
  Make("<use part='ResourceBar' skillPoints='true'/>");
  EXPECT_EQ(shown(), "0 0 0");
  Player().PlayerBaseData = player;
  // Switching the screen off and on makes the bar fill itself again, now that there is a player.
  screen->SetActive(false);
  screen->SetActive(true);
  EXPECT_EQ(shown(), "1234w 22 3");

  // From here a notice is enough and the bar need not be switched. The change of crystal has to be
  // made before the notice, as the bar reads the amounts then.
  LetResourceBarsFollowThePlayer();
  player->crystal = 23;
  NotifyPlayerResourceChanged();
  EXPECT_EQ(shown(), "1234w 23 3");
  player->skillPoint = 4;
  // Updates the bars of this one screen directly, without a notice to the others.
  SyncPlayerResourceBar(*screen);
  EXPECT_EQ(shown(), "1234w 23 4");
}

TEST_F(UiTools, ATroopShowsItsFigureOrElseItsIcon) {
  Make("<use part='TroopInfo' name='holder'/>");
  const Rec<Creature> soldier = Tables().GetBaseCreatureDataByID(1001);
  const Ref<Object> figure = Named("img_hero (1)"), icon = Named("img_hero (2)");
  // Once with the key list and once without it, since the parts must also be found by their names
  // below the holder.
  for (const Ref<KeyList>& keys : {screen->Get<KeyList>(), Ref<KeyList>()}) {
    BindTroopInfoFigure(keys, Named("holder"), soldier, 0.4f);
    EXPECT_TRUE(figure->IsActive() && !icon->IsActive());
    EXPECT_EQ(figure->Get<Figure>()->Data(), FindFigure(soldier->Icon));
    EXPECT_EQ(figure->Get<Figure>()->CurrentAnimation(), "idle");
    EXPECT_EQ(figure->LocalScale(), Vec3(0.4f));
    // There is no figure for this icon, so the one shown for the soldier must be hidden and not
    // stay on as the wrong troop.
    BindTroopInfoFigure(keys, Named("holder"), New(Creature{.Icon = "yunlan"}), 0.4f);
    EXPECT_FALSE(figure->IsActive());
  }
  ShowTroopInfoStaticImage(icon->Get<Image>(), soldier);
  EXPECT_TRUE(icon->IsActive() && icon->Get<Image>()->GetSprite() == FindSprite("Budui", soldier->Icon));

  const LogCatcher log;
  // The log must name the path that was tried: the camp, the icon without its tier, a 2 and the
  // full icon.
  BindTroopFigureGraphic(figure->Get<Figure>(), New(Creature{.Camp = 11, .Icon = "nobody_Lv1"}), 1);
  EXPECT_TRUE(log.Has("Figure/11/nobody/2/nobody_Lv1") && log.Has("Load failed icon=nobody_Lv1 camp=11"));
}

TEST_F(UiTools, OfSeveralFiguresInAFrameTheFirstServes) {
  Make("<image name='img_hero (1)'><figure name='a'/><figure name='b'/></image>");
  EXPECT_EQ(GetTroopDetailFigureGraphic(nullptr, screen, true), Named("a")->Get<Figure>());
  // The second figure is switched off, or both would be drawn in the same frame.
  EXPECT_EQ(ShownChildren("img_hero (1)"), "10");
}

TEST_F(UiTools, AnEntrysFigureIsAlsoFoundWithoutItsTier) {
  const FigureData* tiered = FindFigure("h_spear_Lv1");
  ASSERT_TRUE(tiered);
  // The same data must be found whichever way the flag of the entry is set. An unknown name gives
  // null and no failure.
  EXPECT_EQ(TryLoadTroopFigureAsset("root", {"h_spear_Lv1", true}, 2), tiered);
  EXPECT_EQ(TryLoadTroopFigureAsset("root", {"h_spear_Lv1", false}, 2), tiered);
  EXPECT_FALSE(TryLoadTroopFigureAsset("root", {"nobody", true}, 2));
}

}  // namespace
}  // namespace ember
