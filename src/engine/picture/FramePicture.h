#pragma once
#include <string>

namespace engine {

struct Image;

/// Shows to people what the layer holds: draws anew, with a rasterizer of its own, all that the last frame has drawn.
///
/// Shaders are not run. A surface shows its main texture in its colours, lit by the scene's sun and ambient light if it
/// has normals. A texture that is missing shows a checkerboard. Text stands where the labels have placed it, each
/// character in the width that was measured.
class FramePicture {
 public:
  /// What can be shown on top of it.
  struct Extras {
    bool colliders = false;
    bool names = false;
  };

  /// Has cameras note all that a picture needs, and lets the game read what it has drawn. To be called before the frame
  /// that a picture is wanted of.
  static void prepare();

  /// The screen.
  static Image take(const Extras& extras);
  static Image take();
  /// The same as a PNG file. Throws IoError.
  static void save(const std::string& file, const Extras& extras);
  static void save(const std::string& file) { save(file, {}); }
};

}  // namespace engine
