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
  Shared().m_isInit = true;
  Shared().trees = {};
}

void BannedWordChecker::AddBannedWord(std::string_view word, bool isSimpleChinses) {
  const std::lock_guard lock(Shared().lock);
  Trees& trees = Shared().trees;
  if (isSimpleChinses) return trees.m_bannedWordHandler.AddBannedWordFix(toUtf16(word));
  if (word.starts_with('*')) return trees.m_startStarHandler.AddBannedWordFix(toUtf16(word.substr(1)));
  if (word.ends_with('*')) return trees.m_endStarHandler.AddBannedWordFix(toUtf16(word.substr(0, word.size() - 1)));
  trees.m_normalHandler.AddBannedWordFix(toUtf16(word));
}

BannedWordTree::Ranges BannedWordChecker::FindBannedWord(std::string_view text, bool findAll) {
  const std::lock_guard lock(Shared().lock);
  Init();
  return Shared().trees.m_bannedWordHandler.FindShortest(toUtf16(text), findAll);
}

std::string BannedWordChecker::ReplaceBannedWord(std::string_view text, char16_t replaceChar) {
  const std::lock_guard lock(Shared().lock);
  Init();
  const Trees& trees = Shared().trees;
  std::u16string units = toUtf16(text);
  // In place, so that ranges may overlap. Each search sees the masks of those before it.
  const auto mask = [&](const BannedWordTree::Ranges& ranges) {
    for (const auto [first, last] : ranges) std::fill(units.begin() + first, units.begin() + last + 1, replaceChar);
  };
  mask(trees.m_normalHandler.FindLongest(units, true));
  mask(trees.m_startStarHandler.FindAtTokenStart(units));
  mask(trees.m_endStarHandler.FindAtTokenEnd(units));
  mask(trees.m_bannedWordHandler.FindShortest(units, true));
  return toUtf8(units);
}

}  // namespace brelm
