#include "core/CoreModule.h"

#include "core/CMonoData.h"
#include "core/GameInitializeMgr.h"
#include "core/GameRoot.h"
#include "core/GameStart.h"
#include "core/GameStateMgr.h"
#include "core/M2Utils/Pool/ScenePrefabObjectPool.h"
#include "core/RegisterSystem.h"

namespace brelm {

void registerCore() {
  RegisterSystem<GameStateMgr>();
  RegisterSystem<GameInitializeMgr>();
  registerComponent<BrMonobehaviour>("BrMonobehaviour");
  GameStart::Register();
  GameRoot::Register();
  registerComponent<CMonoData>("CMonoData").field("m_intParams", &CMonoData::m_intParams);
  registerComponent<M2Utils::Pool::ScenePrefabObjectPool>("M2Utils.Pool.ScenePrefabObjectPool")
      .field("Prefab", &M2Utils::Pool::ScenePrefabObjectPool::Prefab);
}

}  // namespace brelm
