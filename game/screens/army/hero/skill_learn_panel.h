// The overlay in which a skill book is put into a free slot, or taken off. Neither costs anything, and a book sits on
// one hero at a time. Beside the books it lists the bonds that the hero's skills or the player's books belong to.
#pragma once

#include "game/screens/army/hero/skill_slot_item.h"

namespace ember {

struct SkillLearnPanel {
  // With `needxiexia` the slot's book is selected and can be taken off.
  void SkillAddPanel(const HeroSkillSlot& slot, bool needxiexia);
  // For the tutorial: presses a card, so that its text can be read. One that is not there is left out.
  void PickCard(int index) const;
  // What is chosen, if the panel is open.
  void Learn() const;

  void Fields(auto& v) {
    v(".", root);
    EMBER_VISIT(v, skillitem, NowAlllPlayerSKillVIew, noBooks, SkillzuheList, zuheitem, jibanpart, SkillXueXiOkBtn,
                xiexiaButton, chakanBtn, Skill_Text, nowjibanname);
  }

  Ref<Object> root, skillitem, NowAlllPlayerSKillVIew, noBooks, SkillzuheList, zuheitem, jibanpart;
  Ref<Button> SkillXueXiOkBtn, xiexiaButton, chakanBtn;
  Ref<Label> Skill_Text, nowjibanname;

 private:
  void ShowSkillBookPanel(int jibanid);
  void Select(Rec<Skills> skill, Ref<Object> mark);
  void showJinengZhuhe() const;

  HeroSkillSlot slot_;
  bool needxiexia_ = false;
  int takenOff_ = 0;  // the last book: whoever then learns another has changed a skill
  Rec<Skills> _clickSkill;
  Ref<Object> selectedMark_;
};

}  // namespace ember
