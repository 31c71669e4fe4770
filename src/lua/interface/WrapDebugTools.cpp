#include "core/start/GameRoot.h"
#include "core/tools/BrelmTools/Scene.h"
#include "lua/interface/Families.h"
#include "tools/CameraControlTestMono.h"
#include "tools/LogUIMgr.h"
#include "tools/PerfDebugTool.h"

/// The developers' tools that scripts can switch on.
namespace brelm {

namespace {

void OpenAutoTest() {
  LogUIMgr::Instance()->OpenAutoTest = true;
  LogUIMgr::Instance()->OpenLog();
}

void AddCameraControlTestMono(const Ptr<Transform>& rootTrans) {
  BrelmTools::GetOrAddComponent<CameraControlTestMono>(rootTrans->root()->object());
}

void SwitchSceneQuality() { GameRoot::Instance()->object()->addComponent<PerfDebugTool>(); }

}  // namespace

void registerWrapDebugTools(WrapBuilder& wrapSys) {
  wrapSys.function("OpenAutoTest", &OpenAutoTest)
      .function("AddCameraControlTestMono", &AddCameraControlTestMono)
      .function("SwitchSceneQuality", &SwitchSceneQuality);
}

}  // namespace brelm
