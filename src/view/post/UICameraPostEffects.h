#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/render/Bloom.h"
#include "engine/scene/Component.h"
#include "view/post/RadialBlurType.h"

namespace brelm {

class DummyMotionBlurComponent;
class SkinRender;
class ToneMappingModel;

/// Skin, bloom, tone mapping and radial blur for a camera that draws models into windows. It is enabled exactly while
/// one of the four is asked for.
class UICameraPostEffects : public Component {
 public:
  /// What the quality level affords, for all of them.
  struct State {
    bool EnableGrabTexture = false, EnableBloom = true, EnableSkin = true, EnableTonemapping = false;
  };
  static State& Shared() { return processState<State>(); }

  bool EnableUISkin() const { return m_enableSkin; }
  bool EnableUIBloom() const { return m_enableBloom; }
  bool EnableUITonemapping() const { return m_enableTonemapping; }
  bool EnableUIMotionBlur() const { return m_enableMotionBlur; }
  void SetEnableUISkin(bool enable) { m_enableSkin = enable, UpdateStatus(); }
  void SetEnableUIBloom(bool enable) { m_enableBloom = enable, UpdateStatus(); }
  void SetEnableUITonemapping(bool enable) { m_enableTonemapping = enable, UpdateStatus(); }
  void SetEnableUIMotionBlur(bool enable);

  /// It ends by itself once it has died away.
  void EnableMotionBlur(RadialBlurType type, float maxBlurDist, float toMaxTime, float toZeroTime, float strength,
                        const Ptr<Transform>& target);
  void InitMotionBlur();

  void onStart() override { UpdateStatus(); }
  void onFrame() override;
  void onBeforeRender() override;
  void onImagePass(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination) override;
  void onDestroy() override;

  float skinWidth = 0.02f;
  Vector3 skinLightDir{0, -1, 1};
  BloomModel::Settings bloomSettings{
      .intensity = 0.6f, .threshold = 0.48f, .softKnee = 0, .radius = 1.8f, .antiFlicker = true};
  float tonemappingWhite = 1.2f, tonemappingBias = 1;

 private:
  void UpdateStatus();
  /// Made at its first use, like all parts.
  const Ptr<PostEffectContext>& Context();

  bool m_enableSkin = false, m_enableBloom = false, m_enableTonemapping = false, m_enableMotionBlur = false;
  Ptr<PostEffectContext> m_postProcessingContext;
  Ptr<SkinRender> m_skinRender;
  Ptr<BloomModel> m_bloomModel;
  Ptr<ToneMappingModel> m_tonemappingModel;
  Ptr<PostEffect> m_bloom, m_tonemapping;
  Ptr<DummyMotionBlurComponent> m_dummyMotionBlur;
};

}  // namespace brelm
