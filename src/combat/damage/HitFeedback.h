#pragma once
#include <string>

#include "engine/math/Vector3.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResDamage;
}  // namespace brelm_resource

namespace brelm {

class MonsterData;
class SceneActor;
struct Blow;

/// What the player sees and hears of the blows on one actor. Nothing here changes the battle.
class HitFeedback {
 public:
  /// Finds the landing voice of the creature's weapon.
  void InitData(const MonsterData* monster);

  /// The numbers over the victim: that of an extra attack, and the rest.
  static void DamagePop(const Blow& blow);
  /// Light and spark, each at most every 0.2 seconds unless the blow is a special one.
  void ShowHit(const Blow& blow, bool isKill);
  void playHitAndVoice(SceneActor& victim, bool playHitShout, const Ptr<ResDamage>& damage);
  void PlayFloatingAudio(SceneActor& victim) const;

  /// The camera's own scene when the hero fells an elite.
  static void HandleEliteMonsterDead(const Blow& blow);
  /// By the side on which the victim stands as the camera sees it, and whether the hero is between them.
  static const char* KillCameraAnimation(const Vector3& camera, const Vector3& cameraRight, const Vector3& hero,
                                         const Vector3& dead);

 private:
  void AddHitLight(const Blow& blow, bool isKill);
  void AddHitFx(const Blow& blow, bool isKill);
  std::string HitFxName(const Blow& blow, bool isKill);
  void PlayHitSound(SceneActor& victim, const ResDamage& damage);
  void PlayHitVoiceHandle(SceneActor& victim, const std::string& voice);

  /// Real time.
  double m_nextAddHitFxTime = 0, m_nextAddHitLightTime = 0;
  /// Game time.
  double m_lastPlayHitVoiceTime = 0, m_lastPlayWeaponHitVoiceTime = 0;
  std::string m_floatingVoice;
};

}  // namespace brelm
