// What a piece of equipment is worth in gold: it grows with level and quality, and a sale brings three tenths of it.
#pragma once

namespace ember {

class AllConfigController;
struct PlayerItemData;

// What the smithy asks. A level below 1 counts as 1, and an unknown item as one of the lowest quality.
int OfferPrice(const AllConfigController& tables, int itemId, int level);
// What a sale brings, for the label that promises it and for the service that pays it. 0 for an unknown item.
int SalePrice(const AllConfigController& tables, const PlayerItemData& piece);

}  // namespace ember
