#pragma once
#include <optional>

#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class Mesh;
class Renderer;
class Texture;
}  // namespace engine

namespace brelm {

/// Bakes the ground round the hero into tiles, finer near him and coarser further off, so that its shader reads one
/// tile through a small page table where it would blend many layers.
///
/// The ground is cut into sectors; a chunk of level m is 2^m sectors wide, and the coarsest level is always baked
/// whole. Work is done only when the camera enters another sector.
class PVT : public Component {
 public:
  static constexpr int mipLevelMax = 3;
  struct State {
    /// Nothing is baked finely while it is zero.
    Vector3 heroPostion;
    /// A device that cannot do it switches it off again.
    bool enablePVT = false;
  };
  static State& Shared() { return processState<State>(); }

  static bool CheckSupport();
  void InitializeOnce();
  /// Wants the sectors within the radius of the hero, beyond his neighbours only those ahead; all of them below 1.
  void GenerateTask(int radius, bool clearPreviousTask);
  /// With one draw. A number below 0 is all that wait.
  void ProcessTask(int tilePerFrame);

  PVT();
  ~PVT() override;
  void onEnable() override { InitializeOnce(); }
  void onLateFrame() override;
  void onDisable() override;

  Ptr<Renderer> mTerrainRender;
  /// Pieces of ground that share this.
  int terrainCountX = 1, terrainCountZ = 1;
  int sectorCountXPerTerrain = 64, sectorCountZPerTerrain = 64, sectorPerTileX = 1, sectorPerTileY = 1;
  /// Texels that a tile has of its neighbours on each side.
  float borderOffset = 0;
  /// In sectors from the hero, where each level begins.
  Vector4 lodStartDist{0, 5, 7, 8};
  /// For each level; the coarsest gets one for each of its chunks.
  List<int> tileCounts{49, 46, 30, 64};

 private:
  struct Sector {
    int x, z;
    bool operator==(const Sector&) const = default;
  };
  struct Baked;

  void CreateLevels();
  void CreateTextures();
  void TellTerrain() const;
  Sector SectorCount() const;
  /// Not held to the ground.
  Sector GetSector(const Vector3& position) const;
  /// The nearest first.
  List<Sector> UpdateSectors(Sector camera, int radius);
  int DistanceToHero(Sector sector) const;
  int LevelOf(Sector sector) const;
  int SectorIndexToChunkIndex(Sector sector, int level) const;
  /// The chunk's part of its piece of ground, with the border: scale and offset.
  Vector4 TileRectangle(int level, int chunk) const;
  void DrawTiles(const std::vector<float>& layers, const std::vector<Vector4>& rectangles) const;

  /// None until it is initialised.
  std::unique_ptr<Baked> m_baked;
  Sector heroSector{-1, -1}, prevLookDir{0, 0};
  /// The camera's, at the last generation.
  std::optional<Sector> lastSector;
};

}  // namespace brelm
