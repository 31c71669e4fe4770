/*
 * Runs one radial blur at a time as a small state machine and draws it through a command buffer on
 * the camera. SetBlurState starts a blur or turns it towards its end, UpdateProcess moves its
 * distance with game time, and Attach records the drawing anew with the current values. When the
 * distance is back at zero, Disable resets the state, the model's switch and the buffer together.
 */
#include "view/post/DummyMotionBlurComponent.h"

#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "view/post/PostShaders.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {

void DummyMotionBlurComponent::SetBlurState(RadialBlurType type, float maxBlurDist, float toMaxTime, float toZeroTime,
                                            float strength, const Ptr<Transform>& target) {
  if (type == RadialBlurType::vary && m_blur.isRunning && m_blur.type == RadialBlurType::enhance) return;
  // Only the type and the fall time change, so the fall starts from the distance already reached.
  // A blur that is still rising completes its rise first, and without a running blur nothing
  // starts.
  if (type == RadialBlurType::reduce) {
    m_blur.type = type;
    m_blur.toZeroTime = toZeroTime;
    return;
  }
  constexpr float kAtOnce = 0.00001f;
  m_model->isEnabled = true;
  // A rise time this short starts at full distance, which also keeps UpdateProcess from dividing
  // by zero.
  const bool isGradual = toMaxTime > kAtOnce;
  m_blur = {true, isGradual, type, isGradual ? 0 : maxBlurDist, maxBlurDist, toMaxTime, toZeroTime, strength, target};
}

void DummyMotionBlurComponent::UpdateProcess() {
  if (!m_blur.isRunning) return;
  // With a maximum of 0.4, a rise time of 0.5 and a frame of 0.1 seconds, the step is 0.04 and the
  // distance grows by 0.08, so the rise takes about five frames.
  const float step = Clock::delta() * m_blur.maxDistance;
  if (m_blur.isRising) {
    m_blur.distance = std::min(m_blur.distance + step / m_blur.toMaxTime, m_blur.maxDistance);
    m_blur.isRising = m_blur.distance < m_blur.maxDistance;
    return;
  }
  // Other types hold their distance here until a new state is set or the blur is disabled. A fall
  // time of zero ends the blur in this very call.
  if (m_blur.type == RadialBlurType::reduce || m_blur.type == RadialBlurType::vary)
    m_blur.distance = m_blur.toZeroTime > 0 ? m_blur.distance - step / m_blur.toZeroTime : 0;
  if (m_blur.distance <= 0) Disable();
}

bool DummyMotionBlurComponent::active() const {
  return m_model->isEnabled && !m_context->isInterrupted && m_blur.isRunning;
}

void DummyMotionBlurComponent::PopulateCommandBuffer(CommandBuffer& commands, const Ptr<RenderTexture>& source) {
  const Ptr<Material> material = m_context->materials.get(PostShaders::RadialBlur);
  if (!material) return;
  const Vector3 centre =
      m_blur.target ? m_context->camera->worldToViewport(m_blur.target->position()) : Vector3(0.5f, 0.5f);
  material->setVector(ShaderPropertyIDs::MotionBlurCenter, {centre.x, centre.y});
  material->setFloat(ShaderPropertyIDs::MotionBlurSampleDist, m_blur.distance);
  material->setFloat(ShaderPropertyIDs::MotionBlurSampleStren, m_blur.strength);
  const PropertyId streaks = "MotionBlur_Accum_RT";
  commands.takeTemporary(streaks, 0, 0);
  // The streaks go to a temporary first, because the source cannot be read and overwritten in one
  // pass.
  commands.blit(source, streaks, material, 0);
  commands.blit(streaks, source);
  commands.giveBackTemporary(streaks);
}

void DummyMotionBlurComponent::Attach(const Ptr<RenderTexture>& source) {
  if (!active()) return Detach();
  if (!m_commands) {
    m_commands = make<CommandBuffer>(GetName());
    m_context->camera->addBuffer(Camera::Event::AfterTransparent, m_commands);
  }
  // The same buffer stays on the camera, so without clearing it the commands of earlier calls
  // would pile up.
  m_commands->clear();
  PopulateCommandBuffer(*m_commands, source);
}

void DummyMotionBlurComponent::Detach() {
  if (m_commands && m_context->camera) m_context->camera->removeBuffer(Camera::Event::AfterTransparent, m_commands);
  m_commands = nullptr;
}

void DummyMotionBlurComponent::Disable() {
  m_blur = {};
  m_model->isEnabled = false;
  Detach();
}

}  // namespace brelm
