#include <array>

#include "combat/buffs/BuffTriggerHandle.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/skills/entries/BulletTime.h"
#include "combat/skills/entries/CallMinion.h"
#include "combat/skills/entries/PositionMove.h"
#include "combat/skills/entries/ScreenEntries.h"
#include "combat/skills/entries/SlowFrames.h"
#include "combat/skills/entries/WarningHandle.h"
#include "combat/skills/entries/WeaponAnims.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/summons/bullets/FlyBulletHandle.h"
#include "view/audio/SkillSounds.h"
#include "view/camera/skills/CameraHandles.h"
#include "view/effects/skills/CFXHandle.h"
#include "view/effects/skills/LookEntries.h"

namespace brelm {

namespace {

/// The handles of all kinds, in the order of EffectType.
struct EffectHandles {
  std::array<Ptr<BaseEffectHandle>, static_cast<size_t>(EffectType::Num)> m_handles{
      make<AttackInfoHandle>(),       // 0
      make<CFXHandle>(),              // 1
      make<SoundEffecthandle>(),      // 2
      make<ShakeCameraHandle>(),      // 3
      make<TranslateCameraHandle>(),  // 4
      make<ZoomCameraHandle>(),       // 5
      make<RadialBlurHandle>(),       // 6
      make<SkillSlowHandle>(),        // 7
      make<BulletHandle>(),           // 8
      make<MeshDisappearHandle>(),    // 9
      make<SceneDisappearHandle>(),   // 10
      make<BuffTriggerHandle>(),      // 11
      make<WarningHandle>(),          // 12
      make<PositionMoveHandle>(),     // 13
      make<SkillWeaponAnimHandle>(),  // 14
      make<MoveCameraHandle>(),       // 15
      make<UpCameraHandle>(),         // 16
      make<RotateCameraHandle>(),     // 17
      make<GhostEffectHandle>(),      // 18
      make<LightDownEffectHandle>(),  // 19
      make<ShowWindowHandle>(),       // 20
      make<FlyBulletHandle>(),        // 21
      make<HideOperationUIHandle>(),  // 22
      make<CallMinionHandle>(),       // 23
  };
};

}  // namespace

BaseEffectHandle& ActorFightLogicComponent::GetHandle(EffectType type) {
  return *processState<EffectHandles>().m_handles.at(static_cast<size_t>(type));
}

}  // namespace brelm
