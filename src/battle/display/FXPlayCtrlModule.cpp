/*
 * Decides whether an effect may play and which resource variant it uses. SelfHurtEffect is
 * rationed by attacker: FXCanShow hands out slots up to m_attackPlayerLimit, and
 * UpdateAttackPlayer takes them all back at intervals. Other types need no slot. InitAttackPlayer
 * must run before the first check, since it reads the limit.
 */
#include "battle/display/FXPlayCtrlModule.h"
#include "battle/Fight.h"
#include "engine/scene/Clock.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void FXPlayCtrlModule::Init() {
  InitAttackPlayer();
  EventSys::AddHandler(EEventType::ManualChangeQuality, bind(this, &FXPlayCtrlModule::OnQualityChanged));
}

void FXPlayCtrlModule::Release() { EventSys::RemoveHander(this); }

void FXPlayCtrlModule::InitAttackPlayer() {
  m_attackPlayerLimit = GetFXPlayEffectSet(FXPlayType::SelfHurtEffect);
  m_attackPlayerList.clear();
}

// For SelfHurtEffect the result is the number of attackers; for the others the check only asks
// whether it is zero, so HitFireEffect is off at low quality.
int FXPlayCtrlModule::GetFXPlayEffectSet(FXPlayType type) {
  constexpr int kAttackersLow = 2008110, kAttackersMedium = 2008109, kAttackersHigh = 2008108;
  const QualityLevel level = QualitySys::GetQualityLevelByType(QualityType::ParticleQuality);
  const auto byQuality = [level](int low, int medium, int high) {
    return level == QualityLevel::High ? high : level == QualityLevel::Medium ? medium : low;
  };
  switch (type) {
    case FXPlayType::SelfAttackEffect:
    case FXPlayType::SelfCarryEffect:
      return byQuality(1, 1, 2);
    case FXPlayType::SelfHurtEffect:
      return ConstantsData::GetIntValue(byQuality(kAttackersLow, kAttackersMedium, kAttackersHigh));
    case FXPlayType::HitFireEffect:
    case FXPlayType::OtherCarryEffect:
      return byQuality(0, 1, 1);
    case FXPlayType::HitWhiteEffect:
      return 1;
    default:
      return 0;
  }
}

bool FXPlayCtrlModule::CheckEnableFXPlayType(BaseSceneActor* actor, FXPlayType type) {
  // Asking can itself take a free slot for this actor.
  if (type == FXPlayType::SelfHurtEffect) return actor && FXCanShow(actor->m_SerialID);
  return GetFXPlayEffectSet(type) != 0;
}

std::string FXPlayCtrlModule::CheckEnableFXPlayType(BaseSceneActor* actor, FXPlayType type, const std::string& path) {
  if (type != FXPlayType::SelfHurtEffect)
    return QualitySys::ModifyResourcePath(path, QualitySys::GetParticleSet2QualitySuffix());
  return CheckEnableFXPlayType(actor, type) ? QualitySys::ModifyResourcePath(path, QualityLevel::Low) : "";
}

void FXPlayCtrlModule::AddAttackPlayer(int64_t serialID) {
  if (!m_attackPlayerList.contains(serialID)) m_attackPlayerList.add(serialID);
}

// First come, first served: with a limit of 2, A and B get in and keep passing, while C is refused
// until the list is cleared.
bool FXPlayCtrlModule::FXCanShow(int64_t serialID) {
  if (m_attackPlayerList.count() < m_attackPlayerLimit) AddAttackPlayer(serialID);
  return m_attackPlayerList.contains(serialID);
}

void FXPlayCtrlModule::UpdateAttackPlayer() {
  constexpr float CLEAR_ATTACK_PLAYER_TIME = 15;
  // One timer serves all slots, so an attacker let in at second 14 may lose its slot about a
  // second later.
  m_upateTime += Clock::delta();
  if (m_upateTime <= CLEAR_ATTACK_PLAYER_TIME) return;
  m_upateTime = 0;
  m_attackPlayerList.clear();
}

}  // namespace brelm
