#pragma once
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"

namespace engine {

/// What to call when something ends or changes: a tween, a typewriter, the text of an input field. The list is an
/// object of its own, so that several may share one.
class UiCallbacks : public Object {
 public:
  using Callback = Delegate<void()>;

  /// One entry, which answers for itself: the same callback may stand in the list several times.
  class Entry : public Object {
   public:
    Entry(Callback callback, bool once) : callback(std::move(callback)), once(once) {}
    const Callback callback;
    /// Leaves the list before it is called.
    const bool once;
  };

  Ptr<Entry> add(const Callback& callback, bool once = false);
  /// All entries with an equal callback; tells whether there was one.
  bool remove(const Callback& callback);
  bool remove(const Ptr<Entry>& entry) { return entries_.remove(entry); }
  /// The callback becomes the only one; none empties the list.
  void set(const Callback& callback);
  void clear() { entries_.clear(); }
  int count() const noexcept { return entries_.count(); }

  /// Calls the entries as they stand now, whatever happens to the list meanwhile. An error that leaves one is logged.
  void call();

 private:
  List<Ptr<Entry>> entries_;
};

}  // namespace engine
