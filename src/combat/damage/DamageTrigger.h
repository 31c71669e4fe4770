#pragma once
#include <string_view>

#include "core/systems/TSingleton.h"

namespace brelm {

class HurtInfo;
class SceneActor;
struct DamageInfoTrigger;

/// Lets what follows a blow happen once per attacker and cast, however many victims and repeats the cast has. It
/// happens a frame later, and only if one of its targets has not guarded.
class DamageTrigger : public TSingleton<DamageTrigger> {
 public:
  void InitActorInfo(SceneActor* actor);
  void UnInitActofInfo(SceneActor* actor);
  bool CheckHasTri(int64_t serialID, int hashID) const;
  /// A trigger of an unknown type is ignored.
  void TriggerEffect(int hashID, const DamageInfoTrigger& trigger, SceneActor* attacker,
                     const List<SceneActor*>& targets, const Ptr<HurtInfo>& hurt);

  /// The bits of FilterType that the text names.
  static int GetFilterType(std::string_view text);
  static List<SceneActor*> GetTargetList(SceneActor* attacker, const List<SceneActor*>& candidates,
                                         const DamageInfoTrigger& trigger, const HurtInfo& hurt);

 private:
  /// What each actor has fired.
  OrderedMap<int64_t, OrderedSet<int>> m_skillSeqTri;
};

}  // namespace brelm
