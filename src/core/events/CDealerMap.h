#pragma once
#include "core/events/CDealerCB.h"

namespace brelm {

/// Handlers by id, called in the order of their registration. An id refuses a callback that it has already, and an
/// object that goes away takes all its handlers with it in one call.
///
/// Handlers may come and go while an id is dispatched: a removed one leaves a gap (none) that closes after the
/// outermost dispatch, so nobody behind it is missed; an added one is still reached. Only one that comes for another who
/// has had his call, and left in the same breath, waits for the next dispatch: it is that handler anew, and would come
/// back for ever.
template <class TID, class TCB>
class CDealerMap {
 public:
  using Dealers = List<Ptr<TCB>>;

  /// Does nothing for a record without a callback and for a callback that the id has already.
  void AddHandle(const TID& id, const Ptr<TCB>& record) {
    if (!record->cb || Find(id, *record) >= 0) return;
    Row& row = m_dealerMap[id];
    if (row.left > 0) {
      --row.left;
      row.heirs.add({record, row.dispatches});
    }
    row.dealers.add(record);
    if (const Object* target = record->cb.target()) m_targetMap[target].add(id);
  }

  /// The id's own list, or nullptr. It changes with the map and has gaps while the id is dispatched.
  const Dealers* GetDealer(const TID& id) const {
    const Row* row = m_dealerMap.get(id);
    return row ? &row->dealers : nullptr;
  }

  /// Calls `visit` with each record of the id. An error that leaves it ends the dispatch.
  template <class Visit>
  void Dispatch(const TID& id, Visit&& visit) {
    Row* row = m_dealerMap.get(id);
    if (!row) return;
    const Walk walk(*this, id, *row);
    const int dispatch = ++row->dispatches;
    for (int i = 0; i < row->dealers.count(); ++i) {
      const Ptr<TCB> record = row->dealers[i];
      if (!record || row->WaitsFor(record, dispatch)) continue;
      row->called = i;
      row->left = 0;
      visit(record);
    }
  }

  void RemoveHandleById(const TID& id) {
    const Row* row = m_dealerMap.get(id);
    if (!row) return;
    for (const Ptr<TCB>& record : row->dealers) ForgetTarget(id, record);
    EmptyRow(id);
    if (row->walks == 0) m_dealerMap.remove(id);
  }
  /// Removes the one record of the id that has the same callback as the given one.
  void RemoveHandleById(const TID& id, const Ptr<TCB>& record) {
    const int index = Find(id, *record);
    if (index < 0) return;
    ForgetTarget(id, m_dealerMap.at(id).dealers[index]);
    RemoveAt(id, index);
  }

  void RemoveHandleByTarget(const Object* target) {
    const List<TID>* ids = m_targetMap.get(target);
    if (!ids) return;
    const List<TID> registrations = *ids;
    m_targetMap.remove(target);
    for (auto id = registrations.rbegin(); id != registrations.rend(); ++id) {
      RemoveFirst(*id, [&](const TCB& record) { return record.EqualsTarget(target); });
    }
  }
  /// Removes the handlers of all targets that are exactly a T.
  template <class T>
  void RemoveHandleByType() {
    for (const auto& [target, ids] : m_targetMap) {
      if (typeid(*target) == typeid(T)) RemoveHandleByTarget(target);
    }
  }

  /// Every id keeps its place, with an empty list.
  void Clear() {
    m_targetMap.clear();
    for (const auto& [id, row] : m_dealerMap) EmptyRow(id);
  }

  int Count() const {
    int count = 0;
    for (const auto& [id, row] : m_dealerMap) count += row.dealers.count();
    return count;
  }

 private:
  struct Row {
    Dealers dealers;
    int walks = 0;
    bool hasGaps = false;
    /// Whom the innermost dispatch calls, and how many who have had their call have gone meanwhile.
    int called = -1, left = 0;
    /// Those who came for them, with the dispatches that had begun.
    List<std::pair<Ptr<TCB>, int>> heirs;
    int dispatches = 0;

    bool WaitsFor(const Ptr<TCB>& record, int dispatch) const {
      return std::ranges::any_of(heirs, [&](const auto& heir) { return heir.first == record && heir.second >= dispatch; });
    }
  };

  class Walk {
   public:
    Walk(CDealerMap& map, const TID& id, Row& row)
        : map_(map), id_(id), row_(row), called_(row.called), left_(row.left) {
      ++row_.walks;
    }
    ~Walk() {
      row_.called = called_;
      row_.left = left_;
      if (--row_.walks > 0) return;
      row_.heirs.clear();
      if (row_.hasGaps) map_.CloseGaps(id_);
    }

   private:
    CDealerMap& map_;
    const TID id_;
    Row& row_;
    const int called_, left_;
  };

  int Find(const TID& id, const TCB& wanted) const {
    const Row* row = m_dealerMap.get(id);
    if (!row) return -1;
    const Object* target = wanted.cb.target();
    for (int i = 0; i < row->dealers.count(); ++i) {
      const TCB* record = row->dealers[i].get();
      if (record && record->cb.target() == target && record->cb == wanted.cb) return i;
    }
    return -1;
  }

  template <class Test>
  void RemoveFirst(const TID& id, Test test) {
    const Row* row = m_dealerMap.get(id);
    if (!row) return;
    for (int i = 0; i < row->dealers.count(); ++i) {
      const Ptr<TCB>& record = row->dealers[i];
      if (record && test(*record)) return RemoveAt(id, i);
    }
  }

  void RemoveAt(const TID& id, int index) {
    Row& row = m_dealerMap.at(id);
    row.left += index <= row.called;
    row.dealers[index] = nullptr;
    row.hasGaps = true;
    if (row.walks == 0) CloseGaps(id);
  }

  void EmptyRow(const TID& id) {
    Row& row = m_dealerMap.at(id);
    for (int i = 0; i < row.dealers.count(); ++i) {
      row.left += i <= row.called && row.dealers[i];
      row.dealers[i] = nullptr;
    }
    row.hasGaps = true;
    if (row.walks == 0) row.dealers.clear();
  }

  /// An id whose last handler has gone is dropped.
  void CloseGaps(const TID& id) {
    Row& row = m_dealerMap.at(id);
    row.dealers.removeIf([](const Ptr<TCB>& record) { return !record; });
    row.hasGaps = false;
    if (row.dealers.empty()) m_dealerMap.remove(id);
  }

  void ForgetTarget(const TID& id, const Ptr<TCB>& record) {
    const Object* target = record ? record->cb.target() : nullptr;
    List<TID>* ids = target ? m_targetMap.get(target) : nullptr;
    if (!ids) return;
    ids->remove(id);
    if (ids->empty()) m_targetMap.remove(target);
  }

  OrderedMap<TID, Row> m_dealerMap;
  /// One id for each registration of the target.
  OrderedMap<const Object*, List<TID>> m_targetMap;
};

}  // namespace brelm
