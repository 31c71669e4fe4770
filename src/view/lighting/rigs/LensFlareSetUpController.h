#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"

namespace engine {
class LensFlare;
class LensFlareBatch;
}  // namespace engine

namespace brelm {

/// The flare of a scene's sun. Below it stand a camera, a batch and several kinds of flare, of which one is shown.
class LensFlareSetUpController : public Component {
 public:
  /// That of the present scene, or none.
  static Ptr<LensFlareSetUpController>& Instance();

  void Init();
  /// -1 shows none; an index beyond the last is only noted.
  void ShowEffectNum(int index, bool force);
  void OpenEffect(bool open, bool forceRefresh);
  void OpenFlareCamera(bool enabled);
  /// 0 switches the camera off.
  void SetFlareAlpha(float alpha);
  /// The next kind, and none after the last.
  void TestEffect();
  bool CameraEnabled() const { return m_cameraEnabled; }
  int CurWorkIndex() const { return m_curWorkIndex; }

  void onWake() override;
  void onStart() override { Init(); }
  void onDestroy() override;

  int m_curWorkIndex = 0;

 private:
  Ptr<Camera> m_lensFlareCamera;
  Ptr<LensFlareBatch> m_lensFlareBatch;
  List<Ptr<LensFlare>> m_lensFlares;
  bool m_enabled = true, m_cameraEnabled = true;
};

}  // namespace brelm
