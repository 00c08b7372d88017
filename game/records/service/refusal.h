// How a rule of the service says no. The dispatcher turns it into the reply's error and message.
#pragma once

#include <string_view>

#include "game/records/message_base.h"

namespace ember {

struct Refusal {
  int error;
  std::string_view message;
  // A shortage is no fault, for some screens leave the test of the balance to the service.
  bool isFault = error != ErrorCode::ERR_GoldNotEnough;
};

inline constexpr Refusal kNoRole{ErrorCode::ERR_NotNickUser, ""};
inline constexpr Refusal kDataError{ErrorCode::ERR_DBException, "服务器 数据错误"};
inline constexpr Refusal kUnreadableRecords{ErrorCode::ERR_DBException, "存档数据无法读取，原数据已保留"};
inline constexpr Refusal kBadRequest{ErrorCode::ERR_DBException, "玩家发送 数据错误"};
inline constexpr Refusal kNoSuchReward{ErrorCode::ERR_DBException, "数据错误"};
inline constexpr Refusal kNoTrainingGround{ErrorCode::ERR_DBException, "训练场配置错误"};
inline constexpr Refusal kNoSuchGiftCode{ErrorCode::ERR_DBException, "兑换码不存在", false};
inline constexpr Refusal kTooLittleCurrency{ErrorCode::ERR_GoldNotEnough, "货币不足"};
inline constexpr Refusal kTooFewCards{ErrorCode::ERR_GoldNotEnough, "部队卡片不足"};
inline constexpr Refusal kTooFewSkillPoints{ErrorCode::ERR_GoldNotEnough, "技能点不足"};
inline constexpr Refusal kTooLittleEnergy{ErrorCode::ERR_GoldNotEnough, "体力不足"};
inline constexpr Refusal kHighestLevel{ErrorCode::ERR_GoldNotEnough, "等级已满"};

[[noreturn]] inline void Refuse(Refusal refusal) { throw refusal; }

}  // namespace ember
