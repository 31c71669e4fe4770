#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"

namespace brelm {

struct SerNavMesh;

/// The cells of the PvP map that cannot be walked on. The file does not tell where they lie, so battles go by the
/// map's collision grid.
class LockStepPVPMapCollider : public TCoreSystem<LockStepPVPMapCollider> {
 public:
  void Init() override {}
  /// None when the file is not there; what was loaded before stays then.
  Ptr<SerNavMesh> LoadPvpMapColliderFile();
  bool isCanMove(const Vector3&) const { return false; }

  Ptr<SerNavMesh> m_serNavMesh;
};

}  // namespace brelm
