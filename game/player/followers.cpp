/*
 * Reads and rewrites the list of followers kept as text in one event record, and works out a
 * follower's stage from his points. Nothing is cached: each question parses the text again, and
 * each change reads the whole list, alters it and writes it back. Entries that cannot be read are
 * therefore gone after the next change.
 */
#include "game/player/followers.h"

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

constexpr int kIntimacyStages = 1012;  // of GlobalSet: their number, and "0|50|100#陌生|了解|亲近"

struct Follower {
  int id, points;
};

Rec<PlayerOneEventData> Record() { return Player().GetFindOneEventData(OneEventEnums::SuiCongList); }

// Without damaged entries.
std::vector<Follower> ReadFollowers() {
  std::vector<Follower> followers;
  for (const std::string& entry : Split(Record() ? Record()->EventStr : "", '|')) {
    const std::vector<std::string> fields = Split(entry, '+');
    const auto id = TryParseInt(fields.front()), points = TryParseInt(fields.back());
    // The size is tested because a lone "5" would otherwise be read as both id 5 and 5 points.
    if (fields.size() == 2 && id && points) followers.push_back({*id, *points});
  }
  return followers;
}

void WriteFollowers(const std::vector<Follower>& followers) {
  std::vector<std::string> entries;
  for (const auto& [id, points] : followers) entries.push_back(JoinInts({id, points}, '+'));
  // Extend is carried over, or starts at 0 when there is no record yet.
  Player().CreateOneEvent(OneEventEnums::SuiCongList, Record() ? Record()->Extend : 0, Join(entries, "|"));
}

// Of two entries the later one counts.
std::optional<int> PointsOf(int id) {
  std::optional<int> points;
  for (const Follower& follower : ReadFollowers()) {
    if (follower.id == id) points = follower.points;
  }
  return points;
}

}  // namespace

Rec<Entourage> FollowerInUse() {
  const int id = Player().PlayerBaseData->SuiChong;
  const Rec<Entourage> follower = Tables().GetEntourage(id);
  // Id 0 means that no follower is in use, so only another id without a row is logged.
  if (id != 0 && !follower) LogOnce(fmt::format("table Entourage has no row {}", id));
  return follower;
}

bool OwnsFollower(int id) { return PointsOf(id).has_value(); }

Intimacy IntimacyOf(int id) {
  const Rec<GlobalSet> rule = Tables().GetGlobalByID(kIntimacyStages);
  const std::vector<int> costs = ParseInts(RewardGroup(rule->Value2, 0), '|');
  Intimacy intimacy{.stages = rule->Value1, .points = PointsOf(id).value_or(0)};
  // Each cost is paid from what the earlier stages left. With costs 0, 50 and 100, a follower with
  // 70 points pays 0 and 50, stands at stage 2 with 20 points, and needs 100 for the next.
  for (const int cost : costs) {
    if (intimacy.points < cost) continue;
    intimacy.points -= cost;
    ++intimacy.stage;
  }
  if (intimacy.stage < intimacy.stages) intimacy.needed = costs.at(intimacy.stage);
  if (intimacy.stage > 0) intimacy.stageName = Split(RewardGroup(rule->Value2, 1), '|').at(intimacy.stage - 1);
  return intimacy;
}

void GrantFollower(int id) {
  std::vector<Follower> followers = ReadFollowers();
  // An earlier entry is not looked for. As the later one counts, granting a follower twice would
  // put him back to 0 points.
  followers.push_back({id, 0});
  WriteFollowers(followers);
}

void AddIntimacy(int id, int points) {
  std::vector<Follower> followers = ReadFollowers();
  for (Follower& follower : followers) {
    // Nobody is added here: for an id that is not in the list the points are lost, though the
    // record is still written.
    if (follower.id == id) follower.points = ClampedSum(follower.points, points);
  }
  WriteFollowers(followers);
}

}  // namespace ember
