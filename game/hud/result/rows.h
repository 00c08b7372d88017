// The small rows of which the result screen and the HUD's portal panel are built: content/parts/level_result.xml.
#pragma once

#include <string_view>

#include "engine/object/object.h"
#include "game/level/runs/exp_gain.h"

namespace ember {

class Image;
class Label;
struct RewardEntry;

// One reward, on the part WinReward.
class WinRewardItem : public Component {
 public:
  // "type:id:count". A piece of equipment with the count 0 was sold at once, and is marked so.
  void ShowPrsRes(std::string_view entry);
  void ShowPrsRes(const RewardEntry& reward);
};

// A level and its bar, which fills up level by level in small steps of game time.
class ExpRow : public Component {
 public:
  void Step() override;

  EMBER_FIELDS(expSlider, heroLvText, expText, flash)

  Ref<Image> expSlider;
  Ref<Label> heroLvText, expText;
  Ref<Object> flash;  // particles, played when the level rises

 protected:
  void Climb(const ExpGain& gain);
  virtual void ShowBar();

  int curLv = 1;
  float curExpFactor = 0;

 private:
  bool IsAtEnd() const { return curLv == endLv && curExpFactor == endExpFactor; }
  void TakeStep();

  int endLv = 1;
  float endExpFactor = 0;
  float calStep = 0;
  float tempExpTime = 0;
};

// The player's own experience.
class WinTeamItem : public ExpRow {
 public:
  void SetHeroExpInfo(const ExpGain& gain);

  void Fields(auto& v) {
    ExpRow::Fields(v);
    EMBER_VISIT(v, expProgressText);
  }

  Ref<Label> expProgressText;

 private:
  void ShowBar() override;
};

class WinHeroItem : public ExpRow {
 public:
  // With his portrait; the main hero with name and figure.
  void SetHeroExpInfo(int heroId, const ExpGain& gain);
  void SetMainHeroExpInfo(int heroId, const ExpGain& gain);

  void Fields(auto& v) {
    ExpRow::Fields(v);
    EMBER_VISIT(v, heroSpineParent, heroName, heroImage);
  }

  Ref<Object> heroSpineParent;
  Ref<Label> heroName;
  Ref<Image> heroImage;

 private:
  void ShowGain(const ExpGain& gain);
};

class WinTroopItem : public Component {
 public:
  void SetInfo(int troopId, int number);

  EMBER_FIELDS(troopImage, troopLoseText)

  Ref<Image> troopImage;
  Ref<Label> troopLoseText;
};

}  // namespace ember
