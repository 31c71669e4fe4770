#pragma once
#include "math/VInt.h"
#include "math/VInt3.h"

namespace brelm {

class CAttackedInfo;
class CDamageInfo;
class SceneActor;

/// One blow on one victim. Directions lie on the ground and have length 1, or are zero.
class HurtInfo : public Object {
 public:
  /// Just enough for a reaction: the blow comes straight from where the attacker stands.
  static Ptr<HurtInfo> Between(SceneActor* attacker, SceneActor* victim, const Ptr<CAttackedInfo>& attackInfo);

  // Of the attack entry.
  const Ptr<CDamageInfo>& m_damageInfo() const;
  int m_damageType() const;
  int m_skillId() const;
  int m_skillNumber() const;
  int m_skillSeq() const;
  int m_dmgSeq() const;

  Ptr<CAttackedInfo> m_attackInfo;
  LifePtr<SceneActor> m_attacker;
  /// Whose attributes count in place of the attacker's: the caster of a combined skill.
  LifePtr<SceneActor> m_attribReplaceActor;
  VInt3 m_attackPos, m_attackDir;
  VInt m_disAttToDefenser;
  VInt3 m_dirFromAttToDefenser;
  /// From the victim to a point ahead of the attack.
  VInt3 m_adsorptionDir;
  VInt3 m_rotationCenterVec, m_FxShowPosition;
};

/// The vector laid on the ground.
constexpr VInt3 OnGround(const VInt3& vector) { return {vector.x, VInt::zero, vector.z}; }

}  // namespace brelm
