#pragma once
#include <optional>
#include <span>

#include "Ground.h"

namespace brelm {

/// The ways from a cell to one hidden mesh. Each ray is 3 bits that count its blockers, and 9 bits for each one's id.
struct MeshRays {
  uint16_t meshId = 0, numRays = 0;
  std::string rayList;
};

/// What is seen from one cell of the grid.
struct OcclusionData {
  uint16_t cellId = 0;
  List<MeshRays> meshRayList;
  /// A bit for each mesh, from the lowest of each byte.
  std::string occlusionData;
};

/// Where a building stands in the tree of its scene.
struct BuildingInfo {
  int buildingId = 0;
  std::string sceneNodePath;
};

/// Square cells over the ground, numbered row by row.
struct CellInfo {
  float cellMinX = 0, cellMinZ = 0, cellSize = 0;
  uint16_t cellCountX = 0;

  /// Nothing outside the grid.
  std::optional<uint16_t> CellAt(float x, float z) const;
};

/// The file of a city's visibility, without its compression.
struct OcclusionDataBatch : CellInfo {
  /// Throws FormatError for a file that is cut short or counts more than it holds.
  static OcclusionDataBatch DeSerializeOcclusionData(std::string_view bytes);
  std::string SerializeOcclusionData() const;

  /// Meshes beyond the end are visible.
  static bool IsMeshVisible(std::string_view visibility, int meshId);
  /// Bits count from the highest of each byte; beyond the end they read 0.
  static uint16_t GetBits(std::string_view bytes, size_t position, int count);
  static void SetBits(std::string& bytes, size_t position, uint16_t value, int count);

  List<OcclusionData> occlusionDataList;
};

}  // namespace brelm
