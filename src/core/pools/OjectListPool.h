/*
 * Keeps idle units for reuse. `Fetch` hands out the unit stored last and calls the factory when
 * none is idle; `Store` ends the unit's life before keeping it.
 */
#pragma once
#include "Ground.h"

namespace brelm {

/// A stack of idle units. Its limit only warns.
template <class T>
class OjectListPool {
 public:
  using Factory = Delegate<Ptr<T>()>;

  OjectListPool(int expansionLimit, Factory unitFactory)
      : m_ExpansionLimit(expansionLimit), m_UnitFactory(std::move(unitFactory)) {}

  Ptr<T> Fetch() {
    if (m_Units.empty()) return m_UnitFactory();
    // Moved out before the pop, so that the list keeps no reference to a unit in use.
    Ptr<T> unit = std::move(m_Units.back());
    m_Units.pop_back();
    return unit;
  }
  void Store(const Ptr<T>& unit) {
    if (m_Units.count() > m_ExpansionLimit) Log::error("stack count out limit");
    if (unit.raw()) unit.raw()->endLife();
    m_Units.add(unit);
  }
  void Clear() { m_Units.clear(); }

 private:
  List<Ptr<T>> m_Units;
  int m_ExpansionLimit;
  Factory m_UnitFactory;
};

}  // namespace brelm
