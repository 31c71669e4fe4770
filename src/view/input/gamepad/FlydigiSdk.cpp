#include "view/input/gamepad/FlydigiSdk.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/NativeBridge.h"
#include "engine/scene/Scene.h"

namespace brelm {

const Ptr<FlydigiSdk>& FlydigiSdk::Instance() {
  auto& instance = processState<Ptr<FlydigiSdk>>();
  if (!instance) {
    FlydigiSdkCallBack::Init();
    if (DeviceFacts::current().platform == Platform::Android) {
      instance = make<FlydigiSdkAndroid>();
    } else {
      instance = make<FlydigiSdkDefault>();
    }
  }
  return instance;
}

void FlydigiSdkAndroid::Init() {
  // A package without the SDK has no gamepad, and is none the worse for it.
  guard([this] {
    const Value activity = NativeBridge::classOf(kPlayerClass)->field("currentActivity");
    flydigiJc = NativeBridge::classOf(kSdkClass);
    Log::plain("开始初始化飞智手柄");
    flydigiJc->call("FlyDigiInit", activity);
  });
}

void FlydigiSdkAndroid::ConnectGamepad() {
  if (flydigiJc) flydigiJc->call("ConnectGamepad");
}

void FlydigiSdkAndroid::DisConnectGamepad() {
  if (flydigiJc) flydigiJc->call("DisConnectGamepad");
}

bool FlydigiSdkAndroid::IsConnect() {
  bool isConnected = false;
  if (flydigiJc) guard([&] { isConnected = flydigiJc->call("FlyIsConnected").boolean(); });
  return isConnected;
}

void FlydigiSdkCallBack::Init() {
  Ptr<SceneObject> receiver = SceneObject::find(GAMEOBJECT);
  if (!receiver) receiver = SceneObject::create(GAMEOBJECT);
  BrelmTools::GetOrAddComponent<FlydigiSdkCallBack>(receiver);
  SceneSet::keep(receiver);
}

void FlydigiSdkCallBack::ConnectCallback(const std::string& data) {
  Log::plain("FlydigiSDK Connectcallback data = " + data);
  Pass(&FlydigiEvent::ConnectEvent, "Connect", data);
}

void FlydigiSdkCallBack::Pass(FlydigiEvent::Handler FlydigiEvent::* handler, const char* name,
                              const std::string& data) {
  if (const FlydigiEvent::Handler hear = (*FlydigiSdk::Instance()).*handler) return hear(data);
  Log::plain(concat("FlydigiSDK ", name, "Event is null."));
}

}  // namespace brelm
