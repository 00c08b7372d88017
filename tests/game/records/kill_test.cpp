// A player who does nothing but paid actions is killed at random moments. Each action changes several families in
// several requests, and by amounts that cancel out: so a few sums over the stored families change only when an action
// is half done.
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <limits>
#include <thread>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/store/json.h"
#include "game/core/preference_keys.h"
#include "game/data/prices.h"
#include "game/screens/login/login_flow.h"
#include "game/screens/recruit/draw_rules.h"
#include "game/screens/vault/trading.h"
#include "tests/game/records/service_fixture.h"
#include "tests/game/support/tables.h"

namespace ember {
namespace {

constexpr int kHero = 101;
constexpr int kRerolledId = 1, kWornId = 2, kWonId = 3, kBoughtId = 4;
constexpr int kGoldOfAReroll = 1000, kGemsOfAReroll = 100;
constexpr int kGoldOfAnOffer = 30, kGemsOfADrawnCard = 160;
constexpr int kDrawnTier = 2;  // kTroop is of another
constexpr int kTroop = 1001;
constexpr int kCardsOfAWin = 3;  // two from the level's reward, one found on the way

// What the parent sees of the child, also after its death.
struct Progress {
  std::atomic<bool> isPlaying;
  std::atomic<bool> hasActed;
  std::atomic<bool> isInAction;  // from its first request to the end of its commit
};

Rec<PlayerItemData> InBag(int id) { return LastWith(Player().ReturePlayerItemList(), &PlayerItemData::itemid, id); }

// The piece's attributes count its re-rolls.
Task<> Reroll() {
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::EquipFix, 1009, 0)) co_return;
  const auto piece = InBag(kRerolledId);
  const std::string old = std::exchange(piece->addInfo, std::to_string(ParseInt(piece->addInfo) + 1));
  Player().UpDataServerPlayerItemDataOne(piece, old);
}

Task<> RaiseOrResetHero() {
  const auto hero = Player().GetPlayerHeroDataByID(kHero);
  const bool resets = hero->heroLv == Player().GetHeroMaxlevel();
  if (!co_await PlayerBaseHelper::OnUpdateExpGoinAsync(resets ? -1 : 1, hero) || !resets) co_return;
  hero->heroLv = 1;
  Player().AddPlayerHeroDatasServer({hero});
}

Task<> WearOrTakeOff() {
  const auto hero = Player().GetPlayerHeroDataByID(kHero);
  if (const auto piece = InBag(kWornId)) {
    Player().DeleteChangPlayerItemData(false, {hero->equipList.emplace_back(piece)});
  } else {
    Player().UpDataServerPlayerItemDataList(std::exchange(hero->equipList, {}));
  }
  Player().AddPlayerHeroDatasServer({hero});
  co_return;
}

// As the result screen does it, nothing is awaited. The kill counter and the won piece's attributes count the wins.
Task<> WinLevel() {
  PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::PveTonguan, 11, 0);
  const int wins = Player().GetFindOneEventData(OneEventEnums::killRewnuData)->Extend + 1;
  Player().CreateOneEvent(OneEventEnums::killRewnuData, wins, "0");
  Player().DeleteChangPlayerItemData(false, {InBag(kWonId)});
  Player().UpDataServerPlayerItemDataList({New(PlayerItemData{.itemid = kWonId, .addInfo = std::to_string(wins)})});
  const auto troop = Player().GeBuduiDataById(kTroop);
  ++troop->buduiNum;
  Player().UpDataServerPlayerBuduiDataList({troop});
  co_return;
}

Task<> Draw() {
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::ChouTroop, kDrawnTier, kInGems)) co_return;
  DrawTroops(kDrawnTier, true);
}

// The trading area's save counts the purchases: the earlier ones in the time at which a box was ready, long ago, and
// the last by its sold mark.
int Purchases() {
  JiaoyiSaveData save;
  ReadLenientJson(Preferences::GetText(PreferenceKey::kTradingArea), save);
  return static_cast<int>(save.boxEndTicks->at(0)) + save.goods.at(0).sold;
}

void PutUpOffer(int purchases) {
  const ShopGoodsSave offer{.itemId = kBoughtId, .level = 1, .startLevel = (purchases + 1) % 2};
  Preferences::SetText(PreferenceKey::kTradingArea,
                       WriteJson(JiaoyiSaveData{.refreshEndTicks = std::numeric_limits<int64_t>::max(),
                                                .boxEndTicks = {{purchases, 0, 0}},
                                                .goods = {offer}}));
}

// The piece takes the place of the one bought before, and has a star after an odd purchase.
Task<> BuyOffer() {
  Player().DeleteChangPlayerItemData(false, {InBag(kBoughtId)});
  PutUpOffer(Purchases());
  Trading trading;
  trading.Load();
  trading.TryBuyShopGoods(0);
  co_return;
}

[[noreturn]] void PlayUntilKilled(Progress& progress, bool holdsBack) {
  Finish(LoginHelper::OnLoginAsync());
  if (!holdsBack) Preferences::HoldCommitsWhile({});
  for (progress.isPlaying = true;;) {
    progress.isInAction = true;
    std::array{&Reroll, &RaiseOrResetHero, &WearOrTakeOff, &WinLevel, &Draw, &BuyOffer}.at(RandomInt(0, 6))();
    FinishRequests();
    progress.isInAction = false;
    progress.hasActed = true;
  }
}

struct Holdings {
  int rerolls, wins, purchases, otherCards;
  std::array<int64_t, 8> sums;  // gold, hero experience, pieces, energy, won pieces, cards, gems, bought pieces
};

