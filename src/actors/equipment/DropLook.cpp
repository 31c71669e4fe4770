/*
 * Dresses the model of a drop with effects that load asynchronously. Show picks them by the first
 * dropped item: a soul has its icon loaded first and its effect after that, other items get a
 * wrapping that takes in the model's own nodes. Both paths lead to AddBezierCurveAnimation, which
 * starts the flight to the ground. Clear undoes all this and has to run before another Show, which
 * would overwrite the loader IDs and instances kept here.
 */
#include "actors/equipment/DropLook.h"

#include "actors/GameActorMgr.h"
#include "actors/creation/ActorCreators.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/DropActor.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "map/collision/GroundQueries.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/textures/TextureManager.h"
#include "schema/tables/cards.h"
#include "schema/tables/monsters.h"
#include "tables/TableLoader.h"
#include "view/effects/small/BezierCurveAnimation.h"

namespace brelm {
namespace {

std::string dropEffectPath(const auto&... name) {
  return concat("Assets/Morva/Resources/Prefab/SkillItem/fx_diaoluo_", name..., ".prefab");
}

Ptr<Transform> nodeOf(const Ptr<SceneObject>& model, std::string_view name) {
  return model ? ActorTransformCacher::GetTrans(model->transform(), name) : nullptr;
}

/// While the hero is on a platform, a drop stays where it fell.
bool CheckMoveToCallBack(const Vector3& from, const Vector3& to) {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  // Without a hero the collider check alone decides.
  return !(hero && hero->m_isPendant) && !MapDatas::CheckColliderArea(VInt3(from), VInt3(to));
}

// The height for a point of the flight. A model that belongs to an actor on a platform gets a
// little extra, so a height of 3 becomes 3.1; a model without an actor counts as standing on the
// ground.
float GetMapHeight(const Vector3& position, const Ptr<SceneObject>& model) {
  constexpr float kAbovePlatform = 0.1f;
  const BaseSceneActor* actor = GameActorMgr::Instance()->GetActorByGameObject(model);
  const bool isPendant = actor && actor->m_isPendant;
  return BrelmTools::HeroToGroundDis(VInt3(position), isPendant).scalar() + (isPendant ? kAbovePlatform : 0);
}

}  // namespace

DropLook::DropLook(DropActor* drop) : m_drop(drop) {}
DropLook::~DropLook() = default;

void DropLook::Show(const MonsterData& data) {
  constexpr int kBestCommonQuality = 4;
  const int itemID = data.m_dropItem.empty() ? 0 : data.m_dropItem[0]->ID;
  // Without a valid first item nothing is shown, not even the effect for the flight to the hero.
  if (itemID < 1) return;
  const int quality = DropCreator::GetFxToFromId(itemID);
  // Without a model, or without this node in it, the wrapping is left out. The fly effect and the
  // map refresh below don't depend on it.
  if (nodeOf(m_drop->gameObject(), "Root_node")) {
    if (DropCreator::IsSoulDrop(itemID)) {
      ShowSoul(itemID, quality);
    } else {
      Load(m_dropFx, dropEffectPath("buff_", quality, "_item"),
           [this](const Ptr<Transform>& effect) { PutInWrapping(effect); });
    }
  }
  if (data.GetDropEndTime() > ConstantsData::GetValue(EnumConstants::Drop_FlyDelay)) {
    // The drop's special attribute finds it by this name.
    Load(m_flyFx, dropEffectPath("zidongshiqu"), [](const Ptr<Transform>& effect) {
      effect->object()->setName("flyFxRoot");
      // Loaded ahead of time and kept inactive, so that it is ready when the drop flies to the
      // hero.
      effect->object()->setActive(false);
    });
  }
  // A quality of 4 is not announced to the map, a quality of 5 is.
  if (quality > kBestCommonQuality) EventSys::AddEventNow(EEventType::FubenMapRefresh, m_drop, box(quality));
}

// Stores the loaded instance, hangs it under the drop's model and only then calls onHung, which
// can therefore search the model and find the effect in it. The effect is captured by reference
// and written when the load ends, so it must be a member, as with the callers here, and not a
// local.
void DropLook::Load(Effect& effect, const std::string& path, const Delegate<void(const Ptr<Transform>&)>& onHung) {
  const auto onLoaded = [this, &effect, onHung](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    effect = {0, instance};
    BrelmTools::SetParent(instance->m_GameObject->transform(), m_drop->gameObject()->transform());
    onHung(instance->m_GameObject->transform());
  };
  effect.loaderId = PrefabLoaderManager::Instance()->CreateInstanceAsync(path, weakly(this, onLoaded));
}

// Two loads in a row: the effect is requested only when the icon is there, so PutInSoulCard has
// both at hand.
void DropLook::ShowSoul(int itemID, int quality) {
  const auto soul = TableLoader::Instance()->GetEntry<ResCardWarSoulList>(itemID);
  if (!soul) return Log::error(concat("The dropped war soul ", itemID, " has no row"));
  const auto onIcon = [this, quality](const Ptr<Object>& resource, const std::string&, const Ptr<Object>&) {
    // A resource that is no texture ends the chain here, and neither the effect nor the flight
    // starts.
    if (const auto icon = as<Texture>(resource))
      Load(m_dropFx, dropEffectPath("buff_", quality), [this, icon](const Ptr<Transform>&) { PutInSoulCard(icon); });
  };
  TextureManager::Instance()->LoadTextureAsync(soul->icon, weakly(this, onIcon));
}

void DropLook::PutInSoulCard(const Ptr<Texture>& icon) {
  const Ptr<Transform> card = nodeOf(m_drop->gameObject(), "head_hero");
  // A model without a card node doesn't fly either, since the animation is started at the end of
  // this method.
  if (!card) return;
  card->object()->setActive(true);
  const Ptr<Transform> picture = nodeOf(m_drop->gameObject(), "lihui");
  const Ptr<MeshRenderer> renderer = picture ? picture->object()->component<MeshRenderer>() : nullptr;
  // The picture is optional: without its node or material the card is still shown and flies.
  if (renderer && renderer->material()) renderer->material()->setMainTexture(icon);
  AddBezierCurveAnimation();
}

// Turns the hanging round. Load has put the effect under the model; now the model's root and mesh
// nodes go into a node of that effect, so that they move along with the wrapping.
void DropLook::PutInWrapping(const Ptr<Transform>& effect) {
  const Ptr<Transform> wrapping = ActorTransformCacher::GetTrans(effect, "fx_diaoluo_card");
  const Ptr<ActorTransformCacher> model = ActorTransformCacher::Of(m_drop->gameObject());
  // Both nodes or neither. If one is missing, the list stays empty, the loop moves nothing and the
  // flight still starts.
  if (wrapping && model->Root_node && model->MeshRenderer) m_wrappedNodes = {model->Root_node, model->MeshRenderer};
  for (const Ptr<Transform>& node : m_wrappedNodes) BrelmTools::SetParent(node, wrapping);
  AddBezierCurveAnimation();
}

void DropLook::AddBezierCurveAnimation() {
  constexpr int kFlightLayer = 15;
  const Ptr<SceneObject> model = m_drop->gameObject();
  BrelmTools::DisableComponent<Animator>(model);
  // Searched below the model, because the curve comes with an effect that Load has hung there.
  m_bezierCurveAnim = model->componentInChildren<BezierCurveAnimation>();
  if (!m_bezierCurveAnim) return;
  BrelmTools::SetLayer(m_bezierCurveAnim->object(), kFlightLayer, true);
  const int obstacles = LayerConstants::BuildingNoneIngoreAndDoorLayerMask() | LayerConstants::EnemyLayerMask();
  // The points are worked out with the same obstacles and the same move check as the flight that
  // follows. Change them in both calls, or the path and the flight will disagree.
  const List<Vector3> points = m_bezierCurveAnim->ExposureParms(model, obstacles, &GetMapHeight, &CheckMoveToCallBack);
  m_bezierCurveAnim->PlayBezierAnimation(points, obstacles, &CheckMoveToCallBack);
}

void DropLook::Clear() {
  // Comes first, so that a load which ends during the cleanup can't hang a new effect on the
  // model.
  endLife();
  // The model's own nodes must leave the wrapping before the effect is destroyed below, or they
  // would go with it.
  if (const Ptr<SceneObject> model = m_drop->gameObject()) {
    for (const Ptr<Transform>& node : m_wrappedNodes) BrelmTools::SetParent(node, model->transform());
  }
  m_wrappedNodes.clear();
  if (m_bezierCurveAnim) std::exchange(m_bezierCurveAnim, nullptr)->ClearEffects();
  // Each effect is emptied as its instance is handed over, so a second Clear has no old instance
  // to destroy again.
  for (Effect* effect : {&m_flyFx, &m_dropFx}) {
    PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(effect->loaderId);
    ResourceMgr::DestroyInstance(std::exchange(*effect, {}).instance);
  }
}

}  // namespace brelm
