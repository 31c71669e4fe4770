#pragma once
#include "engine/render/surfaces/Texture.h"

namespace engine {

/// A texture that cameras and blits draw into.
///
/// Three ends are told apart: giving a temporary one back to the pool, releasing the memory of the graphics processor
/// (the next use makes it anew), and destroying the object.
class RenderTexture : public Texture {
 public:
  /// `depthBits` is 0, 16 or 24.
  explicit RenderTexture(int width = 1, int height = 1, int depthBits = 0, PixelFormat format = PixelFormat::Rgba32,
                         bool mipmaps = false, Shape shape = Shape::Flat, int layers = 1);

  int depthBits() const noexcept { return depthBits_; }
  /// Samples of a pixel.
  int antiAliasing = 1;

  /// Whether it has memory; drawing into it creates it. False when the device does not support the format.
  bool create();
  bool isCreated() const noexcept { return created_; }
  void release() noexcept { created_ = false; }
  // ---- The pool of temporary ones

  /// One that was given back and has the same size, depth and format, or a new one. Name and other settings are those
  /// of a new one; the content is whatever it was.
  static Ptr<RenderTexture> temporary(int width, int height, int depthBits = 0,
                                      PixelFormat format = PixelFormat::Rgba32);
  /// Giving back what is not out, or none, does nothing but a warning in the log.
  static void giveBack(const Ptr<RenderTexture>& texture);
  /// Taken and not given back.
  static int temporariesOut();

  /// What is drawn into outside of cameras; none is the screen.
  static Ptr<RenderTexture> active();
  static void setActive(const Ptr<RenderTexture>& texture);

 private:
  int depthBits_;
  bool created_ = false;
};

}  // namespace engine
