#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class NativeObject;
}  // namespace engine

namespace brelm {

/// Who hears the messages of the gamepad SDK. Each gets the text of its message.
class FlydigiEvent : public Object {
 public:
  using Handler = Delegate<void(const std::string& payload)>;
  Handler ConnectEvent, VersionEvent, KeyPressEvent, KeyboardPressEvent, AxisEvent, LinearLtEvent, LinearRtEvent,
      MotionEvent;
};

/// The gamepad SDK, as the game calls it.
class FlydigiSdk : public FlydigiEvent {
 public:
  /// The first call also makes the object that receives the messages.
  static const Ptr<FlydigiSdk>& Instance();

  virtual void Init() = 0;
  virtual void ConnectGamepad() {}
  virtual void DisConnectGamepad() {}
  virtual bool IsConnect() { return false; }
};

/// Wherever there is no such SDK.
class FlydigiSdkDefault : public FlydigiSdk {
 public:
  void Init() override {}
};

class FlydigiSdkAndroid : public FlydigiSdk {
 public:
  /// The class of the platform that holds the running activity, and that of the SDK.
  static constexpr char kPlayerClass[] = "com.brelm.player.Player", kSdkClass[] = "com.android.flydigi.AppActivity";

  void Init() override;
  void ConnectGamepad() override;
  void DisConnectGamepad() override;
  /// False, with a line in the log, when the SDK fails.
  bool IsConnect() override;

 private:
  Ptr<NativeObject> flydigiJc;
};

/// Receives the SDK's messages by name, and hands each to its handler.
class FlydigiSdkCallBack : public Component {
 public:
  static constexpr char GAMEOBJECT[] = "FlydigiSdk";
  static void Init();

  void ConnectCallback(const std::string& data);
  void VersionCallback(const std::string& data) { Pass(&FlydigiEvent::VersionEvent, "Version", data); }
  void KeyPressCallback(const std::string& data) { Pass(&FlydigiEvent::KeyPressEvent, "KeyPress", data); }
  void KeyboardPressCallback(const std::string& data) {
    Pass(&FlydigiEvent::KeyboardPressEvent, "KeyboardPress", data);
  }
  void AxisCallback(const std::string& data) { Pass(&FlydigiEvent::AxisEvent, "Axis", data); }
  void LinearLtCallback(const std::string& data) { Pass(&FlydigiEvent::LinearLtEvent, "LinearLt", data); }
  void LinearRtCallback(const std::string& data) { Pass(&FlydigiEvent::LinearRtEvent, "LinearRt", data); }
  void MotionCallback(const std::string& data) { Pass(&FlydigiEvent::MotionEvent, "Motion", data); }

 private:
  static void Pass(FlydigiEvent::Handler FlydigiEvent::* handler, const char* name, const std::string& data);
};

}  // namespace brelm
