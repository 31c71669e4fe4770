/*
 * Looks up the shaders by name, so that they are loaded before effects ask for them.
 */
#include "view/post/PostShaders.h"

#include "core/tools/M2Util.h"
#include "engine/render/surfaces/Shader.h"

namespace brelm {

void PostShaders::Load() {
  for (const char* name : {Combined, Bloom, SunShaft, Blur, RadialBlur, Skin}) M2Util::FindShader(name);
}

}  // namespace brelm
