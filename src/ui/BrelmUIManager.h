#pragma once
#include "core/systems/TCoreSystem.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

/// The root of all that is drawn over the scene.
class BrelmUIManager : public TCoreSystem<BrelmUIManager> {
 public:
  void CloseUI(const std::string& name, bool playCloseTween = false);
  bool m_InitDone = false;

  static bool IsInstance() { return bool(InstanceIfExists()); }
  /// Has the scripts open a window of theirs by its controller.
  void OpenUI(const std::string& name, const Ptr<ScriptTable>& parameters);

  void Init() override;
};

}  // namespace brelm
