#pragma once
#include <optional>

#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"
#include "actors/presentation/effects/IActorDisableEffect.h"
#include "engine/math/Vector3.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class ActorGhostEffect;
class ActorHitShakeEffect;
struct AddFxEvent;
class InstanceObject;
struct AddFxEvent;
struct AddHitFxEvent;

/// The effects on and around one actor. All come from the pool of instances and go back there; what arrives for a model
/// that has gone meanwhile goes back at once. Nothing is shown while a lockstep client catches up.
class ActorFxComponent : public SceneActorComponent,
                         public IActorInstComponent,
                         public IActorLodChangeComponent,
                         public IActorDisableEffect {
 public:
  void InitData(const Ptr<CreateActorParam>& data) override;
  void UnInitialize() override;
  void OnActorInst() override;
  void OnActorAfterInst() override { InitGhost(); }
  void OnActorUnInst() override;
  void OnLodChangeInst(bool isNormal) override;
  void OnLodChangeInSight(bool) override { InitGhost(); }
  void ActorDisableEffectHandle(ActorEffectController* effect) override;

  // ---- Effects by name

  /// One that comes before the model waits for it. One under a keyword ends the one that had it.
  void HandleAddFx(const AddFxEvent& evt);
  /// Also while it is loading.
  void HandleRemoveFx(const std::string& keyWord);
  void SetFxGray(const std::string& keyWord, bool gray);
  static void SetFxGray(const Ptr<SceneObject>& effect, bool gray);

  // ---- Those that every actor knows

  void HandleAddHitFx(const AddHitFxEvent& evt);
  void OnActorHitShake(const Vector3& direction);
  /// The disc of what a lurking monster sees.
  void ShowWarnRange(bool show);
  void ShowAntiSkillFx(bool show);
  /// Dust under the right foot for 1, else under the left.
  void PlayRunFx(int leftOrRight);
  void PlayRideMountFx();
  void OnActorFadeEvent(bool isFadeIn, float fadeTime);
  void OnWeaponFadeEvent(bool isFadeIn, float fadeTime);
  void StopActorWeaponFadeEvent();

  // ---- The trail of the player's own heroes

  /// Counts who wants each GhostType; the last to leave ends it. Tells whether a trail was begun.
  bool ShowGhost(bool enable, int ghostType, float duration, float flowSpeed);
  void UpdateGhostWeaponRimLight(float time);
  void HideGhostByLayer(bool hide);
  void InitHorseGhost(const Ptr<Transform>& mount, int mountID);

 private:
  /// A load that can be called off. A pooled instance arrives inside the request.
  struct Load {
    bool isPending = false;
    uint32_t id = 0;
    void Cancel();
  };
  using Request = std::shared_ptr<AddFxEvent>;
  using Arrival = Delegate<void(const Ptr<InstanceObject>&)>;

  void TakeModel();
  void InitGhost();
  void ClearViewFx();
  const Ptr<Transform>& ActorNode();

  void CreateFx(const Request& evt);
  void LoadFx(const Request& evt, const std::string& path, bool isSecondTry);
  void CreateFxInstanceCompleteHandle(const Ptr<InstanceObject>& instance, const Request& evt);
  bool PlaceFx(Transform& effect, const AddFxEvent& evt, bool isOurs);
  void ControlFx(const Ptr<InstanceObject>& instance, const AddFxEvent& evt, bool isOurs);
  void EndKeywordFx(const std::string& keyWord);

  void LoadForModel(const std::string& path, const Arrival& arrive, Load* load = nullptr);
  void PlaceChatTips();
  std::optional<Vector3> BoxHitPoint(const AddHitFxEvent& evt);
  void AddWarningRange();
  void ShowChatTips(bool show);
  void OnCollectEnterChat(const Ptr<Object>& show, const Ptr<Object>&);

  List<Request> m_eventQueue;
  /// The requests under a keyword that are loading, each with the number of its load.
  OrderedMap<std::string, std::pair<Request, uint32_t>> m_AsyncCacheID;
  List<Ptr<ActorEffectController>> m_beHitFXControllers;
  OrderedMap<std::string, Ptr<ActorEffectController>> m_stringkeyFxControllers;

  /// Counts the models; see `LoadForModel`.
  uint32_t m_modelNumber = 0;
  bool OpenBoxSwitch = false, m_isEnterChat = false;
  Ptr<InstanceObject> m_chatTipsInstance, m_warnRange, m_antiSkillFx;
  Load m_chatFxLoad, m_warnRangeLoad, m_antiSkillLoad;
  bool m_isShowAntiFx = false;

  Ptr<ActorHitShakeEffect> m_actorHitShakeEffect;
  Ptr<ActorGhostEffect> m_ghostEffect;
  OrderedMap<int, int> m_ghostEffectCount;
};

}  // namespace brelm
