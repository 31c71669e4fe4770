#pragma once
#include <atomic>

#include "Ground.h"
#include "engine/base/Threads.h"
#include "engine/math/Color.h"

namespace engine {
class Texture;
}

namespace brelm {

/// A square texture on its way to PVRTC. Its owner asks `m_comressDone` before it reads the bytes.
struct CCompressTexture : Object {
  std::vector<Color> m_uncompressColor;
  bool m_hasAlpha = false;
  int m_size = 0;
  std::vector<uint8_t> m_compressBytes;
  std::atomic<bool> m_comressDone{false};
};

/// Encodes textures as PVRTC on a thread of its own, one after the other.
class CMergeCompressTexture {
 public:
  static CMergeCompressTexture& Instance() { return processState<CMergeCompressTexture>(); }

  /// Reads the pixels inside the call.
  Ptr<CCompressTexture> AddComress(const Ptr<Texture>& texture);

 private:
  WorkerPool m_compressTextureThread{1, INT32_MAX};
};

}  // namespace brelm
