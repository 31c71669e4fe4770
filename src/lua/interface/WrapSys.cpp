#include "lua/interface/WrapSys.h"

#include "engine/base/TypeRegistry.h"

namespace brelm {

void WrapSys::Register() {
  TypeBuilder<WrapSys> wrapSys("WrapSys");
  WrapBasics::Register(wrapSys);
  WrapQuality::Register(wrapSys);
}

}  // namespace brelm
