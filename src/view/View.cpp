#include "view/View.h"

#include "core/RegisterSystem.h"
#include "view/AudioSys.h"
#include "view/BattleSoundCtrlSys.h"
#include "view/ImpostorSys.h"
#include "view/QualitySys.h"

namespace brelm {

void registerView() {
  RegisterSystem<ImpostorSys>();
  RegisterSystem<QualitySys>();
  RegisterSystem<AudioSys>();
  RegisterSystem<BattleSoundCtrlSys>();
}

}  // namespace brelm
