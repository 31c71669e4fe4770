#pragma once
#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Lets the player tap an actor in a town: the hero walks to an NPC and talks, or to another player and looks at him; a
/// hero who stands about says his line. The walking is asked of SceneNavComponent.
class ActorClickComponent : public SceneActorComponent, public IActorInstComponent, public IActorLodChangeComponent {
 public:
  void OnActorInSight() override;
  void OnActorOutSight() override;
  void UnInitialize() override;
  void OnActorInst() override { Attach(); }
  void OnActorUnInst() override { Detach(); }
  void OnBeforeLodChange(bool) override { Detach(); }
  void OnLodChangeInst(bool) override { Attach(); }

  /// The mount can be tapped too.
  void RideOn(const Ptr<SceneObject>& mount);

  /// `bClick` is false when an event stands in for the tap.
  void HandleClickEvent(int talkType, bool bClick);
  void HandleClickNPC(const Ptr<Object>& npcId, const Ptr<Object>& talkType);
  void ClickPlayerInfo();
  static void GotoTaskNpc(int npcId, int taskId, int talkId, int talkType, bool bClick,
                          const Delegate<void()>& arrived);
  static void MoveToPlayer(SceneActor* actor, const Delegate<void()>& arrived);
  static bool CheckNeedShieldByMapType() { return false; }

 private:
  void Attach();
  void Detach();
  void Listen(const Ptr<SceneObject>& object);

  Ptr<SceneObject> m_tapped;
};

}  // namespace brelm
