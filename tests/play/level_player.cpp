/*
 * Decides and makes the moves of an automatic player in a running level. Step counts frames and
 * now and then calls Move, which tries one kind of move after another until one answers that it
 * was made. Cards, offers and wares share one judgement: BestPlacing finds the best cell for a
 * card, and Ranked sorts the cards by it according to the play style. The state of the level is
 * read anew from the game at each move, so the player itself keeps just its style and a frame
 * counter. PhaseName condenses that state into one word, on which both Move and the callers of
 * PlayUntil rely.
 */
#include "tests/play/level_player.h"

#include <algorithm>

#include "engine/object/key_list.h"
#include "engine/ui/button.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/event_panel.h"
#include "game/hud/hud_parts.h"
#include "game/hud/migong_ui.h"
#include "game/hud/shop_ui.h"
#include "game/hud/stratagem_choose_panel.h"
#include "game/hud/turn_card_ui.h"
#include "game/level/cards/board.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/play_card.h"
#include "game/level/level_parts.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "tests/game/support/started_game.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using CardItems = std::vector<Ref<CardItem>>;

constexpr int kFramesBetweenMoves = 20;
constexpr int kShootsFromAfarAbove = 500;
constexpr int kFullSquad = 100;

bool IsShown(Ref<Component> widget) { return widget && widget->Owner().IsActiveInScene(); }

// Answers false without clicking when the button is missing, hidden or unusable, so that callers
// can go on to their next choice.
bool Press(Ref<Button> button) {
  if (!IsShown(button) || !button->IsUsable()) return false;
  button->Click();
  return true;
}

// What a card is worth to the keen player on a cell that takes it.

int CountBeside(Ref<MyGrid> cell, bool (*counts)(const MyGrid&)) {
  return std::ranges::count_if(Board().GetGroundCells4(cell), [&](Ref<MyGrid> own) { return counts(*own); });
}

bool Shoots(int creatureId) { return Tables().GetBaseCreatureDataByID(creatureId)->Range > kShootsFromAfarAbove; }

int WorthOfPlace(int creatureId, Ref<MyGrid> cell) {
  const bool shoots = Shoots(creatureId);
  // Places are measured from column 2 and row 2. A shooter at 0,2 gets 4 * 2 - 0 = 8 and at 4,2
  // gets -8; another troop at 4,3 gets 4 * 2 - 1 = 7. Each building beside the cell adds 3.
  const int front = static_cast<int>(cell->index.x) - 2, aside = std::abs(static_cast<int>(cell->index.y) - 2);
  return 4 * (shoots ? -front : front) - aside +
         3 * CountBeside(cell, [](const MyGrid& own) { return !!own.building; });
}

int WorthOf(Card card, Ref<MyGrid> cell) {
  // The cap at 20 keeps a big squad from lifting magic above 65 or the default kinds above 55, so
  // joining a troop at 100 stays ahead.
  const int units = std::min<int>(std::ssize(cell->Units), 20);
  switch (card.type) {
    case CardType::Hero:
    case CardType::Troop: return cell->HoldsTroop() ? 100 : 70 + WorthOfPlace(card.id, cell);
    case CardType::Building:
      // A building on a built cell is worth 55. A new one needs three neighbours with units to
      // beat that: 25 + 12 * 3 = 61, while two give 49.
      return cell->building ? 55 : 25 + 12 * CountBeside(cell, [](const MyGrid& own) { return own.HoldsUnits(); });
    case CardType::Magic: return 45 + units;
    default: return 35 + (cell->CardType == CardType::Hero ? 15 : units);
  }
}

// The one that the devoted player feeds. Any squad will do while none shoots.
bool IsFavourite(const MyGrid& cell) {
  // The bonus of 100 puts shooters first: 3 of them rank 103 and beat 60 others. Squads of equal
  // rank are all favourites, since only a higher rank rules a cell out.
  const auto rank = [](const MyGrid& own) {
    return own.HoldsTroop() ? std::ssize(own.Units) + (Shoots(own.Units[0]->characterId) ? kFullSquad : 0) : 0;
  };
  return cell.HoldsTroop() && std::ranges::none_of(Board().GetActiveGrids(),
                                                   [&](const Ref<MyGrid>& other) { return rank(*other) > rank(cell); });
}

