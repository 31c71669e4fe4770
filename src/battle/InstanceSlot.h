#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Delegate.h"
#include "resources/ResourceMgr.h"

namespace brelm {

/// The place of one instance from the pool, which is there or on its way.
///
///   m_marker.Request(RessType::RT_MapElement, name, [this](const Ptr<SceneObject>& marker) { Place(marker); });
///
/// Only the latest request counts. What comes for an earlier one, or after the slot was released or has ended, goes
/// straight back to the pool: a callback may therefore use the slot's owner freely. It may run inside the request.
class InstanceSlot {
 public:
  using Arrival = Delegate<void(const Ptr<SceneObject>&)>;
  using Failure = Delegate<void()>;

  InstanceSlot() = default;
  InstanceSlot(const InstanceSlot&) = delete;
  ~InstanceSlot() { StopLoading(); }

  /// What the slot holds stays until the new one has come.
  void Request(const std::string& path, const Arrival& arrival, const Failure& failure = nullptr,
               RessStorgeType storage = RessStorgeType::RST_Never);
  void Request(RessType type, const std::string& name, const Arrival& arrival, const Failure& failure = nullptr);
  /// For other ways of loading: begins a request, and gives the callback that ends it.
  Arrival Expect(const Arrival& arrival, const Failure& failure = nullptr);
  void StopLoading();

  /// Empties the slot. The object is the caller's.
  Ptr<SceneObject> Take();
  /// Empties the slot. The object goes back to the pool.
  void Release();

  const Ptr<SceneObject>& obj() const { return m_obj; }

 private:
  struct Ticket : Object {};

  Ptr<SceneObject> m_obj;
  /// Shared with the request; gone when that no longer counts.
  Ptr<Ticket> m_ticket;
};

/// Objects of one kind that a map has put aside, switched off, for its next need. The oldest is taken first.
class IdleObjects {
 public:
  /// None is passed over.
  void Add(const Ptr<SceneObject>& instance);
  Ptr<SceneObject> Take();
  /// All go back to the pool of instances.
  void Release();

 private:
  List<Ptr<SceneObject>> m_objects;
};

}  // namespace brelm
