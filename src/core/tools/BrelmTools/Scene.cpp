/*
 * Changes activity, places, parents and layers of scene objects for callers whose pointers may be
 * empty. Most functions test the pointer and do nothing without it, but the setters of one
 * coordinate go through setCoordinate, which needs a transform. The layer functions share one
 * recursive walk, setLayer, and differ in how deep it goes and what it leaves out. The counter for
 * minimap groups is the only state kept here, one for the whole process.
 */
#include "core/tools/BrelmTools/Scene.h"

#include "engine/scene/Scene.h"

namespace brelm::BrelmTools {
namespace {

const Vector3 kOutOfSight{0, 0, 10001};

void setLayer(const Ptr<Transform>& trans, int layer, bool setChildren, const OrderedSet<Ptr<SceneObject>>& except) {
  // Ending the walk here, instead of passing over one object, is what leaves everything below an
  // excluded object on its old layer.
  if (!trans || except.contains(trans->object())) return;
  trans->object()->setLayer(layer);
  // Without setChildren the loop does not start and only the object itself changes.
  for (int i = 0; setChildren && i < trans->childCount(); ++i) setLayer(trans->child(i), layer, true, except);
}

using Place = const Vector3& (Transform::*)() const;
using SetPlace = void (Transform::*)(const Vector3&);

// Getter and setter must speak of the same space, both world or both local, or the two untouched
// coordinates would change as well. Setting y to 7 at (1, 2, 3) writes (1, 7, 3).
void setCoordinate(const Ptr<Transform>& trans, Place get, SetPlace set, float Vector3::* coordinate, float value) {
  Vector3 place = ((*trans).*get)();
  place.*coordinate = value;
  ((*trans).*set)(place);
}

struct MiniMapGroups {
  // The number that the next caller gets; it rises by one with each call.
  int next = 1000;
};

}  // namespace

// The template's counterpart for a type that is known only at run time.
Ptr<Component> GetOrAddComponent(const Ptr<SceneObject>& gb, const TypeInfo& type) {
  if (!gb) return nullptr;
  const Ptr<Component> found = gb->component(type);
  return found ? found : gb->addComponent(type);
}

void SetActive(const Ptr<SceneObject>& go, bool state) {
  if (go) go->setActive(state);
}
void SetActive(const Ptr<Transform>& trans, bool state) {
  if (trans) trans->object()->setActive(state);
}
void Show(const Ptr<Transform>& trans, bool bShow) {
  // Both places are local: hiding puts the object 10001 along its parent's z axis, and showing
  // puts it at the parent's origin, not where it was before.
  SetLocalPosition(trans, bShow ? Vector3() : kOutOfSight);
  // Showing also wakes an object that was deactivated by other means; hiding leaves the activity
  // alone.
  if (bShow) SetActive(trans, true);
}

void SetPosition(const Ptr<Transform>& trans, const Vector3& pos) {
  if (trans) trans->setPosition(pos);
}
void SetPosition(const Ptr<Transform>& trans, float x, float y, float z) { SetPosition(trans, {x, y, z}); }
void SetLocalPosition(const Ptr<Transform>& trans, const Vector3& pos) {
  if (trans) trans->setLocalPosition(pos);
}
void SetLocalPosition(const Ptr<Transform>& trans, float x, float y, float z) { SetLocalPosition(trans, {x, y, z}); }
void SetLocalRotation(const Ptr<Transform>& trans, const Rotation& rota) {
  if (trans) trans->setLocalRotation(rota);
}

void SetPositionX(const Ptr<Transform>& trans, float value) {
  setCoordinate(trans, &Transform::position, &Transform::setPosition, &Vector3::x, value);
}
void SetPositionY(const Ptr<Transform>& trans, float value) {
  setCoordinate(trans, &Transform::position, &Transform::setPosition, &Vector3::y, value);
}
void SetPositionZ(const Ptr<Transform>& trans, float value) {
  setCoordinate(trans, &Transform::position, &Transform::setPosition, &Vector3::z, value);
}
void SetLocalPositionX(const Ptr<Transform>& trans, float value) {
  setCoordinate(trans, &Transform::localPosition, &Transform::setLocalPosition, &Vector3::x, value);
}
void SetLocalPositionY(const Ptr<Transform>& trans, float value) {
  setCoordinate(trans, &Transform::localPosition, &Transform::setLocalPosition, &Vector3::y, value);
}
void SetLocalPositionZ(const Ptr<Transform>& trans, float value) {
  setCoordinate(trans, &Transform::localPosition, &Transform::setLocalPosition, &Vector3::z, value);
}

void SetParent(const Ptr<Transform>& self, const Ptr<Transform>& parent, const Vector3& position) {
  if (!self || !parent) return;
  self->setParent(parent, false);
  // Set after the change of parent, since local values count from the new one.
  self->setLocalPosition(position);
  self->setLocalRotation({});
  self->setLocalScale(Vector3::one);
}
void SetParentKeepLocalState(const Ptr<Transform>& self, const Ptr<Transform>& parent) {
  if (!self || !parent) return;
  // With false the local turn and scale are carried over, so only the position needs a reset.
  self->setParent(parent, false);
  self->setLocalPosition({});
}

void SetLayer(const Ptr<SceneObject>& gb, int layer, bool setChildren) {
  if (gb) setLayer(gb->transform(), layer, setChildren, {});
}
void SetLayerExclude(const Ptr<SceneObject>& gb, int layer, const OrderedSet<Ptr<SceneObject>>& excludeList) {
  // If gb itself is on the list, nothing changes at all.
  if (gb) setLayer(gb->transform(), layer, true, excludeList);
}
void SetLayerRecursive(const Ptr<Transform>& trans, int layer) { setLayer(trans, layer, true, {}); }

List<Ptr<Transform>> GetDontDestroyOnLoadGameObjects() {
  List<Ptr<Transform>> roots;
  for (const Ptr<SceneObject>& root : SceneSet::kept()) {
    // Inactive roots are left out of the answer.
    if (root->isActive()) roots.add(root->transform());
  }
  return roots;
}

int GetGenerateMiniMapGroup() { return processState<MiniMapGroups>().next++; }

}  // namespace brelm::BrelmTools
