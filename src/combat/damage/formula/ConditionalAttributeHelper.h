#pragma once
#include "combat/damage/formula/ConditionalAttributeData.h"

namespace brelm {

class ActorAttributeComponent;
class HurtInfo;

/// Knows of every condition of a correction whose side it is on, and how a blow answers it.
class ConditionalAttributeHelper {
 public:
  /// What a condition can look at.
  struct Hit {
    const HurtInfo& hurt;
    ActorAttributeComponent& attacker;
    ActorAttributeComponent& defender;
  };
  /// A number, or for `Contains` the numbers that are present.
  struct ConditionValue {
    int64_t number = 0;
    const List<int>* members = nullptr;
  };

  /// `None` for an unknown type.
  static ConditionalAttributeCheckType GetCheckType(ConditionalAttributeType type);
  static bool GetIsAttackerAttrib(ConditionalAttributeType type);
  static ConditionValue GetConditionValue(ConditionalAttributeType type, const Hit& hit);
  static bool CheckConditionValue(const ConditionalAttributeItem& item, const ConditionValue& value);
};

}  // namespace brelm
