#include "battle/triggers/ConditionTriggerSys.h"
#include "battle/Fight.h"
#include "battle/triggers/ConditionTriggerHandles.h"
#include "schema/tables/scene_triggers.h"

namespace brelm {

namespace {

template <class Handle>
Ptr<BaseConditionTriggerHandle> createHandle() {
  return make<Handle>();
}

struct HandleKind {
  ConditionTriggerType type;
  Ptr<BaseConditionTriggerHandle> (*create)();
  int m_CounditionCount;
  EEventType m_ListenEvent;
};

constexpr HandleKind kHandleKinds[] = {
    {ConditionTriggerType::EnterSingleFuben, createHandle<EnterSingleFubenHandle>, 1, EEventType::CloseSceneLoading},
    {ConditionTriggerType::SingleFubenMeetMonster, createHandle<SingleFubenMeetMonsterHandle>, 4,
     EEventType::OnCreateMonster},
    {ConditionTriggerType::SingleFubenMonsterDead, createHandle<SingleFubenMonsterDeadHandle>, 4,
     EEventType::SceneMonsterDeath},
    {ConditionTriggerType::SingleFubenMonsterHpChange, createHandle<SingleFubenMonsterHpChangeHandle>, 5,
     EEventType::UI_Msg_UpdateCreatureHP},
    {ConditionTriggerType::SingleFubenMoveToNextState, createHandle<SingleFubenChangeBatchPass>, 3,
     EEventType::SceneMoveToNextState},
    {ConditionTriggerType::SingleFubenDeathCount, createHandle<SingleFubenDeathCountHandle>, 2,
     EEventType::UI_Msg_KillMonsterAdd},
};

}  // namespace

void ConditionTriggerSys::Init() {
  for (const HandleKind& kind : kHandleKinds) {
    const auto handle = m_Handles[kind.type] = kind.create();
    handle->m_eevent = kind.m_ListenEvent;
    handle->m_ConditionParamCount = kind.m_CounditionCount;
    handle->Init();
  }
}

void ConditionTriggerSys::Release() {
  for (const auto& [type, handle] : std::exchange(m_Handles, {})) {
    handle->ClearTimer();
    EventSys::RemoveHander(handle.raw());
  }
}

void ConditionTriggerSys::HandleGotoMap() {
  const auto rows = TableLoader::Instance()->GetTable<ResConditionTriggerList>();
  for (const auto& [type, handle] : m_Handles) {
    handle->ClearTimer();
    // Serial ids begin anew on each map.
    handle->Reset();
    handle->m_TypeResInfo.clear();
    for (const auto& row : rows) {
      const bool fits =
          row->conditionType == static_cast<int>(type) && row->conditionParam.count() >= handle->m_ConditionParamCount;
      if (fits && row->conditionParam[0] == Fight::Map().m_currentMapId) handle->m_TypeResInfo.add(row);
    }
    const auto listener = bind(handle, &BaseConditionTriggerHandle::EventHandler);
    EventSys::RemoveHandleByEventType(handle->m_eevent, listener);
    if (!handle->m_TypeResInfo.empty()) EventSys::AddHandler(handle->m_eevent, listener);
  }
  TableLoader::Instance()->UnloadTable<ResConditionTriggerList>();
}

void ConditionTriggerSys::ResetTriggers() {
  for (const auto& [type, handle] : m_Handles) handle->Reset();
}

}  // namespace brelm
