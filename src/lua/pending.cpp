#include "Ground.h"
#include "lua/interface/WrapQuality.h"
#include "lua/interface/WrapSys.h"

namespace brelm {



void WrapSys::CloseWeatherLight(bool) { pending("WrapSys::CloseWeatherLight"); }

}  // namespace brelm
