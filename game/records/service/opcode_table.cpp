/*
 * Gives message types their numbers, each with an empty instance. The constructor enters the
 * records under fixed numbers; the dispatcher adds the requests as it loads their handlers.
 */
#include "game/records/service/opcode_table.h"

#include "engine/base/failure.h"
#include "game/data/player_records.h"

namespace ember {

OpcodeTypeComponent::OpcodeTypeComponent() {
  AddRecord<PlayerBaseDataServer>(101);
  AddRecord<PlayerOneEventDataServer>(102);
  AddRecord<PlayerBuduiData>(103);
  AddRecord<PlayerMailData>(104);
  AddRecord<PlayerFightReportData>(105);
  AddRecord<PlayerHeroData>(106);
  AddRecord<PlayerFormationData>(107);
  AddRecord<PlayerItemData>(108);
  AddRecord<PlayerSkillData>(109);
  AddRecord<HighPlayerData>(111);
  AddRecord<CaptiveData>(112);
  AddRecord<PlayerPVPBaseData>(113);
  AddRecord<PlayerPVPData>(114);
  AddRecord<PlayerFightData>(115);
}

void OpcodeTypeComponent::Add(uint16_t opcode, Entry entry) {
  // An entry already there is kept by emplace, so the same type may be added again, as for a
  // second handler, while another type fails.
  if (entries_.emplace(opcode, entry).first->second.type != entry.type) Fail("two messages have the opcode {}", opcode);
}

void OpcodeTypeComponent::Add(const RequestType& type) {
  Add(type.opcode, {type.id, type.make().Shared()});
  // A reply takes the number after its request. A plain Response marks a message without a reply
  // type of its own.
  if (type.replyId != typeid(Response)) Add(type.opcode + 1, {type.replyId, type.makeReply().Shared()});
}

uint16_t OpcodeTypeComponent::GetOpcode(std::type_index type) const {
  for (const auto& [opcode, entry] : entries_) {
    if (entry.type == type) return opcode;
  }
  return 0;
}

}  // namespace ember
