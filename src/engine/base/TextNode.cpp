/*
 * Reads the content of a parsed text node as a Value and writes it into registered fields. An
 * unquoted scalar gets its kind from its looks; assignTo offers that reading to the setter first
 * and the plain text second. What does not fit ends in `fail`, which puts file and line before the
 * cause.
 */
#include "engine/base/TextNode.h"

#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/base/TypeRegistry.h"

namespace engine {

const TextNode* TextNode::find(std::string_view member) const noexcept {
  for (const Member& one : members) {
    if (one.name == member) return &one.node;
  }
  return nullptr;
}

const TextNode& TextNode::at(std::string_view member) const {
  if (const TextNode* found = find(member)) return *found;
  fail(concat("\"", member, "\" is missing"));
}

Value TextNode::value(bool asText) const {
  switch (kind) {
    case Kind::None:
      return {};
    case Kind::List: {
      const auto list = make<ValueList>();
      for (const TextNode& item : items) list->items.add(item.value(asText));
      return list;
    }
    case Kind::Map:
      fail("a value is wanted here, not a group of members");
    case Kind::Scalar:
      break;
  }
  // With asText set the looks no longer count, and value passes the flag on to the items of a
  // list.
  if (quoted || asText) return text;
  if (text == "true" || text == "false") return text == "true";
  int64_t integer;
  // Whole numbers are tried first, so 12 is an integer and 12.5 a number. Digits too large for
  // int64_t fall through to double.
  if (parseNumber(text, integer)) return integer;
  double number;
  if (parseNumber(text, number)) return number;
  return text;
}

void TextNode::assignTo(Object& target, const FieldInfo& field) const {
  if (!field.set) fail(concat("\"", field.name, "\" cannot be set"));
  const Value natural = value();
  // Comes before the setter, so a number outside the enumeration leaves the field untouched.
  checkMember(natural, *field.type->type);
  try {
    field.set(target, natural);
  } catch (const InvalidCast&) {
    try {
      // A name like 1001 or true is a text where a text is asked for.
      field.set(target, value(true));
    } catch (const InvalidCast&) {
      fail(concat(isScalar() ? "\"" + text + "\"" : "this", " does not fit \"", field.name, "\""));
    }
  }
  if (natural.kind() != Value::Kind::Number) return;
  // Reading the field back shows whether a fraction was lost: 2.5 stored as 2 fails, 2.0 stored as
  // 2 passes. The field has already changed when this fails.
  const Value stored = field.get(target);
  if (stored.kind() == Value::Kind::Integer && stored.number() != natural.number())
    fail(concat("\"", field.name, "\" takes whole numbers"));
}

void TextNode::checkMember(const Value& number, const std::type_info& enumeration) const {
  const TypeInfo* info = number.isNumber() ? TypeRegistry::find(enumeration) : nullptr;
  // Values that are not numbers, and types that are unregistered or no enumeration, pass
  // unchecked.
  if (!info || !info->isEnumeration()) return;
  for (const auto& [name, member] : info->constants()) {
    if (member == number) return;
  }
  fail(concat(text, " is no member of ", info->shortName()));
}

std::string TextNode::place() const { return concat(file ? *file : std::string(), ":", line); }

void TextNode::fail(std::string_view why) const { throw FormatError(concat(place(), ": ", why)); }

void TextNode::failType(const char* typeName) const {
  fail(concat(isScalar() ? "\"" + text + "\"" : "this", " is not of type ", readableName(typeName)));
}

}  // namespace engine
