#pragma once
#include "core/events/CDealerCB.h"

namespace brelm {

/// Handlers by id, called in the order of their registration. An id refuses a callback that it has already, and an
/// object that goes away takes all its handlers with it in one call.
///
/// Handlers may come and go while their id is dispatched:
/// - who leaves is not called any more, and nobody behind him is missed;
/// - who comes is still called, after the others;
/// - who leaves after his call and comes back is not called a second time.
///
/// The one who comes back has the same callback, and its object still the same life. All this holds for each dispatch
/// by itself, also for one within another of the same id.
template <class TID, class TCB>
class CDealerMap {
 public:
  using Dealers = List<Ptr<TCB>>;

  /// Does nothing for a record without a callback and for a callback that the id has already.
  void AddHandle(const TID& id, const Ptr<TCB>& record) {
    if (!record->cb || Find(id, *record) >= 0) return;
    m_dealerMap[id].dealers.add(record);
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
    Walk walk(*this, id, *row);
    for (int& i = walk.place; i < row->dealers.count(); ++i) {
      const Ptr<TCB> record = row->dealers[i];
      if (record && !walk.HasCalled(*record)) visit(record);
    }
  }

  void RemoveHandleById(const TID& id) {
    const Row* row = m_dealerMap.get(id);
    if (!row) return;
    for (const Ptr<TCB>& record : row->dealers) ForgetTarget(id, record);
    EmptyRow(id);
    DropIfEmpty(id);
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
  class Walk;

  struct Row {
    Dealers dealers;
    /// The innermost dispatch. Until the outermost has ended, a gap stays where somebody has left.
    Walk* walk = nullptr;
    bool hasGaps = false;

    void Leave(int place) {
      if (!walk) return dealers.removeAt(place);
      const Ptr<TCB> record = std::exchange(dealers[place], nullptr);
      for (Walk* one = walk; record && one; one = one->outer) one->NoteLeaving(place, *record);
      hasGaps = true;
    }
  };

  /// One dispatch.
  class Walk {
   public:
    Walk(CDealerMap& map, const TID& id, Row& row) : outer(row.walk), map_(map), id_(id), row_(row) {
      row_.walk = this;
    }
    ~Walk() {
      row_.walk = outer;
      if (outer || !row_.hasGaps) return;
      row_.dealers.removeIf([](const Ptr<TCB>& record) { return !record; });
      row_.hasGaps = false;
      map_.DropIfEmpty(id_);
    }

    /// Whether it has called him already, and he has left and come back since.
    bool HasCalled(const TCB& record) const {
      return std::ranges::any_of(formers_, [&](const Former& former) {
        return former.target.get() == record.cb.target() && former.cb == record.cb;
      });
    }
    void NoteLeaving(int from, const TCB& record) {
      if (from <= place && !HasCalled(record)) formers_.add({record.cb, record.cb.target()});
    }

    int place = 0;
    Walk* const outer;

   private:
    struct Former {
      decltype(TCB::cb) cb;
      LifePtr<Object> target;
    };

    CDealerMap& map_;
    const TID id_;
    Row& row_;
    List<Former> formers_;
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
    m_dealerMap.at(id).Leave(index);
    DropIfEmpty(id);
  }

  void EmptyRow(const TID& id) {
    Row& row = m_dealerMap.at(id);
    for (int i = row.dealers.count(); i-- > 0;) row.Leave(i);
  }

  void DropIfEmpty(const TID& id) {
    const Row& row = m_dealerMap.at(id);
    if (!row.walk && row.dealers.empty()) m_dealerMap.remove(id);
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
