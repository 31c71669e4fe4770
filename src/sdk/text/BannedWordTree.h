#pragma once

#include <optional>

#include <unordered_map>

#include "Ground.h"

namespace brelm {

/// Words, letter by letter, and the four ways to find them in a text. Capitals of the Latin alphabet count as small
/// letters. What a search costs depends on the text, not on how many words there are.
///
/// A token is what stands between separators: blanks, punctuation and the signs = < > $ + ^ and that of the yuan.
class BannedWordTree {
 public:
  /// In UTF-16 units; the last belongs to it.
  struct Range {
    int first, last;
    bool operator==(const Range&) const = default;
  };
  using Ranges = List<Range>;

  /// Longer words that begin with this one and came before it are forgotten.
  void AddBannedWordFix(std::u16string_view word);
  static bool CheckCharIsSpace(char16_t character);

  /// Anywhere; the earliest wins, and there the shortest.
  Ranges FindShortest(std::u16string_view text, bool findAll) const;
  /// Anywhere; the longest wins, but a walk that leads nowhere falls back to the shortest. Ranges may overlap.
  Ranges FindLongest(std::u16string_view text, bool findAll) const;
  /// Tokens that begin with a word. Where longer words branch off behind it, only up to the first letter of none.
  Ranges FindAtTokenStart(std::u16string_view text) const;
  /// Tokens that end with a word, or in which a longer word breaks off behind one.
  Ranges FindAtTokenEnd(std::u16string_view text) const;

 private:
  static constexpr int kRoot = 0, kNowhere = -1;

  struct Node {
    bool m_isEnd = false, hasChildren = false;
  };

  static uint64_t EdgeOf(int node, char16_t character) { return static_cast<uint64_t>(node) << 16 | character; }
  /// By exactly this character.
  int Child(int node, char16_t character) const;
  /// By its small form.
  int Step(int node, char16_t character) const;
  std::optional<int> LastOfStartingWord(std::u16string_view token) const;
  std::optional<int> LastOfEndingWord(std::u16string_view token) const;
  Ranges FindInTokens(std::u16string_view text,
                      std::optional<int> (BannedWordTree::*lastOf)(std::u16string_view) const) const;

  std::vector<Node> m_nodes{1};
  std::unordered_map<uint64_t, int> m_edges;
};

}  // namespace brelm
