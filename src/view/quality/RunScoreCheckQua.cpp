/*
 * Rates the device by drawing one mesh far away and setting the number of draws against the time
 * they take. Waking prepares mesh and material, Running starts a routine that resets the run and
 * waits, and onFrame measures until it marks the run as finished. The two sides meet only in
 * m_run, whose stage tells the routine when the score is ready.
 */
#include "view/quality/RunScoreCheckQua.h"

#include "engine/render/Graphics.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "view/quality/DrawOctahedronSphere.h"
#include "view/shaders/ShaderConstant.h"

namespace brelm {
namespace {

constexpr int kMeasuredFrames = 31, kDrawsInBatch = 100, kMostBatches = 1000, kMillisecondsInFrame = 200;

}  // namespace

void RunScoreCheckQua::onWake() {
  const auto renderer = object()->addComponent<MeshRenderer>();
  object()->addComponent<DrawOctahedronSphere>()->DrawSphere();
  mesh = renderer->sharedMesh();
  const Ptr<Shader> shader = MaterialLoadManager::Instance()->FindShader(ShaderConstant::CharactorRoughnessShader);
  if (!shader) return;
  mat = make<Material>(shader);
  mat->setColor(Color::red);
  renderer->setMaterial(mat);
}

void RunScoreCheckQua::Running(const Delegate<void(float)>& callback) { startRoutine(WaitForScore(callback)); }

Routine RunScoreCheckQua::WaitForScore(Delegate<void(float)> callback) {
  // A whole new run also clears the totals and the extremes of an earlier one.
  m_run = {._State = mat ? Stage::Measuring : Stage::Finished};
  do {
    co_yield nextFrame;
  } while (m_run._State != Stage::Finished);
  if (callback) guard([&] { callback(m_run._runScore); });
  if (object()) object()->setActive(false);
}

void RunScoreCheckQua::onFrame() {
  if (m_run._State != Stage::Measuring) return;
  DrawBatches();
  // Both totals run on from frame to frame, so this is the average so far. The floor of 1 avoids a
  // division by zero when every batch rounds down to 0 ms.
  const float ratio = static_cast<float>(m_run._TotalDrawTimes) /
                      static_cast<float>(std::max<int64_t>(m_run._TotalDrawMilliseconds, 1));
  m_run._runScore += ratio;
  m_run.m_maxScore = std::max(m_run.m_maxScore, ratio);
  m_run.m_minScore = std::min(m_run.m_minScore, ratio);
  if (++m_run._FrameCount < kMeasuredFrames) return;
  // Of 31 ratios 29 remain, as a sum and not as a mean.
  m_run._runScore -= m_run.m_maxScore + m_run.m_minScore;
  m_run._State = Stage::Finished;
}

void RunScoreCheckQua::DrawBatches() {
  const Matrix4 outOfSight = Matrix4::placement({0, 0, -10000}, Rotation::identity);
  const double start = Graphics::busyMilliseconds();
  int64_t sum = 0;
  // Batches of 10 ms bring the sum to 10, 30, 60, 100, 150 and 210, which ends the frame after 600
  // draws. The limit on batches ends it where the sum stays at 0.
  for (int batch = 0; batch < kMostBatches && sum <= kMillisecondsInFrame; ++batch) {
    for (int i = 0; i < kDrawsInBatch; ++i) Graphics::draw(mesh, outOfSight, mat);
    m_run._TotalDrawTimes += kDrawsInBatch;
    // Each batch adds the time since the first one. The thresholds of the rating were found with this sum.
    sum += truncateTo<int64_t>(Graphics::busyMilliseconds() - start);
  }
  m_run._TotalDrawMilliseconds += sum;
}

}  // namespace brelm
