#pragma once
#include <typeinfo>

#include "core/events/DynamicFastEvent.h"

namespace brelm {

/// How the parts of one actor tell each other of hits, combos and buffs. A payload is any struct, and reaches the
/// handlers of exactly its type: standing ones first, then dynamic ones, which live only as long as the actor's display
/// side. An error of a handler reaches the sender.
class ActorEventBus {
 public:
  template <class Event>
  using Handler = Delegate<void(const Event&)>;

  template <class Event>
  void Register(const Handler<Event>& handler, bool isDynamic) {
    if (!Find<Event>()) m_channels.add({&typeid(Event), make<Channel<Event>>()});
    Find<Event>()->handlers.RegisterHandler(handler, isDynamic);
  }
  template <class Event>
  void UnRegister(const Handler<Event>& handler) {
    if (auto* channel = Find<Event>()) channel->handlers.UnRegisterHandler(handler);
  }
  template <class Event>
  void Send(const Event& event) {
    if (auto* channel = Find<Event>()) channel->handlers.Invoke(event);
  }

  void Clear(bool onlyDynamic) {
    for (const Entry& entry : m_channels) entry.channel->Clear(onlyDynamic);
  }

 private:
  struct AnyChannel : Object {
    virtual void Clear(bool onlyDynamic) = 0;
  };
  template <class Event>
  struct Channel final : AnyChannel {
    void Clear(bool onlyDynamic) override {
      onlyDynamic ? handlers.UnRegisterAllDynamicHandlers() : handlers.UnRegisterAllHandlers();
    }
    DynamicFastEvent<Handler<Event>> handlers;
  };
  struct Entry {
    const std::type_info* type;
    Ptr<AnyChannel> channel;
  };

  // An actor has five channels at most, and never loses one: a search is faster than any map.
  template <class Event>
  Channel<Event>* Find() const {
    for (const Entry& entry : m_channels) {
      if (*entry.type == typeid(Event)) return static_cast<Channel<Event>*>(entry.channel.raw());
    }
    return nullptr;
  }

  List<Entry> m_channels;
};

}  // namespace brelm
