// A save as version 1.0 wrote it. The names of members are the stored form, so a renamed one fails here.
#include "engine/base/files.h"
#include "tests/game/records/service_fixture.h"

namespace ember {
namespace {

TEST(OldSave, OfTheFirstVersionIsStillRead) {
  const LogCatcher log;
  std::filesystem::create_directories(DataFolder());
  std::filesystem::copy_file(TestData() / "saves/version_1.db", DataFolder() / "preferences.db");
  LogInAgain();
  EXPECT_EQ(Player().PlayerBaseData->nickName, "阿烬");
  EXPECT_EQ(Player().PlayerBaseData->money, 6000);
  EXPECT_EQ(Player().GetPlayerBuduiDict().size(), 4);
  EXPECT_EQ(Player().GetPlayerMailList().size(), 1);
  EXPECT_EQ(Stored<PlayerItemInfo>().ItemList.at(0)->addInfo, "20+20+7|1632");
  EXPECT_EQ(Stored<PlayerPVPInfo>().NeighborList.at(0)->suzerain->addExp, 40);
  EXPECT_EQ(Preferences::GetInt("music_on"), 30);
  EXPECT_THAT(log.Problems(), testing::IsEmpty());
}

}  // namespace
}  // namespace ember
