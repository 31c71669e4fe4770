#pragma once

#include <string>

#include "Ground.h"
#include "core/systems/SystemModuleMgr.h"
#include "engine/base/Containers.h"

namespace engine {
class Transform;
}

namespace brelm {

class HeadObjectSys;
class InstanceObject;
class SceneActor;

/// What actors say, in a bubble over the head: one for each at most, until it is taken away or he leaves sight.
///
/// In the main city a bubble begins at once. Elsewhere they queue: one begins in a frame, and only so many within some
/// seconds of the server's clock.
class HeadBubbleModule : public ISystemModule {
 public:
  /// Past the queue. A bubble that shows keeps its text; one that still loads takes the new one.
  void UpdateBubbleInfoField(SceneActor* actor, const std::string& text);
  /// With all that he has waiting.
  void RemoveBubbleInfoField(SceneActor* actor);
  /// Switch the bubble that he has on, with another text, or off. Nothing happens when he has none.
  void ShowBubbleMsg(const SceneActor& actor, const std::string& text) const;
  void HideBubbleMsg(const SceneActor& actor) const;
  /// What waits in the queue stays.
  void Clear();

  void Init() override;
  void SetParent(Object* parent) override;
  void Reset() override { Clear(); }
  void Release() override;
  void Update() override;
  void LateUpdate() override;

 private:
  struct ActorBubbleField {
    Ptr<Transform> m_bubbleTrans;
    /// It begins as due.
    float m_alphaUpdateTimer = 1;
  };
  struct ActorBubbleInfo {
    LifePtr<SceneActor> m_SceneActor;
    std::string m_bubbleStr;
  };

  void Request(SceneActor* actor, const std::string& text);
  void StartNextInQueue();
  void CreateChatItemCallBack(const Ptr<InstanceObject>& instance, int64_t serialID);
  void SetBubbleInfoField(ActorBubbleField& field, const SceneActor& actor, const std::string& text) const;
  void Place(ActorBubbleField& field, const SceneActor& actor, bool scalesBehindCamera) const;

  HeadObjectSys* m_parentInstance = nullptr;
  Ptr<Transform> m_bubbleCam;
  /// By serial id: those that show, and the texts of those that load.
  OrderedMap<int64_t, ActorBubbleField> m_actorBubbleLabels;
  OrderedMap<int64_t, std::string> m_actorBubbleContent;

  List<ActorBubbleInfo> m_actorBubbleInfos;
  /// So many may begin within so many seconds.
  int m_maxShowNum = 0, m_timeCell = 1;
  /// When these seconds began, 0 while they do not run, and how many have begun since.
  int64_t m_startShowTimeStamp = 0;
  int m_curTotalShowNum = 0;
};

}  // namespace brelm
