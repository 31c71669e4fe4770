/*
 * Keeps shader values in a table sorted by property number, and gives each property name its
 * number on first use. Copies share one reference-counted table; writing goes through ownTable,
 * which makes a private one when needed. The getters go through the virtual find, so a derived
 * class can add further sources, while isSet, unset and entries look only at the own table. Lists
 * of vectors and matrices are stored as flat floats.
 */
#include "engine/render/surfaces/ShaderValues.h"

#include <algorithm>
#include <map>

#include "engine/base/Text.h"
#include "engine/render/surfaces/Texture.h"

namespace engine {
namespace {

struct PropertyNames {
  // The transparent comparison lets a string_view be looked up without building a string. Both
  // members grow together and nothing is removed, so a number stays valid.
  std::map<std::string, int, std::less<>> numbers;
  /// The name of number n at n - 1.
  std::vector<std::string> names;
};

/// No part of the state that a reset clears: constants hold these numbers.
PropertyNames& propertyNames() {
  static PropertyNames names;
  return names;
}

// _MainTex becomes _MainTex_ST. Making the id registers that name, even when it is wanted only for
// reading.
PropertyId scaleAndOffset(PropertyId texture) { return concat(texture.name(), "_ST"); }

/// One kind of value read as another.
struct ToFloat {
  float operator()(int32_t value) const { return static_cast<float>(value); }
  float operator()(float value) const { return value; }
  // A vector or colour read as one number gives its first component.
  float operator()(const Vector4& value) const { return value.x; }
  float operator()(const Ptr<Texture>&) const { return 0; }
  // A list has no single number, not even a list of one.
  float operator()(const ShaderValues::Numbers&) const { return 0; }
};

Matrix4 matrixAt(const std::vector<float>& numbers, size_t first) {
  Matrix4 matrix;
  // Row by row, as append writes it: i = 7 is row 1, column 3.
  for (int i = 0; i < 16; ++i) matrix(i / 4, i % 4) = numbers[first + i];
  return matrix;
}

void append(std::vector<float>& numbers, const Matrix4& matrix) {
  for (int i = 0; i < 16; ++i) numbers.push_back(matrix(i / 4, i % 4));
}

}  // namespace

PropertyId::PropertyId(std::string_view name) {
  auto& known = propertyNames();
  auto found = known.numbers.find(name);
  if (found == known.numbers.end()) {
    // The name goes in first, so the new size is its number: the first name gets 1, and 0 never
    // stands for a name.
    known.names.emplace_back(name);
    found = known.numbers.emplace(name, static_cast<int>(known.names.size())).first;
  }
  number_ = found->second;
}

const std::string& PropertyId::name() const {
  static const std::string kNone;
  const auto& names = propertyNames().names;
  // The reference points into the growing vector. Registering another name can move the strings,
  // so copy the text if it has to outlive that.
  return number_ > 0 && number_ <= static_cast<int>(names.size()) ? names[number_ - 1] : kNone;
}

Fit Convert<PropertyId>::fit(const Value& value) {
  return value.kind() == Value::Kind::Text ? Fit::Converted : Convert<int>::fit(value);
}
PropertyId Convert<PropertyId>::from(const Value& value) {
  return value.kind() == Value::Kind::Text ? PropertyId(Convert<std::string>::from(value))
                                           : PropertyId(Convert<int>::from(value));
}

struct ShaderValues::Table : Object {
  /// By ascending number.
  std::vector<Entry> entries;

