/*
 * Turns records into Json and readable text back into records, both led by the field table of the
 * record type. Embedded records make both ways recursive: toJson and jsonOf call each other, and
 * so do fromText and valueOf. A member that toJson leaves out keeps the value of a new record when
 * the text is read back.
 */
#include "records/RecordText.h"

#include <cstdlib>

namespace brelm {
namespace {

using Kind = RecordField::Kind;
using Rule = RecordField::Rule;

// The value's own kind picks the branch; the field's kind matters only for Number, to tell Float
// from Double.
Json jsonOf(const Value& value, Kind kind) {
  switch (value.kind()) {
    case Value::Kind::Bool:
      return value.boolean();
    case Value::Kind::Integer:
      return value.integer();
    case Value::Kind::Number:
      // A float has fewer digits than the double that it travels as.
      return kind == Kind::Float ? std::strtod(numberText(static_cast<float>(value.number())).c_str(), nullptr)
                                 : value.number();
    case Value::Kind::Text:
      return value.text();
    case Value::Kind::Object:
      return toJson(*as<Record>(value.object()));
    case Value::Kind::None:
      break;
  }
  return nullptr;
}

// With an initial of 5, a stored 5 is left out and a stored 0 is written. Records and Bytes are
// never initial, so they are written whenever the value is not none.
bool isInitial(const RecordField& field, const Value& value) {
  if (field.kind == Kind::Bool) return !value.boolean();
  if (field.kind == Kind::Text) return value.text().empty();
  return field.kind != Kind::Record && field.kind != Kind::Bytes && value.number() == field.initial;
}

Value valueOf(const RecordField& field, const TextNode& text) {
  switch (field.kind) {
    case Kind::Int32:
      return text.as<int32_t>();
    case Kind::Int64:
      return text.as<int64_t>();
    case Kind::UInt32:
      return text.as<uint32_t>();
    case Kind::Bool:
      return text.as<bool>();
    case Kind::Float:
    case Kind::Double:
      return text.as<double>();
    case Kind::Text:
    case Kind::Bytes:
      return text.as<std::string>();
    case Kind::Record:
      break;
  }
  return fromText(*field.record, text);
}

}  // namespace

Json toJson(const Record& record) {
  Json json = Json::object();
  for (const RecordField& field : record.recordClass().fields()) {
    const Value value = field.get(record);
    if (field.isRepeated()) {
      Json list = Json::list();
      // Items are written even when they equal the initial value, since leaving one out would
      // shift those behind it.
      for (const Value& item : as<ValueList>(value.object())->items) list.add(jsonOf(item, field.kind));
      if (list.count() > 0) json.set(field.name, std::move(list));
    } else if (!value.isNone() && (field.rule == Rule::Required || !isInitial(field, value))) {
      json.set(field.name, jsonOf(value, field.kind));
    }
  }
  return json;
}

Ptr<Record> fromText(const RecordClass& type, const TextNode& text) {
  if (!text.isMap()) text.fail(concat("the members of a ", type.name(), " are wanted here"));
  const Ptr<Record> record = type.create();
  for (const auto& [name, member] : text.members) {
    const RecordField* field = type.field(name);
    if (!field) member.fail(concat(type.name(), " has no member \"", name, "\""));
    if (!field->isRepeated()) {
      field->put(*record, valueOf(*field, member));
    } else {
      // A single value is not taken as a list of one.
      if (!member.isList()) member.fail(concat("\"", name, "\" is a list"));
      // Here put appends, so the items keep the order of the text.
      for (const TextNode& item : member.items) field->put(*record, valueOf(*field, item));
    }
  }
  return record;
}

}  // namespace brelm
