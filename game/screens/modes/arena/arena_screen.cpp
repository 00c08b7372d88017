/*
 * Draws the valley and the panel of the player's own city from the player model, and routes the
 * arena's events to the view. Each redraw first clears the sites, then places captives and lets
 * neighbours fill what is left. Whether a site is taken is read from its marker and kept nowhere
 * else. Releasing a captive changes the model first and then draws both the panel and the valley
 * again.
 */
#include "game/screens/modes/arena/arena_screen.h"

#include "engine/base/log.h"
#include "game/data/list_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// Shows the marker of this site, from 1, or of the first free one. None when it is taken or there is none.
Ref<Object> TakeSite(const Object& sites, int posId) {
  for (const Ref<Object>& site : sites.Children()) {
    const Ref<Object> marker = site->Child(0);
    // An active marker means that the site is taken. Site 3 matches sibling index 2 alone, so if
    // it is taken the loop ends without a marker; with 0 the first free site will do.
    if (marker->IsActive() || (posId >= 1 && posId != site->SiblingIndex() + 1)) continue;
    // Showing the marker is also what makes the site count as taken in the next call.
    SetChildActiveByIndex(site, 0);
    return marker;
  }
  return {};
}

void ShowOccupier(const Ref<Object>& mark, const Ref<Image>& portrait, const PlayerPVPData& city) {
  const PlayerPVPBaseData occupier = OccupierOf(city);
  mark->SetActive(occupier.userId != 0);
  if (occupier.userId != 0) portrait->SetSprite(PortraitHead(occupier.portraitId));
}

// As the other side knows it, else as it is stored here.
FightInfo OwnArmy() {
  const Rec<FightInfo> known = OwnArenaCard().userId > 0 ? KnownArmy(OwnArenaCard().userId) : nullptr;
  // A known army without an arena board is passed over, and one is put together from the stored
  // formations.
  if (known && !known->Formation3.empty()) return *known;
  FightInfo army{.NickName = OwnArenaCard().nickName};
  auto& formations = Player().GetFormationDatasDict();
  if (const auto board = ValueOrEmpty(formations, int{kArenaSnapshot})) army.Formation3 = board->formation;
  // The board comes from the snapshot, but the heroes come from the arena formation. That one must
  // exist, since at() throws for a missing key, while a missing snapshot just leaves the board
  // empty.
  for (const int id : ParseFormation(formations.at(kArenaFormation)->formation).heroes) {
    army.heroList.push_back(Player().GetPlayerHeroDataByID(id));
  }
  return army;
}

struct PVPMoudule : BaseUIModule<PVPView> {
  PVPMoudule() {
    using namespace UINotifEnum;
    WhileShown(PVP_CAPLIST_SHOW, [this] { selfView.ShowSelfZhanlingzheAndFuloInfo(); });
    // The event brings only the player's id, so neither an occupier nor a site is passed on.
    WhileShown(PVP_FORMATION_SHOW, [this](int64_t userid) { selfView.ShowPlayerFightInfo(userid, 0, 0); });
    WhileShown(UPDATE_FORMATION_SHOW, [this] { selfView.showInfo(); });
    WhileShown(PVP_PAIHANGBANG_SHOW, [this](int place) { selfView.ShowPaihangBang(place); });
    WhileShown(PVP_ZHAOBAO_SHOW, [this] { selfView.ShowZhaobao(); });
  }
};

const RegisterScreen<PVPMoudule> kRegistered("PVPPanel");

}  // namespace

void PlayerCard::Show(const PlayerPVPBaseData& card) const {
  PlayerIcon->SetSprite(PortraitHead(card.portraitId));
  NameText->SetText(card.nickName);
  power_Text->SetText(std::to_string(card.power));
  rank_Text->SetText(std::to_string(card.rank));
}

void PVPView::OnInit() {
  view.Chakan.Init();
  SetListener(view.CloseBtn, [this] { Hide(); });
  SetListener(view.SeeInfo_Btn, [this] { OpenSelfFormationInfo(); });
  SetListener(view.FormationButton_Button, [] { SendEvent(UINotifEnum::OPEN_FORMATION_PANEL, int{kArenaFormation}); });
  SetListener(view.selfcitybtn, [] { PlayerPvpHelper::OnGetCaptiveInfoAsync(); });
  SetListener(view.paihangbBtn_Button, [] { PlayerPvpHelper::OnGetHighPlayerListAsync(); });
  SetListener(view.zhanbaobtn, [] { PlayerFightReportHelper::OnGetFightReportListAsync(); });
  SetListener(view.awardbtn, [this] { showphbaward(); });
  ToShow();
}

void PVPView::OnShow() {
  // Panels left open the last time are closed before the valley is drawn.
  view.SelfInfoPart.self->SetActive(false);
  view.FormationPart.self->SetActive(false);
  view.Chakan.Hide();
  showInfo();
  view.ruchangjuanNum_Text->SetText(std::to_string(ArenaTickets()->Extend));
}

void PVPView::showInfo() {
  const PlayerPVPBaseData& card = OwnArenaCard();
  view.NameText->SetText(card.nickName);
  view.PlayerIcon->SetSprite(PortraitHead(card.portraitId));
  view.PowerText->SetText(fmt::format("战力：{}", card.power));
  view.RankText->SetText(fmt::format("积分：{}", card.rank));
  view.nowlevelname_Text->SetText(getLevelName(card.rankLevel));
  // Crests count from 0 and ranks from 1: rank 3 shows crest 2, while ranks 0 and 4 show crest 0,
  // in line with the name from getLevelName.
  SetChildActiveByIndex(view.crests, card.rankLevel > 1 && card.rankLevel <= kTiers ? card.rankLevel - 1 : 0);
  ShowOccupier(view.zhanlingzhe, view.zlzIcon, *Player()._PlayerPvpData);
  ShowSites();
}

