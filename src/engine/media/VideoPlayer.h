#pragma once
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/media/VideoPlayback.h"

namespace engine {

class AudioSource;
class RenderTexture;

/// Plays a video into a texture.
class VideoPlayer : public VideoPlayback {
 public:
  /// How the video fills a target of another shape.
  enum class Aspect { None, FitVertically, FitHorizontally, FitInside, FitOutside, Stretch };

  /// A path or an address.
  std::string address;
  Ptr<RenderTexture> target;
  bool playsOnEnable = true;
  Aspect aspect = Aspect::FitInside;

  void setTrackCount(int count) { tracks_.resize(static_cast<size_t>(count)); }
  /// Throws IndexOutOfRange for a track beyond the count.
  const Ptr<AudioSource>& track(int index) const { return tracks_[index]; }
  void setTrack(int index, const Ptr<AudioSource>& source) { tracks_[index] = source; }

  using Notice = Delegate<void(const Ptr<VideoPlayer>&)>;
  Notice onReady, onEnded;
  /// With what went wrong.
  Delegate<void(const Ptr<VideoPlayer>&, const std::string&)> onFailed;

  void onEnable() override;

 protected:
  const std::string& source() const override { return address; }
  void onEvent(Event event, const std::string& message) override;

 private:
  List<Ptr<AudioSource>> tracks_;
};

}  // namespace engine
