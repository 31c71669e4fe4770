#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/math/Matrix4.h"
#include "engine/scene/Component.h"

namespace engine {

/// Where a scene object is, how it is turned and scaled, and what belongs to it: the tree of a scene is a tree of
/// transforms. Every object has exactly one, made and destroyed together with it.
///
/// Local values are relative to the parent. World values are right at once after any change; the world scale is the
/// product of all scales along each axis.
class Transform final : public Component {
 public:
  // ---- Place

  const Vector3& position() const { return world().position; }
  void setPosition(const Vector3& position);
  const Vector3& localPosition() const noexcept { return local_.position; }
  void setLocalPosition(const Vector3& position);

  const Rotation& rotation() const { return world().rotation; }
  void setRotation(const Rotation& rotation);
  const Rotation& localRotation() const noexcept { return local_.rotation; }
  void setLocalRotation(const Rotation& rotation);
  /// Degrees, each in [0, 360) when read.
  Vector3 eulerAngles() const { return rotation().eulerAngles(); }
  void setEulerAngles(const Vector3& degrees) { setRotation(Rotation::euler(degrees)); }
  Vector3 localEulerAngles() const { return localRotation().eulerAngles(); }
  void setLocalEulerAngles(const Vector3& degrees) { setLocalRotation(Rotation::euler(degrees)); }

  const Vector3& scale() const { return world().scale; }
  const Vector3& localScale() const noexcept { return local_.scale; }
  void setLocalScale(const Vector3& scale);

  Vector3 forward() const { return rotation() * Vector3::forward; }
  Vector3 right() const { return rotation() * Vector3::right; }
  Vector3 up() const { return rotation() * Vector3::up; }
  /// Turns the object so that its forward points there.
  void setForward(const Vector3& direction) { setRotation(Rotation::look(direction)); }

  enum class Space { Local, World };
  void translate(const Vector3& way, Space space = Space::Local);
  /// Turns by Euler angles in degrees.
  void rotate(const Vector3& degrees, Space space = Space::Local);
  void rotate(const Vector3& axis, float degrees, Space space = Space::Local);
  void rotateAround(const Vector3& point, const Vector3& axis, float degrees);
  void lookAt(const Vector3& point, const Vector3& up = Vector3::up);

  /// A point is moved, turned and scaled; a direction only turned; a vector turned and scaled.
  Vector3 toWorldPoint(const Vector3& local) const;
  Vector3 toLocalPoint(const Vector3& world) const;
  Vector3 toWorldDirection(const Vector3& local) const { return rotation() * local; }
  Vector3 toLocalDirection(const Vector3& world) const { return rotation().inverse() * world; }
  Vector3 toWorldVector(const Vector3& local) const;
  Vector3 toLocalVector(const Vector3& world) const;
  Matrix4 localToWorld() const;
  Matrix4 worldToLocal() const;

  /// Another number after every change of the world place, its own or a parent's. Keep it to see whether something
  /// moved since.
  uint32_t version() const;
  /// Whether it stands elsewhere than where its scene had it when it was opened. What was made since has always moved.
  bool hasMoved() const { return version() != openingVersion_; }
  /// When this object's own local values or its parent last changed: every change of any object gets a larger number.
  /// The largest on the way up to another object tells whether the place relative to that one may have changed.
  uint64_t localVersion() const noexcept { return localVersion_; }

  // ---- Family

  const Ptr<Transform>& parent() const noexcept { return parent_; }
  /// None makes it a root of its scene. The place in the world stays unless told to keep the local values. A tree that
  /// is awake cannot go below a sleeping one, nor anything below itself: InvalidArgument.
  void setParent(const Ptr<Transform>& parent, bool keepWorldPlace = true);
  Ptr<Transform> root() const;
  /// True for itself too.
  bool isChildOf(const Ptr<Transform>& other) const;

  int childCount() const noexcept { return static_cast<int>(children_.size()); }
  /// Throws IndexOutOfRange.
  const Ptr<Transform>& child(int index) const;
  /// A copy, so that the children may change while it is walked.
  List<Ptr<Transform>> children() const { return List<Ptr<Transform>>(children_); }
  /// The direct child of that name, or "a/b/c" for one below, inactive ones included; none when there is none.
  Ptr<Transform> find(std::string_view path) const;
  /// All children become roots.
  void detachChildren();

  /// The place among the parent's children, or among the roots of the scene.
  int siblingIndex() const;
  /// An index outside goes to the nearest end.
  void setSiblingIndex(int index);
  void setAsFirstSibling() { setSiblingIndex(0); }
  void setAsLastSibling() { setSiblingIndex(INT32_MAX); }

 private:
  friend class ObjectLife;

  struct Place {
    Vector3 position;
    Rotation rotation;
    Vector3 scale = Vector3::one;
  };
  /// The place in the world, computed anew when something above has changed.
  const Place& world() const;
  void changed();
  void localChanged();

  Place local_;
  mutable Place world_;
  mutable bool isWorldKnown_ = false;
  uint32_t version_ = 0;
  uint32_t openingVersion_ = UINT32_MAX;
  uint64_t localVersion_ = 0;
  Ptr<Transform> parent_;
  std::vector<Ptr<Transform>> children_;
};

}  // namespace engine
