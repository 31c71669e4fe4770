#include "Ground.h"
#include "lua/interface/WrapQuality.h"
#include "lua/interface/WrapSys.h"

namespace brelm {



}  // namespace brelm
