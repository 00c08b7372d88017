// A random event: its story, and a row for each choice. A choice is drawn and checked when it is pressed; a wager then
// turns the wheel to the half that was drawn. The panel fades, the effects take place, and the event phase goes on.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/rec.h"
#include "engine/object/object.h"

namespace ember {

class Button;
class Image;
class Label;
struct RougeEvent;

// A wager's text holds what a win brings in square brackets, and what a loss brings in round ones.
std::string WagerText(std::string_view detail);
std::string WagerOutcomeText(std::string_view detail, bool won);

class SelectUi : public Component {
 public:
  EMBER_FIELDS(title, result, button, HighLine)

  Ref<Label> title, result;
  Ref<Button> button;
  Ref<Object> HighLine;
  Rec<RougeEvent> choice;  // none while the row is not needed
};

class EventPanel : public Component {
 public:
  // The first row tells the story, the others are the choices.
  void ShowEvent(const std::vector<Rec<RougeEvent>>& events);
  // Where the choice cannot be paid nothing happens, and `isSelecting` stays false.
  void ChooseEvent(Ref<SelectUi> row, Rec<RougeEvent> choice);

  void OnCreated() override;
  void OnDisabled() override { StopMoving(); }

  EMBER_FIELDS(EventTitle, EventInfo, EventSprite, SelectUis, Content, ZhuanPanRoot, ZhuanPanPointerRoot)

  Ref<Label> EventTitle, EventInfo;
  Ref<Image> EventSprite;
  std::vector<Ref<SelectUi>> SelectUis;
  Ref<Object> Content;                            // what drops in
  Ref<Object> ZhuanPanRoot, ZhuanPanPointerRoot;  // the wheel, and its pointer
  bool isSelecting = false;                       // from the choice until the next event

 private:
  void StopMoving();
  void ShowChoice(SelectUi& row, Rec<RougeEvent> choice);
  void Commit(Ref<SelectUi> chosen, std::vector<std::string> effects);
  Routine Spin(Ref<SelectUi> row, std::string detail, bool won);
  void CarryOut();
  void FadeOut();
  void CompleteEventSelection();

  std::vector<std::string> pendingEvents_;
};

}  // namespace ember
