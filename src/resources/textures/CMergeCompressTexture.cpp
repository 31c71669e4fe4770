#include "resources/textures/CMergeCompressTexture.h"

#include "engine/render/surfaces/Texture.h"
#include "resources/textures/PvrtcCompress.h"

namespace brelm {

Ptr<CCompressTexture> CMergeCompressTexture::AddComress(const Ptr<Texture>& texture) {
  const auto job = make<CCompressTexture>();
  job->m_uncompressColor = texture->pixels();
  job->m_hasAlpha = texture->format() == PixelFormat::Rgba32;
  job->m_size = texture->width();
  m_compressTextureThread.run([job] {
    job->m_compressBytes = job->m_hasAlpha
                               ? PvrtcCompress::EncodeRgba4Bpp(job->m_uncompressColor, job->m_size)
                               : PvrtcCompress::EncodeRgb4Bpp(job->m_uncompressColor, job->m_size, job->m_size);
    job->m_comressDone = true;
  });
  return job;
}

}  // namespace brelm
