#include "battle/idle/IdleBattleEnemyController.h"

#include "actors/equipment/WeaponAttach.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/animation/BakedPlayer.h"
#include "engine/base/Random.h"
#include "engine/scene/Clock.h"

namespace brelm {

namespace {

using EnemyState = IdleBattleEnemyState;

constexpr float kEnemySpeed = 6;
/// Seconds of the clips: a stagger, the rise into the air; and for which the dead lie there.
constexpr float kStaggerLength = 0.56f, kRiseLength = 1.1f, kLyingTime = 1.2f;
/// Of the speeds of a blow that throws up who is in the air already.
constexpr float kJuggleShare = 0.7f;

}  // namespace

void IdleBattleEnemyController::Init(const Ptr<MonsterWeaponAttch>& weapon, const Ptr<IdleBattleEnemyConfig>& config) {
  m_UID = ++Shared().ms_curUID;
  m_weaponAttach = weapon;
  m_config = config;
  m_animator = object()->component<Animator>();
  m_bakedAnimator = object()->component<BakedPlayer>();
  const auto nodes = ActorTransformCacher::Of(object());
  m_rendererTrans = m_bakedAnimator ? nodes->BakedMeshRenderer : nodes->MeshRenderer;
  m_shadowTrans = nodes->plane;
  Wait(config->m_startDelay);
}

void IdleBattleEnemyController::Release() {
  if (!std::exchange(m_config, nullptr)) return;
  Enter(EnemyState::Wait, 0, nullptr);
  SetHide(false);
  m_weaponAttach->Release();
}

void IdleBattleEnemyController::onDisable() {
  if (m_config) Wait(m_config->m_startDelay);
}

const Vector3& IdleBattleEnemyController::GetPosition() const { return transform()->localPosition(); }

void IdleBattleEnemyController::SetHide(bool hide) const {
  BrelmTools::SetActive(m_rendererTrans, !hide);
  BrelmTools::SetActive(m_shadowTrans, !hide);
  m_weaponAttach->ActiveWeapon(!hide);
}

// ---- Into the states

void IdleBattleEnemyController::Enter(EnemyState state, float seconds, const char* animation, float speed) {
  m_state = state;
  m_leftStateTime = seconds;
  const auto play = [&](auto& player) {
    player.speed = speed;
    if (animation) player.play(animation);
  };
  if (m_bakedAnimator) {
    play(*m_bakedAnimator);
  } else if (m_animator) {
    play(*m_animator);
  }
}

void IdleBattleEnemyController::Wait(float seconds) {
  Enter(EnemyState::Wait, seconds, nullptr);
  SetHide(true);
  m_nextMovePosIdx = 1;
  m_leftHitCnt = m_config->m_maxHitCnt;
  if (!m_config->m_posList.empty()) transform()->setLocalPosition(m_config->m_posList[0]);
}

void IdleBattleEnemyController::Move() {
  SetHide(false);
  const List<Vector3>& path = m_config->m_posList;
  if (m_nextMovePosIdx >= path.count()) return Enter(EnemyState::Idle, 0, "idle");
  Enter(EnemyState::Move, 0, "run");
  transform()->setLocalRotation(Rotation::look(path[m_nextMovePosIdx] - GetPosition()));
}

void IdleBattleEnemyController::Die() {
  Enter(EnemyState::Dead, kLyingTime, m_state == EnemyState::HitFloat ? "hitground_F" : "Knockdown_F");
}

void IdleBattleEnemyController::OnGetAttack(const Vector3& attackerPos, const IdleBattleHardData& hard) {
  --m_leftHitCnt;
  const bool isInAir = m_state == EnemyState::HitFloat;
  if (hard.m_isHitFloat || isInAir) {
    m_floatMoveDir = (GetPosition() - attackerPos).normalized();
    m_flight = hard;
    if (hard.m_isHitFloat && isInAir) m_flight.m_floatHSpeed *= kJuggleShare, m_flight.m_floatVSpeed *= kJuggleShare;
    m_isFloatLoop = false;
    return Enter(EnemyState::HitFloat, kRiseLength, "floating_up_F");
  }
  if (m_leftHitCnt <= 0) return Die();
  Enter(EnemyState::HitBack, hard.m_hardTime, Random::range(0, 2) == 0 ? "hit_F" : "hit_B",
        hard.m_hardTime > 0 ? kStaggerLength / hard.m_hardTime : 1);
}

// ---- In them

void IdleBattleEnemyController::onFrame() {
  if (!m_config) return;
  m_leftStateTime -= Clock::delta();
  if (m_state == EnemyState::Move) return Walk();
  if (m_state == EnemyState::HitFloat) return Fly();
  if (m_state == EnemyState::Idle || m_leftStateTime > 0) return;
  m_state == EnemyState::Dead ? Wait(Random::range(m_config->m_waitTimeRange.x, m_config->m_waitTimeRange.y)) : Move();
}

void IdleBattleEnemyController::Walk() {
  const Vector3 target = m_config->m_posList[m_nextMovePosIdx], way = target - GetPosition();
  const float step = kEnemySpeed * Clock::delta();
  if (way.length() > std::max(step, 0.01f)) {
    transform()->setLocalPosition(GetPosition() + way.normalized() * step);
    return transform()->setLocalRotation(Rotation::look(way));
  }
  transform()->setLocalPosition(target);
  if (++m_nextMovePosIdx == m_config->m_posList.count()) Enter(EnemyState::Idle, 0, "idle");
}

void IdleBattleEnemyController::Fly() {
  m_flight.m_floatVSpeed -= m_flight.m_floatVSpeedReduce * Clock::delta();
  const Vector3 speed = m_floatMoveDir * m_flight.m_floatHSpeed + Vector3::up * m_flight.m_floatVSpeed;
  const Vector3 place = GetPosition() + speed * Clock::delta();
  transform()->setLocalPosition({place.x, std::max(place.y, 0.f), place.z});
  if (place.y <= 0) return Die();
  if (m_leftStateTime <= 0 && !std::exchange(m_isFloatLoop, true)) Enter(m_state, 0, "floating_loop_F");
}

}  // namespace brelm
