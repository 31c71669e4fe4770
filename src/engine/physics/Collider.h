#pragma once
#include "engine/math/Bounds.h"
#include "engine/scene/Component.h"

namespace engine {

struct Convex;
struct FirstTouch;

/// The part of an object that others can touch and queries can find. Its shape stands in the object's own space; the
/// object's present place, turn and scale count at every question.
///
/// A trigger holds nothing back: it reports contacts to the components of both objects.
class Collider : public Component {
 public:
  Collider();

  bool isTrigger = false;

  /// The box in the world that holds the collider, also while it is switched off.
  virtual Bounds bounds() const = 0;

  /// Colliders are told apart, and listed, by when they were made.
  uint64_t creation() const noexcept { return creation_; }
  /// Another number each time the collider is switched on.
  uint32_t activation() const noexcept { return activation_; }

  // ---- For queries. A ray does not meet what it starts in.
  virtual bool raycast(const Ray& ray, float length, FirstTouch& touch) const = 0;
  virtual bool sweptBy(const Convex& moving, const Vector3& direction, float length, FirstTouch& touch) const = 0;
  virtual bool overlaps(const Convex& solid) const = 0;
  /// Two meshes never touch.
  virtual bool overlaps(const Collider& other) const = 0;

  void onEnable() override;
  void onDisable() override;

 private:
  uint64_t creation_;
  uint32_t activation_ = 0;
};

/// A collider whose shape is a convex solid.
class ConvexCollider : public Collider {
 public:
  /// The present shape in the world.
  virtual Convex solid() const = 0;

  Bounds bounds() const override;
  bool sweptBy(const Convex& moving, const Vector3& direction, float length, FirstTouch& touch) const override;
  bool overlaps(const Convex& solid) const override;
  bool overlaps(const Collider& other) const override;
};

}  // namespace engine
