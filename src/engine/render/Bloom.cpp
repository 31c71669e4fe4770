/*
 * Builds the glow as a chain of halved pictures and adds it up again from the smallest to the
 * largest, then hands the result to the combined material. Without the shader's material or a
 * BloomModel it leaves that material untouched.
 */
#include "engine/render/Bloom.h"

#include "engine/render/Graphics.h"

namespace engine {
namespace {

// Given to `blit` as pass numbers, so the order has to agree with the shader's passes.
enum Pass { PickBright, Shrink, AddUp };

}  // namespace

void Bloom::prepare(const Ptr<Texture>& source, const Ptr<Material>& combined) {
  const Ptr<Material> material = context()->materials.get("Hidden/Post FX/Bloom");
  const auto bloom = as<BloomModel>(model());
  if (!material || !bloom) return;
  const BloomModel::Settings& settings = bloom->settings;
  material->setFloat("_Threshold", settings.threshold);
  material->setFloat("_SoftKnee", settings.softKnee);
  material->setKeyword("ANTI_FLICKER", settings.antiFlicker);

  // Each halving doubles how far the light reaches; the radius says how many there are.
  const int most = std::max(source->width(), source->height());
  const float steps = std::log2(static_cast<float>(most)) + settings.radius - 8;
  const int count = std::clamp(truncateTo<int>(steps), 1, 16);
  // The fraction that the whole count drops widens the sampling instead, so the radius works
  // smoothly. For 1920 pixels and radius 4, steps are about 6.91: 6 halvings and a scale of about
  // 1.41.
  material->setFloat("_SampleScale", 0.5f + steps - std::floor(steps));

  List<Ptr<RenderTexture>> smaller;
  for (int i = 0; i < count; ++i) {
    const Ptr<Texture> from = i == 0 ? source : smaller.back();
    smaller.add(context()->textures.get(std::max(from->width() / 2, 1), std::max(from->height() / 2, 1)));
    Graphics::blit(from, smaller.back(), material, i == 0 ? PickBright : Shrink);
  }
  // The smallest has nothing to add to it, so this begins one above; with a count of 1 the bright
  // parts are the result. Each sum takes the place of its level and is read by the next round.
  for (int i = count - 2; i >= 0; --i) {
    material->setTexture("_BaseTex", smaller[i]);
    const Ptr<RenderTexture> sum = context()->textures.get(smaller[i]->width(), smaller[i]->height());
    Graphics::blit(smaller[i + 1], sum, material, AddUp);
    smaller[i] = sum;
  }
  combined->setTexture("_BloomTex", smaller[0]);
  combined->setFloat("_BloomIntensity", settings.intensity);
  combined->enableKeyword("BLOOM");
}

}  // namespace engine
