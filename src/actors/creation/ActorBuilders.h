#pragma once

namespace brelm {

class BaseSceneActor;

/// Finishes the model of an actor when it has come. There is one for each kind.
class IActorBuilder {
 public:
  virtual void Build(BaseSceneActor* actor) const = 0;

 protected:
  ~IActorBuilder() = default;
};

class CardBuilder final : public IActorBuilder {
 public:
  static const CardBuilder* GetInstance();
  void Build(BaseSceneActor* actor) const override;
};

class NPCBuilder final : public IActorBuilder {
 public:
  static const NPCBuilder* GetInstance();
  void Build(BaseSceneActor* actor) const override;
};

// Their models need no more than a monster's.
using EffectBuilder = NPCBuilder;
using CollectionBuilder = NPCBuilder;

}  // namespace brelm
