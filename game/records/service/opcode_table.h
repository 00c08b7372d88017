// Every message type has a number of its own: the records, each request with its reply, and the one-way messages.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <typeindex>

#include "game/records/message_base.h"

namespace ember {

class OpcodeTypeComponent {
 public:
  // Knows the records.
  OpcodeTypeComponent();
  // Throws for an opcode that another type has.
  void Add(const RequestType& type);

  // 0 for a type that has none.
  uint16_t GetOpcode(std::type_index type) const;
  // Both throw for an unknown opcode. The instance is an empty message.
  std::type_index GetType(uint16_t opcode) const { return entries_.at(opcode).type; }
  std::shared_ptr<void> GetInstance(uint16_t opcode) const { return entries_.at(opcode).instance; }

 private:
  struct Entry {
    std::type_index type;
    std::shared_ptr<void> instance;
  };

  void Add(uint16_t opcode, Entry entry);
  template <class Record>
  void AddRecord(uint16_t opcode) {
    Add(opcode, {typeid(Record), std::make_shared<Record>()});
  }

  std::map<uint16_t, Entry> entries_;
};

}  // namespace ember
