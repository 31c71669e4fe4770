#pragma once
#include "battle/triggers/BaseSceneTrigger.h"
#include "math/VInt3.h"

namespace brelm {

class SceneActor;

/// Reinforcements. Each execution brings a group at the point, sends it running to a place where it gathers, and wakes
/// each monster when it arrives or sees the players' leader. One kind of point lets them come through a door first.
///
/// The point's numbers are: how many groups it has, which points belong together, how many monsters make a group.
class SceneRendezvousTrigger : public BaseSceneTrigger {
 public:
  bool Prepare() override;

  bool Execute() override;
  void Update(VInt deltaTime) override;
  void Release() override;
  bool CanRemove() override { return GetLeftRendezvousNum() == 0; }
  int GetLeftRendezvousNum() const;

  /// Appends places for so many actors of that radius: a loose square about the centre, turned by the yaw. Where
  /// something is in the way all of them are the centre. Draws logic numbers.
  static void CalcPos(const VInt3& rotation, const VInt3& centre, VInt radius, int count, List<VInt3>& points);
  /// Monsters that points which wait for kills have brought in this frame; they do not count as enemies yet.
  static int rendezvoused();
  static void ResetCounts() { Shared() = {}; }

 private:
  /// Where each monster is going, by serial id.
  using Destinations = OrderedMap<int64_t, VInt3>;
  struct Counts {
    int rendezvoused = 0, lastGetCountFrame = 0;
    /// Points of the group that have gathered since it was complete last.
    int hasRendezvousdPointNum = 0;
  };
  static Counts& Shared() { return processState<Counts>(); }

  bool IsTracking() const { return !m_rendezvousActors.empty() || !m_passDoorActors.empty(); }
  static int CurrentFrame();
  int CountGroupPoints() const;
  void CountGathering(int groupPoints) const;
  void RendezvousActors();
  void WakeNearLeader(Destinations& actors);

  void HandleNPCActorPassDoor(EventArg actor, EventArg);
  void HandleNavEnd(EventArg hasArrived, EventArg actor);
  void HandlePlayAnimator(EventArg actor, EventArg);

  bool m_passesDoor = false;
  int m_rendezvousNum = 0;
  bool hasRendezvous = false;
  int m_lastRenFrame = 0;
  Destinations m_rendezvousActors, m_passDoorActors;
};

}  // namespace brelm
