#pragma once
#include "Ground.h"
#include "engine/base/Ptr.h"

namespace engine {
class Material;
class RenderTexture;
}  // namespace engine

namespace brelm {

/// Smooths the edges of a finished picture.
class FXAA {
 public:
  struct State {
    bool FxaaEnabled = false;
    Ptr<Material> FxaaMaterial;
  };
  static State& Shared();

  /// Does nothing while it is switched off. Input and output may be the same; `tempoRT` is a target of the caller's to
  /// go through.
  static void DoFxaa(const Ptr<RenderTexture>& input, const Ptr<RenderTexture>& output, bool isUI,
                     const Ptr<RenderTexture>& tempoRT = nullptr);
};

}  // namespace brelm
