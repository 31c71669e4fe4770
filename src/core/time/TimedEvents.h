#pragma once
#include <memory>
#include <unordered_map>

#include "Ground.h"

namespace brelm {

/// Events of one kind that wait for their moment, found by number. They may come and go while a pass looks at them:
/// new ones wait for the next pass, and one that is removed does not fire any more.
///
/// A released record is kept for the next event, so that scheduling allocates nothing once the service is warm.
template <class Record>
class TimedEvents {
 public:
  /// A record that is neither scheduled nor in the pool.
  using Owned = std::unique_ptr<Record>;

  Owned Get(Record content) {
    if (m_pool.empty()) return std::make_unique<Record>(std::move(content));
    Owned record = TakeLast(m_pool);
    *record = std::move(content);
    return record;
  }
  void Recycle(Owned record) {
    const Record released = std::exchange(*record, {});
    m_pool.push_back(std::move(record));
  }

  /// Tells the record's number.
  int Add(Owned record) {
    const int seq = record->m_seq;
    if (m_spareNodes.empty()) {
      m_records.emplace(seq, std::move(record));
    } else {
      auto node = TakeLast(m_spareNodes);
      node.key() = seq;
      node.mapped() = std::move(record);
      m_records.insert(std::move(node));
    }
    (m_isUpdating ? m_tmpList : m_eventList).add(seq);
    return seq;
  }

  /// Nothing happens for a number that is not here. During a pass the record may be the one that is being called, so
  /// it goes back to the pool when the pass is over.
  void Remove(int seq) {
    if (m_isUpdating) {
      m_removeList.add(seq);
    } else {
      RemoveNow(seq);
    }
  }
  /// Removes all but those that have been added during the running pass.
  void Clear() {
    const List<int> present = m_eventList;
    for (const int seq : present) Remove(seq);
  }

  Record* Find(int seq) const {
    const auto found = m_records.find(seq);
    return found == m_records.end() || m_removeList.contains(seq) ? nullptr : found->second.get();
  }
  int Count() const { return static_cast<int>(m_records.size()); }

  /// Shows every event to `fire(record)`, the one added last first; true ends the event. An error that leaves
  /// `fire` ends the pass, and the events not seen yet wait for the next one. A pass within a pass does nothing.
  template <class Fire>
  void Pass(Fire fire) {
    if (m_isUpdating) return;
    m_eventList.addRange(m_tmpList);
    m_tmpList.clear();
    const Updating updating(*this);
    for (int i = m_eventList.count(); i-- > 0;) {
      const int seq = m_eventList[i];
      if (m_removeList.contains(seq)) continue;
      if (fire(*m_records.at(seq))) m_removeList.add(seq);
    }
  }

 private:
  using Records = std::unordered_map<int, Owned>;

  struct Updating {
    explicit Updating(TimedEvents& owner) : events(owner) { events.m_isUpdating = true; }
    ~Updating() {
      events.m_isUpdating = false;
      // What a callback owned may remove further events when it goes.
      while (!events.m_removeList.empty()) {
        const int seq = events.m_removeList.back();
        events.m_removeList.pop_back();
        events.RemoveNow(seq);
      }
    }
    TimedEvents& events;
  };

  void RemoveNow(int seq) {
    auto node = m_records.extract(seq);
    if (!node) return;
    if (!m_eventList.remove(seq)) m_tmpList.remove(seq);
    Owned record = std::move(node.mapped());
    m_spareNodes.push_back(std::move(node));
    Recycle(std::move(record));
  }

  template <class T>
  static T TakeLast(std::vector<T>& stack) {
    T last = std::move(stack.back());
    stack.pop_back();
    return last;
  }

  /// Numbers in the order of adding; those added during a pass wait in the second list.
  List<int> m_eventList, m_tmpList, m_removeList;
  Records m_records;
  std::vector<Owned> m_pool;
  std::vector<typename Records::node_type> m_spareNodes;
  bool m_isUpdating = false;
};

}  // namespace brelm
