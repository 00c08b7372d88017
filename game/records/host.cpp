// The host of the record service: it holds the session, loads the service's tables and decides when the records are
// written to disk. Many actions take several requests (the price, then the piece), each asked for when the one before
// is answered. So nothing is written while a request waits, and an action is on disk whole or not at all. Pause and
// quit cannot wait, so their commit answers all requests first.
#include "engine/app/application.h"
#include "engine/object/types.h"
#include "engine/store/preferences.h"
#include "game/core/singletons.h"
#include "game/records/save_notices.h"
#include "game/records/service/dispatcher.h"
#include "game/records/service/service_tables.h"
#include "game/records/session.h"

namespace ember {
namespace {

class Init : public SingleInstanceComponent<Init> {
  void OnAwake() override {
    Owner().Add<SessionComponent>();
    GameCofigComponent::Inst();  // loads the tables now, and not in the frame of the first press
    Preferences::HoldCommitsWhile([] { return Session().HasWaitingRequests(); }, [] { Session().AnswerAll(); });
    MessageDispatcherComponent::Opcodes();  // a doubled one fails now
    onFailedCommit_ = Preferences::OnCommitFailed().Add([this] {
      hasWarned_ = false;
      TellOfFailingSave();
    });
    Application::HoldClosingWhen([this] { return WarnsOfLoss(); });
  }

  void Release() override {
    Application::HoldClosingWhen({});
    Preferences::HoldCommitsWhile({});
    Preferences::OnCommitFailed().Remove(onFailedCommit_);
  }

  // Once for each failure: who closes the window again means it.
  bool WarnsOfLoss() {
    if (Preferences::Commit() || IsSaveOutOfReach() || std::exchange(hasWarned_, true)) return false;
    AskWhetherToQuit();
    return true;
  }

  int onFailedCommit_ = 0;
  bool hasWarned_ = false;
};

const RegisterComponent<Init> kRegistered("Init");

}  // namespace

SessionComponent& Session() {
  if (!Init::Instance) Object::Make("Init")->Add<Init>();
  return *SessionComponent::Instance;
}

}  // namespace ember
