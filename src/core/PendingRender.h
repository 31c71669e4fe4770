#pragma once
#include <string>

namespace brelm {

/// Puts the main camera back to its rig and to the usual field of view. False while the scene has none.
bool ResetMainCamera();
void DisableShaderKeyword(const std::string& keyword);

}  // namespace brelm
