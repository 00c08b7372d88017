// The pieces of the bag that the player has ticked for one sale. A locked piece is never among them.
#pragma once

#include "game/player/player_data_controller.h"

namespace ember {

class BatchSale {
 public:
  bool IsEmpty() const { return fenjieList.empty(); }
  bool Holds(const Rec<PlayerItemData>& piece) const;
  void Flip(const Rec<PlayerItemData>& piece);
  // These pieces, and no others.
  void TickAll(const Records<PlayerItemData>& pieces);
  int Price() const;
  // By quality alone, as the bags outside the vault name it.
  int Estimate() const;
  // The pieces leave the bag at once; the gold comes with the reply.
  void Sell();

 private:
  Records<PlayerItemData> fenjieList;
};

}  // namespace ember
