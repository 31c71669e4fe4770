#pragma once
#include "view/input/ThirdInputMgr.h"

namespace brelm {

/// W, A, S and D move; Q, E and the arrows up and down turn the camera, as far in a second at any frame rate.
class KeyboardInput : public ThirdInputBase {
 public:
  void Connect() override {}
  void Disconnect() override {}
  void UpdateScan() override;

 private:
  void KeyCodeInput();
};

}  // namespace brelm
