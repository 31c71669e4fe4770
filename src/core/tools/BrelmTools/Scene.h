#pragma once
#include "Ground.h"
#include "engine/math/Rotation.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

/// Scene objects, transforms and components, for callers who do not know whether they are still there: what is none is
/// passed over in silence.
namespace brelm::BrelmTools {

// ---- Components

/// The first component that is a T, added when there is none; none for no object.
template <class T>
Ptr<T> GetOrAddComponent(const Ptr<SceneObject>& gb) {
  if (!gb) return nullptr;
  const Ptr<T> found = gb->component<T>();
  return found ? found : gb->addComponent<T>();
}
Ptr<Component> GetOrAddComponent(const Ptr<SceneObject>& gb, const TypeInfo& type);
template <class T>
Ptr<T> GbGetOrAddComponent(const Ptr<SceneObject>& gb) {
  return GetOrAddComponent<T>(gb);
}
/// Switches the first component that is a T off and returns it.
template <class T>
Ptr<T> DisableComponent(const Ptr<SceneObject>& gb) {
  const Ptr<T> found = gb ? gb->component<T>() : nullptr;
  if (found) found->setEnabled(false);
  return found;
}

// ---- Activity

void SetActive(const Ptr<SceneObject>& go, bool state);
void SetActive(const Ptr<Transform>& trans, bool state);
/// Hiding parks the object out of sight and leaves it active: showing it again then costs nothing.
void Show(const Ptr<Transform>& trans, bool bShow);

// ---- Places

void SetPosition(const Ptr<Transform>& trans, const Vector3& pos);
void SetPosition(const Ptr<Transform>& trans, float x, float y, float z);
void SetLocalPosition(const Ptr<Transform>& trans, const Vector3& pos);
void SetLocalPosition(const Ptr<Transform>& trans, float x, float y, float z);
void SetLocalRotation(const Ptr<Transform>& trans, const Rotation& rota);

// One coordinate alone. These want a transform that is there.
void SetPositionX(const Ptr<Transform>& trans, float value);
void SetPositionY(const Ptr<Transform>& trans, float value);
void SetPositionZ(const Ptr<Transform>& trans, float value);
void SetLocalPositionX(const Ptr<Transform>& trans, float value);
void SetLocalPositionY(const Ptr<Transform>& trans, float value);
void SetLocalPositionZ(const Ptr<Transform>& trans, float value);

// ---- Parents. Without either of the two nothing happens.

/// Puts the object into the parent's place, unturned and in its own size, or at a position there.
void SetParent(const Ptr<Transform>& self, const Ptr<Transform>& parent, const Vector3& position = {});
/// Puts it into the parent's place with the turn and scale that it has.
void SetParentKeepLocalState(const Ptr<Transform>& self, const Ptr<Transform>& parent);

// ---- Layers

void SetLayer(const Ptr<SceneObject>& gb, int layer, bool setChildren);
/// The whole tree but the listed objects and what is below them.
void SetLayerExclude(const Ptr<SceneObject>& gb, int layer, const OrderedSet<Ptr<SceneObject>>& excludeList);
void SetLayerRecursive(const Ptr<Transform>& trans, int layer);

// ---- Other

/// The roots that outlive a change of scenes.
List<Ptr<Transform>> GetDontDestroyOnLoadGameObjects();
inline List<Ptr<Transform>> GetDontDestroyOnLoadGameObjectsList() { return GetDontDestroyOnLoadGameObjects(); }
/// A number for a new group of marks on the minimap: 1000, 1001 and so on.
int GetGenerateMiniMapGroup();

}  // namespace brelm::BrelmTools
