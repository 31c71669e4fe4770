#include "actors/components/ActorCommand.h"

#include "actors/SceneActor.h"
#include "actors/components/movement/MoveTypes.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "map/paths/SceneNavRequest.h"

namespace brelm {

void ActorCommandComponent::AddActorCommand(const Ptr<ActorCommand>& command) {
  for (const Ptr<ActorCommand>& held : m_ActorCommands) {
    if (typeid(*held) == typeid(*command)) return;
  }
  command->m_ActorCommandComponent = this;
  command->Initialize();
  m_ActorCommands.add(command);
}

void ActorCommandComponent::SendCommand(const CommandEvent& event) {
  if (auto* handlers = m_CommandEventRouter.get(typeid(event))) handlers->Invoke(event);
}

void ActorCommandComponent::UnInitialize() {
  for (const auto& command : walk(m_ActorCommands)) {
    command->UnInitialize();
    command->m_ActorCommandComponent = nullptr;
  }
  m_ActorCommands.clear();
}

void ActorCommandComponent::Update(float deltaTime) {
  for (const auto& command : walk(m_ActorCommands)) command->Update(deltaTime);
}

void ActorCommandComponent::OnActorInSight() {
  for (const auto& command : walk(m_ActorCommands)) command->OnActorInSight();
}

void ActorCommandComponent::OnActorOutSight() {
  for (const auto& command : walk(m_ActorCommands)) command->OnActorOutSight();
}

void SyncMove::Initialize() {
  m_SceneActor = dynamic_cast<SceneActor*>(m_ActorCommandComponent->GetBaseOwner());
  m_ActorCommandComponent->RegisterCommandEvent<ReplicateMoveEvent>(bind(this, &SyncMove::OnReplicateMove));
}

void SyncMove::UnInitialize() {
  m_ActorCommandComponent->UnRegisterCommandEvent<ReplicateMoveEvent>(bind(this, &SyncMove::OnReplicateMove));
  m_SceneActor = nullptr;
}

void SyncMove::OnReplicateMove(const CommandEvent& event) {
  constexpr float kNearEnoughSqr = 0.01f;
  const Vector3& position = static_cast<const ReplicateMoveEvent&>(event).m_Pos;
  if (!m_SceneActor || (position - m_SceneActor->GetPosition()).lengthSquared() <= kNearEnoughSqr) return;
  EventSys::AddEvent(EEventType::NavGotoPos, make<SceneNavRequest>(VInt3(position), m_SceneActor, nullptr,
                                                                   Constants::DEFAULT_NAV_STOPPING_DISTANCE,
                                                                   SceneNavType::Manual, EMoveType::Run));
}

}  // namespace brelm
