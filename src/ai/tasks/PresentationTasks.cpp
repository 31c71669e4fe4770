// The life of townsfolk, soldiers on parade and pets.
#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/components/ActorController.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorBubbleComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/ActorStateType.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/tasks/BrelmTask.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "core/events/EventSys.h"
#include "core/logging/Debugger.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "schema/tables/npcs.h"
#include "view/audio/AudioSys.h"

namespace brelm::tasks {
namespace {

ActorAnimationComponent* animationOf(const SceneActor& actor) {
  return actor.viewComponent ? actor.viewComponent->m_animationComponent.get() : nullptr;
}

bool shows(const SceneActor& actor, const std::string& state) {
  const ActorAnimationComponent* animation = animationOf(actor);
  return animation && animation->m_AnimationContext()->m_currentStateName == state;
}

void playSoundAt(const SceneActor& actor, const std::string& sound, float volume) {
  AudioSys::Instance()->PlayEffect(sound, actor.GetViewPosition(), volume, nullptr, /*spatialBlend=*/1);
}

// ---- Pets

enum class PetType { PatrolNpc, RunAwawPet, TouchPet, Pigeon };

/// A pet runs from the hero for a moment; a pigeon flies off for good.
class PetAction : public BrelmAction {
 public:
  PetType actionType = PetType::PatrolNpc;

  void onStart() override {
    m_startTTime = Now();
    const SceneActor* hero = Tools::GetHeroFor(m_actor);
    if (hero && actionType == PetType::RunAwawPet) HandleRunAway(*hero);
    if (hero && actionType == PetType::Pigeon) HandleFly(*hero);
  }

  TreeStatus onUpdate() override {
    return actionType == PetType::RunAwawPet ? UpdateRunAway() : DoneWhen(actionType != PetType::Pigeon);
  }

  TreeStatus UpdateRunAway() const {
    const VInt escapeDistance = Data().m_reaction == 1 ? FromThousandths(Reaction(kReach)) : VInt(5);
    const bool isOver = Tools::GetDisToTarget(m_actor, Tools::GetHeroFor(m_actor)) >= escapeDistance ||
                        m_startTTime + MAX_RUN_STAY_TIME < Now() || !IsWayFree();
    if (isOver) Tools::SetIdleState(m_actor);
    return DoneWhen(isOver);
  }

 private:
  static constexpr VInt MAX_RUN_STAY_TIME = VInt::Two;
  /// The monster's reaction parameters: how far or how high it goes, and a pigeon's angles in degrees.
  enum Parameter { kReach, kSteepest, kWidest, kFlattest };

  int Reaction(Parameter which) const { return ElementOrZero(Data().m_reactParam, which); }
  bool IsWayFree() const { return CanWalk(EMoveDirection::Forward, m_bTree->m_sceneColliderLayerMask()); }

  /// With its back to a wall it runs past the hero.
  void HandleRunAway(const SceneActor& hero) const {
    const VInt3 away = Position() - hero.GetLogicPosition();
    const auto& probe = m_actor->actorColliderComponent;
    const bool isCornered = probe && probe->CheckHasTargetByDir(away, ActorController::m_maxCollideDisForAI,
                                                                m_bTree->m_sceneColliderLayerMask());
    Tools::SetMoveState(m_actor, isCornered ? -away : away, EMoveType::Run, EMoveDirection::Forward);
  }

  void HandleFly(const SceneActor& hero) {
    if (!m_actor->moveComponent || !m_actor->viewComponent) return;
    ActorRotationComponent& rotation = *m_actor->moveComponent->RotationComponent;
    rotation.SetRotaEnable(false);
    const Rotation flight = GetFlyDir(m_actor->GetViewPosition() - hero.GetViewPosition());
    m_actor->viewComponent->HideShadow(true);
    Tools::SetIdleState(m_actor);
    animationOf(*m_actor)->PlayFly(1);
    rotation.FlyRotation(flight);
    m_flyDir = flight * Vector3::forward;
    m_actor->OnActorEnableCorrectHeight(false);
    m_pigeonBeginHigh = m_actor->GetViewPosition().y;
    m_lastMoveTime = Now();
    m_bTree->AddUpdateDelegate(bind(this, &PetAction::UpdateFly));
    m_bTree->AddOutSightDelegate(bind(this, &PetAction::Remove));
  }

  /// Up and roughly away; the third try is taken whatever is in its way.
  Rotation GetFlyDir(const Vector3& away) const {
    constexpr int kTries = 3;
    const float heading = IntMath::GetEulerYByDir(VInt3(away)).scalar();
    for (int tries = 1;; ++tries) {
      const VInt pitch = Tools::GetRandom(m_actor, VInt(-Reaction(kSteepest)), VInt(-Reaction(kFlattest)));
      const VInt yaw = Tools::GetRandom(m_actor, VInt(-Reaction(kWidest)), VInt(Reaction(kWidest)));
      const Rotation flight = Rotation::euler({pitch.scalar(), heading + yaw.scalar(), 0});
      m_actor->moveComponent->RotationComponent->FlyRotation(flight);
      const VInt way = VInt::Min(VInt(Reaction(kReach)) / VInt::Abs(VInt::SinByDegree(pitch)), VInt::Num100);
      if (tries == kTries ||
          Tools::CheckCanMoveByDir(m_actor, EMoveDirection::Forward, way, m_bTree->m_sceneColliderLayerMask()))
        return flight;
    }
  }

