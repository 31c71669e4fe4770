#pragma once
#include <deque>
#include <list>
#include <unordered_set>

#include "Ground.h"
#include "engine/math/Color.h"

namespace brelm {

/// One level of detail of the baked ground: which of its chunks lie in which of its tiles, and which wait to be drawn.
/// A chunk that needs a tile gets the one used longest ago that holds nothing wanted.
class MipLevel {
 public:
  /// The page is a window that wraps round: chunks so far apart share an entry.
  static constexpr int kPageSide = 32, kNone = -1;

  struct Task {
    int chunk, tile;
    /// Who had the tile before.
    int unloadChunk;
  };

  /// Its tiles are the layers from `firstLayer` on, of so many in all.
  MipLevel(int countX, int countY, int tileCount, int firstLayer, int totalTileCount);

  /// Queues a task unless the chunk has one, or a tile. False when all tiles wait in tasks.
  bool DistributeTile(int chunk);
  /// Nothing was drawn yet, so displaced chunks get their tiles back.
  void ClearTasks();
  /// Takes the oldest task as done, and enters it in the page.
  Task RenderAndUpdateTile();
  int TaskCount() const { return static_cast<int>(tasks.size()); }
  /// Of the texture arrays, or `kNone` while the chunk is not baked.
  int LayerOf(int chunk) const { return chunks[chunk].tile == kNone ? kNone : firstLayer + chunks[chunk].tile; }

  std::pair<int, int> ChunkToXZ(int chunk) const { return {chunk % countX, chunk / countX}; }

  /// A share of 1 in three bytes, and back.
  static Color EncodeFloatRGB(float value);
  static float DecodeFloatRGBA(const Color& color);

  const int countX, countY, firstLayer;
  /// What the present generation wants.
  std::unordered_set<int> chunkIds;
  /// For each chunk its layer as a share of all; alpha 0 marks an empty entry.
  List<Color> texture32;

 private:
  struct Chunk {
    int tile = kNone;
    bool inQueue = false;
  };
  /// The tile used longest ago that holds nothing wanted, or else the one used longest ago.
  std::list<int>::iterator FindReplaceTileNode();
  int EntryOf(int chunk) const;
  void ActivatePageMipLevelTable(int chunk);

  List<Chunk> chunks;
  /// The chunk in each tile, and the chunk that each entry of the page speaks of.
  List<int> m_tenants, m_entryOwners;
  /// Tiles that wait in no task, the one used longest ago first.
  std::list<int> tilesList;
  std::deque<Task> tasks;
  int m_totalTileCount;
};

}  // namespace brelm
