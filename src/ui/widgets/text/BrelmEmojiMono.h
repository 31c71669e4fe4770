#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class UiLabel;
}

namespace brelm_resource {
struct ResChatEmoji;
}

namespace brelm {

/// Shows a text with emoji in the plain label on its object. Each code, "/e0007", becomes a run of blanks with a sprite
/// over it; one that is unknown, or beyond the label's last line, stays as it is. The sprites are the object's
/// children, and are placed for a label whose pivot is one of its upper corners.
class BrelmEmojiMono : public Component {
 public:
  void SetText(const std::string& text);

  /// The code of a row of ResChatEmoji. One of more than four digits is logged, and never found in a text.
  static std::string FormatChatEmojiID(int id);
  /// Whether anything in the text looks like a code: a slash, a small letter and four digits.
  static bool CheckHaveEmoji(std::string_view text);

  void onDestroy() override;

 private:
  struct EmojiItemInfo {
    /// Of its middle, from the upper left corner of the label.
    Vector2 position;
    Ptr<brelm_resource::ResChatEmoji> row;
  };
  /// The rows that have frames, by their codes; read once.
  struct Codes;

  static List<EmojiItemInfo> ReplaceEmoji(const UiLabel& label, std::string& text);
  void CreateEmoji(const UiLabel& label, int index, const EmojiItemInfo& emoji) const;
};

}  // namespace brelm
