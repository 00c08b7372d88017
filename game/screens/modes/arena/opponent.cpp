// The panel that shows another player's army, and the three fights: the attack on a free city, that on the occupier of
// a held one, and the revolt. What is fought goes into preferences, from which the result is reported.
#include "engine/base/number.h"
#include "engine/draw/figure/figure.h"
#include "engine/store/preferences.h"
#include "game/core/event_bodies.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/level/level_parts.h"
#include "game/level/runs/level_entry.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/heroes.h"
#include "game/records/arena_messages.h"
#include "game/screens/modes/arena/arena_screen.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr float kHeroScale = 0.5f;

// The opponent's id is 64 bits wide and is stored as text, unlike the type.
void NoteFight(ArenaFight::Type type, int64_t opponentId) {
  Preferences::SetInt(PreferenceKey::kArenaFightType, type);
  Preferences::SetText(PreferenceKey::kArenaDefender, std::to_string(opponentId));
}

void ShowOnStage(Object& stage, const Creature& hero) {
  // The stage is cleared before the figure is looked up, so a hero without one leaves it empty
  // instead of showing the previous hero.
  DestroyChildren(stage);
  const Ref<Object> figure = MakeFigureWidget("Prefabs/Role_Heroes/InfoPanel/" + hero.Icon);
  if (!figure) return;
  figure->SetParent(stage, Keep::LocalPlacement);
  figure->SetLocalScale(Vec3(kHeroScale));
}

void ShowStats(const OpponentPanel& panel, const Creature& row, const PlayerHeroData& hero) {
  using enum EquipAddType;
  // The range is the one stat added up here: a table value of 5 with 1.5 from worn equipment shows
  // 6.5. The others come from HeroValue.
  const float wornRange = Player().SetPlayerHeroEquipDataNumType(hero.equipList, AtkRange);
  const std::pair<Ref<Label>, float> stats[] = {
      {panel.hp_Text, HeroValue(row, hero, HeroHp)},   {panel.atk_Text, HeroValue(row, hero, HeroAtk)},
      {panel.def_Text, HeroValue(row, hero, HeroDef)}, {panel.ap_Text, HeroValue(row, hero, HeroAp)},
      {panel.move_Text, HeroValue(row, hero, Move)},   {panel.gongsu_Text, HeroValue(row, hero, AtkCd)},
      {panel.shecheng_Text, row.Range + wornRange},
  };
  for (const auto& [label, value] : stats) label->SetText(NumberText(value, "0.#"));
  panel.Hero_LeaderNum_Text->SetText(NumberText(LeadershipOf(row, hero), "0"));
}

// A hero who is missing or has no row leaves his place empty.
void showheroinfo(const OpponentPanel& panel, const FightInfo& army) {
  Records<PlayerHeroData> heroes = army.heroList;
  // The local list is made exactly three long, the main hero and two companions, so that the
  // indexes below exist even for an army with fewer heroes.
  heroes.resize(3, New<PlayerHeroData>());
  const Rec<Creature> known = Tables().GetBaseCreatureDataByID(heroes[0]->heroId);
  const Creature row = known ? *known : Creature();
  panel.playername_text->SetText(army.NickName);
  panel.power_Text->SetText(std::to_string(army.Power));
  panel.rank_Text->SetText(std::to_string(army.Rank));
  panel.name_Text->SetText(row.Name);
  panel.HeroInfo_camp->SetSprite(Atlases().GetCampIcon(row.Camp));
  ShowOnStage(*panel.HeroGo, row);
  ShowStats(panel, row, *heroes[0]);
  panel.fuhero1.Show(heroes[1]->heroId);
  panel.fuhero2.Show(heroes[2]->heroId);
  panel.troops.Show(ParseFormation3TroopIds(army.Formation3));
  panel.skills.Show(SkillsOfMainHero(*heroes[0], army.Formation3));
}

}  // namespace

