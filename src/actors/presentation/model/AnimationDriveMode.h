#pragma once

namespace brelm {

/// What moves a model: its bones, or movements that were baked into a texture.
enum class AnimationDriveMode { Animator = 0, BoneBake = 1 };

}  // namespace brelm
