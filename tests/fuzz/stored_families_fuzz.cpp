// Any text is either refused with the reader's own error, or read as a family that survives writing and reading again.
#include <cstdint>
#include <cstdlib>

#include "game/records/service/families.h"
#include "game/records/service/stored_form.h"

namespace ember {
namespace {

template <class Family>
void ReadAs(std::string_view text, Family family) {
  try {
    family = ReadFamily<Family>(text);
  } catch (const JsonError&) {
    return;
  }
  const std::string written = WriteFamily(family);
  if (WriteFamily(ReadFamily<Family>(written)) != written) std::abort();
}

}  // namespace
}  // namespace ember

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  const std::string_view text(reinterpret_cast<const char*>(bytes), size);
  std::apply([&](auto... family) { (ember::ReadAs(text, family), ...); }, ember::AllFamilies());
  return 0;
}
