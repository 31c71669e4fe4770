#include "lua/CLuaSys.h"

namespace brelm {

Value CLuaSys::GetGlobalPath(const std::string&) {
  pending("CLuaSys::GetLuaFunctionGlobalPath");
  return {};
}

}  // namespace brelm
