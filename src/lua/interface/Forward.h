#pragma once
#include "engine/base/TypeRegistry.h"
#include "lua/interface/WrapSys.h"

namespace brelm {

/// What a family of the interface registers its functions with.
using WrapBuilder = TypeBuilder<WrapSys>;

namespace detail {
template <class Service, auto method, class Signature = decltype(method)>
struct Forward;
template <class Service, auto method, class C, class R, class... A>
struct Forward<Service, method, R (C::*)(A...)> {
  static R call(A... arguments) {
    C& service = *Service::Instance();
    return (service.*method)(arguments...);
  }
};
template <class Service, auto method, class C, class R, class... A>
struct Forward<Service, method, R (C::*)(A...) const> : Forward<Service, method, R (C::*)(A...)> {};

template <class Method>
struct ClassOf;
template <class C, class Signature>
struct ClassOf<Signature C::*> {
  using Type = C;
};
}  // namespace detail

/// A method of a service as a plain function, for the many that scripts call just as it is:
///
///   wrapSys.function("SetCombineSkillRage", forwarded<&CombineSkillMgr::SetCombineSkillRage>);
///
/// The service is named as well where it has the method from a base.
template <auto method, class Service = typename detail::ClassOf<decltype(method)>::Type>
inline constexpr auto forwarded = &detail::Forward<Service, method>::call;

/// For what a function cannot do without: none is an error in the calling script.
template <class T>
T& required(T* object) {
  if (!object) throwNullReference(typeid(T).name());
  return *object;
}

/// The entries of a script's list in the form {count = n, data = {...}}.
template <class T, class Table>
List<T> countedData(const Ptr<Table>& table) {
  List<T> entries;
  const auto data = table ? table->findTable("data") : nullptr;
  for (int i = 1, count = data ? table->template get<int>("count", 0) : 0; i <= count; ++i)
    entries.add(data->template get<T>(i));
  return entries;
}

}  // namespace brelm
