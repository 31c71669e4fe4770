#pragma once
#include "battle/BaseSceneComponent.h"
#include "engine/math/Vector3.h"

namespace engine {
class Transform;
}

namespace brelm {

class InstanceObject;

/// The part of a map that has its climb areas, and lets the hero climb when the player takes the offer.
class SceneClimbComponent : public BaseSceneComponent {
 public:
  /// The one hint that all areas share.
  struct State {
    Ptr<InstanceObject> m_climbSign;
    bool m_climbSignIsActive = false, m_isLoadingSign = false;
    Ptr<Transform> m_climbSignParent;
    Vector3 m_climbSignPosition;
  };
  static State& Shared() { return processState<State>(); }
  static void SetClimbSignActive(bool active, const Ptr<Transform>& parent, float x, float y, float z);

  void AddData(const Ptr<ReqMapItem>& item) override;
  void PreEnter() override { Clear(); }
  void Enter() override;
  void Leave() override;
  bool isUpdate() const override { return false; }

  void AddPointRoot(int index, const Ptr<ReqMapItem>& item);
  void HandleClimbPoint(const Ptr<Object>& actor, const Ptr<Object>& point);

 private:
  void Clear();

  List<Ptr<ReqMapItem>> m_data;
  Ptr<Transform> m_climbRootTrans;
};

}  // namespace brelm
