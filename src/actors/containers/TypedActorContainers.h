#pragma once
#include "actors/containers/BaseActorTypeContainer.h"

namespace brelm {

class CollectionActor;
class SceneActor;

class PlayerActorContainer final : public BaseActorTypeContainer {
 public:
  PlayerActorContainer();
};

class EffectActorContainer final : public BaseActorTypeContainer {
 public:
  EffectActorContainer();
};

class DropActorContainer final : public BaseActorTypeContainer {
 public:
  DropActorContainer();

  void AddDropActorList(SceneActor* drop);
  void RemoveDropActorList(SceneActor* drop) { m_dropActorList.remove(drop); }

 private:
  /// The drops that have their model and effects, each once.
  List<SceneActor*> m_dropActorList;
};

class CollectionActorContainer final : public BaseActorTypeContainer {
 public:
  CollectionActorContainer();

  void AddCollectionActor(CollectionActor* actor);
  /// Whatever id it has by now.
  void RemoveCollectionActor(CollectionActor* actor);
  const List<CollectionActor*>& GetCollectByID(int id) { return m_collectActors[id]; }

 private:
  OrderedMap<int, List<CollectionActor*>> m_collectActors;
};

}  // namespace brelm