  // Gives the first entry whose number is not smaller, which may be the end or another property:
  // with 2, 5 and 9 stored, asking for 6 lands on 9. Callers must compare the id.
  auto place(PropertyId id) {
    return std::lower_bound(entries.begin(), entries.end(), id.number(),
                            [](const Entry& entry, int number) { return entry.id.number() < number; });
  }
};

// These are defined here because Table is incomplete in the header.
ShaderValues::ShaderValues() = default;
ShaderValues::~ShaderValues() = default;
ShaderValues::ShaderValues(const ShaderValues&) = default;
ShaderValues& ShaderValues::operator=(const ShaderValues&) = default;

void ShaderValues::set(PropertyId id, Content content) {
  // Comes before the search, since the iterator must point into the table that is written, not
  // into a shared one.
  Table& table = ownTable();
  const auto place = table.place(id);
  if (place != table.entries.end() && place->id == id) {
    place->content = std::move(content);
  } else {
    table.entries.insert(place, {id, std::move(content)});
  }
}

ShaderValues::Table& ShaderValues::ownTable() {
  if (!table_) {
    table_ = make<Table>();
  } else if (table_.raw()->referenceCount() > 1) {
    table_ = make<Table>(*table_.raw());
  }
  return *table_.raw();
}

const ShaderValues::Content* ShaderValues::own(PropertyId id) const {
  if (!table_) return nullptr;
  const auto place = table_.raw()->place(id);
  return place != table_.raw()->entries.end() && place->id == id ? &place->content : nullptr;
}

void ShaderValues::setAll(const ShaderValues& other) {
  // Values of the other win where both have one; those set only here stay.
  for (const Entry& entry : other.entries()) set(entry.id, entry.content);
}

void ShaderValues::unset(PropertyId id) {
  // The check spares copying a shared table for nothing. After the first ownTable the table is
  // private, so the second call returns the same one.
  if (isSet(id)) ownTable().entries.erase(ownTable().place(id));
}

const std::vector<ShaderValues::Entry>& ShaderValues::entries() const {
  static const std::vector<Entry> kNone;
  return table_ ? table_.raw()->entries : kNone;
}

void ShaderValues::setTexture(PropertyId id, const Ptr<Texture>& value) { set(id, value); }

// Stored as a list of one, so getMatrix also reads the first of a longer list.
void ShaderValues::setMatrix(PropertyId id, const Matrix4& value) { setMatrices(id, {value}); }

void ShaderValues::setMatrices(PropertyId id, const std::vector<Matrix4>& values) {
  Numbers numbers;
  for (const Matrix4& value : values) append(numbers, value);
  set(id, std::move(numbers));
}

void ShaderValues::setVectors(PropertyId id, const std::vector<Vector4>& values) {
  Numbers numbers;
  for (const Vector4& value : values) numbers.insert(numbers.end(), {value.x, value.y, value.z, value.w});
  set(id, std::move(numbers));
}

void ShaderValues::setTextureScale(PropertyId id, const Vector2& scale) {
  // Both halves share one vector, so the other half is read and written back. A scale of (2, 3)
  // with no offset set is stored as (2, 3, 0, 0).
  const Vector2 offset = getTextureOffset(id);
  setVector(scaleAndOffset(id), {scale.x, scale.y, offset.x, offset.y});
}
void ShaderValues::setTextureOffset(PropertyId id, const Vector2& offset) {
  const Vector2 scale = getTextureScale(id);
  setVector(scaleAndOffset(id), {scale.x, scale.y, offset.x, offset.y});
}

int32_t ShaderValues::getInt(PropertyId id) const {
  const Content* content = find(id);
  if (!content) return 0;
  const auto* whole = std::get_if<int32_t>(content);
  // Whole numbers skip the way through float, which would turn 16777217 into 16777216.
  return whole ? *whole : truncateTo<int32_t>(std::visit(ToFloat(), *content));
}

float ShaderValues::getFloat(PropertyId id) const {
  const Content* content = find(id);
  return content ? std::visit(ToFloat(), *content) : 0;
}

Vector4 ShaderValues::getVector(PropertyId id) const {
  const Content* content = find(id);
  // Only a stored vector counts; a single number is not spread over the components.
  const auto* vector = content ? std::get_if<Vector4>(content) : nullptr;
  return vector ? *vector : Vector4();
}

Color ShaderValues::getColor(PropertyId id) const {
  const Vector4 vector = getVector(id);
  return {vector.x, vector.y, vector.z, vector.w};
}

Ptr<Texture> ShaderValues::getTexture(PropertyId id) const {
  const Content* content = find(id);
  const auto* texture = content ? std::get_if<Ptr<Texture>>(content) : nullptr;
  return texture ? *texture : nullptr;
}

std::vector<float> ShaderValues::getFloats(PropertyId id) const {
  const Content* content = find(id);
  const auto* numbers = content ? std::get_if<Numbers>(content) : nullptr;
  return numbers ? *numbers : Numbers();
}

std::vector<Vector4> ShaderValues::getVectors(PropertyId id) const {
  const Numbers numbers = getFloats(id);
  std::vector<Vector4> vectors;
  // An incomplete rest is dropped: ten floats give two vectors.
  for (size_t i = 0; i + 4 <= numbers.size(); i += 4) {
    vectors.emplace_back(numbers[i], numbers[i + 1], numbers[i + 2], numbers[i + 3]);
  }
  return vectors;
}

std::vector<Matrix4> ShaderValues::getMatrices(PropertyId id) const {
  const Numbers numbers = getFloats(id);
  std::vector<Matrix4> matrices;
  for (size_t i = 0; i + 16 <= numbers.size(); i += 16) matrices.push_back(matrixAt(numbers, i));
  return matrices;
}

Matrix4 ShaderValues::getMatrix(PropertyId id) const {
  const auto matrices = getMatrices(id);
  return matrices.empty() ? Matrix4() : matrices.front();
}

Vector2 ShaderValues::getTextureScale(PropertyId id) const {
  const PropertyId name = scaleAndOffset(id);
  // A texture without this vector has scale 1; the plain read would give 0. The offset needs no
  // such case.
  const Vector4 vector = find(name) ? getVector(name) : Vector4(1, 1, 0, 0);
  return {vector.x, vector.y};
}
Vector2 ShaderValues::getTextureOffset(PropertyId id) const {
  const Vector4 vector = getVector(scaleAndOffset(id));
  return {vector.z, vector.w};
}

}  // namespace engine
