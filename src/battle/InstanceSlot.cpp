#include "battle/InstanceSlot.h"

#include "engine/scene/SceneObject.h"

namespace brelm {

void InstanceSlot::Request(const std::string& path, const Arrival& arrival, const Failure& failure,
                           RessStorgeType storage) {
  const Arrival end = Expect(arrival, failure);
  const ResourceMgr::ObjectParamCallback arrive = [end](const Ptr<SceneObject>& instance, const Ptr<Object>&) {
    end(instance);
  };
  ResourceMgr::CreateInstanceAsync(path, arrive, storage, JobPriority::Normal,
                                   [end](const std::string&) { end(nullptr); });
}

void InstanceSlot::Request(RessType type, const std::string& name, const Arrival& arrival, const Failure& failure) {
  Request(ResourceMgr::GetRessTypePath(type, name), arrival, failure);
}

InstanceSlot::Arrival InstanceSlot::Expect(const Arrival& arrival, const Failure& failure) {
  StopLoading();
  m_ticket = make<Ticket>();
  return [this, ticket = m_ticket, arrival, failure](const Ptr<SceneObject>& instance) {
    if (!ticket) return ResourceMgr::DestroyInstance(instance);
    if (instance) {
      Release();
      m_obj = instance;
      if (arrival) arrival(instance);
    } else {
      StopLoading();
      if (failure) failure();
    }
  };
}

void InstanceSlot::StopLoading() {
  if (const auto ticket = std::exchange(m_ticket, nullptr)) ticket->markGone();
}

Ptr<SceneObject> InstanceSlot::Take() {
  StopLoading();
  return std::exchange(m_obj, nullptr);
}

void InstanceSlot::Release() {
  if (const auto instance = Take()) ResourceMgr::DestroyInstance(instance);
}

void IdleObjects::Add(const Ptr<SceneObject>& instance) {
  if (!instance) return;
  instance->setActive(false);
  m_objects.add(instance);
}

Ptr<SceneObject> IdleObjects::Take() {
  Ptr<SceneObject> instance;
  for (; !instance && !m_objects.empty(); m_objects.removeAt(0)) instance = m_objects[0];
  return instance;
}

void IdleObjects::Release() {
  while (const auto instance = Take()) ResourceMgr::DestroyInstance(instance);
}

}  // namespace brelm
