/*
 * Gives four WrapQuality switches bodies that ignore their arguments and do no more than pass a
 * name to pending.
 */
#include "Ground.h"
#include "lua/interface/WrapQuality.h"
#include "lua/interface/WrapSys.h"

namespace brelm {

void WrapQuality::EnableAntiAliasing(bool) { pending("WrapSys::EnableAntiAliasing"); }
void WrapQuality::EnableSkinRender(bool) { pending("WrapSys::EnableSkinRender"); }

void WrapQuality::EnableCameraPostProcessing(const Ptr<Camera>&, bool) {
  pending("WrapQuality::EnableCameraPostProcessing");
}
void WrapQuality::PostprocessToggleDOF(bool) { pending("WrapQuality::PostprocessToggleDOF"); }

}  // namespace brelm
