#include "view/input/Inputs.h"

#include "core/systems/RegisterSystem.h"
#include "engine/scene/ComponentClass.h"
#include "view/input/FightInput.h"
#include "view/input/ThirdInputMgr.h"
#include "view/input/WidgetDragCamera.h"
#include "view/input/WidgetTouch.h"
#include "view/input/gamepad/FlydigiSdk.h"

namespace brelm {

void registerInput() {
  RegisterSystem<FightInput>();
  RegisterSystem<ThirdInputMgr>();
  registerComponent<ThirdInputMono>("ThirdInputMono");
  registerComponent<WidgetDragCamera>("WidgetDragCamera");
  registerComponent<WidgetTouch>("WidgetTouch");
  // The gamepad SDK calls these by name.
  registerComponent<FlydigiSdkCallBack>("FlydigiSdkCallBack")
      .method("ConnectCallback", &FlydigiSdkCallBack::ConnectCallback)
      .method("VersionCallback", &FlydigiSdkCallBack::VersionCallback)
      .method("KeyPressCallback", &FlydigiSdkCallBack::KeyPressCallback)
      .method("KeyboardPressCallback", &FlydigiSdkCallBack::KeyboardPressCallback)
      .method("AxisCallback", &FlydigiSdkCallBack::AxisCallback)
      .method("LinearLtCallback", &FlydigiSdkCallBack::LinearLtCallback)
      .method("LinearRtCallback", &FlydigiSdkCallBack::LinearRtCallback)
      .method("MotionCallback", &FlydigiSdkCallBack::MotionCallback);
}

}  // namespace brelm