// As a restart finds them. Throws for a damaged family.
Holdings ReadHoldings() {
  const AtExit close(&Preferences::Close);
  std::apply([](auto... family) { (Stored<decltype(family)>(), ...); }, AllFamilies());
  const auto base = Stored<PlayerBaseInfo>();
  const auto bag = Stored<PlayerItemInfo>().ItemList;
  const auto hero = Stored<PlayerHeroInfo>().HeroList.at(0);
  const auto countOn = [&](int id) {
    const auto piece = LastWith(bag, &PlayerItemData::itemid, id);
    return piece ? ParseInt(piece->addInfo) : -1;
  };
  const int rerolls = countOn(kRerolledId);
  const int wins = StoredEvent(OneEventEnums::killRewnuData)->extend;
  const int cards = LastWith(Stored<PlayerBuduiInfo>().BuduiList, &PlayerBuduiData::buduiId, kTroop)->buduiNum;
  const int purchases = Purchases();
  const auto bought = LastWith(bag, &PlayerItemData::itemid, kBoughtId);
  int otherCards = 0;
  for (const auto& troop : Stored<PlayerBuduiInfo>().BuduiList) {
    if (troop->buduiId != kTroop) otherCards += 1 + troop->buduiNum;
  }
  int64_t experience = base.ExpGoin;
  for (int level = 1; level < hero->heroLv; ++level) experience += Tables().GetExpLv(level)->Exp;
  return {rerolls,
          wins,
          purchases,
          otherCards,
          {base.Money + kGoldOfAReroll * rerolls + kGoldOfAnOffer * purchases, experience,
           std::ssize(bag) + std::ssize(hero->equipList), base.Energy + wins, countOn(kWonId) - wins,
           cards - kCardsOfAWin * wins, base.Crystal + kGemsOfAReroll * rerolls + kGemsOfADrawnCard * otherCards,
           bought ? bought->startlevel - purchases % 2 : -1}};
}

bool LivesUntil(pid_t child, const std::atomic<bool>& reached) {
  for (; !reached; usleep(200)) {
    if (waitpid(child, nullptr, WNOHANG) != 0) return false;
  }
  return true;
}

class Killed : public testing::Test {
 protected:
  void SetUp() override {
    LoadTables();
    Tables().TakeTable("Item", R"([{"ID":1}, {"ID":2}, {"ID":3}, {"ID":4, "Type":1}])");
    UseTable("Migong", R"([{"MiGongID":11,"NextLevel":12,"BossReward":"4:1001:2#4:1001:2#0"}])");
    UseTable("PlayerEXP", "[]");  // the hero's highest level stays within his means
    ASSERT_TRUE(RunInOwnProcess([] {
      LogInNewPlayer();
      GivePlayer("1:12:1000000000|1:11:1000000000|1:17:1000000|1:13:1000000");
      Player().CreateOneEvent(OneEventEnums::killRewnuData, 0, "0");
      PutUpOffer(0);
      Finish(PlayerItemHelper::OnUpdateItemListAsync(
          {New(PlayerItemData{.itemid = kRerolledId, .addInfo = "0"}), New(PlayerItemData{.itemid = kWornId}),
           New(PlayerItemData{.itemid = kBoughtId}), New(PlayerItemData{.itemid = kWonId, .addInfo = "0"})}));
    }));
    first = last = ReadHoldings();
  }
  ~Killed() override { munmap(progress_, sizeof(Progress)); }

  void PlayAndKill(bool holdsBack) {
    new (progress_) Progress{};
    const int seed = RandomInt(1, 1 << 30);
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) {
      SeedRandom(seed);
      Guarded("playing", [&] { PlayUntilKilled(*progress_, holdsBack); });
      _exit(1);
    }
    ASSERT_TRUE(LivesUntil(child, progress_->isPlaying));
    // The kill falls somewhere in the next few actions, however slow the machine is.
    const auto start = std::chrono::steady_clock::now();
    ASSERT_TRUE(LivesUntil(child, progress_->hasActed));
    std::this_thread::sleep_for((std::chrono::steady_clock::now() - start) * RandomInt(0, 400) / 100);
    kill(child, SIGKILL);
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL);
    killsInAction += progress_->isInAction;
    last = ReadHoldings();
  }

  Holdings first{}, last{};
  int killsInAction = 0;

 private:
  Progress* progress_ = static_cast<Progress*>(
      mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
};

TEST_F(Killed, NoActionIsHalfDone) {
  const int wanted = IsLongRun() ? 200 : 30;
  int kills = 0;
  // What chance has not shown yet gets more kills.
  const auto hasShownAll = [&] {
    return killsInAction >= wanted / 2 && last.rerolls > 0 && last.wins > 0 && last.purchases > 0 &&
           last.otherCards > first.otherCards;
  };
  for (; (kills < wanted || !hasShownAll()) && kills < 10 * wanted; ++kills) {
    ASSERT_NO_FATAL_FAILURE(PlayAndKill(true));
    ASSERT_EQ(last.sums, first.sums) << "after kill " << kills + 1;
  }
  fmt::print("{} kills, {} of them inside an action, {} re-rolls and {} wins stored\n", kills, killsInAction,
             last.rerolls, last.wins);
  EXPECT_TRUE(hasShownAll());
}

TEST_F(Killed, WithoutTheHoldBackSomeAre) {
  for (int kills = 0; kills < 200 && last.sums == first.sums; ++kills) ASSERT_NO_FATAL_FAILURE(PlayAndKill(false));
  EXPECT_NE(last.sums, first.sums);
}

}  // namespace
}  // namespace ember
