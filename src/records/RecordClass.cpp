/*
 * Reads and writes record members by their field descriptions, for callers that do not know the
 * C++ type. RecordField converts between members and Value: get builds a new list, sharedList
 * wraps the owner's, and put sets a single member or appends one element to a list. RecordClass
 * finds fields by name, and types by full name through an index over kSchemaFiles.
 */
#include "records/RecordClass.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "records/FieldNumbers.h"
#include "records/Operations.h"

namespace brelm {
namespace {

using Kind = RecordField::Kind;

/// Calls the function with the C++ type of one element of the field; a record counts as none of them.
template <class F>
auto withType(Kind kind, F&& function) {
  // Relies on the number kinds standing before Text in Kind. Callers must deal with records first,
  // since those would be taken for strings.
  return kind < Kind::Text ? withNumber(kind, function) : function(std::string());
}

template <class T>
T from(const Value& value) {
  if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    // For an int32_t, 3000000000 would turn into -1294967296; the two differ, so it throws instead
    // of storing a wrong number.
    if (value.integer() != static_cast<T>(value.integer()))
      throw InvalidCast(concat(value.integer(), " is outside the range of the member"));
  }
  return Convert<T>::from(value);
}

Value listOf(const RecordField& field, const Record& owner) {
  const auto list = make<ValueList>();
  if (field.kind == Kind::Record) {
    for (Object* record : field.elements(owner)) list->items.add(Ptr<Object>(record));
  } else {
    withType(field.kind, [&](auto sample) {
      using T = decltype(sample);
      for (const auto& element : field.in<List<T>>(owner)) list->items.add(Convert<T>::to(element));
    });
  }
  return list;
}

// Looks at the owner's list on every call, so later changes show. It keeps the owner alive, but
// the field description only by reference, so that must outlive it.
class SharedRecords : public ValueCollection {
 public:
  SharedRecords(const Record& owner, const RecordField& field) : owner_(&owner), field_(field) {}
  int count() const override { return static_cast<int>(field_.elements(*owner_).size()); }
  Value at(const Value& key) const override {
    const int64_t index = key.wholeNumber();
    if (index < 0 || index >= count()) throwIndexOutOfRange(index, count());
    return Ptr<Object>(field_.elements(*owner_)[index]);
  }
  void each(const Delegate<void(const Value&, const Value&)>& visit) const override {
    // The count is read anew for each step, as the visitor may change the list.
    for (int i = 0; i < count(); ++i) visit(i, at(i));
  }

 private:
  Ptr<const Record> owner_;
  const RecordField& field_;
};

}  // namespace

Value RecordField::sharedList(const Record& owner) const {
  if (kind == Kind::Record) return make<SharedRecords>(owner, *this);
  return withType(kind, [&](auto sample) {
    using T = decltype(sample);
    return Value(make<SharedList<T>>(&owner, in<List<T>>(owner)));
  });
}

Value RecordField::get(const Record& owner) const {
  if (isRepeated()) return listOf(*this, owner);
  if (kind == Kind::Record) return Ptr<Object>(in<Object*>(owner));
  if (kind == Kind::Text || kind == Kind::Bytes) {
    const auto& text = in<MaybeText>(owner);
    const bool startsEmpty = kind == Kind::Text && rule == Rule::Optional;
    // A missing optional text reads as an empty one, while a missing byte array or required text
    // gives an empty Value.
    return text.isMissing() && !startsEmpty ? Value() : Value(text.str());
  }
  return withType(kind, [&](auto sample) {
    using T = decltype(sample);
    return Convert<T>::to(in<T>(owner));
  });
}

void RecordField::put(Record& owner, const Value& value) const {
  if (kind == Kind::Record) {
    const Ptr<Record> embedded = Convert<Ptr<Record>>::from(value);
    // The class must be exactly the field's. Null passes: it clears a single member, or is added
    // to a list as a null element.
    if (embedded.raw() && &embedded->recordClass() != record)
      throw InvalidCast(concat("wanted ", record->name(), ", found ", embedded->recordClass().name()));
    if (isRepeated()) {
      record->operations().add(&in<char>(owner), embedded.raw());
    } else {
      adopt(owner, embedded);
    }
  } else if (!isRepeated() && (kind == Kind::Text || kind == Kind::Bytes)) {
    in<MaybeText>(owner) = Convert<MaybeText>::from(value);
  } else {
    withType(kind, [&](auto sample) {
      using T = decltype(sample);
      isRepeated() ? in<List<T>>(owner).add(from<T>(value)) : void(in<T>(owner) = from<T>(value));
    });
  }
}

void RecordField::adopt(Record& owner, const Ptr<Record>& embedded) const {
  // Retained before the old record is released: if both are the same, releasing first could
  // destroy it.
  if (embedded.raw()) embedded.raw()->retain();
  if (Object* before = std::exchange(in<Object*>(owner), embedded.raw())) before->release();
}

std::string_view RecordClass::name() const noexcept {
  const std::string_view name = fullName_;
  // Without a dot, rfind gives npos, and adding 1 wraps to 0, so the whole name is returned.
  return name.substr(name.rfind('.') + 1);
}

const RecordField* RecordClass::field(std::string_view name) const noexcept {
  const auto found = std::ranges::find(fields_, name, &RecordField::name);
  return found == fields_.end() ? nullptr : &*found;
}

const RecordClass* RecordClass::find(std::string_view fullName) {
  struct Index : std::unordered_map<std::string_view, const RecordClass*> {
    Index() {
      // The keys are views of the types' own names. If a full name occurs twice, emplace keeps the
      // first type.
      for (const RecordClass* type : all()) emplace(type->fullName(), type);
    }
  };
  const auto& index = processState<Index>();
  const auto found = index.find(fullName);
  return found == index.end() ? nullptr : found->second;
}

std::vector<const RecordClass*> RecordClass::all() {
  std::vector<const RecordClass*> types;
  for (const auto* file : kSchemaFiles) types.insert(types.end(), file->begin(), file->end());
  return types;
}

}  // namespace brelm
