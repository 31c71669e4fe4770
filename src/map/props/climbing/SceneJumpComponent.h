#pragma once
#include "battle/BaseSceneComponent.h"

namespace engine {
class Transform;
}

namespace brelm {

class SceneJumpPoint;

/// The part of a map that has its jump points, and lets the hero jump when the player takes the offer.
class SceneJumpComponent : public BaseSceneComponent {
 public:
  void AddData(const Ptr<ReqMapItem>& item) override;
  void PreEnter() override { Clear(); }
  void Enter() override;
  void Leave() override;
  void Update() override;
  bool isUpdate() const override { return true; }

  /// A point without a landing spot is passed over.
  void AddJumpPoint(const Ptr<ReqMapItem>& item, const Ptr<Transform>& parent, const std::string& name);
  void HandleJumpPoint(const Ptr<Object>& actor, const Ptr<Object>& point);

 private:
  void Clear();

  List<Ptr<ReqMapItem>> m_data;
  List<Ptr<SceneJumpPoint>> m_pointList;
  Ptr<Transform> m_jumpRootTrans;
};

}  // namespace brelm
