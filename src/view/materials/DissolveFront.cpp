/*
 * Moves a height value through a set of materials at constant speed while their dissolve keyword
 * is on. LoadTexture has to come first, as BeginDissolving hands its texture to the materials;
 * Advance then moves the height once a frame until it returns false, and DissolingOff ends the
 * sweep.
 */
#include "view/materials/DissolveFront.h"

#include "engine/base/ProcessState.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Clock.h"
#include "resources/loaders/TextureLoaderManager.h"

namespace brelm {
namespace {

// Height is written in every frame and so goes by a kept id; the other properties are set by name
// once per sweep.
struct DissolveIds {
  PropertyId DissolveHeightPropID = DissolveFront::SHADER_KEY_DissolveHeight;
};

}  // namespace

bool DissolveFront::LoadTexture() {
  if (!m_dissolveTex) m_dissolveTex = TextureLoaderManager::Instance()->LoadTexture(DissolveTexPath);
  return m_dissolveTex != nullptr;
}

void DissolveFront::BeginDissolving(List<Ptr<Material>> materials, float from, float to, float time, const Edge& edge) {
  // Clears the keyword on the materials of an earlier sweep before their list is replaced.
  DissolingOff();
  m_materials = std::move(materials);
  m_dissolveTime = time;
  m_curDissolveHeight = from;
  // From 0 to 12 in 3 seconds gives 4 per second, and the reverse gives -4. A time of 0 skips the
  // division, and the first Advance returns false.
  m_dissolveSpeed = time > 0 ? (to - from) / time : 0;
  for (const Ptr<Material>& material : m_materials) {
    if (!material) continue;
    material->enableKeyword(SHADER_KEY_DISSOLVING_ON);
    material->setColor(SHADER_KEY_DissolveColor, edge.color);
    material->setFloat(SHADER_KEY_DissolveNoise, edge.noise);
    material->setFloat(SHADER_KEY_DissolveWidth, edge.width);
    material->setTexture(SHADER_KEY_DissolveTex, m_dissolveTex);
  }
  WriteHeight();
}

bool DissolveFront::Advance() {
  // Tested before the step, so the last step may overshoot: with 0.1 seconds left and a frame of
  // 0.25, the height still moves by the full 0.25 seconds' worth.
  if (m_dissolveTime <= 0) return false;
  m_curDissolveHeight += m_dissolveSpeed * Clock::delta();
  m_dissolveTime -= Clock::delta();
  WriteHeight();
  return true;
}

void DissolveFront::DissolingOff() {
  for (const Ptr<Material>& material : m_materials) {
    if (material) material->disableKeyword(SHADER_KEY_DISSOLVING_ON);
  }
  m_materials.clear();
  m_dissolveTime = m_dissolveSpeed = 0;
}

void DissolveFront::WriteHeight() const {
  for (const Ptr<Material>& material : m_materials) {
    if (material) material->setFloat(processState<DissolveIds>().DissolveHeightPropID, m_curDissolveHeight);
  }
}

}  // namespace brelm
