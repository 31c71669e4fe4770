#pragma once
#include <memory>

#include "Ground.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Animator;
class BakedPlayer;
}  // namespace engine

namespace brelm {

class InstanceObjectModelParams;

/// The places in which a model keeps other instances that belong to it.
enum class InstanceObjectParamsID : int32_t {
  MonsterAnim = 0,
  LeftWeapon = 1,
  RightWeapon = 2,
  WeaponAnim = 3,
  Num = 4
};

/// One copy of an object template, lent by the pool. A model also keeps its parts here: its weapons and the holders of
/// its controllers. They stay with it while it is parked, so that the next user finds it armed.
class InstanceObject : public Object {
 public:
  enum class State : int32_t { OnResourceLoading = 0, Instantiated = 1, Recycled = 2, Destroyed = 3 };

  InstanceObject();
  ~InstanceObject() override;

  /// The instance whose object this is, or none.
  static Ptr<InstanceObject> Of(const Ptr<SceneObject>& gb);

  /// Of the request that makes it; 0 for one that was there at once.
  uint32_t m_instanceID = 0;
  /// Of the template, or the key of a merged model.
  std::string m_ResourcePrefabPath;
  /// None before the template has come, and after the end.
  Ptr<SceneObject> m_GameObject;
  State m_eState = State::OnResourceLoading;
  /// A placeholder has brought it into the tree of another instance, and nobody else knows of it.
  bool m_goesWithHost = false;
  /// The texture of the coat that a merged mount wears.
  std::string m_mountPattern;

  /// Gives the instance back to its pool, if it is in use.
  virtual void Recycle();
  /// Switches the object on, in the parent's place; without a parent it stays where it is in the world.
  void SetGoParent(const Ptr<Transform>& parentTrans);

  // ---- Animation

  /// That of the object itself, remembered from then on.
  const Ptr<Animator>& GetAnimator();
  const Ptr<BakedPlayer>& GetGPUSkinningPlayer();
  static void SetAnimator(const Ptr<SceneObject>& gb, const Ptr<Animator>& animator);
  void InitAnimator(InstanceObjectParamsID id);
  /// As for a model in the scene: on the game's clock, and no bone moves while it is unseen. It must have an animator.
  const Ptr<Animator>& InitAnimatorSetting();
  /// Until it is reverted.
  void SetAnimatorCullingModeToAlways();
  void RevertAnimatorCullingMode();
  /// Switches animator, baked player and the weapons' animators; nothing while the animator is not known.
  void EnableAnimator(bool enable);
  void EnableAnimatorHandle(bool enable);
  void SetWeaponAnimatorEnable(bool enable);
  /// It moves by the controller that it has as a part, else by that of its template.
  void FindController();

  // ---- Parts

  /// Another part in that place goes back to the pool. Holders of controllers are put out of sight.
  void SetDependObject(InstanceObjectParamsID id, const Ptr<InstanceObject>& obj);
  void SetDependObject(InstanceObjectParamsID id, const Ptr<SceneObject>& gb);
  Ptr<SceneObject> GetPart(InstanceObjectParamsID id) const;
  /// The part is a copy of that template. The model's controller counts only while its animator has one.
  bool HadPart(InstanceObjectParamsID id, const std::string& path);
  /// Parts go back to the pool: one, both weapons with their controller, or all.
  void ReleasePart(InstanceObjectParamsID id);
  void ReleaseWeapon();
  void Release();
  /// Destroys the holders of controllers; weapons end with the object in whose hands they are.
  void Destroy();
  void ExceptionDestroyHandle();
  /// For the pool: what concerned its last user alone.
  void ForgetUser();

 private:
  static constexpr int kNoneSaved = -1;

  std::unique_ptr<InstanceObjectModelParams> m_param;
  Ptr<Animator> m_animator;
  Ptr<BakedPlayer> m_gpuSkinningPlayer;
  int m_cullingModeSave = kNoneSaved;
};

}  // namespace brelm
