#include "view/effects/LooseEffects.h"

#include "actors/SceneActor.h"
#include "core/settings/LayerConstants.h"
#include "core/start/GameRoot.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Clock.h"
#include "ui/BrelmUITools.h"
#include "view/quality/QualitySys.h"

namespace brelm::BrelmTools {
namespace {

/// A pick-up effect on its way.
struct DropMoveFx {
  LifePtr<SceneObject> m_fxGo;
  Vector3 m_startPos;
  LifePtr<SceneActor> m_targetActor;
  /// Real time at which the flight ends wherever it is.
  double m_maxTime;
  Delegate<void()> m_moveEndCallback;
  float m_LerpTime = 0;

  /// Tells whether the flight goes on.
  bool Move();
};

struct Flights {
  List<DropMoveFx> m_dropMoveFxList;
};

Vector3 chestOf(const SceneActor& actor) { return actor.GetPosition() + Vector3::up; }

bool DropMoveFx::Move() {
  // A change of scenes takes effect and actor away in mid-flight, and the actor may go back to its pool.
  if (!m_fxGo || !m_targetActor) return false;
  m_LerpTime += Clock::delta() * (m_LerpTime <= 0.3f ? 2 : 1);
  const Vector3 target = chestOf(*m_targetActor);
  const Vector3 position = Vector3::lerp(m_startPos, target, m_LerpTime);
  m_fxGo->transform()->setPosition(position);
  return Vector3::distance(position, target) >= 0.5f && Clock::realTime() <= m_maxTime;
}

void call(const Delegate<void()>& callback) {
  if (callback) callback();
}

void after(float seconds, Delegate<void()> action) {
  TimerSys::Instance()->AddTimerEventByLeftTime([action = std::move(action)](int) { action(); }, seconds, true);
}

void load(const std::string& path, const FxPlace& place) {
  ResourceMgr::CreateInstanceAsync(
      path, [place](const Ptr<InstanceObject>& instance, const Ptr<Object>&) { PlaceFx(instance, place); }, nullptr,
      nullptr, RessStorgeType::RST_Never, place.parent.get());
}

}  // namespace

void PlaceFx(const Ptr<InstanceObject>& instance, const FxPlace& place) {
  const Ptr<SceneObject> fx = instance ? instance->m_GameObject : nullptr;
  if (!fx) return;
  const Ptr<Transform> parent = place.parent.get();
  if (place.needsParent && !parent) return ResourceMgr::DestroyInstance(fx);
  instance->m_goesWithHost = place.needsParent;
  const Ptr<Transform>& trans = fx->transform();
  trans->setParent(place.belongsToParent ? parent : nullptr);
  if (place.belongsToParent) {
    trans->setLocalPosition(place.position);
  } else {
    trans->setPosition(place.position);
  }
  trans->setLocalRotation({});
  trans->setLocalScale(Vector3::one);
  fx->setActive(true);
  if (place.initCallback) guard([&] { place.initCallback(fx); });
  if (place.playTween) BrelmUITools::PlayTweens(trans, true, true, true);
  after(place.time, [loan = LifePtr<InstanceObject>(instance), callback = place.callback] {
    if (loan) loan->Recycle();
    call(callback);
  });
  SetLayer(fx, parent ? parent->object()->layer() : LayerConstants::Fx(), true);
}

void AddFx(const std::string& name, float time, const Ptr<Transform>& parent, const Vector3& postion, bool playTween,
           RessType ressType, const Delegate<void()>& callback, bool needParent) {
  load(ResourceMgr::GetRessTypePath(ressType, name), {.time = time,
                                                      .parent = parent,
                                                      .position = postion,
                                                      .belongsToParent = needParent,
                                                      .needsParent = needParent,
                                                      .playTween = playTween,
                                                      .callback = callback});
}

void AddFx(const std::string& name, float time, const Ptr<Transform>& parent, const Vector3& postion,
           const Delegate<void(const Ptr<SceneObject>&)>& initCallback, bool playTween, RessType ressType,
           const Delegate<void()>& callback) {
  load(ResourceMgr::GetRessTypePath(ressType, name), {.time = time,
                                                      .parent = parent,
                                                      .position = postion,
                                                      .playTween = playTween,
                                                      .initCallback = initCallback,
                                                      .callback = callback});
}

void AddFxInQualitySet(const std::string& name, float time, const Ptr<Transform>& parent, const Vector3& postion,
                       RessType ressType, const Delegate<void()>& callback, bool needParent) {
  const SharedLogic::ForTheView onlySeen;
  const std::string path = QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(
      QualityType::ParticleQuality, ResourceMgr::GetRessTypePathWithoutSuffix(ressType, name), true);
  load(path, {.time = time,
              .parent = parent,
              .position = postion,
              .belongsToParent = needParent,
              .needsParent = needParent,
              .callback = callback});
}

void FxMoveToTarget(const Vector3& startPos, SceneActor* targetActor, const Delegate<void()>& moveEndCallback,
                    const std::string& fxName) {
  const std::string path =
      ResourceMgr::GetRessTypePath(RessType::RT_SkillItem, fxName.empty() ? "fx_sencepick_1" : fxName);
  const LifePtr<SceneActor> target = targetActor;
  const auto arrived = [=](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    const Ptr<SceneObject> fx = instance ? instance->m_GameObject : nullptr;
    if (!fx) return call(moveEndCallback);
    fx->setActive(false);
    fx->transform()->setPosition(startPos);
    after(0.25f, [=, loan = LifePtr<SceneObject>(fx)] { StartFlight(loan, startPos, target, moveEndCallback); });
  };
  ResourceMgr::CreateInstanceAsync(path, arrived, nullptr,
                                   [=](const std::string&, const Ptr<Object>&) { call(moveEndCallback); });
}

void FxMoveToTarget(SceneActor* startActor, SceneActor* targetActor, const Delegate<void()>& moveEndCallback,
                    const std::string& fxName) {
  if (!startActor) return call(moveEndCallback);
  FxMoveToTarget(chestOf(*startActor), targetActor, moveEndCallback, fxName);
}

void FxMoveToTargetByQuality(SceneActor* startActor, SceneActor* targetActor, const Delegate<void()>& moveEndCallback,
                             int quality) {
  const int grade = quality >= 2 && quality <= 6 ? quality : 1;
  FxMoveToTarget(startActor, targetActor, moveEndCallback, concat("fx_sencepick_", grade));
}

void StartFlight(const Ptr<SceneObject>& fxGo, const Vector3& startPos, SceneActor* targetActor,
                 const Delegate<void()>& moveEndCallback) {
  SetActive(fxGo, true);
  if (fxGo && targetActor) fxGo->transform()->setForward((chestOf(*targetActor) - startPos).normalized());
  processState<Flights>().m_dropMoveFxList.add({fxGo, startPos, targetActor, Clock::realTime() + 3, moveEndCallback});
}

void MoveUpdate() {
  List<DropMoveFx>& flights = processState<Flights>().m_dropMoveFxList;
  for (int i = flights.count(); i-- > 0;) {
    if (flights[i].Move()) continue;
    // Out of the list first: a callback that fails must not be called again.
    const DropMoveFx ended = flights[i];
    flights.removeAt(i);
    guard([&] { call(ended.m_moveEndCallback); });
    if (ended.m_fxGo) ResourceMgr::DestroyInstance(ended.m_fxGo);
  }
}

Routine RandomText(const Ptr<Transform>&, const List<Ptr<Object>>&, int times, int, Delegate<void()> callback) {
  for (int i = 0; i < times; ++i) co_yield nextFrame;
  co_yield nextFrame;
  call(callback);
}

void StartRandomText(const Ptr<Transform>& trans, const List<Ptr<Object>>& strList, int times, int deltaTime,
                     const Delegate<void()>& callback) {
  GameRoot::StartMonoCoroutine(RandomText(trans, strList, times, deltaTime, callback));
}

}  // namespace brelm::BrelmTools
