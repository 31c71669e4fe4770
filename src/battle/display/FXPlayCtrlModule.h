#pragma once
#include "core/events/EventArg.h"
#include "core/systems/SystemModuleMgr.h"

namespace brelm {

class BaseSceneActor;

enum class FXPlayType {
  None = 0,
  SelfAttackEffect = 1,
  /// The attacks of other players' cards.
  SelfHurtEffect = 2,
  HitFireEffect = 3,
  HitWhiteEffect = 4,
  SelfCarryEffect = 5,
  OtherCarryEffect = 6,
};

/// Which kinds of effects the particle quality allows. Of other players only the first few show their attacks.
class FXPlayCtrlModule : public ISystemModule {
 public:
  void Init() override;
  void SetParent(Object*) override {}
  void Reset() override { InitAttackPlayer(); }
  void Release() override;
  void Update() override {}
  void LateUpdate() override {}

  /// 1 and 2 allow the type; for the attacks of other players it is how many may show theirs.
  static int GetFXPlayEffectSet(FXPlayType type);
  bool CheckEnableFXPlayType(BaseSceneActor* actor, FXPlayType type);
  /// The file to load; empty when the effect is refused.
  std::string CheckEnableFXPlayType(BaseSceneActor* actor, FXPlayType type, const std::string& path);

  void AddAttackPlayer(int64_t serialID);
  /// Takes the attacker in while there is room.
  bool FXCanShow(int64_t serialID);
  /// Called every frame, it frees all places every 15 seconds.
  void UpdateAttackPlayer();

 private:
  void InitAttackPlayer();
  void OnQualityChanged(EventArg, EventArg) { InitAttackPlayer(); }

  List<int64_t> m_attackPlayerList;
  int m_attackPlayerLimit = 0;
  float m_upateTime = 0;
};

}  // namespace brelm
