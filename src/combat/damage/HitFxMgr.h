#pragma once
#include <deque>
#include <list>
#include <string>

#include "core/systems/ICoreSystem.h"
#include "core/systems/TCoreSystem.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector3.h"

namespace engine {
class ParticleSystem;
class Transform;
}  // namespace engine

namespace brelm {

class BaseSceneActor;
class InstanceObject;
class SceneActor;

/// The sparks and flashes of blows. A crowd takes too many blows to make an object for each: every kind of spark has a
/// few instances, made with the map, that are moved and started again; a cell of the ground shows one of a kind, and
/// few are switched on in one frame. Of the flashes two are shown per frame, and the others wait.
class HitFxMgr : public TCoreSystem<HitFxMgr>, public IUpdateable {
 public:
  static constexpr char kBlockFx[] = "fx_gedang", kBlockBreakFx[] = "fx_blockbreak";

  /// All kinds that the configuration names; nothing in the main city.
  void PreLoad();
  void PreLoadHitFx(const std::string& name, int count);
  /// False for the rest of a frame in which a spark found no instance.
  bool CanAddHitFx() const { return m_canAddHitFx; }
  /// With `forceAdd` even a young spark gives up its instance.
  void AddHitFx(const std::string& name, const Vector3& position, const Rotation& rotation, bool forceAdd);
  void AddHitLight(BaseSceneActor* actor, SceneActor* attacker, bool isKillLight, bool isBlockLight);
  /// Destroys all instances.
  void Clear();

  void Init() override;
  void Update() override;

 private:
  struct HitFxTaskItem {
    Ptr<InstanceObject> m_inst;
    Ptr<Transform> m_trans;
    Ptr<ParticleSystem> m_rootPS;
    bool m_needActive = true;
    /// Real time.
    double m_endTime = 0;
    int m_posKey = 0;
  };
  struct HitFxTask {
    float m_fxLifeTime = 0;
    /// Running, the oldest first, and idle.
    std::list<HitFxTaskItem> m_taskList, m_cacheList;
  };
  struct HitLightData {
    LifePtr<BaseSceneActor> m_actor;
    LifePtr<SceneActor> m_attacker;
    bool m_isKillLight, m_isBlockLight;
  };

  void OnLoaded(const Ptr<InstanceObject>& instance, const std::string& name);
  int CellOf(const Vector3& position) const;
  void UpdateSparks();
  void UpdateLights();

  bool m_canAddHitFx = true;
  float m_commonFxLifeTime = 1, m_grildSize = 1;
  Ptr<Transform> m_rootTrans;
  OrderedSet<std::string> m_fxNameSet;
  OrderedMap<std::string, HitFxTask> m_fxTaskDic;
  std::deque<HitLightData> m_hitLightQueue;
};

}  // namespace brelm
