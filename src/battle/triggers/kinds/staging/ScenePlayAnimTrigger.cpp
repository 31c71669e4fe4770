#include "battle/triggers/kinds/staging/ScenePlayAnimTrigger.h"
#include "battle/Fight.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "schema/map/map_file.h"

namespace brelm {

bool ScenePlayAnimTrigger::Execute() {
  constexpr float kAtTheEnd = 0.99f;
  const List<Ptr<SceneObject>> tagged = SceneObject::findAllByTag(Text(2));
  Ptr<Transform> found;
  for (const Ptr<SceneObject>& object : tagged) {
    if (!found) found = Text(1).empty() ? object->transform() : Staging::Part(object, Text(1));
  }
  if (!found) {
    if (!tagged.empty())
      Log::error(concat("ScenePlayAnimTrigger  ID : ", m_config->ID, "  can't find  Tag tans:  ", Text(2)));
    return false;
  }
  Staging::EnsureShaderController(found);
  m_aimator = found->object()->componentInChildren<Animator>(true);
  if (!m_aimator) return false;
  if (!Shared().m_playedAnimators.contains(m_aimator)) Shared().m_playedAnimators.add(m_aimator);
  m_aimator->cullingMode = CullingMode::AlwaysAnimate;
  m_aimator->setEnabled(true);
  m_aimator->play(Text(0), 0, Flag(0) ? kAtTheEnd : 0);
  // Not every client of a shared battle shows the object.
  if (Fight::IsLockStep()) m_leftTime = Flag(0) ? VInt::zero : VInt(m_aimator->lengthOf(Text(0)));
  return true;
}

void ScenePlayAnimTrigger::Update(VInt deltaTime) {
  constexpr float kOver = 0.98f;
  if (!m_aimator) return EndExecute();
  if (Fight::IsLockStep()) {
    m_leftTime -= deltaTime;
    if (m_leftTime <= VInt::zero) EndExecute();
    return;
  }
  if (const AnimatorStateInfo state = m_aimator->currentState(); state.isName(Text(0)) && state.normalizedTime > kOver)
    EndExecute();
}

void ScenePlayAnimTrigger::EndExecute() {
  BaseSceneTrigger::EndExecute();
  if (m_aimator) m_aimator->setEnabled(false);
  EventSys::AddEventNow(EEventType::SceneTrigger_ScenPlayAnim_Finish, toValue(m_config->strParam).object());
  JudgePlayDoor();
}

void ScenePlayAnimTrigger::JudgePlayDoor() const {
  constexpr std::string_view kGate = "Gate";
  const std::string& name = Text(1);
  if (name.find(kGate) == std::string::npos) {
    if (name.find("EditBuilding_") != std::string::npos)
      EventSys::AddEventNow(EEventType::SetSceneDoorState, nullptr, box(true));
    return;
  }
  const auto id = Fight::Parse<int>(name.substr(kGate.size()));
  const Ptr<ReqMapItem> door = id ? MapDatas::Instance()->GetDoorStateByID(*id) : nullptr;
  if (door && (Text(0) == "open" || Text(0) == "close"))
    EventSys::AddEventNow(EEventType::SetSceneDoorState, door, box(Text(0) == "open"));
  if (!m_aimator) return;
  const Ptr<SceneObject> gate = m_aimator->object();
  gate->setActive(false);
  gate->setActive(true);
  Staging::RefreshBlock(gate, gate);
}

}  // namespace brelm
