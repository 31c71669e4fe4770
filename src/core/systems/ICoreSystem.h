#pragma once
#include "Ground.h"

namespace brelm {

/// When a core system is created and initialised: before the first frame, while the loading thread works, or when
/// somebody asks for it first.
enum class SysInitOption { GameInit = 0, GameLoading = 1, WhenUsing = 2 };

/// The passes that a core system can take part in. It has an execute order for each; lower orders come first.
enum class SystemModuleType {
  Initializeable = 0,
  Resetable = 1,
  Updateable = 2,
  FixedUpdateable = 3,
  LateUpdateable = 4,
  Count = 5
};

/// What every core system goes through. `Release` comes at a restart, and twice for `WhenUsing` systems.
class IInitializeable {
 public:
  virtual void Init() = 0;
  /// Called once all systems of the phase have had their `Init`.
  virtual void OnInitFinished() = 0;
  virtual void Release() = 0;

 protected:
  ~IInitializeable() = default;
};

// A system joins a pass by deriving from its interface.

/// Called every rendered frame.
class IUpdateable {
 public:
  virtual void Update() = 0;

 protected:
  ~IUpdateable() = default;
};

/// Called at every fixed step.
class IFixedUpdateable {
 public:
  virtual void FixedUpdate() = 0;

 protected:
  ~IFixedUpdateable() = default;
};

/// Called every rendered frame, after all updates.
class ILateUpdateable {
 public:
  virtual void LateUpdate() = 0;

 protected:
  ~ILateUpdateable() = default;
};

/// Called when the player logs out.
class IResetable {
 public:
  virtual void Reset() = 0;

 protected:
  ~IResetable() = default;
};

/// A core system as the system manager sees it; see TCoreSystem.
class ICoreSystem : public Object, public IInitializeable {
 public:
  virtual int GetExecuteOrder(SystemModuleType type) const = 0;
  /// Takes effect when the manager sorts next: at the start of the first pass after a system was added.
  virtual void SetExecuteOrder(SystemModuleType type, int order) = 0;
  /// Ends the system: out of all passes, released, no longer its class's instance.
  virtual void Dispose() = 0;
};

/// A plain lazy singleton as the system manager sees it; see TSingleton.
class ISingleton : public Object {
 public:
  virtual void Dispose() = 0;
};

}  // namespace brelm
