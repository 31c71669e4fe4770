#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class BaseSceneActor;
class InstanceObject;

/// Chooses between an actor's fine (normal) and coarse (low) model by his distance from the hero. With low shadows the
/// coarse one stays beside the fine one, unseen and in the same pose, to cast the shadow.
class ActorLodController : public Object {
 public:
  struct State {
    bool m_isEnableCSM = false;
  };
  static State& Shared() { return processState<State>(); }
  /// Decides anew whether the current map has cascaded shadows, and with them coarse models.
  static void UpdateIsEnableCSM();
  static bool IsEnableCSM() { return Shared().m_isEnableCSM; }

  static constexpr float LOD_DISTANCE_SQ = 225;

  /// The actor owns it.
  explicit ActorLodController(BaseSceneActor* actor) : m_actor(actor) {}

  void Init(bool enable, bool enableLowShadow);
  bool CheckNeedLodModel() const { return m_enableLod; }
  bool CheckEnableLowModelShadow() const { return m_enableLowShadow; }
  bool IsNormalModel() const { return m_isNormalModel; }
  Ptr<SceneObject> GetLowQualityModel() const;
  const Ptr<InstanceObject>& GetLowQualityInstanceObject() const { return m_lowQualityInstanceObject; }
  const std::string& NormalResPath();
  const std::string& LowResPath();

  /// Loads the coarse model ahead; false when there is none.
  bool StartLoadLodModel(bool isSync);
  /// It has arrived. None switches all this off for the actor.
  void SetLodLowModel(const Ptr<InstanceObject>& instance);

  /// Every frame.
  void UpdateLodState();
  /// A model has arrived; tells whether it is still wanted. A fine one that is not goes back to its pool.
  bool UpdateIsNormalModel(const Ptr<InstanceObject>& instance, bool isNormal);
  void UpdateLowAnimatorCullingMode();

  /// Around a change of the actor's model or weapon.
  void StopAndPauseLodChange();
  void ResetPauseLodChange() { m_isPauseChange = false; }

  void OnUnInst();
  void OnDestory();
  void Clear();

 private:
  void StartChange();
  void KeepLowModelAnimated(bool keep);

  BaseSceneActor* const m_actor;
  /// What is shown, and what is wanted.
  bool m_isNormalModel = true, m_isNormalState = true;
  bool m_enableLod = false, m_enableLowShadow = false, m_isPauseChange = false;
  std::string m_normalResPath, m_lowResPath;
  Ptr<InstanceObject> m_lowQualityInstanceObject;
};

}  // namespace brelm
