#pragma once
#include "actors/components/SceneActorComponent.h"
#include "math/VInt.h"

namespace brelm {

class CreatureData;
class SceneActor;
struct CreateActorParam;
struct HitEvent;

enum class PeerlessStepEvent { NONE = 0, PRE_BEGIN = 1, BEGINE = 2, END = 3 };

/// How far a Peerless attack has come.
struct PeerlessEvent {
  PeerlessStepEvent m_step = PeerlessStepEvent::NONE;
  int m_weaponID = 0;
};

/// The Peerless gauge, which blows fill on both sides and which is spent in stages. The changes of a frame reach the
/// interface as one. Without creature data it reads 0 and nothing changes.
class ActorRageComponent : public SceneActorComponent {
 public:
  static constexpr int m_rageCount = 3;
  static VInt ms_stageRageValue();

  /// A gain stops at the maximum, a loss at 0.
  void AddRageValue(VInt value, SceneActor* other = nullptr);
  void DeductRage() { DeductRage(ms_stageRageValue()); }
  void DeductRage(VInt value) { AddRageValue(-value); }
  /// Without any bound.
  void SetValue(VInt value);
  VInt GetValue() const;
  /// The interface is not told.
  void ClearRage();
  /// In stages; a Peerless attack needs 1.
  float GetRageProcess() const;
  /// Fills it up to so many stages.
  void EnsureStageRageInStep(float step);
  /// Somebody else has changed the value.
  void SendPeerlessValueChangeEvent(VInt delta) { AddUI_Msg_UpdatePlayerRageEvent(delta); }
  void AddUI_Msg_UpdatePlayerRageEvent(VInt delta);

  void Initialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;
  void OnActorDestory() override { Attach(nullptr); }

 private:
  /// The data of a card have a bonus while it has a gauge.
  void Attach(const Ptr<CreatureData>& data);
  void TellGain();
  void HandleAttackOrAttackedRage(const HitEvent& hit);

  Ptr<CreatureData> m_actorData;
  bool m_needSendUIMsg = false;
  VInt m_frameAddRage;
};

}  // namespace brelm
