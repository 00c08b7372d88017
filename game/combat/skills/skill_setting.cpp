#include "game/combat/skills/skill_setting.h"

#include "game/combat/look/vfx.h"
#include "game/data/tables/unit_rows.h"

namespace ember {
namespace {

Template CastTemplate(const Skills& row) {
  const bool transforms = row.ID >= 301 && row.ID <= 349;
  const Template own = transforms ? nullptr : GetSkillPerfab(row.Icon);
  return own ? own : GetSkillPerfab("BianShen");
}

}  // namespace

SkillSetting SlotOf(const Rec<Skills>& row) {
  return {.row = row,
          .skillId = row->ID,
          .skillLv = row->Level,
          .skillName = row->Name,
          .skillIcon = row->Icon,
          .description = row->Detail,
          .skillPrefab = CastTemplate(*row),
          .skillSpawn = row->SpawnPlace != 0 ? BSpawnType::AtMouse : BSpawnType::FromPlayer,
          .skillBase = row->SkillBase,
          .skillFactor = row->SkillFactor,
          .isEffectByWisdom = row->IsEffectByWisdom,
          .MagicSys = static_cast<Elementala>(row->MagicSys),
          .magicRange = row->Range,
          .AOERange = row->AOERange,
          .impactType = row->ImpactType,
          .coolDown = row->Cooldown,
          .buffId = static_cast<BuffType>(row->BuffID),
          .buffHitChance = row->BuffHitChance,
          .buffValue1 = row->BuffBase,
          .buffValue2 = row->BuffBase2,
          .buffDuration = row->BuffDuration};
}

}  // namespace ember
