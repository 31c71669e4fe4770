#include "view/effects/SpringBoneSys.h"

#include "engine/effects/SpringManager.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void SpringBoneSys::Init(const List<Ptr<SpringManager>>& managers) {
  Clear();
  for (const Ptr<SpringManager>& manager : managers) {
    if (manager && m_managerDic.add(manager->type, manager)) manager->setEnabled(false);
  }
  m_enableState = ESpringManagerType::None;
}

void SpringBoneSys::Init(const Ptr<SceneObject>& root) {
  Init(root ? root->componentsInChildren<SpringManager>(/*inactiveToo=*/true) : List<Ptr<SpringManager>>());
}

void SpringBoneSys::Clear() {
  m_managerDic.clear();
  m_enableSpringNum = 0;
}

bool SpringBoneSys::IsEnable(ESpringManagerType type) const {
  return (static_cast<int>(type) & static_cast<int>(m_enableState)) > 0;
}

void SpringBoneSys::SetEnable(ESpringManagerType mask, bool smooth) {
  if (m_managerDic.empty()) return;
  int state = 0;
  m_enableSpringNum = 0;
  for (const auto& [type, manager] : m_managerDic) {
    if (!manager) continue;
    const bool swings = type & static_cast<int>(mask);
    if (swings && smooth) manager->smooth();
    manager->setEnabled(swings);
    if (!swings) continue;
    state |= type;
    ++m_enableSpringNum;
  }
  m_enableState = static_cast<ESpringManagerType>(state);
}

void SpringBoneSys::EnableSingle(ESpringManagerType type, bool enable) {
  const int bits = static_cast<int>(type), state = static_cast<int>(m_enableState);
  const Ptr<SpringManager> manager = m_managerDic.valueOr(bits, nullptr);
  if (!manager || IsEnable(type) == enable) return;
  manager->setEnabled(enable);
  m_enableState = static_cast<ESpringManagerType>(enable ? state | bits : state ^ bits);
  m_enableSpringNum += enable ? 1 : -1;
}

void SpringBoneSys::SetInSightStatus(bool visible) {
  for (const auto& [type, manager] : m_managerDic) {
    if (manager) manager->inSight = visible;
  }
}

void SpringBoneSys::ForceStopUpdate(bool stop) {
  for (const auto& [type, manager] : m_managerDic) {
    if (manager) manager->forceStop = stop;
  }
}

}  // namespace brelm
