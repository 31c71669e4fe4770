#pragma once

namespace brelm {

/// What a countdown counts by: game time, game time that runs on during a pause, or real time.
enum class TimeCountType { ScaledNormal = 0, ScaledReal = 1, UnScaledReal = 2 };

/// Seconds that are left. It costs nothing while nobody reads it.
class TimeCount {
 public:
  TimeCount() = default;
  explicit TimeCount(TimeCountType type) : _TType(type) {}
  explicit TimeCount(int type) : TimeCount(static_cast<TimeCountType>(type)) {}

  /// Never below 0.
  double Value() const;
  /// Starts anew with so many seconds.
  void SetValue(double seconds);
  TimeCountType m_type() const { return _TType; }

 private:
  double Now() const;

  double m_curTime = 0;
  double m_count = 0;
  TimeCountType _TType = TimeCountType::ScaledReal;
};

}  // namespace brelm
