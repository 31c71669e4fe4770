#pragma once
#include "actors/components/SceneActorComponent.h"
#include "engine/math/Vector3.h"

namespace brelm {

class ImpostorData;

/// Shows a flat picture that stands or walks in place of a monster who is too far away for a model.
class ActorImpostorComponent : public SceneActorComponent {
 public:
  void InitData(const Ptr<CreateActorParam>& data) override;
  void Update(float deltaTime) override;
  void OnActorInSight() override;
  void OnActorOutSight() override;
  void OnActorDestory() override;

 private:
  void Show();
  void Hide();
  void Follow();

  Ptr<ImpostorData> m_impostor;
  Vector3 m_lastPos;
  int m_lastOperationFrame = 0;
};

}  // namespace brelm
