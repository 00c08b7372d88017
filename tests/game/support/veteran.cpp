/*
 * Makes a new role and raises it step by step to a player with everything open, before the hall is
 * shown. Each step changes the stored record, the model or both, and the requests it leaves are
 * answered before the next step begins.
 */
#include "tests/game/support/veteran.h"

#include "game/player/guide_marks.h"
#include "game/player/requests/asking.h"
#include "game/records/service/base_record.h"
#include "game/records/service/record_store.h"
#include "game/records/session.h"
#include "game/screens/lobby/hall/game_hall_manager.h"
#include "game/screens/login/login_screen.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/support/support.h"

namespace ember {
namespace {

void OpenEverything() {
  // Works on a copy, so the changes count only once Set has stored them. TakeWholeBase then brings
  // the same values to the model, which would otherwise keep those of the new player.
  auto base = DataCacheComponent::Get<PlayerBaseInfo>();
  base.PlayerLevel = 60;
  base.Money = base.ExpGoin = 500'000;
  base.Crystal = base.SkillPoint = 50'000;
  base.Energy = 30;
  base.pveMaxLevel = 131;
  base.WujinPataMaxLevel = 203;
  base.WujinShouhuMaxLevel = 303;
  base.BattleMoneyMaxLevel = 415;
  base.BattleSkillMaxLevel = 515;
  base.BattleExpMaxLevel = 615;
  base.BattleEquipMaxLevel = 715;
  DataCacheComponent::Set(base);
  TakeWholeBase(*WholeBase(base));
  for (const int building : {kCampMark, kSmithyMark, kTrainingGroundMark}) AddGuideMark(building);
}

void RaiseArmy() {
  for (const int id : {101, 102, 103, 104}) {
    // The hero is made in the model, raised there, and only then sent, so that the service stores
    // the raised values.
    const auto hero = Player().CreatePlayerHeroData(id, 0, 1, 0, Tables().GetBaseCreatureDataByID(id)->Skill);
    hero->heroLv = 50;
    hero->heroRank = 2;
    hero->upNum = 40;
    Player().AddPlayerHeroDatasServer({hero});
  }
  for (const auto& [id, level] : {std::pair(1001, 7), {2001, 7}, {6001, 7}, {1002, 2}, {2002, 2}, {5004, 2}}) {
    Player().UpDataServerPlayerBuduiDataList({New(PlayerBuduiData{id, level, 200})});
  }
  Records<PlayerSkillData> books;
  for (int id = 101; id <= 110; ++id) books.push_back(New(PlayerSkillData{id, 1}));
  PlayerSkillBookHelper::OnUpdateSkillAsync(books);
  // Asks for the list after the update, so that the model learns of the books too.
  PlayerSkillBookHelper::OnGetSkillListAsync();
}

void FillBag() {
  Records<PlayerItemData> pieces;
  // The three numbers run through their ranges at different speeds, so the pieces differ: i = 16
  // gives 1, 5 and 26. The copy of the first piece below makes the twentieth and the equal pair.
  for (int i = 0; i < 19; ++i) pieces.push_back(Tables().CreateOneEquipByBox(1 + i % 16, 1 + i % 6, 10 + i));
  pieces.push_back(New(*pieces.front()));
  Player().UpDataServerPlayerItemDataList(pieces);
}

}  // namespace

// All is answered before a frame passes, so the hall never sees the new player.
void LogInVeteran() {
  if (!RunUntil([] { return IsScreenShown("EffectPanel"); })) Fail("the game does not start");
  LoginView::CreateRole("老将");
  for (const auto step : {OpenEverything, RaiseArmy, FillBag}) {
    // Answers first the new role and then what the step before has sent; the last step's requests
    // are answered after the loop.
    Session().AnswerAll();
    step();
  }
  Session().AnswerAll();
  if (!RunUntil([] { return GameHallManager::Instance && !IsScreenShown("LoadingPanel"); })) Fail("no hall has come");
  RunFrames(2);
}

}  // namespace ember
