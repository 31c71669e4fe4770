#pragma once
#include "combat/summons/SummonConfig.h"

namespace brelm {

class InstanceObject;
class SummonAI;
class SummonCollider;

/// Something that a skill has put into the battle and that acts by itself, as the battle sees it: whose it is, its
/// model, what it touches and when it ends. What it does is up to its SummonAI.
///
/// Items are pooled by the SummonItemManager. A life lasts from `Init` to `BaseLiefEnd`, which may come in the middle
/// of the item's own step; `LifePtr`s and `weakly` callbacks end with it.
class SummonItem : public Object {
 public:
  using SummonConfig = brelm::SummonConfig;

  SummonItem();
  ~SummonItem() override;

  virtual SummonAIType m_type() const = 0;
  virtual void Init(const SummonConfig& config);
  /// A signal from outside, for the kinds that know any.
  virtual void TrickInput(int /*reson*/, const std::string& /*strParam*/, const Ptr<Object>& /*ob*/) {}
  /// At every test, for each enemy that the collider touches; `isStay` when it did in the frame before, too.
  virtual void OnCollideActor(SceneActor* /*actor*/, bool /*isStay*/) {}
  virtual void OnCollideActorExit(SceneActor* /*actor*/) {}

  /// Every frame; outside lockstep battles the logic runs in here too.
  void Update(float deltaTime);
  void UpdateLogic(VInt deltaTime, int frame);
  /// The one way to end; again it does nothing. Without `destroyObject` the model stays in the scene.
  void BaseLiefEnd(bool destroyObject);
  bool IsAlive() const { return m_isAlive; }
  /// The time left becomes the whole duration again.
  void RefreshLifeTime();

  /// None once the summoner is gone.
  SceneActor* SummonActor() const;
  void SetAI(const Ptr<SummonAI>& ai) { m_ai = ai; }

  // ---- The model

  const Ptr<InstanceObject>& m_instanceObject() const { return m_instance; }
  /// Hands its object to the AI. One that comes after the end goes straight back to its pool.
  void SetInstanceObject(const Ptr<InstanceObject>& instance);
  /// The load that an end has to cancel.
  void SetResLoaderId(uint32_t loaderId);
  void ClearLoadingRes();
  /// The resources are gone: model and load are dropped, not given back.
  void ForgetModel();

  // ---- The collider

  /// Closed for the rest of this life.
  bool m_endUpdateCollider() const { return m_isColliderEnded; }
  void SetEndUpdateCollider(bool value);
  /// Open now.
  bool m_needUpdateCollider = false;
  Ptr<SummonCollider> m_collider;

  /// Stays with the object through all its lives.
  const int m_summonID;
  Ptr<SummonAI> m_ai;

 protected:
  virtual Ptr<SummonAI> CreateAI() = 0;
  /// The kind's own end; the AI is still as it was.
  virtual void LifeEnd() {}
  /// For kinds that do not keep their AI from life to life.
  virtual void StoreSummonAI() {}

 private:
  void InitEventHandle(const SummonConfig& config);
  void RemoveEventHandle();
  void HandleActorDestory(const Ptr<Object>& actor, const Ptr<Object>& param2);
  void UpdateCollider();

  LifePtr<SceneActor> m_summoner;
  Ptr<InstanceObject> m_instance;
  uint32_t m_loaderId = 0;
  bool m_isAlive = false, m_isColliderEnded = false;
};

}  // namespace brelm
