#pragma once
#include "actors/components/SceneActorComponent.h"

namespace brelm {

/// A component made of components, to which it passes on every call in the order of its list.
///
/// The inherent children come first: the constructor adds them, and they live as long as the composite. Behind them
/// stand the dynamic ones, taken from the pools for one display life.
class SceneActorCompositeComponent : public SceneActorComponent {
 public:
  void SetBaseOwner(BaseSceneActor* actor) override;
  void Initialize() override;
  void UnInitialize() override;
  /// Adds the dynamic children first, so that they get the data too.
  void InitData(const Ptr<CreateActorParam>& data) override;
  void OnStartLogic() override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;
  void OnActorInSight() override;
  void OnActorOutSight() override;
  void OnActorDestory() override;
  void OnlyWhenActorDestory() override;
  void OnAfterChangePrefab() override;
  /// Ends the present life of the inherent children too, and gives the dynamic ones back.
  void PreStore() override;
  void OnChangeCamp(int oldCamp) override;

  virtual void AddDynamicComponent(const Ptr<CreateActorParam>& /*data*/) {}
  virtual void RemoveDynamicComponent();
  /// A dynamic child: it gets its owner and `Initialize` at once.
  void AddActorComponent(const Ptr<ActorComponent>& child);

 protected:
  /// For constructors: makes the next inherent child.
  template <class T>
  T* AddInherentComponent() {
    const Ptr<T> child = make<T>();
    m_childrenComponentList.add(child);
    m_inherentChildrenComponentsNum = m_childrenComponentList.count();
    return child.raw();
  }

  List<Ptr<ActorComponent>> m_childrenComponentList;
  int m_inherentChildrenComponentsNum = 0;

 private:
  template <class... Parameters>
  void Forward(void (ActorComponent::*operation)(Parameters...), std::type_identity_t<Parameters>... arguments);
};

}  // namespace brelm
