#include <chrono>

#include "core/start/GameRoot.h"
#include "core/states/GameState.h"
#include "core/states/GameStateMgr.h"
#include "core/time/TimeCount.h"
#include "core/time/TimeScaleSys.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Format.h"
#include "engine/scene/Engine.h"
#include "lua/CLuaSys.h"
#include "lua/interface/Families.h"

/// The game's state, its clocks and their texts, countdowns.
namespace brelm {
namespace {

template <auto method>
constexpr auto ofClock = forwarded<method, TimerSys>;

int GetMaxDayOfMonth(int year, int month) {
  if (year < 1 || year > 9999 || month < 1 || month > 12)
    throw InvalidArgument(concat("there is no month ", month, " of the year ", year));
  const std::chrono::year_month_day_last last = std::chrono::year(year) / month / std::chrono::last;
  return static_cast<int>(static_cast<unsigned>(last.day()));
}

// A countdown lies in a box, so that the script's one is changed and not a copy.
float GetTimeCountValue(Boxed<TimeCount>* count) { return count ? static_cast<float>(count->value.Value()) : -1; }
void SetTimeCountValue(Boxed<TimeCount>* count, float seconds) {
  if (count) count->value.SetValue(seconds);
}

void SysGCCollect() {
  if (const auto& scripts = CLuaSys::InstanceIfExists()) scripts->LuaFullGC();
}

}  // namespace

void registerWrapTime(WrapBuilder& wrapSys) {
  wrapSys.function("GameStateMgr_GetCurStateType", forwarded<&GameStateMgr::GetCurStateType>)
      .function("GameState_GetLevelStateType", &GameState::GetLevelStateType)
      .function("GameIsPause", forwarded<&GameRoot::m_bePause>)
      .function("SetTimeScaleSysBaseTimeScale", forwarded<&TimeScaleSys::SetBaseTimeScale>)
      .function("SysGCCollect", &SysGCCollect)
      .function("QuitGame", &Engine::quit);

  wrapSys.function("TimerSys_GetCurrentDateTime", ofClock<&TimerSys::GetCurrentDateTime>)
      .function("GetCurrentTimeStamp", ofClock<&TimerSys::GetCurrentDateTimeLong>)
      .function("TimerSys_GetCurrentDoubleTime", ofClock<&TimerSys::GetCurrentDoubleTime>)
      .function("GetCurrentMillTimeStamp", ofClock<&TimerSys::GetCurrentDateMTimes>)
      .function("TimerSys_GetCurDateTimeLocalLong", ofClock<&TimerSys::GetCurDateTimeLocalLong>)
      .function("TimerSys_GetCurrentHMSTime", ofClock<&TimerSys::GetCurrentHMSTime>)
      .function("TimerSys_GetCurrentYear", ofClock<&TimerSys::GetCurrentYear>)
      .function("TimerSys_GetCurrentMonth", ofClock<&TimerSys::GetCurrentMonth>)
      .function("TimerSys_GetCurrentDay", ofClock<&TimerSys::GetCurrentDay>)
      .function("TimerSys_GetCurrentWeekOfDay", ofClock<&TimerSys::GetCurrentWeekOfDay>)
      .function("TimerSys_GetMaxDayOfMonth", &GetMaxDayOfMonth)
      .function("GetLeftSecondsByFive", ofClock<&TimerSys::GetLeftSecondsByFive>)
      .function("Timer_GetOpenSrvDays", ofClock<&TimerSys::GetOpenServerDays>)
      .function("GetTimeNow", +[] { return Clock::unixMilliseconds() / 1000; });

  wrapSys.function("Timer_GetCurrentTimeStrHM", ofClock<&TimerSys::GetCurrentTimeStrHM>)
      .function("TimeSys_ChangeSecondToMS", &TimerSys::ChangeSecondToMS)
      .function("BrelmTools_GetTimeFormatStr", &BrelmTools::GetTimeFormatStr, false)
      .function("TimerSys_GetChineseStr", &TimerSys::GetUnitChineseTimeStr, false)
      .function("TimerSys_GetCurrentChineseStrYear", ofClock<&TimerSys::GetCurrentChineseStrYear>)
      .function("TimerSys_GetCurrentChineseStrMonth", ofClock<&TimerSys::GetCurrentChineseStrMonth>)
      .function("TimerSys_ToCHYearMonthDay", &TimerSys::GetTimeCH_YMD);

  registerEnum<TimeCountType>("TimeCountType", {"ScaledNormal", "ScaledReal", "UnScaledReal"});
  wrapSys.function(
             "GetNewTimeCount", +[](TimeCountType type) { return TimeCount(type); })
      .function("GetTimeCountValue", &GetTimeCountValue)
      .function("SetTimeCountValue", &SetTimeCountValue);
}

}  // namespace brelm
