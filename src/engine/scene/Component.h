#pragma once
#include <cstdint>
#include <span>
#include <string>

#include "engine/base/Ptr.h"

namespace engine {

class Camera;
class Collider;
class ComponentClass;
class RenderTexture;
class Routine;
class SceneObject;
class Transform;
class Value;

/// Callbacks that somebody wants to know of before calling: what a class doesn't override costs it nothing.
enum class Callback {
  FixedStep,
  Frame,
  LateFrame,
  DebugGui,
  TriggerEnter,
  TriggerStay,
  TriggerExit,
  AnimatorMove,
  BeforeCull,
  BeforeRender,
  AfterRender,
  WillBeDrawn,
  ImagePass,
};

/// A part of a scene object: what it can do and show. Classes derive from it and override the callbacks that they
/// need. An error that leaves a callback is logged with the object, and the frame goes on.
///
/// A component is made by SceneObject::addComponent or with a template; by itself it does nothing.
class Component : public Object {
 public:
  Component();
  ~Component() override;

  /// None once the component is destroyed, so that reaching through it throws.
  const Ptr<SceneObject>& object() const noexcept { return object_; }
  const Ptr<Transform>& transform() const noexcept { return transform_; }

  /// The component's own switch; on an active object `onEnable` or `onDisable` run inside the call.
  bool enabled() const noexcept { return enabled_; }
  void setEnabled(bool enabled);
  /// Enabled, on an object that is active in the hierarchy, and not destroyed: whoever keeps a list of components asks
  /// this before using one.
  bool isActive() const noexcept;

  /// Runs the routine up to its first wait inside this call, then over the frames until it ends, is stopped, or this
  /// component or its object is destroyed or the object deactivated. On an inactive object it is not begun: an error is
  /// logged and the result has ended.
  Routine startRoutine(Routine routine);
  /// Starts the registered method of that name, which returns a Routine and takes the argument or nothing.
  Routine startRoutine(const std::string& method, const Value& argument);
  Routine startRoutine(const std::string& method);
  /// Ends those that were started by this name on this component.
  void stopRoutine(const std::string& method);
  void stopAllRoutines();

  /// Whether the class overrides the callback.
  bool overrides(Callback callback) const noexcept;
  const ComponentClass& componentClass() const;

  /// Whether a method of that name is registered for the class.
  bool hasMethod(const std::string& name) const;
  /// Calls a registered method; one that takes fewer arguments gets what it takes. Throws KeyMissing.
  Value callMethod(const std::string& name, std::span<const Value> arguments);

  // ---- Life. `onWake` comes once, when the object is first active, with its whole tree built; `onEnable` follows at
  // once. `onStart` comes once, before the first frame callback. `onDestroy` comes to what has had `onWake`.
  virtual void onWake() {}
  virtual void onEnable() {}
  virtual void onStart() {}
  virtual void onDisable() {}
  virtual void onDestroy() {}

  // ---- The frame
  virtual void onFixedStep() {}
  virtual void onFrame() {}
  virtual void onLateFrame() {}
  virtual void onDebugGui() {}

  // ---- Contacts with a trigger, to the components on both objects
  virtual void onTriggerEnter(const Ptr<Collider>& other);
  virtual void onTriggerStay(const Ptr<Collider>& other);
  virtual void onTriggerExit(const Ptr<Collider>& other);

  // ---- Animation: who overrides this moves the object itself by the animator's root motion
  virtual void onAnimatorMove() {}

  // ---- Drawing: to the components on the camera's object
  virtual void onBeforeCull() {}
  virtual void onBeforeRender() {}
  virtual void onAfterRender() {}
  virtual void onImagePass(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination);
  /// To the components on a visible renderer's object
  virtual void onWillBeDrawn(const Ptr<Camera>& camera);

  // ---- The application, to every active component
  virtual void onApplicationPause(bool paused);
  virtual void onApplicationFocus(bool focused);
  virtual void onApplicationQuit() {}
  virtual void onLowMemory() {}

 private:
  Routine startRoutine(const std::string& method, std::span<const Value> arguments);

  friend class FramePasses;
  friend class ObjectLife;
  friend class RoutineRunner;

  Ptr<SceneObject> object_;
  Ptr<Transform> transform_;
  Ptr<const ComponentClass> class_;
  uint64_t creation_ = 0;
  /// The frame passes that know this component, one bit each.
  uint8_t listedIn_ = 0;
  bool enabled_ = true;
  bool woken_ = false;
  /// Has had `onEnable` and no `onDisable` since.
  bool running_ = false;
  bool started_ = false;
  bool hasRoutines_ = false;
};

}  // namespace engine
