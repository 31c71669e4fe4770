#pragma once
#include "actors/containers/BaseActorTypeContainer.h"

namespace brelm {

class NPCActor;
class SceneActor;

/// The container of monsters and NPCs. It starts patrols together, and sees to it that no hero is seen twice: an
/// allied NPC who is the same hero as one of the player's cards has a replacement, and one of the two waits far away.
class NPCActorContainer final : public BaseActorTypeContainer {
 public:
  NPCActorContainer();

  void Init() override;
  void Dispose() override;

  /// Creates the allied NPCs of a scenario that asks for it.
  void InitAssistNPC();
  /// The card of that serial id has entered the battle, or left it. Place and health go over to the other of the pair.
  void ReplaceAssistNPC(int64_t serialID) { Swap(serialID, true); }
  void RestoreAssistNPC(int64_t serialID) { Swap(serialID, false); }
  void RemoveDeadPlayerDataFromAssistNPCReplaceInfo(int64_t serialID);

 private:
  struct AssistNPCReplaceInfo {
    /// Of the card.
    int64_t m_SerialID;
    /// Either is made when it is first needed.
    LifePtr<SceneActor> m_actor, m_replaceActor;
    int m_monsterId, m_replaceMonsterId;
    Ptr<ReqMapItem> m_npcItem;
  };

  void CreateAssistPair(const Ptr<ReqMapItem>& item, int replaceMonsterId);
  static SceneActor* CreateOfPair(const AssistNPCReplaceInfo& pair, bool isReplacement, const Vector3& position,
                                  const Vector3& rotation, bool mayChat);
  void Swap(int64_t serialID, bool toReplacement);
  void OnCreatePatrolNPC(const Ptr<Object>& npc, const Ptr<Object>&);
  void OnCreateCountrySceneNPCFinish(const Ptr<Object>& patrolCount, const Ptr<Object>&);

  int m_patrolNPCNum = 0;
  List<LifePtr<NPCActor>> m_patrolNPCs;
  List<AssistNPCReplaceInfo> m_AssistNPCReplaceInfoList;
};

}  // namespace brelm
