#pragma once
#include "engine/effects/RichText.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Texture.h"

namespace engine {

class Font;

/// A text in the scene, as a mesh of one quad for each character. In the text stand tags:
///   <c=#ff0000>red</c>    a colour
///   <q=coin>              the picture of that name
/// Anything else in angle brackets is plain text. A changed field counts from the next `refresh`.
class RichTextMesh : public Renderer {
 public:
  /// None gives every character its standard width.
  Ptr<Font> font;
  Ptr<Material> textMaterial;
  Texture::Filter filter = Texture::Filter::Bilinear;
  Color color = Color::white;
  /// Height of a line in units.
  float size = 1;
  int queue = 3000;
  /// Whether texts that were read before are asked for, and new ones kept.
  bool usesResultCache = false;

  const std::string& text() const noexcept { return text_; }
  void setText(const std::string& text);
  /// The text without its tags, with what each character looks like. None before the first refresh.
  const Ptr<RichTextResult>& result() const noexcept { return result_; }

  /// Reads the text and makes mesh and materials anew.
  void refresh();

  Ptr<Mesh> drawnMesh() const override { return mesh_; }
  void onEnable() override;

 private:
  class Builder;
  Ptr<RichTextResult> parse() const;

  std::string text_;
  Ptr<RichTextResult> result_;
  Ptr<Mesh> mesh_;
};

}  // namespace engine
