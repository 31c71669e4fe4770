/*
 * Puts a controller request between the arrival of a model and its further use. For a main or low
 * model, the model waits in a member slot; the answer takes it out, dresses it and calls the
 * virtual function that continues the chain. Emptying the slot is how a load is called off, since
 * the late answer then finds nothing to dress. A change in place uses no slot: its callback holds
 * the models itself.
 */
#include "resources/models/ModelCtrlLoader.h"

#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/MonsterWeaponRule.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "core/tools/BrelmTools/Rendering.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/PrefabLoaderManager.h"

namespace brelm {

MonsterAnimType ModelCtrlLoader::GetMonsterAnimType() {
  return CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) ? MonsterAnimType::InCity : MonsterAnimType::InFight;
}

Ptr<MonsterData> ModelCtrlLoader::GetMonsterData() const {
  return m_data ? as<MonsterData>(m_data->m_creatureData) : nullptr;
}

bool ModelCtrlLoader::TakesCtrl(InstanceObject&) const { return true; }

std::string ModelCtrlLoader::GetMonsterCtrlPath() const {
  const Ptr<MonsterData> monster = GetMonsterData();
  // An actor without monster data ends up with an empty name, just as a weapon without a
  // controller does.
  const std::string name =
      monster ? MonsterWeaponRule::GetMonsterCtrlName(monster->m_weaponID, GetMonsterAnimType()) : "";
  return name.empty() ? name : ResourceMgr::GetRessTypePath(RessType::RT_MonsterAnimController, name);
}

void ModelCtrlLoader::ReplaceTempModelInstanceCtrl(InstanceObject& model, const Ptr<InstanceObject>& ctrl) {
  // The controller is carried by the animator of a loaded object. It can be handed over only if
  // both that object and the model have an animator.
  if (const Ptr<Animator> holder = ctrl->m_GameObject->component<Animator>(); holder && model.GetAnimator()) {
    const Ptr<Animator> animator = model.InitAnimatorSetting();
    if (holder->controller()) BrelmTools::ReplaceAnimator(animator, holder->controller());
  }
  // This happens even when nothing was replaced, so the loaded holder has an owner.
  model.SetDependObject(InstanceObjectParamsID::MonsterAnim, ctrl);
}

void ModelCtrlLoader::LoadMonsterCtrlHandle(Ptr<InstanceObject>& place, const std::string& path, bool isSync,
                                            const InstanceAction& next) {
  // A model from the pool must not keep the controller of its last user's weapon.
  if (path.empty()) place->ReleasePart(InstanceObjectParamsID::MonsterAnim);
  // A model that already carries this very controller skips the request. The slot is emptied
  // before the chain goes on, so the model has left it when the next step parks it anew.
  if (path.empty() || place->HadPart(InstanceObjectParamsID::MonsterAnim, path))
    return next(std::exchange(place, nullptr));

  // The slot is captured by reference, so that the answer sees whether it was emptied. It must
  // therefore be a member of the loader, never a local variable.
  Request(path, RessStorgeType::RST_Use, isSync, [&place, next](const Ptr<InstanceObject>& ctrl) {
    // The model was taken away or its object is gone. The controller has no user left, and the
    // chain ends here without calling next.
    if (!place || !place->m_GameObject) return ResourceMgr::DestroyInstance(ctrl);
    if (ctrl) ReplaceTempModelInstanceCtrl(*place, ctrl);
    next(std::exchange(place, nullptr));
  });
}

// ---- The main model

void ModelCtrlLoader::ExecuteInitializeMainInstanceCompleteHandle(const Ptr<InstanceObject>& instance,
                                                                  const Param& param, bool isSync) {
  // A zero id means that no load is expected any more, so the model goes straight back.
  if (m_LoadingPrefabID == 0) return instance->Recycle();
  // No parameter is parked with the model, because the callback below carries it.
  Park(instance, nullptr);
  LoadMonsterCtrlHandle(m_parked.instance, TakesCtrl(*instance) ? GetMonsterCtrlPath() : "", isSync,
                        [this, param, isSync](const Ptr<InstanceObject>& model) {
                          InitalizeModelCtrlCompleteHandle(model, param, isSync);
                        });
}

void ModelCtrlLoader::InitalizeModelCtrlCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param,
                                                       bool isSync) {
  InitalizeModelCompleteHandle(instance, param, isSync);
}

// ---- The other level of detail

void ModelCtrlLoader::OnLodModelCreateComplete(const Ptr<InstanceObject>& instance, const LodLoaderParam& param,
                                               bool isSync) {
  SetInstanceLayerToHideActor(instance);
  // The slot has room for one model. An earlier one still waiting for its controller is destroyed
  // as the new one takes its place.
  ResourceMgr::DestroyInstance(std::exchange(m_tempLodModelInstance, instance));
  LoadMonsterCtrlHandle(m_tempLodModelInstance, GetMonsterCtrlPath(), isSync,
                        [this, param, isSync](const Ptr<InstanceObject>& model) {
                          LodModelCtrlCreateCompleteHandle(model, param, isSync);
                        });
}

void ModelCtrlLoader::LodModelCtrlCreateCompleteHandle(const Ptr<InstanceObject>& instance, const LodLoaderParam& param,
                                                       bool) {
  LodModelCreateCompleteHandle(instance, param);
}

// With the slot empty, a controller that arrives later is destroyed instead of being put on a
// model.
void ModelCtrlLoader::ClearLod() { ResourceMgr::DestroyInstance(std::exchange(m_tempLodModelInstance, nullptr)); }

// ---- A change of the model in place

void ModelCtrlLoader::OnChangeModelComplete(const Ptr<InstanceObject>& instance, const Param& param,
                                            const Ptr<InstanceObject>& lowInstance) {
  // Without monster data the change stops here, and the following step is not reached.
  if (!GetMonsterData()) return;
  const std::string path = GetMonsterCtrlPath();
  if (path.empty() || instance->HadPart(InstanceObjectParamsID::MonsterAnim, path))
    return ChangeModelCtrlCompleteHandle(instance, param, lowInstance);

  // Two models that move as one change in the same frame.
  const bool isSync = lowInstance != nullptr;
  // The callback copies the pointers to both models, as no member holds them while the controller
  // loads.
  Request(path, RessStorgeType::RST_Use, isSync, [=, this](const Ptr<InstanceObject>& ctrl) {
    if (!ctrl || !instance->m_GameObject) return ResourceMgr::DestroyInstance(ctrl);
    ReplaceTempModelInstanceCtrl(*instance, ctrl);
    if (lowInstance) {
      // Each model owns its controller holder as a part, so the low model needs an instance of its
      // own. The path has just been loaded, which is why it is created directly.
      if (const auto second = PrefabLoaderManager::Instance()->CreateInstance(path, RessStorgeType::RST_Use))
        ReplaceTempModelInstanceCtrl(*lowInstance, second);
    }
    ChangeModelCtrlCompleteHandle(instance, param, lowInstance);
  });
}

void ModelCtrlLoader::ChangeModelCtrlCompleteHandle(const Ptr<InstanceObject>&, const Param& param,
                                                    const Ptr<InstanceObject>&) {
  ChangeCtrlAndWeaponCompleteHandle(param);
}

}  // namespace brelm
