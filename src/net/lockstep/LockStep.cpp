#include "net/lockstep/LockStep.h"

#include "core/settings/Constants.h"
#include "core/start/GameRoot.h"
#include "engine/scene/Clock.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

bool LockStep::IsOn() { return CacheLuaVariable::Shared().m_isLockStepServer; }
int LockStep::Frame() { return IsOn() ? LockStepNetMsgLogic::GetCurServerFrame() : Clock::frameCount(); }
bool LockStep::IsInLogicTick() { return GameRoot::isUpdatingLogic(); }

bool LockStep::IsLogging() { return Constants::ENABLE_LOCKSTEP_LOG(); }
void LockStep::WriteLog(const std::string& line) { LockStepManager::Instance()->WriteFile(LOG_NAME, line); }

}  // namespace brelm
