// The map events that are left on a floor without monsters. A press on one visits it from afar.
#pragma once

#include <vector>

#include "engine/object/object.h"

namespace ember {

class Image;
class Label;

class QuickEventItem : public Component {
 public:
  void ClickThisItem();

  void OnCreated() override;

  EMBER_FIELDS(icon_Image, Name_Text)

  Ref<Image> icon_Image;
  Ref<Label> Name_Text;
  int eventId = 0;  // under which the event is registered
};

class QuickEventPanel : public Component {
 public:
  // The first time a banner comes before the list.
  void ShowEventList(const std::vector<int>& eventIds);
  void ClickUpBtn() { Unfold(true); }
  void ClickDownBtn() { Unfold(false); }

  void OnCreated() override;

  EMBER_FIELDS(guaiwuClean, EventList, EventList_Content, eventItem, Up_Button)

  Ref<Object> guaiwuClean;  // the banner
  Ref<Object> EventList, EventList_Content;
  Ref<QuickEventItem> eventItem;
  Ref<Object> Up_Button;  // stands for the folded list

 private:
  void Unfold(bool open);

  bool isguaiwuClean_ = false;
};

}  // namespace ember
