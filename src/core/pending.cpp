#include "core/FreeMemory.h"
#include "core/MissingSystem.h"
#include "core/PendingRender.h"
#include "core/TimerSys.h"

namespace brelm {

void missingSystem(const std::string& name) { pending((name + "::" + name).c_str()); }

void TimerSys::SendHeartPackage() { pending("TimerSys::SendHeartPackage"); }

void UnloadUnusedAssets() { pending("AssetStore::unloadUnused"); }

bool ResetMainCamera() {
  pending("Camera::main");
  return true;
}
void DisableShaderKeyword(const std::string&) { pending("Shader::disableKeyword"); }

}  // namespace brelm
