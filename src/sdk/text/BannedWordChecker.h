#pragma once

#include <mutex>

#include "sdk/text/BannedWordHandlers.h"

namespace brelm {

/// Finds words that players may not write. Those of the Chinese list are banned wherever they stand. So are those of
/// the English and Hong Kong lists, unless a star says otherwise: "*word" bans every token that begins with it, "word*"
/// every token that ends with it. From any thread; a search waits while the words are read.
class BannedWordChecker {
 public:
  /// Reads the words of all languages, once. Searches do so by themselves.
  static void Init();
  /// Reads them anew; the language makes no difference.
  static void OnLanguageChange() { ChangeBannedWordTable(); }
  static void ChangeBannedWordTable();
  static void ClearHandler();
  static void AddBannedWord(std::string_view word, bool isSimpleChinses);

  /// These two know the Chinese list alone.
  static BWPLIXHandlerBase::Ranges FindBannedWord(std::string_view text, bool findAll);
  static bool HasBannedWord(std::string_view text) { return !FindBannedWord(text, false).empty(); }
  /// With the words of all lists masked, unit for unit.
  static std::string ReplaceBannedWord(std::string_view text, char16_t replaceChar);

  /// The two steps of that, for one handler. The mask is laid in place, so that ranges may overlap.
  static BWPLIXHandlerBase::Ranges FindBannedWordHandler(std::u16string_view text, bool findAll,
                                                         const BWPLIXHandlerBase& handler);
  static void ReplaceBannedWordHandler(std::u16string& text, char16_t replaceChar,
                                       const BWPLIXHandlerBase::Ranges& foundResult);

 private:
  struct Trees {
    BannedWordHandler m_bannedWordHandler;
    BWPLIXHandlerNormal m_normalHandler;
    BWPLIXHandlerStartStar m_startStarHandler;
    BWPLIXHandlerEndStar m_endStarHandler;
  };
  struct State {
    std::recursive_mutex lock;
    bool m_isInit = false;
    Trees trees;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
