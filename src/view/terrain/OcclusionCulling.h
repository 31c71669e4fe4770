#pragma once

namespace brelm {

/// Hides the buildings of the main city that the camera cannot see from where it stands.
class OcclusionCulling {
 public:
  static void SetMeshGoInitializeState(bool isInitialized);
};

}  // namespace brelm
