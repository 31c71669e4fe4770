/*
 * Reads, holds and writes JSON values, with the nlohmann library doing the text work. For parse,
 * the library's event parser calls Reader, which builds the Json tree directly; write copies the
 * tree into the library's own type and dumps that. A value is a variant whose index doubles as its
 * kind, and lists and objects lie behind Held, a pointer that copies its content. Typed access
 * goes through get, which throws on another kind.
 */
#include "engine/data/Json.h"

#include <nlohmann/json.hpp>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

/// Deeper texts come from nobody who means well.
constexpr size_t kDeepest = 256;

using Library = nlohmann::ordered_json;

/// Builds the tree while the library reads.
class Reader : public nlohmann::json_sax<Library> {
 public:
  bool null() override { return add(nullptr); }
  bool boolean(bool value) override { return add(value); }
  bool number_integer(int64_t value) override { return add(value); }
  // Up to 9223372036854775807 the constructor of Json makes this an Integer, beyond that a Number.
  bool number_unsigned(uint64_t value) override { return add(value); }
  bool number_float(double value, const std::string&) override { return add(value); }
  bool string(std::string& value) override { return add(std::move(value)); }
  bool binary(Library::binary_t&) override { return false; }
  bool start_object(size_t) override { return open(Json::object()); }
  bool start_array(size_t) override { return open(Json::list()); }
  bool end_object() override { return close(); }
  bool end_array() override { return close(); }
  bool key(std::string& key) override {
    key_ = std::move(key);
    return true;
  }
  bool parse_error(size_t, const std::string&, const Library::exception& error) override {
    // "[json.exception.parse_error.101] parse error at line 1, column 7: cause; last read: '...'": the name is the
    // library's own affair, and what was read last may be a secret.
    const std::string whole = error.what();
    const size_t place = whole.find("line ");
    problem_ = place == std::string::npos ? whole : whole.substr(place, whole.find("; last read: ") - place);
    return false;
  }

  Json root;
  const std::string& problem() const { return problem_; }

 private:
  // Puts a value where reading stands: at the root, under key_ in an open object, or at the end of
  // an open list. One key_ is enough for all levels, because a nested object is placed under its
  // key before its own keys arrive. A repeated key replaces the earlier value.
  Json& place(Json value) {
    if (open_.empty()) return root = std::move(value);
    Json& parent = *open_.back();
    if (parent.isObject()) return parent.members()[key_] = std::move(value);
    parent.items().push_back(std::move(value));
    return parent.items().back();
  }
  bool add(Json value) {
    place(std::move(value));
    return true;
  }
  bool open(Json value) {
    // The 257th open level is refused, which also bounds the recursion of toLibrary for parsed
    // trees. Returning false stops the library without a call of parse_error, so the problem is
    // set here.
    if (open_.size() == kDeepest) {
      problem_ = concat("more than ", kDeepest, " levels deep");
      return false;
    }
    open_.push_back(&place(std::move(value)));
    return true;
  }
  bool close() {
    open_.pop_back();
    return true;
  }

  // The containers not yet closed, outermost first. The pointers hold because values are added to
  // the innermost one alone, so no outer list moves its items meanwhile.
  std::vector<Json*> open_;
  std::string key_, problem_;
};

Library toLibrary(const Json& value) {
  switch (value.kind()) {
    case Json::Kind::Null:
      return nullptr;
    case Json::Kind::Bool:
      return value.boolean();
    case Json::Kind::Integer:
      return value.integer();
    case Json::Kind::Number:
      // The library dumps a NaN or an infinity as null, since JSON has no form for them.
      return value.number();
    case Json::Kind::Text:
      return value.text();
    case Json::Kind::List: {
      Library list = Library::array();
      for (const Json& item : value.items()) list.push_back(toLibrary(item));
      return list;
    }
    case Json::Kind::Object: {
      Library object = Library::object();
      // Straight into the list behind: the library's own way would compare each key with all before it.
      auto& members = object.get_ref<Library::object_t&>();
      for (const auto& [key, member] : value.members()) members.push_back({key, toLibrary(member)});
      return object;
    }
  }
  return nullptr;
}

}  // namespace

