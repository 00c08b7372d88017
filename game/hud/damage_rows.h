// What the meter in a fight and the statistics of the result share: a row for each kind of creature, with a bar for its
// share of all, and two tabs for the damage dealt and the damage taken.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/draw/sprite.h"
#include "engine/object/object.h"
#include "game/combat/unit/kinds.h"

namespace ember {

class Button;
class Image;
class Label;
class Rect;

enum class DamageStatisticViewType { Damage, BearDamage };

inline constexpr int kDamageTypeCount = 3;

// What the units of one kind have done over some time.
struct DamageTotals {
  int64_t Of(DamageStatisticViewType view) const;

  std::array<int64_t, kDamageTypeCount> dealt{};  // by DamageType
  int64_t taken = 0;
};

struct UnitDamageStatisticData {
  int CreatureId = 0;
  std::string UnitName;
  DamageTotals round, wholeBattle;  // of the last fight, and of the level
};

class DamageProgress : public Component {
 public:
  // "999", "9.9K", "1.2W"; never rounded up.
  static std::string FormatStatisticValue(int64_t value);

  void Initialize(UnitDamageStatisticData record, Sprite icon);
  void AddDamage(int damage, DamageType type);
  void AddBearDamage(int damage);
  // `all` is the sum of all rows in that view.
  void Refresh(const DamageTotals& totals, DamageStatisticViewType view, int64_t all);

  EMBER_FIELDS(UnitName, AllDamage, UnitIcon, ProgressImageRoot, MvpIcon, damageTypeColors, BearDamageProgressColor)

  Ref<Label> UnitName, AllDamage;
  Ref<Image> UnitIcon;
  Ref<Rect> ProgressImageRoot;  // as wide as a whole bar; a child for each DamageType
  Ref<Object> MvpIcon;
  std::vector<Color> damageTypeColors;
  Color BearDamageProgressColor = Color::Hex(0xff0000);

  UnitDamageStatisticData data;
  std::array<int, 2> stableOrder{};  // breaks ties, by view
};

class DamageRows : public Component {
 public:
  void ShowDamageTongji() { SwitchView(DamageStatisticViewType::Damage); }
  void BearTongjiTongji() { SwitchView(DamageStatisticViewType::BearDamage); }

  void OnCreated() override;

  EMBER_FIELDS(DamageTongji_Btn, BearTongji_Btn, rowTemplate, DamageProgressRoot)

  Ref<Button> DamageTongji_Btn, BearTongji_Btn;
  Ref<DamageProgress> rowTemplate;
  Ref<Object> DamageProgressRoot;

 protected:
  using Span = DamageTotals UnitDamageStatisticData::*;

  virtual void RefreshDamageProgresses() = 0;
  // The largest first.
  std::vector<Ref<DamageProgress>> Ranking(Span span, DamageStatisticViewType view) const;
  void ShowRanking(Span span);

  std::vector<Ref<DamageProgress>> damageProgresses_;
  DamageStatisticViewType currentViewType_ = DamageStatisticViewType::Damage;

 private:
  void SwitchView(DamageStatisticViewType view);
  void StyleTabs();
};

}  // namespace ember
