#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/scene/SceneObject.h"
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

class SceneActor;
enum class QualityType : int32_t;

/// Where the rest of the game gets its objects: it turns a kind and a name into a path, and lends out instances of the
/// template there. What it has lent goes back with `DestroyInstance`, and waits in a pool for the next who asks.
///
///   m_request = ResourceMgr::CreateInstanceAsync(RessType::RT_SkillItem, "fx_spark", weakly(this, &Door::OnSpark));
///   PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(m_request);
///
/// The asynchronous forms answer with the number by which the request is cancelled. It is 0 when the pool had an
/// instance: the callback has then run already. Nothing throws; what cannot be loaded reaches the failure callback.
class ResourceMgr : public TCoreSystem<ResourceMgr> {
 public:
  using ObjectCallback = Delegate<void(const Ptr<SceneObject>& gb)>;
  using ObjectParamCallback = Delegate<void(const Ptr<SceneObject>& gb, const Ptr<Object>& param)>;
  using ErrorCallback = Delegate<void(const std::string& error)>;

  ResourceMgr();

  // ---- Paths

  static constexpr char UIItemPath[] = "Assets/Morva/Resources/BrelmUI/Item/";
  static constexpr char EffectPrefabPath[] = "Assets/Morva/Resources/Prefab/effect/";
  static constexpr char MonsterPrefabPath[] = "Assets/Morva/Resources/Prefab/monster/";
  static constexpr char SkillItemPath[] = "Assets/Morva/Resources/Prefab/SkillItem/";
  static constexpr char MapElementPath[] = "Assets/Morva/Resources/Prefab/MapElement/";
  static constexpr char WeanponPath[] = "Assets/Morva/Resources/Prefab/Weapon/";
  static constexpr char WeaponAnimControllerPath[] = "Assets/Morva/Resources/Prefab/AnimatorController/weapon/";
  static constexpr char MonsterAnimControllerPath[] = "Assets/Morva/Resources/Prefab/AnimatorController/Monster/";
  static constexpr char UifxPath[] = "Assets/Morva/Resources/Prefab/UIFx/";
  static constexpr char MountPath[] = "Assets/Morva/Resources/Prefab/mount/";
  static constexpr char WeaponfxPath[] = "Assets/Morva/Resources/Prefab/WeaponFx/";
  static constexpr char UIViewPath[] = "Assets/Morva/Resources/BrelmUI/View/";
  static constexpr char MapEditItemPath[] = "Assets/Morva/Resources/Prefab/MapEditor/";
  static constexpr char UiScenePath[] = "Assets/Morva/Resources/Prefab/UIscene/";
  static constexpr char BuildingElementPath[] = "Assets/Morva/Resources/Prefab/Buildings/";
  static constexpr char TimelinePrefabPath[] = "Assets/Morva/Resources/Prefab/CGTimeline/";
  static constexpr char MonsterUIPrefabPath[] = "Assets/Morva/Resources/Prefab/monster/";
  static constexpr char MountUIPrefabPath[] = "Assets/Morva/Resources/Prefab/mount/mergedMount/";
  static constexpr char VerUpdateUIPrefabPath[] = "Assets/Morva/Resources/BrelmUI/VerUpdate/";

  /// The folder of a kind; for an unknown one its number, and a warning in the log.
  static std::string GetAssetPathByType(RessType ressType);
  static std::string GetRessTypePath(RessType rt) { return GetAssetPathByType(rt); }
  /// The template of that name, in the player's language if there is such a variant.
  static std::string GetRessTypePath(RessType rt, const std::string& rn);
  static std::string GetRessTypePathWithoutSuffix(RessType rt, const std::string& rn);
  static bool CheckContainLocalPath(RessType rt, const std::string& rn, const std::string& suffix,
                                    std::string& localPrefabPath);

  // ---- Instances at once. None when the template cannot be loaded.

  static Ptr<InstanceObject> CreateInstance(RessType ressType, const std::string& ressName,
                                            RessStorgeType storeType = RessStorgeType::RST_Never,
                                            const Ptr<Transform>& parentTrans = nullptr);
  /// A failure is logged. Windows and their items outlive a change of scenes.
  static Ptr<SceneObject> GetInstantiateAsset(RessType ressType, const std::string& ressName,
                                              RessStorgeType storeType = RessStorgeType::RST_Never,
                                              const Ptr<Transform>& parentTrans = nullptr,
                                              const ObjectCallback& initCallBack = nullptr);
  static void CreateInstanceSync(const std::string& fullName, const InitializeInstanceCallback& initCallback,
                                 const Ptr<Object>& param = nullptr,
                                 const InitializeInstanceFailCallback& failCallBack = nullptr,
                                 RessStorgeType storeType = RessStorgeType::RST_Never);
  static void CreateInstanceSync(const std::string& fullName, const ObjectCallback& initCallback,
                                 RessStorgeType storeType = RessStorgeType::RST_Never,
                                 const ErrorCallback& initFailBack = nullptr);
  /// The variant of an effect, named without its suffix, that this actor shows at the present quality.
  static void CreateInstanceSyncInQualtiySet(SceneActor* actor, QualityType qualityType, const std::string& resPath,
                                             const InitializeInstanceCallback& initCall,
                                             const Ptr<Object>& param = nullptr,
                                             RessStorgeType storeType = RessStorgeType::RST_Never,
                                             const InitializeInstanceFailCallback& failCallBack = nullptr);

