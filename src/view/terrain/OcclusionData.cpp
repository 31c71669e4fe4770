/*
 * Reads and writes the visibility file, and looks up cells and single bits in it. The grid comes
 * first, then the counted cells, each with its counted meshes and its visibility bytes; reader and
 * writer have to keep the same order and number sizes. Every read goes through one bounds check,
 * so a damaged file ends in an exception.
 */
#include "view/terrain/OcclusionData.h"

#include <bit>
#include <cmath>
#include <cstring>

namespace brelm {
namespace {

static_assert(std::endian::native == std::endian::little, "the file's numbers are copied as they are");

// Walks through the bytes from front to back. It holds only a view, so the bytes have to outlive
// it.
class CellReader {
 public:
  explicit CellReader(std::string_view bytes) : m_left(bytes) {}

  template <class T>
  void Read(T& value) {
    // Copied bytewise, since numbers in the file may lie at addresses that don't suit their type.
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
  }
  void Read(std::string& bytes) { bytes = Take(ReadCount()); }
  /// Each thing that is counted takes at least a byte.
  size_t ReadCount() {
    int32_t count = 0;
    Read(count);
    // The sign is tested first, as a negative count would turn into a huge size.
    if (count < 0 || static_cast<size_t>(count) > m_left.size())
      throw FormatError(concat("the occlusion data counts ", count, " things in ", m_left.size(), " bytes"));
    return static_cast<size_t>(count);
  }

 private:
  std::string_view Take(size_t size) {
    if (size > m_left.size()) throw FormatError("the occlusion data is cut short");
    // Moves the rest into `m_left` and cuts the wanted piece from what was there before.
    return std::exchange(m_left, m_left.substr(size)).substr(0, size);
  }
  std::string_view m_left;
};

template <class T>
void writeCellValue(std::string& file, T value) {
  file.append(reinterpret_cast<const char*>(&value), sizeof value);
}

void writeCellBytes(std::string& file, const std::string& bytes) {
  writeCellValue(file, static_cast<int32_t>(bytes.size()));
  file += bytes;
}

}  // namespace

std::optional<uint16_t> CellInfo::CellAt(float x, float z) const {
  // Written as a negation so that a cell size that is not a number is refused too.
  if (!(cellSize > 0)) return std::nullopt;
  // Rounding down puts a point just left of the grid in column -1; a plain cast would put it in
  // column 0.
  const double column = std::floor((x - cellMinX) / cellSize), row = std::floor((z - cellMinZ) / cellSize);
  const double id = column + row * cellCountX;
  // With cells of 10, 5 to a row and the grid at 0, the point (23, 11) gives column 2, row 1 and
  // id 7. A column past the row's end has to be refused, or it would name a cell of the next row.
  // Rows have no upper bound here except that the id must fit 16 bits.
  if (!(column >= 0 && column < cellCountX && row >= 0 && id <= UINT16_MAX)) return std::nullopt;
  return static_cast<uint16_t>(id);
}

OcclusionDataBatch OcclusionDataBatch::DeSerializeOcclusionData(std::string_view bytes) {
  CellReader file(bytes);
  OcclusionDataBatch batch;
  file.Read(batch.cellMinX);
  file.Read(batch.cellMinZ);
  file.Read(batch.cellSize);
  file.Read(batch.cellCountX);
  for (size_t cells = file.ReadCount(); cells > 0; --cells) {
    OcclusionData& cell = batch.occlusionDataList.emplace_back();
    file.Read(cell.cellId);
    for (size_t meshes = file.ReadCount(); meshes > 0; --meshes) {
      MeshRays& rays = cell.meshRayList.emplace_back();
      file.Read(rays.meshId);
      file.Read(rays.numRays);
      file.Read(rays.rayList);
    }
    file.Read(cell.occlusionData);
  }
  return batch;
}

std::string OcclusionDataBatch::SerializeOcclusionData() const {
  std::string file;
  for (const float value : {cellMinX, cellMinZ, cellSize}) writeCellValue(file, value);
  writeCellValue(file, cellCountX);
  writeCellValue<int32_t>(file, occlusionDataList.count());
  for (const OcclusionData& cell : occlusionDataList) {
    writeCellValue(file, cell.cellId);
    writeCellValue<int32_t>(file, cell.meshRayList.count());
    for (const MeshRays& rays : cell.meshRayList) {
      writeCellValue(file, rays.meshId);
      writeCellValue(file, rays.numRays);
      writeCellBytes(file, rays.rayList);
    }
    writeCellBytes(file, cell.occlusionData);
  }
  return file;
}

bool OcclusionDataBatch::IsMeshVisible(std::string_view visibility, int meshId) {
  // A negative id becomes a huge index here and so counts as visible.
  const auto bit = static_cast<size_t>(meshId);
  return bit / 8 >= visibility.size() || (static_cast<uint8_t>(visibility[bit / 8]) >> bit % 8 & 1);
}

uint16_t OcclusionDataBatch::GetBits(std::string_view bytes, size_t position, int count) {
  const auto at = [&](size_t index) { return index < bytes.size() ? static_cast<uint8_t>(bytes[index]) : 0; };
  // Two bytes are enough while the offset in the first byte plus `count` is at most 16, so 9 bits
  // fit at any position. For 3 bits at position 6 the shift is 16 - 6 - 3 = 7.
  const int twoBytes = at(position / 8) << 8 | at(position / 8 + 1);
  return static_cast<uint16_t>(twoBytes >> (16 - static_cast<int>(position % 8) - count) & ((1 << count) - 1));
}

// Writes the value's highest bit first and grows the string with zeros as needed. Bits are only
// ever added, so the target has to be 0 before.
void OcclusionDataBatch::SetBits(std::string& bytes, size_t position, uint16_t value, int count) {
  for (; count-- > 0; ++position) {
    if (position / 8 >= bytes.size()) bytes.resize(position / 8 + 1);
    bytes[position / 8] = static_cast<char>(bytes[position / 8] | (value >> count & 1) << (7 - position % 8));
  }
}

}  // namespace brelm
