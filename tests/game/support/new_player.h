// A player whom both the model and the record service know, without screens.
#pragma once

#include "engine/time/task.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {

// Loads the tables, makes a role and waits for its six lists: level 5, 1000 gold, 200 gems, 6 energy, next level 11,
// heroes 101 and 102, troops 1001, 2001 and 6001, and the welcome mail unclaimed.
void LogInNewPlayer();
// The same for the player who is stored, as after a restart.
void LogInAgain();
// His record and his one-events, as the model has them.
PlayerBaseData& Base();
PlayerOneEventData& Record(int id);
// Runs frames until every request is answered, those that follow from the answers too.
void FinishRequests();

template <class T>
T Finish(Task<T> operation) {
  FinishRequests();
  return operation.Result();
}

// Gives a reward list ("1:12:5000|4:1002:3") to the stored player and the model, as a mail would.
void GivePlayer(const std::string& rewardList);

}  // namespace ember
