#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Texture;
class UiTexture;
}  // namespace engine

namespace brelm {

/// While it is enabled, the texture widget beside it shows what a camera sees.
class UITextureRendererImage : public Component {
 public:
  /// A camera that draws into a texture already goes on with that, which only a widget with a material shows. Without
  /// any camera the widget stays as it is.
  void StartRender();
  /// The camera draws on the screen, whoever gave it its texture, and the widget shows what it showed before.
  void EndRedner();

  void onEnable() override;
  void onDisable() override;

  /// The main camera unless set.
  Ptr<Camera> m_curCamera;

 private:
  Ptr<UiTexture> m_uiTexture;
  Ptr<RenderTexture> m_renderTexture;
  Ptr<Texture> m_oldTexture;
  /// The camera that it has started with.
  Ptr<Camera> m_shownCamera;
  bool m_isOnRender = false;
};

}  // namespace brelm
