#include "engine/picture/PaintQueue.h"

#include <atomic>
#include <thread>

#include "engine/base/ProcessState.h"
#include "engine/base/Threads.h"

namespace engine {
namespace {

constexpr int kRowsOfABand = 16;

struct Painters {
  const int count = static_cast<int>(std::clamp(std::thread::hardware_concurrency(), 1u, 16u));
  WorkerPool pool{count};
};

}  // namespace

PaintQueue::PaintQueue() { triangles_.swap(processState<Spare>().triangles); }

PaintQueue::~PaintQueue() {
  triangles_.clear();
  triangles_.swap(processState<Spare>().triangles);
}

void PaintQueue::finish() {
  std::vector<std::vector<const Waiting*>> bands;
  for (const Waiting& waiting : triangles_) {
    const size_t last = (waiting.triangle.top - 1) / kRowsOfABand;
    if (bands.size() <= last) bands.resize(last + 1);
    for (size_t band = waiting.triangle.bottom / kRowsOfABand; band <= last; ++band) bands[band].push_back(&waiting);
  }
  std::atomic<size_t> next = 0;
  const auto work = [&] {
    for (size_t band; (band = next++) < bands.size();) {
      const int bottom = static_cast<int>(band) * kRowsOfABand;
      for (const Waiting* waiting : bands[band])
        waiting->painter->fillRows(waiting->triangle, bottom, bottom + kRowsOfABand);
    }
  };
  if (!bands.empty()) {
    Painters& painters = processState<Painters>();
    for (int i = 1; i < painters.count; ++i) painters.pool.run(work);
    work();
    painters.pool.drain();
  }
  triangles_.clear();
  painters_.clear();
}

}  // namespace engine
