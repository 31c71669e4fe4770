#pragma once
#include "actors/SceneActor.h"

namespace brelm {

class ActorCollectComponent;
class CollectionData;

/// Something on the map that heroes collect: a guide position, a buff, an objective, a box.
class CollectionActor final : public SceneActor {
 public:
  int m_collectionID = 0;
  /// None until the model loader has asked for it.
  Ptr<CollectionData> m_collection;
  /// There while the display side is.
  Ptr<ActorCollectComponent> m_collectComponent;

  ActorType GetSceneActorType() const override { return ActorType::Collection; }
  EnumActorViewType ActorViewEnumType() const override { return EnumActorViewType::Collection; }
  PointType pointType() const override { return m_attrCompPointType; }
  void SetPointType(PointType type) override { m_attrCompPointType = type; }
  CampType attrCompCamp() const override { return m_attrCompCamp; }
  void SetAttrCompCamp(CampType camp) override;
  bool isBuffState(int) const override { return false; }
  int RefreshDistSign(const Vector3&) override { return 0; }
  void UpateStateMachine(bool, bool, VInt) override {}
  void TryChangeState(const IStateEvent&) override {}
  void UpdateShowHpBar() override {}
  void OnCollideActors(const List<SceneActor*>& collideActors) override;

  const Ptr<CollectionData>& RefreshCollecttionData(int collectionID, bool isPvp);
  std::string CollectionName() const;
  Ptr<SceneActorPrefabInfo> GetCurrentSceneActorPrefabInfo() const;

  // ---- Whether the hero is near enough, and faces it
  bool JudgeOpenGuideActive() const { return JudgeOpenGuideActiveDistance(); }
  bool JudgeOpenGuideActiveDistance() const;
  /// The gap between the two bodies; the largest number without a hero.
  VInt GetOpenGuideActiveDistance() const;
  bool JudgeOpenGuideActiveAngel() const;

  void PreInitData(const Ptr<CreateActorParam>& param) override;
  void NotifyDestory() override;
  void ResetLife() override;
  void Dismantle() override;

 private:
  void InitOthersParam() override;
  void AllSceneDisplayAddActorComponent() override;
  void DisplayInitData(const Ptr<CreateActorParam>& param) override;
  void StoreDisplayActorComponentHandle() override;
  void Update(float fTime) override;
  void HandleNeedChangeModel();

  double m_lastCheckTime = 0;
  PointType m_attrCompPointType{};
  CampType m_attrCompCamp = CampType::GreenCamp;
};

}  // namespace brelm
