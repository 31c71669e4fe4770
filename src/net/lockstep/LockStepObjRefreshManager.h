#pragma once
#include "math/VInt3.h"

namespace brelm {

class BaseObjRefreshPolicy;
class CardActor;
class SceneActor;

/// Puts collectibles on fixed points of a lockstep map and renews them by logic time: every client makes the same one
/// under the same serial id in the same frame. An empty point shows the seconds until the next.
class LockStepObjRefreshManager : public Object {
 public:
  LockStepObjRefreshManager();
  ~LockStepObjRefreshManager() override;

  /// Once until `Clear`.
  void Init();
  void UpdateLogic(VInt deltaTime);
  void Clear();

  int GetAreaType() const;
  Ptr<BaseObjRefreshPolicy> GetRefreashPolicy() const;

  /// The card has collected the collectible with that serial id.
  void OnPvpCollectSuccess(CardActor* card, int seq);
  static bool IsAddBuffCollection(int actionType);
  void AddBuffToTeamMember(SceneActor* source, const List<CardActor*>& cards, int buffID, int collectionID);
  void AddBuffToActor(SceneActor* source, SceneActor* target, int buffID, int collectionID);

 private:
  struct ObjRefreshInfoData;

  void OnCoolDown(ObjRefreshInfoData& point);
  void InitCoolDownFX(ObjRefreshInfoData& point);
  void UpdateCoolDownFX(ObjRefreshInfoData& point);
  void CreateCollectible(const ObjRefreshInfoData& point);

  bool m_hasInit = false;
  /// The serial id handed out last; they count down.
  int m_curSeq = 0;
  /// Of the running tick.
  List<int> m_needRemoveList;
  List<Ptr<ObjRefreshInfoData>> m_canRefreshList;
  List<Ptr<ObjRefreshInfoData>> m_refreshInfoList;
  Ptr<BaseObjRefreshPolicy> m_objRefreshPolicy;
};

}  // namespace brelm
