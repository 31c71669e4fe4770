#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"
#include "engine/scene/Component.h"

namespace engine {
class UiRoot;
class UiTexture;
}  // namespace engine

namespace brelm {

class DummyBlurComponent;

/// The background of a window: while it is enabled, a texture widget that fills the screen shows the scene blurred.
///
/// `UIBlur` is raised with 1 for each that begins, and with 2 when the last has ended.
class BlurBackgroundRender : public Component {
 public:
  /// Shows the blurred picture or, where the device makes none, a plain one in its place.
  void SetTexture();
  static bool IsMainCameraEnabled();

  void onEnable() override;
  void onDisable() override;
  void onLateFrame() override;

  /// Otherwise the plain picture never hides a scene that is being drawn.
  bool isShowBlurBgOnLowPerformanceDevice = true;

 private:
  struct State {
    List<Ptr<BlurBackgroundRender>> m_backgroundRenderList;
  };
  static State& Shared() { return processState<State>(); }

  void OnStartRender();
  void OnEndRender();
  void OnChangeSize();

  Ptr<UiTexture> m_uiTexture;
  Ptr<UiRoot> m_uiRoot;
  Ptr<DummyBlurComponent> m_BlurPostprocess;
  bool m_isRender = false;
};

}  // namespace brelm
