// A stand-in for the side that answers about other players. It takes the place of game/records/arena.cpp, knows a
// fixed cast and a few rules, and forgets all when the process ends.
#pragma once

#include <any>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/player/player_data_controller.h"
#include "game/records/arena_messages.h"

namespace ember {

// The others, by their ids.
enum PeerCast {
  kWeakNeighbour = 1,
  kStrongNeighbour,     // three heroes, buildings and skills
  kOccupiedNeighbour,   // held by the next
  kNeighboursOccupier,  // weak, with a board of version 2
  kCaptive,             // the player's
  kOwnOccupier,         // weak
  kBoardlessNeighbour,  // whose portrait has no row
};

// Tests may read and change all of it.
struct Peer {
  Rec<PlayerPVPData> own;  // none until his card has arrived
  std::map<int64_t, Rec<PlayerFightData>> armies;
  Records<PlayerPVPData> neighbours;
  Records<CaptiveData> captives;
  Records<PlayerFightReportData> reports;
  Records<HighPlayerData> towerRanking, guardRanking, machineRanking, arenaRanking;
  std::optional<std::string> refusal;  // the message with which the next request is refused
  std::vector<std::any> requests;

  // Those of one kind, in the order of their arrival.
  template <class Request>
  std::vector<Request> Heard() const {
    std::vector<Request> heard;
    for (const std::any& request : requests) {
      if (const Request* ofKind = std::any_cast<Request>(&request)) heard.push_back(*ofKind);
    }
    return heard;
  }
};

// From now on it answers, and the hub shows the arena's button.
Peer& SwitchOnPeer();
// Throws while it is off.
Peer& ThePeer();
// As if the player had joined on an earlier day: the peer has his card, and the model his arena record.
void JoinPeersArena();
// Stores a board for the player that beats the weak ones of the cast, as a drill would.
void GivePlayerABoard();

}  // namespace ember
