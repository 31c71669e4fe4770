#pragma once
#include "Ground.h"

namespace engine {
class Animator;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class SampleFollowTarget;

/// Copies of one model that run after it and play what it plays. They are made once, and then only shown and hidden.
class GhostInstance {
 public:
  /// `prepare` gets the first copy before it wakes, and the others are made from that. None without a source.
  void Init(const Ptr<Transform>& source, int count, const Delegate<void(const Ptr<SceneObject>&)>& prepare);
  void Destory();

  int Count() const { return m_ghosts.count(); }
  const Ptr<SceneObject>& Ghost(int index) const { return m_ghosts[index].object; }
  /// A model that comes back from its pool has another animator.
  bool Follows(const Ptr<Transform>& source) const { return m_sourceTarget == source && m_targetAnimator; }
  bool IsShown() const { return m_enbale; }

  // A copy that is not there is passed over.
  void SetGhostSpeed(int index, float speed);
  /// Onto the source.
  void SetGhostPosition(int index);
  /// Below 0 it runs after the source, else after the copy before it.
  void UpdateFollowTarget(int index, int target);

  void Enable() { Show(true); }
  void Disable() { Show(false); }
  void HideByLayer(bool hide);
  void Update();

 private:
  struct GhostItem {
    Ptr<SceneObject> object;
    Ptr<Animator> animator;
    Ptr<SampleFollowTarget> follower;
    /// The state that was copied last.
    int32_t m_curAniHash = -1;
  };

  void Show(bool show);

  LifePtr<Transform> m_sourceTarget;
  Ptr<Animator> m_targetAnimator;
  List<GhostItem> m_ghosts;
  bool m_enbale = false;
};

}  // namespace brelm
