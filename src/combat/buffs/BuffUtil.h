#pragma once
#include "combat/buffs/BuffKinds.h"
#include "math/VInt.h"
#include "math/VInt2.h"
#include "math/VInt3.h"
#include "records/Record.h"
#include "schema/enums/BuffEffectType.h"

namespace brelm_resource {
struct ResBuff;
struct ResBuffEffect;
}  // namespace brelm_resource

namespace brelm {

class BaseBuff;
class SceneActor;

/// Where a buff looks for others to land on.
struct CBuffArea {
  explicit CBuffArea(const ResBuff& row);

  /// How far ahead of the carrier its centre lies, in thousandths.
  int m_center = 0;
  BuffAreaType m_type = BuffAreaType::BAT_None;
  /// The radius; width and length; radius and half the opening in degrees.
  VInt2 m_areaattr;
};

/// The chance of a buff, and the tests of its area. An actor without a place lies in none.
namespace BuffUtil {

/// In thousandths. What is certain draws no number.
bool IsInRate(VInt rate);
/// Whether an effect of that row can take hold on the actor as it is now.
bool IsBuffWorking(const ResBuffEffect* effect, const SceneActor* owner);

/// The target's edge counts.
bool CheckIsInCircle(const VInt3& center, const SceneActor& target, VInt radius);
/// It begins at the position, and is longer by the target's radius.
bool CheckIsRectangleArea(const VInt3& position, const VInt3& forward, const SceneActor& target, const CBuffArea& area);
bool CheckIsInAngle(const VInt3& position, const VInt3& forward, const SceneActor& target, const CBuffArea& area);
/// On the ground, edges included; the corners go round.
bool IsInRect(const VInt3& point, const VInt3& a, const VInt3& b, const VInt3& c, const VInt3& d);

bool IfHasTargetBuffId(const List<Ptr<BaseBuff>>& effects, int buffId);
bool IfHasTargetBuffType(const List<Ptr<BaseBuff>>& effects, BuffEffectType kind);
/// The target's shape, team or army is that value.
bool checkIsSpecialValue(int value, const SceneActor& target, BuffConditionType type);

/// Adds those of that type in the row's area around the carrier, and then cuts the whole list to the row's number.
void HandleArea(List<SceneActor*>& targets, SceneActor& owner, SceneActor& carrier, BuffTargetType type,
                const ResBuff& row);

}  // namespace BuffUtil

}  // namespace brelm
