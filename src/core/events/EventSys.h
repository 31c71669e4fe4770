#pragma once
#include "core/events/CDealerMap.h"
#include "core/systems/TCoreSystem.h"
#include "schema/enums/EEventType.h"

namespace brelm {

/// Observes an event. What the two objects are is between those who post and those who observe.
using EventSysCallBack = Delegate<void(const Ptr<Object>& param1, const Ptr<Object>& param2)>;

/// A named event, or any other number that scripts agree on.
struct EventNumber {
  constexpr EventNumber(EEventType type) : value(static_cast<uint32_t>(type)) {}
  constexpr EventNumber(uint32_t number) : value(number) {}
  uint32_t value;
};

/// The event bus: everything that more than one part of the game wants to know goes through here.
///
///   EventSys::AddHandler(EEventType::GamePause, bind(this, &GameRoot::OnGamePause));
///   EventSys::AddEvent(EEventType::GamePause, box(true));
///
/// Events are posted from any thread, observed and dispatched on the main thread. Queued ones go out once per
/// rendered frame or, while a lockstep battle runs, once per logic tick. An error in a handler is logged and ends the
/// dispatch of that one event; what scripts raise is logged and ends nothing.
class EventSys : public TCoreSystem<EventSys>, public IUpdateable {
 public:
  // Observing; main thread only.
  /// Handlers are called in the order of their registration; one that the event has already is not added again.
  /// `CDealerMap` tells what becomes of those who come and go while their event is dispatched.
  static void AddHandler(EventNumber event, const EventSysCallBack& handler);
  static void RemoveHandleByEventType(EventNumber event, const EventSysCallBack& handler);
  /// Removes every handler that is bound to the object, from all events.
  static void RemoveHander(const Object* target);
  /// Lets the scripts observe the event: it is handed to their function LuaEvent.HandleEvent.
  static void AddLuaEventHandler(EventNumber event);
  static void RemoveLuaEventHandle(EventNumber event);

  // Posting; any thread. A thread that posts while there is no bus loses its event, and the log tells.
  /// Dispatches before it returns. From other threads than the main thread it queues, as `AddEvent` does.
  static void AddEventNow(EventNumber event, const Ptr<Object>& param1 = nullptr, const Ptr<Object>& param2 = nullptr);
  /// Queues the event, unless the same one with the very same objects is waiting already.
  static void AddEvent(EventNumber event, const Ptr<Object>& param1 = nullptr, const Ptr<Object>& param2 = nullptr);
  /// Queues the event in place of all that wait under its number.
  static void AddOnlyEventPerFrame(EventNumber event, const Ptr<Object>& param1 = nullptr,
                                   const Ptr<Object>& param2 = nullptr);

  void Init() override;
  void Release() override;
  void Update() override;
  /// Dispatches what is queued now; what handlers post meanwhile waits for the next call.
  void UpdateLogic();
  /// What is queued now belongs to a battle that has lost its link: it waits until that goes on, or is left.
  void HoldForBattle();

  /// How the scripts hear of an event. Whoever runs them tells where their function is found.
  using LuaFunction = Delegate<void(uint32_t, const Ptr<Object>&, const Ptr<Object>&)>;
  static Delegate<LuaFunction()>& FindLuaFunction() { return processState<ScriptSide>().find; }

  int HandlerCount() const { return m_mapDealer.Count(); }

 private:
  struct Event {
    uint32_t number;
    Ptr<Object> param1, param2;
  };
  struct Queue;
  class LuaObserver;
  struct ScriptSide {
    Delegate<LuaFunction()> find;
  };

  template <class Change>
  static void Post(Event event, Change change);
  void SendEvent(const Event& event);
  void HandleEvent(const Event& event);

  CDealerMap<uint32_t, CDealerCB<EventSysCallBack>> m_mapDealer;
  OrderedMap<uint32_t, Ptr<LuaObserver>> m_luaObservers;
  LuaFunction m_handleEventFunction;
  List<Event> m_runEventQueue;
  /// What a battle without its link had queued.
  List<Event> m_heldEvents;
};

}  // namespace brelm
