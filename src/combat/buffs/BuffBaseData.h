#pragma once
#include "Ground.h"

namespace brelm {

/// What the interface knows of a standing buff. Times are seconds of the actor clock.
class BuffBaseData : public Object {
 public:
  int m_buffSeq = 0, m_id = 0;
  float m_startTime = 0, m_buffLastTime = 0;
  int m_buffStackCount = 0;
};

}  // namespace brelm
