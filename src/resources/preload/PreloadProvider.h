#pragma once
#include "Ground.h"

namespace brelm {

class PreloadResourceCollector;

/// What providers see of the situation.
struct PreloadContext {
  /// Of the device, in megabytes.
  int memory = 0;
  int mapType = 0, mapId = 0, mapLevelId = 0;

  bool IsLowMemoryDevice() const { return memory <= 1024; }
  /// The player has no account of his own yet.
  bool IsGuideLevel() const;
};

/// Knows what one corner of the game will need.
class PreloadProvider : public Object {
 public:
  virtual void Collect(PreloadResourceCollector& collector, const PreloadContext& ctx, bool isGameStart) = 0;
  /// For the map that is being entered. Everywhere but in cities, unless overridden.
  virtual bool IsEnable(const PreloadContext& ctx) const;
  virtual bool CheckNeedLoadWhenGameStart() const { return false; }
};

}  // namespace brelm
