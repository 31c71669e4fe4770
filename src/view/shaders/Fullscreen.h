#pragma once
#include "Ground.h"

namespace engine {
class Material;
class RenderTexture;
}  // namespace engine

namespace brelm {

/// One pass of a material over the whole active target, whatever camera is drawing.
struct Fullscreen {
  /// A single triangle that reaches beyond the edges; its texture coordinates run from 0 to 1 over what is seen.
  static void DrawTriangle(const Ptr<Material>& material, int pass, bool clearsColor);
  /// A quad from (0, 0) to (1, 1). `depth` is whose depth buffer takes part; none is the target's own.
  static void DrawQuad(const Ptr<Material>& material, int pass, bool clearsColor,
                       const Ptr<RenderTexture>& depth = nullptr);
};

}  // namespace brelm
