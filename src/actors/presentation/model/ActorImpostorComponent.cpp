/*
 * Swaps a distant monster for a flat picture and keeps that picture in step with him. InitData
 * decides whether the actor gets one at all; after that the sight events and the check in Update
 * call Show and Hide, which add the picture to the impostor system and take it out. While it is
 * enabled, Follow passes on position, facing and the choice between standing and walking.
 */
#include "actors/presentation/model/ActorImpostorComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/states/ActorStateType.h"
#include "engine/scene/Clock.h"
#include "lua/CacheLuaVariable.h"
#include "view/terrain/ImpostorData.h"
#include "view/terrain/ImpostorSys.h"

namespace brelm {

namespace {

constexpr int kStandingPicture = 0, kWalkingPicture = 1;

}  // namespace

void ActorImpostorComponent::InitData(const Ptr<CreateActorParam>& data) {
  // The old picture must leave the system before its pointer is dropped, or nothing here could
  // remove it any more.
  Hide();
  m_impostor = nullptr;
  if (!as<CreateMonsterParam>(data) || CacheLuaVariable::GetMapTypeState(MapKind::CITY) ||
      CacheLuaVariable::GetMapTypeState(MapKind::BAIHUA))
    return;
  const auto monster = as<MonsterData>(data->m_creatureData);
  if (monster && monster->m_impostorID >= 1) m_impostor = make<ImpostorData>(monster->m_impostorID);
}

void ActorImpostorComponent::Update(float) {
  // A sight event in this frame has already decided, so Update does not overrule it until the next
  // one.
  if (!m_impostor || m_lastOperationFrame == Clock::frameCount() || static_cast<int>(m_OwnerActor->GetState()) < 1)
    return;
  // Beyond the radius the picture appears. Within it, the picture goes only once the actor is in
  // view; until then it stays as it is.
  if (m_OwnerActor->m_DistHeroSq > GameActorMgr::Instance()->SectorViewRadius()) {
    Show();
  } else if (m_OwnerActor->m_isInView()) {
    Hide();
  }
  if (m_impostor->m_enable) Follow();
}

void ActorImpostorComponent::OnActorInSight() {
  m_lastOperationFrame = Clock::frameCount();
  Hide();
}

void ActorImpostorComponent::OnActorOutSight() {
  m_lastOperationFrame = Clock::frameCount();
  if (static_cast<int>(m_OwnerActor->GetState()) < 1) return Hide();
  if (m_impostor && m_OwnerActor->m_DistHeroSq >= GameActorMgr::Instance()->SectorViewRadius()) Show();
}

void ActorImpostorComponent::OnActorDestory() {
  m_lastOperationFrame = Clock::frameCount();
  Hide();
  m_impostor = nullptr;
}

// Callers make sure that there is a picture. One that is enabled already is not added twice.
void ActorImpostorComponent::Show() {
  if (m_impostor->m_enable) return;
  m_lastPos = m_OwnerActor->GetPosition();
  const int picture = GetOwner()->StateType == ActorStateType::Move ? kWalkingPicture : kStandingPicture;
  m_impostor->Init(m_lastPos, m_OwnerActor->GetViewEulerAngelY(), 1, picture, GameActorMgr::m_fActorTime().scalar());
  ImpostorSys::Instance()->AddImpostor(m_impostor);
}

void ActorImpostorComponent::Hide() {
  if (m_impostor && m_impostor->m_enable) ImpostorSys::Instance()->RemoveImpostor(m_impostor);
}

void ActorImpostorComponent::Follow() {
  const Vector3 position = m_OwnerActor->GetPosition();
  const bool hasMoved = std::exchange(m_lastPos, position) != position;
  // A monster who stands and stood before needs no update. One who has just stopped still shows
  // the walking picture, so he gets one more pass, which sets the standing one.
  if (!hasMoved && m_impostor->m_animaClipID != kWalkingPicture) return;
  m_impostor->SetAnimation(hasMoved ? kWalkingPicture : kStandingPicture, GameActorMgr::m_fActorTime().scalar());
  if (hasMoved) m_impostor->SetPosAndRotate(position, m_OwnerActor->GetViewEulerAngelY());
  ImpostorSys::Instance()->UpdateImpostor(m_impostor);
}

}  // namespace brelm
