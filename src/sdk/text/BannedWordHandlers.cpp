/*
 * Keeps words as a tree whose branches lie in one hash map, keyed by parent node and letter, and
 * searches by walking down from the root. AddBannedWordFix stores letters in lower case, and Step
 * lowers each text letter to match. Two handlers walk from positions in the raw text; the star
 * handlers let FindInTokens cut it and judge one token at a time.
 */
#include "sdk/text/BannedWordHandlers.h"

namespace brelm {
namespace {

char16_t folded(char16_t character) {
  return character >= u'A' && character <= u'Z' ? character - u'A' + u'a' : character;
}

}  // namespace

bool BWPLIXHandlerBase::CheckCharIsSpace(char16_t character) {
  // Control characters and symbols, which the categories P and Z do not cover.
  constexpr std::u16string_view kSigns = u"\t\n\v\f\r\x85=<>$+^\uFFE5";
  const char category = characterCategory(character)[0];
  return category == 'P' || category == 'Z' || kSigns.find(character) != kSigns.npos;
}

int BWPLIXHandlerBase::Child(int node, char16_t character) const {
  // Spares the lookup at a leaf. Edges are stored for folded letters, so a capital passed in here
  // finds nothing.
  if (!m_nodes[node].hasChildren) return kNowhere;
  const auto edge = m_edges.find(EdgeOf(node, character));
  return edge == m_edges.end() ? kNowhere : edge->second;
}

int BWPLIXHandlerBase::Step(int node, char16_t character) const { return Child(node, folded(character)); }

void BWPLIXHandlerBase::AddBannedWordFix(std::u16string_view word) {
  int node = kRoot;
  for (size_t i = 0; i < word.size(); ++i) {
    const bool isLast = i + 1 == word.size();
    // The end is always a new node: that leaves behind whatever hung on the old one.
    int child = isLast ? kNowhere : Step(node, word[i]);
    if (child == kNowhere) {
      // The size before push_back is the index the new node gets. Adding "ab" after "abc" points b
      // at a fresh node, so the old c is out of reach; in the other order both words stay.
      child = m_edges[EdgeOf(node, folded(word[i]))] = static_cast<int>(m_nodes.size());
      m_nodes.push_back({.m_isEnd = isLast});
      m_nodes[node].hasChildren = true;
    }
    node = child;
  }
}

BWPLIXHandlerBase::Ranges BannedWordHandler::FindBannedWord(std::u16string_view text, bool findAll) const {
  Ranges found;
  for (int start = 0, size = static_cast<int>(text.size()); start < size && (findAll || found.empty()); ++start) {
    for (int at = start, node = kRoot; at < size && (node = Step(node, text[at])) != kNowhere; ++at) {
      if (!m_nodes[node].m_isEnd) continue;
      found.add({start, at});
      start = at;
      break;
    }
  }
  return found;
}

BWPLIXHandlerBase::Ranges BWPLIXHandlerNormal::FindBannedWord(std::u16string_view text, bool findAll) const {
  Ranges found;
  for (int start = 0, size = static_cast<int>(text.size()); start < size && (findAll || found.empty()); ++start) {
    std::optional<Range> match;
    for (int at = start, node = kRoot; at < size && (node = Step(node, text[at])) != kNowhere; ++at) {
      if (!m_nodes[node].m_isEnd) continue;
      // A capital does not continue a word that is complete.
      const int next = at + 1 < size ? Child(node, text[at + 1]) : kNowhere;
      if (next == kNowhere) {
        match = Range{start, at};
        start = at;
        break;
      }
      // Kept in case the longer walk fails: with "ab" and "abcd", "abcx" gives {0, 1} and "abcd"
      // gives {0, 3}. If the next node is an end, the next round decides instead. `start` stays
      // put for this match, hence the overlaps.
      if (!match && !m_nodes[next].m_isEnd) match = Range{start, at};
    }
    if (match) found.add(*match);
  }
  return found;
}

BWPLIXHandlerBase::Ranges BWPLIXHandlerBase::FindInTokens(std::u16string_view text, bool findAll, const auto& lastOf) {
  Ranges found;
  for (int start = 0, end = 0, size = static_cast<int>(text.size()); start < size && (findAll || found.empty());
       start = ++end) {
    while (end < size && !CheckCharIsSpace(text[end])) ++end;
    // Neighbouring separators give an empty token, for which both callers return nothing. The
    // range begins with the token, even if the word starts further in.
    if (const auto last = lastOf(text.substr(start, end - start))) found.add({start, start + *last});
  }
  return found;
}

BWPLIXHandlerBase::Ranges BWPLIXHandlerStartStar::FindBannedWord(std::u16string_view text, bool findAll) const {
  return FindInTokens(text, findAll, [this](std::u16string_view token) { return LastOfStartingWord(token); });
}

BWPLIXHandlerBase::Ranges BWPLIXHandlerEndStar::FindBannedWord(std::u16string_view text, bool findAll) const {
  return FindInTokens(text, findAll, [this](std::u16string_view token) { return LastOfEndingWord(token); });
}

std::optional<int> BWPLIXHandlerStartStar::LastOfStartingWord(std::u16string_view token) const {
  const int last = static_cast<int>(token.size()) - 1;
  bool hasWord = false;
  for (int at = 0, node = kRoot; at <= last && (!hasWord || m_nodes[node].hasChildren); ++at) {
    node = Step(node, token[at]);
    // With "bad" and "badly", "badger" breaks off at g and yields 3. With "bad" alone the loop
    // stops at the leaf and the whole token counts.
    if (node == kNowhere) return hasWord ? std::optional(at) : std::nullopt;
    hasWord |= m_nodes[node].m_isEnd;
  }
  return hasWord ? std::optional(last) : std::nullopt;
}

std::optional<int> BWPLIXHandlerEndStar::LastOfEndingWord(std::u16string_view token) const {
  const int last = static_cast<int>(token.size()) - 1;
  std::optional<int> brokenOff;
  for (int start = 0; start <= last; ++start) {
    std::optional<int> shorter;
    for (int at = start, node = kRoot; at <= last && (node = Step(node, token[at])) != kNowhere; ++at) {
      if (!m_nodes[node].m_isEnd) continue;
      if (at == last) return last;
      const int next = Child(node, token[at + 1]);
      // A word in the middle of a token makes all of it harmless.
      if (next == kNowhere) return brokenOff;
      if (!shorter && !m_nodes[next].m_isEnd) shorter = at;
    }
    // An empty optional is less than any number, so the furthest break wins. With "ab" and "abcd",
    // "abcx" yields 1, "xab" yields 2 and "abx" nothing.
    brokenOff = std::max(brokenOff, shorter);
  }
  return brokenOff;
}

}  // namespace brelm
