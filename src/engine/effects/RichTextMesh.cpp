/*
 * Turns a tagged text into a mesh in two steps. `parse` gets the characters, from the hooks if
 * they kept them and otherwise through `TagReader`; `Builder` then lays them out as quads, grouped
 * into submeshes with one material each. `setText` refreshes an active object at once, while text
 * set on an inactive one waits for `onEnable`, which always refreshes.
 */
#include "engine/effects/RichTextMesh.h"

#include <optional>

#include "engine/base/Text.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/ui/text/Font.h"

namespace engine {
namespace {

/// The content of the tag that begins here, if one does.
std::optional<std::string_view> tagAt(std::string_view text) {
  // Needs at least one byte, which `read` ensures by stopping at the end of the text.
  const size_t end = text[0] == '<' ? text.find('>') : std::string_view::npos;
  if (end == std::string_view::npos) return {};
  return text.substr(1, end - 1);
}

/// Turns a text with tags into characters.
class TagReader {
 public:
  TagReader(const RichTextMesh& mesh, RichTextResult& result)
      : hooks_(RichTextHooks::installed()), result_(result), looks_{hooks_->character(mesh)} {}

  void read(std::string_view text) {
    for (size_t position = 0; position < text.size();) {
      const auto tag = tagAt(text.substr(position));
      if (tag && apply(*tag)) {
        // The 2 stands for the brackets: `<c=red>` has 5 bytes of content and takes 7.
        position += tag->size() + 2;
      } else {
        const size_t begin = position;
        // Moves `position` behind the character, so the bytes in between can be copied to the
        // plain text as they were.
        const char32_t character = nextCharacter(text, position);
        add(character, text.substr(begin, position - begin));
      }
    }
  }

 private:
  RichTextCharacter& add(char32_t character, std::string_view bytes) {
    result_.text += bytes;
    result_.characters.push_back(hooks_->character(*looks_.back(), character));
    return *result_.characters.back();
  }

  /// False when this is no tag.
  bool apply(std::string_view tag) {
    // The first look belongs to the mesh and must stay, since `add` reads the last one; a `</c>`
    // with nothing open is therefore kept as text.
    if (tag == "/c" && looks_.size() > 1) {
      looks_.pop_back();
      return true;
    }
    if (Color color; tag.starts_with("c=") && Color::parse(tag.substr(2), color)) {
      // A copy of the look around it, so that closing the tag brings the former colour back. It
      // never reaches the result, hence the character 0.
      looks_.push_back(hooks_->character(*looks_.back(), 0));
      looks_.back()->color = color;
      return true;
    }
    if (!tag.starts_with("q=")) return false;
    const Ptr<RichTextSprite> sprite = hooks_->sprite(std::string(tag.substr(2)));
    // The space goes into both text and characters, which keeps the two in step. For an unknown
    // picture nothing is added and the tag is read as text.
    if (sprite) add(' ', " ").sprite = sprite;
    return sprite != nullptr;
  }

  Ptr<RichTextHooks> hooks_;
  RichTextResult& result_;
  /// The tags that are open; the first is the look of the mesh.
  List<Ptr<RichTextCharacter>> looks_;
};

}  // namespace

/// Sets the characters one after the other and collects what is drawn.
class RichTextMesh::Builder {
 public:
  explicit Builder(const RichTextMesh& mesh)
      : mesh_(mesh), typeface_(mesh.font ? *mesh.font : Typeface::standard()), hooks_(RichTextHooks::installed()) {}

  void add(const Ptr<RichTextCharacter>& character) {
    if (character->sprite) return addSprite(character);
    if (character->character == '\n') {
      // The pen counts in character heights; `finish` brings in `size`.
      pen_ = {0, pen_.y - 1};
      return;
    }
    if (character->character < 32) return;
    // All plain characters share one submesh, made when the first of them comes.
    if (!plain_) plain_ = begin(nullptr);
    // A width of 55 at font size 100 becomes 0.55 of the line height.
    const float advance = typeface_.advance(character->character, kMeasure) / kMeasure;
    corners_.resize(static_cast<size_t>(end_) + 4);
    for (const Vector2& corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
      const auto i = static_cast<size_t>(end_++);
      corners_.vertices[i] = {corner.x * advance, corner.y};
      corners_.uv[i] = corners_.quadUv[i] = corner;
      corners_.colors[i] = character->color;
    }
    finish(*plain_, end_ - 4);
    pen_.x += advance;
  }

