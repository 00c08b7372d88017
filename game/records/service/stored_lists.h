// Looking into stored lists, whose keys need not be unique.
#pragma once

#include <vector>

#include "game/records/service/families.h"

namespace ember {

// All records with this key, in order.
template <class Record>
std::vector<Rec<Record>> AllWith(const std::vector<Rec<Record>>& list, int Record::* key, int value) {
  std::vector<Rec<Record>> found;
  for (const Rec<Record>& record : list) {
    if ((*record).*key == value) found.push_back(record);
  }
  return found;
}

// None when there is no such record.
template <class Record>
Rec<Record> LastWith(const std::vector<Rec<Record>>& list, int Record::* key, int value) {
  const auto found = AllWith(list, key, value);
  return found.empty() ? nullptr : found.back();
}

inline Rec<PlayerOneEventDataServer> OneEvent(const PlayerOneEventInfo& events, int id) {
  return LastWith(events.OneList, &PlayerOneEventDataServer::oneEventId, id);
}

}  // namespace ember
