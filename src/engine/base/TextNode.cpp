#include "engine/base/TextNode.h"

#include "engine/base/Error.h"
#include "engine/base/Text.h"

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

Value TextNode::value() const {
  switch (kind) {
    case Kind::None:
      return {};
    case Kind::List: {
      const auto list = make<ValueList>();
      for (const TextNode& item : items) list->items.add(item.value());
      return list;
    }
    case Kind::Map:
      fail("a value is wanted here, not a group of members");
    case Kind::Scalar:
      break;
  }
  if (quoted) return text;
  if (text == "true" || text == "false") return text == "true";
  int64_t integer;
  if (parseNumber(text, integer)) return integer;
  double number;
  if (parseNumber(text, number)) return number;
  return text;
}

std::string TextNode::place() const { return concat(file ? *file : std::string(), ":", line); }

void TextNode::fail(std::string_view why) const { throw FormatError(concat(place(), ": ", why)); }

void TextNode::failType(const char* typeName) const {
  fail(concat(isScalar() ? "\"" + text + "\"" : "this", " is not of type ", readableName(typeName)));
}

}  // namespace engine
