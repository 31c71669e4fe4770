#include "lua/interface/WrapQuality.h"

#include "core/BrApplication.h"
#include "core/GameRoot.h"

namespace brelm {

void WrapQuality::ReSetFPS(int fps) {
  BrApplication::setTargetFrameRate(fps);
  GameRoot::ms_gameFPS() = fps;
  GameRoot::ms_uiFPS() = fps;
}

}  // namespace brelm
