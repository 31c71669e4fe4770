#pragma once
#include "core/events/FastEvent.h"
#include "core/systems/RegisterSystem.h"
#include "core/systems/TSingleton.h"

namespace brelm {

class VInt;

/// Callbacks in the order of their registration, each listed once. They may come and go while the list is called: a
/// new one is still reached, and one that leaves lets the next move up, unseen until the next call.
template <class Signature>
class ActionList {
 public:
  using Action = Delegate<Signature>;

  void Add(const Action& action) {
    if (m_members.add(action)) m_actions.add(action);
  }
  void Remove(const Action& action) {
    if (m_members.remove(action)) m_actions.remove(action);
  }
  void Clear() {
    m_actions.clear();
    m_members.clear();
  }
  int Count() const { return m_actions.count(); }

  template <class... A>
  void Call(const A&... arguments) const {
    for (int i = 0; i < m_actions.count(); ++i) m_actions[i](arguments...);
  }
  /// Leaves what is added meanwhile for the next call.
  template <class... A>
  void CallPresent(const A&... arguments) const {
    const int present = m_actions.count();
    for (int i = 0; i < present && i < m_actions.count(); ++i) m_actions[i](arguments...);
  }

 private:
  List<Action> m_actions;
  OrderedSet<Action> m_members;
};

/// The registry and driver of all long-lived services: it creates the core systems phase by phase, runs the passes
/// of the frame and of the logic tick, and releases everything at a restart.
///
/// It catches nothing: an error ends the pass that it comes from. Main thread only.
class SystemManager : public TSingleton<SystemManager> {
 public:
  using UpdateAction = Delegate<void()>;
  using LogicAction = Delegate<void(const VInt&)>;

  /// Raised just before the passes are sorted: the last chance to change an execute order.
  FastEvent<Delegate<void()>> m_OnModifySystemModuleExecuteOrder;

  // Start-up. Each phase: create, sort, initialise.
  /// Creates the systems of a phase; those that survived a restart are entered again.
  void LoadingSystem(SysInitOption phase);
  void ModifySystemModuleExecuteOrder();
  /// All `Init` calls of a phase come before its first `OnInitFinished`.
  void OnInit(SysInitOption phase);

  // The passes: systems by execute order first, then actions in the order of their registration.
  void OnUpdate();
  void OnLateUpdate();
  void OnFixedUpdate();
  void OnUpdateLogic(const VInt& deltaTime);
  /// The player logged out.
  void OnReset();

  // Actions are forgotten at a restart.
  void RegisterUpdate(const UpdateAction& action) { m_UpdateList.Add(action); }
  void UnRegisterUpdate(const UpdateAction& action) { m_UpdateList.Remove(action); }
  /// Runs after all per-frame actions.
  void RegisterUpdateEnd(const UpdateAction& action) { m_UpdateEndList.Add(action); }
  void UnRegisterUpdateEnd(const UpdateAction& action) { m_UpdateEndList.Remove(action); }
  void RegisterLateUpdate(const UpdateAction& action) { m_LateUpdateList.Add(action); }
  void UnRegisterLateUpdate(const UpdateAction& action) { m_LateUpdateList.Remove(action); }
  void RegisterUpdateLogic(const LogicAction& action) { m_UpdateLogicList.Add(action); }
  void UnRegisterUpdateLogic(const LogicAction& action) { m_UpdateLogicList.Remove(action); }
  /// Runs after all logic actions; one registered during a tick waits for the next.
  void RegisterUpdateLogicEnd(const UpdateAction& action) { m_UpdateLogicEndList.Add(action); }
  void UnRegisterUpdateLogicEnd(const UpdateAction& action) { m_UpdateLogicEndList.Remove(action); }

  /// Releases everything for a restart in the same process. `GameInit` and `GameLoading` systems keep their objects
  /// and are initialised again by the next start-up; all else is created anew.
  void ReleaseMgrs();

  // Called by the bases of systems and singletons.
  Ptr<ICoreSystem> AddSystem(const Ptr<ICoreSystem>& system);
  /// Enters an initialised system into the passes of its interfaces.
  void SystemInitFinished(const Ptr<ICoreSystem>& system);
  /// Takes the system out of all passes. It stays known to `CheckSysIsAllreadyLoaded`.
  void RemoveSystem(const Ptr<ICoreSystem>& system);
  void AddSingleton(const Ptr<ISingleton>& singleton);
  void RemoveSingleton(const ISingleton* singleton);

  bool CheckExistsInitializeableByType(std::type_index type) const;
  bool CheckExistsUpdateableByType(std::type_index type) const;
  /// The system of exactly this class is given out when it was created before.
  bool CheckSysIsAllreadyLoaded(std::type_index type, Ptr<ICoreSystem>& system) const;

  /// The manager lives as long as the process.
  void Dispose() override {}

 private:
  /// A system with the interface through which a pass calls it.
  template <class Interface>
  struct Member {
    Ptr<ICoreSystem> system;
    Interface* part;
  };
  template <class Interface>
  using Pass = List<Member<Interface>>;

  template <class Interface>
  static void Enter(Pass<Interface>& pass, const Ptr<ICoreSystem>& system);
  template <class Interface>
  static void Sort(Pass<Interface>& pass, SystemModuleType type);
  template <class Interface>
  static void Walk(const Pass<Interface>& pass, void (Interface::*operation)());

  void _AddSystem(const Ptr<ICoreSystem>& system);
  void SortIfNeeded();
  void DisposeWindowManager();
  void DisposeAllTSingletonSystems();
  void Release(const List<std::type_index>& released);

  List<Ptr<ISingleton>> m_Singletons;
  List<Ptr<ICoreSystem>> m_CoreSystems;
  List<Ptr<ICoreSystem>> m_Initializeables;
  Pass<IUpdateable> m_Updateables;
  Pass<IFixedUpdateable> m_FixedUpdateables;
  Pass<ILateUpdateable> m_LateUpdateables;
  Pass<IResetable> m_Resetables;
  ActionList<void()> m_UpdateList, m_UpdateEndList, m_LateUpdateList, m_UpdateLogicEndList;
  ActionList<void(const VInt&)> m_UpdateLogicList;
  bool m_needSortUpate = false;
};

}  // namespace brelm
