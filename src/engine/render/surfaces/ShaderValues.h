#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Value.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"

namespace engine {

class Texture;

/// The name of a value that shaders read, as a number: one positive number for each name, the same until the end of the
/// process. Every operation that wants one takes the name as well; who calls often keeps the PropertyId.
class PropertyId {
 public:
  explicit PropertyId(int number) : number_(number) {}
  PropertyId(std::string_view name);
  PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
  PropertyId(const char* name) : PropertyId(std::string_view(name)) {}

  int number() const noexcept { return number_; }
  /// Empty for a number that stands for no name.
  const std::string& name() const;
  friend bool operator==(PropertyId a, PropertyId b) = default;

 private:
  int number_;
};

/// Scripts and asset files may give the number or the name.
template <>
struct Convert<PropertyId> {
  static Fit fit(const Value& value);
  static PropertyId from(const Value& value);
  static Value to(PropertyId id) { return id.number(); }
};

/// Values for shaders, by name. A copy costs next to nothing: it shares the values until one of the two changes.
///
/// Reading something that was never set gives 0, or none. Numbers are read as whatever number is asked for; a colour
/// and a vector are the same four numbers.
class ShaderValues {
 public:
  using Numbers = std::vector<float>;
  using Content = std::variant<int32_t, float, Vector4, Ptr<Texture>, Numbers>;
  struct Entry {
    PropertyId id;
    Content content;
  };

  ShaderValues();
  virtual ~ShaderValues();
  ShaderValues(const ShaderValues&);
  ShaderValues& operator=(const ShaderValues&);

  void setInt(PropertyId id, int32_t value) { set(id, value); }
  void setFloat(PropertyId id, float value) { set(id, value); }
  void setVector(PropertyId id, const Vector4& value) { set(id, value); }
  void setColor(PropertyId id, const Color& value) { set(id, Vector4(value.r, value.g, value.b, value.a)); }
  void setTexture(PropertyId id, const Ptr<Texture>& value);
  void setMatrix(PropertyId id, const Matrix4& value);
  void setFloats(PropertyId id, const std::vector<float>& values) { set(id, values); }
  void setVectors(PropertyId id, const std::vector<Vector4>& values);
  void setMatrices(PropertyId id, const std::vector<Matrix4>& values);
  /// How the texture of that name is laid on: kept as the vector "<name>_ST".
  void setTextureScale(PropertyId id, const Vector2& scale);
  void setTextureOffset(PropertyId id, const Vector2& offset);

  int32_t getInt(PropertyId id) const;
  float getFloat(PropertyId id) const;
  Vector4 getVector(PropertyId id) const;
  Color getColor(PropertyId id) const;
  Ptr<Texture> getTexture(PropertyId id) const;
  Matrix4 getMatrix(PropertyId id) const;
  std::vector<float> getFloats(PropertyId id) const;
  std::vector<Vector4> getVectors(PropertyId id) const;
  std::vector<Matrix4> getMatrices(PropertyId id) const;
  Vector2 getTextureScale(PropertyId id) const;
  Vector2 getTextureOffset(PropertyId id) const;

  /// Whether a value was set here.
  bool isSet(PropertyId id) const { return own(id); }
  /// Takes over all that is set in the other.
  void setAll(const ShaderValues& other);
  void unset(PropertyId id);
  /// All that was set here, by number.
  const std::vector<Entry>& entries() const;

  /// The value that counts here, or nullptr.
  virtual const Content* find(PropertyId id) const { return own(id); }

 protected:
  void set(PropertyId id, Content content);
  const Content* own(PropertyId id) const;

 private:
  struct Table;
  /// The table, no longer shared with anybody.
  Table& ownTable();
  Ptr<Table> table_;
};

/// Values of one renderer's own, which win over those of its materials.
class PropertyBlock : public Object, public ShaderValues {};

}  // namespace engine
