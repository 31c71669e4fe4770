/*
 * Connects the engine's rich texts to stores that the whole process shares. Install hands over a
 * hooks object, which passes requests for parsed texts and sprites on to the static functions here
 * and makes the submeshes itself. The sprite map is filled lazily: a new data object only lowers
 * the flag, and the next lookup rebuilds the map. Submeshes come back here later for their
 * materials, which are kept by key.
 */
#include "ui/widgets/text/RichTextMeshHelper.h"

#include "engine/render/surfaces/Material.h"
#include "engine/ui/text/Font.h"
#include "ui/widgets/text/SubMeshData.h"
#include "ui/widgets/text/TextMeshData.h"
#include "ui/widgets/text/TextMeshUIAtlasData.h"

namespace brelm {

namespace {

class GameTextHooks : public RichTextHooks {
 public:
  Ptr<RichTextResult> findResult(const std::string& source) override {
    return RichTextMeshHelper::CheckCacheParesTextResult(source);
  }
  void keepResult(const std::string& source, const Ptr<RichTextResult>& result) override {
    RichTextMeshHelper::AddParesTextResult(source, result);
  }
  Ptr<RichTextSprite> sprite(const std::string& name) override {
    const auto known = RichTextMeshHelper::atlass().valueOr(name, nullptr);
    // Each place in a text gets its own copy, so changes to it do not reach the shared sprite. An
    // unknown name gives null.
    return known ? RichTextMeshHelper::FetchAtlasDataFromPool(*known) : nullptr;
  }
  Ptr<RichTextSubmesh> submesh(const RichTextMesh& mesh, const Ptr<RichTextCharacter>& first) override {
    // With a first character the submesh can take the texture of its sprite; without one it has
    // only what the mesh brings.
    return first ? make<SubMeshData>(mesh, *first) : make<SubMeshData>(mesh);
  }
};

}  // namespace

void RichTextMeshHelper::Install() { RichTextHooks::install(make<GameTextHooks>()); }

// ---- Sprites

const RichTextMeshHelper::Sprites& RichTextMeshHelper::atlass() {
  if (!Shared().m_hasInit) InitRichTextMeshResource();
  return Shared()._atlass;
}

void RichTextMeshHelper::SetDataObject(const Ptr<TextMeshDataPrefab>& data) {
  Shared().m_dataObject = data;
  // This only lowers the flag, so the old sprites stay in the map until the next call of atlass.
  Reset();
  // What was read before may have taken the tag of a sprite for plain text.
  ClearParseTextResultCache();
}

void RichTextMeshHelper::InitRichTextMeshResource() {
  State& state = Shared();
  state.m_hasInit = true;
  if (state.m_dataObject) {
    // Cleared only when there is a list to refill from, so that without a data object the old
    // sprites survive for the refresh below.
    state._atlass.clear();
    for (const auto& sprite : state.m_dataObject->m_stmAtlasData) {
      if (sprite) state._atlass.add(sprite->name(), sprite);
    }
  }
  for (const auto& [name, sprite] : state._atlass) {
    if (sprite) sprite->RefreshData();
  }
}

void RichTextMeshHelper::ClearRichTextMeshResource() {
  // The data object is kept, so the next use fills the map from it again.
  Shared()._atlass.clear();
  Reset();
}

Ptr<TextMeshUIAtlasData> RichTextMeshHelper::FetchAtlasDataFromPool(const TextMeshUIAtlasData& source) {
  // Each call makes a new object; no pool stands behind it.
  const auto copy = make<TextMeshUIAtlasData>();
  copy->Clone(source);
  return copy;
}

// ---- Materials

Ptr<Material> RichTextMeshHelper::GetOrAddMaterial(const Ptr<Material>& base, const Ptr<Texture>& tex,
                                                   const Ptr<Texture>& alphaTex, const Ptr<Font>& font,
                                                   const Vector2& tiling, Texture::Filter filter, int queue) {
  if (!base) return nullptr;
  // Tiling, filter and alpha texture are not part of the key. Queues 3000 and 3001 give two
  // materials, while another tiling alone gets the first one back unchanged.
  const std::string key = concat(font ? font->name() : "", tex ? tex->name() : "", base->name(), queue);
  // A reference into the map: a new key gets an empty slot, and the assignment below fills it.
  Ptr<Material>& material = Shared().richTextMaterials[key];
  if (material) return material;

  material = base->clone();
  // Fonts bring no texture of their own: plain characters keep that of the base.
  if (tex) material->setMainTexture(tex);
  material->setTexture("_MaskTex", tex);
  material->setTextureScale("_MaskTex", tiling);
  if (alphaTex) material->setTexture("_AlphaTex", alphaTex);
  material->setFloat("_UseAlphaTex", alphaTex ? 1 : 0);
  // The filter is set on the texture itself, so it holds for whatever else draws with that
  // texture.
  if (const Ptr<Texture> main = material->mainTexture()) main->filter = filter;
  material->setQueue(queue);
  return material;
}

// ---- Texts

Ptr<RichTextResult> RichTextMeshHelper::CheckCacheParesTextResult(const std::string& source) {
  return Shared().m_parseTextResultMap.valueOr(source, nullptr);
}

void RichTextMeshHelper::AddParesTextResult(const std::string& source, const Ptr<ParseResult>& result) {
  constexpr int LIMIT_PARSE_TEXT_NUM = 100;
  auto& results = Shared().m_parseTextResultMap;
  // A text that is already kept holds on to its first result and its place in the order.
  if (results.contains(source)) return;
  // With 100 results nothing goes and the new one makes 101; with 101 the oldest leaves first. Its
  // key is copied, since a reference to it would die with the entry during the removal.
  if (results.count() > LIMIT_PARSE_TEXT_NUM) results.remove(std::string(results.begin()->first));
  results.add(source, result);
}

void RichTextMeshHelper::ClearParseTextResultCache() { Shared().m_parseTextResultMap.clear(); }

}  // namespace brelm