  // ---- Instances when they are ready

  static uint32_t CreateInstanceAsync(const std::string& fullName, const InitializeInstanceCallback& initCallback,
                                      const Ptr<Object>& param = nullptr,
                                      const InitializeInstanceFailCallback& failCallBack = nullptr,
                                      RessStorgeType storeType = RessStorgeType::RST_Never,
                                      const Ptr<Transform>& parentTrans = nullptr);
  static uint32_t CreateInstanceAsync(RessType ressType, const std::string& ressName,
                                      const InitializeInstanceCallback& initCallback,
                                      const Ptr<Object>& param = nullptr,
                                      const InitializeInstanceFailCallback& failCallBack = nullptr,
                                      RessStorgeType storeType = RessStorgeType::RST_Never,
                                      const Ptr<Transform>& parentTrans = nullptr);
  static uint32_t CreateInstanceAsync(const std::string& fullName, const ObjectParamCallback& initCallback,
                                      RessStorgeType storeType = RessStorgeType::RST_Never,
                                      JobPriority jobPriority = JobPriority::Normal,
                                      const ErrorCallback& initFailBack = nullptr, const Ptr<Object>& param = nullptr);
  static uint32_t CreateInstanceAsync(RessType ressType, const std::string& ressName,
                                      const ObjectParamCallback& initCallback,
                                      RessStorgeType storeType = RessStorgeType::RST_Never,
                                      JobPriority jobPriority = JobPriority::Normal,
                                      const ErrorCallback& initFailBack = nullptr, const Ptr<Object>& param = nullptr);
  static uint32_t CreateInstanceAsyncInQualtiySet(SceneActor* actor, QualityType qualityType,
                                                  const std::string& resPath,
                                                  const InitializeInstanceCallback& initCall,
                                                  const Ptr<Object>& param = nullptr,
                                                  RessStorgeType storeType = RessStorgeType::RST_Never,
                                                  const InitializeInstanceFailCallback& failCallBack = nullptr);

  /// One model merged from several templates.
  static uint32_t CreateMergeInstanceAsync(const InitializeInstanceCallback& initCallback, const Ptr<Object>& param,
                                           const InitializeInstanceFailCallback& failCallBack, EnumMergeType mergeType,
                                           RessStorgeType storeType, const List<std::string>& pathArray);
  static uint32_t CreateMergeInstanceAsync(const ObjectCallback& initCallback, EnumMergeType mergeType,
                                           RessStorgeType storeType, JobPriority jobPriority,
                                           const ErrorCallback& initFailBack, const List<std::string>& pathArray);

  // ---- Models for windows: they come first, and move even when no camera sees them

  static uint32_t CreateUIModelInstanceAsync(const std::string& path, const ObjectCallback& initCallback,
                                             RessStorgeType ressType = RessStorgeType::RST_Never);
  static uint32_t CreateUIModelMergeInstanceAsync(const ObjectCallback& initCallback, RessStorgeType ressType,
                                                  EnumMergeType mergeType, const List<std::string>& pathArray);
  /// Shows mesh and skeleton of a model that was made for the scene.
  static void ResetUIModel(const Ptr<SceneObject>& gb, bool isUIModel);

  // ---- Templates ahead of their use

  static void PreloadResourceAsync(RessType ressType, const std::string& ressName);
  /// Tells whether a load was started.
  static bool PrefetchResource(const std::string& resourcePrefabPath, bool bSyncLoad, RessStorgeType storeType);

  // ---- The end of instances. What is none, or no instance, is passed over.

  /// Gives the instance back to the pool.
  static void DestroyInstance(const Ptr<InstanceObject>& instanceObject);
  static void DestroyInstance(const Ptr<SceneObject>& gb);
  /// Gives back every instance in the tree.
  static void RecycleInstances(const Ptr<SceneObject>& gb);
  /// These three really destroy it, with all instances inside.
  static void DestoryResource(const Ptr<SceneObject>& gb);
  static void DestoryResourceInstance(const Ptr<SceneObject>& gb) { DestoryResource(gb); }
  static void DestoryUIResource(const Ptr<SceneObject>& gb) { DestoryResource(gb); }

  // ---- Housekeeping

  /// Unloads the templates that wait for their end.
  static void ClearNoUse();
  /// Nobody hears of the loads that are under way any more.
  static void CancelLoadingRes();
  /// A game state is left: all that is not meant to outlive a scene goes.
  static void Clear();

  void Init() override;
};

}  // namespace brelm
