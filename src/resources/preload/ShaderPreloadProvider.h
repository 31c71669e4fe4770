#pragma once
#include "resources/loaders/MaterialLoadManager.h"
#include "resources/preload/PreloadProvider.h"

namespace brelm {

/// Loads the shaders that lie in bundles, inside the call. They stay, so it is asked once, before the first map.
class ShaderPreloadProvider : public PreloadProvider {
 public:
  void Collect(PreloadResourceCollector&, const PreloadContext&, bool) override {
    MaterialLoadManager::Instance()->PreloadShaders();
  }
  bool CheckNeedLoadWhenGameStart() const override { return true; }
};

}  // namespace brelm
