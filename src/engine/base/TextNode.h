#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Value.h"

namespace engine {

struct FieldInfo;

/// One node of a readable text file: nothing, a scalar, a list or a map, with the place where it stands.
/// Whatever a reader cannot use it hands to `fail`, so that every error names file, line and cause.
class TextNode {
 public:
  enum class Kind { None, Scalar, List, Map };
  struct Member;

  Kind kind = Kind::None;
  std::string text;
  /// A quoted scalar is always a text, whatever it looks like.
  bool quoted = false;
  std::vector<TextNode> items;
  /// In the order of the file; no name comes twice.
  std::vector<Member> members;
  std::shared_ptr<const std::string> file;
  int line = 0;

  bool isNone() const noexcept { return kind == Kind::None; }
  bool isScalar() const noexcept { return kind == Kind::Scalar; }
  bool isList() const noexcept { return kind == Kind::List; }
  bool isMap() const noexcept { return kind == Kind::Map; }

  /// The member, or nullptr when there is none of that name.
  const TextNode* find(std::string_view member) const noexcept;
  /// Fails when there is no member of that name.
  const TextNode& at(std::string_view member) const;

  /// The content as a value: bool, integer, number, text or a list of values. Fails for a map.
  Value value() const { return value(false); }
  /// Sets a registered field to the content; fails when it does not fit.
  void assignTo(Object& target, const FieldInfo& field) const;
  /// The content as a T, by way of Convert<T>; fails when it is none.
  template <class T>
  T as() const;
  /// The member as a T, or the other value when there is no such member.
  template <class T>
  T get(std::string_view member, T other) const {
    const TextNode* found = find(member);
    return found ? found->as<T>() : std::move(other);
  }

  /// Fails if the type is a registered enumeration and the value a number that is none of its members.
  void checkMember(const Value& number, const std::type_info& enumeration) const;

  /// "door.prefab:12"
  std::string place() const;
  /// Throws FormatError with the place in front.
  [[noreturn]] void fail(std::string_view why) const;

 private:
  Value value(bool asText) const;
  [[noreturn]] void failType(const char* typeName) const;
};

struct TextNode::Member {
  std::string name;
  TextNode node;
};

template <class T>
T TextNode::as() const {
  if constexpr (std::is_enum_v<T>) checkMember(value(), typeid(T));
  const Value natural = value();
  if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    // Numbers that would lose something on their way are mistakes here, whatever a script may do with them.
    if (natural.kind() != Value::Kind::Integer || !std::in_range<T>(natural.integer())) failType(typeid(T).name());
  }
  if (Convert<T>::fit(natural) != Fit::No) return Convert<T>::from(natural);
  // A name like 1001 or true is a text where a text is asked for.
  if (isScalar() && Convert<T>::fit(Value(text)) != Fit::No) return Convert<T>::from(Value(text));
  failType(typeid(T).name());
}

}  // namespace engine
