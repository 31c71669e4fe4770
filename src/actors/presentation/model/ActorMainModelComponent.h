#pragma once
#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"
#include "engine/math/Vector3.h"

namespace engine {
class BoxCollider;
class CharacterController;
class Transform;
class WeaponTrail;
}  // namespace engine

namespace brelm {

class ActorLookAtController;
class ActorTransformCacher;
class SceneBlock;
class SpringBoneSys;

/// Takes over the actor's model when it arrives, and knows its parts and measures. Without a model operations do
/// nothing and bones are none.
class ActorMainModelComponent : public SceneActorComponent,
                                public IActorInstComponent,
                                public IActorLodChangeComponent {
 public:
  static constexpr Vector3 ShadowLocalPosition{0, 0.1f, 0};
  /// Hair and cloth swing within this squared distance of the hero.
  static constexpr float MaxEnableSpringBoneDis = 225;
  static constexpr bool IsCharacterControllerEnable() { return true; }

  ActorMainModelComponent();

  void UnInitialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void OnActorInSight() override { SetSpringBoneEnable(true); }
  void OnActorOutSight() override { SetSpringBoneEnable(false); }
  void OnActorInst() override;
  void OnActorAfterInst() override;
  void OnActorUnInst() override;
  void OnLodChangeInst(bool isNormal) override;

  // ---- Parts. The empty name is the model itself; what lies below the first node named `excludePath` is passed over.

  Ptr<Transform> GetTrans(std::string_view boneName, std::string_view excludePath = {}) const;
  Ptr<Transform> GetTrans(const Ptr<Transform>& findRoot, std::string_view boneName,
                          std::string_view excludePath = {}) const;
  /// In the skeleton only.
  Ptr<Transform> GetTransFromRootNode(std::string_view boneName, std::string_view excludePath = {}) const;
  List<Ptr<WeaponTrail>> GetTrailComponents() const;

  // ---- Measures

  Vector3 localScale() const { return m_scale * m_zoom; }
  void SetLocalScale(const Vector3& scale);
  /// Makes him larger for now: this model, and whichever comes.
  void SetZoom(float zoom);
  /// Lifts or shakes what is drawn, while the model stays.
  void SetRootNodePosition(float x, float y, float z);
  /// A rider's colliders sit lower.
  void UpdateCharacterControllerOnMount(bool on);

  // ---- Looks

  int rendererLayer() const;
  void SetRendererLayer(int layer);
  void SetActorLayer(int meshRendererLayer, int shadowLayer);
  void HideRenderHandle(bool show);
  void SetPlaneShadow(bool show);
  void SetShadowLocalPosition();
  bool CheckIsInCamera() const;
  void SetSpringBoneShowState(bool show);
  void UpdateModelSpringBoneShowState();

  Ptr<ActorTransformCacher> m_transCacher;
  Ptr<Transform> m_mainModelTrans, m_shadowTrans, m_rendererTrans;
  Ptr<CharacterController> m_mainCharacterController;
  Ptr<BoxCollider> m_BoxCollider;
  /// -1 without a model.
  VInt height = -1, radius = -1;
  const Ptr<SpringBoneSys> m_dySpringBoneSys;

 private:
  void InitInstanceComponents();
  void InitModelHeight();
  void ReplaceSkinnedMeshRendererMaterial();
  void AddNpcBoxClick();
  void InitSceneBlock();
  void InitSpringBones();
  void SetSpringBoneEnable(bool enable);
  void StartLookAt();
  void StopLookAt();
  void UpdateLookAt();

  Vector3 m_scale{-1, -1, -1};
  float m_zoom = 1;
  /// Without the zoom.
  VInt m_ownHeight;
  /// Zero leaves the model's own.
  Vector3 m_boxSize;
  Ptr<SceneBlock> m_sceneBlock;
  Ptr<ActorLookAtController> m_lookAtController;
  /// Counts the models, so that a late skin finds out whether it is still wanted.
  uint32_t m_modelNumber = 0;
  bool m_springBoneEnable = false, m_isModelShow = true, m_currentSpringBoneEnable = true;
};

}  // namespace brelm
