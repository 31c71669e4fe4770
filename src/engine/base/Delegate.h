#pragma once
#include <cstring>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {

template <class Signature>
class Delegate;

namespace detail {
template <class F>
constexpr bool isDelegate = false;
template <class Signature>
constexpr bool isDelegate<Delegate<Signature>> = true;

/// A lambda that is only called while an object's life lasts.
template <class F>
struct WhileAlive {
  template <class... A, class R = std::invoke_result_t<F&, A...>>
  R operator()(A&&... args) {
    return owner ? function(std::forward<A>(args)...) : R();
  }
  LifePtr<Object> owner;
  F function;
};
template <class F>
constexpr bool isWhileAlive = false;
template <class F>
constexpr bool isWhileAlive<WhileAlive<F>> = true;
}  // namespace detail

/// Something to call, or a list of such things, that can be compared and taken apart again.
///
///   bind(target, &Class::method)    equal when target and method are equal; holds the target
///   weakly(target, &Class::method)  the same, but does nothing once the target is gone or its pool has it back
///   weakly(target, lambda)          a lambda that ends with the target in the same way
///   a lambda or function object     equal to its own copies only
///   a plain function                equal when it is the same function
///   a delegate whose parameters     equal when the delegates are
///   differ but fit
///
/// `+` appends, `-` removes the last equal entry. A call walks the list as it was when the call began; of several
/// results the last counts. Calling an empty delegate throws NullReference.
template <class R, class... A>
class Delegate<R(A...)> {
 public:
  /// One thing to call. Never changed after it was made, so copies of a delegate share it.
  class Entry : public Object {
   public:
    virtual R call(A... args) const = 0;
    virtual bool equals(const Entry& other) const { return this == &other; }
    /// The same for equal entries.
    virtual size_t hash() const { return std::hash<const void*>()(target() ? static_cast<void*>(target()) : this); }
    virtual Object* target() const { return nullptr; }
    virtual const std::vector<Ptr<Entry>>* list() const { return nullptr; }
  };

  Delegate() noexcept = default;
  Delegate(std::nullptr_t) noexcept {}
  explicit Delegate(Ptr<Entry> entry) noexcept : entry_(std::move(entry)) {}
  template <class F, class = std::enable_if_t<!std::is_same_v<std::decay_t<F>, Delegate>>,
            class Result = decltype(std::declval<std::decay_t<F>&>()(std::declval<A>()...)),
            class = std::enable_if_t<std::is_void_v<R> || std::is_convertible_v<Result, R>>>
  Delegate(F&& function) {
    if constexpr (detail::isDelegate<std::decay_t<F>>) {
      if (!function) return;
    }
    entry_ = Ptr<Entry>(new Function<std::decay_t<F>>(std::forward<F>(function)));
  }

  R operator()(A... args) const {
    const Ptr<Entry> held = entry_;
    if (!held.raw()) throwNullReference(typeid(Delegate).name());
    return held.raw()->call(std::forward<A>(args)...);
  }

  explicit operator bool() const noexcept { return entry_.raw(); }
  friend bool operator==(const Delegate& a, std::nullptr_t) noexcept { return !a; }
  friend bool operator==(const Delegate& a, const Delegate& b) {
    if (a.entry_.raw() == b.entry_.raw()) return true;
    if (a.count() != b.count()) return false;
    if (a.count() == 1) return a.entry_.raw()->equals(*b.entry_.raw());
    const auto left = a.entries(), right = b.entries();
    for (size_t i = 0; i < left.size(); ++i) {
      if (!left[i].raw()->equals(*right[i].raw())) return false;
    }
    return true;
  }

