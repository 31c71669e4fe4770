/*
 * Keeps the registered classes and answers lookups by name, by C++ type and by object. TypeBuilder
 * adds a TypeInfo through TypeRegistry::add and then fills it; lookups of fields and methods climb
 * from a class to its bases. A call by name finds the nearest MethodGroup, which picks a form by
 * how well the arguments fit. All tables lie in one Types per process state.
 */
#include "engine/base/TypeRegistry.h"

#include <unordered_map>

#include "engine/base/ProcessState.h"

namespace engine {
namespace {

struct Types {
  // Owns the classes; the maps below hold bare pointers to them.
  std::vector<Ptr<TypeInfo>> all;
  std::unordered_map<std::type_index, TypeInfo*> byType;
  std::unordered_map<std::string, TypeInfo*> byName, byShortName;
  /// Answers of `nearest`, true until another class is registered.
  std::unordered_map<std::type_index, const TypeInfo*> nearest;
};

}  // namespace

const Value* findConstant(std::type_index type, const std::string& name) {
  const TypeInfo* info = TypeRegistry::find(type);
  return info ? info->constants().get(name) : nullptr;
}

bool TypeInfo::isA(const TypeInfo& other) const {
  if (this == &other) return true;
  // Interfaces are asked recursively, and those of the bases are reached through base_ below.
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
  // The pointers lead into the vector of fields, so registering another field of that class may
  // invalidate them.
  for (const FieldInfo& field : fields_) result.push_back(&field);
  return result;
}

// Starting at the class itself lets its field hide one of the same name in a base, whereas
// `fields` lists both.
const FieldInfo* TypeInfo::field(std::string_view name) const {
  for (const TypeInfo* type = this; type; type = type->base_) {
    for (const FieldInfo& field : type->fields_) {
      if (field.name == name) return &field;
    }
  }
  return nullptr;
}

const MethodGroup* TypeInfo::method(const std::string& name) const {
  for (const TypeInfo* type = this; type; type = type->base_) {
    // The first group found hides those of the bases completely; their forms are not merged.
    if (const auto* group = type->methods_.get(name)) return group->raw();
  }
  return nullptr;
}

Value TypeInfo::call(Object* self, const std::string& name, std::span<const Value> arguments) const {
  const MethodGroup* group = method(name);
  if (!group) throw KeyMissing(concat(name_, " has no method ", name));
  return group->call(self, arguments);
}

MethodGroup::MethodGroup(std::string className, std::string name, bool isStatic)
    : className_(std::move(className)), name_(std::move(name)), isStatic_(isStatic) {}

void MethodGroup::add(Ptr<MethodInfo> form) {
  hasResult_ = hasResult_ || form->hasResult();
  forms_.push_back(std::move(form));
  // Marks the short way in `call`. A form's defaults must be in place before it is added, since
  // they are looked at just here.
  only_ = forms_.size() == 1 && forms_[0]->defaults.empty() ? forms_[0].get() : nullptr;
  onlyParameters_ = forms_[0]->parameters();
}

Value MethodGroup::callLoosely(Object* self, std::span<const Value> arguments) const {
  std::vector<Value> values(arguments.begin(), arguments.end());
  // Fills missing arguments with none and cuts off surplus ones, so that `invoke` gets its exact
  // number.
  values.resize(onlyParameters_.size());
  for (size_t i = 0; i < values.size(); ++i) {
    if (!relax(values[i], onlyParameters_[i])) refuse(concat(" Argument ", i + 1, " is ", kindName(values[i].kind())));
  }
  return only_->invoke(self, values);
}

// Rates each form by its worst argument and takes the form whose worst is best. This relies on Fit
// rising from No to Exact.
Value MethodGroup::callBest(Object* self, std::span<const Value> arguments) const {
  const MethodInfo* best = nullptr;
  Fit bestFit = Fit::No;
  for (const Ptr<MethodInfo>& form : forms_) {
    const auto parameters = form->parameters();
    // With 3 parameters and 1 default, 2 or 3 arguments pass.
    if (arguments.size() > parameters.size() || arguments.size() + form->defaults.size() < parameters.size()) continue;
    Fit worst = Fit::Exact;
    for (size_t i = 0; i < arguments.size(); ++i) worst = std::min(worst, parameters[i](arguments[i]));
    // Being strict, it keeps the earlier form on a tie, and as bestFit starts at No, a form with
    // an unfit argument never wins.
    if (worst <= bestFit) continue;
    best = form.get();
    bestFit = worst;
  }
  if (!best) refuse();
  const size_t missing = best->parameters().size() - arguments.size();
  if (missing == 0) return best->invoke(self, arguments);
  std::vector<Value> values(arguments.begin(), arguments.end());
  // Defaults belong to the last parameters, so the missing ones come from their end: with 3
  // parameters, 2 defaults and 2 arguments only the second default is added.
  values.insert(values.end(), best->defaults.end() - static_cast<std::ptrdiff_t>(missing), best->defaults.end());
  return best->invoke(self, values);
}

void MethodGroup::refuse(const std::string& reason) const {
  throw InvalidArgument(concat("invalid arguments to ", fullName(), "!", reason));
}

const TypeInfo* TypeRegistry::find(std::string_view name) {
  auto& types = processState<Types>();
  // Full names go first, so a class fully named Door wins over the short name of another.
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
  // The type of a box itself is not what gets registered, so its content's type is asked for.
  return find(std::type_index(box ? box->type() : typeid(object)));
}

const TypeInfo* TypeRegistry::nearest(const Object& object) {
  if (const TypeInfo* own = of(object)) return own;
  auto& types = processState<Types>();
  // The entry is made before the search, so an unsuccessful one is remembered too, as nullptr.
  const auto [known, isNew] = types.nearest.emplace(typeid(object), nullptr);
  if (!isNew) return known->second;
  for (const Ptr<TypeInfo>& type : types.all) {
    // A match gives way only to a class that is derived from it or implements it. If Component and
    // then Door match, Door replaces Component; in the other order Door stays. Of unrelated
    // matches the first registered stays.
    if (type->isInstance(&object) && (!known->second || type->isA(*known->second))) known->second = type.get();
  }
  return known->second;
}

std::vector<const TypeInfo*> TypeRegistry::all() {
  std::vector<const TypeInfo*> result;
  for (const auto& type : processState<Types>().all) result.push_back(type.get());
  return result;
}

TypeInfo& TypeRegistry::add(std::type_index type, std::string name) {
  auto& types = processState<Types>();
  // Checked before any table changes, so a refused class leaves nothing behind.
  if (types.byName.contains(name) || types.byType.contains(type)) {
    throw InvalidOperation("the class " + name + " is registered twice");
  }
  const Ptr<TypeInfo> info = make<TypeInfo>();
  info->name_ = name;
  // Without a dot rfind gives npos, and npos + 1 wraps to 0, which takes the whole name.
  info->shortName_ = name.substr(name.rfind('.') + 1);
  types.all.push_back(info);
  // The new class may be nearer than a remembered answer, or the first one to fit.
  types.nearest.clear();
  types.byType.emplace(type, info.get());
  types.byName.emplace(name, info.get());
  // emplace leaves an existing entry alone, which keeps a short name with the class that had it
  // first.
  types.byShortName.emplace(info->shortName_, info.get());
  return *info;
}

}  // namespace engine
