#pragma once
#include "actors/SceneActor.h"
#include "actors/creation/CreateActorParam.h"

namespace brelm {

/// A rolling stone or a wind: it acts on those around it, and cannot be fought.
class EffectActor final : public SceneActor {
 public:
  EffectActorType m_effecttype = EffectActorType::None;

  ActorType GetSceneActorType() const override { return ActorType::Effect; }
  EnumActorViewType ActorViewEnumType() const override { return m_ActorViewEnumType; }
  void UpdateShowHpBar() override {}
  void PreInitData(const Ptr<CreateActorParam>& param) override;

 private:
  void InitAddActorComponent() override;
  void InitOthersParam() override;
  void InitActorComponentData(const Ptr<CreateActorParam>& param) override;
  void AllSceneDisplayAddActorComponent() override;
  void FightDisplayAddActorComponent() override;
  void DisplayInitData(const Ptr<CreateActorParam>& param) override;

  EnumActorViewType m_ActorViewEnumType = EnumActorViewType::Effect;
};

}  // namespace brelm
