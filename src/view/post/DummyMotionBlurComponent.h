#pragma once
#include "view/post/PostEffectsProfile.h"
#include "view/post/RadialBlurType.h"

namespace engine {
class CommandBuffer;
class Transform;
}  // namespace engine

namespace brelm {

/// Streaks the picture outwards from a point, ramping up and down again.
class DummyMotionBlurComponent : public Object {
 public:
  DummyMotionBlurComponent(const Ptr<PostEffectContext>& context, const Ptr<DummyMotionBlurModel>& model)
      : m_context(context), m_model(model) {}

  /// Without a target the middle of the screen is the centre. A `vary` blur does not disturb an `enhance` one.
  void SetBlurState(RadialBlurType type, float maxBlurDist, float toMaxTime, float toZeroTime, float strength,
                    const Ptr<Transform>& target);
  /// Once in a frame.
  void UpdateProcess();
  bool active() const;
  float BlurDistance() const { return m_blur.distance; }
  static const char* GetName() { return "Radial Motion Blur"; }
  /// Blurs the source in place; none is what the camera has drawn.
  void PopulateCommandBuffer(CommandBuffer& commands, const Ptr<RenderTexture>& source);
  /// Keeps a buffer behind the camera's transparent things for as long as the blur is active.
  void Attach(const Ptr<RenderTexture>& source);
  void Detach();
  /// Ends the blur at once.
  void Disable();

 private:
  struct Blur {
    bool isRunning = false, isRising = false;
    RadialBlurType type = RadialBlurType::vary;
    float distance = 0, maxDistance = 0, toMaxTime = 0, toZeroTime = 0, strength = 0;
    Ptr<Transform> target;
  };

  Ptr<PostEffectContext> m_context;
  Ptr<DummyMotionBlurModel> m_model;
  Ptr<CommandBuffer> m_commands;
  Blur m_blur;
};

}  // namespace brelm
