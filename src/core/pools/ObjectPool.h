#pragma once
#include "Ground.h"

namespace brelm {

/// Ready-made units behind a cursor: `Fetch` and `Store` are one step and one array access. All units are made in
/// advance by the factory, and as many again whenever the pool runs dry, without an upper bound.
///
/// The last unit stored is the next one fetched. Callers clear their units; the pool stores them as they are.
template <class T>
class ObjectPool {
 public:
  using Factory = Delegate<Ptr<T>()>;

  /// The capacity must be at least 1.
  ObjectPool(int capacity, int expansionLimit, Factory unitFactory)
      : m_ExpansionLimit(expansionLimit), m_UnitFactory(std::move(unitFactory)) {
    if (capacity < 1) throw InvalidArgument(concat("A pool cannot have the capacity ", capacity));
    Grow(capacity);
  }

  Ptr<T> Fetch() {
    if (m_UnitPos == m_Units.size()) Grow(m_Units.size());
    return m_Units[m_UnitPos++];
  }

  /// The unit need not be one of this pool. It is dropped when no unit is out.
  void Store(const Ptr<T>& unit) {
    if (unit.raw()) unit.raw()->endLife();
    if (m_WaitCount != 0) {
      Pulse(unit);
    } else if (m_UnitPos > 0) {
      m_Units[--m_UnitPos] = unit;
    }
  }

  /// Asks for a unit that another user hands over with its `Store`: one handed over before, or none.
  Ptr<T> Wait() {
    ++m_WaitCount;
    return m_WaitUnitPos > 0 ? m_Units[--m_WaitUnitPos] : nullptr;
  }

  int UnitPos() const { return static_cast<int>(m_UnitPos); }

 private:
  void Grow(size_t count) {
    std::vector<Ptr<T>> units;
    units.reserve(m_Units.size() + count);
    units = m_Units;
    for (size_t i = 0; i < count; ++i) units.push_back(m_UnitFactory());
    m_Units.swap(units);
  }
  void Pulse(const Ptr<T>& unit) {
    m_Units.at(m_WaitUnitPos) = unit;
    ++m_WaitUnitPos;
    --m_WaitCount;
  }

  int m_ExpansionLimit;
  size_t m_UnitPos = 0;
  size_t m_WaitUnitPos = 0;
  int m_WaitCount = 0;
  std::vector<Ptr<T>> m_Units;
  Factory m_UnitFactory;
};

}  // namespace brelm
