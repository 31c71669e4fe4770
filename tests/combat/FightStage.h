#pragma once
#include <string>

#include "Ground.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterData.h"
#include "actors/states/ActorStateType.h"
#include "client/MapStage.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"
#include "schema/enums/CreatureAttributeType.h"

namespace brelm {

class SceneActor;

/// The yard, with ways to deal single blows and buffs.
struct FightStage : MapStage {
  static constexpr int kToughHealth = 100000;

  /// One that outlasts a test.
  SceneActor* dummy(const Vector3& fromHero = {0, 0, 2}, int monsterId = kSoldier) {
    SceneActor* actor = spawn(monsterId, fromHero);
    actor->GetCreatureData()->SetValue(CreatureAttributeType::MaxHP, CreatureAttributeValueType::Original,
                                       VInt(kToughHealth));
    actor->GetCreatureData()->SetCurrentHP(kToughHealth);
    return actor;
  }

  /// It lands in the victim's next update.
  static void queueBlow(SceneActor* attacker, SceneActor* victim, int damageId) {
    AttackInfoHandle::DoSkillDamage(attacker->moveComponent.get(), victim->moveComponent.get(),
                                    attacker->GetLogicPosition(),
                                    CAttackedInfo::OfDamageRow(damageId, attacker->attributeComponent.get()));
  }
  void strike(SceneActor* attacker, SceneActor* victim, int damageId) {
    queueBlow(attacker, victim, damageId);
    // Those who stand further off are not updated in every frame.
    victim->attackedComponent->UpdateLogic(VInt::zero);
    run(2 * kFrame);
  }

  /// A blow of the attack's strength that staggers everybody alike.
  void addDamage(int id, const std::string& stagger, const std::string& columns = "DamageScopeType: 1") {
    addRows("ResDamageList",
            concat("- {ID: ", id,
                   ", Formula: 1, param: [{formula: 1, coef: [0, 1000]}, {formula: 1, coef: [0, 0]}], middle: {",
                   stagger, "}, floating: {", stagger, "}, ", columns, "}"));
  }
  /// A certain buff with one effect of the same id.
  void addBuff(int id, const std::string& buff, const std::string& effect, const std::string& targets = "[1]") {
    addRows("ResBuffList", concat("- {ID: ", id, ", buffEffect: [", id, "], effectRate: 1000, effecttarget: ", targets,
                                  ", ", buff, "}"));
    addRows("ResBuffEffectList", concat("- {ID: ", id, ", ", effect, "}"));
  }

  /// A blow opens the chief's weakness, and marks whoever may break it with the buff.
  void addWeakness(int markId) {
    addBuff(markId, "Lasttime: -1", "effectKind: -1, duration: -1");
    addRows("ResPAbodyeffectList", concat("- {ID: ", markId,
                                          ", CrashType: 2, WeaknessLength: 999, WeakDuration: 20000, "
                                          "ChooseRange: 9000, WeaknessBreakBuff: ",
                                          markId, "}"));
    addRows("ResPAbodypoolList",
            concat("- {ID: {ID: 203, EndLv: 50}, Amount: 1, rigidPAbody: [{ID: ", markId, ", num: 1}]}"));
  }

  static int64_t health(const SceneActor* actor) { return Fighter::Health(actor); }
  static VInt height(const SceneActor* actor) { return actor->m_ActorController->m_HeightLogic; }
  static bool isIdle(const SceneActor* actor) { return actor->StateType == ActorStateType::Idle; }
};

}  // namespace brelm
