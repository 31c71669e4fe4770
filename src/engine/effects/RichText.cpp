/*
 * Keeps the installed rich text hooks in the process state and gives them defaults that let a text
 * be drawn without a class of the game. A default that answers null has a meaning for the reader
 * of the text: no kept result, so read it, or no picture, so leave the tag as text.
 */
#include "engine/effects/RichText.h"

#include "engine/base/ProcessState.h"
#include "engine/effects/RichTextMesh.h"
#include "engine/render/surfaces/Material.h"

namespace engine {
namespace {

struct Hooks {
  Ptr<RichTextHooks> installed = make<RichTextHooks>();
};

class PlainSubmesh : public RichTextSubmesh {
 public:
  // Takes the material when the submesh is made; another `textMaterial` on the mesh shows after
  // the next refresh.
  explicit PlainSubmesh(const RichTextMesh& mesh) : material_(mesh.textMaterial) {}
  Ptr<Material> material(int) override { return material_; }

 private:
  Ptr<Material> material_;
};

}  // namespace

void RichTextCorners::resize(size_t count) {
  vertices.resize(count);
  uv.resize(count);
  quadUv.resize(count);
  colors.resize(count);
}

RichTextCharacter::RichTextCharacter(const RichTextMesh& mesh) : color(mesh.color) {}

const Ptr<RichTextHooks>& RichTextHooks::installed() { return processState<Hooks>().installed; }
void RichTextHooks::install(const Ptr<RichTextHooks>& hooks) {
  // Null brings the defaults back, so callers of `installed` can use it without a check.
  processState<Hooks>().installed = hooks ? hooks : make<RichTextHooks>();
}

Ptr<RichTextResult> RichTextHooks::findResult(const std::string&) { return nullptr; }
void RichTextHooks::keepResult(const std::string&, const Ptr<RichTextResult>&) {}
Ptr<RichTextCharacter> RichTextHooks::character(const RichTextMesh& mesh) { return make<RichTextCharacter>(mesh); }
Ptr<RichTextCharacter> RichTextHooks::character(const RichTextCharacter& like, char32_t character) {
  return make<RichTextCharacter>(like, character);
}
Ptr<RichTextSprite> RichTextHooks::sprite(const std::string&) { return nullptr; }
Ptr<RichTextSubmesh> RichTextHooks::submesh(const RichTextMesh& mesh, const Ptr<RichTextCharacter>&) {
  return make<PlainSubmesh>(mesh);
}

}  // namespace engine
