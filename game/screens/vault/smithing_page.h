// Star-up and forge are one page with two actions. It shows the chosen piece, a row for each of its attributes and the
// price. Each action pays, and right at the reply changes the bag's own record and has it stored.
#pragma once

#include <vector>

#include "engine/time/task.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/player_records.h"

namespace ember {

enum class Smithing { StarUp, Forge };

struct SmithingRow {
  Ref<Object> self, upinfo, lockgo;
  Ref<Label> name_Text, num_Text, upnum;
  Ref<Button> gouxuan_Button;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, upinfo, lockgo, name_Text, num_Text, upnum, gouxuan_Button);
  }
};

struct SmithingWidgets {
  Ref<Object> self, info, info_shuxingxianshi, stra_2, rows;
  Ref<Image> info_icon_Image, pinzhi_Image;
  Ref<Label> info_name_Text, lv_Text, moneynum_Text, gemnum_Text;
  Ref<Button> dazaobtn_Button, selectbtn_Button;
  SmithingRow shuxingitem;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, info, info_shuxingxianshi, stra_2, rows, info_icon_Image, pinzhi_Image, info_name_Text, lv_Text,
                moneynum_Text, gemnum_Text, dazaobtn_Button, selectbtn_Button, shuxingitem);
  }
};

class SmithingPage {
 public:
  SmithingPage(Smithing action, SmithingWidgets widgets);

  // The piece is the bag's own record, or none. All attributes are unlocked.
  void Show(Rec<PlayerItemData> piece);

 private:
  void ShowPiece();
  void ShowRow(const SmithingRow& row, int attributeId);
  void ShowPrice() const;
  void FlipLock(Ref<Object> mark, int attributeId);
  // The GlobalSet row of the price, and what it is counted by.
  int PriceRow() const;
  int PriceCount() const;
  Task<> Work(Rec<PlayerItemData> piece, std::vector<int> locked);

  Smithing action_;
  SmithingWidgets view_;
  Rec<PlayerItemData> nowSelectEquip;
  std::vector<int> lockIndexList;  // attribute ids, in the order of their locking
};

}  // namespace ember
