#pragma once

namespace engine {

/// What becomes of a model's animation while no camera sees the model.
enum class CullingMode {
  AlwaysAnimate,
  /// Time goes on, only the bones rest.
  CullUpdateTransforms,
  /// Everything stands still.
  CullCompletely,
};

}  // namespace engine
