#include "engine/scene/Transform.h"

#include "engine/base/Error.h"
#include "engine/base/ProcessState.h"
#include "engine/scene/ObjectLife.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

/// Along an axis without extent nothing can be told apart: everything lies at 0.
Vector3 dividePerAxis(const Vector3& a, const Vector3& b) {
  return Vector3::each(a, b, [](float x, float y) { return y == 0 ? 0 : x / y; });
}

struct Changes {
  uint64_t count = 0;
};

}  // namespace

const Transform::Place& Transform::world() const {
  if (isWorldKnown_) return world_;
  if (const Transform* above = parent_.raw()) {
    const Place& base = above->world();
    world_.position = base.position + base.rotation * Vector3::scale(base.scale, local_.position);
    world_.rotation = base.rotation * local_.rotation;
    world_.scale = Vector3::scale(base.scale, local_.scale);
  } else {
    world_ = local_;
  }
  isWorldKnown_ = true;
  return world_;
}

// Below a place that isn't known none is: whoever computes one computes those above it first.
void Transform::changed() {
  if (!isWorldKnown_) return;
  isWorldKnown_ = false;
  ++version_;
  for (const Ptr<Transform>& child : children_) child.raw()->changed();
}

void Transform::localChanged() {
  localVersion_ = ++processState<Changes>().count;
  changed();
}

uint32_t Transform::version() const {
  world();
  return version_;
}

void Transform::setLocalPosition(const Vector3& position) {
  ObjectLife::checkThread();
  local_.position = position;
  localChanged();
}
void Transform::setLocalRotation(const Rotation& rotation) {
  ObjectLife::checkThread();
  local_.rotation = rotation;
  localChanged();
}
void Transform::setLocalScale(const Vector3& scale) {
  ObjectLife::checkThread();
  local_.scale = scale;
  localChanged();
}
void Transform::setPosition(const Vector3& position) {
  setLocalPosition(parent_.raw() ? parent_.raw()->toLocalPoint(position) : position);
}
void Transform::setRotation(const Rotation& rotation) {
  setLocalRotation(parent_.raw() ? (parent_.raw()->rotation().inverse() * rotation).normalized() : rotation);
}

void Transform::translate(const Vector3& way, Space space) {
  setPosition(position() + (space == Space::Local ? toWorldDirection(way) : way));
}
void Transform::rotate(const Vector3& degrees, Space space) {
  const Rotation turn = Rotation::euler(degrees);
  if (space == Space::Local) {
    setLocalRotation((localRotation() * turn).normalized());
  } else {
    setRotation((turn * rotation()).normalized());
  }
}
void Transform::rotate(const Vector3& axis, float degrees, Space space) {
  const Rotation turn = Rotation::angleAxis(degrees, axis);
  if (space == Space::Local) {
    setLocalRotation((localRotation() * turn).normalized());
  } else {
    setRotation((turn * rotation()).normalized());
  }
}
void Transform::rotateAround(const Vector3& point, const Vector3& axis, float degrees) {
  const Rotation turn = Rotation::angleAxis(degrees, axis);
  setPosition(point + turn * (position() - point));
  setRotation((turn * rotation()).normalized());
}
void Transform::lookAt(const Vector3& point, const Vector3& up) { setRotation(Rotation::look(point - position(), up)); }

Vector3 Transform::toWorldVector(const Vector3& local) const { return rotation() * Vector3::scale(scale(), local); }
Vector3 Transform::toLocalVector(const Vector3& world) const { return dividePerAxis(toLocalDirection(world), scale()); }
Vector3 Transform::toWorldPoint(const Vector3& local) const { return position() + toWorldVector(local); }
Vector3 Transform::toLocalPoint(const Vector3& world) const { return toLocalVector(world - position()); }
Matrix4 Transform::localToWorld() const { return Matrix4::placement(position(), rotation(), scale()); }
Matrix4 Transform::worldToLocal() const { return localToWorld().inverse(); }

void Transform::setParent(const Ptr<Transform>& parent, bool keepWorldPlace) {
  const Place before = world();
  ObjectLife::link(*this, parent.get());
  localChanged();
  if (keepWorldPlace) {
    setPosition(before.position);
    setRotation(before.rotation);
    // What has no extent in the world, before or after, keeps its own: it would never be seen again.
    const Vector3 above = parent_.raw() ? parent_.raw()->scale() : Vector3::one;
    const Vector3 scale = dividePerAxis(before.scale, above);
    setLocalScale(
        Vector3::each(scale, local_.scale, [](float wanted, float own) { return wanted == 0 ? own : wanted; }));
  }
  // Last, so that whoever is switched on by its new parents finds everything in place.
  ObjectLife::updateActive(*object());
}

Ptr<Transform> Transform::root() const {
  const Transform* top = this;
  while (top->parent_.raw()) top = top->parent_.raw();
  return const_cast<Transform*>(top);
}

bool Transform::isChildOf(const Ptr<Transform>& other) const {
  for (const Transform* one = this; one; one = one->parent_.raw()) {
    if (one == other.raw()) return true;
  }
  return false;
}

const Ptr<Transform>& Transform::child(int index) const {
  if (index < 0 || index >= childCount()) throwIndexOutOfRange(index, children_.size());
  return children_[static_cast<size_t>(index)];
}

Ptr<Transform> Transform::find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (const Ptr<Transform>& child : children_) {
    if (!child || child->object()->name() != name) continue;
    if (slash == std::string_view::npos) return child;
    if (Ptr<Transform> found = child->find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

void Transform::detachChildren() {
  for (const Ptr<Transform>& child : children()) child.raw()->setParent(nullptr);
}

int Transform::siblingIndex() const { return ObjectLife::siblingIndex(*this); }
void Transform::setSiblingIndex(int index) { ObjectLife::setSiblingIndex(*this, index); }

}  // namespace engine
