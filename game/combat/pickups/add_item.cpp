/*
 * Carries a pickup from its creation to the moment its reward is booked in the run. SetRewardStart
 * settles reward and look at once, Step lets the object fall, fly or rise, and a touch or TakeAll
 * ends in Take. A refused touch sets full, which turns the flight into a short rise and then a
 * fall. OnStart reads the fly speed for its delay, so SetRewardStart has to come before it.
 */
#include "game/combat/pickups/add_item.h"

#include <fmt/core.h>

#include "engine/base/random.h"
#include "engine/object/types.h"
#include "engine/sound/source.h"
#include "engine/time/delayed.h"
#include "engine/ui/image.h"
#include "engine/ui/point_follower.h"
#include "game/combat/battle_scene.h"
#include "game/combat/look/floating_text.h"
#include "game/combat/look/vfx.h"
#include "game/combat/pickups/chest_reward.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/wan_fa_type.h"
#include "game/framework/atlas_controller.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

const RegisterComponent<AddItemC> kRegistered("AddItemC");

constexpr Color kCyan{0, 1, 1, 1};
constexpr float kGravity = 20;
constexpr float kBounce = 0.4f;  // of its speed
constexpr float kRestingHeight = 0.5f;
constexpr float kRiseSpeed = 5;

// Only the difficulty of the current mode counts, the other goes in as 0: a HuanJin run with
// huanjinNandu 3 and pveNandu 1 asks for (0, migongId, 3).
int EquipLevel(const RunValues& run) {
  return Tables().GetEquipLevelByPveLevel(run.wanfa == WanFaType::Normal ? run.pveNandu : 0, run.migongId,
                                          run.wanfa == WanFaType::HuanJin ? run.huanjinNandu : 0);
}

}  // namespace

Rec<PlayerItemData> DrawFoundPiece() {
  // RandomInt leaves out its upper bound: the box is 1 to 16, and the + 1 below lets the last slot
  // be drawn.
  const int box = RandomInt(1, 17);
  const int slot = RandomInt(1, kEquipTypes + 1);
  return Tables().CreateOneEquipByBox(box, slot, EquipLevel(Battle().Run()));
}

bool HasRoomForFoundPiece() {
  // Finds of the run are not in the bag yet but will need a place there: with two places free and
  // two finds waiting, there is no room.
  return Player().ReturePlayerItemList().size() + Battle().Run().outEquipDataList.size() < kBagLimit;
}

int DrawFoundAmount(int amount) {
  const Ref<StatusC> hero = Battle().playerStatus;
  // An amount of 50 gives 40 to 60. If 55 is drawn and jingjixue is 20, the result is 55 * 120 /
  // 100 = 66; the division drops any fraction.
  const int drawn = Truncate(RandomFloat(0.8f * amount, 1.2f * amount));
  return drawn * (100 + (hero ? hero->baseSkillAttr.jingjixue : 0)) / 100;
}

void AddItemC::SetRewardStart(const PickupEntry& entry, float flySpeed) {
  flySpeed_ = flySpeed;
  itemID = entry.type;
  Show(Fill(entry));
  // Up at 4 and sideways at 2, in a random direction. This overwrites the velocity, so Toss works
  // only when called afterwards.
  velocity_ = RotationOf({0, RandomFloat(0, 360), 0}) * Vec3(0, 4, 2);
}

// Stores what AddItemToPlayer will book later and returns only the look, which Show uses once.
AddItemC::Look AddItemC::Fill(const PickupEntry& entry) {
  switch (entry.type) {
    case PickupType::Stones:
      itemNum = entry.amount;
      textPopup = "+" + entry.amountText;
      return {.icon = Atlases().GetSprite(AtlasType::Common, "mission_icon_rune"), .iconSize = 0.5f};
    case PickupType::Equipment: return FillWithEquipment();
    case PickupType::Troop: {
      // One troop is given whatever the amount in the entry says.
      rewardTroopId = Battle().GetRewardMonId();
      textPopup = "+1";
      const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(rewardTroopId);
      return {.quality = 5, .icon = troop ? Atlases().GetSprite(AtlasType::Budui, troop->Icon) : nullptr};
    }
    case PickupType::Crystals:
    case PickupType::Coins: return FillWithCurrency(entry.amount);
  }
  // Reached by a number that is no PickupType, since ParsePickupEntry casts without a check. Such
  // a pickup gets the default look and books nothing when taken.
  return {};
}

AddItemC::Look AddItemC::FillWithEquipment() {
  equipData = DrawFoundPiece();
  // Without a piece the popup text stays empty; the pickup can still be taken but adds nothing.
  if (!equipData) return {};
  const Rec<Item> item = Tables().GetItemDataDictByID(equipData->itemid);
  textPopup = item->Name;
  return {.quality = item->Quality, .glowSize = 0.4f, .icon = Atlases().GetSprite(AtlasType::Equip, item->Icon)};
}

AddItemC::Look AddItemC::FillWithCurrency(int amount) {
  // Drawn once and kept, so that the popup and the booked sum agree.
  itemNum = DrawFoundAmount(amount);
  const Rec<Item> item = Tables().GetItemDataDictByID(static_cast<int>(itemID));
  textPopup = fmt::format("{}×{}", item->Name, itemNum);
  return {.glowSize = 0.3f, .icon = Atlases().GetSprite(AtlasType::Common, item->Icon), .iconSize = 0.6f};
}

