/*
 * Registers the two components under the names by which they are found; the strings, odd spellings
 * included, are what scripts depend on, not the C++ names.
 */
#include "view/video/Videos.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "view/video/MediaPlayerManager.h"
#include "view/video/ThreadDispatch.h"

namespace brelm {

void registerVideos() {
  using T = MediaPlayerManager;
  // Without any methods: a scene can carry the component, but scripts get no call to it here.
  registerComponent<ThreadDispatch>("ThreadDispatch");
  // The property is static and reads and writes the one object behind Shared(). The plus signs
  // turn the lambdas into plain function pointers. The methods, in contrast, are called on an
  // instance.
  registerComponent<T>("MediaPlayerManager")
      .staticProperty(
          "isVideoFrame", +[] { return T::Shared().isVideoFrame; }, +[](bool is) { T::Shared().isVideoFrame = is; })
      .method("SetMovie", &T::SetMovie)
      .method("Pause", &T::Pause)
      .method("Play", &T::Play)
      .method("Stop", &T::Stop)
      .method("RewindVideo", &T::RewindVideo)
      .method("SetAudioVolume", &T::SetAudioVolume)
      .method("MediaPlayerTime", &T::MediaPlayerTime)
      .method("Dispose", &T::Dispose)
      .method("ClearCallBack", &T::ClearCallBack)
      .method("OnMediaPlayerStarted", &T::OnMediaPlayerStarted)
      .method("OnMediaPlayerFinished", &T::OnMediaPlayerFinished)
      .method("OnMediaPlayerError", &T::OnMediaPlayerError)
      .method("Resample", &T::Resample)
      .method("SwhichSharpness", &T::SwhichSharpness)
      .method("CheckNetWorkStream", &T::CheckNetWorkStream)
      .method("StopDownLoadTask", &T::StopDownLoadTask)
      .method("ReStartDownLoadTask", &T::ReStartDownLoadTask)
      .method("GetSystemRemainingMemory", &T::GetSystemRemainingMemory)
      .method("GetNetWorkState", &T::GetNetWorkState);
}

}  // namespace brelm