  void UpdateFly() {
    if (!m_actor->moveComponent || !m_actor->m_ActorController) return;
    const Vector3 place = m_actor->GetViewPosition();
    if (place.y > m_pigeonBeginHigh + static_cast<float>(Reaction(kReach)) || !m_actor->CanExecuteLogic() ||
        !IsWayFree())
      return Remove();
    const VInt way = (Now() - std::exchange(m_lastMoveTime, Now())) * AiTuning::Thousandths(AiConstant::PigeonSpeed);
    m_actor->moveComponent->PositionComponent->SetPostion(place + m_flyDir * way.scalar(), true);
  }

  void Remove() { GameActorMgrHelper::Instance()->Destroy(m_actor->m_SerialID); }

  VInt m_startTTime, m_lastMoveTime;
  float m_pigeonBeginHigh = 0;
  /// Kept here because an actor keeps only the yaw of its rotation: along its own forward it would never rise.
  Vector3 m_flyDir;
};

// ---- Standing about

/// Plays the idle animations of the NPC's row, at the row's random intervals.
class StandbyTask : public BrelmAction {
 protected:
  /// With `hasRow` false the task has no list and no interval.
  void Begin(bool hasRow) {
    m_isPlaying = false;
    m_playingAnimName.clear();
    m_nextExcuteTime = VInt::zero;
    m_heldUntil = VInt::zero;
    const auto* npc = dynamic_cast<const NPCActor*>(m_actor);
    m_row = npc && hasRow ? npc->resNpc : nullptr;
    if (!hasRow) return;
    if (!m_row) Debugger::Log("npc actor null");
    DrawNextTime();
  }

  void DrawNextTime() {
    const auto milliseconds = [](float seconds) { return static_cast<int>(seconds * 1000); };
    const int wait = Tools::GetRandom(m_actor, m_row ? milliseconds(m_row->standbymintime) : 0,
                                      m_row ? milliseconds(m_row->standbymaxtime) : 0);
    m_nextExcuteTime = Now() + FromThousandths(wait);
  }

  const ResStandbyInfo* DrawStandby() const {
    return m_row && !m_row->standby.empty() ? m_row->standby[RandomIndex(m_row->standby.count())].get() : nullptr;
  }

  /// For the end of the animation.
  Delegate<void()> WhenOver() {
    return weakly(m_bTree, [self = Ptr(this)] { self->m_isPlaying = false; });
  }
  void Play() {
    if (auto* animation = animationOf(*m_actor))
      animation->PlayAnimator(m_playingAnimName, 1, {.callback = WhenOver(), .nextIdleFade = true});
  }
  /// Not every client of a shared battle shows the actor: there the length that logic knows counts.
  void BeginHolding() {
    m_isPlaying = true;
    const auto* animation = animationOf(*m_actor);
    m_heldUntil = Now() + (animation ? animation->m_rootMotion.LengthOf(m_playingAnimName) * VInt::PointNine : 0);
  }
  bool StillPlays() const {
    return LockStep::IsOn() ? Now() < m_heldUntil : m_isPlaying && shows(*m_actor, m_playingAnimName);
  }

  std::string m_playingAnimName;
  bool m_isPlaying = false;
  VInt m_nextExcuteTime, m_heldUntil;

 private:
  Ptr<ResNPC> m_row;
};

/// Plays the named animation or else one of the row's with its sound, and holds the tree for at least one interval.
class PlayAnimator : public StandbyTask {
 public:
  SharedString ActionName;

  void onStart() override {
    DrawNextTime();
    const ResStandbyInfo* standby = DrawStandby();
    m_playingAnimName = standby ? std::string(standby->anim) : *ActionName;
    BeginHolding();
    if (!standby || standby->sound.empty()) return Play();

    // "name,volume"
    const std::vector<std::string> parts = splitText(standby->sound, ",");
    if (parts.size() < 2 || !animationOf(*m_actor)) return;
    float volume = 0;
    parseNumber(parts[1], volume);
    const Delegate<void()> sound =
        weakly(m_actor, [actor = m_actor, name = parts[0], volume] { playSoundAt(*actor, name, volume); });
    animationOf(*m_actor)->PlayNpcStandAnim(m_playingAnimName, sound, WhenOver());
    sound();
  }

  TreeStatus onUpdate() override {
    if (m_nextExcuteTime > Now()) return TreeStatus::Running;
    return DoneWhen(!StillPlays() ||
                    (!LockStep::IsOn() && animationOf(*m_actor)->GetNormalizedTime() > VInt::PointNine));
  }

