// The result of a level. A lost one offers to give up or to play again. A won one is paid and recorded in the frame in
// which it is won (level_pass.h), and its pages only show that: first the experience, then stars and rewards. Its
// object stays active; its three panels are stored hidden.
#pragma once

#include <utility>
#include <vector>

#include "engine/time/routine.h"
#include "game/core/singletons.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"

namespace ember {

class Button;
class JIeSuanTonji;
class Label;
class WinHeroItem;
class WinTeamItem;

class UIGameOverScreen : public SingletonOne<UIGameOverScreen> {
 public:
  // Ends the level; the master then has the result shown.
  static void EndShow(bool won) { Master().EndLevel(won); }
  void ShowResult();
  // The continue button of the win panel. It waits until the experience has been shown, and acts once.
  void WinBtnClicked();
  // The button and the mask of the pass panel: home to the screen of the mode.
  void ClickBossReward();

  void OnDestroyed() override;

  EMBER_FIELDS(winPanel, losePanel, teamRewardObj, winTeamItem, pvpRewardObj, pvpPointText, winHeroParent, zhuJueItem,
               winHeroItemPerfab, passLevelPanel, winRewardItem, starRewardItem, starP, passP, starTrans, passTrans,
               passLevelText, noRewards, jIeSuanTonji, starArc, starFrontList, starBgList, PassBtn, passMaskBtn,
               couniteBtn, giveUpObj, againObj, lossNote)

  Ref<Object> winPanel, losePanel;
  Ref<Object> teamRewardObj;  // all experience rows
  Ref<WinTeamItem> winTeamItem;
  Ref<Object> pvpRewardObj;
  Ref<Label> pvpPointText;
  Ref<Object> winHeroParent;
  Ref<WinHeroItem> zhuJueItem;  // the main hero
  Ref<Object> winHeroItemPerfab;
  Ref<Object> passLevelPanel;
  Ref<Object> winRewardItem, starRewardItem;
  Ref<Object> starP, passP;          // the blocks of the three-star reward and of all others
  Ref<Object> starTrans, passTrans;  // and their rows
  Ref<Label> passLevelText;
  Ref<Object> noRewards;  // when all were pieces, and the bag is full
  Ref<JIeSuanTonji> jIeSuanTonji;
  Ref<Object> starArc;
  std::vector<Ref<Object>> starFrontList, starBgList;
  Ref<Button> PassBtn, passMaskBtn, couniteBtn;
  Ref<Button> giveUpObj, againObj;
  Ref<Label> lossNote;

 protected:
  void OnAwake() override;

 private:
  // game_over_screen.cpp
  void ShowWin();
  void ShowLoss();
  void ShowHeroes(const std::vector<HeroGain>& heroes);
  Routine AddTeamExp(ExpGain gained);

  // pass_panel.cpp
  void ShowPass(const LevelPass& pass);
  void ShowRows(const RewardRows& rewards, Object& block, const Object& item, Ref<Object> list);
  void ShowStars(int stars);

  // True only once: a scene is left by one way.
  bool BeginLeaving() { return !std::exchange(isLeaving_, true); }

  bool isLeaving_ = false;
};

}  // namespace ember
