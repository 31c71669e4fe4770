#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"

namespace engine {
class AudioSource;
class RenderTexture;
class Shader;
class Texture;
class UiRoot;
class UiTexture;
}  // namespace engine

namespace brelm {

/// Shows a splash video on the texture widget of its object:
///
///   player->Init("Splash Video Player");
///   player->VideoPath(path,
///   type).SetFitScreenType(Height).Volume(100).FinishCallback(goOn).ErrorCallback(goOn).Play();
///
/// A later callback takes the place of an earlier one. `Release` ends the player.
class VideoPlayerBase : public Component {
 public:
  using Action = Delegate<void()>;
  /// Fill the height of the interface, the width of the screen, or keep the size.
  enum class FitScreenType { Height = 0, Width = 1, Center = 2 };

  /// The name is that of the texture into which the video is drawn.
  void Init(const std::string& name);
  virtual void Release();

  /// `type` is the kind of place, as MediaExpandTools tells it.
  virtual VideoPlayerBase& VideoPath(const std::string& path, int type);
  VideoPlayerBase& SetFitScreenType(FitScreenType type);
  /// In percent.
  virtual VideoPlayerBase& Volume(float value);
  virtual VideoPlayerBase& InReadyCallback(const Action& action) = 0;
  virtual VideoPlayerBase& FinishCallback(const Action& action) = 0;
  virtual VideoPlayerBase& ErrorCallback(const Action& action) = 0;

  virtual void Play() = 0;
  virtual void Pause() {}
  virtual void Continue() {}
  virtual void Rewind() {}
  /// In seconds.
  virtual float GetPlayTime() const { return 0; }

  void onDestroy() override;

 protected:
  static constexpr int m_limitCount = 3;

  virtual Ptr<Shader> GetShader() const;
  virtual bool InitVideoPlayer() = 0;
  virtual bool InitAudioPlayer();
  bool InitTexture(const std::string& name);
  void FitScreen(const Ptr<Texture>& texture, const Ptr<UiTexture>& widget);
  /// Gives the widget that shape, width by height, as large as the fit type wants it.
  void Fit(UiTexture& widget, const UiRoot& root, float aspect) const;

  Ptr<UiTexture> m_texture;
  Ptr<RenderTexture> m_renderTexture;
  FitScreenType m_fitScreenType = FitScreenType::Width;
  Ptr<AudioSource> m_audio;
  std::string m_path;
  bool m_hadInit = false;
  /// Attempts that have followed an error.
  int m_connectCount = 0;
};

}  // namespace brelm
