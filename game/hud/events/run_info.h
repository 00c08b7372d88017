// What the run's army is now, on three tabs: the hero's skills and bonds, two troops, and the hero. It only reads.
#pragma once

#include "engine/draw/figure/figure.h"
#include "engine/ui/toggle.h"
#include "game/hud/events/army_panels.h"

namespace ember {

struct RunSkillsTab {
  void showSkill() const;

  EMBER_FIELDS(Skill_Text, skillView_Content, skillitem, SkillzuheList, zuheitem, noBonds)

  Ref<Label> Skill_Text;
  Ref<Object> skillView_Content, skillitem, SkillzuheList, zuheitem, noBonds;
};

struct RunTroopsTab {
  void showBudui() const;

  EMBER_FIELDS(fenBingList, HeroDivideItem, info, Hero_name_Text, stats)

  Ref<Object> fenBingList, HeroDivideItem, info, stats;
  Ref<Label> Hero_name_Text;

 private:
  void ShowRow(int index, const RunTroop& slot) const;
  void showOnebudui(int index, int baseTroopId) const;
};

struct RunHeroTab {
  struct SubHero {
    void Show(int heroId) const;

    void Fields(auto& v) {
      v(".", root);
      EMBER_VISIT(v, img, NameText);
    }

    Ref<Object> root;
    Ref<Image> img;
    Ref<Label> NameText;
  };

  void showHero() const;

  EMBER_FIELDS(HeroInfo_herogo, feixing, Hero_Name_Text, HeroLv_Text, Hero_LeaderNum_Text, HeroInfo_camp, herostraobj,
               sheet, fuhero1, fuhero2)

  Ref<Figure> HeroInfo_herogo;
  Ref<Object> feixing, herostraobj, sheet;
  Ref<Label> Hero_Name_Text, HeroLv_Text, Hero_LeaderNum_Text;
  Ref<Image> HeroInfo_camp;
  SubHero fuhero1, fuhero2;
};

struct RunInfo : RunPanel {
  void Fill() override;

  void Fields(auto& v) {
    RunPanel::Fields(v);
    EMBER_VISIT(v, jineng_Toggle, budui_Toggle, hero_Toggle, skill, budui, hero);
  }

  Ref<Toggle> jineng_Toggle, budui_Toggle, hero_Toggle;
  RunSkillsTab skill;
  RunTroopsTab budui;
  RunHeroTab hero;
};

// "100 (14.2%)": with the share of physical damage that it takes off.
std::string DefenceText(int defence);
// Attacks in a hundred seconds.
int AttackRate(float interval);

}  // namespace ember
