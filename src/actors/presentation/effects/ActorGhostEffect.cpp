/*
 * Shows a trail of ghost copies behind a hero and its mount, with one GhostType in force at a
 * time. Init makes the copies and registers Update, which moves them and counts the time down.
 * Enable compares types: the higher one is shown, and the other waits on m_effectStack until End
 * or a run-out time leads to Disable, which brings back the latest that still has time. The looks
 * are painted on the ghosts' materials and must be painted again whenever the type or the copies
 * change.
 */
#include "actors/presentation/effects/ActorGhostEffect.h"

#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/settings/LayerConstants.h"
#include "core/systems/SystemManager.h"
#include "core/time/ActorClock.h"
#include "core/tools/BrelmTools/Scene.h"
#include "core/tools/M2Util.h"
#include "engine/animation/Animator.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/materials/ShaderControllerDLL.h"

namespace brelm {

// One look for the ghost shader. The opacity comes separately, since it may differ from ghost to
// ghost while the rest is shared.
struct ActorGhostEffect::GhostParam {
  float _Tex, _Exp;
  Color _TintColor;

  void Paint(const List<Ptr<Material>>& materials, float opacity) const {
    for (const auto& material : materials) {
      material->setFloat("_Tex", _Tex);
      material->setFloat("_Exp", _Exp);
      material->setFloat("_Opacity", opacity);
      material->setColor("_TintColor", _TintColor);
    }
  }
};

namespace {

constexpr char kGhostShader[] = "Glow/Particles/GhostTrail";

/// The ghost's own, of the meshes on and below the nodes of these names.
List<Ptr<Material>> ghostMaterials(const Ptr<SceneObject>& ghost, std::initializer_list<const char*> nodeNames) {
  List<Ptr<Material>> materials;
  for (const char* name : nodeNames) {
    // A missing ghost or node adds nothing, so the list may be empty, as for a hero without
    // weapons.
    const auto node = ghost ? ActorTransformCacher::GetTrans(ghost->transform(), name) : nullptr;
    if (!node) continue;
    for (const auto& renderer : node->object()->componentsInChildren<Renderer>(true)) {
      if (as<MeshRenderer>(renderer) || as<SkinnedRenderer>(renderer)) materials.addRange(renderer->materials());
    }
  }
  // Removed here so that those who paint or set shaders need not test for null.
  materials.removeIf([](const auto& material) { return !material; });
  return materials;
}
List<Ptr<Material>> ghostBody(const Ptr<SceneObject>& ghost) { return ghostMaterials(ghost, {"MeshRenderer"}); }
List<Ptr<Material>> ghostWeapons(const Ptr<SceneObject>& ghost) {
  return ghostMaterials(ghost, {"weaponNodeLeft", "weaponNodeRight"});
}

/// Leaves of a copy what is seen and what moves it.
void OnPrepareCreateSample(const Ptr<SceneObject>& sample) {
  for (const auto& component : sample->componentsInChildren<Component>(true)) {
    // The root keeps only its transform and animator, so no other component of the actor goes on
    // working in the copy. Below the root just trails, box colliders and shader controllers go.
    const bool isKept = component->object() == sample ? as<Transform>(component) || as<Animator>(component)
                                                      : !as<WeaponTrail>(component) && !as<BoxCollider>(component) &&
                                                            !as<ShaderControllerDLL>(component);
    if (!isKept) destroyNow(component);
  }
  for (const auto& child : sample->transform()->children()) {
    const Ptr<SceneObject> part = child->object();
    part->name() == "MeshRenderer" || part->name() == "Root_node" ? part->setActive(true) : destroyNow(part);
  }
  // The ghosts are moved by their GhostInstance, and the animation must not move them as well.
  if (const auto animator = sample->component<Animator>()) animator->rootMotion = false;
  BrelmTools::SetLayer(sample, LayerConstants::Item(), /*setChildren=*/true);
  const auto shader = M2Util::FindShader(kGhostShader);
  for (const auto& materials : {ghostBody(sample), ghostWeapons(sample)}) {
    for (const auto& material : materials) material->setShader(shader);
  }
}

/// Each is fainter than the one before.
float fadingOpacity(int index) { return 0.3f - 0.1f * static_cast<float>(index); }

double actorSeconds() { return ActorClock::Now().scalarD(); }

}  // namespace

// ---- The ghosts

void ActorGhostEffect::Init(SceneActor* hero) {
  // Takes back an earlier set of copies and its Update, so a second Init does not leave two
  // registered. On first use it does nothing.
  Destory();
  m_init = true;
  m_actor = hero;
  m_type = GhostType::None;
  m_effectStack.clear();
  // The camera of a cut scene may hang on the hero.
  const Ptr<Transform> camera = MoveCameraEvent::GetCurrentTransform(),
                       cameraParent = camera ? camera->parent() : nullptr;
  if (camera) camera->setParent(nullptr, /*keepWorldPlace=*/false);
  m_ghostInstance.Init(hero->viewComponent->ActorTransform(), ACTOR_GHOST_COUNT, &OnPrepareCreateSample);
  if (camera) camera->setParent(cameraParent, /*keepWorldPlace=*/false);
  SystemManager::Instance()->RegisterUpdate(bind(this, &ActorGhostEffect::Update));
}

void ActorGhostEffect::InitHorseGhost(const Ptr<Transform>& mount, int mountID) {
  if (!m_init || !mount) return;
  // The copies are made anew for another mount ID, and also for the same ID on a new transform,
  // which the old copies would not follow.
  if (std::exchange(m_curHorseID, mountID) != mountID || !m_horseGhostInstance.Follows(mount)) {
    m_horseGhostInstance.Init(mount, ACTOR_GHOST_COUNT, &OnPrepareCreateSample);
    if (ghostBody(m_horseGhostInstance.Ghost(0)).empty())
      Log::warning(concat("The ghosts of the mount ", mountID, " have no MeshRenderer"));
    // New copies do not have the look of the present type yet, nor a weapon light that is still
    // running.
    SetGhostMatCheckType();
  }
  if (!m_ghostInstance.IsShown() || !m_actor) return;
  mount->setPosition(m_actor->GetPosition());
  // Starts the running trail afresh with its remaining time and speed, so that the mount's new
  // ghosts join it.
  OnEnableSwitch(m_type, m_ghostLastTime, m_curFollowSpeed);
}

void ActorGhostEffect::Destory() {
  // A second call, or one before Init, ends here.
  if (!std::exchange(m_init, false)) return;
  m_ghostInstance.Destory();
  m_horseGhostInstance.Destory();
  m_curHorseID = -1;
  m_ghostLastTime = -1;
  SystemManager::Instance()->UnRegisterUpdate(bind(this, &ActorGhostEffect::Update));
}

// ---- The trail

void ActorGhostEffect::Enable(GhostType type, float duration, float followSpeed) {
  const bool isShown = m_ghostInstance.IsShown() && m_type != GhostType::None;
  // The order of GhostType is the rank. A lower type does not disturb the one shown but waits, and
  // its time runs from now on.
  if (isShown && m_type > type) return Interrupt({duration, actorSeconds(), followSpeed, type});
  // The remaining time is read before it is overwritten, because the trail that gives way below is
  // stored with it. For the same type this line is all that happens: with 0.5 seconds left, a new
  // duration of 2 makes it 2 and the ghosts stay as they are.
  const float left = std::exchange(m_ghostLastTime, duration);
  if (isShown && m_type == type) return;
  if (isShown) Interrupt({left, actorSeconds(), m_curFollowSpeed, m_type});
  const bool isNewType = std::exchange(m_type, type) != type, isChain = type != GhostType::SKILL_EX;
  if (isNewType) SetGhostMatCheckType();
  if (isNewType || !isChain) m_curFollowSpeed = followSpeed;
  for (GhostInstance* ghosts : {&m_ghostInstance, &m_horseGhostInstance}) {
    for (int i = 0; i < ACTOR_GHOST_COUNT; ++i) {
      // In a chain each ghost follows the one before it: 0 gets -1, 1 gets 0, 2 gets 1. With
      // SKILL_EX all get -1.
      ghosts->UpdateFollowTarget(i, isChain ? i - 1 : -1);
      ghosts->SetGhostSpeed(i, m_curFollowSpeed);
      ghosts->SetGhostPosition(i);
    }
    ghosts->Enable();
  }
}

/// Of one type the latest counts.
void ActorGhostEffect::Interrupt(const GhostEffectCache& trail) {
  m_effectStack.removeIf([&](const GhostEffectCache& earlier) { return earlier.m_type == trail.m_type; });
  m_effectStack.add(trail);
}

void ActorGhostEffect::OnEnableSwitch(GhostType type, float duration, float followSpeed) {
  // With None, Enable takes the trail as not shown. It neither puts the present one on the stack
  // nor stops early for an equal type, and so sets look, speed and positions anew.
  m_type = GhostType::None;
  Enable(type, duration, followSpeed);
}

void ActorGhostEffect::End(GhostType type) {
  // The waiting ones of this type go first; otherwise Disable could bring back the very type that
  // is ending.
  m_effectStack.removeIf([=](const GhostEffectCache& trail) { return trail.m_type == type; });
  if (m_type == type) Disable();
}

void ActorGhostEffect::Disable() {
  if (!m_ghostInstance.IsShown()) return;
  while (!m_effectStack.empty()) {
    const GhostEffectCache trail = m_effectStack.back();
    m_effectStack.pop_back();
    // Time also passes for a trail that waits. One stored with 3 seconds at 10 has 1 left at 12
    // and is dropped at 14, after which the next is tried. A time below 0 has no end and comes
    // back as -1.
    const float left = trail.m_lastTime - static_cast<float>(actorSeconds() - trail.m_cacheTime);
    if (trail.m_lastTime < 0 || left > 0)
      return OnEnableSwitch(trail.m_type, trail.m_lastTime < 0 ? -1 : left, trail.m_followSpeed);
  }
  WeaponRimLight(false, 0);
  m_ghostInstance.Disable();
  m_horseGhostInstance.Disable();
  m_ghostLastTime = -1;
}

void ActorGhostEffect::Update() {
  m_ghostInstance.Update();
  m_horseGhostInstance.Update();
  if (m_weaponRimLightTime > 0 && actorSeconds() > m_weaponRimLightTime) WeaponRimLight(false, 0);
  // A time of 0 or less is not counted down, so a trail with -1 runs until End is called.
  if (m_ghostLastTime <= 0 || (m_ghostLastTime -= Clock::delta()) > 0) return;
  m_ghostLastTime = -1;
  Disable();
}

// ---- Looks

const ActorGhostEffect::GhostParam& ActorGhostEffect::TypeLook() const {
  static const Color kGray(0.6102f, 0.6102f, 0.6102f, 1);
  static const GhostParam kDefault{0.826f, 1.56f, kGray}, kSkill{0.6f, 0.6f, kGray};
  return m_type == GhostType::SKILL_EX ? kSkill : kDefault;
}

void ActorGhostEffect::SetGhostMatCheckType() {
  for (const GhostInstance* ghosts : {&m_ghostInstance, &m_horseGhostInstance}) {
    for (int i = 0; i < ghosts->Count(); ++i) {
      // Chained ghosts fade with their index, 0.3, 0.2, 0.1, while those of SKILL_EX all have 0.5.
      for (const auto& materials : {ghostBody(ghosts->Ghost(i)), ghostWeapons(ghosts->Ghost(i))})
        TypeLook().Paint(materials, m_type == GhostType::SKILL_EX ? 0.5f : fadingOpacity(i));
    }
  }
  // The loop has painted over a weapon light that is still on, so it is put back with the time it
  // has left. With its end at 20 and the clock at 18 it gets 2 seconds, and the end stays at 20.
  if (m_weaponRimLightTime > 0) WeaponRimLight(true, static_cast<float>(m_weaponRimLightTime - actorSeconds()));
}

void ActorGhostEffect::WeaponRimLight(bool enable, float time) {
  // Stored as a point on the actors' clock, which Update compares; -1 means that no light is on.
  // When it goes off, the weapons return to the look of the present type.
  m_weaponRimLightTime = enable ? actorSeconds() + time : -1;
  PaintWeapons(enable ? GhostParam{1, 1.06f, Color(0.588f, 0.458f, 0.11f, 1)} : TypeLook());
}

void ActorGhostEffect::PaintWeapons(const GhostParam& look) {
  for (int i = 0; i < m_ghostInstance.Count(); ++i)
    look.Paint(ghostWeapons(m_ghostInstance.Ghost(i)), fadingOpacity(i));
}

}  // namespace brelm
