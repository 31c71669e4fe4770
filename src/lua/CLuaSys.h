#pragma once
#include "core/TCoreSystem.h"
#include "engine/base/Value.h"

namespace brelm {

/// The scripts of the game: their one environment, and how their files are found, read and run.
class CLuaSys : public TCoreSystem<CLuaSys> {
 public:
  /// The global script function at a dotted path; none when the path names nothing.
  template <class Signature>
  static Delegate<Signature> GetLuaFunctionGlobalPath(const std::string& path) {
    return Convert<Delegate<Signature>>::from(GetGlobalPath(path));
  }
  /// The first result of the text, run as a script.
  Value DoString(std::string_view chunk, const std::string& chunkName = "chunk");
  void LuaFullGC();

  void Init() override;

 private:
  static Value GetGlobalPath(const std::string& path);
};

}  // namespace brelm
