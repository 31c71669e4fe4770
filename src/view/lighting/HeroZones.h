#pragma once
#include "Ground.h"

namespace brelm {

/// The zones of one kind in which the hero stands. Where they overlap, he sees the one that he has entered last; what
/// others do in them changes nothing. A zone leaves when it ends.
template <class Zone>
struct HeroZones {
  static HeroZones& Shared() { return processState<HeroZones>(); }

  void Enter(Zone* zone) {
    entered.remove(zone);
    entered.add(zone);
  }
  /// The one that he sees now; none outside of them all.
  Zone* Latest() const { return entered.empty() ? nullptr : entered.back(); }

  List<Zone*> entered;
  /// Two that blended at once would fight over the value.
  Zone* blending = nullptr;
};

}  // namespace brelm
