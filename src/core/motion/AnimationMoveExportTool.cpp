/*
 * Reads and writes two binary tables: the movement clips of each weapon set's animation states,
 * and the lengths of named animations. Loading fetches a file and hands it to the matching Decode
 * function; exporting passes the bytes of the matching Encode function through GlobalCrypto and
 * writes them. In the movement table the clips come first and the states refer to them by hash, so
 * decoding needs the clips before the states. Each Encode and Decode pair must keep the same order
 * of fields.
 */
#include "core/motion/AnimationMoveExportTool.h"

#include "core/files/ByteReader.h"
#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "engine/device/FileStore.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

constexpr size_t kNumberSize = sizeof(int32_t);

VInt readFixed(ByteReader& reader) { return VInt::Raw(reader.ReadInt32()); }

Ptr<AnimationMoveClipInfo> ReadAnimationClipInfo(ByteReader& reader) {
  const auto clip = make<AnimationMoveClipInfo>();
  clip->m_nameHash = reader.ReadInt32();
  clip->m_length = readFixed(reader);
  clip->m_keys.resize(static_cast<size_t>(reader.ReadCount(3 * kNumberSize)));
  for (KeyFrameData& key : clip->m_keys) {
    // The order X, Z, time is the one EncodeMoves writes; each key takes 3 * 4 = 12 bytes.
    for (VInt* value : {&key.m_valueX, &key.m_valueZ, &key.m_time}) *value = readFixed(reader);
  }
  return clip;
}

Ptr<AnimationMoveExportInfo> ReadAnimationInfo(ByteReader& reader, const AnimationMoveExportTool::Clips& clips) {
  const auto info = make<AnimationMoveExportInfo>();
  for (int left = reader.ReadCount(2 * kNumberSize); left > 0; --left) {
    const int32_t state = reader.ReadInt32();
    // The hash is read even when no clip has it, which keeps the reader in step; such a state is
    // left out.
    if (const auto* clip = clips.get(reader.ReadInt32())) info->m_states.add(state, *clip);
  }
  return info;
}

/// Its length comes first, seven bits to a byte.
std::string readName(ByteReader& reader) {
  size_t length = 0;
  // Five bytes of seven bits cover a 32-bit length. 0xAC 0x02 gives 0x2C + (2 << 7) = 44 + 256 =
  // 300.
  for (int shift = 0; shift < 35; shift += 7) {
    const uint8_t byte = reader.ReadByte();
    length |= size_t{byte & 0x7fu} << shift;
    if (byte < 0x80) return std::string(reader.ReadBytes(length));
  }
  throw FormatError("the length of a name has no end");
}

void writeName(std::string& bytes, const std::string& name) {
  size_t length = name.size();
  // The cast keeps the lowest byte, with the top bit set to say that more follow: 300 becomes
  // 0xAC, then 0x02.
  for (; length >= 0x80; length >>= 7) bytes += static_cast<char>(length | 0x80);
  bytes += static_cast<char>(length) + name;
}

template <class Table>
Table loadAnimationFile(const std::string& fileName, Table (*decode)(std::string_view)) {
  // A file without content gives an empty table, and so does a damaged one after a line in the
  // log; other errors pass through.
  try {
    const std::string bytes = TableLoader::Instance()->Load(fileName, true).value_or("");
    return bytes.empty() ? Table() : decode(bytes);
  } catch (const FormatError& error) {
    Log::error(concat(fileName, " is damaged: ", error.what()));
    return {};
  }
}

void exportAnimationFile(const std::string& fileName, const std::string& bytes) {
  FileStore::write(concat(FilePathTool::StreamPath(), "/", fileName), GlobalCrypto::Encrypte(bytes));
}

}  // namespace

AnimationMoveExportTool::Infos AnimationMoveExportTool::DecodeMoves(std::string_view bytes) {
  ByteReader reader(bytes);
  Clips clips;
  // The smallest clip is 12 bytes: hash, length and a key count of 0.
  for (int left = reader.ReadCount(3 * kNumberSize); left > 0; --left) {
    const auto clip = ReadAnimationClipInfo(reader);
    clips.add(clip->m_nameHash, clip);
  }
  Infos infos;
  for (int left = reader.ReadCount(2 * kNumberSize); left > 0; --left) {
    const int32_t weaponSet = reader.ReadInt32();
    infos.add(weaponSet, ReadAnimationInfo(reader, clips));
  }
  return infos;
}

std::string AnimationMoveExportTool::EncodeMoves(const Infos& infos, const Clips& clips) {
  std::string bytes;
  const auto write = [&](std::initializer_list<int32_t> numbers) {
    for (const int32_t number : numbers) appendLittleEndian(bytes, number);
  };
  write({clips.count()});
  for (const auto& [hash, clip] : clips) {
    write({clip->m_nameHash, clip->m_length.v(), clip->m_keys.count()});
    for (const KeyFrameData& key : clip->m_keys) write({key.m_valueX.v(), key.m_valueZ.v(), key.m_time.v()});
  }
  write({infos.count()});
  for (const auto& [weaponSet, info] : infos) {
    write({weaponSet, info->m_states.count()});
    // Only the hash is stored, so a state whose clip is not in clips as well is lost when the
    // table is decoded.
    for (const auto& [state, clip] : info->m_states) write({state, clip->m_nameHash});
  }
  return bytes;
}

AnimationMoveExportTool::Lengths AnimationMoveExportTool::DecodeLengths(std::string_view bytes) {
  ByteReader reader(bytes);
  Lengths lengths;
  // The smallest entry is 5 bytes: one for the length of an empty name and four for the number.
  for (int left = reader.ReadCount(1 + kNumberSize); left > 0; --left) {
    const std::string name = readName(reader);
    lengths[name] = readFixed(reader);
  }
  return lengths;
}

std::string AnimationMoveExportTool::EncodeLengths(const Lengths& lengths) {
  std::string bytes;
  appendLittleEndian(bytes, lengths.count());
  for (const auto& [name, length] : lengths) {
    writeName(bytes, name);
    appendLittleEndian(bytes, length.v());
  }
  return bytes;
}

AnimationMoveExportTool::Infos AnimationMoveExportTool::LoadAnimationMoveData(const std::string& fileName) {
  return loadAnimationFile(fileName, &DecodeMoves);
}

AnimationMoveExportTool::Lengths AnimationMoveExportTool::LoadYunJingAnimationLengthData(const std::string& fileName) {
  return loadAnimationFile(fileName, &DecodeLengths);
}

void AnimationMoveExportTool::ExportAnimationMoveData(const std::string& fileName, const Infos& animationInfoDic,
                                                      const Clips& clipInfoDic) {
  exportAnimationFile(fileName, EncodeMoves(animationInfoDic, clipInfoDic));
}

void AnimationMoveExportTool::ExportYunJingAnimationLengthData(const std::string& fileName, const Lengths& infoDic) {
  exportAnimationFile(fileName, EncodeLengths(infoDic));
}

}  // namespace brelm