  Delegate operator+(const Delegate& other) const {
    std::vector<Ptr<Entry>> joined = entries();
    for (const Ptr<Entry>& entry : other.entries()) joined.push_back(entry);
    return of(std::move(joined));
  }
  Delegate operator-(const Delegate& other) const {
    std::vector<Ptr<Entry>> left = entries();
    for (const Ptr<Entry>& entry : other.entries()) {
      for (size_t i = left.size(); i-- > 0;) {
        if (!left[i].raw()->equals(*entry.raw())) continue;
        left.erase(left.begin() + i);
        break;
      }
    }
    return of(std::move(left));
  }
  Delegate& operator+=(const Delegate& other) { return *this = *this + other; }
  Delegate& operator-=(const Delegate& other) { return *this = *this - other; }

  /// How many things a call reaches.
  int count() const noexcept {
    if (!entry_.raw()) return 0;
    const auto* list = entry_.raw()->list();
    return list ? static_cast<int>(list->size()) : 1;
  }
  /// The object that the last entry is bound to, also when it is gone; none for functions.
  Object* target() const noexcept { return entry_.raw() ? entry_.raw()->target() : nullptr; }
  size_t hash() const { return entry_.raw() ? entry_.raw()->hash() : 0; }
  /// This delegate without the entries that are bound to the target.
  Delegate withoutTarget(const Object* target) const {
    std::vector<Ptr<Entry>> left = entries();
    std::erase_if(left, [&](const Ptr<Entry>& entry) { return entry.raw()->target() == target; });
    return of(std::move(left));
  }
  /// Each entry as a delegate of its own, in the order of the calls.
  std::vector<Delegate> split() const {
    std::vector<Delegate> result;
    for (const Ptr<Entry>& entry : entries()) result.push_back(Delegate(entry));
    return result;
  }

 private:
  template <class F>
  class Function : public Entry {
   public:
    template <class G>
    explicit Function(G&& function) : function_(std::forward<G>(function)) {}
    R call(A... args) const override {
      if constexpr (std::is_void_v<R>) {
        function_(std::forward<A>(args)...);
      } else {
        return function_(std::forward<A>(args)...);
      }
    }
    bool equals(const Entry& other) const override {
      if constexpr (std::is_pointer_v<F> || detail::isDelegate<F>) {
        const auto* same = dynamic_cast<const Function*>(&other);
        return same && same->function_ == function_;
      } else {
        return this == &other;
      }
    }
    size_t hash() const override {
      if constexpr (std::is_pointer_v<F>) return std::hash<F>()(function_);
      if constexpr (detail::isDelegate<F>) return function_.hash();
      return Entry::hash();
    }
    Object* target() const override {
      if constexpr (detail::isDelegate<F>) return function_.target();
      if constexpr (detail::isWhileAlive<F>) return function_.owner.identity();
      return nullptr;
    }

   private:
    mutable F function_;
  };

  class Several : public Entry {
   public:
    explicit Several(std::vector<Ptr<Entry>> entries) : entries_(std::move(entries)) {}
    R call(A... args) const override {
      for (size_t i = 0; i + 1 < entries_.size(); ++i) entries_[i].raw()->call(args...);
      return entries_.back().raw()->call(std::forward<A>(args)...);
    }
    size_t hash() const override { return entries_.back().raw()->hash(); }
    Object* target() const override { return entries_.back().raw()->target(); }
    const std::vector<Ptr<Entry>>* list() const override { return &entries_; }

   private:
    std::vector<Ptr<Entry>> entries_;
  };

  std::vector<Ptr<Entry>> entries() const {
    if (!entry_.raw()) return {};
    const auto* list = entry_.raw()->list();
    return list ? *list : std::vector<Ptr<Entry>>{entry_};
  }
  static Delegate of(std::vector<Ptr<Entry>> entries) {
    if (entries.empty()) return {};
    if (entries.size() == 1) return Delegate(std::move(entries.front()));
    return Delegate(Ptr<Entry>(new Several(std::move(entries))));
  }

  Ptr<Entry> entry_;
};

