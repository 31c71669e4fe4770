#include "net/lockstep/actions/LockStepData.h"

#include "actors/SceneActor.h"

namespace brelm {

LockStepMonsterGenerateData LockStepMonsterGenerateData::FullSpeedRun(int64_t rid, int cardID) {
  LockStepMonsterGenerateData change;
  change.m_mid = cardID;
  change.m_redUid = rid;
  change.m_redMonsterId = FULL_SPEED_RUN;
  return change;
}

LockStepMonsterGenerateData LockStepMonsterGenerateData::BuffAreaReached(int64_t rid, int cardID, int buffID) {
  LockStepMonsterGenerateData change = FullSpeedRun(rid, cardID);
  change.m_redMonsterId = BUFF_AREA_REACHED;
  change.m_redLv = buffID;
  change.m_blueUid = 1;
  return change;
}

MonsterTrapData::MonsterTrapData(List<int64_t> targetIDs, int64_t trapID, bool isDestory)
    : m_ListTargetID(std::move(targetIDs)), m_lgTrapID(trapID), m_isDestory(isDestory) {}

MonsterTrapData::MonsterTrapData(SceneActor* trap, const List<SceneActor*>& targets, int buffID, bool isAddBuff)
    : m_lgTrapID(trap->m_uniqueID), m_nBuffID(buffID), m_isAddBuff(isAddBuff) {
  for (const SceneActor* target : targets) {
    if (target) m_ListTargetID.add(target->m_uniqueID);
  }
}

MonsterTrapData::MonsterTrapData(SceneActor* trap, SceneActor* target)
    : MonsterTrapData(trap, List<SceneActor*>{target}, 0, true) {
  m_isDestory = true;
}

}  // namespace brelm
