#pragma once

#include "Ground.h"
#include "actors/CampType.h"
#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"
#include "engine/math/Vector3.h"

namespace brelm {

class SceneActor;

/// Living enemies that the minimap shows as one mark.
struct EnemySoldierGroupData {
  /// The middle of the rectangle around them, at the height 0.
  Vector3 centerPos;
  int enemyCount = 0;
};

/// What the scripts' minimap needs to know of the world.
class MinimapPointHelper : public Object {
 public:
  /// Where a guiding point is: with the monster that it names, if one is in sight. Zero for an unknown one.
  static Vector3 GetGlitterDestPos(int glitterID);
  /// Evenly spaced points from the actor to there, corners included. None when he is near already.
  static List<Vector3> GetMiniMapRoute(SceneActor* actor, int glitterID);

  /// The one object of this class, filled anew once in a frame, for whichever camp asks first.
  static Ptr<MinimapPointHelper> GetEnemyPointData(CampType campType);
  /// Of the groups that were found last, those with their middle so near on the ground.
  static int GetNearEnemyCount(float x, float y, float z, float radius);

  List<EnemySoldierGroupData> m_enemySoldierGroupData;
  List<LifePtr<SceneActor>> m_enemyBossList;

 private:
  void Gather(const List<SceneActor*>& enemies);
};

}  // namespace brelm
