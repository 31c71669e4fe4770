/*
 * Drives a model's building routine and keeps two tables by part type: ids of loads under way and
 * instances that have come. An arrival stores its instance, strikes out the id and takes the
 * routine one step further. Stopping cancels through whoever runs that load, while recycling first
 * loosens the ties between parts and then gives the instance back.
 */
#include "ui/models/Creator.h"

#include "actors/equipment/MountSystem.h"
#include "actors/equipment/WeaponAttach.h"
#include "engine/animation/Animator.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "ui/models/ModelParts.h"

namespace brelm {

Creator::Creator(const Ptr<Transform>& binder) : m_binder(binder) {}
Creator::~Creator() = default;

// ---- The routine

void Creator::StartProcess(const Routine& routine) {
  SetEnumertor(routine);
  TickProcess();
}

// Clearing the flag lets a routine that is begun from inside a running step take its own first
// step at once.
void Creator::SetEnumertor(const Routine& routine) {
  m_enumerator = routine;
  m_isTicking = false;
}

void Creator::TickProcess() {
  if (m_enumerator.isDone() || m_isTicking) return;
  // A step ends with a callback, which may dispose of the view or begin its next creation.
  const Ptr<Creator> held = this;
  // The copy keeps the running routine alive when a callback in the step replaces m_enumerator.
  Routine routine = m_enumerator;
  // By now m_enumerator may be a different routine from the one stepped; it is dropped only if it
  // is itself done.
  const auto endStep = [&] {
    m_isTicking = false;
    if (m_enumerator.isDone()) m_enumerator = {};
  };
  m_isTicking = true;
  try {
    routine.step();
  } catch (...) {
    endStep();
    throw;
  }
  endStep();
}

void Creator::Clear() {
  SetEnumertor({});
  m_taskDic.clear();
}

void Creator::StopCreate() {
  SetEnumertor({});
  StopAllLoad();
}

void Creator::Interrupt() {
  StopCreate();
  RecycleAllInstance();
}

// ---- Loads

void Creator::SetLoaderID(ResType type, uint32_t id) {
  if (id != 0 && !m_taskDic.add(type, id))
    throw InvalidOperation(concat("Part ", type, " of the model is loading already"));
}

// SetLoaderID comes first because it throws for a type under way, and then the attacher of the
// running load stays untouched.
void Creator::AddWeaponAttacher(ResType type, uint32_t id, const Ptr<WeaponAttach>& attacher) {
  SetLoaderID(type, id);
  ReleaseAttacher();
  m_weaponAttacher = attacher;
}

// The first instance of a type stays, and handing in the same one again does no harm. After Clear
// or StopLoad a late part is still stored, but the routine is not stepped for it.
void Creator::LoadSuccess(ResType type, const Ptr<SceneObject>& instance) {
  if (!GetResInstance(type)) {
    m_instanceDic[type] = instance;
  } else if (GetResInstance(type) != instance) {
    ResourceMgr::DestroyInstance(instance);
  }
  if (ResetLoaderID(type)) TickProcess();
}

Creator::PartCallback Creator::Arrival(ResType type, const PartCallback& prepare) {
  return [self = Ptr(this), type, prepare](const Ptr<SceneObject>& part) {
    if (!self->m_binder) return ResourceMgr::DestroyInstance(part);
    // Whatever is wrong with the part, it has an owner afterwards.
    if (prepare) guard([&] { prepare(part); });
    self->LoadSuccess(type, part);
  };
}

// The id has to be read before ResetLoaderID strikes it out.
void Creator::StopLoad(ResType type) {
  const uint32_t id = m_taskDic.valueOr(type, 0);
  if (ResetLoaderID(type)) HandleStopLoad(type, id);
}

void Creator::StopAllLoad() {
  // The table is emptied before the first cancel, so whatever a cancel sets off finds no load
  // under way.
  for (const auto& [type, id] : std::exchange(m_taskDic, {})) HandleStopLoad(type, id);
}

// A weapon's id is not needed here, since releasing its attacher ends the load.
void Creator::HandleStopLoad(ResType type, uint32_t id) {
  if (type == ResType::CharacterWeapon) {
    ReleaseAttacher();
  } else if (type == ResType::Mount) {
    if (const auto& mounts = MountSystem::InstanceIfExists()) mounts->StopLoadMount(id, /*isUI=*/true);
  } else if (const auto& loader = PrefabLoaderManager::InstanceIfExists()) {
    loader->CancelAsyncInstanceCallBack(id);
  }
}

void Creator::ReleaseAttacher() {
  if (m_weaponAttacher) std::exchange(m_weaponAttacher, nullptr)->Release();
}

// ---- Parts that are there

void Creator::RecycleInstanceByType(ResType type) {
  if (!m_instanceDic.contains(type)) return;
  const Ptr<SceneObject> instance = GetResInstance(type);
  // The entry must still be in the table here: for a character, the nested recycling of weapon and
  // controller looks the character up to detach them.
  HandleResourceBeforeRecycle(type, instance);
  m_instanceDic.remove(type);
  ResourceMgr::DestroyInstance(instance);
}

void Creator::RecycleAllInstance() {
  for (const auto& [type, instance] : m_instanceDic) RecycleInstanceByType(type);
}

void Creator::HandleResourceBeforeRecycle(ResType type, const Ptr<SceneObject>& instance) {
  // Weapon and controller are also parts of the character's instance. It must not go on counting them as its own while
  // the pool lends them to somebody else.
  const Ptr<InstanceObject> character = InstanceObject::Of(GetResInstance(ResType::Character));
  if (type == ResType::Character) {
    RecycleInstanceByType(ResType::CharacterWeapon);
    RecycleInstanceByType(ResType::CharacterAnimator);
  } else if (type == ResType::CharacterWeapon) {
    ReleaseAttacher();
    if (character) character->ReleaseWeapon();
  } else if (type == ResType::CharacterAnimator && character && instance) {
    constexpr auto kController = InstanceObjectParamsID::MonsterAnim;
    // A controller that has since been replaced in the character leaves the newer one in place.
    if (character->GetPart(kController) == instance) character->ReleasePart(kController);
  }
}

void Creator::PlayAnim(const std::string& name) {
  // The name is kept even when no part is there yet, so a later call without one starts the same
  // animation on parts that came meanwhile.
  if (!name.empty()) m_curAnimationName = name;
  if (m_curAnimationName.empty()) return;
  for (const ResType type : {ResType::Character, ResType::CharacterWeapon})
    ModelParts::PlayAtOnce(GetResInstance(type), m_curAnimationName);
}

}  // namespace brelm
