#pragma once
#include <optional>

#include "Ground.h"
#include "actors/components/movement/MoveTypes.h"
#include "math/VInt.h"

namespace brelm {

class CardActor;
class SceneActor;

/// What the conditions of combo rows are tested against: one actor's chain of keys, its last combo and its cooldowns.
class ComboState {
 public:
  struct RowID {
    int ID = 0, ComboID = 0;
    bool operator==(const RowID&) const = default;
  };

  /// Begins anew for that actor, who owns this.
  void Init(SceneActor* actor);
  /// The next key begins a new chain.
  void ClearState();

  // ---- Cooldowns, by key
  void AddComboCD(const std::string& key, VInt duration);
  /// Up to and with the moment of its end.
  bool IsComboInCD(const std::string& key) const;
  /// The end on the actor clock; 0 without one.
  VInt GetComboCD(const std::string& key) const;

  // ---- The actor
  /// On lockstep maps what came with the key, so that all players choose the same row.
  EMoveType m_ActorMoveType() const;
  bool m_actorOnMount() const;
  bool m_actorIsHero() const;
  /// The fight cards of the actor's player, if it is the hero; in a lockstep battle, if it is any player's card.
  List<CardActor*> Team() const;
  /// -1 for who is no card.
  int m_cardID() const;
  bool IsSkillActive(int site) const;
  bool IsConstainsBuff(int buffID) const;

  // ---- Costs
  /// The attribute that holds the present value of one that the server names; -1 when there is none.
  static int GetAttributeType(int serverAttributeID);
  /// The parameters are the server's attribute and the amount.
  bool IsAttributeValueEnough(const List<int32_t>& parameters) const;
  /// Pays the costs of that combo, or gives them back.
  void ChangeAttributeByCondition(const RowID& combo, bool consume);

  /// Such as "AAB".
  std::string m_skillKeyInputChain;
  std::optional<RowID> m_PerComboID;
  EMoveType m_froceSetMoveType = EMoveType::None;

 private:
  void ChangeAttribute(int serverAttributeID, VInt change);

  OrderedMap<std::string, VInt> m_comboCDTimeDic;
  SceneActor* m_sceneActor = nullptr;
};

}  // namespace brelm
