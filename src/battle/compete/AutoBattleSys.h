#pragma once
#include "core/events/EventArg.h"
#include "core/systems/TCoreSystem.h"
#include "math/VInt.h"

namespace brelm {

class CardActor;
class SceneActor;
enum class EAIStateType;

/// Lets the AI fight with the hero, on maps that allow it. Any input of the player switches it off, and after a pause
/// without input it comes back by itself.
class AutoBattleSys : public TCoreSystem<AutoBattleSys>, public IUpdateable {
 public:
  void Init() override;
  void Release() override;
  void Update() override;
  /// Off, and not allowed until the next scene allows it.
  void ResetState();
  /// Before the scripts make the cards of a map: a card gets its AI only where auto battle is allowed.
  void HandleSetCanAutoBattle();

  /// The player's switch.
  void ChangeAutoBattleState(bool state);
  void OpenAutoState(bool open);
  void SetCanAutoState(bool can) { CanAutoState = can; }
  /// A move, or else a skill or a block.
  void HandlePlayerInput(bool moveInput);
  /// The AI passes from the card that leaves the field to the one that comes.
  void ActorEnterOrLeave(CardActor* card, bool enter);

  /// The player himself has that actor in hand. It has a tree all the same wherever auto battle is allowed.
  static bool IsSteeredByHand(const SceneActor& actor);
  /// How much farther the AI looks on this map.
  VInt AutoBattleActiveDisOffset() const { return CanAutoState ? _activeDisOffset : VInt::zero; }

  bool IsAutoState = false;
  bool CanAutoState = false;
  EAIStateType AIStateCache{};

 private:
  void HandleDungeonEnd(EventArg, EventArg) { ResetState(); }
  void SetAutoState() const;

  VInt AutoBattleInterval_Move, AutoBattleInterval_Skill;
  /// The actor time at which it comes back; -1 when it does not.
  VInt m_nextAutoTime = VInt::negativeOne;
  VInt _activeDisOffset;
};

}  // namespace brelm
