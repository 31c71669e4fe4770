#pragma once
#include "actors/SceneActor.h"

namespace brelm {

class DropLook;

/// Loot on the ground. It flies there wrapped in an effect that tells its quality; how long it lies and who may take it
/// is up to its special attribute.
class DropActor final : public SceneActor {
 public:
  /// The monster that dropped it.
  int m_dropFromID = 0;

  ActorType GetSceneActorType() const override { return ActorType::Drop; }
  EnumActorViewType ActorViewEnumType() const override { return EnumActorViewType::Drop; }
  PointType pointType() const override { return m_pointType; }
  void SetPointType(PointType type) override { m_pointType = type; }
  CampType attrCompCamp() const override { return m_camp; }
  void SetAttrCompCamp(CampType camp) override { m_camp = camp; }
  void UpateStateMachine(bool, bool, VInt) override {}
  void TryChangeState(const IStateEvent&) override {}
  void UpdateShowHpBar() override {}

  /// For each new model.
  void CreateDropFx();

  void PreInitData(const Ptr<CreateActorParam>& param) override;
  void NotifyUnInst() override;
  void ResetLife() override;

 private:
  void InitOthersParam() override;
  void InitActorComponentData(const Ptr<CreateActorParam>& param) override;
  void AllSceneDisplayAddActorComponent() override;
  void DisplayInitData(const Ptr<CreateActorParam>& param) override;

  PointType m_pointType{};
  CampType m_camp = CampType::RedCamp;
  Ptr<DropLook> m_look;
};

}  // namespace brelm