// A site's second child is the mist that lies on it while it is free.
void PVPView::ShowSites() {
  // Puts the mist back on each site, which frees it. Without this the markers of the last drawing
  // would still count as taken.
  for (const Ref<Object>& site : view.poslist->Children()) SetChildActiveByIndex(site, 1);
  // Captives go first because they may have a site of their own. After the neighbours, a captive
  // could find his site taken and would not be drawn.
  for (const Rec<CaptiveData>& captive : Player().GetCaptiveList()) {
    const Ref<Object> site = TakeSite(*view.poslist, captive->posId);
    if (!site) continue;
    const auto marker = BindKeys<CityMarker>(*site);
    // One marker serves both kinds of city: true shows the captive's part, false the neighbour's
    // part with its button.
    SetOpenOneAndCloseOneObj(marker.chengming, true, {marker.lingguo, marker.clickbtn->Owner()});
    marker.chengming_name_Text_Text->SetText(captive->playerPVPInfo->nickName);
  }
  LogMessage("NeighborList{}", Player().GetNeighborList().size());
  for (const Rec<PlayerPVPData>& city : Player().GetNeighborList()) {
    const Ref<Object> site = TakeSite(*view.poslist, 0);
    // No site is free any more, so the remaining neighbours would find none either.
    if (!site) return;
    const auto marker = BindKeys<CityMarker>(*site);
    SetOpenOneAndCloseOneObj(marker.chengming, false, {marker.lingguo, marker.clickbtn->Owner()});
    ShowOccupier(marker.zhanlingzhe, marker.zlzIcon, *city);
    marker.lingguo_name_Text_Text->SetText(city->playerPVPInfo->nickName);
    marker.lingguo_zhanli_Text_Text->SetText(
        fmt::format("战力：<color=#FFE433>{}</color>", city->playerPVPInfo->power));
    // TakeSite returns the marker, so its parent is the site itself, whose index plus 1 is the
    // position. The occupier is looked up at the press, not when the valley is drawn.
    SetListener(marker.clickbtn, [this, city, posId = site->Parent()->SiblingIndex() + 1] {
      ShowPlayerInfoLocal(this, city->playerPVPInfo->userId, OccupierOf(*city).userId, posId);
    });
  }
}

void PVPView::ShowSelfZhanlingzheAndFuloInfo() {
  const OwnCityPanel& panel = view.SelfInfoPart;
  const Records<CaptiveData>& captives = Player().GetCaptiveList();
  panel.self->SetActive(true);
  panel.ownCard.Show(OwnArenaCard());
  panel.nowczi_Text->SetText(std::to_string(captives.size()));
  panel.maxczi_Text->SetText(fmt::format("/{}", getfulumaxnum()));

  const int64_t occupier = OccupierOf(*Player()._PlayerPvpData).userId;
  panel.zhanlingzhe_zhanlingzheinfo.self->SetActive(occupier != 0);
  if (occupier != 0) {
    // The holder can be read without a check, because OccupierOf gives an id other than 0 only if
    // he and his card exist.
    ShowTributary(panel.zhanlingzhe_zhanlingzheinfo, *Player()._PlayerPvpData->suzerain);
    SetListener(panel.zhanlingzhe_zhanlingzheinfo.action, [this] { Revolt(this); });
    ShowPromise(panel.zhanlingzhe_zhanlingzheinfo.action, ArenaTickets()->Extend >= 1);
    // The panel does not wait for this. FetchArmy asks for nothing if the army is already known.
    FetchArmy(occupier);
  }

  panel.noCaptives->SetActive(captives.empty());
  ShowCopies(*panel.fulu_Item.self, panel.fulu_list, captives, [this](Object& copy, const Rec<CaptiveData>& captive) {
    const auto row = BindKeys<Tributary>(copy);
    ShowTributary(row, *captive);
    // The listener keeps the id rather than a reference to the captive, whose entry may have left
    // the list by the time of the press.
    SetListener(row.action, [this, id = captive->playerPVPInfo->userId] { Release(id); });
  });
}

void PVPView::ShowTributary(const Tributary& widgets, const CaptiveData& tributary) {
  widgets.card.Show(*tributary.playerPVPInfo);
  widgets.zhenshou_money_Text->SetText(std::to_string(tributary.addGold));
  widgets.zhenshou_heijing_Text->SetText(std::to_string(tributary.addExp));
  // Both the occupier and the captives are shown this way, to be looked at without an attack.
  SetListener(widgets.ICon_Button,
              [this, id = tributary.playerPVPInfo->userId] { ShowPlayerInfoLocal(this, id, kNoAttack, 0); });
}

void PVPView::Release(int64_t userId) {
  // The captive leaves the list before the answer of the service, so both drawings below already
  // go without him, and a neighbour may take the site.
  std::erase_if(Player().GetCaptiveList(),
                [&](const auto& captive) { return captive->playerPVPInfo->userId == userId; });
  PlayerPvpHelper::OnSheMianFuloAsync(userId);
  ShowSelfZhanlingzheAndFuloInfo();
  showInfo();
}

void PVPView::OpenSelfFormationInfo() {
  FightInfo army = OwnArmy();
  for (Rec<PlayerHeroData>& hero : army.heroList) {
    // Heroes the player owns are replaced by his own records; a hero he no longer has stays as the
    // army listed him. Only the list in this local army changes, not the stored one.
    if (const auto owned = ValueOrEmpty(Player().GetIPlayerHeroDict(), hero->heroId)) hero = owned;
  }
  view.Chakan.Open(army);
}

}  // namespace ember
