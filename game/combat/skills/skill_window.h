// A unit's skills. It holds each at one or more levels, of which the highest counts, and books that row by its kind:
// active skills fill the eight slots and are cast, passive ones change the unit's values for as long as it holds them,
// auras act once a second.
//
// A row's icon chooses its effect; docs/combat.md says what a new skill needs.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "game/combat/skills/passives.h"
#include "game/combat/skills/skill_setting.h"
#include "game/combat/unit/status.h"

namespace ember {

class ExampleActor;

// Skills that the rules know by their id.
inline constexpr int kKnowledgeSkill = 527;
inline constexpr int kRebirthSkill = 538;
inline constexpr int kAngelSkill = 548;
inline constexpr int kReviveSkill = 549;
inline constexpr int kCompanionSkill = 565;
inline constexpr int kTimeBackSkill = 569;

// Whether an aura of this icon does anything.
bool HasAuraEffect(std::string_view icon);

// By skill id, in the order of learning.
using SkillBook = OrderedMap<int, Rec<Skills>>;

// What the passive skills make each hit leave on its target; worked out when the book changes.
struct OnHitMarks {
  int plunder = 0;
  int plunderChance = 0;
  float geSongZhe = 0;
  float moFaJin = 0;
};

class SkillWindowC : public Component {
 public:
  static constexpr int kOrder = kSkillsOrder;
  static constexpr int kSlots = 8;

  // The book (skill_window.cpp). A skill list reads "503+2|508+1", an entry "503+2".
  void InitCreatureSkill(StatusC& unit, std::string_view skills);
  // For heroes: with bonds.
  void InitPlayerSkill(StatusC& unit, std::string_view skills);
  // Of a skill that is held, `isUpSkill` raises that level by one; else the level is held besides.
  void AddOrUpdatePlayerSkill(std::string_view entry, bool isUpSkill);
  // Nothing for a level that is not held.
  void RemoveSkill(std::string_view entry);
  // The highest at which it holds the skill; 0 for one that it does not hold.
  int LevelOf(int skillId) const;
  // False for one more active skill than there are slots.
  bool CanLearn(const Skills& skill) const;
  void CopySkillsFrom(const SkillWindowC& other);
  // A skill that a transformation has lent. The dead keep a rebirth, until it is used up or they are reset.
  void GiveBackSkill(std::string_view entry);
  void GiveBackKeptRebirth();
  // A rebirth has been used: the skill leaves the book, without its effect being taken off.
  void UseUpRebirth();
  // Cooldowns, timers and glows.
  void ResetSkillStates();
  void ResetTianshiZhiLiUses();
  // Links the player's hero to his controls, and fills their buttons.
  void InitPlayerMobile(Ref<ExampleActor> controls);

  // Passive skills are on, off, or off but for those that last from fight to fight. Both do nothing twice.
  void RemovePassiveEffects(bool preservePersistentLeaderEffects);
  void ReapplyPassiveEffects();
  void TriggerBattlePassiveSummons();

  // Casting (skill_casts.cpp).
  void AIMagicDo();
  // At `skillSpawnPos`, if the skill is cast at a place. The cooldown is the caller's business.
  void MagicSkill(int slot);
  void SetManualSkillTarget(int slot, Ref<StatusC> target);
  std::vector<Ref<StatusC>> FindInRangeUnit(int magicRange, bool isFineEnemy) const;
  // Casts slot `magicIndex` at `magicPos` after a moment; StatusC::DoSkillAni calls it.
  void DoMagic();

  // Bonds (skill_bonds.cpp). Draws a skill that a begun bond lacks, at first of the nearly complete ones, and each
  // only once; 0 when there is none.
  int GetNotHaveFetterSkillId();

  void OnCreated() override { myStatuss = Owner().Get<StatusC>(); }
  void Step() override;

  // For all slots.
  EMBER_FIELDS(castEffect_, soundEffect_, manaCost_)

  Ref<StatusC> myStatuss;
  Ref<ExampleActor> exActor;  // only for the player's hero

  std::string mySkills;                                          // the list that it was set up from
  OrderedMap<int, std::vector<int>> mySkillDict;                 // the levels held of each skill
  std::vector<int> NewStudySkills;                               // learnt since the set-up
  SkillBook zhudongSkillDict, beidongSkillDict, chixuSkillDict;  // active, passive, auras
  OnHitMarks onHitMarks;

  std::array<SkillSetting, kSlots> skill;
  std::array<float, kSlots> skillCdList{};  // of automatic casts
  Vec3 skillSpawnPos{0};
  int magicIndex = 0;
  Vec3 magicPos{0};

  OrderedMap<int, std::vector<int>> fetterShowDict;  // the children held of each begun bond
  std::vector<int> oldUseFetterList;                 // what the complete bonds grant
  bool learnsBondSkills = false;                     // and so holds them; on a board, cards grant them

 private:
  enum class Passives { Off, PersistentOnly, On };

  void InitSkill(StatusC& unit, std::string skills);
  void LayDownBook();
  SkillBook* BookFor(const Skills& row);
  void Book(const Rec<Skills>& row);
  void Unbook(int id);
  void FinishBookChange();
  void FillSlots();
  void ShowSlotsOnButtons(bool withNumbers);
  void SwitchPassives(Passives wanted);

  bool IsUsable(int slot) const;
  int CooldownOf(const SkillSetting& slot) const;
  void CastWhenDue();
  Routine LateDoMagic(int slot, Vec3 place);
  Ref<StatusC> TakeTarget(int slot);

  // skill_auras.cpp
  void TickAuras();
  void CountFellows();
  void Radiate(const Rec<Skills>& aura);
  void EndAura(const Skills& aura);

  void InitPlayerSkillFetter();
  void AddSkillFetter(int skillId);
  void CheckFetterRemove(int skillId);
  void LeaveBond(int bond, int skillId);
  void CheckFetterCanUse();
  void ClearBonds();
  void ShowBonds();

  Template castEffect_ = nullptr;
  std::string soundEffect_;
  int manaCost_ = 0;

  Passives passives_ = Passives::Off;
  KeptAmounts keptAmounts_;
  std::string keptRebirth_;

  float timeIndex_ = 0;    // since the auras last acted
  float aiTimeIndex_ = 0;  // since it last thought of casting
  int manualSkillTargetIndex_ = -1;
  Ref<StatusC> manualSkillTarget_;
  OrderedMap<std::string, Ref<Object>> guangVfxDict_;  // the glow of each aura, by icon
  int critFromFellows_ = 0;                            // by how much the aura of humans has changed the critical chance

  std::vector<int> notHaveFetterList_, notHaveHighFetterList_;
  Ref<Object> bondGlow_;
};

}  // namespace ember
