/*
 * Sets up the engine's parts and a tree of widgets for tests to build in. Assets, physics,
 * rendering and UI are registered before the root is created, because the root is itself a UI
 * component. Widgets hang directly below the root unless a parent is given.
 */
#pragma once
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/device/DeviceFacts.h"
#include "engine/physics/Physics.h"
#include "engine/render/Render.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "engine/ui/Ui.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"

namespace engine {

inline void PrintTo(const Vector3& v, std::ostream* out) { *out << v.x << " " << v.y << " " << v.z; }
inline void PrintTo(const Vector2& v, std::ostream* out) { *out << v.x << " " << v.y; }

/// A stage with a root, below which a test builds its widgets.
class UiStage : public TestStage {
 public:
  UiStage() {
    registerAssets();
    registerPhysics();
    registerRender();
    registerUi();
    root = SceneObject::create("root")->addComponent<UiRoot>();
  }

  template <class T>
  Ptr<T> add(const std::string& name, const Ptr<Transform>& parent = nullptr) {
    const auto object = SceneObject::create(name);
    // Parent first, component second: whatever the component does on being added, it finds its
    // object already in its place in the tree.
    object->transform()->setParent(parent ? parent : root->transform(), false);
    return object->addComponent<T>();
  }
  Ptr<UiTexture> addPicture(const std::string& name, const Ptr<Texture>& texture, int depth = 0,
                            const Ptr<Transform>& parent = nullptr) {
    // A null parent is passed on as it is, and `add` turns it into the root.
    const auto widget = add<UiTexture>(name, parent);
    widget->setMainTexture(texture);
    widget->depth = depth;
    return widget;
  }

  Ptr<UiRoot> root;
};

}  // namespace engine
