#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"
#include "engine/math/Color.h"
#include "engine/math/Vector4.h"

namespace engine {

class Material;
class RichTextMesh;

/// Corners in the making, four for each quad, clockwise. All lists are of one length.
struct RichTextCorners {
  std::vector<Vector3> vertices;
  /// Places in the texture, and places in the quad itself.
  std::vector<Vector2> uv, quadUv;
  std::vector<Color> colors;

  void resize(size_t count);
};

/// A picture that stands in a text like a character.
class RichTextSprite : public Asset {
 public:
  /// Left, bottom, right, top; with borders it takes nine quads, otherwise one.
  virtual Vector4 border() const = 0;
  /// How much larger than its pixels it is drawn; its own size is one character wide.
  virtual Vector2 scale() const = 0;
  /// Room that is left free behind it, in characters.
  virtual float extraAdvance() const = 0;
  /// Writes its quads from `index` on, around the origin, and moves the index behind them.
  virtual void fill(RichTextCorners& corners, const Color& color, int& index) const = 0;
};

/// One character of a text after its tags have been read.
class RichTextCharacter : public Object {
 public:
  RichTextCharacter() = default;
  /// Looks as the mesh says.
  explicit RichTextCharacter(const RichTextMesh& mesh);
  /// Looks like the other.
  RichTextCharacter(const RichTextCharacter& like, char32_t character) : RichTextCharacter(like) {
    this->character = character;
  }

  char32_t character = 0;
  Color color;
  /// Stands in the character's place.
  Ptr<RichTextSprite> sprite;
};

/// What became of a text. Meshes may share one: it must not be changed.
class RichTextResult : public Object {
 public:
  /// The text without its tags; a picture in it is a space.
  std::string text;
  List<Ptr<RichTextCharacter>> characters;
};

/// The quads of a text that are drawn with one material.
class RichTextSubmesh : public Object {
 public:
  std::vector<int> triangles;
  virtual Ptr<Material> material(int queue) = 0;
};

/// What rich text asks the game for: the pictures, the materials, and whether a text was read before. Unless a class of
/// the game is installed there are no pictures, every mesh has the material that it was given, and no text is kept.
class RichTextHooks : public Object {
 public:
  static const Ptr<RichTextHooks>& installed();
  static void install(const Ptr<RichTextHooks>& hooks);

  /// None when the text must be read.
  virtual Ptr<RichTextResult> findResult(const std::string& source);
  virtual void keepResult(const std::string& source, const Ptr<RichTextResult>& result);

  virtual Ptr<RichTextCharacter> character(const RichTextMesh& mesh);
  virtual Ptr<RichTextCharacter> character(const RichTextCharacter& like, char32_t character);
  /// A copy for one place in one text. None when there is no picture of that name.
  virtual Ptr<RichTextSprite> sprite(const std::string& name);
  /// For what looks like the character, or for plain text when that is none.
  virtual Ptr<RichTextSubmesh> submesh(const RichTextMesh& mesh, const Ptr<RichTextCharacter>& first);
};

}  // namespace engine
