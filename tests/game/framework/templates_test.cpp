// Holds for all of content/, whoever adds to it.
#include <gmock/gmock.h>

#include "engine/store/template.h"
#include "game/framework/screen_controller.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::IsEmpty;

TEST(Templates, AllBuildWithoutAFault) {
  const LogCatcher log;
  // Without this an empty folder of content would pass, as the loop would have nothing to check.
  ASSERT_THAT(AllTemplates(), testing::Not(IsEmpty()));
  for (const Template source : AllTemplates()) CheckTemplate(source);
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST(Templates, EveryScreenIsStoredActiveAndHasTheKeysThatItsViewAsksFor) {
  LoadTablesAndPlayer();
  Screens().Init();
  ASSERT_THAT(Screens().Modules(), testing::Not(IsEmpty()));
  for (const auto& module : Screens().Modules()) {
    SCOPED_TRACE(module->Info().prefabName);
    // A new catcher for each screen, so a problem is counted against the screen named in the
    // trace.
    const LogCatcher log;
    const Ref<Object> root = Instantiate(module->Info().prefabName);
    if (!root || !root->Get<UIView>()) {
      ADD_FAILURE() << "there is no such template, or its root lacks <UIView/>";
      continue;
    }
    EXPECT_TRUE(root->IsActive());
    // This is where the fields of the view are looked up by key, so a missing one shows in the
    // log. The screen need not be opened for it.
    module->View().SetUIView(root->Get<UIView>());
    EXPECT_THAT(log.Problems(), IsEmpty());
  }
}

}  // namespace
}  // namespace ember
