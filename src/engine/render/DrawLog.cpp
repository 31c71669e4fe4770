/*
 * Collects what was done to targets in one list kept in the process state, and answers questions
 * about it. Painter and RenderStep, as friends, call add(), which sets the kind, the view and the
 * globals and hands the entry back for them to complete. Reading goes through entries(), text()
 * and DrawEntry::value().
 */
#include "engine/render/DrawLog.h"

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

struct Notes {
  std::vector<DrawEntry> entries;
  bool keepsPoses = false;
};

// Goes through raw() so that objects destroyed since the draw can still be named.
std::string nameOf(const Component* component) {
  return component && component->object().raw() ? component->object().raw()->name() : "";
}
std::string nameOf(const Texture* texture) { return texture ? texture->name() : "screen"; }

// Three copies drawn into layer 2 give, for instance, "Main > Copy[2]: draw Hero/0 x3 with
// Skin/1". A draw without a renderer is named after its mesh, so it must have one.
std::string describe(const DrawEntry& entry) {
  std::string line = nameOf(entry.view->camera.raw()) + " > " + nameOf(entry.view->target.raw());
  if (entry.view->layer != 0) line += concat("[", entry.view->layer, "]");
  switch (entry.kind) {
    case DrawEntry::Kind::Clear:
      line += ": clear";
      // Clearing both adds no word; clearing depth alone gives "clear depth".
      if (!entry.clearsColor) line += " depth";
      if (!entry.clearsDepth) line += " color";
      return line;
    case DrawEntry::Kind::Blit:
      line += ": blit " + nameOf(entry.source.raw());
      break;
    case DrawEntry::Kind::Draw:
      line += concat(": draw ", entry.renderer.raw() ? nameOf(entry.renderer.raw()) : entry.mesh.raw()->name(), "/",
                     entry.submesh);
      if (!entry.copies.empty()) line += concat(" x", int64_t(entry.copies.size()));
      break;
  }
  if (entry.material.raw()) line += concat(" with ", entry.material.raw()->name(), "/", entry.pass);
  return line;
}

}  // namespace

const ShaderValues::Content* DrawEntry::value(PropertyId id) const {
  // Without a shader the globals stand in for its defaults, so the list below holds no null
  // pointer; searching them twice changes nothing.
  const ShaderValues* defaults = shader.raw() ? &shader.raw()->defaults : &globals;
  for (const ShaderValues* values : {&block, &own, defaults, &globals}) {
    if (const auto* found = values->find(id)) return found;
  }
  return nullptr;
}

const std::vector<DrawEntry>& DrawLog::entries() { return processState<Notes>().entries; }
void DrawLog::clear() { processState<Notes>().entries.clear(); }
void DrawLog::setKeepsPoses(bool keeps) { processState<Notes>().keepsPoses = keeps; }
bool DrawLog::keepsPoses() { return processState<Notes>().keepsPoses; }

DrawEntry& DrawLog::add(DrawEntry::Kind kind, const Ptr<DrawView>& view) {
  // The reference points into the vector: it holds only until the next add() or clear().
  DrawEntry& entry = processState<Notes>().entries.emplace_back();
  entry.kind = kind;
  entry.view = view;
  entry.globals = Shader::globals();
  return entry;
}

std::string DrawLog::text() {
  std::string lines;
  for (const DrawEntry& entry : entries()) lines += describe(entry) + "\n";
  return lines;
}

}  // namespace engine
