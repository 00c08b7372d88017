#pragma once

// Rows of the GlobalSet table that the code names.
namespace ember::globalSetTypeNum {

inline constexpr int ChouSkillPrice = 1002;
inline constexpr int ChouBuduiPrice = 1003;
inline constexpr int HeroRefreshExpPrice = 1004;
inline constexpr int EquipdazaoPrice = 1009;
inline constexpr int EquipdUpstatPrice = 1010;
inline constexpr int KaifuHuodongAward = 1014;
inline constexpr int FirstSkillGroups = 1016;  // the bonds that are open from the start
inline constexpr int SkillGroupPace = 1017;    // every Value1 chapters, Value2 more bonds
inline constexpr int TradingArea = 1018;       // Value1 offers; Value2 the seconds of the three boxes

}  // namespace ember::globalSetTypeNum
