#pragma once
#include "battle/BaseSceneComponent.h"
#include "engine/math/Vector3.h"
#include "map/paths/SceneNavRequest.h"

namespace engine {
class Transform;
}

namespace brelm {

class STaskNpcInfo;

/// The part of a map that walks actors to a place, an NPC or another player, tells who asked when they are there, and
/// begins the talk with an NPC. The walking itself is a state of the actor.
///
/// The second parameter of the events TaskNavEvent, UI_Msg_PostionTalkStart and MoveToPlayerNavEvent is called on
/// arrival: a boxed `Delegate<void()>`, or a function of the scripts.
class SceneNavComponent : public BaseSceneComponent {
 public:
  static bool m_NavMeshEnable() { return false; }

  void Enter() override;
  void QuickEnter() override { Enter(); }
  void Leave() override;
  void Release() override { ClearCameraTimer(); }
  void Reset() override { ClearCameraTimer(); }
  bool isUpdate() const override { return false; }

  /// In place of the actor's request before.
  void HandleNavRequest(const Ptr<SceneNavRequest>& request);
  Ptr<SceneNavRequest> GetNavRequest(int64_t serialId) const { return m_navRequestDic.valueOr(serialId, nullptr); }

  /// Takes the camera to the NPC's talk view, a moment from now.
  void NpcActorAddCameraPos(int npcId, bool isTask, int taskId, int talkType);
  void SetCameraPos(const Ptr<Transform>& root, int npcId, bool isTask, int taskId, int talkType);
  void ClearCameraTimer();

  /// Turns the hero to the actor, unless he still looks as the last call has left him.
  void LookAtNPC(SceneActor* actor);
  /// Where the hero may stand in front of the target, a little to one side.
  static Vector3 NearestLeftOrRightPos(SceneActor* target);

  // ---- Events
  void HostGoToPos(const Ptr<Object>& request, const Ptr<Object>&);
  void HandleMoveNormal(const Ptr<Object>& info, const Ptr<Object>& callback) { HandleMove(info, callback, false); }
  void HandleMoveJustArrive(const Ptr<Object>& info, const Ptr<Object>& callback) { HandleMove(info, callback, true); }
  void HandleMoveToPlayer(const Ptr<Object>& player, const Ptr<Object>& callback);
  void HandleNavSuccessful(const Ptr<Object>& success, const Ptr<Object>& actor);
  void HandleCameraForceMoveToNpc(const Ptr<Object>& npcId, const Ptr<Object>&);

 private:
  void HandleMove(const Ptr<Object>& info, const Ptr<Object>& callback, bool justArrive);
  void BeginTalk(const STaskNpcInfo& talk, bool isBuildNpc, bool justArrive);

  OrderedMap<int64_t, Ptr<SceneNavRequest>> m_navRequestDic;
  Vector3 oldDir;
  int timerSeq = 0;
};

}  // namespace brelm
