#pragma once
#include "core/text/FormatText.h"

namespace engine {
class Component;
class Transform;
}  // namespace engine

namespace brelm {

/// One shared text that is built piece by piece, for code on the main thread. The next user overwrites it.
class CommonStringBuilder {
 public:
  static void Clear() { Builder().clear(); }
  static std::string GetString() { return Builder(); }

  /// Numbers, texts and single characters.
  template <class T>
  static void Append(const T& value, bool needClear = false) {
    if (needClear) Clear();
    engine::detail::appendPiece(Builder(), value);
  }
  template <class... Arguments>
  static void AppendFormat(std::string_view format, const Arguments&... arguments) {
    Builder() += FormatText(format, arguments...);
  }
  /// Starts anew and joins the texts.
  template <class... Texts>
  static std::string BuildString(const Texts&... texts) {
    Clear();
    (Append(std::string_view(texts)), ...);
    return GetString();
  }

  // ---- Two searches in the scene

  /// The place of the node among its parent's active children; of an inactive one that of the last active one before
  /// it. 0 without a node or a parent.
  static int GetSiblingActiveIndex(const Ptr<Transform>& trans);
  /// The first component of the class that has that name, here or below.
  template <class T>
  static Ptr<T> GetComponentInChildren(const Ptr<Component>& component, std::string_view componentName) {
    return as<T>(FindComponent(component, componentName));
  }

 private:
  static Ptr<Component> FindComponent(const Ptr<Component>& component, std::string_view componentName);
  static std::string& Builder();
};

}  // namespace brelm
