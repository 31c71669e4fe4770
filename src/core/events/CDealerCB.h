#pragma once
#include <typeinfo>

#include "Ground.h"

namespace brelm {

/// One registered handler: the callback to call and the object that it belongs to.
template <class CallBack>
class CDealerCB : public Object {
 public:
  explicit CDealerCB(CallBack callBack) : cb(std::move(callBack)) {}

  /// The object whose handlers are removed together; none for plain functions.
  virtual Object* Target() const { return cb.target(); }
  bool EqualsTarget(const Object* target) const { return Target() == target; }
  /// Whether the target is exactly a T, not one of a derived class.
  template <class T>
  bool EqualsType() const {
    const Object* target = Target();
    return target && typeid(*target) == typeid(T);
  }

  CallBack cb;
};

}  // namespace brelm
