#pragma once
#include "Ground.h"

namespace engine {
class Transform;
}

namespace brelm {

class EyeLookAt;
class HeadLookAt;

/// Turns the hero's head and eyes to the camera. Bones that the model lacks are left out.
class ActorLookAtController : public Object {
 public:
  struct State {
    bool EnableActorLookAt = false;
  };
  static State& Shared() { return processState<State>(); }

  void Init(const Ptr<Transform>& rootNode);
  void UpdateLookAt(const Ptr<Transform>& targetNode);
  /// The bones get their pose back.
  void Close();

 private:
  Ptr<HeadLookAt> m_headLookAt;
  List<Ptr<EyeLookAt>> m_eyeLookAts;
};

}  // namespace brelm
