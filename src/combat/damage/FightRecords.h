#pragma once
#include <string>

#include "math/VInt.h"
#include "schema/enums/FightInfoKey.h"

namespace brelm {

class CardActor;
class DamagePopupInfo;
class SceneActor;
struct Blow;

/// What blows, buffs and healing write into the battle's statistics and its report, and tell the interface.
namespace FightRecords {

/// The dozen lines of the report that every blow goes into.
void RecordBlow(const Blow& blow);
/// For the cards among the two.
void RecordHealthLoss(SceneActor* attacker, SceneActor* victim, int64_t trueDamage, int damageCoef = 0);
void RecordHealing(SceneActor* source, SceneActor* healed, int64_t healing);

/// Four keys in a row, beginning with that one: count, greatest, least, total.
void RecordSeries(FightInfoKey countKey, const CardActor& card, double value);
/// Two keys in a row: count, longest.
void RecordSpell(FightInfoKey countKey, const CardActor& card, VInt seconds);

/// Nothing for an actor that is no card.
void TellCardHealth(SceneActor* actor);
/// A number that no blow has caused.
Ptr<DamagePopupInfo> BuffPopup(int64_t value, bool heals);
/// A word in place of the number.
Ptr<DamagePopupInfo> TextPopup(std::string text);
/// Not while the client catches up with a battle.
void PopUp(SceneActor* actor, const Ptr<DamagePopupInfo>& popup);

}  // namespace FightRecords

}  // namespace brelm
