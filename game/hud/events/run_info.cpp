/*
 * Fills three tabs from the run, the battle and the tables. Fill hooks a draw function to each tab
 * and draws the skills at once; the other two are drawn when their tab is switched on, with the
 * values of that moment. Troop rows work with two ids: the one in the formation, which keys the
 * counts and the battle figures, and the creature that TroopIdToTrue makes of it, which keys the
 * name and the level.
 */
#include "game/hud/events/run_info.h"

#include <algorithm>

#include "engine/base/number.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/bond_widgets.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/framework/widgets/troop_stats.h"
#include "game/level/level_parts.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kTroopRows = 2;
constexpr int kTroopPower = 1;  // of the war statue's two kinds
constexpr float kShownPerUnit = 100;

struct TroopRow : TroopPortrait {
  void Fields(auto& v) {
    TroopPortrait::Fields(v);
    EMBER_VISIT(v, qianghua_Text, Have_num__Text, HaveHero, NotAddHero, btn_click);
  }

  Ref<Label> qianghua_Text, Have_num__Text;
  Ref<Object> HaveHero, NotAddHero;
  Ref<Button> btn_click;
};

// An index that no child has, such as -1, leaves nothing selected.
void SelectOnly(const Object& list, int chosen) {
  for (int i = 0; i < list.ChildCount(); ++i) ObjectOfKey(*list.Child(i), "select")->SetActive(i == chosen);
}

// Each at the highest level held.
std::vector<Rec<Skills>> SkillsOfHero() {
  std::vector<Rec<Skills>> skills;
  for (const auto& [id, levels] : Master().GetHeroAllSkill()) {
    // A skill without a level entry counts as level 1, since max of an empty list is undefined.
    // With levels 1 and 3 held, level 3 is taken.
    skills.push_back(Tables().GetSkillsLvid(id, levels.empty() ? 1 : std::ranges::max(levels)));
  }
  // The sort is stable, so within one UseKind the order of GetHeroAllSkill stays.
  std::ranges::stable_sort(skills, {}, [](const Rec<Skills>& skill) { return skill->UseKind; });
  return skills;
}

// Gathers the hero's totals, his own skill attributes and what he adds to his troops into one
// table and searches it. A stat that may be asked for needs a row, because the result of the
// search is dereferenced without a test. Distances are multiplied by 100 for display, so a Move of
// 2.5 reads 250.
float StatOf(const StatusC& hero, EquipAddType stat) {
  const BaseHData& total = hero.totalHData;
  const BaseSkillAttribute& own = hero.baseSkillAttr;
  const TroopAddAttribute& led = hero.leaderAddTroopAttri;
  using enum EquipAddType;
  const std::pair<EquipAddType, float> values[kEquipAddTypes] = {
      {HeroHp, total.Hp},
      {HeroAtk, total.Atk},
      {HeroDef, total.Def},
      {HeroAp, total.Ap},
      {Move, total.Move * kShownPerUnit},
      {AtkRange, total.AtkRange * kShownPerUnit},
      {AtkCd, AttackRate(total.AtkCd)},
      {WuKang, own.wukang},
      {DamageUp, own.damageUp},
      {MagicDamageUp, own.magicDamageUp},
      {ApDef, total.ApDef},
      {CritAtkP, own.critAtkPercent},
      {CirtHurt, own.critAtkHurt},
      {HeroWuliXixue, own.xixue},
      {ChuanTou, own.chuanTou},
      {RenXing, own.renxing},
      {MoChuang, own.mochuan},
      {Dodge, own.dodge},
      {MingZhong, own.mingzhong},
      {Fanshang, own.fanshang},
      {ZhenShang, own.zhenshang},
      {TroopsHp, led.allHpUp},
      {TroopsAtk, led.allAtkUp},
      {TroopsDef, led.allDefUp},
      {HeroHpRecover, own.hpRecover},
      {TroopHpRecover, led.hpRecover},
  };
  return std::ranges::find(values, stat, &std::pair<EquipAddType, float>::first)->second;
}

}  // namespace

std::string DefenceText(int defence) {
  // The share is defence / (defence + kDefenceForHalf), so a defence equal to the constant gives
  // 500 per mille, a half. The division drops the remainder: 142.8 becomes 142 and reads 14.2. The
  // 64 bits keep the product with 1000 from overflowing, and the floor of 1 keeps the divisor
  // positive for a very negative defence.
  const int64_t perMille = int64_t{defence} * 1000 / std::max<int64_t>(int64_t{defence} + kDefenceForHalf, 1);
  return fmt::format("{} ({}%)", defence, PlainText(perMille / 10.));
}

// An interval of 0.8 gives 100 / 0.8 = 125. Zero or less gives 0 instead of a division by zero.
int AttackRate(float interval) { return interval > 0 ? Round(kShownPerUnit / interval) : 0; }

void RunInfo::Fill() {
  const auto drawWhenOn = [](Ref<Toggle> tab, std::function<void()> draw) {
    SetListener(tab, [draw](bool on) {
      if (on) draw();
    });
  };
  drawWhenOn(jineng_Toggle, [this] { skill.showSkill(); });
  drawWhenOn(budui_Toggle, [this] { budui.showBudui(); });
  drawWhenOn(hero_Toggle, [this] { hero.showHero(); });
  // Set silently so that the listener does not draw as well; showSkill is called by hand, which
  // also works when this tab was already on.
  jineng_Toggle->SetSilently(true);
  skill.showSkill();
}

