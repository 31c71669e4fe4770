/*
 * Places icons and other interface elements over actors. SetPosition first decides whether the
 * actor may show its icon, then SetPos finds a point above the feet and turns it into interface
 * coordinates through the main camera. Those coordinates have their origin in the middle of the
 * screen and are scaled by height.
 */
#include "ui/BaseUITools.h"

#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/time/ActorClock.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiTools.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/post/PostEffectsBehaviour.h"

namespace brelm {
namespace {

constexpr int kMaxHeadHeightConstant = 2000048;
/// Monsters up to this quality are the lesser ones.
constexpr int kLesserQuality = 2;
// In interface units, so it is added only after the point has been projected.
constexpr Vector3 kChatOffset{-30, 40, 0};

// Process state, so the constant is read once, when the cap is first needed.
struct HeadHeightCap {
  float ms_maxDamageHeight = ConstantsData::GetThousandths(kMaxHeadHeightConstant);
};

/// How far over the actor's feet such an icon stands.
float headIconHeight(SceneActor& actor, HeadIconType type) {
  const auto model = static_cast<float>(actor.viewComponent->m_mainModelComponent->height);
  const float cap = processState<HeadHeightCap>().ms_maxDamageHeight;
  switch (type) {
    case HeadIconType::AttackTips:
      return 1;
    case HeadIconType::Chat:
      return model;
    case HeadIconType::Tip3D:
      return 2.8f;
    case HeadIconType::Lock:
      return model + 0.5f;
    case HeadIconType::GuildCityBuilding:
      return 0;
    default:
      // Here the cap comes before the halving: with a cap of 3, a model 4 high gets its icon at
      // 1.5. For other actors the controller's height is added first and the sum is capped.
      if (dynamic_cast<NPCActor*>(&actor)) return std::min(model, cap) * 0.5f;
      return std::min(model + static_cast<float>(actor.m_ActorController->height()), cap);
  }
}

// Only lesser monsters can lose their icon by time or while invincible; any other actor shows it
// as long as its object is active.
bool showsHeadIcon(SceneActor* actor, double lastShowTime, float duration) {
  if (!actor || !actor->GameObject() || !actor->GameObject()->activeSelf()) return false;
  const bool isLesser =
      dynamic_cast<NPCActor*>(actor) && actor->GetMonsterData() && actor->GetMonsterData()->m_quality <= kLesserQuality;
  if (!isLesser) return true;
  if (actor->attributeComponent->m_isInvincible()) return false;
  // A -1 in either value means no time limit. Otherwise the end is exclusive: shown at 10 for 3
  // seconds, the icon is gone at 13.
  return lastShowTime == -1 || duration == -1 || ActorClock::Now().scalarD() - lastShowTime < duration;
}

}  // namespace

// May be empty when neither camera exists; the projection then answers with zero.
Ptr<Camera> BaseUITools::GetMainCamera() {
  const Ptr<Camera>& follower = FollowCamera::Shared().m_Camera;
  return follower ? follower : Camera::main();
}

Vector3 BaseUITools::WorldToScreenPos(const Vector3& worldPos, const Vector2& size) {
  return WordldToScreenPos(GetMainCamera(), worldPos, size);
}

Vector3 BaseUITools::WordldToScreenPos(const Ptr<Camera>& camera, const Vector3& position, const Vector2& size) {
  if (!camera) return Vector3::zero;
  const Vector3 pixel = camera->worldToScreen(position);
  // A point behind the camera would be projected mirrored into view, so x is replaced by a marker.
  // The other two values stay unscaled.
  if (pixel.z < 0) return {kBehindCamera, pixel.y, pixel.z};

  const Ptr<BrelmWindowMgr>& windows = BrelmWindowMgr::Instance();
  const int width = PostEffectsBehaviour::SceneRTWidth(), height = PostEffectsBehaviour::SceneRTHeight();
  const auto uiHeight = static_cast<float>(windows->GetScreenHeight());
  // Moves the origin to the middle and scales both axes by the height. With a scene picture of
  // 1280 by 720 and an interface height of 1080, pixel 960 becomes (960 - 640) * 1080 / 720 = 480.
  const float x = (pixel.x - static_cast<float>(width / 2)) * uiHeight / static_cast<float>(height);
  const float y = (pixel.y - static_cast<float>(height / 2)) * uiHeight / static_cast<float>(height);
  // Without a size the point is returned as it is, even if it lies outside the screen.
  if (size == Vector2()) return {x, y, 0};

  const Vector2 half(static_cast<float>(windows->GetScreenWidth()) * 0.5f, uiHeight * 0.5f);
  // An element just over the edge is pulled back in, one farther out than its own size is dropped.
  // On a screen 1920 wide, an element 100 wide is kept up to x = 1060 and then held at 960 - 50 =
  // 910.
  if (std::abs(x) > size.x + half.x || std::abs(y) > size.y + half.y) return {kOffScreen, kOffScreen, 0};
  const Vector2 room = half - size * 0.5f;
  return {std::max(-room.x, std::min(x, room.x)), std::max(-room.y, std::min(y, room.y)), 0};
}

bool BaseUITools::SetPosition(const Ptr<Transform>& trans, SceneActor* creature, double lastShowTime, float duration,
                              HeadIconType type, float widthOffset, bool isSetParent, bool bIgnoreHide) {
  const bool shows = showsHeadIcon(creature, lastShowTime, duration);
  if (shows) {
    SetPos(creature, trans, widthOffset, type, isSetParent);
  } else if (!bIgnoreHide) {
    // Only hiding is done here. An element that may show again is moved but not switched on; the
    // caller learns it from the result.
    BrelmUITools::SetActive(trans, false);
  }
  return shows;
}

void BaseUITools::SetPos(SceneActor* creature, const Ptr<Transform>& trans, float widthOffset, HeadIconType type,
                         bool isSetParent) {
  if (!creature || !trans) return;
  ActorDisplayComponent& display = *creature->viewComponent;
  // A rider's position is taken from the display component, not from the movement component.
  const Vector3 feet = display.m_isOnMount() ? display.ActorPosition() : creature->moveComponent->GetPosition();
  const Vector3 point = feet + Vector3::up * headIconHeight(*creature, type);
  // This kind stands in the world itself; the others get projected interface coordinates as their
  // local position.
  if (type == HeadIconType::Tip3D) {
    trans->setPosition(point);
  } else {
    const Vector3 offset = type == HeadIconType::Chat ? kChatOffset + Vector3::right * widthOffset : Vector3::zero;
    trans->setLocalPosition(WorldToScreenPos(point) + offset);
  }
  // Health bars and tips of NPCs keep their parent even when the caller asks for a new one.
  const bool isOnNpc = (type == HeadIconType::HP || type == HeadIconType::Tip) && dynamic_cast<NPCActor*>(creature);
  if (isSetParent && !isOnNpc && creature->GameObject()) trans->setParent(creature->GameObject()->transform());
}

void BaseUITools::SetLayer(const Ptr<SceneObject>& gb, int layer) {
  if (gb) UiTools::setLayer(gb, layer);
}

void BaseUITools::SetLayerExcept(const Ptr<SceneObject>& gb, int layer, int exceptLayer) {
  if (gb) UiTools::setLayerExcept(gb, layer, exceptLayer);
}

}  // namespace brelm
