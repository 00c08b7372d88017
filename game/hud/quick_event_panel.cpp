/*
 * Lists the given map events as rows and passes a press on a row to the master, by the id of its
 * event. ShowEventList makes the rows through ShowEntry, which stores that id in each of them.
 * Unfold then switches between the open list and the button that stands for it.
 */
#include "game/hud/quick_event_panel.h"

#include "engine/object/types.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/named_buttons.h"
#include "game/level/level_parts.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"

namespace ember {
namespace {

const RegisterComponent<QuickEventPanel> kPanelRegistered("QuickEventPanel");
const RegisterComponent<QuickEventItem> kItemRegistered("QuickEventItem");

constexpr float kBannerSeconds = 1.2f;

// The id must be registered in allMigongEventDict. Icon and name come from the display record of
// the event's kind, so events of one kind look alike.
void ShowEntry(Object& row, int eventId) {
  const MiGongEvent& event = *Map().allMigongEventDict.at(eventId);
  const Rec<Migongzhanshi> kind = DisplayOf(event.Kind());
  QuickEventItem& item = *row.Get<QuickEventItem>();
  item.icon_Image->SetSprite(Atlases().GetSprite(AtlasType::Jianzhu, kind->EventIcon));
  item.Name_Text->SetText(kind->Name);
  item.eventId = eventId;
}

}  // namespace

void QuickEventItem::OnCreated() { OnPress(Owner().Get<Button>(), *this, &QuickEventItem::ClickThisItem); }

void QuickEventItem::ClickThisItem() { Master().QuickEndEvent(eventId); }

void QuickEventPanel::OnCreated() {
  OnPress(Up_Button->Get<Button>(), *this, &QuickEventPanel::ClickUpBtn);
  OnPress("ClickDownBtn", *this, &QuickEventPanel::ClickDownBtn);
}

void QuickEventPanel::ShowEventList(const std::vector<int>& eventIds) {
  ShowCopies(eventItem->Owner(), EventList_Content, eventIds, ShowEntry);
  // The exchange sets the flag and returns its old value. The first call gets false and goes on to
  // the banner; later calls open the list at once.
  if (std::exchange(isguaiwuClean_, true)) return Unfold(true);
  guaiwuClean->SetActive(true);
  Sequence(Owner())->AppendInterval(kBannerSeconds)->AppendCall([this] { Unfold(true); });
}

// List and button are opposites, so one of them is visible after each call. The banner goes in
// either case.
void QuickEventPanel::Unfold(bool open) {
  guaiwuClean->SetActive(false);
  EventList->SetActive(open);
  Up_Button->SetActive(!open);
}

}  // namespace ember