void AddItemC::Show(const Look& look) {
  // Qualities count from 1 and children from 0: quality 5 lights child 4, and one beyond the last
  // glow uses the last. There must be at least one child.
  const Ref<Object> glow = qaShowList->Child(std::clamp(look.quality, 1, qaShowList->ChildCount()) - 1);
  glow->SetActive(true);
  glow->SetLocalScale(Vec3(look.glowSize));

  if (!look.icon || !Battle().UIPlaceObj) return;
  // With no time given the icon stays until DestoryArward removes it. It hangs under UIPlaceObj,
  // not under the pickup, and so would not go with it.
  worldSpaceUi = ShowEffect(FindTemplate("Prefabs/UI/RewardIcon"), {.parent = Battle().UIPlaceObj});
  if (!worldSpaceUi) return;
  worldSpaceUi->Get<Image>()->SetSprite(look.icon);
  worldSpaceUi->SetLocalScale(Vec3(look.iconSize));
  worldSpaceUi->Get<PointFollower>()->Follow(Owner());
}

// Where there is no hero it stays where it has fallen.
void AddItemC::OnStart() {
  if (!Battle().playerStatus) return;
  hero_ = Battle().playerStatus->Owner();
  // The flight begins after 1.2 seconds at the usual speed, and after 0.5 at a higher one.
  const float waitFlyTime = flySpeed_ > kUsualFlySpeed ? 0.3f : 1;
  CallAfter(Owner(), waitFlyTime + 0.2f, [this] { isGoToHero_ = true; });
}

void AddItemC::Step() {
  const Vec3 place = Owner().Position();
  if (!isGoToHero_ || !hero_) {
    Fall();
  } else if (!full) {
    // The goal is at resting height below or beside the hero's own position, so the pickup glides
    // along the ground whatever his height.
    const Vec3 goal(hero_->Position().x, kRestingHeight, hero_->Position().z);
    Owner().SetPosition(MoveTowards(place, goal, flySpeed_ * Clock::Delta()));
  } else {
    Owner().SetPosition(place + kUp * kRiseSpeed * Clock::Delta());
    // Cleared so that the fall after the rise starts from rest, not with speed left from the last
    // bounce.
    velocity_ = Vec3(0);
    uptime_ -= Clock::Delta();
    // Half a second at speed 5 lifts it about 2.5. Afterwards nothing sets isGoToHero_ again, so
    // it stays where it lands, and a new touch tries Take once more.
    isGoToHero_ = uptime_ > 0;
  }
  shadowObj->SetPosition(Owner().Position() * Vec3(1, 0, 1));
}

void AddItemC::Fall() {
  velocity_.y -= kGravity * Clock::Delta();
  Vec3 place = Owner().Position() + velocity_ * Clock::Delta();
  if (place.y < kRestingHeight) {
    place.y = kRestingHeight;
    // Each landing keeps 0.4 of the speed and turns the vertical part round: falling at 5 becomes
    // rising at 2.
    velocity_ *= Vec3(kBounce, -kBounce, kBounce);
  }
  Owner().SetPosition(place);
}

void AddItemC::OnContact(Collider& other) {
  if (IsHeroObject(other.Owner())) Take();
}

void AddItemC::TakeAll() {
  if (!Battle().playerStatus) return;
  // Goes through the same Take as a touch, so equipment without room is refused here too.
  for (const Ref<AddItemC>& item : FindComponents<AddItemC>()) item->Take();
}

void AddItemC::Take() {
  // A taken pickup exists for another second and can be touched again; without this test its
  // reward would be booked twice.
  if (isGet_) return;
  isGet_ = AddItemToPlayer();
  full = !isGet_;
  Owner().Get<SoundSource>()->Play();
  shadowObj->SetActive(full);
  if (isGet_) return DestoryArward();
  ShowFloatingText(Owner().Position(), "装备已满", kCyan);
}

// False when there is no room for it.
bool AddItemC::AddItemToPlayer() {
  RunValues& run = Battle().Run();
  switch (itemID) {
    case PickupType::Stones: Battle().AddStone(itemNum); break;
    case PickupType::Equipment:
      if (!equipData) break;
      // Checked at the touch, not when the piece was drawn, because other finds may have filled
      // the bag since.
      if (!HasRoomForFoundPiece()) return false;
      run.outEquipDataList.push_back(equipData);
      break;
    case PickupType::Troop:
      if (rewardTroopId > 0) run.outTroopRewardList.push_back(rewardTroopId);
      break;
    case PickupType::Crystals:
    case PickupType::Coins: {
      int& purse = itemID == PickupType::Coins ? run.outCoin : run.outCrystal;
      purse = ClampedSum(purse, itemNum);
      if (run.wanfa == WanFaType::HuanJin) Battle().RefreshOuterRewardShow();
      break;
    }
  }
  return true;
}

// It lives on for the length of its sound.
void AddItemC::DestoryArward() {
  if (!textPopup.empty()) ShowFloatingText(Owner().Position(), textPopup, kCyan);
  Destroy(worldSpaceUi);
  qaShowList->SetActive(false);
  DestroyAfter(Owner(), 1);
}

}  // namespace ember
