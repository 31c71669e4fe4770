#pragma once
#include "Ground.h"

namespace brelm {

/// Does the slow work of the start-up beside the main thread, once per process.
class CLoadThread : public Object {
 public:
  void Run();
  bool CheckLoadFinished() const;
};

}  // namespace brelm
