/*
 * Carries out the timed actions of a combine skill: hiding the scene, bringing cards in and out,
 * letting them cast, passing the lead from card to card and showing a window. The constructors
 * turn table rows into start and end times in seconds. A cast calls Enter when the start is
 * reached and Leave at the end or when the cast breaks off, so what must be undone is undone in
 * Leave. Cards are looked up in the cast by role each time. New cards are placed relative to the
 * one that leads, so a change of lead affects those who come later.
 */
#include "combat/skills/team/CombinePlays.h"

#include "actors/components/ActorComponentEvents.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "combat/skills/SkillTiming.h"
#include "combat/skills/team/CombineSkill.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"
#include "ui/BrelmWindowMgr.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

/// A shorter fade is none; and a fade lasts so much longer than its play.
constexpr float kFadeMargin = 0.01f;

Vector3 inThousandths(int x, int y, int z) { return {Thousandths(x), Thousandths(y), Thousandths(z)}; }

/// Felt at the height of a head.
std::optional<float> distanceToWall(const Vector3& from, const Vector3& way, float length) {
  const int layers = LayerConstants::BuildingNoneIngoreAndDoorLayerMask() | LayerConstants::GroundLayerMask();
  const PhysicsHit hit = PhysicsQuery::ray({from + Vector3::up * 2, way}, length, {static_cast<uint32_t>(layers)});
  // Empty means that nothing stands within the length, which is not the same as a wall at distance
  // 0.
  return hit.collider ? std::optional(hit.distance) : std::nullopt;
}

/// Back from a wall ahead, on from one behind, or to the middle between two.
Vector3 clearOfWallsAlong(const Vector3& position, const Vector3& way, float radius) {
  // Looks two radii ahead, because a wall behind may push the place on by up to one radius, and
  // one more has to remain in front.
  const std::optional<float> ahead = distanceToWall(position, way, 2 * radius);
  const float back = ahead ? radius - *ahead : 0;
  // The look behind reaches farther by the step back that the wall ahead asks for. With radius 2
  // and a wall 1 ahead, it covers 3: if nothing is there, the place moves back by 1; with a wall 2
  // behind, it moves back by (2 - 1) / 2 = 0.5, which leaves 1.5 on either side.
  if (const std::optional<float> behind = distanceToWall(position, -way, radius + std::max(0.0f, back)))
    return position - way * (ahead ? (*behind - *ahead) / 2 : *behind - radius);
  return position - way * std::max(0.0f, back);
}

// Fills in the event that Default() refers to and passes on the reference without a copy; the
// callers hand it to the card at once.
HighLightEvent& combineLight(float time) {
  constexpr int kCombineLight = 3, kPriority = 4;
  HighLightEvent& light = HighLightEvent::Default();
  light.m_target = HighLightEvent::Body;
  light.m_type = kCombineLight;
  light.m_priority = kPriority;
  light.m_time = time;
  return light;
}

float castTimeOf(const ResCombineSkill& step) {
  // A card that comes without a fade needs a frame to be there.
  return Thousandths(step.ApearTime + step.ApearGradualTime) + kFadeMargin +
         (step.ApearGradualTime == 0 ? Clock::delta() : 0);
}

// Without a display row, or with fewer than three hard times, this is 0 and the play ends in the
// same update in which it starts.
float hardTimeOf(int skillID) {
  const Ptr<ResSkillDisplay> display = TableHelper::GetResSkillDisplay(skillID);
  return display && display->HardTime.count() >= 3 ? Thousandths(display->HardTime[2]) : 0;
}

}  // namespace

void CombineHideScenePlay::Enter(CombineSkillCastInstance&) {
  // A map takes part by having an object with this tag. The answer is kept, so that Leave ends the
  // culling only if Enter began it.
  m_needExecute = bool(SceneObject::findByTag(TRIGGER_TAG_NAME));
  if (m_needExecute) EventSys::AddEventNow(EEventType::CullingSceneCameraStart);
}

void CombineHideScenePlay::Leave(CombineSkillCastInstance&) {
  if (m_needExecute) EventSys::AddEventNow(EEventType::CullingCameraEnd);
}

// ---- Coming

