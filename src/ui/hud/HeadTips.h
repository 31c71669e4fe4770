#pragma once

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

namespace engine {
class ParticleSystem;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class SceneActor;

/// A sign over an actor's head. Of several the smallest number shows.
enum class HeadTipEnum {
  None = 0,
  TaskCanAccept = 1,
  TaskAccepted = 2,
  TaskFinished = 3,
  TaskCommited = 4,
  Branch_TaskCanAccept = 5,
  Branch_TaskAccepted = 6,
  Branch_TaskFinished = 7,
  Branch_TaskCommited = 8,
  TaskMax = 10,
  CardStation = 11,
  BuildingCollect = 15,
  BuildingCanUp = 16,
  BuildingMax = 20,
  NpcClick = 29,
  Max = 30,
};

/// The part of HeadObjectSys that marks who has a task, a building to attend to or a card station, and the NPC that was
/// clicked. What an NPC carries is remembered through all scenes; an object shows it only while he is in view.
class HeadTips {
 public:
  /// An NPC shows the most urgent of his tips. Anybody else shows the first that he was ever given.
  void AddOrUpdateHeadTip(SceneActor* actor, HeadTipEnum headTip);
  void AddOrUpdateHeadTip(int npcId);
  /// Forgets the tip of one who is no NPC.
  void RemoveActorTipEnum(SceneActor* actor);
  /// Only the object goes.
  void RemoveNameHeadTip(SceneActor* actor);
  void RemoveNameHeadTip(int npcId);
  void SetHeadTipsState(SceneActor* actor, bool show);

  /// `None` for an NPC who never had one, `Max` for one who has none left.
  HeadTipEnum GetHeadNPCTipEnum(int npcId) const;
  /// The one that is recorded; else the given one, which is from now on.
  HeadTipEnum GetHeadActorTipEnum(int64_t serialID, HeadTipEnum tipEnum);
  bool IsNpcIsHaveOtherHeadTip(int npcid) const;

  // ---- The mark of the selected NPC. It gives way to other tips, and goes by itself.

  void CreateNpcHeadTip(SceneActor* npc, bool show);
  /// If it is over this NPC, and he has another tip.
  void RemoveNpcHeadTip(int npcid);
  void ClearSelectActor();
  static bool HeroIsNav();

 protected:
  /// As the time or the duration of a placement that has no limit.
  static constexpr float kNoShowTime = -1;

  ~HeadTips() = default;

  void InitTips();
  void ReleaseTips();
  void NoteTask(int npcId, HeadTipEnum tip);
  void NoteBuilding(int npcId, int state);
  void ClearTaskTips();
  /// Of those who are no NPCs.
  void ForgetActorTips() { m_ActorHeadTipDic.clear(); }
  void LoseSightOf(SceneActor* actor);
  void CheckSelection();
  /// The mark hangs on his model, and does not go with the names by itself.
  void ShowSelection(bool isShown) const;
  void PlaceTips(const Ptr<Transform>& camera);

 private:
  struct HeadTipField {
    void SetObjState(bool isShow) const;
    /// Makes the object if there is none, and tells whether there is one.
    bool Load();
    void Show(HeadTipEnum tip, bool isOnActor) const;

    Ptr<SceneObject> m_headTipGo;
    LifePtr<SceneActor> m_actor;
    List<Ptr<ParticleSystem>> m_particles;
    /// Of the selected NPC.
    int ID = 0;
    bool isActorHidden = false;
  };

  void FollowModel();
  void HideSelection();

  OrderedMap<int, List<HeadTipEnum>> m_NpcHeadTipDic;
  OrderedMap<int64_t, HeadTipEnum> m_ActorHeadTipDic;
  OrderedMap<int64_t, HeadTipField> m_headTipFieldDic;
  HeadTipField m_curSelectActor;
  /// Since the last look at the selection.
  float m_time = 0;
  /// The squared distance at which the selection ends in cities.
  int m_viewDisance = 0;
};

}  // namespace brelm
