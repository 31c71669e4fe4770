/*
 * Notes when a combo hits the agent's current target and forgets it after a tuned time.
 */
#include "ai/agent/BehaviorHitRecord.h"

#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/agent/BrBehaviorTree.h"

namespace brelm {

void BehaviorHitRecord::HandleHitSuc(SceneActor* attacked, int combinBegin) {
  // Hits on others are ignored. Another hit by the same combo overwrites the end, so its time
  // starts again.
  if (attacked && attacked == m_bTree->m_target())
    m_currentHitCombo[combinBegin] = AiWorld::Now() + AiTuning::Thousandths(AiConstant::HitRecordStayTime);
}

void BehaviorHitRecord::Update() {
  for (const auto& [begin, end] : m_currentHitCombo) {
    if (end <= m_bTree->m_curTime) m_currentHitCombo.remove(begin);
  }
}

void BehaviorHitRecord::Release() {
  BaseBehaviorFunction::Release();
  ClearHitCombo();
}

}  // namespace brelm