CombineCardApearPlay::CombineCardApearPlay(const ResCombineSkill& step)
    : CombineBaseSkillPlay(step.ApearMember, Thousandths(step.ApearTime), Thousandths(step.ApearGradualTime)),
      m_apearPosition(inThousandths(step.PosX, 0, step.PosZ)),
      m_apearRotate(Rotation::angleAxis(Thousandths(step.Rota), Vector3::up)),
      m_fadeInTime(Thousandths(step.ApearGradualTime)),
      m_apearRadius(Thousandths(step.Radius)),
      m_needForceHeight(step.ForceHeight == 1) {}

// The card is switched on, placed beside the leading one, moved clear of walls and only then faded
// in. Without the card or a leading actor nothing happens.
void CombineCardApearPlay::Enter(CombineSkillCastInstance& cast) {
  SceneActor *card = cast.GetActor(m_actorID), *current = cast.GetCurActor();
  if (!card || !current) return;
  EventSys::AddEventNow(EEventType::EnableCard, card, box(true));
  if (const Ptr<ActorMoveComponent>& move = card->moveComponent) {
    const Vector3 born = GetBornPosition(*current, move->radius().scalar());
    // The angle of the step is relative to the facing of the leading actor, so 180 degrees makes
    // the card look the opposite way.
    const Vector3 forward = m_apearRotate * current->GetViewForward();
    card->SetLogicPosition(VInt3(born), true);
    move->SetForword(forward);
    // Walls are checked along the card's own new facing, with the radius from the table and not
    // that of its body.
    const Vector3 clear = GetFarawayWallPosition(born, forward, m_apearRadius);
    move->SetPostion(clear.x, clear.y, clear.z, false);
  }
  // The model takes over place and facing before the fade makes it visible.
  if (card->viewComponent) card->viewComponent->SyncTransformPositionAndRotation();
  // A forced height switches the correction off; the card's going, or the end of the cast,
  // switches it on again.
  card->OnActorEnableCorrectHeight(!m_needForceHeight);
  if (m_fadeInTime <= kFadeMargin) return;
  card->OnActorFadeEvent(true, m_fadeInTime + kFadeMargin);
  card->HandleHightLightEvent(combineLight(m_fadeInTime));
}

// The place comes from the table offset, cut short by a wall. An actor that cannot move gives no
// reference, so the camera's position serves instead, and the origin if there is no camera either.
Vector3 CombineCardApearPlay::GetBornPosition(const SceneActor& current, float radius) const {
  if (!current.moveComponent) {
    if (const Ptr<Transform>& camera = FollowCamera::Shared().m_currentTrans) return camera->position();
    Log::error("CombineCardApearPlay::GetBornPosition() error");
    return Vector3::zero;
  }
  const Vector3 position = current.GetPosition(), forward = current.GetViewForward();
  // The second vector points to the right of the facing: with a facing of +z, x = 1 and z = 2 give
  // the offset (1, 0, 2).
  const Vector3 offset = forward * m_apearPosition.z + Vector3(forward.z, 0, -forward.x) * m_apearPosition.x;
  // An offset this short counts as none, and the card comes in on the very spot of the leading
  // actor.
  if (offset.length() <= 0.5f) return position;
  const std::optional<float> wall = distanceToWall(position, offset.normalized(), offset.length());
  // Stops one and a half body radii before a wall, but never goes back behind the start: a wall at
  // 3 and a radius of 0.5 give 2.25.
  return position + (wall ? offset.normalized() * std::max(0.0f, *wall - 1.5f * radius) : offset);
}

Vector3 CombineCardApearPlay::GetFarawayWallPosition(const Vector3& position, const Vector3& forward, float radius) {
  if (radius <= 0.01f) return position;
  // Front and back are settled first, and the check to the sides starts from that result.
  return clearOfWallsAlong(clearOfWallsAlong(position, forward, radius), {forward.z, 0, -forward.x}, radius);
}

// ---- Going

CombineCardDisApearPlay::CombineCardDisApearPlay(const ResCombineSkill& step)
    : CombineBaseSkillPlay(step.ApearMember, Thousandths(step.DisappearTime), Thousandths(step.DisapearGradualTime)),
      m_fadeOutTime(Thousandths(step.DisapearGradualTime)),
      m_needForceHeight(step.ForceHeight == 1) {}

