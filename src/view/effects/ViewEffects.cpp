#include "view/effects/ViewEffects.h"

#include "engine/scene/ComponentClass.h"
#include "engine/ui/widgets/UiSprite.h"
#include "view/effects/AirWallFXMono.h"
#include "view/effects/ParticleSystemReverseMono.h"
#include "view/effects/RoundAreaRandomFx.h"
#include "view/effects/SectorConstructor.h"
#include "view/effects/SfxVerticalBillboard.h"
#include "view/effects/TrapExplodeController.h"

namespace brelm {

void registerViewEffects() {
  registerComponent<AirWallFXMono>("AirWallFXMono").method("ShowAirWallFX", &AirWallFXMono::ShowAirWallFX);
  registerComponent<ParticleSystemReverseMono>("ParticleSystemReverseMono")
      .field("m_sprite", &ParticleSystemReverseMono::m_sprite)
      .field("m_startTime", &ParticleSystemReverseMono::m_startTime)
      .field("m_simulationSpeedScale", &ParticleSystemReverseMono::m_simulationSpeedScale)
      .method("Init", &ParticleSystemReverseMono::Init)
      .method("OnReverse", &ParticleSystemReverseMono::OnReverse);
  registerComponent<RoundAreaRandomFx>("RoundAreaRandomFx")
      .field("FxObject", &RoundAreaRandomFx::FxObject)
      .field("Interval", &RoundAreaRandomFx::Interval)
      .field("radius", &RoundAreaRandomFx::radius)
      .field("time", &RoundAreaRandomFx::time)
      .field("init_num", &RoundAreaRandomFx::init_num)
      .field("delay", &RoundAreaRandomFx::delay)
      .field("createFxDuration", &RoundAreaRandomFx::createFxDuration)
      .method("Init", &RoundAreaRandomFx::Init);
  registerComponent<SectorConstructor>("SectorConstructor")
      .field("m_subSectorCnt", &SectorConstructor::m_subSectorCnt)
      .field("m_angle", &SectorConstructor::m_angle)
      .field("m_outerRadius", &SectorConstructor::m_outerRadius)
      .field("m_innerRadius", &SectorConstructor::m_innerRadius);
  registerComponent<SfxVerticalBillboard>("SfxVerticalBillboard");
  registerComponent<TrapExplodeController>("TrapExplodeController")
      .method("DestoryObject", &TrapExplodeController::DestoryObject)
      .method("HandleTrapFx", &TrapExplodeController::HandleTrapFx)
      .method("HandleColliderTrigger", &TrapExplodeController::HandleColliderTrigger);
}

}  // namespace brelm
