#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Puts an effect under its object when that is shown. It asks the hook of M2Util, and does nothing without one.
class BrelmUIFxBind : public Component {
 public:
  /// Emptied when there is no such effect.
  std::string m_fxPath;
  Ptr<Transform> m_fxTrans;

  void onEnable() override;
};

}  // namespace brelm
