#include "engine/ui/UiLookup.h"

#include "engine/base/ProcessState.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/ui/UiTools.h"

namespace engine {
namespace {

/// Draws a texture in the colour of its corners: what every widget can be drawn with.
struct PlainShader {
  Ptr<Shader> shader = make<Shader>("Ui/Plain");
  PlainShader() { shader->queue = Shader::Transparent; }
};

}  // namespace

UiLookup& UiLookup::current() { return processState<UiLookup>(); }

Ptr<Shader> UiLookup::findShader(const std::string& name) const {
  Ptr<Shader> found;
  if (!name.empty() && shader) found = shader(name);
  if (!name.empty() && !found) found = Shader::find(name);
  return found ? found : processState<PlainShader>().shader;
}

void UiLookup::clearCaches() { UiTools::forgetHomes(); }

}  // namespace engine
