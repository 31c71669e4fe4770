/*
 * Runs the life of the core systems and the plain singletons. LoadingSystem creates the systems of
 * a phase, then OnInit initialises them and puts them into the passes that their interfaces name;
 * a system wanted earlier goes the same way alone, through startOnFirstUse. The frame calls sort
 * the passes if something was added and then walk them. ReleaseMgrs takes everything down for a
 * restart, but GameInit and GameLoading systems stay in m_CoreSystems, where the next
 * LoadingSystem finds them again.
 */
#include "core/systems/SystemManager.h"

#include "core/systems/BrelmAttributeCache.h"
#include "core/systems/TCoreSystem.h"
#include "engine/scene/FrameTimes.h"

namespace brelm {
namespace {

// Gives the actual class of the object, so the comparisons by class below do not count a derived
// class as its base.
const std::type_info& classOf(const Ptr<ICoreSystem>& system) { return typeid(*system); }

bool containsClass(const List<Ptr<ICoreSystem>>& systems, std::type_index type) {
  return std::any_of(systems.begin(), systems.end(), [&](const auto& one) { return type == classOf(one); });
}

// A class without a registration belongs to no phase.
bool isOfPhase(const Ptr<ICoreSystem>& system, SysInitOption phase) {
  const auto* attribute = BrelmAttributeCache::Instance()->GetCoreSystemAttribute(classOf(system));
  return attribute && attribute->m_initOpt == phase;
}

}  // namespace

namespace detail {

SysInitOption phaseOf(const std::type_info& system) {
  if (const auto* attribute = BrelmAttributeCache::Instance()->GetCoreSystemAttribute(system))
    return attribute->m_initOpt;
  const std::string message = readableName(system.name()) + " needs RegisterSystem Attribute Exception";
  Log::error(message);
  throw InvalidOperation(message);
}

// Takes the same steps as a whole phase, in the same order: the system is listed before its Init,
// and it joins the passes before OnInitFinished.
void startOnFirstUse(Ptr<ICoreSystem> (*create)()) {
  const Ptr<SystemManager>& manager = SystemManager::Instance();
  const Ptr<ICoreSystem> system = manager->AddSystem(create());
  system->Init();
  manager->SystemInitFinished(system);
  system->OnInitFinished();
}

void removeFromManager(const Ptr<ICoreSystem>& system) { SystemManager::Instance()->RemoveSystem(system); }
void addToManager(const Ptr<ISingleton>& singleton) { SystemManager::Instance()->AddSingleton(singleton); }
void removeFromManager(const ISingleton* singleton) { SystemManager::Instance()->RemoveSingleton(singleton); }

}  // namespace detail

void SystemManager::AddSingleton(const Ptr<ISingleton>& singleton) {
  // The manager is nobody's to dispose, itself included.
  if (singleton != this) m_Singletons.add(singleton);
}

void SystemManager::RemoveSingleton(const ISingleton* singleton) {
  const auto found = std::find(m_Singletons.begin(), m_Singletons.end(), singleton);
  if (singleton && found != m_Singletons.end()) m_Singletons.erase(found);
}

Ptr<ICoreSystem> SystemManager::AddSystem(const Ptr<ICoreSystem>& system) {
  m_CoreSystems.add(system);
  _AddSystem(system);
  return system;
}

// Apart from AddSystem because a survivor of a restart is still in m_CoreSystems and must not be
// listed there twice. m_Initializeables takes one system of each class.
void SystemManager::_AddSystem(const Ptr<ICoreSystem>& system) {
  m_needSortUpate = true;
  if (!CheckExistsInitializeableByType(classOf(system))) m_Initializeables.add(system);
}

bool SystemManager::CheckExistsInitializeableByType(std::type_index type) const {
  return containsClass(m_Initializeables, type);
}

bool SystemManager::CheckExistsUpdateableByType(std::type_index type) const {
  return std::any_of(m_Updateables.begin(), m_Updateables.end(),
                     [&](const auto& one) { return type == classOf(one.system); });
}

bool SystemManager::CheckSysIsAllreadyLoaded(std::type_index type, Ptr<ICoreSystem>& system) const {
  const auto found =
      std::find_if(m_CoreSystems.begin(), m_CoreSystems.end(), [&](const auto& one) { return type == classOf(one); });
  system = found == m_CoreSystems.end() ? nullptr : *found;
  return system != nullptr;
}

void SystemManager::LoadingSystem(SysInitOption phase) {
  for (const auto& [name, attribute] : SystemRegistry::All()) {
    // Lines whose class no module has entered have nothing to create them with.
    if (attribute.m_initOpt != phase || !attribute.m_create) continue;
    Ptr<ICoreSystem> survivor;
    if (CheckSysIsAllreadyLoaded(attribute.m_Type, survivor)) {
      // After a restart GameStateMgr, for example, is still in m_CoreSystems while
      // m_Initializeables is empty. The same object is put back there, and OnInit calls its Init
      // again.
      _AddSystem(survivor);
    } else {
      AddSystem(attribute.m_create());
    }
  }
}

void SystemManager::OnInit(SysInitOption phase) {
  List<Ptr<ICoreSystem>> initialised;
  // What an `Init` brings to life joins the end of the list and has been initialised already.
  const int present = m_Initializeables.count();
  for (int i = 0; i < present; ++i) {
    const Ptr<ICoreSystem> system = m_Initializeables[i];
    // Systems of earlier phases are still in the list: when GameLoading is initialised, those of
    // GameInit must not get a second Init.
    if (!isOfPhase(system, phase)) continue;
    system->Init();
    initialised.add(system);
    SystemInitFinished(system);
  }
  // Goes over a list of its own, so an OnInitFinished that starts or removes systems does not
  // disturb the loop.
  for (const Ptr<ICoreSystem>& system : initialised) system->OnInitFinished();
}

template <class Interface>
void SystemManager::Enter(Pass<Interface>& pass, const Ptr<ICoreSystem>& system) {
  // The system is stored beside its interface pointer, and that Ptr keeps the object alive for as
  // long as it is a member.
  if (auto* part = as<Interface>(system)) pass.add({system, part});
}

void SystemManager::SystemInitFinished(const Ptr<ICoreSystem>& system) {
  // A class that already has its place in the update pass is not entered into any pass again.
  if (as<IUpdateable>(system) && CheckExistsUpdateableByType(classOf(system))) return;
  Enter(m_Updateables, system);
  Enter(m_LateUpdateables, system);
  Enter(m_FixedUpdateables, system);
  Enter(m_Resetables, system);
}

// Leaves m_CoreSystems alone. The teardown walks that list by position while systems dispose of
// themselves, and takes them out on its own.
void SystemManager::RemoveSystem(const Ptr<ICoreSystem>& system) {
  const auto isSystem = [&](const auto& member) { return member.system == system; };
  m_Initializeables.remove(system);
  m_Updateables.removeIf(isSystem);
  m_LateUpdateables.removeIf(isSystem);
  m_FixedUpdateables.removeIf(isSystem);
  m_Resetables.removeIf(isSystem);
}

template <class Interface>
void SystemManager::Sort(Pass<Interface>& pass, SystemModuleType type) {
  pass.sort([type](const auto& a, const auto& b) {
    return a.system->GetExecuteOrder(type) < b.system->GetExecuteOrder(type);
  });
}

void SystemManager::ModifySystemModuleExecuteOrder() {
  // Handlers come first so that the orders they set count in this sort. Systems they add are in
  // the lists by then as well, which is why the flag is cleared only afterwards.
  m_OnModifySystemModuleExecuteOrder.Invoke();
  m_needSortUpate = false;
  m_Initializeables.sort([](const auto& a, const auto& b) {
    return a->GetExecuteOrder(SystemModuleType::Initializeable) < b->GetExecuteOrder(SystemModuleType::Initializeable);
  });
  Sort(m_Resetables, SystemModuleType::Resetable);
  Sort(m_Updateables, SystemModuleType::Updateable);
  Sort(m_LateUpdateables, SystemModuleType::LateUpdateable);
  Sort(m_FixedUpdateables, SystemModuleType::FixedUpdateable);
}

void SystemManager::SortIfNeeded() {
  if (m_needSortUpate) ModifySystemModuleExecuteOrder();
}

template <class Interface>
void SystemManager::Walk(const Pass<Interface>& pass, void (Interface::*operation)()) {
  // By position and with the length as it is now: systems join and leave their own pass.
  for (int i = 0; i < pass.count(); ++i) {
    // A copy, because the call may change the list or remove this very system; the copy keeps it
    // alive until the call returns.
    const Member<Interface> member = pass[i];
    const FrameTimes::Part part(classOf(member.system));
    (member.part->*operation)();
  }
}

void SystemManager::OnUpdate() {
  SortIfNeeded();
  Walk(m_Updateables, &IUpdateable::Update);
  m_UpdateList.Call();
  m_UpdateEndList.Call();
}

void SystemManager::OnLateUpdate() {
  SortIfNeeded();
  Walk(m_LateUpdateables, &ILateUpdateable::LateUpdate);
  m_LateUpdateList.Call();
}

void SystemManager::OnFixedUpdate() {
  SortIfNeeded();
  Walk(m_FixedUpdateables, &IFixedUpdateable::FixedUpdate);
}

void SystemManager::OnUpdateLogic(const VInt& deltaTime) {
  m_UpdateLogicList.Call(deltaTime);
  m_UpdateLogicEndList.CallPresent();
}

void SystemManager::OnReset() { Walk(m_Resetables, &IResetable::Reset); }

// Whatever fails to end is logged, and the others end all the same: a restart that stopped half way would never come
// back to the first scene.
void SystemManager::ReleaseMgrs() {
  // Emptying the passes first also ends a walk that is under way: if an Update led here, its loop
  // finds a count of 0 and stops.
  m_Updateables.clear();
  m_FixedUpdateables.clear();
  m_LateUpdateables.clear();
  m_Resetables.clear();
  m_OnModifySystemModuleExecuteOrder.UnRegisterAllHandlers();
  m_UpdateList.Clear();
  m_UpdateEndList.Clear();
  m_LateUpdateList.Clear();
  m_UpdateLogicList.Clear();
  m_UpdateLogicEndList.Clear();
  m_needSortUpate = false;
  DisposeWindowManager();

  List<std::type_index> released;
  for (int i = m_Initializeables.count(); i-- > 0;) {
    // A Release may take several systems out of the list. If the one at 5 leaves only three
    // behind, positions 4 and 3 are skipped and the walk goes on at 2.
    if (i >= m_Initializeables.count()) continue;
    const Ptr<ICoreSystem> system = m_Initializeables[i];
    // Noted before the call, so a system whose Release fails is not released again further down.
    released.add(classOf(system));
    guard([&] { system->Release(); });
  }
  m_Initializeables.clear();
  DisposeAllTSingletonSystems();
  Release(released);
}

/// Windows reach into every other system while they close.
void SystemManager::DisposeWindowManager() {
  const auto* attribute = SystemRegistry::All().get("BrelmWindowMgr");
  Ptr<ICoreSystem> windows;
  if (!attribute || !CheckSysIsAllreadyLoaded(attribute->m_Type, windows)) return;
  // Taken out before Dispose, so that the later walk over m_CoreSystems does not dispose of the
  // windows again, even if this attempt fails.
  m_CoreSystems.remove(windows);
  guard([&] { windows->Dispose(); });
}

void SystemManager::DisposeAllTSingletonSystems() {
  // Starts from the front each time, since a Dispose may remove other singletons or bring new ones
  // to life.
  while (!m_Singletons.empty()) {
    const Ptr<ISingleton> singleton = m_Singletons[0];
    guard([&] { singleton->Dispose(); });
    // Also for a class whose `Dispose` does not tell: the drain must end.
    RemoveSingleton(singleton.raw());
  }
}

void SystemManager::Release(const List<std::type_index>& released) {
  List<Ptr<ICoreSystem>> disposed;
  // The count is read anew each time, so systems that start during the teardown and join the end
  // are reached too. WhenUsing systems are disposed of; the others are only released, unless
  // ReleaseMgrs has done so already.
  for (int i = 0; i < m_CoreSystems.count(); ++i) {
    const Ptr<ICoreSystem> system = m_CoreSystems[i];
    if (isOfPhase(system, SysInitOption::WhenUsing)) {
      disposed.add(system);
      guard([&] { system->Dispose(); });
    } else if (!released.contains(classOf(system))) {
      guard([&] { system->Release(); });
    }
  }
  // Removal waits until the walk is over, because it would shift the positions. What remains are
  // the systems that the next start uses again.
  for (const Ptr<ICoreSystem>& system : disposed) m_CoreSystems.remove(system);
}

}  // namespace brelm
