// What a new day does to the one-event records. The service applies it to the stored ones; a player model that is
// already filled repeats it on its own, so both read it from here.
#pragma once

#include <optional>

#include "game/data/client_records.h"

namespace ember {

struct DailyReset {
  int oneEventId;
  bool clearsText;  // it becomes "0"
  std::optional<int> extend;
};

inline constexpr DailyReset kDailyResets[] = {
    {OneEventEnums::ShouhuModelTongGuo, true}, {OneEventEnums::Xunlianchang, true},
    {OneEventEnums::DeliayTask, true, 0},      {OneEventEnums::WujinPataDate, true},
    {OneEventEnums::PlayerPVPData, false, 10},
};

inline void ApplyDailyReset(int oneEventId, std::string& text, int& extend) {
  for (const DailyReset& reset : kDailyResets) {
    if (reset.oneEventId != oneEventId) continue;
    if (reset.clearsText) text = "0";
    extend = reset.extend.value_or(extend);
  }
}

inline constexpr int kDailyTickets = 6;

// Each also gives the gems of its Shop row.
struct DailyGrant {
  int shopId;
  int tickets;
  int energy;
};
inline constexpr DailyGrant kDailyGrants[] = {{107, 1, 3}, {108, 2, 6}};

}  // namespace ember
