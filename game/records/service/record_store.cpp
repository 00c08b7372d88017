/*
 * Sets several families as one step and deals with a text that cannot be read. Draft::Store writes
 * the changed copies through a Writes object, which notes the earlier text of each key. If a write
 * throws, the unwinding destroys that object and the earlier texts go back; Keep, reached after
 * the last write, cancels this.
 */
#include "game/records/service/record_store.h"

#include "engine/base/log.h"
#include "game/records/save_notices.h"
#include "game/records/service/refusal.h"

namespace ember {
namespace {

// Puts back what it has written, unless it is told to keep it.
class Writes {
 public:
  ~Writes() {
    for (auto& [key, old] : before_) {
      // Goes from the first write to the last, so a key may be set once per object: set twice, it
      // would end with the text between. Store keeps to this, with one copy per family.
      Guarded("putting a family back", [&] { old ? Preferences::SetText(key, *old) : Preferences::Remove(key); });
    }
  }
  void Set(std::string_view key, std::string text) {
    auto old = Preferences::Has(key) ? std::optional(Preferences::GetText(key)) : std::nullopt;
    Preferences::SetText(key, std::move(text));
    // Noted after SetText has returned, so a write that throws is not itself undone.
    before_.emplace_back(key, std::move(old));
  }
  void Keep() { before_.clear(); }

 private:
  std::vector<std::pair<std::string_view, std::optional<std::string>>> before_;
};

}  // namespace

void DataCacheComponent::RefuseDamaged(std::string_view name, const JsonError& error) {
  LogError("{} cannot be read: {}", name, error.what());
  Guarded("copying a damaged family",
          [&] { Preferences::SetText(fmt::format("{}.damaged", name), Preferences::GetText(name)); });
  Guarded("telling of a damaged family", &TellOfDamagedFamily);
  // Has to throw, for Get has no family to return after this call.
  Refuse(kUnreadableRecords);
}

bool DataCacheComponent::CanReadAll() {
  try {
    std::apply(
        []<class... Family>(const Family&...) { (ReadFamily<Family>(Preferences::GetText(Family::kName)), ...); },
        AllFamilies());
    return true;
  } catch (const JsonError&) {
    return false;
  }
}

void Draft::Store() const {
  Writes writes;
  const auto store = [&](const auto& copy) {
    if (copy.changed) writes.Set(copy.kName, WriteFamily(*copy.family));
  };
  std::apply([&](const auto&... copies) { (store(copies), ...); }, copies_);
  writes.Keep();
}

}  // namespace ember