void RunSkillsTab::showSkill() const {
  const std::vector<Rec<Skills>> skills = SkillsOfHero();
  // Each card's listener gets copies of the index and the record, because the local list is gone
  // by the time a card is pressed.
  const auto select = [this](int index, const Rec<Skills>& skill) {
    SelectOnly(*skillView_Content, index);
    Skill_Text->SetText(skill ? SkillDescription(*skill) : "尚未掌握任何技能。");
  };
  KeepCopies(*skillitem, skillView_Content, skills.size());
  for (int i = 0; i < std::ssize(skills); ++i) {
    const SkillCard card = ShowSkillCard(*skillView_Content->Child(i), *skills[i], skills[i]->Level);
    SetListener(card.btn_Button, std::bind_front(select, i, skills[i]));
  }
  // With no skills the null record brings up the text for an empty list.
  select(0, skills.empty() ? nullptr : skills.front());

  const auto bonds = Master().GetHeroFetterSkill();
  noBonds->SetActive(bonds.empty());
  ShowCopies(*zuheitem, SkillzuheList, bonds, [](Object& row, const auto& held) {
    const SkillGroup& bond = *Tables().GetSkillGroupData(held.first);
    ShowBondRow(row, bond, held.second.size()).ShowMembers(bond, held.second);
  });
}

void RunTroopsTab::showBudui() const {
  std::vector<RunTroop> slots = TroopsInFormation();
  // Cut or padded to exactly two rows; a slot with id 0 counts as empty. The selection and the
  // info block are cleared before the rows are drawn, since ShowRow brings them back just for a
  // troop in the first row.
  slots.resize(kTroopRows);
  KeepCopies(*HeroDivideItem, fenBingList, kTroopRows);
  SelectOnly(*fenBingList, -1);
  info->SetActive(false);
  for (int i = 0; i < kTroopRows; ++i) ShowRow(i, slots[i]);
}

void RunTroopsTab::ShowRow(int index, const RunTroop& slot) const {
  const auto row = BindKeys<TroopRow>(*fenBingList->Child(index));
  SetOpenOneAndCloseOneObj(row.HaveHero, slot.id != 0, {row.NotAddHero});
  if (slot.id == 0) return;
  SpawnPlayerC& factory = Factory();
  const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(factory.TroopIdToTrue(slot.id));
  row.Show(*troop, factory.TroopLevelOf(troop->ID));
  row.qianghua_Text->SetText(fmt::format("{}%", Master().GetExtrePower(kTroopPower, 0)));
  row.Have_num__Text->SetText(fmt::format("{} / {}", Master().GetHeroAllTroops()[slot.id], slot.most));
  SetListener(row.btn_click, [=, this] { showOnebudui(index, slot.id); });
  if (index == 0) showOnebudui(index, slot.id);
}

void RunTroopsTab::showOnebudui(int index, int baseTroopId) const {
  const Creature& troop = *Tables().GetBaseCreatureDataByID(Factory().TroopIdToTrue(baseTroopId));
  const BaseHData total = Factory().FindBattleTroopById(baseTroopId);
  SelectOnly(*fenBingList, index);
  info->SetActive(true);
  Hero_name_Text->SetText(troop.Name);
  ShowTroopStatTexts(*stats, troop,
                     {.attack = NumberText(total.Atk, "0.#"),
                      .health = std::to_string(total.Hp),
                      .defence = DefenceText(total.Def),
                      .magic = total.Ap != 0 ? NumberText(total.Ap, "0.#") : "",
                      .range = NumberText(total.AtkRange * kShownPerUnit, "0.#"),
                      .speed = NumberText(total.Move * kShownPerUnit, "0.#"),
                      .rate = std::to_string(AttackRate(total.AtkCd))});
}

void RunHeroTab::showHero() const {
  const std::array<int, 3> heroes = ParseRunFormation(ThisRun().heroCurFormations).heroes;
  const Creature& hero = *Tables().GetBaseCreatureDataByID(heroes[0]);
  const Rec<PlayerHeroData> record = Player().GetPlayerHeroDataByID(hero.ID);
  HeroInfo_herogo->SetData(FindFigure(hero.Icon));
  Hero_Name_Text->SetText(hero.Name);
  feixing->SetActive(hero.FlyOrLand == 1);
  HeroLv_Text->SetText(std::to_string(record->heroLv));
  HeroInfo_camp->SetSprite(Atlases().GetCampIcon(hero.Camp));
  SetChildActiveByNum(herostraobj, record->heroRank);
  Hero_LeaderNum_Text->SetText(
      PlainText(Player().SetCretureSingleCalculatedValue(hero.Leader, hero.UpLeader, record->heroLv, 0, 0)));
  fuhero1.Show(heroes[1]);
  fuhero2.Show(heroes[2]);
  // The hero's unit may be missing from the battle; the sheet then reads 0 throughout. Level, rank
  // and leadership come from the player's record and do not need it.
  const Ref<StatusC> unit = Battle().playerStatus;
  ShowAttributeSheet(*sheet, [unit](EquipAddType stat) { return unit ? StatOf(*unit, stat) : 0; });
}

void RunHeroTab::SubHero::Show(int heroId) const {
  // Id 0 stands for an empty place: the slot is hidden and the table is not asked.
  root->SetActive(heroId != 0);
  if (heroId == 0) return;
  const Creature& hero = *Tables().GetBaseCreatureDataByID(heroId);
  img->SetSprite(Atlases().GetSprite(AtlasType::Hero, hero.Icon + "_head"));
  NameText->SetText(hero.Name);
}

}  // namespace ember