int WorthOf(Card card, Ref<MyGrid> cell, PlayStyle style) {
  if (style == PlayStyle::Plain) return 1;  // to him all cells are alike, so the first stays the best
  // The bonus lifts even magic on the favourite, at least 45 + 100 = 145, above joining another
  // squad at 100.
  return WorthOf(card, cell) + (style == PlayStyle::Devoted && IsFavourite(*cell) ? 100 : 0);
}

struct Placing {
  Ref<CardItem> item;
  Ref<MyGrid> cell;  // none when no cell takes it
  int worth = 0;
};

Placing BestPlacing(Ref<CardItem> item, PlayStyle style) {
  Placing best{item};
  // Without a cell the troop keeps worth 0, which makes PlayOrSellACard sell it and GoShopping
  // pass it by.
  if (style == PlayStyle::Lone && CardOf(*item).type == CardType::Troop) return best;
  for (const Ref<MyGrid>& cell : Board().GetActiveGrids()) {
    if (!CanPlayCard(CardOf(*item), *cell)) continue;
    const int worth = WorthOf(CardOf(*item), cell, style);
    // A cell must beat 0 to be chosen at all, and among equal cells the first one stays.
    if (worth > best.worth) best = {item, cell, worth};
  }
  return best;
}

// The best first. The plain player keeps their order.
std::vector<Placing> Ranked(const CardItems& items, PlayStyle style) {
  std::vector<Placing> placings;
  for (const Ref<CardItem>& item : items) placings.push_back(BestPlacing(item, style));
  // Stable, so that cards of equal worth keep their order. Those without a cell have worth 0 and
  // come behind the ones that can be placed.
  if (style != PlayStyle::Plain) std::ranges::stable_sort(placings, std::greater(), &Placing::worth);
  return placings;
}

// Each of these answers whether it had a move.

bool PlayOrSellACard(PlayStyle style) {
  if (!IsShown(Hud().battleCardUI)) return false;
  // any_of stops at the first card that was played or sold, so one call makes at most one move.
  // Cards without a cell are sold only while the cart is open.
  return std::ranges::any_of(Ranked(Hand().Cards(), style), [](const Placing& placing) {
    return placing.cell ? PlayFromHand(*placing.item, *placing.cell) : IsCartOpen() && SellFromHand(*placing.item);
  });
}

bool TakeAnOffer(Ref<TurnCardUI> offer, PlayStyle style) {
  if (!IsShown(offer) || offer->Cards().empty()) return false;
  if (!offer->IsEventCardSelection() && offer->CurSelectCardItem) return true;  // it is on its way to the hand
  // Ranked also keeps cards that fit nowhere, so a shown offer with cards always yields a choice.
  Ranked(offer->Cards(), style).front().item->Select();
  return true;
}

bool GoShopping(PlayStyle style) {
  const Ref<ShopUi> shop = Hud().shopUi;
  if (!IsShown(shop) || Game().PhaseOf<ShopPhase>().CompleteBuy) return false;
  // The plain player gets an empty list and leaves at once. The others buy one ware a call, so the
  // next one is judged by the board as it is then; they leave when nothing suitable can be paid.
  for (const Placing& ware : Ranked(style == PlayStyle::Plain ? CardItems() : shop->Cards(), style)) {
    if (!ware.cell || !ThisRun().CanPay(ware.item->price)) continue;
    ware.item->Buy();
    return true;
  }
  shop->ExitShop();
  return true;
}

