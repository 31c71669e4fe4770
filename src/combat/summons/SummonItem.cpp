/*
 * Runs one life of a summon: Init opens it, Update and UpdateLogic step the AI and then the
 * collider, and BaseLiefEnd closes it and hands the item to the manager. In lockstep battles
 * UpdateLogic does the collider test, outside them Update does, so a frame never tests twice. The
 * AI or a touch can end the item in the middle of a step, which is why the alive flag is read
 * again between the stages.
 */
#include "combat/summons/SummonItem.h"

#include "actors/SceneActor.h"
#include "combat/summons/SummonAI.h"
#include "combat/summons/SummonCollider.h"
#include "combat/summons/SummonItemManager.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "math/IntMath.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"

namespace brelm {
namespace {

struct SummonIds {
  int m_genSummonID = 0;
};

constexpr int kLoggedStackDepth = 15;

uint64_t loggedIdOf(const SceneActor* summoner) { return summoner ? summoner->m_uniqueID : 0; }

}  // namespace

// The counter starts at 0, so the first item made gets 1. Taking an item from the pool again does
// not count.
SummonItem::SummonItem() : m_summonID(++processState<SummonIds>().m_genSummonID) {}
SummonItem::~SummonItem() = default;

void SummonItem::Init(const SummonConfig& config) {
  m_isAlive = m_needUpdateCollider = true;
  m_isColliderEnded = false;
  m_summoner = config.m_actor;
  // An AI left from an earlier life, or given by SetAI, is used again; BaseInit then sets it up
  // for the new config.
  if (!m_ai) m_ai = CreateAI();
  m_ai->BaseInit(*this, config);
  InitEventHandle(config);
}

void SummonItem::InitEventHandle(const SummonConfig& config) {
  if (config.m_lifeEndAfterActorDie)
    EventSys::AddHandler(EEventType::ActorDestroy, bind(this, &SummonItem::HandleActorDestory));
}

void SummonItem::RemoveEventHandle() {
  EventSys::RemoveHandleByEventType(EEventType::ActorDestroy, bind(this, &SummonItem::HandleActorDestory));
}

void SummonItem::BaseLiefEnd(bool destroyObject) {
  // The flag falls before anything else, so a call that comes back here from LifeEnd or the AI
  // returns at once and nothing is given back twice.
  if (!std::exchange(m_isAlive, false)) return;
  const Ptr<SummonItemManager> manager = SummonItemManager::InstanceIfExists();
  ClearLoadingRes();
  // The tag key is read from the AI, so this has to come before the AI is reset.
  if (manager) manager->RemoveBulletFromTapDic(*this);
  LifeEnd();
  if (m_ai->m_config.m_lifeEndAfterActorDie) RemoveEventHandle();
  m_ai->ReSet();
  m_ai->OnDestroy();
  m_ai->endLife();
  // The manager looks up the volley in the AI's config, so StoreSummonAI, which may part with the
  // AI, has to wait until after this.
  if (manager) manager->OnDestroySummonItem(*this);
  StoreSummonAI();

  m_collider = nullptr;
  if (const Ptr<InstanceObject> model = std::exchange(m_instance, nullptr); model && destroyObject) model->Recycle();
  endLife();
  if (LockStep::IsLogging())
    LockStep::Log("summitemLifeEnd type:", static_cast<int>(m_type()), BrelmTools::GetStackInfo(kLoggedStackDepth));
}

void SummonItem::HandleActorDestory(const Ptr<Object>& actor, const Ptr<Object>&) {
  const Ptr<SceneActor> destroyed = as<SceneActor>(actor);
  // Every item that listens gets the event for every actor, so the serial id picks out its own
  // summoner.
  if (destroyed && destroyed->m_SerialID == m_ai->SummonerID()) BaseLiefEnd(true);
}

void SummonItem::RefreshLifeTime() { m_ai->RefreshLifeTime(); }

SceneActor* SummonItem::SummonActor() const { return m_summoner.get(); }

// ---- Steps

void SummonItem::Update(float deltaTime) {
  if (!m_isAlive) return;
  if (!LockStep::IsOn()) m_ai->FollowSummoner();
  m_ai->Update(deltaTime);
  if (m_isAlive && !LockStep::IsOn()) UpdateCollider();
}

void SummonItem::UpdateLogic(VInt deltaTime, int frame) {
  if (!m_isAlive) return;
  m_ai->FollowSummoner();
  m_ai->UpdateLogic(deltaTime, frame);
  if (!m_isAlive) return LockStep::Log(loggedIdOf(SummonActor()), " SummonItem::UpdateLogic lifeEnd\n");
  if (LockStep::IsLogging()) {
    LockStep::Log(loggedIdOf(SummonActor()), " SummonItem::UpdateLogic pos:", m_ai->m_logicPos.GetHashCodeString(),
                  " rotate:", m_ai->SummonerPose().euler.y, " type:", static_cast<int>(m_type()),
                  " needUpdate:", m_needUpdateCollider);
  }
  UpdateCollider();
}

void SummonItem::UpdateCollider() {
  // Held: a touch may end the item.
  const Ptr<SummonCollider> collider = m_collider;
  if (!collider || !m_needUpdateCollider) return;
  const VInt3 forward = m_ai->GetForward();
  // A direction straight up or down has no yaw, so the default forward stands in for it.
  const bool isUpright = forward.x == VInt::zero && forward.z == VInt::zero;
  collider->UpdateLogic(IntMath::GetEulerYByDir(isUpright ? VInt3::forward : forward));
}

void SummonItem::SetEndUpdateCollider(bool value) {
  m_isColliderEnded = value;
  // Closing also stops the tests at once. Passing false lifts only the closed mark and leaves
  // m_needUpdateCollider as it is.
  if (value) m_needUpdateCollider = false;
  if (!LockStep::IsLogging()) return;
  LockStep::Log(loggedIdOf(SummonActor()), " SummonItem::set_m_endUpdateCollider val:", value,
                BrelmTools::GetStackInfo(kLoggedStackDepth, true));
}

// ---- The model

void SummonItem::SetInstanceObject(const Ptr<InstanceObject>& instance) {
  if (!m_isAlive) {
    if (instance) instance->Recycle();
    return;
  }
  // The load is over, so its id is dropped and a later end does not try to cancel it.
  m_loaderId = 0;
  m_instance = instance;
  if (instance) m_ai->SetTarget(instance->m_GameObject);
}

void SummonItem::SetResLoaderId(uint32_t loaderId) {
  if (loaderId == 0) return;
  // A new load replaces one still pending, whose callback is cancelled first. An id of 0 never
  // gets here and leaves the pending load alone.
  ClearLoadingRes();
  m_loaderId = loaderId;
}

void SummonItem::ClearLoadingRes() {
  const uint32_t pending = std::exchange(m_loaderId, 0);
  const auto& loader = PrefabLoaderManager::InstanceIfExists();
  if (pending != 0 && loader) loader->CancelAsyncInstanceCallBack(pending);
}

void SummonItem::ForgetModel() {
  // With both fields empty, a following BaseLiefEnd finds no load to cancel and no model to
  // recycle.
  m_loaderId = 0;
  m_instance = nullptr;
}

}  // namespace brelm
