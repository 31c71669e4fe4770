#pragma once
#include "core/text/CommonStringBuilder.h"

namespace brelm {

/// The general joiner of texts and numbers, and texts that are built under a number.
class BrelmString {
 public:
  /// From any thread. Boxed values count as what is in the box, an absent object as nothing.
  template <class... Pieces>
  static std::string LinkString(const Pieces&... pieces) {
    std::string text;
    (AppendPiece(text, pieces), ...);
    return text;
  }

  /// The number of a free builder; with `clear` false it may still hold its last user's text. Main thread only, like
  /// all that follows.
  static int Alloc(bool clear);
  static void Free(int key);
  /// Empty for a number that no builder has.
  static std::string GetString(int key);
  /// Adds to the builder's text and returns the whole.
  template <class... Pieces>
  static std::string Append(int key, bool clear, const Pieces&... pieces) {
    std::string* text = Builder(key);
    if (!text) return {};
    if (clear) text->clear();
    (AppendPiece(*text, pieces), ...);
    return *text;
  }

  /// Joins in the one builder of CommonStringBuilder.
  template <class... Texts>
  static std::string CommonStringBuilderString(const Texts&... texts) {
    return CommonStringBuilder::BuildString(texts...);
  }

 private:
  template <class T>
  static void AppendPiece(std::string& text, const T& piece) {
    if constexpr (std::is_convertible_v<const T&, Ptr<Object>>) {
      text += toText(Ptr<Object>(piece));
    } else {
      engine::detail::appendPiece(text, piece);
    }
  }
  /// nullptr when there is no such builder.
  static std::string* Builder(int key);
};

}  // namespace brelm
