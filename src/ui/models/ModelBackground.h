#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

namespace engine {
class Camera;
class CommandBuffer;
class Material;
class RenderTexture;
class ScriptTable;
class Transform;
class UiTexture;
class UiWidget;
}  // namespace engine

namespace brelm {

/// Puts a window's background behind the model inside the model's own picture, so that glows and soft edges mix with
/// it.
///
/// The windows' camera draws the background widgets once more, into a texture of the size of the screen. Before the
/// model is drawn, the part of that which lies behind the view is copied into the view's picture. From then on the view
/// covers the window instead of blending with it.
class ModelBackground {
 public:
  ModelBackground();
  ~ModelBackground();

  /// All active widgets of the tree. Nothing happens without one.
  void Take(const Ptr<Transform>& root);
  /// Those that the table lists under "stageBgTrans", unless it lists none.
  void Take(const Ptr<ScriptTable>& extras);
  /// Until the next `Take`.
  void Pause();

  /// Records both steps anew. For every frame, just before the model's camera draws.
  void Record(const Ptr<Camera>& modelCamera, const Ptr<UiTexture>& view, const Ptr<RenderTexture>& picture);
  /// Takes the copy off the model's camera.
  void LeaveCamera();
  void Release();

  /// The view's picture is mixed over the window, or covers it.
  static void SetBlending(Material& material, bool covers);

  /// The whole screen is copied, wherever the view is.
  bool m_bForceFullScreenBg1 = false;

 private:
  void RecordCopy(const Ptr<Camera>& modelCamera, const UiTexture& view, const Ptr<RenderTexture>& picture,
                  const Camera& uiCamera);
  void RecordWidgets(const Ptr<Camera>& uiCamera, const RenderTexture& picture);

  List<Ptr<UiWidget>> m_UIBGWidgets1;
  bool m_bgChanging1 = false, m_bUIBgRendered1 = false;
  /// Each with the camera that runs it.
  Ptr<CommandBuffer> m_RenderBgCB1, m_SliceBlitBGCB1;
  Ptr<Camera> m_uiCamera, m_modelCamera;
  Ptr<RenderTexture> m_UIcameraBGRT1;
  Ptr<Material> m_SliceBlitMat1;
};

}  // namespace brelm
