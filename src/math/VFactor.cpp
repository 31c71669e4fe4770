#include "math/VFactor.h"

namespace brelm {

void VFactor::strip() {
  while ((nom & mask_) > upper_ && (den & mask_) > upper_) {
    nom >>= 1;
    den >>= 1;
  }
}

std::string VFactor::ToString() const { return roundedText(single(), 7); }

bool VFactor::Equals(const Ptr<Object>& other) const { return holds<VFactor>(other) && *this == unbox<VFactor>(other); }

}  // namespace brelm
