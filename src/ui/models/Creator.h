#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/scene/Routine.h"
#include "ui/models/ModelTypes.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class WeaponAttach;

/// Puts one model together from parts that come when they come. It knows which are on their way and which are there,
/// and runs the routine of the view, one step whenever a part that it waits for has arrived:
///
///   LoadCommonResAsync(creator, ResType::Light, path);
///   while (creator->HasLoadingResource()) co_yield kNextPart;
///
/// A load that fails never arrives: the routine then waits until it is stopped.
class Creator : public Object {
 public:
  using PartCallback = Delegate<void(const Ptr<SceneObject>& part)>;

  /// The binder is what the model is made for.
  explicit Creator(const Ptr<Transform>& binder);
  ~Creator() override;

  // ---- The routine

  void StartProcess(const Routine& routine);
  void SetEnumertor(const Routine& routine);
  /// One step, unless one is running. What it throws ends the routine and comes out of this call.
  void TickProcess();
  /// Drops the routine and forgets the loads without cancelling them.
  void Clear();
  /// Drops the routine and cancels the loads.
  void StopCreate();
  /// The same, and all parts go back.
  void Interrupt();

  // ---- Loads

  bool HasLoadingResource() const { return m_taskDic.count() > 0; }
  bool CheckIsLoading(ResType type) const { return m_taskDic.contains(type); }
  /// 0 is a load that is over already. Throws InvalidOperation for a type that is on its way.
  void SetLoaderID(ResType type, uint32_t id);
  /// The attacher is kept as long as the weapon, whose effects are its own.
  void AddWeaponAttacher(ResType type, uint32_t id, const Ptr<WeaponAttach>& attacher);
  /// Tells whether the type was on its way.
  bool ResetLoaderID(ResType type) { return m_taskDic.remove(type); }
  /// A second instance of a type goes back to its pool.
  void LoadSuccess(ResType type, const Ptr<SceneObject>& instance);
  /// What a load is to call: `prepare`, then `LoadSuccess`. Once the binder is gone the part just goes back.
  PartCallback Arrival(ResType type, const PartCallback& prepare);
  void StopLoad(ResType type);
  void StopAllLoad();

  // ---- Parts that are there

  Ptr<SceneObject> GetResInstance(ResType type) const { return m_instanceDic.valueOr(type, nullptr); }
  void RecycleInstanceByType(ResType type);
  void RecycleAllInstance();
  /// On the character and its weapon, at once. Without a name the last one again.
  void PlayAnim(const std::string& name = "");

 private:
  void HandleStopLoad(ResType type, uint32_t id);
  void HandleResourceBeforeRecycle(ResType type, const Ptr<SceneObject>& instance);
  void ReleaseAttacher();

  Ptr<Transform> m_binder;
  Routine m_enumerator;
  OrderedMap<ResType, uint32_t> m_taskDic;
  OrderedMap<ResType, Ptr<SceneObject>> m_instanceDic;
  Ptr<WeaponAttach> m_weaponAttacher;
  bool m_isTicking = false;
  std::string m_curAnimationName;
};

/// What a creator's routine yields.
inline constexpr int kNextPart = 0;

}  // namespace brelm
