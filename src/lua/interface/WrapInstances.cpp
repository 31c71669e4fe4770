#include "lua/interface/WrapInstances.h"

#include "battle/BaseSceneComponent.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "lua/CLuaDelegates.h"
#include "lua/ElseAssemblyTypeDic.h"
#include "lua/interface/Families.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/LatePlace.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "ui/BrelmUITools.h"
#include "ui/widgets/effects/BrelmParticleMask.h"
#include "view/effects/LooseEffects.h"
#include "view/effects/small/DelayedFx.h"

namespace brelm {

/// Instances from the pools: effects below widgets, views, and their way back. Components by their class.
namespace {

using Text = const std::string&;
using Node = const Ptr<Transform>&;
using Thing = const Ptr<SceneObject>&;
using ThingAction = Delegate<void(Thing)>;

void attachAt(Thing thing, Node parent, const Vector3& position = {}) {
  thing->transform()->setParent(parent);
  thing->transform()->setLocalPosition(position);
  thing->transform()->setLocalScale(Vector3::one);
}

Ptr<SceneObject> UITools_InstantiateGameObject(Thing source, Node parent) {
  const Ptr<SceneObject> copy = source->clone();
  attachAt(copy, parent);
  copy->setActive(true);
  return copy;
}

void recycleNode(Node trans) {
  if (trans) ResourceMgr::DestroyInstance(trans->object());
}

// ---- Effects

/// The panels above an effect clip it, once both masks have looked again.
void showFx(Thing fx, Node parent, const Vector3& position = {}) {
  attachAt(fx, parent, position);
  BrelmTools::SetLayer(fx, parent->object()->layer(), /*setChildren=*/true);
  fx->setActive(true);
  if (const auto mask = parent->object()->component<BrelmParticleMask>()) mask->RefreshTargets();
  if (const auto mask = fx->component<BrelmParticleMask>()) mask->RefreshPanle();
}

/// Where the parent has gone by the time that the effect arrives, the effect goes back. One of which no script is told
/// goes with what it hangs on: nobody could give it back.
uint32_t requestFx(Text fxName, Node parent, bool isTold, const Delegate<void(const InstanceObject&)>& place) {
  if (!parent) return 0;
  const auto arrive = [=, where = LatePlace(parent)](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    if (!instance || !instance->m_GameObject || !where) return ResourceMgr::DestroyInstance(instance);
    instance->m_goesWithHost = !isTold;
    place(*instance);
  };
  return ResourceMgr::CreateInstanceAsync(RessType::RT_Uifx, fxName, InitializeInstanceCallback(arrive));
}

uint32_t AddFxAsync(Text fxName, Node parentTrans, const Delegate<CLuaDelegates::go_i_v>& initCallback, float x,
                    float y, float z) {
  const auto place = [=, parent = Ptr<Transform>(parentTrans)](const InstanceObject& instance) {
    const Ptr<SceneObject> fx = instance.m_GameObject;
    // So that its particles begin anew.
    fx->setActive(false);
    showFx(fx, parent, {x, y, z});
    if (initCallback) initCallback(fx, static_cast<int>(instance.m_instanceID));
  };
  return requestFx(fxName, parentTrans, /*isTold=*/bool(initCallback), place);
}

uint32_t AddFx(Node trans, Text fxName) {
  return requestFx(fxName, trans, /*isTold=*/false,
                   [trans](const InstanceObject& instance) { showFx(instance.m_GameObject, trans); });
}

uint32_t AddNamedFx(Node trans, Text fxName, Text rename, bool forceAdd, const ThingAction& cb) {
  if (!trans) return 0;
  const Ptr<Transform> present = BrelmUITools::GetTrans(trans, rename);
  if (present && !forceAdd) {
    if (cb) cb(present->object());
    return 0;
  }
  // The search can end at the node that is to carry the effect; that one is never replaced.
  if (present && present != trans) {
    present->object()->setActive(false);
    recycleNode(present);
  }
  return requestFx(fxName, trans, /*isTold=*/bool(cb), [trans, rename, cb](const InstanceObject& instance) {
    const Ptr<SceneObject> fx = instance.m_GameObject;
    fx->setName(rename);
    showFx(fx, trans);
    if (cb) cb(fx);
  });
}

void AddTimedFx(Text name, float time, Node parent, const Vector3& position, bool playTween, RessType ressType,
                const Delegate<void()>& callback) {
  BrelmTools::AddFx(name, time, parent, position, playTween, ressType, callback, /*needParent=*/true);
}
void AddPreparedFx(Text name, float time, Node parent, const Vector3& position, const ThingAction& initCallback,
                   bool playTween, RessType ressType, const Delegate<void()>& callback) {
  BrelmTools::AddFx(name, time, parent, position, initCallback, playTween, ressType, callback);
}

void EnableDelayFx(Node trans, bool enable) {
  const Ptr<BrelmDelayDeathFx> timing = trans ? trans->object()->component<BrelmDelayDeathFx>() : nullptr;
  if (!timing) return;
  timing->setEnabled(enable);
  if (!enable) timing->SetFxActive(true);
}

// ---- Views and models

/// Against its name `isSync` asks for the way that takes its time: the scripts are written for that.
template <RessType type>
uint32_t createView(Text viewName, bool isSync, const Delegate<CLuaDelegates::o_o_v>& successCallback,
                    const Delegate<CLuaDelegates::s_v>& failCallback) {
  const auto fail = [viewName, failCallback](auto&&...) {
    if (failCallback) failCallback(viewName);
  };
  const auto arrive = [=](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    if (!instance || !instance->m_GameObject) {
      fail();
      ResourceMgr::DestroyInstance(instance);
    } else if (successCallback) {
      successCallback(instance->m_GameObject, box(viewName));
    }
  };
  const std::string path = ResourceMgr::GetRessTypePath(type, viewName);
  const auto& pools = PrefabLoaderManager::Instance();
  if (isSync)
    return pools->CreateInstanceAsync(path, arrive, RessStorgeType::RST_Use, box(viewName), fail,
                                      JobPriority::UI_Normal);
  arrive(pools->CreateInstance(path, RessStorgeType::RST_Use), nullptr);
  return 0;
}

void LoadCardPieceModel(Node parent, int quality, const ThingAction& callback) {
  const auto arrive = [where = LatePlace(parent), callback](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    if (!where) return ResourceMgr::DestroyInstance(instance);
    const Ptr<SceneObject> piece = instance->m_GameObject;
    ShowCardAtRest(piece, where.get());
    if (callback) callback(piece);
  };
  ResourceMgr::CreateInstanceAsync(RessType::RT_SkillItem, concat("fx_pintu_buff_", quality),
                                   InitializeInstanceCallback(arrive));
}

// ---- Components

Ptr<SceneObject> thingOf(Thing gb) { return gb; }
Ptr<SceneObject> thingOf(Node trans) { return trans ? trans->object() : nullptr; }
const TypeInfo* classOf(const Ptr<TypeInfo>& type) { return type.raw(); }
const TypeInfo* classOf(Text name) {
  const TypeInfo* own = TypeRegistry::find(name);
  return own ? own : ElseAssemblyTypeDic::GetType(name);
}

template <class Owner, class Class>
Ptr<Component> getOrAddComponent(Owner owner, Class wanted) {
  const Ptr<SceneObject> gb = thingOf(owner);
  const TypeInfo* type = classOf(wanted);
  return gb && type ? BrelmTools::GetOrAddComponent(gb, *type) : nullptr;
}

void registerResourceKinds() {
  using enum RessType;
  TypeBuilder<RessType>("RessType")
      .constant("RT_UIItem", RT_UIItem)
      .constant("RT_EffectPrefab", RT_EffectPrefab)
      .constant("RT_MonsterPrefab", RT_MonsterPrefab)
      .constant("RT_SkillItem", RT_SkillItem)
      .constant("RT_MapElement", RT_MapElement)
      .constant("RT_Weanpon", RT_Weanpon)
      .constant("RT_WeaponAnimController", RT_WeaponAnimController)
      .constant("RT_MonsterAnimController", RT_MonsterAnimController)
      .constant("RT_Uifx", RT_Uifx)
      .constant("RT_Mount", RT_Mount)
      .constant("RT_Weaponfx", RT_Weaponfx)
      .constant("RT_UIView", RT_UIView)
      .constant("RT_MapEditItem", RT_MapEditItem)
      .constant("RT_UiScene", RT_UiScene)
      .constant("RT_BuildingElement", RT_BuildingElement)
      .constant("RT_Timeline", RT_Timeline)
      .constant("RT_MonsterUIPrefab", RT_MonsterUIPrefab)
      .constant("RT_MountUIPrefab", RT_MountUIPrefab)
      .constant("RT_VerUpdateUIPrefab", RT_VerUpdateUIPrefab);
  registerEnum<RessStorgeType>("RessStorgeType", {"RST_Never", "RST_ChangeScene", "RST_Use", "RST_Always"});
}

}  // namespace

Ptr<SceneObject> AddFxSync(const std::string& fxName, const Ptr<Transform>& parentTrans, bool resetName) {
  if (!parentTrans) return nullptr;
  const auto instance = ResourceMgr::CreateInstance(RessType::RT_Uifx, fxName, RessStorgeType::RST_Never, parentTrans);
  const Ptr<SceneObject> fx = instance ? instance->m_GameObject : nullptr;
  if (!fx) return nullptr;
  if (resetName) fx->setName(fxName);
  showFx(fx, parentTrans);
  return fx;
}

void ShowCardAtRest(const Ptr<SceneObject>& piece, const Ptr<Transform>& parent) {
  attachAt(piece, parent);
  piece->transform()->setLocalRotation({});
  if (const auto glow = BrelmUITools::GetTrans(piece->transform(), "air_andi")) glow->object()->setActive(false);
  BrelmUITools::GetTrans(piece->transform(), "fx_diaoluo_card")->object()->component<Animator>()->setEnabled(false);
  BrelmTools::SetLayer(piece, LayerConstants::UI(), /*setChildren=*/true);
}

void registerWrapInstances(WrapBuilder& wrapSys) {
  registerResourceKinds();
  const auto recycle = +[](Thing gb) { ResourceMgr::DestroyInstance(gb); };
  const auto instantiate = +[](RessType type, Text name, RessStorgeType storeType, Node parentTrans) {
    return ResourceMgr::GetInstantiateAsset(type, name, storeType, parentTrans);
  };
  wrapSys.function("ResourceMgr_LoadResourceAsync", &ResourceMgr::PreloadResourceAsync)
      .function("ResourceMgr_GetInstantiateAsset", instantiate, RessStorgeType::RST_Never, nullptr)
      .function("UITools_InstantiateGameObject", &UITools_InstantiateGameObject)
      .function("CancelAsyncInstanceCallBack", forwarded<&PrefabLoaderManager::CancelAsyncInstanceCallBack>)
      .function("ResourceMgr_DestroyGameObject", recycle)
      .function("ReleaseFx", recycle)
      .function(
          "DestoryResInstance", +[](Node trans, const Value&) { recycleNode(trans); }, nullptr)
      .function("DeDestoryResInstance", &recycleNode)
      .function("ResourceMgr_DestoryResourceInstance", &ResourceMgr::DestoryResourceInstance)
      .function("ResourceMgr_DestoryUIResource", &ResourceMgr::DestoryUIResource)
      .function(
          "DestoryResource", +[](Node trans) { destroy(thingOf(trans)); })
      .function("DestoryResource", +[](Thing gameObject) { destroy(gameObject); });

  wrapSys.function("AddFxSync", &AddFxSync, true)
      .function("AddFxAsync", &AddFxAsync, 0.0f, 0.0f, 0.0f)
      .function("AddFx", &AddFx)
      .function("AddFx", &AddNamedFx, nullptr)
      .function("BrelmTools_AddFx", &AddTimedFx, false, RessType::RT_SkillItem, nullptr)
      .function("BrelmTools_AddFx", &AddPreparedFx, false, RessType::RT_SkillItem, nullptr)
      .function("EnableDelayFx", &EnableDelayFx);

  wrapSys.function("CreateInstantiateUIAsset", &createView<RessType::RT_UIView>)
      .function("CreateInstantiateverUpdateUIAsset", &createView<RessType::RT_VerUpdateUIPrefab>)
      .function("LoadCardPieceModel", &LoadCardPieceModel, nullptr);

  using Class = const Ptr<TypeInfo>&;
  wrapSys.function("BrelmTools_GetOrAddComponent", &getOrAddComponent<Thing, Class>)
      .function("BrelmTools_GetOrAddComponent", &getOrAddComponent<Node, Class>)
      .function("BrelmTools_GetOrAddComponent", &getOrAddComponent<Thing, Text>)
      .function("BrelmTools_GetOrAddComponent", &getOrAddComponent<Node, Text>)
      .function("BrelmTools_GetDontDestroyOnLoadGameObjectsList", &BrelmTools::GetDontDestroyOnLoadGameObjectsList)
      .function(
          "CheckCSTypeIsSubClass",
          +[](const Ptr<BaseSceneComponent>& inst, Class t2) { return t2 && t2->isInstance(inst.raw()); });
}

}  // namespace brelm
