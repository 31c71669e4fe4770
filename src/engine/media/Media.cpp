/*
 * Makes the classes of this folder known by name, with their fields, properties and methods, and
 * ties them to asset loading and the frame. registerMedia is the way in: it registers the sound
 * classes, calls registerVideo for the video classes, adds the file endings of clips and mixers,
 * and last puts the two advanceAll steps into the frame loop, which move the time of sources and
 * videos on.
 */
#include "engine/media/Media.h"

#include "engine/assets/AssetKind.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioListener.h"
#include "engine/media/AudioSource.h"
#include "engine/media/MediaPlayer.h"
#include "engine/media/MediaTexture.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/FrameLoop.h"
#include "engine/ui/widgets/UiTexture.h"

namespace engine {
namespace {

void registerVideo() {
  registerEnum<VideoPlayer::Aspect>("VideoAspect",
                                    {"None", "FitVertically", "FitHorizontally", "FitInside", "FitOutside", "Stretch"});
  // Registered ahead of VideoPlayer and MediaPlayer, which name it as their base and so need not
  // repeat its members. Its time has a getter alone, as VideoPlayback offers no public way to set
  // it.
  registerComponent<VideoPlayback>("VideoPlayback")
      .field("loop", &VideoPlayback::loop)
      .property("isPlaying", &VideoPlayback::isPlaying)
      .property("time", &VideoPlayback::time)
      .method("play", &VideoPlayback::play)
      .method("pause", &VideoPlayback::pause)
      .method("stop", &VideoPlayback::stop);
  registerComponent<VideoPlayer, VideoPlayback>("VideoPlayer")
      .field("address", &VideoPlayer::address)
      .field("target", &VideoPlayer::target)
      .field("playsOnEnable", &VideoPlayer::playsOnEnable)
      .field("aspect", &VideoPlayer::aspect);
  registerComponent<MediaPlayer, VideoPlayback>("MediaPlayer")
      .field("resamples", &MediaPlayer::resamples)
      .field("volume", &MediaPlayer::volume);
  // The fit delegate is not registered here, so it is left for code to set.
  registerComponent<MediaTexture>("MediaTexture")
      .field("player", &MediaTexture::player)
      .field("widget", &MediaTexture::widget);
}

}  // namespace

void registerMedia() {
  TypeBuilder<AudioClip>("AudioClip")
      .property("name", &AudioClip::name)
      .property("length", &AudioClip::length)
      .property("samples", &AudioClip::samples);
  // The names stand in the order of the enumerators of RollOff; keep the two lists in step.
  registerEnum<AudioSettings::RollOff>("RollOff", {"Logarithmic", "Linear", "Custom"});
  registerComponent<AudioListener>("AudioListener");
  // The accessors of mixer and group are private, and AudioSource names registerMedia as its
  // friend. This chain therefore has to stay in this function; in a helper such as registerVideo
  // it would not compile.
  registerComponent<AudioSource>("AudioSource")
      .property("clip", &AudioSource::clip, &AudioSource::setClip)
      .field("mute", &AudioSource::mute)
      .field("bypassesEffects", &AudioSource::bypassesEffects)
      .field("bypassesListenerEffects", &AudioSource::bypassesListenerEffects)
      .field("playsOnEnable", &AudioSource::playsOnEnable)
      .field("loop", &AudioSource::loop)
      .field("priority", &AudioSource::priority)
      .field("volume", &AudioSource::volume)
      .field("pitch", &AudioSource::pitch)
      .field("stereoPan", &AudioSource::stereoPan)
      .field("spatialBlend", &AudioSource::spatialBlend)
      .field("reverbZoneMix", &AudioSource::reverbZoneMix)
      .property("mixer", &AudioSource::mixer, &AudioSource::setMixer)
      .property("group", &AudioSource::group, &AudioSource::setGroup)
      // After the two that set it, so that a copy takes what is in force.
      .field("output", &AudioSource::output)
      .field("dopplerLevel", &AudioSource::dopplerLevel)
      .field("spread", &AudioSource::spread)
      .field("minDistance", &AudioSource::minDistance)
      .field("maxDistance", &AudioSource::maxDistance)
      .field("rollOff", &AudioSource::rollOff)
      .field("rollOffCurve", &AudioSource::rollOffCurve)
      .property("isPlaying", &AudioSource::isPlaying)
      .property("time", &AudioSource::time, &AudioSource::setTime)
      .method("play", &AudioSource::play)
      .method("pause", &AudioSource::pause)
      .method("unpause", &AudioSource::unpause)
      .method("stop", &AudioSource::stop);
  registerVideo();
  // AudioClip chooses its reader by the first bytes and not by these endings: a WAV sound in a
  // file ending in ogg is still read as WAV.
  AssetKind::add<AudioClip>({"ogg", "wav", "mp3"});
  AssetKind::add<AudioMixer>({"mixer"});
  // Both steps pass over whatever was started in the current frame, so a play called earlier in
  // the frame does not count that frame's time.
  FrameLoop::add(FrameStep::Completions, &AudioSource::advanceAll);
  FrameLoop::add(FrameStep::Completions, &VideoPlayback::advanceAll);
}

}  // namespace engine
