#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>

#include "engine/base/Containers.h"

namespace engine {

/// A value of a JSON text. It is copied like any other value, keeps its members in their order, and tells whole
/// numbers from others.
class Json {
 public:
  enum class Kind { Null, Bool, Integer, Number, Text, List, Object };
  using Items = List<Json>;
  using Members = OrderedMap<std::string, Json>;

  Json() noexcept = default;
  Json(std::nullptr_t) noexcept {}
  Json(bool value) : content_(value) {}
  template <class T, std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>, int> = 0>
  Json(T value) {
    // Only what no signed integer can hold loses its exactness.
    if (std::in_range<int64_t>(value)) {
      content_ = static_cast<int64_t>(value);
    } else {
      content_ = static_cast<double>(value);
    }
  }
  Json(double value) : content_(value) {}
  Json(std::string value) : content_(std::move(value)) {}
  Json(std::string_view value) : content_(std::string(value)) {}
  Json(const char* value) : content_(std::string(value)) {}
  static Json list(std::initializer_list<Json> items = {});
  static Json object(std::initializer_list<std::pair<const char*, Json>> members = {});

  Json(const Json&) = default;
  Json(Json&& other) noexcept : content_(std::exchange(other.content_, {})) {}
  Json& operator=(Json other) noexcept {
    content_.swap(other.content_);
    return *this;
  }

  /// Throws FormatError with line, column and cause; `name` says in front what was being read.
  static Json parse(std::string_view text, std::string_view name = {});
  /// Compact, or with one member to a line and that many blanks for each level.
  std::string write(int indent = -1) const;

  Kind kind() const noexcept { return static_cast<Kind>(content_.index()); }
  bool isNull() const noexcept { return kind() == Kind::Null; }
  bool isList() const noexcept { return kind() == Kind::List; }
  bool isObject() const noexcept { return kind() == Kind::Object; }

  /// The content as exactly this kind; throws InvalidCast otherwise.
  bool boolean() const;
  int64_t integer() const;
  const std::string& text() const;
  /// Any number.
  double number() const;
  const Items& items() const;
  Items& items();
  const Members& members() const;
  Members& members();

  /// Whatever it is, as people write it: the characters of a text, the digits of a number, True or False, nothing for
  /// null; a list or an object as compact JSON.
  std::string plainText() const;

  /// False also for anything that is no object.
  bool has(std::string_view key) const { return find(key); }
  /// The member, or nullptr when there is none or this is no object.
  const Json* find(std::string_view key) const;
  /// Throws KeyMissing when there is no such member.
  const Json& operator[](std::string_view key) const;
  const Json& operator[](int64_t index) const { return items()[index]; }
  /// Items of a list or members of an object; 0 for anything else.
  int count() const noexcept;

  /// Adds or replaces a member. Null becomes an object.
  Json& set(std::string_view key, Json value);
  /// Adds an item. Null becomes a list.
  Json& add(Json value);

 private:
  /// What cannot lie inside its own type lies behind a pointer, and is copied with its owner all the same.
  template <class T>
  class Held {
   public:
    Held();
    Held(const Held& other);
    Held(Held&& other) noexcept : content_(std::exchange(other.content_, nullptr)) {}
    Held& operator=(Held other) noexcept {
      std::swap(content_, other.content_);
      return *this;
    }
    ~Held();
    T& operator*() const { return *content_; }

   private:
    T* content_;
  };
  template <class T>
  const T& get(const char* wanted) const;

  std::variant<std::monostate, bool, int64_t, double, std::string, Held<Items>, Held<Members>> content_;
};

}  // namespace engine
