#pragma once
#include "Ground.h"

namespace brelm {

struct AreaDetailInfo;
struct SCPackage;

/// The way into a lockstep battle: the area, its players, and whether the scene is there for the frames to run in.
class LockStepEnterBattle : public Object {
 public:
  bool IsEnterFinish() const { return m_EnterFinish; }
  /// Observes the end of the scene's loading.
  void _OnEnterScene(const Ptr<Object>&, const Ptr<Object>&);

  void ReceiveBattlePlayerInfo(const Ptr<SCPackage>& msg);
  /// False for a player without a role id.
  bool AddPlayer(const Ptr<AreaDetailInfo>& info);
  /// In a duel the side decides where a player starts.
  void InitPosByRid(const Ptr<AreaDetailInfo>& info);
  /// Whole units as the server takes a position: "10000;0;25000000;0".
  static std::string GetPosString(int x, int y, int z, int w);

  bool m_EnterFinish = false;
};

}  // namespace brelm
