#pragma once
#include "actors/containers/ActorViewLists.h"
#include "actors/containers/BaseActorContainer.h"
#include "core/pools/ObjectPool.h"

namespace brelm {

class IActorBuilder;

/// All that belongs to one type of actors: those that are shown, the pool of their objects, the scene root of their
/// models, and the distances at which they appear.
class BaseActorTypeContainer : public BaseActorContainer {
 public:
  const ActorType ActorContainerType;
  const IActorBuilder* const Builder;
  /// Seconds between two looks of the show rules at an actor out of sight.
  float ActorUpdateTime = 0;

  const List<BaseSceneActor*>& GetActorList() const { return actorList; }
  ActorManagePolicy& GetTypePolicy() { return m_Policy; }
  void SetPolicy(float sightR, float instR, float prepareR) { m_Policy.Set(sightR, instR, prepareR); }
  /// It outlives the scenes.
  const Ptr<SceneObject>& GetActorRoot() const { return actorRoot; }

  void AddActor(BaseSceneActor* actor) { InsertActorToList(actorList, actor); }
  /// Tells whether it was there.
  bool RemoveActor(BaseSceneActor* actor);
  /// From the list only: nobody is destroyed.
  void RemoveAllActors() { actorList.clear(); }
  /// Like a new one.
  BaseSceneActor* GetActorFromPool();
  /// Ends the actor's life.
  void StoreActor(BaseSceneActor* actor);

  /// Destroys all actors of the type but the hero.
  void Clear() override;
  void Dispose() override;

 protected:
  template <class Actor>
  static Ptr<BaseSceneActor> CreateActorCallback() {
    return make<Actor>();
  }
  BaseActorTypeContainer(ActorType type, const std::string& rootName, const IActorBuilder* builder, int capacity,
                         Ptr<BaseSceneActor> (*create)());
  ~BaseActorTypeContainer() override;

 private:
  static constexpr int MAX_ACTOR_POOL_LIMIT = 4096;

  ActorManagePolicy m_Policy;
  List<BaseSceneActor*> actorList;
  /// Every object that the pool has made: this is what keeps plain pointers to actors good.
  List<Ptr<BaseSceneActor>> m_made;
  ObjectPool<BaseSceneActor> actorPool;
  Ptr<SceneObject> actorRoot;
};

}  // namespace brelm
