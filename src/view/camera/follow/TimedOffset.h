#pragma once
#include "Ground.h"

namespace brelm {

/// A value that goes to its goal within a time, and then back to 0.
class TimedOffset {
 public:
  /// One that runs goes on from where it is, and stays at the goal when that is the same.
  void Start(double now, float time, float goal);
  /// One that runs goes on from its old goal. Nothing happens without time.
  void StartFromGoal(double now, float time, float goal);
  /// The way back takes `returnTime`, or as long as the way out.
  float Update(double now, float returnTime = 0);

 private:
  double m_beginTime = 0;
  float m_time = 0;
  float m_start = 0, m_goal = 0, m_value = 0;
  bool m_isRecovery = false;
};

}  // namespace brelm
