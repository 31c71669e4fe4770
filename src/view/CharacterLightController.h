#pragma once
#include <string>

#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Light that only falls on actors.
class CharacterLightController {
 public:
  /// In the editor: the path of the template that an object was made from, and the object that stands for it.
  using PrefabPath = Delegate<std::string(const Ptr<SceneObject>& go, Ptr<SceneObject>& prefab)>;
  static PrefabPath& m_getPrefabPathCb() { return processState<Hooks>().getPrefabPath; }

 private:
  struct Hooks {
    PrefabPath getPrefabPath;
  };
};

}  // namespace brelm