// Only the fade happens here; Leave takes the card away when it is over. A card that goes at once
// has a fade time of 0 and is left wholly to Leave.
void CombineCardDisApearPlay::Enter(CombineSkillCastInstance& cast) {
  SceneActor* card = cast.GetActor(m_actorID);
  if (!card || m_fadeOutTime <= kFadeMargin) return;
  card->OnActorFadeEvent(false, m_fadeOutTime + kFadeMargin);
  card->SendActorComponentEvent(combineLight(m_fadeOutTime + kFadeMargin));
}

void CombineCardDisApearPlay::Leave(CombineSkillCastInstance& cast) {
  SceneActor* card = cast.GetActor(m_actorID);
  if (!card) return;
  EventSys::AddEventNow(EEventType::EnableCard, card, box(false));
  // Undoes what the coming of a card with forced height switched off.
  if (m_needForceHeight) card->OnActorEnableCorrectHeight(true);
}

// ---- Acting

CombineCastSkillPlay::CombineCastSkillPlay(const ResCombineSkill& step)
    : CombineBaseSkillPlay(step.ApearMember, castTimeOf(step), hardTimeOf(step.SkillID)), m_skillID(step.SkillID) {}

void CombineCastSkillPlay::Enter(CombineSkillCastInstance& cast) {
  const SceneActor* card = cast.GetActor(m_actorID);
  if (card && card->m_ActorController) card->m_ActorController->CastSkillByID(m_skillID);
}

// The camera time counts from the coming of the card: 500 and 200 give a start at 0.7 seconds.
CombineSwitchCardPlay::CombineSwitchCardPlay(const ResCombineSkill& step)
    : CombineBaseSkillPlay(step.ApearMember, Thousandths(step.ApearTime + step.ChangeCameraTime),
                           Thousandths(step.CameraBlend)),
      m_cameraMoveTime(Thousandths(step.CameraBlend)),
      m_moveCameraParams{inThousandths(step.CameraPosX, step.CameraPosY, step.CameraPosZ),
                         inThousandths(step.CameraRotaX, step.CameraRotaY, step.CameraRotaZ)} {}

void CombineSwitchCardPlay::Enter(CombineSkillCastInstance& cast) {
  if (const auto* card = dynamic_cast<CardActor*>(cast.GetActor(m_actorID)); card && cast.m_isMainPlayer()) {
    EventSys::AddEventNow(EEventType::SimpleSwitchCard, box(card->m_cardID));
    // Position and angles that are all zero mean that the camera is not moved.
    if (m_moveCameraParams[0] != Vector3::zero || m_moveCameraParams[1] != Vector3::zero)
      EventSys::AddEventNow(EEventType::MoveCameraToPosition, box(m_moveCameraParams), box(m_cameraMoveTime));
  }
  // The lead passes in the casts of other players too, because the cards that come later are
  // placed by it.
  cast.SetCurActor(m_actorID);
}

void CombineShowWindowPlay::Enter(CombineSkillCastInstance& cast) {
  // Kept so that Leave closes the window only if it was opened here.
  m_isOpened = cast.m_isMainPlayer();
  if (!m_isOpened) return;
  const List<SceneActor*> actors = cast.GetActorList();
  std::vector<std::string> cardIDs;
  for (const uint32_t model : m_params) {
    const auto found = std::ranges::find(actors, model, &SceneActor::m_CurrentPrefabID);
    const auto* card = found != actors.end() ? dynamic_cast<CardActor*>(*found) : nullptr;
    // A model without a card still gets an entry, 0, so that the others keep their places: with
    // the second of three missing, the text reads like 12_0_7.
    cardIDs.push_back(concat(card ? card->m_cardID : 0));
  }
  BrelmWindowMgr::Instance()->SetWindowStatus(m_windowName, true, 0, box(joinText(cardIDs, "_")), nullptr, false);
}

void CombineShowWindowPlay::Leave(CombineSkillCastInstance&) {
  if (m_isOpened) BrelmWindowMgr::Instance()->SetWindowStatus(m_windowName, false, 0, nullptr, nullptr, false);
}

}  // namespace brelm
