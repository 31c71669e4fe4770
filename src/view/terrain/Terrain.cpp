/*
 * Makes the terrain's types known to the engine in one call: a system for impostors, and
 * components under the text names given here. Each field pairs such a name with a pointer to a
 * member, so renaming the member in C++ leaves the registered name as it was. Nothing is created
 * or run here.
 */
#include "view/terrain/Terrain.h"

#include "core/systems/RegisterSystem.h"
#include "engine/assets/DataFile.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/ComponentClass.h"
#include "view/terrain/ImpostorDrawCall.h"
#include "view/terrain/ImpostorSys.h"
#include "view/terrain/OcclusionCulling.h"
#include "view/terrain/PVT.h"

namespace brelm {

void registerTerrain() {
  RegisterSystem<ImpostorSys>();
  registerComponent<ImpostorDrawCall>("ImpostorDrawCall");
  registerComponent<ImpostorSetterMono>("ImpostorSetterMono").field("m_disCutCof", &ImpostorSetterMono::m_disCutCof);
  registerComponent<OcclusionCulling>("OcclusionCulling")
      .field("enable", &OcclusionCulling::enable)
      .field("debug", &OcclusionCulling::debug)
      .field("mainCamera", &OcclusionCulling::mainCamera)
      .field("visiblityMeshJson", &OcclusionCulling::visiblityMeshJson)
      .field("occlusionDataJson", &OcclusionCulling::occlusionDataJson);
  // These are the settings of one component. The hero's position and the switch enablePVT are not
  // among them, since they lie in PVT::State, which is reached through PVT::Shared() and not
  // through an instance.
  registerComponent<PVT>("PVT")
      .field("mTerrainRender", &PVT::mTerrainRender)
      .field("terrainCountX", &PVT::terrainCountX)
      .field("terrainCountZ", &PVT::terrainCountZ)
      .field("sectorCountXPerTerrain", &PVT::sectorCountXPerTerrain)
      .field("sectorCountZPerTerrain", &PVT::sectorCountZPerTerrain)
      .field("sectorPerTileX", &PVT::sectorPerTileX)
      .field("sectorPerTileY", &PVT::sectorPerTileY)
      .field("borderOffset", &PVT::borderOffset)
      .field("lodStartDist", &PVT::lodStartDist)
      .field("tileCounts", &PVT::tileCounts);
}

}  // namespace brelm
