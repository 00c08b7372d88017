// The start of a level: the run's state, then what the mode puts on the field, the land, and last the card battle.
#include <cmath>

#include "engine/base/number.h"
#include "engine/store/preferences.h"
#include "game/combat/unit/status.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/board.h"
#include "game/level/cards/board_save.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"

namespace ember {
namespace {

using enum MiGongEventType;

constexpr int kToHighestTier = 200;  // added to a troop's base id
// One for each "CastlePos" of the endless field, in their order.
constexpr MiGongEventType kFieldEvents[] = {PowerUpShop,    SkillShop,  SingleRecover, SkillUpShop, MoreTroop, BuyTroop,
                                            JinHuaShenDian, FuHuoGod,   BoxSkill,      ForgetSkill, SpecialPk, MirrorPk,
                                            MoreSkillShop,  AllRecover, TreasureBox,   TreasureBox};

// How the campaign's last floor is fought, by its kind.
int NormalBattleSet(std::string_view floor) {
  // MigongDataInit uses the result as battleWanfa on the last floor: "54" gives 5, and a kind not
  // listed gives 0.
  constexpr std::pair<std::string_view, int> kBattles[] = {{"51", 1}, {"52", 3}, {"53", 4}, {"54", 5}, {"55", 6}};
  for (const auto& [kind, battle] : kBattles) {
    if (kind == floor) return battle;
  }
  return 0;
}

float StrengthOfRaisedDead(const StatusC& hero) {
  // With an Ap of 50 and a dark factor of 10 this is 50 * 2 * 10 / 100 + 1 = 11. The added 1
  // leaves some strength even if the product is 0.
  return hero.totalHData.Ap * 2 * hero.MagicFactor(Elementala::Dark) / 100 + 1;
}

// Soldiers are made where the hero stands, and would hide him until the fight begins. They gather on a spiral.
void GatherAround(const StatusC& hero, MiGongManager& master) {
  // Each soldier is turned 137.5 degrees from the one before, so they do not line up in rows. The
  // square root spaces them evenly over the area: the first stands 0.8 * sqrt(3), about 1.4, from
  // the hero, the seventh 0.8 * sqrt(9) = 2.4.
  constexpr float kFirstBearing = -90, kTurn = 137.5f, kSpacing = 0.8f, kRoomOfHero = 3;
  int placed = 0;
  for (const Ref<StatusC>& unit : master.GetNewestAllys(true)) {
    // The hero is himself among the allies and must keep his place, as the others are placed
    // around it. He does not raise the count, so he leaves no gap in the spiral.
    if (unit.Get() == &hero) continue;
    const Vec3 way = RotationOf({0, kFirstBearing + kTurn * placed, 0}) * kForward;
    master.SitPlace(unit->isfly, unit->Owner(), hero.Position() + way * kSpacing * std::sqrt(kRoomOfHero + placed++));
  }
}

Routine InitCardGameAfterLoad() {
  co_await NextFrame();
  // A frame has passed since the routine began, so the card game is looked up only now, and
  // nothing is restored if there is none.
  if (GameManager::Instance) CardGameSaveLoad::TryRestore();
}

}  // namespace

bool MiGongManager::IsRealTime() {
  const Ref<TempDataSave> run = TempDataSave::Instance;
  // Without a run the answer is no, and the rules are not asked. A campaign floor is in real time
  // only when it is a boss level, even if its mode's rules say otherwise.
  return run && (Rules().isRealTime || (run->wanfa == WanFaType::Normal && run->CheckIsBossLevel()));
}

bool MiGongManager::IsNewCardBattleMode(int mode) {
  return mode == WanFaType::HuanJin || IsDungeonMode(mode) || mode == WanFaType::PvpZhanGuo;
}

void MiGongManager::OnStart() {
  Battle().isPlayerAiMove = Preferences::GetInt(PreferenceKey::kHeroMovesByHimself) == 1;
  skillGroupDictList = Tables().GetSkillGroupDictList();
  monsPoolDict = Tables().GetMonsPollDict();
  // A refusal may come from StartRun itself or from a mode's set-up below it. The steps after the
  // throw are skipped, so neither the clock nor the game is started.
  try {
    StartRun();
  } catch (const RunRefused& refusal) {
    Refuse(refusal.reason);
  }
}

void MiGongManager::StartRun() {
  const Rec<Migong> level = ThisLevel();
  if (!level) throw RunRefused{"暂未开放"};
  // This has to come first: the skills joined below, the battle mode and the set-up all read the
  // run that is filled in here.
  ThisRun().WanfaSetData(level);
  AllSkillDic = Joined(ThisRun().HeroOwnSkillDic, ThisRun().LearnSkillDic);
  MigongDataInit();
  SpawnMigongThings();
  MakeLand();
  // The lists of both sides are refreshed once the set-up has placed its units, so that later
  // calls that ask for no refresh find them.
  GetNewestEnemys(true);
  GetNewestAllys(true);
  ChangeStone(0);  // shows it
  clock.Start();
  Game().DoStart();
  if (IsRealTime()) View().ShowStartSplash();
}

void MiGongManager::MigongDataInit() {
  const TempDataSave& run = ThisRun();
  battleWanfa = run.wanfa;
  // A mode without floors starts with no revivals used and with an empty reward, and keeps the
  // run's own mode as battleWanfa.
  if (!Rules().hasFloors) {
    Preferences::SetInt(PreferenceKey::kRevivalsUsed, 0);
    return mapSpawner->SetMgReward(0, "");
  }
  const Rec<Migong> level = ThisLevel();
  mapSpawner->SetMgReward(level->Exp, level->BoxAndMonsterReward);
  // Floors count from 0, so with 5 entries in the sequence the last floor is number 4.
  isEndLevel = std::ssize(run.huanJinSequenceList) == run.migongFloor + 1;
  // Earlier campaign floors are all fought as battle 1; only the last goes by its kind.
  if (run.wanfa == WanFaType::Normal) battleWanfa = isEndLevel ? NormalBattleSet(run.GetCurHuanJinInfo()) : 1;
}

void MiGongManager::SpawnMigongThings() {
  Board().EnemyGrids->SetActive(PlayMode() == WanFaType::PvpZhanGuo);
  // The rules hold a pointer to one of the SetUp methods below, or null if the mode puts nothing
  // on the field.
  if (const auto setUp = Rules().setUp) (this->*setUp)();
  // A card battle ends the method here, so the routine that watches for the end runs only in real
  // time.
  if (!IsRealTime()) return StartNewCardBattle();
  StartRoutine(WatchForTheEnd());
}

void MiGongManager::StartNewCardBattle() { StartRoutine(InitCardGameAfterLoad()); }

void MiGongManager::SetUpArenaAttack() {
  CreateMap("Arena", false);
  if (Game().RestorePvpFormation()) return;
  LogMessage("PVP 阵容快照还原失败，无法开始 PVP 战斗。");
  // OnStart catches this, which keeps the land and the start of the game from following a failed
  // restore.
  throw RunRefused{"阵容数据无法读取"};
}

void MiGongManager::SetUpTroopOfTheDay() {
  // The hero's point is taken out of the list, so that while others remain no group appears on top
  // of him.
  InitPlayerHeroAndArmy(GetRandTrans(true));
  const Rec<Migong> level = ThisLevel();
  // With a troop id of 12 the group's text begins with "212+", followed by the level's own
  // monsters.
  const std::string group = fmt::format("{}+{}", ThisRun().wanfaTroopId + kToHighestTier, level->BossMonster);
  mapSpawner->SpawnBossMonster(GetAllSpawnTrans(), level->BossMonsterNum, group, true);
  mapSpawner->SpawnPortal(GetRandTrans(false)->Position(), false);
}

void MiGongManager::SetUpBossTrial() { SetUpSingleBoss(ThisLevel()->BossLib, ThisLevel()->BossSkill); }

// Gives the point at which he stands.
Ref<Object> MiGongManager::SetUpSingleBoss(std::string_view boss, std::string_view skills) {
  InitPlayerHeroAndArmy(GetRandTrans(true));
  // Boss and portal share this point. It stays in the list and is returned, so that a campaign
  // floor can put its groups there too.
  const Ref<Object> point = GetRandTrans(false);
  mapSpawner->SpawnSingleBoss(*point, boss, skills, true, true);
  mapSpawner->SpawnPortal(point->Position(), false);
  return point;
}

// All but boss floors are played with cards.
void MiGongManager::SetUpCampaignFloor() {
  if (!IsRealTime()) return;
  const std::vector<std::string>& floor = ThisRun().curHuanJinMonsList;
  // The floor's list is read by position: boss, his skills, the monsters, and the number of their
  // groups. A list that is too short throws at the missing entry.
  const Ref<Object> point = SetUpSingleBoss(floor.at(0), floor.at(1));
  mapSpawner->SpawnBossMonster({point}, ParseInt(floor.at(3)), floor.at(2), true);
}

void MiGongManager::SetUpEndlessField() {
  mapSpawner->isLastSpawnMonster = false;
  CreateMap("Field", true);
  InitPlayerHeroAndArmy(playerBornTrans);
  // The shorter of the two lists decides: with 10 castle points the first ten kinds appear, up to
  // ForgetSkill, and points beyond the list of kinds stay empty.
  for (size_t i = 0; i < std::min(castlePos.size(), std::size(kFieldEvents)); ++i) {
    mapSpawner->SpawnEventOfKind(*castlePos[i], kFieldEvents[i]);
  }
  mapSpawner->SpawnPortal(playerBornTrans->Position(), false);
  // The routine takes the waves by value, so it goes on with its own copy however the run's list
  // changes between its waits.
  StartRoutine(SpawnEndLess(ThisRun().endLessList));
}

void MiGongManager::InitPlayerHeroAndArmy(Ref<Object> bornAt) {
  playerBornTrans = bornAt;
  SpawnPlayerC& factory = *spawnPlayerC;
  // The hero has to be made first, since the raised dead further down need his status for their
  // place and strength.
  factory.SpawnHero(*bornAt, EntourageSkill());
  factory.TroopsClear();
  // Reads back the texts that BianDuiJiSuan wrote after the last floor. If first aid was given,
  // the text of hit points is empty.
  factory.SpawnTroops(ParseRunFormation(ThisRun().heroCurFormations).troops, ParseTroopHps(ThisRun().troopHps));

  const OtherTroops others = ParseOtherTroops(ThisRun().otherTroops);
  for (const auto& [id, count, hps] : others.bought) SpawnBuyTroops(factory.TroopIdToTrue(id), count, hps);
  StatusC& hero = *Battle().playerStatus;
  for (const auto& [id, count, hps] : others.raised) {
    factory.SummonHeiZhiJun(hero, hero.Position(), id, count, StrengthOfRaisedDead(hero), hps);
  }
  // Comes after every troop is made, because it gathers whatever allies are on the field at this
  // moment.
  GatherAround(hero, *this);
  factory.InitPlayerMobileControl();
}

}  // namespace ember
