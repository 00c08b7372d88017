/*
 * Draws each unit of a board as a model or, failing that, an icon, and lays a click area over it.
 * Open keeps the army, fills the cells through ShowGridUnits and resets the side panel; a press on
 * a cell then runs ShowUnitInfo, which resets the panel again before it fills in the name, the
 * stats or building text, and the skills. Values missing from the board are taken from the tables.
 * The objects put on the cells are kept in gridIcons, so that the next Open can remove them.
 */
#include "game/screens/modes/arena/board_viewer.h"

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/store/template.h"
#include "engine/ui/canvas.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/widgets/troop_figure_display.h"
#include "game/level/cards/buildings.h"
#include "game/level/runs/level_entry.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr float GridFigureScale = 0.1f;
constexpr int GridFigureBaseSortingOrder = 100;
constexpr Vec2 kFeet{0, -30};

Ref<Object> CreateGridQHeroModel(const Creature& hero) {
  const Ref<Object> model = MakeFigureWidget("Prefabs/Role_Heroes/InfoPanel/" + hero.Icon + "_Q");
  if (!model) LogWarning("PVP 阵容查看未找到 Q 版英雄预制体：{}_Q", hero.Icon);
  if (!model) return {};
  model->SetName(fmt::format("PvpFormationHero_{}", hero.ID));
  model->SetLocalScale(Vec3(GridFigureScale));
  return model;
}

// The troop must not be null. Whether a figure was found shows only after binding, so the widget
// is made first and destroyed again if it has no data; the empty result makes Draw fall back to
// the icon.
Ref<Object> LoadTroopGridFigure(const Rec<Creature>& troop) {
  Object& model = MakeWidget(fmt::format("PvpFormationFigure_{}", troop->ID), {})->Owner();
  TroopFigureDisplayHelper::BindTroopFigureGraphic(model.Add<Figure>(), troop, GridFigureScale);
  if (model.Get<Figure>()->Data()) return model;
  Destroy(Ref(model));
  return {};
}

// Its children are its looks, one for each level.
Ref<Object> CreateGridBuilding(const Stratagem& card, int level) {
  const std::string path = "Prefabs/Building/" + card.CardIcon + "_ui";
  const Ref<Object> model = Instantiate(FindTemplate(path));
  if (!model) LogWarning("PVP 阵容查看未找到建筑 UI 预制体：{}", path);
  if (!model) return {};
  model->SetName(fmt::format("PvpFormationBuilding_{}", card.StaId));
  // The level is held within the looks that exist: with 3 children, level 0 shows index 0 and
  // level 7 shows index 2.
  SetChildActiveByIndex(model, std::clamp(level, 1, model->ChildCount()) - 1);
  return model;
}

// The type decides which table the id belongs to, since buildings are stratagems and heroes and
// troops are creatures. A missing row or another type gives no model.
Ref<Object> CreateModel(const FormationUnitInfo& unit) {
  if (unit.CardType == CardType::Building) {
    const Rec<Stratagem> card = Tables().GetStratagem(unit.Id);
    return card ? CreateGridBuilding(*card, unit.Level) : nullptr;
  }
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(unit.Id);
  if (row && unit.CardType == CardType::Hero) return CreateGridQHeroModel(*row);
  return row && unit.CardType == CardType::Troop ? LoadTroopGridFigure(row) : nullptr;
}

Sprite GetUnitIcon(const FormationUnitInfo& unit) {
  if (unit.CardType == CardType::Building) {
    const Rec<Stratagem> card = Tables().GetStratagem(unit.Id);
    return card ? Atlases().TryGetSprite(AtlasType::Jianzhu, card->CardIcon) : nullptr;
  }
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(unit.Id);
  return row ? Atlases().TryGetSprite(unit.CardType == CardType::Hero ? AtlasType::Hero : AtlasType::Budui, row->Icon)
             : nullptr;
}

// Its model, with the lower rows over the higher ones; else its icon.
Ref<Object> Draw(const FormationUnitInfo& unit, const Ref<Object>& cell) {
  if (const Ref<Object> model = CreateModel(unit)) {
    model->SetParent(cell, Keep::LocalPlacement);
    model->Get<Rect>()->SetAnchoredPosition(kFeet);
    // With a side of 5, a unit at y 0 gets order 104 and one at y 4 gets 100, so the figure at the
    // smaller y covers the one behind it.
    model->Add<OwnOrder>()->order = GridFigureBaseSortingOrder + kArenaBoardSide - 1 - unit.y;
    return model;
  }
  const Ref<Object> icon = Instantiate("Prefabs/Arena/PvpFormationIcon", {.parent = cell});
  icon->Get<Image>()->SetSprite(GetUnitIcon(unit));
  // Without a sprite the image is switched off, but the object is still returned so that it is
  // removed along with the others.
  icon->Get<Image>()->SetEnabled(GetUnitIcon(unit) != nullptr);
  return icon;
}

std::string GetDisplayUnitName(const FormationUnitInfo& unit) {
  const Rec<Stratagem> card = unit.CardType == CardType::Building ? Tables().GetStratagem(unit.Id) : nullptr;
  const Rec<Creature> row = unit.CardType == CardType::Building ? nullptr : Tables().GetBaseCreatureDataByID(unit.Id);
  const std::string name = card ? card->CardName : row ? row->Name : "";
  // Heroes are shown by name alone. For the others a level below 1 is shown as 1, and an empty
  // name stays empty instead of becoming a bare level.
  return name.empty() || unit.CardType == CardType::Hero ? name : fmt::format("{}Lv{}", name, std::max(unit.Level, 1));
}

