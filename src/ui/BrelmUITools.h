#pragma once
#include "Ground.h"

namespace engine {
class Transform;
}

namespace brelm {

/// What windows and effects do with widgets again and again.
class BrelmUITools {
 public:
  /// Shows a sprite of the atlas on the node. Tells whether there is one of that name.
  static bool LoadUISpriteNew(const Ptr<Transform>& trans, const std::string& iconName, const std::string& atlasName,
                              bool prefectSize = false);
  /// The child of that name or path, else the first that this finds below a child; the parent itself for an empty name.
  /// None without a parent.
  static Ptr<Transform> GetTrans(const Ptr<Transform>& parentTrans, std::string_view needTransName);
  /// Plays the tweens of the object, and of all below it if asked for, from their beginning.
  static void PlayTweens(const Ptr<Transform>& trans, bool isForward, bool playOrNot, bool includeChidren);
  /// Whether the press that is going on began on a widget.
  static bool CheckClickUI();
  /// Empties what the widgets share.
  static void Clear();
  /// Called by the widgets whenever the player presses something. One hook for the whole game.
  static Delegate<void()>& OnPress() { return processState<Hooks>().onPress; }

 private:
  struct Hooks {
    Delegate<void()> onPress;
  };
};

}  // namespace brelm
