#pragma once
#include "core/systems/TCoreSystem.h"
#include "math/VInt3.h"

namespace brelm {

struct ReqMap;

/// The map that the player is on.
class MapDatas : public TCoreSystem<MapDatas> {
 public:
  /// The height of the ground at the position.
  static VInt GetMapHeight(const VInt3& position);

  void SetCurrentReqMap(const Ptr<ReqMap>& map, const std::string& mapName);
  /// The triggers of the current scene begin anew.
  void Reset();

  void Init() override;
};

}  // namespace brelm
