/*
 * Turns names into calls and field accesses by way of the TypeRegistry. A call on an object goes
 * by the object's actual class, while a call or access by class name looks the class up first.
 * Names that lead nowhere end in KeyMissing.
 */
#include "core/systems/ByName.h"

namespace brelm {
namespace {

const TypeInfo& classOf(const std::string& name) {
  const TypeInfo* type = TypeRegistry::find(name);
  if (!type) throw KeyMissing("there is no class " + name);
  return *type;
}

[[noreturn]] void throwNoField(const TypeInfo& type, const std::string& field) {
  throw KeyMissing(concat(type.name(), " has no field ", field));
}

// An object is asked for its instance fields only; a static field of the same name is not a
// fallback, and the lookup ends in throwNoField.
Value read(const TypeInfo& type, const std::string& name, const Ptr<Object>& object) {
  if (object) {
    if (const FieldInfo* field = type.field(name)) return field->get(*object);
  } else if (const StaticFieldInfo* field = type.staticFields().get(name)) {
    return field->get();
  }
  throwNoField(type, name);
}

}  // namespace

Value ByName::Call(const std::string& method, const Ptr<Object>& object, const List<Value>& arguments) {
  // The object must not be null, as its actual class is read from it.
  const TypeInfo* type = TypeRegistry::nearest(*object);
  if (!type) throw KeyMissing("there is no class " + readableName(typeid(*object).name()));
  return type->call(object.get(), method, arguments);
}

Value ByName::Call(const std::string& method, const std::string& className, const List<Value>& arguments) {
  const TypeInfo& type = classOf(className);
  const StaticFieldInfo* instance = type.staticFields().get("Instance");
  // Without an `Instance` the target stays empty, and the method is called with a null object.
  const Value target = instance ? instance->get() : Value();
  return type.call(target.objectOrNull(), method, arguments);
}

Value ByName::GetField(const std::string& className, const std::string& field, const Ptr<Object>& object) {
  return read(classOf(className), field, object);
}

Value ByName::GetBaseProperty(const std::string& className, const std::string& property, const Ptr<Object>& object) {
  const TypeInfo& type = classOf(className);
  if (!type.base()) throw KeyMissing(concat("the class ", className, " has no base"));
  return read(*type.base(), property, object);
}

void ByName::SetField(const std::string& className, const std::string& field, const Ptr<Object>& object,
                      const Value& value) {
  const TypeInfo& type = classOf(className);
  const FieldInfo* own = object ? type.field(field) : nullptr;
  const StaticFieldInfo* shared = object ? nullptr : type.staticFields().get(field);
  // A field registered without a setter is treated like a missing one: the write throws
  // KeyMissing.
  if (own && own->set) return own->set(*object, value);
  if (shared && shared->set) return shared->set(value);
  throwNoField(type, field);
}

}  // namespace brelm