bool DecideEvent() {
  const Ref<EventPanel> panel = Hud().eventPanel;
  if (!IsShown(panel)) return false;
  for (const Ref<SelectUi>& row : panel->SelectUis) {
    if (!panel->isSelecting && row->choice) panel->ChooseEvent(row, row->choice);
  }
  // An open panel counts as a move even if nothing was chosen, which holds back the other moves
  // until it closes.
  return true;
}

bool ChoosePool() {
  const Ref<StratagemChoosePanel> panel = Hud().stratagemChoosePanel;
  return IsShown(panel) && Press(panel->Content->GetBelow<Button>());
}

// A story is turned page by page, and a follower is welcomed.
bool ReadOn() {
  const auto presses = [](std::string_view screen, std::string_view key) {
    const Ref<Object> root = ScreenNamed(screen);
    return root && Press(root->Get<KeyList>()->Find<Button>(key));
  };
  const Ref<Object> run = ScreenNamed("GameFightPanel");
  const Ref<Object> follower = run ? run->Get<KeyList>()->Find("GetSuicongPart") : nullptr;
  return presses("PlayerGuidePanel", "juqingClese_Button") || (follower && Press(follower->GetBelow<Button>()));
}

}  // namespace

std::string_view PhaseName() {
  // The names are picked by the number of the phase, so their order must follow that of GamePhase.
  constexpr std::string_view kNames[] = {"card", "battle", "reward", "expand", "shop", "event", "plan"};
  // This comes first because the later questions need a level that is there and loaded.
  if (!GameManager::Instance || IsScreenShown("LoadingPanel")) return "";
  if (Master().HasEnded()) return "end";
  if (MiGongManager::IsRealTime()) return "battle";
  return Game().IsInPhase(Game().currentPhaseType) ? kNames[static_cast<int>(Game().currentPhaseType)] : "";
}

bool WalkTheFloor() {
  if (!Game().IsHuanJinMapVisible()) return false;
  HuanJinMap& map = *Game().huanJinMap;
  if (map.IsEncounterOpen()) {
    map.ConfirmEnterEnemyBattle();
    return true;
  }
  std::optional<int> stop;
  // The order is a priority: an enemy is sought only when no reward, event or shop is found, and
  // the end cell only when no enemy is either.
  for (const GridType kind : {GridType::Reward, GridType::Event, GridType::Shop, GridType::Enemy}) {
    if (!stop) stop = map.NearestGrid(kind);
  }
  map.TryMovePlayerToGrid(stop.value_or(map.CurrentFloor().EndCell()));
  return true;
}

void LevelPlayer::Move() const {
  // ReadOn stands before the real-time check, so stories and followers are still answered during a
  // real-time field, where no other move is made.
  if (PhaseName().empty() || HasLevelEnded() || ReadOn() || MiGongManager::IsRealTime()) return;
  if (TakeAnOffer(Hud().EventCardUi, style_) || DecideEvent() || ChoosePool()) return;
  if (TakeAnOffer(Hud().turnCardUI, style_) || GoShopping(style_) || WalkTheFloor()) return;
  if (!Game().IsInPhase(GamePhase::CardUsage) || Game().skillGroupManager->IsCardOnItsWay()) return;
  // The fight is started only when no card could be played or sold, and the event ended only when
  // that button could not be pressed.
  if (!PlayOrSellACard(style_) && !Press(Hud().StartBattle_Huanjin)) Press(Hud().EndEvent_Huanjin);
}

void LevelPlayer::Step() {
  // The first move comes with the 20th call, then one with each further 20.
  if (++framesToMove_ < kFramesBetweenMoves) return;
  framesToMove_ = 0;
  Move();
}

void LevelPlayer::PlayUntil(const std::function<bool()>& condition, float mostSeconds) {
  // The condition is asked before the first step, so no frame passes if it already holds. Time is
  // counted in frames, not by a real clock.
  for (int frames = 0; !condition(); ++frames) {
    if (frames * kFrameSeconds > mostSeconds) Fail("after {} s the phase is \"{}\"", mostSeconds, PhaseName());
    Step();
    PlayFrames();
  }
}

}  // namespace ember
