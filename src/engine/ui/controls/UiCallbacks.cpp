#include "engine/ui/controls/UiCallbacks.h"

#include "engine/base/Log.h"

namespace engine {

Ptr<UiCallbacks::Entry> UiCallbacks::add(const Callback& callback, bool once) {
  entries_.add(make<Entry>(callback, once));
  return entries_.back();
}

bool UiCallbacks::remove(const Callback& callback) {
  return entries_.removeIf([&](const Ptr<Entry>& entry) { return entry->callback == callback; }) > 0;
}

void UiCallbacks::set(const Callback& callback) {
  clear();
  if (callback) add(callback);
}

void UiCallbacks::call() {
  // One of them may end whoever holds the list.
  const Ptr<UiCallbacks> held = this;
  const List<Ptr<Entry>> present = entries_;
  for (const Ptr<Entry>& entry : present) {
    if (entry->once) entries_.remove(entry);
    if (entry->callback) guard([&] { entry->callback(); });
  }
}

}  // namespace engine
