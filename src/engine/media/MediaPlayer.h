#pragma once
#include "engine/base/Delegate.h"
#include "engine/media/VideoPlayback.h"

namespace engine {

/// The second player of videos: it is told where a file lies, reports all events to one listener, and hands out its
/// pictures, which a MediaTexture brings to a widget.
class MediaPlayer : public VideoPlayback {
 public:
  /// Where a path leads. Paths are whole in any case.
  enum class Location { Absolute = 0, Package = 2, Persistent = 4 };
  static constexpr int kNoError = 0;
  static constexpr int kLoadingFailed = 100;

  /// With an error code, which is `kNoError` unless the event is Failed.
  using Listener = Delegate<void(const Ptr<MediaPlayer>&, Event, int)>;
  Listener listener;
  /// Whether pictures are spread evenly over the frames.
  bool resamples = false;
  /// 0 to 1.
  float volume = 1;

  /// Ends the present video. False when the path is empty.
  bool open(Location location, const std::string& path, bool playNow);
  const std::string& path() const noexcept { return path_; }
  Location location() const noexcept { return location_; }
  /// Whether the video is ready.
  bool canPlay() const noexcept { return picture() != nullptr; }

  /// To the beginning; it plays on if it was playing.
  using VideoPlayback::rewind;
  double milliseconds() const noexcept { return static_cast<double>(time()) * 1000; }
  /// Gives the memory of the picture back.
  void releasePicture() { dropPicture(); }
  /// What the code means.
  static std::string errorText(int code);

 protected:
  const std::string& source() const override { return path_; }
  void onEvent(Event event, const std::string& message) override;

 private:
  std::string path_;
  Location location_ = Location::Absolute;
};

}  // namespace engine