  Ptr<Mesh> build(List<Ptr<Material>>& materials) const {
    auto mesh = make<Mesh>();
    mesh->setVertices(corners_.vertices);
    mesh->setUv(corners_.uv);
    mesh->setUv(corners_.quadUv, 2);
    mesh->setColors(corners_.colors);
    for (const Ptr<RichTextSubmesh>& submesh : submeshes_) {
      mesh->setTriangles(submesh->triangles, mesh->submeshCount());
      // Materials are collected in the order of the submeshes, which is how they belong together.
      materials.push_back(submesh->material(mesh_.queue));
    }
    return mesh;
  }

 private:
  /// The font size at which widths are asked for; they grow evenly with it.
  static constexpr int kMeasure = 100;

  void addSprite(const Ptr<RichTextCharacter>& character) {
    const RichTextSprite& sprite = *character->sprite;
    const int first = end_;
    const int quads = sprite.border() == Vector4() ? 1 : 9;
    // `fill` writes into lists that must already be long enough: 4 corners for one quad, 36 for
    // nine. Afterwards they are cut to what it really wrote, so that their length is `end_` again.
    corners_.resize(static_cast<size_t>(first + 4 * quads));
    sprite.fill(corners_, character->color, end_);
    corners_.resize(static_cast<size_t>(end_));
    // Each picture gets a submesh of its own, but one that wrote no corners gets none.
    if (end_ > first) finish(*begin(character), first);
    pen_.x += sprite.scale().x + sprite.extraAdvance();
  }

  Ptr<RichTextSubmesh> begin(const Ptr<RichTextCharacter>& first) {
    submeshes_.push_back(hooks_->submesh(mesh_, first));
    return submeshes_.back();
  }

  /// Brings new corners to where the pen is and connects them.
  void finish(RichTextSubmesh& submesh, int first) {
    for (int i = first; i < end_; ++i) {
      Vector3& vertex = corners_.vertices[static_cast<size_t>(i)];
      // The pen is added before scaling: corner 1 with the pen at 3 and size 2 ends at 8.
      vertex = (vertex + Vector3(pen_)) * mesh_.size;
    }
    // Every four corners become two triangles; a quad that begins at 4 gives 4, 5, 6 and 4, 6, 7.
    // New corners must therefore come in whole quads.
    for (int i = first; i < end_; i += 4) {
      for (const int corner : {0, 1, 2, 0, 2, 3}) submesh.triangles.push_back(i + corner);
    }
  }

  const RichTextMesh& mesh_;
  const Typeface& typeface_;
  Ptr<RichTextHooks> hooks_;
  RichTextCorners corners_;
  int end_ = 0;
  Vector2 pen_;
  List<Ptr<RichTextSubmesh>> submeshes_;
  Ptr<RichTextSubmesh> plain_;
};

Ptr<RichTextResult> RichTextMesh::parse() const {
  const Ptr<RichTextHooks> hooks = RichTextHooks::installed();
  if (usesResultCache) {
    if (const Ptr<RichTextResult> known = hooks->findResult(text_)) return known;
  }
  const auto result = make<RichTextResult>();
  TagReader(*this, *result).read(text_);
  if (usesResultCache) hooks->keepResult(text_, result);
  return result;
}

void RichTextMesh::refresh() {
  result_ = parse();
  Builder builder(*this);
  for (const Ptr<RichTextCharacter>& character : result_->characters) builder.add(character);
  List<Ptr<Material>> materials;
  mesh_ = builder.build(materials);
  setSharedMaterials(materials);
}

void RichTextMesh::setText(const std::string& text) {
  if (text_ == text) return;
  text_ = text;
  if (isActive()) refresh();
}

void RichTextMesh::onEnable() {
  Renderer::onEnable();
  refresh();
}

}  // namespace engine