// Waits for the army first, because ShowPlayerFightInfo does nothing for a player whose army is
// not known. If the fetch fails, the panel is not opened.
Task<> PVPView::ShowPlayerInfoLocal(PVPView* screen, int64_t userid, int64_t zlzid, int posid) {
  if (co_await FetchArmy(userid)) screen->ShowPlayerFightInfo(userid, zlzid, posid);
}

void PVPView::ShowPlayerFightInfo(int64_t userid, int64_t zlzid, int posid) {
  if (!KnownArmy(userid)) return;
  const OpponentPanel& panel = view.FormationPart;
  // Both toggles keep a copy of this function after the call has ended. It refers to the panel
  // inside view, which must therefore live as long as the toggles.
  const auto show = [&panel](int64_t id, bool mayAttack) {
    showheroinfo(panel, *KnownArmy(id));
    SetGoActive(panel.jingongbtn, mayAttack);
    ShowPromise(panel.jingongbtn, WhatIsMissing(*KnownArmy(id)).empty());
  };
  // The owner can be attacked when nobody holds his city and he is not the player's own occupier,
  // against whom the revolt exists.
  const bool isFree = zlzid == 0 && userid != OccupierOf(*Player()._PlayerPvpData).userId;
  if (zlzid > 0) FetchArmy(zlzid);
  panel.self->SetActive(true);
  panel.self_Tog->SetSilently(true);
  // The toggle needs an occupier who is not the player himself and whose army is already known,
  // since show dereferences it.
  SetGoActive(panel.zlz_Tog, zlzid > 0 && zlzid != OwnArenaCard().userId && KnownArmy(zlzid));
  SetListener(panel.self_Tog, [=](bool on) {
    if (on) show(userid, isFree);
  });
  SetListener(panel.zlz_Tog, [=](bool on) {
    if (on) show(zlzid, true);
  });
  SetListener(panel.jingongbtn, [=, this] { Attack(userid, zlzid, posid); });
  show(userid, isFree);
}

void PVPView::Attack(int64_t userid, int64_t zlzid, int posid) {
  const bool isOccupied = zlzid > 0;
  // The fight is against whoever holds the city. With userid 7 and zlzid 9 the target is 9, and 7
  // is noted as the city's owner; with zlzid 0 the target is 7.
  const int64_t target = isOccupied ? zlzid : userid;
  NoteFight(isOccupied ? ArenaFight::AttackOnOccupier : ArenaFight::Attack, target);
  if (isOccupied) Preferences::SetText(PreferenceKey::kArenaCityOwner, std::to_string(userid));
  Preferences::SetInt(PreferenceKey::kArenaPosition, posid);
  const auto start = [this, target] { StartFight(target); };
  // While there is room for captives the fight starts at once and isTishi is not touched. With the
  // list full, the first attack sets it and shows the notice, even if the player then declines;
  // later attacks skip the notice.
  if (std::ssize(Player().GetCaptiveList()) < getfulumaxnum() || std::exchange(isTishi, true)) return start();
  ShowNotice({.centent = "城民已满，战斗胜利后不会增加城民，但可以正常增加积分，是否继续", .yes = start});
}

Task<> PVPView::Revolt(PVPView* screen) {
  const int64_t occupier = OccupierOf(*Player()._PlayerPvpData).userId;
  // Noted only once the fight has started, so a revolt that was not paid for leaves the noted
  // fight as it was.
  if (co_await FetchArmy(occupier) && screen->StartFight(occupier)) NoteFight(ArenaFight::Revolt, occupier);
}

bool PVPView::StartFight(int64_t opponentId) {
  const Rec<FightInfo> opponent = KnownArmy(opponentId);
  // The screen may have been closed while an army was fetched. It is tested before the payment, so
  // a closed screen costs nothing. The opponent's army must already be known, as it is
  // dereferenced here.
  if (!IsActive() || !PayForFight(*opponent)) return false;
  Hide();
  // The run is given its opponent before the level is entered.
  ThisRun().GoToPvpBattle(*opponent, addRank(OwnArenaCard().power, opponent->Power));
  EnterLevel({.mode = WanFaType::PvpZhanGuo, .levelId = kArenaAttackLevel});
  return true;
}

}  // namespace ember