template <class T>
Json::Held<T>::Held() : content_(new T) {}
// A deep copy. The other must not have been moved from, as its pointer would be null; the move
// constructor of Json keeps to that by leaving a null value behind, not an emptied Held.
template <class T>
Json::Held<T>::Held(const Held& other) : content_(new T(*other.content_)) {}
template <class T>
Json::Held<T>::~Held() {
  delete content_;
}
// The header cannot define these members where Json is still incomplete; these two lines make them
// available to other files that copy or destroy a Json.
template class Json::Held<Json::Items>;
template class Json::Held<Json::Members>;

Json Json::list(std::initializer_list<Json> items) {
  Json result;
  result.content_.emplace<Held<Items>>();
  for (const Json& item : items) result.add(item);
  return result;
}

Json Json::object(std::initializer_list<std::pair<const char*, Json>> members) {
  Json result;
  result.content_.emplace<Held<Members>>();
  for (const auto& [key, value] : members) result.set(key, value);
  return result;
}

Json Json::parse(std::string_view text, std::string_view name) {
  Reader reader;
  if (!Library::sax_parse(text.begin(), text.end(), &reader)) {
    throw FormatError(concat(name, name.empty() ? "" : ": ", reader.problem()));
  }
  // A member is not moved by itself on return; without std::move the whole tree would be copied.
  return std::move(reader.root);
}

std::string Json::write(int indent) const {
  // Characters beyond ASCII stay as they are, and bytes that are no UTF-8 become U+FFFD instead of
  // raising an exception.
  return toLibrary(*this).dump(indent, ' ', false, Library::error_handler_t::replace);
}

template <class T>
const T& Json::get(const char* wanted) const {
  // The order must be that of Kind and of the variant, whose index picks the name: integer() on a
  // text says "the JSON value is no integer but text".
  static constexpr const char* kNames[] = {"null", "bool", "integer", "number", "text", "list", "object"};
  if (const T* found = std::get_if<T>(&content_)) return *found;
  throw InvalidCast(concat("the JSON value is no ", wanted, " but ", kNames[content_.index()]));
}

bool Json::boolean() const { return get<bool>("bool"); }
int64_t Json::integer() const { return get<int64_t>("integer"); }
const std::string& Json::text() const { return get<std::string>("text"); }
// Above 2^53 an Integer may be rounded here: 9007199254740993 comes out as 9007199254740992.
double Json::number() const { return kind() == Kind::Integer ? static_cast<double>(integer()) : get<double>("number"); }
const Json::Items& Json::items() const { return *get<Held<Items>>("list"); }
Json::Items& Json::items() { return *get<Held<Items>>("list"); }
const Json::Members& Json::members() const { return *get<Held<Members>>("object"); }
Json::Members& Json::members() { return *get<Held<Members>>("object"); }

std::string Json::plainText() const {
  switch (kind()) {
    case Kind::Null:
      return {};
    case Kind::Bool:
      return concat(boolean());
    case Kind::Integer:
      return numberText(integer());
    case Kind::Number:
      return numberText(number());
    case Kind::Text:
      return text();
    default:
      return write();
  }
}

const Json* Json::find(std::string_view key) const { return isObject() ? members().get(std::string(key)) : nullptr; }

// Unlike find, this throws InvalidCast when the value is no object.
const Json& Json::operator[](std::string_view key) const {
  if (const Json* found = members().get(std::string(key))) return *found;
  throw KeyMissing(concat("the JSON object has no member \"", key, "\""));
}

// The kind is asked first, so that items and members have no reason to throw inside noexcept.
int Json::count() const noexcept { return isList() ? items().count() : isObject() ? members().count() : 0; }

Json& Json::set(std::string_view key, Json value) {
  if (isNull()) content_.emplace<Held<Members>>();
  members()[std::string(key)] = std::move(value);
  return *this;
}

// The value arrives as an object of its own, so an item of this very list can be added even if the
// list must move its items to grow. Kinds other than null and list throw InvalidCast.
Json& Json::add(Json value) {
  if (isNull()) content_.emplace<Held<Items>>();
  items().push_back(std::move(value));
  return *this;
}

}  // namespace engine
