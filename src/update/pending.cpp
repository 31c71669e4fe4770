#include "update/Version.h"

namespace brelm {

bool Version::CheckIsPrePublish() {
  pending("Version::CheckIsPrePublish");
  return false;
}

}  // namespace brelm
