/*
 * Hands out the tiles of one level and keeps the page that says where each chunk lies. A request
 * finds the chunk's tile, or takes one off the list and puts it in a task; finishing the task
 * records the new tenant, writes the page and returns the tile. A tile is thus either in the list
 * or in one task, and its old tenant stays recorded until the task is done.
 */
#include "view/terrain/MipLevel.h"

namespace brelm {

MipLevel::MipLevel(int countX, int countY, int tileCount, int firstLayer, int totalTileCount)
    : countX(countX),
      countY(countY),
      firstLayer(firstLayer),
      texture32(kPageSide * kPageSide),
      chunks(static_cast<size_t>(countX * countY)),
      m_tenants(static_cast<size_t>(tileCount), kNone),
      m_entryOwners(texture32.size(), kNone),
      m_totalTileCount(totalTileCount) {
  for (int tile = 0; tile < tileCount; ++tile) tilesList.push_back(tile);
}

int MipLevel::EntryOf(int chunk) const {
  const auto [x, z] = ChunkToXZ(chunk);
  // With 64 chunks in a row, chunk 161 lies at x 33, z 2 and gets entry 2 * 32 + 1 = 65.
  return z % kPageSide * kPageSide + x % kPageSide;
}

std::list<int>::iterator MipLevel::FindReplaceTileNode() {
  // An unused tile has the tenant `kNone`, which is no wanted chunk, so it counts as free. The
  // caller has to fill `chunkIds` first.
  const auto tile = std::ranges::find_if(tilesList, [&](int one) { return !chunkIds.contains(m_tenants[one]); });
  return tile == tilesList.end() ? tilesList.begin() : tile;
}

bool MipLevel::DistributeTile(int chunk) {
  Chunk& wanted = chunks[chunk];
  if (wanted.inQueue) return true;
  if (wanted.tile != kNone) {
    tilesList.splice(tilesList.end(), tilesList, std::ranges::find(tilesList, wanted.tile));
    // A chunk that shares the entry may have taken it meanwhile.
    ActivatePageMipLevelTable(chunk);
    return true;
  }
  if (tilesList.empty()) return false;
  const auto tile = FindReplaceTileNode();
  const int displaced = m_tenants[*tile];
  if (displaced != kNone) chunks[displaced].tile = kNone;
  tasks.push_back({chunk, *tile, displaced});
  tilesList.erase(tile);
  wanted.inQueue = true;
  return true;
}

void MipLevel::ClearTasks() {
  for (const Task& task : std::exchange(tasks, {})) {
    if (task.unloadChunk != kNone) chunks[task.unloadChunk].tile = task.tile;
    chunks[task.chunk].inQueue = false;
    tilesList.push_front(task.tile);
  }
}

MipLevel::Task MipLevel::RenderAndUpdateTile() {
  // Needs a waiting task, so callers ask `TaskCount` before.
  const Task task = tasks.front();
  tasks.pop_front();
  // The displaced chunk may have come to another tile since, or have lost its entry to another chunk.
  if (const int old = task.unloadChunk; old != kNone && chunks[old].tile == kNone && m_entryOwners[EntryOf(old)] == old)
    texture32[EntryOf(old)] = Color::clear;
  chunks[task.chunk] = {task.tile, false};
  m_tenants[task.tile] = task.chunk;
  tilesList.push_back(task.tile);
  ActivatePageMipLevelTable(task.chunk);
  return task;
}

void MipLevel::ActivatePageMipLevelTable(int chunk) {
  Color entry = EncodeFloatRGB(static_cast<float>(LayerOf(chunk)) / static_cast<float>(m_totalTileCount));
  entry.a = 1;
  texture32[EntryOf(chunk)] = entry;
  m_entryOwners[EntryOf(chunk)] = chunk;
}

Color MipLevel::EncodeFloatRGB(float value) {
  const auto fraction = [](float number) { return number - std::floor(number); };
  // Layer 3 of 8 is 0.375: r becomes 95/255, g 159/255 and b 0.375. Taking off what the next
  // channel carries leaves r and g on whole byte steps, so storing them in bytes loses nothing.
  const float r = fraction(value), g = fraction(value * 255), b = fraction(value * 65025);
  return {r - g / 255, g - b / 255, b, 0};
}

float MipLevel::DecodeFloatRGBA(const Color& color) { return color.r + color.g / 255 + color.b / 65025; }

}  // namespace brelm
