#pragma once
#include "engine/device/Input.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouch.h"

namespace engine {

/// Follows touches, mouse and keys over the frames and tells the objects what happens to them. Inner part of this
/// folder; its state is that of the whole process.
class UiTouchRouter {
 public:
  static UiTouchRouter& current();
  /// Takes over what the input has brought in this frame.
  void run();

  void select(const Ptr<SceneObject>& object);

  List<Ptr<UiCamera>> cameras;
  Ptr<UiTouch> touch;
  Ptr<SceneObject> selected;
  UiHooks hooks;
  Delegate<void()> pressNotice, resizeNotice;

 private:
  void followScreen();
  void follow(int id, TouchPhase phase, const Vector2& position);
  void press(UiTouch& touch);
  void move(UiTouch& touch, const Vector2& position);
  void release(UiTouch& touch, bool isCanceled);
  void click(const Ptr<SceneObject>& object);
  void dragOver(UiTouch& touch, const Ptr<SceneObject>& object);
  void followMouse();
  void showTooltip(bool isShown);
  void sendKeys();

  OrderedMap<int, Ptr<UiTouch>> touches_;
  Ptr<SceneObject> hovered_, clicked_;
  double clickedAt_ = 0, mouseRestsSince_ = 0;
  Vector2 mouse_;
  bool hasTooltip_ = false;
  int screenWidth_ = 0, screenHeight_ = 0;
};

}  // namespace engine
