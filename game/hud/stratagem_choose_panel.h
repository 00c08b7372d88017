// The chooser of stratagem pools: one tall card a pool. Before a run a tap only marks a card, and a button confirms it.
// In a battle the panel drops in, the first tap chooses, and the panel fades; both take real time, so they end also
// while the game stands still. In templates: the part StratagemChooser of content/parts/stratagems.xml.
#pragma once

#include <functional>
#include <vector>

#include "engine/object/object.h"

namespace ember {

class Button;
class FadeGroup;
class ScrollView;
class StratagemItem;
class Tween;

class StratagemChoosePanel : public Component {
 public:
  using PoolCallback = std::function<void(int poolId)>;

  // Lists all pools and marks this one, or else the first.
  void ShowPanel(int poolId, PoolCallback callback);
  // `onSelected` runs inside the tap, `onFadeCompleted` when the panel has gone. With no pool that has cards both run
  // at once, the first with 0. Opening the panel anew drops the earlier pair uncalled.
  void ShowBattleStratagemChoices(const std::vector<int>& poolIds, PoolCallback onSelected,
                                  std::function<void()> onFadeCompleted);
  void SelectStratagemItem(Ref<StratagemItem> stratagemItem);
  void Confirm();

  void OnCreated() override;

  EMBER_FIELDS(stratagemItemPrefab, Content, Confirm_Btn, Close_Btn, shade, scrollRect, battleCanvasGroup, window,
               starNote)

  Ref<Object> stratagemItemPrefab, Content;
  Ref<Button> Confirm_Btn, Close_Btn, shade;
  Ref<ScrollView> scrollRect;
  Ref<FadeGroup> battleCanvasGroup;
  Ref<Object> window;    // what drops in; the shade behind it stays
  Ref<Object> starNote;  // only where there are star goals

 private:
  enum class Mode { BeforeBattle, InBattle, Fading };

  void Open(Mode mode, const std::vector<int>& poolIds, PoolCallback callback);
  void PlayBattleShowAnimation();
  void PlayBattleFadeOut();

  Mode mode_ = Mode::BeforeBattle;
  int curPoolId = 1;
  PoolCallback _callback;
  std::function<void()> battleFadeCompletedCallback;
  Ref<Tween> battleShowTween, battleFadeTween;
};

}  // namespace ember
