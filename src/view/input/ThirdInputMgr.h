#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/scene/Component.h"
#include "view/input/WidgetTouchHandle.h"

namespace brelm {

class ThirdInputMgr;

enum class THIRD_INPUT_TYPE { KEYWORD = 0, FLYDIGI = 1 };

/// A device beside the touch screen. It tells its manager of key words and axes.
class ThirdInputBase : public Object {
 public:
  virtual void Init(ThirdInputMgr* manager) { InputMgr = manager; }
  virtual void Connect() = 0;
  virtual void Disconnect() = 0;
  /// Every frame while it is the active one.
  virtual void UpdateScan() {}

  /// Null once the manager has gone.
  ThirdInputMgr* InputMgr = nullptr;
};

/// Passes on when the program gets or loses the focus.
class ThirdInputMono : public Component {
 public:
  void onApplicationFocus(bool focused) override;
  Delegate<void(bool)> OnApplication;
};

/// Lets a keyboard or a gamepad, one at a time, do just what fingers would have done on the screen.
class ThirdInputMgr : public TCoreSystem<ThirdInputMgr>, public IUpdateable {
 public:
  /// The stick that moves, and that of the camera.
  enum class AXIS_TYPE { LEFT = 0, RIGHT = 1 };
  enum class KEYWORD_TYPE {
    NORMAL_ATTACK = 0,
    ENERGIA_ATTACK = 1,
    PEERLESS = 2,
    DODGE = 3,
    EX_SKILL = 4,
    COMBINE_SKILL = 5,
    BLOCK = 6,
    LOCK = 7,
    CHANGE_MOUNT = 8,
    ROLE_1 = 9,
    ROLE_2 = 10,
    ROLE_3 = 11,
    ROLE_4 = 12,
    PAUSE = 13,
  };

  struct State {
    WidgetTouchHandle On_JoystickMove, On_JoystickTouchUp;
  };
  static State& Shared() { return processState<State>(); }

  // ---- Devices. Each is made at its first use.
  void SwitchInput(THIRD_INPUT_TYPE type);
  /// What the device held is let go.
  void DisconnectInput();
  /// With the focus the gamepad is active, unless this edition has none; without it nothing is.
  void OnApplication(bool focus);

  // ---- What devices tell
  void AxisInputHandle(AXIS_TYPE axis, const Vector2& value);
  void KeywordInputHandle(KEYWORD_TYPE word, bool pressed);

  /// The skill key of the word as the hero is now, on foot or riding; empty when it has none.
  static std::string GetPressKey(KEYWORD_TYPE word);
  static bool CanChangCardByHandle();

  void Init() override;
  void Update() override;
  void Release() override;

 private:
  const Ptr<ThirdInputBase>& CreateInstance(THIRD_INPUT_TYPE type);
  void ApplicationInit(const Ptr<Object>&, const Ptr<Object>&) { OnApplication(true); }
  void MoveAxisInput(const Vector2& value);
  void DragAxisInput(const Vector2& value);
  void OnPressBlock(bool pressed);
  static void OnPressSkill(KEYWORD_TYPE word);
  static void ChangeCardPress(KEYWORD_TYPE word);
  static void TouchCallback();

  OrderedMap<THIRD_INPUT_TYPE, Ptr<ThirdInputBase>> inputDic;
  Ptr<ThirdInputBase> _currentInput;
  Ptr<SceneObject> monoGo;
  Vector2 m_KeyBoardDir, m_DragDir;
  bool m_isBlockHeld = false;
};

}  // namespace brelm
