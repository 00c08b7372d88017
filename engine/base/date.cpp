/*
 * Converts between seconds and calendar dates through the C library, whose years count from 1900
 * and whose months and days of the year count from 0.
 */
#include "engine/base/date.h"

#include <fmt/core.h>

#include <ctime>

namespace ember {
namespace {

Date Convert(std::time_t seconds, std::tm* (*split)(const std::time_t*, std::tm*)) {
  std::tm t{};
  // A year too large for the library gives the default Date, 1970/1/1.
  if (!split(&seconds, &t)) return {};
  return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec, t.tm_wday, t.tm_yday + 1};
}

}  // namespace

Date UtcDate(int64_t seconds) { return Convert(seconds, gmtime_r); }
Date LocalDate(int64_t seconds) { return Convert(seconds, localtime_r); }

// Ignores weekday and dayOfYear. Month 13 becomes January of the next year.
int64_t UtcSeconds(const Date& date) {
  std::tm t{date.second, date.minute, date.hour, date.day, date.month - 1, date.year - 1900};
  return timegm(&t);
}

std::string LongTimeText(const Date& date) {
  return fmt::format("{:02}:{:02}:{:02}", date.hour, date.minute, date.second);
}

std::string DateTimeText(const Date& date) {
  return fmt::format("{}/{}/{} {}", date.year, date.month, date.day, LongTimeText(date));
}

}  // namespace ember
