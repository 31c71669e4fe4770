#include "core/events/EventParameters.h"

#include <cxxabi.h>

#include "records/EnumerationDetails.h"
#include "schema/enums/EEventType.h"

namespace brelm {
namespace {

/// By the name alone: who posts an event may know classes that stand above.
bool isA(const std::type_info& type, std::string_view name) {
  const std::string_view mangled = type.name();
  if (mangled.ends_with(concat(name.size(), name, "E"))) return true;
  if (const auto* derived = dynamic_cast<const abi::__si_class_type_info*>(&type))
    return isA(*derived->__base_type, name);
  const auto* derived = dynamic_cast<const abi::__vmi_class_type_info*>(&type);
  const auto isBase = [&](const abi::__base_class_type_info& base) { return isA(*base.__base_type, name); };
  return derived && std::any_of(derived->__base_info, derived->__base_info + derived->__base_count, isBase);
}

bool fits(EventArg arg, std::string_view type) {
  if (type == "flag") return argFlag(arg).has_value();
  if (type == "whole") return argNumber(arg).has_value();
  if (type == "text") return argText(arg);
  if (type == "list") return !arg || argAs<ValueCollection>(arg);
  const Box* box = argAs<Box>(arg);
  if (type == "number") return box && box->isNumber() && box->content() != Box::Content::Bool;
  if (type == "object") return true;
  return box ? isA(box->type(), type) : !arg || isA(typeid(*arg.get()), type);
}

bool fitsAny(EventArg arg, std::string_view types) {
  if (types.empty()) return !arg;
  if (types.ends_with('?')) {
    if (!arg) return true;
    types.remove_suffix(1);
  }
  const auto kinds = splitText(types, "|");
  return std::ranges::any_of(kinds, [&](const std::string& type) { return fits(arg, type); });
}

std::string nameOfType(EventArg arg) {
  if (!arg) return "none";
  const Box* box = argAs<Box>(arg);
  return readableName((box ? box->type() : typeid(*arg.get())).name());
}

}  // namespace

void checkEventParameters(uint32_t event, EventArg param1, EventArg param2) {
  const auto type = static_cast<EEventType>(event);
  const std::string_view wanted = detailsOf(type);
  const size_t comma = std::min(wanted.find(", "), wanted.size());
  const std::string_view first = wanted.substr(0, comma), second = wanted.substr(std::min(comma + 2, wanted.size()));
  if (wanted.empty() || (fitsAny(param1, first) && fitsAny(param2, second))) return;
  throw InvalidArgument(
      concat("the event ", nameOf(type), " carries ", wanted, ", not ", nameOfType(param1), ", ", nameOfType(param2)));
}

}  // namespace brelm