std::string GetPvpBuildingDetail(const Rec<Stratagem>& card, int level) {
  std::string detail;
  if (const Ref<TempDataSave> run = TempDataSave::Instance; card && run) {
    // For a building that grows, the card's value is multiplied by its level: 20 at level 3 gives
    // 60. For the rest it stays 20 at any level.
    const bool grows = WorksYearly(static_cast<BuildType>(card->StaId));
    detail = run->GetStratagemDetail(card, run->GetStratagemCardValue(card) * (grows ? std::max(level, 1) : 1));
  }
  return detail.empty() ? "暂无效果说明" : detail;
}

// What the board does not say comes from the table.
void ShowStats(const UnitStatus& status, const FormationUnitInfo& unit, const Creature& row) {
  // A saved 0 means that the board does not say, so it can't be told from a true 0 and the table's
  // value is shown.
  const auto either = [](float saved, int fromTable) { return saved > 0 ? saved : static_cast<float>(fromTable); };
  const std::pair<Ref<Label>, float> stats[] = {
      {status.hp, either(unit.Hp, row.HP)},
      {status.atk, either(unit.Atk, row.Atk)},
      {status.def, either(unit.Def, row.Def)},
      {status.ap, either(unit.Ap, row.Ap)},
      {status.move, row.Move},
      {status.shecheng, row.Range},
      {status.gongsu, unit.AtkCd > 0 ? 1000 / unit.AtkCd : 0},
  };
  for (const auto& [label, value] : stats) label->SetText(NumberText(value, "0.#"));
  status.isFly->SetActive(row.FlyOrLand == 1);
}

}  // namespace

void PvpChakan::Init() {
  SetListener(GoPvpFormation_Button, [this] { GoToPvpFormation(); });
}

void PvpChakan::Open(const FightInfo& army) {
  LogMessage("Open{}", army.Formation3);
  // Kept because a later press on a cell needs the hero list to find the skills of units on older
  // boards.
  currentFightInfo = army;
  self->SetActive(true);
  // Index 0 is the main hero, so the companions start at 1. With two heroes in the list, the first
  // head shows the second hero and the other head is hidden.
  size_t place = 1;
  for (const HeroHead& companion : {fuhero1, fuhero2}) {
    const int id = place < army.heroList.size() ? army.heroList[place++]->heroId : 0;
    companion.self->SetActive(id > 0);
    companion.Show(id);
  }
  ShowGridUnits(ParseFormation3(army.Formation3));
  ClearStatusAndSkills();
}

void PvpChakan::ShowGridUnits(const std::vector<FormationUnitInfo>& units) {
  for (const Ref<Object>& made : std::exchange(gridIcons, {})) Destroy(made);
  emptyBoard->SetActive(units.empty());
  for (const FormationUnitInfo& unit : units) {
    // The cells are keyed by coordinates, such as "2,3". ParseFormation3 has already dropped units
    // outside the board, so no key beyond its side is asked for.
    const Ref<Object> cell = GridSystem->Get<KeyList>()->Find(fmt::format("{},{}", unit.x, unit.y));
    gridIcons.push_back(Draw(unit, cell));
    gridIcons.push_back(Instantiate("Prefabs/Arena/PvpFormationClick", {.parent = cell}));
    // The unit and the cell are captured by copy, because the list passed in by Open is gone by
    // the time of the press.
    SetListener(gridIcons.back()->Get<Button>(), [this, unit, cell] {
      ShowUnitInfo(unit);
      // This must follow ShowUnitInfo, whose reset hides the mark.
      chosenMark->SetActive(true);
      chosenMark->SetParent(cell, Keep::LocalPlacement);
    });
  }
}

void PvpChakan::ClearStatusAndSkills() const {
  for (const Ref<Object>& part : {SkillDetail, chosenMark}) part->SetActive(false);
  SetOpenOneAndCloseOneObj(Status.chooseHint, true, {Status.UnitName->Owner(), Status.Detail->Owner()});
  Status.atts->SetActive(true);
  // A blank unit and a blank row replace the numbers of the unit shown before.
  ShowStats(Status, {}, {});
  skills.Show({});
}

void PvpChakan::ShowUnitInfo(const FormationUnitInfo& unit) const {
  ClearStatusAndSkills();
  SetOpenOneAndCloseOneObj(Ref(Status.UnitName->Owner()), true, {Status.chooseHint});
  Status.UnitName->SetText(GetDisplayUnitName(unit));
  if (unit.CardType == CardType::Building) {
    SetOpenOneAndCloseOneObj(Ref(Status.Detail->Owner()), true, {Status.atts});
    // A building leaves here, so its skill list stays empty from the reset above.
    return Status.Detail->SetText(GetPvpBuildingDetail(Tables().GetStratagem(unit.Id), unit.Level));
  }
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(unit.Id);
  // Without a table row a blank one is used, so the stats saved on the board still appear.
  ShowStats(Status, unit, row ? *row : Creature());
  skills.Show(GetDisplaySkillIds(unit, currentFightInfo.heroList), [this](const Skills& skill) {
    SkillDetail->SetActive(true);
    SkillDetail_Text->SetText(skill.Name + "：" + skill.Detail);
  });
}

void PvpChakan::GoToPvpFormation() const {
  // Checked before anything is closed, so that the player stays on this screen with a message if
  // the drill's map is missing.
  if (!Tables().GetMigongDataById(kArenaDrillLevel)) return ShowTips("未找到竞技场编队演练地图配置。");
  Hide();
  SendEvent(UINotifEnum::CLOSE_PVP_PANEL);
  EnterLevel({.mode = WanFaType::PvpFormation, .levelId = kArenaDrillLevel});
}

}  // namespace ember
