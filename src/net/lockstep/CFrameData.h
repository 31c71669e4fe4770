#pragma once
#include "Ground.h"

namespace brelm {

/// The frame for which a value is kept: the rendered one or, if asked for on a lockstep map, the server's. Several of
/// those may run within one rendered frame, so battle logic must ask for them.
int frameDataKey(bool isLockStep);

/// A value that is computed at most once per frame.
template <class T>
class CFrameData {
 public:
  explicit CFrameData(Delegate<T()> func) : m_func(std::move(func)) {}

  const T& ReturnValue(bool isLockStep = false) const {
    if (const int frame = frameDataKey(isLockStep); frame != m_lastInvokeFrame) {
      m_value = m_func();
      m_lastInvokeFrame = frame;
    }
    return m_value;
  }
  /// Holds for the rest of the frame that was last computed.
  void SetValue(T value) { m_value = std::move(value); }
  void Dirty() { m_lastInvokeFrame = -1; }

 private:
  mutable T m_value{};
  mutable int m_lastInvokeFrame = -1;
  Delegate<T()> m_func;
};

/// A value that takes at most one change per frame: the first.
template <class T>
class CFrameChangeData {
 public:
  using CFunc = Delegate<T(T)>;

  explicit CFrameChangeData(CFunc func) : m_func(std::move(func)) {}

  /// Keeps what the function makes of the value.
  void SetValue(T value, bool isLockStep = false) {
    if (const int frame = frameDataKey(isLockStep); frame != m_lastInvokeFrame) {
      m_value = m_func(std::move(value));
      m_lastInvokeFrame = frame;
    }
  }
  const T& ReturnValue() const { return m_value; }
  void Reset() { m_value = T{}; }
  void Dirty() { m_lastInvokeFrame = -1; }

 private:
  int m_lastInvokeFrame = -1;
  CFunc m_func;
  T m_value{};
};

}  // namespace brelm
