/*
 * Answers the arena, report and ranking requests from one Peer, which tests may also edit.
 * SwitchOnPeer empties that state, fills it from kCast and registers a handler for each request
 * type. A handler notes the request, gives way to a pending refusal, and otherwise applies its
 * rule to the shared state. The game's tables must be loaded first, because the armies take their
 * heroes' skills from them.
 */
#include "tests/game/support/peer.h"

#include <algorithm>

#include "engine/base/immortal.h"
#include "engine/object/key_list.h"
#include "engine/time/frame.h"
#include "game/data/list_tools.h"
#include "game/data/text_forms.h"
#include "game/records/service/dispatcher.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"

namespace ember {
namespace {

// The player has no row in kCast. He is 0 in requests and rankings, and -1 where he stands as the
// occupier of a neighbour's city.
constexpr int64_t kPlayer = 0, kPlayerAsOccupier = -1;
constexpr int kUnread = 1, kRead = 2, kUnranked = -1, kPointsOfAWin = 20;

constexpr const char* kWeakBoard = "PVPV3|1+102+2,2+1#60+2+0+0+0+1.4+0+1#502+1|2+1001+1,2+2#20+1+0+0+0+1.3+0+1#551+1";
// Version 2 ends a piece with a bare id (504), where version 3 writes a pair (502+1).
constexpr const char* kOlderBoard = "PVPV2|1+103+2,2+1#60+2+0+0+0+1.4+0+1#504|2+6001+2,1+2#20+1+0+0+0+1.2+0+1#106";
constexpr const char* kStrongBoard =
    "PVPV3|1+118+2,2+1#900000+90000+900+900+90+1.3+0+3#522+2;568+3|2+7209+1,1+6#90000+9000+548+0+0+1.7+0+3#557+1|"
    "2+2201+3,3+9#90000+9000+69+0+0+1.5+0+3#552+3|2+4009+3,1+4#90000+9000+280+0+0+1.6+0+2#115+1;554+1|"
    "4+1+2,3+1#0+0+0+0+0+0+0+3#|4+2+1,2+1#0+0+0+0+0+0+0+2#";
constexpr const char* kOwnBoard =
    "PVPV3|1+101+2,2+1#9000+600+120+100+0+1.1+0+2#501+1|2+1001+1,2+6#900+90+60+0+0+1.3+0+2#551+1|"
    "2+2001+3,2+6#800+100+50+0+0+1.5+0+1#552+1|4+1+2,1+1#0+0+0+0+0+0+0+2#";

struct Member {
  int64_t id;
  const char* name;
  int portrait, power, score;
  std::vector<int> heroes, troops;
  const char* board;
};
// The rows must stand in the order of PeerCast, because CardOf finds them by id - 1: kCaptive is 5
// and reads kCast[4].
const Member kCast[] = {
    {kWeakNeighbour, "柳溪渔父", 4, 800, 960, {102}, {1001}, kWeakBoard},
    {kStrongNeighbour, "镇北大将军", 10, 98000, 2480, {118, 119, 112}, {7009, 2001, 4009}, kStrongBoard},
    {kOccupiedNeighbour, "采莲小娘", 5, 900, 940, {102, 105}, {1001}, kWeakBoard},
    {kNeighboursOccupier, "黑风寨主", 8, 1100, 1020, {103}, {6001}, kOlderBoard},
    {kCaptive, "雪岭阿七", 6, 700, 900, {102}, {1001}, kWeakBoard},
    {kOwnOccupier, "铜皮校尉", 9, 1000, 1040, {102}, {1001}, kWeakBoard},
    {kBoardlessNeighbour, "无名旅人", 999, 0, 1000, {104}, {}, ""},
};
constexpr const char* kOthersRanked[] = {"青石书生", "夜航船", "南山樵", "守灯人", "迟来客"};

// Once set it stays set for the process; ThePeer and the arena button both depend on it.
bool isOn = false;

// Takes ids of the cast only, 1 to 7; neither the player's 0 nor the extra ranked ids from 8 on
// have a row here.
Rec<PlayerPVPBaseData> CardOf(int64_t id) {
  const Member& member = kCast[id - 1];
  return New(PlayerPVPBaseData{id, member.name, member.portrait, 1, member.power, member.score, 1});
}

// A city without an occupier holds an empty record instead of null, so Deep can copy the suzerain
// without asking.
Rec<CaptiveData> Nobody() { return New(CaptiveData{New<PlayerPVPBaseData>()}); }
Rec<CaptiveData> Tributary(int64_t id, int site = 0) { return New(CaptiveData{CardOf(id), 120, 6, site}); }
Rec<PlayerPVPData> CityOf(int64_t id) {
  return New(PlayerPVPData{CardOf(id), id == kOccupiedNeighbour ? Tributary(kNeighboursOccupier) : Nobody()});
}

// Hero levels follow from the power by whole division: 98000 gives 1 + 49 = 50, and 800 gives 1.
Rec<PlayerFightData> ArmyOf(const Member& member) {
  PlayerFightData army{member.id, {}, {}, member.name, member.power, member.score, member.board};
  for (const int id : member.heroes) {
    const std::string& skills = Tables().GetBaseCreatureDataByID(id)->Skill;
    army.heroList.push_back(New(PlayerHeroData{.heroId = id, .heroLv = 1 + member.power / 2000, .skills = skills}));
  }
  for (const int id : member.troops) army.buduiList.push_back(New(PlayerBuduiData{id, 1}));
  return New(army);
}

// Built from the model at each request, so it shows the arena formation as it is now, which must
// exist. A hero id of 0 is an empty place and is skipped, and the board is added only when a
// snapshot has been made.
Rec<PlayerFightData> OwnArmy(const PlayerPVPBaseData& card) {
  PlayerFightData army{kPlayer, {}, {}, card.nickName, card.power, card.rank};
  auto& formations = Player().GetFormationDatasDict();
  for (const int id : ParseFormation(formations.at(kArenaFormation)->formation).heroes) {
    if (id != 0) army.heroList.push_back(Player().GetPlayerHeroDataByID(id));
  }
  if (const auto* board = formations.Find(kArenaSnapshot)) army.formation3 = (*board)->formation;
  return New(army);
}

// The last one is not ranked.
Records<HighPlayerData> DozenEntries(int best, int step, bool carriesArmies) {
  Records<HighPlayerData> entries;
  for (int i = 0; i < 12; ++i) {
    const bool isCast = i < std::ssize(kCast);
    // The first seven are the cast under their own ids. The other five get ids 8 to 12 and
    // portraits 1 to 5, and have no army in the peer, so a look at them is refused. The score
    // falls evenly: 3600 with step 300 ends at 300.
    entries.push_back(New(HighPlayerData{
        .playerName = isCast ? kCast[i].name : kOthersRanked[i - std::size(kCast)],
        .portraitId = isCast ? kCast[i].portrait : i - 6,
        .levels = best - i * step,
        .rankLv = i < 11 ? i + 1 : kUnranked,
        .playerId = i + 1,
        .playerformation = carriesArmies ? fmt::format("{}|{}|0|1201|2001|6001#501|106|113", 101 + i, 115 - i)
                                         : std::to_string(isCast ? kCast[i].power : 500)}));
  }
  return entries;
}

// Keeps one entry for each player, the newest, even if its score is lower. The rank is first set
// to 0, which is just something other than kUnranked, so that the entry takes part in the count.
// Unranked entries keep -1 and use up no place. For example, 3400 sent to the tower ranking lands
// between 3600 and 3300 as second, and 3300 becomes third.
void Enter(Records<HighPlayerData>& ranking, const HighPlayerData& entry) {
  std::erase_if(ranking, [&](const auto& old) { return old->playerId == entry.playerId; });
  ranking.push_back(New(entry));
  ranking.back()->rankLv = 0;
  ranking = SortedBy(ranking, [](const HighPlayerData& each) { return -each.levels; });
  int place = 0;
  for (const Rec<HighPlayerData>& each : ranking) {
    if (each->rankLv != kUnranked) each->rankLv = ++place;
  }
}

// The time, now less the age, is also what AnswerReports knows a report by, so reports that must
// be told apart need different ages.
void AddReport(Peer& peer, std::string title, std::string text, Rec<PlayerPVPData> other, int age, int state) {
  peer.reports.push_back(New(PlayerFightReportData{title, text, other, Player().NowServerTime() - age, state}));
}

// What the client is given is its own.
template <class Record>
Records<Record> Copies(Records<Record> records) {
  // The list came by value, so putting new records into it leaves the peer's own list as it was.
  for (Rec<Record>& record : records) record = New(*record);
  return records;
}

// Copies the card and the occupier's record too. With a plain copy of the city, the points that
// Settle adds to the peer's card would show at once in what the client already holds.
Rec<PlayerPVPData> Deep(const PlayerPVPData& city) {
  return New(PlayerPVPData{New(*city.playerPVPInfo), New(*city.suzerain), city.saveFormation});
}

// The first card finds the city held by kOwnOccupier. Later cards keep the occupier of the moment,
// so a city freed by a revolt stays free when the formation is saved again.
void TakeCard(Peer& peer, const PlayerPVPBaseData& card, int saveFormation) {
  peer.own = New(PlayerPVPData{New(card), peer.own ? peer.own->suzerain : Tributary(kOwnOccupier), saveFormation});
}

// Each fight leaves an unread report, but only a win changes anything else, and a win needs the
// player's card to be here. A revolt frees his city; an attack moves the loser from the neighbours
// to the captives; an attack on an occupier puts the player in that one's place.
void Settle(Peer& peer, const C2G_SetPvpFightReslut& result) {
  const bool isWon = result.winResult == 1;
  const Rec<PlayerPVPBaseData> other = CardOf(result.fightUserId);
  AddReport(peer, isWon ? "进攻得胜" : "进攻失利", fmt::format("你与{}交战了一场。", other->nickName),
            CityOf(other->userId), 0, kUnread);
  if (!isWon) return;
  peer.own->playerPVPInfo->rank += kPointsOfAWin;
  if (result.fightType == ArenaFight::Revolt) peer.own->suzerain = Nobody();
  if (result.fightType == ArenaFight::Attack) {
    peer.captives.push_back(Tributary(other->userId, result.posId));
    std::erase_if(peer.neighbours, [&](const auto& city) { return city->playerPVPInfo->userId == other->userId; });
  }
  for (const Rec<PlayerPVPData>& city : peer.neighbours) {
    // The city is found by chengzhuId and not by fightUserId. With chengzhuId 3, neighbour 3
    // passes to the player. His card is copied after the points were added, so it shows the new
    // score, and the copy can take the id -1 without touching his own.
    if (result.fightType != ArenaFight::AttackOnOccupier || city->playerPVPInfo->userId != result.chengzhuId) continue;
    city->suzerain = New(CaptiveData{New(*peer.own->playerPVPInfo)});
    city->suzerain->playerPVPInfo->userId = kPlayerAsOccupier;
  }
}

template <class T>
void Answer(std::function<void(const T&, typename T::Reply&)> rule) {
  // Handlers are replaced, not added, so switching on twice does not answer twice. The request is
  // kept before the refusal is looked at, so Heard also returns refused ones. The exchange empties
  // the refusal, so it meets one request only.
  MessageDispatcherComponent::ReplaceHandlers<T>([rule](const T& request, typename T::Reply& reply) {
    static std::string message;  // a refusal only points to it
    ThePeer().requests.emplace_back(request);
    if (const auto refusal = std::exchange(ThePeer().refusal, {})) {
      Refuse({ErrorCode::ERR_DBException, message = *refusal});
    }
    rule(request, reply);
  });
}

template <class List, class Upload>
void AnswerRanking(Records<HighPlayerData>& ranking) {
  Answer<List>([&](auto&, auto& reply) {
    reply.highPlayerList = Copies(ranking);
    // Only some of these replies have a field for the player's own place. The sum picks out his
    // rank, since Enter leaves him at most one entry, and adds nothing when he is not in the list.
    if constexpr (requires { reply.selfPaiMing; }) {
      for (const auto& entry : ranking) reply.selfPaiMing += entry->playerId == kPlayer ? entry->rankLv : 0;
    }
  });
  Answer<Upload>([&](auto& request, auto&) { Enter(ranking, *request.playerHighData); });
}

// The handlers keep a reference to the peer, which is possible because it is never destroyed and
// is reset in place.
void AnswerArena(Peer& peer) {
  Answer<C2G_GetSelfPvpInfo>([&](auto&, auto& reply) {
    // Refuse does not return, so the lines below may rely on the card. It is missing until a
    // C2G_SetPlayerPvpFormation or JoinPeersArena brings one.
    if (!peer.own) Refuse({ErrorCode::ERR_HaveNotPVPData, ""});
    reply.playerPvpInfo = Deep(*peer.own);
    reply.captiveList = Copies(peer.captives);
    for (const Rec<PlayerPVPData>& city : peer.neighbours) reply.neighborList.push_back(Deep(*city));
  });
  Answer<C2G_SetPlayerPvpFormation>(
      [&](auto& sent, auto&) { TakeCard(peer, *sent.playerPvpInfo, sent.saveFormation); });
  Answer<C2G_GetCaptiveInfo>([&](auto&, auto& reply) { reply.captiveList = Copies(peer.captives); });
  // A released captive just leaves the list; he does not come back among the neighbours.
  Answer<C2G_SheMianFulo>([&](auto& request, auto&) {
    std::erase_if(peer.captives,
                  [&](auto& captive) { return captive->playerPVPInfo->userId == request.shemianUserId; });
  });
  Answer<C2G_GetPlayerFightInfo>([&](auto& request, auto& reply) {
    const int64_t id = request.userId;
    // Asked before the lookup, because operator[] on the map would add an empty army for an
    // unknown id.
    if (id != kPlayer && !peer.armies.contains(id)) Refuse({ErrorCode::ERR_DBException, "找不到这位玩家"});
    reply.playerData = id == kPlayer ? OwnArmy(*peer.own->playerPVPInfo) : peer.armies[id];
    // An occupied city is shown with two armies, the owner's and that of the one who holds it.
    if (id == kOccupiedNeighbour) reply.zLZPlayerData = peer.armies[kNeighboursOccupier];
  });
  Answer<C2G_SetPvpFightReslut>([&](auto& result, auto& reply) {
    Settle(peer, result);
    reply.winResult = result.winResult;
  });
}

void AnswerReports(Peer& peer) {
  const auto isLike = [](const Rec<PlayerFightReportData>& sent) {
    return [sent](const auto& kept) { return kept->createtime == sent->createtime; };
  };
  Answer<C2G_GetFightReportList>([&](auto&, auto& reply) { reply.fightReportList = Copies(peer.reports); });
  // isLike is captured by value: it is a local of AnswerReports, and the handlers outlive that
  // call.
  Answer<C2G_UpdateFightReport>([&peer, isLike](auto& request, auto&) {
    std::ranges::replace_if(peer.reports, isLike(request.fightReport), New(*request.fightReport));
  });
  Answer<C2G_DelFightReport>(
      [&peer, isLike](auto& request, auto&) { std::erase_if(peer.reports, isLike(request.fightReport)); });
}

// The hub hides it at every show.
const FrameWork kArenaButton(Phase::LateSteps, [] {
  // Nothing happens while the peer is off or before MainPanel has first been opened.
  if (const Ref<Object> hub = isOn ? ScreenNamed("MainPanel") : nullptr) {
    hub->Get<KeyList>()->Find("jingjichangBtn")->SetActive(true);
  }
});

}  // namespace

Peer& ThePeer() {
  if (!isOn) Fail("the peer is not switched on");
  return Immortal<Peer>();
}

Peer& SwitchOnPeer() {
  // Must come first, because ThePeer fails while this is false.
  isOn = true;
  // Assigns to the one lasting Peer instead of making another, so references held by handlers stay
  // good and a second call starts afresh.
  Peer& peer = ThePeer() = {};
  for (const Member& member : kCast) peer.armies[member.id] = ArmyOf(member);
  // The other three of the cast have armies but no city in this list: they appear as an occupier
  // or as the captive.
  for (const int id : {kWeakNeighbour, kStrongNeighbour, kOccupiedNeighbour, kBoardlessNeighbour}) {
    peer.neighbours.push_back(CityOf(id));
  }
  peer.captives = {Tributary(kCaptive, 6)};
  AddReport(peer, "守城得胜", "柳溪渔父前来攻城，被你的守军击退。", CityOf(kWeakNeighbour), 7200, kRead);
  AddReport(peer, "城池失守", "铜皮校尉攻破城门，占领了你的城池。", CityOf(kOwnOccupier), 3600, kUnread);
  AddReport(peer, "赛季告示", "新的一周开始了。", New(PlayerPVPData{New<PlayerPVPBaseData>(), Nobody()}), 90000, kRead);
  peer.towerRanking = DozenEntries(3600, 300, true);
  peer.guardRanking = DozenEntries(4000, 300, true);
  peer.machineRanking = DozenEntries(42000, 3100, false);
  peer.arenaRanking = DozenEntries(1300, 40, false);

  AnswerArena(peer);
  AnswerReports(peer);
  AnswerRanking<C2G_GetWujinptaList, C2G_UpWujinptaData>(peer.towerRanking);
  AnswerRanking<C2G_GetHighPlayerList, C2G_UpHighPlayerData>(peer.guardRanking);
  AnswerRanking<C2G_GetJiXieHighPlayerList, C2G_UpJiXieHighPlayerData>(peer.machineRanking);
  AnswerRanking<C2G_GetPVPHighPlayerList, C2G_UpPVPHighPlayerData>(peer.arenaRanking);
  return peer;
}

void JoinPeersArena() {
  // The card has to be there before the last line asks for the arena record, or the answer would
  // be ERR_HaveNotPVPData. Finish also waits for the formation sent in between.
  TakeCard(ThePeer(), *Player().CrateNewPlayerPvpData()->playerPVPInfo, 0);
  Player().AddPlayerFormationDataServer({Player().GetFormationDatasDict().at(kArenaFormation)});
  Finish(PlayerPvpHelper::OnGetSelfPvpInfoAsync(false));
}

void GivePlayerABoard() {
  // The model gets the board first, since the next line sends the service what the model holds.
  Player().CreateFormationData(kArenaSnapshot, kOwnBoard);
  Player().AddPlayerFormationDataServer({Player().GetFormationDatasDict().at(kArenaSnapshot)});
  FinishRequests();
}

}  // namespace ember
