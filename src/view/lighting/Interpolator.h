#pragma once
#include "Ground.h"
#include "engine/scene/Clock.h"

namespace brelm {

/// Takes a value from a source to a destination, by game time. Its owner steps it once in a frame.
template <class T>
class Interpolator {
 public:
  /// The progress may pass 1 in the last step.
  using Blend = T (*)(const T& source, const T& destination, float progress);

  explicit Interpolator(Blend blend, Delegate<void(const T&)> callback = nullptr)
      : m_Func(blend), m_callBackFunc(std::move(callback)) {}

  /// `speed` is the progress of a second.
  void Start(const T& source, const T& destination, float speed) {
    m_SrcValue = source;
    m_DestValue = destination;
    m_Speed = speed;
    Start();
  }
  void Start() { m_IsStarted = true, m_IsPause = false, m_T = 0; }
  void Stop() { m_IsStarted = m_IsPause = false; }
  void Pause(bool isPaused) { m_IsPause = isPaused; }
  bool IsStartWorking() const { return m_IsStarted; }
  bool IsStop() const { return !m_IsStarted; }
  bool IsPaused() const { return m_IsPause; }

  /// Tells whether there is a new value. The step after the one that has reached the destination ends the run.
  bool Update(T& value) {
    if (!m_IsStarted || m_IsPause) return false;
    if (m_T >= 1) return m_IsStarted = false;
    m_T += m_Speed * Clock::delta();
    value = m_Func(m_SrcValue, m_DestValue, m_T);
    if (m_callBackFunc) m_callBackFunc(value);
    return true;
  }
  bool Update() {
    T value{};
    return Update(value);
  }

  T m_SrcValue{}, m_DestValue{};

 private:
  Blend m_Func;
  Delegate<void(const T&)> m_callBackFunc;
  float m_T = 0, m_Speed = 0;
  bool m_IsStarted = false, m_IsPause = false;
};

}  // namespace brelm
