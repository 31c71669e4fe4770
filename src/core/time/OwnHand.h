#pragma once
#include "core/time/LockStep.h"

namespace brelm {

/// While it lives, this client acts for its player, as he could at any time by hand. It may do so while the logic of a
/// frame runs, but no other client does it with it.
class OwnHand {
 public:
  explicit OwnHand(bool acts = true) : m_wasInTick(LockStep::IsInLogicTick()) {
    if (acts) LockStep::Current().isInLogicTick = false;
  }
  ~OwnHand() { LockStep::Current().isInLogicTick = m_wasInTick; }
  OwnHand(const OwnHand&) = delete;

 private:
  const bool m_wasInTick;
};

}  // namespace brelm
