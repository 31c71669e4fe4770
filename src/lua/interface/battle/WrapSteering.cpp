/*
 * Lets scripts stop the AI, pick targets, move or turn actors and play animations. Most adapters
 * look for the actor and the component that does the work, and quietly do nothing if one is
 * missing. What they change lives elsewhere: the AI switch, the current target and the last place
 * in the main city in GameActorMgr, the rest in the actors, animators and cameras.
 * registerWrapSteering is the way in and adds the names in three groups.
 */
#include <numbers>

#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/kinds/CardActor.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/statistics/CFightInfoSys.h"
#include "core/settings/Constants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/Families.h"
#include "lua/interface/battle/Hero.h"
#include "map/props/climbing/SceneClimbComponent.h"
#include "map/props/climbing/SceneClimbPoint.h"
#include "view/camera/Scene3DUICamera.h"
#include "view/post/PostEffectsBehaviour.h"

/// Steering actors past their AI and the player's input: targets, ways, places, animations.
namespace brelm {
namespace {

// ---- AI and targets

void StopAllAI(bool isStop) {
  // The switch is set before the loop, so the AI is already off when the actors are put to idle.
  GameActorMgr::Instance()->EnableAI = !isStop;
  // Switching the AI on again only sets the flag; what the actors were doing before isn't restored
  // here.
  if (!isStop) return;
  for (SceneActor* actor : GameActorMgr::Instance()->GetAllActors()) ActorBehaviorTools::SetIdleState(actor);
}

void SetAIAttackTarget(SceneActor* actor, SceneActor* target) {
  if (!actor || !actor->behaviorComponent) return;
  actor->behaviorComponent->SetAttackTarget(target);
  // The target also becomes the current boss target for the whole manager, whatever kind of actor
  // it is. A null target isn't filtered out and goes to both calls.
  GameActorMgr::Instance()->SetCurrentTargetBoss(target);
}

void registerTargets(WrapBuilder& wrapSys) {
  wrapSys.function("StopAllAI", &StopAllAI)
      .function("SetAIAttackTarget", &SetAIAttackTarget)
      .function("SetCurrentTargetBoss", forwarded<&GameActorMgr::SetCurrentTargetBoss>)
      .function("GetCurrentTargetBoss", forwarded<&GameActorMgr::CurrentTargetBoss>)
      .function("GetNextLockTarget", forwarded<&CFightInfoSys::GetNextLockTarget>)
      .function("ClearChooseTargetList", forwarded<&CFightInfoSys::ClearChooseTargetList>)
      .function("JudgeIsInOutOfFight", forwarded<&CFightInfoSys::JudgeIsInOutOfFight>)
      // In single precision a hair below 0, so that what stands exactly at the side still counts.
      .function(
          "GetBattleLockAngelCos", +[] { return std::cos(std::numbers::pi_v<float> / 2); })
      .function("ResetLockTargetAllwaysFaceTargetValue", &CacheLuaVariable::ResetLockTargetAllwaysFaceTargetValue);
}

// ---- Ways and places

void ActorBehaviorSetNavState(SceneActor* goal, CardActor* walker) {
  // The script gives the goal first and the walker second; SetNavState wants them the other way
  // round.
  if (goal && walker)
    ActorBehaviorTools::SetNavState(walker, goal, VInt::zero, Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT,
                                    EMoveType::Run);
}

void GuildEventPlayerToTargetPos(const Vector3& goal) {
  constexpr auto kToPosition = TaskGuideEvent::TaskGuideType::Position;
  // Needs a hero: required() stands here in place of the null test that the neighbours use.
  required(hero()).HandleTaskGuide(/*isEnable=*/true, /*isKeepNavPos=*/false, kToPosition, goal, 0, "");
}

void TranferActor(SceneActor* actor, float x, float y, float z) {
  // The floats are turned into the integer vector that the controller works with.
  if (actor) actor->m_ActorController->Transfer(VInt3(Vector3(x, y, z)));
}
void TranferActorPos(SceneActor* actor, float x, float y, float z) {
  // Here the logic position is expressly not synchronised, so this doesn't replace TranferActor
  // where the logic has to follow.
  if (actor && actor->moveComponent) actor->moveComponent->SetPostion(x, y, z, /*syncLogicPosition=*/false);
}

/// The hero turns his back to the point two steps before the monster.
void MakeHeroLookAtPos(int monsterID) {
  // Several monsters can share the number; the first in the list is taken.
  const auto& monsters = GameActorMgr::Instance()->GetActorsByMonsterID(monsterID);
  if (monsters.empty() || !hero() || !hero()->moveComponent) return;
  const Vector3 anchor = monsters[0]->GetPosition() + monsters[0]->GetViewForward().normalized() * 2;
  // A monster at (10, 0, 10) looking along (0, 0, 1) gives the anchor (10, 0, 12). For a hero at
  // (10, 0, 20) the difference is (0, 0, 8), so he faces (0, 0, 1), away from the monster.
  hero()->moveComponent->SetForword((hero()->GetPosition() - anchor).normalized());
}

// Has to run before the switch, while the hero and the map type are still those of the old scene.
// Outside the main city the stored position stays as it is.
void PreSwitchScene() {
  if (hero() && CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY))
    GameActorMgr::Instance()->SetLastHeroMainCityPos(hero()->GetPosition());
}

void registerWays(WrapBuilder& wrapSys) {
  wrapSys.function("ActorBehaviorSetNavState", &ActorBehaviorSetNavState)
      .function("GuildEventPlayerToTargetPos", &GuildEventPlayerToTargetPos)
      .function("TranferActor", &TranferActor)
      .function("TranferActorPos", &TranferActorPos)
      .function("MakeHeroLookAtPos", &MakeHeroLookAtPos)
      .function("PreSwitchScene", &PreSwitchScene);
}

// ---- Animation and display

/// Of several clips never the last. A clip "attack_02" belongs to the state "02".
void PlayRandomAnim(const Ptr<Animator>& animator) {
  if (!animator || !animator->controller()) return;
  const List<Ptr<AnimationClip>> clips = animator->controller()->clips();
  // A guard for the rest of the scope: it marks the random draw below as made for the view, so it
  // has to be declared before the draw.
  const SharedLogic::ForTheView onlySeen;
  // Three clips give range(0, 2) and so index 0 or 1; a single clip gives range(0, 0) and is
  // played itself. Only the text after the last underscore counts, so "run_fast_03" plays "03".
  animator->play(splitText(clips[Random::range(0, clips.count() - 1)]->name(), "_").back());
}

float GetAnimaLength(const Ptr<Animator>& animator, const std::string& namePart) {
  for (const Ptr<AnimationClip>& clip : animator->controller()->clips()) {
    // The first match wins, so the order of the clips matters: "attack" finds "attack_01" before
    // "attack_02". No match at all gives a length of 0.
    if (clip->name().find(namePart) != std::string::npos) return clip->length;
  }
  return 0;
}

void SetCameraTarget(const Ptr<Camera>& camera) {
  if (!camera) return;
  const Ptr<SceneColorDepthRT> scene = PostEffectsBehaviour::GetRenderTexture();
  // Without a scene texture the camera keeps the targets it had, and no event is sent.
  if (!scene) return;
  camera->target = scene->gammaRT;
  camera->depthTarget = scene->depthRT;
  // Comes last, so that handlers find both the colour and the depth target in place.
  EventSys::AddEvent(EEventType::RefreshCameraEffects);
}

void SetClimbSignActive(bool /*isActive*/, const Ptr<SceneClimbPoint>& point) {
  // The point decides: null hides the sign, and any other value shows it at the point's position.
  if (!point) return SceneClimbComponent::SetClimbSignActive(false, nullptr, 0, 0, 0);
  const Vector3 at = point->m_position;
  SceneClimbComponent::SetClimbSignActive(true, point->m_gb->transform(), at.x, at.y, at.z);
}

/// For all its name it means the hero, and true shows him.
void HideBoss(bool isShown) {
  const Ptr<SceneObject> model = hero() ? hero()->gameObject() : nullptr;
  if (!model) return;
  // Only these two nodes are switched. The hero's own object stays active, so a later call can
  // show him again.
  for (const char* node : {"Root_node", "MeshRenderer"}) BrelmTools::SetActive(model->transform()->find(node), isShown);
}

void registerDisplay(WrapBuilder& wrapSys) {
  using SomeAnimator = const Ptr<Animator>&;
  // IsSameAnimatorClipName wants the whole name, while GetAnimaLength is content with a part of
  // it.
  wrapSys.function("PlayRandomAnim", &PlayRandomAnim)
      .function("GetAnimaLength", &GetAnimaLength)
      .function(
          "IsSameAnimatorClipName",
          +[](SomeAnimator animator, const std::string& name) { return animator->currentState().clip->name() == name; })
      .function(
          "SetAnimatorSpeed", +[](SomeAnimator animator, float speed) { animator->speed = speed; })
      .function("SetCameraTarget", &SetCameraTarget)
      .function("SetClimbSignActive", &SetClimbSignActive)
      .function("HideBoss", &HideBoss);
}

}  // namespace

void registerWrapSteering(WrapBuilder& wrapSys) {
  registerTargets(wrapSys);
  registerWays(wrapSys);
  registerDisplay(wrapSys);
}

}  // namespace brelm
