#pragma once
#include <cstddef>
#include <functional>
#include <new>
#include <type_traits>
#include <typeinfo>

#include "engine/base/Object.h"

namespace engine {

/// Throws NullReference; out of line so that every arrow stays one comparison.
[[noreturn]] void throwNullReference(const char* type);

template <class T>
class LifePtr;

/// A counted reference to a T. It equals nullptr when it is empty and also when its object is gone.
/// Reaching through none throws NullReference.
///
/// T may be incomplete wherever only the reference itself is created, copied or destroyed.
template <class T>
class Ptr {
 public:
  using element_type = T;

  constexpr Ptr() noexcept = default;
  constexpr Ptr(std::nullptr_t) noexcept {}
  Ptr(T* target) noexcept : object_(const_cast<std::remove_const_t<T>*>(target)) { retain(); }
  Ptr(const Ptr& other) noexcept : object_(other.object_) { retain(); }
  Ptr(Ptr&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ptr(const Ptr<U>& other) noexcept : Ptr(static_cast<T*>(other.raw())) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ptr(Ptr<U>&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  /// None when that life has ended.
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ptr(const LifePtr<U>& other) noexcept : Ptr(static_cast<T*>(other.get())) {}
  ~Ptr() {
    if (object_) object_->release();
  }
  Ptr& operator=(Ptr other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }

  T* operator->() const {
    if (!object_ || object_->isDead()) [[unlikely]]
      throwNullReference(typeid(T).name());
    return static_cast<T*>(object_);
  }
  T& operator*() const { return *operator->(); }

  /// The object, or nullptr when this is none.
  T* get() const noexcept { return object_ && !object_->isGone() ? static_cast<T*>(object_) : nullptr; }
  /// The address that serves as identity, also of an object that is gone.
  T* raw() const noexcept { return static_cast<T*>(object_); }
  Object* identity() const noexcept { return object_; }

  explicit operator bool() const noexcept { return object_ && !object_->isGone(); }

 private:
  template <class U>
  friend class Ptr;
  template <class U, class... A>
  friend Ptr<U> make(A&&... args);
  void retain() const noexcept {
    if (object_) object_->retain();
  }
  Object* object_ = nullptr;
};

// Outside of the class: as friends these three would be declared anew for each of some thousand types.
template <class T>
bool operator==(const Ptr<T>& a, std::nullptr_t) noexcept {
  return !a;
}
template <class T, class U>
bool operator==(const Ptr<T>& a, const Ptr<U>& b) noexcept {
  return a.identity() == b.identity() || (!a && !b);
}
template <class T, class U, class = std::enable_if_t<std::is_convertible_v<U*, const Object*>>>
bool operator==(const Ptr<T>& a, U* b) noexcept {
  const Object* object = b;
  return a.identity() == object || (!a && (!object || object->isGone()));
}

/// A new object. It is held while its constructor runs, which may therefore pass `this` on as a reference.
template <class T, class... A>
Ptr<T> make(A&&... args) {
  static_assert(alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
  detail::Birth birth(sizeof(T));
  Ptr<T> made;
  made.object_ = new (birth.memory()) std::remove_const_t<T>(std::forward<A>(args)...);
  birth.succeed();
  return made;
}

/// The same object as a T, or none if it is none or no T. T may be an interface that is no Object itself; the
/// result then is a plain pointer, good for as long as the object is held.
template <class T, class U>
auto as(const Ptr<U>& reference) noexcept {
  T* found = dynamic_cast<T*>(reference.get());
  if constexpr (std::is_base_of_v<Object, T>) {
    return Ptr<T>(found);
  } else {
    return found;
  }
}

/// A reference to a pooled object that ends with the object's present life: once the pool has taken the object
/// back this reads none, even while the object serves somebody else. It stands wherever a plain pointer does.
///
/// Two of them are equal when they mean the same life of the same object, also after its end: an entry of a list or
/// map stays removable. T may be incomplete except where a reference is made from a pointer.
template <class T>
class LifePtr {
 public:
  LifePtr() noexcept = default;
  LifePtr(std::nullptr_t) noexcept {}
  LifePtr(T* target) noexcept
      : held_(const_cast<std::remove_const_t<T>*>(target)),
        target_(target),
        life_(target ? held_.raw()->lifeNumber() : 0) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  LifePtr(const Ptr<U>& target) noexcept : LifePtr(static_cast<T*>(target.raw())) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  LifePtr(const LifePtr<U>& other) noexcept : held_(other.held_), target_(other.target_), life_(other.life_) {}

  explicit operator bool() const noexcept { return held_ && held_.raw()->lifeNumber() == life_; }
  /// The object, or nullptr when this is none.
  T* get() const noexcept { return *this ? target_ : nullptr; }
  operator T*() const noexcept { return get(); }
  Ptr<T> lock() const noexcept { return get(); }
  T* operator->() const {
    if (!*this) [[unlikely]]
      throwNullReference(typeid(T*).name());
    return target_;
  }
  T& operator*() const { return *operator->(); }

  /// The object and the life that this means, also when it has ended.
  Object* identity() const noexcept { return held_.identity(); }
  uint32_t lifeNumber() const noexcept { return life_; }

 private:
  template <class U>
  friend class LifePtr;
  Ptr<Object> held_;
  T* target_ = nullptr;
  uint32_t life_ = 0;
};

template <class T>
bool operator==(const LifePtr<T>& a, std::nullptr_t) noexcept {
  return !a;
}
template <class T, class U>
bool operator==(const LifePtr<T>& a, const LifePtr<U>& b) noexcept {
  return a.identity() == b.identity() && a.lifeNumber() == b.lifeNumber();
}
template <class T, class U>
bool operator==(const LifePtr<T>& a, U* b) noexcept {
  return a.get() == b;
}
template <class T, class U>
bool operator==(const LifePtr<T>& a, const Ptr<U>& b) noexcept {
  return a.get() == b.get();
}

}  // namespace engine

/// As a key a reference stands for its address: an entry stays removable after its object has gone.
template <class T>
struct std::hash<engine::Ptr<T>> {
  size_t operator()(const engine::Ptr<T>& key) const noexcept { return std::hash<const void*>()(key.identity()); }
};
template <class T>
struct std::equal_to<engine::Ptr<T>> {
  bool operator()(const engine::Ptr<T>& a, const engine::Ptr<T>& b) const noexcept {
    return a.identity() == b.identity();
  }
};
template <class T>
struct std::hash<engine::LifePtr<T>> {
  size_t operator()(const engine::LifePtr<T>& key) const noexcept {
    return std::hash<const void*>()(key.identity()) + key.lifeNumber();
  }
};