namespace detail {

/// Which method of which object, whatever class it was named through: the address of the part of the object that the
/// method sees, and its code or its place in the table of virtual functions.
struct MethodKey {
  template <class C, class Method>
  MethodKey(C* self, Method method) {
    // The two words of a pointer to a method on every platform that we build for.
    uintptr_t words[2];
    static_assert(sizeof words == sizeof method);
    std::memcpy(words, &method, sizeof words);
    code = words[0];
    part = reinterpret_cast<uintptr_t>(self) + words[1];
  }
  bool operator==(const MethodKey&) const = default;
  uintptr_t part, code;
};

enum class Hold { Always, ForThisLife };

template <class R, class... A>
class Bound : public Delegate<R(A...)>::Entry {
 public:
  Bound(Object* target, MethodKey key, Hold hold) : target_(target), key_(key), hold_(hold) {}

  /// What a former life has left behind is not what the present one binds.
  bool equals(const typename Delegate<R(A...)>::Entry& other) const override {
    const auto* same = dynamic_cast<const Bound*>(&other);
    return same && same->key_ == key_ && same->life() == life();
  }
  Object* target() const override { return target_.identity(); }

 protected:
  bool hasEnded() const { return hold_ == Hold::ForThisLife && !target_; }

 private:
  uint32_t life() const { return hold_ == Hold::ForThisLife ? target_.lifeNumber() : target()->lifeNumber(); }

  LifePtr<Object> target_;
  MethodKey key_;
  Hold hold_;
};

template <class Method, class C, class R, class... A>
class BoundMethod : public Bound<R, A...> {
 public:
  BoundMethod(Object* target, C* self, Method method, Hold hold)
      : Bound<R, A...>(target, MethodKey(self, method), hold), self_(self), method_(method) {}

  R call(A... args) const override {
    if constexpr (!std::is_reference_v<R>) {
      if (this->hasEnded()) return R();
    }
    return (self_->*method_)(std::forward<A>(args)...);
  }

 private:
  C* self_;
  Method method_;
};

template <class C, class R, class... A, class T, class Method>
Delegate<R(A...)> bindMethod(T* target, Method method, Hold hold) {
  if (!target) throwNullReference(typeid(T).name());
  auto* self = const_cast<std::remove_const_t<T>*>(target);
  return Delegate<R(A...)>(
      Ptr<typename Delegate<R(A...)>::Entry>(new BoundMethod<Method, C, R, A...>(self, self, method, hold)));
}

}  // namespace detail

template <class T, class C, class R, class... A>
Delegate<R(A...)> bind(T* target, R (C::*method)(A...)) {
  return detail::bindMethod<C, R, A...>(target, method, detail::Hold::Always);
}
template <class T, class C, class R, class... A>
Delegate<R(A...)> bind(T* target, R (C::*method)(A...) const) {
  return detail::bindMethod<C, R, A...>(target, method, detail::Hold::Always);
}
template <class T, class Method>
auto bind(const Ptr<T>& target, Method method) {
  return engine::bind(target.raw(), method);
}
template <class T, class C, class R, class... A>
Delegate<R(A...)> weakly(T* target, R (C::*method)(A...)) {
  return detail::bindMethod<C, R, A...>(target, method, detail::Hold::ForThisLife);
}
template <class T, class C, class R, class... A>
Delegate<R(A...)> weakly(T* target, R (C::*method)(A...) const) {
  return detail::bindMethod<C, R, A...>(target, method, detail::Hold::ForThisLife);
}
template <class F, class = std::enable_if_t<std::is_class_v<F>>>
detail::WhileAlive<F> weakly(const Object* target, F function) {
  return {const_cast<Object*>(target), std::move(function)};
}
template <class T, class Method>
auto weakly(const Ptr<T>& target, Method method) {
  return engine::weakly(target.raw(), std::move(method));
}

}  // namespace engine

template <class Signature>
struct std::hash<engine::Delegate<Signature>> {
  size_t operator()(const engine::Delegate<Signature>& delegate) const { return delegate.hash(); }
};
