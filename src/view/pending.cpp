#include "view/QualitySys.h"

namespace brelm {

std::string QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType, const std::string& normalResourcePath,
                                                                    bool) {
  pending("QualitySys::ModifyResourceWithoutSuffixPathByQualitySet");
  return normalResourcePath;
}

}  // namespace brelm
