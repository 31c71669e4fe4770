#pragma once
#include <array>

#include "combat/buffs/BuffSelector.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResBuff;
}  // namespace brelm_resource

namespace brelm {

/// The buffs that an actor refuses, by id, type or kind. Counted, so that each source lets go for itself.
class BuffImmunity {
 public:
  void AddImmune(const BuffSelector& buffs) { ++Immune(buffs.by)[buffs.number]; }
  /// What was never added stays as it is.
  void RemoveImmune(const BuffSelector& buffs);

  bool CheckImmune(const ResBuff& row) const;

 protected:
  void ClearImmunity() { *this = {}; }

 private:
  using Counts = OrderedMap<int, int>;
  Counts& Immune(BuffSelector::By by) { return m_immune[static_cast<size_t>(by)]; }
  bool IsImmune(BuffSelector::By by, int number) const {
    return m_immune[static_cast<size_t>(by)].valueOr(number, 0) > 0;
  }

  std::array<Counts, 3> m_immune;
};

}  // namespace brelm
