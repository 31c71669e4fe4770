#pragma once
#include <string>
#include <utility>

#include "Ground.h"

namespace brelm {

class BaseBuff;

/// What buffs show on the player's one screen: effects on its edges, silenced buttons, a tint, a grey scene, other
/// colours, a blur.
///
/// Where there is room for one look, the newest is seen; when it ends, what remains comes back. A look goes with the
/// carrier of its buff: it is seen while he is on the field, or only while he is the hero.
class BuffScreen {
 public:
  struct Look {
    /// It has room for one.
    std::string place;
    /// Two of one name look the same.
    std::string name;
    bool isOnlyHeros;
    Delegate<void(bool isOn)> show;
  };
  static BuffScreen& Shared() { return processState<BuffScreen>(); }

  /// Again with every execution of the effect.
  void Show(const BaseBuff& effect, const Look& look);
  void End(const BaseBuff& effect, const std::string& place);
  void EndAll(const BaseBuff& effect);
  /// Somebody has come to the field or left it, or another card is the hero.
  void FollowCarriers();

 private:
  using Wish = std::pair<const BaseBuff*, Look>;
  static bool IsGranted(const Wish& wish);

  /// The newest last.
  List<Wish> m_wishes;
  /// By place.
  OrderedMap<std::string, Look> m_seen;
};

}  // namespace brelm
