// The ways into the hub's own panels. The template keeps a place for each, but none has content yet: those that the
// player asks for say so, the others stay hidden.
#include "game/framework/ui_tools.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {

using UIToolsHelper::SetGoActive;

void MainView::ShowDropTips() { SetGoActive(SelfUIView->Owner().Child("DropTipsPart"), false); }
void MainView::ShowDropPop() { SetGoActive(SelfUIView->Owner().Child("DropPopPart"), false); }
void MainView::CloseChongzhiPart() { SetGoActive(view.shouchongPart, false); }

void MainView::ShowSign() { ShowTips(kNotOpenYet); }
void MainView::ShowChunjiePart() { ShowTips(kNotOpenYet); }
void MainView::ShowGuoqingPart() { ShowTips(kNotOpenYet); }
void MainView::OpenXunlianchang() { ShowTips(kNotOpenYet); }
void MainView::showMissionLeader() { ShowTips(kNotOpenYet); }
void MainView::showPortrait() { ShowTips(kNotOpenYet); }
void MainView::ShowRMBPart() { ShowTips(kNotOpenYet); }
void MainView::ShowBuduiLibao() { ShowTips(kNotOpenYet); }
void MainView::ShowEquipLibao() { ShowTips(kNotOpenYet); }
void MainView::ShowShouchongPart() { ShowTips(kNotOpenYet); }

}  // namespace ember
