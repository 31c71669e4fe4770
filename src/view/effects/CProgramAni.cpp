#include "view/effects/CProgramAni.h"

#include <utility>

#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "core/settings/Constants.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "engine/animation/Animator.h"
#include "engine/animation/HashedName.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "schema/tables/models.h"

namespace brelm {
namespace {

// Start times are compared with the actor clock itself, and those of turns count as seconds: in a battle that has run
// for a while, all entries begin at once. Rows that mean otherwise need the origin at `Play`, and the unit of poses.
constexpr float kProgramClockOrigin = 0;
constexpr float kTurnStartUnit = 1;

double programClock() { return ActorClock::Now().scalarD(); }

}  // namespace

/// One entry: it waits, plays and ends, once.
class BasePAni : public Object {
 public:
  explicit BasePAni(float startTime) : m_startTime(startTime) {}

  void Play(BeHitPos hitPos, float speed) {
    m_isPlaying = true;
    DoPlay(hitPos, speed);
  }
  void Update() {
    if (m_isPlaying) DoUpdate(Clock::delta());
  }

  const float m_startTime;

 protected:
  virtual void DoPlay(BeHitPos hitPos, float speed) = 0;
  virtual void DoUpdate(float deltaTime) = 0;

  bool m_isPlaying = false;
};

namespace {

/// A state of the animator, from one point of its progress to another, where it freezes.
class PAni : public BasePAni {
 public:
  PAni(const ResPAniCF& row, ActorAnimationComponent* animation)
      : BasePAni(static_cast<float>(row.StartTime) * Constants::TIME_RATIO),
        m_aniName(row.Name),
        m_sProcess(static_cast<float>(row.BeginProcess) * Constants::VALUE_RATIO),
        m_eProcess(static_cast<float>(row.EndProcess) * Constants::VALUE_RATIO),
        m_fadeTime(static_cast<float>(row.Fade)),
        m_animationComponent(animation) {}

 private:
  int32_t NameHash() const { return HashedName(m_aniName).hash(); }

  void DoPlay(BeHitPos hitPos, float speed) override {
    if (!m_animationComponent) return;
    if (hitPos > BeHitPos::None && hitPos < BeHitPos::max && !m_animationComponent->HasState(NameHash()))
      m_aniName += "FRBL"[static_cast<int>(hitPos) - 1];
    const AnimationPlay how{.process = m_sProcess, .fade = m_fadeTime};
    // Only clients that see the victim pose it. The component would tell the logic, which times a death by that.
    if (LockStep::IsOn()) {
      m_animationComponent->m_AnimationContext()->PlayAnimator(m_aniName, speed, how);
    } else {
      m_animationComponent->PlayAnimator(m_aniName, speed, how);
    }
  }

  bool HasReachedEnd(const ActorAnimationComponent& animation) const {
    if (!LockStep::IsOn())
      return animation.IsPlaying(NameHash()) && animation.GetNormalizedTime().scalar() >= m_eProcess;
    AnimationContext& body = *animation.m_AnimationContext();
    return body.IsPlaying(m_aniName) && body.GetNormalizedTime() >= m_eProcess;
  }

  void DoUpdate(float) override {
    if (m_eProcess <= 0 || !m_animationComponent || !HasReachedEnd(*m_animationComponent)) return;
    if (const Ptr<Animator>& animator = m_animationComponent->m_animator()) animator->speed = 0;
    m_isPlaying = false;
  }

  std::string m_aniName;
  float m_sProcess, m_eProcess, m_fadeTime;
  LifePtr<ActorAnimationComponent> m_animationComponent;
};

/// An even turn of the model about its own axes.
class TAni : public BasePAni {
 public:
  TAni(const ResTAniCF& row, const Ptr<Transform>& target)
      : BasePAni(static_cast<float>(row.StartTime) * kTurnStartUnit),
        m_target(target),
        m_degrees(static_cast<float>(row.X), static_cast<float>(row.Y), static_cast<float>(row.Z)),
        m_duration(static_cast<float>(row.Duration) * Constants::TIME_RATIO) {}

 private:
  void DoPlay(BeHitPos, float) override { m_beginTime = programClock(); }

  void DoUpdate(float deltaTime) override {
    m_isPlaying = m_target && programClock() - m_beginTime < m_duration;
    if (m_isPlaying) m_target->rotate(m_degrees / m_duration * deltaTime);
  }

  LifePtr<Transform> m_target;
  Vector3 m_degrees;
  float m_duration;
  double m_beginTime = 0;
};

}  // namespace

void CProgramAni::Attach(SceneActor* actor, const Ptr<ResProgramAniConfig>& config) {
  m_beStart = false;
  if (!actor || !actor->viewComponent || !config) return;
  const ActorDisplayComponent& view = *actor->viewComponent;
  m_animator = view.m_animationComponent->m_animator();
  for (const auto& pose : config->Ani) {
    if (!pose->Name.empty()) m_pAniList.add(make<PAni>(*pose, view.m_animationComponent.get()));
  }
  for (const auto& turn : config->RAni) {
    if (turn->Duration > 0) m_tAniList.add(make<TAni>(*turn, view.ActorTransform()));
  }
  const auto startsEarlier = [](const auto& a, const auto& b) { return a->m_startTime < b->m_startTime; };
  m_pAniList.sort(startsEarlier);
  m_tAniList.sort(startsEarlier);
}

void CProgramAni::Play(float speed, BeHitPos hitPos) {
  m_speed = speed;
  m_hitPos = hitPos;
  m_beStart = true;
  Update();
}

void CProgramAni::Update() {
  if (m_isEnd) return;
  const double time = programClock() - kProgramClockOrigin;
  for (const KeyEvent& event : std::exchange(m_evtList, {})) AddEvent(event.m_checkFunc, event.m_excuteFunc);
  StartDue(m_pAniList, time);
  StartDue(m_tAniList, time);
  for (const Ptr<BasePAni>& entry : walk(m_playingAniList)) entry->Update();
  if (m_playingAniList.empty() && m_pAniList.empty() && m_tAniList.empty()) End();
}

void CProgramAni::StartDue(List<Ptr<BasePAni>>& waiting, double time) {
  while (!waiting.empty() && time > waiting[0]->m_startTime) {
    const Ptr<BasePAni> entry = waiting[0];
    waiting.removeAt(0);
    m_playingAniList.add(entry);
    entry->Play(m_hitPos, m_speed);
  }
}

void CProgramAni::End() {
  if (m_animator) m_animator->speed = 1;
  m_isEnd = true;
}

void CProgramAni::AddEvent(const Delegate<bool(CProgramAni*)>& check, const Delegate<void(CProgramAni*)>& execute) {
  if (check(this)) return execute(this);
  m_evtList.add({check, execute});
}

}  // namespace brelm
