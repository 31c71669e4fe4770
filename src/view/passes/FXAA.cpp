/*
 * Runs the FXAA shader over a picture and leaves the result in the output, which is also the
 * active target afterwards. The switch and the material live in one shared state; the material is
 * made at the first use and again if its shader is lost.
 */
#include "view/passes/FXAA.h"

#include "core/tools/M2Util.h"
#include "engine/base/Log.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "view/shaders/Fullscreen.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {

FXAA::State& FXAA::Shared() { return processState<State>(); }

void FXAA::DoFxaa(const Ptr<RenderTexture>& input, const Ptr<RenderTexture>& output, bool isUI,
                  const Ptr<RenderTexture>& tempoRT) {
  if (!Shared().FxaaEnabled || !input || !output) return;
  Ptr<Material>& material = Shared().FxaaMaterial;
  if (!material || !material->shader()) {
    const Ptr<Shader> shader = M2Util::FindShader("trvn/FXAA");
    if (!shader) return Log::error("Can not find shader trvn/FXAA");
    material = make<Material>(shader);
  }

  const float across = 1 / static_cast<float>(output->width()), up = 1 / static_cast<float>(output->height());
  // For an output of 1920 by 1080 this is (-1/1920, -1/1080, 1/1920, 1/1080); the options below
  // get half of it, ±1/3840 across, and double, ±1/960 across.
  const Vector4 texel(-across, -up, across, up);
  material->setTexture("InputTexture", input);
  // The painter of pictures runs no shader: it lays this one on as it is.
  material->setMainTexture(input);
  material->setFloat(ShaderPropertyIDs::ForceOpacity, isUI ? 0 : 1);
  material->setVector("fxaaConsoleRcpFrameOpt", texel / 2);
  material->setVector("fxaaConsoleRcpFrameOpt2", texel * 2);

  // A pass cannot read what it writes.
  const bool borrows = !tempoRT && input == output;
  // A caller's target is used whenever there is one, even if input and output differ. Without it,
  // a target is borrowed only when they are the same; otherwise this is null and the drawing goes
  // straight to the output.
  const Ptr<RenderTexture> between =
      borrows ? RenderTexture::temporary(output->width(), output->height(), 0, output->format()) : tempoRT;
  RenderTexture::setActive(between ? between : output);
  Fullscreen::DrawTriangle(material, 0, true);
  if (between) Graphics::blit(between, output);
  RenderTexture::setActive(output);
  // The caller's own target is not given back here.
  if (borrows) RenderTexture::giveBack(between);
}

}  // namespace brelm
