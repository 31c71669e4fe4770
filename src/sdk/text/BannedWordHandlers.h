#pragma once

#include <optional>

#include <unordered_map>

#include "Ground.h"

namespace brelm {

/// Words, letter by letter; each kind of handler has its own way to find them in a text. Capitals of the Latin alphabet
/// count as small letters. What a search costs depends on the text, not on how many words there are.
///
/// A token is what stands between separators: blanks, punctuation and the signs = < > $ + ^ and that of the yuan.
class BWPLIXHandlerBase {
 public:
  /// In UTF-16 units; the last belongs to it.
  struct Range {
    int first, last;
    bool operator==(const Range&) const = default;
  };
  using Ranges = List<Range>;

  /// Longer words that begin with this one and came before it are forgotten.
  void AddBannedWordFix(std::u16string_view word);
  virtual Ranges FindBannedWord(std::u16string_view text, bool findAll) const = 0;
  static bool CheckCharIsSpace(char16_t character);

 protected:
  static constexpr int kRoot = 0, kNowhere = -1;
  struct BannedWordTreeNode {
    bool m_isEnd = false, hasChildren = false;
  };

  /// By exactly this character.
  int Child(int node, char16_t character) const;
  /// By its small form.
  int Step(int node, char16_t character) const;
  /// `lastOf` tells up to where a token is banned, if it is.
  static Ranges FindInTokens(std::u16string_view text, bool findAll, const auto& lastOf);

  std::vector<BannedWordTreeNode> m_nodes{1};

 private:
  static uint64_t EdgeOf(int node, char16_t character) { return static_cast<uint64_t>(node) << 16 | character; }

  std::unordered_map<uint64_t, int> m_edges;
};

/// Anywhere; the earliest wins, and there the shortest.
class BannedWordHandler final : public BWPLIXHandlerBase {
 public:
  Ranges FindBannedWord(std::u16string_view text, bool findAll) const override;
};

/// Anywhere; the longest wins, but a walk that leads nowhere falls back to the shortest. Ranges may overlap.
class BWPLIXHandlerNormal final : public BWPLIXHandlerBase {
 public:
  Ranges FindBannedWord(std::u16string_view text, bool findAll) const override;
};

/// Tokens that begin with a word. Where longer words branch off behind it, only up to the first letter of none.
class BWPLIXHandlerStartStar final : public BWPLIXHandlerBase {
 public:
  Ranges FindBannedWord(std::u16string_view text, bool findAll) const override;

 private:
  std::optional<int> LastOfStartingWord(std::u16string_view token) const;
};

/// Tokens that end with a word, or in which a longer word breaks off behind one.
class BWPLIXHandlerEndStar final : public BWPLIXHandlerBase {
 public:
  Ranges FindBannedWord(std::u16string_view text, bool findAll) const override;

 private:
  std::optional<int> LastOfEndingWord(std::u16string_view token) const;
};

}  // namespace brelm
