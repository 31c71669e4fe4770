#include "engine/scene/Transform.h"
#include "ui/BrelmUITools.h"

namespace brelm {

void BrelmUITools::PlayTweens(const Ptr<Transform>&, bool, bool, bool) { pending("BrelmUITools::PlayTweens"); }

}  // namespace brelm
