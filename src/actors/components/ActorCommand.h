#pragma once
#include <typeindex>

#include "actors/components/ActorComponent.h"
#include "core/events/FastEvent.h"
#include "engine/math/Vector3.h"

namespace brelm {

class ActorCommandComponent;
class SceneActor;

/// News for an actor's commands, which know it by its exact class.
struct CommandEvent {
  virtual ~CommandEvent() = default;
};

/// Where somebody else has the actor.
struct ReplicateMoveEvent : CommandEvent {
  Vector3 m_Pos;
  int m_Dir = 0;
  float m_Speed = 0;
};

/// A small behaviour that an ActorCommandComponent runs on its actor.
class ActorCommand : public Object {
 public:
  virtual void Initialize() {}
  virtual void OnActorInst() {}
  virtual void OnActorUnInst() {}
  virtual void OnActorInSight() {}
  virtual void OnActorOutSight() {}
  virtual void UnInitialize() {}
  virtual void Update(float /*deltaTime*/) {}

  ActorCommandComponent* m_ActorCommandComponent = nullptr;
};

/// Holds an actor's commands and brings them their events. No actor has one unless somebody adds it.
class ActorCommandComponent : public ActorComponent {
 public:
  using Handler = Delegate<void(const CommandEvent&)>;

  /// A second command of the same class is ignored.
  void AddActorCommand(const Ptr<ActorCommand>& command);
  void SendCommand(const CommandEvent& event);
  template <class Event>
  void RegisterCommandEvent(const Handler& handler) {
    m_CommandEventRouter[typeid(Event)].RegisterHandler(handler);
  }
  template <class Event>
  void UnRegisterCommandEvent(const Handler& handler) {
    if (auto* handlers = m_CommandEventRouter.get(typeid(Event))) handlers->UnRegisterHandler(handler);
  }

  /// Drops the commands.
  void UnInitialize() override;
  void Update(float deltaTime) override;
  void OnActorInSight() override;
  void OnActorOutSight() override;

 private:
  List<Ptr<ActorCommand>> m_ActorCommands;
  OrderedMap<std::type_index, FastEvent<Handler>> m_CommandEventRouter;
};

/// Walks the actor to where a ReplicateMoveEvent has it.
class SyncMove : public ActorCommand {
 public:
  void Initialize() override;
  void UnInitialize() override;

 private:
  void OnReplicateMove(const CommandEvent& event);

  SceneActor* m_SceneActor = nullptr;
};

}  // namespace brelm
