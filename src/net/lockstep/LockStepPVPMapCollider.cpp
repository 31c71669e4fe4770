#include "net/lockstep/LockStepPVPMapCollider.h"

#include "core/files/FilePathTool.h"
#include "records/Codec.h"
#include "schema/map/map_file.h"

namespace brelm {

Ptr<SerNavMesh> LockStepPVPMapCollider::LoadPvpMapColliderFile() {
  const auto bytes = FilePathTool::ReadFile(FilePathTool::StreamPath() + "/MapColliderFile/PVP.Collider");
  if (!bytes) return nullptr;
  return m_serNavMesh = decode<SerNavMesh>(*bytes);
}

}  // namespace brelm
