#pragma once
#include "view/input/ThirdInputMgr.h"

namespace brelm {

/// The gamepad as a device: its messages become key words and axes.
class FlydigiHandle : public ThirdInputBase {
 public:
  void Init(ThirdInputMgr* manager) override;
  void Connect() override;
  void Disconnect() override;

 private:
  void RegisterFlydigiEvent();
  static void UnRegisterFlydigiEvent();
  void FlykeyPressEvent(const std::string& payload);
  void FlyAxisEvent(const std::string& payload);
};

}  // namespace brelm
