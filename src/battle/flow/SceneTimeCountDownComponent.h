#pragma once
#include "battle/BaseSceneComponent.h"
#include "core/events/EventArg.h"
#include "math/VInt.h"

namespace brelm {

/// Tells the interface each new second of the fight; on lockstep maps from the server's start on. In duels it holds
/// the actors still while they prepare.
class SceneTimeCountDownComponent : public BaseSceneComponent {
 public:
  void Enter() override { EnterLogic(); }
  void QuickEnter() override { EnterLogic(); }
  void Update() override;
  void Leave() override;
  void Release() override;
  bool isUpdate() const override { return true; }
  void UpdateLogic(const VInt& deltaTime);

 private:
  void EnterLogic();
  void HandleBattleStart(EventArg, EventArg);
  void StartCount();

  int m_lastCountDownSec = -1;
  bool m_needTime = false;
  VInt m_currentFightTime;
  VInt m_prepareTime = VInt::negativeOne;
};

}  // namespace brelm
