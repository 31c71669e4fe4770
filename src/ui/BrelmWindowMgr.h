#pragma once
#include "core/TCoreSystem.h"

namespace brelm {

/// Opens, stacks and closes the windows.
class BrelmWindowMgr : public TCoreSystem<BrelmWindowMgr> {
 public:
  /// The windows are ready to be opened.
  bool m_InitDone = false;

  /// Reads the list of all windows, again at every call.
  void InitWindowConfigDic();
  /// Closes all windows but those that stay across scenes.
  void ClearWindow(bool isMainCity);

  void Init() override;
};

}  // namespace brelm
