#include "engine/base/TypeRegistry.h"

#include <unordered_map>

#include "engine/base/ProcessState.h"

namespace engine {
namespace {

struct Types {
  std::vector<Ptr<TypeInfo>> all;
  std::unordered_map<std::type_index, TypeInfo*> byType;
  std::unordered_map<std::string, TypeInfo*> byName, byShortName;
};

}  // namespace

const Value* findConstant(std::type_index type, const std::string& name) {
  const TypeInfo* info = TypeRegistry::find(type);
  return info ? info->constants().get(name) : nullptr;
}

bool TypeInfo::isA(const TypeInfo& other) const {
  if (this == &other) return true;
  for (const TypeInfo* face : interfaces_) {
    if (face->isA(other)) return true;
  }
  return base_ && base_->isA(other);
}

Ptr<Object> TypeInfo::create() const {
  if (!create_) throw InvalidOperation(name_ + " cannot be created by name");
  return create_();
}

std::vector<const FieldInfo*> TypeInfo::fields() const {
  std::vector<const FieldInfo*> result;
  if (base_) result = base_->fields();
  for (const FieldInfo& field : fields_) result.push_back(&field);
  return result;
}

const FieldInfo* TypeInfo::field(std::string_view name) const {
  for (const TypeInfo* type = this; type; type = type->base_) {
    for (const FieldInfo& field : type->fields_) {
      if (field.name == name) return &field;
    }
  }
  return nullptr;
}

std::vector<const MethodInfo*> TypeInfo::methods(std::string_view name) const {
  std::vector<const MethodInfo*> result;
  for (const TypeInfo* type = this; type && result.empty(); type = type->base_) {
    for (const Ptr<MethodInfo>& method : type->methods_) {
      if (method->name == name) result.push_back(method.get());
    }
  }
  return result;
}

Value TypeInfo::call(Object* self, std::string_view name, std::span<const Value> arguments) const {
  const auto overloads = methods(name);
  if (overloads.empty()) throw KeyMissing(concat(name_, " has no method ", name));
  const MethodInfo* best = nullptr;
  int bestFit = -1;
  std::vector<Value> values;
  for (const MethodInfo* method : overloads) {
    const int parameters = method->parameterCount(), given = static_cast<int>(arguments.size());
    if (given > parameters || parameters - given > static_cast<int>(method->defaults.size())) continue;
    int sum = 0;
    for (int i = 0; i < given && sum >= 0; ++i) {
      const Fit fit = method->fit(i, arguments[static_cast<size_t>(i)]);
      sum = fit == Fit::No ? -1 : sum + static_cast<int>(fit);
    }
    if (sum > bestFit) {
      best = method;
      bestFit = sum;
    }
  }
  if (!best) throw InvalidArgument(concat("invalid arguments to ", name_, ".", name));
  values.assign(arguments.begin(), arguments.end());
  const size_t missing = static_cast<size_t>(best->parameterCount()) - values.size();
  values.insert(values.end(), best->defaults.end() - static_cast<std::ptrdiff_t>(missing), best->defaults.end());
  return best->invoke(self, values);
}

const TypeInfo* TypeRegistry::find(std::string_view name) {
  auto& types = processState<Types>();
  for (const auto* names : {&types.byName, &types.byShortName}) {
    const auto found = names->find(std::string(name));
    if (found != names->end()) return found->second;
  }
  return nullptr;
}

const TypeInfo* TypeRegistry::find(std::type_index type) {
  auto& types = processState<Types>();
  const auto found = types.byType.find(type);
  return found == types.byType.end() ? nullptr : found->second;
}

const TypeInfo* TypeRegistry::of(const Object& object) {
  const auto* box = dynamic_cast<const Box*>(&object);
  return find(std::type_index(box ? box->type() : typeid(object)));
}

std::vector<const TypeInfo*> TypeRegistry::all() {
  std::vector<const TypeInfo*> result;
  for (const auto& type : processState<Types>().all) result.push_back(type.get());
  return result;
}

TypeInfo& TypeRegistry::add(std::type_index type, std::string name) {
  auto& types = processState<Types>();
  if (types.byName.contains(name) || types.byType.contains(type)) {
    throw InvalidOperation("the class " + name + " is registered twice");
  }
  const Ptr<TypeInfo> info = make<TypeInfo>();
  info->name_ = name;
  info->shortName_ = name.substr(name.rfind('.') + 1);
  types.all.push_back(info);
  types.byType.emplace(type, info.get());
  types.byName.emplace(name, info.get());
  types.byShortName.emplace(info->shortName_, info.get());
  return *info;
}

}  // namespace engine
