#include "lua/interface/WrapQuality.h"

#include "Ground.h"

namespace brelm {

void WrapQuality::EnableAntiAliasing(bool) { pending("WrapSys::EnableAntiAliasing"); }
void WrapQuality::EnableSkinRender(bool) { pending("WrapSys::EnableSkinRender"); }

}  // namespace brelm
