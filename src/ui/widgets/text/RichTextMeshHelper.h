#pragma once
#include "Ground.h"
#include "engine/effects/RichText.h"
#include "engine/render/surfaces/Texture.h"

namespace engine {
class Font;
}

namespace brelm {

class TextMeshDataPrefab;
class TextMeshUIAtlasData;

/// What all rich texts share: the sprites that they can name, their materials, and the texts that were read last.
class RichTextMeshHelper {
 public:
  using Sprites = OrderedMap<std::string, Ptr<TextMeshUIAtlasData>>;
  using ParseResult = RichTextResult;

  /// From now on rich texts ask here.
  static void Install();

  // ---- Sprites, by the names of their assets; of two with one name the first

  /// Built at the first use.
  static const Sprites& atlass();
  static void SetDataObject(const Ptr<TextMeshDataPrefab>& data);
  /// Without a data object the sprites stay, and are only looked up anew in their atlases.
  static void InitRichTextMeshResource();
  static void ClearRichTextMeshResource();
  /// The next use builds them anew.
  static void Reset() { Shared().m_hasInit = false; }
  /// A copy for one place in one text.
  static Ptr<TextMeshUIAtlasData> FetchAtlasDataFromPool(const TextMeshUIAtlasData& source);

  /// One for each font, texture, base and queue; the first request decides the rest. None without a base.
  static Ptr<Material> GetOrAddMaterial(const Ptr<Material>& base, const Ptr<Texture>& tex,
                                        const Ptr<Texture>& alphaTex, const Ptr<Font>& font, const Vector2& tiling,
                                        Texture::Filter filter, int queue);

  // ---- Texts. The newest 101 are kept; nobody changes a result.

  static Ptr<ParseResult> CheckCacheParesTextResult(const std::string& source);
  static void AddParesTextResult(const std::string& source, const Ptr<ParseResult>& result);
  static void ClearParseTextResultCache();

 private:
  struct State {
    bool m_hasInit = false;
    Ptr<TextMeshDataPrefab> m_dataObject;
    Sprites _atlass;
    OrderedMap<std::string, Ptr<Material>> richTextMaterials;
    /// The oldest first.
    OrderedMap<std::string, Ptr<ParseResult>> m_parseTextResultMap;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
