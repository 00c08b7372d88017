// Seconds since 1970 (UTC) as dates of the calendar.
#pragma once

#include <cstdint>
#include <string>

namespace ember {

struct Date {
  int year = 1970, month = 1, day = 1;
  int hour = 0, minute = 0, second = 0;
  int weekday = 4;  // 0 is Sunday
  int dayOfYear = 1;
};

// For a fixed zone, add its offset to the seconds.
Date UtcDate(int64_t seconds);
int64_t UtcSeconds(const Date& date);
// In the device's time zone.
Date LocalDate(int64_t seconds);

// 09:05:03
std::string LongTimeText(const Date& date);
// 2026/1/5 09:05:03
std::string DateTimeText(const Date& date);

}  // namespace ember
