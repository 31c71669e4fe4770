/*
 * Derives calendar fields from the tick count by way of the chrono calendar, with whole days since
 * 1970 as the link between the two.
 */
#include "core/time/DateTime.h"

#include <chrono>

#include "engine/scene/Clock.h"

namespace brelm {
namespace {

using std::chrono::sys_days;

// Rounds down to the day, where the division alone rounds towards zero: one tick before 1970 gives
// 0 - 1 = -1, the last day of 1969. A midnight divides evenly and needs no correction.
sys_days dayOf(DateTime time) {
  return sys_days(std::chrono::days((time.Ticks() - DateTime::Epoch().Ticks()) / DateTime::kTicksPerDay -
                                    (time < DateTime::Epoch() && time.Ticks() % DateTime::kTicksPerDay != 0)));
}
std::chrono::year_month_day dateOf(DateTime time) { return dayOf(time); }

}  // namespace

DateTime DateTime::Now() { return DateTime(engine::Clock::utcTicks()); }
int DateTime::Year() const { return static_cast<int>(dateOf(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(dateOf(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(dateOf(*this).day())); }
int DateTime::DayOfWeek() const { return static_cast<int>(std::chrono::weekday(dayOf(*this)).c_encoding()); }
int DateTime::DayOfYear() const {
  const sys_days newYear = dateOf(*this).year() / std::chrono::January / 1;
  return static_cast<int>((dayOf(*this) - newYear).count()) + 1;
}

}  // namespace brelm
