// What a new day does to the one-event records. The service applies it to the stored ones; a player model that is
// already filled repeats it on its own, so both read it from here.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/number.h"
#include "game/data/model_records.h"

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

inline constexpr int kDailyTickets = 6;

struct NewDay {
  void Reset(int oneEventId, std::string& text, int& extend) const {
    for (const DailyReset& reset : kDailyResets) {
      if (reset.oneEventId != oneEventId) continue;
      if (reset.clearsText) text = "0";
      extend = reset.extend.value_or(extend);
    }
    if (std::ranges::count(weeklyResets, oneEventId) > 0) extend = 0;
    if (oneEventId != OneEventEnums::RuchangjuanNum) return;
    text = std::to_string(time);
    extend = ClampedSum(extend, kDailyTickets);
  }

  int time = 0;
  std::vector<int> weeklyResets;  // the records whose best score begins anew
};

// Each also gives the gems of its Shop row.
struct DailyGrant {
  int shopId;
  int tickets;
  int energy;
};
inline constexpr DailyGrant kDailyGrants[] = {{107, 1, 3}, {108, 2, 6}};

}  // namespace ember
