#pragma once
#include "core/settings/Constants.h"

namespace brelm {

/// Whether a closed window is worth its memory. The window manager itself releases every window when it closes.
class IWindowMemoryOptmizePolicy {
 public:
  virtual ~IWindowMemoryOptmizePolicy() = default;
  virtual bool ShouldDestroyWindowOnClose() const = 0;
};

/// Only devices with more than a gigabyte keep them.
class DefaultWindowMemoryOptmizePolicy : public IWindowMemoryOptmizePolicy {
 public:
  DefaultWindowMemoryOptmizePolicy() { Log::plain(concat("systemMemorySize:", systemMemorySize)); }
  bool ShouldDestroyWindowOnClose() const override { return systemMemorySize <= 1024; }

 private:
  int systemMemorySize = Constants::SYSTEM_MEMORY();
};

class AlwaysDestroyPossibleWindowPolicy : public IWindowMemoryOptmizePolicy {
 public:
  bool ShouldDestroyWindowOnClose() const override { return true; }
};

class AlwaysDontDestroyWindowPolicy : public IWindowMemoryOptmizePolicy {
 public:
  bool ShouldDestroyWindowOnClose() const override { return false; }
};

}  // namespace brelm
