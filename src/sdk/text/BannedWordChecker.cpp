/*
 * Loads banned words from three tables into four handlers and masks their matches in a text. The
 * first search fills the handlers through Init, and one recursive mutex guards loading and
 * searching, because the methods call each other while holding it.
 */
#include "sdk/text/BannedWordChecker.h"

#include "schema/tables/texts.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

template <class Table>
void addWordsOf(bool isSimpleChinses) {
  const Ptr<TableLoader> tables = TableLoader::Instance();
  for (const Ptr<ResBannedWord>& row : tables->GetTable<Table>())
    BannedWordChecker::AddBannedWord(row->content, isSimpleChinses);
  // The handlers have taken the words by now, so the table is released again.
  tables->UnloadTable<Table>();
}

}  // namespace

void BannedWordChecker::Init() {
  const std::lock_guard lock(Shared().lock);
  if (!Shared().m_isInit) ChangeBannedWordTable();
}

void BannedWordChecker::ChangeBannedWordTable() {
  const std::lock_guard lock(Shared().lock);
  ClearHandler();
  addWordsOf<ResBannedWordList>(true);
  addWordsOf<ResBannedWordENList>(false);
  addWordsOf<ResBannedWordHKList>(false);
}

void BannedWordChecker::ClearHandler() {
  const std::lock_guard lock(Shared().lock);
  // Set before the words are read, but the caller ChangeBannedWordTable holds the lock until all
  // are in. Called alone, this leaves an empty checker that searches do not refill.
  Shared().m_isInit = true;
  // Assigned in place, so references to the handlers, such as those in ReplaceBannedWord, stay
  // valid across a reload.
  Shared().trees = {};
}

void BannedWordChecker::AddBannedWord(std::string_view word, bool isSimpleChinses) {
  const std::lock_guard lock(Shared().lock);
  Trees& trees = Shared().trees;
  // Chinese entries skip the star rules, so a star in them is part of the word.
  if (isSimpleChinses) return trees.m_bannedWordHandler.AddBannedWordFix(toUtf16(word));
  // Tested before the trailing star, so "*word*" lands here as "word*".
  if (word.starts_with('*')) return trees.m_startStarHandler.AddBannedWordFix(toUtf16(word.substr(1)));
  if (word.ends_with('*')) return trees.m_endStarHandler.AddBannedWordFix(toUtf16(word.substr(0, word.size() - 1)));
  trees.m_normalHandler.AddBannedWordFix(toUtf16(word));
}

BWPLIXHandlerBase::Ranges BannedWordChecker::FindBannedWord(std::string_view text, bool findAll) {
  return FindBannedWordHandler(toUtf16(text), findAll, Shared().trees.m_bannedWordHandler);
}

BWPLIXHandlerBase::Ranges BannedWordChecker::FindBannedWordHandler(std::u16string_view text, bool findAll,
                                                                   const BWPLIXHandlerBase& handler) {
  const std::lock_guard lock(Shared().lock);
  // Runs under the same lock as the search, so no other thread can change the words in between.
  Init();
  return handler.FindBannedWord(text, findAll);
}

std::string BannedWordChecker::ReplaceBannedWord(std::string_view text, char16_t replaceChar) {
  const Trees& trees = Shared().trees;
  const BWPLIXHandlerBase* handlers[] = {&trees.m_normalHandler, &trees.m_startStarHandler, &trees.m_endStarHandler,
                                         &trees.m_bannedWordHandler};
  // Works on UTF-16 units, so a character made of two units gets two mask characters.
  std::u16string units = toUtf16(text);
  // Each search sees the masks of those before it.
  for (const BWPLIXHandlerBase* handler : handlers)
    ReplaceBannedWordHandler(units, replaceChar, FindBannedWordHandler(units, /*findAll=*/true, *handler));
  return toUtf8(units);
}

void BannedWordChecker::ReplaceBannedWordHandler(std::u16string& text, char16_t replaceChar,
                                                 const BWPLIXHandlerBase::Ranges& foundResult) {
  // Both ends of a range are included, hence the + 1: with "a bad b" and the range 2 to 4, the
  // result is "a *** b".
  for (const auto [first, last] : foundResult) std::fill(text.begin() + first, text.begin() + last + 1, replaceChar);
}

}  // namespace brelm
