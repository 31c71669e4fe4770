#pragma once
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
  void Add(int seq, Record record) {
    if (m_pool.empty()) {
      m_records.emplace(seq, std::move(record));
    } else {
      auto node = std::move(m_pool.back());
      m_pool.pop_back();
      node.key() = seq;
      node.mapped() = std::move(record);
      m_records.insert(std::move(node));
    }
    (m_isUpdating ? m_tmpList : m_eventList).add(seq);
  }

  /// Nothing happens for a number that is not here.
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

  const Record* Find(int seq) const {
    const auto found = m_records.find(seq);
    return found == m_records.end() ? nullptr : &found->second;
  }
  int Count() const { return static_cast<int>(m_records.size()); }

  /// Shows every event to `fire(seq, record)`, the one added last first; true ends the event. An error that leaves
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
      if (fire(seq, m_records.at(seq))) m_removeList.add(seq);
    }
  }

 private:
  using Records = std::unordered_map<int, Record>;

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
    const Record released = std::exchange(node.mapped(), {});
    m_pool.push_back(std::move(node));
  }

  /// Numbers in the order of adding; those added during a pass wait in the second list.
  List<int> m_eventList, m_tmpList, m_removeList;
  Records m_records;
  std::vector<typename Records::node_type> m_pool;
  bool m_isUpdating = false;
};

}  // namespace brelm
