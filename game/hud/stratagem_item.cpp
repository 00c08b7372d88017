/*
 * Fills one pool's card from its list of stratagems and slides the card's face up or down as the
 * mark changes. Show makes a row for each stratagem and ends with the card unmarked; Select relies
 * on the lock that Show has set.
 */
#include "game/hud/stratagem_item.h"

#include "engine/object/types.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/copies.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

constexpr float kLift = 28, kLiftSeconds = 0.15f;

const RegisterComponent<StratagemItem> kRegistered("StratagemItem");

struct CardRow {
  Ref<Image> icon;
  Ref<Label> name, detail;

  EMBER_FIELDS(icon, name, detail)
};

}  // namespace

void StratagemItem::Show(const std::vector<Rec<Stratagem>>& stratagems, bool locked, std::function<void()> tapped) {
  // at(0) throws on an empty list, so the caller must pass at least one stratagem.
  const Stratagem& first = *stratagems.at(0);
  _poolId = first.PoolId;
  StratagemIcon->SetSprite(Atlases().GetSprite(AtlasType::Jianzhu, first.PoolIcon));
  StratagemIcon->grey = locked;
  StratagemName->SetText(first.PoolName);
  // The active state of this object is the only record of the lock, so it must be set before
  // Select reads it below.
  Lock->SetActive(locked);
  ShowCopies(*cardRow, cardList, stratagems, [](Object& copy, const Rec<Stratagem>& card) {
    const auto row = BindKeys<CardRow>(copy);
    row.icon->SetSprite(Atlases().GetSprite(AtlasType::Jianzhu, card->CardIcon));
    row.name->SetText(card->CardName);
    row.detail->SetText(ThisRun().GetStratagemDetail(card));
  });
  UIToolsHelper::SetListener(Select_btn, std::move(tapped));
  Select(false);
}

void StratagemItem::Select(bool select) {
  const bool active = select && !IsLocked();
  highLine->SetActive(active);
  Object& face = Select_btn->Owner();
  // Without this, a quick change of choice would leave two moves pulling at the same face.
  KillTweensOf(face);
  MoveAnchoredTo(face.Get<Rect>(), {0, active ? kLift : 0}, kLiftSeconds)->OnRealTime();
}

}  // namespace ember
