#include "math/VFactor.h"

namespace brelm {

void VFactor::strip() {
  // Under the mask every negative number counts as large, also the -1 at which halving leaves it.
  while ((nom & mask_) > upper_ && (den & mask_) > upper_ && (nom >= 0 || den >= 0 || std::max(nom, den) < -upper_)) {
    nom >>= 1;
    den >>= 1;
  }
}

std::string VFactor::ToString() const { return roundedText(single(), 7); }

bool VFactor::Equals(const Ptr<Object>& other) const { return holds<VFactor>(other) && *this == unbox<VFactor>(other); }

}  // namespace brelm
