#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"

namespace engine {
class AudioSource;
class BoxCollider;
class UiTexture;
}  // namespace engine

namespace brelm {

/// Plays a video of the game, by its name and in high quality, on the texture widget of its object. After `Release` it
/// can play again; `Destroy` removes it.
class MediaPlayerMgrBase : public Component {
 public:
  using CallBack = Delegate<void()>;
  /// Attempts that may follow an error.
  static constexpr int m_limitCount = 3;

  /// Without a widget nothing plays.
  virtual void PlayVideo(const std::string& videoName, const CallBack& end, const CallBack& prepared,
                         const CallBack& error) = 0;
  /// In seconds.
  virtual float GetPlayTime() const = 0;
  virtual void Pause() {}
  virtual void ContinuePlay() {}
  /// In percent.
  virtual void SetAudioVolume(float) {}
  virtual void Release();
  void Destroy();

  /// The widget keeps the shape of its texture and becomes as wide as the windows are designed; the collider follows.
  static void InitMoviePlay(const Ptr<UiTexture>& ui_texture, const Ptr<BoxCollider>& boxCollider);

  void onDestroy() override;

 protected:
  /// Tells whether there is a widget.
  bool InitTexture();
  void FitWidget();
  /// Tells the volume that the player has chosen for videos.
  float SetAudio();
  /// For good: what the callbacks hold goes with them.
  virtual void ForgetCallBacks() {}

  Ptr<UiTexture> m_texture;
  Ptr<AudioSource> m_audio;
  Ptr<RenderTexture> m_renderTexture;
  /// The file name of the current video.
  std::string playMp4Str;
};

}  // namespace brelm
