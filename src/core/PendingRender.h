#pragma once
namespace brelm {

/// Puts the main camera back to its rig and to the usual field of view. False while the scene has none.
bool ResetMainCamera();

}  // namespace brelm
