#pragma once
#include "combat/damage/specials/BaseSpecialAttr.h"
#include "math/VInt.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm {

class NoPlayerDamageTrick;
class SceneActor;
struct ReqMapItem;

// Fighters with a trick of their own.

/// Tramples whatever it runs over, and shies after so many victims.
class CavalryAttribute : public BaseSpecialAttr {
 public:
  const Ptr<NoPlayerDamageTrick>& DamageTrick() const { return m_damageTrick; }
  void Update(VInt deltaTime) override;
  void OnRelease() override { m_damageTrick = nullptr; }

 protected:
  void AttrInit() override;

 private:
  void OnHitActors(const List<SceneActor*>& victims);

  int m_rushHitCount = 0;
  Ptr<NoPlayerDamageTrick> m_damageTrick;
};

/// Keeps as many reinforcements alive around itself as its point of the map says.
class AddMemberEliteAttribute : public BaseSpecialAttr {
 public:
  void OnInst() override;
  void Update(VInt deltaTime) override;
  void OnRelease() override;

 protected:
  void AttrInit() override;

 private:
  void AddMembers(int count);
  void OnMemberDeath(const Ptr<Object>& actor, const Ptr<Object>&);

  Ptr<ReqMapItem> m_point;
  VInt m_lastAddTime;
  /// By their serial ids.
  OrderedSet<int64_t> m_memActors;
  Ptr<Transform> m_headFx;
};

}  // namespace brelm
