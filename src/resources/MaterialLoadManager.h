#pragma once
#include "core/systems/TSingleton.h"

namespace engine {
class Shader;
}

namespace brelm {

/// Loads materials and shaders.
class MaterialLoadManager : public TSingleton<MaterialLoadManager> {
 public:
  /// None when there is no shader of that name.
  Ptr<Shader> FindShader(const std::string& shaderName);
};

}  // namespace brelm
