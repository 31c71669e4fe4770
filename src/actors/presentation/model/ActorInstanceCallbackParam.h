#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class BaseSceneActor;
class IActorBuilder;
class SceneActorPrefabInfo;

/// Goes with the load of an actor's model, and comes back with the instance.
class ActorInstanceCallbackParam : public Object {
 public:
  int64_t m_ActorSerialID = 0;
  /// The model goes below it.
  Ptr<SceneObject> m_ActorRootGameObj;
  const IActorBuilder* m_ActorBuilder = nullptr;
  /// The actor has a model already, which this one replaces.
  bool m_IsChangePrefab = false;
  Ptr<SceneActorPrefabInfo> m_prefabInfo;
  /// When the instance is the actor's, and when all is done.
  Delegate<void(BaseSceneActor*)> m_createInstanceCallBack, m_createInstanceEndCallBack;
  bool m_isShow = true;
  /// The loader's count of its loads: one that comes back with an old number is dropped.
  int m_loaderUniqueID = 0;
};

}  // namespace brelm
