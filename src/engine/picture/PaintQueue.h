#pragma once
#include <deque>
#include <vector>

#include "engine/picture/Rasterizer.h"

namespace engine {

/// Triangles that wait to be filled by all cores at once. Each core takes bands of rows and fills every band in the
/// order of the queue, so the picture is the one that a single core would paint.
class PaintQueue {
 public:
  /// A queue takes over the memory of the one before: to get it anew from the system took longer than the painting.
  PaintQueue();
  ~PaintQueue();

  /// Fills what waits. Until then the textures and canvases of the triangles must stay as they are.
  void finish();

 private:
  friend class Rasterizer;
  struct Waiting {
    const Rasterizer* painter;
    Rasterizer::Triangle triangle;
  };
  struct Spare {
    std::vector<Waiting> triangles;
  };

  /// Copies, one for each style.
  std::deque<Rasterizer> painters_;
  std::vector<Waiting> triangles_;
};

}  // namespace engine
