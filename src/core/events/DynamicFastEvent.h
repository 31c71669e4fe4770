#pragma once
#include "core/events/FastEvent.h"

namespace brelm {

/// A FastEvent with a second list of handlers that can be dropped together; they are called after the standing ones.
/// An error of a handler reaches the caller.
template <class DelegateType>
class DynamicFastEvent : public FastEvent<DelegateType> {
  using Base = FastEvent<DelegateType>;

 public:
  void RegisterHandler(const DelegateType& handler, bool isDynamic) {
    if (isDynamic) {
      Base::SettleRemoval(handler);
      m_DynamicHandlers.Add(handler);
    } else {
      Base::RegisterHandler(handler);
    }
  }

  void UnRegisterAllDynamicHandlers() { m_DynamicHandlers.Clear(); }
  void UnRegisterAllHandlers() override {
    m_DynamicHandlers.Clear();
    Base::UnRegisterAllHandlers();
  }

 protected:
  typename Base::Handlers* OtherHandlers() override { return &m_DynamicHandlers; }
  void RemoveHandler(const DelegateType& handler) override {
    if (!m_DynamicHandlers.Remove(handler)) Base::RemoveHandler(handler);
  }
  void OnFailure(const std::exception_ptr& failure) override { std::rethrow_exception(failure); }

 private:
  typename Base::Handlers m_DynamicHandlers;
};

}  // namespace brelm
