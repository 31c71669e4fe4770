#pragma once
#include "Ground.h"
#include "engine/base/Value.h"

namespace brelm {

/// The script environment.
class CLuaSys {
 public:
  /// The global script function at a dotted path; none when the path names nothing.
  template <class Signature>
  static Delegate<Signature> GetLuaFunctionGlobalPath(const std::string& path) {
    return Convert<Delegate<Signature>>::from(GetGlobalPath(path));
  }

 private:
  static Value GetGlobalPath(const std::string& path);
};

}  // namespace brelm
