#pragma once
#include <initializer_list>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/base/TextNode.h"

namespace engine {

/// Brings the readable text of assets into objects. Each member of a group is a registered field:
///
///   UiSprite: {atlas: $ui/common.atlas, sprite: close, target: ../panel, tween: ./caption:TweenAlpha}
///
/// A field that holds a reference is given as one, and gets what fits its type:
///   $path         another asset, looked for beside this file and then from the root; of a template also its object or
///                 one of its components
///   . ./a/b ../x  an object of the same tree, seen from the one that the component is on, or a component of it
///   ./a:Type      that component, where the field would take several
/// A struct or a plain object in a field is a group of its own fields.
///
/// A fault never ends more than it must: a member that is unknown or does not fit is logged with file, line and cause,
/// and the others are set.
class AssetText {
 public:
  /// Sets the fields of the object to the members of the group, except those that the caller reads itself.
  static void fill(Object& target, const TextNode& group, std::initializer_list<std::string_view> except = {});
  /// Runs the reader of one part of a file; an error that leaves it is logged with the place and ends here.
  template <class F>
  static void attempt(const TextNode& part, F&& reader) {
    try {
      reader();
    } catch (...) {
      logFault(part);
    }
  }

  /// The asset that "$path" names. None, and a line in the log, when it is missing or no T.
  template <class T>
  static Ptr<T> asset(const TextNode& reference) {
    return Ptr<T>(static_cast<T*>(asset(reference, &isA<T>, typeid(T)).raw()));
  }

 private:
  static void logFault(const TextNode& part);
  using Test = bool (*)(const Asset*);
  template <class T>
  static bool isA(const Asset* asset) {
    return dynamic_cast<const T*>(asset);
  }
  static Ptr<Asset> asset(const TextNode& reference, Test test, const std::type_info& type);
};

}  // namespace engine
