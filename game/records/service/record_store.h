// The record store: each family is one text among the preferences. Nothing is cached, so whoever gets a family owns
// it, and a change that is not set is lost. Only handlers use it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "game/records/service/families.h"
#include "game/records/service/stored_form.h"

namespace ember {

// The service's clock: the device's calendar.
inline int64_t ClientNowSeconds() { return Clock::CalendarSeconds(); }
// The same, as records hold it.
inline int TimeStamp() { return static_cast<int>(ClientNowSeconds()); }

class DataCacheComponent {
 public:
  // A new family when none is stored. One that cannot be read is never taken for missing: its text stays, is copied
  // to "<name>.damaged", the player is told, and the request is refused.
  template <class Family>
  static Family Get() {
    try {
      return ReadFamily<Family>(Preferences::GetText(Family::kName));
    } catch (const JsonError& error) {
      RefuseDamaged(Family::kName, error);
    }
  }
  template <class Family>
  static bool Has() {
    return Preferences::Has(Family::kName);
  }
  // Tells nobody.
  static bool CanReadAll();
  // Throws when the text is refused; the old one stays.
  template <class Family>
  static void Set(const Family& family) {
    Preferences::SetText(Family::kName, WriteFamily(family));
  }

 private:
  [[noreturn]] static void RefuseDamaged(std::string_view name, const JsonError& error);
};

// The working copies of a handler that changes several families. Each is read when it is first asked for; Store sets
// all that were asked for to be changed, or none of them. A handler that ends before that has changed nothing.
class Draft {
 public:
  template <class Family>
  const Family& Read() {
    auto& family = std::get<Copy<Family>>(copies_).family;
    return family ? *family : family.emplace(DataCacheComponent::Get<Family>());
  }
  template <class Family>
  Family& Change() {
    Read<Family>();
    auto& copy = std::get<Copy<Family>>(copies_);
    copy.changed = true;
    return *copy.family;
  }
  // Whatever is stored now.
  template <class Family>
  void Replace(Family family) {
    std::get<Copy<Family>>(copies_) = {std::move(family), true};
  }
  void Store() const;

 private:
  template <class Family>
  struct Copy {
    static constexpr std::string_view kName = Family::kName;
    std::optional<Family> family;
    bool changed = false;
  };
  template <class... Family>
  static std::tuple<Copy<Family>...> CopiesOf(std::tuple<Family...>);

  decltype(CopiesOf(AllFamilies())) copies_;
};

}  // namespace ember
