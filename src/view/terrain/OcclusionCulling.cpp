/*
 * Shows and hides the linked meshes according to the grid cell in which the camera stands. One
 * state is shared by all components of the process: loading fills it, buildings then link their
 * scene objects to its meshes, and each frame looks up the cell and sets every linked mesh active
 * or not. Loading drops all links, so buildings have to be inserted after it.
 */
#include "view/terrain/OcclusionCulling.h"

#include <unordered_map>

#include "core/files/ZipHelper.h"
#include "engine/assets/DataFile.h"
#include "engine/data/Json.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/terrain/OcclusionData.h"

namespace brelm {
namespace {

struct VisibilityMeshInfo {
  std::string meshNodeName;
  Ptr<SceneObject> meshGo;
};

struct OcclusionDataInternal {
  std::unordered_map<uint16_t, MeshRays> meshRayDict;
  std::string occlusionData;
};

struct CityVisibility {
  CellInfo cellInfo;
  std::unordered_map<uint16_t, OcclusionDataInternal> occDataDic;
  OrderedMap<uint16_t, VisibilityMeshInfo> meshInfoDic;

  // An id that is not in the list counts as gone, like a mesh that is not linked, and so blocks
  // nothing.
  bool Exists(uint16_t meshId) const {
    const VisibilityMeshInfo* mesh = meshInfoDic.get(meshId);
    return mesh && mesh->meshGo;
  }

  // A ray is open when none of its blockers is linked at present; one open ray is enough. A mesh
  // without rays counts as open too.
  bool HasOpenRay(const MeshRays& rays) const {
    constexpr int kCountBits = 3, kIdBits = 9;
    size_t position = 0;
    for (int ray = 0; ray < rays.numRays; ++ray) {
      int blockers = OcclusionDataBatch::GetBits(rays.rayList, position, kCountBits);
      bool isBlocked = false;
      // All ids are stepped over even after a blocker was found, since the next ray begins behind
      // them: a ray with two blockers takes 3 + 2 * 9 = 21 bits.
      for (position += kCountBits; blockers-- > 0; position += kIdBits)
        isBlocked = isBlocked || Exists(OcclusionDataBatch::GetBits(rays.rayList, position, kIdBits));
      if (!isBlocked) return true;
    }
    return rays.numRays == 0;
  }

  // The precomputed bit decides first, and rays matter only for meshes it calls hidden. Such a
  // mesh without an entry for its rays stays hidden.
  bool IsVisible(const OcclusionDataInternal& cell, uint16_t meshId) const {
    if (OcclusionDataBatch::IsMeshVisible(cell.occlusionData, meshId)) return true;
    const auto rays = cell.meshRayDict.find(meshId);
    return rays != cell.meshRayDict.end() && HasOpenRay(rays->second);
  }

  /// Without a cell all is shown. Tells how many are hidden.
  int ShowFrom(const OcclusionDataInternal* cell) const {
    int culled = 0;
    for (const auto& [meshId, mesh] : meshInfoDic) {
      if (!mesh.meshGo) continue;
      const bool isVisible = !cell || IsVisible(*cell, meshId);
      mesh.meshGo->setActive(isVisible);
      culled += isVisible ? 0 : 1;
    }
    return culled;
  }
};

struct CityOcclusion {
  CityVisibility data;
  bool meshGoInitilized = false;
};

CityOcclusion& cityOcclusion() { return processState<CityOcclusion>(); }

}  // namespace

void OcclusionCulling::SetMeshGoInitializeState(bool isInitialized) {
  cityOcclusion().meshGoInitilized = isInitialized;
}

void OcclusionCulling::Load(std::string_view meshList, std::string_view compressedCells) {
  cityOcclusion().data = {};
  guard([&] {
    // Filled apart and moved in as the last step, so a failure halfway leaves the data empty and
    // not half loaded.
    CityVisibility loaded;
    const Json meshes = Json::parse(meshList, "the list of visibility meshes");
    for (const Json& mesh : meshes.items()) {
      const Json* route = mesh.find("nodeName");
      loaded.meshInfoDic.add(static_cast<uint16_t>(mesh["meshId"].integer()), {route ? route->plainText() : ""});
    }
    OcclusionDataBatch batch =
        OcclusionDataBatch::DeSerializeOcclusionData(CompressTools::ZipHelper::Decompress(compressedCells));
    // Copies only the grid, the base part of the batch.
    loaded.cellInfo = batch;
    for (OcclusionData& cell : batch.occlusionDataList) {
      OcclusionDataInternal& kept = loaded.occDataDic[cell.cellId];
      kept.occlusionData = std::move(cell.occlusionData);
      // Swapping hands over the ray bytes without a copy. If a mesh comes twice in a cell, the
      // later rays win.
      for (MeshRays& rays : cell.meshRayList) std::swap(kept.meshRayDict[rays.meshId], rays);
    }
    cityOcclusion().data = std::move(loaded);
  });
}

void OcclusionCulling::AddOrRemoveGameObject(const Ptr<SceneObject>& go, bool add) {
  if (!go) return;
  // A mesh that is hidden just now has to be unlinked as well.
  for (const Ptr<MeshRenderer>& renderer : go->componentsInChildren<MeshRenderer>(!add)) {
    // Measured from the parent of `go`, so the route begins with the name of `go` itself and does
    // not depend on where the building hangs.
    const std::string route = GetRoute(renderer->transform(), go->transform()->parent(), "/");
    for (auto& [meshId, mesh] : cityOcclusion().data.meshInfoDic) {
      if (mesh.meshNodeName != route) continue;
      // Nobody would show it again.
      if (!add && mesh.meshGo) mesh.meshGo->setActive(true);
      mesh.meshGo = add ? renderer->object() : nullptr;
      // Only the first mesh with this route is linked, so routes should be unique in the list.
      break;
    }
  }
}

std::string OcclusionCulling::GetRoute(const Ptr<Transform>& node, const Ptr<Transform>& root,
                                       const std::string& splitter) {
  // Climbs to the root first and adds names on the way back. Without a root it ends at the topmost
  // node.
  const Ptr<Transform>& parent = node->parent();
  return (parent && parent != root ? GetRoute(parent, root, splitter) + splitter : "") + node->object()->name();
}

void OcclusionCulling::onStart() {
  if (visiblityMeshJson && occlusionDataJson) return Load(visiblityMeshJson->bytes(), occlusionDataJson->bytes());
  cityOcclusion().data = {};
}

void OcclusionCulling::onFrame() {
  const CityVisibility& city = cityOcclusion().data;
  if (!enable) {
    // Shows everything once after switching off, then leaves the meshes alone until culling has
    // run again.
    if (!std::exchange(resetGoState, true)) city.ShowFrom(nullptr);
    return;
  }
  if (!cityOcclusion().meshGoInitilized || !mainCamera) return;
  resetGoState = false;
  const Vector3 eye = mainCamera->transform()->position();
  const std::optional<uint16_t> cellId = city.cellInfo.CellAt(eye.x, eye.z);
  // Outside the grid, or in a cell the file doesn't hold, there is no data, and all meshes are
  // shown.
  const auto cell = cellId ? city.occDataDic.find(*cellId) : city.occDataDic.end();
  const bool isKnown = cell != city.occDataDic.end();
  const int culled = city.ShowFrom(isKnown ? &cell->second : nullptr);
  if (debug && isKnown) Log::plain(concat("Total Culled: ", culled));
}

}  // namespace brelm
