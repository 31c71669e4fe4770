#pragma once
#include <atomic>
#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "engine/picture/Rasterizer.h"

namespace engine {

/// What is to be painted, in order: canvases that are cleared, pictures that are copied, and triangles. All cores paint
/// it at once, each of them bands of rows, and every band in the order of the queue: so the picture is the one that a
/// single core would paint.
///
/// The queue knows nothing of the scene, which may go on meanwhile. It keeps its memory from one painting to the next:
/// to get it anew from the system took longer than the painting.
class PaintQueue {
 public:
  PaintQueue() = default;
  PaintQueue(const PaintQueue&) = delete;

  void clear(Canvas& canvas, const std::optional<Color>& color, bool depth);
  /// The canvas becomes that picture, which is of the same size; as clear as it is, or not at all.
  void copy(const Image& picture, Canvas& canvas, bool isOpaque);
  /// Keeps alive what the painting needs.
  void hold(std::shared_ptr<const void> needed) { held_.push_back(std::move(needed)); }

  /// Paints what waits, and is empty again.
  void finish();

 private:
  friend class Rasterizer;
  /// For whole rows of a canvas.
  struct Sweep {
    Canvas* canvas;
    const Image* picture = nullptr;
    bool isOpaque = false;
    std::optional<Color> color = {};
    bool depth = false;
    void fillRows(int bottom, int top) const;
  };
  /// The triangle or sweep of that number; a sweep has no painter.
  struct Task {
    const Rasterizer* painter;
    size_t number;
  };
  /// What is painted on one canvas, by bands. It begins when the phase before is done, whose canvas may be a texture
  /// of this one.
  struct Phase {
    const Canvas* canvas = nullptr;
    /// A canvas that is drawn with itself would be read by one core while another writes it.
    bool readsItself = false;
    std::vector<std::vector<Task>> bands;
    std::atomic<size_t> begun = 0, done = 0;
  };

  void add(const Rasterizer& painter, const Rasterizer::Triangle& triangle);
  void add(const Canvas& canvas, bool readsItself, const Task& task, int bottom, int top);
  void paint(Phase& phase) const;

  /// Copies, one for each style.
  std::deque<Rasterizer> painters_;
  std::vector<Rasterizer::Triangle> triangles_;
  std::vector<Sweep> sweeps_;
  /// Only the first ones are in use.
  std::deque<Phase> phases_;
  size_t phaseCount_ = 0;
  std::vector<std::shared_ptr<const void>> held_;
};

}  // namespace engine
