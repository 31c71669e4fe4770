#include "battle/flow/SceneTimeCountDownComponent.h"
#include "battle/Fight.h"
#include "battle/flow/BattleConstants.h"
#include "battle/statistics/PVPFightInfoSys.h"
#include "core/systems/SystemManager.h"
#include "lua/calls/PvpCalls.h"

namespace brelm {

namespace {

bool isDuel() { return isOnMap(MapKind::PVP1V1, MapKind::PVP_PK1V1, MapKind::NUMERICALPEAKEDNESS); }

}  // namespace

void SceneTimeCountDownComponent::EnterLogic() {
  CSCallLua::BattleFieldSys_SetBattleCountTimeStart(false);
  SystemManager::Instance()->RegisterUpdateLogic(bind(this, &SceneTimeCountDownComponent::UpdateLogic));
  EventSys::AddHandler(EEventType::OnPVPBattleStart, bind(this, &SceneTimeCountDownComponent::HandleBattleStart));
  if (!Fight::IsLockStep()) return StartCount();
  if (isDuel()) Fight::EnableAI(false);
  m_needTime = false;
}

void SceneTimeCountDownComponent::HandleBattleStart(EventArg, EventArg) {
  m_prepareTime = isDuel() ? ConstantsData::GetIntValue(BattleConstants::kPrepareSeconds) : -1;
  if (isDuel()) Fight::EnableAI(m_prepareTime <= VInt::zero);
  StartCount();
  if (Fight::IsLockStep()) PVPFightInfoSys::Instance()->Init();
}

void SceneTimeCountDownComponent::StartCount() {
  m_needTime = true;
  m_currentFightTime = VInt::zero;
  m_lastCountDownSec = -1;
  CSCallLua::BattleFieldSys_SetBattleCountTimeStart(true);
}

void SceneTimeCountDownComponent::Update() {
  Fight::IsLockStep() ? PVPFightInfoSys::Instance()->Update() : UpdateLogic(Fight::FrameTime());
}

void SceneTimeCountDownComponent::UpdateLogic(const VInt& deltaTime) {
  if (!m_needTime) return;
  m_currentFightTime += deltaTime;
  const int second = m_currentFightTime.ceilToInt();
  if (std::exchange(m_lastCountDownSec, second) == second) return;
  if (m_prepareTime > VInt::zero && m_prepareTime <= m_currentFightTime) {
    m_prepareTime = VInt::negativeOne;
    Fight::EnableAI(true);
  }
  EventSys::AddEventNow(EEventType::UI_Msg_TimeCount, box(true), box(second));
}

void SceneTimeCountDownComponent::Leave() {
  // A duel that is left before it has begun must not take its stillness along.
  if (isDuel() || m_prepareTime > VInt::zero) Fight::EnableAI(true);
  Release();
  CSCallLua::BattleFieldSys_SetBattleCountTimeStart(false);
}

void SceneTimeCountDownComponent::Release() {
  SystemManager::Instance()->UnRegisterUpdateLogic(bind(this, &SceneTimeCountDownComponent::UpdateLogic));
  EventSys::RemoveHander(this);
}

}  // namespace brelm
