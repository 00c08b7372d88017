// The arena: a valley with the player's city, his captives and his neighbours, and five panels over it. It draws from
// the player model at once; what it asks of the other side comes back as an event. Every opponent is a stored army.
#pragma once

#include "game/framework/screen.h"
#include "game/screens/modes/arena/arena_widgets.h"

namespace ember {

class PVPView : public BaseUIView<PVPPanelView> {
 public:
  // The valley and the own city (arena_screen.cpp)
  void OnInit() override;
  void OnShow() override;
  void showInfo();
  void ShowSelfZhanlingzheAndFuloInfo();

  // The opponent (opponent.cpp). `zlzid` is his city's occupier, 0 or kNoAttack; `posid` its site from 1, or 0.
  static Task<> ShowPlayerInfoLocal(PVPView* screen, int64_t userid, int64_t zlzid, int posid);
  // Of a player whose army is known.
  void ShowPlayerFightInfo(int64_t userid, int64_t zlzid, int posid);

  // Ranking and prizes (arena_ranking.cpp)
  void ShowPaihangBang(int selfpaiming);
  void showphbaward();

  // Reports (reports.cpp)
  void ShowZhaobao();

 private:
  void ShowSites();
  void ShowTributary(const Tributary& widgets, const CaptiveData& tributary);
  void Release(int64_t userId);
  void OpenSelfFormationInfo();

  void Attack(int64_t userid, int64_t zlzid, int posid);
  static Task<> Revolt(PVPView* screen);
  bool StartFight(int64_t opponentId);

  void ListReports();
  void ShowReportRows();
  void SelectReport(Rec<PlayerFightReportData> report);
  void DeleteReport();

  bool isTishi = false;  // he has been warned that his city is full
  Rec<PlayerFightReportData> selectedReport_;
  Records<PlayerFightReportData> listedReports_;  // reading one does not move it
};

}  // namespace ember
