/*
 * Collects sweeps and triangles as numbered tasks, sorted into phases by canvas and within these
 * into bands of rows, and paints them when finish is called. Each thread walks through the phases
 * in order, takes bands until none is left, and waits for the last one before it goes on.
 * Canvases, pictures and textures must therefore live until finish returns.
 */
#include "engine/picture/PaintQueue.h"

#include <cstring>
#include <thread>

#include "engine/base/ProcessState.h"
#include "engine/base/Threads.h"

namespace engine {
namespace {

constexpr int kRowsOfABand = 16;

// The count includes the thread that calls finish, and is at least 1 since hardware_concurrency
// may return 0. It stands before the pool, which is built from it.
struct Painters {
  const int count = static_cast<int>(std::clamp(std::thread::hardware_concurrency(), 1u, 16u));
  WorkerPool pool{count};
};

}  // namespace

// ---- What is to be done

void PaintQueue::clear(Canvas& canvas, const std::optional<Color>& color, bool depth) {
  sweeps_.push_back({.canvas = &canvas, .color = color, .depth = depth});
  add(canvas, false, {nullptr, sweeps_.size() - 1}, 0, canvas.image.height);
}

void PaintQueue::copy(const Image& picture, Canvas& canvas, bool isOpaque) {
  sweeps_.push_back({.canvas = &canvas, .picture = &picture, .isOpaque = isOpaque});
  add(canvas, false, {nullptr, sweeps_.size() - 1}, 0, canvas.image.height);
}

void PaintQueue::add(const Rasterizer& painter, const Rasterizer::Triangle& triangle) {
  triangles_.push_back(triangle);
  const bool readsItself = painter.style_.texture == &painter.canvas_.image;
  add(painter.canvas_, readsItself, {&painter, triangles_.size() - 1}, triangle.bottom, triangle.top);
}

void PaintQueue::add(const Canvas& canvas, bool readsItself, const Task& task, int bottom, int top) {
  const Phase* last = phaseCount_ > 0 ? &phases_[phaseCount_ - 1] : nullptr;
  // Only the latest phase can grow: going from canvas A to B and back to A makes three phases,
  // which keeps the order between them.
  if (!last || last->canvas != &canvas || last->readsItself != readsItself) {
    if (++phaseCount_ > phases_.size()) phases_.emplace_back();
    Phase& next = phases_[phaseCount_ - 1];
    next.canvas = &canvas;
    next.readsItself = readsItself;
    next.bands.resize(readsItself ? 1 : (canvas.image.height + kRowsOfABand - 1) / kRowsOfABand);
  }
  std::vector<std::vector<Task>>& bands = phases_[phaseCount_ - 1].bands;
  if (readsItself) return bands[0].push_back(task);
  // The top row is exclusive: rows 10 up to 33 go into bands 0, 1 and 2.
  for (int band = bottom / kRowsOfABand; band <= (top - 1) / kRowsOfABand; ++band) bands[band].push_back(task);
}

// ---- Painting

void PaintQueue::finish() {
  const auto work = [this] {
    for (size_t i = 0; i < phaseCount_; ++i) paint(phases_[i]);
  };
  if (phaseCount_ > 0) {
    Painters& painters = processState<Painters>();
    for (int i = 1; i < painters.count; ++i) painters.pool.run(work);
    work();
    // Helpers still read phases and tasks until they have left work, so nothing may be reset
    // before this.
    painters.pool.drain();
  }
  for (size_t i = 0; i < phaseCount_; ++i) {
    for (std::vector<Task>& band : phases_[i].bands) band.clear();
    // By now begun is beyond the number of bands, as each thread counts once more to learn that
    // none is left.
    phases_[i].begun = phases_[i].done = 0;
  }
  phaseCount_ = 0;
  painters_.clear();
  triangles_.clear();
  sweeps_.clear();
  held_.clear();
}

/// Whoever comes here helps. The phase has ended when all bands are done, also if some core never came.
void PaintQueue::paint(Phase& phase) const {
  const size_t count = phase.bands.size();
  // The atomic increment gives each band to one thread, so no two write the same rows.
  for (size_t band; (band = phase.begun++) < count;) {
    const int bottom = static_cast<int>(band) * kRowsOfABand;
    const int top = phase.readsItself ? phase.canvas->image.height : bottom + kRowsOfABand;
    for (const Task& task : phase.bands[band]) {
      if (task.painter) {
        task.painter->fillRows(triangles_[task.number], bottom, top);
      } else {
        // The last band may reach beyond the canvas. Triangles are held to their own top in
        // fillRows, sweeps are not.
        sweeps_[task.number].fillRows(bottom, std::min(top, phase.canvas->image.height));
      }
    }
    if (++phase.done == count) phase.done.notify_all();
  }
  for (size_t done; (done = phase.done) < count;) phase.done.wait(done);
}

void PaintQueue::Sweep::fillRows(int bottom, int top) const {
  // Rows run from the top.
  const size_t width = canvas->image.width, first = width * (canvas->image.height - top),
               count = width * (top - bottom);
  uint8_t* const pixels = &canvas->image.pixels[first * 4];
  if (picture) std::memcpy(pixels, &picture->pixels[first * 4], count * 4);
  for (size_t i = 0; isOpaque && i < count; ++i) pixels[i * 4 + 3] = 255;
  if (color) {
    const auto bytes = color->bytes();
    for (size_t i = 0; i < count; ++i) std::memcpy(pixels + i * 4, bytes.data(), 4);
  }
  // Depth 1 is the far end, so whatever is drawn next up to there passes the test.
  if (depth) std::fill_n(&canvas->depth[first], count, 1.0f);
}

}  // namespace engine