 private:
  void OnAwake() override { Begin(ActionName->empty()); }
};

/// Plays one of the row's animations whenever its time has come, and otherwise holds nobody up.
class RandomTimePlayStandbyAnim : public StandbyTask {
 public:
  TreeStatus onUpdate() override {
    if (Now() <= m_nextExcuteTime) return DoneWhen(!StillPlays());
    const ResStandbyInfo* standby = DrawStandby();
    if (standby && !(m_playingAnimName = standby->anim).empty()) {
      Tools::SetIdleState(m_actor);
      BeginHolding();
      DrawNextTime();
      Play();
    }
    return TreeStatus::Running;
  }
  void onEnd() override { m_isPlaying = false; }

 private:
  void OnAwake() override { Begin(true); }
};

/// The leader shows its animation, and the soldiers of each monster id theirs.
class PerformSoldiers : public BrelmAction {
 public:
  SharedString leaderAnim;
  List<SharedInt> soldierIDs;
  List<SharedString> soldierAnim;

  TreeStatus onUpdate() override {
    if (!leaderAnim->empty()) {
      // What it shows now is its own client's affair.
      if (!LockStep::IsOn() && shows(*m_actor, *leaderAnim)) return TreeStatus::Success;
      Perform(*m_actor, *leaderAnim);
    }
    for (int i = 0; i < std::min(soldierIDs.count(), soldierAnim.count()); ++i) {
      for (const SceneActor* soldier : AiWorld::Actors().GetActorsByMonsterID(*soldierIDs[i]))
        Perform(*soldier, *soldierAnim[i]);
    }
    return TreeStatus::Success;
  }

 private:
  /// The dead lie still. In a shared battle a blow that somebody takes goes on as well: its end is counted by what
  /// plays.
  static void Perform(const SceneActor& actor, const std::string& state) {
    if (actor.StateType == ActorStateType::Dead || (LockStep::IsOn() && actor.StateType != ActorStateType::Idle))
      return;
    if (auto* animation = animationOf(actor)) animation->PlayAnimator(state, 1, {.fade = 0.1f, .playAgain = false});
  }
};

// ---- Sounds and words

class PlayAudio : public BrelmAction {
 public:
  SharedString AudioName;
  SharedFloat AudioVolume;

  TreeStatus onUpdate() override {
    playSoundAt(*m_actor, *AudioName, AudioVolume->scalar());
    return TreeStatus::Success;
  }
};

class Talk : public BrelmAction {
 public:
  /// 1: a bubble over an NPC's head. 2: one of the plot.
  SharedInt talkType;
  /// The id of the text.
  SharedInt chineseID;
  SharedFloat stayTime;

  TreeStatus onUpdate() override {
    const SharedLogic::ForTheView onlySeen;
    constexpr int kSpeech = 1, kPlot = 2;
    if (*talkType == kPlot) EventSys::AddEvent(EEventType::PlotBubble, box(*chineseID));
    if (*talkType == kSpeech && m_actor->GetSceneActorType() == ActorType::NPC && m_actor->bubbleComponent &&
        !text.empty())
      m_actor->bubbleComponent->OterSetBubble(text, /*isLoop=*/false, stayTime->scalar());
    return TreeStatus::Success;
  }

 private:
  void OnAwake() override { text = TextData::GetText(*chineseID); }

  std::string text;
};

/// For trees no NPC ever talks: they are tuned to that.
class IsTalking : public BrelmConditional {
 public:
  SharedBool checkValue;

  TreeStatus onUpdate() override { return Answer(m_actor->GetSceneActorType() == ActorType::NPC && !*checkValue); }
};

}  // namespace

void registerPresentationTasks() {
  registerEnum<PetType>("tasks.PetType", {"PatrolNpc", "RunAwawPet", "TouchPet", "Pigeon"});
  Declare<PetAction>("PetAction").field("actionType", &PetAction::actionType);
  Declare<PlayAnimator>("PlayAnimator").field("ActionName", &PlayAnimator::ActionName);
  Declare<RandomTimePlayStandbyAnim>("RandomTimePlayStandbyAnim");
  Declare<PerformSoldiers>("PerformSoldiers")
      .field("leaderAnim", &PerformSoldiers::leaderAnim)
      .field("soldierIDs", &PerformSoldiers::soldierIDs)
      .field("soldierAnim", &PerformSoldiers::soldierAnim);
  Declare<PlayAudio>("PlayAudio")
      .field("AudioName", &PlayAudio::AudioName)
      .field("AudioVolume", &PlayAudio::AudioVolume);
  Declare<Talk>("Talk")
      .field("talkType", &Talk::talkType)
      .field("chineseID", &Talk::chineseID)
      .field("stayTime", &Talk::stayTime);
  Declare<IsTalking>("IsTalking").field("checkValue", &IsTalking::checkValue);
}

}  // namespace brelm::tasks
