/*
 * Draws the hero's figures and the facts about him, and plays the level-up effect. Show refreshes
 * the texts and marks at each call but rebuilds the figures only when another hero comes up.
 * ShowHeroVisual tries an animated figure first and falls back on a still picture. ShowRes
 * rewrites the leadership line alone.
 */
#include "game/screens/army/hero/hero_stage.h"

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/picture_file.h"
#include "game/core/time_helper.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/figure_room.h"
#include "game/player/heroes.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr std::string_view HeroInfoPanelPrefabRoot = "Prefabs/Role_Heroes/InfoPanel/";
constexpr float HeroInfoPanelAdultScale = 0.68f, HeroInfoPanelQScale = 0.2f;
constexpr std::string_view kGiantIcon = "DoomsdayFire";
constexpr float kGiantScale = 1.35f;
constexpr int kHeroWithMark = 121;

constexpr Vec3 kLevelUpPlace{-50, -350, -50};
constexpr float kLevelUpScale = 120, kLevelUpSeconds = 2;

// Returns false, leaving the root as it was, when there is no name or no figure of that name.
// ShowHeroVisual relies on this to choose the picture.
bool PlaceFigure(Object& root, std::string_view name, float scale) {
  const Ref<Object> figure =
      name.empty() ? nullptr : MakeFigureWidget(fmt::format("{}{}", HeroInfoPanelPrefabRoot, name));
  if (!figure) return false;
  figure->SetParent(root, Keep::LocalPlacement);
  // Anchors the figure to the middle of the lower edge, so it keeps its footing whatever the
  // root's height.
  figure->Get<Rect>()->SetAnchor({0.5f, 0});
  figure->Get<Rect>()->SetAnchoredPosition({0, 0});
  ScaleWithinRoom(*figure->Get<Figure>(), scale);
  return true;
}

Sprite LocalPicture(const std::string& name) {
  // Without this test, an empty name would look for a file called just ".png".
  return name.empty() ? nullptr : SpriteOfFile(DataFolder() / "_AddressRes/Sprite/new/正比英雄" / (name + ".png"));
}

// Local files come first, by name and then by icon; the atlas is asked the other way round, by
// icon and then by name.
Sprite PictureOf(const Creature& hero) {
  for (const std::string& name : {hero.Name, hero.Icon}) {
    if (const Sprite local = LocalPicture(name)) return local;
  }
  const Sprite portrait = Atlases().TryGetSprite(AtlasType::Hero, hero.Icon);
  return portrait ? portrait : Atlases().TryGetSprite(AtlasType::Hero, hero.Name);
}

std::string LeadershipText(const std::string& value, std::string_view colour, const Creature& hero) {
  return fmt::format("{}<color=#{}> +{}</color>", value, colour, PlainText(hero.UpLeader));
}

}  // namespace

void ShowHeroVisual(Object& root, const Creature& hero) {
  while (root.ChildCount() > 1) Destroy(root.Child(1));
  // The giant is enlarged on top of the common scale: 0.68 * 1.35 = 0.918.
  const bool moves =
      PlaceFigure(root, hero.Icon, HeroInfoPanelAdultScale * (hero.Icon == kGiantIcon ? kGiantScale : 1));
  // Child 0 is the picture itself and must stay in the prefab. With a figure its sprite is
  // cleared, so the two never show together.
  const Ref<Object> picture = root.Child(0);
  picture->Get<Image>()->SetSprite(moves ? nullptr : PictureOf(hero));
  picture->SetLocalScale(Vec3(1));
}

void HeroStage::Show(const ShownHero& hero) {
  const Creature& row = *hero.row;
  Hero_Name_Text->SetText(row.Name);
  Hero_LeaderNum_Text->SetText(LeadershipText(NumberText(LeadershipOf(row, *hero.record), "0"), "0D81EF", row));
  HeroInfo_camp->SetSprite(Atlases().GetCampIcon(row.Camp));
  feixing->SetActive(row.FlyOrLand == 1);
  notOwned->SetActive(!hero.IsOwned());
  HeroInfo_jiixecamp->SetActive(row.ID == kHeroWithMark);
  SetChildActiveByNum(herostraobj, hero.record->heroRank);
  // The figures depend on the row alone, so a redraw of the same hero keeps them. What stands
  // above this line can change with his record and is written each time.
  if (std::exchange(figuresOf_, row.ID) == row.ID) return;
  ShowHeroVisual(*heroParent, row);
  DestroyChildren(*QHeroParent);
  // The result is not needed: without a small figure the pedestal stays empty.
  PlaceFigure(*QHeroParent, row.Icon + "_Q", HeroInfoPanelQScale);
}

void HeroStage::ShowRes(const ShownHero& hero) const {
  Hero_LeaderNum_Text->SetText(LeadershipText(PlainText(LeadershipOf(*hero.row, *hero.record)), "38B456", *hero.row));
}

void HeroStage::ShowLevelUp() const {
  LogMessage("showlevelUp");
  // The template stays in place for the next time; the copy is put beside it and removed after
  // kLevelUpSeconds.
  Object& effect = AddCopy(*herolevleUp, herolevleUp->Parent());
  effect.SetLocalScale(Vec3(kLevelUpScale));
  effect.SetLocalPosition(kLevelUpPlace);
  TimeHelper::Invoke([effect = Ref(effect)] { Destroy(effect); }, kLevelUpSeconds);
  Audio().Play("levelup", SoundLayer::UI);
}

}  // namespace ember
