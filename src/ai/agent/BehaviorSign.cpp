/*
 * Stores signs with their end on the agent's clock, announces additions as events and drops
 * expired ones on update.
 */
#include "ai/agent/BehaviorSign.h"

#include "ai/agent/BrBehaviorTree.h"
#include "core/events/EventSys.h"

namespace brelm {

void BehaviorSign::AddSign(int sign, VInt stayTime) {
  if (!m_bTree) throw InvalidOperation("who has no tree yet keeps no signs");
  const VInt end = stayTime < VInt::zero ? stayTime : m_bTree->m_curTime + stayTime;
  if (!m_currentAISign.add(sign, end)) {
    VInt& known = m_currentAISign.at(sign);
    // An endless sign is stored as a negative end, which is below any timed end, so a timed call
    // replaces it.
    if (stayTime < VInt::zero || known < end) known = end;
  }
  EventSys::AddEvent(EEventType::AddAISign, box(sign));
}

void BehaviorSign::UpdateSign() {
  for (const auto& [sign, end] : m_currentAISign) {
    if (end >= VInt::zero && end <= m_bTree->m_curTime) m_currentAISign.remove(sign);
  }
}

void BehaviorSign::Release() {
  BaseBehaviorFunction::Release();
  m_currentAISign.clear();
}

}  // namespace brelm
