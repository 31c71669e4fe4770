#pragma once
#include "Ground.h"
#include "actors/SceneActor.h"

namespace brelm {

/// A buff id together with an actor, as the key of a map.
struct BuffComCDData {
  int GetHashCode() const {
    const uint32_t actor = m_parentCreature ? m_parentCreature->GetHashCode() : 0;
    return static_cast<int>(static_cast<uint32_t>(m_buffID) + actor);
  }
  bool operator==(const BuffComCDData& other) const {
    return m_buffID == other.m_buffID && m_parentCreature.get() == other.m_parentCreature.get();
  }

  int m_buffID = 0;
  LifePtr<SceneActor> m_parentCreature;
};

}  // namespace brelm
