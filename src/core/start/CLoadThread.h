#pragma once
#include <memory>

#include "Ground.h"
#include "engine/base/Threads.h"

namespace brelm {

/// Does the slow work of the start-up beside the main thread, once per process: it tries out the messages' codec and
/// reads the banned words.
class CLoadThread : public Object {
 public:
  void Run();
  /// From then on true in every loading thread of the process.
  bool CheckLoadFinished() const;
  /// Waits for the work to end.
  void Close() { m_thread = nullptr; }

 private:
  static void Main();
  static void BeginPack();
  static void BeginLoadTable();
  std::unique_ptr<engine::Worker> m_thread;
};

}  // namespace brelm
