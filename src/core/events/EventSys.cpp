#include "core/events/EventSys.h"

#include <mutex>

#include "core/events/EventParameters.h"
#include "core/time/LockStep.h"
#include "engine/base/Threads.h"

namespace brelm {

/// Where events wait. It outlives the bus, so that a thread which posts during a restart reaches no dead object.
struct EventSys::Queue {
  std::mutex lock;
  List<Event> pending;
  /// There is a bus that will look here.
  bool isOpen = false;

  static Queue& Get() { return processState<Queue>(); }
  void Set(bool open) {
    List<Event> dropped;
    const std::lock_guard guard(lock);
    dropped.swap(pending);
    isOpen = open;
  }
};

/// Stands in an event's list for the scripts, which want to know the number as well.
class EventSys::LuaObserver : public Object {
 public:
  explicit LuaObserver(uint32_t number) : m_number(number) {}
  /// In a shared battle the handlers behind it decide the fight, and scripts may fail on one client alone.
  void Handle(const Ptr<Object>& param1, const Ptr<Object>& param2) {
    guard([&] { Instance()->HandleEvent({m_number, param1, param2}); });
  }

 private:
  const uint32_t m_number;
};

void EventSys::Init() { Queue::Get().Set(true); }

void EventSys::Release() {
  Queue::Get().Set(false);
  m_heldEvents.clear();
  m_mapDealer.Clear();
  m_luaObservers.clear();
  m_handleEventFunction = nullptr;
}

void EventSys::AddHandler(EventNumber event, const EventSysCallBack& handler) {
  if (!MainThread::isCurrent())
    return Log::error(concat("EventSys: a handler of event ", event.value, " comes from another thread"));
  Instance()->m_mapDealer.AddHandle(event.value, make<CDealerCB<EventSysCallBack>>(handler));
}

void EventSys::RemoveHandleByEventType(EventNumber event, const EventSysCallBack& handler) {
  if (const auto& bus = InstanceIfExists())
    bus->m_mapDealer.RemoveHandleById(event.value, make<CDealerCB<EventSysCallBack>>(handler));
}

void EventSys::RemoveHander(const Object* target) {
  if (const auto& bus = InstanceIfExists()) bus->m_mapDealer.RemoveHandleByTarget(target);
}

void EventSys::AddLuaEventHandler(EventNumber event) {
  Ptr<LuaObserver>& observer = Instance()->m_luaObservers[event.value];
  if (!observer) observer = make<LuaObserver>(event.value);
  AddHandler(event, bind(observer, &LuaObserver::Handle));
}

void EventSys::RemoveLuaEventHandle(EventNumber event) {
  const auto& bus = InstanceIfExists();
  // It stays: scripts that observe the event again are the same handler.
  if (const auto* observer = bus ? bus->m_luaObservers.get(event.value) : nullptr) RemoveHander(observer->raw());
}

void EventSys::AddEventNow(EventNumber event, const Ptr<Object>& param1, const Ptr<Object>& param2) {
  if (!MainThread::isCurrent()) return AddEvent(event, param1, param2);
#ifdef HOUSE_CHECKS
  checkEventParameters(event.value, param1, param2);
#endif
  const Ptr<EventSys> bus = Instance();
  bus->SendEvent({event.value, param1, param2});
}

template <class Change>
void EventSys::Post(Event event, Change change) {
#ifdef HOUSE_CHECKS
  checkEventParameters(event.number, event.param1, event.param2);
#endif
  if (MainThread::isCurrent()) Instance();
  Queue& queue = Queue::Get();
  {
    const std::lock_guard guard(queue.lock);
    if (queue.isOpen) return change(queue.pending, std::move(event));
  }
  // Without the lock: who listens to the log may post as well.
  Log::error(concat("EventSys: event ", event.number, " is lost, nobody dispatches"));
}

void EventSys::AddEvent(EventNumber event, const Ptr<Object>& param1, const Ptr<Object>& param2) {
  Post({event.value, param1, param2}, [](List<Event>& pending, Event&& event) {
    const auto isSame = [&](const Event& other) {
      return other.number == event.number && other.param1.identity() == event.param1.identity() &&
             other.param2.identity() == event.param2.identity();
    };
    // An object that only the caller and this event hold, a fresh box for instance, is in no other event.
    const auto isFresh = [](const Ptr<Object>& param) { return param.raw() && param.raw()->referenceCount() <= 2; };
    if (isFresh(event.param1) || isFresh(event.param2) || std::none_of(pending.rbegin(), pending.rend(), isSame))
      pending.add(std::move(event));
  });
}

void EventSys::AddOnlyEventPerFrame(EventNumber event, const Ptr<Object>& param1, const Ptr<Object>& param2) {
  Post({event.value, param1, param2}, [](List<Event>& pending, Event&& event) {
    pending.removeIf([&](const Event& other) { return other.number == event.number; });
    pending.add(std::move(event));
  });
}

void EventSys::Update() {
  if (!LockStep::IsRunning()) UpdateLogic();
}

void EventSys::HoldForBattle() {
  Queue& queue = Queue::Get();
  const std::lock_guard guard(queue.lock);
  m_heldEvents.addRange(std::exchange(queue.pending, {}));
}

void EventSys::UpdateLogic() {
  const Ptr<EventSys> self(this);
  // The two lists take turns, so that a frame's events cost no memory.
  List<Event> batch = std::exchange(m_runEventQueue, {});
  Queue& queue = Queue::Get();
  {
    const std::lock_guard guard(queue.lock);
    batch.swap(queue.pending);
  }
  if (!m_heldEvents.empty() && !LockStep::IsInterrupted()) {
    for (const Event& event : std::exchange(m_heldEvents, {})) SendEvent(event);
  }
  for (const Event& event : batch) SendEvent(event);
  batch.clear();
  m_runEventQueue = std::move(batch);
}

void EventSys::SendEvent(const Event& event) {
  guard([&] {
    m_mapDealer.Dispatch(event.number, [&](const auto& handler) { handler->cb(event.param1, event.param2); });
  });
}

void EventSys::HandleEvent(const Event& event) {
  if (const auto& find = FindLuaFunction(); find && !m_handleEventFunction) m_handleEventFunction = find();
  m_handleEventFunction(event.number, event.param1, event.param2);
}

}  // namespace brelm
