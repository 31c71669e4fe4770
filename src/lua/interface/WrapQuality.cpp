#include "lua/interface/WrapQuality.h"

#include "core/settings/BrApplication.h"
#include "core/start/GameRoot.h"
#include "engine/base/TypeRegistry.h"
#include "lua/interface/WrapSys.h"

namespace brelm {

void WrapQuality::Register(TypeBuilder<WrapSys>& wrapSys) {
  wrapSys.function("EnableAntiAliasing", &EnableAntiAliasing)
      .function("EnableSkinRender", &EnableSkinRender)
      .function("PostprocessToggleDOF", &PostprocessToggleDOF)
      .function("ReSetFPS", &ReSetFPS);
}

void WrapQuality::ReSetFPS(int fps) {
  BrApplication::setTargetFrameRate(fps);
  GameRoot::ms_gameFPS() = fps;
  GameRoot::ms_uiFPS() = fps;
}

}  // namespace brelm
